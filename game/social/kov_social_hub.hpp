// The place of friends, invitations and leaderboards. It is made when the menu opens and released for a match; so far
// it is empty.
#pragma once
#include "engine/engine.hpp"

class KovSocialHub : public Component {
 public:
  static inline Ref<KovSocialHub>& Instance = initially();

  void Init() { Instance = this; }
  void Release() {}
  void ActivcateSocialHub();
  void DeactivateSocialHub();
  void Openleaderboard();  // the view that the menu shows
  void CloseLeaderBoard();
  void InitFriendsList() {}
  SCENE_CLASS(KovSocialHub)
};
