#include "server/hub/hub.hpp"

#include <algorithm>
#include <ranges>
#include <utility>

#include "records/line_up.hpp"
#include "server/hub/messages.hpp"

namespace server {
namespace {

using records::GameEvents;
using records::MessageRequest;
using records::MessageResponse;
using records::method_id;

// Status codes of gRPC.
enum Status { invalid_argument = 3, permission_denied = 7, resource_exhausted = 8, unimplemented = 12 };
struct Refused {
  Status status;
  std::string why;
};

constexpr std::size_t longest_payload = 1024, longest_text = 256;
constexpr int most_calls = 60;  // per second; a match needs at most ten
// Seconds. If this machine stalls for longer, the rest doesn't count in the rooms, because nobody can reconnect
// meanwhile.
constexpr double longest_hitch = 5;

const std::string& text(const records::Text& text) { return text; }

template <class T>
T payload(const records::Bytes& bytes) {
  if (auto record = records::read_proto<T>(bytes)) return *std::move(record);
  throw Refused{invalid_argument, "the payload can't be read"};
}
// The opponent's client looks these characters up in its tables, so they must exist.
records::RequestReadyDelivery ready_record(const records::Bytes& bytes) {
  auto record = payload<records::RequestReadyDelivery>(bytes);
  for (int character : {record.BatsManIndex, record.NonStrikerIndex, record.BowlerIndex})
    if (character < 0 || character >= records::characters_in_all)
      throw Refused{invalid_argument, "no character " + std::to_string(character)};
  return record;
}
int outcome_of(const records::Bytes& bytes) {
  const auto texts = payload<records::MessageListOfString>(bytes).msg;
  for (int outcome = 0; outcome <= wicket; ++outcome)
    if (Score::possible(outcome) && !texts.empty() && texts[0] == std::to_string(outcome)) return outcome;
  throw Refused{invalid_argument, "no such outcome"};
}

MessageResponse response(const Room& room, int code) {
  MessageResponse response;
  response.EventId = code, response.Status = true;
  auto& times = response.RemainingTime.emplace();
  for (auto& seat : room.seats()) times.push_back({seat.id, room.may_stay_away(seat)});
  return response;
}

}  // namespace

struct Hub::Call {
  int code = 0;
  MessageRequest request;
};

Room::Say Hub::says() {
  return [this](auto& room, auto& player, auto& message) { say(room, player, message); };
}
Room& Hub::open_room(Room::Player master, Room::Player other, int overs) {
  for (auto* player : {&master, &other}) {
    if (player->bot) continue;
    for (auto& room : rooms_) room->another_begins(*player);
    if (!player->address.empty()) phones_[player->id].address = player->address;
  }
  return *rooms_.emplace_back(std::make_unique<Room>(std::move(master), std::move(other), overs, now_, says()));
}
void Hub::open_again(const Room::Ended& match) {
  if (!room_of(match.players.at(0).id)) rooms_.push_back(std::make_unique<Room>(match, now_, says()));
}

Room* Hub::room_of(const std::string& player) const {
  for (auto& room : rooms_)
    if (room->opponent(player)) return room.get();
  return nullptr;
}

void Hub::is_booked_by(int account) {
  for (auto& room : rooms_)
    if (room->result()) room->is_booked_by(account);
}

Room* Hub::last_match(int account) const {
  for (auto& room : std::views::reverse(rooms_))
    if (room->seat_of(account)) return room.get();
  return nullptr;
}
Room* Hub::running_match(int account) const {
  auto* last = last_match(account);
  return last && !last->result() ? last : nullptr;
}

bool Hub::plays(int account) const {
  return std::ranges::any_of(rooms_, [&](auto& room) {
    const auto* his = room->seat_of(account);
    return his && his->joined && !room->result();
  });
}

std::optional<bool> Hub::missed(const std::string& player, bool on_his_way) const {
  const auto* room = room_of(player);
  if (!room || !room->misses(player, on_his_way)) return {};
  return room->master().id == player;
}

void Hub::comes(const std::string& player, bool surely) {
  if (auto* room = room_of(player)) room->comes(player, surely);
}

Room::State Hub::state(const std::string& player) const {
  const auto* room = room_of(player);
  if (!room) return {};
  return {room->result() && !room->begun(), room->opponent(room->opponent(player)->id)->came};
}

void Hub::at(double seconds) {
  const double passed = seconds - std::exchange(clock_, seconds);
  now_ += std::min(passed, longest_hitch);
  for (auto& room : rooms_)  // closed by the previous step
    if (room->closed())
      for (auto& seat : room->seats()) {
        if (!seat.bot && !seat.has_another) verdicts_[seat.id] = *room->result();
        phones_.erase(seat.id);
      }
  std::erase_if(rooms_, [](auto& room) { return room->closed(); });
  if (passed > longest_hitch)
    for (auto& room : rooms_) room->stood_still();
  for (auto& room : rooms_) room->at(now_);
  send_said();
}

void Hub::call_off() {
  for (auto& room : rooms_) room->call_off();
  send_said();
}

void Hub::frame(Stream& from, const records::Bytes& bytes) {
  const auto head = records::read_head(bytes);
  if (!head || head->kind != records::HubHead::call || head->id <= from.last_call) return;
  from.last_call = head->id;
  if (now_ >= from.calls_since + 1) from.calls_since = now_, from.calls = 0;
  try {
    if (++from.calls > most_calls) throw Refused{resource_exhausted, "too many calls"};
    const auto call = read(from, head->method, bytes);
    // Without an answer the phone retries, and by then its old link may be gone.
    if (from.player.empty() && !may_speak_for(from, call.request.UserId)) return;
    using Reply = records::HubCall<std::optional<MessageResponse>>;
    from.send(records::write_pack(Reply{head->id, head->method, answer(from, call)}));
  } catch (const Refused& refused) {
    from.send(records::write_pack(records::HubError{head->id, refused.status, refused.why, {}}));
  }
  send_said();
}

void Hub::ended(Stream& stream) {
  const auto his = streams_.find(stream.player);
  if (his == streams_.end() || his->second != &stream) return;
  streams_.erase(his);
  if (auto* room = room_of(stream.player)) room->leave(stream.player);
  send_said();
}

void Hub::starts_anew(int account, const std::string& key) {
  for (auto& room : rooms_)
    for (auto& seat : room->seats())
      if (const auto his = streams_.find(seat.id); seat.account == account && his != streams_.end()) {
        if (phones_[seat.id].is_own && !is_own(key, seat.id)) continue;
        auto& stream = *his->second;
        ended(stream);
        stream.player.clear(), stream.end();
      }
}

Hub::Call Hub::read(const Stream& from, int method, const records::Bytes& frame) const {
  Call call;
  std::string why;
  if (method == method_id("SendChatMessageAsync")) {
    if (const auto chat = records::read_pack<records::HubCall<records::Text>>(frame, &why))
      call.request.MessageString = chat->argument, call.request.UserId = from.player;
  } else if (auto read = records::read_pack<records::HubCall<MessageRequest>>(frame, &why))
    call.request = std::move(read->argument);
  if (!why.empty()) throw Refused{invalid_argument, why};
  const auto* message = HubMessage::called(method, call.request.EventId);
  if (!message) throw Refused{unimplemented, "no such message"};
  call.code = message->code;
  if (text(call.request.MessageByte).size() > longest_payload || text(call.request.MessageString).size() > longest_text)
    throw Refused{invalid_argument, "too long"};
  return call;
}

std::optional<MessageResponse> Hub::answer(Stream& from, const Call& call) {
  auto& request = call.request;
  const std::string player = request.UserId;
  const bool enters = call.code == GameEvents::FIRST_TIME_JOIN_GAMES || call.code == GameEvents::JOIN_GAMES;
  if (from.player.empty() ? !enters : player != from.player) throw Refused{permission_denied, "not his stream"};
  auto* room = room_of(player);
  if (enters && !room && verdicts_.contains(player)) return tell_verdict(from, call, verdicts_[player]);
  // The phone passes the match id of the master it knows. A rematch swaps the master, so either player's id is valid.
  if (enters && (!room || !room->opponent(text(request.RoomId)))) {
    MessageResponse refused{call.code, player};
    refused.MessageString = records::no_such_match;
    return refused;
  }
  if (!room) return {};
  // Doesn't use the remaining time here: the phone has already subtracted this absence, and `enter` would do it again.
  if (enters) return enter(from, call, *room);
  if (request.Status) room->remaining(player, request.RemainingTimeoutUser);  // a hasty goodbye carries no time

  const auto& bytes = request.MessageByte;
  switch (call.code) {
    case GameEvents::LEAVE_GAMES:
      room->leave(player);
      break;
    case GameEvents::READY_DELIVERY:
      room->ready(player, ready_record(bytes));
      break;
    case GameEvents::GAME_STATE: {
      const auto last = payload<records::RequestGameState>(bytes).RequestReadyDeliveryMessage;
      room->game_state(player, last ? std::optional(ready_record(last)) : std::nullopt);
      break;
    }
    case GameEvents::DELIVERY_SELECTED:
      room->delivery(player, text(bytes));
      break;
    case GameEvents::SHOT_SELECTED:
      room->shot(player, text(bytes));
      break;
    case GameEvents::DELIVERY_OUTCOME:
      room->outcome(player, outcome_of(bytes), text(bytes));
      break;
    case GameEvents::MATCH_COMPLETE_SPECIAL:
      room->who_has_won(player);
      break;
    case GameEvents::UPDATE_POSITION:
      room->position(player, text(request.MessageString));
      break;
    case GameEvents::EMOJI_CHAT:
      room->chat(player, text(request.MessageString));
      break;
    case GameEvents::REMATCH:
      room->ask_rematch(player);
      break;
    case GameEvents::REMATCH_CONFORMATION:
      room->accept_rematch(player);
      break;
    case GameEvents::CONNECT_REMATCH:
      room->begin_rematch(player);
      break;
    case GameEvents::REJECT_REMATCH:
      room->refuse_rematch(player);
      break;
  }
  return {};
}

bool Hub::is_own(const std::string& key, const std::string& player) const {
  const auto* room = room_of(player);
  if (key.empty() || !key_of || !room) return false;
  return std::ranges::any_of(room->seats(),
                             [&](auto& seat) { return seat.id == player && !seat.bot && key == key_of(seat.account); });
}

// The opponent knows the player's match id as well, but not the device's key. For programs that show no key only the
// address counts:
// - The first link must come from the address that searched.
// - While a link is open, only the same address may replace it.
// - Once it is gone, any address but the opponent's may take the seat.
bool Hub::may_speak_for(const Stream& stream, const std::string& player) const {
  const auto known = phones_.find(player);
  if (known == phones_.end()) return true;  // the match has ended, and the client only gets its result
  if (!stream.key.empty()) return is_own(stream.key, player);
  if (known->second.is_own) return false;
  const auto comes_from_that_of = [&](const std::string& id) {
    const auto found = phones_.find(id);
    return found != phones_.end() && found->second.address == stream.address;
  };
  if (comes_from_that_of(player)) return true;
  const auto* room = room_of(player);
  const auto& opponent = room->opponent(player)->id;
  return room->opponent(opponent)->came && !streams_.contains(player) && !comes_from_that_of(opponent);
}

void Hub::speaks_for(Stream& stream, const std::string& player) {
  stream.player = player;
  if (room_of(player)) {
    auto& phone = phones_[player];
    phone = {stream.address, phone.is_own || is_own(stream.key, player)};
  }
  if (auto& his = streams_[player]; his != &stream) {
    if (his) his->player.clear(), his->end();
    his = &stream;
  }
}

// Answers a player who reconnects after the room is gone, for example after an hour's sleep.
MessageResponse Hub::tell_verdict(Stream& from, const Call& call, const Room::Texts& verdict) {
  speaks_for(from, text(call.request.UserId));
  const auto* message = HubMessage::of(GameEvents::MATCH_COMPLETE_SPECIAL);
  MessageResponse told{message->code};
  told.Status = true, told.MessageByte = records::write_proto(records::MessageListOfString{verdict});
  said_.emplace_back(from.player,
                     records::write_pack(records::HubBroadcast<MessageResponse>{method_id(message->callback), told}));
  records::ResponseJoinGame joined;
  joined.UserId = from.player, joined.OpponentCame = true;  // so that the client doesn't wait for the opponent
  MessageResponse reply{call.code, from.player, records::write_proto(joined)};
  reply.Status = true;
  return reply;
}

MessageResponse Hub::enter(Stream& from, const Call& call, Room& room) {
  speaks_for(from, text(call.request.UserId));
  const bool first = call.code == GameEvents::FIRST_TIME_JOIN_GAMES;
  first ? room.first_join(from.player) : room.join(from.player);

  const auto& opponent = *room.opponent(from.player);
  records::ResponseJoinGame joined;
  joined.UserId = from.player, joined.OpponentId = opponent.id, joined.MasterId = room.master().id;
  joined.IsPlayerIsMaster = room.master().id == from.player, joined.IsOpponentIsBot = opponent.bot;
  joined.RemainingTimeOfOpponent = room.may_stay_away(opponent), joined.OpponentCame = opponent.joined || room.result();
  auto reply = response(room, call.code);
  reply.UserId = from.player, reply.MessageByte = records::write_proto(joined);
  return reply;
}

void Hub::say(const Room& room, const std::string& player, const Room::Message& message) {
  const int callback = method_id(HubMessage::of(message.code)->callback);
  if (message.code == GameEvents::EMOJI_CHAT)
    return said_.emplace_back(player,
                              records::write_pack(records::HubBroadcast<records::Text>{callback, message.text})),
           void();
  auto told = response(room, message.code);
  if (!message.about.empty()) told.UserId = message.about;
  if (!message.text.empty()) told.MessageString = message.text;
  if (auto* ball = std::get_if<records::ResponseBothReadyDelivery>(&message.content))
    told.MessageByte = records::write_proto(*ball);
  if (auto* texts = std::get_if<Room::Texts>(&message.content))
    told.MessageByte = records::write_proto(records::MessageListOfString{*texts});
  if (auto* bytes = std::get_if<Room::Bytes>(&message.content)) told.MessageByte = *bytes;
  said_.emplace_back(player, records::write_pack(records::HubBroadcast<MessageResponse>{callback, told}));
}

void Hub::send_said() {
  for (auto& [player, frame] : std::exchange(said_, {}))
    if (auto his = streams_.find(player); his != streams_.end()) his->second->send(std::move(frame));
}

}  // namespace server
