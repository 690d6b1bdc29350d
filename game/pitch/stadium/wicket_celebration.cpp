#include "game/pitch/stadium/wicket_celebration.hpp"

#include "game/pitch/batting/sector_highlighter.hpp"
#include "game/pitch/batting/striker.hpp"
#include "game/pitch/bowling/bounce_ring.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/fielding_side.hpp"
#include "game/pitch/stadium/cut_scene_camera_controller.hpp"

namespace game {

namespace {

struct CelebrationSpot {
  float offset, distance_behind;  // metres from the hero, from the camera's view
  float run_angle;                // direction of the run, in degrees from the camera's direction
};
// The other side is free for the dismissed batter.
constexpr CelebrationSpot spots[]{{0.95f, 0.1f, 215}, {0.35f, 1.3f, 190}, {1.4f, 1.1f, 205}};
// Between the catcher and a fielder who is already there.
constexpr CelebrationSpot spot_beside_fielder{0.62f, 0.55f, 190};
constexpr float group_offset = 0.5f;  // metres from the hero

struct OriginalPlacement {  // the original place of a guest
  Ref<Node> body;
  Vector3 position;
  Quaternion rotation;
};
std::vector<OriginalPlacement>& original_placements = each_match();

Vector3 direction_of_yaw(float heading) { return {sine(heading), 0, cosine(heading)}; }

void place_celebrant(FieldingManager_C2& fielder, int number, Vector3 position, float yaw) {
  Node& body = fielder.body();
  fielder.DeactivateFielderBody(true);  // the match camera may have hidden the figure
  original_placements.push_back({&body, body.position(), body.rotation()});
  body.position({position.x, body.position().y, position.z});
  body.euler({0, yaw, 0});
  Animator& figure = *fielder.fielderAnimation->anim;
  figure.clip("73", find_clip("fielder/joins " + std::to_string(number)));
  figure.speed = 1;
  figure.trigger("Cheerup");
}

}  // namespace

void return_fielders() {
  for (auto& original : original_placements)
    if (original.body) {
      original.body->position(original.position);
      original.body->rotation(original.rotation);
    }
  original_placements.clear();
}

// The dismissed batter walks away behind them, with the head down.
static void place_dismissed_batter(Vector3 hero, float heading, float side) {
  const auto& striker = BatsmanController2::instance;
  if (!striker) return;
  const auto point_at = [&](float aside, float behind) {
    return hero + direction_of_yaw(heading + 90) * (side * aside) + direction_of_yaw(heading) * behind;
  };
  const float inward_shift = side > 0 ? 0.4f : 0;  // because the camera moves round the group
  const Vector3 from = point_at(1.1f - inward_shift, 5), direction = point_at(2.2f, 9) - from;
  striker->walk_off({from.x, 0, from.z}, arc_tangent(direction.x, direction.z));
}

// Hides advice and timing of the last ball, which would cover the dismissed batter in a close-up.
void hide_advice() {
  const auto advice = find_any<SectorHighlighter>();
  if (advice) advice->hide_all();
  if (the_match().tutorial) return;  // the coach explains the rest
  if (advice) advice->stop_routines();
  if (const auto ring = find_any<BpLengthIndicator>()) ring->HideAllIndicators();
}

void gather_fielders(Vector3 hero, float heading, TakenSide taken_side) {
  const auto field = FieldingManagerNew_M::instance;
  if (!field) return;
  hide_advice();
  // First come fielders who would block the camera's view, then the bowler, whose wicket it is, then the nearest ones.
  const auto blocks_view = [&](Vector3 position) {
    const Vector3 from_hero = position - hero;
    return dot(from_hero, direction_of_yaw(heading)) < 0 &&
           std::abs(dot(from_hero, direction_of_yaw(heading + 90))) < 3;
  };
  std::vector<Ref<FieldingManager_C2>> candidates;
  for (auto& fielder : field->fielders)
    if (fielder->fielderType != FielderType::KEEPER && distance(fielder->body().position(), hero) > 0.1f &&
        distance(fielder->ground_position(), hero) > 0.1f)
      candidates.push_back(fielder);
  std::ranges::stable_sort(candidates, {}, [&](const Ref<FieldingManager_C2>& fielder) {
    if (fielder->fielderType == FielderType::BOWLER) return 0.f;
    const Vector3 position = fielder->body().position();
    return blocks_view(position) && distance(position, hero) < 12 ? -1 : 1 + distance(position, hero);
  });
  const float free_side = taken_side == TakenSide::left ? 1.f : -1.f;
  place_dismissed_batter(hero, heading, free_side);
  if (const auto camera = CutSceneCameraController::instance) camera->make_room_beside(-free_side * group_offset);
  int number = 0;
  const auto spots_to_fill =
      taken_side == TakenSide::none ? std::span<const CelebrationSpot>(spots) : std::span(&spot_beside_fielder, 1);
  for (const CelebrationSpot& spot : spots_to_fill) {
    if (number >= int(candidates.size())) return;
    const Vector3 position = hero - direction_of_yaw(heading + 90) * (free_side * spot.offset) +
                             direction_of_yaw(heading) * spot.distance_behind;
    place_celebrant(*candidates[std::size_t(number)], number, position,
                    heading + 180 - free_side * (spot.run_angle - 180));
    ++number;
  }
}

}  // namespace game
