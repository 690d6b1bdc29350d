// Two players talk over the voice service, each with their own client.
#include "server/voice/voice.hpp"

#include <fstream>

#include "engine/audio/audio.hpp"
#include "engine/storage/files.hpp"
#include "engine/voice/client.hpp"
#include "tests/game/nonsense.hpp"
#include "tests/server/master.hpp"

namespace game {

namespace {

using voice::Access, voice::ChannelId, voice::ChannelSession, voice::Connection, voice::LoginSession;

const Access access{"game", 90s};

struct Ear : Object {  // records what a client receives
  std::vector<std::string> heard;
  void came(voice::Participant& who) { heard.push_back("came " + who.account.name); }
  void goes(voice::Participant& who) { heard.push_back("went " + who.account.name); }
  void spoke(voice::Participant& who, const std::string& what) {
    if (what == "SpeechDetected") heard.push_back(who.account.name + (who.speaking ? " speaks" : " is silent"));
  }
  void said(const voice::Words& words) { heard.push_back(words.account + ": " + words.text); }
  void found(const voice::Words& words) { heard.push_back("found " + words.text); }
  void told(const voice::Directed& words) { heard.push_back(words.from.name + " to him: " + words.text); }
  void listen(ChannelSession& channel) {
    channel.participant_came += {this, &Ear::came};
    channel.participant_goes += {this, &Ear::goes};
    channel.participant_changed += {this, &Ear::spoke};
    channel.said += {this, &Ear::said};
    channel.found += {this, &Ear::found};
  }
};

struct VoiceService : Master {
  struct Player {
    voice::Client client;
    Ear ear;
    LoginSession* login = nullptr;
    ChannelSession* team = nullptr;
    std::string trouble = "-";
  } anna, ben;

  int port = server::ports({"VoiceServer"}).front();
  std::string place() const { return server->address + ":" + std::to_string(port); }
  bool until(const std::function<bool()>& reached, int frames = 3000) {
    for (int i = 0; i < frames && !reached(); ++i) {
      world.step(5ms);
      server->step();
      anna.client.dispatch(), ben.client.dispatch();
      std::this_thread::sleep_for(1ms);
    }
    return reached();
  }
  bool enter(Player& player, const std::string& name) {
    player.login = &player.client.session({"game", name, "voice"});
    player.login->told += {&player.ear, &Ear::told};
    player.login->login(place(), access, [&](const std::string& why_not) { player.trouble = why_not; });
    return until([&] { return player.trouble != "-"; }) && player.trouble.empty();
  }
  bool join(Player& player, ChannelId::Type type = ChannelId::Type::non_positional) {
    player.team = &player.login->channel({type, "game", "team", "voice"});
    player.ear.listen(*player.team);
    player.team->connect(true, true, true, access, {});
    return until([&] { return player.team->audio() == Connection::connected; });
  }
  bool both_talk() { return enter(anna, "Anna") && enter(ben, "Ben") && join(anna) && join(ben); }
  static bool has(const Player& player, const std::string& what) { return std::ranges::count(player.ear.heard, what); }
  ~VoiceService() override { Microphone::file().clear(); }
};

std::string tone_then_silence(int seconds = 1) {  // the file lasts two seconds
  const std::string file = player_folder() + "/tone.wav";
  std::string wav("RIFF\0\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x80\xbb\0\0\0\x77\1\0\2\0\x10\0data\0\0\0\0", 44);
  for (int i = 0; i < 2 * voice_rate; ++i) {
    const auto sample = i < seconds * voice_rate ? std::int16_t(9000 * std::sin(i * 0.06)) : std::int16_t();
    wav += char(sample & 255), wav += char(sample >> 8);
  }
  for (const int at : {4, 40})
    for (int byte = 0; byte < 4; ++byte)
      wav[std::size_t(at + byte)] = char((wav.size() - std::size_t(at) - 4) >> 8 * byte);
  std::ofstream(file, std::ios::binary) << wav;
  return file;
}

}  // namespace

TEST_F(VoiceService, DeliversMessagesWithinAChannel) {
  ASSERT_TRUE(both_talk());
  EXPECT_THAT(anna.ear.heard, ElementsAre("came Anna", "came Ben"));
  ben.team->say("well  played", {});
  ASSERT_TRUE(until([&] { return has(anna, "Ben: well  played"); }));
  ben.team->disconnect();
  ASSERT_TRUE(until([&] { return has(anna, "went Ben"); }));
  anna.team->say("gone?", {});
  std::string count = "-";
  anna.team->search("WELL", [&](auto&) { count = std::to_string(anna.team->history().found); });
  ASSERT_TRUE(until([&] { return count != "-"; }));
  EXPECT_EQ(count, "1");
  EXPECT_FALSE(has(ben, "Anna: gone?"));
  anna.login->tell(ben.login->account, "hello", "", {});
  EXPECT_TRUE(until([&] { return has(ben, "Anna to him: hello"); }));
}

TEST_F(VoiceService, DeliversSpeechUntilThePlayerIsMuted) {
  Microphone::file() = tone_then_silence();
  ASSERT_TRUE(both_talk());
  Microphone::file().clear();
  ASSERT_TRUE(until([&] { return has(ben, "Anna speaks"); }));
  float loudest = 0;
  until([&] {
    std::vector<float> sound(2 * audio::sample_rate / 200);
    for (const auto& stream : audio::streams()) stream->add_to(sound);
    loudest = std::max(loudest, *std::ranges::max_element(sound));
    return loudest > 0.1f;
  });
  EXPECT_GT(loudest, 0.1f);
  ASSERT_TRUE(until([&] { return has(ben, "Anna is silent"); }));

  ben.ear.heard.clear();
  server::obey(*server, "voice cut");
  ASSERT_TRUE(until([&] { return has(ben, "Anna speaks"); }, 6000)) << "the client reconnects by itself";

  ben.ear.heard.clear();
  anna.client.input.mute(true);
  ASSERT_TRUE(until([&] { return has(ben, "Anna is silent"); }, 300));
  EXPECT_FALSE(until([&] { return has(ben, "Anna speaks"); }, 500));
}

TEST_F(VoiceService, AllowsEqualNamesInDifferentMatches) {
  ASSERT_TRUE(enter(anna, "Rohan") && join(anna) && enter(ben, "Rohan"));
  ben.team = &ben.login->channel({{}, "game", "another", "voice"});
  ben.ear.listen(*ben.team);
  ben.team->connect(true, true, true, Access{"game", 90s}, {});
  ASSERT_TRUE(until([&] { return has(ben, "came Rohan"); }));
  anna.team->say("still here", {});
  EXPECT_TRUE(until([&] { return has(anna, "Rohan: still here"); }));
  EXPECT_FALSE(has(ben, "Rohan: still here"));
}

TEST_F(VoiceService, SteadyNoiseIsNotSpeechEvenAfterAMute) {
  Microphone::file() = tone_then_silence(2);
  ASSERT_TRUE(both_talk());
  anna.client.input.mute(true);
  until([] { return false; }, 500);
  anna.client.input.mute(false);
  EXPECT_FALSE(until([&] { return has(ben, "Anna speaks"); }, 500));
}

TEST_F(VoiceService, RejectsInvalidTokens) {
  net::Link thief = net::websocket(server->address, server::ports({"VoiceServer"}).front(), "/", 5s);
  std::vector<records::VoiceMessage> answers;
  thief.on->data = [&](net::Bytes bytes) { answers.push_back(*records::VoiceMessage::read(bytes)); };
  records::VoiceMessage token{.what = "token", .request = 1, .account = "Anna", .text = "login", .time = 90};
  thief.send(token.bytes());
  ASSERT_TRUE(until([&] { return answers.size() == 1; }));
  const std::string good = answers[0].text;
  std::string changed = good;
  changed[20] = changed[20] == 'A' ? 'B' : 'A';
  struct Case {
    const char* what;
    std::string account, token, error;
  };
  for (const Case& c : {Case{"none", "Anna", "", "The token isn't valid"},
                        {"changed", "Anna", changed, "The token isn't valid"},
                        {"another's", "Ben", good, "The token isn't valid"},
                        {"the player's own", "Anna", good, ""}}) {
    SCOPED_TRACE(c.what);
    answers.clear();
    thief.send(records::VoiceMessage{.what = "login", .request = 2, .account = c.account, .text = c.token}.bytes());
    ASSERT_TRUE(until([&] { return !answers.empty(); }));
    EXPECT_EQ(answers[0].error, c.error);
  }
}

TEST_F(VoiceService, SurvivesDamagedFrames) {
  Nonsense nonsense;
  server::Voice rules;  // a voice service on a bad line: damaged copies follow each frame
  std::vector<std::unique_ptr<std::pair<net::Link, server::Voice::Phone>>> lines;
  const auto listens = net::serve_web(own_address(), 0, {}, [&](net::Link link) {
    auto& [line, phone] = *lines.emplace_back(std::make_unique<std::pair<net::Link, server::Voice::Phone>>());
    line = std::move(link);
    phone.send = [&](const std::string& frame) {
      line.send(frame);
      for (int i = 0; i < 5; ++i) line.send(nonsense.like(frame));
    };
    line.on->data = [&](const net::Bytes& bytes) {
      for (const auto& frame : {bytes, nonsense.like(bytes), nonsense.like(bytes)})
        if (const auto sound = records::VoiceSound::read(frame)) rules.sound(phone, *sound);
        else if (const auto message = records::VoiceMessage::read(frame)) rules.message(phone, *message);
    };
  });
  Microphone::file() = tone_then_silence();
  port = listens->port;
  ASSERT_TRUE(both_talk());
  EXPECT_TRUE(until([&] { return has(ben, "Anna speaks"); }));
  for (int i = 0; i < 200; ++i) ben.team->say("line " + std::to_string(i), {}), ben.login->search("", {});
  EXPECT_TRUE(until([&] { return has(anna, "Ben: line 199"); }));
}

}  // namespace game
