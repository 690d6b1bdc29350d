#include "game/bowling/bpc_deactivator.hpp"
#include "game/bowling/bowling_c.hpp"
#include "game/core/palv_event_handler.hpp"
#include "game/match/innings_manager_m.hpp"
#include "game/match/match_context.hpp"

void BpcDeactivator::enabled() {
  for (auto& zone : node().get_all<Volume>()) zone->entered.while_enabled({this, &BpcDeactivator::OnTriggerEnter});
}
void BpcDeactivator::OnTriggerEnter(Volume& zone) {
  if (zone.node().tag == "BouncePoint") zone.node().activate(false);
}

void BpcDeactivator_M::enabled() {
  InningsManager_M::OnInningsStateChange.while_enabled({this, &BpcDeactivator_M::OnStateChange});
  PalvEventHandler::AddListener(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &BpcDeactivator_M::EventReceivedBothReadyDelivery});
  PalvEventHandler::AddListener(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, {this, &BpcDeactivator_M::EventBowlerAnimationAtReleaseFrame});
}

// It listens to one ball only: until the innings moves on, or it is enabled again.
void BpcDeactivator_M::OnStateChange() {
  PalvEventHandler::RemoveListener(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &BpcDeactivator_M::EventReceivedBothReadyDelivery});
  PalvEventHandler::RemoveListener(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, {this, &BpcDeactivator_M::EventBowlerAnimationAtReleaseFrame});
}

void BpcDeactivator_M::AssignObjects() {
  for (auto& child : node().children())
    if (auto group = child->get<BpcDeactivator>()) bpcDeactivators.push_back(group);
}

void BpcDeactivator_M::EventReceivedBothReadyDelivery() {
  const auto view = find_any<Bowling_C>();
  EnableCorrectDeactivator(view ? view->dtTempValue : 0, the_match().release_point());
  after(2, {this, &BpcDeactivator_M::DisableDeactivator});
}

void BpcDeactivator_M::mirror_for_left_hander() {
  auto& scale = bpcDeactivators.at(index)->node().local.scale;
  if (!the_match().right_handed()) scale.x = -scale.x;
}

void BpcDeactivator_M::EnableCorrectDeactivator(int typeIndex, int releasePoint) {
  index = releasePoint + 4 * typeIndex;
  mirror_for_left_hander();
  CreateDuplicateInstanceOfSelecetdDTRP();
  bpcDeactivators.at(index)->node().activate(true);
}

void BpcDeactivator_M::CreateDuplicateInstanceOfSelecetdDTRP() {
  Node& group = bpcDeactivators.at(index)->node();
  const auto marking = copy(&group, bpDeactivatedObjectParent);
  marking->name = group.name;
  marking->position(group.position());
  for (std::size_t i = 0; i < 2; ++i) marking->child(i)->tag = "BpcDeactivator";
  marking->activate(true);
}

void BpcDeactivator_M::DisableDeactivator() {
  bpcDeactivators.at(index)->node().activate(false);
  mirror_for_left_hander();
}

void BpcDeactivator_M::RemoveInstantiatedObjectFromParent() {
  for (auto& marking : bpDeactivatedObjectParent->children()) marking->destroy();
}
