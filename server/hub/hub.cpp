#include "server/hub/hub.hpp"

#include <algorithm>
#include <ranges>
#include <set>
#include <utility>

#include "engine/storage/table.hpp"
#include "records/line_up.hpp"
#include "records/match/messages.hpp"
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
  std::string reason;
};

constexpr std::size_t max_payload_bytes = 1024, max_text_bytes = 256;
constexpr int max_calls_per_second = 60;  // a match needs at most ten
// Seconds. If this machine stalls for longer, the rest doesn't count in the rooms, because nobody can reconnect
// meanwhile.
constexpr double max_stall_seconds = 5;

const std::string& text(const records::Text& text) { return text; }

template <class T>
T payload(const records::Bytes& bytes) {
  if (auto record = records::read_proto<T>(bytes)) return *std::move(record);
  throw Refused{invalid_argument, "the payload can't be read"};
}
// The opponent's client looks these characters up in its tables, so they must exist.
records::RequestReadyDelivery read_ready_record(const records::Bytes& bytes) {
  auto record = payload<records::RequestReadyDelivery>(bytes);
  for (int character : {record.BatsManIndex, record.NonStrikerIndex, record.BowlerIndex})
    if (character < 0 || character >= records::character_count)
      throw Refused{invalid_argument, "no character " + std::to_string(character)};
  return record;
}

struct Ball {
  std::string key;
  TABLE_ROW(key)
};
// Whether the batter's game can play this delivery.
bool is_known_delivery(const records::Bytes& bytes) {
  static const auto keys = [] {
    std::set<std::string> all;
    for (auto& ball : rt::read_table<Ball>("deliveries")) all.insert(ball.key);
    return all;
  }();
  const auto texts = records::read_proto<records::MessageListOfString>(bytes);
  const auto delivery = texts ? records::Delivery::read(texts->msg) : std::nullopt;
  return delivery && keys.contains(delivery->key);
}
int read_outcome(const records::Bytes& bytes) {
  const auto texts = payload<records::MessageListOfString>(bytes).msg;
  for (int outcome = 0; outcome <= wicket; ++outcome)
    if (Score::is_possible(outcome) && !texts.empty() && texts[0] == std::to_string(outcome)) return outcome;
  throw Refused{invalid_argument, "no such outcome"};
}

MessageResponse response(const Room& room, int code) {
  MessageResponse response;
  response.EventId = code;
  response.Status = true;
  auto& times = response.RemainingTime.emplace();
  for (auto& seat : room.seats()) times.push_back({seat.id, room.time_left_away(seat)});
  return response;
}

}  // namespace

struct Hub::Call {
  int code = 0;
  MessageRequest request;
};

Room::SendMessage Hub::message_sender() {
  return [this](auto& room, auto& player, auto& message) { queue_message(room, player, message); };
}
Room& Hub::open_room(Room::Player master, Room::Player second, int overs) {
  for (auto* player : {&master, &second}) {
    if (player->bot) continue;
    for (auto& room : rooms_) room->on_new_match(*player);
    if (!player->address.empty()) phones_[player->id].address = player->address;
  }
  return *rooms_.emplace_back(
      std::make_unique<Room>(std::move(master), std::move(second), overs, now_, message_sender()));
}
void Hub::restore_match(const Room::FinishedMatch& match) {
  if (!room_of(match.players.at(0).id)) rooms_.push_back(std::make_unique<Room>(match, now_, message_sender()));
}

Room* Hub::room_of(const std::string& player) const {
  for (auto& room : rooms_)
    if (room->seat(player)) return room.get();
  return nullptr;
}

void Hub::mark_reported_by(int account) {
  for (auto& room : rooms_)
    if (room->result()) room->mark_reported_by(account);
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

bool Hub::is_playing(int account) const {
  return std::ranges::any_of(rooms_, [&](auto& room) {
    const auto* seat = room->seat_of(account);
    return seat && seat->is_here() && !room->result();
  });
}

std::optional<bool> Hub::return_as_master(const std::string& player, bool wants_to_return) const {
  const auto* room = room_of(player);
  if (!room || !room->can_return(player, wants_to_return)) return {};
  return room->master().id == player;
}

void Hub::expect_player(const std::string& player, bool is_informed) {
  if (auto* room = room_of(player)) room->expect_player(player, is_informed);
}

Room::State Hub::state(const std::string& player) const {
  const auto* room = room_of(player);
  if (!room) return {};
  return {room->result() && !room->has_begun(), room->seat(player)->has_joined()};
}

void Hub::advance_to(double seconds) {
  const double elapsed = seconds - std::exchange(clock_, seconds);
  now_ += std::min(elapsed, max_stall_seconds);
  for (auto& room : rooms_)  // closed by the previous step
    if (room->can_be_removed())
      for (auto& seat : room->seats()) {
        if (!seat.bot && !seat.has_newer_match) final_results_[seat.id] = *room->result();
        phones_.erase(seat.id);
      }
  std::erase_if(rooms_, [](auto& room) { return room->can_be_removed(); });
  if (elapsed > max_stall_seconds)
    for (auto& room : rooms_) room->on_server_stall();
  for (auto& room : rooms_) room->advance_to(now_);
  send_queued_messages();
}

void Hub::abort_matches() {
  for (auto& room : rooms_) room->abort();
  send_queued_messages();
}

void Hub::on_frame(ClientStream& from, const records::Bytes& bytes) {
  const auto head = records::read_header(bytes);
  if (!head || head->kind != records::HubHeader::call || head->id <= from.last_call_id) return;
  from.last_call_id = head->id;
  if (now_ >= from.calls_counted_since + 1) {
    from.calls_counted_since = now_;
    from.calls = 0;
  }
  try {
    if (++from.calls > max_calls_per_second) throw Refused{resource_exhausted, "too many calls"};
    const auto call = read_call(from, head->method, bytes);
    // Without an answer the phone retries, and by then its old link may be gone.
    if (from.player.empty() && !may_speak_for(from, call.request.UserId)) return;
    using Reply = records::HubCall<std::optional<MessageResponse>>;
    from.send(records::write_pack(Reply{head->id, head->method, handle_call(from, call)}));
  } catch (const Refused& refused) {
    from.send(records::write_pack(records::HubError{head->id, refused.status, refused.reason, {}}));
  }
  send_queued_messages();
}

void Hub::on_close(ClientStream& stream) {
  const auto found = streams_.find(stream.player);
  if (found == streams_.end() || found->second != &stream) return;
  streams_.erase(found);
  if (auto* room = room_of(stream.player)) room->leave(stream.player);
  send_queued_messages();
}

void Hub::on_client_restart(int account, const std::string& key) {
  for (auto& room : rooms_)
    for (auto& seat : room->seats()) {
      if (seat.account != account) continue;
      if (const auto phone = phones_.find(seat.id);
          phone != phones_.end() && phone->second.is_own_device && !is_own_device(key, seat.id))
        continue;
      room->on_client_restart(seat.id);
      if (const auto found = streams_.find(seat.id); found != streams_.end()) {
        auto& stream = *found->second;
        on_close(stream);
        stream.player.clear();
        stream.close();
      }
    }
}

Hub::Call Hub::read_call(const ClientStream& from, int method, const records::Bytes& frame) const {
  Call call;
  std::string reason;
  if (method == method_id("SendChatMessageAsync")) {
    if (const auto chat = records::read_pack<records::HubCall<records::Text>>(frame, &reason)) {
      call.request.MessageString = chat->argument;
      call.request.UserId = from.player;
    }
  } else if (auto read = records::read_pack<records::HubCall<MessageRequest>>(frame, &reason))
    call.request = std::move(read->argument);
  if (!reason.empty()) throw Refused{invalid_argument, reason};
  const auto* message = HubMessage::by_method(method, call.request.EventId);
  if (!message) throw Refused{unimplemented, "no such message"};
  call.code = message->code;
  if (text(call.request.MessageByte).size() > max_payload_bytes ||
      text(call.request.MessageString).size() > max_text_bytes)
    throw Refused{invalid_argument, "too long"};
  return call;
}

std::optional<MessageResponse> Hub::handle_call(ClientStream& from, const Call& call) {
  auto& request = call.request;
  const std::string player = request.UserId;
  const bool joins = call.code == GameEvents::FIRST_TIME_JOIN_GAMES || call.code == GameEvents::JOIN_GAMES;
  if (from.player.empty() ? !joins : player != from.player) throw Refused{permission_denied, "another player's stream"};
  auto* room = room_of(player);
  if (joins && !room && final_results_.contains(player)) return send_final_result(from, call, final_results_[player]);
  // The phone passes the match id of the master it knows. A rematch swaps the master, so either player's id is valid.
  if (joins && (!room || !room->seat(text(request.RoomId)))) {
    MessageResponse reply{call.code, player};
    reply.MessageString = records::no_such_match;
    return reply;
  }
  if (!room) return {};
  // Doesn't use the remaining time here: the phone has already subtracted this absence, and `join_room` would do it
  // again.
  if (joins) return join_room(from, call, *room);
  if (request.Status) room->limit_time_away(player, request.RemainingTimeoutUser);  // a hasty goodbye carries no time

  const auto& bytes = request.MessageByte;
  switch (call.code) {
    case GameEvents::LEAVE_GAMES:
      room->leave(player);
      break;
    case GameEvents::READY_DELIVERY:
      room->on_ready(player, read_ready_record(bytes));
      break;
    case GameEvents::GAME_STATE: {
      const auto last = payload<records::RequestGameState>(bytes).RequestReadyDeliveryMessage;
      room->on_game_state_request(player, last ? std::optional(read_ready_record(last)) : std::nullopt);
      break;
    }
    case GameEvents::DELIVERY_SELECTED:
      room->on_delivery(player, text(bytes), is_known_delivery(bytes));
      break;
    case GameEvents::SHOT_SELECTED:
      room->on_shot(player, text(bytes));
      break;
    case GameEvents::DELIVERY_OUTCOME:
      room->on_outcome(player, read_outcome(bytes), text(bytes));
      break;
    case GameEvents::MATCH_COMPLETE_SPECIAL:
      room->on_result_request(player);
      break;
    case GameEvents::UPDATE_POSITION:
      room->on_position(player, text(request.MessageString));
      break;
    case GameEvents::EMOJI_CHAT:
      room->on_chat(player, text(request.MessageString));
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

bool Hub::is_own_device(const std::string& key, const std::string& player) const {
  const auto* room = room_of(player);
  if (key.empty() || !key_of || !room) return false;
  const auto& seat = *room->seat(player);
  return !seat.bot && key == key_of(seat.account);
}

// The opponent knows the player's match id as well, but not the device's key. For programs that show no key only the
// address counts:
// - The first link must come from the address that searched.
// - While a link is open, only the same address may replace it.
// - Once it is gone, any address but the opponent's may take the seat.
bool Hub::may_speak_for(const ClientStream& stream, const std::string& player) const {
  const auto* room = room_of(player);
  if (!room) return true;  // the match is long over, and the client only gets its result
  if (!stream.key.empty()) return is_own_device(stream.key, player);
  const auto phone = phones_.find(player);
  if (phone == phones_.end()) return true;  // nobody has joined since the server restarted
  if (phone->second.is_own_device) return false;
  const auto has_address_of = [&](const std::string& id) {
    const auto found = phones_.find(id);
    return found != phones_.end() && found->second.address == stream.address;
  };
  if (has_address_of(player)) return true;
  return room->seat(player)->has_joined() && !streams_.contains(player) && !has_address_of(room->opponent(player)->id);
}

void Hub::assign_player(ClientStream& stream, const std::string& player) {
  stream.player = player;
  if (room_of(player)) {
    auto& phone = phones_[player];
    phone = {stream.address, phone.is_own_device || is_own_device(stream.key, player)};
  }
  if (auto& player_stream = streams_[player]; player_stream != &stream) {
    if (player_stream) {
      player_stream->player.clear();
      player_stream->close();
    }
    player_stream = &stream;
  }
}

// Answers a player who reconnects after the room is gone, for example after an hour's sleep.
MessageResponse Hub::send_final_result(ClientStream& from, const Call& call, const Room::Texts& result) {
  assign_player(from, text(call.request.UserId));
  const auto* message = HubMessage::by_code(GameEvents::MATCH_COMPLETE_SPECIAL);
  MessageResponse update{message->code};
  update.Status = true;
  update.MessageByte = records::write_proto(records::MessageListOfString{result});
  queued_messages_.emplace_back(
      from.player, records::write_pack(records::HubBroadcast<MessageResponse>{method_id(message->callback), update}));
  records::ResponseJoinGame joined;
  joined.UserId = from.player;
  joined.OpponentCame = true;  // so that the client doesn't wait for the opponent
  MessageResponse reply{call.code, from.player, records::write_proto(joined)};
  reply.Status = true;
  return reply;
}

MessageResponse Hub::join_room(ClientStream& from, const Call& call, Room& room) {
  assign_player(from, text(call.request.UserId));
  const bool is_first_join = call.code == GameEvents::FIRST_TIME_JOIN_GAMES;
  is_first_join ? room.first_join(from.player) : room.join(from.player);

  const auto& opponent = *room.opponent(from.player);
  records::ResponseJoinGame joined;
  joined.UserId = from.player;
  joined.OpponentId = opponent.id;
  joined.MasterId = room.master().id;
  joined.IsPlayerIsMaster = room.master().id == from.player;
  joined.IsOpponentIsBot = opponent.bot;
  joined.RemainingTimeOfOpponent = room.time_left_away(opponent);
  joined.OpponentCame = opponent.is_here() || room.result();
  auto reply = response(room, call.code);
  reply.UserId = from.player;
  reply.MessageByte = records::write_proto(joined);
  return reply;
}

void Hub::queue_message(const Room& room, const std::string& player, const Room::Message& message) {
  const int callback = method_id(HubMessage::by_code(message.code)->callback);
  if (message.code == GameEvents::EMOJI_CHAT) {
    queued_messages_.emplace_back(player,
                                  records::write_pack(records::HubBroadcast<records::Text>{callback, message.text}));
    return;
  }
  auto update = response(room, message.code);
  if (!message.about.empty()) update.UserId = message.about;
  if (!message.text.empty()) update.MessageString = message.text;
  if (auto* ball = std::get_if<records::ResponseBothReadyDelivery>(&message.content))
    update.MessageByte = records::write_proto(*ball);
  if (auto* texts = std::get_if<Room::Texts>(&message.content))
    update.MessageByte = records::write_proto(records::MessageListOfString{*texts});
  if (auto* bytes = std::get_if<Room::Bytes>(&message.content)) update.MessageByte = *bytes;
  queued_messages_.emplace_back(player, records::write_pack(records::HubBroadcast<MessageResponse>{callback, update}));
}

void Hub::send_queued_messages() {
  for (auto& [player, frame] : std::exchange(queued_messages_, {}))
    if (auto found = streams_.find(player); found != streams_.end()) found->second->send(std::move(frame));
}

}  // namespace server
