// The matchmaking server's ports.
#pragma once
#include <map>

#include "server/link.hpp"
#include "server/matchmaking/matchmaking.hpp"

namespace server {

// Owns the matchmaking and one Phone for each open line, passes the line's events on to it, and
// lets frames be inspected or altered on their way.
class MatchmakingLink : public Link {
 public:
  explicit MatchmakingLink(Server& server);
  // Public, because the orders and the player information hook reach it through Server::find.
  Matchmaking matchmaking;

  Listeners listen(const std::string& address) override;
  void on_open(Line& line) override;
  void on_frame(Line& from, const net::Bytes& bytes) override;
  void on_close(Line& line) override;
  void step() override;
  std::string state() override;
  Label label(const Line& line, const net::Bytes& bytes, Direction direction) override;
  net::Bytes refusal(const Line& line, const net::Bytes& bytes, Direction direction) override;
  net::Bytes replacement(const Line& line, const net::Bytes& bytes, Direction direction,
                         const rt::Json& content) override;
  std::vector<net::Bytes> split_frame(const net::Bytes& bytes) override;
  net::Bytes compose(const Line& line, const std::string& message, const rt::Json& content) override;

 private:
  // A std::map, as its elements don't move when others come or go: matchmaking keeps pointers to
  // these phones.
  std::map<const Line*, Matchmaking::Phone> phones_;
};

}  // namespace server
