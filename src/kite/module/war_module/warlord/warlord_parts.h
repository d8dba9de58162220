#pragma once
#include "kite/event/war/warlord.h"
#include "kite/manager/war/kf_warlord_manager.h"
#include "look/widgets/bar.h"

// What the screens of the warlord war have in common.
namespace kite {

inline KfWarlordManager& warlord() { return the<KfWarlordManager>(); }

struct ProsperityMood {
  look::BarKind bar = look::BarKind::Red;
  engine::Color color;
};
ProsperityMood moodOf(const WarlordSelfInfoNotify& own);

}  // namespace kite
