// AuthManager: asks the master server which account the player has, and signs in to it. All later requests carry that
// account's ID.
#pragma once
#include <functional>

#include "engine/engine.hpp"
#include "records/account.hpp"

namespace game {

class AuthManager {
 public:
  using AccountCheck = std::function<void(bool answered, bool accountExists)>;
  static int& counter;  // account checks since the start; at most three

  static std::string sign_in_device_id();  // id of the device that signs in; links show it to the server

  static void ReadyForAuthentication();
  static void RequestAccountExist();
  static void RequestAuth(const records::ProtoResponseAccountExist& account);

  // For the tutorial, which only needs to know whether an account exists. Waits up to 5 s for the connection.
  static Task<> RequestCheckIfAccountExist(AccountCheck on_done);
  static void ProcessIfAccountExist(const AccountCheck& on_done);
};

}  // namespace game
