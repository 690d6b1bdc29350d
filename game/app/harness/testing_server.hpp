// Sends single requests with fixed values to the master server and logs the replies:
//    call TestingServer::RequestGetCoins          call TestingDone::RequestChestSlot
// Many of these requests change the present account.
#pragma once
#include "engine/engine.hpp"

namespace records {
struct ProtoResponseAccountExist;
}

namespace game {

class TestingServer : public Component {  // key T requests the player's profile
 public:
  static void GetCountry();
  static int request_all();  // returns their number
  SCENE_CLASS(TestingServer)

 protected:
  void update() override;
};

struct TestingDone {
  static void RequestCheckAccountExist();
  static void RequestAuth(const records::ProtoResponseAccountExist& account_record);
  static void RequestDataMigration();
};

}  // namespace game
