#include "game/club/servers/link_state.hpp"

namespace game {

bool& LinkState::with_servers = initially(false);
TestLoginStructure& LinkState::developer = each_session();
bool& LinkState::master_link_was_open = each_session(false);
bool& LinkState::backup_servers = each_session(false);
std::string& LinkState::host = each_session();
bool& LinkState::away_on_purpose = each_session(false);

}  // namespace game
