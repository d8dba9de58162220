/*
 * Shows one hole of a worn piece in a dialog: the stone in it, or the way to open it, and below
 * that the stones of the bag that fit. The mod it is opened with names the piece and the hole.
 * Buttons only send requests through the manager; the bag notices then bring doRefresh(), which
 * reads everything again. piece() stands between the two and keeps the dialog from acting on
 * another piece that has taken the same place.
 */
#include "engine/list.h"
#include "kite/config/role.h"
#include "kite/event/commander.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/costs.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/kit/typed_text.h"
#include "kite/manager/commander_equip_manager.h"
#include "kite/message/bag.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// "Attack +1.2%" for each property of a stone.
std::string stoneText(std::int32_t stone) {
  std::string text;
  // The separator goes before each property but the first, so two of them read like "Attack +1.2%,
  // Defence +3%" with no comma left over.
  for (const auto& [property, value] : config<EquipStoneCfg>().find(stone)->Property)
    text += (text.empty() ? "" : ", ") + getLang(config<ShuXingBiaoCfg>().find(property)->attrDes) +
            " +" + propertyText(property, double(value));
  return text;
}

}  // namespace

// The stone in one hole of a piece, and those of the bag that fit there.
class CommanderEquipMosaicModule final : public DialogModule {
 public:
  CommanderEquipMosaicModule() { setTitle(getLang("commander_10261")); }

 private:
  void registerAll() override { refreshOn<CmderEquipBagNotify, BagChangeNotify>(); }
  void outsideClick() override { close(); }

  // Counted from 1, as the lookup of the names in doRefresh() shows.
  std::int32_t hole() const { return loadData<CommanderEquipMosaicMod>().index; }
  // As it is now; nothing when another piece lies in its place.
  const ItemData* piece() const {
    const auto& shown = loadData<CommanderEquipMosaicMod>().itemData;
    const auto* now = the<CommanderEquipManager>().getEquipInfo(shown.pos);
    return now && now->itemId == shown.itemId ? now : nullptr;
  }

  NodeRef initUI() override {
    _stones->setPlaceholder(noStones());
    auto list = column({.across = Lie::Fill, .height = 420}, {grow(_stones)});
    return column({.gap = 12, .padding = {16, 18}, .across = Lie::Fill},
                  {_top, look::sectionHead(getLang("commander_10263")), list,
                   row({.gap = 10}, {_place, helpButton()})});
  }

  void doRefresh() override {
    const auto* piece = this->piece();
    const auto* row = piece ? config<EquipTableCfg>().find(piece->itemId) : nullptr;
    // With the piece gone or replaced there is nothing left to show, so the dialog closes itself.
    // Everything below may rely on both pointers.
    if (!row) return close();
    _top->removeChildren();
    _top->add(top(*piece));
    _stones->show(the<CommanderEquipManager>().getMagnetListByBag(row->buwei, hole()));
    const auto names = getStringSplit(getLang("commander_10272"), "|");
    // Hole 1 takes the first name. A hole of 0 would wrap round to the largest size, which the
    // bounds test turns into an empty name just like a hole past the end.
    const auto at = std::size_t(hole()) - 1;
    _place->setText(getLang("commander_10273", hole(), at < names.size() ? names[at] : ""));
  }

  // What is in the hole, and what can be done with it.
  NodeRef top(const ItemData& piece) const {
    // One number tells all: above Empty it is the id of the stone, otherwise it says whether the
    // hole is open. This is why setStone() can take it as it is.
    const auto set = holeOf(piece, hole());
    if (set > Empty) return setStone(set);
    const auto* price = config<EquipStoneOpenCfg>().find(hole());
    auto text = make<Label>(getLang("commander_10262"), look::quietText());
    // Only the text is shown when the hole is open and empty, or when no price is known for
    // opening it. The button is left for a closed hole that has a price.
    if (set == Empty || !price) return row({.height = 98}, {text});
    auto open = look::button(getLang("equip_openHole"), [this] { openHole(); }, {.width = 150});
    return look::listRow({grow(text), costStrip(needsOf(price->Cost)), open});
  }
  NodeRef setStone(std::int32_t stone) const {
    InfoRow row = itemRow({stone, 1});
    row.text = stoneText(stone);
    auto takeOut = look::button(getLang("equip_takeOff"),
                                [this] {
                                  // The piece is looked up at the press and not captured, since a
                                  // refresh may have replaced it since the button was made. If it
                                  // is gone, nothing is sent.
                                  if (const auto* now = piece())
                                    the<CommanderEquipManager>().reqTakeStone(*now, hole());
                                },
                                {.kind = look::ButtonKind::Blue, .width = 110});
    // A next stone of 0 means this one is the highest, and the button is left out.
    auto raise = nextStone(stone) == 0 ? nullptr
                                       : look::button(getLang("equip_raise"),
                                                      [this] { raiseStone(); }, {.width = 110});
    // The local row hides the layout function of the same name, hence the full name.
    row.right = engine::row({.gap = 8}, {takeOut, raise});
    return infoRow(std::move(row));
  }
  void openHole() const {
    ask({.name = "CommanderEquipMosaicModule:openHole",
         .text = getLang("equip_askOpen"),
         .yes = [shown = loadData<CommanderEquipMosaicMod>()] {
           the<CommanderEquipManager>().reqOpenHole(shown.itemData, shown.index);
         }});
  }
  void raiseStone() const {
    if (const auto* now = piece()) the<CommanderEquipManager>().reqRaiseStone(*now, hole());
  }

  NodeRef stoneRow(const ItemData& stone) const {
    InfoRow row = itemRow({stone.itemId, stone.count});
    row.text = stoneText(stone.itemId);
    const auto* now = piece();
    auto set = look::button(getLang("equip_set"),
                            [this, id = stone.itemId] {
                              if (const auto* shown = piece())
                                the<CommanderEquipManager>().reqSetStone(*shown, hole(), id);
                            },
                            {.width = 110});
    // Greyed while the hole is closed or the piece is gone. A hole that already holds a stone does
    // not grey it.
    set->setGray(!now || holeOf(*now, hole()) == Closed);
    row.right = set;
    return infoRow(std::move(row));
  }
  NodeRef noStones() const {
    return column({.gap = 10}, {make<Label>(getLang("commander_10271"), look::bodyText()),
                                make<Label>(getLang("commander_10279"), look::quietText())});
  }
  NodeRef helpButton() const {
    return look::helpButton([this] {
      the<AlertManager>().showPureTextTipsAlert(
          {"CommanderEquipPanel:onClickTips", getLang("cishitips" + std::to_string(hole()))});
    });
  }

  // These three last as long as the dialog. initUI() lays them out and doRefresh() only changes
  // what is in them.
  const BoxRef _top = column({.across = Lie::Fill}, {});
  const Ref<List<ItemData>> _stones = make<List<ItemData>>(
      ListStyle{.gap = 8}, [this](const ItemData& stone) { return stoneRow(stone); });
  const Ref<Label> _place = make<Label>("", look::quietText());
};
const ModuleRow<CommanderEquipMosaicModule, CommanderEquipMosaicMod> row;

}  // namespace kite
