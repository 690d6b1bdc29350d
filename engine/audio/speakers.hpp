// For the main program: makes sounds heard. Without one, the game runs silently.
#pragma once
#include <memory>
#include <string>

#include "engine/runtime/world.hpp"

namespace rt {

struct Speakers {
  explicit Speakers(World& world, const std::string& recording = "");  // recording: a WAV file in place of the device
  ~Speakers();
  bool open() const;  // false: there is no device, which is no error
  bool finish();      // the last thing; false: the recording isn't whole
  struct Mixer;

 private:
  std::unique_ptr<Mixer> mixer_;
};

}  // namespace rt
