#include "engine/voice/client.hpp"

#include <algorithm>

#include "engine/platform/device.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"

namespace voice {
namespace {

constexpr RealTime login_timeout = 8s, retry_delay = 1s, silence_delay = 300ms;
constexpr std::size_t position_value_count = 12;

// Positional channels have their own names.
std::string name_of(const ChannelId& channel) {
  return (channel.type == ChannelId::Type::positional ? "~" : "") + channel.name;
}
bool is_on(Connection state) { return state == Connection::connected || state == Connection::connecting; }
bool is_off(Connection state) { return state == Connection::disconnected; }

Vector3 vector_at(const std::vector<float>& numbers, std::size_t at) {
  return {numbers[at], numbers[at + 1], numbers[at + 2]};
}
float loudness(float distance, const ChannelId::Range& hearing) {
  if (distance >= hearing.audible) return 0;
  return distance <= hearing.conversational ? 1 : hearing.conversational / (distance * hearing.fade);
}

}  // namespace

// ---- participants

void Participant::set_speaking(bool now) {
  if (speaking == now) return;
  speaking = now;
  session->login.client.queue_event([self = Ref(this)] {
    if (self) self->session->on_participant_changed(*self, "SpeechDetected");
  });
}

void Participant::mute_locally(bool muted) {
  if (is_muted_locally_ == muted) return;
  is_muted_locally_ = muted;
  if (muted) set_speaking(false);
  session->login.client.queue_event([self = Ref(this)] {
    if (self) self->session->on_participant_changed(*self, "LocalMute");
  });
}

// ---- channels

ChannelSession::ChannelSession(LoginSession& login, ChannelId channel) : channel(std::move(channel)), login(login) {}

bool ChannelSession::is_active() const { return is_on(audio_) || is_on(text_); }

records::VoiceMessage ChannelSession::make_message(const char* kind) const {
  records::VoiceMessage message{.what = kind};
  message.channel = name_of(channel);
  return message;
}

void ChannelSession::set_audio_state(Connection state) {
  if (std::exchange(audio_, state) == state) return;
  on_changed(*this, "AudioState");
  login.on_channel_changed(*this);
}
void ChannelSession::set_text_state(Connection state) {
  if (std::exchange(text_, state) == state) return;
  on_changed(*this, "TextState");
  login.on_channel_changed(*this);
}

void ChannelSession::start_transmitting() {
  for (auto& other : login.channels_) other->is_transmitting_ = false;
  is_transmitting_ = true;
}

void ChannelSession::connect(bool audio, bool text, bool switch_transmission, Access access, Done done) {
  ++attempt_;
  access_ = std::move(access);
  on_connected_ = std::move(done);
  if (audio) audio_ = Connection::connecting;
  if (text) text_ = Connection::connecting;
  if (audio && switch_transmission) start_transmitting();
  if (login.is_logged_in_) join();
}

void ChannelSession::join() {
  auto message = make_message("join");
  message.sound = is_on(audio_);
  message.words = is_on(text_);
  for (auto& participant : participants_) participant->number_ = -1;  // those who are still there are announced again
  login.request_signed(std::move(message), access_, [self = Ref(this), attempt = attempt_](const auto& answer) {
    if (self && self->attempt_ == attempt) self->on_joined(answer);
  });
}

void ChannelSession::on_joined(const records::VoiceMessage& answer) {
  const auto done = std::exchange(on_connected_, {});
  if (!answer.error.empty()) {
    disconnect();
    if (done) done(answer.error);
    return;
  }
  number_ = answer.number;
  for (std::size_t i = participants_.size(); i-- > 0;)
    if (participants_[i]->number_ < 0) remove_participant(participants_[i]->account.name);
  const bool sound = is_on(audio_), words = is_on(text_);
  // In one step, so that nobody sees a state in between.
  if (sound && words) {
    audio_ = Connection::connected;
    set_text_state(Connection::connected);
  } else if (sound) {
    set_audio_state(Connection::connected);
  } else {
    set_text_state(Connection::connected);
  }
  if (done) done("");
}

void ChannelSession::disconnect() {
  if (!is_active()) return;
  ++attempt_;
  is_transmitting_ = false;
  on_connected_ = {};
  if (!is_off(audio_)) audio_ = Connection::disconnecting;
  if (!is_off(text_)) text_ = Connection::disconnecting;
  if (login.is_logged_in_) login.send(make_message("leave").bytes());
  login.client.queue_event([self = Ref(this), attempt = attempt_] {
    if (self && self->attempt_ == attempt) self->finish_disconnecting();
  });
}

// First speakers fall silent, then participants leave, then the channel is gone.
void ChannelSession::finish_disconnecting() {
  number_ = -1;
  if (!is_off(text_)) set_audio_state(Connection::disconnected);
  while (!participants_.empty()) remove_participant(participants_.back()->account.name);
  set_audio_state(Connection::disconnected);
  set_text_state(Connection::disconnected);
}

void ChannelSession::set_audio(bool enable, bool transmits, Done done) {
  auto message = make_message("sound");
  message.sound = enable;
  if (!enable) {
    is_transmitting_ = false;
    silence_participants();
    login.client.queue_event([self = Ref(this)] {
      if (self && !is_on(self->audio_)) self->set_audio_state(Connection::disconnected);
    });
    if (!is_off(audio_)) audio_ = Connection::disconnecting;
    return login.request(std::move(message), std::move(done));
  }
  if (transmits) start_transmitting();
  if (audio_ != Connection::connected) audio_ = Connection::connecting;
  login.request(std::move(message), [self = Ref(this), done](const std::string& error) {
    if (self && is_on(self->audio_))
      self->set_audio_state(error.empty() ? Connection::connected : Connection::disconnected);
    if (done) done(error);
  });
}

void ChannelSession::send_text(const std::string& text, Done done) {
  auto message = make_message("say");
  message.text = text;
  login.request(std::move(message), std::move(done));
}

void ChannelSession::search(const std::string& text, Done done) {
  auto message = make_message("history");
  message.text = text;
  history_ = {true, 0};
  on_search_changed(*this);
  login.request(std::move(message), [self = Ref(this), done](const records::VoiceMessage& answer) {
    if (self) {
      self->history_ = {false, answer.number};
      self->on_search_changed(*self);
    }
    if (done) done(answer.error);
  });
}

void ChannelSession::set_positions(Vector3 speaker, Vector3 listener, Vector3 forward, Vector3 up) {
  auto message = make_message("place");
  for (const Vector3& vector : {speaker, listener, forward, up})
    message.place.insert(message.place.end(), {vector.x, vector.y, vector.z});
  positions_ = message.place;
  if (login.is_logged_in_) login.send(message.bytes());
}

Participant* ChannelSession::find(const std::string& account) const {
  const auto found = std::ranges::find_if(participants_, [&](auto& each) { return each->account.name == account; });
  return found == participants_.end() ? nullptr : found->get();
}

void ChannelSession::add_participant(const std::string& account, int number) {
  if (auto* known_participant = find(account)) {
    known_participant->number_ = number;
    return;
  }
  auto& participant = *participants_.emplace_back(std::make_unique<Participant>());
  participant.account = login.account_named(account);
  participant.session = this;
  participant.self = participant.account == login.account;
  participant.number_ = number;
  on_participant_joined(participant);
}

void ChannelSession::remove_participant(const std::string& account) {
  const auto found = std::ranges::find_if(participants_, [&](auto& each) { return each->account.name == account; });
  if (found == participants_.end()) return;
  auto participant = std::move(*found);
  participants_.erase(found);
  if (std::exchange(participant->speaking, false)) on_participant_changed(*participant, "SpeechDetected");
  on_participant_left(*participant);
}

void ChannelSession::silence_participants() {
  for (auto& participant : participants_) participant->set_speaking(false);
}

// ---- logging in

void LoginSession::set_state(State state) {
  if (std::exchange(state_, state) != state) on_state_changed();
}

void LoginSession::login(const std::string& server, Access access, Done done) {
  server_ = server;
  access_ = std::move(access);
  on_logged_in_ = std::move(done);
  client.queue_event([self = Ref(this)] {
    if (self) {
      self->set_state(State::logging_in);
      self->connect();
    }
  });
}

void LoginSession::connect() {
  const auto colon = server_.rfind(':');
  int port = 0;
  if (colon == server_.npos || !read_value(std::string_view(server_).substr(colon + 1), port))
    return on_login_failed("There is no service at " + server_);
  has_link_ = true;
  deadline_ = now().real + login_timeout;
  link_ = net::websocket(server_.substr(0, colon), port, 5s, device::id());
  const auto in_dispatch = [self = Ref(this)](auto what) {  // everything that arrives waits for `dispatch`
    self->client.queue_event([self, what = std::move(what)] {
      if (self) what(*self);
    });
  };
  link_.on->open = [in_dispatch] {
    in_dispatch([](LoginSession& self) {
      records::VoiceMessage message{.what = "login"};
      message.account = self.account.name;
      self.request_signed(std::move(message), self.access_, [&self](const auto& answer) {
        if (answer.error.empty()) self.on_login_accepted();
        else self.on_login_failed(answer.error);
      });
    });
  };
  link_.on->data = [in_dispatch](net::Bytes frame) {
    in_dispatch([frame = std::move(frame)](LoginSession& self) { self.handle_frame(frame); });
  };
  link_.on->end = [in_dispatch](const net::End& end) {
    in_dispatch([reason = end.text](LoginSession& self) {
      self.on_link_lost(reason.empty() ? "The service can't be reached" : reason);
    });
  };
}

void LoginSession::on_login_accepted() {
  is_logged_in_ = true;
  for (auto& channel : channels_)
    if (channel->is_active()) channel->join();
  for (auto& [request, pending] : pending_requests_)
    if (!pending.is_bound_to_link) link_.send(pending.message.bytes());
  set_state(State::logged_in);
  if (const auto done = std::exchange(on_logged_in_, {})) done("");
}

void LoginSession::on_link_lost(const std::string& error) {
  has_link_ = is_logged_in_ = false;
  std::erase_if(pending_requests_, [](auto& each) { return each.second.is_bound_to_link; });
  for (auto& channel : channels_) channel->silence_participants();
  if (state_ == State::logging_in) return on_login_failed(error);
  deadline_ = now().real + retry_delay;
}

void LoginSession::on_login_failed(const std::string& error) {
  has_link_ = is_logged_in_ = false;
  link_ = {};
  deadline_ = now().real + retry_delay;
  if (state_ == State::logged_in) return;  // it was logged in before, so it tries again
  set_state(State::logged_out);
  if (const auto done = std::exchange(on_logged_in_, {})) done(error);
}

void LoginSession::step() {
  if (state_ == State::logging_in && has_link_ && now().real > deadline_) on_login_failed("The service doesn't answer");
  else if (state_ == State::logged_in && !is_logged_in_ && now().real > deadline_) connect();
  for (auto& channel : channels_)
    for (auto& participant : channel->participants_)
      if (!participant->self && now().real - participant->last_sound_at_ > silence_delay)
        participant->set_speaking(false);
}

// ---- asking, and being told

void LoginSession::send(const std::string& frame) { link_.send(frame); }

void LoginSession::request(records::VoiceMessage message, Answer answer, bool is_bound_to_link) {
  const int request = message.request = ++last_request_;
  const auto bytes = message.bytes();
  pending_requests_[request] = {std::move(message), std::move(answer), is_bound_to_link};
  if (is_logged_in_ || is_bound_to_link) send(bytes);
}
void LoginSession::request(records::VoiceMessage message, Done done) {
  request(std::move(message), [done = std::move(done)](const records::VoiceMessage& answer) {
    if (done) done(answer.error);
  });
}

void LoginSession::request_signed(records::VoiceMessage message, const Access& access, Answer answer) {
  records::VoiceMessage wish{.what = "token"};
  wish.key = access.key;
  wish.text = message.what;
  wish.account = account.name;
  wish.channel = message.channel;
  wish.time = std::chrono::duration_cast<std::chrono::seconds>(access.lifetime).count();
  request(
      std::move(wish),
      [self = Ref(this), message = std::move(message), answer = std::move(answer)](const auto& token) mutable {
        if (!token.error.empty()) return answer(token);
        message.text = token.text;
        self->request(std::move(message), std::move(answer), true);
      },
      true);
}

void LoginSession::handle_frame(const std::string& frame) {
  if (const auto sound = records::VoiceSound::read(frame)) handle_sound(*sound);
  else if (const auto message = records::VoiceMessage::read(frame)) handle_message(*message);
  else log(Level::warning, "voice: a frame that can't be read");
}

void LoginSession::handle_message(const records::VoiceMessage& message) {
  const auto& kind = message.what;
  if (kind == "answer") {
    const auto pending = pending_requests_.extract(message.request);
    if (pending && pending.mapped().answer) pending.mapped().answer(message);
  } else if (kind == "told") {
    on_direct_message(DirectMessage{account_named(message.account), message.text, message.kind});
  } else if (kind == "asked") {
    on_friend_request(account_named(message.account));
  } else if (kind == "friend") {
    if (!find_friend(message.account))
      on_friend_added(*friends_.emplace_back(std::make_unique<Friend>(Friend{account_named(message.account), {}})));
  } else if (kind == "presence") {
    handle_presence(message);
  } else if (kind == "archived") {
    handle_archived(message);
  } else if (auto* channel = channel_named(message.channel); channel && channel->is_active()) {
    channel->handle_message(message);
  }
}

void LoginSession::handle_presence(const records::VoiceMessage& message) {
  Friend* known_friend = find_friend(message.account);
  const auto status = Presence(std::clamp(message.number, 0, 5));
  if (!known_friend || (known_friend->logins.empty() && status == Presence::unavailable)) return;
  const bool is_new = known_friend->logins.empty();
  known_friend->logins = {{status, message.text}};
  on_friend_changed(*known_friend, is_new);
}

void LoginSession::handle_archived(const records::VoiceMessage& message) {
  const auto pending = pending_requests_.find(message.request);
  if (pending == pending_requests_.end()) return;
  const bool received = message.kind != "out";
  const ChatMessage words{message.account, message.text, message.channel, received, message.number, message.time};
  if (pending->second.message.what == "archive") on_found(words);
  else if (auto* channel = channel_named(message.channel)) channel->on_found(words);
}

ChannelSession* LoginSession::channel_named(const std::string& name) const {
  const auto found = std::ranges::find_if(channels_, [&](auto& each) { return name_of(each->channel) == name; });
  return found == channels_.end() ? nullptr : found->get();
}

void ChannelSession::handle_message(const records::VoiceMessage& message) {
  const auto& kind = message.what;
  if (kind == "came") add_participant(message.account, message.number);
  else if (kind == "went") {
    // Anybody may log in with this player's name, and leave again.
    if (message.account != login.account.name) remove_participant(message.account);
  } else if (kind == "said") on_message(ChatMessage{message.account, message.text, channel.name});
  else if (auto* participant = find(message.account);
           participant && kind == "place" && message.place.size() >= position_value_count)
    participant->position_ = vector_at(message.place, 0);
}

void LoginSession::handle_sound(const records::VoiceSound& sound) {
  for (auto& channel : channels_) {
    if (channel->number_ != sound.channel || channel->audio_ != Connection::connected) continue;
    for (auto& participant : channel->participants_) {
      if (participant->number_ != sound.speaker || participant->self || participant->is_muted_locally_) continue;
      if (!participant->speaker_) participant->speaker_ = std::make_unique<VoiceSpeaker>();
      if (channel->channel.type == ChannelId::Type::positional && channel->positions_)
        participant->speaker_->set_volume(
            loudness(length(participant->position_ - vector_at(*channel->positions_, 3)), channel->channel.hearing));
      participant->speaker_->add_piece(sound.number, sound.coded);
      participant->last_sound_at_ = now().real;
      return participant->set_speaking(sound.speech);
    }
  }
}

// ---- channels, friends, words to one

ChannelSession* LoginSession::find(const ChannelId& id) const {
  const auto found = std::ranges::find_if(channels_, [&](auto& each) { return each->channel == id; });
  return found == channels_.end() ? nullptr : found->get();
}
ChannelSession& LoginSession::channel(const ChannelId& id) {
  if (auto* existing = find(id)) return *existing;
  return *channels_.emplace_back(std::make_unique<ChannelSession>(*this, id));
}
void LoginSession::remove_channel(const ChannelId& id) {
  const auto found = std::ranges::find_if(channels_, [&](auto& each) { return each->channel == id; });
  if (found == channels_.end()) return;
  (*found)->disconnect();
  client.removed_.push_back(std::move(*found));
  channels_.erase(found);
}
ChannelSession* LoginSession::transmitting_channel() const {
  const auto found = std::ranges::find_if(channels_, &ChannelSession::is_transmitting_);
  return found == channels_.end() ? nullptr : found->get();
}

void LoginSession::send_direct_message(const AccountId& to, const std::string& text, const std::string& kind,
                                       Done done) {
  records::VoiceMessage message{.what = "tell"};
  message.account = to.name;
  message.text = text;
  message.kind = kind;
  request(std::move(message), std::move(done));
}

Friend* LoginSession::find_friend(const std::string& name) const {
  const auto found = std::ranges::find_if(friends_, [&](auto& each) { return each->account.name == name; });
  return found == friends_.end() ? nullptr : found->get();
}
void LoginSession::add_friend(const AccountId& friend_account, Done done) {
  records::VoiceMessage message{.what = "befriend"};
  message.account = friend_account.name;
  request(std::move(message), std::move(done));  // the service then sends `friend`
}
void LoginSession::remove_friend(const AccountId& friend_account, Done done) {
  records::VoiceMessage message{.what = "unfriend"};
  message.account = friend_account.name;
  request(std::move(message), [self = Ref(this), friend_account, done](const std::string& error) {
    const auto found =
        std::ranges::find_if(self->friends_, [&](auto& each) { return each->account == friend_account; });
    if (error.empty() && found != self->friends_.end()) {
      const auto removed_friend = std::move(*found);
      self->friends_.erase(found);
      self->on_friend_removed(*removed_friend);
    }
    if (done) done(error);
  });
}

void LoginSession::set_presence(Presence status, const std::string& text) {
  presence = {status, text};
  records::VoiceMessage message{.what = "presence"};
  message.number = int(status);
  message.text = text;
  request(std::move(message), Done());
}

void LoginSession::search(const std::string& text, Done done) {
  records::VoiceMessage message{.what = "archive"};
  message.text = text;
  archive_ = {true, 0};
  on_search_changed();
  request(std::move(message), [self = Ref(this), done](const records::VoiceMessage& answer) {
    self->archive_ = {false, answer.number};
    self->on_search_changed();
    if (done) done(answer.error);
  });
}

void LoginSession::inject_sound(const std::string& wav) {
  injected_ = wav.empty() ? std::vector<float>() : read_wav(wav, voice_rate);
  injected_position_ = 0;
}

// ---- the client

void AudioInput::mute(bool muted) {
  if (std::exchange(muted_, muted) == muted) return;
  client_.queue_event([self = Ref(this)] {
    if (self) self->on_changed("Muted");
  });
}

Client::~Client() { invalidate_refs(); }

LoginSession& Client::session(const AccountId& account) {
  for (auto& each : sessions_)
    if (each->account == account) return *each;
  return *sessions_.emplace_back(std::make_unique<LoginSession>(*this, account));
}

void Client::dispatch() {
  removed_.clear();
  for (auto& session : sessions_) session->step();
  send_voice();
  while (!events_.empty()) {
    const auto event = std::move(events_.front());
    events_.pop_front();
    event();
  }
}

void Client::close() {
  for (auto& session : sessions_) {
    session->link_ = {};
    session->state_ = LoginSession::State::logged_out;
  }
  events_.clear();
  microphone_.reset();
}

// The microphone is open only while a channel carries sound.
void Client::send_voice() {
  LoginSession* speaker = nullptr;
  bool has_sound = false;
  for (auto& session : sessions_) {
    if (session->transmitting_channel()) speaker = session.get();
    has_sound |=
        std::ranges::any_of(session->channels_, [](auto& each) { return each->audio_ == Connection::connected; });
  }
  if (!has_sound) {
    microphone_.reset();
    return coder_.reset();
  }
  if (!microphone_) {
    microphone_ = std::make_unique<Microphone>();
    coder_ = std::make_unique<VoiceCoder>();
  }
  for (VoicePiece piece; microphone_->next(piece);) {
    ChannelSession* channel = speaker ? speaker->transmitting_channel() : nullptr;
    Participant* self = channel ? channel->find(speaker->account.name) : nullptr;
    if (!self || channel->audio_ != Connection::connected || !speaker->is_logged_in_) continue;
    const bool is_speech =
        speech_.is_speech(piece);  // also while muted, to know the noise when the player is heard again
    if (input.muted_) piece.fill(0);
    const bool was_injecting = speaker->is_injecting();
    for (float& sample : piece)
      if (speaker->is_injecting()) sample += speaker->injected_[speaker->injected_position_++];
    const bool was_speaking = self->speaking, is_speaking = is_speech && !input.muted_;
    self->set_speaking(is_speaking);
    if (input.muted_ && !was_injecting && !was_speaking)
      continue;  // the first silent piece is sent, to tell the others
    speaker->send(
        records::VoiceSound{std::uint16_t(channel->number_), 0, ++sent_piece_count_, is_speaking, coder_->encode(piece)}
            .bytes());
  }
}

}  // namespace voice
