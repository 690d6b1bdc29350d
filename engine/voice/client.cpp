#include "engine/voice/client.hpp"

#include <algorithm>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"

namespace voice {
namespace {

constexpr Real patience = 8s, pause = 1s, breath = 300ms;
constexpr std::size_t place_numbers = 12;

// Positional channels have their own names.
std::string name_of(const ChannelId& channel) {
  return (channel.type == ChannelId::Type::positional ? "~" : "") + channel.name;
}
bool on(Connection state) { return state == Connection::connected || state == Connection::connecting; }
bool off(Connection state) { return state == Connection::disconnected; }

Vector3 vector_at(const std::vector<float>& numbers, std::size_t at) {
  return {numbers[at], numbers[at + 1], numbers[at + 2]};
}
float loudness(float distance, const ChannelId::Hearing& hearing) {
  if (distance >= hearing.audible) return 0;
  return distance <= hearing.conversational ? 1 : hearing.conversational / (distance * hearing.fade);
}

}  // namespace

// ---- participants

void Participant::speaks(bool now) {
  if (speaking == now) return;
  speaking = now;
  session->login.client.later([self = Ref(this)] {
    if (self) self->session->participant_changed(*self, "SpeechDetected");
  });
}

void Participant::mute_here(bool muted) {
  if (muted_here_ == muted) return;
  muted_here_ = muted;
  if (muted) speaks(false);
  session->login.client.later([self = Ref(this)] {
    if (self) self->session->participant_changed(*self, "LocalMute");
  });
}

// ---- channels

ChannelSession::ChannelSession(LoginSession& login, ChannelId channel) : channel(std::move(channel)), login(login) {}

bool ChannelSession::in_use() const { return on(audio_) || on(text_); }

records::VoiceMessage ChannelSession::about(const char* what) const {
  records::VoiceMessage message{.what = what};
  message.channel = name_of(channel);
  return message;
}

void ChannelSession::audio(Connection now) {
  if (std::exchange(audio_, now) == now) return;
  changed(*this, "AudioState");
  login.channel_changed(*this);
}
void ChannelSession::text(Connection now) {
  if (std::exchange(text_, now) == now) return;
  changed(*this, "TextState");
  login.channel_changed(*this);
}

void ChannelSession::transmit() {
  for (auto& other : login.channels_) other->transmits_ = false;
  transmits_ = true;
}

void ChannelSession::connect(bool audio, bool text, bool switch_transmission, Access access, Done done) {
  ++attempt_;
  access_ = std::move(access), connected_ = std::move(done);
  if (audio) audio_ = Connection::connecting;
  if (text) text_ = Connection::connecting;
  if (audio && switch_transmission) transmit();
  if (login.known_) join();
}

void ChannelSession::join() {
  auto message = about("join");
  message.sound = on(audio_), message.words = on(text_);
  for (auto& participant : participants_) participant->number_ = -1;  // those who are still there are announced again
  login.ask_signed(std::move(message), access_, [self = Ref(this), attempt = attempt_](const auto& answer) {
    if (self && self->attempt_ == attempt) self->joined(answer);
  });
}

void ChannelSession::joined(const records::VoiceMessage& answer) {
  const auto done = std::exchange(connected_, {});
  if (!answer.error.empty()) {
    disconnect();
    if (done) done(answer.error);
    return;
  }
  number_ = answer.number;
  for (std::size_t i = participants_.size(); i-- > 0;)
    if (participants_[i]->number_ < 0) went(participants_[i]->account.name);
  const bool sound = on(audio_), words = on(text_);
  // In one step, so that nobody sees a state in between.
  if (sound && words) audio_ = Connection::connected, text(Connection::connected);
  else if (sound) audio(Connection::connected);
  else text(Connection::connected);
  if (done) done("");
}

void ChannelSession::disconnect() {
  if (!in_use()) return;
  ++attempt_;
  transmits_ = false;
  connected_ = {};
  if (!off(audio_)) audio_ = Connection::disconnecting;
  if (!off(text_)) text_ = Connection::disconnecting;
  if (login.known_) login.send(about("leave").bytes());
  login.client.later([self = Ref(this), attempt = attempt_] {
    if (self && self->attempt_ == attempt) self->finish_disconnecting();
  });
}

// First speakers fall silent, then participants leave, then the channel is gone.
void ChannelSession::finish_disconnecting() {
  number_ = -1;
  if (!off(text_)) audio(Connection::disconnected);
  while (!participants_.empty()) went(participants_.back()->account.name);
  audio(Connection::disconnected);
  text(Connection::disconnected);
}

void ChannelSession::set_audio(bool enable, bool transmits, Done done) {
  auto message = about("sound");
  message.sound = enable;
  if (!enable) {
    transmits_ = false;
    all_silent();
    login.client.later([self = Ref(this)] {
      if (self && !on(self->audio_)) self->audio(Connection::disconnected);
    });
    if (!off(audio_)) audio_ = Connection::disconnecting;
    return login.ask(std::move(message), std::move(done));
  }
  if (transmits) transmit();
  if (audio_ != Connection::connected) audio_ = Connection::connecting;
  login.ask(std::move(message), [self = Ref(this), done](const std::string& why_not) {
    if (self && on(self->audio_)) self->audio(why_not.empty() ? Connection::connected : Connection::disconnected);
    if (done) done(why_not);
  });
}

void ChannelSession::say(const std::string& text, Done done) {
  auto message = about("say");
  message.text = text;
  login.ask(std::move(message), std::move(done));
}

void ChannelSession::search(const std::string& text, Done done) {
  auto message = about("history");
  message.text = text;
  history_ = {true, 0};
  search_changed(*this);
  login.ask(std::move(message), [self = Ref(this), done](const records::VoiceMessage& answer) {
    if (self) self->history_ = {false, answer.number}, self->search_changed(*self);
    if (done) done(answer.error);
  });
}

void ChannelSession::place(Vector3 speaker, Vector3 listener, Vector3 forward, Vector3 up) {
  auto message = about("place");
  for (const Vector3& at : {speaker, listener, forward, up})
    message.place.insert(message.place.end(), {at.x, at.y, at.z});
  place_ = message.place;
  if (login.known_) login.send(message.bytes());
}

Participant* ChannelSession::find(const std::string& account) const {
  const auto found = std::ranges::find_if(participants_, [&](auto& each) { return each->account.name == account; });
  return found == participants_.end() ? nullptr : found->get();
}

void ChannelSession::came(const std::string& account, int number) {
  if (auto* known = find(account)) return void(known->number_ = number);
  auto& participant = *participants_.emplace_back(std::make_unique<Participant>());
  participant.account = login.called(account);
  participant.session = this;
  participant.self = participant.account == login.account;
  participant.number_ = number;
  participant_came(participant);
}

void ChannelSession::went(const std::string& account) {
  const auto found = std::ranges::find_if(participants_, [&](auto& each) { return each->account.name == account; });
  if (found == participants_.end()) return;
  auto participant = std::move(*found);
  participants_.erase(found);
  if (std::exchange(participant->speaking, false)) participant_changed(*participant, "SpeechDetected");
  participant_goes(*participant);
}

void ChannelSession::all_silent() {
  for (auto& participant : participants_) participant->speaks(false);
}

// ---- logging in

void LoginSession::enter(State state) {
  if (std::exchange(state_, state) != state) state_changed();
}

void LoginSession::login(const std::string& server, Access access, Done done) {
  server_ = server, access_ = std::move(access), logged_in_ = std::move(done);
  client.later([self = Ref(this)] {
    if (self) self->enter(State::logging_in), self->call();
  });
}

void LoginSession::call() {
  const auto colon = server_.rfind(':');
  int port = 0;
  if (colon == server_.npos || !read_value(std::string_view(server_).substr(colon + 1), port))
    return refused("There is no service at " + server_);
  calling_ = true;
  due_ = now().real + patience;
  link_ = net::websocket(server_.substr(0, colon), port, "/", 5s);
  const auto in_dispatch = [self = Ref(this)](auto what) {  // everything that arrives waits for `dispatch`
    self->client.later([self, what = std::move(what)] {
      if (self) what(*self);
    });
  };
  link_.on->open = [in_dispatch] {
    in_dispatch([](LoginSession& self) {
      records::VoiceMessage message{.what = "login"};
      message.account = self.account.name;
      self.ask_signed(std::move(message), self.access_, [&self](const auto& answer) {
        if (answer.error.empty()) self.introduced();
        else self.refused(answer.error);
      });
    });
  };
  link_.on->data = [in_dispatch](net::Bytes frame) {
    in_dispatch([frame = std::move(frame)](LoginSession& self) { self.take(frame); });
  };
  link_.on->end = [in_dispatch](const net::End& end) {
    in_dispatch(
        [why = end.text](LoginSession& self) { self.lost(why.empty() ? "The service can't be reached" : why); });
  };
}

void LoginSession::introduced() {
  known_ = true;
  for (auto& channel : channels_)
    if (channel->in_use()) channel->join();
  for (auto& [request, asked] : asked_)
    if (!asked.for_this_link) link_.send(asked.message.bytes());
  enter(State::logged_in);
  if (const auto done = std::exchange(logged_in_, {})) done("");
}

void LoginSession::lost(const std::string& why) {
  calling_ = known_ = false;
  std::erase_if(asked_, [](auto& each) { return each.second.for_this_link; });
  for (auto& channel : channels_) channel->all_silent();
  if (state_ == State::logging_in) return refused(why);
  due_ = now().real + pause;
}

void LoginSession::refused(const std::string& why_not) {
  calling_ = known_ = false;
  link_ = {};
  due_ = now().real + pause;
  if (state_ == State::logged_in) return;  // it was logged in before, so it tries again
  enter(State::logged_out);
  if (const auto done = std::exchange(logged_in_, {})) done(why_not);
}

void LoginSession::step() {
  if (state_ == State::logging_in && calling_ && now().real > due_) refused("The service doesn't answer");
  else if (state_ == State::logged_in && !known_ && now().real > due_) call();
  for (auto& channel : channels_)
    for (auto& participant : channel->participants_)
      if (!participant->self && now().real - participant->last_heard_ > breath) participant->speaks(false);
}

// ---- asking, and being told

void LoginSession::send(const std::string& frame) { link_.send(frame); }

void LoginSession::ask(records::VoiceMessage message, Answer answer, bool for_this_link) {
  const int request = message.request = ++last_request_;
  const auto bytes = message.bytes();
  asked_[request] = {std::move(message), std::move(answer), for_this_link};
  if (known_ || for_this_link) send(bytes);
}
void LoginSession::ask(records::VoiceMessage message, Done done) {
  ask(std::move(message), [done = std::move(done)](const records::VoiceMessage& answer) {
    if (done) done(answer.error);
  });
}

void LoginSession::ask_signed(records::VoiceMessage message, const Access& access, Answer answer) {
  records::VoiceMessage wish{.what = "token"};
  wish.key = access.key, wish.text = message.what, wish.account = account.name, wish.channel = message.channel;
  wish.time = std::chrono::duration_cast<std::chrono::seconds>(access.lifetime).count();
  ask(
      std::move(wish),
      [self = Ref(this), message = std::move(message), answer = std::move(answer)](const auto& token) mutable {
        if (!token.error.empty()) return answer(token);
        message.text = token.text;
        self->ask(std::move(message), std::move(answer), true);
      },
      true);
}

void LoginSession::take(const std::string& frame) {
  if (const auto sound = records::VoiceSound::read(frame)) take(*sound);
  else if (const auto message = records::VoiceMessage::read(frame)) take(*message);
  else log(Level::warning, "voice: a frame that can't be read");
}

void LoginSession::take(const records::VoiceMessage& message) {
  const auto& what = message.what;
  if (what == "answer") {
    const auto asked = asked_.extract(message.request);
    if (asked && asked.mapped().answer) asked.mapped().answer(message);
  } else if (what == "told") {
    told(Directed{called(message.account), message.text, message.kind});
  } else if (what == "asked") {
    friendship_asked(called(message.account));
  } else if (what == "friend") {
    if (!find_friend(message.account))
      friend_came(*friends_.emplace_back(std::make_unique<Friend>(Friend{called(message.account), {}})));
  } else if (what == "presence") {
    take_presence(message);
  } else if (what == "archived") {
    take_archived(message);
  } else if (auto* channel = channel_named(message.channel); channel && channel->in_use()) {
    channel->take(message);
  }
}

void LoginSession::take_presence(const records::VoiceMessage& message) {
  Friend* known = find_friend(message.account);
  const auto status = Presence(std::clamp(message.number, 0, 5));
  if (!known || (known->places.empty() && status == Presence::unavailable)) return;
  const bool appears = known->places.empty();
  known->places = {{status, message.text}};
  friend_changed(*known, appears);
}

void LoginSession::take_archived(const records::VoiceMessage& message) {
  const auto asked = asked_.find(message.request);
  if (asked == asked_.end()) return;
  const bool received = message.kind != "out";
  const Words words{message.account, message.text, message.channel, received, message.number, message.time};
  if (asked->second.message.what == "archive") found(words);
  else if (auto* channel = channel_named(message.channel)) channel->found(words);
}

ChannelSession* LoginSession::channel_named(const std::string& name) const {
  const auto at = std::ranges::find_if(channels_, [&](auto& each) { return name_of(each->channel) == name; });
  return at == channels_.end() ? nullptr : at->get();
}

void ChannelSession::take(const records::VoiceMessage& message) {
  const auto& what = message.what;
  if (what == "came") came(message.account, message.number);
  else if (what == "went") went(message.account);
  else if (what == "said") said(Words{message.account, message.text, channel.name});
  else if (auto* who = find(message.account); who && what == "place" && message.place.size() >= place_numbers)
    who->place_ = vector_at(message.place, 0);
}

void LoginSession::take(const records::VoiceSound& sound) {
  for (auto& channel : channels_) {
    if (channel->number_ != sound.channel || channel->audio_ != Connection::connected) continue;
    for (auto& who : channel->participants_) {
      if (who->number_ != sound.speaker || who->self || who->muted_here_) continue;
      if (!who->voice_) who->voice_ = std::make_unique<VoiceSpeaker>();
      if (channel->channel.type == ChannelId::Type::positional && channel->place_)
        who->voice_->volume(loudness(length(who->place_ - vector_at(*channel->place_, 3)), channel->channel.hearing));
      who->voice_->hear(sound.number, sound.coded);
      who->last_heard_ = now().real;
      return who->speaks(sound.speech);
    }
  }
}

// ---- channels, friends, words to one

ChannelSession* LoginSession::find(const ChannelId& id) const {
  const auto found = std::ranges::find_if(channels_, [&](auto& each) { return each->channel == id; });
  return found == channels_.end() ? nullptr : found->get();
}
ChannelSession& LoginSession::channel(const ChannelId& id) {
  if (auto* known = find(id)) return *known;
  return *channels_.emplace_back(std::make_unique<ChannelSession>(*this, id));
}
void LoginSession::forget(const ChannelId& id) {
  const auto found = std::ranges::find_if(channels_, [&](auto& each) { return each->channel == id; });
  if (found == channels_.end()) return;
  (*found)->disconnect();
  client.gone_.push_back(std::move(*found));
  channels_.erase(found);
}
ChannelSession* LoginSession::transmitting() const {
  const auto found = std::ranges::find_if(channels_, &ChannelSession::transmits_);
  return found == channels_.end() ? nullptr : found->get();
}

void LoginSession::tell(const AccountId& to, const std::string& text, const std::string& kind, Done done) {
  records::VoiceMessage message{.what = "tell"};
  message.account = to.name, message.text = text, message.kind = kind;
  ask(std::move(message), std::move(done));
}

Friend* LoginSession::find_friend(const std::string& name) const {
  const auto found = std::ranges::find_if(friends_, [&](auto& each) { return each->account.name == name; });
  return found == friends_.end() ? nullptr : found->get();
}
void LoginSession::befriend(const AccountId& whom, Done done) {
  records::VoiceMessage message{.what = "befriend"};
  message.account = whom.name;
  ask(std::move(message), std::move(done));  // the service then sends `friend`
}
void LoginSession::unfriend(const AccountId& whom, Done done) {
  records::VoiceMessage message{.what = "unfriend"};
  message.account = whom.name;
  ask(std::move(message), [self = Ref(this), whom, done](const std::string& why_not) {
    const auto found = std::ranges::find_if(self->friends_, [&](auto& each) { return each->account == whom; });
    if (why_not.empty() && found != self->friends_.end()) {
      const auto gone = std::move(*found);
      self->friends_.erase(found);
      self->friend_goes(*gone);
    }
    if (done) done(why_not);
  });
}

void LoginSession::show_presence(Presence status, const std::string& text) {
  presence = {status, text};
  records::VoiceMessage message{.what = "presence"};
  message.number = int(status), message.text = text;
  ask(std::move(message), Done());
}

void LoginSession::search(const std::string& text, Done done) {
  records::VoiceMessage message{.what = "archive"};
  message.text = text;
  archive_ = {true, 0};
  search_changed();
  ask(std::move(message), [self = Ref(this), done](const records::VoiceMessage& answer) {
    self->archive_ = {false, answer.number};
    self->search_changed();
    if (done) done(answer.error);
  });
}

void LoginSession::inject(const std::string& wav) {
  injected_ = wav.empty() ? std::vector<float>() : read_wav(wav, voice_rate);
  injected_at_ = 0;
}

// ---- the client

void AudioInput::mute(bool muted) {
  if (std::exchange(muted_, muted) == muted) return;
  client_.later([self = Ref(this)] {
    if (self) self->changed("Muted");
  });
}

Client::~Client() { retire(); }

LoginSession& Client::session(const AccountId& account) {
  for (auto& each : sessions_)
    if (each->account == account) return *each;
  return *sessions_.emplace_back(std::make_unique<LoginSession>(*this, account));
}

void Client::dispatch() {
  gone_.clear();
  for (auto& session : sessions_) session->step();
  speak();
  while (!due_.empty()) {
    const auto tell = std::move(due_.front());
    due_.pop_front();
    tell();
  }
}

void Client::close() {
  for (auto& session : sessions_) session->link_ = {}, session->state_ = LoginSession::State::logged_out;
  due_.clear();
  microphone_.reset();
}

// The microphone is open only while a channel carries sound.
void Client::speak() {
  LoginSession* speaker = nullptr;
  bool carries = false;
  for (auto& session : sessions_) {
    if (session->transmitting()) speaker = session.get();
    carries |=
        std::ranges::any_of(session->channels_, [](auto& each) { return each->audio_ == Connection::connected; });
  }
  if (!carries) return microphone_.reset(), coder_.reset();
  if (!microphone_) microphone_ = std::make_unique<Microphone>(), coder_ = std::make_unique<VoiceCoder>();
  for (VoicePiece piece; microphone_->next(piece);) {
    ChannelSession* channel = speaker ? speaker->transmitting() : nullptr;
    Participant* self = channel ? channel->find(speaker->account.name) : nullptr;
    if (!self || channel->audio_ != Connection::connected || !speaker->known_) continue;
    const bool talks = speech_.speaks(piece);  // also while muted, to know the noise when the player is heard again
    if (input.muted_) piece.fill(0);
    const bool injects = speaker->injecting();
    for (float& sample : piece)
      if (speaker->injecting()) sample += speaker->injected_[speaker->injected_at_++];
    const bool spoke = self->speaking, speaks = talks && !input.muted_;
    self->speaks(speaks);
    if (input.muted_ && !injects && !spoke) continue;  // the first silent piece is sent, to tell the others
    speaker->send(
        records::VoiceSound{std::uint16_t(channel->number_), 0, ++pieces_, speaks, coder_->code(piece)}.bytes());
  }
}

}  // namespace voice
