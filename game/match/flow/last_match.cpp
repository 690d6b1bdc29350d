#include "game/match/flow/last_match.hpp"

#include "engine/runtime/values.hpp"
#include "engine/storage/preferences.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/core/preference.hpp"

namespace game {

// "ID COINS" or "ID rematch", followed by " begun" after the first ball. At the end "ID over".
static const OfAccount<std::string> kept{"LastMatchBegun"};
static void note(const std::string& state) {
  const auto last = kept.get();
  kept.set(last.substr(0, last.find(' ')) + state);
}

void LastMatch::begins(const std::string& id, std::int64_t paid) { kept.set(id + " " + std::to_string(paid)); }
void LastMatch::begins_again() {
  note(" rematch");
  preferences::save();
}
static constexpr const char* begun = " begun";
void LastMatch::first_ball() {
  if (!has_begun()) kept.set(kept.get() + begun);
}
void LastMatch::fee_is_back() { note(std::string(" 0") + (has_begun() ? begun : "")); }
void LastMatch::is_over() { note(" over"); }
bool LastMatch::has_begun() { return kept.get().ends_with(begun); }
bool LastMatch::was_over() { return kept.get().ends_with(" over"); }
bool LastMatch::was_rematch() { return kept.get().find(" rematch") != std::string::npos; }

std::optional<std::int64_t> LastMatch::paid_before(const std::string& id) {
  if (id.empty() || !kept.get().starts_with(id + " ")) return {};
  return paid();
}
std::int64_t LastMatch::paid() {
  const std::string match = kept.get();
  const auto words = split(match, ' ');  // views into `match`
  std::int64_t paid = 0;
  return words.size() > 1 && read_value(words[1], paid) ? paid : 0;
}

}  // namespace game
