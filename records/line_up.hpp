// What makes a line-up valid. Opponents' games look its numbers up in their tables, so every line-up from outside is
// checked.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace records {

struct LineUp {
  struct Fielder {
    std::string character, position, distance;
  };
  std::vector<int> characters;  // in batting order
  int keeper = -1;
  std::vector<Fielder> field;

  // From any record that has tmChar, wkpId and field.
  template <class Record>
  static LineUp of(const Record& record) {
    LineUp line_up{{record.tmChar.begin(), record.tmChar.end()}, record.wkpId, {}};
    for (auto& fielder : record.field)
      line_up.field.push_back({fielder.id.value_or(""), fielder.p.value_or(""), fielder.d.value_or("")});
    return line_up;
  }
};

constexpr int character_count = 80;

// What is wrong with it; nothing if it may play.
std::optional<std::string> line_up_problem(const LineUp& line_up, const std::function<bool(int character)>& is_owned);

}  // namespace records
