/*
 * Plays a commander against a local server and checks what add-ons do for a unit, what they use up
 * and when a request is refused. The fixture gives each test its own server and one phone, and
 * cheat commands raise the player's level, stocks and buildings. A test brings in items by further
 * cheats or writes the stored state through server.change, sends requests through the phone, and
 * reads the refusal code or the state that role() looks up. Research and refits finish when
 * server.pass moves the time on.
 */
#include "kite/data/resources.h"
#include "kite/message/armory/armory.h"
#include "kite/message/armory/army_tech.h"
#include "kite/message/armory/energy_card.h"
#include "kite/message/armory/weapon_part.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/build.h"
#include "kite/message/build/diy.h"
#include "kite/message/build/repack.h"
#include "kite/message/campaign/fight.h"
#include "kite/message/service/cheat.h"
#include "kite/rule/armory/energy_card.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/refit.h"
#include "server/armory/armory.h"
#include "server/armory/energy_cards.h"
#include "server/armory/unit_bonus.h"
#include "server/attempts.h"
#include "server/build/research.h"
#include "server/commander/commander.h"
#include "server/pay.h"
#include "server/phone.h"

namespace server {
namespace {

constexpr std::int32_t ranger = 11010001, bulwark = 11010002;

struct AddOns : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"};

  AddOns() {
    cheat({"setLevel 20", "addItem 20000001 1000", "addItem 20000002 500000", "setBuildLevel 105 8",
           "setBuildLevel 104 2", "setBuildLevel 102 2", "setBuildLevel 111 1",
           "setBuildLevel 112 1"});
  }
  // ASSERT_EQ needs a function that returns void, which a constructor is not, so the commands go
  // through this one. A refused command ends the loop and skips those after it.
  void cheat(std::initializer_list<const char*> lines) {
    for (const auto* line : lines) ASSERT_EQ(anna.ask(CheatReq{line}).refusal(), 0) << line;
  }
  const State& role() { return look(server.world(), anna.id); }
  std::int64_t attackOf(std::int32_t unit) {
    return bonusesFor(*config<WuQiCfg>().find(unit), role()).of("gongji");
  }
};

TEST_F(AddOns, EachRaisesTheAttackByWhatItsTableSays) {
  cheat({"addItem 70511011 1", "addItem 70531011 1", "addItem 70500030 9", "addItem 70400002 1"});
  // Each call returns the increase since the last one and remembers the new total. The starting
  // value is taken here, after the items were added and before they are used, so the steps below
  // stand for single requests.
  auto gained = [&, last = attackOf(bulwark)]() mutable {
    const auto now = attackOf(bulwark);
    return now - std::exchange(last, now);
  };
  anna.ask(ResearchTechReq{63000006});
  EXPECT_EQ(gained(), 0);
  server.pass(100);
  anna.heard();
  EXPECT_EQ(gained(), 200);
  anna.ask(EquipWearReq{1001});
  EXPECT_EQ(gained(), 200);
  anna.ask(EneCardOnOffReq{1, MountCard, bulwark, 1});
  EXPECT_EQ(gained(), 300);
  anna.ask(RemodelSkillUpgradeReq{64000011});
  EXPECT_EQ(gained(), 150);
  anna.ask(WarIndustryTechUpgradeReq{1101});
  EXPECT_EQ(gained(), 0);
  anna.ask(WarIndustryTechOnOffReq{1, 1101, 11});
  EXPECT_EQ(gained(), 100);
}

TEST_F(AddOns, RefuseWhatTheClientShouldNotHaveAsked) {
  cheat({"addItem 70511011 2", "addItem 70532011 1", "addItem 70531021 1", "addItem 70500030 9"});
  anna.ask(EquipWearReq{1001});
  // This research takes the queue for the checks that follow: asking for it again reports
  // ResearchRuns, another technology finds no queue, and its result cannot be collected yet.
  anna.ask(ResearchTechReq{63000006});
  const auto refusal = [&](const auto& request) { return anna.ask(request).refusal(); };
  EXPECT_EQ(refusal(ResearchTechReq{63000006}), Code::ResearchRuns);
  EXPECT_EQ(refusal(ResearchTechReq{63000007}), Code::NoQueue);
  EXPECT_EQ(refusal(ResearchTechReq{63000030}), Code::NotAllowed);
  EXPECT_EQ(refusal(ResearchReceiveReq{1}), Code::Impossible);
  replaceConfig("BGCshengchanCfg", "{[11010002] = {index = 2, shifoutupo = 1}}");
  EXPECT_EQ(refusal(ProducerActiveReq{102, bulwark}), Code::NotAllowed) << "no breakthrough yet";
  // The added row asks for level 21, one above the fixture's 20, so the reason for the refusal
  // changes from the breakthrough to the level.
  replaceConfig("xianzhiCfg", "{{style = 2, mubiao = 11010002, level = 21}}");
  EXPECT_EQ(refusal(ProducerActiveReq{102, bulwark}), Code::LevelTooLow);
  // Replaced tables stay in force for later requests, so the real ones are loaded again before the
  // next check.
  useResources("res");
  EXPECT_EQ(refusal(ReformReq{104, {11010005, 1}}), Code::Impossible);
  EXPECT_EQ(refusal(EquipDecomposeReq{.pos = 101, .equipType = 1, .count = 1}), Code::PartIsWorn);
  // Position 1002 holds one part, so neither two of it nor the same position named twice may be
  // taken apart.
  EXPECT_NE(refusal(EquipDecomposeReq{.batchList = {2}, .indexList = {1002}, .equipType = 1}), 0);
  EXPECT_NE(refusal(EquipDecomposeReq{.batchList = {1}, .indexList = {1002, 1002}, .equipType = 1}),
            0);
  EXPECT_NE(refusal(EquipStrengthReq{101, -5}), 0);
  EXPECT_NE(refusal(EneCardOnOffReq{1, MountCard, ranger, 1}), 0) << "a card for infantry";
  EXPECT_NE(refusal(EneCardOnOffReq{2, MountCard, ranger, 1}), 0) << "a card for slots 3 and 4";
  // Card 2 fits slot 4, so nothing but the lock is left to refuse it.
  EXPECT_NE(refusal(EneCardOnOffReq{2, MountCard, ranger, 4}), 0) << "a locked slot";
  EXPECT_EQ(refusal(WarIndustryTechUpgradeReq{1104}), Code::NotAllowed);
  EXPECT_EQ(refusal(WarIndustryReformReq{11, 1}), Code::NotAllowed);
  cheat({"delItem 70500030 9"});
  EXPECT_EQ(refusal(WarIndustryTechUpgradeReq{1101}), Code::TooFew) << "the prerequisites are met";
}

TEST_F(AddOns, StopAtTheirLimits) {
  constexpr std::int32_t card = 70531011, better = 70531012, highUnit = 11010003;
  for (const char* item :
       {"70521012 1", "70511011 101", "70500019 99", "70500030 99", "70400001 5"})
    anna.cheat(std::string("addItem ") + item);
  // Card 1 is at its level limit, 2 is new, 3 of another quality, 4 and 5 are fostered to the end.
  server.change(anna.id, [](Player& p) {
    auto& cards = p.get<EnergyCards>().cards;
    for (const std::int32_t pos : {1, 2, 3, 4, 5})
      cards[pos] = {.pos = pos, .itemId = pos == 3 ? better : card, .count = 1};
    for (const auto pos : {4, 5}) cards[pos].diy = highestFosterLevel(card);
    // Card 4 needs its full level too: below it the request would be refused for missing levels,
    // as for card 2, and not for the end of fostering. The limit is computed from the card, so its
    // item comes first.
    for (const auto pos : {1, 4}) cards[pos].level = cardLevelLimit(cards[pos]);
  });
  constexpr std::int32_t chips = 1001, part = 1002, worn = 101;
  // The rows are sent in order, and those with 0 are accepted and prepare later ones. Wearing one
  // of the 101 parts leaves 100 in the bag, which then has no room for the worn one. Skill 1101 is
  // learned before slot 4 refuses it. Of the two small orders the first runs and the second waits,
  // so nothing can be sped up at index 2.
  expectRefusals({{anna, frame(EneCardFosterReq{1, {3}}), Code::Impossible},
                  {anna, frame(EneCardFosterReq{2, {1}}), Code::CardNeedsLevels},
                  {anna, frame(EneCardFosterReq{4, {5}}), Code::AtHighestLevel},
                  {anna, frame(EneCardOnOffReq{1, MountCard, highUnit, 1}), Code::NotAllowed},
                  {anna, frame(EquipDecomposeReq{.pos = chips, .count = 2}), Code::TooFew},
                  {anna, frame(EquipRecastReq{part}), Code::NotAllowed},
                  {anna, frame(EquipWearReq{part}), 0},
                  {anna, frame(EquipWearReq{worn}), Code::PartBagFull},
                  {anna, frame(ResearchRewardReq{1, GameDef::ITEM_GOLD}), Code::Impossible},
                  {anna, frame(WarIndustryTechUpgradeReq{1101}), 0},
                  {anna, frame(WarIndustryTechOnOffReq{1, 1102, 11}), Code::Impossible},
                  {anna, frame(WarIndustryTechOnOffReq{4, 1101, 11}), Code::Impossible},
                  {anna, frame(ProduceReq{102, {ranger, 1'000'000}}), Code::Impossible},
                  {anna, frame(ProduceReq{102, {ranger, 2}}), 0},
                  {anna, frame(ProduceReq{102, {ranger, 2}}), 0},
                  {anna, frame(ProduceSpeedUpReq{102, 2}), Code::NothingRuns}});
}

TEST_F(AddOns, NeedTheirBuildingsAndSkills) {
  cheat({"setBuildLevel 105 7", "addItem 70400001 99", "addItem 70400002 99", "addItem 70500030 99",
         "addItem 11010002 10"});
  constexpr std::int32_t remodel = GameDef::BUILDING_ARMS_REFIT, variant = 11010007;
  constexpr std::int32_t refit = GameDef::BUILDING_PEPACK, unitForTalented = 11010014;
  // Sent twice to open the variant, and once more later, when building 104 has lost a level.
  const auto skill = frame(RemodelSkillUpgradeReq{64000011});
  // A copy, not a reference, so that it still holds the stock from before the remodel of five
  // units.
  const auto bulwarks = role().get<Armory>().stock.at(bulwark);
  // The skills can be reset once the running remodel is canceled, and the reset closes the variant
  // again, so the last row fails.
  expectRefusals({{anna, frame(ResearchTechReq{63000023}), Code::NotAllowed},
                  {anna, frame(ResearchAgentReq{3}), Code::NotAllowed},
                  {anna, frame(DiyProductionMakeReq{70500030, 1}), Code::NotAllowed},
                  {anna, frame(ProducerActiveReq{remodel, variant}), Code::NotAllowed},
                  {anna, skill, 0},
                  {anna, skill, 0},
                  {anna, frame(ProducerActiveReq{remodel, variant}), 0},
                  {anna, frame(RemodelReq{variant, 5}), 0},
                  {anna, frame(RemodelSkillResetReq{bulwark}), Code::RemodelRuns},
                  {anna, frame(DeremodelReq{1}), 0},
                  {anna, frame(RemodelSkillResetReq{bulwark}), 0},
                  {anna, frame(RemodelReq{variant, 1}), Code::Impossible}});
  EXPECT_EQ(role().get<Armory>().stock.at(bulwark), bulwarks) << "canceled before it was done";
  server.change(anna.id, [](Player& p) { p.get<Research>().missionsLeft = 0; });
  cheat({"setBuildLevel 104 1"});
  expectRefusals(
      {{anna, frame(ResearchAgentReq{1}), Code::NoMissionsLeft}, {anna, skill, Code::NotAllowed}});
  cheat({"setLevel 45", "setBuildLevel 102 30", "setBuildLevel 104 30"});
  expectRefusals({{anna, frame(ProducerActiveReq{refit, unitForTalented}), Code::NotAllowed}});
}

TEST_F(AddOns, BreakthroughsOpenFutureTechnologyAndPartsBeyondTheirLimit) {
  cheat({"setLevel 80", "setBuildLevel 105 80", "addItem 70400001 5", "addItem 70511011 1",
         "setPartLevel 1001 40"});
  server.change(anna.id, [](Player& p) {
    p.role.shengWangLv = 9;
    // Plenty of everything, so that a refusal cannot come from the price.
    p.role.baoShi = p.role.tie = p.role.you = p.role.tong = p.role.gui = 9'000'000;
  });
  const auto strengthens = [&] { return anna.ask(EquipStrengthReq{1001}).refusal(); };
  const auto researches = [&] { return anna.ask(ResearchTechReq{63000030}).refusal(); };
  EXPECT_EQ(strengthens(), Code::NotAllowed);
  EXPECT_EQ(researches(), Code::NotAllowed);
  // The same two requests are sent before and after, with nothing but these chains in between.
  cheat({"completeChain 5", "completeChain 6"});
  EXPECT_EQ(strengthens(), 0);
  EXPECT_EQ(researches(), 0);
}

TEST_F(AddOns, ACardThatIsPushedOutOfItsSlotReturnsToTheStore) {
  cheat({"addItem 70531011 2"});
  anna.ask(EneCardOnOffReq{1, MountCard, ranger, 1});
  const auto change = anna.ask(EneCardOnOffReq{2, MountCard, ranger, 1}).get<EneCardChangeNotify>();
  // A position alone does not name an entry: card 2 is listed with no unit and count 0, since it
  // left the store, and again with its unit and count 1. A set makes the order of the entries
  // irrelevant.
  std::set<std::tuple<int, int, int>> told;  // position, unit, count
  for (const auto& card : change.eneCardList) told.insert({card.pos, card.weaponId, card.count});
  EXPECT_EQ(told, (decltype(told){{1, 0, 1}, {2, 0, 0}, {2, ranger, 1}}));
}

TEST_F(AddOns, WhatGivesItsStrengthToAnotherIsUsedUp) {
  cheat({"addItem 70531011 2", "addItem 70500019 9", "addItem 70511011 2", "setPartLevel 1001 10"});
  server.change(anna.id, [](Player& p) {
    for (auto& [pos, card] : p.get<EnergyCards>().cards) card.level = cardLevelLimit(card);
  });
  anna.ask(EneCardFosterReq{1, {2}}).get<EneCardFosterRsp>();
  EXPECT_EQ(role().get<EnergyCards>().cards.size(), 1u);
  // Unlike the card given away above, a part that gives its levels stays in the bag and falls back
  // to level 1.
  anna.ask(EquipAttrShiftReq{{1001, 1002}}).get<EquipAttrShiftRsp>();
  EXPECT_EQ(role().get<Bag>().equip.at(1001).level, 1);
  EXPECT_GT(role().get<Bag>().equip.at(1002).level, 1);
}

// Each card is an entry of its own, and a billion of them would fill the memory.
TEST_F(AddOns, AHugeStockOfFragmentsIsComposedInSteps) {
  cheat({"addItem 70541011 1000000000"});
  // One request makes at most 999 cards at ten fragments each and still succeeds; the other
  // 999,990,010 fragments stay in the store.
  EXPECT_EQ(anna.ask(EneComposeReq{.batchList = {1}}).refusal(), 0);
  const auto& own = role().get<EnergyCards>();
  EXPECT_EQ(own.cards.size(), 999u);
  EXPECT_EQ(own.pieces.at(70541011).count, 1'000'000'000 - 10 * 999);
}

TEST_F(AddOns, UniversalPiecesMakeUpForMissingOnesAndAreUsedUp) {
  // A card takes ten pieces: one universal piece joins the nine, which leaves 2 of the 3.
  cheat({"addItem 70541011 9", "addItem 70500020 3"});
  EXPECT_EQ(anna.ask(EneComposeReq{70541011, {}, 1}).refusal(), 0);
  server.change(anna.id,
                [](Player& p) { EXPECT_EQ(owned(p, NeedKind::Item, GameDef::XIKA_COMMON), 2); });
}

TEST_F(AddOns, ACardRaisesTheAuraOfItsUnit) {
  server.change(anna.id, [](Player& p) { p.get<Commander>().auras = {12}; });
  cheat({"addItem 70531024 1"});
  const auto hitPoints = [&] {
    const auto& unit = *config<WuQiCfg>().find(bulwark);
    return bonusesFor(unit, role(), {.unitList = {{1, bulwark, 1}}}).of("hp");
  };
  EXPECT_EQ(hitPoints(), 200);
  anna.ask(EneCardOnOffReq{1, MountCard, bulwark, 3});
  EXPECT_EQ(hitPoints(), 200 + 960 + 40);
}

TEST_F(AddOns, ARefitTakesItsBaseUnitsAndDeliversTheNewOnes) {
  cheat({"addItem 11010002 10"});
  anna.ask(ProducerActiveReq{104, 11010005});
  anna.ask(ReformReq{104, {11010005, 4}});
  // The base units leave the stock when the refit is ordered: 6 of 10 are left, so 7 are too many
  // even before the first four are done.
  EXPECT_EQ(anna.ask(ReformReq{104, {11010005, 7}}).refusal(), Code::TooFewUnits);
  server.pass(60);
  EXPECT_EQ(anna.heard().get<ReformNotify>().type, ReformNotify::completed);
  const auto& stock = role().get<Armory>().stock;
  EXPECT_EQ(std::pair(stock.at(bulwark), stock.at(11010005)), std::pair(6L, 4L));
}

}  // namespace
}  // namespace server
