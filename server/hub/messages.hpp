// The catalogue of the hub's messages: what a phone calls, what is called on the phone, and how to read what they
// carry.
#pragma once
#include "records/game_server.hpp"
#include "records/hub.hpp"

namespace server {

struct Payload {                                      // of protobuf bytes
  rt::Json (*json)(const records::Bytes&) = nullptr;  // nothing: it carries none
  records::Bytes (*bytes)(const rt::Json&) = nullptr;
};

struct HubMessage {
  int code = 0;
  std::string_view method, callback;  // empty: only one side says it
  Payload from_phone = {}, to_phone = {};

  static const HubMessage* of(int code);
  static const HubMessage* called(int method, int code);  // by the method's number; some leave it to the message's code
  static const HubMessage* heard(int callback);
  static const HubMessage* named(const std::string& name);  // "7" or "OnJoin"
};

}  // namespace server
