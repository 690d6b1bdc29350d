/*
 * Keeps a list of the sounds that should be heard and a log of those requested, but outputs
 * nothing itself. A request adds an entry through start_sound; the entry leaves when it is
 * stopped, has faded out or has lasted its length by the real clock. Whoever makes the sound polls
 * playing() and effective_volume(). This state has no lock, unlike the streams, whose samples are
 * pushed on one side and mixed in on the other under a mutex.
 */
#include "engine/audio/audio.hpp"

#include <algorithm>
#include <cstring>
#include <map>

#include "engine/runtime/statics.hpp"
#include "engine/runtime/time.hpp"
#include "engine/storage/files.hpp"

namespace rt {

double sound_seconds(const Sound& sound) {
  static std::map<std::string, double> lengths;
  // The 0 goes in first and is replaced only on success, so a missing file is looked for once and
  // then stays at 0.
  auto [found, is_new] = lengths.try_emplace(sound.name, 0);
  if (!is_new || !sound) return found->second;
  auto bytes = read_whole_file(installed_path("assets/sounds/" + sound.name + ".ogg"));
  if (!bytes || bytes->size() < 60) return 0;
  // The first page contains the sample rate; the last one counts all samples up to its end.
  std::uint32_t rate = 0;
  std::uint64_t samples = 0;
  if (auto head = bytes->find("\x01vorbis"); head != bytes->npos) std::memcpy(&rate, bytes->data() + head + 12, 4);
  // An Ogg page holds its sample position in 8 bytes, after the first 6. 88200 samples at a rate
  // of 44100 give 2 seconds.
  if (auto last = bytes->rfind("OggS"); last != bytes->npos && last + 14 < bytes->size())
    std::memcpy(&samples, bytes->data() + last + 6, 8);
  return found->second = rate ? double(samples) / rate : 0;
}

namespace audio {

namespace {
struct State {
  std::vector<PlayingSound> playing;
  std::vector<PlayedSound> played_sounds;
  float master_volume = 1, duck = 1;
  int last_id = 0;
};
State& state = initially();

void remove_ended() {
  const double time = now().real_seconds();
  // A fade alone decides when its sound goes, looping or not. Otherwise a loop stays until it is
  // stopped, and a sound without a file, having length 0, goes at the next call.
  std::erase_if(state.playing, [&](const PlayingSound& p) {
    return p.fade_started_at >= 0 ? time >= p.fade_started_at + p.fade_seconds
                                  : !p.loop && time >= p.started_at + sound_seconds(p.sound);
  });
}

int start_sound(const Sound& sound, float volume, bool loop, bool music) {
  remove_ended();  // without a device nothing else does
  // Dropping half at once keeps the costly shift rare: a call that finds 20000 entries leaves
  // 10001, its own included.
  if (state.played_sounds.size() >= 20'000)
    state.played_sounds.erase(state.played_sounds.begin(), state.played_sounds.begin() + 10'000);
  state.played_sounds.push_back({now().real_seconds(), sound.name, music});
  if (sound) state.playing.push_back({++state.last_id, sound, volume, loop, music, now().real_seconds()});
  return state.last_id;
}
}  // namespace

int play(const Sound& sound, bool loop, float volume) { return start_sound(sound, volume, loop, false); }
int play_music(const Sound& sound, float volume, bool loop) {
  remove_ended();
  // A piece that is fading out doesn't count as playing, so asking for it again adds a second
  // entry beside it. A different piece isn't stopped here.
  for (PlayingSound& p : state.playing)
    if (p.music && p.sound == sound && p.fade_started_at < 0) {
      p.volume = volume;
      p.loop = loop;
      return p.id;
    }
  return start_sound(sound, volume, loop, true);
}

void stop(int id) {
  std::erase_if(state.playing, [&](const PlayingSound& p) { return p.id == id; });
}
void stop(const Sound& sound) {
  std::erase_if(state.playing, [&](const PlayingSound& p) { return !p.music && p.sound == sound; });
}
void stop_effects() {
  std::erase_if(state.playing, [](const PlayingSound& p) { return !p.music; });
}
void stop_music(double fade_seconds) {
  // Without a fade all music goes now, so the loop finds none and never stores a length of 0, by
  // which the speakers would divide. A piece already fading keeps its first end time.
  if (fade_seconds <= 0) std::erase_if(state.playing, &PlayingSound::music);
  for (PlayingSound& p : state.playing)
    if (p.music && p.fade_started_at < 0) {
      p.fade_started_at = now().real_seconds();
      p.fade_seconds = fade_seconds;
    }
}

void set_master_volume(float volume) { state.master_volume = std::clamp(volume, 0.f, 1.f); }
void duck(float volume) { state.duck = std::clamp(volume, 0.f, 1.f); }
float duck_volume() { return state.duck; }
float effective_volume() { return state.master_volume * state.duck; }

const std::vector<PlayingSound>& playing() {
  remove_ended();
  return state.playing;
}
const std::vector<PlayedSound>& played_sounds() { return state.played_sounds; }

// ---- streams; the mixer may run on its own thread

void Stream::push(std::span<const float> samples) {
  constexpr std::size_t max_buffered = sample_rate / 10;
  std::lock_guard lock(mutex_);
  buffer_.insert(buffer_.end(), samples.begin(), samples.end());
  // The newest 4410 samples stay, a tenth of a second. With 4000 buffered and 1000 pushed, the
  // oldest 590 go.
  if (buffer_.size() > max_buffered) buffer_.erase(buffer_.begin(), buffer_.end() - max_buffered);
}

void Stream::mix_into(std::span<float> stereo) {
  constexpr std::size_t min_buffered = sample_rate / 25;
  constexpr float step = 100.f / sample_rate;
  std::lock_guard lock(mutex_);
  // Playing waits for 1764 samples, 40 milliseconds. Running empty clears the flag, so the wait
  // begins again instead of each small arrival crackling.
  is_started_ = is_started_ || buffer_.size() >= min_buffered;
  for (std::size_t i = 0; is_started_ && i + 1 < stereo.size(); i += 2) {
    if (buffer_.empty()) {
      is_started_ = false;
      break;
    }
    current_volume_ += std::clamp(volume - current_volume_, -step, step);
    const float sample = buffer_.front() * current_volume_;
    buffer_.pop_front();
    stereo[i] += sample;
    stereo[i + 1] += sample;
  }
}

namespace {
struct Streams {
  std::mutex mutex;
  std::vector<std::weak_ptr<Stream>> all;
};
Streams& stream_list() {
  static Streams list;
  return list;
}
}  // namespace

std::shared_ptr<Stream> open_stream() {
  auto made = std::make_shared<Stream>();
  std::lock_guard lock(stream_list().mutex);
  stream_list().all.push_back(made);
  return made;
}
std::vector<std::shared_ptr<Stream>> streams() {
  auto& list = stream_list();
  std::lock_guard lock(list.mutex);
  std::erase_if(list.all, [](auto& each) { return each.expired(); });
  std::vector<std::shared_ptr<Stream>> found;
  // The last owner may let go after the clean-up above, so lock() can still fail. The result keeps
  // its streams alive while they are mixed.
  for (auto& each : list.all)
    if (auto alive = each.lock()) found.push_back(std::move(alive));
  return found;
}

}  // namespace audio
}  // namespace rt
