#include "game/match/flow/last_match.hpp"

#include "engine/runtime/values.hpp"
#include "engine/storage/preferences.hpp"
#include "game/club/account/player_data_info.hpp"

namespace game {

// "ID COINS" or "ID rematch", with " begun" after its first ball; in the end "ID over"
static std::string key() { return PlayerDataInfo::account_key("LastMatchBegun"); }
static std::string kept() { return preferences::get_text(key()); }
static void note(const std::string& state) {
  const auto last = kept();
  preferences::set_text(key(), last.substr(0, last.find(' ')) + state);
}

void LastMatch::begins(const std::string& id, std::int64_t paid) {
  preferences::set_text(key(), id + " " + std::to_string(paid));
  preferences::save();  // with the fee: his game may end at once
}
void LastMatch::begins_again() {
  note(" rematch");
  preferences::save();
}
static constexpr const char* begun = " begun";
void LastMatch::first_ball() {
  if (!has_begun()) preferences::set_text(key(), kept() + begun);
}
void LastMatch::fee_is_back() { note(std::string(" 0") + (has_begun() ? begun : "")); }
void LastMatch::is_over() { note(" over"); }
bool LastMatch::has_begun() { return kept().ends_with(begun); }
bool LastMatch::was_over() { return kept().ends_with(" over"); }
bool LastMatch::was_rematch() { return kept().find(" rematch") != std::string::npos; }

std::optional<std::int64_t> LastMatch::paid_before(const std::string& id) {
  if (id.empty() || !kept().starts_with(id + " ")) return {};
  return paid();
}
std::int64_t LastMatch::paid() {
  const std::string match = kept();
  const auto words = split(match, ' ');  // they lie in it
  std::int64_t paid = 0;
  return words.size() > 1 && read_value(words[1], paid) ? paid : 0;
}

}  // namespace game
