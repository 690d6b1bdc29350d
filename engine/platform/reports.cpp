#include "engine/platform/reports.hpp"

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
#include <memory>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/storage/files.hpp"

namespace rt::reports {
namespace {

struct File {
  int file = -1;
  explicit File(const std::string& name) {
    const std::string path = player_folder() + "/" + name + ".jsonl",
                      last = player_folder() + "/" + name + ".last.jsonl";
    std::rename(path.c_str(), last.c_str());
    file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) log(Level::warning, path + " can't be written");
  }
  ~File() {
    if (file >= 0) ::close(file);
  }
};
std::array<std::shared_ptr<File>, 4>& files = initially();

}  // namespace

void write(Service service, const Json& entry) {
  constexpr std::array names{"events-primary", "events-second", "events-third", "services"};
  auto& open = files[std::size_t(service)];
  if (!open) open = std::make_shared<File>(names[std::size_t(service)]);
  const std::string line = entry.write() + "\n";
  if (open->file >= 0 && ::write(open->file, line.data(), line.size()) < 0) log(Level::warning, "An event got lost");
}

}  // namespace rt::reports
