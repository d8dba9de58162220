/*
 * Supplies the icons, names, property lines and rows that the equipment windows are put together
 * from, along with opening a piece and putting it on or off. What is drawn reflects config, player
 * level and bag at the time of the call, so callers rebuild it to show a change. Some builders
 * accept a piece without a config row and fall back to a plain result, while others dereference
 * the row and need one; currentPiece gives a piece for which it exists.
 */
#include "kite/module/equip_module/piece_view.h"

#include "kite/core/number.h"
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/list_text.h"
#include "kite/kit/things.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/step_window.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// Indexed by body part minus 1, so there must be at least bodyParts entries, in the order of the
// part numbers.
constexpr const char* partIcons[] = {"billed-cap", "kevlar-vest",    "gloves",
                                     "belt-armor", "steeltoe-boots", "pocket-watch"};

// A foreign piece gets the bare icon. For an own one the icon is wrapped with a dot and a tap that
// opens the stone window on a copy of the piece.
NodeRef hole(const ItemData& piece, std::int32_t number, float side, Whose whose) {
  auto icon = holeIcon(holeOf(piece, number), side);
  if (whose == Whose::Foreign) return icon;
  auto place = withDot(icon, the<CommanderEquipManager>().isCanMosaic(piece, number));
  place->setName("hole" + std::to_string(number));
  onTap(*place, [piece, number] { open(CommanderEquipMosaicMod{number, piece}); });
  return place;
}

InfoRow pieceRow(const ItemData& piece, const EquipTableCfg& row) {
  return {.left = pieceIcon(&piece, row.buwei, 68),
          .title = pieceName(piece),
          .text = propertyText(pieceBonuses(piece)),
          .under = requiredLevel(row.level)};
}

}  // namespace

// The higher of the raised quality and the row's counts. A piece of quality 4 raised to 5 gives 5;
// an unraised one has 0 there and stays at 4. An unknown item counts as 1.
int pieceQuality(const ItemData& piece) {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  return std::max(raisedQuality(piece), row ? row->pinzhi : 1);
}

// A null piece or an unknown item gives the grayed symbol of the body part. The part is clamped
// first, so 0 is treated as 1 and reads the first symbol.
NodeRef pieceIcon(const ItemData* piece, std::int32_t part, float side) {
  const auto* row = piece ? config<EquipTableCfg>().find(piece->itemId) : nullptr;
  if (!row) {
    auto empty = look::item(1, partIcons[std::clamp(part, 1, bodyParts) - 1], {}, side);
    setGray(*empty, true);
    return empty;
  }
  auto icon = look::item(pieceQuality(*piece), itemThing(piece->itemId).icon, {}, side);
  if (piece->diy > 0) icon->setLevel("+" + std::to_string(piece->diy));
  return column({.gap = 4}, {icon, look::stars(piece->level, row->qianghua_max, side / 6)});
}

std::string pieceName(const ItemData& piece) {
  return colored(itemThing(piece.itemId).name, getQualityColor3b(pieceQuality(piece)));
}

// Gives one line per basic property and then one per extra; the quality window relies on this
// order. The bonuses are matched by index, so next must be the same item as piece. Without a row
// the result is empty.
Nodes pieceLines(const ItemData& piece, const ItemData* next) {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  if (!row) return {};
  const auto now = pieceBonuses(piece), then = next ? pieceBonuses(*next) : now;
  Nodes lines;
  for (std::size_t at = 0; at < row->shuxing0.size(); ++at)
    lines.push_back(propertyLine(now[at].id, double(now[at].count),
                                 next ? std::optional(double(then[at].count)) : std::nullopt));
  // The extras follow the state of piece and not of next, so a preview of raising still shows them
  // locked.
  const bool hasExtras = raisedQuality(piece) != 0;
  const auto style = look::bodyText(17, hasExtras ? COLOR_5 : COLOR_7);
  for (const auto& extra : row->shengpinextrashuxing)
    lines.push_back(look::pill(
        {brassIcon(hasExtras ? "round-star" : "padlock", 20),
         grow(richText(propertyText({extra}), style)),
         hasExtras ? nullptr : richText(getLang("equip_extraLocked"), look::quietText(15))}));
  return lines;
}

NodeRef requiredLevel(std::int32_t level) {
  const bool isReached = level <= the<RoleManager>().getLevel();
  return richText(getLang("commander_10175", level),
                  look::quietText(16, isReached ? COLOR_7 : COLOR_6));
}

// Needs a piece with a config row.
NodeRef pieceHead(const ItemData& piece) {
  const auto& cfg = *config<EquipTableCfg>().find(piece.itemId);
  return row(
      {.gap = 16},
      {pieceIcon(&piece, cfg.buwei, 104),
       grow(column(
           {.gap = 4, .across = Align::Start},
           {richText(pieceName(piece), look::bodyText(24)),
            richText(the<CommanderEquipManager>().getPartName(cfg.buwei), look::bodyText(17)),
            richText(getLang("commander_10154", getLang(cfg.huoqu_method)), look::quietText(16)),
            requiredLevel(cfg.level)}))});
}

// Finds what is now at the piece's position and accepts it if it is still the same item. Its
// stars, upgrades and stones may differ from the ones passed in, which is the purpose. The pointer
// belongs to the manager, so copy the piece before keeping it.
const ItemData* currentPiece(const ItemData& piece) {
  const auto* now = the<CommanderEquipManager>().getEquipInfo(piece.pos);
  return now && now->itemId == piece.itemId && config<EquipTableCfg>().find(piece.itemId) ? now
                                                                                          : nullptr;
}

void openPiece(const ItemData& piece) {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  if (row && row->tztype != 0) return open(CommanderSuitEquipShareMod{piece});
  open(CommanderSZEquipShareMod{piece});
}

NodeRef holeIcon(std::int32_t set, float side) {
  // Values above Empty are the item id of a stone. The rest is either closed, with a solid
  // padlock, or empty, with a faint diamond.
  if (set > Empty) return look::item(itemThing(set).quality, itemThing(set).icon, {}, side);
  auto icon = look::item(1, set == Closed ? "padlock" : "cut-diamond", {}, side);
  icon->icon().setOpacity(set == Closed ? 255 : 70);
  setGray(*icon, true);
  return icon;
}

NodeRef holes(const ItemData& piece, float side, Whose whose) {
  std::vector<NodeRef> all;
  // Holes are numbered from 1, so the last number is included.
  for (std::int32_t number = 1; number <= equipHoles; ++number)
    all.push_back(hole(piece, number, side, whose));
  return row({.gap = 10}, std::move(all));
}

NodeRef bagPieceRow(const ItemData& piece) {
  const auto& row = *config<EquipTableCfg>().find(piece.itemId);
  auto wear = look::button(getLang("common_equip"), [piece] { putOnOrOff(piece); }, {.width = 120});
  wear->setGray(row.level > the<RoleManager>().getLevel());
  wear->badge().setDot(the<CommanderEquipManager>().isBetterEquipByPart(piece, row.buwei));
  InfoRow info = pieceRow(piece, row);
  info.right = wear;
  // The button puts the piece on at once, while a tap on the row opens it in full.
  info.tapped = [piece] { openPiece(piece); };
  return infoRow(std::move(info));
}

NodeRef shopPieceRow(const EquipTableCfg& row) {
  // Keeps the id and the kind instead of the row reference, as it runs on a later tap.
  const auto toBuy = [id = row.id, isLoose = row.tztype == 0] {
    isLoose ? open(CommanderEquipBuyMod{id}) : open(CommanderEquipBuySuitMod{id});
  };
  InfoRow info = pieceRow(newPiece(row.id), row);
  const auto collected = the<CommanderEquipManager>().getCollectListInfo(row.tztype).suitList;
  if (std::ranges::count(collected, row.id) > 0)
    info.title += "  " + colored(getLang("equip_collected"), COLOR_2);
  // Pieces that the shop doesn't sell, or that have no price, are listed without button or tap.
  // The test also makes front() below valid.
  if (row.shop != 1 || row.buy_cost.empty()) return infoRow(std::move(info));
  auto buy = wideButton("equip_buy", toBuy, look::ButtonKind::Yellow, 120);
  // The button has room for the first cost; the purchase sheet lists them all.
  setPrice(*buy, row.buy_cost.front());
  info.right = buy;
  info.tapped = toBuy;
  return infoRow(std::move(info));
}

std::string priceText(const Needs& price) {
  std::string text;
  for (const auto& need : price) {
    const auto name = nameInText(need.id), count = grouped(need.count);
    // Resources read as an amount, such as "300 Name", and other items as pieces, such as "Name
    // ×3".
    addToList(text,
              colored(resourceItem(need.id) ? count + " " + name : name + " ×" + count, COLOR_5));
  }
  return text;
}

void putOnOrOff(const ItemData& piece) {
  using MoveStones = CommanderEquipManager::MoveStones;
  // The answer to the question may come after the bag has changed, so the piece is looked up again
  // and nothing is sent if it isn't found.
  const auto send = [piece](MoveStones stones) {
    auto& manager = the<CommanderEquipManager>();
    if (manager.findAgain(piece)) manager.reqCmderEquipOnOffReq(piece.pos, stones);
  };
  // The question is asked only where stones could be moved; otherwise the request goes out at once
  // and leaves them. Both answers put the piece on or off and differ just in the stones.
  if (!the<CommanderEquipManager>().canTakeOverStones(piece.pos)) return send(MoveStones::No);
  ask({.name = "CommanderSuitEquipShareModule.onTakeOffBtnClick",
       .text = getLang("commander_10274"),
       .yes = [=] { send(MoveStones::Yes); },
       .no = [=] { send(MoveStones::No); },
       .yesLabel = getLang("equip_move_stones"),
       .noLabel = getLang("equip_leave_stones")});
}

}  // namespace kite
