// The parts of the program `link`. A protocol implements one kind of link. A file that registers steps (engine/script)
// adds to what scripts can do:
//   static const bool registered = register_protocol({"master", 47004, false, connect, listen, describe, ...});
#pragma once
#include <optional>
#include <string>

#include "engine/net/net.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/storage/json.hpp"

enum class Side { game, server };

struct Protocol {
  std::string name;
  int port = 0;            // unless the script names another
  bool is_stream = false;  // a byte stream: frames are length-prefixed, and can be split
  net::Link (*connect)(const std::string& host, int port) = nullptr;
  std::unique_ptr<net::Listener> (*listen)(const std::string& address, int port, net::Accept accept) = nullptr;

  // A frame as text: its name, then the record as JSON.
  std::string (*describe)(const net::Bytes& frame, Side sender) = nullptr;
  // The frame with this name. Throws BadArgument if there is none.
  net::Bytes (*make_frame)(const std::string& name, const rt::Json& content, Side sender) = nullptr;
  // The server's reply to a frame, if there is one; without content, a record of zeros.
  std::optional<net::Bytes> (*make_answer)(const net::Bytes& frame, const rt::Json& content) = nullptr;
};
bool register_protocol(Protocol protocol);

// The player for whom the script sends, in every protocol. `identity RID USER ROOM` sets it, and `device ID` the device
// whose game it is.
struct Identity {
  int rid = 0;
  std::string user, room;
  std::string device = "link";
};
Identity& identity();

// A record with these members; all others are zero. Throws for an unknown member.
template <class T>
T record_from(const rt::Json& json) {
  T record{};
  rt::from_json(json, record);
  const rt::Json known = rt::to_json(record);
  if (known.is_object() && json.is_object())
    for (auto& [name, value] : json.members())
      if (!known.find(name)) throw rt::BadArgument(name, "Not a member of " + known.write());
  return record;
}

void print_catalogue();
