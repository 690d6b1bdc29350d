#include "game/pitch/bowling/closed_pitch_points.hpp"

#include <algorithm>

#include "game/core/event_bus.hpp"
#include "game/pitch/bowling/bowling_c.hpp"
#include "game/pitch/bowling/bowling_m.hpp"
#include "game/pitch/bowling/delivery_data.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

Ref<BpcDeactivator_M>& BpcDeactivator_M::instance = initially();

SCENE_FIELDS(PitchZones, deactivators)
SCENE_FIELDS(BpcDeactivator)
SCENE_FIELDS(BpcDeactivator_M, bpDeactivatedObjectParent)

// ---- the zones

void PitchZones::created() {
  if (Bowling_M::playerInput != Bowling_M::TapInput) return;
  lay_out_pitch_points();
  for (int type = 0; type < 12; ++type)
    for (int release_point = 0; release_point < 4; ++release_point) lay_out_forbidden(type, release_point);
}

void PitchZones::lay_out_pitch_points() {
  for (int line = 0; line < 28; ++line)
    for (int length = 0; length < 30; ++length) {
      const DeliveryKey point{0, 0, line, length};
      const auto zone = spawn(point.pitch_point(), &node());
      zone->tag = "BouncePoint";
      zone->local.position = DeliveryData::asset().pitch_point(point);
      zone->add<Volume>()->size = {0.09f, 0.1f, 0.29f};
    }
}

// The lines on which no ball of this type and release point can pitch: one zone on either side.
void PitchZones::lay_out_forbidden(int typeIndex, int releasePoint) {
  int first = 27, last = 0;
  for (auto& ball : DeliveryData::asset().allDeliveriesFile)
    if (const auto key = DeliveryKey::read(ball.key); key.type == typeIndex && key.release_point == releasePoint) {
      first = std::min(first, key.line);
      last = std::max(last, key.line);
    }
  if (first > last) {
    first = 2;
    last = 25;
  }
  const auto group = spawn(std::to_string(typeIndex) + "_" + std::to_string(releasePoint), deactivators);
  group->activate(false);
  for (auto [from, to] : {std::pair(0, first - 1), std::pair(last + 1, 27)}) {
    const auto zone = spawn("Zone", group);
    auto volume = zone->add<Volume>();
    volume->moving = true;  // otherwise it doesn't notice the pitch points, which don't move
    const float left = DeliveryData::asset().GetLineXCoords(std::max(from, 0)),
                right = DeliveryData::asset().GetLineXCoords(std::min(to, 27));
    zone->local.position = {(left + right) / 2, 0, 2.77f};
    volume->size = {from > to ? 0.001f : left - right + 0.05f, 0.1f, 9.14f};
  }
  group->add<BpcDeactivator>();
}

void BpcDeactivator::enabled() {
  for (auto& zone : node().get_all<Volume>()) zone->entered.while_enabled({this, &BpcDeactivator::OnTriggerEnter});
}
void BpcDeactivator::OnTriggerEnter(Volume& zone) {
  if (zone.node().tag == "BouncePoint") zone.node().activate(false);
}

void BpcDeactivator_M::enabled() {
  PalvEventHandler::while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY,
                                  {this, &BpcDeactivator_M::EventReceivedBothReadyDelivery});
  PalvEventHandler::while_enabled(EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME,
                                  {this, &BpcDeactivator_M::EventBowlerAnimationAtReleaseFrame});
}

void BpcDeactivator_M::AssignObjects() {
  for (auto& child : node().children())
    if (auto group = child->get<BpcDeactivator>()) bpcDeactivators.push_back(group);
}

void BpcDeactivator_M::EventReceivedBothReadyDelivery() {
  if (bpcDeactivators.empty()) return;  // there are none with the swipe input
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

}  // namespace game
