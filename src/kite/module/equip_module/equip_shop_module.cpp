/*
 * Holds the shop window with its four tabs, the window with the pieces of one suit, and the sheet
 * that explains the bonuses of a suit. Data comes from config tables and CommanderEquipManager, is
 * copied into plain vectors, and is drawn row by row by the function given to listPage(). A suit
 * offer opens the window of its pieces, and that one opens the bonus sheet. Only the id of the
 * suit travels between them, so each looks up the suit again and has to cope with an unknown one.
 */
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/campaign_module/tower_pages.h"
#include "kite/module/data_window.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/equip_module/suit_view.h"
#include "kite/module/sheet_window.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/bag/item.h"

// Where pieces and suits are bought.
namespace kite {
namespace {

using namespace engine;

// Turns the pointers of the manager into rows held by value, in the same order. None of the
// pointers may be null, as each is dereferenced.
template <class Row>
std::vector<Row> copies(const std::vector<const Row*>& rows) {
  std::vector<Row> all;
  for (const auto* row : rows) all.push_back(*row);
  return all;
}

// The node at the right is optional: the bonus sheet passes null, the other two callers a button.
// The name is coloured by the quality of the suit.
NodeRef suitHead(const TaozhuangCfg& suit, std::string text, NodeRef right) {
  return row({.gap = 14},
             {suitBadge(suit, 88),
              grow(column(
                  {.gap = 4, .across = Align::Start},
                  {richText(getLang(suit.name), look::bodyText(24, getQualityColor3b(suit.pinzhi))),
                   richText(text, look::quietText(16)), requiredLevel(suit.level)})),
              std::move(right)});
}

NodeRef suitTip(const CommanderSuitEquipTipMod& mod) {
  const auto* suit = config<TaozhuangCfg>().find(mod.suitType);
  // An unknown suit gives no sheet, and neither does a suit without pieces. The second test is
  // also what allows front() to be called further down.
  if (!suit || suitPieces(suit->id).empty()) return nullptr;
  const auto worn = the<CommanderEquipManager>().getWorn();
  // The line on where the suit comes from is taken from its first piece and stands for the whole
  // suit. The bonuses show their raised values as soon as one worn piece is raised, and the plain
  // ones otherwise.
  return sheet(
      {suitHead(*suit,
                getLang("commander_10154", getLang(suitPieces(suit->id).front()->huoqu_method)),
                nullptr),
       suitBlock(*suit, worn,
                 raisedSuitPieces(suit->id, worn) > 0 ? SuitValues::Raised : SuitValues::Plain, 2),
       note(getLang(suit->wenan))});
}

NodeRef suitOffer(const TaozhuangCfg& suit) {
  Nodes pieces;
  // The count is 0 because these icons show which pieces belong to the suit, not an amount.
  for (const auto* piece : suitPieces(suit.id)) pieces.push_back(itemIcon({piece->id, 0}, 86));
  // Keeps just the id, since the row passed in is a reference that need not last until the tap.
  auto view = wideButton(
      "equip_view", [id = suit.id] { open(CommanderEquipSuitDetailMod{id}); },
      look::ButtonKind::Blue, 120);
  return look::panel(
      {.gap = 14, .padding = 16, .across = Align::Fill},
      {suitHead(suit, getLang(suit.wenan), view), row({.gap = 10}, std::move(pieces)),
       suitTexts(suitBonusLines(suit, the<CommanderEquipManager>().getWorn(), SuitValues::AsWorn))},
      look::picture::PanelKind::Brackets);
}

class CommanderEquipSuitDetailModule final : public TabUIModule {
  std::int32_t suitType() const { return loadData<CommanderEquipSuitDetailMod>().suitType; }

  std::vector<Tab> getTabs() override {
    setTitle(getLang("commander_10134"));
    // The list and its head are given as functions that read suitType() when they are called, so
    // both follow the data the window was opened with.
    return {{"commander_10134",
             listPage([this] { return copies(suitPieces(suitType())); }, shopPieceRow, {},
                      {.gap = 8, .padding = 14}, [this] { return head(); })}};
  }

  NodeRef head() const {
    const auto* suit = config<TaozhuangCfg>().find(suitType());
    // An unknown suit leaves the head out, and the test protects the uses of the pointer below.
    if (!suit) return nullptr;
    auto bonuses = wideButton(
        "equip_bonuses", [id = suit->id] { open(CommanderSuitEquipTipMod{id}); },
        look::ButtonKind::Blue, 140);
    return column({.gap = 10, .padding = {14, 14, 14, 0}, .across = Align::Fill, .width = 640},
                  {look::panel({.padding = 20, .across = Align::Fill},
                               {suitHead(*suit, getLang(suit->wenan), bonuses)},
                               look::picture::PanelKind::Brackets),
                   row({balance({GameDef::ITEM_GOLD})})});
  }

  // The head shows the balance of gold and the rows show pieces to buy, so changes of the player,
  // of the worn pieces and of the collection all need a redraw.
  void registerAll() override {
    refreshOn<CmderEquipBagNotify, CmderEquipCollectRsp, PlayerAttrNotify>();
  }
};

std::vector<TaozhuangCfg> suits() {
  return copies(the<CommanderEquipManager>().getShopEquipSuitList());
}

std::vector<EquipTableCfg> loosePieces() {
  return copies(the<CommanderEquipManager>().getEquipShopCfg(CommanderEquipManager::Kind::Loose));
}

// Copies by hand, because this table yields rows and not the pointers that copies() takes.
std::vector<EquipCailiaoCfg> exchanges() {
  std::vector<EquipCailiaoCfg> rows;
  for (const auto& row : config<EquipCailiaoCfg>()) rows.push_back(row);
  return rows;
}

NodeRef exchangeRow(const EquipCailiaoCfg& exchange) {
  // The count of the row is what the player owns of the material, not what the exchange gives. It
  // is read while the row is built, so it is right only as long as changes of the bag redraw the
  // list.
  InfoRow row = itemRow({exchange.daojuID, itemThing(exchange.daojuID).owned});
  row.right = look::button(getLang("install_exchange"),
                           [id = exchange.id] { open(MaterialExchangeMod{id}); }, {.width = 140});
  return infoRow(std::move(row));
}

const auto tipWindow =
    sheetWindow<CommanderSuitEquipTipMod>({.title = "equip_bonuses_title", .content = suitTip});
// Pairs the window class with the struct that opens it: opening CommanderEquipSuitDetailMod, as
// suitOffer() does, leads here.
const ModuleRow<CommanderEquipSuitDetailModule, CommanderEquipSuitDetailMod> suitDetail;

// The order of the tabs matters outside this window. The dialog for stones sends players to tab 4
// for materials, which is the last one here when counting from 1, so a tab put in before it would
// lead them to the wrong page.
const auto shop = dataWindow<CommanderEquipShopMod>(
    {.title = "commander_10174",
     .tabs = {{"commander_10134",
               listPage(suits, suitOffer, {},
                        {.heights = ListStyle::Heights::Own, .gap = 12, .padding = 14})},
              {"commander_10213", listPage(loosePieces, shopPieceRow)},
              {"commander_10215", expeditionShopPage},
              {"equip_material", listPage(exchanges, exchangeRow)}},
     .refreshOn = messages<BagChangeNotify, PlayerAttrNotify, CmderEquipCollectRsp>()},
    {.number = 821,
     .closeWhenOpen = {"CommanderEquipBuyMod", "CommanderEquipBuySuitMod",
                       "CommanderEquipSuitDetailMod", "MaterialExchangeMod"}});

}  // namespace
}  // namespace kite
