#include "game/progression/trophies_data.hpp"

// Exactly 25 fewer counts as a stronger opponent.
int TrophiesData::change(const Row& row, int player, int opponent, bool won) {
  const int difference = opponent - player;
  const auto& pair = difference < -offset                          ? row.lower
                     : difference > -offset && difference < offset ? row.level
                                                                   : row.higher;
  return won ? pair[0] : pair[1];
}

int TrophiesData::GetTrophies(int player, int opponent, bool won) const {
  return player >= league_from ? GetTrophiesCountForLeague(player, opponent, won)
                               : GetTrophiesCountForArenas(player, opponent, won);
}
int TrophiesData::GetTrophiesCountForArenas(int player, int opponent, bool won) const {
  return change({{29, -9}, {30, -8}, {31, -7}}, player, opponent, won);
}
int TrophiesData::GetTrophiesCountForLeague(int player, int opponent, bool won) const {
  return change(league_.at(std::min((player - league_from) / 100, int(league_.size()) - 1)), player, opponent, won);
}
