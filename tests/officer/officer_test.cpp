/*
 * Checks the rules and windows for officers as the player's client sees them. The Growth tests
 * swap small tables into the config and call the rule functions directly, so each expected number
 * can be worked out from the rows in the test. The window tests feed a Client with server
 * messages, let time run with play, and then look at the texts shown, the requests sent or the
 * events heard. Staff gives its tests five officers to start with, and a later GeneralInfoRsp
 * replaces that list as a whole. Config tables and the edition are shared state outside the
 * fixtures, so they are set before the code that depends on them runs.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/data/resources.h"
#include "kite/event/build/build.h"
#include "kite/event/officer/officer.h"
#include "kite/event/service/helper.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/message/login/login.h"
#include "kite/message/role/option.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/rule/armory/unit_bonus.h"

namespace kite {
namespace {

using Ids = std::vector<std::int32_t>;

// Keeps the given order, so one comparison with a list of ids checks both who is in it and how it
// is sorted.
Ids idsOf(const std::vector<OfficerView>& officers) {
  Ids ids;
  for (const auto& officer : officers) ids.push_back(officer.info.id);
  return ids;
}

// Tables that hold nothing but the case. All others come back with the next test.
struct Growth : testing::Test {
  // Loads the real tables again even when an assertion has failed, because replaceConfig changes
  // state that outlives the test.
  ~Growth() override { useResources("res"); }

  // Makes officer 1 the only row of the table and builds his view from it. Some callers need just
  // the new row and ignore the result.
  OfficerView officer(const std::string& columns) {
    replaceConfig("JunguanCfg", "{[1] = {" + columns + "}}");
    return *officerView({.id = 1});
  }
};

TEST(OfficerSkills, TellExperienceAsAShareAndInitiativeAsANumber) {
  Client client;
  constexpr std::int32_t lessons = 1012, firstStrike = 1013;
  const auto textOf = [](std::int32_t id) {
    // Level 10 is passed for both skills, so the +20% stands for 2% a level, the rate that the
    // fight on the server also pays.
    return skillEffectText(*config<SkillCfg>().find(id), 10);
  };
  EXPECT_EQ(textOf(lessons), "Campaign experience +20%");
  EXPECT_EQ(textOf(firstStrike), "Initiative +50");
}

// Level and quality shares are in ten-thousandths and are added before they are applied: 1500 *
// (2000 + 3000) / 10000 = 750. A fraction goes up, so 100 * 11001 / 10000 = 110.01 gives 111,
// while 100 * 11000 / 10000 stays 110.
TEST_F(Growth, RoundsUpInWholeNumbers) {
  const struct {
    std::int64_t base, level, quality, bonus;
  } cases[] = {
      {1500, 2000, 3000, 750}, {100, 5000, 6000, 110}, {100, 5000, 6001, 111}, {0, 1, 1, 0}};
  for (const auto& [base, level, quality, bonus] : cases) {
    replaceConfig("JunGuanShengJiCfg", "{[1] = {gongji = " + std::to_string(level) + "}}");
    replaceConfig("ShengPinCfg",
                  "{[1] = {daibing = 15000, gongji = " + std::to_string(quality) + "}}");
    const auto view = officer("daibing = 101, gongji = " + std::to_string(base));
    EXPECT_EQ(propertiesOf(view)[0].bonus, bonus);
    // 101 * 15000 / 10000 = 151.5, which goes up to 152. The level table has no daibing here, so
    // quality alone raises it.
    EXPECT_EQ(capacityOf(view), 152);
  }
}

// The tactic's level is held to the five entries of its renwuid, however large the record's number
// is. Attack is then 50 + 5 * 3 = 65. The capacity of 154 matches 150 raised by 25 thousandths,
// 153.75, rounded up.
TEST_F(Growth, CountsTheTacticsOfTheRecordItself) {
  replaceConfig("ShengPinCfg", "{[1] = {daibing = 15000}}");
  replaceConfig("JGzhanshuCfg", "{[5] = {renwuid = {1, 1, 1, 1, 1}, gongji = 3, daibing = 5}}");
  // Called only to put the row into the table, since the view under test needs a record with
  // tactics of its own.
  officer("daibing = 100, gongji = 50");
  // Only the first counts: the others are a double, unknown, and none.
  const auto view =
      *officerView({.id = 1, .tacticList = {{5, 2'000'000'000}, {5, 5}, {9, 1}, {0, 1}}});
  EXPECT_EQ(capacityOf(view), 154);
  EXPECT_EQ(propertiesOf(view)[0].base, 65);
}

// The attack bonus is 1500 * 5000 / 10000 = 750 and weighs 3. The skill in position 4 has level 2
// and gives 100 * (2 * 20 + 100) = 14000, so the whole is 16250. The tactic's 100 hit points would
// weigh 9 a point, but they do not appear in the sum.
TEST_F(Growth, IsRatedByWhatHeHasOfHisOwn) {
  replaceConfig("JunGuanShengJiCfg", "{[1] = {gongji = 2000, hp = 2000}}");
  replaceConfig("ShengPinCfg", "{[1] = {gongji = 3000, hp = 3000}}");
  replaceConfig(
      "JGPingFenCfg",
      "{[1] = {xishu = 3}, [2] = {xishu = 9}, [10] = {xishu = 20}, [11] = {xishu = 100}}");
  replaceConfig("JGzhanshuCfg", "{[5] = {renwuid = {1, 1, 1, 1, 1}, hp = 100}}");
  replaceConfig("SkillCfg", "{[7] = {xiaoguo = {{38, 60}}}}");
  // The keys are the skill's id followed by a level, so skill 7 has rows for levels 1 to 3.
  replaceConfig("JinengShengjiCfg", "{[701] = {}, [702] = {}, [703] = {}}");
  auto view = officer("gongji = 1500, skill_zhanlve = 7");
  view.info.skill = {{4, 2}};
  view.info.tacticList = {{5, 1}};
  EXPECT_EQ(exactRatingOf(view), 3 * 750 + 100 * (2 * 20 + 100))
      << "hit points come only of a tactic";
}

// Nuclear attack follows the attack shares and nuclear defence those of hit points. 80 * (5000 +
// 5000) / 10000 = 80, to which two tactic levels add 10 each, making 100. 30 * (12000 + 8000) /
// 10000 = 60.
TEST_F(Growth, GivesNuclearForceToTheTroopThatHeLeadsAndNoRating) {
  replaceConfig("JunGuanShengJiCfg", "{[1] = {gongji = 5000, hp = 12000}}");
  replaceConfig("ShengPinCfg", "{[1] = {gongji = 5000, hp = 8000}}");
  replaceConfig("JGzhanshuCfg", "{[5] = {renwuid = {1, 1}, atomAtk = 10}}");
  auto view = officer("leixing = 2, atomAtk = 80, atomDef = 30");
  view.info.tacticList = {{5, 2}};
  PropertySum sum(*config<WuQiCfg>().begin());
  addOfficer(sum, view, Leads::Yes);
  EXPECT_EQ(sum.of("atomAtk"), 80 + 2 * 10) << "in hundredths, as attack would grow";
  EXPECT_EQ(sum.of("atomDef"), 30 * 2) << "as hit points would";
  // The same officer without nuclear values and without the tactic must come to the same rating.
  EXPECT_EQ(exactRatingOf(view), exactRatingOf(officer("leixing = 2")));
}

// The cap starts at 80 and each of three breakthroughs adds 10, up to 110. A count outside that
// range, such as 4 or -1, falls back to 80 and does not go on counting.
TEST(Levels, EndWhereTheLastBreakthroughLeads) {
  for (const auto& [breakthroughs, cap] :
       std::map<int, int>{{0, 80}, {1, 90}, {3, 110}, {4, 80}, {-1, 80}})
    EXPECT_EQ(levelCap(breakthroughs), cap) << breakthroughs;
  const auto lindt = *newOfficer(101);
  // Starts at 2 because each level is compared with the one below. A gap in the growth or price
  // tables at a single level would fail here with that level printed.
  for (int lv = 2; lv <= highestOfficerLevel(); ++lv) {
    EXPECT_GT(ratingOf(atLevel(lindt, lv)), ratingOf(atLevel(lindt, lv - 1))) << lv;
    EXPECT_FALSE(levelPrice(lv).empty()) << lv;
  }
}

// The same skill 7 stands in the first position and in the strategic one. Level 9 in position 1
// gives no march speed, while level 3 in position 4 gives 3 * 60 = 180.
TEST_F(Growth, TakesStrategyFromTheFourthPositionOnly) {
  replaceConfig("SkillCfg", "{[7] = {xiaoguo = {{38, 60}}}}");
  replaceConfig("JinengShengjiCfg", "{[701] = {}, [702] = {}, [703] = {}}");
  auto view = officer("skill = {7}, skill_zhanlve = 7");
  view.info.skill = {{1, 9}};
  EXPECT_EQ(strategicEffect(view, MARCH_SPEED), 0);
  view.info.skill = {{1, 9}, {4, 3}};
  EXPECT_EQ(strategicEffect(view, MARCH_SPEED), 180);
  // The skill's one effect is march speed, so asking for another kind yields 0 even at the top
  // level.
  EXPECT_EQ(strategicEffect(view, INITIATIVE, Learned::Top), 0);
}

// Whatever other players write into links and shares.
TEST(SharedOfficers, StayWithinTheTables) {
  // Numbers that are too high are cut to the highest level, quality and skill level of this
  // officer, and the view is still built.
  const auto top = *officerView({.id = 101, .lv = 1'000'000, .qual = 99, .skill = {{1, 65535}}});
  EXPECT_EQ(top.info.lv, highestOfficerLevel());
  EXPECT_EQ(top.info.qual, highestQuality(top));
  EXPECT_EQ(officerView({.id = 102, .qual = 99})->info.qual, GENERAL_MAX_QUALITY)
      << "no breakthrough for logistics";
  EXPECT_EQ(skillsOf(top)[0].lv, skillsOf(top)[0].top);
  // Level -5 is raised to 1. An id that has no row, as in the next line, gives an empty result, so
  // a caller must check before it dereferences.
  EXPECT_EQ(officerView({.id = 101, .lv = -5, .qual = 0})->info.lv, 1);
  EXPECT_FALSE(officerView({.id = 100}));

  Client client;
  // The window meets the same limits: an unknown id opens nothing, and level -9 with quality 77 is
  // shown as level 1 with the officer's highest quality.
  open(NewCommanderRecruitMod{.shared = {.id = 100}});
  EXPECT_FALSE(isOpen<NewCommanderRecruitMod>());
  open(NewCommanderRecruitMod{.isShareType = 1, .shared = {.id = 101, .lv = -9, .qual = 77}});
  EXPECT_TRUE(client.showing(getLang("commanderList_1079")));
  EXPECT_TRUE(client.showing("Lv 1 Lt. Jonas Lindt★"));
  EXPECT_FALSE(client.showing(getLang("commanderList_1004")));
}

// Starts each test with a client that has been told of five officers. They cover ties in level and
// quality, one of logistics (102), and two whose status is not 0 (104 and 106).
struct Staff : testing::Test {
  Staff() {
    client.receive(GeneralInfoRsp{{{.id = 101, .lv = 3},
                                   {.id = 102, .lv = 9},
                                   {.id = 103, .lv = 3, .qual = 2},
                                   {.id = 104, .lv = 3, .qual = 2, .status = 2},
                                   {.id = 106, .lv = 1, .qual = 4, .status = 1}}});
  }
  Client client;
  // Comes after client, so the client already exists when the manager is looked up. The
  // constructor's body runs after both.
  CommanderListManager& manager = the<CommanderListManager>();
};

// Level and Quality each break their ties by the other: at level 3 the two of quality 2 come
// before 101, and below them in quality 102 with level 9 comes before 101. Picker puts 102 of
// logistics behind those who fight, in spite of his level, and 106 with status 1 last, in spite of
// his quality.
TEST_F(Staff, StandsInOrder) {
  const auto listed = [this](OfficerOrder order) {
    return idsOf(manager.getRecruited(OfficerKind::All, order));
  };
  EXPECT_EQ(listed(OfficerOrder::Level), (Ids{102, 103, 104, 101, 106}));
  EXPECT_EQ(listed(OfficerOrder::Quality), (Ids{106, 103, 104, 102, 101}));
  EXPECT_EQ(listed(OfficerOrder::Picker), (Ids{103, 104, 101, 102, 106}));
  EXPECT_EQ(idsOf(manager.getRecruited(OfficerKind::Logistics, OfficerOrder::Level)), Ids{102});
}

// 102 is of logistics and 106 has status 1, so neither is counted. 104 with status 2 may defend
// the base but not attack, which makes 3 against 2. Ids in the second argument are taken out as
// well.
TEST_F(Staff, LeadsTroopsWhileFree) {
  const auto free = [this](Formation purpose, std::set<std::int32_t> elsewhere = {}) {
    return manager.getCommanderCanFightList(purpose, elsewhere).size();
  };
  EXPECT_EQ(free(Formation::Attack), 2);
  EXPECT_EQ(free(Formation::HomeDefence), 3);
  EXPECT_EQ(free(Formation::HomeDefence, {101}), 2);
  // True means that he is engaged for this purpose, so the answers are the reverse of being free:
  // 104 is engaged for an attack and not for the defence of the base.
  EXPECT_TRUE(manager.getCommanderRenMingData(104, Formation::Attack));
  EXPECT_FALSE(manager.getCommanderRenMingData(104, Formation::HomeDefence));

  const auto one = manager.getCommanderDaiBingCount({101});
  EXPECT_GT(one, 0);
  // Empty places (0), an officer who does not serve (120) and an id without a row (999) add
  // nothing to the sum.
  EXPECT_EQ(manager.getCommanderDaiBingCount({0, 101, 120, 999, 0, 0}), one);

  client.receive(GeneralInfoRsp{{{.id = 101}, {.id = 120, .qual = 6}}});
  EXPECT_EQ(manager.getCommanderCanFightList(Formation::Attack), (Ids{120, 101}))
      << "also one whom the player's level would not show";
  EXPECT_EQ(manager.getRecruited(OfficerKind::All, OfficerOrder::Level).size(), 2)
      << "and the list has him too";
}

// Abroad the former name is left out. At home it is added unless option 15 says 0: option 14 has
// no effect, and any 1000 in option 15 brings it back.
TEST_F(Staff, KeepsFormerNamesAtHome) {
  const struct {
    bool abroad;
    std::uint16_t option, value;
    const char* name;
  } cases[] = {{false, 14, 0, "NewOld"},
               {true, 14, 0, "New"},
               {false, 15, 0, "New"},
               {false, 15, 1000, "NewOld"}};
  for (const auto& [abroad, option, value, name] : cases) {
    useEdition(abroad ? "english" : "domestic");
    client.receive(SystemOptionInfoRsp{{{option, value}}});
    EXPECT_EQ(manager.checkCommanderName("New", "Old"), name) << option << ' ' << value;
  }
}

TEST_F(Staff, IsListedWithWhoTrains) {
  open(CommanderListMod{});
  for (const int state : {0, 1, 2}) {
    // The window stays open over all three rounds, so this also checks that the list follows a new
    // record. The fourth value is the state, and both 1 and 2 count as training.
    client.receive(GeneralInfoRsp{{{.id = 101, .tacticList = {{1, 1, 1, state}}}}});
    client.play(0.5);
    EXPECT_EQ(bool(client.showing(getLang("officer_tactic"))), state != 0);
  }
}

// The viewer's own officer 101 has his first skill at level 7. A share that says it has no skill
// list shows that 7, and one that says it has a list must not borrow it.
TEST_F(Staff, LendsItsSkillLevelsOnlyToASharedOfficerWithoutASkillList) {
  client.receive(GeneralInfoRsp{{{.id = 101, .lv = 30, .skill = {{1, 7}}}}});
  for (const bool hasSkillList : {false, true}) {
    open(
        NewCommanderRecruitMod{
            .isShareType = 1, .shared = {.id = 101, .lv = 30}, .hasSkillList = hasSkillList},
        Reopen::Yes);
    client.play(0.5);
    EXPECT_EQ(client.showing(getLang("codeWord_132", 7)) != nullptr, !hasSkillList);
  }
}

// In the usual order Okafor with level 9 stands left of Lindt. The two change places only in the
// Japanese edition with the guide saved at step 1; another edition or step 2 leaves the order
// alone.
TEST_F(Staff, MakesWayForTheGuideToAdjutants) {
  const struct {
    const char* edition;
    std::int32_t savedStep;
    bool swapped;
  } cases[] = {{"japanese", 1, true}, {"domestic", 1, false}, {"japanese", 2, false}};
  ASSERT_TRUE(replaceConfig("YinDaozongCfg", "{{id = 22001, operate_ids = {101, 102}}}"));
  client.receive(GeneralInfoRsp{{{.id = 102, .lv = 9}, {.id = 101, .qual = 3}}});
  const auto left = [this](const char* name) {
    // Dereferences the label, so both names must be on the screen by now. That is why time runs
    // before each comparison.
    return client.showing(getLang(name))->toScreen({}).x;
  };
  for (const auto& [edition, savedStep, swapped] : cases) {
    useEdition(edition);
    the<GuideManager>().reqSaveGuide(22001, savedStep, 0);
    open(CommanderListMod{}, Reopen::Yes);
    client.play(0.5);
    EXPECT_EQ(left("officer_lindt") < left("officer_okafor"), swapped)
        << edition << ' ' << savedStep;
  }
}

// The tap works as a switch: the first on the figure shows its name, the second takes it away. The
// answer to an upgrade in between redraws the window and must keep the choice.
TEST_F(Staff, NamesHisFiguresOverseasAtATap) {
  useEdition("english");
  open(NewCommanderDetailMod{101});
  const auto isNamed = [this] {
    client.play(0.5);
    return bool(client.showing(getLang("commanderList_1081")));
  };
  EXPECT_FALSE(isNamed());
  client.tap("+20");
  client.receive(GeneralUpgradeRsp{101, 4});
  EXPECT_TRUE(isNamed()) << "also after a refresh";
  client.play(3);
  client.tap("+20");
  EXPECT_FALSE(isNamed());
}

// The munitions skill of 109 counts once a level, so level 3 adds three times the amount in its
// row. The level 9 of 101, who leads troops, adds nothing to the base.
TEST_F(Staff, StrengthensAllUnitsFromTheBase) {
  const auto attack = [] { return the<UnitProperties>().bonuses({.id = 1}).of("gongji"); };
  // Read before the message, since the staff of the fixture is replaced by it and the test looks
  // at the difference.
  const auto before = attack();
  client.receive(GeneralInfoRsp{{{.id = 109, .skill = {{1, 3}}}, {.id = 101, .skill = {{1, 9}}}}});
  const auto munitions = config<SkillCfg>().find(1021)->xiaoguo.front().count;
  EXPECT_EQ(attack() - before, 3 * munitions) << "only of logistics";
}

TEST_F(Staff, WindowsSurviveWhoLeaves) {
  open(NewCommanderDetailMod{103});
  EXPECT_TRUE(client.showing("Lv 3 Lt. Mateo Reyes"));
  client.receive(GeneralUpgradeRsp{103, 4});
  EXPECT_TRUE(client.showing("4"));
  // The new list no longer has 103. His window has to notice that and close, not go on reading a
  // record that is gone.
  client.receive(GeneralInfoRsp{{{.id = 101}}});
  client.play(0.5);
  EXPECT_FALSE(isOpen<NewCommanderDetailMod>());
}

TEST_F(Staff, IsPlacedInAFormationUnlessAway) {
  constexpr OfficerPlace place{EditorNumber(3), 5};
  std::string heard;
  // Declared after heard and place, which the listeners capture by reference, so it is destroyed
  // before them.
  engine::Owner editor;
  the<EventManager>().addEventListener<EventName::ARMY_SELECT_COMMANDER>(editor, [&](auto& chosen) {
    EXPECT_EQ(chosen.place.editor, place.editor);
    heard += std::to_string(chosen.id) + "@" + std::to_string(chosen.place.loc);
  });
  the<EventManager>().addEventListener<EventName::JUNGUAN_CLOSE_PAGE>(
      editor, [&](auto&) { heard += " closed"; });

  open(NewCommanderDetailMod{.id = 106, .InData = place});
  // 106 has status 1 and gets no button to place him. 104 with status 2 gets one.
  EXPECT_FALSE(client.showing(getLang("ship_fight")));
  open(NewCommanderDetailMod{.id = 104, .InData = place}, Reopen::Yes);
  client.tap(getLang("ship_fight"));
  // The choice has to be announced before the page closes. The exchange empties the text, so the
  // second window is judged by its own events alone.
  EXPECT_EQ(std::exchange(heard, {}), "104@5 closed");
  EXPECT_FALSE(isOpen<NewCommanderDetailMod>());

  open(NewCommanderRecruitMod{.id = 101, .isShareType = 2, .InData = place});
  client.play(1);
  client.tap(getLang("ship_fight"));
  EXPECT_EQ(heard, "101@5 closed");
}

// Outside the domestic edition the officer of logistics has no properties tab, whatever his
// quality. Breakthrough appears here only at home, for a fighting officer of quality 6.
TEST_F(Staff, HasTabsByEditionKindAndQuality) {
  const struct {
    const char* edition;
    std::int32_t id, qual;
    bool properties, breakthrough;
  } cases[] = {{"domestic", 102, 1, true, false},     {"domestic", 101, 6, true, true},
               {"japanese", 101, 2, true, false},     {"japanese", 102, 6, false, false},
               {"traditional", 102, 1, false, false}, {"traditional", 101, 7, true, false}};
  for (const auto& [edition, id, qual, properties, breakthrough] : cases) {
    SCOPED_TRACE(testing::Message() << edition << ' ' << id << ' ' << qual);
    useEdition(edition);
    client.receive(GeneralInfoRsp{{{.id = id, .qual = qual}}});
    open(NewCommanderDetailMod{id}, Reopen::Yes);
    EXPECT_EQ(bool(client.showing(getLang("common_10049"))), properties);
    EXPECT_EQ(bool(client.showing(getLang("commanderList_1028"))), properties)
        << "the first is chosen";
    EXPECT_EQ(bool(client.showing(getLang("commanderList_1164"))), breakthrough);
  }
}

// The button follows levelCap. At 79 there is room to rise. At 80 the task chain decides between
// the tasks and the breakthrough. With one breakthrough the cap is 90, so 80 can rise again, and
// at 110 after three nothing follows, though the chain is done.
TEST_F(Staff, IsOfferedWhatHisLevelAllows) {
  const struct {
    std::int32_t lv, tuPoNum;
    bool chainDone;
    const char* button;
  } cases[] = {{79, 0, false, "commanderList_1028"},
               {80, 0, false, "commanderList_1086"},
               {80, 0, true, "commanderList_1156"},
               {80, 1, true, "commanderList_1028"},
               {110, 3, true, "commanderList_1086"}};
  open(NewCommanderDetailMod{101});
  for (const auto& [lv, tuPoNum, chainDone, button] : cases) {
    client.receive(CommandTuPoTaskListRsp{.taskList = {{3, chainDone}}});
    client.receive(GeneralInfoRsp{{{.id = 101, .lv = lv, .tuPoNum = tuPoNum}}});
    EXPECT_TRUE(client.showing(getLang(button))) << lv << ' ' << tuPoNum;
  }
}

TEST_F(Staff, CanBreakThroughWithFullMerit) {
  const auto goal = CommanderListManager::getJunGuanCfg(101)->jungong;
  // The first entry names its pair type so that the braces after it can be read as the same type.
  // One point short is not enough, and merit of an officer who does not serve counts for nobody.
  for (const auto& [merit, enough] : {std::pair{GeneralTuPoInfoNotify{101, goal - 1}, false},
                                      {{101, goal}, true},
                                      {{999, goal}, false},
                                      {{0, 0}, false}}) {
    client.receive(merit);
    EXPECT_EQ(manager.hasGeneralCanTupo(), enough) << merit.id << ' ' << merit.value;
    // The event is a question: whoever listens writes the id of the ready officer into it, and it
    // stays 0 when there is none.
    EventName::OFFICER_TUPO_CHECK ready;
    dispatchEvent(ready);
    EXPECT_EQ(ready.id, enough ? 101 : 0);
  }
}

// With 7 medals the alert names the price for the missing ones. Before the answer the count falls
// to 2, so more is missing and yes must not send the request. A new alert tells the higher price,
// and yes to that one sends it.
TEST_F(Staff, BuysWhatIsMissingOnlyAtThePriceThatWasTold) {
  const auto medals = [this](std::int64_t count) {
    client.receive(
        BagChangeNotify{.baseBagList = {{.pos = 1, .itemId = 24000201, .count = count}}});
  };
  const auto tap = [this](const char* key) {
    client.play(1);
    client.tap(getLang(key));
    return client.sent<GeneralUpQualReq>().size();
  };
  client.receive(PlayerLoginRes{.playerData = {.numbers = {{"jinBi", 1000}}}});
  client.receive(GeneralInfoRsp{{{.id = 101}}});
  medals(7);
  open(NewCommanderAdvanceMod{101});
  EXPECT_EQ(tap("equip_advance"), 0);
  medals(2);
  EXPECT_EQ(tap("alert_yes"), 0) << "it would cost more by now";
  EXPECT_EQ(tap("equip_advance"), 0);
  EXPECT_EQ(tap("alert_yes"), 1);
}

// The window is shown for each grant, but the flag is set only after a GeneralInfoRsp, even an
// empty one, has told the client that nobody served before.
TEST(FirstOfficer, IsPresentedAndRemembered) {
  Client client;
  const auto remembered = CommanderListManager::takeFirstOfficerFlag;
  client.receive(GeneralRecruitRsp{101, 0, 1});
  EXPECT_TRUE(isOpen<NewCommanderMod>());
  EXPECT_FALSE(remembered()) << "the server has not told yet who serves";
  client.receive(GeneralInfoRsp{});
  client.receive(GeneralRecruitRsp{101, 0, 1});
  EXPECT_TRUE(remembered());
}

// A second grant of 101 must leave his level at 40. A raised skill is changed in its place, so the
// list still starts with position 1.
TEST(OfficerRecords, SurviveASecondGrantAndKeepTheOrderOfTheirSkills) {
  Client client;
  client.receive(GeneralInfoRsp{{{.id = 101, .lv = 40, .skill = {{1, 1}, {2, 1}}}}});
  client.receive(GeneralRecruitRsp{.id = 101, .qual = 1});
  client.receive(GeneralUpSkillRsp{.id = 101, .skillId = 1, .skillLv = 2});
  const auto& record = *the<CommanderListManager>().getJunGuanInfo(101);
  EXPECT_EQ(record.lv, 40);
  EXPECT_EQ(describe(record.skill), describe(std::vector<KeyUInt16>{{1, 2}, {2, 1}}));
}

TEST(LevelUp, AsksOnceAndOnlyWithEnoughManuals) {
  Client client;
  client.receive(GeneralInfoRsp{{{.id = 101}}});
  open(NewCommanderUpgradeMod{101});
  client.tap(getLang("commanderList_1028"));
  EXPECT_TRUE(client.sent<GeneralUpgradeReq>().empty());
  EXPECT_TRUE(isOpen<HelperMod>()) << "it leads to more of them";
  closeModule<HelperMod>();

  client.receive(BagChangeNotify{.baseBagList = {{.pos = 1, .itemId = 24000200, .count = 99}}});
  client.play(1);
  client.tap(getLang("commanderList_1028"));
  // The second tap comes before the server has answered the first and must not send again.
  client.tap(getLang("commanderList_1028"));
  EXPECT_EQ(client.sent<GeneralUpgradeReq>().size(), 1);
  client.receive(GeneralUpgradeRsp{101, highestOfficerLevel()});
  EXPECT_FALSE(isOpen<NewCommanderUpgradeMod>()) << "there is no further level";
}

// While the button is held, each answer from the server releases the next request. The chain ends
// when the manuals run out, and the release at the end must not count as a tap, which without
// manuals would open the helper.
TEST(LevelUp, GoesOnWhileTheButtonIsHeldAndTheManualsLast) {
  Client client;
  const auto manuals = [&](std::int64_t count) {
    client.receive(
        BagChangeNotify{.baseBagList = {{.pos = 1, .itemId = 24000200, .count = count}}});
  };
  client.receive(GeneralInfoRsp{{{.id = 101}}});
  manuals(999);
  open(NewCommanderUpgradeMod{101});
  client.play(0.2);
  // The label's parent is the button itself, and the press goes to its middle in screen
  // coordinates.
  auto& button = *client.showing(getLang("commanderList_1028"))->parent();
  const auto at = button.toScreen({button.size().width / 2, button.size().height / 2});
  client.stage.press(0, at);
  client.play(1.5);
  // Asking for what was sent also clears it: the counts here are 1, 1 and then none, not a running
  // total.
  EXPECT_EQ(client.sent<GeneralUpgradeReq>().size(), 1) << "each level waits for the one before";
  client.receive(GeneralUpgradeRsp{101, 2});
  client.play(0.2);
  EXPECT_EQ(client.sent<GeneralUpgradeReq>().size(), 1) << "the next follows at once";
  manuals(0);
  client.receive(GeneralUpgradeRsp{101, 3});
  client.play(1);
  client.stage.release(0, at);
  client.play(0.2);
  EXPECT_TRUE(client.sent<GeneralUpgradeReq>().empty());
  EXPECT_FALSE(isOpen<HelperMod>()) << "letting go is no tap";
}

}  // namespace
}  // namespace kite
