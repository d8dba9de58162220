/*
 * Drives the officer staff's windows the way a player and a server would: a test receives
 * messages, opens a window, presses buttons by their text, and looks at what is showing and which
 * requests went out. StaffScreens is fixture and client at once, so tests call the client's
 * methods directly. Composing builds on it and starts with an order already confirmed. Draw prices
 * and breakthrough terms are plain rules and are tested without a client.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/data/layout.h"
#include "kite/data/resources.h"
#include "kite/event/activity/activity.h"
#include "kite/event/officer/officer.h"
#include "kite/event/service/helper.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/error.h"
#include "kite/message/login/login.h"
#include "kite/module/officer_module/tactic/tactic_parts.h"
#include "kite/rule/officer/camp.h"
#include "kite/rule/officer/draw.h"

namespace kite {
namespace {

using Ids = std::vector<std::int32_t>;
constexpr std::int32_t lindt = 101, hale = 115, common = 70600301, skilled = 70600305;

struct StaffScreens : testing::Test, Client {
  ~StaffScreens() override { useResources("res"); }
  void press(const char* key) {
    play(0.6);
    tap(getLang(key));
  }
  void tapNode(const char* name) {
    play(0.6);
    const auto* node = stage.root().find(name);
    ASSERT_TRUE(node) << name;
    tap(node->toScreen({node->size().width / 2, node->size().height / 2}));
  }
  void own(std::int32_t itemId, std::int64_t count) {
    receive(BagChangeNotify{.baseBagList = {{.pos = itemId, .itemId = itemId, .count = count}}});
  }
  CommanderListManager& manager = the<CommanderListManager>();
};

// The number of draws already made picks the row. Gold starts at row 200, so 40 draws would lead
// to 240 but stop at 236. Five draws after 34 cost rows 234, 235 and three times 236, because each
// draw within the bundle moves on by one.
TEST(DrawPrices, RiseWithEachDrawAndStopAtTheLastRow) {
  const auto row = [](int id) { return config<JunguanCJ_xhCfg>().find(id)->xiaohao_sz; };
  const struct {
    StaffDraw type;
    std::int32_t done;
    std::int64_t price;
  } cases[] = {{StaffDraw::Gems, 0, row(101)},
               {StaffDraw::Gems, 9, row(105)},
               {StaffDraw::Gold, 0, row(200)},
               {StaffDraw::Gold, 40, row(236)},
               {StaffDraw::FiveGold, 34, row(234) + row(235) + 3 * row(236)}};
  for (const auto& [type, done, price] : cases)
    EXPECT_EQ(officerDrawPrice(type, done, done).count, price) << int(type) << ' ' << done;
}

TEST_F(StaffScreens, RareCardsMustBeTurnedBeforeTheResultCloses) {
  receive(GeneralInfoRsp{{{.id = lindt, .qual = 3}}});
  open(CommanderListMod{3});
  press("commanderList_1056");
  EXPECT_TRUE(sent<GeneralAdjutantDrawReq>().empty()) << "the counters have not come yet";

  receive(GeneralAdjutantDrawRsp{3, {1, 9, 2, 13, 3}, 1});
  // Two of the five cards come face down. The first two taps leave the result open and each is
  // followed by turning one card, so the third tap closes it.
  for (const bool stays : {true, true, false}) {
    play(1);
    tap({10, 10});
    EXPECT_EQ(bool(showing(getLang("officer_draw_won"))), stays);
    if (stays) tapNode("faceDown");
  }
}

TEST_F(StaffScreens, TheLineOfWinnersGoesWithTheDrawWindow) {
  receive(GeneralInfoRsp{{{.id = lindt, .qual = 3}}});
  open(CommanderListMod{3});
  EXPECT_TRUE(isOpen<ActivityNoticeMod>());
  closeModule<CommanderListMod>();
  EXPECT_FALSE(isOpen<ActivityNoticeMod>());
}

struct Composing : StaffScreens {
  Composing() {
    // The officer wears the adjutant at position 9, so it must not turn up among the materials,
    // although it is the same item as position 1.
    receive(GeneralInfoRsp{{{.id = lindt, .qual = 3, .adjutantList = {9}}}});
    receive(GeneralAdjutantBagRsp{.bagList = {{1, common, 3},
                                              {2, common + 1, 1},
                                              {3, common + 2, 1},
                                              {4, common + 3, 8},
                                              {5, skilled, 6},
                                              {9, common, 1}}});
    own(70600001, 50);
    open(AdjutantComposeMod{});
    confirm();
  }
  void confirm() {
    press("equip_compose");
    press("alert_yes");
  }
  // The request leaves only after the flight that confirming starts, hence the second of play.
  // Callers expect 1 again after an earlier 1, which relies on sent giving out a request just
  // once.
  std::vector<GeneralAdjutantComposeReq> afterTheFlight() {
    play(1);
    return sent<GeneralAdjutantComposeReq>();
  }
};

TEST_F(Composing, UsesWhatWasConfirmedWhateverIsTappedInFlight) {
  // This tap falls between the confirmation and the request, which must still carry positions 1 to
  // 4 and no gold.
  tap(getLang("commanderList_1120"));
  const auto orders = afterTheFlight();
  ASSERT_EQ(orders.size(), 1);
  EXPECT_EQ(orders[0].itemList, (Ids{1, 2, 3, 4}));
  EXPECT_EQ(orders[0].useGold, 0);

  receive(ErrCodeNotify{Code::Impossible});
  confirm();
  EXPECT_EQ(afterTheFlight().size(), 1) << "a refusal unlocks the window";
}

// Putting the question off for today covers only the choice it was asked about: the third order
// goes out without it, but tapping commanderList_1120 brings it back. Each refusal frees the
// window for another order.
TEST_F(Composing, AsksAgainBeforeBetterAdjutantsAreUsedUp) {
  const auto refuse = [&] {
    EXPECT_EQ(afterTheFlight().size(), 1);
    receive(ErrCodeNotify{Code::Impossible});
  };
  refuse();
  press("equip_compose");
  tap(getLang("alert_notToday"));
  press("alert_yes");
  refuse();
  press("equip_compose");
  EXPECT_FALSE(showing(getLang("commanderList_1113")));
  refuse();
  tap(getLang("commanderList_1120"));
  press("equip_compose");
  EXPECT_TRUE(showing(getLang("commanderList_1113")));
}

TEST_F(Composing, IsCalledOffWhenAnAdjutantIsNoLongerSpare) {
  // The cases build on each other: position 2 gets worn, position 3 gets another item, position 1
  // runs out, and last the window is reopened. Each must stop the order confirmed before it, the
  // first one that of the constructor.
  const std::function<void()> interruptions[] = {
      [&] { receive(GeneralAdjutantUseRsp{lindt, 1, 1, 2}); },
      [&] { receive(GeneralAdjutantBagNotify{{{3, skilled, 1}}}); },
      [&] { receive(GeneralAdjutantBagNotify{{{1, common, 0}}}); },
      [&] {
        closeModule<AdjutantComposeMod>();
        open(AdjutantComposeMod{});
      }};
  for (const auto& interrupt : interruptions) {
    interrupt();
    EXPECT_TRUE(afterTheFlight().empty()) << &interrupt - interruptions;
    confirm();
  }
}

TEST_F(StaffScreens, AnEmptiedPositionIsNoLongerWorn) {
  receive(GeneralRecruitRsp{lindt, 0, 5});
  receive(GeneralAdjutantBagRsp{.bagList = {{4, common, 1}, {7, common, 1}}});
  receive(GeneralAdjutantUseRsp{lindt, 1, 2, 4});
  receive(GeneralAdjutantUseRsp{lindt, 1, 2, 7});
  EXPECT_FALSE(manager.adjutants.isAdjutantUsed(4));
  EXPECT_TRUE(manager.adjutants.isAdjutantUsed(7));
  // An emptied position can be filled again, as here by a skilled adjutant. If the worn mark
  // outlived the emptying, the newcomer would count as worn.
  receive(GeneralAdjutantBagNotify{{{7, common, 0}}});
  receive(GeneralAdjutantBagNotify{{{7, skilled, 1}}});
  EXPECT_FALSE(manager.adjutants.isAdjutantUsed(7));
}

TEST_F(StaffScreens, ATrainingThatEndsDuringTheQuestionIsNotCanceled) {
  receive(GeneralInfoRsp{{{.id = hale, .qual = 7, .tacticList = {{1, 2, 1, 0, hale}}}}});
  open(TacticDetailMod{hale, 1, 3});
  press("commanderList_1136");
  press("alert_yes");
  EXPECT_EQ(sent<GeneralTacticLearnReq>().at(0).index, 1) << "it keeps its slot";

  receive(GeneralTacticLearnRsp{1, hale, 1});
  open(TacticDetailMod{hale, 1, 1});
  press("commanderList_1132");
  // The training ends between the question and the yes. There is nothing left to cancel by then,
  // so the yes sends no request and the window offers completion instead.
  receive(GeneralTacticNotify{{{1, 2, 1, int(TacticState::Trained), hale, 10}}});
  press("alert_yes");
  EXPECT_TRUE(sent<GeneralTacticCancelReq>().empty());
  press("commanderList_1137");
  EXPECT_EQ(sent<GeneralTacticCompleteReq>().size(), 1);
}

// Values grow with the level: 5 at level 3 gives 15, and 250 at level 2 gives 500, shown as 5%.
// The default separator stands only between parts, while the line break that is passed in also
// ends the text.
TEST_F(StaffScreens, TacticBonusesAreJoinedWithoutLosingADigit) {
  const JGzhanshuCfg plain{.gongji = 5}, mixed{.gongji = 5, .shuxing = {{136, 250}}};
  EXPECT_EQ(getTacticPropertyDes(plain, 3), "Attack talent +15");
  EXPECT_EQ(getTacticPropertyDes(plain, 3, "\n"), "Attack talent +15\n");
  EXPECT_EQ(getTacticPropertyDes(mixed, 2), "Attack talent +10, Attack +5%");
}

TEST_F(StaffScreens, ASkillLevelBuysOnlyBooksAndOnlyWhereItIsAllowed) {
  receive(PlayerLoginRes{.playerData = {.numbers = {{"jinBi", 10000}}}});
  enum Outcome { Nothing, Offer, Advice, Request };
  const struct {
    bool activation;
    std::int32_t quality, level;
    Outcome outcome;
  } cases[] = {{false, 1, 0, Offer},  {true, 1, 1, Offer},    {false, 4, 5, Advice},
               {true, 4, 5, Request}, {false, 1, 2, Nothing}, {false, 7, 10, Nothing}};
  for (const auto& [activation, quality, level, outcome] : cases) {
    receive(GeneralInfoRsp{{{.id = lindt, .qual = quality, .skill = {{1, std::uint16_t(level)}}}}});
    activation ? open(SkillJiHuoMod{lindt, 1}) : open(SkillLvUpMod{lindt, 1});
    if (showing(getLang("common_upgrade_text"))) press("common_upgrade_text");
    // The first match decides. Asking sent also takes the request away, so the Nothing case after
    // the Request case does not find it again.
    const auto seen = showing(getLang("alert_yes"))        ? Offer
                      : isOpen<HelperMod>()                ? Advice
                      : !sent<GeneralUpSkillReq>().empty() ? Request
                                                           : Nothing;
    EXPECT_EQ(seen, outcome) << activation << ' ' << quality << ' ' << level;
    the<AlertManager>().clearAlertAll();
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER});
  }
}

TEST(Breakthrough, IsCheaperDuringThePromotionEvent) {
  // The view points to this row, so the row has to outlive it. Half of 10001 is 5000.5, rounded up
  // to 5001.
  JunguanCfg row{.jungong = 10001};
  const OfficerView officer{&row, {.qual = 6}};
  EXPECT_EQ(breakthroughTerms(officer, 0).medals, 50);
  EXPECT_EQ(breakthroughTerms(officer, 1).medals, 30);
  EXPECT_EQ(breakthroughTerms(officer, 1).merit, 5001) << "5000 is less than half";
  EXPECT_EQ(breakthroughTerms({&row, {.qual = 5}}, 1).medals, 30) << "a promotion costs the same";
}

TEST_F(StaffScreens, CampSkillsAndTalentsStrengthenTheAssistantOrThePlayer) {
  replaceConfig("XunLianYing_JiNengShengJiCfg", "{[1] = {gongji = 7}}");
  replaceConfig("TianFuCfg", "{[5] = {gongji = 100}, [6] = {gongji = 1000}}");
  // The talents weigh 100 and 1000, so one that lands on the wrong side shows in the sums 114 and
  // 1010.
  const auto attack = getDps1AndDps2({.skillList = {{1, 1}, {2, 1}, {3, 9}}, .talentList = {5, 6}});
  EXPECT_EQ(attack.assistant, 3 + 11 + 100);
  EXPECT_EQ(attack.player, 3 + 7 + 1000);
}

TEST_F(StaffScreens, TheCampAddsUpAsMuchExperienceAsAMessageCanHold) {
  // Up to 2 to the 53rd a double holds every whole number exactly. Three times that still fits a
  // signed 64-bit sum.
  constexpr std::int64_t most = 1LL << 53;
  receive(HunterInfoRsp{.exp = most});
  receive(HunterWaveEndRsp{.addExp = most});
  receive(HunterKillMonsterRsp{.addExp = most});
  EXPECT_EQ(manager.camp.getSmallGameInfo().exp, 3 * most);
}

}  // namespace
}  // namespace kite
