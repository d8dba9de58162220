/*
 * Shows a dialog for one hole of one piece: the state of the hole with its buttons on top, and
 * below it the stones of the bag that fit. The window is opened with a copy of the piece and a
 * hole number, and looks the piece up again whenever it needs its present state. initUI() builds
 * the frame around _top and _stones, and doRefresh() then fills these two, or closes the window
 * when the piece is gone. The buttons send their requests through CommanderEquipManager, and the
 * messages named in registerAll() bring the result back as a refresh.
 */
#include "engine/list.h"
#include "kite/event/commander/commander.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/dialog_module.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/step_window.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

// The stone in one hole of a piece, and those of the bag that fit there.
class CommanderEquipMosaicModule final : public DialogModule {
 public:
  CommanderEquipMosaicModule() { setTitle(getLang("commander_10261")); }

 private:
  void registerAll() override { refreshOn<CmderEquipBagNotify, BagChangeNotify>(); }
  void outsideClick() override { close(); }

  // Holes count from 1. An index outside the range is pulled to the nearest end, so 0 becomes 1,
  // and code that subtracts 1 to index a list can't go below zero.
  std::int32_t hole() const {
    return std::clamp(loadData<CommanderEquipMosaicMod>().index, 1, equipHoles);
  }
  // As it is now; nothing when another piece lies in its place.
  const ItemData* piece() const {
    // The copy handed over at opening only tells where to look and which item id to expect. A
    // different item now at that position gives null, so callers must test the result before use.
    const auto& shown = loadData<CommanderEquipMosaicMod>().itemData;
    const auto* now = the<CommanderEquipManager>().getEquipInfo(shown.pos);
    return now && now->itemId == shown.itemId ? now : nullptr;
  }

  NodeRef initUI() override {
    _stones->setPlaceholder(noStones());
    // One text holds the names of the holes, split at "|", in the order of the holes: hole 1 reads
    // names[0]. If the text has fewer names than there are holes, the name stays empty instead of
    // reading past the end.
    const auto names = getStringSplit(getLang("commander_10272"), "|");
    const auto at = std::size_t(hole()) - 1;
    return sheet({_top, look::sectionHead(getLang("commander_10263")),
                  column({.across = Align::Fill, .height = 310}, {grow(_stones)}),
                  row({.gap = 10}, {richText(getLang("commander_10273", hole(),
                                                     at < names.size() ? names[at] : "")),
                                    helpButton("CommanderEquipPanel:onClickTips",
                                               "cishitips" + std::to_string(hole()))})});
  }

  void doRefresh() override {
    const auto* piece = this->piece();
    const auto* row = piece ? config<EquipTableCfg>().find(piece->itemId) : nullptr;
    // Leaves before anything is touched, both when the piece is gone and when its id has no table
    // row, because the lines below dereference both pointers.
    if (!row) return close();
    // _top outlives a refresh, so it is emptied first; otherwise each refresh would add one more
    // row below the old one.
    _top->removeChildren();
    _top->add(top(*piece));
    _stones->show(the<CommanderEquipManager>().getMagnetListByBag(row->buwei, hole()));
  }

  static InfoRow stoneInfo(ItemCount stone) {
    InfoRow info = itemRow(stone);
    if (const auto* row = config<EquipStoneCfg>().find(stone.id))
      info.text = propertyText(row->Property);
    return info;
  }

  // A button that asks before it pays for something about the hole.
  using Request = void (CommanderEquipManager::*)(const ItemData&, std::int32_t);
  // A tap goes through payFor() first, and the question is asked from the callback given to it;
  // the request is sent by the answer yes. The closures keep copies of the piece, the price and
  // the hole number, because the references passed in need not last as long as the button. A yes
  // for a piece that has since vanished is prevented by the still check, which looks for it again.
  NodeRef paying(const char* key, const std::string& question, const Needs& price,
                 const ItemData& piece, Request request) const {
    const Alert alert{
        .name = std::string("CommanderEquipMosaicModule:") + key,
        .text = question,
        .still = [piece] { return the<CommanderEquipManager>().findAgain(piece) != nullptr; },
        .yes = [=, hole = hole()] { (the<CommanderEquipManager>().*request)(piece, hole); }};
    auto button =
        wideButton(key, [=] { payFor(price, [&] { ask(alert); }); }, look::ButtonKind::Yellow, 116);
    // The button has room for one price and takes the first need; the test also keeps price[0]
    // from being read in an empty list.
    if (!price.empty()) setPrice(*button, {price[0].id, price[0].count});
    return button;
  }

  // What is in the hole, and what can be done with it.
  NodeRef top(const ItemData& piece) const {
    // One number carries both meanings: a value above Empty is the item id of the stone in the
    // hole, and the others are states such as Closed.
    const auto set = holeOf(piece, hole());
    if (set > Empty) return setStone(piece, set);
    InfoRow info{.left = holeIcon(set, 80),
                 .title = getLang(set == Closed ? "equip_holeClosed" : "commander_10262"),
                 .text = getLang(set == Closed ? "equip_holeClosed_text" : "equip_holeEmpty")};
    // A closed hole gets the paying button only if the table has a row for its number. An empty
    // hole gets none here, since it is filled from the list below.
    if (const auto* row = config<EquipStoneOpenCfg>().find(hole()); row && set == Closed) {
      const auto price = needsOf(row->Cost);
      info.right = paying("equip_openHole", getLang("equip_askOpen", priceText(price)), price,
                          piece, &CommanderEquipManager::reqOpenHole);
    }
    return infoRow(std::move(info));
  }
  NodeRef setStone(const ItemData& piece, std::int32_t stone) const {
    auto takeOut = wideButton(
        "equip_take_off",
        [piece, hole = hole()] { the<CommanderEquipManager>().reqTakeStone(piece, hole); },
        look::ButtonKind::Blue, 116);
    // Stays null when nextStone() gives 0, that is, when there is no higher stone to raise this
    // one to; the row then holds the take-out button alone.
    NodeRef raise;
    if (const auto next = nextStone(stone))
      raise = paying("equip_raise",
                     getLang("equip_askRaise", itemThing(next).name, priceText(stonePrice(stone))),
                     stonePrice(stone), piece, &CommanderEquipManager::reqRaiseStone);
    InfoRow info = stoneInfo({stone, 0});
    info.right = row({.gap = 8}, {takeOut, raise});
    return infoRow(std::move(info));
  }

  NodeRef stoneRow(const ItemData& stone) const {
    const auto* now = piece();
    auto set = look::button(getLang("equip_set"),
                            [this, id = stone.itemId] {
                              // The piece is looked up at the tap and not when the row is built,
                              // so the request carries its present data, and nothing is sent if it
                              // is gone.
                              if (const auto* shown = piece())
                                the<CommanderEquipManager>().reqSetStone(*shown, hole(), id);
                            },
                            {.width = 116});
    // Grey only for a missing piece or a closed hole. A hole that already has a stone leaves the
    // button lit.
    set->setGray(!now || holeOf(*now, hole()) == Closed);
    InfoRow info = stoneInfo({stone.itemId, stone.count});
    info.right = set;
    return infoRow(std::move(info));
  }
  NodeRef noStones() {
    constexpr int materials = 4, specialGoods = 4;  // tabs of the two shops
    const auto leave = [this] { close(); };
    // Without a way to the place there is no entry at all, so that no caption is left standing
    // without its button.
    const auto source = [](const char* name, NodeRef way) -> NodeRef {
      if (!way) return nullptr;
      return column({.gap = 4}, {richText(getLang(name), look::bodyText()), way});
    };
    return column(
        {.gap = 12},
        {richText(getLang("commander_10271"), look::bodyText()),
         richText(getLang("commander_10279")), richText(getLang("commander_10278")),
         row({.gap = 8, .across = Align::End},
             {source("equip_toChests", wayTo("EquipLotteryMod", 1, "world_go_get", leave)),
              source("equip_toMall", wayTo("StoreMod", specialGoods, "world_go_get", leave)),
              source("equip_toMaterials",
                     wayTo("CommanderEquipShopMod", materials, "install_exchange", leave))})});
  }

  // Both are made with the object, before initUI() places them, and are kept because doRefresh()
  // changes their content later.
  const BoxRef _top = column({.across = Align::Fill}, {});
  const Ref<List<ItemData>> _stones = make<List<ItemData>>(
      ListStyle{.gap = 8}, [this](const ItemData& stone) { return stoneRow(stone); });
};
const ModuleRow<CommanderEquipMosaicModule, CommanderEquipMosaicMod> mosaic;

}  // namespace kite
