#include "server/second_player/friend_line.hpp"

#include "engine/runtime/values.hpp"
#include "engine/storage/json.hpp"
#include "server/server.hpp"

namespace server {

using rt::Json;

FriendLine::FriendLine(const std::string& host, const std::string& device, int account, Invited invited, Heard heard)
    : account_(account), invited_(invited), heard_(std::move(heard)) {
  link_ = net::framed_tcp(host, ports({"PushRelay"}).at(0), std::chrono::seconds(5));
  link_.on->data = [this](const net::Bytes& frame) { hear(frame); };
  link_.send(Json(Json::Members{{"message", "hello"}, {"device", "a device of its own: " + device}}).write());
}

void FriendLine::post(const std::string& code, const std::string& match, const std::string& sentence,
                      const std::string& name) {
  const std::string text = sentence + code + "|" + std::to_string(account_) + "|" + id_ + "|" + match + name;
  link_.send(Json(Json::Members{{"message", "post"},
                                {"number", 1},
                                {"contents", Json::Members{{"en", text}}},
                                {"include_player_ids", Json::List{friend_}}})
                 .write());
}
void FriendLine::invite(const std::string& push_id, const std::string& match, const std::string& name) {
  friend_ = push_id;
  post("0", match, " Your Friend : " + name + "  Wants to Play With You.|", "|" + name);
  heard_.tell("asks his friend");
}

void FriendLine::hear(const std::string& frame) {
  const auto message = Json::read(frame);
  const auto& what = message["message"].text();
  if (what == "hello") return heard_.ready(id_ = message["id"].text());
  if (what == "refused") return heard_.tell("can't reach his friend"), heard_.match("");
  if (what != "text") return;
  auto fields = rt::fields_of(message["text"].text(), '|');
  if (fields[0].size() != 1) fields.erase(fields.begin());  // the sentence before an invitation
  if (fields.size() < 4) return;
  const std::string match(fields[3]);
  if (fields[0] == "0") {
    friend_ = fields[2];
    heard_.tell("is asked by " + std::string(fields[1]));
    if (invited_ == Invited::accepts) post("1", match);
    else if (invited_ == Invited::refuses) post("2", match), heard_.match("");
  } else if (fields[0] == "1") post("3", match), heard_.match(match);
  else if (fields[0] == "2") heard_.tell("is refused"), heard_.match("");
  else if (fields[0] == "3") heard_.match(match);
}

}  // namespace server
