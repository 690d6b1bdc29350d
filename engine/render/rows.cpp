/*
 * Parses tab-separated tables: the first line that is neither empty nor a comment names the
 * columns, and the later ones become rows that share this list of names and find their cells
 * through it.
 */
#include "engine/render/rows.hpp"
#include <sstream>
#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/files.hpp"

namespace rt {

std::string_view FileRow::operator[](std::string_view column) const {
  // A row may have fewer cells than there are columns; the missing ones count as empty.
  for (std::size_t i = 0; i < columns->size() && i < cells.size(); ++i)
    if ((*columns)[i] == column) return cells[i];
  return {};
}

float FileRow::number(std::string_view column) const {
  float value = 0;
  read_value((*this)[column], value);
  return value;
}

std::vector<FileRow> read_rows(const std::string& file) {
  auto text = read_whole_file(shipped(file));
  if (!text) log(Level::warning, "No table " + file);
  std::istringstream lines(text.value_or(""));
  auto* columns = new std::vector<std::string>;  // lives as long as the program, like the tables
  std::vector<FileRow> rows;
  for (std::string line; std::getline(lines, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::vector<std::string> cells;
    std::istringstream parts(line);
    // Empty cells between two tabs are kept, so that the following ones stay in their columns.
    for (std::string cell; std::getline(parts, cell, '\t');) cells.push_back(cell);
    if (columns->empty()) *columns = std::move(cells);
    else rows.push_back({columns, std::move(cells)});
  }
  return rows;
}

}  // namespace rt
