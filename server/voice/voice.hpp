// The voice service: who is logged in, who is in which channel, and what was said. All of it lives in memory, and only
// a channel's members hear about it. It has no links and no clock: it is told what came, and says what goes to whom.
#pragma once
#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "records/voice.hpp"

namespace server {

class Voice {
 public:
  using Message = records::VoiceMessage;
  struct Phone {
    std::function<void(const std::string& frame)> send;
    std::string account = {};  // empty: not logged in
  };
  std::function<std::int64_t()> now = [] { return std::int64_t(); };  // seconds since 1970

  Voice();
  void message(Phone& from, const Message& message);
  void sound(Phone& from, records::VoiceSound sound);
  void ended(Phone& phone);
  std::string state() const;  // for the order `state`

 private:
  static constexpr std::size_t remembered = 50;
  struct Member {
    Phone* phone;
    int number;  // as a speaker
    bool sound;
  };
  struct Channel {
    int number = 0, speakers = 0;
    std::vector<Member> members = {};
    std::deque<Message> said = {};
  };
  struct Account {
    std::vector<Phone*> phones = {};  // players of different matches may have the same name
    int presence = 1;
    std::string text = {};
    std::set<std::string> friends = {};  // whose presence the player is told
    std::deque<Message> said = {};
  };

  void answer(Phone& to, const Message& question, std::string why_not, Message more = {.what = "answer"});
  std::string token(const Message& wish) const;
  bool signed_for(const Phone& from, const Message& message) const;
  void login(Phone& from, const Message& message);
  void join(Phone& from, const Message& message);
  void say(Phone& from, const Message& message);
  void tell(Phone& from, const Message& message);
  void befriend(Phone& from, const Message& message);
  void search(Phone& from, const Message& message, const std::deque<Message>& said);
  void show_presence(const std::string& account);
  static void send(const Account& to, const Message& message);
  void leave(Phone& phone, const std::string& channel);
  void remember(std::deque<Message>& said, Message message);
  Member* member(const std::string& channel, const Phone& phone);
  static void tell_all(const Channel& channel, const std::string& frame, const Phone* but = nullptr);

  const std::string key_;  // signs the tokens; a new one at each start
  std::map<std::string, Channel> channels_;
  std::map<std::string, Account> accounts_;
  int last_channel_ = 0, last_said_ = 0;
};

}  // namespace server
