/*
 * Lets a program call itself: links and HTTP requests look for a `Door` by address and port, and
 * results come back through `rt::post`. The two ends of a link share one `Both`, whose weak
 * pointers to the events let a destroyed link simply hear nothing more. Index 0 is the caller and
 * 1 the accepted link. A `Door` has to exist when the posted call runs, not yet when the call is
 * made.
 */
#include "engine/net/indoors.hpp"

#include <array>
#include <map>
#include <utility>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/task.hpp"

namespace net {
namespace {

bool nobody_goes_out = false;

struct Door final : Listener {
  using Place = std::pair<std::string, int>;
  static std::map<Place, Door*>& all() {
    static std::map<Place, Door*> doors;
    return doors;
  }
  static Door* at(const std::string& host, int port) {
    const auto found = all().find({present_address(host), port});
    return found == all().end() ? nullptr : found->second;
  }
  Place place;
  Accept accept;
  Serve serve;
  ~Door() override { all().erase(place); }
};

struct Side {
  std::weak_ptr<Events> on;
  bool closed = false, ended = false;
};
using Both = std::array<Side, 2>;

void end(Side& side, const End& how) {
  side.closed = true;
  if (std::exchange(side.ended, true)) return;
  // The locked pointer keeps the events alive while the handler runs, even if the handler destroys
  // its link.
  if (const auto on = side.on.lock(); on && on->end) on->end(how);
}

struct Inside final : Wire {
  std::shared_ptr<Both> both;
  std::size_t own;
  Inside(std::shared_ptr<Both> both, std::size_t own) : both(std::move(both)), own(own) {}

  void send(Bytes bytes) override {
    if ((*both)[own].closed) return;
    rt::post([both = both, to = 1 - own, bytes = std::move(bytes)]() mutable {
      const Side& side = (*both)[to];
      if (const auto on = side.on.lock(); on && on->data && !side.ended) on->data(std::move(bytes));
    });
  }
  void close(int code, std::string reason) override {
    if (std::exchange((*both)[own].closed, true)) return;
    // If side 0 closes with 1000, this task ends side 1, whose later sends are dropped. What side
    // 1 had queued before reaches side 0 ahead of the second task, which then ends side 0.
    rt::post([both = both, own = own, how = End{code != cut, code, std::move(reason)}] {
      end((*both)[1 - own], how);
      rt::post([both, own, how] { end((*both)[own], how); });  // after everything that the other side has still sent
    });
  }
  std::size_t unsent() const override { return 0; }
};

}  // namespace

void stay_indoors(bool stay) { nobody_goes_out = stay; }
bool indoors() { return nobody_goes_out; }

Link call_indoors(const std::string& host, int port, std::string key) {
  Link caller, called;
  const auto both = std::make_shared<Both>(Both{Side{caller.on}, Side{called.on}});
  caller.wire = std::make_shared<Inside>(both, 0), called.wire = std::make_shared<Inside>(both, 1);
  called.here = present_address(host), called.peer = "127.0.0.1", called.key = std::move(key);
  rt::post([both, host, port, called = std::make_shared<Link>(std::move(called))] {
    const auto* door = Door::at(host, port);
    if (!door) return end((*both)[0], {false, 0, "Connection refused"});
    // Whatever the caller sends right after `call_indoors` is queued behind this task, so `accept`
    // can set the handlers before it arrives.
    door->accept(std::move(*called));
    if (const auto on = (*both)[0].on.lock(); on && on->open) on->open();
  });
  return caller;
}

std::unique_ptr<Listener> listen_indoors(const std::string& address, int port, Accept accept, Serve serve) {
  auto door = std::make_unique<Door>();
  door->place = {address, door->port = port}, door->accept = std::move(accept), door->serve = std::move(serve);
  if (!Door::all().emplace(door->place, door.get()).second) {
    // With an empty place, the destructor leaves the entry of the `Door` that holds the port
    // alone.
    door->place = {};
    throw rt::RefusedState("Port " + std::to_string(port) + " of " + address + " is taken.");
  }
  return door;
}

void ask_indoors(HttpRequest request, const std::string& host, int port, HttpDone done) {
  request.here = present_address(host), request.peer = "127.0.0.1";
  rt::post([request = std::move(request), host, port, done = std::move(done)] {
    const auto* door = Door::at(host, port);
    // Status 0 covers three cases: no `Door`, no `serve`, or a `serve` that returned 0. In each,
    // `done` gets no reply but an error.
    const auto reply = door && door->serve ? door->serve(request) : HttpReply{0};
    rt::post([done, reply] { reply.status ? done(reply, "") : done({}, "Connection refused"); });
  });
}

}  // namespace net
