// After a miss the picture stands still for a while, so somebody makes a fool of himself, each time in another way.
// Batter, keeper, bowler and gulls ask what it is this time; here are its stars, dust and sounds. Only for the eye.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/effects.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

enum class Mishap { whirls, keeper_falls, is_pecked, loses_his_bat, burns_his_hand, none };
Mishap mishap();  // that the present ball, a missed one, comes to
inline bool keepers(Mishap it) { return it == Mishap::keeper_falls || it == Mishap::burns_his_hand; }

// A spinner's ball is in the keeper's gloves while the bat is still on its way, and so is any ball if he swings late.
// To be asked when the keeper has it.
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
  Ref<Node> slides_;  // the hips over the dust
};

}  // namespace game
