/*
 * Checks the rules for cities first as plain functions and tables, then through a client that is
 * fed with server messages. The rule tests compare verdicts, costs and map positions with fixed
 * values. The client tests open a popup or a map, deliver states and answers, and look at the
 * texts shown, the modules opened and the requests sent.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/troop/army.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/city/city_war_manager.h"
#include "kite/message/login/login.h"
#include "kite/rule/city/verdict.h"

namespace kite {
namespace {

constexpr std::int32_t millbrook = 360101, pinewatch = 310102, copperMills = 370301,
                       foxhollow = 391401;

const ChengShiCfg& city(std::int32_t id) { return *config<ChengShiCfg>().find(id); }

TEST(CityRules, TheVerdictFollowsHolderWarAndProtection) {
  using enum CityVerdict;
  using Popup = CityPopup;
  constexpr std::int64_t us = 7, them = 8;
  // The popup matters as much as the tile. Millbrook held by corps 8 can be attacked in peace, is
  // protected while its tile says so, and is barred in the war popup, where the own corps may
  // still send a garrison. For a factory city that is being taken, zlCorpsId decides who garrisons
  // and who attacks.
  const struct {
    Popup popup;
    std::int32_t cityId;
    MapCityInfo tile;
    CityVerdict expected;
  } cases[] = {
      {Popup::Peace, millbrook, {.isAct = 1}, Unheld},
      {Popup::Peace, millbrook, {.corpsId = them}, Attack},
      {Popup::Peace, millbrook, {.corpsId = them, .status = TileProtected}, Protected},
      {Popup::Peace, foxhollow, {.corpsId = them, .status = TileProtected}, Unheld},
      {Popup::Operations, pinewatch, {.corpsId = them, .isAct = 1}, Barred},
      {Popup::War, pinewatch, {.corpsId = them, .isAct = 1}, War},
      {Popup::War, millbrook, {.corpsId = them, .status = TileProtected, .isAct = 1}, Barred},
      {Popup::War, millbrook, {.corpsId = us, .status = TileProtected, .isAct = 1}, Garrison},
      {Popup::Factory, copperMills, {.corpsId = us}, Unheld},
      {Popup::Factory, copperMills, {.corpsId = us, .status = TileRising, .isAct = 1}, War},
      {Popup::Factory, copperMills, {.status = TileRising, .isAct = 1, .zlCorpsId = us}, Garrison},
      {Popup::Factory,
       copperMills,
       {.corpsId = them, .status = TileProtected, .isAct = 1},
       NeutralProtected},
  };
  // Each case is taken by reference, so the difference of the addresses gives the index of the one
  // that fails.
  for (const auto& each : cases)
    EXPECT_EQ(cityVerdict(each.popup, city(each.cityId), each.tile, us), each.expected)
        << &each - cases;
}

TEST(CityRules, RatesAndCostsAreCountedInWholeNumbers) {
  // 7999 of 10000 lies just below four fifths and gives 7000, while 80 of 100 reaches them and
  // gives 9000, so the share must not be rounded up first. A total of zero has a result of its own
  // instead of a division.
  EXPECT_EQ(getCityShuaiJian(7999, 10000), 7000);
  EXPECT_EQ(getCityShuaiJian(80, 100), 9000);
  EXPECT_EQ(getCityShuaiJian(5, 0), 5000);
  EXPECT_EQ(cityRepairCost({.huifu = 700, .xiaohao = {1, 1}}, 10000).count, 700);
  // The expected cost fits rounding up before multiplying: 10001 * 2000 / 10000 is 2000.2, which
  // becomes 2001, and 2001 * 5 is 10005.
  EXPECT_EQ(cityRepairCost({.huifu = 2000, .xiaohao = {1, 5}}, 10001).count, 10005);
  // After 23 o'clock the search has to go on into the next day.
  EXPECT_EQ(nextTaxHour(millbrook, 23), 1);
  EXPECT_EQ(getPaiHangJiangLiCfg(1, 1, 7)[0].count, getPaiHangJiangLiCfg(1, 1, 2)[0].count);
}

// All tables of map objects share one range of ids.
TEST(CityRules, EveryCityStandsOnItsTileAsACity) {
  for (const auto& row : config<ChengShiCfg>()) {
    const auto found = tileMap(row.kuafu).getPosInfo(tileOf(row));
    EXPECT_TRUE(found && found->id == row.id && found->type == GameDef::TROOP_CITY) << row.id;
  }
}

struct CityClient : testing::Test, Client {};

TEST_F(CityClient, ListsTheChosenGradeFirstThenHeldThenContestedCities) {
  // The message names five cities and the expected list has nine, so the others have to come from
  // the table. The two of the chosen grade lead, then come the held city, the one at war, the open
  // one and the rest by id.
  receive(CityStateListRsp{0,
                           {{.cityId = 300101},
                            {.cityId = 310101, .status = ListOpen},
                            {.cityId = 320101, .status = ListAtWar},
                            {.cityId = 330101},
                            {.cityId = millbrook, .corpsId = 5}}});
  EXPECT_EQ(
      cityWar().getCityList(ZhuChengShuXingCfg::Center, 3),
      (std::vector{330101, 330201, millbrook, 320101, 310101, 300101, 320201, 340101, 350101}));
}

TEST_F(CityClient, APopupTakesOnlyItsOwnAnswerAndFollowsTheHolder) {
  const auto pos = tileOf(city(millbrook));
  const auto defenders = [](const char* name) {
    return std::vector<CityDefender>{{10000000009, name}};
  };
  receive(MapCityInfoNotify{0, {{.pos = pos, .corpsId = 5, .corpsName = "Herons"}}});
  open(CityInfoMod{millbrook});
  receive(CityScoutRsp{.pos = pos, .troopList = defenders("Here")});
  // An answer for the neighbouring tile must not replace the defenders already shown.
  receive(CityScoutRsp{.pos = pos + 1, .troopList = defenders("Elsewhere")});
  receive(MapCityInfoNotify{0, {{.pos = pos, .corpsId = 6, .corpsName = "Wolves"}}});
  EXPECT_TRUE(showing("Here"));
  EXPECT_FALSE(showing("Elsewhere"));
  EXPECT_TRUE(showing("Held by: Wolves"));
}

TEST_F(CityClient, ACrossServerWarKeepsNobodyFromTheCitiesAtHome) {
  receive(PlayerLoginRes{.playerData = {{{"dengJi", 30}}, {}}});
  receive(CityWarStateNotify{.mapId = CrossServerMap, .isRunning = 1});
  receive(HkfActInfoNotity{.status = 2});
  receive(MapCityInfoNotify{0, {{.pos = tileOf(city(millbrook)), .corpsId = 5}}});
  open(CityInfoMod{millbrook});
  tap("Attack");
  EXPECT_TRUE(isOpen<ArmyMod>());
}

TEST_F(CityClient, MeritRanksAreThoseOfTheLatestWar) {
  receive(CityMeritListRsp{.mapId = WorldMap, .type = 1});
  // Both the start and the end of a war make the list outdated, and each has to cause exactly one
  // new request.
  for (const bool isRunning : {true, false}) {
    receive(CityWarStateNotify{.mapId = WorldMap, .isRunning = isRunning});
    EXPECT_EQ(sent<CityMeritListReq>().size(), 1);
  }
}

TEST_F(CityClient, TheGuideOpensOnceALoginUntilThePlayerSilencesIt) {
  the<Greetings>().enable();
  const auto opensGuide = [] {
    // Both modules are closed again, so that the next call opens the map afresh and cannot find a
    // guide left over from before.
    open(CityWarMapMod{});
    const bool isShown = isOpen<CityWarGraphicMod>();
    closeModule<CityWarGraphicMod>();
    closeModule<CityWarMapMod>();
    return isShown;
  };
  EXPECT_TRUE(opensGuide());
  EXPECT_FALSE(opensGuide());
  game.reinitAll();
  CityWarManager::silenceGuide(true);
  EXPECT_FALSE(opensGuide());
  // The silenced opening has not used up the one guide of this login, so it appears as soon as the
  // player allows it.
  CityWarManager::silenceGuide(false);
  EXPECT_TRUE(opensGuide());
}

}  // namespace
}  // namespace kite
