/*
 * Provides the windows for dismantling and for resetting a piece, both built by one template that
 * differs in texts, second button and data type. The sheet finds the piece again at each refresh,
 * shows what it returns, and asks before sending. Both windows send the same request, which is why
 * the template insists that the state of the piece fits the window.
 */
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"

// Dismantling and resetting a piece of the bag, and what comes back of it.
namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// The members are bare pointers that get copied into the button's function, so they must point to
// text that outlives the window; both callers pass string literals.
struct RefundTexts {
  const char *heading, *remark, *button, *alertName, *question;
};

// The server chooses between dismantling and resetting by the state of the piece, so the window
// closes as soon as the piece is not the one that it was opened for.
template <class Mod>
NodeRef refundSheet(const Mod& mod, const RefundTexts& texts, NodeRef otherButton) {
  const auto* piece = the<CommanderEquipManager>().findAgain(mod.itemData);
  const auto* cfg = piece ? config<EquipTableCfg>().find(piece->itemId) : nullptr;
  // Worn pieces are refused, and being raised must agree with the window. A raised piece in the
  // dismantling window compares true with false and gets no sheet, while in the reset window true
  // meets true and goes on.
  if (!cfg || isWorn(*piece) || isRaised(*piece) != std::is_same_v<Mod, CommanderEquipResetMod>)
    return nullptr;
  // The piece is copied, because the pointer leads into the manager's data and the bag may change
  // before the player presses or answers.
  const auto confirm = [piece = *piece, texts] {
    ask({.name = texts.alertName,
         .text = getLang(texts.question, pieceName(piece)),
         .yes =
             [piece] {
               the<CommanderEquipManager>().reqCmderEquipDecomposeReq(piece);
               closeModule<Mod>();
             },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         .price = {.count = pieceQuality(piece)},  // a better piece is asked about again
         .lock = true});
  };
  // An empty list is a valid result: a note then takes the place of the rewards and the button
  // stays usable.
  const auto returns = returnsOf(*piece);
  return sheet(
      {presented(pieceQuality(*piece), pieceIcon(piece, cfg->buwei, 116), itemThing(cfg->id).name),
       look::sectionHead(getLang(texts.heading)),
       returns.empty() ? note(getLang("commander_10188"))
                       : rewards(returns, {.columns = 5, .names = true}),
       centred(getLang(texts.remark), look::bodyText(17, COLOR_5)),
       row({.gap = 12},
           {std::move(otherButton), wideButton(texts.button, confirm, ButtonKind::Red)})});
}

NodeRef decomposeSheet(const CommanderEquipDecomposeMod& mod) {
  return refundSheet(
      mod,
      {"equip_decompose_tip", "commander_10135", "equip_decompose",
       "CommanderEquipDecomposeModule.onBtnClick", "equip_5"},
      wideButton("common_cancel", closeModule<CommanderEquipDecomposeMod>, ButtonKind::Blue));
}

// The reset sheet passes null for the second button, so it has no cancel button like the
// dismantling one.
NodeRef resetSheet(const CommanderEquipResetMod& mod) {
  return refundSheet(mod,
                     {"commander_10232", "commander_10229", "common_10010",
                      "CommanderEquipResetModule.onBtnClick", "commander_10230"},
                     nullptr);
}

// The sheet depends on the piece alone and shows no owned amounts, so the equipment message is
// enough to refresh it.
const auto decomposeWindow =
    sheetWindow<CommanderEquipDecomposeMod>({.title = "commander_10136",
                                             .content = decomposeSheet,
                                             .refreshOn = messages<CmderEquipBagNotify>()});
const auto resetWindow =
    sheetWindow<CommanderEquipResetMod>({.title = "commander_10228",
                                         .content = resetSheet,
                                         .refreshOn = messages<CmderEquipBagNotify>()});

}  // namespace
}  // namespace kite
