/*
 * Exchanges short messages with a friend over the push relay until both sides agree on a match or
 * one declines. The inviter posts code 0, the invited side answers 1 or 2, and an inviter that
 * gets 1 confirms with 3, so both report the same match id. After the constructor and the first
 * invitation, incoming frames drive everything.
 */
#include "server/second_player/friend_line.hpp"

#include "engine/runtime/values.hpp"
#include "engine/storage/json.hpp"
#include "server/server.hpp"

namespace server {

using rt::Json;

FriendLine::FriendLine(const std::string& host, const std::string& device, int account, InvitationReply invited,
                       Callbacks callbacks)
    : account_(account), invited_(invited), callbacks_(std::move(callbacks)) {
  link_ = net::framed_tcp(host, port_of("PushRelay"), std::chrono::seconds(5));
  link_.on->data = [this](const net::Bytes& frame) { on_frame(frame); };
  link_.send(Json(Json::Members{{"message", "hello"}, {"device", "a device of its own: " + device}}).write());
}

void FriendLine::post(const std::string& code, const std::string& match, const std::string& sentence,
                      const std::string& name) {
  // The fields are code, account, push id, match and, in an invitation, the name. Account 7 with
  // push id p accepts match m as 1|7|p|m.
  const std::string text = sentence + code + "|" + std::to_string(account_) + "|" + push_id_ + "|" + match + name;
  link_.send(Json(Json::Members{{"message", "post"},
                                {"number", 1},
                                {"contents", Json::Members{{"en", text}}},
                                {"include_player_ids", Json::List{friends_push_id_}}})
                 .write());
}
void FriendLine::invite(const std::string& push_id, const std::string& match, const std::string& name) {
  friends_push_id_ = push_id;
  post("0", match, " Your Friend : " + name + "  Wants to Play With You.|", "|" + name);
  callbacks_.log("asks a friend");
}

void FriendLine::on_frame(const std::string& frame) {
  const auto message = Json::read(frame);
  const auto& kind = message["message"].text();
  // The relay's hello brings the push id, which later posts carry so that the friend can reply.
  if (kind == "hello") return callbacks_.ready(push_id_ = message["id"].text());
  if (kind == "refused") {
    callbacks_.log("can't reach the friend");
    return callbacks_.match("");
  }
  if (kind != "text") return;
  auto fields = rt::split_all(message["text"].text(), '|');
  // A code is one character long, so a first field of any other length is dropped and the code
  // moves to index 0.
  if (fields[0].size() != 1) fields.erase(fields.begin());  // the sentence before an invitation
  if (fields.size() < 4) return;
  const std::string match(fields[3]);
  if (fields[0] == "0") {
    // The replies below go to whoever sent the latest invitation.
    friends_push_id_ = fields[2];
    callbacks_.log("is asked by " + std::string(fields[1]));
    if (invited_ == InvitationReply::accepts) {
      post("1", match);
    } else if (invited_ == InvitationReply::refuses) {
      post("2", match);
      callbacks_.match("");
    }
  } else if (fields[0] == "1") {
    post("3", match);
    callbacks_.match(match);
  } else if (fields[0] == "2") {
    callbacks_.log("is refused");
    callbacks_.match("");
  } else if (fields[0] == "3") {
    callbacks_.match(match);
  }
}

}  // namespace server
