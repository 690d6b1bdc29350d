// The hub's ports: one streaming call for each phone in a match.
#pragma once
#include <map>

#include "server/hub/hub.hpp"
#include "server/link.hpp"

namespace server {

class HubLink : public Link {
 public:
  explicit HubLink(Server& server);
  Hub hub;

  Listeners listen(const std::string& address) override;
  void on_open(Line& line) override;
  void on_frame(Line& from, const net::Bytes& bytes) override;
  void on_close(Line& line) override;
  void step() override;
  bool is_busy() const override;
  std::string state() override;
  Label label(const Line& line, const net::Bytes& bytes, Direction direction) override;
  net::Bytes refusal(const Line& line, const net::Bytes& bytes, Direction direction) override;
  net::Bytes replacement(const Line& line, const net::Bytes& bytes, Direction direction,
                         const rt::Json& content) override;
  net::Bytes compose(const Line& line, const std::string& message, const rt::Json& content) override;

 private:
  std::map<const Line*, Hub::ClientStream> streams_;
  struct Path {
    std::string server_address, peer;  // addresses
  };
  std::map<std::string, Path> paths_by_player_;  // by match id
  rt::RealTime last_path_check_{0};
  void settle_matches();
  std::map<std::string, bool> unsettled_;  // by room id; true once its first ball is settled
};

}  // namespace server
