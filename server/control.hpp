// The line between a server and other programs of the same user. Games hold one as long as they run, and developers
// send orders over it. It isn't a link: nobody else reaches it.
//    "game"           a game runs here; it gets the news for its player
//    "address"        the address at which the game reaches the server
//    anything else    an order; the answer's lines begin with a blank, and "done" or "failed" ends them
#pragma once
#include <list>
#include <memory>
#include <string>

#include "engine/platform/local_socket.hpp"
#include "server/server.hpp"

namespace server {

class Control {
 public:
  explicit Control(const std::string& path) : listener_(path) {}
  void step(Server& server);
  int game_count() const;  // how many run

 private:
  struct Caller {
    rt::LocalSocket line;
    bool is_game = false;
  };
  void handle_line(Server& server, const std::shared_ptr<Caller>& caller, const std::string& text);
  rt::LocalSocketListener listener_;
  std::list<std::shared_ptr<Caller>> callers_;
};

}  // namespace server
