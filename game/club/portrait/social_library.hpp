// PalvFacebook: starts the social network's own library.
#pragma once
#include "engine/platform/social_network.hpp"
#include "engine/runtime/errors.hpp"
#include "game/club/reports/services.hpp"

namespace game {

struct PalvFacebook {
  static void Initialize() {
    ServiceCalls::count_call("PalvFacebook,Initialize");
    if (social_network::initialised()) social_network::activate_app();
    else social_network::initialise(InitCallback);
  }
  static void InitCallback() {
    if (!social_network::initialised()) return log(Level::info, "Failed to Initialize the Facebook SDK");
    log(Level::info, "Facebook Initialized");
    social_network::activate_app();
  }
};

}  // namespace game
