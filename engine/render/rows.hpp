// The small tables that the renderer reads itself.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace rt {

struct FileRow {
  std::vector<std::string>* columns;
  std::vector<std::string> cells;
  std::string_view operator[](std::string_view column) const;  // empty if there is none
  float number(std::string_view column) const;
};
std::vector<FileRow> read_rows(const std::string& file);  // "data/tables/NAME.tsv"

}  // namespace rt
