// How good the link to the game server is: a coloured sign and the time of a message there and back.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LatencyCheck_C : public Component {
 public:
  static Ref<LatencyCheck_C>& Instance;
  Ref<Picture> wifiImage;
  Ref<Label> pingText;
  static constexpr Real pingDelay = 4s, timeOut = 2s;  // between two measurements, and for one
  float pingTime = 0;                                  // the last one, in milliseconds

  Task<> Init(std::string address);  // of the game server; an empty one is never asked
  void SetPingColour(Color colour);
  void show(float milliseconds);  // below 1: not known, and nothing is shown

  SCENE_CLASS(LatencyCheck_C)

 protected:
  void created() override { Instance = this; }

 private:
  Task<> PingUpdate(std::string address, int run);
  int run_ = 0;
};

// A player of a list of those who wait for an opponent.
class PlayerInPool_C : public Component {
 public:
  Ref<Label> nameText;
  Ref<Picture> logo;
  std::string name;
  int logoNumber = 0;

  void UpdateDisplay() { nameText->text = plain(name); }

  // ---- promised: the game itself calls none of these
  void SetPlayerDetails(const std::string& name, int logoNumber);
  static std::string GetLogo() { return ""; }

  SCENE_CLASS(PlayerInPool_C)
};

}  // namespace game
