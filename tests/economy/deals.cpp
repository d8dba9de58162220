/*
 * Builds the table of things a player can pay for or claim, and the rich role on which they are
 * tried. The entries of deals() hold steps that send a request, run a console command or call
 * server functions on a Player; the helpers before it bring a player into the state an entry needs
 * and run as its prepare step. makeVeteran supplies what the entries share: it changes the live
 * role first and then restores parts of the saved game as text through save. Ids in the entries
 * and in those texts have to agree: the task 40010001 that is claimed is the one left open in
 * TaskChain.
 */
#include "deals.h"

#include "kite/config/armory/armory.h"
#include "kite/config/armory/energy_card.h"
#include "kite/config/armory/weapon_part.h"
#include "kite/config/bag/item.h"
#include "kite/config/build/build.h"
#include "kite/config/equip/commander_equip.h"
#include "kite/config/officer/adjutant.h"
#include "kite/config/officer/officer.h"
#include "kite/config/service/task.h"
#include "kite/config/world/map.h"
#include "kite/message/activity/activity.h"
#include "kite/message/activity/limit_time_gift.h"
#include "kite/message/activity/services.h"
#include "kite/message/arena/arena.h"
#include "kite/message/arena/board.h"
#include "kite/message/arena/fair_play.h"
#include "kite/message/armory/armory.h"
#include "kite/message/armory/army_tech.h"
#include "kite/message/armory/energy_card.h"
#include "kite/message/armory/weapon_part.h"
#include "kite/message/bag/bag.h"
#include "kite/message/bag/red_packet.h"
#include "kite/message/build/build.h"
#include "kite/message/build/centre_reward.h"
#include "kite/message/build/repack.h"
#include "kite/message/build/research.h"
#include "kite/message/campaign/chapter.h"
#include "kite/message/campaign/fight.h"
#include "kite/message/campaign/fight_office.h"
#include "kite/message/campaign/tower.h"
#include "kite/message/city/city_war.h"
#include "kite/message/commander/achievement.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/message/commander/commander.h"
#include "kite/message/commander/fashion.h"
#include "kite/message/corps/benefits.h"
#include "kite/message/corps/congress.h"
#include "kite/message/corps/corps.h"
#include "kite/message/corps/drill.h"
#include "kite/message/corps/growth.h"
#include "kite/message/corps/joining.h"
#include "kite/message/corps/news.h"
#include "kite/message/corps/super_weapon.h"
#include "kite/message/corps/treasure.h"
#include "kite/message/corps/war.h"
#include "kite/message/equip/commander_equip.h"
#include "kite/message/equip/key_lottery.h"
#include "kite/message/login/local_server.h"
#include "kite/message/main/main.h"
#include "kite/message/officer/adjutant.h"
#include "kite/message/officer/draw.h"
#include "kite/message/officer/officer.h"
#include "kite/message/role/option.h"
#include "kite/message/service/assistant.h"
#include "kite/message/service/mall.h"
#include "kite/message/service/military_task.h"
#include "kite/message/service/report.h"
#include "kite/message/service/task.h"
#include "kite/message/service/vip.h"
#include "kite/message/ship/battle_ship.h"
#include "kite/message/ship/ship.h"
#include "kite/message/war/capital_war.h"
#include "kite/message/war/conquest.h"
#include "kite/message/war/peak_war.h"
#include "kite/message/war/rewards.h"
#include "kite/message/war/warlord.h"
#include "kite/message/world/battlefield.h"
#include "kite/message/world/manor.h"
#include "kite/message/world/map.h"
#include "kite/message/world/march.h"
#include "kite/message/world/pirate.h"
#include "kite/message/world/prisoner.h"
#include "kite/message/world/trade.h"
#include "kite/message/world/treasure_map.h"
#include "kite/message/world/world.h"
#include "kite/message/world/world_boss.h"
#include "kite/rule/armory/energy_card.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/equip/equipment.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/service/task.h"
#include "kite/rule/world/map_events.h"
#include "kite/rule/world/raid.h"
#include "kite/rule/world/tile_map.h"
#include "server/arena/ladder.h"
#include "server/armory/armory.h"
#include "server/armory/energy_cards.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/build/research.h"
#include "server/city/cities.h"
#include "server/command.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/equip/equipment.h"
#include "server/officer/officers.h"
#include "server/pay.h"
#include "server/ship/ship.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/marches.h"
#include "server/world/site.h"

namespace server {
namespace {

using namespace GameDef;

// One place serves as the key in three separate maps: the parts in the bag, the energy cards and
// the equipment. Helpers that need a second object put it at place + 1, which is 2001, and the
// requests in the table name the same two numbers.
constexpr std::int32_t heavyTank = 11010002, greyPart = 70511011, finePart = 70511015, place = 2000,
                       greyCard = 70531011, piece = 25000001, officer = 101, millbrook = 360101;

// Assigning the whole entry replaces whatever lay at place 2000, so the part has level 5 and
// defaults in the fields that are not named. The pos field has to repeat the key of the map, here
// and in the helpers below.
void holdPart(Player& p) {
  p.get<Bag>().equip[place] = {.pos = place, .itemId = greyPart, .count = 1, .level = 5};
}
// Recasting is tried on a part of another item id that already has level 60 and 10 in diy, while
// the grey part of holdPart stays at level 5 with diy at its default.
void holdFinePart(Player& p) {
  p.get<Bag>().equip[place] = {
      .pos = place, .itemId = finePart, .count = 1, .level = 60, .diy = 10};
}
// The first part has level 5 and the second level 1, so the two differ in what the request {place,
// place + 1} is to shift between them.
void holdTwoParts(Player& p) {
  holdPart(p);
  p.get<Bag>().equip[place + 1] = {.pos = place + 1, .itemId = greyPart, .count = 1, .level = 1};
}
void holdCard(Player& p) {
  p.get<EnergyCards>().cards[place] = {.pos = place, .itemId = greyCard, .count = 1, .level = 1};
}
// Fostering names the card at 2000 and the one at 2001 together, so both are prepared alike. The
// level is set in a second step because cardLevelLimit takes the card itself and needs its item id
// to be there first.
void holdFullCards(Player& p) {
  auto& cards = p.get<EnergyCards>().cards;
  for (const auto pos : {place, place + 1}) {
    cards[pos] = {.pos = pos, .itemId = greyCard, .count = 1};
    cards[pos].level = cardLevelLimit(cards[pos]);
  }
}
// The four entries of extList2 are written out as Empty, so the list has its full length and
// holdStone can assign to index 0.
void holdPiece(Player& p) {
  p.get<Equipment>().places[place] = {
      .pos = place, .itemId = piece, .count = 1, .extList2 = {Empty, Empty, Empty, Empty}};
}

// The order matters: holdPiece assigns the whole entry, so a stone written before it would be
// lost. The stone 24000150 is the same one that the entry "stone" puts in by a request.
void holdStone(Player& p) {
  holdPiece(p);
  p.get<Equipment>().places[place].extList2[0] = 24000150;
}

// Six slots, numbered from 1 to 6, get 100 units each, 600 in all. The list is built once when the
// program starts, before a test asks for the table, and is then copied into the fight requests.
const auto tanks = [] {
  constexpr std::int32_t best = 11010004;
  std::vector<FightUnit> units;
  for (int slot = 1; slot <= 6; ++slot) units.push_back({slot, best, 100});
  return units;
}();

void loseGold(Player& p) { p.role.jinBi = 0; }  // it would buy what is missing
// The target is searched from where the base stands at that moment, so the step does not depend on
// a fixed tile. It is used twice: as a deal of its own, and as the preparation for the haste of a
// march, which needs a troop on its way.
void march(Player& p) {
  const auto mine = tileMap().getKuangDianNearBy(std::int32_t(p.role.zuoBiao), 1, 1, 100);
  act(p, marchRequest(TROOP_RES, mine.value(), strongestLineUp(p.state())));
}
void winBattle(Player& p) { act(p, FightReq{.id = 1301, .fightUnit = tanks}); }
// Reporting each active task's deed once, with its target value as the amount, reaches the goal in
// one stroke. Tasks of other types are passed over. Both the single daily task and the group
// reward build on this.
void finishDailyTasks(Player& p) {
  for (const auto& task : config<RenWuCfg>())
    if (task.task_type == TaskType::Active) did(p, task.deed, task.target_value, task.subject);
}
// Brings chapter 1 to the point where its final reward can be claimed. The mines and the
// activation come first; then the goals are fulfilled and collected one by one, since the deal
// itself sends only the claim {1, 1} for the chapter.
void finishChapter(Player& p) {
  for (const auto lot : {208, 209}) p.get<Base>().buildings[lot] = {lot, IronMine, 5};
  act(p, ChapterTaskActiveReq{1});
  // A goal names its task by renwu, and the result of find is used without a check, so a row for
  // that task has to exist. Within one goal the deed must come before the claim, or there would be
  // nothing to collect yet.
  for (const auto& goal : config<XinShouZhangjieRenwuCfg>()) {
    if (goal.chapter != 1) continue;
    const auto& task = *config<RenWuCfg>().find(goal.renwu);
    did(p, task.deed, task.target_value, task.subject);
    act(p, ChapterTaskCollectReq{0, goal.id});
  }
}
// Puts the player's corps down as holder of the tower in each configured territory, directly on
// the map and without a fight. The player must be in a corps already, which makeVeteran sees to by
// founding one.
void holdTerritories(Player& p) {
  for (const auto& row : config<JunTuanLingDiCfg>())
    changeSite(p.world, WorldMap, towerOf(row)).holder = p.role.junTuanId;
}

// makeVeteran saves a rest until 1900000000, so the rest is ended here before a challenge is made.
// Its price falls into the preparation and is therefore not counted as a cost of the victory,
// which is listed as earning only.
void enterArena(Player& p) {
  act(p, ArenaInfoReq{});
  act(p, ArenaCleanCdTimeReq{});
}
// The steps follow the course of the war: stage 2, joining the map, stage 4, and then a loss of
// 10. The two repairs in the table start from this loss, and a second repair is refused as
// Impossible.
void loseProsperityInWar(Player& p) {
  runCommand(p, "stage warlord 2");
  act(p, WarlordJoinMapReq{20020});
  runCommand(p, "stage warlord 4");
  runCommand(p, "warlordLoss 10");
}
// The battle needs an opponent, so a second Player is made in the same world with the next id, a
// name and a corps of its own. The rival exists before stage 1 is set, and its five won duels are
// recorded between stage 1 and stage 4.
void enterPeakBattle(Player& p) {
  Player rival(p.world, p.id + 1);
  rival.role.jueSeMing = "Boris";
  foundCorps(rival, "Rivals");
  runCommand(p, "stage peakWar 1 in");
  runCommand(rival, "deed DuelWon 5");
  runCommand(p, "stage peakWar 4 1");
}
// Scores in an event of the map, and goes on to a stage of it.
Step scoresIn(EventId event, int stage) {
  // The score is added while stage 1 is set, and the wanted stage follows afterwards. For stage 2
  // this runs "stage <event> 1", adds 1,000,000 points and runs "stage <event> 2"; for stage 1 the
  // second command names the same stage again. The returned step holds copies of event and stage,
  // since it runs long after this call has ended.
  return [=](Player& p) {
    runCommand(p, "stage " + std::to_string(event) + " 1");
    addEventScore(p, event, 1'000'000);
    runCommand(p, "stage " + std::to_string(event) + " " + std::to_string(stage));
  };
}

// An item with a row in one of these five tables counts as a single object. makeVeteran gives one
// of it instead of the billion that other items get.
bool isSingle(std::int32_t item) {
  return config<PeiJianCfg>().find(item) || config<xikaCfg>().find(item) ||
         config<EquipTableCfg>().find(item) || config<FuguanCfg>().find(item) ||
         config<JunguanCfg>().find(item);
}

}  // namespace

// The list is built at the first call and lives until the program ends, so references to its
// entries stay valid. Without names the fields come in the order name, sides, make, refusal,
// times, prepare, isForEveryone. The sides must be exact: an entry marked Pays may not bring any
// counted item, and one marked Earns may not cost any. A times of 5 means that five succeed and
// the sixth gives the refusal; a 0 there leaves the number open, and a refusal of 0 skips the test
// of the limit.
const std::vector<Deal>& deals() {
  static const std::vector<Deal> all = {
    // the arena and the board game
    {"challenge", Pays, asks(ArenaBuyTimesReq{}), Code::NoMoreChallengesSold},
    {"end of a rest", Pays, asks(ArenaCleanCdTimeReq{})},
    {"victory in the arena", Earns,
     [](Player& p) { act(p, ArenaChallengeReq{arenaRankOf(p.world, p.id) - 1}); },
     Code::NoChallengesLeft, 5, enterArena},
    {"reward of an arena rank", Earns, asks(ArenaRankRewardReq{}), Code::NoArenaReward, 1},
    {"challenge of fair play", Pays, asks(FairPlayBuyReq{}), Code::NoMoreChallengesSold, 0,
     console("stage fairPlay 1")},
    {"end of the board", Earns, asks(BfRewardReq{}), Code::NoBoardReward, 1},
    {"figure for the board", Pays, asks(CorpsBigRicherSkinOperReq{2, 11010002})},

    // units and what they carry
    {"repair for gold", Pays, asks(FixInjuredReq{heavyTank, 2}), 0, 0,
     [](Player& p) { p.get<Armory>().injured[heavyTank] = 100; }},
    {"conversion of units", Trades, asks(WarIndustryReformReq{11, 5}), 0, 0,
     console("setArmyTech 1106 1")},
    {"slot for a card", Pays, asks(SlotDeblockReq{11010001, 4}), Code::Impossible, 1},
    {"level of a card", Pays, asks(EneCardLevelReq{place}), Code::CardNeedsFostering, 0, holdCard},
    {"fostering of a card", Pays, asks(EneCardFosterReq{place, {place + 1}}), Code::Impossible, 1,
     holdFullCards},
    {"card from pieces", Trades, asks(EneComposeReq{70541011}), 0},
    {"room for parts", Pays, asks(BagAddEquipCapReq{}), Code::Impossible},
    {"modification of a part", Pays, asks(EquipDiyReq{place}), Code::AtHighestLevel, 0, holdPart},
    {"next quality of a part", Pays, asks(EquipAdvanceReq{place}), Code::NotAllowed, 1, holdPart},
    {"levels for another part", Pays, asks(EquipAttrShiftReq{{place, place + 1}}), Code::Impossible, 1,
     holdTwoParts},
    {"recast of a part", Pays, asks(EquipRecastReq{place}), 0, 0, holdFinePart},
    {"parts taken apart", Earns,
     [](Player& p) {
       // The kind is looked up in the item table, so the request agrees with the configuration of
       // the part. holdPart puts one part there and one is taken apart, which is why a second
       // attempt finds nothing and is refused.
       const auto kind = config<DaoJbiaoCfg>().find(greyPart)->type;
       act(p, EquipDecomposeReq{.pos = place, .equipType = kind, .count = 1});
     },
     Code::Impossible, 1, holdPart},

    // the base
    {"construction queue", Pays, asks(BuildAddQueueReq{}), Code::NoQueue},
    {"remodel skill", Pays, asks(RemodelSkillUpgradeReq{64000011}), Code::AtHighestLevel},
    {"research", Pays, asks(ResearchTechReq{63000006}), Code::ResearchRuns, 1},
    {"agent", Pays, asks(ResearchAgentReq{1}), Code::AgentIsOut, 1},
    {"agent who is back", Earns, asks(ResearchReceiveReq{1}), Code::Impossible, 1,
     [](Player& p) {
       // Setting the agent's status to Back directly replaces both sending the agent out and
       // waiting. The id has to be 1, as in the claim, and after one claim the next is refused as
       // Impossible.
       p.get<Research>().agent = {.id = 1, .status = ResearchListInfo::Back};
     }},
    {"scientist", Pays, asks(ActiveScientistReq{1}), Code::NotAllowed, 1,
     [](Player& p) {
       // Both technologies are raised to level 1 by the console before the scientist is activated,
       // so neither research costs nor research time mix with the price of the deal.
       for (const auto* line : {"setTechLevel 63000006 1", "setTechLevel 63000007 1"})
         runCommand(p, line);
     }},
    {"automatic building", Pays, asks(BuildAutoBuyReq{})},
    {"prize for intelligence", Trades, asks(ResearchRewardReq{1, greyPart})},
    {"battle office task", Earns, asks(OfficeTakeTaskRewardReq{1}), Code::RewardTaken, 1},
    {"won battle", Trades, winBattle, 0, 0, [](Player& p) { p.role.nengLiang = 1; }},
    {.name = "floor of the tower",
     .sides = Earns,
     .make = asks(FightReq{.type = TowerFight, .id = 1, .fightUnit = tanks}),
     .isForEveryone = true},
    {"chest of the office", Earns, asks(OfficeTakeBoxRewardReq{1}), Code::Impossible, 1},
    {"tower shop", Trades, asks(ExpeditionStoreBuyReq{1}), Code::TowerGoodsSoldOut, 5},
    {"trial field", Earns, asks(TriRewardDrawReq{}), Code::NoTrialReward, 1},
    {"sweep of the tower", Earns, asks(ExpeditionSweepReq{}), Code::NothingToSweep, 1},

    // carriers and warships
    {"carrier", Pays, asks(ShipBuyReq{.id = 51000009}), Code::NoRoomForShip},
    {"level of a carrier", Pays, asks(ShipUpgradeReq{1}), Code::Impossible},
    {"new qualities", Pays, asks(ShipQualityChangeReq{1})},
    {"berth", Pays, asks(ShipOpenSlotReq{1}), Code::Impossible, 1},
    {"warship", Pays, asks(ShipFleetWarShipProduceReq{100000, 100000, 100000, 100000, 1}),
     Code::Impossible, 1},
    {"refit of a carrier", Pays, [](Player& p) {
       // The quality is read from carrier 1 when the deal runs, since the table cannot know its
       // proId beforehand. The player has to own that carrier with at least one quality, because
       // at() throws otherwise.
       act(p, ShipGaiZaoReq{1, p.read<Fleet>().ships.at(1).qualityList.at(0).proId, 1});
     }},

    // tasks and gifts
    {"task of the chain", Earns, asks(TaskCompleteReq{40010001}), Code::RewardTaken, 1},
    {"daily task", Earns, asks(TaskActiveOneTaskRewardReq{40040003}), Code::RewardTaken, 1,
     finishDailyTasks},
    {"group of daily tasks", Earns, asks(TaskActiveRewardReq{1}), Code::RewardTaken, 1,
     finishDailyTasks},
    {"military task", Earns, asks(DailyMTaskRewardReq{40060001}), Code::RewardTaken, 1,
     console("deed BuildingUpgraded 2")},
    {"task of a chapter", Earns, asks(ChapterTaskCollectReq{0, 101}), Code::RewardTaken, 1,
     asks(ChapterTaskActiveReq{1})},
    {"whole chapter", Earns, asks(ChapterTaskCollectReq{1, 1}), Code::RewardTaken, 1,
     finishChapter},
    {"chest of a week", Earns, asks(WeekMTaskRewardReq{1}), Code::RewardTaken, 1},
    {"pay of a rank", Earns, asks(RewardReminderDrawReq{MOD_REWARDS_GRADE_ID}), Code::RewardTaken, 1,
     {}, true},
    {"milestone of a day", Earns, asks(ActivityRewardReq{25}), Code::RewardTaken, 1},
    {"growth fund", Pays, asks(ActPmtpBuyReq{}), Code::ActivitySoldOut, 1},
    {"pack for money", Earns, console("chongZhi 6 0 2_7101_1"), Code::ActivitySoldOut, 1, {}, true},
    {"pack for gold", Trades, asks(ActGetGiftReq{0, 7101, 2, {4}}), Code::ActivitySoldOut, 1,
     console("chongZhi 6 0 2_7101_1")},
    {"goal of the opening", Earns, asks(OpenSrvReceiveRewardReq{40010001}), Code::RewardTaken, 1},
    {"tier of merit", Earns, asks(JungongRewardReq{100}), Code::RewardTaken, 1,
     console("addJunGong 100")},
    {.name = "gold for money",
     .sides = Earns,
     .make = console("chongZhi 6"),
     .isForEveryone = true},
    {"gift of a VIP level", Earns, asks(VipPackageDrawReq{1}), Code::RewardTaken, 1},
    {"package of a VIP level", Trades, asks(VipPackageBuyReq{1}), Code::OfferSoldOut, 1,
     asks(VipPackageDrawReq{1})},

    // the commander
    {"modification chip", Pays, asks(ChipExUpgradeReq{11010001, 1}), Code::Impossible, 1},
    {"energy", Pays, asks(PlayerBuyEnergyReq{}), Code::Impossible},
    {"uniform", Pays, asks(FashionExchangeReq{2}), Code::Impossible, 1},
    {"piece of equipment", Pays, asks(CmderEquipBuyReq{piece})},
    {"material for equipment", Trades, asks(CmderEquipExchangeReq{ITEM_IRON, 2, 24000203})},
    {"upgrade of a piece", Pays, asks(CmderEquipUpgradeReq{place}), 0, 0, holdPiece},
    {"lottery keys", Trades, asks(CmderEquipLotteryBuyKeyReq{1})},
    {"picture", Pays, asks(SystemHeadBuyReq{11}), Code::Impossible, 1},
    {"stone", Pays, asks(CmderEquipMagnetOnOffReq{place, piece, 1, 1, 24000150}), 0, 0, holdPiece},
    {"better stone", Pays, asks(CmderEquipMagnetUpgradeReq{place, piece, 1}), 0, 0, holdStone},
    {"stone that is taken out", Earns, asks(CmderEquipMagnetOnOffReq{place, piece, 2, 1}), 0, 0,
     holdStone},
    {"quality of a piece", Pays, asks(CmderEquipUpQualityReq{place}), Code::Impossible, 1,
     [](Player& p) {
       // holdPiece fills the whole entry, so it has to run before the item id, level and diy are
       // replaced below. The list of empty stones is what remains of it.
       holdPiece(p);
       p.get<Equipment>().places[place].itemId = 25000101;
       // The level and diy come from named constants of the rules, so the piece stays just ready
       // for the next quality when those thresholds change.
       p.get<Equipment>().places[place].level = starsToRaise;
       p.get<Equipment>().places[place].diy = upgradesToRaise;
     }},
    {"achievement", Earns, asks(AchieveDrawReq{1, 1001}), Code::RewardTaken, 1},
    {"chest of a chapter", Earns, asks(ChapterStarRewardReq{1, 1}), Code::BoxClaimed, 1,
     console("tongguan 110")},
    {"level of the Command Center", Earns, asks(CmdCenterRewardReq{10}), Code::RewardTaken, 1},
    {"breakthrough", Pays, asks(CommandTuPoUpgradeReq{}), 0, 0,
     [](Player& p) { p.role.SilingDengJi = 1; }},

    // officers
    {"officer for gold", Pays, asks(GeneralRecruitReq{104, 1}), Code::Impossible, 1,
     [](Player& p) { p.get<Officers>().serving.erase(104); }},
    {"level of an officer", Pays, asks(GeneralUpgradeReq{officer}), Code::Impossible},
    {"quality of an officer", Pays, asks(GeneralUpQualReq{officer}), Code::Impossible, 0, loseGold},
    {"draw of officers", Trades, asks(GeneralDrawReq{1})},
    {"skill of an officer", Pays, asks(GeneralUpSkillReq{officer, 1}), 0, 0, loseGold},
    {"draw of adjutants", Trades, asks(GeneralAdjutantDrawReq{1}), 0, 0, loseGold},
    {"breakthrough of an officer", Pays, asks(JuGuanTuPoReq{officer}), Code::Impossible, 1,
     console("setOfficerLevel 101 " + std::to_string(levelCap()))},
    {"new board of officers", Pays, asks(GeneralDrawResetReq{}), Code::VipTooLow},

    // the corps
    {"goods of the corps", Trades, asks(CorpsBuyReq{1}), Code::CorpsSoldOut},
    {"welfare", Trades, asks(CorpsWelfareReceiveReq{DailyWelfare}), Code::CorpsClaimed, 1},
    {"emblem", Pays, asks(CorpsBuyEmblemReq{2}), Code::CorpsOwnsIt, 1},
    {"donation", Trades, asks(CorpsLvDonateReq{101}), Code::CorpsLimitToday, 1},
    {"call to the corps", Pays, asks(CorpsBuyCallupReq{"Come!"})},
    {"donation to the congress", Trades, asks(CongressDonateReq{3}), Code::CorpsLimitToday, 5},
    {"super weapon", Pays, asks(SuperWeaponProduceReq{25110101, 1}), Code::SuperWeaponQueueFull, 1},
    {"new chests", Pays, asks(CorpsTreasureOperaReq{RefreshChests}), Code::CorpsLimitToday},
    {"chest that is open", Earns,
     [](Player& p) { act(p, CorpsTreasureOperaReq{ClaimChest, 1, 0, p.id}); }, Code::TreasureGone,
     1},
    {"chest in a hurry", Pays, asks(CorpsTreasureOperaReq{HurryChest, 2})},
    {"name of the corps", Pays, asks(CorpsChangeNameReq{"Old Hands"})},
    {"reward of a drill", Earns, asks(CorpsBossRewardReq{}), Code::WarNoReward, 1},
    {"new corps", Pays, asks(CorpsCreateReq{.name = "New Hands"}), Code::AlreadyInCorps, 1,
     leaveCorps},
    {"honor of a week", Earns, asks(CorpsWelfareReceiveReq{HonorReward}), Code::CorpsClaimed, 1,
     [](Player& p) { changeCorps(p).seatOf(p.id).honor = 1000; }},
    {"votes", Pays, [](Player& p) { act(p, CongressCorpsPollReq{p.role.junTuanId, 3}); }},
    {"tax of an office", Earns, asks(CongressGetTaxReq{}), Code::CorpsClaimed, 1},
    {"victory over the guards", Earns, asks(CongressCityAttackReq{}), Code::CorpsLimitToday, 1, {},
     true},
    {"move to the leader", Pays, asks(CorpsLeaderMigrateReq{}), Code::AlreadyAtLeader, 1,
     [](Player& p) {
       // To move to a leader the player needs one who is somebody else. The comrade joins the same
       // corps, gets a base near tile (5, 5) and is then named leader in place of the player, who
       // founded the corps. Once the move is made the player is next to that base, so a second one
       // is refused.
       Player comrade(p.world, p.id + 1);
       enterCorps(comrade, p.role.junTuanId);
       placeBase(comrade, WorldMap, freeTileNear(p.world, WorldMap, WorldUtil::tileToNum(5, 5)));
       changeCorps(p).leader = comrade.id;
     }},

    // the map
    {"march", Pays, march},
    {"haste of a march", Pays,
     [](Player& p) {
       // The loop only serves to take the first marching troop of the world: it returns at once.
       // The id of the troop is not known before the preparation has sent it off. Without a troop
       // the step does nothing, and the test would then miss the payment.
       for (const auto& troop : p.world.all<MarchingTroop>())
         return act(p, TaskTroopSpeedUpReq{troop.id});
     },
     0, 0, march},
    {"goods of a territory", Earns, asks(ManorRewardReq{}), Code::Impossible, 1, holdTerritories},
    {"move of the base", Pays, [](Player& p) {
       // The target is computed anew at each run from where the base is at that moment, so
       // repeated moves get a free tile each time.
       act(p, BaseRelocateReq{freeTileNear(p.world, WorldMap, int(p.role.zuoBiao)), 0, WorldMap});
     }},
    {"move with a pass", Pays, [](Player& p) {
       // This differs from the entry above in one field: the 1 instead of 0 asks for the move with
       // a pass.
       act(p, BaseRelocateReq{freeTileNear(p.world, WorldMap, int(p.role.zuoBiao)), 1, WorldMap});
     }},
    {"repair of a city", Pays, asks(CityRecoveryReq{1, millbrook, 1'000'000'000}), 0, 0,
     [](Player& p) {
       // The city is taken before the damage is written, so nothing the command does to the city
       // can overwrite the 1000. The repair then asks for a billion, far more than the damage
       // there is.
       runCommand(p, "takeCity " + std::to_string(millbrook));
       changeCity(p.world, millbrook).damage = 1000;
     }},
    {"repair in the warlord war", Pays, asks(ProsperRecoverReq{1, CrossServerMap}), Code::Impossible, 1,
     loseProsperityInWar},
    {"repair for gems", Pays, asks(ProsperRecoverReq{0, CrossServerMap}), Code::Impossible, 1,
     loseProsperityInWar},
    {"energy in the peak war", Pays, asks(PeakWarSpecialEnergyBuyReq{}), Code::PeakWarSoldOut, 0,
     enterPeakBattle},
    {"gift of a siege", Earns, asks(CityCapitalGiftCollectReq{}), Code::WarRewardClaimed, 1},
    {"harbor's stock", Pays, asks(TradeAddItemAmountReq{4}), Code::MapLimitReached},
    {"pirate flags", Pays, asks(PirateCommitReq{ITEM_PIRATE_FLAG}), Code::Impossible, 1,
     [](Player& p) { take(p, ITEM_PIRATE_FLAG, owned(p, NeedKind::Item, ITEM_PIRATE_FLAG) - 1); }},
    {"pirates of a day", Earns, asks(PirateCommitReq{1, PirateCommitReq::ClaimTask}),
     Code::Impossible, 1},
    {"haste against the boss", Pays, asks(WorldBossAccReq{}), Code::TroopMovedOn, 1,
     [](Player& p) {
       // Haste needs a troop that is on its way to the boss, so the stage is set, a line-up chosen
       // and the fight begun, in this order. The first haste succeeds, and the next is answered
       // with TroopMovedOn.
       runCommand(p, "stage 1210 1");
       act(p, WorldBossFormationSetReq{strongestLineUp(p.state())});
       act(p, WorldBossFightReq{});
     }},
    {"experience for prisoners", Earns, asks(PrisonerReleaseReq{1}), Code::TargetGone, 1},
    {"prisoners who change sides", Pays, asks(PrisonerCapitulateReq{1, 5})},
    {"haste of prisoners", Pays, asks(PrisonerSpeedReq{2})},
    {"scouting", Pays,
     [](Player& p) {
       // The time is read once because it is sent twice, as itself and inside the key that
       // scoutKey makes from it. Two different readings would give a request whose parts do not
       // fit together.
       const auto now = std::int64_t(p.world.now);
       const auto mine = tileMap().getKuangDianNearBy(std::int32_t(p.role.zuoBiao), 1, 1, 100);
       act(p, ScoutReq{mine.value(), now, WorldMap, scoutKey(now)});
     }},
    {"use of a treasure map", Pays, asks(TreasureMapUseReq{0}), Code::TreasureInUse, 1},
    {"pirate attack", Pays, asks(PirateTimesBuyReq{}), Code::MapLimitReached},
    {"scan energy", Pays, asks(ManorDonateReq{2}), Code::MapLimitReached, 3},
    {"treasure map", Trades, asks(TreasureMapComposeReq{0})},
    {"goods of the harbor", Trades, asks(TradeShopItemExchangeReq{1, 2}), Code::MapLimitReached, 2},
    {"refugees", Earns, asks(RefugeeRewardReq{1}), Code::Impossible, 1, {}, true},
    {"goal of the battlefield", Earns, asks(MoniZcGetRewardReq{1}), Code::RewardTaken, 1,
     scoresIn(YYHD_ACT_12166_ID, 1)},
    {"rank on the battlefield", Earns, asks(MoniZcGetRewardReq{0}), Code::RankClaimed, 1,
     scoresIn(YYHD_ACT_12166_ID, 2)},
    {"rank in the pirate siege", Earns, asks(PirateSiegeRewardReq{}), Code::RankClaimed, 1,
     scoresIn(YYHD_ACT_12147_ID, 2)},
    {"round of the battlefield", Pays, asks(MoniZcBuyTimesReq{}), Code::MapLimitReached, 0,
     console("stage 12166 1")},
    {"tactic against the boss", Pays, asks(WorldBossTechLvReq{1}), Code::MapLimitReached, 10,
     console("stage 1210 1")},
    {"horn", Pays, asks(BagUseSmallHornReq{ITEM_HORN, "Hello"})},
};
  return all;
}

// Goes to the world as a whole and not to one player, because restore takes the full key. For role
// 7 and the part "WarPoints" the key is "role/7/WarPoints". The text replaces the part as it is
// given, so fields left out of it are not kept from before.
void save(LocalServer& server, RoleId id, const std::string& part, const std::string& text) {
  server->change(
      [&](World& world) { world.restore("role/" + std::to_string(id) + "/" + part, text); });
}

// Works in two halves. The first changes the role through the server's own functions; the second
// restores parts that would otherwise need days of play or waiting. The server should be freshly
// restarted, as the Veteran of the tests does it, since a part that has already been read cannot
// be restored.
void makeVeteran(LocalServer& server, RoleId id) {
  server.change(id, [](Player& p) {
    p.role.jueSeMing = "Anna";
    p.role.dengJi = 100;
    p.role.vip = 12;
    p.role.vipExp = 10'000'000;
    // Each kind of building except the empty lot is raised to level 50, so deals that ask for a
    // certain building level do not fail for want of one.
    for (const auto& building : config<JianZhuCfg>())
      if (building.type != EmptyLot)
        runCommand(p, "setBuildLevel " + std::to_string(building.id) + " 50");
    // The corps has to be founded before its halls are set, because changeCorps works on the corps
    // the player is in. It also makes the player the leader, from which the corps deals start.
    foundCorps(p, "Veterans");
    for (const auto hall : {CorpsHall, TechHall, WelfareHall, SuperWeaponHall})
      changeCorps(p).halls[hall] = 10;
    for (int chain = 1; chain <= 6; ++chain)
      runCommand(p, "completeChain " + std::to_string(chain));
    // Units are kept in the armory's stock and not among the items, so they get a loop of their
    // own.
    for (const auto& unit : config<WuQiCfg>()) p.get<Armory>().stock[unit.id] = 1'000'000;
    // A billion is far above the prices, and it still fits a 32-bit number, which ends at
    // 2,147,483,647. Experience is the one item left out.
    for (const auto& item : config<DaoJbiaoCfg>())
      if (item.id != ITEM_EXPERIENCE) give(p, item.id, isSingle(item.id) ? 1 : 1'000'000'000);
    // Officer 101 has to be serving already, since at() throws for an id that is missing.
    p.get<Officers>().serving.at(officer).qual = 4;
  });
  const auto saved = [&](const std::string& part, const std::string& text) {
    save(server, id, part, text);
  };
  // Two deals rest on this part: the end of a rest needs restsUntil to lie in the future, and the
  // reward of an arena rank needs a last rank whose reward has not been taken.
  saved("ArenaCareer", R"({["restsUntil"] = 1900000000, ["lastRank"] = 1, ["rankReward"] = 0,})");
  saved("LimitedGifts", R"({["offered"] = {[7101] = {["id"] = 7101, ["danCi"] = 1,},},})");
  // The current floor 1 lies below the highest floor 5, which leaves floors for the sweep of the
  // tower.
  saved("Expedition", R"({["floors"] = {["currIndex"] = 1, ["maxIndex"] = 5,},})");
  saved("TaskChain", R"({["open"] = {[1] = 40010001,},})");
  saved("DrillSettlement", R"({["items"] = {[1] = {["id"] = 20000003, ["count"] = 5,},},})");
  // The fragment ends with the brace that closes one prisoner's table, so the text around it opens
  // that table with the id and does not close it again.
  const std::string unit = R"(["weaponId"] = 11010002, ["amount"] = 9, ["endTime"] = 1800009000,})";
  // Group 1 is captured, with 9 units, of which one deal releases the group and another wins over
  // 5. Group 2 is already changing sides until 1800009000, which gives the haste of prisoners
  // something to shorten.
  saved("PrisonCells", R"({["captured"] = {[1] = {["id"] = 1, )" + unit +
                           R"(,}, ["capitulating"] = {[2] = {["id"] = 2, )" + unit + ",},}");
  // The day is computed from the server's clock and not written as a number, so the saved tasks
  // belong to the current day whenever the tests run.
  saved("MilitaryDay", R"({["draws"] = 1, ["tasks"] = {[1] = 40060001,}, ["day"] = )" +
                           std::to_string(dayOf(server.clock.seconds())) + ",}");
  saved("FinishPrize", R"({["items"] = {[1] = {["id"] = 20000003, ["count"] = 5,},},})");
  // Begins with a comma because it continues a table in which uid or opensAt was the last field.
  const std::string own = R"(, ["kind"] = 1, ["owner"] = )" + std::to_string(id);
  // Chest 1 has no opensAt and can be claimed at once; chest 2 opens at 1800009000 and can be
  // hurried. The deals name them by these uids.
  saved("Treasure", R"({["refreshAt"] = 1900000000, ["own"] = {[1] = {["uid"] = 1)" + own +
                        R"(,}, [2] = {["uid"] = 2, ["opensAt"] = 1800009000)" + own + ",},},}");
  saved("WarOffice", R"({["done"] = 1, ["tasksTaken"] = {[1] = 3,},})");
  // Opens a table and leaves it open, so the pirates' day and the congress can each add fields of
  // their own before closing it. Both have to carry the current day.
  const std::string day = R"({["day"] = )" + std::to_string(dayOf(server.clock.seconds()));
  saved("PirateDay", day + R"(, ["kills"] = {[1] = 100,},})");
  // The week comes from weekOf, which needs the world and not just the clock. With the current
  // week the count of 50 stands for the chest that is claimed.
  saved("MilitaryWeek",
        R"({["count"] = 50, ["week"] = )" + std::to_string(weekOf(server.world())) + ",}");
  saved("Development", R"({["since"] = 1800000000, ["points"] = 1000,})");
  saved(
      "SiegeSettlement",
      R"({["record"] = {["state"] = 1, ["gjWpList"] = {[1] = {["key"] = 20000003, ["value"] = 5,},},},})");
  // The congress belongs to no role, so its key does not start with "role/" and save cannot write
  // it. Office 2 is given to the player, whose id is the value in the list; the tax of an office
  // depends on holding one.
  server->change([&](World& world) {
    world.restore("record/Congress/1",
                  day + R"(, ["id"] = 1, ["gems"] = 1000000000, ["offices"] = {[2] = )" +
                      std::to_string(id) + ",},}");
  });
  // Achievement 1001 is marked as reached but not as claimed, and it is the one that the entry
  // "achievement" asks for.
  saved("Achievements", R"({["reachedAt"] = {[1001] = 1800000000,},})");
  saved("TrialField", R"({["unclaimed"] = {[1] = 1,},})");
}

}  // namespace server
