#include "game/match/link/message_bytes.hpp"

#include "game/match/link/game_server_api.hpp"

namespace game {

records::Bytes NetworkUtility::GetByteGameServerNew(int messageType, int eventId, const std::string& timeStamp,
                                                    const records::Bytes& message, const records::Text& subTimeStamp) {
  return GetProtobufByte(records::MessageSendNewGameServer{.messageType = messageType,
                                                           .eventid = eventId,
                                                           .ms = game_server().GetPlayerID(),
                                                           .timeStamp = timeStamp,
                                                           .message = message,
                                                           .subTimeStamp = subTimeStamp});
}

records::MessageReceiveGameServer NetworkUtility::ReceivedMessage(const records::Bytes& bytes) {
  std::string problem;
  if (auto message = records::read_proto<records::MessageReceiveGameServer>(bytes, &problem)) return *message;
  throw records::BadRecord(problem);
}

std::string NetworkUtility::GetFinalSendMessageByte(const std::string& data) {
  const auto length = IntToBytesBigEndian(std::int32_t(data.size()));
  return std::string(length.begin(), length.end()) + data;
}

std::int32_t NetworkUtility::GetPayloadLength(std::string_view frame) {
  return BytesToIntBigEndian(
      {std::uint8_t(frame[0]), std::uint8_t(frame[1]), std::uint8_t(frame[2]), std::uint8_t(frame[3])});
}
std::optional<std::string_view> NetworkUtility::GetPayload(std::string_view frame) {
  if (frame.size() < 4) return {};
  const auto length = GetPayloadLength(frame);
  if (length < 0 || length > max_payload_bytes || frame.size() - 4 < std::size_t(length)) return {};
  return frame.substr(4, length);
}
std::string NetworkUtility::GetBindDataWithDataInfoFromByte(const std::string& data) {
  const std::string length = std::to_string(data.size());
  return std::to_string(length.size()) + length + data;
}

std::array<std::uint8_t, 4> NetworkUtility::IntToBytesBigEndian(std::int32_t value) {
  const auto bits = std::uint32_t(value);
  return {std::uint8_t(bits >> 24), std::uint8_t(bits >> 16), std::uint8_t(bits >> 8), std::uint8_t(bits)};
}
std::int32_t NetworkUtility::BytesToIntBigEndian(const std::array<std::uint8_t, 4>& bytes) {
  return std::int32_t(std::uint32_t(bytes[0]) << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3]);
}

}  // namespace game
