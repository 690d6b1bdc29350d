// Links that open the game, and texts that other devices push to it. The first byte selects which.
#include "engine/platform/links.hpp"

#include "engine/runtime/statics.hpp"
#include "engine/runtime/world.hpp"
#include "game/club/servers/request_callback.hpp"
#include "game/core/guarded_storage.hpp"
#include "game/core/small_helpers.hpp"
#include "game/menu/social/player_links.hpp"
#include "game/menu/social/push_texts.hpp"
#include "tools/fuzz/fuzz.hpp"

using namespace game;

// Plays the frames of one input against a freshly reset game, as link texts or push texts, and
// lets game time pass after each. The statics are reset and the World is built before the link and
// notification classes are initialised, so nothing of the previous input remains in them. Whatever
// the game sends meanwhile must decode as a GatewayRequest, and at the end the world must have
// collected no errors.
const bool has_client_frames = true;

void run_input(const std::string& bytes) {
  reset_statics();
  PalvenorUtils::InitUtilityManager({"0123456789abcdef", "0123456789abcdef0123456789abcdef"});
  World world;
  FirebaseDynamicLink_C::Initialize();
  FirebaseDynamicLink_C::instance->InitializeFirebase();
  PushNotifManager::Initialize();
  ApiConfig::SetOnSendingMessage([](const Message& message) {
    require(records::read_proto<records::GatewayRequest>(message.Mesage).has_value(),
            "the server can read what is asked");
  });
  for (auto& [client, pause, text] : split_frames(bytes)) {
    // Bit 0 of client decides: 1 is a push text, 0 a link. The other bits are ignored, so 3 acts
    // like 1.
    if (client & 1) PushNotifManager::HandleNotificationReceived(text);
    else links::open(text);
    // Pauses count quarter seconds: the 4 in the real inputs is one second of game time.
    world.step(pause * 250ms);
  }
  require(world.errors.empty(), "no link breaks anything: " + (world.errors.empty() ? "" : world.errors.front()));
  FirebaseDynamicLink_C::instance->OnDestroy();
}

std::vector<std::string> real_inputs() {
  std::vector<std::string> inputs;
  for (auto* kind : {"PlayNow", "AddFriend", "Refer"}) {
    const auto link = FirebaseDynamicLink_C().CreateAndDisplayLongLinkSocialHub(kind, "138");
    inputs.push_back(join_frames({{0, 4, "Come and play! " + link + "\nSee you"}}));
  }
  for (auto* text : {"Your friend Ann wants to play|0|42|push|Ann|match", "1|42|push|match", "2|42|push|match|beginner",
                     "3|42|push|match", "4|42|push|match"})
    inputs.push_back(join_frames({{1, 4, text}}));
  return inputs;
}
