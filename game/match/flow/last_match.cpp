#include "game/match/flow/last_match.hpp"

#include "engine/runtime/values.hpp"
#include "engine/storage/preferences.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/core/preference.hpp"

namespace game {

// "ID COINS" or "ID rematch", followed by " begun" after the first ball. At the end "ID over".
static const AccountPreference<std::string> stored_match{"LastMatchBegun"};
static const AccountPreference<std::string> stored_cards{"LastMatchCards"};  // "OVER CARDS"
static void replace_state(const std::string& state) {
  const auto last = stored_match.get();
  stored_match.set(last.substr(0, last.find(' ')) + state);
}

void LastMatch::start(const std::string& id, std::int64_t fee) {
  stored_match.set(id + " " + std::to_string(fee));
  stored_cards.remove();
}
void LastMatch::start_rematch() {
  replace_state(" rematch");
  stored_cards.remove();
  preferences::save();
}
static constexpr const char* begun_suffix = " begun";
void LastMatch::mark_begun() {
  if (!has_begun()) stored_match.set(stored_match.get() + begun_suffix);
}
void LastMatch::mark_over() { replace_state(" over"); }
bool LastMatch::has_begun() { return stored_match.get().ends_with(begun_suffix); }
bool LastMatch::was_over() { return stored_match.get().ends_with(" over"); }
bool LastMatch::was_rematch() { return stored_match.get().find(" rematch") != std::string::npos; }

bool LastMatch::is(const std::string& id) { return !id.empty() && stored_match.get().starts_with(id + " "); }
std::int64_t LastMatch::fee_paid() {
  const std::string match = stored_match.get();
  const auto words = split(match, ' ');  // views into `match`
  std::int64_t fee = 0;
  return words.size() > 1 && read_value(words[1], fee) ? fee : 0;
}

void LastMatch::store_cards(int over, const std::string& cards) {
  stored_cards.set(std::to_string(over) + " " + cards);
  preferences::save_soon();  // the game may be killed during this ball
}
std::string LastMatch::cards(int over) {
  const std::string stored = stored_cards.get(), prefix = std::to_string(over) + " ";
  return stored.starts_with(prefix) ? stored.substr(prefix.size()) : "";
}

}  // namespace game
