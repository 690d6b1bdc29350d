// PlayerIfnormation: the two players of an online match.
#pragma once
#include <string>

namespace game {

struct PlayerIfnormation {  // known as soon as an opponent is found
  std::string roomID;
  std::string userID, opponentID;  // ids on the game server, new for each match
  bool isItMaster = false;         // true: the player bats first
  bool IsOpponentBot = false;
  std::string MasterID;
};

}  // namespace game
