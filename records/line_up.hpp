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
    LineUp side{{record.tmChar.begin(), record.tmChar.end()}, record.wkpId, {}};
    for (auto& placed : record.field)
      side.field.push_back({placed.id.value_or(""), placed.p.value_or(""), placed.d.value_or("")});
    return side;
  }
};

constexpr int characters_in_all = 80;

// What is wrong with it; nothing if it may play.
std::optional<std::string> fault(const LineUp& side, const std::function<bool(int character)>& owned);

}  // namespace records
