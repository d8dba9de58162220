#include "kite/kit/tips_word_manager.h"

#include <gtest/gtest.h>

#include "client.h"
#include "kite/kit/layer_manager.h"

namespace kite {
namespace {

TEST(Tips, SeveralAtOnceStandClearOfEachOther) {
  Client client;
  auto& tips = the<TipsWordManager>();
  for (const auto* text : {"one", "two", "two", "two", "three"}) tips.showWord(text);
  tips.showPowerUp(1000, 1500);
  tips.showPowerUp(1500, 1200);
  client.play(1.2);
  const auto& shown = the<LayerManager>().getLayer(PLOT_LAYER)->children().back()->children();
  std::vector<std::string> names;
  for (std::size_t i = 0; i < shown.size(); ++i) {
    names.push_back(shown[i]->name());
    const auto area = shown[i]->bounds();
    const float above = i > 0 ? shown[i - 1]->bounds().y : 1000;
    EXPECT_GE(above, area.y + area.height);
  }
  EXPECT_EQ(names, (std::vector<std::string>{"one", "two", "three", "1,500"}));
  client.play(4);
  EXPECT_TRUE(shown.empty());
}

}  // namespace
}  // namespace kite
