// Messages between a game and the voice service. Texts are JSON; sound has its own frames.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/storage/json.hpp"

namespace records {

// Requests of the game (`request` isn't 0, and the answer has the same number):
//   token     key, text (what for), account, channel    -> text: the token
//   login     account, text (the token)
//   join      channel, text (the token), sound, words   -> number: the channel's
//   sound     channel, sound                            whether the player hears and speaks there
//   leave     channel
//   say       channel, text                             to all in it
//   tell      account, kind, text                       to one; `kind` separates invitations from texts
//   befriend, unfriend   account
//   presence  number, text
//   history   channel, text (what to look for)          -> number: how many were found
//   archive   text                                      -> likewise
//   place     channel, place                            speaker, listener, forward, up: three numbers each
// Messages of the service, besides answers:
//   came, went   channel, account, number               who is in a channel, with their speaker number
//   said         channel, account, text
//   told         account, kind, text
//   friend       account                                a friend from an earlier login
//   asked        account                                wants to see the player's presence
//   presence     account, number, text
//   archived     channel or account, kind ("in", "out" or who said it), text, number, time
//   place        channel, account, place
struct VoiceMessage {
  std::string what;
  int request = 0;
  std::string error;  // in an answer: why the request failed
  std::string account, channel, key, kind, text;
  int number = 0;
  std::int64_t time = 0;  // seconds since 1970
  bool sound = false, words = false;
  std::vector<float> place;
  JSON_FIELDS(what, request, error, account, channel, key, kind, text, number, time, sound, words, place)

  std::string bytes() const { return rt::write_json(*this); }
  static std::optional<VoiceMessage> read(const std::string& frame);  // nothing if the frame isn't valid
};

struct VoiceSound {  // 20 ms of sound
  std::uint16_t channel = 0, speaker = 0, number = 0;
  bool speech = false;  // otherwise it is only background noise
  std::string coded;

  std::string bytes() const;
  static std::optional<VoiceSound> read(const std::string& frame);
};

}  // namespace records
