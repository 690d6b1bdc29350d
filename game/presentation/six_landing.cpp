#include "game/presentation/six_landing.hpp"

SCENE_FIELDS(SixLanding, crowd, paper, star)

void SixLanding::await(Vector3 place, double seconds, Ending ending) {
  ending_ = ending;
  lands_ = now().game + seconds;
  node().position(place);
  const Vector3 pitch{0, 0, 6.75f};
  node().euler({0, arc_tangent(pitch.x - place.x, pitch.z - place.z), 0});
  crowd->activate(ending != Ending::roof && ending != Ending::rope);
  // Nobody stands between the ball and who looks on from behind them.
  for (auto& fan : crowd->children()) fan->activate(ending != Ending::ahead || fan->local.position.z > 1);
  paper->size = ending == Ending::ahead ? 0.13f : 0.34f;
  after(seconds, {this, &SixLanding::land}, replace);
}

void SixLanding::land() { (ending_ == Ending::roof ? star : paper)->play(); }

// Each hops in his own time, and higher the nearer the ball is.
void SixLanding::update() {
  if (!crowd->active()) return;
  const float left = float(lands_ - now().game), wild = 0.15f + 0.75f * std::clamp(1 - left / 1.2f, 0.f, 1.f);
  int number = 0;
  for (auto& fan : crowd->children()) {
    const float time = float(now().game) * (2.1f + 0.23f * float(number % 4)) + 0.37f * float(number);
    fan->local.scale.y = 1 + 0.06f * sine(time * 360);
    fan->child(0)->local.position.y = wild * std::abs(sine(time * 180));
    ++number;
  }
}
