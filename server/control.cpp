#include "server/control.hpp"

#include <algorithm>

#include "engine/runtime/values.hpp"
#include "server/orders.hpp"

namespace server {

void Control::step(Server& server) {
  for (auto& line : listener_.accept()) callers_.push_back(std::make_shared<Caller>(std::move(line)));
  for (auto& caller : callers_)
    for (auto& text : caller->line.heard()) hear(server, caller, text);
  callers_.remove_if([](auto& caller) { return !caller->line.open(); });
}

int Control::games() const {
  return int(std::ranges::count_if(callers_, [](auto& caller) { return caller->game; }));
}

void Control::hear(Server& server, const std::shared_ptr<Caller>& caller, const std::string& text) {
  if (text == "game") {
    caller->game = true;
    if (const auto damage = server.accounts.db.damage(); !damage.empty()) caller->line.say(" " + damage);
    return caller->line.say("done");
  }
  if (text == "address") return caller->line.say(" " + server.address + "\ndone");
  if (text == "show" || text.starts_with("show ")) {  // until the caller hangs up
    const std::string only = text.size() > 5 ? text.substr(5) : "";
    server.switches.watch([who = std::weak_ptr(caller), only](const std::string& link, const std::string& line) {
      const auto watcher = who.lock();
      if (watcher && (only.empty() || only == link)) watcher->line.say(" " + line);
      return bool(watcher);
    });
    return caller->line.say("done");
  }
  std::string answer, end = "done";
  try {
    answer = obey(server, text);
  } catch (const std::exception& e) { answer = e.what(), end = "failed"; }
  for (auto line : rt::split(answer, '\n'))
    if (!line.empty()) caller->line.say(" " + std::string(line));
  caller->line.say(end);
}

}  // namespace server
