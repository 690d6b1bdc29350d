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
enum class Way;

struct Deed {  // what happens to one frame
  enum Kind { nothing, delay, drop, twice, refuse, empty, instead, split, cut } kind = nothing;
  double seconds = 0;
  rt::Json content = {};
};

class Switches {
 public:
  struct Switch : Deed {
    std::string link, message;
    int account = 0;  // 0: everybody's
    int times = 1;    // -1: always
  };
  void add(Switch what) { all_.push_back(std::move(what)); }
  void storm(std::optional<std::uint64_t> seed);  // all kinds, at random; nothing: it ends
  void clear();
  std::string list() const;

  bool at_rest() const { return all_.empty() && !storm_ && watchers_.empty(); }  // no frame needs a look
  Deed next(const std::string& link, const Label& label, int account);

  // A watcher gets each message as a line, until it returns false.
  using Watcher = std::function<bool(const std::string& link, const std::string& line)>;
  void watch(Watcher watcher) { watchers_.push_back(std::move(watcher)); }
  void show(const std::string& link, Way way, const Label& label, int account, std::size_t bytes);

 private:
  std::list<Switch> all_;
  std::optional<std::mt19937_64> storm_;
  std::vector<Watcher> watchers_;
};

// The order LINK MESSAGE WHAT [VALUE] [TIMES|always], or LINK cut|freeze [SECONDS]. `links`: one, or all.
std::string obey_link(Server& server, const std::vector<Link*>& links, std::vector<std::string> words);

}  // namespace server
