/*
 * Files each ranking answer under its type in state that lasts for one login, and answers the
 * getters from there. A page first gets its missing names, then goes to the paged list, and only a
 * page that the list accepts also renews the player's own row and the sort time. The next request
 * sends that sort time back with the page number, so requests depend on what earlier answers left.
 * The race and the hall of fame branch off before this path.
 */
#include "kite/manager/service/rank_manager.h"

#include "kite/event/service/rank.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/ship/ship_manager.h"

namespace kite {

// Runs before the rows are stored, because the getters hand out the stored rows as they are. For
// carriers, value3 is the id of a ship's config. It is looked up only if value2 came empty, which
// stays empty when no such ship exists.
static void addNames(std::int32_t type, RankData& row) {
  if (type == RankType::Arena && isConfiguredId(row.id)) row.name = fightNameOf(row.id);
  if (type != RankType::Carriers || !row.value2.empty()) return;
  if (const auto* carrier = ShipManager::getShipCfgById(std::int32_t(row.value3)))
    row.value2 = ShipManager::getShipName(*carrier);
}

void RankManager::registerAll() {
  on<RankInfoRsp>(&RankManager::onPage);
  on<ShipRankDataRsp>(
      ifStillWanted([](auto& answer) { open(RankShipMod{answer.shipData}, Reopen::Yes); }));
  // The own row is absent until a carriers page has been accepted; then there is nothing to
  // update.
  on<ShipRankSetStateRsp>(tip("rank_settingSaved"), [this](auto& answer) {
    if (auto& own = _session->rankings[RankType::Carriers].own) own->level = answer.state;
  });
  on<BfRewardRsp>([this](auto& reward) {
    if (reward.type == 0) _session->race.rewardStatus = reward.status;
  });
}

void RankManager::onPage(RankInfoRsp& page) {
  if (page.type == RankType::Race) return onRace(page);
  if (page.type == RankType::HallOfFame) {
    // Later sessions come first, and equal ones keep the order in which they were sent. Page 0
    // isn't sorted at all.
    if (page.page != 0) std::ranges::stable_sort(page.fameInfo, std::greater(), &FameInfo::session);
    _session->famePages[page.page] = page.fameInfo;
    return;
  }
  for (auto& row : page.rankList) addNames(page.type, row);
  addNames(page.type, page.selfRank);
  auto& held = _session->rankings[page.type];
  // A refused page must leave the own row and the sort time alone too, since they belong to the
  // rows that are held.
  if (!held.rows.onPage(page.page, page.rankList)) return;
  held.own = page.selfRank;
  held.sortTime = page.sortTime;
}

// The race is always filed as page 1. The player's values are taken from the row with their role
// id, not from selfRank; if no row has it, the earlier values stay.
void RankManager::onRace(RankInfoRsp& page) {
  _session->rankings[RankType::Race].rows.onPage(1, page.rankList);
  const auto own = std::ranges::find(page.rankList, the<RoleManager>().getRoleId(), &RankData::id);
  if (own != page.rankList.end())
    _session->race = {own->value1, own->value, own->level == 1, std::int32_t(own->value3)};
}

// A type without an answer yields one shared empty ranking, so reading never adds an entry to the
// map and the returned reference stays valid.
const RankManager::Ranking& RankManager::ranking(std::int32_t type) const {
  static const Ranking none;
  const auto found = _session->rankings.find(type);
  return found == _session->rankings.end() ? none : found->second;
}

void RankManager::reqRankInfo(std::int32_t type, std::optional<std::int32_t> page) {
  request(RankInfoReq{type, page.value_or(getPage(type)), ranking(type).sortTime});
}

// A list that is complete is fetched anew.
std::int32_t RankManager::getPage(std::int32_t type) const {
  return hasMore(type) ? ranking(type).rows.nextPage() : 1;
}

// Tabs count from 1: tab 1 is Power and tab 9 HallOfFame, while 0 and 10 both give 0.
std::int32_t RankManager::getTypeByIndex(std::int32_t tab) {
  constexpr std::int32_t types[] = {RankType::Power,      RankType::Stars,    RankType::Merit,
                                    RankType::Corps,      RankType::Arena,    RankType::Pirates,
                                    RankType::Prosperity, RankType::Carriers, RankType::HallOfFame};
  return tab >= 1 && tab <= std::ssize(types) ? types[tab - 1] : 0;
}

const std::vector<RankData>& RankManager::getRankInfoByType(std::int32_t type) const {
  return ranking(type).rows.held();
}

bool RankManager::hasMore(std::int32_t type) const {
  return type != RankType::Race && ranking(type).rows.hasMore();
}

// The pointer leads into the session, so it doesn't outlive clearAll().
const RankData* RankManager::getSelfRank(std::int32_t type) const {
  const auto& own = ranking(type).own;
  return own ? &*own : nullptr;
}

std::vector<FameInfo> RankManager::getMingRenInfo(std::int32_t page) const {
  const auto found = _session->famePages.find(page);
  return found == _session->famePages.end() ? std::vector<FameInfo>() : found->second;
}

// The sort times go with the rankings, so the next request for a type sends 0.
void RankManager::clearAll() {
  _session->rankings.clear();
  _session->famePages.clear();
}

const ManagerRow<RankManager> rankManagerRow;

}  // namespace kite
