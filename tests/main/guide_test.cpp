#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/message/login/login.h"
#include "kite/message/main/guide.h"

namespace kite {
namespace {

struct GuideTest : testing::Test, Client {
  GuideManager& guides = the<GuideManager>();
};

TEST_F(GuideTest, KeepsTheLargestStepOfEachGuide) {
  receive(PlayerLoginRes{.guideId = 12, .guidList = {{7, 5}, {7, 2}, {8, 1}}});
  EXPECT_EQ(guides.getCurGuideId(), 12);
  guides.reqSaveGuide(7, 2, 70);
  guides.reqSaveGuide(8, 3, 80);
  guides.reqSaveGuide(0, 1, 1);
  EXPECT_EQ(sent<SaveGuideStepReq>().size(), 2u);
  EXPECT_EQ(guides.getGuideCompleteIndex(7), 5);
  EXPECT_EQ(guides.getGuideCompleteIndex(8), 3);
  EXPECT_EQ(guides.getGuideCompleteIndex(9), 0);
  EXPECT_EQ(guides.getCurGuideId(), 8);
}

TEST_F(GuideTest, AGuideThatCannotBeShownLocksNobodyOut) {
  receive(PlayerLoginRes{});
  EXPECT_EQ(guides.getCurGuideId(), 1);
  open(MainMod{});
  EXPECT_EQ(guides.getCurGuideId(), GuideManager::none);
  EXPECT_TRUE(the<ModuleManager>().getModule("MainMod")->getRoot().shown());
  EXPECT_EQ(sent<GuideOutVillageReq>().size(), 1u);
  the<ModuleManager>().disposeAllModules();
  open(MainMod{});
  EXPECT_TRUE(sent<GuideOutVillageReq>().empty());
}

}  // namespace
}  // namespace kite
