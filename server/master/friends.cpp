// Friends: each is in the other's list, and both entries end together. The relay knows who is online; matchmaking and
// the hub know who plays.
#include "server/master/friends.hpp"

#include <algorithm>
#include <map>
#include <random>
#include <set>

#include "engine/runtime/values.hpp"
#include "server/hub/link.hpp"
#include "server/master/answers.hpp"
#include "server/matchmaking/link.hpp"
#include "server/orders.hpp"
#include "server/relay/link.hpp"
#include "server/server.hpp"

namespace server {

bool are_friends(Account& account, int other) {
  return account.db.one<int>("SELECT 1 FROM friends WHERE rid = ? AND friend = ?", account.rid, other).has_value();
}
bool room_for_friend(Account& account, int other) {
  const auto count = [&](int rid) {
    return account.db.one<int>("SELECT count(*) FROM friends WHERE rid = ?", rid).value_or(0);
  };
  return count(account.rid) < most_friends && count(other) < most_friends;
}
void befriend(Account& account, int other, Medium medium) {
  account.db.run("INSERT OR IGNORE INTO friends VALUES(?1, ?2, ?3), (?2, ?1, ?3)", account.rid, other, int(medium));
}

namespace {

using namespace records;

const bool tables = schema("friends", R"(
  CREATE TABLE friends(rid INT NOT NULL REFERENCES accounts, friend INT NOT NULL REFERENCES accounts,
    medium INT NOT NULL, PRIMARY KEY(rid, friend)) STRICT, WITHOUT ROWID;
  CREATE TABLE network_ids(rid INTEGER PRIMARY KEY REFERENCES accounts, id TEXT NOT NULL UNIQUE) STRICT;
  CREATE TABLE pictures(rid INTEGER PRIMARY KEY REFERENCES accounts, picture TEXT NOT NULL) STRICT;
  CREATE TABLE play_links(rid INTEGER PRIMARY KEY REFERENCES accounts, id TEXT NOT NULL UNIQUE) STRICT;
)");

bool searches(Server& server, int rid, bool anybody) {
  return std::ranges::any_of(server.find<MatchmakingLink>().matchmaking.queue.waiting(),
                             [&](auto& search) { return search.account == rid && !(anybody && search.with_friend()); });
}
bool plays(Server& server, int rid) { return searches(server, rid, false) || server.find<HubLink>().hub.plays(rid); }
std::string presence(Account& account, int rid) {
  if (!account.server) return "0";
  return plays(*account.server, rid) ? "2" : account.server->find<RelayLink>().connected(rid) ? "1" : "0";
}

Friend friend_of(Account& account, int rid) {
  const auto worn = "(SELECT item FROM items_in_use i WHERE i.rid = players.rid AND category = ";
  const auto found = account.db.row<std::string, std::string, int, int, int, std::string, std::string, int>(
      "SELECT name, country, level, " + std::string(worn) + "'Emblems'), " + worn +
          "'Jersey'), coalesce((SELECT id FROM push_ids p WHERE p.rid = players.rid), ''),"
          " coalesce((SELECT id FROM network_ids n WHERE n.rid = players.rid), ''),"
          " coalesce((SELECT medium FROM friends WHERE rid = ?2 AND friend = ?1), 0)"
          " FROM players JOIN xp USING(rid) WHERE rid = ?1",
      rid, account.rid);
  check(found.has_value(), "E1001");
  const auto& [name, country, level, emblem, jersey, push_id, network_id, medium] = *found;
  return {rid,        name,  std::to_string(level), country, presence(account, rid), emblem, push_id, jersey,
          network_id, medium};
}

std::vector<int> friends_of(Account& account) {
  std::vector<int> all;
  for (auto& [rid] : account.db.rows<int>("SELECT friend FROM friends WHERE rid = ?", account.rid)) all.push_back(rid);
  return all;
}

ProtoFriendList list(Account& account) {
  ProtoFriendList all;
  for (const int rid : friends_of(account)) {
    const Friend one = friend_of(account, rid);
    all.friends.push_back({one.rID, one.username, one.current_level, one.country, one.in_game_status, one.emblem_id,
                           one.jersey_id, one.one_signal_id, one.fbID, one.medium});
  }
  return all;
}

std::string add(Account& account, const RequestAddOrRemoveFriend& request) {
  const int rid = request.FriendRid;
  check(rid != account.rid && account.db.one<int>("SELECT 1 FROM accounts WHERE rid = ?", rid), "E1001");
  check(!are_friends(account, rid), "E1002");
  check(room_for_friend(account, rid), "E1005");
  befriend(account, rid, Medium::number);
  return write_json(friend_of(account, rid));
}
std::string remove(Account& account, const RequestAddOrRemoveFriend& request) {
  account.db.run("DELETE FROM friends WHERE (rid = ?1 AND friend = ?2) OR (rid = ?2 AND friend = ?1)", account.rid,
                 request.FriendRid);
  check(account.db.changed() > 0, "he is no friend");
  return "1";
}

// ---- the social network

std::string link_network(Account& account, const ProtoFBIdUpdateRequest& request) {
  const std::string id = request.FBId.value_or("");
  check(!id.empty() && id.size() <= 64, "no id");
  account.db.run("DELETE FROM network_ids WHERE id = ?", id);  // it belongs to the account that reported it last
  account.db.run("INSERT OR REPLACE INTO network_ids VALUES(?, ?)", account.rid, id);
  return "1";
}
// Starts with the few who play here, not with the thousands whom the player may know there.
std::string meet_again(Account& account, const ProtoFBInfoUpdateRequest& request) {
  std::map<std::string, int> here;
  for (auto& [id, rid] :
       account.db.rows<std::string, int>("SELECT id, rid FROM network_ids WHERE rid != ?", account.rid))
    here.emplace(id, rid);
  for (const auto& id : request.FriendFbIDs)
    if (const auto found = here.extract(id);
        found && !are_friends(account, found.mapped()) && room_for_friend(account, found.mapped()))
      befriend(account, found.mapped(), Medium::network);
  return "1";
}

constexpr std::size_t longest_list = 1 << 17;
constexpr std::size_t longest_picture = 400'000;  // 256 x 256 pixels that don't compress

std::string picture(Account& account, const FriendOrOnlineListOrProfilePicReq& request) {
  const auto found = account.db.one<std::string>("SELECT picture FROM pictures WHERE rid = ?", request.RId);
  check(found.has_value(), "he has none");
  return *found;
}
std::string store_picture(Account& account, const ProfilePictureUpdateRequest& request) {
  const std::string text = request.ProfilePicture.value_or("");
  check(request.RId == account.rid, "somebody else's picture");
  check(!text.empty() && text.size() <= longest_picture, "no picture of that size");
  check(std::ranges::all_of(text, [](unsigned char c) { return std::isalnum(c) || c == '+' || c == '_' || c == '='; }),
        "no picture");
  account.db.run("INSERT OR REPLACE INTO pictures VALUES(?, ?)", account.rid, text);
  constexpr int most_pictures = 200;  // otherwise invented players could fill the disk
  account.db.run(
      "DELETE FROM pictures WHERE rid IN (SELECT rid FROM pictures JOIN statistics USING(rid) JOIN accounts USING(rid) "
      "ORDER BY matches > 0 DESC, seen DESC LIMIT -1 OFFSET ?)",
      most_pictures);
  return "1";
}

// ---- links that lead into a match. Clients cut them at "/" and "&", so ids contain neither.

ProtoRegisterPlayWithFriend register_link(Account& account, const PlayWithFriend&) {
  constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz23456789";
  std::random_device chance;
  std::string id;
  while (id.size() < 16) id += letters[chance() % letters.size()];
  account.db.run("INSERT OR REPLACE INTO play_links VALUES(?, ?)", account.rid, id);
  return {id};
}
std::string check_link(Account& account, const PlayWithFriend& request) {
  check(account.db.one<int>("SELECT 1 FROM play_links WHERE id = ?", request.MatchId.value_or("")).has_value(),
        "nobody waits there any more");
  return "1";
}

void set_friends(Account& account, const std::string& value) {  // replaces the whole list
  account.db.run("DELETE FROM friends WHERE rid = ?1 OR friend = ?1", account.rid);
  for (const auto word : rt::split(value)) {
    const int rid = int(whole_number(word));
    if (rid == account.rid || !account.db.one<int>("SELECT 1 FROM accounts WHERE rid = ?", rid))
      throw rt::BadArgument(std::string(word), "Nobody who could be his friend");
    befriend(account, rid, Medium::number);
  }
}

const bool registered =
    answer(ApiEventID::FRIEND_LIST, list) && answer<RequestAddOrRemoveFriend>(ApiEventID::ADD_FRIEND, add) &&
    answer<RequestAddOrRemoveFriend>(ApiEventID::REMOVE_FRIEND, remove) &&
    answer<ProtoFBIdUpdateRequest>(ApiEventID::FBID_UPDATE, link_network) &&
    answer<ProtoFBInfoUpdateRequest>(ApiEventID::FBINFO_UPDATE, meet_again, longest_list) &&
    answer<FriendOrOnlineListOrProfilePicReq>(ApiEventID::PROFILE_PICTURE, picture) &&
    answer<ProfilePictureUpdateRequest>(ApiEventID::UPDATE_PROFILEPICTURE, store_picture,
                                        longest_picture + longest_request) &&
    answer<PlayWithFriend>(ApiEventID::REGISTER_PLAYWITH_FRIEND, register_link) &&
    answer<PlayWithFriend>(ApiEventID::CHECK_PLAYWITH_FRIEND, check_link) && account_key("friends", set_friends);

}  // namespace

Company company(Server& server, int rid) {
  constexpr double looks_out_again = 6;  // seconds; a client in the menu reports at least that often
  std::set<int> others;
  for (auto& link : server.links)
    for (auto& line : link->lines())
      if (line->account && line->account != rid) others.insert(line->account);
  Company best;
  for (const int other : others) {
    const auto last = server.looked_out.find(other);
    const bool in_menu = last != server.looked_out.end() && server.seconds() < last->second + looks_out_again;
    const int does = searches(server, other, true)      ? Company::searches
                     : in_menu && !plays(server, other) ? Company::rests
                                                        : Company::plays;
    if (does > best.does) best = {server.accounts.name(other), does};
  }
  if (best.does == Company::nobody && server.find<RelayLink>().somebody_is_new()) best.does = Company::plays;
  return best;
}

int friends_there(Account& account) {
  return int(std::ranges::count_if(friends_of(account), [&](int rid) { return presence(account, rid) == "1"; }));
}

}  // namespace server
