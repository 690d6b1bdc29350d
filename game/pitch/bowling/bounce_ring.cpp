#include "game/pitch/bowling/bounce_ring.hpp"

#include "engine/render/mesh_renderer.hpp"
#include "game/core/event_bus.hpp"
#include "game/core/people/delivery_type.hpp"
#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/crease.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/board/ball_mood.hpp"
#include "game/pitch/board/score_board.hpp"
#include "game/pitch/bowling/bot_logic.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "game/pitch/bowling/delivery_data.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"
#include "game/pitch/fielding/non_striker_controller.hpp"
#include "game/pitch/stadium/camera_controller.hpp"
#include "records/match/messages.hpp"

namespace game {

SCENE_FIELDS(BpLengthIndicator, bounceIndicatorRing, middle, side, way, batsmanBounceLengthDeactivationTime)

void BpLengthIndicator::enabled() {
  InningsGameState::enabled();
  auto& match = the_match();
  match.while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &BpLengthIndicator::on_ball_started});
  match.while_enabled(EVENT_START_NEW_DELIVERY, {this, &BpLengthIndicator::EventOnReceivedDeliverySelected});
  match.while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &BpLengthIndicator::EventOnBall2ContactFrame});
  for (EventID step : {EVENT_ON_MOVE_PLAYER_TO_LEFT, EVENT_ON_MOVE_PLAYER_TO_RIGHT})
    PalvEventHandler::while_enabled(step, {this, &BpLengthIndicator::on_batsman_step});
  Powerup_C::OnSelectingPowerup.while_enabled({this, &BpLengthIndicator::OnClickPowerupButton});
  MatchEvents::match_finished.while_enabled({this, &BpLengthIndicator::HideAllIndicators});
}

void BpLengthIndicator::EventOnReceivedDeliverySelected() {
  if (the_match().tutorial || !the_match().player_bats()) return;  // lessons show the ring earlier
  hasRecieved102 = hasSelectedpowerup = true;
  ShowBpLengthIndicator();
}

static bool moves_sideways(const std::string& delivery) {
  return DeliveryType::movement(DeliveryKey::read(delivery).type) != 0;
}
static bool is_first_arena() { return !the_match().tutorial && the_match().player_arena() <= 1; }

bool BpLengthIndicator::has_arrow(const std::string& ball) {
  const auto& match = the_match();
  return match.beginner_match() ||
         ((match.tutorial || is_first_arena()) && (is_ring_misleading(ball) || is_ring_unclear(ball)));
}

// Explain the ball early: once the ring is visible, players don't read. A bot's ball is already known at this time.
void BpLengthIndicator::on_ball_started() {
  HideAllIndicators();  // the ball may have started again
  const auto& match = the_match();
  const bool is_known = BotLogic::instance && !match.opponent_is_person() && !match.practice() && !match.tutorial;
  constexpr double photo_flight_seconds = 0.7;
  if (is_known && match.player_bats()) after(photo_flight_seconds, {this, &BpLengthIndicator::announce_ball}, replace);
}
void BpLengthIndicator::announce_ball() {
  const std::string ball = BotLogic::upcoming_delivery(), name = AllDeliveries2::surprise_name(ball);
  if (!BallMood::instance || BallMood::is_text_shown()) return;
  constexpr double hint_seconds = 2.2;
  if (the_match().beginner_match()) {
    if (!explained_arrow_count_++)
      BallMood::instance->hint("FOLLOW A GREEN ARROW", "A glove means a catch", hint_seconds);
  } else if (!name.empty()) {
    if (const auto board = find_any<ScoreBoard>()) board->announce_delivery(ball);
  } else if (has_arrow(ball) && is_ring_misleading(ball) && moves_sideways(ball) && explained_arrow_count_++ < 3)
    BallMood::instance->hint("IT BENDS", "Swipe along the arrow!", hint_seconds);
}
std::string BpLengthIndicator::ring_advice(const std::string& ball) {
  return has_arrow(ball)            ? "It bends: follow the arrow!"  // true for all balls that have a name
         : is_ring_misleading(ball) ? "It bends: don't trust the ring!"
                                    : "Bends a little: trust the ring!";
}

void BpLengthIndicator::ShowBpLengthIndicator() {
  if (!std::exchange(hasSelectedpowerup, false)) return;
  ShowBounceIndicatorRingOnBatsman(AllDeliveries2::GetLengthIndicatorBasedOnBpcLineAndLength());
  show_help();
}
void BpLengthIndicator::on_batsman_step() {
  if (bounceIndicatorRing->active()) show_help();
}
// After a step aside the batter meets the ball on another line, so the marks on the grass would be wrong.
void BpLengthIndicator::show_help() {
  const auto& batting = Batting_M::instance;
  if (batting && batting->defaultPositionIndex) return hide_help();
  const std::string ball = AllDeliveries2::GetDeliveryKey();
  show_strip_for(ball);
  if (the_match().player_bats() && has_arrow(ball)) show_sectors_for(ball);
}
void BpLengthIndicator::ShowBounceIndicatorRingOnBatsman(Vector3 point) {
  cancel({this, &BpLengthIndicator::HideAllIndicators});  // scheduled by the previous ball
  bounceIndicatorRing->position(point);
  bounceIndicatorRing->activate(true);
  // The ring shrinks to its size, to attract attention.
  pulse_.kill();
  bounceIndicatorRing->local.scale = {3, 1, 3};
  pulse_ = scale_to(bounceIndicatorRing, {1, 1, 1}, 0.45).ease(Ease::out_back);
}

// ---- where to swipe: the strip is shown in every match, arrows only to beginners

constexpr float strip_centre_x = 0.16f, strip_half_width = 0.17f;  // metres towards a right-hander's off side

enum SwipeDirection { left, down_left, down, down_right, right };  // direction of a swipe on a right-hander's screen
struct SwipeChoice {
  SwipeDirection by_ring, best;
  bool clear;  // false if the ring is on the edge of the strip, unless both directions are right
};
using enum records::Shot::Timing;
static bool is_caught_in(float sector, int window) {
  const auto& row = FielderData::row(allocation_key(OutType::Runs, level_of_clean_hits(), window, sector));
  return row.runs[first_able_candidate(row)] == wicket;
}
static bool is_caught_in(float sector) { return is_caught_in(sector, perfect) || is_caught_in(sector, good); }
// For a left-hander, a swipe into a whole sector counts as half a sector further.
static float played_sector(float sector) { return the_match().right_handed() ? sector : sector + 0.5f; }
// Of a catch: 0 none, 1 just beside this direction (players don't swipe exactly), 2 in this direction.
static int catch_risk(SwipeDirection direction) {
  constexpr int bearings[]{270, 190, 180, 170, 90};
  const float sector = played_sector(sector_of_swipe(bearings[direction]));
  return is_caught_in(sector) ? 2 : is_caught_in(sector - 0.5f) || is_caught_in(sector + 0.5f);
}
static BallAtBat delivery_at_bat(const std::string& delivery) {
  const DeliveryLogicAsset2 ball = DeliveryData::asset().GetDeliverylogicAsset(delivery);
  const int line = std::clamp(ball.GetCorrectedCpLine(), 1, 6);
  return {line, ball.GetRawCpLength(),
          lateral_index(the_match().release_point(), DeliveryKey::read(delivery).type, line)};
}
static SwipeDirection screen_direction(SwipeDirection direction) {
  return the_match().right_handed() ? direction : SwipeDirection(right - direction);
}
static SwipeChoice swipe_choice_for(const std::string& delivery) {
  const BallAtBat ball_at_bat = delivery_at_bat(delivery);
  const float offset = DeliveryData::asset().GetLineXCoords(DeliveryKey::read(delivery).line) - strip_centre_x;
  constexpr int sectors[]{7, 5, 0, 4, 2};  // straight down is between two sectors
  const auto is_right = [&](SwipeDirection to) {
    return to == down ? ball_at_bat.is_right_sector(4) && ball_at_bat.is_right_sector(5)
                      : ball_at_bat.is_right_sector(sectors[to]);
  };
  const SwipeDirection by_ring = offset > strip_half_width ? left : offset < -strip_half_width ? right : down;
  const bool clear =
      std::abs(std::abs(offset) - strip_half_width) > 0.1f || (is_right(down) && is_right(offset > 0 ? left : right));
  if (is_right(by_ring)) return {by_ring, by_ring, clear};
  SwipeDirection best = by_ring;
  int min_cost = 6;  // avoid directions in which a fielder could catch the ball
  for (SwipeDirection direction : {left, right, down_left, down_right}) {
    // Cost by risk. The diagonal ways down cost more, because they are harder to follow.
    constexpr int sideways_cost[]{0, 1, 4}, diagonal_cost[]{2, 3, 5};
    if (!is_right(direction)) continue;
    const int cost = (direction == left || direction == right ? sideways_cost : diagonal_cost)[catch_risk(direction)];
    if (cost < min_cost) {
      best = direction;
      min_cost = cost;
    }
  }
  return {by_ring, best, clear};
}
// Shown in every match, to keep the rule of the lessons true: without a strip, never swipe down.
void BpLengthIndicator::show_strip_for(const std::string& delivery) {
  const auto& match = the_match();
  if (!middle || !match.player_bats()) return;
  middle->local.position.x = match.right_handed() ? strip_centre_x : -strip_centre_x;
  middle->local.scale.x = 2 * strip_half_width;
  const SwipeChoice choice = swipe_choice_for(delivery);
  middle->activate(choice.best == down);
  // A lit side is always right. So none is lit if the ball bends away from the ring's side.
  const SwipeDirection to = choice.best;
  const bool suits_ring = to == choice.by_ring || (choice.by_ring == down && !moves_sideways(delivery));
  side->activate((to == left || to == right) && suits_ring && !has_arrow(delivery));
  constexpr float pitch_half_width = 1.4f;
  const float edge = screen_direction(to) == left ? pitch_half_width : -pitch_half_width,
              strip_edge = middle->local.position.x + std::copysign(strip_half_width, edge);
  side->local.position.x = (edge + strip_edge) / 2;
  side->local.scale.x = std::abs(edge - strip_edge);
}

bool BpLengthIndicator::is_ring_unclear(const std::string& delivery) { return !swipe_choice_for(delivery).clear; }
bool BpLengthIndicator::is_ring_misleading(const std::string& delivery) {
  const SwipeChoice choice = swipe_choice_for(delivery);
  return choice.best != choice.by_ring;
}

static bool has_halves(int screen_sector) { return screen_sector != 4 && screen_sector != 9; }
// The parts of a sector on the screen in which a perfect hit can't be caught.
static std::vector<float> safe_halves(int screen_sector) {
  std::vector<float> halves{float(screen_sector)};
  if (has_halves(screen_sector)) halves.push_back(float(screen_sector) + 0.5f);
  std::erase_if(halves, [](float half) {
    return is_caught_in(CharactersBattingLogic3::GetSectorBasedOnRightLeftHandedBatsman(half), perfect);
  });
  return halves;
}
static std::vector<int> sectors_of(SwipeDirection direction) {
  static const std::vector<int> sectors[]{{7}, {5}, {4, 5}, {4}, {2}};
  // A left-hander may be caught anywhere in the sector beside the bowler. The next sector is also right for such balls.
  const bool guarded =
      direction == down_left && safe_halves(CharactersBattingLogic3::GetSectorForLeftHandedBatsman(5)).empty();
  return guarded ? std::vector{6} : sectors[direction];
}

Vector2 BpLengthIndicator::swipe_direction(const std::string& delivery) {
  constexpr Vector2 directions[]{{-1, 0}, {-0.17f, -1}, {0, -1}, {0.17f, -1}, {1, 0}};
  const SwipeDirection best = swipe_choice_for(delivery).best;
  const Vector2 straight = directions[screen_direction(best)];
  std::vector<float> safe_sectors;
  for (int sector : sectors_of(best))
    std::ranges::copy(safe_halves(CharactersBattingLogic3::GetSectorForLeftHandedBatsman(sector)),
                      std::back_inserter(safe_sectors));
  if (safe_sectors.empty() || std::ranges::count(safe_sectors, sector_of_swipe(int(swipe_bearing(straight)))))
    return straight;
  const float bearing = sector_bearing(safe_sectors.front());
  return {sine(bearing), cosine(bearing)};
}

std::string BpLengthIndicator::wrong_swipe_advice(const std::string& delivery, int swiped) {
  constexpr const char *ring_advice_by_direction[]{"The ring was on the left: swipe left!", "",
                                                   "The ring was on the white strip: swipe down!", "",
                                                   "The ring was on the right: swipe right!"},
      *bend_advice_by_direction[]{"It bent: swipe left!", "It bent: swipe down to the left!", "",
                                  "It bent: swipe down to the right!", "It bent: swipe right!"};
  const auto [by_ring, best, clear] = swipe_choice_for(delivery);
  // A ring on the edge of the strip looks as if it were on the strip.
  const bool is_ring_right = best == by_ring && (clear || best == down || !has_arrow(delivery));
  if (!is_ring_right) {
    if (moves_sideways(delivery)) return bend_advice_by_direction[screen_direction(best)];
    if (the_match().beginner_match()) return "Wrong side! Swipe along a green arrow.";
    if (has_arrow(delivery)) return "Swipe along the arrow!";
  }
  if ((best == left || best == right) && std::ranges::count(sectors_of(down), swiped))
    return "Swipe down only if the ring lies on a white strip!";
  return is_ring_right ? ring_advice_by_direction[screen_direction(best)] : "";
}

// For a swipe that was only slightly off: the player knew the direction.
std::string BpLengthIndicator::near_miss_advice(const std::string& delivery, int swiped) {
  constexpr struct {
    SwipeDirection direction;
    std::array<int, 2> neighbours;  // sectors next to it
  } straight[]{{left, {6, 8}}, {down, {3, 6}}, {right, {1, 3}}};
  const SwipeDirection best = swipe_choice_for(delivery).best;
  for (auto& [direction, neighbours] : straight)
    if (direction == best && std::ranges::count(neighbours, swiped))
      return screen_direction(direction) == down   ? "Nearly! Swipe straight down!"
             : screen_direction(direction) == left ? "Nearly! Swipe straight left!"
                                                   : "Nearly! Swipe straight right!";
  return "";
}

bool BpLengthIndicator::shows_sector(const std::string& delivery, int swiped) {
  const auto shown = sectors_of(swipe_choice_for(delivery).best);
  return std::ranges::any_of(shown, [swiped](int sector) { return std::abs(sector - swiped) <= 1; });
}

// Only diagonal sectors count: the first match's hint shows the straight ones, so they must stay green.
static bool is_fielder_waiting(int sector) {  // for a catch, in the sector or beside it
  constexpr std::array diagonal_sectors{1, 3, 6, 8};
  const float at = played_sector(float(sector));
  return std::ranges::count(diagonal_sectors, sector) &&
         (is_caught_in(at) || is_caught_in(at - 0.5f) || is_caught_in(at + 0.5f));
}

// In the middle of a half sector, as far away as the arrows in its picture.
static Vector3 arrow_position(float half_sector) {
  constexpr float batter_z = 0.8f, distance = 1.7f, depth = 5.5f;  // as in tools/art/ground.py
  const float bearing = sector_bearing(half_sector);
  return {-sine(bearing) * distance, 0, batter_z - cosine(bearing) * distance * depth};
}

// Marks sectors on the grass around the batter, as in the lessons. Green parts are those in which a perfect hit can't
// be caught. In a beginner's first match all right sectors are marked, and those next to a waiting fielder are red,
// with a glove instead of an arrow.
void BpLengthIndicator::show_sectors_for(const std::string& delivery) {
  if (!way) return;
  const bool beginner = the_match().beginner_match();
  const auto best = sectors_of(swipe_choice_for(delivery).best);
  const BallAtBat ball_at_bat = delivery_at_bat(delivery);
  arrows_.clear();
  for (int sector = 0; sector < 10; ++sector) {
    const int screen_sector = CharactersBattingLogic3::GetSectorForLeftHandedBatsman(sector);
    const auto safe = safe_halves(screen_sector);
    const bool red = beginner && (safe.empty() || is_fielder_waiting(sector)),
               half = !red && safe.size() == 1 && has_halves(screen_sector);
    const auto& marker = way->child(std::size_t(screen_sector));
    const bool marked =
        beginner ? ball_at_bat.is_right_sector(sector) : !safe.empty() && std::ranges::count(best, sector) > 0;
    marker->activate(marked);
    const auto& renderer = marker->get<MeshRenderer>();
    const std::string whole = "sector_" + std::to_string(screen_sector);
    renderer->mesh.name = red ? whole + "_caught" : half ? "half_sector_" + decimal(safe[0]) : whole;
    renderer->own_material().color = red ? Color{1, 0.2f, 0.1f, 1} : Color{0.62f, 1, 0.1f, 1};
    if (marked && !red) std::ranges::transform(safe, std::back_inserter(arrows_), arrow_position);
  }
  way->activate(true);
  // Straight down lies between two sectors, which then share one arrow.
  if (const Ref<Node> right_sector = way->child(4), left_sector = way->child(5);
      !beginner && right_sector->active() && left_sector->active() && swipe_direction(delivery).x == 0) {
    left_sector->activate(false);
    right_sector->get<MeshRenderer>()->mesh.name = "sector_down";
  }
}

void BpLengthIndicator::HideAllIndicators() {
  bounceIndicatorRing->activate(false);
  hide_help();
}
void BpLengthIndicator::hide_help() {
  for (auto& help : {middle, side, way})
    if (help) help->activate(false);
}

// Whether a player hides the ring or an arrow. `hips`: of the player.
bool BpLengthIndicator::is_hidden_by(Vector3 hips) const {
  if (!bounceIndicatorRing->active() || !CameraController::instance) return false;
  const Vector3 eye = CameraController::instance->mainCamera->node().position();
  const auto hides = [&](Vector3 point) {
    // Fraction of the line of sight at which it passes the player.
    const float fraction = (hips.z - eye.z) / (point.z - eye.z);
    const Vector3 offset = lerp(eye, point, fraction) - hips;
    return fraction > 0 && fraction < 1 && std::abs(offset.x) < 0.8f && offset.y > -1.2f && offset.y < 1.25f;
  };
  return hides(bounceIndicatorRing->position()) || (way && way->active() && std::ranges::any_of(arrows_, hides));
}
void BpLengthIndicator::late_update() {
  const auto fade = [](FadingFigure& figure, const Node& player, bool hides) {
    constexpr float hiding_opacity = 0.3f, seconds = 0.2f;
    figure.fade_to(player, hides ? hiding_opacity : 1, float(now().delta) / seconds);
  };
  if (!bowler_) bowler_ = find_any<BowlerController2>();
  if (bowler_) fade(bowler_figure_, *bowler_->bowlerBody, is_hidden_by(bowler_->bowlerHip->position()));
  if (const auto& partner = NonStrikerController::instance)
    fade(partner_figure_, partner->node(), is_hidden_by(partner->anim->node().find("Hip_Root")->position()));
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
