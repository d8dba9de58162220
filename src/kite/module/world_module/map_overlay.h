#pragma once
#include <functional>
#include <vector>

#include "kite/kit/screen/module_manager.h"

// What lies over a map while an event is fought there, such as the display of a war. In its file:
//   const MapOverlayRow<KfWarlordInfoMod> display{KUAF_SCENE, KfWarlordManager::isWarlordOpen};
namespace kite {

struct MapOverlay {
  int sceneId = 0;
  std::function<bool()> isWanted;  // asked at each change of scene and of an event's state
  void (*open)();
  void (*close)();
};
std::vector<MapOverlay>& mapOverlays();

template <class Mod>
struct MapOverlayRow {
  MapOverlayRow(int sceneId, std::function<bool()> isWanted) {
    mapOverlays().push_back({sceneId, std::move(isWanted),
                             [] {
                               if (!isOpen<Mod>()) kite::open(Mod{});
                             },
                             [] { closeModule<Mod>(); }});
  }
};

}  // namespace kite
