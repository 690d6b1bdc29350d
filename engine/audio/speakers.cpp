#include "engine/audio/speakers.hpp"

#include <SDL.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <future>
#include <map>
#include <mutex>
#include <set>

#include "engine/audio/audio.hpp"
#include "engine/audio/decoder.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/storage/files.hpp"

namespace rt {

namespace {
constexpr int rate = audio::sample_rate;
constexpr int fade_frames = rate / 100;        // frames over which a volume changes, to avoid clicks
constexpr int endless_fade_frames = rate / 2;  // the crowd falls silent more slowly

using Samples = std::vector<float>;  // left, right, left ...
using Files = std::map<std::string, std::string>;

Files read_sounds() {
  Files files;
  std::error_code error;
  for (const auto& file : std::filesystem::directory_iterator(installed_path("assets/sounds"), error))
    if (file.path().extension() == ".ogg")
      files[file.path().stem().string()] = read_whole_file(file.path().string()).value_or("");
  return files;
}
}  // namespace

// The device requests sound on its own thread, and gets it whatever the game is doing. Each frame sets what should be
// heard from now on.
struct Speakers::Mixer : Object {
  struct Voice {
    std::unique_ptr<Decoder> sound;
    float volume = 0, target = 0;  // the present volume, which moves towards the wanted one
    bool is_playing = true, loops = false, is_endless = false;
  };
  std::mutex mutex;  // guards the voices
  World& world;
  std::shared_future<Files> files;  // read at the start, so that nothing waits for the disk later
  std::map<int, Voice> voices;
  SDL_AudioDeviceID device = 0;
  std::ofstream file;
  std::string file_name;
  std::uint32_t written_bytes = 0;
  double frames_due = 0;
  std::set<int> voiced_ids;               // notes that have a voice
  std::map<std::string, int> last_takes;  // the take played last; 0 is the first
  float gain = 1;                         // how far a loud moment has been turned down

  Mixer(World& world, const std::string& recording) : world(world), file_name(recording) {
    if (!recording.empty()) {
      file.open(recording, std::ios::binary);
      file.write(std::string(44, '\0').data(), 44);  // the header is written at the end, when the length is known
    } else if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
      SDL_AudioSpec format{};
      format.freq = rate;
      format.format = AUDIO_F32SYS;
      format.channels = 2;
      format.samples = 1024;
      format.userdata = this;
      format.callback = [](void* self, Uint8* to, int bytes) {
        const Samples sound = static_cast<Mixer*>(self)->mix(bytes / int(2 * sizeof(float)));
        std::memcpy(to, sound.data(), std::size_t(bytes));
      };
      device = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
      if (device) SDL_PauseAudioDevice(device, 0);
    }
    if (!device && recording.empty()) {
      log("No audio device: the game is silent. " + std::string(SDL_GetError()));
      return;
    }
    files = std::async(std::launch::async, read_sounds);
    world.draw += {this, &Mixer::update_voices};
    world.on_signal += {this, &Mixer::on_signal};
  }
  void on_signal(World::Signal signal) {  // a minimised game is silent
    if (device && (signal == World::Signal::paused || signal == World::Signal::resumed))
      SDL_PauseAudioDevice(device, signal == World::Signal::paused);
  }

  ~Mixer() override {
    world.draw -= {this, &Mixer::update_voices};
    world.on_signal -= {this, &Mixer::on_signal};
    if (device) {
      SDL_CloseAudioDevice(device);
      SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    finish_file();
  }

  // Frequent sounds have more takes, NAME.2 and so on, which are played in turn.
  std::string next_take(const std::string& name) {
    int& take = last_takes[name];
    const std::string next = name + "." + std::to_string(++take + 1);
    if (files.get().contains(next)) return next;
    take = 0;
    return name;
  }
  std::unique_ptr<Decoder> open_decoder(const Sound& sound) {
    const auto found = files.get().find(next_take(sound.name));
    auto decoder = found == files.get().end() ? nullptr : std::make_unique<Decoder>(found->second);
    if (decoder && decoder->is_open()) return decoder;
    log(Level::error, "No sound " + sound.name + " of " + std::to_string(rate) + " samples a second");
    return nullptr;
  }

  void update_voices() {
    const double time = now().real_seconds();
    const auto& playing = audio::playing();
    std::map<int, std::unique_ptr<Decoder>> new_decoders;
    for (const auto& p : playing)
      if (!voiced_ids.contains(p.id)) new_decoders[p.id] = open_decoder(p.sound);
    voiced_ids.clear();
    std::map<std::string, Voice*> endless_voices;  // a new one replaces the last, so that the ground hums only once
    {
      std::lock_guard lock(mutex);
      for (auto& [id, voice] : voices) {
        voice.is_playing = false;
        voice.target = 0;
      }
      for (const auto& p : playing) {
        voiced_ids.insert(p.id);
        Voice& voice = voices[p.id];
        const float fade_factor =
            p.fade_started_at < 0 ? 1 : float(std::clamp(1 - (time - p.fade_started_at) / p.fade_seconds, 0., 1.));
        voice.is_playing = true;
        voice.loops = p.loop;
        voice.target = p.volume * fade_factor * (world.overlay ? 0 : audio::effective_volume());
        if (const auto new_decoder = new_decoders.find(p.id);
            new_decoder != new_decoders.end() && new_decoder->second) {
          voice.sound = std::move(new_decoder->second);
          voice.is_endless = voice.sound->is_endless();
          voice.volume = voice.is_endless ? 0 : voice.target;
        }
        if (!voice.is_endless) continue;
        if (Voice* const previous = std::exchange(endless_voices[p.sound.name], &voice)) previous->target = 0;
      }
    }
    if (device) return;
    frames_due += now().real_delta * rate;
    const int frames = int(frames_due);
    frames_due -= frames;
    if (frames > 0) write(mix(frames));
  }

  Samples mix(int frames) {
    std::lock_guard lock(mutex);
    Samples sum(std::size_t(frames) * 2);
    for (auto it = voices.begin(); it != voices.end();) {
      Voice& voice = it->second;
      const float step = 1.f / float(voice.is_endless ? endless_fade_frames : fade_frames);
      for (std::size_t i = 0; i < sum.size() && voice.sound; i += 2) {
        const auto frame = voice.sound->next(voice.loops || voice.is_endless);
        if (!frame) {
          voice.sound = nullptr;  // it stays silent until its note is gone
          break;
        }
        voice.volume += std::clamp(voice.target - voice.volume, -step, step);
        sum[i] += frame->left * voice.volume;
        sum[i + 1] += frame->right * voice.volume;
      }
      it = !voice.is_playing && (!voice.sound || voice.volume <= 0) ? voices.erase(it) : std::next(it);
    }
    for (const auto& stream : audio::streams()) stream->mix_into(sum);
    limit_peaks(sum);
    return sum;
  }

  void limit_peaks(Samples& sum) {      // many cheers at once are turned down together, and come back slowly
    constexpr float max_level = 0.82f;  // the signal may rise a little higher between two samples
    float peak = 0;
    for (float s : sum) peak = std::max(peak, std::abs(s));
    gain = std::min(peak * gain > max_level ? max_level / peak : gain, 1.f);
    const float old_gain = gain;
    gain = std::min(1.f, gain + float(sum.size()) / 2 / rate);
    if (peak * gain > max_level) gain = old_gain;
    for (std::size_t i = 0; i < sum.size(); ++i) sum[i] *= old_gain + (gain - old_gain) * float(i) / float(sum.size());
  }

  void write(const Samples& sound) {
    if (!file.good()) return;
    std::vector<std::int16_t> samples(sound.size());
    std::transform(sound.begin(), sound.end(), samples.begin(),
                   [](float s) { return std::int16_t(std::clamp(s, -1.f, 1.f) * 32767); });
    file.write(reinterpret_cast<const char*>(samples.data()), std::streamsize(samples.size() * 2));
    written_bytes += std::uint32_t(samples.size() * 2);
  }

  bool finish_file() {
    if (!file.is_open()) return true;
    struct WavHeader {
      char riff[4] = {'R', 'I', 'F', 'F'};
      std::uint32_t size;
      char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
      std::uint32_t format_size = 16;
      std::uint16_t format = 1, channels = 2;
      std::uint32_t samples = rate, bytes = rate * 4;
      std::uint16_t block = 4, bits = 16;
      char data[4] = {'d', 'a', 't', 'a'};
      std::uint32_t length;
    } header;
    static_assert(sizeof header == 44);
    header.size = written_bytes + 36;
    header.length = written_bytes;
    file.seekp(0);
    file.write(reinterpret_cast<const char*>(&header), sizeof header);
    const bool is_complete = file.good();
    file.close();
    return is_complete && !file.fail();
  }
};

Speakers::Speakers(World& world, const std::string& recording) : mixer_(std::make_unique<Mixer>(world, recording)) {}
Speakers::~Speakers() = default;
bool Speakers::finish() { return mixer_->finish_file(); }
bool Speakers::is_open() const { return mixer_->device || mixer_->file.is_open(); }

}  // namespace rt
