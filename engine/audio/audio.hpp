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
inline bool read_value(std::string_view text, Sound& value) { return value.name = text, true; }
double sound_seconds(const Sound& sound);  // 0 if there is no such file

namespace audio {

int play(const Sound& sound, bool loop = false, float volume = 1);  // an effect; returns its id
// A piece that is already playing goes on, at the new volume.
int play_music(const Sound& sound, float volume = 1, bool loop = true, bool keep_across_scenes = false);
void stop(int id);
void stop(const Sound& sound);  // every playing instance of an effect
void stop_effects();
void stop_music(double fade_seconds = 0);  // in real time
void drop_music();

// Two volumes that multiply: the player's setting, and one that is lowered while somebody speaks.
void master_volume(float volume);
void duck(float volume);
float ducked();        // the second one
float heard_volume();  // both multiplied

struct Playing {
  int id;
  Sound sound;
  float volume;
  bool loop, music, keeps;
  double since;  // real seconds
  double fades_at = -1, fade = 0;
};
const std::vector<Playing>& playing();  // what is playing, or would be if there were a device
struct Note {
  double at;
  std::string sound;
  bool music;
};
const std::vector<Note>& notes();  // what was played in this world, at least the last 10000; for tests and scripts

// Sound that arrives while it plays, like somebody's voice; one channel. It starts once a little is buffered, and drops
// a backlog, so that it never lags behind. Neither of the two volumes affects it.
constexpr int sample_rate = 44100;
class Stream {
 public:
  std::atomic<float> volume = 1;
  void push(std::span<const float> samples);
  void add_to(std::span<float> both_sides);  // adds the next samples: left, right, left ...

 private:
  std::mutex changing_;
  std::deque<float> waiting_;
  bool begun_ = false;
  float heard_ = 0;  // its present volume, which changes without clicks
};
std::shared_ptr<Stream> stream();  // it plays as long as somebody holds it
std::vector<std::shared_ptr<Stream>> streams();

}  // namespace audio
}  // namespace rt
