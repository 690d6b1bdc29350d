// AuthManager: asks the master server which account this player has, and signs him in to it. From then on his number
// goes with every request.
#pragma once
#include <functional>

#include "engine/engine.hpp"
#include "records/account.hpp"

namespace game {

class AuthManager {
 public:
  using AccountCheck = std::function<void(bool answered, bool accountExists)>;
  static int& counter;  // account checks of this start; there are three at most

  static void ReadyForAuthentication();
  static void RequestAccountExist();
  static void RequestAuth(const records::ProtoResponseAccountExist& account);

  // The tutorial only wants to know whether there is an account. It waits up to 5 s for the link.
  static Task<> RequestCheckIfAccountExist(AccountCheck done);
  static void ProcessIfAccountExist(const AccountCheck& done);
};

}  // namespace game
