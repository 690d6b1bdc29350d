// GoogleServicesData: settings of the games service that come with a build. The game's made-up accounts don't need
// them.
#pragma once
#include "engine/engine.hpp"
#include "engine/storage/files.hpp"

namespace game {

namespace Palvenor {

struct GoogleServicesData {
  static inline const std::string GmsTestClientId, GmsUpLoadClientId;

  // ---- promised: the game itself calls none of these
  static std::string GetGmsTestFileString() { return text_of("GMSTest"); }
  static std::string GetGmsUploadFileString() { return text_of("GMSUpload"); }

 private:
  static std::string text_of(const std::string& asset) {
    return read_whole_file(installed_path("data/settings/" + asset + ".txt")).value_or("");
  }
};

}  // namespace Palvenor

}  // namespace game
