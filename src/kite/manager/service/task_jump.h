#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace kite {

// Leads the player to where a task is done. `model` holds numbers separated by "|":
//   1  module|index                     for module 36: the chapter
//   2  scene|x|y        4  scene|-|x|y   (without a place: where the scene opens)
//   3  module|index|building type|page  opens it for the highest building of that type
//   5  guide            6  level|guide|level|guide...  the first whose level is reached
// The note, a text or its key, is shown as a hint afterwards.
void gotoHandler(std::int32_t goType, const std::string& model, const std::string& note = {});

// For the row of any table that has these columns.
template <class Row>
void gotoHandler(const Row& row) {
  if constexpr (requires { row.note; })
    gotoHandler(row.go_type, row.model, row.note);
  else
    gotoHandler(row.go_type, row.model);
}

// The numbers of such a text; at least `count`, the missing ones being 0.
std::vector<std::int32_t> jumpNumbers(const std::string& model, std::size_t count);

}  // namespace kite
