#pragma once
#include <cstdint>

namespace kite {

// Picks from columns that a table has once for each quality, such as `value_1` to `value_6`.
template <class Column, class... More>
Column ofQuality(std::int32_t quality, const Column& first, const More&... more) {
  const Column* columns[] = {&first, &more...};
  const bool exists = quality >= 1 && quality <= std::int32_t(1 + sizeof...(more));
  return exists ? *columns[quality - 1] : Column{};
}

}  // namespace kite
