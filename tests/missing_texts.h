#pragma once
#include <gtest/gtest.h>

#include <ranges>

#include "kite/kit/text/lang.h"

namespace kite {

// Reports the keys without a text that were asked for since there were `before` of them. Each is
// noted only once, so a test that opens windows without this hides them from those that follow.
inline void reportMissingTexts(std::ptrdiff_t before) {
  for (const auto& key : missingTexts() | std::views::drop(before))
    ADD_FAILURE() << "There is no text " << key;
}

}  // namespace kite
