// Rules that phones and servers must agree on.
#pragma once
#include <array>

namespace records {

inline constexpr int max_seconds_away = 45;                  // that a player may be away from a match, in total
inline constexpr std::array gems_for_recovery{0, 3, 5, 10};  // price of ending a character's rest at once, by rarity
inline constexpr int cards_after_rest = 5;                   // matches that a character can play then
// They stand in for resting characters, so every player has them and they never tire. The last one keeps wicket.
inline constexpr std::array substitutes{23, 33, 36, 45, 1, 8, 67, 77};
inline constexpr int max_character_level = 11;                              // counted from 0
inline constexpr int pack_character = 21, pack_jersey = 0, pack_shoes = 9;  // in the welcome pack
// Cards for a character that a new level unlocks but the player already owns, by rarity.
inline constexpr std::array cards_for_owned_character{10, 4, 2, 1};
inline constexpr int seconds_per_gem = 600;        // of a kit bag's time, for each gem
inline constexpr int max_league_cups_per_day = 5;  // that a player adds for their team

// Values of GameResume at sign-in: an opponent, or a friend, waits for the player in a match.
inline constexpr const char *opponent_waiting = "1", *friend_waiting = "2";

// By number, with the names that `--kind` takes. Each kind has its own servers.
inline constexpr const char* build_kinds[]{"development", "staging", "master", "upload"};

}  // namespace records
