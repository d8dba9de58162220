#pragma once
#include "kite/message/war/event_state.h"
#include "server/calendar.h"

namespace server {

// Sends the stage of a calendar event as KfzStateNotify `id`: at each login, and to everybody
// online when a stage begins. The notice carries the stage's state, sub-state and times, and the
// run as `num`; `adjust` may add to it or change it for each player. Whoever joins or leaves a
// corps is told once more.
using AdjustNotice = std::function<void(const World&, RoleId, kite::KfzStateNotify&)>;
void announces(EventId event, std::int32_t id, AdjustNotice adjust = {});

}  // namespace server
