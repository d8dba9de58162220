#pragma once
#include "kite/module/activity_module/view.h"

namespace kite::activity {

// Asks the corps for a gift of an activity, or for one of its cards, by a link in the chat.
void askCorps(std::int32_t actId, std::int32_t card = 0, int place = 0);
// For ViewRow::selected of those activities: whoever has opened it by such a link gives something.
void answerLink(const Context& context);

}  // namespace kite::activity
