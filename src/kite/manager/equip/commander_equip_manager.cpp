/*
 * Keeps the commander's equipment as the server reports it and answers questions about it. Worn
 * pieces, bag pieces and materials share one table, places, and are told apart by isWorn and by
 * whether the equipment table knows the item. Most answers to requests only show a tip; the pieces
 * themselves change through the bag messages. Comparisons rest on rankOf, and the checks for
 * something better build on each other from a single piece up to all body parts. Suit collections
 * and loadouts are held beside the pieces.
 */
#include "kite/manager/equip/commander_equip_manager.h"

#include "kite/kit/edition.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/typed_text.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {
namespace {

using Rank = std::array<std::int64_t, 4>;

// What makes one piece better than another, the most important first.
Rank rankOf(const ItemData& piece) {
  // Arrays compare from the first value on, so a piece of level 60 beats one of level 50 whatever
  // the other values are. An item without a row ranks as all zeros.
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  return row ? Rank{row->level, row->pinzhi, piece.level, piece.diy} : Rank{};
}

bool canWear(const auto& row) { return row.level <= the<RoleManager>().getLevel(); }

}  // namespace

void CommanderEquipManager::registerAll() {
  on<CmderEquipBagRsp>(merge(_session->places, &CmderEquipBagRsp::bagList));
  on<CmderEquipBagNotify>(
      gaining(apply(_session->places, &CmderEquipBagNotify::itemList), _session->places));
  on<CmderEquipCollectRsp>(merge(_session->collections, &CmderEquipCollectRsp::collectList));
  on<CmderEquipOnOffRsp>([](auto& done) {
    // autoTrans matters only when a piece was put on (opType 1); taking one off has a single tip.
    const char* on = done.autoTrans == 1   ? "commander_10276"
                     : done.autoTrans == 2 ? "commander_10277"
                                           : "commander_10163";
    showTip(done.opType == 1 ? on : "yuanJingFactory_18");
  });
  on<CmderEquipStrengthRsp>(ifOk(&CmderEquipStrengthRsp::result, tip("commander_10189")));
  on<CmderEquipUpgradeRsp>([](auto& tried) {
    showTip(tried.result == 1 ? "equip_strength_success" : "equip_strength_fail");
  });
  on<CmderEquipUpQualityRsp>(tip("commanderList_1030"));
  on<CmderEquipBuyRsp>(tip("commander_10179"));
  on<CmderEquipExchangeRsp>(tip("commander_10179"));
  on<CmderEquipDecomposeRsp>(
      [](auto& done) { showTip(done.type == 0 ? "commander_10164" : "install_person_reset"); });
  on<CmderEquipActivateRsp>(tip("commander_10227"));
  on<CmderEquipCollNotify>(set(_session->tiersReady, &CmderEquipCollNotify::count));
  on<CmderEquipMagnetOnOffRsp>(
      [](auto& done) { showTip(done.opType == 1 ? "yuanJingFactory_17" : "yuanJingFactory_18"); });
  on<CmderEquipMagnetUpgradeRsp>(tip("team_1124"));
  on<CmderEquipMagnetOpenHoleRsp>(tip("commander_10268"));
  // A function is registered and not a value, so the bonuses are worked out from the current
  // pieces whenever it is called.
  the<UnitProperties>().add([this](PropertySum& sum) { sum.add(getBonuses()); });
  registerLoadouts();
}

void CommanderEquipManager::registerLoadouts() {
  on<CmderEquipFormationListRsp>(
      merge(_session->loadouts, &CmderEquipFormationListRsp::formationList), [this](auto& list) {
        // The list of empty loadouts is replaced as a whole, while the loadouts themselves are
        // merged by id.
        _session->emptyLoadouts = list.emptyList;
        // A loadout without a name keeps the number that it was shown with when it was equipped.
        if (!list.curFormationName.empty()) *_curLoadout = list.curFormationName;
      });
  on<CmderEquipFormationSettingRsp>(
      [this](auto& saved) {
        // Saving to a number not seen before enters it without a name, which loadoutName then
        // shows as a numbered one. A known loadout keeps its name. Either way it now has pieces,
        // so it leaves the empty list.
        if (!getOneFananInfo(saved.id)) _session->loadouts.merge({{saved.id, ""}});
        std::erase(_session->emptyLoadouts, saved.id);
      },
      tip("common_10062"));
  on<CmderEquipFormationRenameRsp>([this](auto& named) {
    _session->loadouts.merge({{named.id, named.name}});
    reqCmderEquipFormationListReq();  // names the loadout in use, which may be this one
  });
  on<CmderEquipFormationUseRsp>([this](auto& used) {
    *_curLoadout = loadoutName(used.id);
    used.dismantled > 0 ? showTip("loadout_lacks", used.dismantled) : showTip("commander_10166");
  });
}

// An unknown id has no pieces, just like one that the server listed as empty.
bool CommanderEquipManager::hasPieces(std::int32_t id) const {
  return getOneFananInfo(id) && std::ranges::count(_session->emptyLoadouts, id) == 0;
}

std::string CommanderEquipManager::loadoutName(std::int32_t id) const {
  const auto* loadout = getOneFananInfo(id);
  if (loadout && !loadout->value.empty()) return loadout->value;
  return getLang("equip_numbered", getLang("commander_10160"), id);
}

// A suit the server hasn't mentioned gives a fresh entry with only its number set, so callers
// needn't handle a missing one.
EquipCollect CommanderEquipManager::getCollectListInfo(std::int32_t suit) const {
  const auto* known = _session->collections.find(suit);
  return known ? *known : EquipCollect{suit};
}

// A place may hold another piece by the time the player acts. The piece now at that place must
// match in item, level, diy, raised quality and stones; otherwise the result is nullptr.
const ItemData* CommanderEquipManager::findAgain(const ItemData& piece) const {
  const auto worth = [](const ItemData& of) {
    return std::tuple(of.itemId, of.level, of.diy, raisedQuality(of), of.extList2);
  };
  const auto* now = getEquipInfo(piece.pos);
  return now && worth(*now) == worth(piece) ? now : nullptr;
}

// The direction follows from where the piece is now: 2 takes a worn one off, 1 puts another on. An
// empty place sends nothing.
void CommanderEquipManager::reqCmderEquipOnOffReq(std::int32_t pos, MoveStones autoTrans) {
  if (const auto* piece = getEquipInfo(pos))
    requestOnce<CmderEquipOnOffRsp>(
        CmderEquipOnOffReq{pos, isWorn(*piece) ? 2 : 1, autoTrans == MoveStones::Yes});
}

// True only if this piece has no stones and the one worn on the same body part has some. For a
// piece that is itself worn both tests look at the same stones, so the result is false.
bool CommanderEquipManager::canTakeOverStones(std::int32_t pos) const {
  const auto hasStones = [](const ItemData* piece) {
    return piece && std::ranges::any_of(piece->extList2, [](auto set) { return set > Empty; });
  };
  const auto* piece = getEquipInfo(pos);
  const auto* row = piece ? config<EquipTableCfg>().find(piece->itemId) : nullptr;
  return row && !hasStones(piece) && hasStones(getBodyEquipInfo(row->buwei));
}

// The request names only the place, so the piece is looked up again first. Without that, another
// piece that has since moved there would be taken apart.
void CommanderEquipManager::reqCmderEquipDecomposeReq(const ItemData& piece) {
  if (findAgain(piece)) requestOnce<CmderEquipDecomposeRsp>(CmderEquipDecomposeReq{piece.pos});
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
        // Kind::All skips the test of sanjian; any other kind must equal it.
        const auto* row = config<EquipTableCfg>().find(piece.itemId);
        return row && !isWorn(piece) && row->buwei == part &&
               (kind == Kind::All || row->sanjian == int(kind));
      },
      [](auto& piece) {
        // Keys sort ascending, so the rank is negated to put the best first. Pieces the player can
        // wear come before the rest, because false sorts before true: at level 30, a level 20
        // piece precedes a level 40 one. The place settles ties. The table row is read unchecked
        // here, relying on the filter above.
        Rank rank = rankOf(piece);
        for (auto& value : rank) value = -value;
        return std::tuple(!canWear(*config<EquipTableCfg>().find(piece.itemId)), rank, piece.pos);
      });
}

// Whatever is not worn and has no row in the equipment table counts as material; the highest
// quality comes first.
CommanderEquipManager::Pieces CommanderEquipManager::getBagMaterialInfo() const {
  return _session->places.view(
      [](auto& entry) { return !isWorn(entry) && !config<EquipTableCfg>().find(entry.itemId); },
      [](auto& entry) { return -itemThing(entry.itemId).quality; });
}

std::int64_t CommanderEquipManager::getBagMaterialCount(std::int32_t itemId) const {
  for (const auto& material : getBagMaterialInfo())
    if (material.itemId == itemId) return material.count;
  return 0;
}

// Either BagManager or a single material entry must cover the count by itself: 6 in each are not
// enough for 10.
bool CommanderEquipManager::isEnoughMaterial(std::int32_t itemId, std::int64_t count) const {
  return the<BagManager>().getBaseItemAmount(itemId) >= count ||
         std::ranges::any_of(getBagMaterialInfo(), [=](const auto& material) {
           return material.itemId == itemId && material.count >= count;
         });
}

// mayRaiseQuality has to be asked first, as the table row is read without a check after it.
// Nothing missing from the cost then means the piece can be raised.
bool CommanderEquipManager::isCanUpgradeQuality(const ItemData& piece) {
  return mayRaiseQuality(piece) &&
         missing(needsOf(config<EquipTableCfg>().find(piece.itemId)->shengpin_cost1), ownedAmount)
             .empty();
}

// All names sit in one text, split at the bars; part 1 is the first. A number outside the list
// gives an empty name.
std::string CommanderEquipManager::getPartName(std::int32_t part) const {
  const auto names = getStringSplit(getLang("commander_10156"), "|");
  return part >= 1 && part <= int(names.size()) ? names[std::size_t(part) - 1] : "";
}

// A piece above the player's level is never better. On an empty body part any wearable piece is;
// otherwise it must rank strictly higher, so an equal one doesn't count.
bool CommanderEquipManager::isBetterEquipByPart(const ItemData& piece, std::int32_t part) const {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  if (!row || !canWear(*row)) return false;
  const auto* worn = getBodyEquipInfo(part);
  return !worn || rankOf(piece) > rankOf(*worn);
}

// Looking at the first piece is enough, since getBagEquipInfo puts the best wearable one in front.
// If that one can't be worn, none can.
bool CommanderEquipManager::isBetterEquipByEquipType(Kind kind, std::int32_t part) const {
  const auto pieces = getBagEquipInfo(kind, part);
  return !pieces.empty() && isBetterEquipByPart(pieces.front(), part);
}

// With no better piece in the bag, a worn one of the Suit kind still counts when
// isBestMagnetCanMosaic says so.
bool CommanderEquipManager::isBetterEquipOfBagByPart(std::int32_t part) const {
  if (isBetterEquipByEquipType(Kind::All, part)) return true;
  const auto* worn = getBodyEquipInfo(part);
  const auto* row = worn ? config<EquipTableCfg>().find(worn->itemId) : nullptr;
  return row && row->sanjian == int(Kind::Suit) && isBestMagnetCanMosaic(*worn);
}

std::int32_t CommanderEquipManager::getFirstLevel() { return isFantiGloal() ? 15 : 30; }

// A non-zero getCollectActivityNum settles it before any body part is searched.
bool CommanderEquipManager::isBetterEquipOfAllPart() const {
  if (getCollectActivityNum() != 0) return true;
  for (std::int32_t part = 1; part <= bodyParts; ++part)
    if (isBetterEquipOfBagByPart(part)) return true;
  return false;
}

const ManagerRow<CommanderEquipManager> commanderEquipManagerRow;

}  // namespace kite
