// Friends, links and invitations come later: the menu reads these fields and calls these operations, which do nothing
// yet.
#pragma once
#include <string>

#include "engine/engine.hpp"
#include "records/social.hpp"

struct AddAFriend_C {
  static inline std::string& showToastMsg = initially();  // for the menu's next start
};
struct SocialHub_C {
  static inline int& currentPlayersOnlineCount = initially(0);
  static void ActivatePanelAtZero() {}
  static void OnCheckRequestTimoutOngameResume() {}
  static void ResetPlayButton(int) {}
};
struct SocialHub_M {
  static inline std::string& final_message = initially();
  static inline bool& IsStartMatchWithFriendFromFriendList = initially(false);
};
struct PlayRequestManager_C {
  static void DestroyRequestPopup() {}
  static void RejectMatch() {}
};
struct RequestSentPopUp_C {
  static void DestroyPopUp() {}
};
struct InviteFriend_C {
  static void GiveReferralReward(const std::vector<records::Referrals>&, const std::vector<records::Referrals>&) {}
  static void UpdateRefferalCodeStats(const records::ReferralCodeStats&, const std::string&) {}
};
struct ProfileExpanded_C {
  static void PrepareToShowExpandedProfile() {}
  static void EventProfileExpanded_Close() {}
};
struct FbManager_C {
  static void SetProfilePicInLogoholder() {}
};
