#pragma once
#include <map>

#include "engine/zoom_view.h"
#include "kite/message/world/march.h"

namespace kite {

// The chevrons that flow along a march, to the right. The way that is covered already is pale.
void drawChevrons(engine::Pen& pen, float first, float last, float covered, engine::Color color);

// The marches on a map: a line for each, and its troop moving along it.
class MarchLayer final : public engine::Node {
 public:
  explicit MarchLayer(const engine::ZoomView& view);
  ~MarchLayer() override;
  void show();  // adds, renews and removes lines as the model has them now

 private:
  class Line;
  void showLine(const XingJunInfo& march);
  void advance();

  const engine::ZoomView& _view;
  std::map<std::pair<std::int64_t, std::int64_t>, engine::Ref<Line>> _lines;
};

}  // namespace kite
