#include "game/match/over_change_m.hpp"

#include "game/match/delivery_result.hpp"
#include "game/match/innings_manager_m.hpp"
#include "game/match/match_context.hpp"
#include "game/match/over_change_c.hpp"
#include "game/match/player_selection_c.hpp"

void OverChange_M::Init(Ref<OverChange_C> view, Ref<InningsManager_M> innings) {
  overChange_C = view, inningsManagerM = innings;
  view->Init(this);
}
void OverChange_M::ShowOverChangeScreen() { overChange_C->ShowOverChangeScreen(); }

void OverChange_M::StartNewOver() {
  auto choice = find_any<PlayerSelection_C>();
  if (the_match().result_to_show() == wicket) choice->ShowBatsmanAndBowlerSelectionUI();
  else choice->ShowBowlerSelectionUI();
}
