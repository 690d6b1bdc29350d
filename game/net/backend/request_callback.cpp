#include "game/net/backend/request_callback.hpp"

#include "engine/script/script.hpp"
#include "game/net/backend/palv_net_serializer.hpp"

RequestCallback& RequestCallback::Build(const std::string& text) {
  if (told) name_ += " " + text;
  std::string ascii;
  for (const char16_t unit : to_utf16(text)) ascii += unit < 0x80 ? char(unit) : '?';
  return Build(Bytes(ascii));
}

RequestCallback& RequestCallback::Build(Bytes encoded) {
  contentMessage_ = std::move(encoded);
  return *this;
}

void RequestCallback::Send(ApiConfig::Pending callback) {
  if (told) say("master link: " + name_);
  const std::string id = ApiConfig::GetUniqueId();
  ApiConfig::EventIdDictCallback[id] = std::make_shared<ApiConfig::Pending>(std::move(callback));
  if (!ApiConfig::OnSendingMessage) return;
  const Bytes envelope =
      NetworkSerializer::GatewayRequestByte(service_, event_, ApiConfig::RelationshipId, contentMessage_, id, timeout_);
  ApiConfig::OnSendingMessage({id, event_, envelope, timeout_});
}

void ApiConfig::ResetConfig() {
  EventIdDictCallback.clear();
  OnSendingMessage = {};
  serverHost = {};
  PlayerId.clear();
  UniqueId = 0;
}

static void answer(const ApiConfig::Pending& request, bool done, const Bytes& bytes, const std::string& text,
                   const std::string& message) {
  if (auto* callback = std::get_if<ByteResponse>(&request)) (*callback)(done, bytes, ErrorType::NONE, message);
  else std::get<StringResponse>(request)(done, text, ErrorType::NONE, message);
}

bool MessageHandler::InvokeMessageReceived(const Bytes& frame) {
  if (!frame || frame->empty()) return false;
  const auto response = NetworkSerializer::ConvertToprotobufStruct<records::GatewayResponse>(frame);
  if (!response) return false;
  const auto waiting = ApiConfig::EventIdDictCallback.extract(response->RequestId);
  if (!waiting) return false;
  answer(*waiting.mapped(), response->Status, response->Message, response->MessageString, response->ErroMessage);
  return true;
}

Task<> MessageHandler::WaitForMessageTimeout(Message sent) {
  const auto waiting = ApiConfig::EventIdDictCallback.find(sent.RequestId);
  if (waiting == ApiConfig::EventIdDictCallback.end()) co_return;
  const std::weak_ptr<ApiConfig::Pending> request = waiting->second;
  co_await delay(std::chrono::seconds(sent.timeOut + 1));
  if (const auto late = request.lock()) {
    ApiConfig::EventIdDictCallback.erase(sent.RequestId);
    answer(*late, false, {}, "", "Timeout");
  }
}
