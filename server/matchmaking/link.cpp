/*
 * Connects matchmaking, which has no sockets of its own, to the rest of the server. The
 * constructor hands it functions that reach the accounts, the database, the hub and the relay.
 * From then on each open line has a Phone, its frames go in through on_frame, and step moves the
 * searches on by the server's clock. A second group of methods labels, refuses, rewrites, splits
 * or composes single frames and leaves the searches alone. Static initialisers register the link,
 * its table and the orders that change the queue's rules.
 */
#include "server/matchmaking/link.hpp"

#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"
#include "records/shared_rules.hpp"
#include "server/hub/link.hpp"
#include "server/master/answers.hpp"
#include "server/master/friends.hpp"
#include "server/orders.hpp"
#include "server/relay/link.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;

const bool registered = register_link<MatchmakingLink>("matchmaking") &&
                        extend_player_information([](Account& account, ProtoPlayerInformationResponse& all) {
                          // Without a server there is no matchmaking to ask, so GameResume keeps
                          // the value it had, just as it does when there is no match to return to.
                          if (!account.server) return;
                          auto& matchmaking = account.server->find<MatchmakingLink>().matchmaking;
                          if (matchmaking.has_match_to_return_to(account.rid))
                            all.GameResume =
                                matchmaking.is_friends_match(account.rid) ? friend_waiting : opponent_waiting;
                        });

// Run in order, the statements leave only sides_met(number, rid, team) and its index, as met_at
// and duels are dropped again. SQLite gives `number` one more than the largest in the table, so
// sorting by it gives the order in which sides were met.
const bool tables = schema("sides_met", R"(
  CREATE TABLE sides_met(number INTEGER PRIMARY KEY, rid INT NOT NULL REFERENCES accounts, team TEXT NOT NULL) STRICT;
  CREATE INDEX sides_met_by_rid ON sides_met(rid);
  ALTER TABLE sides_met ADD COLUMN met_at INT NOT NULL DEFAULT 0;
  CREATE TABLE duels(rid INT NOT NULL REFERENCES accounts, team TEXT NOT NULL, won INT NOT NULL, lost INT NOT NULL,
    last INT NOT NULL, PRIMARY KEY(rid, team)) STRICT, WITHOUT ROWID;
  ALTER TABLE sides_met DROP COLUMN met_at;
  DROP TABLE duels;
)");
// A side met twice is listed twice, so the caller can tell both how often and how recently it
// came.
std::vector<std::string> met_bot_sides(Database& db, int rid) {  // latest last
  std::vector<std::string> met;
  for (auto& [team] : db.rows<std::string>("SELECT team FROM sides_met WHERE rid = ? ORDER BY number", rid))
    met.push_back(team);
  return met;
}
void remember_side(Database& db, int rid, const std::string& team) {
  constexpr int max_remembered = 60;  // matches; after that a side counts as new again
  db.run("INSERT INTO sides_met(rid, team) VALUES(?, ?)", rid, team);
  // The inner query skips the player's 60 newest rows and yields the next one: with 61 rows, that
  // is the oldest, which goes. With 60 or fewer it yields NULL, the comparison is never true and
  // nothing is deleted. Numbers are shared by all players, hence the rid in both conditions.
  db.run(
      "DELETE FROM sides_met WHERE rid = ? AND number <="
      " (SELECT number FROM sides_met WHERE rid = ? ORDER BY number DESC LIMIT 1 OFFSET ?)",
      rid, rid, max_remembered);
}

// Equals Event::confirmation in matchmaking.cpp, as the text that eventid carries; the two must
// change together.
const char* const confirmation_event = "5";
constexpr std::size_t max_frame_bytes = 1 << 16;

// Decodes only when the function is called, which may be after the frame is gone, so it holds its
// own copy of the bytes. Unreadable bytes give an empty text.
template <class T>
std::function<std::string()> as_json(const Bytes& bytes) {
  return [bytes] {
    const auto record = read_proto<T>(bytes);
    return record ? write_json(*record) : "";
  };
}

}  // namespace

// The functions look up the hub and the relay when they are called, not here, so those links
// needn't exist yet when this one is made. They capture `this`, so the link must stay where it is.
MatchmakingLink::MatchmakingLink(Server& server) : Link(server) {
  matchmaking.find_player = [this](int account) -> std::optional<Matchmaking::Player> {
    auto& accounts = this->server.accounts;
    // An empty answer makes Matchmaking::search refuse the request.
    if (!accounts.exists(account)) return {};
    return Matchmaking::Player{
        accounts.name(account),
        [&accounts, account](int character) { return accounts.owns(account, character); },
        {accounts.trophies(account), accounts.matches(account), met_bot_sides(accounts.db, account),
         accounts.streak(account), accounts.runs_per_ball(account), accounts.defeats(account)}};
  };
  matchmaking.on_bot_met = [this](int account, const std::string& team) {
    remember_side(this->server.accounts.db, account, team);
  };
  matchmaking.return_as_master = [this](auto& player, bool wants_to_return) {
    return this->server.find<HubLink>().hub.return_as_master(player, wants_to_return);
  };
  matchmaking.is_playing = [this](int account) { return this->server.find<HubLink>().hub.is_playing(account); };
  matchmaking.expect_player = [this](auto& player, bool is_informed) {
    this->server.find<HubLink>().hub.expect_player(player, is_informed);
  };
  matchmaking.match_state = [this](auto& player) { return this->server.find<HubLink>().hub.state(player); };
  // Runs once the friends are paired or one of them didn't come; the row's id is the id under
  // which they arranged the match.
  matchmaking.on_friends_match_over = [this](const std::string& match) {
    this->server.accounts.db.run("DELETE FROM play_links WHERE id = ?", match);
  };
  matchmaking.queue.likeliest_opponent_activity = [this](int account) {
    return likeliest_opponent(this->server, account).does;
  };
  matchmaking.queue.is_invited = [this](auto& match, int account) {
    return this->server.find<RelayLink>().is_invited(match, account);
  };
  matchmaking.open_room = [this](auto master, auto other) {
    this->server.find<HubLink>().hub.open_room(std::move(master), std::move(other), overs_per_innings);
  };
}

// All three services share one acceptor, so their players end up in the same matchmaking. The odd
// spellings are the keys given to port_of and must match the names it knows.
Link::Listeners MatchmakingLink::listen(const std::string& address) {
  Listeners all;
  for (auto* service : {"MatchMakingServer", "FriendModeProdcutionMatchmaking", "MaintainenceMatchMakingServer"})
    all.push_back(
        net::serve_framed_tcp(address, port_of(service), acceptor(), max_frame_bytes, net::FirstSpeaker::caller));
  return all;
}

void MatchmakingLink::on_open(Line& line) {
  // Assigning a whole new Phone clears anything left under the same key. `send` refers to the
  // line, so the Phone must not outlive it; on_close sees to that.
  auto& phone =
      phones_[&line] = {[&line](Bytes frame) { line.send(*std::move(frame)); }, line.server_address(), line.peer()};
  // Replaces the default in Phone, which lets a phone speak for any account.
  phone.may_speak_for = [this, &line](int account, const std::string& device) {
    return server.may_speak_for(line, device, account);
  };
}
void MatchmakingLink::on_frame(Line& from, const net::Bytes& bytes) {
  auto& phone = phones_.at(&from);
  matchmaking.on_frame(phone, bytes);
  // The frame may have signed the phone in under another account, or under 0, so the line takes
  // the account over afterwards.
  from.account = phone.account;
}
void MatchmakingLink::on_close(Line& line) {
  // Must come before the erase: matchmaking keeps pointers to searching phones and drops this one
  // here. The other way round it would hold a dangling pointer.
  matchmaking.on_close(phones_.at(&line));
  phones_.erase(&line);
}
void MatchmakingLink::step() { matchmaking.advance_to(server.seconds()); }

std::string MatchmakingLink::state() {
  std::string text;
  // Covers those waiting in the queue, not returning players who await the next step. The time is
  // cut to whole seconds: 12.9 shows as 12.
  for (auto& search : matchmaking.queue.waiting())
    text += "search " + std::to_string(search.account) + ": " +
            std::to_string(int(server.seconds() - search.searching_since)) + " s\n";
  return text;
}

Label MatchmakingLink::label(const Line&, const net::Bytes& bytes, Direction direction) {
  if (direction == Direction::incoming) {
    const auto message = read_proto<MessageSendMatchMakingServer>(bytes);
    if (!message) return {};
    Label label{message->eventid};
    rt::read_value(message->rid.value_or(""), label.account);
    // Only a connect request has its payload decoded; other events are labelled by number and
    // account alone.
    if (label.message == "1") label.describe = as_json<RequestConnectMatchMakingServer>(message->message);
    return label;
  }
  const auto message = read_proto<MessageReciveMatchMakingServer>(bytes);
  if (!message) return {};
  // An outgoing message names no account here, so it stays 0. The status is copied into the
  // function, as `message` ends with this call.
  Label label{message->eventid, 0, [status = message->status.value_or("")] { return "status " + status; }};
  if (label.message == confirmation_event && message->message)
    label.describe = as_json<ResponseConnectMatchMakingServer>(message->message);
  return label;
}

// The client treats any status but "1" and "-1" as a failure.
net::Bytes MatchmakingLink::refusal(const Line&, const net::Bytes& bytes, Direction direction) {
  if (direction == Direction::incoming) {
    const auto message = read_proto<MessageSendMatchMakingServer>(bytes);
    // A refused request needs an answer made from nothing: a connect request gets event 2, the
    // reply it waits for, and anything else, even an unreadable frame, gets a failed confirmation.
    const char* answer = message && message->eventid == "1" ? "2" : confirmation_event;
    return *write_proto(MessageReciveMatchMakingServer{answer, {}, "0"});
  }
  auto message = read_proto<MessageReciveMatchMakingServer>(bytes);
  if (!message) return {};
  message->status = "0";
  return *write_proto(*message);
}

// Fields that aren't named keep their value: {"matchFix":"x"} changes only that one.
net::Bytes MatchmakingLink::replacement(const Line&, const net::Bytes& bytes, Direction direction,
                                        const rt::Json& content) {
  auto message = direction == Direction::outgoing ? read_proto<MessageReciveMatchMakingServer>(bytes) : std::nullopt;
  if (!message) return {};
  // Null content thus sends the event and its status without a payload.
  message->message = {};
  if (!content.is_null()) {
    // Read from the original bytes again, because the payload in `message` has just been cleared.
    auto confirmation =
        read_proto<ResponseConnectMatchMakingServer>(read_proto<MessageReciveMatchMakingServer>(bytes)->message);
    if (!confirmation) return {};
    rt::from_json(content, *confirmation);
    message->message = write_proto(*confirmation);
  }
  return *write_proto(*message);
}

// Cuts a confirmation into three frames, as Matchmaking::send_event does with a long payload;
// other frames come back whole.
std::vector<net::Bytes> MatchmakingLink::split_frame(const net::Bytes& bytes) {
  const auto message = read_proto<MessageReciveMatchMakingServer>(bytes);
  if (!message || message->eventid != confirmation_event) return {bytes};
  constexpr std::size_t count = 3;
  const std::string payload = message->message.value_or("");
  std::vector<net::Bytes> all;
  for (std::size_t i = 0; i < count; ++i) {
    // Multiplying before dividing makes each piece start where the last one ended. Ten bytes give
    // 0-3, 3-6 and 6-10, so the remainder isn't lost; fewer than three bytes give some empty
    // pieces.
    const std::size_t from = payload.size() * i / count, to = payload.size() * (i + 1) / count;
    auto piece = *message;
    piece.message = payload.substr(from, to - from);
    // "-1" announces that more follows. The last piece keeps the frame's own status, so success or
    // failure is still told at the end.
    if (i + 1 < count) piece.status = "-1";
    all.push_back(*write_proto(piece));
  }
  return all;
}

net::Bytes MatchmakingLink::compose(const Line&, const std::string& message, const rt::Json& content) {
  MessageReciveMatchMakingServer reply{message, {}, "1"};
  // Content counts only for a confirmation; other events go out with status "1" and no payload.
  if (message == confirmation_event) {
    ResponseConnectMatchMakingServer response;
    rt::from_json(content, response);
    reply.message = write_proto(response);
  }
  return *write_proto(reply);
}

// ---- orders

namespace {

// Compares whole words exactly and throws on an unknown one, so a mistyped order leaves the rule
// as it was.
template <class T>
T choice_of(const std::string& word, std::initializer_list<std::pair<const char*, T>> choices) {
  for (auto& [name, value] : choices)
    if (word == name) return value;
  throw rt::BadArgument(word, "That can't be chosen");
}
// A reference into the running queue, so an order's assignment takes effect without a further
// call.
Queue::Rules& rules(Server& server) { return server.find<MatchmakingLink>().matchmaking.queue.rules; }
using Rules = Queue::Rules;

// The && chain registers the orders from left to right; if one registration returned false, those
// after it would be left out.
const bool orders =
    register_order("opponent", "any|person|bot|none", "sets which opponents searching players get",
                   [](Server& server, const Words& words) {
                     rules(server).opponents = choice_of<Rules::Opponents>(
                         words.at(1),
                         {{"any", Rules::any}, {"person", Rules::person}, {"bot", Rules::bot}, {"none", Rules::none}});
                     return std::string("set");
                   }) &&
    register_order(
        "bot", "SECONDS | wins|loses|any", "sets how long players search before a bot comes, or how its chase ends",
        [](Server& server, const Words& words) {
          auto& bots = rules(server);
          // A number is tried first, so "30" sets the wait and leaves the chase alone, while
          // "wins" does the reverse. "any" becomes an empty optional: no outcome is set.
          if (double seconds = 0; rt::read_value(std::string_view(words.at(1)), seconds))
            bots.bot_wait_seconds = seconds;
          else
            bots.bot_wins = choice_of<std::optional<bool>>(words[1], {{"wins", true}, {"loses", false}, {"any", {}}});
          return std::string("set");
        }) &&
    register_order("team", "ID|any", "sets the bots' side, from bot_teams.tsv",
                   [](Server& server, const Words& words) {
                     rules(server).bot_team = words.at(1) == "any" ? "" : words[1];
                     return std::string("set");
                   }) &&
    register_order("master", "any|person|bot|RID", "sets who bats first", [](Server& server, const Words& words) {
      // One int holds either an account's number or one of the Rules constants, so digits are
      // stored as they are and words go through choice_of.
      auto& master = rules(server).master;
      if (!rt::read_value(std::string_view(words.at(1)), master))
        master = choice_of<int>(
            words[1], {{"any", Rules::random_first}, {"person", Rules::person_first}, {"bot", Rules::bot_first}});
      return std::string("set");
    });

}  // namespace
}  // namespace server
