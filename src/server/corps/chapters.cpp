// The chapters that a corps fights together. Their enemies come back every midnight.
#include "kite/message/corps/chapters.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/common.h"
#include "server/bag/bag.h"
#include "server/campaign/fight.h"
#include "server/corps/benefits.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"

namespace server {
namespace {

bool wasWon(const Corps& corps, std::int32_t battleId) {
  return std::ranges::count(corps.battlesWon, battleId) > 0;
}

bool isCleared(const Corps& corps, const ZhangJieCfg& chapter) {
  return std::ranges::all_of(chapter.zhanyi, [&](auto id) { return wasWon(corps, id); });
}

// An entry in corps.enemies has three states: none means not attacked since the enemies came back,
// a list with units means weakened, and an empty list means destroyed. Removing an entry therefore
// brings the enemy back at full strength.
bool isDestroyed(const Corps& corps, std::int32_t battleId) {
  return corps.enemies.contains(battleId) && corps.enemies.at(battleId).empty();
}

bool canAttack(const Corps& corps, const ZhanYiCfg& battle) {
  const auto* chapter = config<ZhangJieCfg>().find(battle.zhangjie_id);
  if (!chapter || kindOf(chapter->id) != ChapterKind::Corps || isDestroyed(corps, battle.id))
    return false;
  // Both conditions look at battlesWon and not at the enemies. A battle once won thus keeps the
  // next one open, even when its own enemy has come back.
  const auto* before = config<ZhangJieCfg>().find(chapter->qianzhi_id);
  return (!before || isCleared(corps, *before)) &&
         (battle.qianzhi_id == 0 || wasWon(corps, battle.qianzhi_id));
}

CorpsCopy copyFor(Player& p, const Corps& corps, std::int32_t battleId) {
  CorpsCopy copy{battleId, CorpsCopy::Alive, wasWon(corps, battleId)};
  // The list is empty both for an untouched enemy and for a destroyed one, so the state has to
  // tell them apart.
  if (corps.enemies.contains(battleId)) copy.unitList = corps.enemies.at(battleId);
  if (isDestroyed(corps, battleId)) {
    const bool claimed = std::ranges::count(ofToday<CorpsDay>(p).claimedBattles, battleId) > 0;
    copy.state = claimed ? CorpsCopy::Claimed : CorpsCopy::RewardWaits;
  }
  return copy;
}

CorpsChapterInfoRsp chapterInfo(Player& p) {
  CorpsChapterInfoRsp info;
  if (p.role.junTuanId == 0) return info;  // the client waits for an answer in any case
  const Corps& corps = corpsOf(p);
  for (const auto& chapter : config<ZhangJieCfg>()) {
    if (kindOf(chapter.id) != ChapterKind::Corps) continue;
    auto& record =
        info.chapterList.emplace_back(CorpsChapterRecord{chapter.id, isCleared(corps, chapter)});
    for (const auto battleId : chapter.zhanyi)
      record.copyList.push_back(copyFor(p, corps, battleId));
  }
  return info;
}

// Attempts are counted for each player and day. With 5 allowed and 2 fought, 3 are left.
CorpsCopyCounterRsp counter(Player& p) {
  if (p.role.junTuanId == 0) return {};
  const auto all = std::int32_t(commonCfg("corpsAttempts"));
  return {all - ofToday<CorpsDay>(p).fights, all};
}

CorpsCopyRewardNotify waitingRewards(Player& p) {
  CorpsCopyRewardNotify waiting;
  for (const auto& chapter : chapterInfo(p).chapterList)
    for (const auto& copy : chapter.copyList)
      if (copy.state == CorpsCopy::RewardWaits) waiting.idList.push_back(copy.id);
  return waiting;
}

// Takes the losses from every salvo of side 0 off the defender's units, matched by index. A unit
// of 10 that is hit for 4 and then 7 ends at -1 and is removed.
std::vector<WeaponUnit> survivors(const FightRecord& record) {
  auto units = record.defender.unitList;
  for (const auto& salvo : record.salvoList)
    for (const auto& hit : salvo.hitList)
      for (auto& unit : units)
        if (salvo.side == 0 && unit.index == hit.location) unit.amount -= hit.lost;
  std::erase_if(units, [](auto& unit) { return unit.amount <= 0; });
  return units;
}

// The last battle of a chapter stocks the gift goods, and leaves spoils and an emblem for the
// corps.
void rewardCorps(World& world, Corps& corps, const ZhangJieCfg& chapter) {
  // The stock and the spoils come before tellWelfare, whose message lists the spoils.
  stockGifts(world, corps);
  for (const auto& [id, count] : chapter.xing1jiangli) corps.spoils[id] += count;
  tellWelfare(world, corps);
  awardEmblem(world, corps, std::int32_t(commonCfg("corpsChapterEmblem")));
  tellCorps(world, corps, CorpsChapterNotify{chapter.id});
}

void fightForCorps(Player& p, const FightReq& request) {
  Corps& corps = changeCorps(p);
  const auto* battle = battleCfg(request.id);
  // canAttack turns down a destroyed enemy as well. Testing it first gives the player the more
  // exact reason.
  if (battle && isDestroyed(corps, battle->id)) refuse(Code::EnemyDestroyed);
  if (!battle || !canAttack(corps, *battle)) refuse(Code::BattleClosed);
  if (counter(p).curCount <= 0) refuse(Code::NoAttempts);
  ++ofToday<CorpsDay>(p).fights;
  const auto& chapter = *config<ZhangJieCfg>().find(battle->zhangjie_id);
  // The full line-up is stored only at the first attack. Later ones meet the units that were left,
  // whichever member fought before.
  auto& enemy = corps.enemies.try_emplace(battle->id, lineUp(battle->monster_id)).first->second;
  const auto result = fight(p, request, {config<GuaiWuCfg>().find(battle->monster_id)->name, enemy},
                            repairRateOf(chapter));
  // Written back through the reference, so the corps keeps the result. An enemy without survivors
  // counts as beaten below, even if the fight itself wasn't won.
  enemy = result.result == 1 ? std::vector<WeaponUnit>() : survivors(result.record);
  const bool won = enemy.empty();
  // A victory earns three times the honor: with a setting of 10, 30 instead of 10.
  corps.seatOf(p.id).honor += commonCfg("corpsFightHonor") * (won ? 3 : 1);
  earnContribution(p, commonCfg("corpsFightContribution"));
  addMilitaryNews(p.world, p.id, battle->monster_id, won);
  p.push(result);
  p.push(counter(p));
  // Only the first victory is recorded and put in the news. This comes before the members are
  // told, so that their copies already show the battle as won.
  if (won && !wasWon(corps, battle->id)) {
    corps.battlesWon.push_back(battle->id);
    addCorpsNews(p.world, corps.id, battle->houzhi_id == 0 ? NewsChapterCleared : NewsBattleWon,
                 {p.role.jueSeMing, "b", std::to_string(battle->monster_id)}, HonorFeed);
  }
  tellEach(p.world, corps, [&](Player& member) {
    member.push(CorpsCopyNotify{copyFor(member, corps, battle->id)});
    if (won) member.push(waitingRewards(member));
  });
  // Not tied to the first victory: the last enemy of a chapter rewards the corps each time it is
  // destroyed after coming back.
  if (won && battle->houzhi_id == 0) rewardCorps(p.world, corps, chapter);
}

// Any member may claim for a destroyed enemy, whoever beat it, but once a day and at a price in
// contribution. The entry in claimedBattles is what makes copyFor report it as claimed.
void claim(Player& p, std::int32_t battleId) {
  const auto state = copyFor(p, corpsOf(p), battleId).state;
  if (state != CorpsCopy::RewardWaits)
    refuse(state == CorpsCopy::Claimed ? Code::CorpsClaimed : Code::NothingEarned);
  const auto& battle = *battleCfg(battleId);
  take(p, GameDef::ITEM_JUNTUAN_GONGXIAN, battle.gongxian_xiaohao);
  for (const auto& reward : battle.jiangli2) give(p, reward.id, reward.count);
  ofToday<CorpsDay>(p).claimedBattles.push_back(battleId);
}

// A stand-in of the player's corps attacks the furthest enemy, but leaves the last one standing to
// the player.
void standInFights(Player& human) {
  if (human.role.junTuanId == 0) return;
  std::vector<std::int32_t> open;
  for (const auto& battle : config<ZhanYiCfg>())
    if (canAttack(corpsOf(human), battle)) open.push_back(battle.id);
  const auto fighter = someStandIn(human);
  // With fewer than two open battles the player would have none left to fight.
  if (open.size() < 2 || fighter == 0) return;
  Player standIn(human.world, fighter);
  const auto troop = strongestLineUp(standIn.state());
  // The open battles stand in config order, so the last one is taken as the furthest.
  FightReq attack{
      .type = CorpsChapterFight, .id = open.back(), .generalUnitList = troop.generalUnitList};
  for (const auto& unit : troop.unitList)
    attack.fightUnit.push_back({unit.index, unit.id, unit.amount});
  if (counter(standIn).curCount > 0 && !attack.fightUnit.empty()) act(standIn, attack);
}

const Feature chapters([] {
  answer<CorpsChapterInfoReq>([](Player& p, auto&) { return chapterInfo(p); });
  answer<CorpsCopyCounterReq>([](Player& p, auto&) { return counter(p); });
  answer<CorpsCopyRewardListReq>([](Player& p, auto&) { return waitingRewards(p); });
  fightKind(CorpsChapterFight, fightForCorps);
  answer<CorpsCopyRewardReq>([](Player& p, auto& m) {
    claim(p, m.id);
    p.push(waitingRewards(p));
    return CorpsCopyRewardRsp{m.id};
  });
  answer<CorpsCopyGetAllRewardReq>([](Player& p, auto&) {
    // A list of its own, so the claims in the loop don't change what it runs over. Each claim pays
    // its own price.
    const auto waiting = waitingRewards(p).idList;
    if (waiting.empty()) refuse(Code::NothingEarned);
    for (const auto battleId : waiting) claim(p, battleId);
    return CorpsCopyGetAllRewardRsp{};
  });
  habit("corpsFight", 1800, standInFights);
});

}  // namespace
}  // namespace server
