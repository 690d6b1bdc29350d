// The quality of the link to the game server: a coloured sign and the round-trip time.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LatencyCheck_C : public Component {
 public:
  static Ref<LatencyCheck_C>& Instance;
  Ref<Picture> wifiImage;
  Ref<Label> pingText;
  static constexpr RealTime pingDelay = 4s, timeOut = 2s;  // between two measurements, and for one
  float pingTime = 0;                                      // the last one, in milliseconds; promised: never read

  Task<> Init(std::string host);  // of the game server; if it is empty, nothing is measured
  void SetPingColour(Color colour);
  void show(float milliseconds);  // below 1: unknown, so nothing is shown

  SCENE_CLASS(LatencyCheck_C)

 protected:
  void created() override { Instance = this; }

 private:
  Task<> PingUpdate(std::string address, int run);
  int run_ = 0;
};

// An entry in a list of players who wait for an opponent.
class PlayerInPool_C : public Component {
 public:
  Ref<Label> nameText;
  Ref<Picture> logo;
  std::string name;
  int logoNumber = 0;

  void UpdateDisplay() { nameText->text = escape_tags(name); }

  // ---- promised: the game itself calls none of these
  void SetPlayerDetails(const std::string& name, int logoNumber);
  static std::string GetLogo() { return ""; }

  SCENE_CLASS(PlayerInPool_C)
};

}  // namespace game
