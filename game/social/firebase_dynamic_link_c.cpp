#include "game/social/firebase_dynamic_link_c.hpp"

#include "game/analytics/services.hpp"
#include "game/player/player_data_info.hpp"

void FirebaseDynamicLink_C::Initialize() {
  if (instance) return;
  instance = std::make_shared<FirebaseDynamicLink_C>();
  PlayerDataInfo::SetPlayingWithFriend("", false);
  ServiceCalls::note("FirebaseDynamicLink_C,Initialize");
}
void FirebaseDynamicLink_C::InitializeFirebase() { ServiceCalls::note("FirebaseDynamicLink_C,InitializeFirebase"); }
void FirebaseDynamicLink_C::ReceivedLinkCheck(const std::string& link) {
  ServiceCalls::note("FirebaseDynamicLink_C,ReceivedLinkCheck", link);
}
void FirebaseDynamicLink_C::EnterTheGameAsAReceiver() {
  ServiceCalls::note("FirebaseDynamicLink_C,EnterTheGameAsAReceiver");
}
void FirebaseDynamicLink_C::OnEnable() { ServiceCalls::note("FirebaseDynamicLink_C,OnEnable"); }
void FirebaseDynamicLink_C::OnDisable() { ServiceCalls::note("FirebaseDynamicLink_C,OnDisable"); }
void FirebaseDynamicLink_C::OnDestroy() { ServiceCalls::note("FirebaseDynamicLink_C,OnDestroy"); }
