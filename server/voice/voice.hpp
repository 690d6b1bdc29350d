// The voice service: who is logged in, who is in which channel, and what was said. All of it lives in memory, and only
// a channel's members hear about it. It has no links and no clock: it is told what came, and says what goes to whom.
#pragma once
#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "records/voice.hpp"

namespace server {

class Voice {
 public:
  using Message = records::VoiceMessage;
  struct Phone {
    std::function<void(const std::string& frame)> send;
    std::string device = {};   // who the client is: names are chosen freely, so two players may have the same
    std::string account = {};  // empty: not logged in
  };
  std::function<std::int64_t()> now = [] { return std::int64_t(); };  // seconds since 1970

  Voice();
  void on_message(Phone& from, const Message& message);
  void on_sound(Phone& from, records::VoiceSound sound);
  void on_close(Phone& phone);
  std::string state() const;  // for the order `state`

 private:
  static constexpr std::size_t max_stored_messages = 50;
  struct Member {
    Phone* phone;
    int number;  // as a speaker
    bool sound;
  };
  struct Channel {
    int number = 0, last_speaker = 0;
    std::vector<Member> members = {};
    std::deque<Message> messages = {};
  };
  struct Account {
    std::vector<Phone*> phones = {};
    int login_number = 0;  // counts the logins of all accounts
    int presence = 1;
    std::string text = {};
    std::set<std::string> friends = {};  // whose presence the player is told
    std::deque<Message> messages = {};
  };

  void send_answer(Phone& to, const Message& question, std::string error, Message reply = {.what = "answer"});
  std::string make_token(const Message& request) const;
  bool has_valid_token(const Phone& from, const Message& message) const;
  void login(Phone& from, const Message& message);
  void join(Phone& from, const Message& message);
  void send_channel_message(Phone& from, const Message& message);
  void send_private_message(Phone& from, const Message& message);
  void befriend(Phone& from, const Message& message);
  void search_messages(Phone& from, const Message& message, const std::deque<Message>& messages);
  Account& account_of(const Phone& phone) { return accounts_.at({phone.account, phone.device}); }
  Account* find_connected(const std::string& name);  // of several with this name, the one that logged in first
  void tell_presence(Phone& to, const std::string& name);
  void publish_presence(const std::string& name);
  static void send(const Account& to, const Message& message);
  void leave(Phone& phone, const std::string& channel);
  void store_message(std::deque<Message>& messages, Message message);
  Member* find_member(const std::string& channel, const Phone& phone);
  static void send_to_members(const Channel& channel, const std::string& frame, const Phone* except = nullptr);

  const std::string key_;  // signs the tokens; a new one at each start
  std::map<std::string, Channel> channels_;
  std::map<std::pair<std::string, std::string>, Account> accounts_;  // by name and device
  int last_channel_number_ = 0, last_message_number_ = 0, last_login_number_ = 0;
};

}  // namespace server
