#include "game/match/flow/last_match.hpp"

#include "engine/runtime/values.hpp"
#include "engine/storage/preferences.hpp"
#include "game/club/account/player_data_info.hpp"

namespace game {

// "ID COINS", "ID rematch" or "ID over"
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
void LastMatch::is_over() { note(" over"); }
bool LastMatch::was_over() { return kept().ends_with(" over"); }
bool LastMatch::was_rematch() { return kept().ends_with(" rematch"); }

std::optional<std::int64_t> LastMatch::paid_before(const std::string& id) {
  if (id.empty() || !kept().starts_with(id + " ")) return {};
  return paid();
}
std::int64_t LastMatch::paid() {
  const auto last = kept();
  std::int64_t paid = 0;
  return read_value(last.substr(last.find(' ') + 1), paid) ? paid : 0;
}

}  // namespace game
