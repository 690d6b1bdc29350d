#include "server/switches.hpp"

#include <algorithm>
#include <array>
#include <cctype>
#include <cstdio>
#include <ctime>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/time.hpp"
#include "engine/runtime/values.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"

namespace server {
namespace {

constexpr std::array<const char*, 9> names{"", "delay", "drop", "double", "refuse", "empty", "instead", "split", "cut"};

// Takes the word at `at` if it is a number.
std::optional<double> number(const Words& words, std::size_t& at) {
  double value = 0;
  if (at >= words.size() || !rt::read_value(words[at], value)) return {};
  return ++at, value;
}

}  // namespace

void Switches::storm(std::optional<std::uint64_t> seed) {
  storm_.reset();
  if (seed) storm_.emplace(*seed);
}
void Switches::clear() { all_.clear(), storm_.reset(); }

Deed Switches::next(const std::string& link, const Label& label, int account) {
  for (auto at = all_.begin(); at != all_.end(); ++at) {
    if (at->link != link || at->message != label.message || (at->account && at->account != account)) continue;
    const Deed deed = *at;
    if (at->times > 0 && --at->times == 0) all_.erase(at);
    return deed;
  }
  if (!storm_ || label.vital) return {};
  const int lot = int((*storm_)() % 1000);
  const double some = double((*storm_)() % 1000) / 1000;
  if (lot < 5) return {Deed::cut, some};
  if (lot < 15) return {Deed::drop};
  if (lot < 45) return {Deed::twice};
  if (lot < 75) return {Deed::split};
  if (lot < 200) return {Deed::delay, some};
  return {};
}

// Shortens the ids of devices and matches, because they work as keys. Six characters are enough to tell them apart.
static std::string without_keys(const std::string& text) {
  constexpr int length = 32, shown = 6;
  std::string all;
  int digits = 0;  // of the current id
  for (const char letter : text) {
    all += letter;
    digits = std::isdigit(static_cast<unsigned char>(letter)) || (letter >= 'a' && letter <= 'f') ? digits + 1 : 0;
    if (digits == length) all.replace(all.size() - (length - shown), length - shown, "..."), digits = 0;
  }
  return all;
}

void Switches::show(const std::string& link, Way way, const Label& label, int account, std::size_t bytes) {
  if (watchers_.empty()) return;
  const auto now = rt::now().utc.time_since_epoch();
  const std::time_t seconds = std::chrono::duration_cast<std::chrono::seconds>(now).count();
  const int thousandths = int(std::chrono::duration_cast<std::chrono::milliseconds>(now).count() % 1000);
  char time[32], whole[64];
  std::strftime(time, sizeof time, "%H:%M:%S", std::gmtime(&seconds));
  std::snprintf(whole, sizeof whole, "%s.%03d", time, thousandths);
  const std::string line = std::string(whole) + " " + link + (way == Way::comes ? " < " : " > ") + label.message +
                           " rid=" + std::to_string(account) + " " + std::to_string(bytes) + " bytes " +
                           (label.text ? without_keys(label.text()) : "");
  std::erase_if(watchers_, [&](auto& watcher) { return !watcher(link, line); });
}

std::string Switches::list() const {
  std::string text;
  for (auto& one : all_)
    text += "switch " + one.link + " " + one.message + " " + names[one.kind] +
            (one.account ? " rid=" + std::to_string(one.account) : "") +
            (one.times < 0 ? " always" : " " + std::to_string(one.times)) + "\n";
  return text + (storm_ ? "switch storm\n" : "");
}

// LINK MESSAGE WHAT [VALUE] [TIMES|always]
static Switches::Switch read_switch(const Words& words) {
  Switches::Switch what;
  what.message = words.at(1);
  std::size_t at = 2;
  const auto found = std::ranges::find(names, words.at(at++));
  if (found == names.end() || found == names.begin())
    throw rt::BadArgument(words[at - 1], "Nothing that can happen to a message");
  what.kind = Deed::Kind(found - names.begin());
  if (what.kind == Deed::delay) {
    const auto seconds = number(words, at);
    if (!seconds || *seconds < 0) throw rt::BadArgument("delay", "How many seconds?");
    what.seconds = *seconds;
  }
  if (what.kind == Deed::instead) what.content = read_order_json(words.at(at++));
  if (at < words.size() && words[at] == "always") what.times = -1, ++at;
  else if (const auto times = number(words, at)) what.times = std::max(1, int(*times));
  if (at < words.size()) throw rt::BadArgument(words[at], "What is that?");
  return what;
}

std::string obey_link(Server& server, const std::vector<Link*>& links, Words words) {
  int account = 0;
  std::erase_if(words, [&](const std::string& word) {
    return word.starts_with("rid=") && rt::read_value(std::string_view(word).substr(4), account);
  });
  const std::string message = words.at(1);
  std::size_t at = 2;
  if (message == "cut") {
    const double seconds = number(words, at).value_or(0);
    for (auto* link : links) link->cut(account, seconds);
    return "cut";
  }
  if (message == "freeze") {
    const double seconds = number(words, at).value_or(10);
    for (auto* link : links) link->freeze(seconds);
    return "frozen";
  }
  if (message == "send") {
    const auto rid = int(whole_number(words.at(2)));
    const auto content = words.size() > 4 ? read_order_json(words[4]) : rt::Json();
    int sent = 0;
    for (auto* link : links) sent += link->say(rid, words.at(3), content);
    if (!sent) throw rt::BadArgument(words[2], "Nobody with this number is there, or he can't be told this");
    return "sent";
  }
  Switches::Switch what = read_switch(words);
  what.account = account;
  for (auto* link : links) what.link = link->name, server.switches.add(what);
  return "set";
}

namespace {

const bool orders =
    order("storm", "SEED|off", "randomly delays, drops, doubles, splits and cuts messages, but never a match's result",
          [](Server& server, const Words& words) {
            const auto& seed = words.at(1);
            server.switches.storm(seed == "off" ? std::nullopt : std::optional(std::uint64_t(whole_number(seed))));
            return std::string(seed == "off" ? "over" : "it storms");
          }) &&
    order("clear", "", "turns all switches off", [](Server& server, const Words&) {
      server.switches.clear();
      return std::string("clear");
    });

}  // namespace
}  // namespace server
