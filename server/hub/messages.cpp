#include "server/hub/messages.hpp"

#include <algorithm>

namespace server {
namespace {

using records::GameEvents;

template <class T>
constexpr Payload payload = {[](const records::Bytes& bytes) -> rt::Json {
                               const auto record = records::read_proto<T>(bytes);
                               return record ? rt::to_json(*record) : rt::Json();
                             },
                             [](const rt::Json& json) {
                               T record;
                               rt::from_json(json, record);
                               return records::write_proto(record);
                             }};
constexpr Payload none, texts = payload<records::MessageListOfString>;
constexpr std::string_view shared_method =
    "SendMessageAsync";  // shared by several messages, which differ in their code

constexpr HubMessage messages[] = {
    {GameEvents::FIRST_TIME_JOIN_GAMES, "FirstTimeJoinAsync", "OnFirstTimeJoin",
     payload<records::RequestFirstTimeJoinGame>},
    {GameEvents::JOIN_GAMES, "JoinAsync", "OnJoin", payload<records::RequestJoinGame>},
    {GameEvents::LEAVE_GAMES, "LeaveAsync", "OnLeave"},
    {GameEvents::READY_DELIVERY, "SendMessageReadyDeliveryAsync", "", payload<records::RequestReadyDelivery>},
    {GameEvents::BOTH_READY_DELIVERY, "", "OnSendMessageBothReadyDelivery", none,
     payload<records::ResponseBothReadyDelivery>},
    {GameEvents::GAME_STATE, "SendGameStateAsync", "", payload<records::RequestGameState>},
    {GameEvents::DELIVERY_SELECTED, "SendMessageDeliverySlected", "OnSendDeliverySelected", texts, texts},
    {GameEvents::SHOT_SELECTED, "SendMessageShotSelected", "OnSendShotSelected", texts, texts},
    {GameEvents::DELIVERY_OUTCOME, "SendMessageDeliveryOutComeAsync", "OnSendMessageDeliveryOutCome", texts, texts},
    {GameEvents::MATCH_COMPLETE, "", "OnMatchOverMessage", none, texts},
    {GameEvents::SELF_READY_DELIVERY, "", "OnSendMessageSelfReadyDelivery"},
    {GameEvents::SELF_GAME_STATE, "", "OnSentSelfGameState"},
    {GameEvents::MATCH_COMPLETE_SPECIAL, shared_method, "OnMatchCompleteSpecial", texts, texts},
    {GameEvents::UPDATE_POSITION, shared_method, "OnSendMessage"},
    {GameEvents::REMATCH, "SendMessagePlayRematch", ""},
    {GameEvents::REMATCH_CONFORMATION, "SendMessageRematchConfomation", "OnReMatchConfomation"},
    {GameEvents::CONNECT_REMATCH, "SendMessageConnectReMatch", "OnConnectRematchServer"},
    {GameEvents::CONNECTED_REMATCH, "", "OnConnectedRematchServer", none, texts},
    {GameEvents::REJECT_REMATCH, "SendMessageRejectReMatch", "OnRejectRematch"},
    {GameEvents::EMOJI_CHAT, "SendChatMessageAsync", "OnSendChatMessage"},
};

template <class Fits>
const HubMessage* find(Fits fits) {
  const auto found = std::ranges::find_if(messages, fits);
  return found == std::end(messages) ? nullptr : &*found;
}

}  // namespace

const HubMessage* HubMessage::by_code(int code) {
  return find([&](auto& message) { return message.code == code; });
}
const HubMessage* HubMessage::by_method(int method, int code) {
  return find([&](auto& message) {
    return !message.method.empty() && records::method_id(message.method) == method &&
           (message.method != shared_method || message.code == code);
  });
}
const HubMessage* HubMessage::by_callback(int callback) {
  return find(
      [&](auto& message) { return !message.callback.empty() && records::method_id(message.callback) == callback; });
}
const HubMessage* HubMessage::by_name(const std::string& name) {
  return find([&](auto& message) { return message.callback == name || std::to_string(message.code) == name; });
}

}  // namespace server
