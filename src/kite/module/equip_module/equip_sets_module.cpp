/*
 * Defines two windows, one for the loadouts and one for the collected suits. Both are declared as
 * tables of functions at the end, which build rows from what CommanderEquipManager holds at that
 * moment. Each window asks the server for fresh data when it is opened or its tab is chosen, and
 * the answer redraws it through its refreshOn list. A button sends a request and changes nothing
 * on screen itself; the answering message does that.
 */
#include "kite/event/commander/commander.h"
#include "kite/event/troop/army.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "look/widgets/panel.h"

// Pieces that belong together: the player's loadouts, and the suits that they collect.
namespace kite {
namespace {

using namespace engine;

// Asks only when the loadout already has pieces that would be overwritten; an empty one is saved
// at once. Both ways end in the same request.
void save(std::int32_t id) {
  const auto send = [id] { the<CommanderEquipManager>().reqCmderEquipFormationSettingReq(id); };
  if (!the<CommanderEquipManager>().hasPieces(id)) return send();
  ask({.name = "EquipFangAnCell:save", .text = getLang("loadout_askSave"), .yes = send});
}

NodeRef loadoutRow(std::int32_t id) {
  const auto& manager = the<CommanderEquipManager>();
  auto rename = look::roundButton("quill-ink", [id] {
    // Looked up at the tap, so that the window for the new name starts with the latest one.
    // Without an entry it starts with an empty text.
    const auto* loadout = the<CommanderEquipManager>().getOneFananInfo(id);
    open(ArmyFangAnChangeMod{id, loadout ? loadout->value : "", ArmyFangAnChangeMod::Loadout});
  });
  rename->setName("rename" + std::to_string(id));
  // Each button has its own condition. Renaming needs an entry for this loadout, saving needs at
  // least one worn piece, and wearing needs pieces stored in the loadout.
  rename->setGray(!manager.getOneFananInfo(id));
  auto keep = look::button(getLang("loadout_save"), [id] { save(id); },
                           {.kind = look::ButtonKind::Blue, .width = 110});
  keep->setGray(manager.getWorn().empty());
  auto wear = look::button(getLang("common_equip"),
                           [id] { the<CommanderEquipManager>().reqCmderEquipFormationUseReq(id); },
                           {.width = 110});
  wear->setGray(!manager.hasPieces(id));
  // A plain label: no color codes in what the player has typed.
  const auto name = manager.loadoutName(id);
  return look::listRow(
      {rename, grow(make<Label>(name, look::fitted(name, look::bodyText(21), 240))), keep, wear});
}

NodeRef loadoutSheet(const EquipFangAnMod&) {
  Nodes rows{note(getLang("loadout_note"))};
  // Loadouts are numbered from 1. All of them get a row, also those for which the manager has no
  // entry yet, since saving is how they are filled.
  for (std::int32_t id = 1; id <= loadouts; ++id) rows.push_back(loadoutRow(id));
  return sheet(std::move(rows));
}

NodeRef tierRow(const TaozhuangCfg::Bonus& bonus, const EquipCollect& collection) {
  const auto tier = tierOf(collection, bonus.needs);
  // Copies two values out of the parameters, because the button outlives both references. The
  // number of pieces a bonus needs also serves as the tier in the request: the bonus for 4 pieces
  // sends 4 together with the suit.
  const auto activate = [tier = bonus.needs, suit = collection.suitType] {
    the<CommanderEquipManager>().reqCmderEquipActivateReq(tier, suit);
  };
  // Three states map to three looks: Active counts as done, Ready can be claimed, and whatever
  // else comes back from tierOf() shows how many pieces are needed.
  auto button = claimButton(tier == Tier::Active  ? Claim::Done
                            : tier == Tier::Ready ? Claim::Ready
                                                  : Claim::Unmet,
                            activate,
                            {.claim = getLang("prosperity_activate"),
                             .done = getLang("commander_active"),
                             .unmet = getLang("equip_lacksPieces", bonus.needs)});
  return look::listRow(
      {stack({.width = 110}, {richText(getLang("equip_forPieces", bonus.needs))}),
       grow(richText(propertyText({{bonus.property, bonus.value}}),
                     look::bodyText(19, tier == Tier::Active ? COLOR_2 : COLOR_1))),
       button},
      look::picture::RowKind::Normal, 80);
}

NodeRef suitRow(const TaozhuangCfg& suit) {
  const auto collection = the<CommanderEquipManager>().getCollectListInfo(suit.id);
  Nodes pieces;
  // Goes through all pieces of the suit, not just the collected ones, and greys those whose id is
  // not in suitList. The row thus shows what is still to be found.
  for (const auto* piece : suitPieces(suit.id)) {
    pieces.push_back(itemIcon({piece->id, 0}, 86));
    setGray(*pieces.back(), std::ranges::count(collection.suitList, piece->id) == 0);
  }
  // Comes after the loop since it needs the number of pieces. With 2 collected out of 6 the
  // heading is given 2 and 6.
  Nodes parts{look::sectionHead(getLang("equip_suitWorn", getLang(suit.name),
                                        collection.suitList.size(), pieces.size())),
              row({.gap = 10, .padding = {0, 6}}, pieces)};
  for (const auto& bonus : suit.collectshuxing) parts.push_back(tierRow(bonus, collection));
  return look::panel({.gap = 8, .padding = 16, .across = Align::Fill}, std::move(parts),
                     look::picture::PanelKind::Brackets);
}

// The manager gives pointers, while the list page works on rows held by value, so each row is
// copied here.
std::vector<TaozhuangCfg> suits() {
  std::vector<TaozhuangCfg> rows;
  for (const auto* suit : the<CommanderEquipManager>().getShopEquipSuitList())
    rows.push_back(*suit);
  return rows;
}

// Opens with what is already known and asks for the list meanwhile. The bag message is needed as
// well, because the save buttons depend on what is worn.
const auto loadoutWindow = sheetWindow<EquipFangAnMod>(
    {.title = "loadout_title",
     .content = loadoutSheet,
     .refreshOn = messages<CmderEquipFormationListRsp, CmderEquipFormationRenameRsp,
                           CmderEquipFormationSettingRsp, CmderEquipBagNotify>(),
     .opened = [](auto&) { the<CommanderEquipManager>().reqCmderEquipFormationListReq(); }});

// Rows take their own height, as a suit with more bonuses has more lines. The collection is
// requested when the tab is chosen, and its answer is the one message that redraws the window.
const auto collectionWindow = dataWindow<CommanderEquipCollectionMod>(
    {.title = "commander_10224",
     .header =
         [] { return row({.padding = {14, 16, 14, 0}}, {note(getLang("equip_collectionNote"))}); },
     .tabs = {{.label = "commander_10224",
               .page = listPage(suits, suitRow, {},
                                {.heights = ListStyle::Heights::Own, .gap = 12, .padding = 14}),
               .chosen = [] { the<CommanderEquipManager>().reqCmderEquipCollectReq(); }}},
     .refreshOn = messages<CmderEquipCollectRsp>()});

}  // namespace

}  // namespace kite
