// The badges of a career, as both the game and the master server count them.
#pragma once
#include "engine/storage/table.hpp"

namespace records {

struct Badge {  // a row of data/tables/badges.tsv: what the next badge of each track takes
  int high_score = 0, total_runs = 0, total_wickets = 0, win_streak = 0;
  TABLE_ROW(high_score, total_runs, total_wickets, win_streak)
};

}  // namespace records
