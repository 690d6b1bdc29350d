#include "server/control.hpp"

#include <algorithm>

#include "engine/runtime/values.hpp"
#include "server/orders.hpp"

namespace server {

void Control::step(Server& server) {
  for (auto& line : listener_.accept()) callers_.push_back(std::make_shared<Caller>(std::move(line)));
  for (auto& caller : callers_)
    for (auto& text : caller->line.receive_lines()) handle_line(server, caller, text);
  callers_.remove_if([](auto& caller) { return !caller->line.is_open(); });
}

int Control::game_count() const {
  return int(std::ranges::count_if(callers_, [](auto& caller) { return caller->is_game; }));
}

void Control::handle_line(Server& server, const std::shared_ptr<Caller>& caller, const std::string& text) {
  if (text == "game") {
    caller->is_game = true;
    if (const auto damage = server.accounts.db.take_damage_report(); !damage.empty())
      caller->line.send_line(" " + damage);
    return caller->line.send_line("done");
  }
  if (text == "address") return caller->line.send_line(" " + server.address + "\ndone");
  if (text == "show" || text.starts_with("show ")) {  // until the caller hangs up
    const std::string wanted_link = text.size() > 5 ? text.substr(5) : "";
    server.switches.watch([who = std::weak_ptr(caller), wanted_link](const std::string& link, const std::string& line) {
      const auto watcher = who.lock();
      if (watcher && (wanted_link.empty() || wanted_link == link)) watcher->line.send_line(" " + line);
      return bool(watcher);
    });
    return caller->line.send_line("done");
  }
  std::string answer, status = "done";
  try {
    answer = run_order(server, text);
  } catch (const std::exception& e) {
    answer = e.what();
    status = "failed";
  }
  for (auto line : rt::split(answer, '\n'))
    if (!line.empty()) caller->line.send_line(" " + std::string(line));
  caller->line.send_line(status);
}

}  // namespace server
