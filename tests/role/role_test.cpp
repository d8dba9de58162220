/*
 * Sends server messages to a client and checks what becomes of them in the role manager: events
 * and their order, notices on the screen, daily values, limits and gates. The login helper resets
 * the game, sets the role's id and delivers the starting attributes, by name; later changes arrive
 * by numeric id. Tests that need their own tables replace them, and the fixture loads the real
 * ones again at its end. The last two tests need no messages and look at the experience rule and
 * the tables directly.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/data/resources.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/main/main.h"
#include "kite/event/role/role.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/commander/fashion.h"
#include "kite/message/service/vip.h"
#include "kite/rule/role/gates.h"
#include "kite/rule/role/role.h"
#include "login/diary.h"

namespace kite {
namespace {

// Does not fit into 32 bits, so the tests run with an id that needs the wide type.
constexpr std::int64_t roleId = 10000000001;

// The reference to the manager is taken once and used again after game.reinitAll(), so a reset has
// to keep the manager in place and not build a new one.
struct RoleTest : testing::Test, Client {
  RoleManager& player = the<RoleManager>();
  ~RoleTest() override { useResources("res"); }  // brings back replaced tables

  // The id is set between the reset and the message, so the attributes arrive when the role is
  // already known.
  void login(std::int64_t id, std::vector<NameInt64> attributes) {
    game.reinitAll();
    player.setRoleId(id);
    receive(PlayerLoginRes{.playerData = {std::move(attributes), {}}});
  }
};

TEST_F(RoleTest, ChangesAreToldInTheirOrder) {
  using namespace EventName;
  Diary diary;
  // Only events listed here are written down; one that is missing from the list would go
  // unnoticed.
  diary.hear<ROLE_LEVEL_CHANGE, MAIN_ROLELEVEL_CHANGE, PRESTIGE_LEVEL_CHANGE, PRESTIGE_EXP_CHANGE,
             FRD_CHANGE_LEVEL, FRD_MAX_CHANGE, FRD_ACTIVE_LEVEL, JUNXIAN_LEVEL_CHANGE,
             MONEY_AMOUNT_ADD, MONEY_AMOUNT_CHANGE, VIP_LEVEL_CHANGE, ROLE_MORALE_CHANGE,
             TEAM_CHANGE, BASE_RESOURCE_CHANGE>();
  // Id 8 is the level. Sending 40 again tells only MAIN_ROLELEVEL_CHANGE, while 41 followed by id
  // 281 is told as two steps, to 41 and to 42. Id 93 is gold, starting at 100: 90 is just a
  // change, 101 is first told as an addition. An unknown id such as 99999 is passed over in
  // silence.
  const std::pair<std::vector<KeyInt64>, const char*> cases[] = {
      {{{8, 40}}, "MAIN_ROLELEVEL_CHANGE{level=40} "},
      {{{8, 41}, {281, 1}},
       "ROLE_LEVEL_CHANGE{level=41} MAIN_ROLELEVEL_CHANGE{level=41} "
       "ROLE_LEVEL_CHANGE{level=42} MAIN_ROLELEVEL_CHANGE{level=42} "},
      {{{24, 5}, {22, 2}, {30, 6}}, "JUNXIAN_LEVEL_CHANGE{level=2} BASE_RESOURCE_CHANGE{} "},
      {{{93, 90}}, "MONEY_AMOUNT_CHANGE{amount=90} "},
      {{{93, 101}}, "MONEY_AMOUNT_ADD{amount=101} MONEY_AMOUNT_CHANGE{amount=101} "},
      {{{15, 600}}, ""},                              // the same level of prosperity
      {{{15, 1100}}, "FRD_CHANGE_LEVEL{level=2} "},   //
      {{{15, 99999}}, "FRD_CHANGE_LEVEL{level=3} "},  // no more is activated
      {{{13, 2}, {14, 3}}, "PRESTIGE_LEVEL_CHANGE{level=2} PRESTIGE_EXP_CHANGE{exp=3} "},
      {{{16, 9}, {17, 3}, {102, 1}, {107, 7}, {139, 80}},
       "FRD_MAX_CHANGE{max=9} FRD_ACTIVE_LEVEL{level=3} VIP_LEVEL_CHANGE{level=1} TEAM_CHANGE{} "
       "ROLE_MORALE_CHANGE{morale=80} "},
      {{{99999, 1}}, ""},
  };
  for (const auto& [attributes, heard] : cases) {
    // Every case starts from the same role, so none depends on the one before. The login itself
    // must raise none of the events listed above, or they would stand in front of the expected
    // text.
    login(roleId, {{"dengJi", 40}, {"jinBi", 100}, {"fanRong", 500}, {"fanRongLv", 3}, {"gui", 1}});
    receive(PlayerAttrNotify{attributes});
    EXPECT_EQ(diary.read(), heard) << describe(attributes);
  }
}

TEST_F(RoleTest, ExperienceThatBroughtALevelIsShownInFull) {
  constexpr std::int32_t level = 8, experience = 9;
  // The role starts at level 5 with 2600. Reaching level 6 with 50 shows 900: 850 were left to
  // fill level 5, which thus takes 3450, and 50 came on top. Level 7 adds the whole of level 6,
  // 5150, which makes 6,050.
  const struct {
    std::int64_t level, experience;
    const char* gain;
  } cases[] = {{5, 3000, "×400"}, {6, 50, "×900"}, {7, 50, "×6,050"}};
  for (const auto& now : cases) {
    login(roleId, {{"dengJi", 5}, {"jingYan", 2600}});
    // Experience stands before the level in the message. Counted at once, a step from 2600 to 50
    // would look like a loss, so the gain can be worked out only with both values.
    receive(PlayerAttrNotify{{{experience, now.experience}, {level, now.level}}});
    EXPECT_TRUE(showReceived());
    EXPECT_TRUE(showing(now.gain)) << now.gain;
    // Lets the notice run out, so that the next case does not find it.
    play(gainSeconds + 1);
  }
}

TEST_F(RoleTest, WhoHearsOfANewLevelFirstStillFindsTheOldOne) {
  // Notes the level that the shared role holds at the moment each event arrives. The expected "5 6
  // " means that ROLE_LEVEL_CHANGE goes out before the role is updated and MAIN_ROLELEVEL_CHANGE
  // after it; a listener to the first has to take the new level from the event.
  struct Ear : Processable {
    std::string levels;
    Ear() {
      const auto note = [this] { levels += std::to_string(role().dengJi) + ' '; };
      addEvent<EventName::ROLE_LEVEL_CHANGE>(note);
      addEvent<EventName::MAIN_ROLELEVEL_CHANGE>(note);
    }
  } ear;
  login(roleId, {{"dengJi", 5}});
  receive(PlayerAttrNotify{{{8, 6}}});
  EXPECT_EQ(ear.levels, "5 6 ");
}

TEST_F(RoleTest, AnotherRoleFindsNothingOfTheOneBefore) {
  const auto state = [this] {
    return describe(std::vector<std::int64_t>{
        player.getPersonalContribute(), player.getPlayerChatBoxBG(),
        std::int64_t(player.getKonaInfo().size()), player.canShare(9, ShareTo::WorldChat)});
  };
  login(roleId, {});
  receive(DonateChangeNotify{5});
  receive(PlayerChatBoxInfoRsp{{{1, 1}, {2, 2}}});
  receive(PlayerChatBoxInfoRsp{{{1, 1}}});  // none in use: as before
  receive(OfflineDataPaybackInfoRsp{{{1, 1}}});
  receive(OfflineDataPaybackInfoRsp{});  // the notice stays until it is shown
  player.saveShareTime(9, ShareTo::WorldChat);
  EXPECT_EQ(state(), "[5, 2, 1, 0]");
  // A reset followed by the same id loses nothing. Only a different id clears the values, and
  // sharing is then allowed again.
  game.reinitAll();
  player.setRoleId(roleId);
  EXPECT_EQ(state(), "[5, 2, 1, 0]");
  player.setRoleId(roleId + 1);
  EXPECT_EQ(state(), "[0, 0, 0, 1]");
}

TEST_F(RoleTest, PowerThatAFightBringsIsShownAfterItsResult) {
  login(roleId, {{"zhanDouLi", 1000}});
  open(World{});
  // While this is set, the rise from 1000 to 1500 is held back. The test never clears it: closing
  // the result is enough to bring the notice.
  the<FightManager>().setFighting(true);
  const auto tips = [] {
    return the<LayerManager>().getLayer(PLOT_LAYER)->find("power") != nullptr;
  };
  receive(PlayerAttrNotify{{{21, 1500}}});
  EXPECT_FALSE(tips());
  dispatchEvent(EventName::CLOSE_FIGHT_RESULT{1});
  EXPECT_TRUE(tips());
}

TEST_F(RoleTest, ADayBeginsAtHourZero) {
  receive(DailyRechargeNotify{500});
  // Any other hour must leave the day's sum alone and ask for nothing; hour 0 clears it and sends
  // exactly one request.
  receive(TimeTriggerNotify{3});
  EXPECT_EQ(player.getDailyCharge(), 500);
  EXPECT_TRUE(sent<PowerTopPlayerIdsReq>().empty());
  receive(TimeTriggerNotify{0});
  EXPECT_EQ(player.getDailyCharge(), 0);
  EXPECT_EQ(sent<PowerTopPlayerIdsReq>().size(), 1u);
}

TEST_F(RoleTest, LimitsFollowTheDayAndTheLevel) {
  const auto limit = [&](const char* list, int days, int level) {
    replaceConfig("CommonCfg", std::string("{shijielvlmt = {list = ") + list + "}}");
    receive(OpenDaysRsp{days, 1});
    login(roleId, {{"dengJi", level}});
    // The days are sent on both sides of the login, so that they are known after its reset too.
    receive(OpenDaysRsp{days, 1});
    const auto found = player.checkChatOrMail();
    return std::to_string(found.level) + (found.allowed ? " yes" : " no");
  };
  // A row holds up to and including its day: days 5 and 7 ask for level 10, day 8 for 20. Day 40
  // lies past the last row and keeps that row's level.
  EXPECT_EQ(limit("{{7, 10}, {30, 20}}", 5, 10), "10 yes");
  EXPECT_EQ(limit("{{7, 10}, {30, 20}}", 7, 9), "10 no");
  EXPECT_EQ(limit("{{7, 10}, {30, 20}}", 8, 10), "20 no");
  EXPECT_EQ(limit("{{7, 10}, {30, 20}}", 40, 20), "20 yes");
  // A row with level 0 sets no limit of its own; the next row counts instead.
  EXPECT_EQ(limit("{{7, 0}, {30, 20}}", 5, 19), "20 no");
  EXPECT_EQ(limit("{}", 5, 1), "0 yes");
}

TEST_F(RoleTest, GatesOpenWithLevelsOrWithTheAgeOfTheServer) {
  replaceConfig("xianzhiCfg",
                "{{style = 2, mubiao = 7, level = 30}, {style = 6, mubiao = 7, level = 7}}");
  login(roleId, {{"dengJi", 25}, {"SilingDengJi", 5}});
  receive(OpenDaysRsp{3, 1});
  // Both levels count together: 25 + 5 reaches the 30 of the table, 24 + 5 below does not. Target
  // 8 has no row and is therefore open.
  EXPECT_TRUE(player.checkLevelXianzhi(LevelGate::Weapon, 7).open);
  receive(PlayerAttrNotify{{{8, 24}}});
  EXPECT_FALSE(player.checkLevelXianzhi(LevelGate::Weapon, 7).open);
  EXPECT_TRUE(player.checkLevelXianzhi(LevelGate::Weapon, 8).open);
  EXPECT_FALSE(player.checkLevelXianzhi(LevelGate::Building, 7).open);
  // This gate counts days: 7 are needed and 3 have passed, so 4 remain.
  EXPECT_EQ(player.checkLevelXianzhi(LevelGate::Building, 7).days, 4);
}

TEST_F(RoleTest, ExperienceFillsTheHighestLevelAndNoMore) {
  Role veteran{.dengJi = 79};
  // Far more than the last level takes: the surplus is dropped and the bar stays full.
  gainExperience(veteran, 100'000'000);
  EXPECT_EQ(veteran.dengJi, 80);
  EXPECT_EQ(veteran.jingYan, veteran.jingYanMax);
}

TEST_F(RoleTest, EveryAttributeHasAnIdAndAName) {
  TableCheck check;
  check.run<ShuXingBiaoCfg>();
  check.run<ShengJiCfg>();
  check.run<JunXianCfg>();
  check.run<ShiQiCfg>();
  check.run<FanRongDuLvLCfg>();
  check.run<xianzhiCfg>();
  check.run<CommonCfg>();
  EXPECT_EQ(check.problems(), std::vector<std::string>());

  std::map<std::string, std::string> names;
  for (const auto& row : config<ShuXingBiaoCfg>()) names[row.attrName] = findLang(row.attrDes);
  const Role any;
  // Looking up an attribute without a row yields an empty name, so a missing row and a missing
  // text fail alike.
  forEachField(any, [&](std::string_view attribute, auto&) {
    EXPECT_NE(names[std::string(attribute)], "") << attribute;
  });
}

}  // namespace
}  // namespace kite
