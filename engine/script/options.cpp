#include "engine/script/options.hpp"

#include <csignal>
#include <map>
#include <optional>

#include "engine/runtime/errors.hpp"

namespace rt {

namespace {
struct Option {
  std::string value, help;
  std::function<void(const std::string&)> use;
  bool is_everyday = false;
};
std::map<std::string, Option>& options() {
  static std::map<std::string, Option> all;
  return all;
}
std::optional<int> status;
}  // namespace

bool option(std::string name, std::string value, std::string help, std::function<void(const std::string&)> use) {
  return options().emplace(std::move(name), Option{std::move(value), std::move(help), std::move(use)}).second;
}

bool everyday_option(std::string name, std::string value, std::string help,
                     std::function<void(const std::string&)> use) {
  return options().emplace(std::move(name), Option{std::move(value), std::move(help), std::move(use), true}).second;
}

void clear_options() { options().clear(); }

void read_options(const std::vector<std::string>& words) {
  for (std::size_t i = 0; i < words.size(); ++i) {
    auto found = options().find(words[i]);
    if (found == options().end()) throw BadArgument(words[i], "No such option");
    auto& [name, option] = *found;
    const bool omits_value = option.value.starts_with('[') && (i + 1 == words.size() || words[i + 1].starts_with("--"));
    if (option.value.empty() || omits_value) option.use("");
    else if (i + 1 < words.size()) option.use(words[++i]);
    else throw BadArgument(name, "Option without its " + option.value);
  }
}

Help options_help() {
  Help help;
  for (auto& [name, option] : options()) {
    std::string option_text = "  " + name + (option.value.empty() ? "" : " " + option.value);
    (option.is_everyday ? help.everyday : help.for_developers) +=
        option_text + std::string(option_text.size() < 24 ? 24 - option_text.size() : 1, ' ') + option.help + "\n";
  }
  return help;
}

void quit(int code) {
  if (!status) status = code;
}
static volatile std::sig_atomic_t quit_requested = 0;
void quit_on_signals() {
  struct sigaction action{};
  action.sa_handler = [](int) { quit_requested = 1; };
  action.sa_flags = int(SA_RESETHAND);  // a second signal ends a game that no longer reacts
  for (int signal : {SIGINT, SIGTERM}) sigaction(signal, &action, nullptr);
  struct sigaction hang_up{};
  sigaction(SIGHUP, nullptr, &hang_up);
  if (hang_up.sa_handler != SIG_IGN) sigaction(SIGHUP, &action, nullptr);  // `nohup` outlives its terminal
}
bool quitting() { return status.has_value() || quit_requested; }
int exit_status() { return status.value_or(0); }

}  // namespace rt
