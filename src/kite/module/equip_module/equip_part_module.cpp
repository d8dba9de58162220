/*
 * Shows the window for one part of the body, with the worn piece on top and a list of alternatives
 * from bag and shop below. CommanderEquipPartModule gives listPage() three functions: rowsOf()
 * collects the rows, partRow() draws one of them, and topArea() draws the head. All of them start
 * from the part number the window was opened with and ask CommanderEquipManager for the rest. On
 * loading, the window may also start a guide.
 */
#include "kite/event/commander/commander.h"
#include "kite/event/main/guide.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/equip_module/suit_view.h"
#include "kite/module/showcase.h"
#include "kite/module/tab_ui_module.h"

namespace kite {
namespace {

using namespace engine;
using Kind = CommanderEquipManager::Kind;

NodeRef wornPiece(const ItemData& piece, const EquipTableCfg& cfg) {
  constexpr std::size_t mostLines = 6;
  // Null for a piece whose tztype has no row, that is, a piece outside any suit. Such a piece gets
  // neither the badge nor the dot, even if a better stone would fit it.
  const auto* suit = config<TaozhuangCfg>().find(cfg.tztype);
  auto icon = withDot(pieceIcon(&piece, cfg.buwei, 116),
                      suit && the<CommanderEquipManager>().isBestMagnetCanMosaic(piece));
  // The closure holds its own copy of the piece, as the reference points into data of the manager
  // that may change before the tap.
  onTap(*icon, [piece] { openPiece(piece); });
  NodeRef badge;
  if (suit)
    badge = captioned(suitBadge(*suit, 64), getLang(suit->name),
                      [id = suit->id] { open(CommanderSuitEquipTipMod{id}); });
  auto lines = pieceLines(piece);
  // Cuts the list to six lines. The minimum matters for short lists: four lines stay four, where a
  // plain resize to six would append two empty ones.
  lines.resize(std::min(lines.size(), mostLines));
  return column(
      {.gap = 12, .across = Align::Fill},
      {stack({presented(pieceQuality(piece), icon, itemThing(piece.itemId).name),
              grow(row({.padding = 16, .along = Align::End, .across = Align::Start}, {badge}))}),
       column({.gap = 4, .across = Align::Fill}, std::move(lines)),
       dialogButton("teamBattle_1026", [piece] { openPiece(piece); })});
}

NodeRef topArea(std::int32_t part) {
  const auto& manager = the<CommanderEquipManager>();
  const auto* worn = manager.getBodyEquipInfo(part);
  // Two lookups must succeed, the worn piece and its table row. If either fails, the part is drawn
  // as bare, with its empty icon and a text that names the part.
  const auto* cfg = worn ? config<EquipTableCfg>().find(worn->itemId) : nullptr;
  auto shown = cfg ? wornPiece(*worn, *cfg)
                   : presented(1, pieceIcon(nullptr, part, 116),
                               getLang("commander_10153", manager.getPartName(part)));
  return column({.gap = 10, .padding = {14, 12, 14, 0}, .across = Align::Fill, .width = 640},
                {look::panel({.padding = 16, .across = Align::Fill}, {shown},
                             look::picture::PanelKind::Brackets),
                 look::sectionHead(getLang("commander_10200"))});
}

// A row of the list: a piece of the bag, the remark that there is none, or an offer of the shop.
struct PartRow {
  // Decides which drawing partRow() picks, and with it how much of the piece is filled in: whole
  // for Piece, only the item id for Offer, and left at its defaults for Nothing.
  enum class Shows : std::uint8_t { Piece, Nothing, Offer } shows;
  ItemData piece = {};
};

// The order of the result is the order on screen: pieces of the bag, then loose offers, then suit
// offers.
std::vector<PartRow> rowsOf(std::int32_t part) {
  auto& manager = the<CommanderEquipManager>();
  std::vector<PartRow> rows;
  for (const auto& piece : manager.getBagEquipInfo(Kind::All, part))
    rows.push_back({PartRow::Shows::Piece, piece});
  // Must stand between the two loops. After the offers were added the list would no longer be
  // empty, and the remark about the bag would be lost.
  if (rows.empty()) rows.push_back({PartRow::Shows::Nothing});
  for (const auto kind : {Kind::Loose, Kind::Suit})
    for (const auto* offer : manager.getEquipShopCfg(kind))
      if (offer->buwei == part) rows.push_back({PartRow::Shows::Offer, {.itemId = offer->id}});
  return rows;
}

// Nothing is the case left over at the end, so a new kind of row needs its own test above that
// line.
NodeRef partRow(const PartRow& row) {
  if (row.shows == PartRow::Shows::Piece) return bagPieceRow(row.piece);
  if (row.shows == PartRow::Shows::Offer)
    return shopPieceRow(*config<EquipTableCfg>().find(row.piece.itemId));
  return look::listRow({grow(note(getLang("equip_noneInBag")))});
}

// One part of the body: what is worn there, and below it what could be.
class CommanderEquipPartModule final : public TabUIModule {
  // Parts count from 1 to bodyParts, and a number outside is pulled to the nearest end: 0 opens
  // part 1.
  std::int32_t part() const {
    return std::clamp(loadData<CommanderEquipPartMod>().part, 1, bodyParts);
  }

  std::vector<Tab> getTabs() override {
    setTitle(getLang("commander_10155", the<CommanderEquipManager>().getPartName(part())));
    // The functions call part() when they run, not when the tab is made, so a rebuilt page reads
    // the current data of the window.
    return {{"commander_10200",
             listPage([this] { return rowsOf(part()); }, partRow, {},
                      {.gap = 8, .padding = {14, 8}}, [this] { return topArea(part()); })}};
  }

  void registerAll() override {
    refreshOn<CmderEquipBagNotify, CmderEquipCollectRsp, BagChangeNotify, PlayerAttrNotify>();
  }

  // Loads the window first and then looks at the worn piece. The guide is dispatched only if
  // something is worn and its quality is at least 4: quality 3 or a bare part sends nothing.
  void doLoad() override {
    constexpr int stoneGuide = 16821, leastQualityForGuide = 4;
    TabUIModule::doLoad();
    const auto* worn = the<CommanderEquipManager>().getBodyEquipInfo(part());
    const auto* cfg = worn ? config<EquipTableCfg>().find(worn->itemId) : nullptr;
    if (cfg && cfg->pinzhi >= leastQualityForGuide)
      dispatchEvent(EventName::ADD_GUIDE{.id = stoneGuide, .checkComplete = true});
  }
};

const ModuleRow<CommanderEquipPartModule, CommanderEquipPartMod> partWindow;

}  // namespace
}  // namespace kite
