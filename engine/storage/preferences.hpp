// The player's small values: one flat store with case-sensitive keys, kept from one start to the next. Changes are
// written after about a second, and at once when the game is paused or ends.
#pragma once
#include <string>
#include <string_view>

namespace rt::preferences {

bool has(std::string_view key);
int get_int(std::string_view key, int default_value = 0);  // `default_value` also replaces a value of another kind
std::string get_text(std::string_view key, std::string_view default_value = "");
void set_int(std::string_view key, int value);
void set_text(std::string_view key, std::string_view value);
void remove(std::string_view key);
void rename(std::string_view key, std::string_view new_key);  // an existing value of that name stays
void remove_all();
void save();       // now, for what must survive a power cut in the very next moment
void save_soon();  // at the end of this frame, in the background

// For the engine. Without a file, as in most tests, everything stays in memory.
void open(const std::string& file);
void clear_store();  // back to an empty store without a file
void stop_saving();  // saves nothing until the next start; the file stays as it is

}  // namespace rt::preferences
