/*
 * Mirrors the player's warships, building queues and logs for the session, and answers which
 * warships fit a slot, combine with others or can be broken up. A warship is known by its place,
 * the pair of carrier and index with the depot as carrier 0, so one that moves gets a new key.
 * Requests leave the lists alone; the handlers set up in registerAll change them when the answers
 * come. Whether a carrier is away is asked of ShipManager, and each change of the queues ends by
 * sending out the number of finished ones.
 */
#include "kite/manager/ship/battle_ship_manager.h"

#include "kite/core/find.h"
#include "kite/event/event_name.h"
#include "kite/event/ship/ship.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/ship/ship_manager.h"

namespace kite {
namespace {

// These values are compared with the state in the server's queue records, so their order must
// stay: Free is 0, Running 1 and Finished 2.
enum State : std::int32_t { Free, Running, Finished };

// A kind without a table row gets an empty one, so callers need no null check. Its lists by level
// are empty, which makes lookups by level find nothing. It is static because a reference to it is
// returned.
const ZhanjianCfg& rowOf(const WarShipInfo& ship) {
  static const ZhanjianCfg none;
  const auto* row = BattleShipManager::getZhanJianCfg(ship.id);
  return row ? *row : none;
}

// An index without a carrier counts as not away. The search for combinations relies on this to
// keep what lies in the depot.
bool isAway(std::int32_t shipIndex) {
  const auto* ship = the<ShipManager>().getShipDataByIndex(shipIndex);
  return ship && ship->status == 1;
}

// Tuples compare in ascending order, so what should be high is negated: quality 4 at level 1 comes
// before quality 3 at level 9. Marked warships come after all others, whatever their quality. The
// place at the end settles equals, which makes the order definite.
auto byWorth(const WarShipInfo& ship) {
  return std::tuple(ship.isSame.value, -rowOf(ship).pinzhi, -ship.lv, -ship.id, ship.shipIdx,
                    ship.index);
}

}  // namespace

void BattleShipManager::registerAll() {
  on<ShipFleetInfoRsp>([this](auto& fleet) {
    // refill swaps out the warships of all carriers at once, so an answer about a single carrier
    // must not reach it.
    if (fleet.shipIdx == 0) refill(Where::Carriers, fleet.warShipList);
  });
  on<ShipFleetDepotInfoRsp>([this](auto& held) { refill(Where::Depot, held.warShipList); });
  on<ShipFleetWarShipNotify>([this](auto& change) {
    // The deletions come first: when a place is emptied and filled again in one change, the other
    // order would erase the newcomer.
    for (const auto& ship : change.delWarShipList) _session->ships.erase(placeOf(ship));
    _session->ships.merge(change.warShipList);
  });
  on<ShipDismantleRsp>([this](auto& gone) {
    // The loop runs over a copy, so erasing from the list does not disturb it. ShipManager removes
    // the carrier itself on the same answer.
    for (const auto& ship : getShipIndexInfos(gone.index)) _session->ships.erase(placeOf(ship));
  });
  on<ShipFleetUsedWarShipRsp>(
      [](auto& used) { showTip(used.opType == 1 ? "ship_equip_success" : "ship_154"); });
  on<ShipFleetQuickTakeOffRsp>(
      [](auto& taken) { showTip(taken.opType == 0 ? "ship_175" : "ship_176"); });
  on<ShipFleetUseFormulaRsp>(tip("ship_181"));
  on<ShipFleetWarShipDecomposeRsp>(tip("commander_10164"));
  on<ShipFleetWarShipUpgradeRsp>([](auto& raised) {
    open(BattleShipUpgradeSuccessMod{{.id = raised.id, .lv = raised.level}});
  });

  // Listed after the handlers that store the queues, because it counts what they have stored.
  const auto tell = [this] { tellFinished(); };
  on<ShipFleetWarShipQueueRsp>(replace(_session->queues, &ShipFleetWarShipQueueRsp::warShipPrdList),
                               tell);
  on<ShipFleetWarShipProduceRsp>(tip("ship_169"));
  on<ShipFleetWarShipSpeedRsp>(patch(_session->queues, &ShipFleetWarShipSpeedRsp::idx,
                                     [](auto& queue, auto& answer) {
                                       // The queue is finished here at once, without asking for
                                       // the whole list again.
                                       queue.state = Finished;
                                       queue.timeSecs = answer.timeSecs;
                                     }),
                               tip("ship_174"), tell);
  on<ShipFleetWarShipFinishRsp>(
      patch(_session->queues, &ShipFleetWarShipFinishRsp::idx,
            [](auto& queue, auto& answer) {
              // Once the warship is collected the queue is free, so it no longer counts as
              // finished.
              queue.state = Free;
              queue.warShipCfgId = answer.warShipCfgId;
            }),
      [](auto& answer) { open(BattleShipCreateSuccessMod{answer.warShipCfgId}); }, tell);
  on<ShipFleetOwnIdRsp>(
      [this](auto& own) { _session->ownIds = {own.idList.begin(), own.idList.end()}; });
  // An answer replaces the log of its own category and leaves the others as they are.
  on<ShipFleetPrdLogRsp>([this](auto& log) { _session->logs[log.cate] = log.logList; });
  askAt(When::Entry, ShipFleetDepotInfoReq{});
}

// An answer covers one side only, the depot or the carriers. The warships of the other side are
// kept and the new ones added to them; replacing the whole list with the answer would lose that
// other side.
void BattleShipManager::refill(Where where, const WarShips& ships) {
  auto kept = _session->ships.view(
      [=](auto& ship) { return (ship.shipIdx == depot) != (where == Where::Depot); });
  kept.insert(kept.end(), ships.begin(), ships.end());
  _session->ships.replace(std::move(kept));
}

// A count of 0 is sent as well, so that the mark can go away again.
void BattleShipManager::tellFinished() {
  dispatchEvent(
      EventName::TAB_MODULE_SET_UNREAD{typeName<BattleShipDetailMod>(), 2, finishedQueues()});
}

const ZhanjianCfg* BattleShipManager::getZhanJianCfg(std::int32_t id) {
  return config<ZhanjianCfg>().find(id);
}

std::vector<const ZhanjianCfg*> BattleShipManager::getCaiWeiCfg(std::int32_t slotType) {
  std::vector<const ZhanjianCfg*> kinds;
  for (const auto& row : config<ZhanjianCfg>())
    if (row.caowei == slotType) kinds.push_back(&row);
  return kinds;
}

std::vector<const ZhanjianCfg*> BattleShipManager::getTuJianListByType(std::int32_t type) {
  std::vector<const ZhanjianCfg*> kinds;
  // Inserting at the front turns the table's order round. The highest id comes first as long as
  // the rows run by rising id.
  for (const auto& row : config<ZhanjianCfg>())
    if (row.type == type) kinds.insert(kinds.begin(), &row);
  return kinds;
}

WarShips BattleShipManager::getShipIndexInfos(std::int32_t shipIndex) const {
  return _session->ships.view([=](auto& ship) { return ship.shipIdx == shipIndex; });
}

WarShips BattleShipManager::getStoreListByType(std::int32_t type) const {
  return _session->ships.view(
      [=](auto& ship) { return ship.shipIdx == depot && (type == 0 || rowOf(ship).type == type); },
      byWorth);
}

WarShips BattleShipManager::getBattleShipListByType(std::int32_t type) const {
  return _session->ships.view([=](auto& ship) { return type == 0 || rowOf(ship).type == type; },
                              byWorth);
}

WarShips BattleShipManager::getBattleShipInfoBySlotType(std::int32_t slotType,
                                                        std::int32_t shipIndex,
                                                        const WarShipInfo* now) const {
  // Marks what the carrier has one like already, except for the kind of `now`, which makes room.
  // If the carrier holds kinds 7 and 9 and `now` is the 7, another 7 stays unmarked, another 9 is
  // marked and put last, and an 8 is unmarked.
  const auto mounted = getShipIndexInfos(shipIndex);
  auto fitting = _session->ships.view(
      [=](auto& ship) { return ship.shipIdx != shipIndex && rowOf(ship).caowei == slotType; });
  for (auto& ship : fitting) {
    ship.isSame = (!now || now->id != ship.id) &&
                  std::any_of(mounted.begin(), mounted.end(),
                              [&](auto& other) { return other.id == ship.id; });
  }
  // Sorting has to wait for the marks, because byWorth looks at them first. That is why the view
  // above is taken without an order.
  std::sort(fitting.begin(), fitting.end(),
            [](auto& a, auto& b) { return byWorth(a) < byWorth(b); });
  return fitting;
}

int BattleShipManager::getWarehouseShipCountByShipInfo(const WarShipInfo& ship) const {
  // The list has an entry for each level that can still be raised. With five entries, level 4 is
  // the last that counts and level 5 gives 0, as does a kind without a row.
  if (std::size_t(ship.lv) >= rowOf(ship).lvluprate.size()) return 0;
  return int(_session->ships
                 .view([&](auto& other) {
                   // The warship asked about may lie in the depot itself and must not count as its
                   // own spare.
                   return other.shipIdx == depot && other.id == ship.id && other.lv == ship.lv &&
                          placeOf(other) != placeOf(ship);
                 })
                 .size());
}

std::vector<ItemCount> BattleShipManager::getDecomposeData(
    const std::vector<std::int32_t>& colorList, const std::vector<std::int32_t>& typeList) const {
  // Entries are strung together, not added up: two warships that each leave 10 of an item give two
  // entries of 10. Both lists must name the warship's value; type 0 does not stand for all here.
  std::vector<ItemCount> left;
  for (const auto& ship : getStoreListByType(0)) {
    const auto& row = rowOf(ship);
    if (contains(colorList, row.pinzhi) && contains(typeList, row.type))
      left.insert(left.end(), row.fenjie.begin(), row.fenjie.end());
  }
  return left;
}

Combination BattleShipManager::getCombinateIsActivity1(const std::vector<std::int32_t>& ids,
                                                       std::int32_t shipIndex) const {
  // The carrier's own warships take part even while it is away; those of other carriers only if
  // these are not. The order is its own first, then the depot, whose index is 0, then the other
  // carriers by index.
  const auto atHand = _session->ships.view(
      [=](auto& ship) { return ship.shipIdx == shipIndex || !isAway(ship.shipIdx); },
      [=](auto& ship) { return std::pair(ship.shipIdx != shipIndex, ship.shipIdx); });
  return getCombinateIsActivity(ids, atHand, Choose::HighestLevel);
}

std::vector<std::int32_t> BattleShipManager::getSkillActivityList(std::int32_t shipIndex) const {
  std::vector<std::int32_t> skills;
  for (const auto& ship : getShipIndexInfos(shipIndex)) {
    const auto& byLevel = rowOf(ship).skill;
    // The level is used directly as an index from 0, so level 2 reads the third entry. A level
    // beyond the list adds no skill.
    if (std::size_t(ship.lv) < byLevel.size()) skills.push_back(byLevel[std::size_t(ship.lv)]);
  }
  return skills;
}

int BattleShipManager::finishedQueues() const {
  // Only queues up to the configured number count: with a value of 3, finished queues 2 and 4 give
  // 1. Without the setting the result is 0.
  const auto* places = config<CommonCfg>().find("zhanjianbuild");
  return int(_session->queues
                 .view([&](auto& queue) {
                   return queue.state == Finished && places && queue.idx <= places->value;
                 })
                 .size());
}

std::vector<WarShipLog> BattleShipManager::getBattleShipLogList(std::int32_t category) const {
  const auto found = _session->logs.find(category);
  if (found == _session->logs.end()) return {};
  // A copy is sorted, so the stored log keeps its order. Entries of the same second stay as they
  // came.
  auto log = found->second;
  std::stable_sort(log.begin(), log.end(), [](auto& a, auto& b) { return a.secs > b.secs; });
  return log;
}

bool BattleShipManager::getIsShipFighting(std::int32_t shipIndex) const {
  // The tip appears only when the answer is yes, so a caller that gets true need not explain
  // itself.
  if (!isAway(shipIndex)) return false;
  showTip("ship_152");
  return true;
}

bool BattleShipManager::isOpen() const {
  constexpr std::int32_t guide = 38001;
  // Japan opens this at level 38 or after the guide, other editions at level 65 alone. Level 40 is
  // thus enough in Japan and too low elsewhere.
  const bool japan = isJapan();
  const int level = japan ? 38 : 65;
  if (the<RoleManager>().getLevel() >= level) return true;
  if (japan && the<GuideManager>().isGuideComplete(guide)) return true;
  showTip("army_49", level);
  return false;
}

// The 1 is the operation that the answer's tip recognises as mounting, and the last two values
// name the place the warship comes from. Mounting and taking off share the answer type and the
// key, which is the carrier.
void BattleShipManager::mount(const WarShipInfo& ship, std::int32_t shipIndex, std::int32_t slot) {
  requestOnce<ShipFleetUsedWarShipRsp>(
      ShipFleetUsedWarShipReq{slot, shipIndex, 1, ship.shipIdx, ship.index}, shipIndex);
}
void BattleShipManager::takeOff(std::int32_t shipIndex, std::int32_t slot) {
  // Only the slot is named; the operation and the place of origin keep their defaults.
  requestOnce<ShipFleetUsedWarShipRsp>(ShipFleetUsedWarShipReq{.idx = slot, .shipIdx = shipIndex},
                                       shipIndex);
}
void BattleShipManager::reqShipFleetQuickTakeOffReq(std::int32_t shipIndex, AllSlots what) {
  requestOnce<ShipFleetQuickTakeOffRsp>(ShipFleetQuickTakeOffReq{shipIndex, std::int32_t(what)},
                                        shipIndex);
}
void BattleShipManager::reqShipFleetWarShipProduceReq(const ShipFleetWarShipProduceReq& order) {
  // The key is the queue, so orders for different queues are told apart.
  requestOnce<ShipFleetWarShipProduceRsp>(order, order.prdIdx);
}
void BattleShipManager::reqShipFleetWarShipSpeedReq(std::int32_t queue) {
  requestOnce<ShipFleetWarShipSpeedRsp>(ShipFleetWarShipSpeedReq{queue}, queue);
}
void BattleShipManager::reqShipFleetWarShipFinishReq(std::int32_t queue) {
  requestOnce<ShipFleetWarShipFinishRsp>(ShipFleetWarShipFinishReq{queue}, queue);
}
void BattleShipManager::reqShipFleetWarShipDecomposeReq(std::int32_t idx,
                                                        std::vector<std::int32_t> colorList,
                                                        std::vector<std::int32_t> typeList) {
  requestOnce<ShipFleetWarShipDecomposeRsp>(
      ShipFleetWarShipDecomposeReq{idx, std::move(colorList), std::move(typeList)});
}
// The warship is named by its place, not its id, so the record must be current: one copied before
// a move points to the old place.
void BattleShipManager::reqShipFleetWarShipUpgradeReq(const WarShipInfo& ship, Levels levels) {
  requestOnce<ShipFleetWarShipUpgradeRsp>(
      ShipFleetWarShipUpgradeReq{ship.index, ship.shipIdx, levels == Levels::All});
}
void BattleShipManager::reqShipFleetUseFormulaReq(std::int32_t shipIndex,
                                                  std::vector<WarShipShift> locShifts) {
  requestOnce<ShipFleetUseFormulaRsp>(
      ShipFleetUseFormulaReq{.shipIdx = shipIndex, .locShifts = std::move(locShifts)}, shipIndex);
}

const ManagerRow<BattleShipManager> battleShipManagerRow;

}  // namespace kite
