#include "engine/storage/table.hpp"

#include <algorithm>

#include "engine/runtime/errors.hpp"
#include "engine/storage/files.hpp"

namespace rt {

TableFile::TableFile(std::string_view name)
    : path_(name.find('/') == name.npos ? "data/tables/" + std::string(name) + ".tsv" : std::string(name)) {
  if (auto text = read_whole_file(installed_path(path_))) text_ = std::move(*text);
  else log(Level::error, path_ + ": there is no such table");
  for (std::string_view remaining = text_; !remaining.empty();) {
    const auto end = std::min(remaining.find('\n'), remaining.size());
    auto line = remaining.substr(0, end);
    remaining.remove_prefix(std::min(end + 1, remaining.size()));
    if (line.ends_with('\r')) line.remove_suffix(1);
    if (line.empty() || line.starts_with('#')) continue;
    if (columns_.empty()) columns_ = split_all(line, '\t');
    else rows_.push_back(split_all(line, '\t'));
  }
}

int TableFile::column(std::string_view name) const {
  const auto found = std::ranges::find(columns_, name);
  if (found != columns_.end()) return int(found - columns_.begin());
  if (!columns_.empty()) log(Level::error, path_ + ": there is no column '" + std::string(name) + "'");
  return -1;
}

std::string_view TableFile::cell(std::size_t row, int column) const {
  const auto& cells = rows_[row];
  return std::size_t(column) < cells.size() ? cells[column] : std::string_view();
}

void TableFile::report(std::size_t row, int column) const {
  log(Level::error, path_ + ", row " + std::to_string(row + 1) + ": " + std::string(columns_[column]) + " '" +
                        std::string(cell(row, column)) + "' can't be read");
}

}  // namespace rt
