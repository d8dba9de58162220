/*
 * Registers the manager, whose one flag says whether a sweep is running.
 */
#include "kite/manager/campaign/sweep_manager.h"

namespace kite {

const ManagerRow<SweepManager> sweepManagerRow;

}  // namespace kite
