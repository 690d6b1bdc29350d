#include "game/pitch/stadium/gulls.hpp"

#include "game/core/event_bus.hpp"
#include "game/core/sounds.hpp"
#include "game/pitch/ball/flights.hpp"
#include "game/pitch/batting/better_swipe.hpp"
#include "game/pitch/batting/striker.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "game/pitch/clips/clips.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_calls.hpp"
#include "game/pitch/context/match_context.hpp"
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
constexpr double camera_cuts = 0.2;
constexpr float climb_speed = 2.2f;  // metres a second
constexpr float bowlers_wicket = 13.4f, top_of_stumps = 0.76f;
constexpr Vector3 helmet{0, 0.55f, 0};  // relative to the head
// One act an over; in_its_way and on_the_striker need a hit.
enum Act { in_its_way, rides, on_the_striker, chases, in_the_way, acts };
enum Answer { steals, march, lifts, dance, answers };  // replaces an act that is still pending after a miss
constexpr int on_striker[] = {1, 2, 4};  // number of gulls on the striker, in turn. Four knock the striker over

float distance_flown(float seconds) { return 1.5f * seconds + 4 * seconds * seconds; }

Ref<Node> head_of(const Ref<Animator>& figure) { return figure->node().find("Hip_Root/Spine1/Spine2/Neck/Head"); }

}  // namespace

void Gulls::created() {
  all_.resize(gulls.size());
  act_ = random_to_see(acts), answer_ = random_to_see(answers);
  for (auto& gull : gulls) gull->posed_by = gull->child(0)->posed_by = this;
  wicket->posed_by = this;
}

void Gulls::enabled() {
  leave();
  if (the_match().tutorial) return watch_lesson();
  InningsGameState::enabled();
  the_match().while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &Gulls::next_ball_begins});
  the_match().while_enabled(EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, {this, &Gulls::ball_is_struck});
  the_match().while_enabled(EVENT_BALL3_ANIMATION_AT_END_FRAME, {this, &Gulls::ball_ends});
  the_match().while_enabled(EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, {this, &Gulls::ball_is_missed});
  the_match().while_enabled(EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME, {this, &Gulls::stumps_break});
  BowlerController2::OnBowlerRunupStarts.while_enabled({this, &Gulls::bowler_runs});
  MatchCalls::selection_begins.while_enabled({this, &Gulls::leave});
  MatchCalls::celebration.while_enabled({this, &Gulls::leave});
}

void Gulls::OnOverStart() { balls_until_turn_ = random_to_see(std::max(1, the_match().balls_an_over())); }

// The gulls keep their turn until an act fits the ball; after a six none does.
bool Gulls::take_turn() { return std::exchange(their_turn_, false); }

void Gulls::leave() {
  cancel_calls(this);
  stop_routines();
  for (auto& gull : gulls) gull->activate(false);
  wicket->local.position = {0, 0, bowlers_wicket};
}

void Gulls::put(std::size_t number, const Gull& gull) {
  posed_ = never;
  all_.at(number) = gull;
  gulls.at(number)->activate(true);
}

// ---- in a lesson

// Gulls would distract the player from a lesson. Only while the player practises strokes without a ball is there
// nothing else to see.
void Gulls::watch_lesson() {
  using Bus = PalvEventHandler;
  Bus::while_enabled(ONBOARDING_EVENT_ON_BATTING_INTRO, {this, &Gulls::come_to_practice});
  Bus::while_enabled(ONBOARDING_EVENT_ON_CORRECT_BATTING_INTRO_INPUT, {this, &Gulls::are_startled});
  Bus::while_enabled(ONBOARDING_EVENT_ON_WRONG_BATTING_INTRO_INPUT, {this, &Gulls::are_startled});
  Bus::while_enabled(ONBOARDING_EVENT_READY_DELIVERY, {this, &Gulls::leave});
}
void Gulls::come_to_practice() {
  constexpr Vector3 places[] = {{1.7f, 0, -8}, {1.2f, 0, -9.5f}, {0.4f, 0, -15}, {2.1f, 0, -17}};
  for (std::size_t i = 0; i < all_.size(); ++i) {
    const bool there = gulls[i]->active();
    if (there && all_[i].goes == never) continue;
    put(i, {.place = places[i],
            .way = {1, 0, 0.2f},
            .comes = there ? now().game + 0.3 + 0.2 * double(i) : 0,
            .goes = never});
  }
}
void Gulls::are_startled(const float&) {
  for (std::size_t i = 0; i < all_.size(); ++i)
    if (int(i) != stays_) all_[i].goes = now().game + 0.25 + 0.1 * double(i);
  stays_ = (stays_ + 1) % int(all_.size());  // one gull isn't startled
  complain();
}

// ---- acts

void Gulls::next_ball_begins() {
  leave();
  if (balls_until_turn_-- == 0) their_turn_ = true, act_ = (act_ + 1) % acts;
  // The bowling player has texts and cards where the gulls would be.
  if (!their_turn_ || the_match().player_bowls()) return;
  if (act_ == rides) ride(0);
  if (act_ != in_the_way || the_match().bowler_spins()) return;
  take_turn();
  // The side where nobody stands.
  const float free = NonStrikerController::instance->node().position().x < 0 ? 1.f : -1.f;
  put(0, {.place = {1.25f * free, 0, 17.4f}, .way = {free, 0, -0.2f}, .goes = never});
  put(1, {.place = {0.7f * free, 0, 16.6f}, .way = {free, 0, 0.4f}, .goes = never});
  put(2, {.place = {1.5f * free, 0, 15.8f}, .way = {free, 0, -0.5f}, .goes = never});
}

void Gulls::ride(double comes) {
  if (take_turn())
    put(0, {.man = head_of(NonStrikerController::instance->anim), .place = helmet, .comes = comes, .goes = never});
}

// The gulls leave before the release, when the player watches the ring and the bowler's hand.
void Gulls::bowler_runs() {
  const bool bats = the_match().player_bats();
  const double quick = bats ? 1 : 1.5;
  if (act_ == rides && !bats) ride(now().game + 0.5);
  if (act_ == in_the_way || (act_ == rides && bats))  // it would cover the player's arrow
    for (std::size_t i = 0; i < all_.size(); ++i) all_[i].goes = now().game + (1.3 + 0.13 * double(i)) / quick;
  if (act_ != chases || !take_turn()) return;
  const auto cap = head_of(find_any<BowlerController2>()->animBowler);
  put(0, {.man = cap,
          .place = {0, 0.3f, -0.62f},
          .way = {cap->position().x < 0 ? -0.9f : 0.9f, 0, 0.9f},  // never over the pitch
          .pecks = true,
          .comes = now().game + 1 / quick,
          .goes = now().game + 2 / quick});
}

void Gulls::ball_is_struck() {
  if (their_turn_ && act_ != on_the_striker && the_match().shot().connects)
    after(camera_cuts, {this, &Gulls::stand_in_its_way}, replace);
}

// The gulls stand where a stopped ball will roll, and fly up in front of it.
void Gulls::stand_in_its_way() {
  const StruckBall ball = the_match().struck_ball();
  const auto path = ball_path(ball.path);
  if (!path) return;
  const FlightKind kind = flight_kind(*path, ball.collect_point);
  const auto& field = FieldingManagerNew_M::instance;
  // The gull sits on the catcher's head until the ball arrives.
  if (const auto man = field ? field->catcher() : nullptr) {
    take_turn();
    const double caught = now().game + flight_shape(kind).taken_after() - camera_cuts;
    return put(
        0,
        {.man = head_of(man->fielderAnimation->anim), .place = helmet, .way = {0.7f, 0, 0.7f}, .goes = caught - 0.65});
  }
  if (the_match().result() > 3) return;
  if (kind != FlightKind::near_stop && kind != FlightKind::far_stop) return;
  take_turn();
  const FlightShape& shape = flight_shape(kind);
  const float side = float(CameraController::GetSign()), half = 0.55f * shape.taken_after();
  const auto at = [&](float seconds) {
    const Vector3 point = flight_point(*path, ball.collect_point, seconds / shape.seconds());
    return Vector3{side * point.x, 0, point.z};
  };
  const Vector3 place = at(half), way = normalized(at(half + 0.1f) - place), across{way.z, 0, -way.x};
  const double flee = half - camera_cuts - 0.3;
  after(flee, {this, &Gulls::complain}, replace);
  const float aside[] = {0.5f, -0.6f, 1.3f, -1.5f}, ahead[] = {0, 0.8f, 1.3f, -0.3f};
  for (std::size_t i = 0; i < all_.size(); ++i) {
    const float left = aside[i] < 0 ? -1.f : 1.f;
    put(i, {.place = place + across * aside[i] + way * ahead[i],
            .way = normalized(across * left + way * 0.5f),
            .goes = now().game + flee + 0.08 * double(i)});
  }
}

void Gulls::complain() { play_sound("gulls"); }

bool Gulls::answer_next_miss() const { return their_turn_ && !the_match().practice(); }

void Gulls::ball_is_missed() {
  if (mishap() == Mishap::is_pecked) return after(batter_feels_it_after(), {this, &Gulls::is_hit}, replace);
  if (the_match().shot().connects || the_match().practice()) return;
  if (DeliveryResult::pIsPlayerBowled()) return;  // a spinner's ball reaches the keeper even if it has hit the stumps
  if (the_match().player_bats() && explains_miss()) return;  // the player is being shown what to do better
  if (!take_turn()) return;
  answer_ = (answer_ + 1) % answers;
  if (answer_ == steals) {
    constexpr double looks_away = 0.35;  // then can't throw the ball back
    after(looks_away, {this, &Gulls::steal_the_ball}, replace);
    return put(0, {.man = Wicketkeeper_C::instance->keeperFielder->fielderRightHandTransform,
                   .way = {-0.8f, 0, 0.4f},
                   .comes = now().game + looks_away,
                   .goes = never});
  }
  if (answer_ == lifts)
    return put(0, {.place = {0, top_of_stumps, bowlers_wicket},
                   .way = {0.5f, 0, 0.05f},
                   .carries = wicket,
                   .comes = now().game + 0.5,
                   .goes = now().game + 1.2});
  for (std::size_t i = 0; i < all_.size(); ++i) {
    const float nth = float(i);
    Gull gull{.way = {-1, 0, 0}, .comes = now().game, .goes = never};
    if (answer_ == march) {
      gull.place = {2.3f + 0.75f * nth, 0, 8}, gull.walks = 1.5f;
    } else {
      gull.place = {0, 0, bowlers_wicket}, gull.circle = 0.95f, gull.walks = 1.5f;
      gull.way = {sine(100 * nth), 0, cosine(100 * nth)};
    }
    put(i, gull);
  }
}

// Takes the ball out of the keeper's hand and carries it low over the pitch, past the camera.
void Gulls::steal_the_ball() {
  const auto& keeper = Wicketkeeper_C::instance;
  constexpr std::size_t thief = 0;
  const Vector3 from = keeper->keeperFielder->hand(), to{0, 1.6f, 15};
  constexpr float gone = 1.5f;  // seconds
  const Vector3 way = to - from - Vector3{0, climb_speed * gone, 0};
  put(thief, {.place = from, .way = way / distance_flown(gone), .goes = now().game});
  hold_up(Trophy::ball, gulls.at(thief)->find("Beak"));
  keeper->gasp();
  complain();
}

// The bat hits a gull instead of the ball. The gull flies past the camera and returns to complain.
void Gulls::is_hit() {
  constexpr float gone = 0.95f;
  const Vector3 from = BatsmanController2::instance->batsmanHips->position() + Vector3{0, 0.1f, 0.4f};
  const Vector3 to = CameraController::instance->mainCamera->node().position() + Vector3{0, -0.4f, -1};
  put(0, {.place = from,
          .way = (to - from - Vector3{0, climb_speed * gone, 0}) / distance_flown(gone),
          .tumbles = true,
          .goes = now().game});
  complain();
  after(clips::gull_is_back - 0.1, {this, &Gulls::pay_him_back}, replace);
}
void Gulls::pay_him_back() {
  complain();
  put(0, {.man = head_of(BatsmanController2::instance->anim),
          .place = helmet,
          .way = {-0.4f, 0, 1},
          .pecks = true,
          .comes = now().game + 0.25,
          .goes = never});
}

// One of the gulls returns to the dismissed batter.
void Gulls::stumps_break() {
  if (!take_turn()) return;
  for (std::size_t i = 0; i < all_.size(); ++i) {
    const float aside = i % 2 ? 1.f : -1.f;
    put(i, {.place = {aside * (0.5f + 0.2f * float(i)), 0, -0.5f - 0.3f * float(i)},
            .way = normalized(Vector3{aside, 0, 0.6f - 0.4f * float(i)}),
            .goes = now().game});
  }
  after(1.6, {this, &Gulls::console}, replace);
}
void Gulls::console() {
  put(all_.size() - 1, {.man = head_of(BatsmanController2::instance->anim),
                        .place = helmet,
                        .way = {-0.8f, 0, 0.3f},
                        .comes = now().game + 0.5,
                        .goes = never});
}

void Gulls::ball_ends() {
  if (their_turn_ && the_match().shot().connects) after(0.1, {this, &Gulls::settle_on_striker}, replace);
}

// One gull, then two; four are too heavy.
void Gulls::settle_on_striker() {
  if (the_match().result() > 3 || the_match().last_ball()) return;
  take_turn();
  const std::size_t time = std::size_t(std::exchange(settled_, (settled_ + 1) % int(std::size(on_striker))));
  const auto& striker = BatsmanController2::instance->anim;
  const auto head = head_of(striker), trunk = striker->node().find("Hip_Root/Spine1/Spine2");
  constexpr Vector3 shoulder{0.4f, 0.18f, 0}, other{-1, 1, 1};
  const Gull gulls[] = {{.man = head, .place = helmet, .way = {0.8f, 0, 0.3f}},
                        {.man = trunk, .place = shoulder, .way = {0.8f, 0, 0.3f}},
                        {.man = trunk, .place = shoulder * other, .way = {-0.8f, 0, 0.3f}},
                        {.man = head, .place = helmet + Vector3{0, 0.5f, 0}, .way = {-0.8f, 0, 0.3f}}};
  const bool falls = time + 1 == std::size(on_striker);
  for (int i = 0; i < on_striker[time]; ++i) {
    Gull gull = gulls[i];
    gull.comes = now().game + (falls ? 0.03 * i : 0.2 + 0.12 * i), gull.goes = never;
    put(all_.size() - 1 - std::size_t(i), gull);
  }
  if (falls) start(topple());
}

// The striker falls over like a tree, away from the camera. The next ball resets the figure.
Routine Gulls::topple() {
  co_await seconds(0.26);
  complain();
  Node& man = BatsmanController2::instance->node();
  const Vector3 hips = BatsmanController2::instance->batsmanHips->position(), heels{hips.x, 0, hips.z};
  const Vector3 seen_from = CameraController::instance->mainCamera->node().position();
  const Vector3 away = normalized(heels - Vector3{seen_from.x, 0, seen_from.z}), stood = man.position() - heels;
  const Quaternion upright = man.rotation();
  for (std::size_t i = 0; i < all_.size(); ++i) {
    const float aside = i % 2 ? 0.3f : -0.3f;
    put(i,
        {.place = heels + away * (0.5f + 0.3f * float(i)) + Vector3{away.z, 0, -away.x} * aside + Vector3{0, 0.4f, 0},
         .way = {0, 0.4f, 0},
         .comes = now().game + 0.3,
         .goes = never});
  }
  co_await over(0.26, [&](double part) {
    const Quaternion falls = Quaternion::around(cross({0, 1, 0}, away), 86 * float(part * part));
    man.rotation(falls * upright), man.position(heels + falls * stood + Vector3{0, 0.2f * float(part * part), 0});
  });
}

// ---- poses

void Gulls::pose_nodes() {
  if (std::exchange(posed_, now().game) == now().game) return;  // each gull calls this; compute the poses once a frame
  for (std::size_t i = 0; i < all_.size(); ++i)
    if (gulls[i]->active()) pose(i);
}

void Gulls::pose(std::size_t number) {
  Gull& gull = all_[number];
  const double time = now().game;
  Vector3 at = gull.place;
  float yaw = arc_tangent(gull.way.x, gull.way.z), pitch = 0, roll = 0;
  if (gull.man) {
    const Matrix bone = gull.man->matrix();
    at = bone.point(gull.place), yaw = arc_tangent(bone.forward.x, bone.forward.z);
  }
  if (gull.pecks) at += Vector3{sine(yaw), 0, cosine(yaw)} * (0.14f * sine(float(time) * 360 * 3));
  if (const float passed = float(time - gull.drawn); passed > 0) {
    gull.rides = passed < 0.5f && distance(at, gull.was) > 1.5f * passed;
    gull.was = at, gull.drawn = time;
  }
  bool flies = gull.man && gull.rides;
  if (time < gull.comes) {
    const float left = float(gull.comes - time);
    at += gull.way * (5 * left) + Vector3{0, 1.5f * left, 0};
    yaw = arc_tangent(-gull.way.x, -gull.way.z), flies = true;
  } else if (time > gull.goes) {
    const float since = float(time - gull.goes);
    at += gull.way * distance_flown(since) + Vector3{0, climb_speed * since, 0};
    pitch = gull.tumbles ? since * 900 : -20, flies = true;
  } else if (gull.walks > 0) {
    const float gone = gull.walks * float(time - gull.comes);
    if (gull.circle > 0) {
      const float turn = yaw + gone / gull.circle * 57.3f;
      at += Vector3{sine(turn), 0, cosine(turn)} * gull.circle, yaw = turn + 90;
    } else at += gull.way * gone;
    roll = 14 * sine(float(time) * 360 * 2.2f + float(number) * 130), pitch = 4;
  } else if (flies) {  // while it is being carried
    pitch = -12;
  } else {  // looks around, and for food on the ground
    const int beat = int(time * 1.7 + 0.37 * double(number)) * 7 + int(number) * 3;
    yaw += 60 * sine(float(beat) * 77);
    if (!gull.man && beat % 3 == 0) pitch = 50;
  }
  if (gull.carries && time > gull.goes) gull.carries->local.position = at - Vector3{0, top_of_stumps, 0};
  auto& body = gulls[number]->local;
  body.position = at;
  body.rotation = Quaternion::from_euler({pitch, yaw, roll});
  auto& wings = gulls[number]->child(0)->local;
  wings.position = {0, 0.32f, 0.02f};
  const float beats = sine(float(time) * 360 * 4 + float(number) * 100);
  wings.scale = flies ? Vector3{1, 0.25f + 0.95f * beats, 1} : Vector3{0.15f, 0.15f, 0.15f};
}

}  // namespace game
