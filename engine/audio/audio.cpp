#include "engine/audio/audio.hpp"

#include <algorithm>
#include <cstring>
#include <map>

#include "engine/runtime/statics.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"

namespace rt {

double sound_seconds(const Sound& sound) {
  static std::map<std::string, double> known;
  auto [found, fresh] = known.try_emplace(sound.name, 0);
  if (!fresh || !sound) return found->second;
  auto bytes = read_whole_file(shipped("assets/sounds/" + sound.name + ".ogg"));
  if (!bytes || bytes->size() < 60) return 0;
  // The first page contains the sample rate; the last one counts all samples up to its end.
  std::uint32_t rate = 0;
  std::uint64_t samples = 0;
  if (auto head = bytes->find("\x01vorbis"); head != bytes->npos) std::memcpy(&rate, bytes->data() + head + 12, 4);
  if (auto last = bytes->rfind("OggS"); last != bytes->npos && last + 14 < bytes->size())
    std::memcpy(&samples, bytes->data() + last + 6, 8);
  return found->second = rate ? double(samples) / rate : 0;
}

namespace audio {

namespace {
struct State {
  std::vector<Playing> playing;
  std::vector<Note> notes;
  float master = 1, duck = 1;
  int last_id = 0;
};
State& state = initially();

double real_now() { return std::chrono::duration<double>(now().real).count(); }

void forget_ended() {
  const double time = real_now();
  std::erase_if(state.playing, [&](const Playing& p) {
    return p.fades_at >= 0 ? time >= p.fades_at + p.fade : !p.loop && time >= p.since + sound_seconds(p.sound);
  });
}

int begin(const Sound& sound, float volume, bool loop, bool music, bool keeps) {
  forget_ended();  // without a device nothing else does
  if (state.notes.size() >= 20'000) state.notes.erase(state.notes.begin(), state.notes.begin() + 10'000);
  state.notes.push_back({real_now(), sound.name, music});
  if (sound) state.playing.push_back({++state.last_id, sound, volume, loop, music, keeps, real_now()});
  return state.last_id;
}

struct Room : Object {
  void end_scene_music() {
    std::erase_if(state.playing, [](const Playing& p) { return p.music && !p.keeps; });
  }
};
}  // namespace

int play(const Sound& sound, bool loop, float volume) { return begin(sound, volume, loop, false, false); }
int play_music(const Sound& sound, float volume, bool loop, bool keeps) {
  forget_ended();
  for (Playing& p : state.playing)
    if (p.music && p.sound == sound && p.fades_at < 0) {
      p.volume = volume, p.loop = loop, p.keeps = keeps;
      return p.id;
    }
  return begin(sound, volume, loop, true, keeps);
}

void stop(int id) {
  std::erase_if(state.playing, [&](const Playing& p) { return p.id == id; });
}
void stop(const Sound& sound) {
  std::erase_if(state.playing, [&](const Playing& p) { return !p.music && p.sound == sound; });
}
void stop_effects() {
  std::erase_if(state.playing, [](const Playing& p) { return !p.music; });
}
void drop_music() { std::erase_if(state.playing, &Playing::music); }

void stop_music(double fade_seconds) {
  if (fade_seconds <= 0) return drop_music();
  for (Playing& p : state.playing)
    if (p.music && p.fades_at < 0) p.fades_at = real_now(), p.fade = fade_seconds;
}

void master_volume(float volume) { state.master = std::clamp(volume, 0.f, 1.f); }
void duck(float volume) { state.duck = std::clamp(volume, 0.f, 1.f); }
float ducked() { return state.duck; }
float heard_volume() { return state.master * state.duck; }

const std::vector<Playing>& playing() { return forget_ended(), state.playing; }
const std::vector<Note>& notes() { return state.notes; }

// ---- streams; the mixer may run on its own thread

void Stream::push(std::span<const float> samples) {
  constexpr std::size_t most = sample_rate / 10;
  std::lock_guard lock(changing_);
  waiting_.insert(waiting_.end(), samples.begin(), samples.end());
  if (waiting_.size() > most) waiting_.erase(waiting_.begin(), waiting_.end() - most);
}

void Stream::add_to(std::span<float> both_sides) {
  constexpr std::size_t in_hand = sample_rate / 25;
  constexpr float step = 100.f / sample_rate;
  std::lock_guard lock(changing_);
  begun_ = begun_ || waiting_.size() >= in_hand;
  for (std::size_t i = 0; begun_ && i + 1 < both_sides.size(); i += 2) {
    if (waiting_.empty()) {
      begun_ = false;
      break;
    }
    heard_ += std::clamp(volume - heard_, -step, step);
    const float sample = waiting_.front() * heard_;
    waiting_.pop_front();
    both_sides[i] += sample, both_sides[i + 1] += sample;
  }
}

namespace {
struct Streams {
  std::mutex changing;
  std::vector<std::weak_ptr<Stream>> all;
};
Streams& open_streams() {
  static Streams open;
  return open;
}
}  // namespace

std::shared_ptr<Stream> stream() {
  auto made = std::make_shared<Stream>();
  std::lock_guard lock(open_streams().changing);
  open_streams().all.push_back(made);
  return made;
}
std::vector<std::shared_ptr<Stream>> streams() {
  auto& open = open_streams();
  std::lock_guard lock(open.changing);
  std::erase_if(open.all, [](auto& each) { return each.expired(); });
  std::vector<std::shared_ptr<Stream>> found;
  for (auto& each : open.all)
    if (auto held = each.lock()) found.push_back(std::move(held));
  return found;
}

static const bool joined = World::with_each([](World& world) {
  static Room room;
  world.scene_loaded += {&room, &Room::end_scene_music};
});

}  // namespace audio
}  // namespace rt
