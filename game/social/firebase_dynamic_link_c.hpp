// Links from outside that open the game, such as an invitation to play. They come with the friends; until then it only
// knows whether it runs.
#pragma once
#include <memory>
#include <string>

#include "engine/engine.hpp"

class FirebaseDynamicLink_C {
 public:
  static inline std::shared_ptr<FirebaseDynamicLink_C>& instance = initially();
  bool EditorTest = false, disposed = false;
  bool isPlayerPlaywithfriend = false;                   // an invitation waits for the menu
  bool isLinkBlocked = false, isLinkHasExpried = false;  // the menu says so

  static void Initialize();   // once, until its instance is forgotten
  void InitializeFirebase();  // from now on it listens
  void ReceivedLinkCheck(const std::string& link);
  void EnterTheGameAsAReceiver();  // asks the server whether the invitation still stands
  void OnEnable();
  void OnDisable();
  void OnDestroy();
  void Dispose() { disposed = true; }
};
