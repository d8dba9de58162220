#include "kite/module/equip_module/piece_view.h"

#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/step_window.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

constexpr const char* partIcons[] = {"billed-cap", "kevlar-vest",    "gloves",
                                     "belt-armor", "steeltoe-boots", "pocket-watch"};

NodeRef hole(const ItemData& piece, std::int32_t number, float side, Whose whose) {
  auto icon = holeIcon(holeOf(piece, number), side);
  if (whose == Whose::Foreign) return icon;
  auto place = withDot(icon, the<CommanderEquipManager>().isCanMosaic(piece, number));
  place->setName("hole" + std::to_string(number));
  onTap(*place, [piece, number] { open(CommanderEquipMosaicMod{number, piece}); });
  return place;
}

InfoRow pieceRow(const ItemData& piece, const EquipTableCfg& row) {
  const bool isReached = row.level <= the<RoleManager>().getLevel();
  return {.left = pieceIcon(&piece, row.buwei, 68),
          .title = pieceName(piece),
          .text = propertyText(pieceBonuses(piece)),
          .under = richText(getLang("equip_fromLevel", row.level),
                            look::quietText(15, isReached ? COLOR_7 : COLOR_6))};
}

void askToBuy(std::int32_t itemId, const Needs& price) {
  ask({.name = "CommanderEquipPartModule:buy",
       .text = getLang("equip_askBuy", itemThing(itemId).name, priceText(price)),
       .yes = [itemId] { the<CommanderEquipManager>().reqCmderEquipBuyReq(itemId); }});
}

}  // namespace

int pieceQuality(const ItemData& piece) {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  return std::max(raisedQuality(piece), row ? row->pinzhi : 1);
}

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

NodeRef pieceLines(const ItemData& piece) {
  std::vector<NodeRef> lines;
  for (const auto& [property, value] : pieceBonuses(piece))
    lines.push_back(propertyLine(property, double(value)));
  return column({.gap = 4, .across = Lie::Fill}, std::move(lines));
}

NodeRef holeIcon(std::int32_t set, float side) {
  if (set > Empty) return look::item(itemThing(set).quality, itemThing(set).icon, {}, side);
  auto icon = look::item(1, set == Closed ? "padlock" : "cut-diamond", {}, side);
  icon->icon().setOpacity(set == Closed ? 255 : 70);
  setGray(*icon, true);
  return icon;
}

NodeRef holes(const ItemData& piece, float side, Whose whose) {
  std::vector<NodeRef> all;
  for (std::int32_t number = 1; number <= equipHoles; ++number)
    all.push_back(hole(piece, number, side, whose));
  return row({.gap = 10}, std::move(all));
}

NodeRef suitLines(const TaozhuangCfg& suit, const Worn& worn) {
  Nodes lines{look::sectionHead(getLang("equip_suitWorn", getLang(suit.name),
                                        suitWorn(suit.id, worn), suitPieces(suit.id).size()))};
  for (const auto& [counted, needs, bonus, isActive] : suitBonuses(suit, worn)) {
    const auto* what = counted == SuitBonus::For::Pieces ? "equip_forPieces" : "equip_forStars";
    const auto style = isActive ? look::bodyText(17, COLOR_2) : look::quietText();
    lines.push_back(look::pill(
        {grow(richText(getLang(what, needs), style)), richText(propertyText({bonus}), style)}));
  }
  return column({.gap = 4, .across = Lie::Fill}, std::move(lines));
}

NodeRef bagPieceRow(const ItemData& piece) {
  const auto& row = *config<EquipTableCfg>().find(piece.itemId);
  auto wear = look::button(getLang("equip_wear"), [piece] { putOnOrOff(piece); }, {.width = 120});
  wear->setGray(row.level > the<RoleManager>().getLevel());
  wear->badge().setDot(the<CommanderEquipManager>().isBetterEquipByPart(piece, row.buwei));
  InfoRow info = pieceRow(piece, row);
  info.right = wear;
  info.tapped = [piece] { open(CommanderSuitEquipShareMod{piece}); };
  return infoRow(std::move(info));
}

NodeRef shopPieceRow(const EquipTableCfg& row) {
  const auto price = needsOf(row.buy_cost);
  if (price.empty()) return nullptr;
  auto buy = wideButton(
      "equip_buy", [id = row.id, price] { payFor(price, [&] { askToBuy(id, price); }); },
      look::ButtonKind::Green, 120);
  setPrice(*buy, {price.front().id, price.front().count});
  InfoRow info = pieceRow(newPiece(row.id), row);
  info.right = buy;
  info.tapped = [id = row.id] {
    CommanderSuitEquipShareMod preview{newPiece(id), 1};
    for (const auto& [part, worn] : the<CommanderEquipManager>().getWorn())
      preview.bodyEquipList.push_back(worn);
    open(std::move(preview));
  };
  return infoRow(std::move(info));
}

std::string priceText(const Needs& price) {
  std::string text;
  for (const auto& need : price)
    text += (text.empty() ? "" : ", ") +
            colored(formatNumber(double(need.count)) + " " + itemThing(need.id).name, COLOR_5);
  return text;
}

void putOnOrOff(const ItemData& piece) {
  using MoveStones = CommanderEquipManager::MoveStones;
  const auto send = [piece](MoveStones stones) {
    auto& manager = the<CommanderEquipManager>();
    if (manager.findAgain(piece)) manager.reqCmderEquipOnOffReq(piece.pos, stones);
  };
  if (!the<CommanderEquipManager>().canTakeOverStones(piece.pos)) return send(MoveStones::No);
  ask({.name = "CommanderSuitEquipShareModule.onTakeOffBtnClick",
       .text = getLang("commander_10274"),
       .yes = [=] { send(MoveStones::Yes); },
       .no = [=] { send(MoveStones::No); }});
}

}  // namespace kite
