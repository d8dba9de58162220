/*
 * Takes campaign messages into the chapter records and attempt counters of the session, and
 * answers from these and the tables. A fight or sweep result runs through onResult, which learns
 * the target from FightManager, to updateBattle, which records the win first and then dispatches
 * events. FightManager must have handled the same result before, or the target would be that of an
 * earlier one. Buying attempts starts from a price worked out of the counter, the VIP level and a
 * running activity.
 */
#include "kite/manager/campaign/chapter_manager.h"

#include <algorithm>

#include "kite/core/find.h"
#include "kite/event/campaign/chapter.h"
#include "kite/event/role/role.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/bag/item.h"

namespace kite {

using namespace EventName;

void ChapterManager::registerAll() {
  on<ChapterListRsp>(&ChapterManager::rspChapterList);
  on<ChapterFinishNotify>(&ChapterManager::onFinish);
  on<ChapterInfoNotify>([this](auto& passed) {
    // A notice for a chapter without a record is dropped, without an event.
    auto* chapter = find(passed.chapterId);
    if (!chapter) return;
    chapter->isPass = 1;
    dispatchEvent(JUNTUAN_CHAPTER_UPDATE_BATTLE{passed.chapterId});
  });
  on<ChapterStarRewardRsp>(received(), [this](auto& claim) {
    if (auto* chapter = find(claim.chpId)) claimBox(*chapter, claim.index);
  });
  on<FightResV2>([this](auto& m) { onResult(m.result, m.fightReward.star, m.foggyStar); });
  on<FightSweepRsp>([this](auto& m) { onResult(m.result, m.fightReward.star, m.foggyStar); });

  // Reply and notice feed one list keyed by typeId, so readers need not know which of them came
  // last.
  on<ChapterCountRsp>(merge(_session->counters, &ChapterCountRsp::chapterCountList));
  on<ChapterCountNotify>(merge(_session->counters, &ChapterCountNotify::countInfo));
  on<ChapterFoggyStateRsp>(set(_session->foggyIndex, &ChapterFoggyStateRsp::index));
  askAt(When::Entry, ChapterCountReq{});
  // The reply to the list request clears all records, so a pointer from getChapterInfo must not be
  // kept across it.
  askAt(When::Midnight, ChapterListReq{}, ChapterCountReq{});

  the<Things>().answer(NeedKind::Chapter, [](std::int32_t id) -> Thing {
    const auto* row = getZhangJieCfg(id);
    if (!row) return {};
    return {.name = getLang(row->name), .icon = "bullseye"};
  });
  // As a count, a passed chapter is 1 and any other 0.
  the<Things>().count(NeedKind::Chapter, [this](std::int32_t id) { return isChapterPass(id); });
}

void ChapterManager::reqChapterList() {
  request(ChapterListReq{});
  reqChapterCountReq();
}

const ZhangJieCfg* ChapterManager::getZhangJieCfg(std::int32_t chapterId) {
  return config<ZhangJieCfg>().find(chapterId);
}

const ZhanYiCfg* ChapterManager::getFoggyCfg(std::int32_t battleId) {
  // The foggy row is handed out as a ZhanYiCfg, so callers read both kinds of battle through one
  // type.
  return config<MiWuZhanYiCfg>().find(battleId);
}

const MiWuConditionCfg* ChapterManager::getFoggyConditionCfg(std::int32_t id) {
  return config<MiWuConditionCfg>().find(id);
}

const ZhanYiCishuCfg* ChapterManager::getZhanYiCishuCfg(std::int32_t typeId) {
  return config<ZhanYiCishuCfg>().find(typeId);
}

const GuaiWuCfg* ChapterManager::getGuaiWuCfg(std::int32_t id) {
  return config<GuaiWuCfg>().find(id);
}

std::string ChapterManager::getBattleName(std::int32_t battleId) {
  const auto* row = battleCfg(battleId);
  return row ? getLang(row->name) : "";
}

std::int32_t ChapterManager::getChapterIdByBattleId(std::int32_t battleId) {
  // Only the ordinary battle table is searched here, whereas getBattleName and
  // getChapterTypeByBattleId go through battleCfg.
  const auto* row = config<ZhanYiCfg>().find(battleId);
  return row ? row->zhangjie_id : 0;
}

std::int32_t ChapterManager::getChapterTypeByBattleId(std::int32_t battleId) {
  const auto* row = battleCfg(battleId);
  return row ? counterTypeOf(row->zhangjie_id) : 0;
}

std::vector<WeaponUnit> ChapterManager::getBattleMonster(std::int32_t battleId) {
  const auto* row = battleCfg(battleId);
  return lineUp(row ? row->monster_id : 0);
}

std::vector<BattleReward> ChapterManager::getBattleRewards(std::int32_t battleId) const {
  const auto* row = battleCfg(battleId);
  if (!row) return {};
  // The swap of jiangli2 is done on a copy, because the table row is shared by all readers.
  auto battle = *row;
  if (isvorqa16() && !battle.jiangli2vorqa.empty()) battle.jiangli2 = battle.jiangli2vorqa;
  // Without a record of the chapter, the next victory is taken to be the first.
  const auto* chapter = getChapterInfo(battle.zhangjie_id);
  return rewardsOf(battle, the<RoleManager>().getLevel(), the<VipManager>().getOpenDays(),
                   chapter ? nextWin(*chapter, battleId) : Win::First);
}

ChapterInfo* ChapterManager::find(std::int32_t chapterId) {
  return findIn(_session->all, chapterId);
}

const ChapterInfo* ChapterManager::getChapterInfo(std::int32_t chapterId) const {
  // The cast only lets both lookups share one body; the const result keeps callers from changing
  // the record.
  return const_cast<ChapterManager*>(this)->find(chapterId);
}

std::vector<BattleEntry> ChapterManager::getBattleList(std::int32_t chapterId) const {
  const auto* chapter = getChapterInfo(chapterId);
  return chapter ? mainLine(*chapter) : std::vector<BattleEntry>();
}

std::optional<BattleEntry> ChapterManager::getOneChapterInfo(std::int32_t chapterId,
                                                             std::int32_t battleId) const {
  const auto* chapter = getChapterInfo(chapterId);
  return chapter ? entryOf(*chapter, battleId) : std::nullopt;
}

std::optional<BattleEntry> ChapterManager::getZhixianBattleInfo(std::int32_t battleId) const {
  if (!isBranch(battleId)) return {};
  return getOneChapterInfo(getChapterIdByBattleId(battleId), battleId);
}

bool ChapterManager::isBattlePass(std::int32_t chapterId, std::int32_t battleId) const {
  const auto entry = getOneChapterInfo(chapterId, battleId);
  // A branch battle is never reported as passed here, even with isPass at 1. Its state is read
  // through getZhixianBattleInfo.
  return entry && entry->battle.isPass == 1 && !isBranch(battleId);
}

bool ChapterManager::isBattlePassByZhanYiId(std::int32_t battleId) const {
  // A foggy battle yields chapter 0, so for those isBattlePass has to be asked with the real
  // chapter id.
  return isBattlePass(getChapterIdByBattleId(battleId), battleId);
}

// A result counts for what was sent, whichever screens are open by now.
void ChapterManager::onResult(std::int32_t result, std::int32_t star, std::int32_t foggyStar) {
  // A contest leaves no target, and a result other than 1 is no victory; neither changes a record.
  // In foggy chapters mapBattle gives the main battle: a target with id 52 and zyId 5 counts for
  // battle 5.
  const auto target = the<FightManager>().getAnswered();
  if (result == 1 && target && target->type == ChapterFight)
    updateBattle(target->chapterId, target->mapBattle(), star, foggyStar);
}

void ChapterManager::updateBattle(std::int32_t chapterId, std::int32_t battleId, std::int32_t star,
                                  std::int32_t foggyStar) {
  auto* chapter = find(chapterId);
  if (!chapter) return;
  // A battle that the chapter has no entry for is announced, but nothing is recorded.
  if (!entryOf(*chapter, battleId)) return dispatchEvent(UPDATE_BATTLE_PASS{battleId});
  const auto kind = kindOf(chapterId);
  // A result carries both star values, and the kind of chapter decides which one counts.
  recordWin(*chapter, battleId, kind == ChapterKind::Foggy ? foggyStar : star);
  // Branches lie outside the main line, so they have no next battle to announce, and
  // UPDATE_BATTLE_PASS is not sent for them.
  if (isBranch(battleId)) return dispatchEvent(CHAPTER_UPDATE_BATTLE{chapterId});

  // The line is read after recordWin, so that the search below sees the new state.
  const auto line = mainLine(*chapter);
  const auto won = std::ranges::find(line, battleId, [](auto& on) { return on.battle.battleId; });
  const auto next = std::find_if(won, line.end(), [](auto& on) { return !on.battle.isPass; });
  if (!chapter->isPass && next != won && next != line.end())
    dispatchEvent(CHAPTER_UPDATE_NEXT_BATTLE_ID{next->battle.battleId, {next->pos.x, next->pos.y}},
                  battleId);

  // A newbie chapter matches none of these branches and gets just the event after them; foggy
  // chapters share the explore event.
  if (kind == ChapterKind::Common) {
    dispatchEvent(CHAPTER_UPDATE_BATTLE{chapterId});
  } else if (kind == ChapterKind::Corps) {
    dispatchEvent(JUNTUAN_CHAPTER_UPDATE_BATTLE{chapterId});
  } else if (kind != ChapterKind::Newbie) {
    dispatchEvent(EXPLORE_CHAPTER_UPDATE_BATTLE{chapterId});
  }
  dispatchEvent(UPDATE_BATTLE_PASS{battleId});
}

void ChapterManager::onFinish(ChapterFinishNotify& finish) {
  if (auto* chapter = find(finish.chapterId)) chapter->isPass = 1;
  if (finish.chapterId == firstChapter) dispatchEvent(UPDATE_CHAPTER_COUNTER{});
  // The list grows by the player's level, not by isPass. Finishing a chapter is merely an occasion
  // to look again, and a call that finds nothing to add changes nothing.
  if (isCommonChapter(finish.chapterId)) createNextChapter();
}

std::int32_t ChapterManager::getBattleStar(std::int32_t chapterId, std::int32_t battleId) const {
  const auto* chapter = getChapterInfo(chapterId);
  return chapter ? starsOf(*chapter, battleId) : 0;
}

std::int32_t ChapterManager::getGainTotalStar(std::int32_t chapterId) const {
  const auto* chapter = getChapterInfo(chapterId);
  return chapter ? gainedStars(*chapter) : 0;
}

ChestTrack ChapterManager::xingRewardEnable(std::int32_t chapterId) const {
  const auto* chapter = getChapterInfo(chapterId);
  return chapter ? starBoxes(*chapter) : ChestTrack();
}

int ChapterManager::getWaitingBoxes() const {
  int count = 0;
  // Chapters of all kinds are counted, including those that are not in the story list.
  for (const auto& [id, chapter] : _session->all) count += starBoxes(chapter).waiting();
  return count;
}

void ChapterManager::reqStarReward(std::int32_t chapterId, int box) {
  // The factor 4 keeps the keys apart while a chapter's boxes span at most four numbers in a row:
  // chapter 12 with box 3 gives 51, chapter 13 with box 0 gives 52. The LL makes the product 64
  // bits wide, so a large id does not overflow.
  requestOnce<ChapterStarRewardRsp>(ChapterStarRewardReq{chapterId, box}, chapterId * 4LL + box);
}

const ChapterCountInfo* ChapterManager::getChapterCountInfo(std::int32_t typeId) const {
  return _session->counters.find(typeId);
}

const ChapterCountInfo* ChapterManager::getChapterCountInfoByBattleId(std::int32_t battleId) const {
  return getChapterCountInfo(getChapterTypeByBattleId(battleId));
}

std::int32_t ChapterManager::getChapterCountByBattleId(std::int32_t battleId) const {
  // An unknown battle gives 0 attempts. A known one whose type has no counter gives 1, so that
  // callers do not take it for used up.
  if (!battleCfg(battleId)) return 0;
  const auto* counter = getChapterCountInfoByBattleId(battleId);
  return counter ? counter->curCount : 1;
}

std::int32_t ChapterManager::getChapterLeftCount() const {
  // Each pair names a chapter and the counter type of its attempts. The chapter is needed for the
  // level check, and a pair without a counter adds nothing. If the level opens only 1001 and 1002,
  // and types 3 and 2 have 4 and 1 left, the sum is 5.
  constexpr std::pair<std::int32_t, std::int32_t> typeOfChapter[] = {
      {1001, 3}, {1002, 2}, {1003, 4}, {1004, 5}, {1005, 6}, {1006, 7}};
  std::int64_t left = 0;
  for (const auto& [chapterId, typeId] : typeOfChapter)
    if (const auto* counter = getChapterCountInfo(typeId); counter && isLevelPass(chapterId))
      left += counter->curCount;
  return std::int32_t(left);
}

std::optional<std::int64_t> ChapterManager::getCountPrice(std::int32_t typeId) const {
  const auto* counter = getChapterCountInfo(typeId);
  // The table row counts only while the activity runs; otherwise attemptPrice gets 0 in its place.
  const auto* supply = the<ActivityManager>().isRunning(GameDef::YYHD_WAR_SUPPLY)
                           ? config<Act_12036Cfg>().find(1)
                           : nullptr;
  if (!counter) return {};
  return attemptPrice(*counter, role().vip, supply ? supply->xiaoguo_1 : 0);
}

void ChapterManager::checkBuyCount(std::int32_t typeId, std::string alertName,
                                   std::function<void()> sent) {
  const auto price = getCountPrice(typeId);
  if (!price) {
    // Without a price nothing is offered. Below the highest VIP level the tip suggests raising it,
    // and at the highest the attempts are simply over.
    return showTip(role().vip >= VipManager::getMaxLv() ? "chapter_explore_count_over"
                                                        : "chapter_explore_please_buy_vip");
  }
  // The question holds the price it was asked with, and `still` compares it with the present one.
  // A purchase or the end of the activity may change the price while the question is open.
  ask({.name = std::move(alertName),
       .text = getLang("chapter_buy_count", *price),
       .still = [=, this] { return getCountPrice(typeId) == price; },
       .yes =
           [typeId, sent = std::move(sent)] {
             // The callback follows a request that really went out. It may be empty, and calling
             // an empty std::function throws.
             if (requestOnce<ChapterCountBuyRsp>(ChapterCountBuyReq{typeId}) && sent) sent();
           },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, *price}});
}

const ManagerRow<ChapterManager> chapterManagerRow;

}  // namespace kite
