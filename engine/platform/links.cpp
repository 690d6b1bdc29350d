#include "engine/platform/links.hpp"

#include "engine/runtime/statics.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"

namespace rt::links {

namespace {
std::function<void(const std::string&)>& listener = initially();
std::string waiting;

Task<> open_by_script(Words words) {
  open(words.at(1));
  co_return;
}
const bool registered =
    option("--open", "LINK", "starts as if this link had opened the game", open) &&
    script_step("open", "LINK", "taps a link in another program; \"a sentence\" may contain it", open_by_script);
}  // namespace

void listen(std::function<void(const std::string&)> by) {
  listener = std::move(by);
  if (!listener || waiting.empty()) return;
  listener(std::exchange(waiting, ""));
}

void open(const std::string& sentence) {
  constexpr std::string_view mark = "?link=";
  const auto begin = sentence.find(mark);
  if (begin == sentence.npos) return;
  const auto from = begin + mark.size(), to = sentence.find_first_of("& \n\t", from);
  const std::string content = sentence.substr(from, to == sentence.npos ? to : to - from);
  if (listener) listener(content);
  else waiting = content;
}

}  // namespace rt::links
