// The push service: short texts from one device to another, whatever their games are doing. Each device has a push id,
// by which others reach it, and keeps it from start to start. A small relay of ours stands in for a phone maker's.
#pragma once
#include <functional>
#include <string>

#include "engine/storage/json.hpp"

namespace rt::push {

struct Relay {
  std::string host;  // empty: there is no service, and every post fails
  int port = 0;
  std::string application;  // the game whose texts these are
};
// From now on `on_received` gets every text, at the start of a frame. While the game is minimised, the device's tray
// shows the part before the first "|", and the game gets the text when it is back.
void start(Relay relay, std::function<void(const std::string& text)> on_received);
void set_external_user(const std::string& id);  // the account that uses this device
std::string id();                               // empty until the service has assigned one

// `message` is {"contents": {"en": TEXT}, "include_player_ids": [ID], "send_after": TIME}. `done` gets the service's
// reply, once.
using Done = std::function<void(bool posted, const Json& reply)>;
void post(Json message, Done done);

}  // namespace rt::push
