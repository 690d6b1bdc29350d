// The sum of a player's matches, for everything that shows it.
#pragma once
#include "records/progress.hpp"
#include "server/accounts/accounts.hpp"

namespace server {

records::ProtoRespPlayerStats career(Account& account);
records::ProtoAchivementBadge badges(const records::ProtoRespPlayerStats& career);  // levels reached

}  // namespace server
