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
constexpr int soft_edge = rate / 100;  // frames over which a volume changes, to avoid clicks
constexpr int hums_edge = rate / 2;    // the crowd falls silent more slowly

using Samples = std::vector<float>;  // left, right, left ...
using Files = std::map<std::string, std::string>;

Files read_sounds() {
  Files all;
  std::error_code error;
  for (const auto& file : std::filesystem::directory_iterator(shipped("assets/sounds"), error))
    if (file.path().extension() == ".ogg")
      all[file.path().stem().string()] = read_whole_file(file.path().string()).value_or("");
  return all;
}
}  // namespace

// The device requests sound on its own thread, and gets it whatever the game is doing. Each frame sets what should be
// heard from now on.
struct Speakers::Mixer : Object {
  struct Voice {
    std::unique_ptr<Decoder> sound;
    float volume = 0, target = 0;  // the present volume, which moves towards the wanted one
    bool wanted = true, loops = false, hums = false;
  };
  std::mutex mixing;  // guards the voices
  World& world;
  std::shared_future<Files> files;  // read at the start, so that nothing waits for the disk later
  std::map<int, Voice> voices;
  SDL_AudioDeviceID device = 0;
  std::ofstream file;
  std::string file_name;
  std::uint32_t written = 0;
  double owed = 0;
  std::set<int> heard;               // notes that have a voice
  std::map<std::string, int> takes;  // the take played last; 0 is the first
  float limit = 1;                   // how far a loud moment has been turned down

  Mixer(World& world, const std::string& recording) : world(world), file_name(recording) {
    if (!recording.empty()) {
      file.open(recording, std::ios::binary);
      file.write(std::string(44, '\0').data(), 44);  // the header is written at the end, when the length is known
    } else if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
      SDL_AudioSpec wanted{};
      wanted.freq = rate, wanted.format = AUDIO_F32SYS, wanted.channels = 2, wanted.samples = 1024;
      wanted.userdata = this, wanted.callback = [](void* self, Uint8* to, int bytes) {
        const Samples sound = static_cast<Mixer*>(self)->mix(bytes / int(2 * sizeof(float)));
        std::memcpy(to, sound.data(), std::size_t(bytes));
      };
      device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
      if (device) SDL_PauseAudioDevice(device, 0);
    }
    if (!device && recording.empty()) {
      log("No audio device: the game is silent. " + std::string(SDL_GetError()));
      return;
    }
    files = std::async(std::launch::async, read_sounds);
    world.draw += {this, &Mixer::hear};
    world.signalled += {this, &Mixer::signalled};
  }
  void signalled(World::Signal what) {  // a minimised game is silent
    if (device && (what == World::Signal::paused || what == World::Signal::resumed))
      SDL_PauseAudioDevice(device, what == World::Signal::paused);
  }

  ~Mixer() override {
    world.draw -= {this, &Mixer::hear};
    world.signalled -= {this, &Mixer::signalled};
    if (device) SDL_CloseAudioDevice(device), SDL_QuitSubSystem(SDL_INIT_AUDIO);
    finish_file();
  }

  // Frequent sounds have more takes, NAME.2 and so on, which are played in turn.
  std::string take_of(const std::string& name) {
    int& take = takes[name];
    const std::string next = name + "." + std::to_string(++take + 1);
    if (files.get().contains(next)) return next;
    return take = 0, name;
  }
  std::unique_ptr<Decoder> begin(const Sound& sound) {
    const auto found = files.get().find(take_of(sound.name));
    auto made = found == files.get().end() ? nullptr : std::make_unique<Decoder>(found->second);
    if (made && made->open()) return made;
    log(Level::error, "No sound " + sound.name + " of " + std::to_string(rate) + " samples a second");
    return nullptr;
  }

  void hear() {
    const double time = std::chrono::duration<double>(now().real).count();
    const auto& notes = audio::playing();
    std::map<int, std::unique_ptr<Decoder>> fresh;
    for (const auto& p : notes)
      if (!heard.contains(p.id)) fresh[p.id] = begin(p.sound);
    heard.clear();
    std::map<std::string, Voice*> hums;  // a new one replaces the last, so that the ground hums only once
    {
      std::lock_guard lock(mixing);
      for (auto& [id, voice] : voices) voice.wanted = false, voice.target = 0;
      for (const auto& p : notes) {
        heard.insert(p.id);
        Voice& voice = voices[p.id];
        const float fading = p.fades_at < 0 ? 1 : float(std::clamp(1 - (time - p.fades_at) / p.fade, 0., 1.));
        voice.wanted = true, voice.loops = p.loop,
        voice.target = p.volume * fading * (world.guest ? 0 : audio::heard_volume());
        if (const auto begins = fresh.find(p.id); begins != fresh.end() && begins->second)
          voice.sound = std::move(begins->second), voice.hums = voice.sound->hums(),
          voice.volume = voice.hums ? 0 : voice.target;
        if (!voice.hums) continue;
        if (Voice* const earlier = std::exchange(hums[p.sound.name], &voice)) earlier->target = 0;
      }
    }
    if (device) return;
    owed += now().real_delta * rate;
    const int frames = int(owed);
    owed -= frames;
    if (frames > 0) write(mix(frames));
  }

  Samples mix(int frames) {
    std::lock_guard lock(mixing);
    Samples sum(std::size_t(frames) * 2);
    for (auto it = voices.begin(); it != voices.end();) {
      Voice& voice = it->second;
      const float step = 1.f / float(voice.hums ? hums_edge : soft_edge);
      for (std::size_t i = 0; i < sum.size() && voice.sound; i += 2) {
        const auto heard_now = voice.sound->next(voice.loops || voice.hums);
        if (!heard_now) {
          voice.sound = nullptr;  // it stays silent until its note is gone
          break;
        }
        voice.volume += std::clamp(voice.target - voice.volume, -step, step);
        sum[i] += heard_now->left * voice.volume, sum[i + 1] += heard_now->right * voice.volume;
      }
      it = !voice.wanted && (!voice.sound || voice.volume <= 0) ? voices.erase(it) : std::next(it);
    }
    for (const auto& stream : audio::streams()) stream->add_to(sum);
    keep_below_one(sum);
    return sum;
  }

  void keep_below_one(Samples& sum) {  // many cheers at once are turned down together, and come back slowly
    constexpr float loudest = 0.82f;   // the signal may rise a little higher between two samples
    float peak = 0;
    for (float s : sum) peak = std::max(peak, std::abs(s));
    limit = std::min(peak * limit > loudest ? loudest / peak : limit, 1.f);
    const float before = limit;
    limit = std::min(1.f, limit + float(sum.size()) / 2 / rate);
    if (peak * limit > loudest) limit = before;
    for (std::size_t i = 0; i < sum.size(); ++i) sum[i] *= before + (limit - before) * float(i) / float(sum.size());
  }

  void write(const Samples& sound) {
    if (!file.good()) return;
    std::vector<std::int16_t> whole(sound.size());
    std::transform(sound.begin(), sound.end(), whole.begin(),
                   [](float s) { return std::int16_t(std::clamp(s, -1.f, 1.f) * 32767); });
    file.write(reinterpret_cast<const char*>(whole.data()), std::streamsize(whole.size() * 2));
    written += std::uint32_t(whole.size() * 2);
  }

  bool finish_file() {
    if (!file.is_open()) return true;
    struct Head {
      char riff[4] = {'R', 'I', 'F', 'F'};
      std::uint32_t size;
      char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
      std::uint32_t format_size = 16;
      std::uint16_t format = 1, channels = 2;
      std::uint32_t samples = rate, bytes = rate * 4;
      std::uint16_t block = 4, bits = 16;
      char data[4] = {'d', 'a', 't', 'a'};
      std::uint32_t length;
    } head;
    static_assert(sizeof head == 44);
    head.size = written + 36, head.length = written;
    file.seekp(0);
    file.write(reinterpret_cast<const char*>(&head), sizeof head);
    const bool whole = file.good();
    file.close();
    return whole && !file.fail();
  }
};

Speakers::Speakers(World& world, const std::string& recording) : mixer_(std::make_unique<Mixer>(world, recording)) {}
Speakers::~Speakers() = default;
bool Speakers::finish() { return mixer_->finish_file(); }
bool Speakers::open() const { return mixer_->device || mixer_->file.is_open(); }

}  // namespace rt
