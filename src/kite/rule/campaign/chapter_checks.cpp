/*
 * Holds the rows of the chapter, battle and line-up tables against the rows they point to and
 * against the rule functions that read them. Each check takes one row and reports to the
 * TableCheck it is given. The partner rows come through config() and battleCfg(), so those tables
 * must be loaded by then. A chapter and its battles are compared from both sides.
 */
#include <algorithm>

#include "kite/config/armory/armory.h"
#include "kite/rule/campaign/chapter.h"

// What must hold for the tables of the campaign.
namespace kite {
namespace {

template <class Rewards>
void checkRewards(TableCheck& check, const Rewards& rewards) {
  for (const auto& reward : rewards) {
    // An id that is in neither table is reported as missing from DaoJbiaoCfg.
    check.exists(config<WuQiCfg>().find(reward.id) ? "WuQiCfg" : "DaoJbiaoCfg", reward.id);
    check.that(reward.count > 0, "a reward is nothing");
  }
}

}  // namespace

void ZhangJieCfg::check(TableCheck& check) const {
  for (auto other : {qianzhi_id, houzhi_id, zizhangjie}) check.exists("ZhangJieCfg", other);
  // The link must hold in both directions, and the level may stay equal but not fall: after a
  // chapter for level 20, one for level 18 is reported.
  if (const auto* next = config<ZhangJieCfg>().find(houzhi_id))
    check.that(next->qianzhi_id == id && next->kaiqi_lvl >= kaiqi_lvl, "its successor comes first");

  const auto kind = kindOf(id);
  check.that((kind == ChapterKind::Common) == (leixing == 1), "id and type disagree");
  check.that(kind != ChapterKind::Foggy || (zizhangjie != 0 && id >= 1000 && id < 1099),
             "it is foggy without being part of the explore chapters");
  // Chapters 1 and 2 need 36 stars and later ones 45, so 12 or 15 battles of three stars.
  check.that(kind != ChapterKind::Common || totalStars(id) == fullStars(id),
             "it has too many or too few battles");
  if (costOf(kind) == BattleCost::Attempt) check.exists("ZhanYiCishuCfg", counterTypeOf(id));

  check.that(zhanyi.size() == zhanyi_pos.size(), "not every battle has one point");
  for (auto battleId : zhanyi) {
    const auto* battle = battleCfg(battleId);
    check.that(battle && battle->zhangjie_id == id, "a battle does not belong to it");
  }
  for (auto [x, y] : zhanyi_pos)
    check.that(x > 0 && x < chapterMapSize.x && y > 0 && y < chapterMapSize.y,
               "a point is off the map");

  // Equal steps are allowed. With 36 stars in all, boxes at 12, 24 and 36 pass, while a last one
  // at 40 could never be reached.
  check.that(kind == ChapterKind::Corps ||
                 (0 < xing1 && xing1 <= xing2 && xing2 <= xing3 && xing3 <= totalStars(id)),
             "its boxes do not rise within its stars");
  for (const auto* box : {&xing1jiangli, &xing2jiangli, &xing3jiangli}) checkRewards(check, *box);
}

void ZhanYiCfg::check(TableCheck& check) const {
  const bool foggy = kindOf(zhangjie_id) == ChapterKind::Foggy;
  const auto* table = foggy ? "MiWuZhanYiCfg" : "ZhanYiCfg";
  // The addresses are compared, not the ids: if both tables have this id, the lookup returns the
  // same row for both, and the other row fails here.
  check.that(battleCfg(id) == this, "it stands in both tables");
  for (auto other : {id, qianzhi_id, houzhi_id, zhixian_id, muguanqia_id})
    check.exists(table, other);
  const auto* chapter = config<ZhangJieCfg>().find(zhangjie_id);
  // A chapter lists a divided battle only as a whole, so a part looks for its parent. A battle
  // listed twice fails too.
  check.that(chapter && std::ranges::count(chapter->zhanyi, muguanqia_id ? muguanqia_id : id) == 1,
             "its chapter does not have it");
  if (const auto* branch = battleCfg(zhixian_id))
    check.that(branch->is_zhixian > 0 && branch->qianzhi_id == id, "its branch hangs elsewhere");

  check.that(ziguanqia_id.size() <= mostStars, "it has more parts than stars");
  for (auto partId : ziguanqia_id) {
    const auto* part = battleCfg(partId);
    check.that(part && part->muguanqia_id == id, "a part belongs to another battle");
  }
  for (const auto& asked : condition) check.exists("MiWuConditionCfg", asked.id);
  // lineUp() returns its six places even when nobody stands there, so an empty result means that
  // the line-up itself does not exist.
  check.that(!ziguanqia_id.empty() || !lineUp(monster_id).empty(), "nobody defends it");

  checkRewards(check, jiangli2);
  checkRewards(check, jiangli2vorqa);
  checkRewards(check, extra_reward);
  for (auto shown : {icon_id, icon_id1}) check.exists("DaoJbiaoCfg", shown);
}

void GuaiWuCfg::check(TableCheck& check) const {
  for (const auto& unit : lineUp(id)) {
    check.exists("WuQiCfg", unit.id);
    check.that((unit.id != 0) == (unit.amount > 0), "a place has a type or a number, not both");
  }
}

}  // namespace kite
