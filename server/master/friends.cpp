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

// Looks at one direction only, which is enough because both rows of a friendship are written and
// deleted together.
bool are_friends(Account& account, int other) {
  return account.db.has_row("SELECT 1 FROM friends WHERE rid = ? AND friend = ?", account.rid, other);
}
// Both lists need a free place, since a friendship puts a row in each.
bool has_room_for_friend(Account& account, int other) {
  const auto count = [&](int rid) {
    return account.db.scalar<int>("SELECT count(*) FROM friends WHERE rid = ?", rid).value_or(0);
  };
  return count(account.rid) < max_friends && count(other) < max_friends;
}
// One statement writes both directions. A pair that exists already is left alone and keeps its old
// medium. Limits and the identity of `other` are for the caller to check first.
void add_friendship(Account& account, int other, Medium medium) {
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

// With `against_anybody`, a search that waits for a particular friend doesn't count.
bool is_searching(Server& server, int rid, bool against_anybody) {
  return std::ranges::any_of(server.find<MatchmakingLink>().matchmaking.queue.waiting(), [&](auto& search) {
    return search.account == rid && !(against_anybody && search.is_with_friend());
  });
}
// Waiting in the queue counts as playing, whichever kind of search it is.
bool is_playing(Server& server, int rid) {
  return is_searching(server, rid, false) || server.find<HubLink>().hub.is_playing(rid);
}
// "2" is searching or playing, "1" only connected to the relay, "0" neither. Playing is tested
// first, so that a player who is also connected to the relay still shows as "2". Without a running
// server everybody is "0".
std::string presence(Account& account, int rid) {
  if (!account.server) return "0";
  return is_playing(*account.server, rid) ? "2" : account.server->find<RelayLink>().is_connected(rid) ? "1" : "0";
}

// In the query ?1 is the player shown and ?2 the account that asks. The medium comes from the
// asker's own list and is 0 when the two aren't friends, so `add_friend` must store the friendship
// before it calls this.
Friend friend_of(Account& account, int rid) {
  const auto worn_item = "(SELECT item FROM items_in_use i WHERE i.rid = players.rid AND category = ";
  const auto found = account.db.row<std::string, std::string, int, int, int, std::string, std::string, int>(
      "SELECT name, country, level, " + std::string(worn_item) + "'Emblems'), " + worn_item +
          "'Jersey'), coalesce((SELECT id FROM push_ids p WHERE p.rid = players.rid), ''),"
          " coalesce((SELECT id FROM network_ids n WHERE n.rid = players.rid), ''),"
          " coalesce((SELECT medium FROM friends WHERE rid = ?2 AND friend = ?1), 0)"
          " FROM players JOIN xp USING(rid) WHERE rid = ?1",
      rid, account.rid);
  check(found.has_value(), "E1001");
  const auto& [name, country, level, emblem, jersey, push_id, network_id, medium] = *found;
  // Filled by position: the order must follow the fields of `Friend`, not the columns of the
  // query.
  return {rid,        name,  std::to_string(level), country, presence(account, rid), emblem, push_id, jersey,
          network_id, medium};
}

std::vector<int> friends_of(Account& account) {
  std::vector<int> friends;
  for (auto& [rid] : account.db.rows<int>("SELECT friend FROM friends WHERE rid = ?", account.rid))
    friends.push_back(rid);
  return friends;
}

ProtoFriendList friend_list(Account& account) {
  ProtoFriendList friends;
  for (const int rid : friends_of(account)) {
    const Friend player = friend_of(account, rid);
    // The list's entries have the jersey before the push id, while `Friend` has them the other way
    // round. Both are filled by position, so a change to either type has to be followed here.
    friends.friends.push_back({player.rID, player.username, player.current_level, player.country, player.in_game_status,
                               player.emblem_id, player.jersey_id, player.one_signal_id, player.fbID, player.medium});
  }
  return friends;
}

std::string add_friend(Account& account, const RequestAddOrRemoveFriend& request) {
  const int rid = request.FriendRid;
  check(rid != account.rid && account.db.has_row("SELECT 1 FROM accounts WHERE rid = ?", rid), "E1001");
  // Tested before the room in the lists, so that a player with a full list who adds an old friend
  // again gets E1002 and not E1005.
  check(!are_friends(account, rid), "E1002");
  check(has_room_for_friend(account, rid), "E1005");
  // The friendship holds for both at once; the other player isn't asked.
  add_friendship(account, rid, Medium::number);
  return write_json(friend_of(account, rid));
}
std::string remove_friend(Account& account, const RequestAddOrRemoveFriend& request) {
  account.db.run("DELETE FROM friends WHERE (rid = ?1 AND friend = ?2) OR (rid = ?2 AND friend = ?1)", account.rid,
                 request.FriendRid);
  // Counts the rows of the DELETE just before it, so no other statement may come between them.
  check(account.db.changed_rows() > 0, "this player is no friend");
  return "1";
}

// ---- the social network

std::string link_network(Account& account, const ProtoFBIdUpdateRequest& request) {
  const std::string id = request.FBId.value_or("");
  check(!id.empty() && id.size() <= 64, "no id");
  // Also replaces another account's row: the id belongs to the account that reported it last.
  account.db.run("INSERT OR REPLACE INTO network_ids VALUES(?, ?)", account.rid, id);
  return "1";
}
// Starts with the few who play here, not with the thousands whom the player may know there.
std::string add_network_friends(Account& account, const ProtoFBInfoUpdateRequest& request) {
  std::map<std::string, int> rid_by_network_id;
  for (auto& [id, rid] :
       account.db.rows<std::string, int>("SELECT id, rid FROM network_ids WHERE rid != ?", account.rid))
    rid_by_network_id.emplace(id, rid);
  // `extract` takes the id out of the map, so an id that the request repeats is handled once. The
  // room is counted afresh for each friend, because every addition uses a place: with one place
  // left and two known friends, the first in the request gets it and the second is passed over
  // without a refusal.
  for (const auto& id : request.FriendFbIDs)
    if (const auto found = rid_by_network_id.extract(id);
        found && !are_friends(account, found.mapped()) && has_room_for_friend(account, found.mapped()))
      add_friendship(account, found.mapped(), Medium::network);
  return "1";
}

// 131,072 bytes, the limit for a request with a list of network friends.
constexpr std::size_t max_list_bytes = 1 << 17;
constexpr std::size_t max_picture_bytes = 400'000;  // 256 x 256 pixels that don't compress

std::string picture(Account& account, const FriendOrOnlineListOrProfilePicReq& request) {
  const auto found = account.db.scalar<std::string>("SELECT picture FROM pictures WHERE rid = ?", request.RId);
  // A player without a picture is a refusal, not an empty answer.
  check(found.has_value(), "this player has no picture");
  return *found;
}
std::string store_picture(Account& account, const ProfilePictureUpdateRequest& request) {
  const std::string text = request.ProfilePicture.value_or("");
  check(request.RId == account.rid, "somebody else's picture");
  check(!text.empty() && text.size() <= max_picture_bytes, "no picture of that size");
  // The lambda takes an unsigned char because `isalnum` is undefined for negative values, which a
  // plain char above 127 can have. "/" isn't among the characters allowed.
  check(std::ranges::all_of(text, [](unsigned char c) { return std::isalnum(c) || c == '+' || c == '_' || c == '='; }),
        "no picture");
  account.db.run("INSERT OR REPLACE INTO pictures VALUES(?, ?)", account.rid, text);
  constexpr int max_pictures = 200;  // otherwise invented players could fill the disk
  // Keeps the first 200 in an order that puts players with at least one match ahead of those with
  // none, and within each group the most recently seen first. LIMIT -1 means no limit, so
  // everything after the offset goes. With 201 pictures one is deleted: that of the player without
  // matches who has been away longest, if there is such a player.
  account.db.run(
      "DELETE FROM pictures WHERE rid IN (SELECT rid FROM pictures JOIN statistics USING(rid) JOIN accounts USING(rid) "
      "ORDER BY matches > 0 DESC, seen DESC LIMIT -1 OFFSET ?)",
      max_pictures);
  return "1";
}

// ---- links that lead into a match. Clients cut them at "/" and "&", so ids contain neither.

ProtoRegisterPlayWithFriend register_link(Account& account, const PlayWithFriend&) {
  // Without I, O, l, 0 and 1, which are easily confused. That leaves 57 characters, so 16 of them
  // give about 10^28 possible ids.
  constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz23456789";
  std::random_device random;
  std::string id;
  while (id.size() < 16) id += letters[random() % letters.size()];
  // An account has one row, so a new link ends its earlier one.
  account.db.run("INSERT OR REPLACE INTO play_links VALUES(?, ?)", account.rid, id);
  return {id};
}
// Only looks the id up. The row stays, so the same link passes again until its owner registers
// another.
std::string check_link(Account& account, const PlayWithFriend& request) {
  check(account.db.has_row("SELECT 1 FROM play_links WHERE id = ?", request.MatchId.value_or("")),
        "nobody waits there any more");
  return "1";
}

void set_friends(Account& account, const std::string& value) {  // replaces the whole list
  // Both directions go, otherwise former friends would keep this account in their lists.
  account.db.run("DELETE FROM friends WHERE rid = ?1 OR friend = ?1", account.rid);
  for (const auto word : rt::split(value)) {
    const int rid = int(whole_number(word));
    if (rid == account.rid || !account.db.has_row("SELECT 1 FROM accounts WHERE rid = ?", rid))
      throw rt::BadArgument(std::string(word), "Nobody who could be a friend");
    add_friendship(account, rid, Medium::number);
  }
}

// The initializer runs these calls when the program starts. They are joined by &&, so one that
// returned false would keep those after it from being registered. A picture's request may be
// larger than the picture by `max_request_bytes`, which leaves room for its other fields.
const bool registered =
    handle(ApiEventID::FRIEND_LIST, friend_list) &&
    handle<RequestAddOrRemoveFriend>(ApiEventID::ADD_FRIEND, add_friend) &&
    handle<RequestAddOrRemoveFriend>(ApiEventID::REMOVE_FRIEND, remove_friend) &&
    handle<ProtoFBIdUpdateRequest>(ApiEventID::FBID_UPDATE, link_network) &&
    handle<ProtoFBInfoUpdateRequest>(ApiEventID::FBINFO_UPDATE, add_network_friends, max_list_bytes) &&
    handle<FriendOrOnlineListOrProfilePicReq>(ApiEventID::PROFILE_PICTURE, picture) &&
    handle<ProfilePictureUpdateRequest>(ApiEventID::UPDATE_PROFILEPICTURE, store_picture,
                                        max_picture_bytes + max_request_bytes) &&
    handle<PlayWithFriend>(ApiEventID::REGISTER_PLAYWITH_FRIEND, register_link) &&
    handle<PlayWithFriend>(ApiEventID::CHECK_PLAYWITH_FRIEND, check_link) &&
    register_account_key("friends", set_friends);

}  // namespace

// Gathers the accounts on all links, ranks each by what it is doing and returns the best. The
// constants of `PossibleOpponent` are compared as numbers, so their order is the ranking.
PossibleOpponent likeliest_opponent(Server& server, int rid) {
  constexpr double menu_report_seconds = 6;  // a client in the menu reports at least that often
  // A set, because one account may have several lines. It also runs in ascending order, so among
  // equals the lowest rid wins. Lines without an account are left out.
  std::set<int> others;
  for (auto& link : server.links)
    for (auto& line : link->lines())
      if (line->account && line->account != rid) others.insert(line->account);
  PossibleOpponent best;
  for (const int other : others) {
    const auto last_report = server.last_menu_report.find(other);
    // A report made at second 100 counts until just before second 106.
    const bool in_menu =
        last_report != server.last_menu_report.end() && server.seconds() < last_report->second + menu_report_seconds;
    // Somebody who searches for a friend isn't available to others: the first test skips that
    // search, but `is_playing` includes it, so the player ends up as in_match even with a fresh
    // menu report.
    const int activity = is_searching(server, other, true)       ? PossibleOpponent::searching
                         : in_menu && !is_playing(server, other) ? PossibleOpponent::idle
                                                                 : PossibleOpponent::in_match;
    if (activity > best.does) best = {server.accounts.name(other), activity};
  }
  // With no other account on any line, a new player on the relay still counts as somebody in a
  // match, but without a name.
  if (best.does == PossibleOpponent::none && server.find<RelayLink>().has_new_player())
    best.does = PossibleOpponent::in_match;
  return best;
}

// Counts friends who are connected but neither search nor play; those have presence "2".
int online_friends(Account& account) {
  return int(std::ranges::count_if(friends_of(account), [&](int rid) { return presence(account, rid) == "1"; }));
}

}  // namespace server
