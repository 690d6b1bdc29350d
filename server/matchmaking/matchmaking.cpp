/*
 * Turns phones' frames into searches, and pairings into rooms and confirmations. A connect request
 * is checked by search, then goes to the queue or, for a player who may already have a match, to
 * returning_players_; advance_to settles both. The queue reports back through the callbacks set in
 * the constructor, and start_match opens the room, tells each person and stores what they were
 * told by account, so that a restarted client can be told again. find_player, open_room and
 * return_as_master have no default and are called unchecked, so they must be set before the first
 * frame.
 */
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
#include "records/line_up.hpp"
#include "records/shared_rules.hpp"

namespace server {
namespace {

// These numbers travel as text in eventid, so their order is part of the protocol. Phones send 1,
// 3, 4 and 7; the server sends 2, 5 and 6.
enum Event { connect = 1, connected, still_there, final_request, confirmation, friend_missing, received };

constexpr const char* game_server_port = "|5000";
constexpr std::size_t max_name_bytes = 64;

const std::string& text(const records::Text& text) { return text; }
// Never throws: text without a leading number, or with one too large for an int, gives 0, which is
// neither an event nor a player's account. "12a" gives 12.
int number(const std::string& text) {
  int value = 0;
  std::from_chars(text.data(), text.data() + text.size(), value);
  return value;
}

// Random: nobody can guess it, and it reveals nothing about the player.
std::string new_match_id() { return rt::to_hex(rt::random_bytes(16)); }

bool wants_to_return(const Search& who) { return who.request.isFreshGame == "0"; }

// The kind of match, its arena and the player's cricketers. The opponent has seen them, and they decide the cost. In
// friends' matches they don't matter.
std::string search_key(const Search& who) {
  if (who.is_with_friend()) return {};
  // search lets no request through without these parts, so they can be dereferenced. Tournament 3,
  // level 12 and cricketers 5 and 9 give "3 12 5 9"; the same cricketers in another order count as
  // a different search.
  const auto& wishes = *who.request.matchMakingInfo;
  std::string all = text(wishes.tournamnetId) + " " + text(wishes.currentPlayingXpLevel);
  for (int character : who.request.teamConfiguration->tmChar) all += " " + std::to_string(character);
  return all;
}

// The opponent's client looks these items up in its tables, so unknown ones become 0.
struct Item {
  std::string category;
  int itemID = 0;
  TABLE_ROW(category, itemID)
};
// The place in `chosen` decides the category, and the result has five entries whatever comes in:
// {7}, if 7 is a known jersey, gives {7, 0, 0, 0, 0}. The table is read once, at the first call.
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

// The callbacks capture `this`, so a Matchmaking must not be copied or moved once it is made.
Matchmaking::Matchmaking() {
  const auto end_friends_match = [this](const Search& who) {
    if (who.is_with_friend() && on_friends_match_over) on_friends_match_over(*who.friends_match_id());
  };
  // Both friends are in one pairing, so the end of their arrangement is reported once, through
  // found.player.
  queue.on_pair = [this, end_friends_match](auto& found) {
    end_friends_match(found.player);
    start_match(found);
  };
  queue.on_friend_missing = [this, end_friends_match](auto& who) {
    end_friends_match(who);
    send_event(who, Event::friend_missing, {});
  };
  // A confirmation with status "0" and no payload tells the client that the search ended without a
  // match.
  queue.on_no_opponent = [this](auto& who) { send_event(who, Event::confirmation, {}, false); };
}

void Matchmaking::on_frame(Phone& from, const records::Bytes& bytes) {
  const auto message = records::read_proto<records::MessageSendMatchMakingServer>(bytes);
  if (!message) return;
  switch (number(message->eventid)) {
    case Event::connect: {
      // A phone that may not speak for the account is treated as account 0, so its search is
      // refused instead of running under another player's name.
      const int requested_account = number(message->rid),
                account = from.may_speak_for(requested_account, message->deviceId) ? requested_account : 0;
      // on_close finds the old search by the phone's account, so it must run before the new
      // account is written.
      if (account != from.account) {
        on_close(from);  // the search under the previous account
        from.account = account;
      }
      // The answer goes out at once and says only whether the search was accepted; the match
      // itself follows from advance_to.
      send_event(from, Event::connected, {}, search(from, message->sessionId, message->message));
      break;
    }
    case Event::still_there:  // it was told of its match, but hasn't confirmed it
      // While the search is still running there is nothing to repeat, so an unanswered phone gets
      // no reply.
      if (const auto* match = from.answered ? match_to_return_to(from.account, from.wants_to_return) : nullptr)
        resend_confirmation(from, *match);
      break;
    case Event::final_request:
      queue.request_bot(from.account);
      break;
    case Event::received:
      // From now on, closing the line no longer withdraws the phone from the match it was told of.
      from.unconfirmed_match.clear();
      break;
  }
}

// Also runs when a phone changes its account, so it must leave the Phone usable.
void Matchmaking::on_close(Phone& phone) {
  std::erase(searching_phones_, &phone);
  queue.remove(phone.account, phone.session);
  // The id is emptied as it is read, so a second close reports nothing. A phone that never
  // confirmed its match may not have heard of it, so the player is no longer expected as informed.
  if (const auto match = std::exchange(phone.unconfirmed_match, {}); !match.empty()) expect_player(match, false);
}

// Checks the whole request: anything wrong in it would reach the opponent's client.
bool Matchmaking::search(Phone& from, const std::string& session, const records::Bytes& request) {
  if (from.answered && from.session == session) return true;  // a client that heard nothing in time repeats its request
  const auto refuse = [&](const std::string& reason) {
    rt::log("Matchmaking refuses player " + std::to_string(from.account) + ": " + reason);
    return false;
  };
  auto record = records::read_proto<records::RequestConnectMatchMakingServer>(request);
  const auto account = find_player(from.account);
  if (!account) return refuse("nobody has signed in on this device");
  // The code below, search_key and start_match dereference these three without asking again.
  if (!record || !record->matchMakingInfo || !record->teamConfiguration || !record->protoPlayerShortInfo)
    return refuse("the request isn't whole");
  if (const auto line_up_fault =
          records::line_up_problem(records::LineUp::of(*record->teamConfiguration), account->owns))
    return refuse(*line_up_fault);
  // A returning client is let through, since the match it comes back to may still be running.
  if (record->isFreshGame != "0" && is_playing(from.account))
    return refuse("the player is in a match, in another window");

  // This profile is shown to the opponent, so id, trophies and, if the account has one, the name
  // come from the account and not from the phone.
  auto& profile = *record->protoPlayerShortInfo;
  for (auto* text_field : {&profile.name, &profile.country, &profile.clan})
    if (text(*text_field).size() > max_name_bytes) return refuse("a text is too long");
  if (!account->name.empty()) profile.name = account->name;
  profile.rId = std::to_string(from.account);
  profile.trophy = std::to_string(account->history.trophies);
  profile.characters = record->teamConfiguration->tmChar;
  // Gives each cricketer exactly one level: surplus levels are cut off and missing ones become 0.
  // Then each is brought into range, so -3 becomes 0.
  profile.characterupgradeLevel.resize(profile.characters.size());
  for (auto& level : profile.characterupgradeLevel) level = std::clamp(level, 0, records::max_character_level);
  record->selectedId = real_items(record->selectedId);
  profile.IsPlayerFacebookLoggedIn = text(profile.IsPlayerFacebookLoggedIn) == "1" ? "1" : "0";
  // Places 0 and 4 are jersey and emblem; real_items always returns five entries, so both exist.
  profile.Jersy = std::to_string(record->selectedId[0]);
  profile.logoid = std::to_string(record->selectedId[4]);

  from.session = session;
  from.answered = false;
  // A repeated request before the answer comes through here again, and the phone must still be
  // listed only once.
  if (std::ranges::find(searching_phones_, &from) == searching_phones_.end()) searching_phones_.push_back(&from);
  // Moves the record away, so `profile`, which refers into it, mustn't be used below.
  Search who{account->history, from.account, session, std::move(*record), from.client_address};
  from.wants_to_return = wants_to_return(who);
  // Returning players wait for the next advance_to because on_frame sends `connected` only after
  // this method ends; a confirmation sent from here would overtake it.
  if (wants_to_return(who) || existing_match(who)) returning_players_.push_back(std::move(who));
  else queue.search(std::move(who));
  return true;
}

// One entry for each account: a new match replaces the last.
void Matchmaking::remember(int account, Confirmation confirmation) {
  confirmations_[account] = std::move(confirmation);
}
Matchmaking::Confirmation* Matchmaking::last_confirmation(int account) {
  const auto found = confirmations_.find(account);
  return found == confirmations_.end() ? nullptr : &found->second;
}

bool Matchmaking::has_match_to_return_to(int account) {
  const auto* match = match_to_return_to(account, true);
  return match && !match_state(match->Ms).never_began;
}

// The match to which a restarted client returns. If the match has ended meanwhile, the client gets the result there.
const records::ResponseConnectMatchMakingServer* Matchmaking::match_to_return_to(int account, bool wants_to_return) {
  auto* confirmation = last_confirmation(account);
  // Three outcomes: nothing if the player has no place there, otherwise whether they are master.
  // The stored answer is updated with it, as the role may differ from what was first told.
  const auto master = confirmation ? return_as_master(confirmation->match.Ms, wants_to_return) : std::nullopt;
  if (!master) return nullptr;
  confirmation->match.isPlayerisMaster = *master ? "1" : "0";
  return &confirmation->match;
}
// A player who has since arranged another friends' match plays that one. A player who left the search and wants a
// different match gets a new one. Once they have joined a match they return to it, even with other cricketers, as
// theirs may have tired since.
const records::ResponseConnectMatchMakingServer* Matchmaking::existing_match(const Search& who) {
  const auto* confirmation = last_confirmation(who.account);
  // Both must hold: the same friends' id, empty for ordinary matches, and either the same search
  // or a match already joined. A player who left "3 12 5 9" and now brings "3 12 5 8" gets a new
  // match unless they had joined the old one.
  const bool is_same_search =
      confirmation && confirmation->friends == text(who.friends_match_id()) &&
      (confirmation->wanted == search_key(who) || match_state(confirmation->match.Ms).has_joined);
  return wants_to_return(who) || is_same_search ? match_to_return_to(who.account, wants_to_return(who)) : nullptr;
}
void Matchmaking::advance_to(double seconds) {
  // The list is emptied before the loop, so nothing that is added meanwhile can disturb it; it
  // waits for the next call.
  for (auto& who : std::exchange(returning_players_, {})) {
    // Asked again, as the match may have ended since the request came in.
    if (const auto* match = existing_match(who)) {
      // The line may have closed in the meantime; then there is nobody to tell.
      if (auto* phone = phone_of(who)) {
        phone->answered = true;
        resend_confirmation(*phone, *match);
      }
    } else if (wants_to_return(who))
      queue.on_no_opponent(who);  // the player didn't ask for a new match, which would cost a fee
    else queue.search(who);
  }
  // Comes last, so players who were just moved to the queue take part in this step already.
  queue.advance_to(seconds);
}

void Matchmaking::start_match(const Pairing& pairing) {
  // Each seat gets its own match id, so the two players of one room are told different ones.
  const auto player = [&](int account, bool bot, const records::ProtoTeamConfiguration& side) {
    return Room::Player{new_match_id(), account, bot, side.tmChar, side.wkpId};
  };
  const auto room_person = [&](const Search& who) {
    auto room_player = player(who.account, false, *who.request.teamConfiguration);
    room_player.address = who.address;
    return room_player;
  };
  const auto player_seat = room_person(pairing.player);
  auto opponent_seat =
      pairing.bot ? player(pairing.bot->account(), true, pairing.bot->side) : room_person(*pairing.opponent);
  if (pairing.bot && on_bot_met) on_bot_met(pairing.player.account, pairing.bot->id);
  // The master goes first. The room must be open before anyone is confirmed, since a client may
  // join as soon as it hears of it.
  pairing.player_is_master ? open_room(player_seat, opponent_seat) : open_room(opponent_seat, player_seat);

  const auto confirm = [&](const Search& who, const Room::Player& self, const Room::Player& opponent, bool master) {
    records::ResponseConnectMatchMakingServer answer;
    // Finds the other side by comparing addresses, so `confirm` must be given the pairing's own
    // Search objects, not copies. Null stands for a bot.
    const auto* request =
        pairing.bot ? nullptr : &(&who == &pairing.player ? *pairing.opponent : pairing.player).request;
    answer.protoPlayerShortInfoList = {*who.request.protoPlayerShortInfo,
                                       request ? *request->protoPlayerShortInfo : pairing.bot->profile()};
    answer.teamConfiguration = request ? *request->teamConfiguration : pairing.bot->side;
    answer.selectedId = request ? request->selectedId : pairing.bot->look;
    answer.matchFix = std::to_string(int(pairing.chase));
    answer.Ms = self.id;
    answer.OpponentMs = opponent.id;
    answer.rid = std::to_string(self.account);
    // For a bot this is negative: side "4" gives -5.
    answer.opponentRid = std::to_string(opponent.account);
    answer.isPlayerisMaster = master ? "1" : "0";
    answer.botMode = pairing.bot ? "1" : "0";
    if (pairing.bot) answer.botteamId = pairing.bot->id;
    // If the line has closed, the match is still remembered below, and resend_confirmation fills
    // in the address when the player comes back.
    if (auto* phone = phone_of(who)) {
      answer.desiredIpandPort = phone->server_address + game_server_port;
      phone->unconfirmed_match = self.id;
    }
    send_event(who, Event::confirmation, text(records::write_proto(answer)));
    // Moves the answer into the store, so it must follow the line that sends it.
    remember(who.account, {std::move(answer), text(who.friends_match_id()), search_key(who)});
  };
  confirm(pairing.player, player_seat, opponent_seat, pairing.player_is_master);
  if (pairing.opponent) confirm(*pairing.opponent, opponent_seat, player_seat, !pairing.player_is_master);
}

// Account and session must both match, so an answer to an earlier search doesn't reach a phone
// that has begun another.
Matchmaking::Phone* Matchmaking::phone_of(const Search& who) const {
  for (auto* phone : searching_phones_)
    if (phone->account == who.account && phone->session == who.session) return phone;
  return nullptr;
}
void Matchmaking::send_event(const Search& who, int event, const std::string& payload, bool success) {
  auto* phone = phone_of(who);
  if (!phone) return;
  phone->answered = true;
  send_event(*phone, event, payload, success);
}

// The server's address may have changed since.
void Matchmaking::resend_confirmation(Phone& phone, records::ResponseConnectMatchMakingServer match) {
  // `match` is a copy, so the stored confirmation keeps its old address.
  match.desiredIpandPort = phone.server_address + game_server_port;
  // Marks the match as unconfirmed again: if the line closes before the phone confirms it,
  // on_close takes the expectation back.
  expect_player(phone.unconfirmed_match = match.Ms, true);
  send_event(phone, Event::confirmation, text(records::write_proto(match)), true);
}

void Matchmaking::send_event(Phone& phone, int event, const std::string& payload, bool success) {
  // 4000 bytes go out as 1900, 1900 and 200 with statuses "-1", "-1" and the real one. `<=` lets
  // an empty payload still send one frame, and the break stops a payload of exactly 1900 bytes
  // from sending an empty second.
  for (std::size_t from = 0; from <= payload.size(); from += max_piece_bytes) {
    const bool last = from + max_piece_bytes >= payload.size();
    const records::MessageReciveMatchMakingServer message{std::to_string(event), payload.substr(from, max_piece_bytes),
                                                          !last     ? "-1"
                                                          : success ? "1"
                                                                    : "0"};
    phone.send(records::write_proto(message));
    if (last) break;
  }
}

}  // namespace server
