// The catalogue of the hub's messages: the method a phone calls, the method called on the phone, and how to read the
// payload of each.
#pragma once
#include "records/game_server.hpp"
#include "records/hub.hpp"

namespace server {

struct Payload {                                         // protobuf bytes to JSON and back
  rt::Json (*to_json)(const records::Bytes&) = nullptr;  // null: the message carries none
  records::Bytes (*to_bytes)(const rt::Json&) = nullptr;
};

struct HubMessage {
  int code = 0;
  std::string_view method, callback;  // empty: never called
  Payload from_phone = {}, to_phone = {};

  static const HubMessage* by_code(int code);
  // Takes the method's hash; `code` tells apart messages that share a method.
  static const HubMessage* by_method(int method, int code);
  static const HubMessage* by_callback(int callback);
  static const HubMessage* by_name(const std::string& name);  // "7" or "OnJoin"
};

}  // namespace server
