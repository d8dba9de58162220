/*
 * Keeps what the server told about the player's titles and combines it with the title table,
 * grouped by style, to say which are owned or new.
 */
#include "kite/manager/commander/title_manager.h"

#include "kite/core/find.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {

void TitleManager::registerAll() {
  on<ChengHaoInfoRsp>([this](auto& info) { _session->info = info; });
  on<ChengHaoDetailRsp>([this](auto& detail) {
    _session->details[detail.id] = detail.proList;
    // Once its details have arrived, a title no longer counts as new.
    removeNewIdListById(detail.id);
  });
  on<ChengHaoJdSetRsp>([this](auto& shown) {
    _session->info.jdId = shown.id;
    showTip(shown.id == 0 ? "title_7" : "title_8");
  });
  on<ChengHaoRedPointNotify>(set(_session->newCount, &ChengHaoRedPointNotify::num));
}

std::set<std::int32_t> TitleManager::getTitleStyles() {
  std::set<std::int32_t> styles;
  for (const auto& title : config<ChengHaoCfg>()) styles.insert(title.style);
  return styles;
}

std::vector<std::int32_t> TitleManager::getTitleIdArrByType(std::int32_t style) {
  std::vector<std::int32_t> ids;
  for (const auto* title : _styles[style]) ids.push_back(title->id);
  // The partition is stable, so both halves keep the order by rank_ID: 1, 2, 3 with only 2 owned
  // becomes 2, 1, 3.
  std::ranges::stable_partition(ids, [this](std::int32_t id) { return isGetIdList(id); });
  return ids;
}

int TitleManager::getTitleHasCount(std::int32_t style) {
  return int(std::ranges::count_if(_styles[style],
                                   [this](auto* title) { return isGetIdList(title->id); }));
}

bool TitleManager::isHaveNewChengHao(std::int32_t style) {
  return std::ranges::any_of(_styles[style],
                             [this](auto* title) { return isNewChengHaoId(title->id); });
}

const std::vector<KeyInt64>* TitleManager::getChengHaoDetail(std::int32_t id) const {
  return findIn(_session->details, id);
}

std::int32_t TitleManager::getNewChengHaoNum() const {
  // At level 21 this is 0 whatever was told; from 22 on it is the number from the last notice,
  // which removeNewIdListById doesn't lower.
  return the<RoleManager>().getLevel() < titleLevel ? 0 : _session->newCount;
}

const ManagerRow<TitleManager> titleManagerRow;

}  // namespace kite
