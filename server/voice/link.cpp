// The voice service's ports.
#include "server/server.hpp"
#include "server/voice/voice.hpp"

namespace server {
namespace {

using records::VoiceMessage, records::VoiceSound;

struct VoiceLink : Link {
  Voice voice;
  std::map<const Line*, Voice::Phone> phones;

  explicit VoiceLink(Server& server) : Link(server) {
    voice.now = [&server] { return server.utc(); };
  }
  Listeners listen(const std::string& address) override {
    Listeners all;
    constexpr std::size_t max_frame_bytes = 16 << 10;
    all.push_back(net::serve_web(
        address, port_of("VoiceServer"), [](auto&) { return net::HttpReply{404, "Only the game calls here.\n"}; },
        acceptor(), max_frame_bytes));
    return all;
  }
  void on_open(Line& line) override {
    // Older games show no key here. No key contains a line break, so nobody can pass for them.
    const std::string device = line.key().empty() ? "\n" + line.peer() : line.key();
    phones[&line] = {[&line](const std::string& frame) { line.send(frame); }, device};
  }
  void on_frame(Line& from, const net::Bytes& bytes) override {
    Voice::Phone& phone = phones.at(&from);
    if (const auto sound = VoiceSound::read(bytes)) voice.on_sound(phone, *sound);
    else if (const auto message = VoiceMessage::read(bytes)) voice.on_message(phone, *message);
    else rt::log(rt::Level::warning, "voice: a frame that can't be read");
  }
  void on_close(Line& line) override {
    voice.on_close(phones.at(&line));
    phones.erase(&line);
  }
  std::string state() override { return voice.state(); }

  Label label(const Line&, const net::Bytes& bytes, Direction) override {
    if (VoiceSound::read(bytes)) return {"sound"};
    auto message = VoiceMessage::read(bytes);
    if (!message) return {};
    // Tokens are secret.
    if (message->what == "token" || message->what == "login" || message->what == "join") message->text = "...";
    return {message->what, 0, [message] { return message->bytes(); }};
  }
  net::Bytes refusal(const Line&, const net::Bytes& bytes, Direction direction) override {
    auto message = VoiceMessage::read(bytes);
    if (!message) return {};
    if (direction == Direction::incoming) message = VoiceMessage{.what = "answer", .request = message->request};
    message->error = "Refused";
    return message->bytes();
  }
  net::Bytes replacement(const Line&, const net::Bytes& bytes, Direction direction, const rt::Json& content) override {
    auto message = VoiceMessage::read(bytes);
    if (!message) return {};
    if (direction == Direction::incoming) message = VoiceMessage{.what = "answer", .request = message->request};
    rt::from_json(content, *message);
    return message->bytes();
  }
  net::Bytes compose(const Line&, const std::string& what, const rt::Json& content) override {
    VoiceMessage message{.what = what};
    rt::from_json(content, message);
    return message.bytes();
  }
};

const bool registered = register_link<VoiceLink>("voice");

}  // namespace
}  // namespace server
