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
#include "server/armory/armory.h"
#include "server/armory/energy_cards.h"
#include "server/armory/unit_bonus.h"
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
  anna.ask(ResearchTechReq{63000006});
  const auto refusal = [&](const auto& request) { return anna.ask(request).refusal(); };
  EXPECT_EQ(refusal(ResearchTechReq{63000006}), Code::ResearchRuns);
  EXPECT_EQ(refusal(ResearchTechReq{63000007}), Code::NoQueue);
  EXPECT_EQ(refusal(ResearchTechReq{63000030}), Code::NotAllowed);
  EXPECT_EQ(refusal(ResearchReceiveReq{1}), Code::Impossible);
  replaceConfig("BGCshengchanCfg", "{[11010002] = {index = 2, shifoutupo = 1}}");
  EXPECT_EQ(refusal(ProducerActiveReq{102, bulwark}), Code::NotAllowed) << "no breakthrough yet";
  replaceConfig("xianzhiCfg", "{{style = 2, mubiao = 11010002, level = 21}}");
  EXPECT_EQ(refusal(ProducerActiveReq{102, bulwark}), Code::LevelTooLow);
  useResources("res");
  EXPECT_EQ(refusal(ReformReq{104, {11010005, 1}}), Code::Impossible);
  EXPECT_EQ(refusal(EquipDecomposeReq{.pos = 101, .equipType = 1, .count = 1}), Code::PartIsWorn);
  EXPECT_NE(refusal(EquipDecomposeReq{.batchList = {2}, .indexList = {1002}, .equipType = 1}), 0);
  EXPECT_NE(refusal(EquipDecomposeReq{.batchList = {1}, .indexList = {1002, 1002}, .equipType = 1}),
            0);
  EXPECT_NE(refusal(EquipStrengthReq{101, -5}), 0);
  EXPECT_NE(refusal(EneCardOnOffReq{1, MountCard, ranger, 1}), 0) << "a card for infantry";
  EXPECT_NE(refusal(EneCardOnOffReq{2, MountCard, ranger, 1}), 0) << "a card for slots 3 and 4";
  EXPECT_NE(refusal(EneCardOnOffReq{2, MountCard, ranger, 4}), 0) << "a locked slot";
  EXPECT_EQ(refusal(WarIndustryTechUpgradeReq{1104}), Code::NotAllowed);
  EXPECT_EQ(refusal(WarIndustryReformReq{11, 1}), Code::NotAllowed);
  cheat({"delItem 70500030 9"});
  EXPECT_EQ(refusal(WarIndustryTechUpgradeReq{1101}), Code::TooFew) << "the prerequisites are met";
}

TEST_F(AddOns, BreakthroughsOpenFutureTechnologyAndPartsBeyondTheirLimit) {
  cheat({"setLevel 80", "setBuildLevel 105 80", "addItem 70400001 5", "addItem 70511011 1",
         "setPartLevel 1001 40"});
  server.change(anna.id, [](Player& p) {
    p.role.shengWangLv = 9;
    p.role.baoShi = p.role.tie = p.role.you = p.role.tong = p.role.gui = 9'000'000;
  });
  const auto strengthens = [&] { return anna.ask(EquipStrengthReq{1001}).refusal(); };
  const auto researches = [&] { return anna.ask(ResearchTechReq{63000030}).refusal(); };
  EXPECT_EQ(strengthens(), Code::NotAllowed);
  EXPECT_EQ(researches(), Code::NotAllowed);
  cheat({"completeChain 5", "completeChain 6"});
  EXPECT_EQ(strengthens(), 0);
  EXPECT_EQ(researches(), 0);
}

TEST_F(AddOns, ACardThatIsPushedOutOfItsSlotReturnsToTheStore) {
  cheat({"addItem 70531011 2"});
  anna.ask(EneCardOnOffReq{1, MountCard, ranger, 1});
  const auto change = anna.ask(EneCardOnOffReq{2, MountCard, ranger, 1}).get<EneCardChangeNotify>();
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
  anna.ask(EquipAttrShiftReq{{1001, 1002}}).get<EquipAttrShiftRsp>();
  EXPECT_EQ(role().get<Bag>().equip.at(1001).level, 1);
  EXPECT_GT(role().get<Bag>().equip.at(1002).level, 1);
}

// Each card is an entry of its own, and a billion of them would fill the memory.
TEST_F(AddOns, AHugeStockOfFragmentsIsComposedInSteps) {
  cheat({"addItem 70541011 1000000000"});
  EXPECT_EQ(anna.ask(EneComposeReq{.batchList = {1}}).refusal(), 0);
  const auto& own = role().get<EnergyCards>();
  EXPECT_EQ(own.cards.size(), 999u);
  EXPECT_EQ(own.pieces.at(70541011).count, 1'000'000'000 - 10 * 999);
}

TEST_F(AddOns, UniversalPiecesMakeUpForMissingOnesAndAreUsedUp) {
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
  EXPECT_EQ(anna.ask(ReformReq{104, {11010005, 7}}).refusal(), Code::TooFewUnits);
  server.pass(60);
  EXPECT_EQ(anna.heard().get<ReformNotify>().type, ReformNotify::completed);
  const auto& stock = role().get<Armory>().stock;
  EXPECT_EQ(std::pair(stock.at(bulwark), stock.at(11010005)), std::pair(6L, 4L));
}

}  // namespace
}  // namespace server
