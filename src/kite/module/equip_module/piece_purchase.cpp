/*
 * Sells a single piece through a sheet built from the config, since the player doesn't own the
 * piece yet. The sheet previews it as newly made, adds the suit's bonuses where there is a suit,
 * and lists the costs. Pressing the button goes through payFor, whose follow-up closes the window
 * and then sends the purchase.
 */
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/equip_module/suit_view.h"
#include "kite/module/sheet_window.h"
#include "kite/module/step_window.h"
#include "kite/rule/bag/item.h"

// The pop-ups that sell one piece.
namespace kite {
namespace {

using namespace engine;

// The type of the load data is a parameter so that the purchase closes the very window it was made
// in; the content is otherwise the same for loose and suit pieces.
template <class Mod>
NodeRef buySheet(const Mod& mod) {
  const auto* cfg = config<EquipTableCfg>().find(mod.itemId);
  // Without a row or a price there is nothing to sell, and no sheet is returned.
  if (!cfg || cfg->buy_cost.empty()) return nullptr;
  const ItemData piece = newPiece(cfg->id);
  Nodes parts{pieceHead(piece), column({.gap = 4, .across = Align::Fill}, pieceLines(piece))};
  // A piece whose tztype has no suit row skips this block and is sold without suit texts.
  if (const auto* suit = config<TaozhuangCfg>().find(cfg->tztype)) {
    const auto worn = the<CommanderEquipManager>().getWorn();
    parts.insert(parts.end(), {suitHeading(*suit, worn), suitMembers(*suit, worn, 3),
                               suitTexts(suitBonusLines(*suit, worn, SuitValues::AsWorn))});
  }
  parts.push_back(note(itemThing(cfg->id).text));
  // The id and the needs are copied into the button, which is pressed long after this function has
  // returned.
  const auto buy = [id = cfg->id, needs = needsOf(cfg->buy_cost)] {
    payFor(needs, [id] {
      closeModule<Mod>();
      the<CommanderEquipManager>().reqCmderEquipBuyReq(id);
    });
  };
  parts.insert(parts.end(),
               {look::sectionHead(getLang("kit_cost")), costStrip(needsOf(cfg->buy_cost)),
                row({wideButton("commander_10194", buy)})});
  return sheet(std::move(parts));
}

// Bag and player attribute messages rebuild the sheet, so that the costs are compared with what
// the player owns at that time.
const auto buyLoose =
    sheetWindow<CommanderEquipBuyMod>({.title = "commander_10151",
                                       .content = buySheet<CommanderEquipBuyMod>,
                                       .refreshOn = messages<BagChangeNotify, PlayerAttrNotify>()},
                                      {.onLayer = ALERT_LAYER});
const auto buySuit = sheetWindow<CommanderEquipBuySuitMod>(
    {.title = "commander_10151",
     .content = buySheet<CommanderEquipBuySuitMod>,
     .refreshOn = messages<BagChangeNotify, PlayerAttrNotify>()},
    {.onLayer = ALERT_LAYER});

}  // namespace
}  // namespace kite
