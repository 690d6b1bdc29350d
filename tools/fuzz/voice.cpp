// Messages of two players to the voice service. Both are in their channel already.
#include "server/voice/voice.hpp"

#include <array>

#include "tools/fuzz/fuzz.hpp"

using records::VoiceMessage, records::VoiceSound;

const bool takes_talks = true;

void take(const std::string& bytes) {
  server::Voice voice;
  std::string heard;
  std::array<server::Voice::Phone, 2> phones;
  for (auto& phone : phones) {
    phone.send = [&](auto& frame) {
      demand(VoiceMessage::read(frame) || VoiceSound::read(frame), "a phone can read what it is told");
      heard = frame;
    };
    VoiceMessage enters{.what = "token", .request = 1, .account = &phone == &phones[0] ? "ann" : "ben"};
    for (auto* what : {"login", "join"}) {
      enters.what = "token", enters.text = what;
      voice.message(phone, enters);
      enters.what = what, enters.text = VoiceMessage::read(heard).value().text;
      voice.message(phone, enters);
      enters.channel = "7", enters.sound = enters.words = true;
    }
    demand(!phone.account.empty(), "whoever has a token gets in");
  }
  for (auto& [who, after, frame] : talk(bytes)) {
    auto& phone = phones[who & 1];
    if (frame.empty()) voice.ended(phone);
    else if (const auto sound = VoiceSound::read(frame)) voice.sound(phone, *sound);
    else if (const auto message = VoiceMessage::read(frame)) voice.message(phone, *message);
  }
  for (auto& phone : phones) voice.ended(phone);
}

std::vector<std::string> real_ones() {
  std::vector<Word> all{{0, 0, VoiceSound{.channel = 1, .speech = true, .coded = std::string(40, 'x')}.bytes()}};
  for (auto* what : {"say", "tell", "befriend", "presence", "history", "archive", "place", "sound", "leave"}) {
    VoiceMessage message{.what = what, .request = 2, .account = "ben", .channel = "7", .text = "hello"};
    message.place.resize(12);
    all.push_back({0, 0, message.bytes()});
  }
  std::vector<std::string> each{bytes_of(all)};
  for (auto& one : all) each.push_back(bytes_of({one}));
  return each;
}
