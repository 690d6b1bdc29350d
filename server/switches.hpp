// What developers can do to the messages of the links, to see how a game copes:
//    gateway 2/5 refuse 2       hub 7 drop always       gateway 1/0 instead {"IsMaintainenceOn":"1"} always rid=43
// Every link asks here before it delivers a frame.
#pragma once
#include <functional>
#include <list>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "engine/storage/json.hpp"

namespace server {

class Link;
class Server;
struct Label;
enum class Direction;

struct Action {  // what happens to one frame
  enum Kind { nothing, delay, drop, duplicate, refuse, empty, replace, split, cut } kind = nothing;
  double seconds = 0;
  rt::Json content = {};
};

class Switches {
 public:
  struct Switch : Action {
    std::string link, message;
    int account = 0;  // 0: everybody's
    int times = 1;    // -1: always
  };
  void add(Switch new_switch) { switches_.push_back(std::move(new_switch)); }
  void storm(std::optional<std::uint64_t> seed);  // all kinds, at random; nothing: it ends
  void clear();
  std::string list() const;

  bool is_idle() const { return switches_.empty() && !storm_ && watchers_.empty(); }  // no frame needs a look
  Action next_action(const std::string& link, const Label& label, int account);

  // A watcher gets each message as a line, until it returns false.
  using Watcher = std::function<bool(const std::string& link, const std::string& line)>;
  void watch(Watcher watcher) { watchers_.push_back(std::move(watcher)); }
  void show_message(const std::string& link, Direction direction, const Label& label, int account, std::size_t bytes);
  void show(const std::string& link, const std::string& text);

 private:
  std::list<Switch> switches_;
  std::optional<std::mt19937_64> storm_;
  std::vector<Watcher> watchers_;
};

// The order LINK MESSAGE WHAT [VALUE] [TIMES|always], or LINK cut|freeze [SECONDS]. `links`: one, or all.
std::string run_link_order(Server& server, const std::vector<Link*>& links, std::vector<std::string> words);

}  // namespace server
