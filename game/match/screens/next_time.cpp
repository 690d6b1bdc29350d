#include "game/match/screens/next_time.hpp"

#include "game/club/account/player_data_info.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/preference.hpp"
#include "game/pitch/batting/better_swipe.hpp"
#include "game/pitch/bowling/bowlers_memory.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

NextTime::Played& NextTime::played = each_match();
std::optional<NextTime::Advice>& NextTime::told = each_match();

SCENE_FIELDS(NextTime)

static const OfAccount<int> told_last{"AdviceAfterDefeat", -1};

void NextTime::enabled() {
  InningsGameState::enabled();
  the_match().while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &NextTime::swiped});
}

void NextTime::swiped() {
  if (!the_match().player_bats() || the_match().practice()) return;
  ++played.balls;
  const int result = the_match().result_to_show();
  if (result >= 4 && result != wicket) return;  // nobody asks how
  switch (flaw_of_swipe()) {
    case Flaw::none:
      break;
    case Flaw::too_soon:
      ++played.too_soon;
      break;
    case Flaw::too_late:
      ++played.too_late;
      break;
    case Flaw::wrong_way:
      ++played.wrong_way;
      break;
  }
}

void NextTime::OnUpdatingScores() {
  const auto& memory = BowlersMemory::instance;
  const int runs = the_match().result_to_show() == wicket ? 0 : the_match().result_to_show();
  if (the_match().practice()) return;
  if (the_match().player_bats()) played.runs += runs;
  if (!the_match().player_bowls() || !memory) return;
  ++played.bowled, played.conceded += runs;
  if (memory->last_was_good()) ++played.on_the_best;
}

NextTime::Advice NextTime::advice() {
  if (told) return *told;
  Played all = played;
  const auto& roster = PlayerRoster2::instance();
  const auto& side = roster.teamConfiguration.tmChar;
  for (int man : side) all.levels -= roster.GetCurrentUpgradeLevelOfCharacter(man);
  for (int man : roster.opponentTeamConfiguration.tmChar)
    all.levels += PlayerDataInfo::GetOpponentChracterUpgradeLevel(man);
  const auto rarity = CharacterSystem4_Data::GetCharacterRarity;
  const bool has_stand_ins = std::ranges::any_of(side, [&](int man) { return rarity(man) == Rarity::Common; });
  for (const auto& man : roster.unlockedCharacters.unlockedCharacters)
    if (has_stand_ins && man.recoveryEndTime != -1 && rarity(man.charId) > Rarity::Common) ++all.resting;
  told = advice(all, told_last.get());
  told_last.set(told->about);
  return *told;
}

NextTime::Advice NextTime::advice(const Played& p, int last) {
  // What each has cost, in runs: about as `hands auto` plays with this flaw and without it (docs/balls.md). Who has hit
  // boundaries in spite of it has lost little by it.
  constexpr float good_swipe = 3.4f, level = .5f, tired_man = 2;
  const float bad_swipe = std::max(0.f, good_swipe - float(p.runs) / float(std::max(1, p.balls))),
              bad_place = float(p.conceded) / float(std::max(1, p.bowled));
  const auto share = [](int count, int all) -> std::string {  // an exact one sounds made up
    return 2 * count > all ? "most" : 4 * count > all ? "many" : "some";
  };
  struct Found {
    float cost;
    Advice advice;
  } found[]{
      {bad_swipe * float(p.too_soon),
       {"You swiped too soon at " + share(p.too_soon, p.balls) + " balls", "Let the ball leave his hand first!"}},
      {bad_swipe * float(p.too_late),
       {"You were too late at " + share(p.too_late, p.balls) + " balls", "Swipe when it leaves his hand!"}},
      {bad_swipe * float(p.wrong_way),
       {"You swiped the wrong way at " + share(p.wrong_way, p.balls) + " balls", "Ring on the left? Swipe left!"}},
      {bad_place * float(p.bowled - p.on_the_best),
       {"You missed the best spots with " + share(p.bowled - p.on_the_best, p.bowled) + " balls",
        "Aim where the pitch glows!"}},
      {level * float(p.levels), {"Their men had higher levels than yours", "UPGRADE makes your men better!"}},
      {tired_man * float(p.resting),
       {std::to_string(p.resting) + " of your best men were resting", "Your side is stronger when they're back!"}},
  };
  for (int i = 0; i < int(std::size(found)); ++i) {
    found[i].advice.about = i;
    if (i == last) found[i].cost = 0;
  }
  const auto& most = *std::ranges::max_element(found, {}, &Found::cost);
  constexpr float worth_a_word = 3;
  return most.cost < worth_a_word ? Advice{} : most.advice;
}

}  // namespace game
