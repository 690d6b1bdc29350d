// Files: the game's own, which are read-only, and the player's, in one folder for each profile.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/runtime/task.hpp"

namespace rt {

std::string installed_path(std::string_view path);  // path of "data/tables/a.tsv" or "assets/..."
// What players type to start the game, which has another name for those who have installed it.
std::string start_command();
std::string player_folder();  // writable, without a trailing separator; its parent belongs to the game as well
// Path and first part of the name of the files that this machine's server keeps for an address: NAME.accounts,
// NAME.line.
std::string server_file_prefix(const std::string& address);

std::optional<std::string> read_whole_file(const std::string& path);  // nothing if it doesn't exist or can't be read
struct FileRead {
  bool exists = false;
  std::string text, error;  // why it can't be read
};
// For files that must not be replaced just because they can't be read now.
FileRead try_to_read(const std::string& path);
bool replace_file(const std::string& path, std::string_view bytes);  // atomic, so never half a file; creates folders
// Stores a value that is made up once, such as a device id, and returns the stored one. That is the same for two
// processes that do it at the same moment. A file of another length counts as damaged and is replaced. A file that
// can't be read stays, and `bytes` is returned.
std::string store_once(const std::string& path, std::string bytes);
// Sorted, including the folder.
std::vector<std::string> list_files(const std::string& folder, std::string_view ending);
void remove_file(const std::string& path);

// These work in the background, and are normally done by the next frame, which waits for them. So no match depends on
// the speed of the disk. Work that hangs for longer than `disk_timeout` has failed.
inline constexpr RealTime default_disk_timeout = std::chrono::milliseconds(300);
extern RealTime& disk_timeout;  // longer in tests, because their machine may be busy

Task<FileRead> read_later(std::string path);
Task<bool> replace_later(std::string path, std::string bytes);

// Creates the profile's folders and opens its preferences. Returns false if another process has it open.
bool open_profile(const std::string& name);
bool open_profile_at(const std::string& folder);

}  // namespace rt
