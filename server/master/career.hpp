// What a player's matches add up to, for everything that shows it.
#pragma once
#include "records/progress.hpp"
#include "server/accounts/accounts.hpp"

namespace server {

records::ProtoRespPlayerStats career(Account& account);
records::ProtoAchivementBadge badges(const records::ProtoRespPlayerStats& career);  // the levels it has reached

}  // namespace server
