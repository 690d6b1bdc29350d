#include "game/club/servers/server_requests.hpp"

namespace game {

void PalvServerApi::Init(const std::string& host, std::uint32_t port, std::function<void(const Message&)> send) {
  ApiConfig::InitEventIdDictionary();
  ApiConfig::ResetUniqueId();
  ApiConfig::SetOnSendingMessage(std::move(send));
  ApiConfig::SetServerHost({host, port, host});
}

}  // namespace game
