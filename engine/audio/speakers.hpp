// For the main program: plays the game's sounds. Without it the game is silent.
#pragma once
#include <memory>
#include <string>

#include "engine/runtime/world.hpp"

namespace rt {

struct Speakers {
  explicit Speakers(World& world, const std::string& recording = "");  // recording: a WAV file instead of the device
  ~Speakers();
  bool is_open() const;  // false: there is no device, which isn't an error
  bool finish();         // call it last; false: the recording is incomplete
  struct Mixer;

 private:
  std::unique_ptr<Mixer> mixer_;
};

}  // namespace rt
