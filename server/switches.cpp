#include "server/switches.hpp"

#include <algorithm>
#include <array>
#include <cctype>
#include <cstdio>
#include <ctime>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/last_lines.hpp"
#include "engine/runtime/time.hpp"
#include "engine/runtime/values.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"

namespace server {
namespace {

constexpr std::array<const char*, 9> action_names{"",      "delay",   "drop",  "double", "refuse",
                                                  "empty", "instead", "split", "cut"};

// Takes the word at `position` if it is a number.
std::optional<double> number(const Words& words, std::size_t& position) {
  double value = 0;
  if (position >= words.size() || !rt::read_value(words[position], value)) return {};
  ++position;
  return value;
}

}  // namespace

void Switches::storm(std::optional<std::uint64_t> seed) {
  storm_.reset();
  if (seed) storm_.emplace(*seed);
}
void Switches::clear() {
  switches_.clear();
  storm_.reset();
}

Action Switches::next_action(const std::string& link, const Label& label, int account) {
  for (auto position = switches_.begin(); position != switches_.end(); ++position) {
    if (position->link != link || position->message != label.message ||
        (position->account && position->account != account))
      continue;
    const Action action = *position;
    if (position->times > 0 && --position->times == 0) switches_.erase(position);
    return action;
  }
  if (!storm_ || label.is_result) return {};
  const int random_number = int((*storm_)() % 1000);
  const double random_seconds = double((*storm_)() % 1000) / 1000;
  if (random_number < 5) return {Action::cut, random_seconds};
  if (random_number < 15) return {Action::drop};
  if (random_number < 45) return {Action::duplicate};
  if (random_number < 75) return {Action::split};
  if (random_number < 200) return {Action::delay, random_seconds};
  return {};
}

// Shortens the ids of devices and matches, because they work as keys. Six characters are enough to tell them apart.
static std::string without_keys(const std::string& text) {
  constexpr int length = 32, shown = 6;
  std::string result;
  int digits = 0;  // of the current id
  for (const char letter : text) {
    result += letter;
    digits = std::isdigit(static_cast<unsigned char>(letter)) || (letter >= 'a' && letter <= 'f') ? digits + 1 : 0;
    if (digits == length) {
      result.replace(result.size() - (length - shown), length - shown, "...");
      digits = 0;
    }
  }
  return result;
}

void Switches::show_message(const std::string& link, Direction direction, const Label& label, int account,
                            std::size_t bytes) {
  if (watchers_.empty()) return;
  show(link, (direction == Direction::incoming ? "< " : "> ") + label.message + " rid=" + std::to_string(account) +
                 " " + std::to_string(bytes) + " bytes " + (label.describe ? without_keys(label.describe()) : ""));
}

void Switches::show(const std::string& link, const std::string& text) {
  const auto now = rt::now().utc.time_since_epoch();
  const std::time_t seconds = std::chrono::duration_cast<std::chrono::seconds>(now).count();
  const int thousandths = int(std::chrono::duration_cast<std::chrono::milliseconds>(now).count() % 1000);
  char time[32], time_text[64];
  std::strftime(time, sizeof time, "%H:%M:%S", std::gmtime(&seconds));
  std::snprintf(time_text, sizeof time_text, "%s.%03d", time, thousandths);
  const std::string line = std::string(time_text) + " " + link + " " + text;
  std::erase_if(watchers_, [&](auto& watcher) { return !watcher(link, rt::printable_line(line)); });
}

std::string Switches::list() const {
  std::string text;
  for (auto& one : switches_)
    text += "switch " + one.link + " " + one.message + " " + action_names[one.kind] +
            (one.account ? " rid=" + std::to_string(one.account) : "") +
            (one.times < 0 ? " always" : " " + std::to_string(one.times)) + "\n";
  return text + (storm_ ? "switch storm\n" : "");
}

// LINK MESSAGE WHAT [VALUE] [TIMES|always]
static Switches::Switch read_switch(const Words& words) {
  Switches::Switch new_switch;
  new_switch.message = words.at(1);
  std::size_t position = 2;
  const auto found = std::ranges::find(action_names, words.at(position++));
  if (found == action_names.end() || found == action_names.begin())
    throw rt::BadArgument(words[position - 1], "Nothing that can happen to a message");
  new_switch.kind = Action::Kind(found - action_names.begin());
  if (new_switch.kind == Action::delay) {
    const auto seconds = number(words, position);
    if (!seconds || *seconds < 0) throw rt::BadArgument("delay", "How many seconds?");
    new_switch.seconds = *seconds;
  }
  if (new_switch.kind == Action::replace) new_switch.content = read_order_json(words.at(position++));
  if (position < words.size() && words[position] == "always") {
    new_switch.times = -1;
    ++position;
  } else if (const auto times = number(words, position)) {
    new_switch.times = std::max(1, int(*times));
  }
  if (position < words.size()) throw rt::BadArgument(words[position], "What is that?");
  return new_switch;
}

std::string run_link_order(Server& server, const std::vector<Link*>& links, Words words) {
  int account = 0;
  std::erase_if(words, [&](const std::string& word) {
    return word.starts_with("rid=") && rt::read_value(std::string_view(word).substr(4), account);
  });
  const std::string message = words.at(1);
  std::size_t position = 2;
  if (message == "cut") {
    const double seconds = number(words, position).value_or(0);
    for (auto* link : links) link->disconnect_player(account, seconds);
    return "cut";
  }
  if (message == "freeze") {
    const double seconds = number(words, position).value_or(10);
    for (auto* link : links) link->freeze(seconds);
    return "frozen";
  }
  if (message == "send") {
    const auto rid = int(whole_number(words.at(2)));
    const auto content = words.size() > 4 ? read_order_json(words[4]) : rt::Json();
    int sent = 0;
    for (auto* link : links) sent += link->send_to_player(rid, words.at(3), content);
    if (!sent) throw rt::BadArgument(words[2], "Nobody with this number is there, or this can't be sent to them");
    return "sent";
  }
  Switches::Switch new_switch = read_switch(words);
  new_switch.account = account;
  for (auto* link : links) {
    new_switch.link = link->name;
    server.switches.add(new_switch);
  }
  return "set";
}

namespace {

const bool orders_registered =
    register_order(
        "storm", "SEED|off", "randomly delays, drops, doubles, splits and cuts messages, but never a match's result",
        [](Server& server, const Words& words) {
          const auto& seed = words.at(1);
          server.switches.storm(seed == "off" ? std::nullopt : std::optional(std::uint64_t(whole_number(seed))));
          return std::string(seed == "off" ? "over" : "it storms");
        }) &&
    register_order("clear", "", "turns all switches off", [](Server& server, const Words&) {
      server.switches.clear();
      return std::string("clear");
    });

}  // namespace
}  // namespace server
