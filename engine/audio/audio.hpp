// Sounds. Without a device, nothing is heard but everything is noted.
#pragma once
#include <atomic>
#include <deque>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace rt {

struct Sound {  // "crowdSound1" is assets/sounds/crowdSound1.ogg; an empty or missing one is silent
  std::string name;
  explicit operator bool() const { return !name.empty(); }
  bool operator==(const Sound&) const = default;
};
inline bool read_value(std::string_view text, Sound& value) {
  value.name = text;
  return true;
}
double sound_seconds(const Sound& sound);  // 0 if there is no such file

namespace audio {

int play(const Sound& sound, bool loop = false, float volume = 1);  // an effect; returns its id
// A piece that is already playing goes on, at the new volume.
int play_music(const Sound& sound, float volume = 1, bool loop = true);
void stop(int id);
void stop(const Sound& sound);  // every playing instance of an effect
void stop_effects();
void stop_music(double fade_seconds = 0);  // in real time

// Two volumes that multiply: the player's setting, and one that is lowered while somebody speaks.
void set_master_volume(float volume);
void duck(float volume);
float duck_volume();       // the second one
float effective_volume();  // both multiplied

struct PlayingSound {
  int id;
  Sound sound;
  float volume;
  bool loop, music;
  double started_at;  // real seconds
  double fade_started_at = -1, fade_seconds = 0;
};
const std::vector<PlayingSound>& playing();  // what is playing, or would be if there were a device
struct PlayedSound {
  double time;
  std::string sound;
  bool music;
};
const std::vector<PlayedSound>&
played_sounds();  // what was played in this world, at least the last 10000; for tests and scripts

// Sound that arrives while it plays, like somebody's voice; one channel. It starts once a little is buffered, and drops
// a backlog, so that it never lags behind. Neither of the two volumes affects it.
constexpr int sample_rate = 44100;
class Stream {
 public:
  std::atomic<float> volume = 1;
  void push(std::span<const float> samples);
  void mix_into(std::span<float> stereo);  // adds the next samples: left, right, left ...

 private:
  std::mutex mutex_;
  std::deque<float> buffer_;
  bool is_started_ = false;
  float current_volume_ = 0;  // its present volume, which changes without clicks
};
std::shared_ptr<Stream> open_stream();  // it plays as long as somebody holds it
std::vector<std::shared_ptr<Stream>> streams();

}  // namespace audio
}  // namespace rt
