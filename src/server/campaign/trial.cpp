/*
 * Lets a player wear down the bosses of one stage after another with a limited number of attempts
 * a day. The TrialField record holds the stage, the bosses beaten in it, what is left of the next
 * boss and the cleared stages whose rewards wait. fightBoss fights the remaining units and then
 * either stores the survivors or passes on to the next boss through passBoss. describe derives
 * what the client sees from that record and the config tables.
 */
#include "kite/message/bag/bag.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/campaign/tower.h"
#include "kite/rule/common.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/campaign/fight.h"
#include "server/rows.h"

// The trial field. A boss keeps its losses from one attempt to the next.
namespace server {

struct TrialField {
  std::int32_t stage = 1;
  std::int32_t beaten = 0;              // bosses of this stage
  std::vector<WeaponUnit> unitsLeft;    // of the next boss; empty until it is first attacked
  std::int32_t attemptsUsed = 0;        // today
  std::vector<std::int32_t> unclaimed;  // cleared stages
};

namespace {

constexpr std::int32_t powerAttribute = 21;

const SLCGuanqiaCfg& stageRow(std::int32_t stage) { return requiredRow<SLCGuanqiaCfg>(stage); }

// None once the last stage is cleared.
const SLCBossCfg* nextBoss(const TrialField& field) {
  const auto& bosses = stageRow(field.stage).bosslist;
  if (field.beaten >= std::ssize(bosses)) return nullptr;
  return config<SLCBossCfg>().find(bosses[std::size_t(field.beaten)]);
}

// An update can give a boss fewer units than it had left.
std::vector<WeaponUnit> unitsOf(const TrialField& field, const SLCBossCfg& boss) {
  // Matches by place: one without an entry in unitsLeft comes at full strength, and an entry whose
  // place is gone is dropped. If 80 were left and the table now has 50, 50 fight.
  auto units = lineUp(boss.monster_id);
  for (const auto& left : field.unitsLeft)
    if (const auto now = std::ranges::find(units, left.index, &WeaponUnit::index);
        now != units.end())
      now->amount = std::min(now->amount, left.amount);
  return units;
}

// Rounded up, because 0 means destroyed.
std::int32_t percentLeft(const TrialField& field, const SLCBossCfg& boss) {
  // A boss with 1 of 1000 power left has 0.1 percent, which is shown as 1.
  return std::int32_t(divided(100 * powerOf(armyOf(unitsOf(field, boss))),
                              powerOf(armyOf(lineUp(boss.monster_id))), Round::Up));
}

std::int32_t attemptsLeft(const TrialField& field) {
  // Stays at 0 when the configured number falls below what was already used today.
  return std::max(0, std::int32_t(commonCfg("SLCattacktime")) - field.attemptsUsed);
}

TrialFieldInfoRsp describe(const Player& p) {
  const auto& field = p.read<TrialField>();
  const auto* boss = nextBoss(field);
  // An unclaimed reward decides the status even while another boss is waiting. Without a boss no
  // attempts are shown, whatever is left of them.
  TrialFieldInfoRsp info{.currIndex = field.stage,
                         .times = boss ? attemptsLeft(field) : 0,
                         .status = !field.unclaimed.empty() ? TrialBoxClaimable
                                   : boss                   ? TrialBoxUnmet
                                                            : TrialBoxClaimed,
                         .attrValue = {{powerAttribute, p.role.zhanDouLi}}};
  for (std::int32_t before = 0; const auto id : stageRow(field.stage).bosslist) {
    // Needs the position as well as the boss, since `before` is counted by hand at the end of the
    // loop. With one of three bosses beaten and the second at half power, the list reads 0, 50,
    // 100.
    const bool isNext = boss && before == field.beaten;
    info.bossList.push_back({id, isNext                  ? percentLeft(field, *boss)
                                 : before < field.beaten ? 0
                                                         : 100});
    ++before;
  }
  // The box shows what can be claimed, or else what the current stage will bring.
  for (const auto stage : field.unclaimed.empty() ? std::vector{field.stage} : field.unclaimed)
    for (const auto& [id, count] : stageRow(stage).reward)
      info.rewardList.push_back({stage, id, count});
  if (boss)
    for (const auto& units : unitsOf(field, *boss))
      info.unitList.push_back({units.id, units.amount});
  return info;
}

// Replays the record: only salvos of side 0 count, as their hits are the ones that strike the
// defender. A destroyed place stays in the list with amount 0. Removing it would bring it back at
// full strength, because unitsOf fills up places that have no entry.
std::vector<WeaponUnit> survivors(const FightRecord& record) {
  auto units = record.defender.unitList;
  for (const auto& salvo : record.salvoList) {
    if (salvo.side != 0) continue;
    for (const auto& hit : salvo.hitList)
      std::ranges::find(units, hit.location, &WeaponUnit::index)->amount -= hit.lost;
  }
  return units;
}

void leaveClearedStage(TrialField& field) {
  // Stays on the last stage while there is no row after it. `beaten` then equals the number of its
  // bosses, so nextBoss gives null.
  if (nextBoss(field) || !config<SLCGuanqiaCfg>().find(field.stage + 1)) return;
  ++field.stage;
  field.beaten = 0;
}

void passBoss(TrialField& field) {
  // The losses belong to the boss just beaten and would otherwise be applied to the next one.
  field.unitsLeft.clear();
  ++field.beaten;
  // Must come before leaveClearedStage, which raises `stage`: the reward is that of the stage just
  // cleared.
  if (!nextBoss(field)) field.unclaimed.push_back(field.stage);
  leaveClearedStage(field);
}

void fightBoss(Player& p, const FightReq& request) {
  if (levelOf(p.role) < commonCfg("SLCopenlv")) refuse(Code::LevelTooLow);
  auto& field = p.get<TrialField>();
  const auto* boss = nextBoss(field);
  if (request.id < field.stage) refuse(Code::BattleWon);
  // The request names the stage, not the boss; which boss is fought follows from `beaten`.
  if (!boss || request.id != field.stage) refuse(Code::BattleClosed);
  if (attemptsLeft(field) == 0) refuse(Code::NoAttempts);
  // Victories use up an attempt too.
  ++field.attemptsUsed;

  auto result =
      fight(p, request, {boss->name, unitsOf(field, *boss)}, stageRow(field.stage).repairrate);
  if (result.result == 1) {
    giveAll(p, result.fightReward.itemList = boss->jiangli);
    passBoss(field);
  } else {
    field.unitsLeft = survivors(result.record);
  }
  p.push(result);
  p.push(describe(p));
}

const Feature trial([] {
  fightKind(TrialFight, fightBoss);
  answer<TrialFieldInfoReq>([](Player& p, auto&) { return describe(p); });
  answer<TriRewardDrawReq>([](Player& p, auto&) {
    // Empties the list in the same step as it is read, so a stage can't be paid twice.
    const auto stages = std::exchange(p.get<TrialField>().unclaimed, {});
    if (stages.empty()) refuse(Code::NoTrialReward);
    for (const auto stage : stages) giveAll(p, stageRow(stage).reward);
    return TriRewardDrawRsp{TrialBoxClaimed};
  });
  due("day", [](Player& p, auto) {
    auto& field = p.get<TrialField>();
    // Only the attempts are renewed; the stage, the beaten bosses and the units left carry over to
    // the new day.
    field.attemptsUsed = 0;
    leaveClearedStage(field);  // an update can add stages after the last one
  });
  // weakenBoss: leaves one unit in each place of the next boss.
  command("weakenBoss", [](Player& p, const Words&) {
    auto& field = p.get<TrialField>();
    const auto* boss = nextBoss(field);
    if (!boss) refuse(Code::Impossible);
    // Starts from the full line-up, so places that were already destroyed also return with one
    // unit.
    field.unitsLeft = lineUp(boss->monster_id);
    for (auto& units : field.unitsLeft) units.amount = 1;
    p.push(describe(p));
  });
});

}  // namespace
}  // namespace server
