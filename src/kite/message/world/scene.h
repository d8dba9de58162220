#pragma once

namespace kite {

// The scenes behind all windows, by the numbers under which links and tables know them.
enum SceneId : int {
  BASE_SCENE = 1001,
  WORLD_SCENE = 1002,
  KUAF_SCENE = 1003,  // cross-server
  DFDJ_SCENE = 1004,  // peak war
};

}  // namespace kite
