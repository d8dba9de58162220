/*
 * Keeps the commander's pieces and collections for this login, compares the bag with what is worn,
 * and sends the requests for stones and holes. One ranking serves both the order of the bag and
 * the test for a better piece, so the first piece of a sorted list can speak for the rest. Bonuses
 * are worked out from the current pieces whenever unit properties are summed.
 */
#include "kite/manager/commander_equip_manager.h"

#include "kite/kit/tips_word_manager.h"
#include "kite/kit/typed_text.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/bag_manager.h"
#include "kite/manager/role_manager.h"

namespace kite {
namespace {

using Rank = std::array<std::int64_t, 4>;

// What makes one piece better than another, the most important first.
Rank rankOf(const ItemData& piece) {
  // Arrays compare from the first element on, so {30, 4, 0, 0} beats {30, 3, 9, 9}: a later value
  // counts only when those before it are equal. A piece without a row gets zeros.
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  return row ? Rank{row->level, row->pinzhi, piece.level, piece.diy} : Rank{};
}

bool canWear(const EquipTableCfg& row) { return row.level <= the<RoleManager>().getLevel(); }

}  // namespace

void CommanderEquipManager::registerAll() {
  on<CmderEquipBagRsp>(merge(_session->places, &CmderEquipBagRsp::bagList));
  on<CmderEquipBagNotify>(apply(_session->places, &CmderEquipBagNotify::itemList));
  on<CmderEquipCollectRsp>(merge(_session->collections, &CmderEquipCollectRsp::collectList));
  on<CmderEquipOnOffRsp>([](auto& done) {
    // autoTrans matters only when a piece was put on; taking one off has a single text.
    const char* on = done.autoTrans == 1   ? "commander_10276"
                     : done.autoTrans == 2 ? "commander_10277"
                                           : "commander_10163";
    the<TipsWordManager>().showKey(done.opType == 1 ? on : "yuanJingFactory_18");
  });
  on<CmderEquipStrengthRsp>(ifOk(&CmderEquipStrengthRsp::result, tip("commander_10189")));
  on<CmderEquipUpgradeRsp>([](auto& tried) {
    the<TipsWordManager>().showKey(tried.result == 1 ? "equip_strength_success"
                                                     : "equip_strength_fail");
  });
  on<CmderEquipUpQualityRsp>(tip("commanderList_1030"));
  on<CmderEquipBuyRsp>(tip("commander_10179"));
  on<CmderEquipMagnetOnOffRsp>([](auto& done) {
    the<TipsWordManager>().showKey(done.opType == 1 ? "yuanJingFactory_17" : "yuanJingFactory_18");
  });
  on<CmderEquipMagnetUpgradeRsp>(tip("team_1124"));
  on<CmderEquipMagnetOpenHoleRsp>(tip("commander_10268"));
  the<UnitProperties>().add([this](PropertySum& sum) { sum.add(getBonuses()); });
}

Worn CommanderEquipManager::getWorn() const {
  Worn worn;
  for (const auto& piece : _session->places.rows())
    if (isWorn(piece)) worn[piece.pos] = piece;
  return worn;
}

CommanderEquipManager::Pieces CommanderEquipManager::getBagEquipInfo(Kind kind,
                                                                     std::int32_t part) const {
  return _session->places.view(
      [=](auto& piece) {
        const auto* row = config<EquipTableCfg>().find(piece.itemId);
        // Pieces without a row must be dropped here, because the key below uses the row without a
        // check.
        return row && !isWorn(piece) && row->buwei == part &&
               (kind == Kind::All || row->sanjian == int(kind));
      },
      [](auto& piece) {
        Rank rank = rankOf(piece);
        // The smallest key comes first, so the values are negated: a level of 30 becomes -30 and
        // goes before -20. The flag in front of the rank is false for pieces that can be worn,
        // which puts them ahead, and the place settles ties.
        for (auto& value : rank) value = -value;
        return std::tuple(!canWear(*config<EquipTableCfg>().find(piece.itemId)), rank, piece.pos);
      });
}

std::vector<const EquipTableCfg*> CommanderEquipManager::getEquipShopCfg(Kind kind) {
  // This is a copy, so moving rows about leaves the index as it was.
  auto rows = _shop[int(kind)];
  // Being stable, this keeps the order by quality and level within the rows that can be worn and
  // those that can't.
  std::stable_partition(rows.begin(), rows.end(), [](const auto* row) { return canWear(*row); });
  return rows;
}

std::string CommanderEquipManager::getPartName(std::int32_t part) const {
  const auto names = getStringSplit(getLang("commander_10156"), "|");
  // Parts count from 1, so part 2 reads names[1]; a number outside the list gives an empty name.
  return part >= 1 && part <= int(names.size()) ? names[std::size_t(part) - 1] : "";
}

bool CommanderEquipManager::isBetterEquipByPart(const ItemData& piece, std::int32_t part) const {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  // A piece above the player's level is not better, however high it ranks.
  if (!row || !canWear(*row)) return false;
  const auto* worn = getBodyEquipInfo(part);
  // An empty place is improved by any piece that can be worn; an equal rank is no improvement. The
  // piece's own part isn't compared with the given one, so the caller has to pass a matching pair.
  return !worn || rankOf(piece) > rankOf(*worn);
}

bool CommanderEquipManager::isBetterEquipOfBagByPart(std::int32_t part) const {
  const auto pieces = getBagEquipInfo(Kind::All, part);
  // The front is enough: it is the best piece that can be worn, and if it can't be worn, none of
  // the others can.
  if (!pieces.empty() && isBetterEquipByPart(pieces.front(), part)) return true;
  const auto* worn = getBodyEquipInfo(part);
  const auto* row = worn ? config<EquipTableCfg>().find(worn->itemId) : nullptr;
  // Without a better piece, a worn one of the Suit kind still counts when one of its holes could
  // get a better stone.
  return row && row->sanjian == int(Kind::Suit) && isBestMagnetCanMosaic(*worn);
}

bool CommanderEquipManager::isBetterEquipOfAllPart() const {
  for (std::int32_t part = 1; part <= bodyParts; ++part)
    if (isBetterEquipOfBagByPart(part)) return true;
  return false;
}

CommanderEquipManager::Pieces CommanderEquipManager::getMagnetListByBag(std::int32_t part,
                                                                        std::int32_t hole) const {
  auto stones = the<BagManager>().getMagnetList();
  // Only fitting stones reach the sort, which reads their rows without a check.
  std::erase_if(stones, [=](auto& stone) { return !stoneFits(stone.itemId, part, hole); });
  std::stable_sort(stones.begin(), stones.end(), [](auto& a, auto& b) {
    const auto rows = config<EquipStoneCfg>();
    return rows.find(a.itemId)->SortID > rows.find(b.itemId)->SortID;
  });
  return stones;
}

bool CommanderEquipManager::isCanMosaic(const ItemData& piece, std::int32_t hole) const {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  const auto set = holeOf(piece, hole);
  if (!row || set == Closed) return false;
  const auto* held = config<EquipStoneCfg>().find(set);
  const auto stones = getMagnetListByBag(row->buwei, hole);
  return std::any_of(stones.begin(), stones.end(), [&](auto& stone) {
    // An open hole without a stone takes any that fits. Otherwise the level must be higher:
    // against a held stone of level 3, another 3 is refused and a 4 accepted.
    return !held || config<EquipStoneCfg>().find(stone.itemId)->Level > held->Level;
  });
}

bool CommanderEquipManager::isBestMagnetCanMosaic(const ItemData& piece) const {
  for (std::int32_t hole = 1; hole <= equipHoles; ++hole)
    if (isCanMosaic(piece, hole)) return true;
  return false;
}

void CommanderEquipManager::reqSetStone(const ItemData& piece, std::int32_t hole,
                                        std::int32_t stone) {
  // Setting and taking out share one message: 1 puts the stone in, 2 takes it out.
  requestOnce<CmderEquipMagnetOnOffRsp>(
      CmderEquipMagnetOnOffReq{piece.pos, piece.itemId, 1, hole, stone});
}

void CommanderEquipManager::reqTakeStone(const ItemData& piece, std::int32_t hole) {
  // The stone to take out is read from the hole, so the caller needn't know it.
  requestOnce<CmderEquipMagnetOnOffRsp>(
      CmderEquipMagnetOnOffReq{piece.pos, piece.itemId, 2, hole, holeOf(piece, hole)});
}

void CommanderEquipManager::reqRaiseStone(const ItemData& piece, std::int32_t hole) {
  requestOnce<CmderEquipMagnetUpgradeRsp>(
      CmderEquipMagnetUpgradeReq{piece.pos, piece.itemId, hole});
}

void CommanderEquipManager::reqOpenHole(const ItemData& piece, std::int32_t hole) {
  requestOnce<CmderEquipMagnetOpenHoleRsp>(
      CmderEquipMagnetOpenHoleReq{piece.pos, piece.itemId, hole});
}

}  // namespace kite
