// PlayerIfnormation: who plays whom in an online match.
#pragma once
#include <string>

namespace game {

struct PlayerIfnormation {  // who plays whom; known from the moment that an opponent is found
  std::string roomID;
  std::string userID, opponentID;  // on the game server: new ones each match
  bool isItMaster = false;         // bats first
  bool IsOpponentBot = false;
  std::string MasterID;
};

}  // namespace game
