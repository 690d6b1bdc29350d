// KovSocialHub: creates the social screens when the menu opens, and destroys them when a match begins.
#pragma once
#include "engine/engine.hpp"
#include "game/menu/social/add_a_friend_c.hpp"
#include "game/menu/social/invite_friend_c.hpp"
#include "game/menu/social/social_hub_c.hpp"
#include "game/menu/social/social_hub_m.hpp"

namespace game {

class KovSocialHub : public Component {
 public:
  static Ref<KovSocialHub>& Instance;
  Template socialHub, inviteAFriend, addFriend, removeFriend;
  int parentPanelIndex = 3;

  void Init();
  void Release();
  Ref<SocialHub_M> GetSocialHub_M_Instance() const { return socialHub_M; }
  Ref<SocialHub_C> GetSocialHub_C_Instance() const { return socialHub_C; }
  Ref<InviteFriend_C> GetInviteFriend_C() const { return inviteFriend_C; }
  void InitFriendsList();
  void ActivcateSocialHub();
  void DeactivateSocialHub();
  void Openleaderboard();  // opens the menu's own view, not the hub's list

  // ---- promised: the game itself calls none of these
  void CloseLeaderBoard();
  Ref<AddAFriend_C> GetAddFriend_C() const { return addAFriend_C; }

  SCENE_CLASS(KovSocialHub)

 private:
  Task<> make_social_hub();
  template <class T>
  Ref<T> make_screen(const Template& from);
  std::vector<Ref<Node>> screens_;
  Ref<SocialHub_M> socialHub_M;
  Ref<SocialHub_C> socialHub_C;
  Ref<InviteFriend_C> inviteFriend_C;
  Ref<AddAFriend_C> addAFriend_C;
  Ref<RemoveFriendPopUp_C> removeFriendPopUp_C;  // promised: never read
};

}  // namespace game
