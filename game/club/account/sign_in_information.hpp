// How the player last signed in, both as stored between starts and in memory. The copy in use is in
// PalvenorAuthentication and survives a soft restart.
#pragma once
#include <optional>
#include <string>

#include "engine/storage/json.hpp"

namespace game {

namespace Palvenor::SignInAuth {

enum SignInStatus { SignOut, Signin };
enum SignInMode { NoMode, GuestMode, GoogleSigninMode };

struct SignInInformation {  // the stored form
  int signInStatus = SignOut, signInMode = NoMode;
  std::string PlayerID;  // empty for a guest
  int Rid = 0;           // account ID on the master server; 0: not known yet
  JSON_FIELDS(signInStatus, signInMode, PlayerID, Rid)

  void GetSignInInformation();  // unreadable data counts as signed out
  void SaveSigninInformation(const std::string& json);
};

struct PlayerAuthInfo {  // the identity that requests use
  game::Palvenor::SignInAuth::SignInMode SignInMode = NoMode;
  std::string PlayerID;
  int Rid = 0;
};

class StartupSignInIinformation {
 public:
  int IsPlayerSignInFromSetting = 0;  // 1: sign in after the restart, as chosen in the settings; never stored
  SignInStatus signInStatus = SignOut;
  std::optional<PlayerAuthInfo> playerAuthInfo;  // empty until Init

  void Init();  // reads the stored data and discards unsaved changes
  // These change only the memory. SaveSignInInformation stores them.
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
