#include "game/club/servers/link_state.hpp"

namespace game {

bool& LinkState::uses_servers = initially(false);
TestLoginStructure& LinkState::developer_login = each_session();
bool& LinkState::has_master_link_opened = each_session(false);
bool& LinkState::uses_backup_servers = each_session(false);
std::string& LinkState::host_name = each_session();
bool& LinkState::is_away_on_purpose = each_session(false);

}  // namespace game
