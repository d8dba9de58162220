#pragma once
#include "kite/rule/activity/collect/ids.h"
#include "kite/rule/activity/descriptor.h"

// The weapon collection: all players hand in parts, which complete one stage after the other here,
// and one region after the other on all servers together.
namespace kite::activity {

// In these rows the status is the number of the present stage or region, and the value what has
// been collected for it.
enum CollectionRow : std::int32_t { StageRow = 1, RegionRow = 2 };

struct CollectionStep {
  std::int32_t number = 0;  // 0: not known yet; one more than there are: all are complete
  std::int64_t collected = 0;
};
// Where a collection stands that has so many parts in all. `targets` is a column.
CollectionStep stepAt(const ActivityState& state, std::string_view targets, std::int64_t parts);
CollectionStep stepOf(const ActivityState& state, CollectionRow row);
// What a stage or region shows: all of its target once it is passed, nothing before its turn.
std::int64_t collectedFor(const CollectionStep& now, std::int32_t number, std::int64_t target);

}  // namespace kite::activity
