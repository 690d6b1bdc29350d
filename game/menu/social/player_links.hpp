// FirebaseDynamicLink_C: links between players: one leads into a match, one adds its sender as a friend, one carries
// his referral code. Here they are built and, when somebody opens one, followed. It lives from start to end, without a
// scene.
#pragma once
#include <memory>
#include <string>

#include "engine/engine.hpp"

namespace game {

class FirebaseDynamicLink_C {
 public:
  static std::shared_ptr<FirebaseDynamicLink_C>& instance;
  static Event<>& invited;  // by a friend, to play
  static constexpr std::size_t kMaxLogSize = 16382;
  static constexpr const char* kInvalidDynamicLinksDomain = "THIS_IS_AN_INVALID_DOMAIN";
  static constexpr const char* kDynamicLinksDomainInvalidError =
      "kDynamicLinksDomain is not valid, link shortening will fail.\nGive it the domain of the game's links.";

  std::string kDynamicLinksDomain = "play.example.com";
  std::string uid = "138";                               // of the match that the player's own next link leads to
  std::string PlayWithFriendId;                          // the last link to a match: it is followed once
  std::string logText;                                   // the link that was built last, and a line break
  bool follows_link = false;                             // until he is back in the menu
  bool isPlayerPlaywithfriend = false;                   // he is to enter that match
  bool isLinkBlocked = false, isLinkHasExpried = false;  // the menu says so
  bool firebaseInitialized = false, EditorTest = false, disposed = false;

  static void Initialize();   // once, until its instance is forgotten
  void InitializeFirebase();  // from now on it listens
  void OnEnable() {}
  void OnDisable() {}
  void OnDestroy();
  void Dispose() { disposed = true; }

  // ---- a link was opened
  void OnDynamicLink(const std::string& link);
  void ReceivedLinkCheck(const std::string& link);
  void OnReceiveCallbackPlayWithFriend(const std::string& match);
  void EnterTheGameAsAReceiver();  // while the game starts
  void OnCheckPlaywithfriend(bool open);
  static void SetGameLevelDataAndObjectiveForPlaywithfriend();
  void ReloadingFriendInviteCheck();

  // ---- a link is built; its text is what `logText` holds then
  std::string CreateAndGetLongDynamicLink();  // to the match `uid`
  std::string CreateAndDisplayLongLinkSocialHub(const std::string& kind, const std::string& value);

  // ---- promised: the game itself calls none of these
  void EnterTheGameAsAReceiverMainMenu() { CheckPlaywithfriendInServer(); }
  Task<std::string> CreateAndDisplayShortLinkAsync();  // as long as that one: no service makes shorter ones here

 private:
  using Self = std::shared_ptr<FirebaseDynamicLink_C>;
  void HandleondynamiccallbackMessage(const std::string& kind, const std::string& value);
  void CheckPlaywithfriendInServer();
  static Task<> FriendModeLoading(Self self);
  static Routine ReloadMainMenu(Self self, double wait);
  void DebugLog(const std::string& text);
  std::string link_to(const std::string& kind, const std::string& value) const;
  Ref<Running> reloading_;
};

}  // namespace game
