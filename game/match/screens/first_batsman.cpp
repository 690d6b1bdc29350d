#include "game/match/screens/first_batsman.hpp"

#include <algorithm>

#include "engine/animation/animator.hpp"
#include "engine/render/ahead.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/tween/tween.hpp"
#include "engine/ui/touch.hpp"

namespace game {

SCENE_FIELDS(FirstBatsman)

namespace {
constexpr Vector3 below{0, -700, 0};
constexpr Vector3 behind_him{-0.75f, 0.25f, -0.3f};
constexpr float apart = 40;  // metres between two stages
}  // namespace

bool FirstBatsman::heads() { return random_to_see(2) == 0; }

void FirstBatsman::created() { node().get<Picture>()->color.a = 0; }

void FirstBatsman::give_way_to(const std::string& picture) {
  leave();
  const auto place = node().get<Picture>();
  place->picture = picture;
  place->keeps_shape = true;
  place->color = {1, 1, 1, 0};
  fade_to(place, 1, 0.3);
  constexpr float as_large = 0.88f;
  node().local.scale = {as_large, as_large, 1};
  node().get<Rect>()->at(node().get<Rect>()->home() - Vector2{0, 190});
  scale_to(&node(), as_large * 1.02f, 1.1).ease(Ease::in_out_sine).loops(endless, Loop::there_and_back);  // breathing
}

void FirstBatsman::stay_unknown() {
  const auto picture = node().get<Picture>();
  picture->color = {0.42f, 0.05f, 0.06f, picture->color.a};
  constexpr float farther_away = 0.88f;  // keeps the bat clear of passing badges
  node().local.scale = {farther_away, farther_away, 1};
  const auto place = node().get<Rect>();
  place->at(place->home() + Vector2{45, 0});
}

void FirstBatsman::rise() {
  const auto place = node().get<Rect>();
  const float ground = place->home().y;
  place->y(ground - 1100);
  slide_y(place, ground, 0.35).ease(Ease::out_back).real_time();
}
void FirstBatsman::was_here() {
  const auto picture = node().get<Picture>();
  kill_tweens(Ref<Object>(picture));
  picture->color.a = 1;
}

void FirstBatsman::come(const Worn& worn, bool bats) {
  constexpr float fineness = 1.15f;  // for smooth edges; more would cost frame rate, because two figures are drawn
  const bool known_now = bool(stage_);
  leave();
  worn_ = worn;
  const auto picture = node().get<Picture>();
  stage_ = bring_on_stage(picture, below + Vector3{is_players() ? -apart : apart, 0, 0}, worn, fineness);
  static constexpr const char* warms_up[] = {"Greets", "Twirls"};
  static int last = 0;
  last = is_players() ? random_to_see(2) : 1 - last;  // the rival never warms up like the player's batter
  wear_for(bats, stage_);
  act_on(stage_, bats ? warms_up[last] : "Tosses", true);
  if (known_now) picture->color.a = 1, punch_scale(Ref<Node>(&node()), {0.08f, 0.08f, 0}, 0.4, 3);
  else fade_to(picture, 1, 0.3);
}

bool FirstBatsman::is_players() const { return node().get<Rect>()->home().x < 0; }  // the rival stands on the right

void FirstBatsman::trigger(const std::string& what) { stage_ ? act_on(stage_, what) : hop(); }
void FirstBatsman::hop() {  // all that a plain picture can do
  const auto place = node().get<Rect>();
  const float ground = place->at().y;
  auto all = sequence();
  for (float high : {90.f, 45.f})
    all.add(slide_y(place, ground + high, 0.3).ease(Ease::out_sine))
        .add(slide_y(place, ground, 0.3).ease(Ease::in_sine));
}
void FirstBatsman::dare(bool with_his_bat) {
  if (is_players()) trigger(with_his_bat ? "points below" : "beckons below");
  else trigger(with_his_bat ? "faces the ball" : "beckons above");  // a pointing bat would be behind the name
}
void FirstBatsman::make_room(bool for_cards) {
  const float lower = is_players() ? 150 : 10;  // the cards hide the rival's legs
  const auto place = node().get<Rect>();
  slide_y(place, place->at().y + (for_cards ? -lower : lower), 1).ease(Ease::in_out_back);
}
void FirstBatsman::read_moods() const {
  for (Face soon : {Face::laughs, Face::beaten}) read_soon(face_of(worn_.character, soon));
}
void FirstBatsman::watch_the_coin() {
  read_moods();
  trigger(is_players() ? "watches below" : "watches above");
  const auto place = node().get<Rect>();  // names and badges are gone: there is room beside the coin
  slide_x(place, place->home().x + (is_players() ? 60.f : -50.f), 0.6).ease(Ease::in_out_sine);
}
void FirstBatsman::hear_the_toss(bool won, int bowler) {  // the winner of the toss bats
  const auto place = node().get<Rect>();
  slide_x(place, place->home().x, 0.5).ease(Ease::in_out_sine);
  if (!stage_) return won ? hop() : void();
  look(won ? Face::laughs : Face::beaten);
  if (won) trigger("wins " + std::to_string(random_to_see(2)));
  else start(give_way_to(bowler));
}
Routine FirstBatsman::give_way_to(int bowler) {
  co_await real_seconds(0.25);
  const auto picture = node().get<Picture>();
  fade_to(picture, 0, 0.12).real_time();
  co_await real_seconds(0.12);
  worn_.character = bowler;
  dress_finely(stage_->find("Batsman/Figure"), worn_.character, worn_.jersey, worn_.shoes);
  wear_for(false, stage_);
  read_moods();
  act_on(stage_, "Tosses", true);
  fade_to(picture, 1, 0.24).real_time();
}
void FirstBatsman::look(Face face) { face_on_stage(stage_, worn_.character, face); }
void FirstBatsman::act(bool bats, bool gladly) {
  trigger(std::string(bats ? "bats" : "bowls") + (gladly ? " gladly" : ""));
  if (!bats || is_players() || !stage_) return;  // a plain picture can't swing a bat
  constexpr float aside = 380;                   // room for the bat on the right, where the card ends
  haste_ = 1.3f;                                 // the bat is down again before the batter moves back
  const auto place = node().get<Rect>();
  slide_x(place, place->home().x - aside, 0.3).ease(Ease::in_out_sine).then([=, this] {
    slide_x(place, place->home().x, 0.4).ease(Ease::in_out_sine).delay(1.2).then([this] { haste_ = 1; });
  });
}

// ---- the first ball

void FirstBatsman::bowl() {
  trigger(is_players() ? "bowls below" : "bowls above");
  read_moods();
}
void FirstBatsman::face_it() {
  trigger("faces the ball");
  read_moods();
  const float makes_room = is_players() ? 165 : 130;  // for the stroke, which moves the batter towards the badge
  const auto place = node().get<Rect>();
  slide_x(place, place->home().x - makes_room, 0.3).ease(Ease::in_out_sine).delay(bowls).real_time();
}
void FirstBatsman::swing(bool hits) { trigger(hits ? "bats" : "misses"); }
void FirstBatsman::guard() {
  if (const auto before = stage_->find("Wicket")) before->destroy();
  put_stumps(stage_, behind_him)->activate(true);
}
Vector3 FirstBatsman::guarded() const { return on_the_card(stage_->position() + behind_him + Vector3{0, 0.5f, 0}); }
void FirstBatsman::lose_wicket() { scatter(stage_->find("Wicket"), 0.9); }
Vector3 FirstBatsman::top_of_head() const {
  return on_the_card(stage_->find("Batsman/Figure")->find("Neck/Head")->position() + Vector3{0, 0.55f, 0});
}
void FirstBatsman::flinch() {
  const Ref<Node> man = &node();
  complete_tweens(Ref<Object>(man));
  punch_scale(man, {0.03f, -0.06f, 0}, 0.25, 3).real_time();
}
void FirstBatsman::react(bool well_done, bool bats) {
  look(well_done ? Face::laughs : Face::beaten);
  if (bats) {  // the stroke's clip continues by itself and ends in the middle of the picture
    const auto place = node().get<Rect>();
    constexpr float room_for_bat = 100;  // the bat is raised towards the edge
    if (is_players())
      slide_x(place, place->home().x + room_for_bat, 0.4).ease(Ease::in_out_sine).delay(1.15).real_time();
    return;
  }
  trigger(well_done ? "wins 1" : "loses " + std::to_string(random_to_see(2)));
}

Vector3 FirstBatsman::on_the_card(Vector3 on_the_stage) const {
  const Vector3 seen = stage_->find("Eye")->get<Camera>()->world_to_screen(on_the_stage);
  const Vector2 there = node().get<Rect>()->point({seen.x, seen.y});
  return {there.x, there.y, 0};
}
Vector3 FirstBatsman::hand() const { return on_the_card(stage_->find("Batsman/Thrown/Ball")->position()); }
Vector3 FirstBatsman::meets_it() const {
  constexpr Vector3 of_a_drive{0.3f, 0.95f, 0.6f};
  return on_the_card(stage_->find("Batsman")->matrix().point(of_a_drive));
}

// The introduction speeds up game time, but the figure moves in real time.
void FirstBatsman::update() {
  if (!stage_ || now().delta <= 0) return;
  for (auto& part : stage_->get_all<Animator>()) part->speed = haste_ * float(now().real_delta / now().delta);
}

// Follows a stroke that would leave the card. If there is a wicket, it stays in view too.
void FirstBatsman::late_update() {
  if (!stage_) return;
  const float sways = stage_->find("Wicket") ? 0.2f : 0.12f;
  const float aside = stage_->find("Batsman/Figure/Hip_Root")->position().x - stage_->position().x;
  stage_->find("Eye")->local.position.x = aside - std::clamp(aside, -sways, sways);
}

void FirstBatsman::leave() {
  stop_routines();
  if (stage_) stage_->activate(false), stage_->destroy();  // at once, because the next one stands in the same place
  stage_ = {};
  haste_ = 1;
  kill_tweens(Ref<Object>(&node()));
  node().local.scale = {1, 1, 1};
  node().get<Rect>()->at(node().get<Rect>()->home());
  const auto picture = node().get<Picture>();
  picture->color.a = 0;
  picture->texture = {};
}

}  // namespace game
