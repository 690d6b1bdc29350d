// Several pictures that a server sends as one file.
#pragma once
#include "records/record.hpp"

namespace records {

struct PictureFile {
  Text Name;
  Bytes Png;
  JSON_FIELDS(Name, Png)
};
struct PictureBundle {
  std::vector<PictureFile> Pictures;
  JSON_FIELDS(Pictures)
};

}  // namespace records
