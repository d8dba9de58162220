#include "kite/manager/login/res_manager.h"

#include "engine/sprite.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/manager/login/login_manager.h"
#include "look/scenery/base.h"

namespace kite {

void ResManager::beginLoadRes() {
  stop();
  for (const auto& tile : look::baseGround()) _waiting->push_back(tile.picture);
  the<LayerManager>().getLayer(HELL_LAYER)->add(_ground);
  addCaller(
      "ResLoadImage", [this] { return loadNext(); }, 0, 0);
}

void ResManager::stop() {
  reinit(Lifetime::Login);
  _ground->removeChildren();
}

// A picture gets its pixels when it is first drawn.
bool ResManager::loadNext() {
  _ground->removeChildren();
  if (_waiting->empty()) {
    the<LoginManager>().setLoadResourceCompelte();
    return true;
  }
  _ground->add(engine::make<engine::Sprite>(_waiting->back()));
  _waiting->pop_back();
  return false;
}

const ManagerRow<ResManager> resManagerRow;

}  // namespace kite
