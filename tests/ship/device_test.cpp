/*
 * Checks the devices of a ship from three sides: the pure level and bonus rules, the server's
 * handling of requests, and the client's manager and windows. The server test is one long story in
 * which later steps spend what earlier ones left over, so its grants and requests depend on their
 * order. The client tests have no server behind them: they feed answers in through receive() and
 * then read the ArmsDeviceManager or ask which windows are open.
 */
#include "kite/event/ship/device.h"
#include "client.h"
#include "kite/kit/parts/costs.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/ship/arms_device_manager.h"
#include "kite/message/bag/bag.h"
#include "server/bag/bag.h"
#include "server/phone.h"

namespace server {
namespace {

constexpr std::int32_t booster = 101, powerCell = 1011, fragment = 70900111;
constexpr std::int32_t smallKit = 70900001, mediumKit = 70900002, core = 70900010, parts = 70900011;

TEST(DeviceRule, PreviewsNoLevelBeyondTheCapOfItsQuality) {
  // Levels 1 and 2 take 100 and 160; green ends at level 10, and purple at the last one.
  const struct {
    // The preview names the next level even when nothing is added, so 0 and 259 both show 2; 260 =
    // 100 + 160 pays for two levels and shows 3. A device already at 10 still previews 11, and 0
    // means that no level follows.
    std::int32_t level, quality;
    std::int64_t added;
    std::int32_t shown;
  } cases[] = {{1, 2, 0, 2},       {1, 2, 259, 2},      {1, 2, 260, 3},
               {1, 2, 999999, 10}, {10, 2, 999999, 11}, {30, 4, 5, 0}};
  for (const auto& [level, quality, added, shown] : cases)
    EXPECT_EQ(previewedLevel({booster, level, 0, 0, quality}, added), shown)
        << level << "+" << added;
}

TEST(DeviceRule, MultipliesPercentagesAndAddsToPlainValues) {
  // Percentages are summed before they multiply: 1 + 0.18 + 0.4 = 1.58 gives 632, while
  // compounding 1.18 * 1.4 would give about 660.
  const auto totals = getDeviceTotalProperity(booster, 4, 2);
  EXPECT_EQ(totals.at(0).count, 632);  // 400 * (1 + 0.18 + 0.4)
  EXPECT_EQ(totals.at(2).count, 5);    // 2 + 1 + 2
}

TEST(DeviceServer, TakesWhatEachStepCostsAndNoMore) {
  LocalServer server;
  Phone anna(server, "anna");
  const auto grant = [&](std::int32_t item, std::int64_t count) {
    server.change(anna.id, [=](Player& p) { give(p, item, count); });
    anna.heard();
  };
  // Nine fragments are too few and twenty are enough. Stars need an activated device, so that
  // request is refused as impossible and not for want of items.
  grant(fragment, 9);
  EXPECT_EQ(anna.ask(PodActivityReq{booster}).refusal(), Code::TooFew);
  EXPECT_EQ(anna.ask(PodUpStarReq{booster}).refusal(), Code::Impossible);
  grant(fragment, 11);
  anna.ask(PodActivityReq{booster}).get<PodActivityRsp>();
  EXPECT_EQ(anna.ask(PodActivityReq{booster}).refusal(), Code::Impossible);

  grant(mediumKit, 100);
  // A fragment is held in plenty of other requests but is no kit, so it cannot be fed to a device.
  EXPECT_EQ(anna.ask(PodUpLvReq{booster, fragment, 1}).refusal(), Code::Impossible);
  // A hundred kits are offered, yet the server takes just the ten that lead to level 10 and leaves
  // 90 in the bag.
  const auto fed = anna.ask(PodUpLvReq{booster, mediumKit, 100});
  EXPECT_EQ(fed.get<PodUpLvRsp>().lv, 10);
  EXPECT_EQ(fed.get<BagChangeNotify>().baseBagList.at(0).count, 90);
  EXPECT_EQ(anna.ask(PodUpLvReq{booster, mediumKit, 1}).refusal(), Code::DeviceAtLevelCap);

  grant(parts, 17);  // one short of blue components
  // Component 2011 does not belong to the booster; its own are 1011, 1012 and 1013.
  EXPECT_EQ(anna.ask(PodPartJJReq{booster, 2011}).refusal(), Code::Impossible);
  // Without a component id, one request raises as many components as the parts allow. Nine steps
  // cost 18 parts, so with 17 the third round reaches two components and 1013 stays behind.
  for (const std::size_t upgraded : {3, 3, 2})
    EXPECT_EQ(anna.ask(PodPartJJReq{booster}).get<PodPartJJRsp>().list.size(), upgraded);
  EXPECT_EQ(anna.ask(PodJJReq{booster}).refusal(), Code::ComponentsTooLow);
  grant(parts, 1);
  anna.ask(PodPartJJReq{booster, 1013}).get<PodPartJJRsp>();
  EXPECT_EQ(anna.ask(PodJJReq{booster}).get<PodJJRsp>().quality, 3);

  grant(core, 99);
  // The sixth request must fail on the star limit, not on a shortage, hence the generous grant.
  for (int star = 1; star <= 5; ++star)
    EXPECT_EQ(anna.ask(PodUpStarReq{booster}).get<PodUpStarRsp>().starlv, star);
  EXPECT_EQ(anna.ask(PodUpStarReq{booster}).refusal(), Code::DeviceAtMax);
}

struct DeviceClient : testing::Test, Client {
  // Bases are constructed before members, so the manager is looked up once the Client exists.
  ArmsDeviceManager& devices = the<ArmsDeviceManager>();
};

TEST_F(DeviceClient, ShowsDotsOnlyForStepsThatCanBeTaken) {
  receive(BagInfoRsp{{{1, fragment, 10}, {2, smallKit, 5}, {3, mediumKit, 1}}});
  EXPECT_EQ(devices.checkFragmentEnough(), 0) << "the list has not come yet";
  receive(PodInfoRsp{});
  EXPECT_EQ(devices.checkFragmentEnough(), 1);

  // Five small kits carry level 5 onward but not level 6. At level 10 the green cap stops feeding,
  // and promotion waits until the last component has also reached 4. At level 30 in purple neither
  // step is left.
  const struct {
    DeviceRecord device;
    bool levels, promotes;
  } cases[] = {
      {{booster, 5, 0, 0, 2}, true, false},
      {{booster, 6, 0, 0, 2}, false, false},  // only both kinds of kits together would do
      {{booster, 10, 1300, 0, 2, {{1011, 4}, {1012, 4}, {1013, 3}}}, false, false},
      {{booster, 10, 1300, 0, 2, {{1011, 4}, {1012, 4}, {1013, 4}}}, false, true},
      {{booster, 30, 0, 0, 4, {{1011, 7}, {1012, 7}, {1013, 7}}}, false, false},
  };
  for (const auto& [device, levels, promotes] : cases) {
    receive(PodInfoRsp{{device}});
    EXPECT_EQ(devices.checkDeviceCanUp(booster), levels) << device.level;
    EXPECT_EQ(devices.checkDeviceCanAdvance(booster), promotes) << device.level;
  }
}

TEST_F(DeviceClient, CelebratesOnlyWhatHasHappenedToItsOwnDevices) {
  receive(PodInfoRsp{{{booster}}});
  // None of these may have an effect: a failed result, a device that is not owned, a component of
  // another device, and a shared device with the unknown id 7.
  receive(PodUpStarRsp{1, booster, 3});
  receive(PodJJRsp{0, 102, 3});
  receive(PodPartJJRsp{{{2011, 2}}});
  open(DeviceInfoShareMod{"Eve", 7});
  EXPECT_EQ(devices.getDeviceInfo(booster)->star, 0);
  EXPECT_FALSE(isOpen<StarUpEffectMod>() || isOpen<QualityUpEffectMod>() ||
               isOpen<ZuJianUpEffectMod>() || isOpen<DeviceInfoShareMod>());
  receive(PodPartJJRsp{{{powerCell, 2}}});
  EXPECT_TRUE(isOpen<ZuJianUpEffectMod>());
  EXPECT_EQ(devices.getZuJianLv(powerCell), 2);
}

TEST_F(DeviceClient, SortsByUnitStarsOrLevel) {
  using enum ArmsDeviceManager::Sort;
  // Device 201 belongs to another unit and must stay out despite its high level and stars. 104 and
  // 102 tie in both, and the lower id goes first although it arrives later.
  receive(PodInfoRsp{{{104, 9, 0, 1}, {103, 2, 0, 3}, {102, 9, 0, 1}, {101}, {201, 30, 0, 5}}});
  for (const auto& [sort, ids] : {std::pair{ByUnit, std::vector{101, 102, 103, 104}},
                                  {ByStars, {103, 102, 104, 101}},
                                  {ByLevel, {102, 104, 103, 101}}}) {
    devices.setCurSortIndex(sort);
    EXPECT_EQ(devices.getSortedDeviceList(1), ids);
  }
}

TEST_F(DeviceClient, ShowsAForgedChatLinkWithinTheLimitsOfTheTables) {
  // The window takes the name from the table instead of Death Ray, and the level ends at 30
  // whatever the link claims.
  chatInfoLinkto("<E>130#Eve#101#Death Ray#9999#2000000000#77#4");
  ASSERT_TRUE(isOpen<DeviceInfoShareMod>());
  EXPECT_TRUE(showing("Level 30 Track Booster"));
}

TEST_F(DeviceClient, AFragmentInTheBagLeadsToItsDeviceEvenIfThatIsActivated) {
  constexpr std::int32_t turbine = 301, itsFragment = 70900131;
  for (const auto& owned : {PodInfoRsp{}, PodInfoRsp{{{turbine}}}}) {
    receive(owned);
    open(ArmsDeviceMod{.index = 2, .itemId = itsFragment});
    EXPECT_TRUE(showing("Rotor Turbine"));
    // The window must be closed, or the second round would be judged by what the first one left on
    // the screen.
    closeModule<ArmsDeviceMod>();
  }
}

TEST_F(DeviceClient, LeadsToTheSourcesOfAShortItem) {
  doNotEnoughItem(ItemCount{core, 3});
  EXPECT_TRUE(isOpen<DeviceHelperMod>());
}

}  // namespace
}  // namespace server
