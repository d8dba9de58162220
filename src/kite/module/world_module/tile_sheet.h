#pragma once
#include "kite/event/world/map.h"
#include "kite/event/world/scene.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/module/dialog_module.h"

namespace kite {

// The pop-up of something on a map: its picture, name and place above what its feature says of it.
// The sheet asks the server when it opens, and takes only the answers about its own tile:
//   void registerAll() override { onOwnTile(&CityScoutRsp::pos, _report); }
class TileSheet : public DialogModule {
 protected:
  virtual MapObject object() const = 0;
  virtual void askServer() {}
  virtual std::string title() const;
  virtual engine::NodeRef head();  // the picture, name and place, unless a feature says more
  virtual Nodes facts() = 0;       // made anew at each refresh, like the buttons
  virtual Nodes buttons() { return {}; }
  // The share button, and on the world map the bookmark.
  Nodes links();

  template <class Answer>
  void onOwnTile(std::int32_t Answer::* pos, std::optional<Answer>& kept) {
    kept.reset();
    on<Answer>([this, pos, &kept](Answer& answer) {
      if (answer.*pos != object().pos) return;
      kept = answer;
      refresh();
    });
  }

  void doLoad() override;

 private:
  engine::NodeRef initUI() override { return _room; }
  void doRefresh() override;
  void outsideClick() override { close(); }

  const engine::BoxRef _room = engine::column({.across = engine::Align::Fill}, {});
};

// What a place in a chat message consists of.
struct SharedTile {
  std::int32_t pos = 0;
  std::string name;
  std::int32_t lv = 0;
  std::int32_t color = 0;  // a quality; 0: plain
  int sceneId = WORLD_SCENE;
};
std::string tileSpan(const SharedTile& tile);

}  // namespace kite
