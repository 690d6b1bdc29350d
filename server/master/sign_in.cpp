// Identifies the player: a guest by device, all others by the id that another service gave them.
#include "records/account.hpp"
#include "server/hub/link.hpp"
#include "server/master/answers.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;

constexpr std::size_t max_id_bytes = 256;

const bool tables = schema("server", R"(
  CREATE TABLE server(id TEXT NOT NULL) STRICT;
  INSERT INTO server VALUES(lower(hex(randomblob(4))));
)");

void check_ids(const std::string& device, const std::string& player_id) {
  check(!device.empty(), "no device");
  check(device.size() <= max_id_bytes && player_id.size() <= max_id_bytes, "the id is too long");
}

ProtoResponseAccountExist check_account(Server& server, const ProtoRequestAccountExist& request) {
  const std::string device = request.DeviceId.value_or(""), player_id = request.PlayerId.value_or("");
  check_ids(device, player_id);
  const auto guest = server.accounts.find(device, "");
  const auto player = server.accounts.find(device, player_id);  // without a player id, the guest
  ProtoResponseAccountExist found;
  found.Rid = player.value_or(0);
  // The client sends these ids back when it signs in, also for a new player. A guest gets none, or would count as
  // somebody else.
  found.PlayerId = player_id;
  found.Deviceid = device;
  found.IsExist = player.has_value();
  found.IsDeviceAccountExist = guest.has_value();
  found.IsPlayerInformationMigrationDone = true;
  found.IsFreshInstall = !player && !guest;
  return found;
}

protoResponseAuth sign_in(Server& server, const ProtoRequestAuth& request) {
  const std::string device = request.Deviceid.value_or(""), player_id = request.PlayerId.value_or("");
  check_ids(device, player_id);
  const int rid = server.accounts.sign_in(device, player_id, server.utc(), server.caller_address);
  server.find<HubLink>().hub.on_client_restart(rid, device);  // only the player's own game may end the old link
  return {rid, player_id, device,
          "",  false,     server.accounts.db.scalar<std::string>("SELECT id FROM server").value_or("")};
}

const bool registered =
    handle<ProtoRequestAccountExist>(ApiEventID::CHECK_ACOUNT_EXIST, check_account) &&
    handle<ProtoRequestAuth>(ApiEventID::AUTH, sign_in) &&
    handle<RequestMigrationProto>(ApiEventID::MIGRATION,
                                  [](Account&, const RequestMigrationProto&) { return std::string("0"); });

}  // namespace
}  // namespace server
