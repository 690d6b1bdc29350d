#include "game/pitch/batting/right_shots.hpp"

#include "game/core/table.hpp"

namespace game {

std::string_view names_of(OutType) {
  return "OEKeeper, IEKeeper, OEBalloon, OESlips, IEBowled, Stumping, Miss, Runs, IEBalloon";
}

int ShotSectorStruct::GetRandomAngleInBetween() const {
  log("A random angle from " + std::to_string(startAngle) + " to " + std::to_string(endAngle));
  return startAngle < endAngle ? random_int(startAngle, endAngle) : endAngle;
}

std::string ShotAllocation::ToString() const {
  std::string text;
  for (int count : {aerial, grounded, block, outsideEdge, insideEdge, balloon, bowled, lbw})
    text += (text.empty() ? "" : " ") + std::to_string(count);
  return text;
}

namespace {
struct CellRow {
  int cell = 0;
  std::vector<int> right0, right1, right2;
  std::array<int, 10> out{}, missed{};
  TABLE_ROW(cell, right0, right1, right2, out, missed)
};

CharactersBattingData::Tables read_tables() {
  CharactersBattingData::Tables tables{};
  std::ranges::fill(&tables.btMaster[0][0][0], &tables.btMaster[0][0][0] + 24 * 3 * 10, -1);
  for (auto& row : read_table<CellRow>("batting_cells")) {
    if (row.cell < 0 || row.cell >= CharactersBattingData::cells) {
      log(Level::error, "data/tables/batting_cells.tsv: there is no cell " + std::to_string(row.cell));
      continue;
    }
    int lateral = 0;
    for (auto* right : {&row.right0, &row.right1, &row.right2}) {
      for (int sector : *right)
        if (sector >= 0 && sector < 10) tables.btMaster[row.cell][lateral][sector] = 3;
      ++lateral;
    }
    std::ranges::copy(row.out, tables.btMasterOut[row.cell]);
    std::ranges::copy(row.missed, tables.btMasterMissShotIndex[row.cell]);
  }
  return tables;
}
}  // namespace

const CharactersBattingData::Tables& CharactersBattingData::tables() {
  static const Tables tables = read_tables();
  return tables;
}

const std::array<ShotSectorStruct, 10>& CharactersBattingData::ShotSectorStructs() {
  static constexpr std::array<ShotSectorStruct, 10> angles{{{0, 180, 195},
                                                            {1, 195, 225},
                                                            {2, 225, 310},
                                                            {3, 310, 335},
                                                            {5, 10, 20},
                                                            {6, 20, 50},
                                                            {7, 50, 135},
                                                            {8, 135, 165},
                                                            {9, 165, 180},
                                                            {4, 335, 10}}};
  return angles;
}

void CharactersBattingData::Initialize() { log("The batting tables are ready"); }

}  // namespace game
