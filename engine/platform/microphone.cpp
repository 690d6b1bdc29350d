#include "engine/platform/microphone.hpp"

#include "engine/storage/files.hpp"

namespace rt::device {

static std::string answer_file() {
  const std::string folder = player_folder();
  return folder.substr(0, folder.rfind('/')) + "/microphone";
}

bool microphone_allowed() { return read_whole_file(answer_file()) == "allowed"; }
void allow_microphone(bool allowed) { replace_file(answer_file(), allowed ? "allowed" : "refused"); }
void forget_microphone_answer() { remove_file(answer_file()); }

}  // namespace rt::device
