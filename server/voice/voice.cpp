#include "server/voice/voice.hpp"

#include <algorithm>

#include "engine/runtime/text.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/cipher.hpp"

namespace server {
namespace {

using records::VoiceMessage;

constexpr std::size_t max_name_bytes = 100, max_text_bytes = 1000, max_channels = 20, max_friends = 200,
                      max_unused_entries = 1000;  // unused channels and accounts beyond this number are removed
constexpr int place_numbers = 12;

bool is_name(const std::string& text) { return !text.empty() && text.size() <= max_name_bytes; }

// Removes unused entries while there are too many.
template <class Map, class Unused>
void remove_unused(Map& map, Unused unused) {
  while (map.size() > max_unused_entries) {
    const auto first = std::ranges::find_if(map, unused);
    if (first == map.end()) return;
    map.erase(first);
  }
}

}  // namespace

Voice::Voice() : key_(rt::random_bytes(32)) {}

void Voice::send_answer(Phone& to, const Message& question, std::string error, Message reply) {
  reply.request = question.request;
  reply.error = std::move(error);
  to.send(reply.bytes());
}

void Voice::on_message(Phone& from, const Message& message) {
  const auto& what = message.what;
  if (what == "token") return send_answer(from, message, "", {.what = "answer", .text = make_token(message)});
  if (what == "login") return login(from, message);
  if (from.account.empty()) return send_answer(from, message, "Not logged in");
  if (what == "join") return join(from, message);
  if (what == "tell") return send_private_message(from, message);
  if (what == "archive") return search_messages(from, message, account_of(from).messages);
  if (what == "leave") return leave(from, message.channel);

  if (what == "befriend" || what == "unfriend") {
    if (!is_name(message.account)) return send_answer(from, message, "Nobody has such a name");
    if (what == "befriend") return befriend(from, message);
    account_of(from).friends.erase(message.account);
    return send_answer(from, message, "");
  }
  if (what == "presence") {
    Account& account = account_of(from);
    account.presence = std::clamp(message.number, 0, 5);
    account.text = message.text.substr(0, max_text_bytes);
    publish_presence(from.account);
    return send_answer(from, message, "");
  }

  Member* member = find_member(message.channel, from);
  if (!member) return send_answer(from, message, "Not in this channel");
  if (what == "say") return send_channel_message(from, message);
  if (what == "history") return search_messages(from, message, channels_.at(message.channel).messages);
  if (what == "sound") {
    member->sound = message.sound;
    return send_answer(from, message, "");
  }
  if (what == "place" && message.place.size() == place_numbers) {
    const Message place{.what = "place", .account = from.account, .channel = message.channel, .place = message.place};
    return send_to_members(channels_.at(message.channel), place.bytes(), &from);
  }
  send_answer(from, message, "The service doesn't know " + what.substr(0, max_name_bytes));
}

void Voice::befriend(Phone& from, const Message& message) {
  auto& friends = account_of(from).friends;
  if (friends.size() < max_friends) friends.insert(message.account);
  send_answer(from, message, "");
  from.send(Message{.what = "friend", .account = message.account}.bytes());
  const auto* other = find_connected(message.account);
  if (!other) return;
  tell_presence(from, message.account);
  send(*other, {.what = "asked", .account = from.account});
}

// ---- tokens: what for, who, where, and until when

std::string Voice::make_token(const Message& request) const {
  constexpr std::int64_t max_seconds = 90;
  const auto until = now() + std::clamp(request.time, std::int64_t(0), max_seconds);
  const std::string nonce = rt::random_bytes(12);
  const std::string plain =
      request.text + "\n" + request.account + "\n" + request.channel + "\n" + std::to_string(until);
  return rt::to_base64(nonce + rt::encrypt_gcm(plain, key_, nonce));
}

bool Voice::has_valid_token(const Phone& from, const Message& message) const {
  const auto bytes = rt::from_base64(message.text);
  if (!bytes || bytes->size() < 12) return false;
  const auto plain = rt::decrypt_gcm(std::string_view(*bytes).substr(12), key_, std::string_view(*bytes).substr(0, 12));
  if (!plain) return false;
  const std::string& account = message.what == "login" ? message.account : from.account;
  const std::string expected = message.what + "\n" + account + "\n" + message.channel + "\n";
  std::int64_t until = 0;
  return plain->starts_with(expected) && rt::read_value(std::string_view(*plain).substr(expected.size()), until) &&
         until >= now();
}

// ---- coming and going

void Voice::login(Phone& from, const Message& message) {
  if (!is_name(message.account)) return send_answer(from, message, "Nobody has such a name");
  if (!has_valid_token(from, message)) return send_answer(from, message, "The token isn't valid");
  remove_unused(accounts_, [](auto& entry) { return entry.second.phones.empty(); });
  if (!from.account.empty()) on_close(from);
  Account& account = accounts_[{message.account, from.device}];
  if (account.phones.empty()) account.login_number = ++last_login_number_;
  account.phones.push_back(&from);
  account.presence = 1;
  from.account = message.account;
  send_answer(from, message, "");
  for (auto& entry : account.friends) {
    from.send(Message{.what = "friend", .account = entry}.bytes());
    if (find_connected(entry)) tell_presence(from, entry);
  }
  publish_presence(from.account);
}

Voice::Account* Voice::find_connected(const std::string& name) {
  Account* first = nullptr;
  for (auto entry = accounts_.lower_bound({name, ""}); entry != accounts_.end() && entry->first.first == name; ++entry)
    if (auto& account = entry->second;
        !account.phones.empty() && (!first || account.login_number < first->login_number))
      first = &account;
  return first;
}

void Voice::tell_presence(Phone& to, const std::string& name) {
  Message presence{.what = "presence", .account = name};
  if (const auto* shown = find_connected(name)) {
    presence.number = shown->presence;
    presence.text = shown->text;
  }
  to.send(presence.bytes());
}
void Voice::publish_presence(const std::string& name) {
  for (auto& [key, other] : accounts_)
    if (other.friends.contains(name))
      for (auto* phone : other.phones) tell_presence(*phone, name);
}

void Voice::send(const Account& to, const Message& message) {
  for (auto* phone : to.phones) phone->send(message.bytes());
}

void Voice::on_close(Phone& phone) {
  if (phone.account.empty()) return;
  std::vector<std::string> own_channels;
  for (auto& [name, channel] : channels_)
    if (std::ranges::any_of(channel.members, [&](auto& entry) { return entry.phone == &phone; }))
      own_channels.push_back(name);
  for (auto& channel : own_channels) leave(phone, channel);
  std::erase(account_of(phone).phones, &phone);
  publish_presence(std::exchange(phone.account, ""));
}

// ---- channels

Voice::Member* Voice::find_member(const std::string& channel, const Phone& phone) {
  const auto found = channels_.find(channel);
  if (found == channels_.end()) return nullptr;
  for (auto& entry : found->second.members)
    if (entry.phone == &phone) return &entry;
  return nullptr;
}

void Voice::send_to_members(const Channel& channel, const std::string& frame, const Phone* except) {
  for (auto& entry : channel.members)
    if (entry.phone != except) entry.phone->send(frame);
}

void Voice::join(Phone& from, const Message& message) {
  if (!is_name(message.channel)) return send_answer(from, message, "No channel has such a name");
  if (!has_valid_token(from, message)) return send_answer(from, message, "The token isn't valid");
  const auto own_channel_count =
      std::ranges::count_if(channels_, [&](auto& entry) { return bool(find_member(entry.first, from)); });
  if (std::size_t(own_channel_count) >= max_channels) return send_answer(from, message, "Too many channels");
  remove_unused(channels_, [](auto& entry) { return entry.second.members.empty(); });
  Channel& channel = channels_[message.channel];
  for (const auto old_members = channel.members; auto& member : old_members)  // a second time: the old link is dead
    if (member.phone->account == from.account && member.phone->device == from.device)
      leave(*member.phone, message.channel);
  if (!channel.number) channel.number = ++last_channel_number_ % 65536;
  const auto joined_message = [&](const Member& member) {
    const Message joined{
        .what = "came", .account = member.phone->account, .channel = message.channel, .number = member.number};
    return joined.bytes();
  };
  channel.members.push_back({&from, ++channel.last_speaker % 65536, message.sound});
  send_to_members(channel, joined_message(channel.members.back()), &from);
  for (auto& member : channel.members) from.send(joined_message(member));
  send_answer(from, message, "", {.what = "answer", .number = channel.number});  // last: now the phone knows everybody
}

void Voice::leave(Phone& phone, const std::string& name) {
  const Member* member = find_member(name, phone);
  if (!member) return;
  Channel& channel = channels_.at(name);
  const Message left{.what = "went", .account = phone.account, .channel = name, .number = member->number};
  std::erase_if(channel.members, [&](auto& entry) { return entry.phone == &phone; });
  send_to_members(channel, left.bytes());
}

void Voice::on_sound(Phone& from, records::VoiceSound sound) {
  for (auto& [name, channel] : channels_) {
    if (channel.number != sound.channel) continue;
    const Member* speaker = find_member(name, from);
    if (!speaker || !speaker->sound) return;
    sound.speaker = std::uint16_t(speaker->number);
    const auto frame = sound.bytes();
    for (auto& entry : channel.members)
      if (entry.phone != &from && entry.sound) entry.phone->send(frame);
    return;
  }
}

// ---- words

void Voice::store_message(std::deque<Message>& messages, Message message) {
  messages.push_back(std::move(message));
  if (messages.size() > max_stored_messages) messages.pop_front();
}

void Voice::send_channel_message(Phone& from, const Message& message) {
  const Message new_message{.what = "said",
                            .account = from.account,
                            .channel = message.channel,
                            .text = message.text.substr(0, max_text_bytes),
                            .number = ++last_message_number_,
                            .time = now()};
  Channel& channel = channels_.at(message.channel);
  store_message(channel.messages, new_message);
  for (auto& entry : channel.members) {
    Message copy = new_message;
    copy.kind = entry.phone == &from ? "out" : "in";
    store_message(account_of(*entry.phone).messages, copy);
  }
  send_to_members(channel, new_message.bytes());
  send_answer(from, message, "");
}

void Voice::send_private_message(Phone& from, const Message& message) {
  auto* other = find_connected(message.account);
  if (!other) return send_answer(from, message, message.account + " isn't here");
  Message new_message{.what = "told",
                      .account = from.account,
                      .kind = message.kind.substr(0, max_name_bytes),
                      .text = message.text.substr(0, max_text_bytes),
                      .number = ++last_message_number_,
                      .time = now()};
  send(*other, new_message);
  if (new_message.kind.empty()) {
    new_message.kind = "in";
    store_message(other->messages, new_message);
    new_message.kind = "out";
    new_message.account = message.account;
    store_message(account_of(from).messages, new_message);
  }
  send_answer(from, message, "");
}

void Voice::search_messages(Phone& from, const Message& message, const std::deque<Message>& messages) {
  const std::string wanted_text = rt::lower(message.text);
  Message count{.what = "answer"};
  for (auto& entry : messages) {
    if (rt::lower(entry.text).find(wanted_text) == std::string::npos) continue;
    Message found = entry;
    found.what = "archived";
    found.request = message.request;
    from.send(found.bytes());
    ++count.number;
  }
  send_answer(from, message, "", count);
}

std::string Voice::state() const {
  std::string text;
  for (auto& [name, channel] : channels_) {
    if (channel.members.empty()) continue;
    text += "channel " + name + ":";
    for (auto& member : channel.members) text += " " + member.phone->account + (member.sound ? " (sound)" : "");
    text += "\n";
  }
  return text;
}

}  // namespace server
