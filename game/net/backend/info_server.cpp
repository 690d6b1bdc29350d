#include "game/net/backend/info_server.hpp"

void InfoServer::GetCountry(std::function<void(const std::string& country, bool status)> done) { done("", false); }
