// How a second player meets a friend: he asks him for a match over the relay, or is asked by him.
#pragma once
#include <functional>
#include <string>

#include "engine/net/net.hpp"

namespace server {

enum class Invited { no, accepts, refuses, silent };  // whether he waits for an invitation, and what he makes of it

class FriendLine {
 public:
  struct Heard {
    std::function<void(const std::string& id)> ready;     // others reach him under this push id
    std::function<void(const std::string& match)> match;  // both are ready: it begins. Empty: there is none
    std::function<void(const std::string& line)> tell;
  };
  FriendLine(const std::string& host, const std::string& device, int account, Invited invited, Heard heard);
  void invite(const std::string& push_id, const std::string& match, const std::string& name);

 private:
  void hear(const std::string& frame);
  void post(const std::string& code, const std::string& match, const std::string& sentence = "",
            const std::string& name = "");
  int account_;
  Invited invited_;
  Heard heard_;
  std::string id_, friend_;
  net::Link link_;
};

}  // namespace server
