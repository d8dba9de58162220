#pragma once
#include <string>

#include "kite/config/table.h"

namespace kite {

// Pictures that are painted ahead of their use, in the order of the rows.
struct ResPreLoadCfg {
  enum Type { Sheets = 1, PackedSheets, Image, ImageAfterScene };

  std::int32_t id = 0;
  std::int32_t type = Sheets;  // the main screen waits only for sheets
  std::string path;            // a set of pictures that ResManager knows
};

}  // namespace kite
