// How the player last signed in, as it is kept from one start to the next, and the same in memory. One live copy stands
// in PalvenorAuthentication; it outlives a soft restart.
#pragma once
#include <optional>
#include <string>

#include "engine/storage/json.hpp"

namespace game {

namespace Palvenor::SignInAuth {

enum SignInStatus { SignOut, Signin };
enum SignInMode { NoMode, GuestMode, GoogleSigninMode };

struct SignInInformation {  // as it is stored
  int signInStatus = SignOut, signInMode = NoMode;
  std::string PlayerID;  // empty for a guest
  int Rid = 0;           // the account's number on the master server; 0: not known yet
  JSON_FIELDS(signInStatus, signInMode, PlayerID, Rid)

  void GetSignInInformation();  // what can't be read counts as signed out
  void SaveSigninInformation(const std::string& json);
};

struct PlayerAuthInfo {  // who the requests speak for
  game::Palvenor::SignInAuth::SignInMode SignInMode = NoMode;
  std::string PlayerID;
  int Rid = 0;
};

class StartupSignInIinformation {
 public:
  int IsPlayerSignInFromSetting = 0;  // 1: asked for in the settings, to be done after the restart; never stored
  SignInStatus signInStatus = SignOut;
  std::optional<PlayerAuthInfo> playerAuthInfo;  // none until Init

  void Init();  // reads what is stored; unsaved changes are gone
  // Memory only: nothing is stored before SaveSignInInformation.
  void SetIsPlayerSignInFromSetting(int value) { IsPlayerSignInFromSetting = value; }
  void SetSignInStatus(SignInStatus status);
  void SetSignInMode(SignInMode mode);
  void SetPlayerID(const std::string& id);
  void SetRid(int rid);
  void SaveSignInInformation();

 private:
  SignInInformation signInInformation;
};

}  // namespace Palvenor::SignInAuth

}  // namespace game
