/*
 * Keeps the board of the corps and queues the moves that its window plays back. A queued move
 * holds back pop-ups through FightManager, and removeOneRoleData() lets them go once the queue is
 * empty. Whoever plays the moves must therefore call it once for each, or drop them all with
 * cleanAllRoleData(). Leaving the corps area also ends the hold.
 */
#include "kite/manager/arena/chess_manager.h"

#include "kite/event/arena/board.h"
#include "kite/event/event_name.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/rule/arena/board.h"

namespace kite {

void ChessManager::registerArea() {
  on<BfnStepRsp>(replace(_session->grids, &BfnStepRsp::gList),
                 set(_session->powerPurchases, &BfnStepRsp::powerBuyTimes));
  // An update renews only the grids it names, whereas a step answer replaces the whole board.
  on<BFUpdateGridNotify>(merge(_session->grids, &BFUpdateGridNotify::grid));
  // Once the board is closed nobody would play a move back, and pop-ups would wait for ever.
  on<BfDiceRsp>(
      set(_session->powerPurchases, &BfDiceRsp::powerBuyTimes),
      [this](auto& roll) {
        // A roll that brings a reward holds pop-ups even before a move is queued.
        if (roll.rewardTips.id != 0 && isOpen<ChessMod>()) holdPopUps(true);
      },
      unlessOpen<ChessMod>(received()));
  on<BfDiceNotify>([this](auto& move) {
    if (!isOpen<ChessMod>()) return;
    _session->moves.push_back(move);
    holdPopUps(true);
  });

  askAsMember(BigRicherRedDotReq{DotsOutside});
  on<BfRecordRsp>(set(_session->records, &BfRecordRsp::rList));
  on<BfOpenRsp>(set(_session->canOpen, &BfOpenRsp::isCanOpen));
  on<BigRicherRedDotRsp>(&ChessManager::onRedDots);
  on<BigRicherDailyRsp>(merge(_session->targets, &BigRicherDailyRsp::dailyTargetList));
  on<BfRewardRsp>(received(), [this](auto& reward) {
    auto* target = _session->targets.find(reward.targetId);
    // Other kinds of reward leave the targets as they are, and a target that isn't listed is
    // skipped.
    if (target && reward.type == DailyTargetReward) target->status = reward.status;
  });
  on<CorpsBigRicherStepRankRsp>(set(_session->stepRanking, &CorpsBigRicherStepRankRsp::rankList));
  on<CorpsBigRicherSkinDetailRsp>(
      set(_session->skins, &CorpsBigRicherSkinDetailRsp::skinDetailList));
  on<CorpsBigRicherSkinListRsp>([this](auto& answer) {
    for (const auto& [roleId, skin] : answer.skinList) _session->wornSkins[roleId] = skin;
  });
}

void ChessManager::onRedDots(BigRicherRedDotRsp& dots) {
  if (dots.type != DotsOnRankTabs) {
    // Only the first dot counts here; an empty list or a negative number gives 0.
    _session->waitingRewards = dots.dotList.empty() ? 0 : std::max(dots.dotList.front().num, 0);
    return;
  }
  // Icon 1 belongs to tab 2 and icon 2 to tab 3. A missing dot is sent as 0, which clears an old
  // count.
  for (const int icon : {1, 2}) {
    const auto dot = std::ranges::find(dots.dotList, icon, &BigRicherRedDot::iconIndex);
    const int count = dot == dots.dotList.end() ? 0 : dot->num;
    dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{"ChessRankMod", icon + 1, count});
  }
}

void ChessManager::holdPopUps(bool holds) {
  // A release reaches FightManager only if this manager held pop-ups before, so it can't end a
  // fight that was set elsewhere. A hold is passed on each time, even when repeated.
  if (std::exchange(*_holdsPopUps, holds) || holds) the<FightManager>().setFighting(holds);
}

void ChessManager::removeOneRoleData() {
  if (!_session->moves.empty()) _session->moves.pop_front();
  if (_session->moves.empty()) holdPopUps(false);
}

void ChessManager::cleanAllRoleData() {
  _session->moves.clear();
  _session->grids.replace({});
  holdPopUps(false);
}

// If a role is listed on several grids, the last one in the order of the rows counts.
std::int32_t ChessManager::getPositionIndex(std::int64_t roleId) const {
  std::int32_t position = 0;
  for (const auto& grid : _session->grids.rows())
    if (std::ranges::count(grid.pList, roleId) > 0) position = grid.gid;
  return position;
}

std::int32_t ChessManager::getTrapId(std::int32_t grid) const {
  if (const auto fixed = fixedItemOf(grid)) return fixed;
  const auto* record = getGrid(grid);
  return record ? record->trap() : 0;
}

// Counts the roles from the highest grid down, on a sorted copy. With two roles on grid 9 and the
// player first on grid 7, the rank is 3. A player who isn't listed comes after everybody: with
// five roles on the board, 6.
std::int32_t ChessManager::getCurrentRank() const {
  auto grids = _session->grids.rows();
  std::ranges::sort(grids, std::greater(), &BfGridInfo::gid);
  std::int32_t rank = 1;
  for (const auto& grid : grids) {
    for (const auto roleId : grid.pList) {
      if (roleId == the<RoleManager>().getRoleId()) return rank;
      ++rank;
    }
  }
  return rank;
}

std::int32_t ChessManager::getDangCi() { return boardGrade(the<VipManager>().getOpenWeeks()); }

std::int32_t ChessManager::getRoleSkin(std::int64_t roleId) const {
  const auto worn = _session->wornSkins.find(roleId);
  // A skin that the table doesn't know is treated like none, so the caller gets the default.
  const bool isKnown =
      worn != _session->wornSkins.end() && config<DaFuWengMoXingCfg>().find(worn->second);
  return isKnown ? worn->second : defaultSkin();
}

std::vector<CorpsBigRicherSkinInfo> ChessManager::getMonoPolySkinDate(std::int32_t tag) const {
  auto skins = _session->skins;
  std::erase_if(skins, [tag](auto& skin) {
    const auto* row = config<DaFuWengMoXingCfg>().find(skin.id);
    return !row || row->tag != tag;
  });
  // False sorts before true, so status 1 leads: skin 3 with status 1 comes before skin 1 with
  // another status.
  std::ranges::sort(skins, {}, [](auto& skin) { return std::pair(skin.status != 1, skin.id); });
  return skins;
}

const ManagerRow<ChessManager> chessManagerRow;

}  // namespace kite
