#pragma once
#include "kite/kit/screen/base_page.h"

namespace kite {

// The three star boxes of a chapter. A tap on one shows what it holds, and offers its claim.
class StarBoxes final : public BasePage {
 public:
  StarBoxes(engine::NodeRef container, float width) : BasePage(container), _width(width) {}
  void show(std::int32_t chapterId);
  void unload() override;

 private:
  void registerAll() override;
  void doRefresh() override;
  void showReward(int box);

  const float _width;
  std::int32_t _chapterId = 0;
};

}  // namespace kite
