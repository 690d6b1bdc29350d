#include "server/relay/link.hpp"

#include <algorithm>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/text.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/cipher.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using rt::Json;

const bool registered = link<RelayLink>("relay");
const bool tables = schema("push_devices", R"(
  CREATE TABLE push_devices(device TEXT PRIMARY KEY, id TEXT NOT NULL UNIQUE) STRICT;
)");

constexpr int most_strangers = 200;  // devices on which nobody has signed in; the latest are kept
constexpr std::size_t longest = 4096, longest_text = 1024;

std::string new_id() {
  std::string id = rt::in_hex(rt::random_bytes(16));
  for (const std::size_t place : {8, 13, 18, 23}) id.insert(place, "-");
  return id;
}

// "0", "1" ... is a play request or an answer to one. A request begins with a sentence for the system tray.
struct Text {
  std::string code;
  std::string_view account, id;
};
std::optional<Text> read_text(const std::string& text) {
  auto fields = rt::fields_of(text, '|');
  const auto is_code = [](std::string_view field) { return field.size() == 1 && field[0] >= '0' && field[0] <= '4'; };
  if (!is_code(fields[0])) fields.erase(fields.begin());
  if (fields.empty() || !is_code(fields[0])) return {};
  fields.resize(std::max<std::size_t>(fields.size(), 3));
  return Text{std::string(fields[0]), fields[1], fields[2]};
}

std::string contents(const Json& message) {
  const auto& text = message["contents"]["en"];
  return text.is_text() ? text.text() : "";
}
Json refused(const Json& message, const std::string& why) {
  return Json::Members{{"message", "refused"}, {"number", message["number"]}, {"errors", Json::List{why}}};
}

}  // namespace

std::vector<std::unique_ptr<net::Listener>> RelayLink::listen(const std::string& address) {
  std::vector<std::unique_ptr<net::Listener>> all;
  for (const int port : ports({"PushRelay"}))
    all.push_back(net::serve_framed_tcp(address, port, welcome(), longest, net::First::caller));
  return all;
}

int RelayLink::account_of(const std::string& id) const {
  return server.accounts.db.one<int>("SELECT rid FROM push_ids WHERE id = ?", id).value_or(0);
}
bool RelayLink::connected(int account) const {
  return std::ranges::any_of(ids_, [&](auto& one) { return account_of(one.second) == account; });
}

bool RelayLink::somebody_is_new() const {
  return std::ranges::any_of(ids_, [&](auto& one) { return account_of(one.second) == 0; });
}

void RelayLink::frame(Line& from, const net::Bytes& bytes) {
  const auto message = Json::read(bytes);
  if (message["message"].text() == "hello") welcome_device(from, message["device"].text());
  else if (message["message"].text() == "post") post(from, message);
}

void RelayLink::welcome_device(Line& line, const std::string& device) {
  if (device.size() < 16 || device.size() > 64) return line.close();
  auto& db = server.accounts.db;
  db.run("INSERT OR IGNORE INTO push_devices VALUES(?, ?)", device, new_id());
  if (db.changed() > 0)
    db.run(
        "DELETE FROM push_devices WHERE rowid = (SELECT rowid FROM push_devices WHERE id NOT IN (SELECT id FROM "
        "push_ids) ORDER BY rowid DESC LIMIT 1 OFFSET ?)",
        most_strangers);
  const auto id = db.one<std::string>("SELECT id FROM push_devices WHERE device = ?", device).value();
  ids_[&line] = id;
  line.account = account_of(id);
  line.send(Json(Json::Members{{"message", "hello"}, {"id", id}}).write());
}

// Answers the sender before it delivers the text, so that no reply comes before the sender knows that it was posted.
void RelayLink::post(Line& from, const Json& message) {
  const auto refuse = [&](const std::string& why) {
    rt::log(rt::Level::warning, "relay: refused, " + why);
    from.send(refused(message, why).write());
  };
  const auto own = ids_.find(&from);
  if (own == ids_.end()) return refuse("the device hasn't said which it is");
  from.account = account_of(own->second);
  const auto text = contents(message);
  const auto read = read_text(text);
  if (!read || text.size() > longest_text) return refuse("no such text is carried");
  if (!from.account || read->account != std::to_string(from.account) || read->id != own->second)
    return refuse("the text speaks for somebody else");
  std::vector<Line*> to;
  if (message["include_player_ids"].is_list())
    for (auto& id : message["include_player_ids"].list())
      for (auto& [line, reached_by] : ids_)
        if (id.is_text() && id.text() == reached_by) to.push_back(const_cast<Line*>(line));
  if (to.empty()) return refuse("nobody is there");
  from.send(
      Json(Json::Members{{"message", "posted"}, {"number", message["number"]}, {"recipients", to.size()}}).write());
  for (auto* line : to) line->send(Json(Json::Members{{"message", "text"}, {"text", text}}).write());
}

// A text is named after its code: "3" when it is posted, "text-3" when it is delivered.
Label RelayLink::label(const Line& line, const net::Bytes& bytes, Way way) {
  const auto message = Json::read(bytes);
  Label label{message["message"].text(), line.account, [&bytes] { return bytes; }};
  // The device's number is its key, so it isn't shown.
  if (way == Way::comes && label.message == "hello") label.text = {};
  if (label.message == "post")
    if (const auto read = read_text(contents(message))) label.message = read->code;
  if (label.message == "text")
    if (const auto read = read_text(message["text"].text())) label.message += "-" + read->code;
  return label;
}
net::Bytes RelayLink::refusal(const Line&, const net::Bytes& bytes, Way way) {
  return way == Way::comes ? refused(Json::read(bytes), "an order says so").write() : "";
}
net::Bytes RelayLink::compose(const Line&, const std::string& message, const Json& content) {
  return message == "text" ? Json(Json::Members{{"message", "text"}, {"text", content}}).write() : "";
}

}  // namespace server
