// Messages of two players to the voice service. Both are in their channel already.
#include "server/voice/voice.hpp"

#include <array>

#include "tools/fuzz/fuzz.hpp"

using records::VoiceMessage, records::VoiceSound;

// Logs two phones in to one voice server, joins them to channel 7 and then replays frames from
// either. Whatever the server sends must read as a VoiceMessage or a VoiceSound. An empty frame
// closes its phone.
const bool has_client_frames = true;

void run_input(const std::string& bytes) {
  server::Voice voice;
  std::string last_frame;
  std::array<server::Voice::Phone, 2> phones;
  for (auto& phone : phones) {
    phone.send = [&](auto& frame) {
      require(VoiceMessage::read(frame) || VoiceSound::read(frame), "a phone can read what it is told");
      last_frame = frame;
    };
    VoiceMessage request{.what = "token", .request = 1, .account = &phone == &phones[0] ? "ann" : "ben"};
    // Login and join take two messages each: one asks for a token for that action, the next
    // performs it with the token, which the server's answer has left in last_frame. The answer
    // must therefore arrive before on_message returns. Channel and flags are set after the login,
    // so the join carries them.
    for (auto* what : {"login", "join"}) {
      request.what = "token";
      request.text = what;
      voice.on_message(phone, request);
      request.what = what;
      request.text = VoiceMessage::read(last_frame).value().text;
      voice.on_message(phone, request);
      request.channel = "7";
      request.sound = request.words = true;
    }
    require(!phone.account.empty(), "whoever has a token gets in");
  }
  for (auto& [client, pause, frame] : split_frames(bytes)) {
    auto& phone = phones[client & 1];
    // A frame that is neither sound nor message is dropped.
    if (frame.empty()) voice.on_close(phone);
    else if (const auto sound = VoiceSound::read(frame)) voice.on_sound(phone, *sound);
    else if (const auto message = VoiceMessage::read(frame)) voice.on_message(phone, *message);
  }
  for (auto& phone : phones) voice.on_close(phone);
}

std::vector<std::string> real_inputs() {
  std::vector<ClientFrame> frames{
      {0, 0, VoiceSound{.channel = 1, .speech = true, .coded = std::string(40, 'x')}.bytes()}};
  for (auto* what : {"say", "tell", "befriend", "presence", "history", "archive", "place", "sound", "leave"}) {
    VoiceMessage message{.what = what, .request = 2, .account = "ben", .channel = "7", .text = "hello"};
    message.place.resize(12);
    frames.push_back({0, 0, message.bytes()});
  }
  std::vector<std::string> inputs{join_frames(frames)};
  for (auto& one : frames) inputs.push_back(join_frames({one}));
  return inputs;
}
