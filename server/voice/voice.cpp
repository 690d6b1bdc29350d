#include "server/voice/voice.hpp"

#include <algorithm>

#include "engine/runtime/values.hpp"
#include "engine/storage/cipher.hpp"

namespace server {
namespace {

using records::VoiceMessage;

constexpr std::size_t longest_name = 100, longest_text = 1000, most_channels = 20, most_friends = 200,
                      most_remembered = 1000;  // unused channels and accounts beyond this number are removed
constexpr int place_numbers = 12;

bool name(const std::string& text) { return !text.empty() && text.size() <= longest_name; }

std::string in_small_letters(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
  return text;
}

// Removes unused entries while there are too many.
template <class Map, class Unused>
void make_room(Map& map, Unused unused) {
  while (map.size() > most_remembered) {
    const auto first = std::ranges::find_if(map, unused);
    if (first == map.end()) return;
    map.erase(first);
  }
}

}  // namespace

Voice::Voice() : key_(rt::random_bytes(32)) {}

void Voice::answer(Phone& to, const Message& question, std::string why_not, Message more) {
  more.request = question.request, more.error = std::move(why_not);
  to.send(more.bytes());
}

void Voice::message(Phone& from, const Message& message) {
  const auto& what = message.what;
  if (what == "token") {
    Message signed_token{.what = "answer"};
    signed_token.text = token(message);
    return answer(from, message, "", signed_token);
  }
  if (what == "login") return login(from, message);
  if (from.account.empty()) return answer(from, message, "Not logged in");
  if (what == "join") return join(from, message);
  if (what == "tell") return tell(from, message);
  if (what == "archive") return search(from, message, accounts_.at(from.account).said);
  if (what == "leave") return leave(from, message.channel);

  if (what == "befriend" || what == "unfriend") {
    if (!name(message.account)) return answer(from, message, "Nobody has such a name");
    if (what == "befriend") return befriend(from, message);
    accounts_.at(from.account).friends.erase(message.account);
    return answer(from, message, "");
  }
  if (what == "presence") {
    Account& account = accounts_.at(from.account);
    account.presence = std::clamp(message.number, 0, 5), account.text = message.text.substr(0, longest_text);
    show_presence(from.account);
    return answer(from, message, "");
  }

  Member* member = this->member(message.channel, from);
  if (!member) return answer(from, message, "Not in this channel");
  if (what == "say") return say(from, message);
  if (what == "history") return search(from, message, channels_.at(message.channel).said);
  if (what == "sound") {
    member->sound = message.sound;
    return answer(from, message, "");
  }
  if (what == "place" && message.place.size() == place_numbers) {
    Message place{.what = "place"};
    place.channel = message.channel, place.account = from.account, place.place = message.place;
    return tell_all(channels_.at(message.channel), place.bytes(), &from);
  }
  answer(from, message, "The service doesn't know " + what.substr(0, longest_name));
}

void Voice::befriend(Phone& from, const Message& message) {
  auto& friends = accounts_.at(from.account).friends;
  if (friends.size() < most_friends) friends.insert(message.account);
  answer(from, message, "");
  Message known{.what = "friend"};
  known.account = message.account;
  from.send(known.bytes());
  const auto other = accounts_.find(message.account);
  if (other == accounts_.end() || other->second.phones.empty()) return;
  known.what = "presence", known.number = other->second.presence, known.text = other->second.text;
  from.send(known.bytes());
  Message asked{.what = "asked"};
  asked.account = from.account;
  send(other->second, asked);
}

// ---- tokens: what for, who, where, and until when

std::string Voice::token(const Message& wish) const {
  constexpr std::int64_t longest = 90;
  const auto until = now() + std::clamp(wish.time, std::int64_t(0), longest);
  const std::string nonce = rt::random_bytes(12);
  const std::string plain = wish.text + "\n" + wish.account + "\n" + wish.channel + "\n" + std::to_string(until);
  return rt::to_base64(nonce + rt::encrypt_gcm(plain, key_, nonce));
}

bool Voice::signed_for(const Phone& from, const Message& message) const {
  const auto bytes = rt::from_base64(message.text);
  if (!bytes || bytes->size() < 12) return false;
  const auto plain = rt::decrypt_gcm(std::string_view(*bytes).substr(12), key_, std::string_view(*bytes).substr(0, 12));
  if (!plain) return false;
  const std::string& who = message.what == "login" ? message.account : from.account;
  const std::string expected = message.what + "\n" + who + "\n" + message.channel + "\n";
  std::int64_t until = 0;
  return plain->starts_with(expected) && rt::read_value(std::string_view(*plain).substr(expected.size()), until) &&
         until >= now();
}

// ---- coming and going

void Voice::login(Phone& from, const Message& message) {
  if (!name(message.account)) return answer(from, message, "Nobody has such a name");
  if (!signed_for(from, message)) return answer(from, message, "The token isn't valid");
  make_room(accounts_, [](auto& each) { return each.second.phones.empty(); });
  if (!from.account.empty()) ended(from);
  Account& account = accounts_[message.account];
  account.phones.push_back(&from), account.presence = 1;
  from.account = message.account;
  answer(from, message, "");
  for (auto& each : account.friends) {
    Message known{.what = "friend"};
    known.account = each;
    from.send(known.bytes());
    const auto other = accounts_.find(each);
    if (other == accounts_.end() || other->second.phones.empty()) continue;
    known.what = "presence", known.number = other->second.presence, known.text = other->second.text;
    from.send(known.bytes());
  }
  show_presence(from.account);
}

void Voice::show_presence(const std::string& account) {
  const Account& shown = accounts_.at(account);
  Message presence{.what = "presence"};
  presence.account = account, presence.number = shown.phones.empty() ? 0 : shown.presence, presence.text = shown.text;
  for (auto& [name, other] : accounts_)
    if (other.friends.contains(account)) send(other, presence);
}

void Voice::send(const Account& to, const Message& message) {
  for (auto* phone : to.phones) phone->send(message.bytes());
}

void Voice::ended(Phone& phone) {
  if (phone.account.empty()) return;
  std::vector<std::string> mine;
  for (auto& [name, channel] : channels_)
    if (std::ranges::any_of(channel.members, [&](auto& each) { return each.phone == &phone; })) mine.push_back(name);
  for (auto& channel : mine) leave(phone, channel);
  std::erase(accounts_.at(phone.account).phones, &phone);
  show_presence(std::exchange(phone.account, ""));
}

// ---- channels

Voice::Member* Voice::member(const std::string& channel, const Phone& phone) {
  const auto found = channels_.find(channel);
  if (found == channels_.end()) return nullptr;
  for (auto& each : found->second.members)
    if (each.phone == &phone) return &each;
  return nullptr;
}

void Voice::tell_all(const Channel& channel, const std::string& frame, const Phone* but) {
  for (auto& each : channel.members)
    if (each.phone != but) each.phone->send(frame);
}

void Voice::join(Phone& from, const Message& message) {
  if (!name(message.channel)) return answer(from, message, "No channel has such a name");
  if (!signed_for(from, message)) return answer(from, message, "The token isn't valid");
  const auto mine = std::ranges::count_if(channels_, [&](auto& each) { return bool(member(each.first, from)); });
  if (std::size_t(mine) >= most_channels) return answer(from, message, "Too many channels");
  make_room(channels_, [](auto& each) { return each.second.members.empty(); });
  Channel& channel = channels_[message.channel];
  for (const auto before = channel.members; auto& member : before)  // a second time: the old link is dead
    if (member.phone->account == from.account) leave(*member.phone, message.channel);
  if (!channel.number) channel.number = ++last_channel_ % 65536;
  const auto came = [&](const Member& member) {
    Message who{.what = "came"};
    who.channel = message.channel, who.account = member.phone->account, who.number = member.number;
    return who.bytes();
  };
  channel.members.push_back({&from, ++channel.speakers % 65536, message.sound});
  tell_all(channel, came(channel.members.back()), &from);
  for (auto& member : channel.members) from.send(came(member));
  Message number{.what = "answer"};
  number.number = channel.number;
  answer(from, message, "", number);  // last: now the phone knows everybody
}

void Voice::leave(Phone& phone, const std::string& name) {
  const Member* member = this->member(name, phone);
  if (!member) return;
  Channel& channel = channels_.at(name);
  Message who{.what = "went"};
  who.channel = name, who.account = phone.account, who.number = member->number;
  std::erase_if(channel.members, [&](auto& each) { return each.phone == &phone; });
  tell_all(channel, who.bytes());
}

void Voice::sound(Phone& from, records::VoiceSound sound) {
  for (auto& [name, channel] : channels_) {
    if (channel.number != sound.channel) continue;
    const Member* speaker = member(name, from);
    if (!speaker || !speaker->sound) return;
    sound.speaker = std::uint16_t(speaker->number);
    const auto frame = sound.bytes();
    for (auto& each : channel.members)
      if (each.phone != &from && each.sound) each.phone->send(frame);
    return;
  }
}

// ---- words

void Voice::remember(std::deque<Message>& said, Message message) {
  said.push_back(std::move(message));
  if (said.size() > remembered) said.pop_front();
}

void Voice::say(Phone& from, const Message& message) {
  Message said{.what = "said"};
  said.channel = message.channel, said.account = from.account, said.text = message.text.substr(0, longest_text);
  said.number = ++last_said_, said.time = now();
  Channel& channel = channels_.at(message.channel);
  remember(channel.said, said);
  for (auto& each : channel.members) {
    Message mine = said;
    mine.kind = each.phone == &from ? "out" : "in";
    remember(accounts_.at(each.phone->account).said, mine);
  }
  tell_all(channel, said.bytes());
  answer(from, message, "");
}

void Voice::tell(Phone& from, const Message& message) {
  const auto other = accounts_.find(message.account);
  if (other == accounts_.end() || other->second.phones.empty())
    return answer(from, message, message.account + " isn't here");
  Message told{.what = "told"};
  told.account = from.account, told.kind = message.kind.substr(0, longest_name);
  told.text = message.text.substr(0, longest_text), told.number = ++last_said_, told.time = now();
  send(other->second, told);
  if (told.kind.empty()) {
    told.kind = "in";
    remember(other->second.said, told);
    told.kind = "out", told.account = message.account;
    remember(accounts_.at(from.account).said, told);
  }
  answer(from, message, "");
}

void Voice::search(Phone& from, const Message& message, const std::deque<Message>& said) {
  const std::string wanted = in_small_letters(message.text);
  Message count{.what = "answer"};
  for (auto& each : said) {
    if (in_small_letters(each.text).find(wanted) == std::string::npos) continue;
    Message found = each;
    found.what = "archived", found.request = message.request;
    from.send(found.bytes());
    ++count.number;
  }
  answer(from, message, "", count);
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
