#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/special/ids.h"

namespace kite::activity {
namespace {

// The record's `param` is the time at which the battles open.
const ActivityRow peakWarNotice({
    .id = GameDef::YYHD_ACT_12142_ID,
    .period = Period::Whole,
    .parts = {OwnPart{"activity_tab_info"}},
});

}  // namespace
}  // namespace kite::activity
