// Sends single requests to the master server, with fixed values, and writes down what comes back:
//   call TestingServer::RequestGetCoins          call TestingDone::RequestChestSlot
// Many of them change the account that is signed in.
#pragma once
#include "engine/engine.hpp"

namespace records {
struct ProtoResponseAccountExist;
}

namespace game {

class TestingServer : public Component {  // T asks for the player's profile
 public:
  static void GetCountry();
  static int request_all();  // says how many
  SCENE_CLASS(TestingServer)

 protected:
  void update() override;
};

struct TestingDone {
  static void RequestCheckAccountExist();
  static void RequestAuth(const records::ProtoResponseAccountExist& known);
  static void RequestDataMigration();
};

}  // namespace game
