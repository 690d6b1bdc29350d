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
  using Answer = std::function<void(bool success, const std::string& text)>;

  static std::shared_ptr<PushNotifManager>& instance;
  // Callbacks that wait for a reply, by "0Event" or "1Event".
  static std::map<std::string, Answer>& OneSignalEvent;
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
                            Answer OnResponse = {});
  static void HandleNotificationReceived(const std::string& body);
  static void HandleMessage(const std::string& payload);
  static std::string text(const std::string& code, const std::string& match);  // a text from this player

  // ---- promised: the game itself calls none of these
  static void HandleNotificationOpened(const std::string& body);

 private:
  struct Text {
    std::string who, match;  // `who`: push id of the other device
    bool operator==(const Text&) const = default;
  };
  struct Asked {
    std::string last;                                      // push id of the device that was asked last
    std::map<std::string, std::set<std::string>> matches;  // match IDs that each device was asked for
  };
  static std::map<std::string, Asked>& awaited;  // expected replies, by the keys of OneSignalEvent
  static std::optional<Text>& calling;           // match whose "3" hasn't been posted yet
  static Text& begun;                            // the last match that this player started with a "3"
  static void await_answer(const std::string& eventid, const Text& sent, const Answer& answer);
  static bool awaits(const std::string& key, const Text& from);
  static Task<> say_yes(Json body, Text sent);
  static void tell(const Text& to, const char* code);
  static void post(const Json& body, const std::string& eventid, const Text& sent, const Answer& answer, Real until);
  static Task<> post_again(Json body, std::string eventid, Text sent, Answer answer, Real until);
  static void posted(const std::string& eventid, const Text& sent, const Answer& answer);
  static void failed(const std::string& eventid, const Text& sent, bool away, const Answer& answer);
  static void take_request(const std::string& payload);
  static Task<> forget_unseen_request(std::string payload);
  static void take_refusal(const Text& from, const std::string& rid, std::string_view why);
  static void take_answer(const std::string& key, const Text& from, const std::string& payload);
  static void take_absence(std::string_view who);
};

}  // namespace game
