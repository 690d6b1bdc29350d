#include "server/matchmaking/matchmaking.hpp"

#include <algorithm>
#include <charconv>
#include <random>
#include <set>
#include <utility>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/text.hpp"
#include "engine/storage/cipher.hpp"
#include "engine/storage/table.hpp"
#include "server/accounts/line_up.hpp"

namespace server {
namespace {

enum Event { connect = 1, connected, still_there, final_request, confirmation, friend_missing, received };

constexpr const char* game_server_port = "|5000";
constexpr std::size_t longest_name = 64, highest_level = 11;

const std::string& text(const records::Text& text) { return text; }
int number(const std::string& text) {
  int value = 0;
  std::from_chars(text.data(), text.data() + text.size(), value);
  return value;
}

// Random: nobody can guess it, and it reveals nothing about the player.
std::string new_match_id() { return rt::in_hex(rt::random_bytes(16)); }

bool goes_back(const Search& who) { return who.request.isFreshGame == "0"; }

// The kind of match, its arena and the player's cricketers. The opponent has seen them, and they decide the cost. In
// friends' matches they don't matter.
std::string wanted(const Search& who) {
  if (who.with_friend()) return {};
  const auto& wishes = *who.request.matchMakingInfo;
  std::string all = text(wishes.tournamnetId) + " " + text(wishes.currentPlayingXpLevel);
  for (int man : who.request.teamConfiguration->tmChar) all += " " + std::to_string(man);
  return all;
}

// The opponent's client looks these items up in its tables, so unknown ones become 0.
struct Item {
  std::string category;
  int itemID = 0;
  TABLE_ROW(category, itemID)
};
std::vector<std::int32_t> real_items(const std::vector<std::int32_t>& chosen) {
  static const auto items = [] {
    std::set<std::pair<std::string, int>> all;
    for (auto& item : rt::read_table<Item>("shop_items")) all.emplace(item.category, item.itemID);
    return all;
  }();
  std::vector<std::int32_t> look;
  for (auto* category : {"Jersey", "Shoes", "Emoji", "Celebration", "Emblems"}) {
    const std::size_t place = look.size();
    look.push_back(place < chosen.size() && items.contains({category, chosen[place]}) ? chosen[place] : 0);
  }
  return look;
}

}  // namespace

Matchmaking::Matchmaking() {
  const auto friend_match_ends = [this](const Search& who) {
    if (who.with_friend() && friends_are_done) friends_are_done(*who.friends_match());
  };
  queue.found = [this, friend_match_ends](auto& found) {
    friend_match_ends(found.player);
    pair(found);
  };
  queue.friend_missing = [this, friend_match_ends](auto& who) {
    friend_match_ends(who);
    tell(who, Event::friend_missing, {});
  };
  queue.nobody = [this](auto& who) { tell(who, Event::confirmation, {}, false); };
}

void Matchmaking::frame(Phone& from, const records::Bytes& bytes) {
  const auto message = records::read_proto<records::MessageSendMatchMakingServer>(bytes);
  if (!message) return;
  switch (number(message->eventid)) {
    case Event::connect: {
      const int named = number(message->rid), account = from.may_speak_for(named, message->deviceId) ? named : 0;
      if (account != from.account) {
        ended(from);  // the search under the previous account
        from.account = account;
      }
      tell(from, Event::connected, {}, search(from, message->sessionId, message->message));
      break;
    }
    case Event::still_there:  // it was told of its match, but hasn't confirmed it
      if (const auto* match = from.answered ? last_match(from.account, from.goes_back) : nullptr)
        tell_again(from, *match);
      break;
    case Event::final_request:
      queue.want_bot(from.account);
      break;
    case Event::received:
      from.unheard.clear();
      break;
  }
}

void Matchmaking::ended(Phone& phone) {
  std::erase(phones_, &phone);
  queue.leave(phone.account, phone.session);
  if (const auto match = std::exchange(phone.unheard, {}); !match.empty()) comes(match, false);
}

// Checks the whole request: anything wrong in it would reach the opponent's client.
bool Matchmaking::search(Phone& from, const std::string& session, const records::Bytes& request) {
  if (from.answered && from.session == session) return true;  // a client that heard nothing in time repeats its request
  const auto refuse = [&](const std::string& why) {
    rt::log("Matchmaking refuses player " + std::to_string(from.account) + ": " + why);
    return false;
  };
  auto read = records::read_proto<records::RequestConnectMatchMakingServer>(request);
  const auto known = player(from.account);
  if (!known) return refuse("nobody has signed in on this device");
  if (!read || !read->matchMakingInfo || !read->teamConfiguration || !read->protoPlayerShortInfo)
    return refuse("the request isn't whole");
  if (const auto wrong = fault(LineUp::of(*read->teamConfiguration), known->owns)) return refuse(*wrong);
  if (read->isFreshGame != "0" && plays(from.account)) return refuse("the player is in a match, in another window");

  auto& profile = *read->protoPlayerShortInfo;
  for (auto* given : {&profile.name, &profile.country, &profile.clan})
    if (text(*given).size() > longest_name) return refuse("a text is too long");
  if (!known->name.empty()) profile.name = known->name;
  profile.rId = std::to_string(from.account), profile.trophy = std::to_string(known->past.trophies);
  profile.characters = read->teamConfiguration->tmChar;
  profile.characterupgradeLevel.resize(profile.characters.size());
  for (auto& level : profile.characterupgradeLevel) level = std::clamp<int>(level, 0, highest_level);
  read->selectedId = real_items(read->selectedId);
  profile.IsPlayerFacebookLoggedIn = text(profile.IsPlayerFacebookLoggedIn) == "1" ? "1" : "0";
  profile.Jersy = std::to_string(read->selectedId[0]), profile.logoid = std::to_string(read->selectedId[4]);

  from.session = session, from.answered = false;
  if (std::ranges::find(phones_, &from) == phones_.end()) phones_.push_back(&from);
  Search who{known->past, from.account, session, std::move(*read), from.from};
  from.goes_back = goes_back(who);
  if (goes_back(who) || match_of(who)) returning_.push_back(std::move(who));
  else queue.search(std::move(who));
  return true;
}

void Matchmaking::remember(int account, Told told) { told_[account] = std::move(told); }
Matchmaking::Told* Matchmaking::last(int account) {
  const auto his = told_.find(account);
  return his == told_.end() ? nullptr : &his->second;
}

bool Matchmaking::awaited(int account) {
  const auto* match = last_match(account, true);
  return match && !state(match->Ms).never_began;
}

// The match to which a restarted client returns. If the match has ended meanwhile, the client gets the result there.
const records::ResponseConnectMatchMakingServer* Matchmaking::last_match(int account, bool on_purpose) {
  auto* told = last(account);
  const auto master = told ? missed(told->match.Ms, on_purpose) : std::nullopt;
  if (!master) return nullptr;
  told->match.isPlayerisMaster = *master ? "1" : "0";
  return &told->match;
}
// A player who has since arranged another friends' match plays that one. A player who left the search and wants a
// different match gets a new one. Once they have joined a match they return to it, even with other cricketers, as
// theirs may have tired since.
const records::ResponseConnectMatchMakingServer* Matchmaking::match_of(const Search& who) {
  const auto* told = last(who.account);
  const bool the_same = told && told->friends == text(who.friends_match()) &&
                        (told->wanted == wanted(who) || state(told->match.Ms).he_came);
  return goes_back(who) || the_same ? last_match(who.account, goes_back(who)) : nullptr;
}
void Matchmaking::at(double seconds) {
  for (auto& who : std::exchange(returning_, {})) {
    if (const auto* match = match_of(who)) {
      if (auto* phone = phone_of(who)) phone->answered = true, tell_again(*phone, *match);
    } else if (goes_back(who)) queue.nobody(who);  // the player didn't ask for a new match, which would cost a fee
    else queue.search(who);
  }
  queue.at(seconds);
}

void Matchmaking::pair(const Pairing& pair) {
  const auto player = [&](int account, bool bot, const records::ProtoTeamConfiguration& side) {
    return Room::Player{new_match_id(), account, bot, side.tmChar, side.wkpId};
  };
  const auto person = [&](const Search& who) {
    auto him = player(who.account, false, *who.request.teamConfiguration);
    him.address = who.from;
    return him;
  };
  const auto one = person(pair.player);
  auto other = pair.bot ? player(pair.bot->account(), true, pair.bot->side) : person(*pair.opponent);
  if (pair.bot && meets) meets(pair.player.account, pair.bot->id);
  pair.player_is_master ? open_room(one, other) : open_room(other, one);

  const auto confirm = [&](const Search& who, const Room::Player& self, const Room::Player& opponent, bool master) {
    records::ResponseConnectMatchMakingServer answer;
    const auto* request = pair.bot ? nullptr : &(&who == &pair.player ? *pair.opponent : pair.player).request;
    answer.protoPlayerShortInfoList = {*who.request.protoPlayerShortInfo,
                                       request ? *request->protoPlayerShortInfo : pair.bot->profile()};
    answer.teamConfiguration = request ? *request->teamConfiguration : pair.bot->side;
    answer.selectedId = request ? request->selectedId : pair.bot->look;
    answer.matchFix = std::to_string(pair.match_fix);
    answer.Ms = self.id, answer.OpponentMs = opponent.id;
    answer.rid = std::to_string(self.account), answer.opponentRid = std::to_string(opponent.account);
    answer.isPlayerisMaster = master ? "1" : "0", answer.botMode = pair.bot ? "1" : "0";
    if (pair.bot) answer.botteamId = pair.bot->id;
    if (auto* phone = phone_of(who)) answer.desiredIpandPort = phone->here + game_server_port, phone->unheard = self.id;
    tell(who, Event::confirmation, text(records::write_proto(answer)));
    remember(who.account, {std::move(answer), text(who.friends_match()), wanted(who)});
  };
  confirm(pair.player, one, other, pair.player_is_master);
  if (pair.opponent) confirm(*pair.opponent, other, one, !pair.player_is_master);
}

Matchmaking::Phone* Matchmaking::phone_of(const Search& who) const {
  for (auto* phone : phones_)
    if (phone->account == who.account && phone->session == who.session) return phone;
  return nullptr;
}
void Matchmaking::tell(const Search& who, int event, const std::string& payload, bool success) {
  auto* phone = phone_of(who);
  if (!phone) return;
  phone->answered = true;
  tell(*phone, event, payload, success);
}

// The server's address may have changed since.
void Matchmaking::tell_again(Phone& phone, records::ResponseConnectMatchMakingServer match) {
  match.desiredIpandPort = phone.here + game_server_port;
  comes(phone.unheard = match.Ms, true);
  tell(phone, Event::confirmation, text(records::write_proto(match)), true);
}

void Matchmaking::tell(Phone& phone, int event, const std::string& payload, bool success) {
  for (std::size_t from = 0; from <= payload.size(); from += longest_piece) {
    const bool last = from + longest_piece >= payload.size();
    const records::MessageReciveMatchMakingServer message{std::to_string(event), payload.substr(from, longest_piece),
                                                          !last     ? "-1"
                                                          : success ? "1"
                                                                    : "0"};
    phone.send(records::write_proto(message));
    if (last) break;
  }
}

}  // namespace server
