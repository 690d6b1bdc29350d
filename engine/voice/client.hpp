// A player's side of the voice service: he logs in, joins channels for words and sound, speaks in one of them and hears
// who is there. All that the service says is told inside `dispatch`, once a frame; an error of a listener comes out of
// it, and the rest follows at the next one.
//   client.session(account).login(server, access, [](const std::string& why_not) { ... });
// A lost link isn't told: everybody falls silent, it is made anew once a second, and the channels stay.
#pragma once
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>

#include "engine/net/net.hpp"
#include "engine/runtime/event.hpp"
#include "engine/runtime/math.hpp"
#include "engine/runtime/time.hpp"
#include "engine/voice/speaker.hpp"
#include "records/voice.hpp"

namespace voice {
using namespace rt;

using Done = std::function<void(const std::string& why_not)>;  // empty: it was done

struct AccountId {
  std::string issuer, name, domain;
  bool operator==(const AccountId&) const = default;
  std::string text() const { return issuer + "." + name + "@" + domain; }
};

struct ChannelId {
  enum class Type { non_positional, positional } type = Type::non_positional;
  std::string issuer, name, domain;
  struct Hearing {
    float audible = 32, conversational = 1, fade = 1;  // from one distance on a voice fades, at the other it has gone
    bool operator==(const Hearing&) const = default;
  } hearing = {};
  bool operator==(const ChannelId&) const = default;
};

struct Access {     // the service signs for these; the game has no key of its own
  std::string key;  // which one of the service's
  Real lifetime;
};

enum class Connection { disconnected, connecting, connected, disconnecting };
constexpr const char* names_of(Connection) { return "disconnected, connecting, connected, disconnecting"; }
enum class Presence { unavailable, available, chat, do_not_disturb, away, extended_away };

class ChannelSession;
class LoginSession;
class Client;

class Participant : public Object {
 public:
  AccountId account;
  Ref<ChannelSession> session;
  bool self = false;
  bool speaking = false;
  bool muted_for_all = false;
  bool muted_here() const { return muted_here_; }
  void mute_here(bool muted);  // for this player only; he falls silent at once

 private:
  friend class ChannelSession;
  friend class LoginSession;
  friend class Client;
  void speaks(bool now);
  bool muted_here_ = false;
  int number_ = 0;
  Real last_heard_{0};
  Vector3 place_;
  std::unique_ptr<VoiceSpeaker> voice_;
};

struct Words {  // said in a channel, or found in a history
  std::string account, text;
  std::string channel;  // empty: to one alone
  bool received = true;
  int number = 0;
  std::int64_t time = 0;
};

// A search in what was said: it runs, then it is done with a count.
struct Search {
  bool running = false;
  int found = 0;
};

class ChannelSession : public Object {
 public:
  ChannelSession(LoginSession& login, ChannelId channel);
  const ChannelId channel;
  LoginSession& login;
  Connection audio() const { return audio_; }
  Connection text() const { return text_; }
  bool transmits() const { return transmits_; }  // the player speaks here, from the beginning of its connection on
  bool in_use() const;                           // connected, or about to be
  const std::vector<std::unique_ptr<Participant>>& participants() const { return participants_; }
  const Search& history() const { return history_; }

  void connect(bool audio, bool text, bool switch_transmission, Access access, Done done);
  void disconnect();                                   // complete at the next dispatch
  void set_audio(bool on, bool transmits, Done done);  // words go on either way
  void say(const std::string& text, Done done);
  void search(const std::string& text, Done done);
  void place(Vector3 speaker, Vector3 listener, Vector3 forward, Vector3 up);

  Event<ChannelSession&, const std::string&> changed;  // "AudioState", "TextState"
  Event<Participant&> participant_came, participant_goes;
  Event<Participant&, const std::string&> participant_changed;  // "SpeechDetected", "LocalMute"
  Event<const Words&> said, found;
  Event<ChannelSession&> search_changed;

 private:
  friend class Client;
  friend class LoginSession;
  friend class Participant;
  void audio(Connection now);
  void text(Connection now);
  void join();  // again after a lost link
  void joined(const records::VoiceMessage& answer);
  void finish_disconnecting();
  void came(const std::string& account, int number);
  void went(const std::string& account);
  void take(const records::VoiceMessage& message);
  void all_silent();
  void transmit();
  Participant* find(const std::string& account) const;
  records::VoiceMessage about(const char* what) const;
  Connection audio_ = Connection::disconnected, text_ = Connection::disconnected;
  bool transmits_ = false;
  int attempt_ = 0;  // of connecting; what belongs to an earlier one is left out
  int number_ = -1;
  Access access_{};
  Done connected_;  // while it is connected for the first time
  std::vector<std::unique_ptr<Participant>> participants_;
  Search history_;
  std::optional<std::vector<float>> place_;
};

struct Friend {  // somebody whose presence the player sees, at each place where he is logged in
  struct Place {
    Presence presence = Presence::available;
    std::string text;
  };
  AccountId account;
  std::vector<Place> places;
};

struct Directed {  // from one player to another
  AccountId from;
  std::string text;
  std::string kind;  // empty: words. Else `text` is for the game
};

class LoginSession : public Object {
 public:
  enum class State { logged_out, logging_in, logged_in, logging_out };
  LoginSession(Client& client, AccountId account) : account(std::move(account)), client(client) {}
  const AccountId account;
  Client& client;
  State state() const { return state_; }

  void login(const std::string& server, Access access, Done done);  // "host:port"
  ChannelSession& channel(const ChannelId& id);                     // made when it is first asked for
  ChannelSession* find(const ChannelId& id) const;
  const std::vector<std::unique_ptr<ChannelSession>>& channels() const { return channels_; }
  void forget(const ChannelId& id);
  ChannelSession* transmitting() const;

  void tell(const AccountId& to, const std::string& text, const std::string& kind, Done done);
  const std::vector<std::unique_ptr<Friend>>& friends() const { return friends_; }
  void befriend(const AccountId& account, Done done);
  void unfriend(const AccountId& account, Done done);
  Friend::Place presence;
  void show_presence(Presence presence, const std::string& text);
  const Search& archive() const { return archive_; }
  void search(const std::string& text, Done done);

  void inject(const std::string& wav);  // plays it into what the player says; empty: no more
  bool injecting() const { return injected_at_ < injected_.size(); }

  Event<> state_changed;
  Event<ChannelSession&> channel_changed;
  Event<const Directed&> told;
  Event<Friend&> friend_came, friend_goes;
  Event<Friend&, bool> friend_changed;  // true: he has just appeared at a place
  Event<const AccountId&> friendship_asked;
  Event<const Words&> found;
  Event<> search_changed;

 private:
  friend class Client;
  friend class ChannelSession;
  using Answer = std::function<void(const records::VoiceMessage&)>;
  struct Asked {
    records::VoiceMessage message;
    Answer answer;
    bool for_this_link;  // else a new one hears it again
  };
  void enter(State state);
  void call();  // opens the link, and says who he is
  void lost(const std::string& why);
  void refused(const std::string& why_not);
  void introduced();
  void take(const std::string& frame);
  void take(const records::VoiceMessage& message);
  void take(const records::VoiceSound& sound);
  void take_presence(const records::VoiceMessage& message);
  void take_archived(const records::VoiceMessage& message);
  ChannelSession* channel_named(const std::string& name) const;  // as messages call it
  void send(const std::string& frame);
  void ask(records::VoiceMessage message, Answer answer, bool for_this_link = false);
  void ask(records::VoiceMessage message, Done done);
  // The service signs a token, and then does what the message asks.
  void ask_signed(records::VoiceMessage message, const Access& access, Answer answer);
  void step();
  Friend* find_friend(const std::string& account) const;
  AccountId called(const std::string& name) const { return {account.issuer, name, account.domain}; }

  State state_ = State::logged_out;
  std::string server_;
  Access access_{};
  Done logged_in_;  // while he logs in for the first time
  net::Link link_;
  bool calling_ = false, known_ = false;  // there is a link; the service knows him on it
  Real due_{0};                           // when he gives up, or calls again
  int last_request_ = 0;
  std::map<int, Asked> asked_;  // not answered yet: a new link hears them again
  std::vector<std::unique_ptr<ChannelSession>> channels_;
  std::vector<std::unique_ptr<Friend>> friends_;
  Search archive_;
  std::vector<float> injected_;
  std::size_t injected_at_ = 0;
};

class AudioInput : public Object {  // the microphone, for all channels
 public:
  float volume_adjustment = 0;
  std::string device = "Default System Device";
  bool muted() const { return muted_; }
  void mute(bool muted);
  Event<const std::string&> changed;  // "Muted"

 private:
  friend class Client;
  explicit AudioInput(Client& client) : client_(client) {}
  Client& client_;
  bool muted_ = false;
};

class Client : public Object {
 public:
  Client() : input(*this) {}
  ~Client() override;
  AudioInput input;
  LoginSession& session(const AccountId& account);  // made when it is first asked for
  const std::vector<std::unique_ptr<LoginSession>>& sessions() const { return sessions_; }
  void dispatch();
  void close();  // nobody is told anything any more; inside `dispatch`, too

 private:
  friend class AudioInput;
  friend class LoginSession;
  friend class ChannelSession;
  friend class Participant;
  void later(std::function<void()> tell) { due_.push_back(std::move(tell)); }
  void speak();
  std::deque<std::function<void()>> due_;
  std::vector<std::unique_ptr<LoginSession>> sessions_;
  std::vector<std::unique_ptr<Object>> gone_;  // forgotten ones, until nobody can be at work with them
  std::unique_ptr<Microphone> microphone_;
  std::unique_ptr<VoiceCoder> coder_;
  SpeechFinder speech_;
  std::uint16_t pieces_ = 0;
};

}  // namespace voice
