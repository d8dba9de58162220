/*
 * Checks crystals at three levels: the bare rules, the server's handling of requests, and the
 * marks that the client shows after receiving messages. Crystals share one numbering of places in
 * the bag: loose ones lie at small numbers from 1, set ones at socket numbers such as 1011.
 * Wearing, swapping and removing are all moves between such places, so the server tests follow the
 * contents of the bag from step to step.
 */
#include "client.h"
#include "kite/manager/ship/yuan_jing_factory_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/campaign/fight.h"
#include "server/bag/bag.h"
#include "server/phone.h"

namespace server {
namespace {

constexpr std::int32_t ruby = 70900211, ruby2 = 70900212, emerald = 70900221, sapphire = 70900231;
constexpr std::int32_t topaz = 70900241, drill = 70900020;

// No grade is not the same as grade 0: one crystal yields 3000 without the activity and 4000 with
// its lowest grade. Three crystals already reach 10000, and a fourth is not a better try but gives
// 0.
TEST(CrystalRule, AddsTheActivityBonusToOneOrTwoCrystals) {
  const struct {
    std::int32_t count;
    std::optional<std::int32_t> grade;
    std::int64_t rate;
  } cases[] = {{1, {}, 3000}, {1, 0, 4000}, {1, 3, 6000}, {2, 9, 10000}, {3, 3, 10000}, {4, 1, 0}};
  for (const auto& [count, grade, rate] : cases)
    EXPECT_EQ(compoundRate(count, grade), rate) << count;
}

TEST(CrystalRule, ActivatesHiddenAttributesWithEnoughCrystals) {
  SetCrystals set{{1011, ruby, 1}, {1012, emerald, 1}, {1014, 7, 1}};
  EXPECT_EQ(positionProperties(1, set), (CrystalProperties{{135, 100}, {136, 100}}));
  // The sapphire adds property 61 with 100 and lifts 135 from 100 to 300, while 136 stays.
  set.push_back({1013, sapphire, 1});
  EXPECT_EQ(positionProperties(1, set), (CrystalProperties{{61, 100}, {135, 300}, {136, 100}}));
}

struct CrystalServer : testing::Test {
  CrystalServer() {
    server.change(anna.id, [](Player& p) {
      p.role.dengJi = 60;
      giveAll(p, {{ruby, 4}, {emerald, 1}, {topaz, 1}, {drill, 1}});  // positions 1 to 3
    });
    anna.heard();
  }
  std::map<std::int32_t, std::int32_t> bag() {
    std::map<std::int32_t, std::int32_t> items;
    for (const auto& item : anna.ask(BagInfoReq{}).get<BagInfoRsp>().partBagList)
      items[item.pos] = item.itemId;
    return items;
  }
  // Asks for the same troop of 100 in whichever position, so a difference between two results
  // comes from the position.
  std::int64_t powerIn(std::int32_t position) {
    return anna.ask(TroopPowerReq{0, anna.id, {{position, 11010001, 100}}})
        .get<TroopPowerRsp>()
        .power;
  }

  LocalServer server;
  Phone anna{server, "anna"};
};

// The cases build on each other. The ruby goes into 1011, a second one may replace it there, and
// the emerald goes into 1012 and with target 0 back to the loose ones. A move from a loose place
// to target 0 is impossible.
TEST_F(CrystalServer, SetsCrystalsOnlyWhereTheyFitAndStrengthensThatPosition) {
  const struct {
    std::int32_t pos, target, refusal;
  } cases[] = {{1, 1011, 0},
               {1, 1012, Code::CrystalDoesNotFit},
               {3, 1012, Code::CrystalDoesNotFit},
               {3, 1014, Code::SocketLocked},
               {9, 1012, Code::Impossible},
               {1, 0, Code::Impossible},
               {1, 1011, 0},
               {2, 1012, 0},
               {1012, 0, 0}};
  for (const auto& [pos, target, refusal] : cases)
    EXPECT_EQ(anna.ask(CrystalWearReq{pos, target}).refusal(), refusal) << pos << " to " << target;
  EXPECT_GT(powerIn(1), powerIn(2));

  server.change(anna.id, [](Player& p) { --p.role.dengJi; });
  EXPECT_EQ(anna.ask(CrystalOpenHoleReq{1014}).refusal(), Code::LevelTooLow);
  server.change(anna.id, [](Player& p) { ++p.role.dengJi; });
  // Sockets open in order, so 1015 stays locked while 1014 is closed.
  EXPECT_EQ(anna.ask(CrystalOpenHoleReq{1015}).refusal(), Code::SocketLocked);
  EXPECT_EQ(anna.ask(CrystalOpenHoleReq{1014}).refusal(), 0);
  // The one drill was spent on 1014.
  EXPECT_EQ(anna.ask(CrystalOpenHoleReq{1024}).refusal(), Code::TooFew);
  EXPECT_EQ(anna.ask(CrystalWearReq{3, 1014}).refusal(), 0);
  EXPECT_EQ(bag(), (std::map<int, int>{{1, ruby}, {2, emerald}, {1011, ruby}, {1014, topaz}}));
}

TEST_F(CrystalServer, RestoresAPresetAsFarAsItsCrystalsAreLeft) {
  anna.ask(CrystalWearReq{1, 1011});
  anna.ask(CrystalWearReq{1, 1021});
  EXPECT_EQ(anna.ask(CrystalUseReq{1}).refusal(), Code::NoCrystalPreset);
  EXPECT_EQ(anna.ask(CrystalSettingReq{1}).get<CrystalListRsp>().id, 1);
  EXPECT_EQ(anna.ask(CrystalCompoundReq{1021, 1}).refusal(), Code::Impossible);
  // Two of the four rubies are set, so just two lie loose and three are asked for.
  EXPECT_EQ(anna.ask(CrystalCompoundReq{1, 3}).refusal(), Code::TooFew);
  // The emerald takes the ruby's place in 1021. That frees a third loose ruby, and the compound
  // below succeeds.
  anna.ask(CrystalWearReq{2, 1021});
  EXPECT_EQ(anna.ask(CrystalCompoundReq{1, 3}).get<CrystalCompoundRsp>().itemId, ruby2);

  // The preset wants two rubies, but three of the four became one ruby2. Socket 1011 keeps the
  // last one and 1021 is left empty, which is the one missing. Ruby, ruby2, emerald and topaz make
  // the four entries below.
  EXPECT_EQ(anna.ask(CrystalUseReq{1}).get<CrystalUseRsp>().missing, 1);
  const auto items = bag();
  EXPECT_EQ(items.at(1011), ruby);
  EXPECT_FALSE(items.contains(1021));
  EXPECT_EQ(items.size(), 4) << "nothing is lost";
}

struct CrystalClient : testing::Test, Client {};

TEST_F(CrystalClient, MarksASocketThatALooseCrystalWouldFillOrImprove) {
  auto& crystals = the<YuanJingFactoryManager>();
  receive(
      BagInfoRsp{.partBagList = {{1, ruby2, 1}, {2, topaz, 1}, {1011, ruby, 1}, {1021, ruby2, 1}}});
  receive(CrystalInfoRsp{{1014}});
  // Names the same socket as the message before, and it must still count as one opened socket.
  receive(CrystalOpenHoleRsp{1, 1014});
  EXPECT_EQ(crystals.getAfterThreeOpenNum(1), 1);
  // The loose ruby2 would improve the ruby in 1011 and fill the empty 1031, and the topaz fits the
  // opened 1014. Neither fits 1012, 1015 is closed, and 1021 already holds a ruby2.
  const std::map<int, bool> marked{{1011, true},  {1012, false}, {1014, true},
                                   {1015, false}, {1021, false}, {1031, true}};
  for (const auto& [pos, isMarked] : marked)
    EXPECT_EQ(crystals.isShowZWRedIcon(*socketAt(pos)), isMarked) << pos;
}

}  // namespace
}  // namespace server
