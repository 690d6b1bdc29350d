// Pictures that a server hands out together.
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
