/*
 * Keeps the list of story chapters and decides which chapters are open or what locks them. A list
 * reply replaces the records, then the story order is walked again from firstChapter, and then the
 * list is lengthened as far as the player's level allows. That order matters: the walk lists only
 * chapters that have a record, and the lengthening goes on from the last one listed. The gates
 * below read the same records together with the chapter table and the player's level.
 */
#include <algorithm>
#include <set>

#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/rule/common.h"

namespace kite {
namespace {

// The order is that of the table turned round, so "highest id first" rests on a table that runs by
// rising id.
ChapterManager::Ids chaptersOfTypes(std::int32_t first, std::int32_t last) {
  ChapterManager::Ids ids;
  for (const auto& row : config<ZhangJieCfg>())
    if (row.leixing >= first && row.leixing <= last) ids.push_back(row.id);
  std::ranges::reverse(ids);
  return ids;
}

std::int32_t successorOf(std::int32_t chapterId) {
  const auto* row = ChapterManager::getZhangJieCfg(chapterId);
  return row ? row->houzhi_id : 0;
}

}  // namespace

ChapterManager::Ids ChapterManager::getExploreList() { return chaptersOfTypes(2, 49); }
ChapterManager::Ids ChapterManager::getFoggyList() { return chaptersOfTypes(101, 101); }

void ChapterManager::ensure(std::int32_t chapterId) {
  // The index operator adds an empty record for a new id and leaves the progress in an existing
  // one as it was.
  _session->all[chapterId].chapterId = chapterId;
}

void ChapterManager::rspChapterList(ChapterListRsp& list) {
  _session->all.clear();
  for (const auto& chapter : list.chapterList) _session->all[chapter.chapterId] = chapter;
  ensure(newbieChapter);
  resortChapterList();
  createNextChapter();
  // These chapters get a record even if the reply has none for them, because isChapterOpen is
  // false without one.
  for (auto id : getExploreList()) ensure(id);
  for (auto id : getFoggyList()) ensure(id);
}

void ChapterManager::resortChapterList() {
  _session->common.clear();
  std::set<std::int32_t> visited;
  // The walk ends at 0, which successorOf also gives for an id without a row.
  for (auto id = firstChapter; id != 0; id = successorOf(id)) {
    // Successors that lead back to an earlier chapter would keep this loop going for ever. The
    // chapters found up to that point stay listed.
    if (!visited.insert(id).second)
      return engine::logLine("The chapters run in a circle at " + std::to_string(id));
    // A chapter without a record is passed over, and the walk goes on behind it.
    if (find(id)) _session->common.push_back(id);
  }
}

void ChapterManager::createNextChapter() {
  auto& list = _session->common;
  const auto append = [&](std::int32_t id) {
    ensure(id);
    list.push_back(id);
  };
  // The first chapter needs no level here, and list.back() below needs an entry.
  if (list.empty()) append(firstChapter);
  // The level asked for is that of the predecessor, so the list ends one chapter beyond the
  // player's reach. With levels 1, 10, 20 and 30 in a row and a player at 12, the third is added
  // because 10 is reached, but not the fourth. An id without a row stops the loop too.
  for (auto id = successorOf(list.back()); isQianZhiLevelPass(id) && !std::ranges::count(list, id);
       id = successorOf(id))
    append(id);
}

const ChapterInfo* ChapterManager::getCurChapterInfo() const {
  const auto& list = _session->common;
  const auto last = std::find_if(list.rbegin(), list.rend(),
                                 [this](std::int32_t id) { return isChapterOpen(id); });
  return last == list.rend() ? nullptr : getChapterInfo(*last);
}

bool ChapterManager::isChapterOpen(std::int32_t chapterId) const {
  return getChapterInfo(chapterId) && isQianZhiPass(chapterId) && isLevelPass(chapterId);
}

bool ChapterManager::isLevelPass(std::int32_t chapterId) {
  const auto* row = getZhangJieCfg(chapterId);
  // Id 0 means no predecessor and passes; another id without a row does not.
  return chapterId == 0 || (row && the<RoleManager>().getLevel() >= row->kaiqi_lvl);
}

bool ChapterManager::isQianZhiPass(std::int32_t chapterId) const {
  const auto* row = getZhangJieCfg(chapterId);
  return row && (row->qianzhi_id == 0 || isChapterPass(row->qianzhi_id));
}

bool ChapterManager::isQianZhiLevelPass(std::int32_t chapterId) {
  const auto* row = getZhangJieCfg(chapterId);
  return row && isLevelPass(row->qianzhi_id);
}

bool ChapterManager::isFoggyOpen(std::int32_t chapterId, Tips tips) const {
  const auto* row = getZhangJieCfg(chapterId);
  if (!row) return false;
  const auto tell = [tips](const char* key, const auto&... parts) {
    if (tips == Tips::Yes) showTip(key, parts...);
  };
  if (const auto day = commonCfg("miwuopenday"); the<VipManager>().getOpenDays() < day) {
    tell("warCenter_1042", day);
    return false;
  }
  if (!isLevelPass(chapterId)) tell("army_49", row->kaiqi_lvl);  // only a warning
  // The stars are counted in the chapter that zizhangjie names, not in the foggy one.
  if (getGainTotalStar(row->zizhangjie) >= totalStars(row->zizhangjie)) return true;
  tell("chapter_1083", getLang(getZhangJieCfg(row->zizhangjie)->name));
  return false;
}

ChapterManager::Lock ChapterManager::getLock(std::int32_t chapterId) const {
  if (isChapterPass(chapterId)) return Lock::None;
  // Foggy chapters skip the level lock, as isFoggyOpen merely warns about the level.
  const bool foggy = isFoggyChapter(chapterId);
  if (!foggy && !isLevelPass(chapterId)) return Lock::Level;
  if (!isQianZhiPass(chapterId)) return Lock::Predecessor;
  return foggy && !isFoggyOpen(chapterId) ? Lock::Fog : Lock::None;
}

}  // namespace kite
