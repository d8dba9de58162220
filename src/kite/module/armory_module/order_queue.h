#pragma once
#include <functional>
#include <vector>

#include "engine/node.h"
#include "kite/message/build/timer.h"
#include "kite/message/records.h"

// The queue of a factory, a plant or the workshop.
namespace kite {

// Whether the queue takes one more order. If not, the player is told that it is as long as can be,
// or gets the gift that makes it longer; else `offerMore` runs.
bool checkOrderPlace(TimerKind kind, std::size_t orders, const std::function<void()>& offerMore);

enum class QueuePlace : std::uint8_t { Tab, Dialog };
// A row for each order and each free place, and the way to more places. A tap on a free place calls
// `toProducts`.
engine::NodeRef orderQueue(TimerKind kind, const std::vector<ProduceUnit>& orders,
                           QueuePlace where = QueuePlace::Tab,
                           const std::function<void()>& toProducts = {});
// The content of a queue's tab, which scrolls: a picture of what is being made, and the queue.
engine::NodeRef queuePage(TimerKind kind, const std::vector<ProduceUnit>& orders,
                          const std::function<void()>& toProducts);

}  // namespace kite
