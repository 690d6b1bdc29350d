#include "game/pitch/bowling/bounce_ring.hpp"

#include "engine/render/mesh_renderer.hpp"
#include "game/core/event_bus.hpp"
#include "game/core/people/delivery_type.hpp"
#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/crease.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/board/ball_mood.hpp"
#include "game/pitch/bowling/bot_logic.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "game/pitch/bowling/delivery_data.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/stadium/camera_controller.hpp"

namespace game {

SCENE_FIELDS(BpLengthIndicator, bounceIndicatorRing, middle, way, batsmanBounceLengthDeactivationTime, shown_to_bowler,
             height)

void BpLengthIndicator::enabled() {
  InningsGameState::enabled();
  auto& match = the_match();
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &BpLengthIndicator::ball_begins});
  match.while_enabled(EVENT_START_NEW_DELIVERY, {this, &BpLengthIndicator::EventOnReceivedDeliverySelected});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &BpLengthIndicator::EventOnBall2ContactFrame});
  for (EventID step : {EVENT_ON_MOVE_PLAYER_TO_LEFT, EVENT_ON_MOVE_PLAYER_TO_RIGHT})
    PalvEventHandler::while_enabled(step, {this, &BpLengthIndicator::batsman_steps});
  Powerup_C::OnSelectingPowerup.while_enabled({this, &BpLengthIndicator::OnClickPowerupButton});
}

void BpLengthIndicator::EventOnReceivedDeliverySelected() {
  if (shown_to_bowler ? !the_match().player_bowls() : !the_match().player_bats()) return;
  hasRecieved102 = hasSelectedpowerup = true;
  ShowBpLengthIndicator();
}

static bool bends(const std::string& delivery) { return DeliveryType::movement(DeliveryKey::read(delivery).type) != 0; }
static bool first_arena() { return !the_match().tutorial && the_match().player_arena() <= 1; }

bool BpLengthIndicator::has_arrow(const std::string& ball) {
  const auto& match = the_match();
  return match.beginner() || ((match.tutorial || first_arena()) && (misleads(ball) || unclear(ball)));
}

// Explain the ball early: once the ring is visible, players don't read. A bot's ball is already known at this time.
void BpLengthIndicator::ball_begins() {
  const auto& match = the_match();
  const bool known = BotLogic::instance && !match.against_person() && !match.practice() && !match.tutorial;
  constexpr double photo_has_flown = 0.7;
  if (known && match.player_bats()) after(photo_has_flown, {this, &BpLengthIndicator::announce}, replace);
}
void BpLengthIndicator::announce() {
  const std::string ball = BotLogic::comes_next(), name = AllDeliveries2::surprise(ball);
  if (!BallMood::instance || BallMood::speaks()) return;
  constexpr double until_the_ring = 2.2;
  if (the_match().beginner()) {
    if (!explained_++) BallMood::instance->hint("FOLLOW A GREEN ARROW", "On red a fielder waits", until_the_ring);
  } else if (!name.empty()) BallMood::instance->hint(name.c_str(), what_to_make_of(ball), until_the_ring);
  else if (has_arrow(ball) && misleads(ball) && bends(ball) && explained_++ < 3)
    BallMood::instance->hint("IT BENDS", "Swipe along the arrow!", until_the_ring);
}
std::string BpLengthIndicator::what_to_make_of(const std::string& ball) {
  return has_arrow(ball)  ? "It bends: follow the arrow!"  // true for all balls that have a name
         : misleads(ball) ? "It bends: don't trust the ring!"
                          : "Bends a little: trust the ring!";
}

void BpLengthIndicator::ShowBpLengthIndicator() {
  if (!std::exchange(hasSelectedpowerup, false)) return;
  ShowBounceIndicatorRingOnBatsman(AllDeliveries2::GetLengthIndicatorBasedOnBpcLineAndLength());
  show_help();
}
void BpLengthIndicator::batsman_steps() {
  if (bounceIndicatorRing->active()) show_help();
}
// After a step aside the batter meets the ball on another line, so the marks on the grass would be wrong.
void BpLengthIndicator::show_help() {
  const auto& batting = Batting_M::instance;
  if (batting && batting->defaultPositionIndex) return hide_help();
  const std::string ball = AllDeliveries2::GetDeliveryKey();
  show_middle_for(ball);
  if (the_match().player_bats() && has_arrow(ball)) show_way_for(ball);
}
void BpLengthIndicator::ShowBounceIndicatorRingOnBatsman(Vector3 place) {
  cancel({this, &BpLengthIndicator::HideAllIndicators});  // scheduled by the previous ball
  bounceIndicatorRing->position(place + Vector3{0, height, 0});
  bounceIndicatorRing->activate(true);
  // The ring shrinks to its size, to attract attention.
  pulse_.kill();
  bounceIndicatorRing->local.scale = {3, 1, 3};
  pulse_ = scale_to(bounceIndicatorRing, {1, 1, 1}, 0.45).ease(Ease::out_back);
}

// ---- where to swipe: the strip is shown in every match, arrows only to beginners

constexpr float middle_of_strip = 0.16f, half_strip = 0.17f;  // metres towards a right-hander's off side

enum Way { left, down_left, down, down_right, right };  // direction of a swipe on a right-hander's screen
struct Ways {
  Way by_ring, best;
  bool clear;  // false if the ring is on the edge of the strip, unless both directions are right
};
constexpr int perfect = 1, good = 2;  // timing windows
static bool caught_in(float sector, int window) {
  const auto& row = FielderData::row(allocation_key(OutType::Runs, level_of_clean_hits(), window, sector));
  return row.runs[first_able_candidate(row)] == wicket;
}
static bool caught_in(float sector) { return caught_in(sector, perfect) || caught_in(sector, good); }
// For a left-hander, a swipe into a whole sector counts as half a sector further.
static float played(float sector) { return the_match().right_handed() ? sector : sector + 0.5f; }
// Of a catch: 0 none, 1 just beside this direction (players don't swipe exactly), 2 in this direction.
static int risk(Way way) {
  constexpr int bearings[]{270, 190, 180, 170, 90};
  const float sector = played(sector_of_swipe(bearings[way]));
  return caught_in(sector) ? 2 : caught_in(sector - 0.5f) || caught_in(sector + 0.5f);
}
static BallAtBat at_bat(const std::string& delivery) {
  const DeliveryLogicAsset2 ball = DeliveryData::asset().GetDeliverylogicAsset(delivery);
  const int line = std::clamp(ball.GetCorrectedCpLine(), 1, 6);
  return {line, ball.GetRawCpLength(),
          lateral_index(the_match().release_point(), DeliveryKey::read(delivery).type, line)};
}
static Ways ways_for(const std::string& delivery) {
  const BallAtBat met = at_bat(delivery);
  const float aside = DeliveryData::asset().GetLineXCoords(DeliveryKey::read(delivery).line) - middle_of_strip;
  constexpr int sectors[]{7, 5, 0, 4, 2};  // straight down is between two sectors
  const auto hits = [&](Way to) { return to == down ? met.right(4) && met.right(5) : met.right(sectors[to]); };
  const Way by_ring = aside > half_strip ? left : aside < -half_strip ? right : down;
  const bool clear = std::abs(std::abs(aside) - half_strip) > 0.1f || (hits(down) && hits(aside > 0 ? left : right));
  if (hits(by_ring)) return {by_ring, by_ring, clear};
  Way best = by_ring;
  int least = 6;  // avoid directions in which a fielder could catch the ball
  for (Way way : {left, right, down_left, down_right}) {
    // Cost by risk. The diagonal ways down cost more, because they are harder to follow.
    constexpr int to_the_side[]{0, 1, 4}, down_aslant[]{2, 3, 5};
    if (!hits(way)) continue;
    const int cost = (way == left || way == right ? to_the_side : down_aslant)[risk(way)];
    if (cost < least) best = way, least = cost;
  }
  return {by_ring, best, clear};
}
// Shown in every match, to keep the rule of the lessons true: without a strip, never swipe down.
void BpLengthIndicator::show_middle_for(const std::string& delivery) {
  const auto& match = the_match();
  if (!middle || !match.player_bats()) return;
  middle->local.position.x = match.right_handed() ? middle_of_strip : -middle_of_strip;
  middle->local.scale.x = 2 * half_strip;
  middle->activate(ways_for(delivery).best == down);
}

bool BpLengthIndicator::unclear(const std::string& delivery) { return !ways_for(delivery).clear; }
bool BpLengthIndicator::misleads(const std::string& delivery) {
  const Ways ways = ways_for(delivery);
  return ways.best != ways.by_ring;
}

static Way as_seen(Way way) { return the_match().right_handed() ? way : Way(right - way); }

static bool has_halves(int seen) { return seen != 4 && seen != 9; }
// The parts of a sector on the screen in which a perfect hit can't be caught.
static std::vector<float> safe_halves(int seen) {
  std::vector<float> halves{float(seen)};
  if (has_halves(seen)) halves.push_back(float(seen) + 0.5f);
  std::erase_if(halves, [](float half) {
    return caught_in(CharactersBattingLogic3::GetSectorBasedOnRightLeftHandedBatsman(half), perfect);
  });
  return halves;
}
static std::vector<int> sectors_of(Way way) {
  static const std::vector<int> sectors[]{{7}, {5}, {4, 5}, {4}, {2}};
  // A left-hander may be caught anywhere in the sector beside the bowler. The next sector is also right for such balls.
  const bool guarded =
      way == down_left && safe_halves(CharactersBattingLogic3::GetSectorForLeftHandedBatsman(5)).empty();
  return guarded ? std::vector{6} : sectors[way];
}

Vector2 BpLengthIndicator::way_to_swipe(const std::string& delivery) {
  constexpr Vector2 ways[]{{-1, 0}, {-0.17f, -1}, {0, -1}, {0.17f, -1}, {1, 0}};
  const Way best = ways_for(delivery).best;
  const Vector2 straight = ways[as_seen(best)];
  std::vector<float> lit;
  for (int sector : sectors_of(best))
    std::ranges::copy(safe_halves(CharactersBattingLogic3::GetSectorForLeftHandedBatsman(sector)),
                      std::back_inserter(lit));
  if (lit.empty() || std::ranges::count(lit, sector_of_swipe(int(swipe_bearing(straight))))) return straight;
  const float bearing = middle_of_sector(lit.front());
  return {sine(bearing), cosine(bearing)};
}

std::string BpLengthIndicator::where_to_swipe(const std::string& delivery, int swiped) {
  constexpr const char *by_side[]{"The ring was on the left: swipe left!", "",
                                  "The ring was on the white strip: swipe down!", "",
                                  "The ring was on the right: swipe right!"},
      *bent[]{"It bent: swipe left!", "It bent: swipe down to the left!", "", "It bent: swipe down to the right!",
              "It bent: swipe right!"};
  const auto [by_ring, best, clear] = ways_for(delivery);
  // A ring on the edge of the strip looks as if it were on the strip.
  const bool ring_says_it = best == by_ring && (clear || best == down || !has_arrow(delivery));
  if (!ring_says_it) {
    if (bends(delivery)) return bent[as_seen(best)];
    if (the_match().beginner()) return "Wrong side! Swipe along a green arrow.";
    if (has_arrow(delivery)) return "Swipe along the arrow!";
  }
  if ((best == left || best == right) && std::ranges::count(sectors_of(down), swiped))
    return "Swipe down only if the ring lies on a white strip!";
  return ring_says_it ? by_side[as_seen(best)] : "";
}

// For a swipe that was only slightly off: the player knew the direction.
std::string BpLengthIndicator::nearly_right(const std::string& delivery, int swiped) {
  constexpr struct {
    Way way;
    std::array<int, 2> beside;  // sectors next to it
  } straight[]{{left, {6, 8}}, {down, {3, 6}}, {right, {1, 3}}};
  const Way best = ways_for(delivery).best;
  for (auto& [way, beside] : straight)
    if (way == best && std::ranges::count(beside, swiped))
      return as_seen(way) == down   ? "Nearly! Swipe straight down!"
             : as_seen(way) == left ? "Nearly! Swipe straight left!"
                                    : "Nearly! Swipe straight right!";
  return "";
}

// Only diagonal sectors count: the first match's hint shows the straight ones, so they must stay green.
static bool fielder_waits(int sector) {  // for a catch, in the sector or beside it
  constexpr std::array aslant{1, 3, 6, 8};
  const float at = played(float(sector));
  return std::ranges::count(aslant, sector) && (caught_in(at) || caught_in(at - 0.5f) || caught_in(at + 0.5f));
}

// Marks sectors on the grass around the batter, as in the lessons. Green parts are those in which a perfect hit can't
// be caught. In a beginner's first match all right sectors are marked, and those next to a waiting fielder are red.
void BpLengthIndicator::show_way_for(const std::string& delivery) {
  if (!way) return;
  const bool beginner = the_match().beginner();
  const auto best = sectors_of(ways_for(delivery).best);
  const BallAtBat met = at_bat(delivery);
  for (int sector = 0; sector < 10; ++sector) {
    const int seen = CharactersBattingLogic3::GetSectorForLeftHandedBatsman(sector);
    const auto safe = safe_halves(seen);
    const bool red = beginner && (safe.empty() || fielder_waits(sector)),
               half = !red && safe.size() == 1 && has_halves(seen);
    const auto& lit = way->child(std::size_t(seen));
    lit->activate(beginner ? met.right(sector) : !safe.empty() && std::ranges::count(best, sector) > 0);
    const auto& shape = lit->get<MeshRenderer>();
    shape->mesh.name = half ? "half_sector_" + decimal(safe[0]) : "sector_" + std::to_string(seen);
    shape->own_material().color = red ? Color{1, 0.2f, 0.1f, 1} : Color{0.62f, 1, 0.1f, 1};
  }
  way->activate(true);
}

void BpLengthIndicator::HideAllIndicators() {
  bounceIndicatorRing->activate(false);
  hide_help();
}
void BpLengthIndicator::hide_help() {
  for (auto& help : {middle, way})
    if (help) help->activate(false);
}

// Until the release, players watch the ring behind the bowler and the ball in the bowler's hand.
bool BpLengthIndicator::bowler_hides_it() const {
  if (!bounceIndicatorRing->active() || !bowler_->ball->active() || !CameraController::instance) return false;
  const Vector3 eye = CameraController::instance->mainCamera->node().position(), hips = bowler_->bowlerHip->position();
  const auto hides = [&](Vector3 place) {
    // Fraction of the line of sight at which it passes the bowler.
    const float part = (hips.z - eye.z) / (place.z - eye.z);
    const Vector3 seen_at = lerp(eye, place, part) - hips;
    return part > 0 && part < 1 && std::abs(seen_at.x) < 0.8f && seen_at.y > -1.2f && seen_at.y < 1.25f;
  };
  constexpr Vector3 far_in_the_sector{0, 0, 9};
  return hides(bounceIndicatorRing->position()) || (arrow_leads_to_him() && hides(far_in_the_sector));
}
bool BpLengthIndicator::arrow_leads_to_him() const {
  return way && way->active() && !the_match().beginner() && std::ranges::any_of(sectors_of(down), [this](int sector) {
           return way->child(std::size_t(sector))->active();
         });
}
void BpLengthIndicator::late_update() {
  if (!bowler_) bowler_ = find_any<BowlerController2>();
  constexpr float through_him = 0.42f, seconds = 0.2f;
  if (bowler_) bowler_->fade_to(bowler_hides_it() ? through_him : 1, float(now().delta) / seconds);
}

void BpLengthIndicator::EventOnBall2ContactFrame() {
  if (way) way->activate(false);
  after(batsmanBounceLengthDeactivationTime, {this, &BpLengthIndicator::HideAllIndicators}, replace);
}

void BpLengthIndicator::OnClickPowerupButton(PowerUpType kind) {
  if (kind != PowerUpType::BounceIndicator) return;
  hasSelectedpowerup = true;
  if (hasRecieved102) ShowBpLengthIndicator();
}

}  // namespace game
