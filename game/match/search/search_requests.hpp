// MatchMakingServerRequestHandler: open requests to the matchmaking server, identified by the event code of the answer.
// It also handles events that the server sends unasked. Long answers arrive in pieces.
//   requests.SetEvent(1, 2).SetServerMessage(bytes).SetTimeout(5).OnComplete(answer);
#pragma once
#include <functional>
#include <map>
#include <memory>

#include "engine/engine.hpp"
#include "records/record.hpp"

namespace game {

enum class RequestRetryMode { None, RetryOnce, RetryTwice, RetryThrice, RetryFourTime, RetryFiveTimes, RetryForever };

// `tag` names the event that answers the request.
using MatchMakingAnswer = std::function<void(const std::string& tag, bool status, const records::Bytes& message)>;

struct MatchMakingServerEventTag {
  static std::string GetTag(int code);  // for an unknown code: empty, and logged
};

class MatchMakingCallbackHandler : public std::enable_shared_from_this<MatchMakingCallbackHandler> {
 public:
  MatchMakingCallbackHandler& SetEvent(int requestCode, int answerCode, int seconds);
  MatchMakingCallbackHandler& SetServerMessage(records::Bytes message);
  MatchMakingCallbackHandler& SetTimeout(int seconds);
  MatchMakingCallbackHandler& SetRequestRetryMode(RequestRetryMode mode);
  void OnComplete(MatchMakingAnswer answer);  // sends the request
  void OnServerMessageReceived(const std::string& tag, bool status, const records::Bytes& message);
  void HandleBrokenMessage(const records::Bytes& piece);
  void Dispose();  // stops its retries and its timeout

 private:
  bool send();
  static Task<> DelayCallBack(std::shared_ptr<MatchMakingCallbackHandler> request);
  std::string requestEventTag, responseEventTag;
  int requestEventId = 0, delayInSecond = 0;
  records::Bytes requestMessage;
  RequestRetryMode retryMode = RequestRetryMode::None;
  int retrymodeCounter = 0;
  bool isMesssageAlreadyReceived = false, disposed = false;
  std::string FinalResponseMessage;
  MatchMakingAnswer action;
};

class MatchMakingServerRequestHandler {
 public:
  int DelayInSecond = 6;

  MatchMakingCallbackHandler& SetEvent(int requestCode, int answerCode);  // replaces one that waits for the same answer
  void AddExtraEvent(int code, MatchMakingAnswer action);
  void OnRemoveExtraEvent(int code);
  void OnCallBackReceived(const std::string& tag);  // the request is done
  void RemoveAllEvent();
  void OnMessageReceiveFromServer(int code, const records::Bytes& message, const std::string& status);
  // Event 5 arrives unasked, or as the answer to the final request.
  void HandlematchMakingConformation(int code, const records::Bytes& message, const std::string& status);

 private:
  std::map<std::string, MatchMakingAnswer> actionDisctionary;
  std::map<std::string, std::shared_ptr<MatchMakingCallbackHandler>> CallbackHandlerDictionary;
  std::string matchMakingConformation;  // the pieces so far
};

}  // namespace game
