// The device that the game runs on.
#pragma once
#include <functional>
#include <string>

namespace rt::device {

std::string id();  // one a profile; it outlives a wipe of the preferences
std::string processor();
int processors();
int memory_mb();
std::string app_version();  // "1.0.0"
bool developer_build();     // --developer: letter keys and tools that players never get

// The network as the system sees it; nobody is contacted.
enum class Network { none = -1, local, carrier };
Network network();
bool own_address(const std::string& address);  // of this machine: it can be reached without any network
std::string address_for_others();              // under which others on its network reach it; none: it has no network

void open_link(const std::string& address);  // a page, or "mailto:..."; without a window it is only logged
inline std::function<void(const std::string& address)> hand_to_system;  // set by the window

}  // namespace rt::device
