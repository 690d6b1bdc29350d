// A player's side of the voice service. It logs in, joins channels for text and sound, speaks in one of them, and knows
// who is there.
//    client.session(account).login(server, access, [](const std::string& why_not) { ... });
// Everything from the service is reported inside `dispatch`, once per frame. If a listener throws, `dispatch` throws,
// and the rest follows in the next frame.
// A lost link isn't reported: everybody falls silent, the client reconnects once a second, and the channels stay.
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

using Done = std::function<void(const std::string& error)>;  // empty: success

struct AccountId {
  std::string issuer, name, domain;
  bool operator==(const AccountId&) const = default;
  std::string text() const { return issuer + "." + name + "@" + domain; }
};

struct ChannelId {
  enum class Type { non_positional, positional } type = Type::non_positional;
  std::string issuer, name, domain;
  struct Range {
    // A voice fades from `conversational` on, and is gone at `audible`.
    float audible = 32, conversational = 1, fade = 1;
    bool operator==(const Range&) const = default;
  } hearing = {};
  bool operator==(const ChannelId&) const = default;
};

struct Access {     // the service signs a token for these; the game has no key of its own
  std::string key;  // which of the service's keys
  RealTime lifetime;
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
  bool is_muted_locally() const { return is_muted_locally_; }
  void mute_locally(bool muted);  // for this player only, and at once

 private:
  friend class ChannelSession;
  friend class LoginSession;
  friend class Client;
  void set_speaking(bool now);
  bool is_muted_locally_ = false;
  int number_ = 0;
  RealTime last_sound_at_{0};
  Vector3 position_;
  std::unique_ptr<VoiceSpeaker> speaker_;
};

struct ChatMessage {  // said in a channel, or found in a history
  std::string account, text;
  std::string channel;  // empty: a direct message
  bool received = true;
  int number = 0;
  std::int64_t time = 0;
};

// A search in old messages, and what it has found when it is done.
struct SearchState {
  bool is_running = false;
  int found = 0;
};

class ChannelSession : public Object {
 public:
  ChannelSession(LoginSession& login, ChannelId channel);
  const ChannelId channel;
  LoginSession& login;
  Connection audio() const { return audio_; }
  Connection text() const { return text_; }
  bool is_transmitting() const { return is_transmitting_; }  // the player speaks here, from the moment when it connects
  bool is_active() const;                                    // connected, or connecting
  const std::vector<std::unique_ptr<Participant>>& participants() const { return participants_; }
  const SearchState& history() const { return history_; }

  void connect(bool audio, bool text, bool switch_transmission, Access access, Done done);
  void disconnect();                                   // complete at the next dispatch
  void set_audio(bool on, bool transmits, Done done);  // text goes on either way
  void send_text(const std::string& text, Done done);
  void search(const std::string& text, Done done);
  void set_positions(Vector3 speaker, Vector3 listener, Vector3 forward, Vector3 up);

  Event<ChannelSession&, const std::string&> on_changed;  // "AudioState", "TextState"
  Event<Participant&> on_participant_joined, on_participant_left;
  Event<Participant&, const std::string&> on_participant_changed;  // "SpeechDetected", "LocalMute"
  Event<const ChatMessage&> on_message, on_found;
  Event<ChannelSession&> on_search_changed;

 private:
  friend class Client;
  friend class LoginSession;
  friend class Participant;
  void set_audio_state(Connection state);
  void set_text_state(Connection state);
  void join();  // also after a lost link
  void on_joined(const records::VoiceMessage& answer);
  void finish_disconnecting();
  void add_participant(const std::string& account, int number);
  void remove_participant(const std::string& account);
  void handle_message(const records::VoiceMessage& message);
  void silence_participants();
  void start_transmitting();
  Participant* find(const std::string& account) const;
  records::VoiceMessage make_message(const char* kind) const;
  Connection audio_ = Connection::disconnected, text_ = Connection::disconnected;
  bool is_transmitting_ = false;
  int attempt_ = 0;  // of connecting; answers to an earlier one are ignored
  int number_ = -1;
  Access access_{};
  Done on_connected_;  // set during the first connection
  std::vector<std::unique_ptr<Participant>> participants_;
  SearchState history_;
  std::optional<std::vector<float>> positions_;
};

struct Friend {  // somebody whose presence the player sees, for each place where they are logged in
  struct LoginPresence {
    Presence presence = Presence::available;
    std::string text;
  };
  AccountId account;
  std::vector<LoginPresence> logins;
};

struct DirectMessage {  // from one player to another
  AccountId from;
  std::string text;
  std::string kind;  // empty: a text. Otherwise `text` is for the game
};

class LoginSession : public Object {
 public:
  enum class State { logged_out, logging_in, logged_in, logging_out };
  LoginSession(Client& client, AccountId account) : account(std::move(account)), client(client) {}
  const AccountId account;
  Client& client;
  State state() const { return state_; }

  void login(const std::string& server, Access access, Done done);  // "host:port"
  ChannelSession& channel(const ChannelId& id);                     // created when it is first requested
  ChannelSession* find(const ChannelId& id) const;
  const std::vector<std::unique_ptr<ChannelSession>>& channels() const { return channels_; }
  void remove_channel(const ChannelId& id);
  ChannelSession* transmitting_channel() const;

  void send_direct_message(const AccountId& to, const std::string& text, const std::string& kind, Done done);
  const std::vector<std::unique_ptr<Friend>>& friends() const { return friends_; }
  void add_friend(const AccountId& account, Done done);
  void remove_friend(const AccountId& account, Done done);
  Friend::LoginPresence presence;
  void set_presence(Presence presence, const std::string& text);
  const SearchState& archive() const { return archive_; }
  void search(const std::string& text, Done done);

  void inject_sound(const std::string& wav);  // mixes it into what the player says; empty: stops that
  bool is_injecting() const { return injected_position_ < injected_.size(); }

  Event<> on_state_changed;
  Event<ChannelSession&> on_channel_changed;
  Event<const DirectMessage&> on_direct_message;
  Event<Friend&> on_friend_added, on_friend_removed;
  Event<Friend&, bool> on_friend_changed;  // true: has just appeared at a place
  Event<const AccountId&> on_friend_request;
  Event<const ChatMessage&> on_found;
  Event<> on_search_changed;

 private:
  friend class Client;
  friend class ChannelSession;
  using Answer = std::function<void(const records::VoiceMessage&)>;
  struct PendingRequest {
    records::VoiceMessage message;
    Answer answer;
    bool is_bound_to_link;  // otherwise it is repeated on a new one
  };
  void set_state(State state);
  void connect();  // opens the link and logs in
  void on_link_lost(const std::string& error);
  void on_login_failed(const std::string& error);
  void on_login_accepted();
  void handle_frame(const std::string& frame);
  void handle_message(const records::VoiceMessage& message);
  void handle_sound(const records::VoiceSound& sound);
  void handle_presence(const records::VoiceMessage& message);
  void handle_archived(const records::VoiceMessage& message);
  ChannelSession* channel_named(const std::string& name) const;  // by its name in messages
  void send(const std::string& frame);
  void request(records::VoiceMessage message, Answer answer, bool is_bound_to_link = false);
  void request(records::VoiceMessage message, Done done);
  // Gets a signed token from the service, and then sends the message with it.
  void request_signed(records::VoiceMessage message, const Access& access, Answer answer);
  void step();
  Friend* find_friend(const std::string& account) const;
  AccountId account_named(const std::string& name) const { return {account.issuer, name, account.domain}; }

  State state_ = State::logged_out;
  std::string server_;
  Access access_{};
  Done on_logged_in_;  // set during the first login
  net::Link link_;
  bool has_link_ = false, is_logged_in_ = false;  // there is a link; the service has accepted the login on it
  RealTime deadline_{0};                          // when to give up, or to reconnect
  int last_request_ = 0;
  std::map<int, PendingRequest> pending_requests_;  // unanswered requests, which are repeated on a new link
  std::vector<std::unique_ptr<ChannelSession>> channels_;
  std::vector<std::unique_ptr<Friend>> friends_;
  SearchState archive_;
  std::vector<float> injected_;
  std::size_t injected_position_ = 0;
};

class AudioInput : public Object {  // the microphone, for all channels
 public:
  float volume_adjustment = 0;
  std::string device = "Default System Device";
  bool muted() const { return muted_; }
  void mute(bool muted);
  Event<const std::string&> on_changed;  // "Muted"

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
  LoginSession& session(const AccountId& account);  // created when it is first requested
  const std::vector<std::unique_ptr<LoginSession>>& sessions() const { return sessions_; }
  void dispatch();
  void close();  // ends all events, even when called inside `dispatch`

 private:
  friend class AudioInput;
  friend class LoginSession;
  friend class ChannelSession;
  friend class Participant;
  void queue_event(std::function<void()> event) { events_.push_back(std::move(event)); }
  void send_voice();
  std::deque<std::function<void()>> events_;
  std::vector<std::unique_ptr<LoginSession>> sessions_;
  std::vector<std::unique_ptr<Object>> removed_;  // removed ones, until nobody can be using them
  std::unique_ptr<Microphone> microphone_;
  std::unique_ptr<VoiceCoder> coder_;
  SpeechDetector speech_;
  std::uint16_t sent_piece_count_ = 0;
};

}  // namespace voice
