#include "engine/platform/microphone.hpp"

#include "engine/runtime/statics.hpp"
#include "engine/storage/files.hpp"

namespace rt::device {

static std::string answer_file() {
  const std::string folder = player_folder();
  return folder.substr(0, folder.rfind('/')) + "/microphone";
}

static bool& allowed_unless_refused = initially(false);

bool microphone_allowed() {
  const auto answer = read_whole_file(answer_file());
  return answer ? answer == "allowed" : allowed_unless_refused;
}
void allow_microphone(bool allowed) { replace_file(answer_file(), allowed ? "allowed" : "refused"); }
void forget_microphone_answer() { remove_file(answer_file()); }
void allow_microphone_unless_refused() { allowed_unless_refused = true; }

}  // namespace rt::device
