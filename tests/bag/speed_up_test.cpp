/*
 * Tests the window that shortens a building's timer with items, gold or a free finish. Each case
 * starts from a fresh login with one running timer, opens the window and then follows the request
 * that a tap brings about. The number of items has to fit the time that is left at the moment of
 * sending, as time passes and help from the corps arrives while windows and questions are open.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/bag/bag.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/build.h"
#include "kite/message/corps/corps.h"
#include "kite/message/login/login.h"

namespace kite {
namespace {

// The number is in minutes: Any480 is the 8-hour Speed-up.
enum : std::int32_t {
  Any5 = 24000001,
  Any60 = 24000004,
  Any480 = 24000005,
  Make15 = 24000101,
  Build15 = 24000103,
  Build60 = 24000104
};

struct SpeedUpTest : testing::Test, Client {
  // Can be called again within a test, as it first closes the windows and resets the game. Places
  // are numbered from 0 in the order of the items, and left is in seconds.
  void start(std::vector<ItemCount> items, std::int64_t left, double freeSeconds = 0) {
    the<ModuleManager>().disposeAllModules();
    game.reinitAll();
    receive(PlayerLoginRes{.playerData = {{{"jinBi", 50}}, {}},
                           .buildData = {{.id = 101, .type = 1, .lv = 5, .leftTime = {left}}}});
    BagInfoRsp bag;
    for (const auto& [id, count] : items)
      bag.baseBagList.push_back(
          {.pos = std::int32_t(bag.baseBagList.size()), .itemId = id, .count = count});
    receive(bag);
    open(ItemSpeedUpMod{{.id = 101, .index = 1, .left = {left}, .freeSeconds = freeSeconds}});
    play(0.3);
  }
  // Finds the row by its text and taps at that height, in the column where the buttons stand.
  void tapFor(std::string_view row) {  // its button
    const auto* text = showing(row);
    ASSERT_TRUE(text) << row;
    tap({530, text->toScreen({}).y});
    play(0.3);
  }
};

TEST_F(SpeedUpTest, OffersWhatFitsTheTimer) {
  // 301 seconds with the last 240 free leave 61 until then, of which a little has passed when the
  // window shows 01:00. The assembly order is held but doesn't fit a building.
  start({{Any5, 1}, {Make15, 1}, {Build60, 1}}, 301, 240);
  for (const auto* text :
       {"5-min Speed-up", "60-min Work Shift", "Free in 01:00", "Finish now for 4 gold"})
    EXPECT_TRUE(showing(text)) << text;
  EXPECT_FALSE(showing("15-min Assembly Order"));
  tapFor("Finish Free");
  EXPECT_TRUE(sent<BuildAccUpgrateReq>().empty());

  play(61);
  EXPECT_FALSE(showing("5-min Speed-up"));
  tapFor("Finish Free");
  EXPECT_EQ(sent<BuildAccUpgrateReq>().size(), 1);
  EXPECT_FALSE(isOpen<ItemSpeedUpMod>());
}

TEST_F(SpeedUpTest, BecomesFreeWhileThatRowIsOutOfView) {
  start({{Any5, 1}, {Any60, 1}, {Any480, 1}, {Build15, 1}, {Build60, 1}}, 301, 240);
  drag({{320, 400}, {320, 700}});
  EXPECT_FALSE(showing("Finish Free"));
  play(61);
  EXPECT_TRUE(showing("Finish Free"));
  EXPECT_FALSE(showing("60-min Speed-up"));
}

TEST_F(SpeedUpTest, UsesAsManyItemsAsItTakes) {
  struct Case {
    std::int32_t itemId;
    std::int64_t owned, left, offered;  // 0: asks whether to waste so much
  };
  // A 60-minute item is used without a question if at least half of it counts: 1802 seconds left
  // is just over the 1800, 1799 just under. Five-minute items go up to what is needed, 1500 / 300
  // = 5, or to the 3 that are owned.
  const Case cases[] = {{Any60, 1, 1802, 1}, {Any60, 1, 1799, 0}, {Any60, 3, 3000, 1},
                        {Any60, 3, 1700, 0}, {Any5, 3, 1500, 3},  {Any5, 9, 1500, 5}};
  for (const auto& [itemId, owned, left, offered] : cases) {
    SCOPED_TRACE(std::to_string(owned) + " for " + std::to_string(left));
    start({{itemId, owned}}, left);
    tapFor(itemId == Any5 ? "5-min Speed-up" : "60-min Speed-up");
    if (offered == 0) tap("Confirm");
    if (offered > 1) tap("Use");
    const auto used = sent<CommonSpeedUpReq>();
    ASSERT_EQ(used.size(), 1);
    // A confirmed waste uses one item.
    EXPECT_EQ(used[0].count, std::max<std::int64_t>(offered, 1));
    EXPECT_FALSE(isOpen<ItemSpeedUpMod>());
    EXPECT_FALSE(isOpen<SpeedUpBatchUseMod>());
  }
}

TEST_F(SpeedUpTest, KeepsItemsThatHelpHasMadeNeedless) {
  // 2650 / 300 rounds up to 9. Help cuts the timer to 1900, for which 7 are enough, although the
  // window had offered 9.
  start({{Any5, 9}}, 2650);
  tapFor("5-min Speed-up");
  EXPECT_TRUE(showing("Amount: 9 / 9"));
  receive(CorpsHelpNotify{.type = 1, .buildId = 101, .time = {1900}});
  tap("Use");
  EXPECT_EQ(sent<CommonSpeedUpReq>().at(0).count, 7);

  // The second item would serve for only 100 of its 3600 seconds, hence the question. After the
  // help 3500 seconds are left and one item covers them.
  start({{Any60, 2}}, 3700);
  tapFor("60-min Speed-up");
  tap("Use");
  receive(CorpsHelpNotify{.type = 1, .buildId = 101, .time = {3500}});  // while the game asks
  tap("Confirm");
  EXPECT_EQ(sent<CommonSpeedUpReq>().at(0).count, 1);

  // Only 100 seconds remain until the finish is free, and 110 pass before the answer.
  start({{Any480, 1}}, 400, 300);
  tapFor("8-hour Speed-up");
  play(110);
  tap("Confirm");
  EXPECT_TRUE(sent<CommonSpeedUpReq>().empty()) << "the rest is free by now";
}

TEST_F(SpeedUpTest, EndsWithItsTimer) {
  start({{Any5, 3}}, 700);
  tapFor("5-min Speed-up");
  EXPECT_TRUE(isOpen<SpeedUpBatchUseMod>());
  // The timer runs out while both windows are open, and both must close by themselves.
  play(700);
  EXPECT_FALSE(isOpen<SpeedUpBatchUseMod>());
  EXPECT_FALSE(isOpen<ItemSpeedUpMod>());
}

}  // namespace
}  // namespace kite
