#include "engine/storage/files.hpp"

#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <mutex>
#include <system_error>
#include <thread>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/preferences.hpp"

namespace rt {

namespace fs = std::filesystem;

namespace {
fs::path& profile() {
  static fs::path folder;
  return folder;
}

fs::path program_folder() {
  std::error_code error;
  return fs::read_symlink("/proc/self/exe", error).parent_path();
}
fs::path find_game_folder() {  // the folder above the program that contains `data`
  std::error_code error;
  for (fs::path folder = program_folder(); !folder.empty(); folder = folder.parent_path()) {
    if (fs::exists(folder / "data", error)) return folder;
    if (folder == folder.parent_path()) break;
  }
  return fs::current_path();
}
}  // namespace

std::string installed_path(std::string_view path) {
  static const fs::path game_folder = find_game_folder();
  return (game_folder / path).string();
}

std::string start_command() {
  std::error_code error;
  const fs::path folder = program_folder();
  if (!fs::exists(folder / "data", error)) return "./play";
  return fs::exists(folder / "../../bin/cricket", error) ? "cricket" : "./cricket";  // installed, or only unpacked
}

std::string player_folder() {
  if (profile().empty()) {  // in a test that never chose one
    struct Temporary {
      std::string folder = (fs::temp_directory_path() / "cricket-XXXXXX").string();
      Temporary() {
        if (!mkdtemp(folder.data())) throw std::runtime_error("no temporary folder");
        fs::create_directories(folder + "/files");
      }
      ~Temporary() {
        std::error_code error;
        fs::remove_all(folder, error);
      }
    };
    static const Temporary temporary;
    return temporary.folder + "/files";
  }
  return (profile() / "files").string();
}

FileRead try_to_read(const std::string& path) {
  const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
  int error_number = file < 0 ? errno : 0;
  std::string text;
  for (char buffer[1 << 16]; !error_number;) {
    const auto size = ::read(file, buffer, sizeof buffer);
    if (size > 0) text.append(buffer, std::size_t(size));
    else if (size == 0) break;
    else if (errno != EINTR) error_number = errno;
  }
  if (file >= 0) ::close(file);
  if (error_number == ENOENT) return {};
  if (error_number) return {true, "", std::generic_category().message(error_number)};
  text.shrink_to_fit();
  return {true, std::move(text), ""};
}
std::optional<std::string> read_whole_file(const std::string& path) {
  auto file = try_to_read(path);
  if (!file.exists || !file.error.empty()) return {};
  return std::move(file.text);
}

// Writes the bytes to a new file beside `path`, and returns its name.
static std::optional<std::string> write_temporary(const std::string& path, std::string_view bytes) {
  std::error_code error;
  fs::create_directories(fs::path(path).parent_path(), error);
  static std::atomic<int> count = 0;  // two threads may write the same file
  std::string temporary = path + ".new" + std::to_string(::getpid()) + "-" + std::to_string(++count);
  int file = ::open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (file < 0) return {};
  bool is_complete = true;
  while (is_complete && !bytes.empty()) {
    auto size = ::write(file, bytes.data(), bytes.size());
    if (size < 0 && errno == EINTR) continue;
    if (size <= 0) is_complete = false;
    else bytes.remove_prefix(std::size_t(size));
  }
  is_complete = is_complete && ::fsync(file) == 0;
  is_complete = ::close(file) == 0 && is_complete;
  if (is_complete) return temporary;
  ::unlink(temporary.c_str());
  return {};
}

bool replace_file(const std::string& path, std::string_view bytes) {
  const auto temporary = write_temporary(path, bytes);
  if (!temporary) return false;
  if (::rename(temporary->c_str(), path.c_str()) == 0) return true;
  ::unlink(temporary->c_str());
  return false;
}

std::string store_once(const std::string& path, std::string bytes) {
  const auto temporary = write_temporary(path, bytes);
  const bool first = temporary && ::link(temporary->c_str(), path.c_str()) == 0;
  const int link_error = temporary ? errno : 0;
  if (temporary) ::unlink(temporary->c_str());
  if (first) return bytes;
  const auto existing = link_error == EEXIST ? try_to_read(path) : FileRead();
  if (existing.text.size() == bytes.size()) return existing.text;
  if (!existing.error.empty()) log(Level::error, "can't read " + path + ": " + existing.error + "; it stays as it is");
  else if (!replace_file(path, bytes)) log(Level::error, "can't keep " + path);
  return bytes;
}

std::vector<std::string> list_files(const std::string& folder, std::string_view ending) {
  std::vector<std::string> paths;
  std::error_code error;
  for (fs::recursive_directory_iterator at(folder, error), end; at != end; at.increment(error))
    if (at->is_regular_file(error) && at->path().string().ends_with(ending)) paths.push_back(at->path().string());
  std::ranges::sort(paths);
  return paths;
}

void remove_file(const std::string& path) {
  std::error_code error;
  fs::remove(path, error);
}

RealTime& disk_timeout = initially(default_disk_timeout);

Task<FileRead> read_later(std::string path) {
  auto result = std::make_shared<FileRead>();
  if (!co_await in_background([result, path] { *result = try_to_read(path); }, disk_timeout))
    co_return FileRead{true, "", "The file could not be read in time"};
  co_return std::move(*result);
}
// Of several texts for one file the last requested one stays, whichever thread is quicker.
Task<bool> replace_later(std::string path, std::string bytes) {
  struct Writing {  // never destroyed: a write that hangs may continue after the game has ended
    std::mutex mutex;
    std::map<std::string, int> last_written;
  };
  static Writing& writing = *new Writing;
  static int request_count = 0;
  auto done = std::make_shared<bool>();
  const auto write = [done, path, bytes = std::move(bytes), request = ++request_count] {
    std::lock_guard lock(writing.mutex);
    int& last_request = writing.last_written[path];
    *done = last_request > request || replace_file(path, bytes);
    if (*done) last_request = std::max(last_request, request);
  };
  co_return co_await in_background(write, disk_timeout) && *done;
}

// Removes the files left by a process that was killed during `replace_file`.
static void remove_leftovers(const std::string& folder) {
  for (const auto& path : list_files(folder, "")) {
    const auto suffix = path.rfind(".new");
    int process = 0;
    if (suffix == path.npos) continue;
    const auto number = std::string_view(path).substr(suffix + 4);
    if (read_value(number.substr(0, number.find('-')), process) && ::kill(process, 0) != 0 && errno == ESRCH)
      remove_file(path);
  }
}

// Locks the profile for this process. The system unlocks it when the process ends, in whatever way.
static bool lock_profile(const std::string& folder) {
  static int lock = -1;
  if (lock >= 0) ::close(lock);
  lock = ::open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  return lock < 0 || ::flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

bool open_profile_at(const std::string& folder) {
  std::error_code error;
  fs::create_directories(fs::path(folder) / "files", error);
  if (error) throw BadArgument(folder, "The player's folder can't be made: " + error.message());
  if (!lock_profile(folder)) return false;
  remove_leftovers(folder);
  profile() = folder;
  preferences::open((profile() / "preferences.json").string());
  return true;
}
static std::string common_folder() {  // above the players' own
  const char* data_home = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  const fs::path base = data_home && *data_home ? fs::path(data_home) : fs::path(home ? home : ".") / ".local/share";
  return (base / "cricket").string();
}
std::string server_file_prefix(const std::string& address) { return common_folder() + "/.server/" + address; }
bool open_profile(const std::string& name) {
  if (name.empty() || name.find_first_of("/\\") != name.npos || name[0] == '.')
    throw BadArgument("profile", "not a plain name");
  // If the game is started again at once, the last process may still be ending. That takes about a second, and longer
  // on a slow machine.
  for (int tenths = 0; tenths < 50; ++tenths, std::this_thread::sleep_for(100ms))
    if (open_profile_at(common_folder() + "/" + name)) return true;
  return false;
}

}  // namespace rt
