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

SCENE_FIELDS(BpLengthIndicator, bounceIndicatorRing, middle, side, way, arrow, gloves,
             batsmanBounceLengthDeactivationTime)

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
      BallMood::instance->hint("FOLLOW THE GREEN ARROW", "A glove means a catch", hint_seconds);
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
  if (the_match().player_bats() && has_arrow(ball)) show_arrow_for(ball);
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

// Directions are bearings of a swipe on the screen.
constexpr int left = 270, down = 180, right = 90;
constexpr int max_swipe_error = 15;  // a thumb hits a direction only roughly

struct SwipeChoice {
  int by_ring, best;
  bool is_ring_right;
  bool clear;  // false if the ring is on the edge of the strip, unless both directions are right
};
using enum records::Shot::Timing;
static bool is_caught_in(float sector, int window) {
  const auto& row = FielderData::row(allocation_key(OutType::Runs, level_of_clean_hits(), window, sector));
  return row.runs[first_able_candidate(row)] == wicket;
}
static BallAtBat delivery_at_bat(const std::string& delivery) {
  const DeliveryLogicAsset2 ball = DeliveryData::asset().GetDeliverylogicAsset(delivery);
  const int line = ball.GetCorrectedCpLine();
  return {line, ball.GetRawCpLength(),
          lateral_index(the_match().release_point(), DeliveryKey::read(delivery).type, line)};
}

// The risk of each direction: how many swipes up to `max_swipe_error` beside it are wrong, or caught if hit perfectly.
constexpr int wrong_shot_risk = 100;
static std::array<int, 360> swipe_risks(const BallAtBat& ball) {
  std::array<int, 360> single_risks{}, risks{};
  for (int bearing = 0; bearing < 360; ++bearing) {
    const float sector = CharactersBattingLogic3::GetSectorBasedOnRightLeftHandedBatsman(sector_of_swipe(bearing));
    single_risks[std::size_t(bearing)] =
        ball.is_right_sector(int(sector)) ? is_caught_in(sector, perfect) : wrong_shot_risk;
  }
  for (int bearing = 0; bearing < 360; ++bearing)
    for (int error = -max_swipe_error; error <= max_swipe_error; ++error)
      risks[std::size_t(bearing)] += single_risks[std::size_t(bearing + error + 360) % 360];
  return risks;
}

// The first of the `preferred` directions that is as safe as any, else the middle of the widest range of safest ones.
static int safest_direction(const std::array<int, 360>& risks, std::initializer_list<int> preferred) {
  const int least = std::ranges::min(risks);
  const auto is_safest = [&](int bearing) { return risks[std::size_t(bearing) % 360] == least; };
  if (const auto found = std::ranges::find_if(preferred, is_safest); found != preferred.end()) return *found;
  int middle = 0, widest = 0;
  for (int begin = 0; begin < 360; ++begin) {
    int end = begin;
    while (is_safest(end)) ++end;
    if (end - begin <= widest) continue;
    widest = end - begin;
    middle = (begin + end - 1) / 2 % 360;
  }
  return middle;
}

static SwipeChoice swipe_choice_for(const std::string& delivery) {
  const auto risks = swipe_risks(delivery_at_bat(delivery));
  const auto is_right = [&](int bearing) { return risks[std::size_t(bearing)] < wrong_shot_risk; };
  const float to_off_side = DeliveryData::asset().GetLineXCoords(DeliveryKey::read(delivery).line) - strip_centre_x,
              to_left = the_match().right_handed() ? to_off_side : -to_off_side;
  const int by_ring = to_left > strip_half_width ? left : to_left < -strip_half_width ? right : down;
  const bool clear =
      std::abs(std::abs(to_left) - strip_half_width) > 0.1f || (is_right(down) && is_right(to_left > 0 ? left : right));
  const bool trusts_ring = clear && is_right(by_ring);
  return {by_ring, trusts_ring ? by_ring : safest_direction(risks, {by_ring, left, right}), is_right(by_ring), clear};
}

// Shown in every match, to keep the rule of the lessons true: without a strip, never swipe down.
void BpLengthIndicator::show_strip_for(const std::string& delivery) {
  const auto& match = the_match();
  if (!middle || !match.player_bats()) return;
  middle->local.position.x = match.right_handed() ? strip_centre_x : -strip_centre_x;
  middle->local.scale.x = 2 * strip_half_width;
  const SwipeChoice choice = swipe_choice_for(delivery);
  middle->activate(choice.by_ring == down && choice.is_ring_right);
  // A lit side is always right. So none is lit if the ball bends away from the ring's side.
  const int to = choice.best;
  const bool suits_ring = to == choice.by_ring || (choice.by_ring == down && !moves_sideways(delivery));
  side->activate((to == left || to == right) && suits_ring && !has_arrow(delivery));
  constexpr float pitch_half_width = 1.4f;
  const float edge = to == left ? pitch_half_width : -pitch_half_width,
              strip_edge = middle->local.position.x + std::copysign(strip_half_width, edge);
  side->local.position.x = (edge + strip_edge) / 2;
  side->local.scale.x = std::abs(edge - strip_edge);
}

bool BpLengthIndicator::is_ring_unclear(const std::string& delivery) { return !swipe_choice_for(delivery).clear; }
bool BpLengthIndicator::is_ring_misleading(const std::string& delivery) {
  return !swipe_choice_for(delivery).is_ring_right;
}
Vector2 BpLengthIndicator::swipe_direction(const std::string& delivery) {
  const auto best = float(swipe_choice_for(delivery).best);
  return {sine(best), cosine(best)};
}

static const char* bend_advice(int direction) {
  constexpr int sideways = 25;  // degrees below left or right
  return direction > left - sideways    ? "It bent: swipe left!"
         : direction < right + sideways ? "It bent: swipe right!"
         : direction > down             ? "It bent: swipe down to the left!"
                                        : "It bent: swipe down to the right!";
}

std::string BpLengthIndicator::wrong_swipe_advice(const std::string& delivery, int swiped) {
  const SwipeChoice choice = swipe_choice_for(delivery);
  // A ring on the edge of the strip looks as if it were on the strip.
  const bool trusts_ring = choice.is_ring_right && (choice.clear || choice.by_ring == down || !has_arrow(delivery));
  if (!trusts_ring) {
    const bool leads_behind_batter = cosine(float(choice.best)) > 0.5f;  // no words name such a direction
    if (moves_sideways(delivery) && !leads_behind_batter) return bend_advice(choice.best);
    if (has_arrow(delivery)) return "Swipe along the arrow!";
  }
  const int to = trusts_ring ? choice.by_ring : choice.best;
  if ((to == left || to == right) && (swiped == 4 || swiped == 5))
    return "Swipe down only if the ring lies on a white strip!";
  return !trusts_ring ? ""
         : to == down ? "The ring was on the white strip: swipe down!"
         : to == left ? "The ring was on the left: swipe left!"
                      : "The ring was on the right: swipe right!";
}

// For a swipe that was only slightly off: the player knew the direction.
std::string BpLengthIndicator::near_miss_advice(const std::string& delivery, int swiped) {
  constexpr struct {
    int direction;
    std::array<int, 2> neighbours;  // sectors next to it
    const char* advice;
  } straight[]{{left, {6, 8}, "Nearly! Swipe straight left!"},
               {down, {3, 6}, "Nearly! Swipe straight down!"},
               {right, {1, 3}, "Nearly! Swipe straight right!"}};
  const int best = swipe_choice_for(delivery).best,
            sector = CharactersBattingLogic3::GetSectorForLeftHandedBatsman(swiped);
  for (auto& [direction, neighbours, advice] : straight)
    if (direction == best && std::ranges::count(neighbours, sector)) return advice;
  return "";
}

// Whether swipes in this direction, or up to `max_swipe_error` beside it, end in this sector or at most `more` beside
// it.
static bool leads_to_sector(int direction, int sector, int more) {
  return std::ranges::any_of(std::array{direction - max_swipe_error, direction + max_swipe_error},
                             [=](int bearing) { return std::abs(int(sector_of_swipe(bearing)) - sector) <= more; });
}
bool BpLengthIndicator::shows_sector(const std::string& delivery, int swiped) {
  return leads_to_sector(swipe_choice_for(delivery).best,
                         CharactersBattingLogic3::GetSectorForLeftHandedBatsman(swiped), 1);
}

static bool is_fielder_waiting(int sector) {  // for a catch, in the sector or beside it
  const auto at = float(sector);
  return std::ranges::any_of(std::array{at - 0.5f, at, at + 0.5f}, [](float half_sector) {
    return is_caught_in(half_sector, perfect) || is_caught_in(half_sector, good);
  });
}

// Shows an arrow on the grass, in a green part as wide as `max_swipe_error`. In a beginner's match, gloves mark the
// other right sectors in which a fielder waits. Only diagonal sectors have one, because a lesson teaches the others.
void BpLengthIndicator::show_arrow_for(const std::string& delivery) {
  if (!way) return;
  const int best = swipe_choice_for(delivery).best;
  constexpr int bearing_in_picture = 15;  // the picture is 30 degrees wide
  arrow->local_euler({0, float(best - bearing_in_picture), 0});
  constexpr float batter_z = 0.8f, distance = 1.7f, depth = 5.5f;  // as in tools/art/ground.py
  arrow_position_ = {-sine(float(best)) * distance, 0, batter_z - cosine(float(best)) * distance * depth};
  const BallAtBat ball_at_bat = delivery_at_bat(delivery);
  constexpr std::array diagonal_sectors{1, 3, 6, 8};
  for (std::size_t i = 0; i < diagonal_sectors.size(); ++i) {
    const int sector = diagonal_sectors[i];
    gloves->child(i)->activate(the_match().beginner_match() && ball_at_bat.is_right_sector(sector) &&
                               is_fielder_waiting(sector) && !leads_to_sector(best, sector, 0));
  }
  way->activate(true);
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
  return hides(bounceIndicatorRing->position()) || (way && way->active() && hides(arrow_position_));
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
