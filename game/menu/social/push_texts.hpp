// PushNotifManager: push texts between two players' devices, which arrange a match between friends. The format is
// CODE|ACCOUNT|PUSH ID|MATCH ID.
// - "0": A invites B. A sentence for the notification tray precedes it, and A's name follows.
// - "1": B accepts, and repeats this until "3" arrives.
// - "2": B declines. One more field may give the reason.
// - "3": A is ready and starts the match. B starts when it arrives.
// - "4": the sender is already in a match.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "engine/engine.hpp"
#include "engine/storage/json.hpp"
#include "game/club/account/friends.hpp"

namespace game {

class PushNotifManager {
 public:
  using ReplyHandler = std::function<void(bool success, const std::string& text)>;

  static std::shared_ptr<PushNotifManager>& instance;
  // Callbacks that wait for a reply, by "0Event" or "1Event".
  static std::map<std::string, ReplyHandler>& OneSignalEvent;
  static std::string& oneSignalDebugMessage;           // result of the last post
  static constexpr const char* beginner = "beginner";  // reason for declining: the player hasn't finished a first match
  static bool& IsRequestSent;                          // this player has sent an invitation and waits
  static bool& IsRequestRecieved;                      // this player was invited and hasn't answered
  static bool& RejectRequesttMessage;
  static std::string& IncommingMessage;  // the last invitation
  static bool& requestOpened;
  static bool& Rejectmessage;  // the player withdrew the invitation, so the next answer counts as a failure

  std::string UserId;  // push id of this device
  bool disposedValue = false;

  static void Initialize();  // does nothing if an instance exists
  void InitializeOneSignal();
  void SetOneSignalUserId();
  void Dispose() { disposedValue = true; }

  // `eventid`: the code, or empty if no reply matters. `OneSignalID`: the receiver's push id.
  void SendOneSignalRequest(std::string eventid, const std::string& OneSignalID, const std::string& message,
                            ReplyHandler OnResponse = {});
  static void HandleNotificationReceived(const std::string& body);
  static void HandleMessage(const std::string& payload);
  static std::string text(const std::string& code, const std::string& match);  // a text from this player

  // ---- promised: the game itself calls none of these
  static void HandleNotificationOpened(const std::string& body);

 private:
  struct MatchMessage {
    std::string push_id, match_id;  // `push_id`: of the other device
    bool operator==(const MatchMessage&) const = default;
  };
  struct PendingReplies {
    std::string last_push_id;                                // push id of the device that was asked last
    std::map<std::string, std::set<std::string>> match_ids;  // match IDs that each device was asked for
  };
  static std::map<std::string, PendingReplies>& pending_replies;  // expected replies, by the keys of OneSignalEvent
  static std::optional<MatchMessage>& unposted_start;             // match whose "3" hasn't been posted yet
  static MatchMessage& last_started;                              // the last match that this player started with a "3"
  static void expect_reply(const std::string& eventid, const MatchMessage& sent, const ReplyHandler& handler);
  static bool is_reply_expected(const std::string& key, const MatchMessage& message);
  static Task<> repeat_acceptance(Json body, MatchMessage sent);
  static void send_code(const MatchMessage& receiver, const char* code);
  static void post(const Json& body, const std::string& eventid, const MatchMessage& sent, const ReplyHandler& handler,
                   RealTime deadline);
  static Task<> retry_post(Json body, std::string eventid, MatchMessage sent, ReplyHandler handler, RealTime deadline);
  static void on_posted(const std::string& eventid, const MatchMessage& sent, const ReplyHandler& handler);
  static void on_post_failed(const std::string& eventid, const MatchMessage& sent, bool is_friend_offline,
                             const ReplyHandler& handler);
  static void handle_invitation(const std::string& payload);
  static Task<> expire_unseen_invitation(std::string payload);
  static void handle_refusal(const MatchMessage& message, const std::string& rid, std::string_view reason);
  static void handle_reply(const std::string& key, const MatchMessage& message, const std::string& payload);
  static void handle_friend_in_match(std::string_view push_id);
};

}  // namespace game
