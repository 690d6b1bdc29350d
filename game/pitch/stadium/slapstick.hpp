// Mishaps of figures during the pause after a miss, each time another one. Batter, keeper, bowler and gulls ask for the
// present mishap; this class adds its stars, dust and sounds. Visual only.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/effects.hpp"
#include "engine/runtime/scene.hpp"

namespace game {

enum class Mishap { batter_spins, keeper_falls, gull_attacks, batter_loses_bat, keeper_burns_hand, none };
Mishap present_mishap();  // of the present ball, if it was missed
inline bool is_keeper_mishap(Mishap mishap) {
  return mishap == Mishap::keeper_falls || mishap == Mishap::keeper_burns_hand;
}

// Seconds until the swing is over and the batter can react. A spinner's ball reaches the keeper while the bat is still
// moving, and so does any ball after a late swing. Call this when the keeper has the ball.
double batter_reaction_delay();

class Slapstick : public Component {
 public:
  static Ref<Slapstick>& instance;

  std::vector<Ref<Node>> stars;
  Ref<ParticleSystem> dust, feathers, steam;

  Mishap mishap_of_ball();

  SCENE_CLASS(Slapstick)

 protected:
  void created() override;
  void enabled() override;
  void pose_nodes() override;

 private:
  Mishap choose_mishap();
  void on_ball_missed();
  void show_batter_fall();
  void show_keeper_fall();
  void show_bat_landing();
  void show_fall(const Ref<Node>& hips);
  void play_laughter();
  void reset();
  std::optional<Mishap> present_;
  int last_mishap_ = 0;
  Ref<Node> sliding_hips_;  // these hips slide, so dust follows them
};

}  // namespace game
