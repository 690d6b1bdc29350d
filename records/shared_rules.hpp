// Rules that phones and servers must agree on.
#pragma once
#include <array>

namespace records {

inline constexpr int seconds_away = 45;                      // that a player may be absent from a match, in all
inline constexpr std::array gems_for_recovery{0, 3, 5, 10};  // end a character's rest at once, by his rarity
inline constexpr std::array cards_instead{10, 4, 2, 1};      // of a new level's man who is his already, by rarity
inline constexpr int seconds_for_a_gem = 600;                // of a kit bag's time
inline constexpr int most_league_cups_a_day = 5;             // that a player adds to his team's

// As GameResume: his opponent, or his friend, waits in a match for him who has signed in.
inline constexpr const char *match_waits = "1", *friend_waits = "2";

// By number, and as `--kind` names them: each has servers of its own.
inline constexpr const char* kinds_of_build[]{"development", "staging", "master", "upload"};

}  // namespace records
