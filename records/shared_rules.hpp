// Rules that phones and servers must agree on.
#pragma once
#include <array>

namespace records {

inline constexpr int seconds_away = 45;                      // that a player may be away from a match, in total
inline constexpr std::array gems_for_recovery{0, 3, 5, 10};  // price of ending a character's rest at once, by rarity
// Cards for a character that a new level unlocks but the player already owns, by rarity.
inline constexpr std::array cards_instead{10, 4, 2, 1};
inline constexpr int seconds_for_a_gem = 600;     // of a kit bag's time, for each gem
inline constexpr int most_league_cups_a_day = 5;  // that a player adds for their team

// Values of GameResume at sign-in: an opponent, or a friend, waits for the player in a match.
inline constexpr const char *match_waits = "1", *friend_waits = "2";

// By number, with the names that `--kind` takes. Each kind has its own servers.
inline constexpr const char* kinds_of_build[]{"development", "staging", "master", "upload"};

}  // namespace records
