// How a second player meets a friend: it invites the friend over the relay, or is invited.
#pragma once
#include <functional>
#include <string>

#include "engine/net/net.hpp"

namespace server {

enum class InvitationReply { no, accepts, refuses, silent };  // whether it waits for an invitation, and how it answers

class FriendLine {
 public:
  struct Callbacks {
    std::function<void(const std::string& id)> ready;     // connected; others reach it under this push id
    std::function<void(const std::string& match)> match;  // both are ready, and the match begins; empty: there is none
    std::function<void(const std::string& line)> log;
  };
  FriendLine(const std::string& host, const std::string& device, int account, InvitationReply invited,
             Callbacks callbacks);
  void invite(const std::string& push_id, const std::string& match, const std::string& name);

 private:
  void on_frame(const std::string& frame);
  void post(const std::string& code, const std::string& match, const std::string& sentence = "",
            const std::string& name = "");
  int account_;
  InvitationReply invited_;
  Callbacks callbacks_;
  std::string push_id_, friends_push_id_;
  net::Link link_;
};

}  // namespace server
