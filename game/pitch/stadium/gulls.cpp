#include "game/pitch/stadium/gulls.hpp"

#include "game/core/event_bus.hpp"
#include "game/core/sounds.hpp"
#include "game/pitch/ball/flights.hpp"
#include "game/pitch/batting/striker.hpp"
#include "game/pitch/batting/swipe_advice.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "game/pitch/clips/clips.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/context/match_events.hpp"
#include "game/pitch/fielding/fielding_side.hpp"
#include "game/pitch/fielding/non_striker_controller.hpp"
#include "game/pitch/fielding/wicketkeeper_c.hpp"
#include "game/pitch/stadium/camera_controller.hpp"
#include "game/pitch/stadium/slapstick.hpp"
#include "game/pitch/stadium/trophies.hpp"

namespace game {

SCENE_FIELDS(Gulls, gulls, wicket)

namespace {

constexpr double never = 1e9;
// Seconds after the contact; before this cut, the place where the gulls will stand isn't visible.
constexpr double cut_seconds = 0.2;
constexpr float climb_speed = 2.2f;  // metres a second
constexpr float bowlers_wicket = 13.4f, top_of_stumps = 0.76f;
constexpr Vector3 helmet{0, 0.55f, 0};  // relative to the head
// One act an over; block_ball and sit_on_striker need a hit.
enum Act { block_ball, ride_non_striker, sit_on_striker, chase_bowler, block_run_up, act_count };
// Replaces an act that is still pending after a miss.
enum MissAct { steal_ball_from_keeper, march_past, lift_wicket, dance_round_wicket, miss_act_count };
constexpr int gulls_on_striker[] = {1, 2, 4};  // number of gulls on the striker, in turn. Four knock the striker over

float distance_flown(float seconds) { return 1.5f * seconds + 4 * seconds * seconds; }

Ref<Node> head_of(const Ref<Animator>& figure) { return figure->node().find("Hip_Root/Spine1/Spine2/Neck/Head"); }

}  // namespace

void Gulls::created() {
  states_.resize(gulls.size());
  act_ = random_cosmetic(act_count);
  miss_act_ = random_cosmetic(miss_act_count);
  for (auto& gull : gulls) gull->posed_by = gull->child(0)->posed_by = this;
  wicket->posed_by = this;
}

void Gulls::enabled() {
  hide_all();
  if (the_match().tutorial) return subscribe_to_lesson();
  InningsGameState::enabled();
  the_match().while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &Gulls::on_ball_started});
  the_match().while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &Gulls::on_contact});
  the_match().while_enabled(EVENT_BALL3_ANIMATION_AT_END_FRAME, {this, &Gulls::on_ball_ended});
  the_match().while_enabled(EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, {this, &Gulls::on_ball_missed});
  the_match().while_enabled(EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME, {this, &Gulls::on_bowled});
  BowlerController2::OnBowlerRunupStarts.while_enabled({this, &Gulls::on_run_up_started});
  MatchEvents::selection_started.while_enabled({this, &Gulls::hide_all});
  MatchEvents::celebration_started.while_enabled({this, &Gulls::hide_all});
}

void Gulls::OnOverStart() { balls_until_act_ = random_cosmetic(std::max(1, the_match().balls_per_over())); }

// An act stays pending until a ball fits it, because none fits a six. False if no act is pending.
bool Gulls::claim_pending_act() { return std::exchange(is_act_pending_, false); }

void Gulls::hide_all() {
  cancel_calls(this);
  stop_routines();
  for (auto& gull : gulls) gull->activate(false);
  wicket->local.position = {0, 0, bowlers_wicket};
}

void Gulls::place_gull(std::size_t number, const Gull& gull) {
  pose_time_ = never;
  states_.at(number) = gull;
  gulls.at(number)->activate(true);
}

// ---- in a lesson

// Gulls would distract the player from a lesson. Only while the player practises strokes without a ball is there
// nothing else to see.
void Gulls::subscribe_to_lesson() {
  using Bus = PalvEventHandler;
  Bus::while_enabled(ONBOARDING_EVENT_ON_BATTING_INTRO, {this, &Gulls::land_in_lesson});
  Bus::while_enabled(ONBOARDING_EVENT_ON_CORRECT_BATTING_INTRO_INPUT, {this, &Gulls::startle});
  Bus::while_enabled(ONBOARDING_EVENT_ON_WRONG_BATTING_INTRO_INPUT, {this, &Gulls::startle});
  Bus::while_enabled(ONBOARDING_EVENT_READY_DELIVERY, {this, &Gulls::hide_all});
}
void Gulls::land_in_lesson() {
  constexpr Vector3 places[] = {{1.7f, 0, -8}, {1.2f, 0, -9.5f}, {0.4f, 0, -15}, {2.1f, 0, -17}};
  for (std::size_t i = 0; i < states_.size(); ++i) {
    const bool is_there = gulls[i]->active();
    if (is_there && states_[i].departure_time == never) continue;
    place_gull(i, {.position = places[i],
                   .direction = {1, 0, 0.2f},
                   .arrival_time = is_there ? now().game + 0.3 + 0.2 * double(i) : 0,
                   .departure_time = never});
  }
}
void Gulls::startle(const float&) {
  for (std::size_t i = 0; i < states_.size(); ++i)
    if (int(i) != calm_gull_) states_[i].departure_time = now().game + 0.25 + 0.1 * double(i);
  calm_gull_ = (calm_gull_ + 1) % int(states_.size());  // one gull isn't startled
  play_cry();
}

// ---- acts

void Gulls::on_ball_started() {
  hide_all();
  if (balls_until_act_-- == 0) {
    is_act_pending_ = true;
    act_ = (act_ + 1) % act_count;
  }
  // The bowling player has texts and cards where the gulls would be.
  if (!is_act_pending_ || the_match().player_bowls()) return;
  if (act_ == ride_non_striker) land_on_non_striker(0);
  if (act_ != block_run_up || the_match().bowler_spins()) return;
  claim_pending_act();
  // The side where nobody stands.
  const float free_side = NonStrikerController::instance->node().position().x < 0 ? 1.f : -1.f;
  place_gull(0,
             {.position = {1.25f * free_side, 0, 17.4f}, .direction = {free_side, 0, -0.2f}, .departure_time = never});
  place_gull(1, {.position = {0.7f * free_side, 0, 16.6f}, .direction = {free_side, 0, 0.4f}, .departure_time = never});
  place_gull(2,
             {.position = {1.5f * free_side, 0, 15.8f}, .direction = {free_side, 0, -0.5f}, .departure_time = never});
}

void Gulls::land_on_non_striker(double arrival_time) {
  if (claim_pending_act())
    place_gull(0, {.perch = head_of(NonStrikerController::instance->anim),
                   .position = helmet,
                   .arrival_time = arrival_time,
                   .departure_time = never});
}

// The gulls leave before the release, when the player watches the ring and the bowler's hand.
void Gulls::on_run_up_started() {
  const bool player_bats = the_match().player_bats();
  const double run_up_speed = player_bats ? 1 : 1.5;
  if (act_ == ride_non_striker && !player_bats) land_on_non_striker(now().game + 0.5);
  if (act_ == block_run_up || (act_ == ride_non_striker && player_bats))  // it would cover the player's arrow
    for (std::size_t i = 0; i < states_.size(); ++i)
      states_[i].departure_time = now().game + (1.3 + 0.13 * double(i)) / run_up_speed;
  if (act_ != chase_bowler || !claim_pending_act()) return;
  const auto cap = head_of(find_any<BowlerController2>()->animBowler);
  place_gull(0, {.perch = cap,
                 .position = {0, 0.3f, -0.62f},
                 .direction = {cap->position().x < 0 ? -0.9f : 0.9f, 0, 0.9f},  // never over the pitch
                 .is_pecking = true,
                 .arrival_time = now().game + 1 / run_up_speed,
                 .departure_time = now().game + 2 / run_up_speed});
}

void Gulls::on_contact() {
  if (is_act_pending_ && act_ != sit_on_striker && the_match().shot().connects)
    after(cut_seconds, {this, &Gulls::block_ball_path}, replace);
}

// The gulls stand where a stopped ball will roll, and fly up in front of it.
void Gulls::block_ball_path() {
  const StruckBall ball = the_match().struck_ball();
  const auto path = ball_path(ball.path_number);
  if (!path) return;
  const FlightKind kind = flight_kind(*path, ball.collect_point);
  const auto& field = FieldingManagerNew_M::instance;
  // The gull sits on the catcher's head until the ball arrives.
  if (const auto catcher = field ? field->catcher() : nullptr) {
    claim_pending_act();
    const double catch_time = now().game + flight_shape(kind).seconds_until_taken() - cut_seconds;
    return place_gull(0, {.perch = head_of(catcher->fielderAnimation->anim),
                          .position = helmet,
                          .direction = {0.7f, 0, 0.7f},
                          .departure_time = catch_time - 0.65});
  }
  if (the_match().result() > 3) return;
  if (kind != FlightKind::near_stop && kind != FlightKind::far_stop) return;
  claim_pending_act();
  const FlightShape& shape = flight_shape(kind);
  const float side = float(CameraController::GetSign()), half = 0.55f * shape.seconds_until_taken();
  const auto at = [&](float seconds) {
    const Vector3 point = flight_point(*path, ball.collect_point, seconds / shape.seconds());
    return Vector3{side * point.x, 0, point.z};
  };
  const Vector3 position = at(half), direction = normalized(at(half + 0.1f) - position),
                across{direction.z, 0, -direction.x};
  const double flee_seconds = half - cut_seconds - 0.3;
  after(flee_seconds, {this, &Gulls::play_cry}, replace);
  const float aside[] = {0.5f, -0.6f, 1.3f, -1.5f}, ahead[] = {0, 0.8f, 1.3f, -0.3f};
  for (std::size_t i = 0; i < states_.size(); ++i) {
    const float left = aside[i] < 0 ? -1.f : 1.f;
    place_gull(i, {.position = position + across * aside[i] + direction * ahead[i],
                   .direction = normalized(across * left + direction * 0.5f),
                   .departure_time = now().game + flee_seconds + 0.08 * double(i)});
  }
}

void Gulls::play_cry() { play_sound("gulls"); }

bool Gulls::will_react_to_miss() const { return is_act_pending_ && !the_match().practice(); }

void Gulls::on_ball_missed() {
  if (present_mishap() == Mishap::gull_attacks)
    return after(batter_reaction_delay(), {this, &Gulls::fly_off_bat}, replace);
  if (the_match().shot().connects || the_match().practice()) return;
  if (DeliveryResult::pIsPlayerBowled()) return;  // a spinner's ball reaches the keeper even if it has hit the stumps
  if (the_match().player_bats() && should_explain_miss()) return;  // the player is being shown what to do better
  if (!claim_pending_act()) return;
  miss_act_ = (miss_act_ + 1) % miss_act_count;
  if (miss_act_ == steal_ball_from_keeper) {
    constexpr double arrival_delay = 0.35;  // then can't throw the ball back
    after(arrival_delay, {this, &Gulls::steal_ball}, replace);
    return place_gull(0, {.perch = Wicketkeeper_C::instance->keeperFielder->fielderRightHandTransform,
                          .direction = {-0.8f, 0, 0.4f},
                          .arrival_time = now().game + arrival_delay,
                          .departure_time = never});
  }
  if (miss_act_ == lift_wicket)
    return place_gull(0, {.position = {0, top_of_stumps, bowlers_wicket},
                          .direction = {0.5f, 0, 0.05f},
                          .carried_node = wicket,
                          .arrival_time = now().game + 0.5,
                          .departure_time = now().game + 1.2});
  for (std::size_t i = 0; i < states_.size(); ++i) {
    const float nth = float(i);
    Gull gull{.direction = {-1, 0, 0}, .arrival_time = now().game, .departure_time = never};
    if (miss_act_ == march_past) {
      gull.position = {2.3f + 0.75f * nth, 0, 8};
      gull.walk_speed = 1.5f;
    } else {
      gull.position = {0, 0, bowlers_wicket};
      gull.circle_radius = 0.95f;
      gull.walk_speed = 1.5f;
      gull.direction = {sine(100 * nth), 0, cosine(100 * nth)};
    }
    place_gull(i, gull);
  }
}

// Takes the ball out of the keeper's hand and carries it low over the pitch, past the camera.
void Gulls::steal_ball() {
  const auto& keeper = Wicketkeeper_C::instance;
  constexpr std::size_t thief = 0;
  const Vector3 from = keeper->keeperFielder->hand(), to{0, 1.6f, 15};
  constexpr float flight_seconds = 1.5f;
  const Vector3 flight = to - from - Vector3{0, climb_speed * flight_seconds, 0};
  place_gull(thief,
             {.position = from, .direction = flight / distance_flown(flight_seconds), .departure_time = now().game});
  hold_up(Trophy::ball, gulls.at(thief)->find("Beak"));
  keeper->gasp();
  play_cry();
}

// The bat hits a gull instead of the ball. The gull flies past the camera and returns to complain.
void Gulls::fly_off_bat() {
  constexpr float flight_seconds = 0.95f;
  const Vector3 from = BatsmanController2::instance->batsmanHips->position() + Vector3{0, 0.1f, 0.4f};
  const Vector3 to = CameraController::instance->mainCamera->node().position() + Vector3{0, -0.4f, -1};
  place_gull(0,
             {.position = from,
              .direction = (to - from - Vector3{0, climb_speed * flight_seconds, 0}) / distance_flown(flight_seconds),
              .is_tumbling = true,
              .departure_time = now().game});
  play_cry();
  after(clips::gull_return_seconds - 0.1, {this, &Gulls::peck_striker}, replace);
}
void Gulls::peck_striker() {
  play_cry();
  place_gull(0, {.perch = head_of(BatsmanController2::instance->anim),
                 .position = helmet,
                 .direction = {-0.4f, 0, 1},
                 .is_pecking = true,
                 .arrival_time = now().game + 0.25,
                 .departure_time = never});
}

// One of the gulls returns to the dismissed batter.
void Gulls::on_bowled() {
  if (!claim_pending_act()) return;
  for (std::size_t i = 0; i < states_.size(); ++i) {
    const float aside = i % 2 ? 1.f : -1.f;
    place_gull(i, {.position = {aside * (0.5f + 0.2f * float(i)), 0, -0.5f - 0.3f * float(i)},
                   .direction = normalized(Vector3{aside, 0, 0.6f - 0.4f * float(i)}),
                   .departure_time = now().game});
  }
  after(1.6, {this, &Gulls::land_on_dismissed_batter}, replace);
}
void Gulls::land_on_dismissed_batter() {
  place_gull(states_.size() - 1, {.perch = head_of(BatsmanController2::instance->anim),
                                  .position = helmet,
                                  .direction = {-0.8f, 0, 0.3f},
                                  .arrival_time = now().game + 0.5,
                                  .departure_time = never});
}

void Gulls::on_ball_ended() {
  if (is_act_pending_ && the_match().shot().connects) after(0.1, {this, &Gulls::land_on_striker}, replace);
}

// One gull, then two; four are too heavy.
void Gulls::land_on_striker() {
  if (the_match().result() > 3 || the_match().last_ball()) return;
  claim_pending_act();
  const std::size_t time =
      std::size_t(std::exchange(landings_on_striker_, (landings_on_striker_ + 1) % int(std::size(gulls_on_striker))));
  const auto& striker = BatsmanController2::instance->anim;
  const auto head = head_of(striker), trunk = striker->node().find("Hip_Root/Spine1/Spine2");
  constexpr Vector3 shoulder{0.4f, 0.18f, 0}, other{-1, 1, 1};
  const Gull visitors[] = {{.perch = head, .position = helmet, .direction = {0.8f, 0, 0.3f}},
                           {.perch = trunk, .position = shoulder, .direction = {0.8f, 0, 0.3f}},
                           {.perch = trunk, .position = shoulder * other, .direction = {-0.8f, 0, 0.3f}},
                           {.perch = head, .position = helmet + Vector3{0, 0.5f, 0}, .direction = {-0.8f, 0, 0.3f}}};
  const bool is_knocked_over = time + 1 == std::size(gulls_on_striker);
  for (int i = 0; i < gulls_on_striker[time]; ++i) {
    Gull gull = visitors[i];
    gull.arrival_time = now().game + (is_knocked_over ? 0.03 * i : 0.2 + 0.12 * i);
    gull.departure_time = never;
    place_gull(states_.size() - 1 - std::size_t(i), gull);
  }
  if (is_knocked_over) start(topple_striker());
}

// The striker falls over like a tree, away from the camera. The next ball resets the figure.
Routine Gulls::topple_striker() {
  co_await seconds(0.26);
  play_cry();
  Node& striker = BatsmanController2::instance->node();
  const Vector3 hips = BatsmanController2::instance->batsmanHips->position(), heels{hips.x, 0, hips.z};
  const Vector3 seen_from = CameraController::instance->mainCamera->node().position();
  const Vector3 away = normalized(heels - Vector3{seen_from.x, 0, seen_from.z}), offset = striker.position() - heels;
  const Quaternion upright = striker.rotation();
  for (std::size_t i = 0; i < states_.size(); ++i) {
    const float aside = i % 2 ? 0.3f : -0.3f;
    place_gull(i, {.position = heels + away * (0.5f + 0.3f * float(i)) + Vector3{away.z, 0, -away.x} * aside +
                               Vector3{0, 0.4f, 0},
                   .direction = {0, 0.4f, 0},
                   .arrival_time = now().game + 0.3,
                   .departure_time = never});
  }
  co_await animate_over(0.26, [&](double fraction) {
    const Quaternion tilt = Quaternion::around(cross({0, 1, 0}, away), 86 * float(fraction * fraction));
    striker.rotation(tilt * upright);
    striker.position(heels + tilt * offset + Vector3{0, 0.2f * float(fraction * fraction), 0});
  });
}

// ---- poses

void Gulls::pose_nodes() {
  if (std::exchange(pose_time_, now().game) == now().game)
    return;  // each gull calls this; compute the poses once a frame
  for (std::size_t i = 0; i < states_.size(); ++i)
    if (gulls[i]->active()) pose_gull(i);
}

void Gulls::pose_gull(std::size_t number) {
  Gull& gull = states_[number];
  const double time = now().game;
  Vector3 at = gull.position;
  float yaw = arc_tangent(gull.direction.x, gull.direction.z), pitch = 0, roll = 0;
  if (gull.perch) {
    const Matrix bone = gull.perch->matrix();
    at = bone.point(gull.position);
    yaw = arc_tangent(bone.forward.x, bone.forward.z);
  }
  if (gull.is_pecking) at += Vector3{sine(yaw), 0, cosine(yaw)} * (0.14f * sine(float(time) * 360 * 3));
  if (const float elapsed = float(time - gull.last_drawn_time); elapsed > 0) {
    gull.is_riding = elapsed < 0.5f && distance(at, gull.last_position) > 1.5f * elapsed;
    gull.last_position = at;
    gull.last_drawn_time = time;
  }
  bool is_flying = gull.perch && gull.is_riding;
  if (time < gull.arrival_time) {
    const float seconds_left = float(gull.arrival_time - time);
    at += gull.direction * (5 * seconds_left) + Vector3{0, 1.5f * seconds_left, 0};
    yaw = arc_tangent(-gull.direction.x, -gull.direction.z);
    is_flying = true;
  } else if (time > gull.departure_time) {
    const float flight_seconds = float(time - gull.departure_time);
    at += gull.direction * distance_flown(flight_seconds) + Vector3{0, climb_speed * flight_seconds, 0};
    pitch = gull.is_tumbling ? flight_seconds * 900 : -20;
    is_flying = true;
  } else if (gull.walk_speed > 0) {
    const float distance = gull.walk_speed * float(time - gull.arrival_time);
    if (gull.circle_radius > 0) {
      const float turn = yaw + distance / gull.circle_radius * 57.3f;
      at += Vector3{sine(turn), 0, cosine(turn)} * gull.circle_radius;
      yaw = turn + 90;
    } else at += gull.direction * distance;
    roll = 14 * sine(float(time) * 360 * 2.2f + float(number) * 130);
    pitch = 4;
  } else if (is_flying) {  // while it is being carried
    pitch = -12;
  } else {  // looks around, and for food on the ground
    const int beat = int(time * 1.7 + 0.37 * double(number)) * 7 + int(number) * 3;
    yaw += 60 * sine(float(beat) * 77);
    if (!gull.perch && beat % 3 == 0) pitch = 50;
  }
  if (gull.carried_node && time > gull.departure_time)
    gull.carried_node->local.position = at - Vector3{0, top_of_stumps, 0};
  auto& body = gulls[number]->local;
  body.position = at;
  body.rotation = Quaternion::from_euler({pitch, yaw, roll});
  auto& wings = gulls[number]->child(0)->local;
  wings.position = {0, 0.32f, 0.02f};
  const float wing_beat = sine(float(time) * 360 * 4 + float(number) * 100);
  wings.scale = is_flying ? Vector3{1, 0.25f + 0.95f * wing_beat, 1} : Vector3{0.15f, 0.15f, 0.15f};
}

}  // namespace game
