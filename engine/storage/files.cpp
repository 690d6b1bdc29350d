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

fs::path find_home() {  // the folder above the program that contains `data`
  std::error_code error;
  for (fs::path at = fs::read_symlink("/proc/self/exe", error).parent_path(); !at.empty(); at = at.parent_path()) {
    if (fs::exists(at / "data", error)) return at;
    if (at == at.parent_path()) break;
  }
  return fs::current_path();
}
}  // namespace

std::string shipped(std::string_view path) {
  static const fs::path home = find_home();
  return (home / path).string();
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
  int failed = file < 0 ? errno : 0;
  std::string text;
  for (char part[1 << 16]; !failed;) {
    const auto size = ::read(file, part, sizeof part);
    if (size > 0) text.append(part, std::size_t(size));
    else if (size == 0) break;
    else if (errno != EINTR) failed = errno;
  }
  if (file >= 0) ::close(file);
  if (failed == ENOENT) return {};
  if (failed) return {true, "", std::generic_category().message(failed)};
  text.shrink_to_fit();
  return {true, std::move(text), ""};
}
std::optional<std::string> read_whole_file(const std::string& path) {
  auto read = try_to_read(path);
  if (!read.exists || !read.error.empty()) return {};
  return std::move(read.text);
}

// Writes the bytes to a new file beside `path`, and returns its name.
static std::optional<std::string> write_beside(const std::string& path, std::string_view bytes) {
  std::error_code error;
  fs::create_directories(fs::path(path).parent_path(), error);
  static std::atomic<int> count = 0;  // two threads may write the same file
  std::string beside = path + ".new" + std::to_string(::getpid()) + "-" + std::to_string(++count);
  int file = ::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (file < 0) return {};
  bool whole = true;
  while (whole && !bytes.empty()) {
    auto written = ::write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) whole = false;
    else bytes.remove_prefix(std::size_t(written));
  }
  whole = whole && ::fsync(file) == 0;
  whole = ::close(file) == 0 && whole;
  if (whole) return beside;
  ::unlink(beside.c_str());
  return {};
}

bool replace_file(const std::string& path, std::string_view bytes) {
  const auto beside = write_beside(path, bytes);
  if (!beside) return false;
  if (::rename(beside->c_str(), path.c_str()) == 0) return true;
  ::unlink(beside->c_str());
  return false;
}

std::string keep_first(const std::string& path, std::string bytes) {
  const auto beside = write_beside(path, bytes);
  const bool first = beside && ::link(beside->c_str(), path.c_str()) == 0;
  const int why = beside ? errno : 0;
  if (beside) ::unlink(beside->c_str());
  if (first) return bytes;
  const auto there = why == EEXIST ? try_to_read(path) : FileRead();
  if (there.text.size() == bytes.size()) return there.text;
  if (!there.error.empty()) log(Level::error, "can't read " + path + ": " + there.error + "; it stays as it is");
  else if (!replace_file(path, bytes)) log(Level::error, "can't keep " + path);
  return bytes;
}

std::vector<std::string> list_files(const std::string& folder, std::string_view ending) {
  std::vector<std::string> all;
  std::error_code error;
  for (fs::recursive_directory_iterator at(folder, error), end; at != end; at.increment(error))
    if (at->is_regular_file(error) && at->path().string().ends_with(ending)) all.push_back(at->path().string());
  std::ranges::sort(all);
  return all;
}

void remove_file(const std::string& path) {
  std::error_code error;
  fs::remove(path, error);
}

Real& disk_patience = initially(disk_patience_of_a_game);

Task<FileRead> read_later(std::string path) {
  auto read = std::make_shared<FileRead>();
  if (!co_await beside([read, path] { *read = try_to_read(path); }, disk_patience))
    co_return FileRead{true, "", "The file could not be read in time"};
  co_return std::move(*read);
}
// Of several texts for one file the last requested one stays, whichever thread is quicker.
Task<bool> replace_later(std::string path, std::string bytes) {
  struct Writing {  // never destroyed: a write that hangs may continue after the game has ended
    std::mutex one_by_one;
    std::map<std::string, int> written;
  };
  static Writing& all = *new Writing;
  static int asked = 0;
  auto done = std::make_shared<bool>();
  const auto write = [done, path, bytes = std::move(bytes), turn = ++asked] {
    std::lock_guard lock(all.one_by_one);
    int& last = all.written[path];
    *done = last > turn || replace_file(path, bytes);
    if (*done) last = std::max(last, turn);
  };
  co_return co_await beside(write, disk_patience) && *done;
}

// Removes the files left by a process that was killed during `replace_file`.
static void remove_remains(const std::string& folder) {
  for (const auto& path : list_files(folder, "")) {
    const auto mark = path.rfind(".new");
    int process = 0;
    if (mark == path.npos) continue;
    const auto number = std::string_view(path).substr(mark + 4);
    if (read_value(number.substr(0, number.find('-')), process) && ::kill(process, 0) != 0 && errno == ESRCH)
      remove_file(path);
  }
}

// Locks the profile for this process. The system unlocks it when the process ends, in whatever way.
static bool take(const std::string& folder) {
  static int lock = -1;
  if (lock >= 0) ::close(lock);
  lock = ::open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  return lock < 0 || ::flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

bool open_profile_at(const std::string& folder) {
  std::error_code error;
  fs::create_directories(fs::path(folder) / "files", error);
  if (error) throw BadArgument(folder, "The player's folder can't be made: " + error.message());
  const bool alone = take(folder);
  if (alone) remove_remains(folder);
  profile() = folder;
  preferences::open((profile() / "preferences.json").string(), alone);
  return alone;
}
static std::string common_folder() {  // above the players' own
  const char* given = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  const fs::path base = given && *given ? fs::path(given) : fs::path(home ? home : ".") / ".local/share";
  return (base / "cricket").string();
}
std::string server_files(const std::string& address) { return common_folder() + "/.server/" + address; }
bool open_profile(const std::string& name) {
  if (name.empty() || name.find_first_of("/\\") != name.npos || name[0] == '.')
    throw BadArgument("profile", "not a plain name");
  // If the game is started again at once, the last process may still be ending. Without this wait the new one would
  // save nothing.
  for (int tenths = 0; tenths < 20; ++tenths, std::this_thread::sleep_for(100ms))
    if (open_profile_at(common_folder() + "/" + name)) return true;
  return false;
}

}  // namespace rt
