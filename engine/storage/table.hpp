// Tables from data/tables/NAME.tsv; a name with a folder is the path of the file. The first line names the columns, and
// every other line is a row. Lists in a cell are separated by blanks ("3 4 5", or "1,0,2 0,0,1" for vectors). Lines
// that begin with # are comments.
//    struct Arena { int trophies = 0; std::vector<int> coins; TABLE_ROW(trophies, coins) };
//    std::vector<Arena> arenas = read_table<Arena>("arenas");
// What is missing or can't be read is reported with file and line, and the field keeps its default.
#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/runtime/scene.hpp"
#include "engine/runtime/values.hpp"

#define TABLE_ROW SCENE_RECORD

namespace rt {

class TableFile {
 public:
  explicit TableFile(std::string_view name);
  std::size_t size() const { return rows_.size(); }
  int column(std::string_view name) const;  // -1, and a report, if there is none
  std::string_view cell(std::size_t row, int column) const;
  void report(std::size_t row, int column) const;  // that the cell can't be read

 private:
  std::string path_, text_;
  std::vector<std::string_view> columns_;
  std::vector<std::vector<std::string_view>> rows_;
};

template <class T>
bool read_cell(std::string_view text, T& value) {
  return read_value(text, value);
}
template <class T>
bool read_cell(std::string_view text, std::vector<T>& list) {
  list.clear();
  for (auto item : split(text, ' '))
    if (!read_value(item, list.emplace_back())) return false;
  return true;
}
template <class T, std::size_t N>
bool read_cell(std::string_view text, std::array<T, N>& list) {
  auto items = split(text, ' ');
  for (std::size_t i = 0; i < N; ++i)
    if (i >= items.size() || !read_value(items[i], list[i])) return false;
  return items.size() == N;
}

template <class Row>
std::vector<Row> read_table(std::string_view name) {
  const TableFile file(name);
  std::vector<int> columns;
  Row().scene_fields([&](std::string_view field, auto&) { columns.push_back(file.column(field)); });
  std::vector<Row> rows(file.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    std::size_t next = 0;
    rows[i].scene_fields([&](std::string_view, auto& field) {
      const int column = columns[next++];
      if (column < 0) return;
      auto value = field;
      if (read_cell(file.cell(i, column), value)) field = std::move(value);
      else file.report(i, column);
    });
  }
  return rows;
}

}  // namespace rt
