// The relay for push texts. A game stays connected to it from start to end, also during matches. It gives each device a
// push id, by which others reach it, and knows who is online.
#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <string>

#include "server/link.hpp"

namespace server {

class RelayLink : public Link {
 public:
  using Link::Link;
  bool is_connected(int account) const;
  // Whether the player may play this friends' match. Its id is easy to guess, so nobody else may take the friend's
  // place.
  bool is_invited(const std::string& match, int account) const;
  bool has_new_player() const;  // has no account yet, so is in the first lessons

  Listeners listen(const std::string& address) override;
  void on_frame(Line& from, const net::Bytes& bytes) override;
  void on_close(Line& line) override { push_ids_.erase(&line); }
  Label label(const Line& line, const net::Bytes& bytes, Direction direction) override;
  net::Bytes refusal(const Line& line, const net::Bytes& bytes, Direction direction) override;
  net::Bytes compose(const Line& line, const std::string& message, const rt::Json& content) override;

 private:
  void register_device(Line& line, const std::string& device);
  void post(Line& from, const rt::Json& message);
  bool posts_too_much(int account);
  int account_of(const std::string& id) const;   // 0: nobody has signed in there
  std::map<const Line*, std::string> push_ids_;  // push id of each connected device
  struct Invitation {
    std::string match;
    std::set<int> players;
  };
  std::map<int, std::deque<Invitation>> last_invitations_;  // by the account that sent them
  std::int64_t current_second_ = 0;
  std::map<int, int> posts_by_account_;  // in this second
};

}  // namespace server
