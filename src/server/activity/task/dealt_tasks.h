#pragma once
#include "server/activity/run.h"

namespace server {

// Some tasks of a list, dealt at random. They count what is done from then on, and the player can
// have new ones for gold.
struct DealtTasks {
  const char* list;       // the column with their ids
  std::int32_t firstRow;  // of the rows that name them in `value1`
  std::int32_t renewal;   // the key of a purchase of new ones
};
void dealFirstTasks(Run& run, const DealtTasks& tasks);
void showDealtTasks(Run& run, const DealtTasks& tasks);
// Rewards that wait are claimed with it.
void renewTasks(Run& run, const DealtTasks& tasks);

}  // namespace server
