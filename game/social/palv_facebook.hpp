// The social network's own library. It comes with the friends.
#pragma once
#include "game/analytics/services.hpp"

struct PalvFacebook {
  static void Initialize() { ServiceCalls::note("PalvFacebook,Initialize"); }
};
