#include "engine/platform/links.hpp"

#include "engine/runtime/statics.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"

namespace rt::links {

namespace {
std::function<void(const std::string&)>& listener = initially();
std::string pending_link;

Task<> open_by_script(Words words) {
  open(words.at(1));
  co_return;
}
const bool registered =
    option("--open", "LINK", "starts as if this link had opened the game", open) &&
    script_step("open", "LINK", "taps a link in another program; \"a sentence\" may contain it", open_by_script);
}  // namespace

void listen(std::function<void(const std::string&)> new_listener) {
  listener = std::move(new_listener);
  if (!listener || pending_link.empty()) return;
  listener(std::exchange(pending_link, ""));
}

void open(const std::string& sentence) {
  constexpr std::string_view prefix = "?link=";
  const auto begin = sentence.find(prefix);
  if (begin == sentence.npos) return;
  const auto from = begin + prefix.size(), to = sentence.find_first_of("& \n\t", from);
  const std::string content = sentence.substr(from, to == sentence.npos ? to : to - from);
  if (listener) listener(content);
  else pending_link = content;
}

}  // namespace rt::links
