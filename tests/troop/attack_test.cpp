/*
 * Plays attacks from the troops screen: a test presses buttons, hands in the server's messages
 * with receive and compares the requests that have gone out. What sent returns is taken out of the
 * queue, so each call sees only what is new. A request that waits for an answer, be it a fight or
 * a purchase, holds up the next one, and many tests turn on which message releases it and which
 * does not.
 */
#include "kite/data/resources.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/main/guide.h"
#include "kite/kit/edition.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/message/campaign/chapter.h"
#include "kite/message/commander/commander.h"
#include "kite/message/error.h"
#include "kite/module/main_module/guide_targets.h"
#include "look/widgets/check_box.h"
#include "troop/editor.h"

namespace kite {
namespace {

const ArmyMod expedition{.enemyType = 2, .battleId = 2201, .chapterId = 1002};
constexpr std::int32_t expeditionType = 2;

struct Attack : Editor {
  // Opens the screen and fills the troop by power, so that an attack has something to send.
  void ready(const ArmyMod& target) {
    show(target);
    press("army_33");
  }
  void win(std::int32_t battleId, std::int32_t stars) {
    receive(ChapterListRsp{{{.chapterId = 1, .battleList = {{battleId, stars, 1}}}}});
  }
  void haveAttempts(std::int32_t left) { receive(ChapterCountNotify{{expeditionType, left, 5}}); }
  // Counts the requests since the last call, not those of the whole test.
  std::size_t fights() { return sent<FightReq>().size(); }
};

TEST_F(Attack, SendsTheTroopOnceUntilItIsRefused) {
  employ({{lindt}});
  launch();
  show(firstBattle);
  // The troop is still empty, so this press gives a message and no request.
  press("property_gongji");
  EXPECT_TRUE(says("army_50"));
  press("army_33");
  set("nengLiang", 1);
  press("property_gongji");
  press("property_gongji");
  set("nengLiang", 0);
  // The first request is still unanswered, so even without energy this neither sends another nor
  // offers to buy some.
  press("property_gongji");
  // Lindt raises each place from 100 to 120, which splits 250 tanks into 120, 120 and 10. The
  // places go by power: 30 rifles at 42 make 1260, 10 tanks at 56 only 560. The stronger carrier,
  // 2, leads.
  const FightReq expected{
      .shipIndex = 2,
      .id = 1301,
      .fightUnit = {{1, tank, 120}, {2, tank, 120}, {3, rifles, 30}, {4, tank, 10}},
      .generalUnitList = {{1, lindt}}};
  EXPECT_EQ(describe(sent<FightReq>()), describe(std::vector{expected}));
  EXPECT_FALSE(says("alert_yes"));

  // A refusal frees the button, and the next press sends the fight again.
  receive(ErrCodeNotify{Code::Impossible});
  set("nengLiang", 1);
  press("property_gongji");
  EXPECT_EQ(fights(), 1);
}

TEST_F(Attack, GoesOnOnlyAfterItsOwnPurchaseAndOnlyOnce) {
  // The energy arrives before the answer to the purchase, since it is the answer that resumes the
  // attack and finds the energy there.
  const auto bought = [&] {
    set("nengLiang", 5);
    receive(PlayerBuyEnergyRsp{0, 1});
  };
  // The attack resumes on a successful answer to its own purchase and if there is energy by then.
  // In "attempts" the answer belongs to another purchase; changing the tab or opening the screen
  // anew gives up the wait.
  const struct {
    std::string what, answer;
    std::function<void()> then;
    std::size_t fights;
  } cases[] = {
      {"bought", "alert_yes", bought, 1},
      {"and again", "alert_yes", [&] { bought(), bought(), press("property_gongji"); }, 1},
      {"elsewhere", "alert_no", bought, 0},
      {"refused", "alert_yes", [&] { receive(ErrCodeNotify{Code::Impossible}), bought(); }, 0},
      {"failed", "alert_yes", [&] { receive(PlayerBuyEnergyRsp{0, 0}), bought(); }, 0},
      {"still none", "alert_yes", [&] { receive(PlayerBuyEnergyRsp{0, 1}); }, 0},
      {"attempts", "alert_yes", [&] { set("nengLiang", 5), receive(ChapterCountBuyRsp{}); }, 0},
      {"left", "alert_yes", [&] { press("codeWord_111"), press("codeWord_110"), bought(); }, 0},
      {"closed", "alert_yes", [&] { show(firstBattle), bought(); }, 0},
  };
  for (const auto& [what, answer, then, expected] : cases) {
    SCOPED_TRACE(what);
    set("nengLiang", 0);
    ready(firstBattle);
    press("property_gongji");
    press(answer);
    EXPECT_EQ(sent<PlayerBuyEnergyReq>().size(), answer == "alert_yes");
    then();
    EXPECT_EQ(fights(), expected);
    EXPECT_FALSE(says("alert_yes"));
    // Ends the fight that a case may have left unanswered, which would otherwise block the next
    // case.
    receive(ErrCodeNotify{Code::Impossible});
  }
}

TEST_F(Attack, SpendsAttemptsOnExpeditions) {
  set("nengLiang", 0);
  set("vip", 5);
  haveAttempts(0);
  ready(expedition);
  press("property_gongji");
  press("alert_yes");
  // The request carries the type of the battles, 2, and not the chapter 1002 of the target.
  EXPECT_EQ(sent<ChapterCountBuyReq>().at(0).chapterId, expeditionType);
  haveAttempts(5);
  // The new count alone starts nothing; the fight waits for the answer to the purchase. It then
  // goes out although there is no energy.
  EXPECT_EQ(fights(), 0);
  receive(ChapterCountBuyRsp{});
  EXPECT_EQ(fights(), 1);
}

TEST_F(Attack, SweepsOnlyMainBattlesWithAllStars) {
  // Each of the first three cases misses one condition: the third star, a battle of the right
  // sort, level 15.
  const struct {
    std::int32_t battleId, stars, level;
    bool sweeps;
  } cases[] = {
      {1301, 2, 15, false}, {1311, 3, 15, false}, {1301, 3, 14, false}, {1301, 3, 15, true}};
  for (const auto& [battleId, stars, level, sweeps] : cases) {
    set("dengJi", level);
    win(battleId, stars);
    ready({.enemyType = 2, .battleId = battleId, .chapterId = 1});
    press("chapter_1007");
    EXPECT_EQ(isOpen<SweepMod>(), sweeps) << battleId << " " << stars << " " << level;
    EXPECT_FALSE(troop().unitList.empty()) << "the next battle begins with it";
  }
}

// A finger that misses "Sweep" by a little would choose to pay for it.
TEST_F(Attack, LeavesTheGoldRepairsAloneWhenTheSweepIsJustMissed) {
  win(1301, 3);
  ready(firstBattle);
  // The text lies inside the button, so its parent gives the area that takes the touch.
  const auto* sweep = showing(getLang("chapter_1007"))->parent();
  const auto* label = showing(getLang("army_39"));
  const auto& goldRepairs = dynamic_cast<const look::CheckBox&>(*label->parent());
  for (const float above : {1.f, 4.f, 8.f}) {
    tap(sweep->toScreen({sweep->size().width / 2, sweep->size().height + above}));
    play(0.4);
    EXPECT_FALSE(goldRepairs.on()) << above;
  }
  // Shows that the box does react to a tap, so the checks before it mean something.
  tap(getLang("army_39"));
  EXPECT_TRUE(goldRepairs.on());
}

TEST_F(Attack, ResumesASweepAsASweep) {
  set("nengLiang", 0);
  win(1301, 3);
  ready(firstBattle);
  press("chapter_1007");
  press("alert_yes");
  set("nengLiang", 5);
  // The same answer that resumes a fight must here open the sweep.
  receive(PlayerBuyEnergyRsp{0, 1});
  EXPECT_TRUE(isOpen<SweepMod>());
  EXPECT_EQ(fights(), 0);
}

TEST_F(Attack, TellsARepairRateOfNothingFromNone) {
  auto target = firstBattle;
  show(target);
  EXPECT_TRUE(says("army_37", 36)) << "nobody fights worse than without morale";
  set("shiQi", 10000);
  show(target);
  EXPECT_TRUE(says("army_37", 20));
  // The rate is in hundredths of a percent: 2550 shows as 25.5. A rate of 0 is still a rate and is
  // shown.
  for (const auto& [rp, percent] : {std::pair{0, "0"}, {2550, "25.5"}}) {
    target.rp = rp;
    show(target);
    EXPECT_TRUE(says("army_38", percent));
  }
  useEdition("traditional-global");
  show(target);
  EXPECT_FALSE(says("army_38", "25.5"));
}

TEST_F(Attack, ShowsTheRewardsOfItsEdition) {
  ASSERT_TRUE(replaceConfig(
      "ZhanYiCfg", "{{id = 1301, jiangli2 = {{20000003, 5}}, jiangli2vorqa = {{20000004, 7}}}}"));
  for (const auto& [edition, item] : {std::pair{"domestic", 20000003}, {"vorqa16", 20000004}}) {
    useEdition(edition);
    EXPECT_EQ(the<ChapterManager>().getBattleRewards(1301).at(0).id, item);
  }
  // Reads the resources anew, so that the made-up row does not reach other tests.
  useResources("res");
}

TEST_F(Attack, AsksForThePowerOfEachNewTroopAndShowsNoMoreThanThePlayerHas) {
  ready(firstBattle);
  receive(WeaponInfoNotify{{{helicopter, 1}}});
  play(0.5);
  std::vector<std::int64_t> asked;
  for (const auto& question : sent<TroopPowerReq>()) asked.push_back(question.roleId);
  // One question is about the battle, two are about the player's own troop.
  EXPECT_EQ(asked, (std::vector<std::int64_t>{1301, me, me}));
  receive(TroopPowerRsp{me, 12000});
  receive(TroopPowerRsp{1301, 7500});
  receive(TroopPowerRsp{1302, 1});
  // The answer of 12000 is cut to the 9000 that the player has in all. 9000 / 7500 is 1.2, hence
  // +20%. The answer for 1302 belongs to another battle and changes nothing.
  EXPECT_TRUE((showing("Troop power 9,000") != nullptr) && says("army_25", "7,500") &&
              showing("+20%"));
}

TEST_F(Attack, HandsAStagedFightToTheGuideAndThenStartsTheOneThatWaited) {
  std::vector<std::string> heard;
  const engine::Owner guide;
  the<EventManager>().addEventListener<EventName::GUIDE_FIGHT>(guide, [&](auto& staged) {
    heard.push_back(
        formatText("%d at %d, %d", staged.battleId, staged.pos, int(staged.data.size())));
  });
  the<EventManager>().addEventListener<EventName::ADD_GUIDE>(
      guide, [&](auto& added) { heard.push_back(std::to_string(added.id)); });
  ready({.enemyType = 2, .battleId = 1301, .chapterId = 1, .newPlayer = true, .pos = 77});
  EXPECT_TRUE(getMaxPowerBtn() && getJiangLingBtn());
  the<GuideManager>().saveBattleGuideId(1050);
  // In a staged battle this closes the screen and hands the troop to the guide as an event. The
  // four units are T100, T100, T50 and R30.
  press("property_gongji");
  EXPECT_FALSE(isOpen<ArmyMod>() || getMaxPowerBtn());
  show(firstBattle);
  closeModule<ArmyMod>();
  EXPECT_EQ(heard, (std::vector<std::string>{"1301 at 77, 4", "1050"}));
  EXPECT_EQ(fights(), 0);
}

TEST_F(Attack, IsPreparedWithAurasAndSkills) {
  constexpr std::int32_t wall = 61000002, salvo = 61000001;
  const auto auraShown = [&](int level) {
    return showing(getLang("aura_bulwark") + "  " + getLang("codeWord_132", level)) != nullptr;
  };
  const auto soon = std::int64_t(getServerTime()) + 10;
  own({{tank, 10}, {heavyTank, 10}});
  // Both skills are owned, but the next message has salvo running until soon, so wall is the one
  // left to ask for.
  receive(ChipSkillInfoRsp{{{wall, 1, 1, 1, 1, 1}, {salvo, 1, 1, 1, 1, 1}}, {}, {11, 12, 13}});
  receive(PlayerSkillUseRsp{salvo, soon});
  ready(firstBattle);
  press("army_gather");
  EXPECT_TRUE(auraShown(2) && !auraShown(1) && !auraShown(3));

  press("army_70");
  press("army_69");
  EXPECT_EQ(describe(sent<PlayerSkillUseReq>()), describe(std::vector{PlayerSkillUseReq{wall}}));
  // Clears the earlier questions, so that the count below covers what follows.
  sent<TroopPowerReq>();
  receive(PlayerBuffAddNotify{{20201, soon + 600}});
  // Passes the ten seconds of salvo. The other buff lasts 600 seconds longer, so the list is not
  // empty, but the power has to be asked for again.
  play(11);
  EXPECT_FALSE(says("army_no_buffs"));
  EXPECT_EQ(sent<TroopPowerReq>().size(), 1);
  press("army_70");
  EXPECT_EQ(sent<PlayerSkillUseReq>().size(), 1);
}

// The stock holds tanks and rifles but no aircraft, so only the last event finds nothing to point
// at and ends the guide.
TEST_F(Attack, EndsAGuideThatHasNoUnitsToPointAt) {
  int ended = 0;
  const engine::Owner guide;
  the<EventManager>().addEventListener<EventName::CLEAR_GUIDE>(guide, [&] { ++ended; });
  show(firstBattle);
  dispatchEvent(EventName::GUIDE_USE_SOME_WEAPON{});
  dispatchEvent(EventName::GUIDE_SHOW_WEAPON_LINE{InfantryKind});
  EXPECT_EQ(ended, 0);
  dispatchEvent(EventName::GUIDE_SHOW_WEAPON_LINE{AircraftKind});
  EXPECT_EQ(ended, 1);
}

}  // namespace
}  // namespace kite
