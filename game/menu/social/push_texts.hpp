// PushNotifManager: push texts from one player's device to another's. They carry the way to a match with a friend; a
// text is CODE|ACCOUNT|PUSH ID|MATCH ID:
//   A asks "0" (a sentence for the tray stands before it), B accepts "1" or declines "2", A is ready "3" and starts,
//   and at that B starts too. Until then he repeats his "1". "4": he plays already. A "2" may say why in one more
//   field.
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
  // Who waits for a reply, by "0Event" or "1Event".
  static std::map<std::string, Answer>& OneSignalEvent;
  static std::string& oneSignalDebugMessage;           // how the last post went
  static constexpr const char* beginner = "beginner";  // why he declines: he hasn't played a match yet
  static bool& IsRequestSent;                          // he has asked and waits
  static bool& IsRequestRecieved;                      // he was asked and hasn't answered
  static bool& RejectRequesttMessage;
  static std::string& IncommingMessage;  // the last request
  static bool& requestOpened;
  static bool& Rejectmessage;  // he has given up his own request: the next answer fails

  std::string UserId;  // by which push id others reach this device
  bool disposedValue = false;

  static void Initialize();  // once, until its instance is forgotten
  void InitializeOneSignal();
  void SetOneSignalUserId();
  void Dispose() { disposedValue = true; }

  // `eventid`: the code, or nothing if no reply matters; `OneSignalID`: the receiver's push id.
  void SendOneSignalRequest(std::string eventid, const std::string& OneSignalID, const std::string& message,
                            Answer OnResponse = {});
  static void HandleNotificationReceived(const std::string& body);
  static void HandleMessage(const std::string& payload);
  static std::string text(const std::string& code, const std::string& match);  // from this player

  // ---- promised: the game itself calls none of these
  static void HandleNotificationOpened(const std::string& body);

 private:
  struct Text {
    std::string who, match;  // the other device's push id
    bool operator==(const Text&) const = default;
  };
  struct Asked {
    std::string last;                                      // who was asked last
    std::map<std::string, std::set<std::string>> matches;  // for what each was asked
  };
  static std::map<std::string, Asked>& awaited;  // from whom a reply may come, and for what
  static std::optional<Text>& calling;           // whose "3" hasn't been posted yet
  static Text& begun;                            // the last match that has begun with a "3"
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
