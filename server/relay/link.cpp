/*
 * Carries play requests and their answers between connected games, as JSON in framed messages. A
 * device first says hello and gets its push id, which register_device enters in push_ids_ for this
 * line until it closes. Only then can it post: post checks the sender against that entry, finds
 * the receivers' lines in the same map and passes the text on. Invitations that pass through are
 * remembered, and is_invited answers from them who may join a friends' match.
 */
#include "server/relay/link.hpp"

#include <algorithm>
#include <utility>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/text.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/cipher.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using rt::Json;

const bool registered = register_link<RelayLink>("relay");
const bool tables = schema("push_devices", R"(
  CREATE TABLE push_devices(device TEXT PRIMARY KEY, id TEXT NOT NULL UNIQUE) STRICT;
)");

constexpr int max_unused_devices = 200;  // devices on which nobody has signed in; the latest are kept
constexpr std::size_t max_frame_bytes = 4096, max_text_bytes = 1024;

// The places count the dashes already put in, so they must rise: 32 digits become groups of 8, 4,
// 4, 4 and 12.
std::string new_id() {
  std::string id = rt::to_hex(rt::random_bytes(16));
  for (const std::size_t place : {8, 13, 18, 23}) id.insert(place, "-");
  return id;
}

// "0", "1" ... is a play request or an answer to one. A request begins with a sentence for the system tray.
struct PlayText {
  // The code is a copy, but the other fields point into the text that was read and are valid only
  // as long as it is.
  std::string code;
  std::string_view account, id, match;
};
// "Come and play|0|12|abc|m$12" loses its sentence and gives code 0, account 12, id abc and match
// m$12. Only one leading field is dropped, so a text without a code in its first two fields gives
// nothing.
std::optional<PlayText> read_play_text(const std::string& text) {
  auto fields = rt::split_all(text, '|');
  const auto is_code = [](std::string_view field) { return field.size() == 1 && field[0] >= '0' && field[0] <= '4'; };
  if (!is_code(fields[0])) fields.erase(fields.begin());
  if (fields.empty() || !is_code(fields[0])) return {};
  // Fields that the sender left out become empty, so "3|12|abc" has no match.
  fields.resize(std::max<std::size_t>(fields.size(), 4));
  return PlayText{std::string(fields[0]), fields[1], fields[2], fields[3]};
}

std::string text_of(const Json& message) {
  const auto& text = message["contents"]["en"];
  return text.is_text() ? text.text() : "";
}
// Returns the number of the post, by which the sender can tell which one was refused.
Json refusal_of(const Json& message, const std::string& reason) {
  return Json::Members{{"message", "refused"}, {"number", message["number"]}, {"errors", Json::List{reason}}};
}

}  // namespace

Link::Listeners RelayLink::listen(const std::string& address) {
  Listeners all;
  all.push_back(
      net::serve_framed_tcp(address, port_of("PushRelay"), acceptor(), max_frame_bytes, net::FirstSpeaker::caller));
  return all;
}

// Asks the database each time, because somebody may sign in on a device after it has said hello.
int RelayLink::account_of(const std::string& id) const {
  return server.accounts.db.scalar<int>("SELECT rid FROM push_ids WHERE id = ?", id).value_or(0);
}
bool RelayLink::is_connected(int account) const {
  return std::ranges::any_of(push_ids_, [&](auto& one) { return account_of(one.second) == account; });
}

bool RelayLink::is_invited(const std::string& match, int account) const {
  int inviter = 0;  // the id ends with their number
  // For "m$12" this reads 12. Without a "$", rfind returns npos, and adding 1 makes it 0, so the
  // whole id is tried as a number.
  rt::read_value(std::string_view(match).substr(match.rfind('$') + 1), inviter);
  const auto sent = last_invitations_.find(inviter);
  // An account is turned down only if an invitation to this match is on record and doesn't name
  // it. The inviter passes too, as post enters him among the players.
  return sent == last_invitations_.end() || std::ranges::none_of(sent->second, [&](auto& invitation) {
           return invitation.match == match && !invitation.players.contains(account);
         });
}

bool RelayLink::has_new_player() const {
  return std::ranges::any_of(push_ids_, [&](auto& one) { return account_of(one.second) == 0; });
}

// Messages other than these two are ignored.
void RelayLink::on_frame(Line& from, const net::Bytes& bytes) {
  const auto message = Json::read(bytes);
  if (message["message"].text() == "hello") register_device(from, message["device"].text());
  else if (message["message"].text() == "post") post(from, message);
}

void RelayLink::register_device(Line& line, const std::string& device) {
  if (device.size() < 16 || device.size() > 64) return line.close();
  auto& db = server.accounts.db;
  // A known device keeps its row and so its push id, also after it connects again. The new id is
  // then dropped.
  db.run("INSERT OR IGNORE INTO push_devices VALUES(?, ?)", device, new_id());
  // Only a new row can exceed the limit, and one row goes for each that comes. The offset skips
  // the latest 200 unused devices, so the row just added stays and the query below finds it. With
  // no more than 200 of them, nothing is deleted.
  if (db.changed_rows() > 0)
    db.run(
        "DELETE FROM push_devices WHERE rowid = (SELECT rowid FROM push_devices WHERE id NOT IN (SELECT id FROM "
        "push_ids) ORDER BY rowid DESC LIMIT 1 OFFSET ?)",
        max_unused_devices);
  const auto id = db.scalar<std::string>("SELECT id FROM push_devices WHERE device = ?", device).value();
  push_ids_[&line] = id;
  // This is 0 as long as nobody has signed in. post looks it up again.
  line.account = account_of(id);
  line.send(Json(Json::Members{{"message", "hello"}, {"id", id}}).write());
}

// Otherwise a player could flood another's game with texts. A game sends at most a few in a second.
bool RelayLink::posts_too_much(int account) {
  constexpr int max_posts_per_second = 10;
  const auto second = std::int64_t(server.seconds());
  // The counts of all accounts start anew as soon as the second changes, so the map holds only
  // those who posted in the current one.
  if (std::exchange(current_second_, second) != second) posts_by_account_.clear();
  // Counts before it compares: the tenth post in a second still passes, the eleventh doesn't, and
  // refused ones count as well.
  return ++posts_by_account_[account] > max_posts_per_second;
}

// Answers the sender before it delivers the text, so that no reply comes before the sender knows that it was posted.
void RelayLink::post(Line& from, const Json& message) {
  const auto refuse = [&](const std::string& reason) {
    rt::log(rt::Level::warning, "relay: refused, " + reason);
    from.send(refusal_of(message, reason).write());
  };
  const auto own_id = push_ids_.find(&from);
  if (own_id == push_ids_.end()) return refuse("the device hasn't said which it is");
  // The player may have signed in since the hello, so the account is read again before the text is
  // compared with it.
  from.account = account_of(own_id->second);
  const auto text = text_of(message);
  const auto read = read_play_text(text);
  if (!read || text.size() > max_text_bytes) return refuse("no such text is carried");
  // The receiver's game sees only the text, so the account and push id in it must be the sender's
  // own. Without this check, one player could invite in another's name.
  if (!from.account || read->account != std::to_string(from.account) || read->id != own_id->second)
    return refuse("the text speaks for somebody else");
  // Comes after the check of the sender, so that a post counts only against the account that
  // really sent it.
  if (posts_too_much(from.account)) return refuse("too many texts");
  std::set<Line*> receivers;  // each gets the text once, however often the sender names them
  if (message["include_player_ids"].is_list())
    for (auto& id : message["include_player_ids"].list())
      for (auto& [line, push_id] : push_ids_)
        if (id.is_text() && id.text() == push_id) receivers.insert(const_cast<Line*>(line));
  // Ids of devices that aren't connected are passed over. The post fails only if none is left.
  if (receivers.empty()) return refuse("nobody is there");
  if (read->code == "0") {
    constexpr std::size_t max_invitations = 20;  // a friend may accept after the player has invited others
    auto& invitations = last_invitations_[from.account];
    auto invitation = std::ranges::find(invitations, read->match, &Invitation::match);
    // insert returns the place of the new entry, which is needed because growing a deque makes the
    // old iterators invalid. Inviting more friends to the same match adds them to the entry that
    // exists.
    if (invitation == invitations.end())
      invitation = invitations.insert(invitation, {std::string(read->match), {from.account}});
    for (auto* line : receivers) invitation->players.insert(account_of(push_ids_.at(line)));
    // The 21st match pushes out the oldest one. A new entry stands at the end, so it isn't the one
    // that goes.
    if (invitations.size() > max_invitations) invitations.pop_front();
  }
  // The recipients are counted in connections, so a push id that is connected twice counts as two.
  from.send(Json(Json::Members{{"message", "posted"}, {"number", message["number"]}, {"recipients", receivers.size()}})
                .write());
  for (auto* line : receivers) line->send(Json(Json::Members{{"message", "text"}, {"text", text}}).write());
}

// A text is named after its code: "3" when it is posted, "text-3" when it is delivered.
Label RelayLink::label(const Line& line, const net::Bytes& bytes, Direction direction) {
  const auto message = Json::read(bytes);
  // The description refers to the bytes without copying them, so they must outlive the label.
  Label label{message["message"].text(), line.account, [&bytes] { return bytes; }};
  // The device's number is its key, so it isn't shown.
  if (direction == Direction::incoming && label.message == "hello") label.describe = {};
  // The text read here is gone after this condition, so only the code, which is a copy, may be
  // used.
  if (label.message == "post")
    if (const auto read = read_play_text(text_of(message))) label.message = read->code;
  if (label.message == "text")
    if (const auto read = read_play_text(message["text"].text())) label.message += "-" + read->code;
  return label;
}
// Only a sender can be told of a refusal. For a message on its way out there are no bytes to send
// instead.
net::Bytes RelayLink::refusal(const Line&, const net::Bytes& bytes, Direction direction) {
  return direction == Direction::incoming ? refusal_of(Json::read(bytes), "an order says so").write() : "";
}
// An order can compose only a "text", and its content goes out as given, without the checks in
// post.
net::Bytes RelayLink::compose(const Line&, const std::string& message, const Json& content) {
  return message == "text" ? Json(Json::Members{{"message", "text"}, {"text", content}}).write() : "";
}

}  // namespace server
