#pragma once
#include <map>
#include <string>
#include <vector>

#include "kite/core/fields.h"
#include "kite/event/world/scene.h"
#include "kite/game/base_manager.h"
#include "kite/kit/screen/scene.h"

namespace kite {

// A building as the base shows it.
struct SceneBuilding {
  std::int32_t id = 0;
  engine::Point at;  // the middle of its ground, on the land
  std::string kind;  // as drawn (look::building); an unknown one is an empty plot
  std::int32_t level = 0;
  std::string name;    // without one it has no plate
  Countdown leftTime;  // of the work on it
  std::int64_t totalTime = 0;
  bool raisable = false;  // its next level can be had now
  std::string sign;       // icon of what waits for a tap there, above the roof
  friend bool operator==(const SceneBuilding&, const SceneBuilding&) = default;
};

// What everybody may ask and tell about the scene behind the windows. The screen "World" draws it.
class SceneManager final : public BaseManager {
 public:
  int getSceneId() const { return getScene() ? _shown->id : BASE_SCENE; }
  std::shared_ptr<Scene> getScene() const { return _shown->scene.lock(); }  // none before the login
  int getLastSceneId() const { return _shown->id; }  // also after a lost connection
  float getScale() const;
  engine::Point getFocusPoint() const;  // in the middle of the screen, times the scale
  engine::Node* getObjContainer() const;
  engine::Node* getObj(std::int64_t key) const;
  void removeAllObjs();
  void stopScroll();
  void setSceneVisible(bool visible);

  // The feature that owns buildings calls this whenever one of them changes.
  void setBuildings(std::vector<SceneBuilding> buildings);
  // What another feature puts among them, or changes; it hears the taps on it as well.
  void setLandmark(SceneBuilding landmark);
  std::vector<SceneBuilding> getBuildings() const;  // both

  // For the screen that draws the scenes, and owns them.
  void show(int id, std::shared_ptr<Scene> scene) { *_shown = {id, scene}; }

 private:
  struct Shown {
    int id = BASE_SCENE;
    std::weak_ptr<Scene> scene;
  };
  Lasting<Shown> _shown{this};
  PerLogin<std::vector<SceneBuilding>> _buildings{this};
  PerLogin<std::map<std::int32_t, SceneBuilding>> _landmarks{this};
  PerLogin<std::shared_ptr<void>> _cover{this};
};

}  // namespace kite
