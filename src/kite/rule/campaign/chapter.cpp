/*
 * Combines the chapter config with the server's reports to tell which battles are open, what they
 * cost and yield, and which stars and boxes have been won. entries walks a chapter in order, and
 * mainLine and entryOf pick from its result. recordWin and claimBox change the ChapterInfo passed
 * in; the other functions leave it alone. Ask nextWin before recordWin, since a recorded pass
 * turns First into Again.
 */
#include "kite/rule/campaign/chapter.h"

#include <algorithm>

#include "kite/config/troop/march.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/rates.h"

namespace kite {
namespace {

constexpr std::int32_t foggyType = 101;

const ZhangJieCfg* chapterCfg(std::int32_t chapterId) {
  return config<ZhangJieCfg>().find(chapterId);
}

// A template, so that a const chapter gives a const pointer and recordWin gets one it can write
// through. The pointer leads into battleList and is lost when the list grows.
template <class Chapter>
auto* reported(Chapter& chapter, std::int32_t battleId) {
  const auto found = std::ranges::find(chapter.battleList, battleId, &BattleInfo::battleId);
  return found == chapter.battleList.end() ? nullptr : &*found;
}

// Every battle that the server has named is open, and so is the first that it has not named. In the
// fog one with stars left to win keeps the focus, and the way on closed.
std::vector<BattleEntry> entries(const ChapterInfo& chapter) {
  const auto* row = chapterCfg(chapter.chapterId);
  if (!row) return {};
  const bool foggy = row->leixing == foggyType;
  bool focusGiven = false;
  std::vector<BattleEntry> all;
  for (std::size_t i = 0; i < row->zhanyi.size(); ++i) {
    const auto id = row->zhanyi[i];
    const auto* known = reported(chapter, id);
    BattleEntry entry{.battle = known ? *known : BattleInfo{id}, .open = known != nullptr};
    // The list of positions may be shorter than that of battles; the rest keep the default
    // position.
    if (i < row->zhanyi_pos.size()) entry.pos = row->zhanyi_pos[i];
    if (isBranch(id)) {
      // isBranch has found the battle's row, so battleCfg cannot return null here. Branches open
      // once the battle before them is passed, and do not touch the focus of the main line.
      const auto* before = reported(chapter, battleCfg(id)->qianzhi_id);
      entry.open |= before && before->isPass;
    } else if (!known) {
      // exchange returns the old flag and sets it, so the first unnamed battle gets the focus and
      // the later ones stay closed.
      entry.open = entry.focus = !std::exchange(focusGiven, true);
    } else if (foggy) {
      // Overwrites the flag, so the last named battle before an unnamed one decides. If A has full
      // stars, B lacks one and C is unnamed, B takes the focus and C stays closed.
      focusGiven = entry.focus = known->battleStar < mostStars;
    }
    all.push_back(entry);
  }
  return all;
}

}  // namespace

ChapterKind kindOf(std::int32_t chapterId) {
  // The fog is known by its config type and must be tested before the id ranges. Of the others,
  // 999 is Common, 1098 Explore, 1099 Newbie and 2000 Corps.
  if (const auto* row = chapterCfg(chapterId); row && row->leixing == foggyType)
    return ChapterKind::Foggy;
  if (chapterId < 1000) return ChapterKind::Common;
  if (chapterId < 1099) return ChapterKind::Explore;
  return chapterId < 2000 ? ChapterKind::Newbie : ChapterKind::Corps;
}

BattleCost costOf(ChapterKind kind) {
  switch (kind) {
    case ChapterKind::Common:
      return BattleCost::Energy;
    case ChapterKind::Explore:
    case ChapterKind::Foggy:
      return BattleCost::Attempt;
    case ChapterKind::Corps:
      return BattleCost::CorpsAttempt;
    case ChapterKind::Newbie:
      break;
  }
  return BattleCost::Nothing;
}

std::int32_t counterTypeOf(std::int32_t chapterId) {
  const auto* row = chapterCfg(chapterId);
  // A foggy chapter shares the counter of the chapter that its zizhangjie names. 0 means that no
  // row was found.
  if (row && row->leixing == foggyType) row = chapterCfg(row->zizhangjie);
  return row ? row->leixing : 0;
}

std::int32_t repairRateOf(const ZhangJieCfg& chapter) {
  if (kindOf(chapter.id) == ChapterKind::Common) return chapter.repairrate;
  const auto* losses = config<SunBingLvCfg>().find(1);
  // Outside common chapters the rate is what the losses leave: 3000 lost gives 7000 repaired, and
  // without a row everything is repaired.
  return 10000 - (losses ? losses->sunbinglv : 0);
}

const ZhanYiCfg* battleCfg(std::int32_t battleId) {
  const auto* row = config<ZhanYiCfg>().find(battleId);
  // The regular table comes first, so it wins if an id is in both.
  return row ? row : config<MiWuZhanYiCfg>().find(battleId);
}

bool isBranch(std::int32_t battleId) {
  const auto* row = config<ZhanYiCfg>().find(battleId);
  // Looks in the regular table alone, so a battle found only in the fog's table is not a branch.
  return row && row->is_zhixian > 0;
}

std::vector<WeaponUnit> lineUp(std::int32_t monsterId) {
  const auto* row = config<GuaiWuCfg>().find(monsterId);
  if (!row) return {};
  // The six places are returned even where a number is 0; callers must expect empty ones. An
  // unknown monster gives an empty list.
  return {{1, row->weizhi1_ID, row->weizhi1_num}, {2, row->weizhi2_ID, row->weizhi2_num},
          {3, row->weizhi3_ID, row->weizhi3_num}, {4, row->weizhi4_ID, row->weizhi4_num},
          {5, row->weizhi5_ID, row->weizhi5_num}, {6, row->weizhi6_ID, row->weizhi6_num}};
}

std::vector<BattleReward> rewardsOf(const ZhanYiCfg& battle, std::int64_t level,
                                    std::int32_t openDays, Win win) {
  auto rewards = battle.jiangli2;
  // Extra rewards need both the server's age in days and the player's level, and the fog has none.
  if (kindOf(battle.zhangjie_id) != ChapterKind::Foggy && openDays >= battle.kaifu_day &&
      level >= battle.level_limit)
    rewards.insert(rewards.end(), battle.extra_reward.begin(), battle.extra_reward.end());
  // Runs after the extras were added, so a repeated branch loses those too unless they are
  // experience or base resources.
  if (win == Win::Again && isBranch(battle.id))
    std::erase_if(rewards, [](const BattleReward& reward) {
      return reward.id != GameDef::ITEM_EXPERIENCE && !isBaseResource(reward.id);
    });
  return rewards;
}

bool isPassed(const Chapters& chapters, std::int32_t chapterId) {
  const auto found = chapters.find(chapterId);
  return found != chapters.end() && found->second.isPass == 1;
}

std::vector<BattleEntry> mainLine(const ChapterInfo& chapter) {
  // The whole chapter is worked out before branches are removed, since whether a battle is open
  // depends on the ones before it.
  auto line = entries(chapter);
  std::erase_if(line, [](auto& entry) { return isBranch(entry.battle.battleId); });
  return line;
}

std::optional<BattleEntry> entryOf(const ChapterInfo& chapter, std::int32_t battleId) {
  for (const auto& entry : entries(chapter))
    if (entry.battle.battleId == battleId) return entry;
  return {};
}

void recordWin(ChapterInfo& chapter, std::int32_t battleId, std::int32_t stars) {
  auto* battle = reported(chapter, battleId);
  if (!battle) battle = &chapter.battleList.emplace_back(BattleInfo{battleId});
  const bool foggy = kindOf(chapter.chapterId) == ChapterKind::Foggy;
  // In the fog the new stars replace the old, even if they are fewer; elsewhere the best result
  // stays.
  battle->battleStar = foggy ? stars : std::max(battle->battleStar, stars);
  // In the fog a battle is passed only with full stars. A pass once set is not taken back by a
  // weaker win.
  if (!foggy || stars >= mostStars) battle->isPass = 1;
}

Win nextWin(const ChapterInfo& chapter, std::int32_t battleId) {
  const auto* battle = reported(chapter, battleId);
  return battle && battle->isPass ? Win::Again : Win::First;
}

std::int32_t starsOf(const ChapterInfo& chapter, std::int32_t battleId) {
  const auto* battle = reported(chapter, battleId);
  return battle ? std::clamp(battle->battleStar, 0, mostStars) : 0;
}

std::int32_t gainedStars(const ChapterInfo& chapter) {
  std::int32_t sum = 0;
  if (const auto* row = chapterCfg(chapter.chapterId))
    for (auto battleId : row->zhanyi) sum += starsOf(chapter, battleId);
  return sum;
}

std::int32_t totalStars(std::int32_t chapterId) {
  const auto* row = chapterCfg(chapterId);
  return row ? mostStars * std::int32_t(row->zhanyi.size()) : 0;
}

ChestTrack starBoxes(const ChapterInfo& chapter) {
  const auto* row = chapterCfg(chapter.chapterId);
  // A first mark of 0 means that the chapter has no boxes.
  if (!row || row->xing1 == 0) return {};
  ChestTrack track{{{row->xing1}, {row->xing2}, {row->xing3}}, gainedStars(chapter)};
  // The server's list of flags may be shorter than three; boxes without a flag stay unclaimed.
  for (std::size_t i = 0; i < std::min(track.marks.size(), chapter.starRewardFlag.size()); ++i)
    track.marks[i].claimed = chapter.starRewardFlag[i] != 0;
  return track;
}

void claimBox(ChapterInfo& chapter, int box) {
  if (box < 1 || box > 3) return;
  // The list may still be empty. Growing it fills in zeros and keeps flags already set, so the
  // write below stays in range.
  chapter.starRewardFlag.resize(3);
  chapter.starRewardFlag[std::size_t(box) - 1] = 1;
}

std::vector<ItemCount> boxRewards(const ZhangJieCfg& chapter, int box, Edition edition) {
  if (box < 1 || box > 3) return {};
  const std::array plain{&chapter.xing1jiangli, &chapter.xing2jiangli, &chapter.xing3jiangli};
  const std::array own{&chapter.xing1jianglivorqa, &chapter.xing2jianglivorqa,
                       &chapter.xing3jianglivorqa};
  const auto at = std::size_t(box) - 1;
  // The edition's own rewards replace the plain ones; if its list is empty, the plain ones apply.
  return edition == Edition::Vorqa && !own[at]->empty() ? *own[at] : *plain[at];
}

std::int32_t partNumber(std::int32_t battleId) {
  const auto* part = battleCfg(battleId);
  const auto* whole = part ? battleCfg(part->muguanqia_id) : nullptr;
  if (!whole) return 0;
  const auto found = std::ranges::find(whole->ziguanqia_id, battleId);
  // Counts from 1, so the third part gives 3, and 0 is left to mean that the battle is no part of
  // a whole.
  return found == whole->ziguanqia_id.end() ? 0
                                            : std::int32_t(found - whole->ziguanqia_id.begin()) + 1;
}

FoggyPart foggyPart(const ZhanYiCfg& part, int index, std::int32_t stars) {
  // A part with nothing before it counts as the first, whatever index was passed. With 1 star,
  // part 1 is passed, part 2 open and part 3 closed.
  if (part.qianzhi_id == 0) index = 1;
  if (index <= stars) return FoggyPart::Passed;
  return index == stars + 1 ? FoggyPart::Open : FoggyPart::Closed;
}

bool canSweep(const ZhanYiCfg& battle, std::int32_t stars) {
  // The fog sets its own number of stars per battle; elsewhere full stars are needed and branches
  // are excluded.
  if (kindOf(battle.zhangjie_id) == ChapterKind::Foggy) return stars >= battle.saodangfuzhu;
  return !isBranch(battle.id) && stars >= mostStars;
}

std::optional<std::int64_t> attemptPrice(const ChapterCountInfo& counter, std::int64_t vip,
                                         std::int32_t discount) {
  const auto* row = config<ZhanYiCishuCfg>().find(counter.typeId);
  // No price once the purchases reach the VIP level's limit. The empty price list is ruled out
  // before stepPrice reads it.
  if (!row || row->xiaohao.empty() || counter.curBuyCount >= stepPrice(row->vipCiShu, vip))
    return {};
  // Rounded up after the discount: 25 at a discount of 1000 is 22.5 and costs 23.
  return part(stepPrice(row->xiaohao, counter.curBuyCount).count, 10000 - discount, Round::Up);
}

}  // namespace kite
