// The push service: short texts from one device to another, whatever the games there are doing. Each device has a push
// id, under which others reach it; it keeps it over new starts. A small relay of ours stands in for a phone maker's.
#pragma once
#include <functional>
#include <string>

#include "engine/storage/json.hpp"

namespace rt::push {

struct Relay {
  std::string host;  // none: there is no service, and every post fails
  int port = 0;
  std::string application;  // which game's texts these are
};
// From now on `received` gets every text, at the start of a frame. While the game is minimised, the device's tray shows
// what stands before the first "|"; the game gets the text when it is back.
void start(Relay relay, std::function<void(const std::string& text)> received);
void external_user(const std::string& id);  // whose device it is, in the game's own numbers
std::string id();                           // empty until the service has given one

// {"contents": {"en": TEXT}, "include_player_ids": [ID], "send_after": TIME}; `done` hears the service's reply, once.
using Done = std::function<void(bool posted, const Json& reply)>;
void post(Json message, Done done);

}  // namespace rt::push
