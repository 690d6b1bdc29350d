// The device that the game runs on.
#pragma once
#include <string>

namespace rt::device {

std::string id();  // one a profile; it outlives a wipe of the preferences
std::string processor();
int processors();
int memory_mb();
std::string model();
std::string app_version();                   // "1.0.0"
int app_version_code();                      // counts up with each release
bool developer_build();                      // --developer: letter keys and tools that players never get
void open_link(const std::string& address);  // only logged so far

}  // namespace rt::device
