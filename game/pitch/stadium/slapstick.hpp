// Mishaps of figures during the pause after a miss, each time another one. Batter, keeper, bowler and gulls ask for the
// present mishap; this class adds its stars, dust and sounds. Visual only.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/effects.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

enum class Mishap { whirls, keeper_falls, is_pecked, loses_his_bat, burns_his_hand, none };
Mishap mishap();  // of the present ball, if it was missed
inline bool keepers(Mishap it) { return it == Mishap::keeper_falls || it == Mishap::burns_his_hand; }

// Seconds until the swing is over and the batter can react. A spinner's ball reaches the keeper while the bat is still
// moving, and so does any ball after a late swing. Call this when the keeper has the ball.
double batter_feels_it_after();

class Slapstick : public Component {
 public:
  static Ref<Slapstick>& instance;

  std::vector<Ref<Node>> stars;
  Ref<ParticleSystem> dust, feathers, steam;

  Mishap of_this_ball();

  SCENE_CLASS(Slapstick)

 protected:
  void created() override;
  void enabled() override;
  void pose_nodes() override;

 private:
  Mishap next();
  void ball_is_missed();
  void batter_sits();
  void keeper_lands();
  void bat_lands();
  void falls(const Ref<Node>& hips);
  void all_laugh();
  void forget();
  std::optional<Mishap> present_;
  int turn_ = 0;
  Ref<Node> slides_;  // these hips slide, so dust follows them
};

}  // namespace game
