/*
 * Runs campaign battles: decides what is open to a player, charges for it, has the battle fought,
 * gives the rewards and records the stars. A fight and a sweep both go through openBattle() and
 * then fightFor(), but only a fight records its win and can finish the chapter. Progress and
 * attempts live in the player's Campaign. The attempts are read through counterOf(), which first
 * brings them in line with running events, and they are dropped each day.
 */
#include "server/campaign/chapter.h"

#include <algorithm>

#include "kite/core/random.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "server/activity/bonuses.h"
#include "server/activity/recharge/catch_up.h"
#include "server/activity/special/benefits.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/build/research.h"
#include "server/campaign/fight.h"
#include "server/commander/energy.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/open_days.h"
#include "server/rows.h"

namespace server {
namespace {

ChapterInfo& recordOf(Player& p, std::int32_t chapterId) {
  auto& chapter = p.get<Campaign>().chapters[chapterId];
  chapter.chapterId = chapterId;
  return chapter;
}

// Creates the counter with a full day's attempts if there is none, then moves the attempts left by
// as much as the daily total has changed since the last call. With 5 a day and 2 left, an event
// that adds 3 makes it 5 of 8; if 4 of those are used, the end of the event takes back 3 and
// leaves 0, not -2.
ChapterCountInfo& counterOf(Player& p, std::int32_t typeId) {
  const auto& row = requiredRow<ZhanYiCishuCfg>(typeId);
  const ChapterCountInfo fresh{typeId, row.cishu, row.cishu};
  auto& counter = p.get<Campaign>().counters.try_emplace(typeId, fresh).first->second;
  // An event adds its attempts also to a day that has begun, and takes them back when it ends.
  const auto total = row.cishu + extraAttempts(p.world, typeId);
  // The new total is stored in the same step, so a second call finds no difference and adds
  // nothing twice.
  const auto more = total - std::exchange(counter.totalCount, total);
  counter.curCount = std::max(0, counter.curCount + more);
  return counter;
}

ChapterListRsp allChapters(const Player& p) {
  ChapterListRsp all;
  for (const auto& [id, record] : p.read<Campaign>().chapters) all.chapterList.push_back(record);
  return all;
}

ChapterCountRsp allCounters(Player& p) {
  ChapterCountRsp all;
  for (const auto& row : config<ZhanYiCishuCfg>())
    all.chapterCountList.push_back(counterOf(p, row.id));
  return all;
}

// A battle that is asked for, and the one on the map that it counts for: itself, or the foggy
// battle that it is a part of.
struct Battle {
  const ZhangJieCfg& chapter;
  const ZhanYiCfg& row;
  std::int32_t onMap;
  std::int32_t part = 0;  // from 1; 0: not in the fog
};

// Refuses what the map does not offer to this player.
Battle openBattle(Player& p, const FightReq& request) {
  // A sweep carries a FightReq that was not dispatched by its type, so the type is checked here
  // for both.
  const auto* row = request.type == ChapterFight ? battleCfg(request.id) : nullptr;
  const auto* chapter = row ? config<ZhangJieCfg>().find(row->zhangjie_id) : nullptr;
  if (!chapter || kindOf(chapter->id) == ChapterKind::Corps) refuse(Code::Impossible);
  Battle battle{*chapter, *row, row->id};
  if (kindOf(chapter->id) == ChapterKind::Foggy) {
    // The request names a part, while stars and progress are kept under the battle that the part
    // belongs to.
    battle.onMap = row->muguanqia_id;
    battle.part = partNumber(row->id);
    if (battle.part == 0) refuse(Code::Impossible);
  }
  if (!isChapterOpen(p, *chapter)) refuse(Code::BattleClosed);
  const auto entry = entryOf(recordOf(p, chapter->id), battle.onMap);
  if (!entry || !entry->open) refuse(Code::BattleClosed);
  const auto stars = entry->battle.battleStar;
  // A branch can't be repeated once it has all its stars, and since sweeps come through here too,
  // it can't be swept then either.
  if (isBranch(row->id) && stars == mostStars) refuse(Code::BattleWon);
  if (battle.part > 0 && (foggyPart(*row, battle.part, stars) == FoggyPart::Closed ||
                          row->openday < 0 || row->openday > openDays(p.world)))
    refuse(Code::BattleClosed);
  return battle;
}

void payFor(Player& p, const Battle& battle) {
  const auto cost = costOf(kindOf(battle.chapter.id));
  if (cost == BattleCost::Energy) {
    spendEnergy(p, commonCfg("battleEnergy"));
  } else if (cost == BattleCost::Attempt) {
    auto& counter = counterOf(p, counterTypeOf(battle.chapter.id));
    // Refused before the count is lowered, so paying never takes it below 0.
    if (counter.curCount <= 0) refuse(Code::NoAttempts);
    --counter.curCount;
    p.push(ChapterCountNotify{counter});
  }
}

// Pays, fights, and gives what a victory brings.
FightResV2 fightFor(Player& p, const Battle& battle, const FightReq& request) {
  payFor(p, battle);
  auto result = fight(p, request, monsterEnemy(battle.row.monster_id), repairRateOf(battle.chapter),
                      attackBonusIn(p.world, battle.chapter.id));
  // Starts from the stars already held, so a defeat or a missed condition reports them unchanged.
  if (battle.part > 0) result.foggyStar = starsOf(recordOf(p, battle.chapter.id), battle.onMap);
  did(p, Deed::BattleFought, 1, battle.chapter.id);
  if (result.result != 1) return result;
  did(p, Deed::BattleWon, 1, battle.onMap);
  const BattleBonus event = bonusForVictory(p, battle.chapter.id);
  // Must see the record as it was before this victory, so recordWin() may run only after
  // fightFor() has returned.
  const auto win = nextWin(recordOf(p, battle.chapter.id), battle.onMap);
  for (const auto& [id, count, rate] :
       rewardsOf(battle.row, levelOf(p.role), openDays(p.world), win)) {
    // The rate is in ten-thousandths: 10000 gives the item each time, 2500 in a quarter of the
    // victories, 0 never.
    if (random(1, 10000) > rate) continue;
    const auto bonus = id == GameDef::ITEM_EXPERIENCE
                           ? experienceBonus(p.state()) + corpsBonus(p.state(), TechExperience) +
                                 effectOf(p.state(), request.generalUnitList, FIGHT_EXPERIENCE) +
                                 catchUpBonus(p) + event.experience
                           : 0;
    // Only experience gets a bonus, also in ten-thousandths: 200 with a bonus of 1500 becomes 230.
    const auto amount = part(count, 10000 + bonus, Round::Down);
    give(p, id, amount);
    result.fightReward.itemList.push_back({id, amount});
  }
  for (const auto& [id, count] : event.finds) {
    give(p, id, count);
    result.fightReward.itemList.push_back({id, count});
  }
  return result;
}

// Judges a battle that was won, so Victory asks for nothing more. Injured units count as losses.
// Multiplying both sides avoids a division and its rounding: with 1000 units sent and a value of
// 2000, 200 losses pass and 201 don't.
bool meets(const FightResV2& result, const FoggyCondition& condition) {
  if (condition.id == FoggyCondition::Victory) return true;
  std::int64_t sent = 0, lost = 0;
  for (const auto& unit : result.record.attacker.unitList) sent += unit.amount;
  for (const auto& loss : result.lossList) lost += loss.lost + loss.injured;
  const auto& salvos = result.record.salvoList;
  const bool quick = salvos.empty() || salvos.back().round <= condition.extra;
  return lost * 10000 <= sent * condition.value &&
         (quick || condition.id != FoggyCondition::QuickWithFewLosses);
}

void answerFight(Player& p, const FightReq& request) {
  const Battle battle = openBattle(p, request);
  auto result = fightFor(p, battle, request);
  auto& chapter = recordOf(p, battle.chapter.id);
  if (result.result == 1) {
    // The number of a part is also the stars it is worth. Repeating part 1 when 2 stars are held
    // keeps the 2, because the larger number stays.
    if (std::ranges::all_of(battle.row.condition, [&](auto& one) { return meets(result, one); }))
      result.foggyStar = std::max(result.foggyStar, battle.part);
    recordWin(chapter, battle.onMap, battle.part > 0 ? result.foggyStar : result.fightReward.star);
  }
  p.push(result);
  const bool cleared =
      std::ranges::all_of(mainLine(chapter), [](auto& on) { return on.battle.isPass; });
  // The exchange runs only for a cleared chapter and marks it in passing, so the notice is sent
  // once and later victories there stay silent.
  if (cleared && !std::exchange(chapter.isPass, 1)) p.push(ChapterFinishNotify{chapter.chapterId});
}

// Level and stars are checked before fightFor(), so a refusal here costs nothing. The battle is
// really fought and can be lost; a victory shows the stars already held and leaves the record
// alone.
FightSweepRsp answerSweep(Player& p, const FightSweepReq& request) {
  const Battle battle = openBattle(p, request.fight);
  const auto stars = starsOf(recordOf(p, battle.chapter.id), battle.onMap);
  if (levelOf(p.role) < sweepLevel) refuse(Code::LevelTooLow);
  if (!canSweep(battle.row, stars)) refuse(Code::TooFewStars);
  auto result = fightFor(p, battle, request.fight);
  if (result.result == 1) result.fightReward.star = stars;
  return swept(p, request, std::move(result));
}

// What battles cost comes back: attempts each day, energy by the hour.
void answerAttempts() {
  answer<ChapterCountReq>([](Player& p, auto&) { return allCounters(p); });
  answer<ChapterCountBuyReq>([](Player& p, auto& m) {
    // What the request calls chapterId is used as a counter type.
    auto& counter = counterOf(p, m.chapterId);
    const auto supply =
        activity::whileRunning(activitiesIn(p.world), GameDef::YYHD_WAR_SUPPLY, "xiaoguo_1");
    const auto price = attemptPrice(counter, p.role.vip, supply.number());
    if (!price) refuse(Code::NoMoreAttemptsSold);
    take(p, GameDef::ITEM_GOLD, *price);
    // One purchase adds a plain day's attempts, without those of an event. The total stays as it
    // was, so counterOf() doesn't mistake the purchase for a change made by an event.
    counter.curCount += requiredRow<ZhanYiCishuCfg>(m.chapterId).cishu;
    ++counter.curBuyCount;
    p.push(ChapterCountNotify{counter});
    return ChapterCountBuyRsp{};
  });
  // Dropping the counters is enough: counterOf() builds them anew when next asked, which also sets
  // the number of purchases back.
  due("day", [](Player& p, auto) { p.get<Campaign>().counters.clear(); });
}

}  // namespace

// A passed chapter stays open whatever the other conditions say. Otherwise the chapter before it
// must be passed, and then a foggy one goes by the server's age and its parent's stars, the others
// by the player's level.
bool isChapterOpen(const Player& p, const ZhangJieCfg& chapter) {
  const auto& won = p.read<Campaign>().chapters;
  if (isPassed(won, chapter.id)) return true;
  if (chapter.qianzhi_id != 0 && !isPassed(won, chapter.qianzhi_id)) return false;
  if (kindOf(chapter.id) != ChapterKind::Foggy) return levelOf(p.role) >= chapter.kaiqi_lvl;
  const auto parent = won.find(chapter.zizhangjie);
  // A parent chapter that was never touched has no record and counts as 0 stars.
  const auto stars = parent == won.end() ? 0 : gainedStars(parent->second);
  return openDays(p.world) >= commonCfg("miwuopenday") && stars >= totalStars(chapter.zizhangjie);
}

// Raises only what is left, so the count may exceed the daily total; it is gone with the counter
// at the next day.
void addAttempts(Player& p, std::int32_t counterType, std::int64_t attempts) {
  auto& counter = counterOf(p, counterType);
  counter.curCount += std::int32_t(attempts);
  p.push(ChapterCountNotify{counter});
}

// tongguan 305 wins the campaign up to the fifth battle of the third chapter, with all stars.
static void winUpTo(Player& p, const Words& words) {
  const auto last = words.number(0, 1);
  for (std::int32_t number = 0; const auto& row : config<ZhangJieCfg>()) {
    // The number goes up only for common chapters, as the first test cuts the second one short for
    // the others.
    if (kindOf(row.id) != ChapterKind::Common || ++number > last / 100) continue;
    auto& chapter = recordOf(p, row.id);
    std::int32_t place = number * 100;
    for (const auto& entry : mainLine(chapter))
      if (++place <= last) recordWin(chapter, entry.battle.battleId, mostStars);
    // For 305, a first chapter of ten battles ends at place 110 and is passed; a third one of ten
    // ends at 310 and is not, though with just five it would be.
    if (place <= last) chapter.isPass = 1;
  }
  p.push(allChapters(p));
}

const Feature chapter([] {
  command("tongguan", winUpTo);
  answer<ChapterListReq>([](Player& p, auto&) { return allChapters(p); });
  echo<ChapterFoggyStateReq, ChapterFoggyStateRsp>();
  answer<ChapterStarRewardReq>([](Player& p, auto& m) {
    auto& record = recordOf(p, m.chpId);
    const Chest state = starBoxes(record).state(m.index);
    if (state != Chest::Waiting)
      refuse(state == Chest::Claimed ? Code::BoxClaimed : Code::TooFewStars);
    // Once claimed, the box is no longer Waiting, so asking again is refused.
    claimBox(record, m.index);
    for (const auto& [id, count] : boxRewards(*config<ZhangJieCfg>().find(m.chpId), m.index))
      give(p, id, count);
    return ChapterStarRewardRsp{m.chpId, m.index};
  });
  fightKind(ChapterFight, answerFight);
  answer<FightSweepReq>(answerSweep);
  answerAttempts();
});

}  // namespace server
