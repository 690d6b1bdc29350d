// The player's badges, as the master server keeps them. What they are worth comes with the achievements.
#pragma once
#include "engine/engine.hpp"
#include "records/account.hpp"

struct AchievementManager {
  static inline records::ProtoAchivementBadge& badges = initially();
  static void InitAchievementBadgeLevelsOnResponse(const records::ProtoAchivementBadge& sent) { badges = sent; }
};
