// FirebaseDynamicLink_C: links between players. They lead into a match, add the sender as a friend or carry a referral
// code. This class builds links and follows opened ones. It needs no scene and lives as long as the program.
#pragma once
#include <memory>
#include <string>

#include "engine/engine.hpp"

namespace game {

class FirebaseDynamicLink_C {
 public:
  static std::shared_ptr<FirebaseDynamicLink_C>& instance;
  static Event<>& on_invited;  // a friend's link invites the player to a match
  static constexpr std::size_t kMaxLogSize = 16382;
  static constexpr const char* kInvalidDynamicLinksDomain = "THIS_IS_AN_INVALID_DOMAIN";
  static constexpr const char* kDynamicLinksDomainInvalidError =
      "kDynamicLinksDomain is not valid, link shortening will fail.\nGive it the domain of the game's links.";

  std::string kDynamicLinksDomain = "play.example.com";
  std::string uid = "138";                               // match ID for the player's next link
  std::string PlayWithFriendId;                          // the last opened link to a match; each is followed only once
  std::string logText;                                   // the last created link, with a line break
  bool is_following_link = false;                        // until the player is back in the menu
  bool isPlayerPlaywithfriend = false;                   // the player is about to enter that match
  bool isLinkBlocked = false, isLinkHasExpried = false;  // shown as a message by the menu
  bool firebaseInitialized = false, EditorTest = false, disposed = false;

  static void Initialize();   // does nothing if an instance exists
  void InitializeFirebase();  // starts receiving links
  void OnEnable() {}
  void OnDisable() {}
  void OnDestroy();
  void Dispose() { disposed = true; }

  // ---- opening a link
  void OnDynamicLink(const std::string& link);
  void ReceivedLinkCheck(const std::string& link);
  void OnReceiveCallbackPlayWithFriend(const std::string& match);
  void EnterTheGameAsAReceiver();  // while the game starts
  void OnCheckPlaywithfriend(bool is_open);
  static void SetGameLevelDataAndObjectiveForPlaywithfriend();
  void ReloadingFriendInviteCheck();

  // ---- creating a link; it is then also in `logText`
  std::string CreateAndGetLongDynamicLink();  // to the match `uid`
  std::string CreateAndDisplayLongLinkSocialHub(const std::string& kind, const std::string& value);

  // ---- promised: the game itself calls none of these
  void EnterTheGameAsAReceiverMainMenu() { CheckPlaywithfriendInServer(); }
  // Returns the long link, because there is no service that shortens it.
  Task<std::string> CreateAndDisplayShortLinkAsync();

 private:
  using Self = std::shared_ptr<FirebaseDynamicLink_C>;
  void HandleondynamiccallbackMessage(const std::string& kind, const std::string& value);
  void CheckPlaywithfriendInServer();
  static Task<> FriendModeLoading(Self self);
  static Routine ReloadMainMenu(Self self, double delay_seconds);
  void DebugLog(const std::string& text);
  std::string build_link(const std::string& kind, const std::string& value) const;
  Ref<RunningRoutine> reload_routine_;
};

}  // namespace game
