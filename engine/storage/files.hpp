// Files: the game's own (read-only) and the player's (one folder a profile).
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/runtime/task.hpp"

namespace rt {

std::string shipped(std::string_view path);  // where "data/tables/a.tsv" or "assets/..." lies
std::string player_folder();                 // writable, without a trailing separator; its parent is the game's too
// What this machine's server on an address keeps, beside the players: NAME.accounts, NAME.line.
std::string server_files(const std::string& address);

std::optional<std::string> read_whole_file(const std::string& path);  // nothing if there is none, or it can't be read
struct FileRead {
  bool exists = false;
  std::string text, error;  // why it can't be read
};
FileRead try_to_read(const std::string& path);  // for what must not be written anew because it can't be read today
bool replace_file(const std::string& path, std::string_view bytes);  // old or new, never half; makes its folders
// What is made up once and then holds, also for another process that makes it up at the same moment: returns what the
// file has now. One of another length is damaged and gives way; one that can't be read stays, and `bytes` hold for now.
std::string keep_first(const std::string& path, std::string bytes);
std::vector<std::string> list_files(const std::string& folder, std::string_view ending);  // sorted, with their folder
void remove_file(const std::string& path);

// Beside the game. It is done when the next frame begins, so that no match depends on the disk; one that hangs holds up
// nothing for longer than `disk_patience`: then the work has failed.
inline constexpr Real disk_patience_of_a_game = std::chrono::milliseconds(300);
extern Real& disk_patience;  // tests have more: their machine may be busy

Task<FileRead> read_later(std::string path);
Task<bool> replace_later(std::string path, std::string bytes);

// Creates its folders and opens its preferences. False: another process has it open; then no preferences are kept here,
// so that they can't undo each other's.
bool open_profile(const std::string& name);
bool open_profile_at(const std::string& folder);

}  // namespace rt
