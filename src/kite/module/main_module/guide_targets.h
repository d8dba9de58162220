#pragma once
#include "engine/node.h"

// The buttons that guides point at. None while its window does not show it.
namespace kite {

engine::Node* getFirstUstBtn();   // of the bag
engine::Node* getProduceBtn();    // of a factory
engine::Node* getTabBtn();        // to its queue
engine::Node* getSpeedBtn();      // of the first order in the queue's own window
engine::Node* getMaxPowerBtn();   // the auto-fill of the troops screen
engine::Node* getJiangLingBtn();  // that of its officers

}  // namespace kite
