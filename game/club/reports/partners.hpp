// Outside services that receive data at the start: where the player came from, and a recording of the very first
// session.
#pragma once
#include <string>

#include "engine/engine.hpp"

namespace game {

class TenjinManager : public Component {  // attribution; reports each start and each return to the game
 public:
  static Ref<TenjinManager>& instance;
  static void TenjinConnect();
  SCENE_CLASS(TenjinManager)

 protected:
  void created() override;
  void started() override { TenjinConnect(); }
  void app_paused(bool paused) override {
    if (!paused) TenjinConnect();
  }
};

class BranchManager : public Component {  // links that lead into the game
 public:
  static Ref<BranchManager>& instance;
  SCENE_CLASS(BranchManager)

 protected:
  void enabled() override { instance = this; }
  void started() override;
};

class Crashlytics : public Component {
 public:
  SCENE_CLASS(Crashlytics)

 protected:
  void started() override;
};

struct SmartLookManager {  // records only the first session
  static bool& isUserIdentifierSent;
  static void Initialize();
  static void InitializeAndRecord();
  static void StarRecording();
  static void OnSceneLoaded(const std::string& scene);

  // ---- promised: the game itself calls none of these
  static void StopRecording();
  static bool IsRecording();
};

}  // namespace game
