/*
 * Joins two ends within one process through posted tasks instead of sockets. A connect call builds
 * both links at once around a shared pair of sides, then posts a task that looks up the listener,
 * hands it the accepted link and reports `open` to the caller. Sends and closes go through the
 * same queue, so data and the end arrive in the order they were posted. HTTP requests use the same
 * table of listeners but make no link.
 */
#include "engine/net/in_process.hpp"

#include <array>
#include <map>
#include <utility>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/task.hpp"

namespace net {
namespace {

bool uses_in_process_links = false;

struct InProcessListener final : Listener {
  using Address = std::pair<std::string, int>;
  static std::map<Address, InProcessListener*>& listeners() {
    static std::map<Address, InProcessListener*> listeners_by_address;
    return listeners_by_address;
  }
  // The host goes through `current_address`, while listeners are filed under the address they were
  // given, so a redirected host finds the listener at its new address.
  static InProcessListener* find(const std::string& host, int port) {
    const auto found = listeners().find({current_address(host), port});
    return found == listeners().end() ? nullptr : found->second;
  }
  Address own_address;
  Accept accept;
  Serve serve;
  ~InProcessListener() override { listeners().erase(own_address); }
};

struct Side {
  std::weak_ptr<Events> on;
  bool is_closed = false, has_ended = false;
};
using Sides = std::array<Side, 2>;

// Closes from both sides can lead here for the same side. `has_ended` is set before the handler
// runs, so a second call reports nothing, even one made from inside the handler.
void end(Side& side, const End& reason) {
  side.is_closed = true;
  if (std::exchange(side.has_ended, true)) return;
  if (const auto on = side.on.lock(); on && on->end) on->end(reason);
}

struct InProcessTransport final : Transport {
  std::shared_ptr<Sides> sides;
  std::size_t own_index;
  InProcessTransport(std::shared_ptr<Sides> sides, std::size_t own_index)
      : sides(std::move(sides)), own_index(own_index) {}

  void send(Bytes bytes) override {
    if ((*sides)[own_index].is_closed) return;
    rt::post([sides = sides, to = 1 - own_index, bytes = std::move(bytes)]() mutable {
      const Side& side = (*sides)[to];
      // Tests `has_ended`, not `is_closed`: a side that has closed still receives what the other
      // one sent before its own end.
      if (const auto on = side.on.lock(); on && on->data && !side.has_ended) on->data(std::move(bytes));
    });
  }
  void close(int code, std::string reason) override {
    if (std::exchange((*sides)[own_index].is_closed, true)) return;
    rt::post([sides = sides, own_index = own_index, event = End{code != abrupt, code, std::move(reason)}] {
      end((*sides)[1 - own_index], event);
      // After everything that the other side has still sent.
      rt::post([sides, own_index, event] { end((*sides)[own_index], event); });
    });
  }
  std::size_t unsent() const override { return 0; }
};

}  // namespace

void use_in_process_links(bool on) { uses_in_process_links = on; }
bool is_in_process() { return uses_in_process_links; }

Link connect_in_process(const std::string& host, int port, std::string key) {
  Link caller, accepted;
  const auto sides = std::make_shared<Sides>(Sides{Side{caller.on}, Side{accepted.on}});
  caller.transport = std::make_shared<InProcessTransport>(sides, 0);
  accepted.transport = std::make_shared<InProcessTransport>(sides, 1);
  accepted.local_address = current_address(host);
  accepted.peer = "127.0.0.1";
  accepted.key = std::move(key);
  rt::post([sides, host, port, called = std::make_shared<Link>(std::move(accepted))] {
    const auto* listener = InProcessListener::find(host, port);
    // The accepted link dies with this task, and its destructor closes it, which posts another end
    // for the caller. `has_ended` swallows that one.
    if (!listener) return end((*sides)[0], {false, 0, "Connection refused"});
    listener->accept(std::move(*called));
    if (const auto on = (*sides)[0].on.lock(); on && on->open) on->open();
  });
  return caller;
}

std::unique_ptr<Listener> listen_in_process(const std::string& address, int port, Accept accept, Serve serve) {
  auto listener = std::make_unique<InProcessListener>();
  listener->own_address = {address, listener->port = port};
  listener->accept = std::move(accept);
  listener->serve = std::move(serve);
  if (!InProcessListener::listeners().emplace(listener->own_address, listener.get()).second) {
    // The destructor erases `own_address`, so without this the failed listener would remove the
    // entry of the one that holds the port.
    listener->own_address = {};
    throw rt::RefusedState("Port " + std::to_string(port) + " of " + address + " is taken.");
  }
  return listener;
}

void request_in_process(HttpRequest request, const std::string& host, int port, HttpDone done) {
  request.peer = "127.0.0.1";
  rt::post([request = std::move(request), host, port, done = std::move(done)] {
    const auto* listener = InProcessListener::find(host, port);
    const auto reply = listener && listener->serve ? listener->serve(request) : HttpReply{0};
    rt::post([done, reply] { reply.status ? done(reply, "") : done({}, "Connection refused"); });
  });
}

}  // namespace net
