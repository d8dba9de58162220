/*
 * Shows the ammunition that a troop can take along as a grid of cards and hands the confirmed
 * piece to the formation editor. A tap on a card stores that piece's index and refreshes, which
 * rebuilds the cards and the line of text below them. The editor hears of the choice through
 * setAmmo(), called from the sure button.
 */
#include "kite/kit/parts/card_grid.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/module/troop_module/army_cells.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/side_page.h"

namespace kite {
namespace {

using namespace engine;

// Chooses the piece of ammunition that the troop takes along. Nothing counts before it is
// confirmed.
class AmmoChoiceAlert final : public SidePage {
 public:
  explicit AmmoChoiceAlert(ArmySettingPage& editor)
      : SidePage(editor, "AmmoChoiceAlert", getLang("ammunition_14")) {}

 private:
  NodeRef initUI() override {
    const auto* cost = AmmoManager::getAmmoCostCfg(_editor.mode().enemyType);
    auto style = look::quietText();
    style.align = TextAlign::Centre;
    auto use = make<Label>(getLang(cost ? cost->buzhendesc : "ammunition_help"), style);
    auto sure = look::button(getLang("common_sure"), [this] { onClickBtnSure(); },
                             {.height = look::measure::largeButton, .width = 220});
    return column(
        {.across = Align::Fill},
        {listRoom(_cards, 340), column({.gap = 12, .padding = 20}, {_chosen, use, sure})});
  }

  void doRefresh() override {
    const auto& ammo = the<AmmoManager>();
    auto pieces = ammo.getAllAmmoList();
    // Pieces that the committed troop already carries are left out. The list is a local copy, so
    // erasing from it does not touch the manager.
    std::erase_if(pieces, [this](auto& piece) {
      return _editor.troop().getCommitted().ammoPieces.contains(piece.index);
    });
    // The choice is kept as an index and looked up anew at each refresh, because the piece may no
    // longer exist by then.
    const auto* piece = ammo.getAmmoInfo(_curAmmoIndex);
    _chosen->setText(piece ? durabilityText("ammunition_23", *piece) : getLang("ammunition_24"));
    _chosen->setVisible(!pieces.empty());
    _cards->showCards({{.none = "army_no_ammunition", .cards = std::move(pieces)}});
  }

  NodeRef card(const AmmoEntry& piece) {
    auto made =
        pickerCard(piece.id, durabilityText("common_10065", piece), piece.index == _curAmmoIndex);
    // The index is copied, since the tap comes long after the reference to piece was passed in.
    const auto pick = [this, index = piece.index] {
      _curAmmoIndex = index;
      refresh();
    };
    onTap(*made, pick, {.limit = 20});
    return made;
  }

  void onClickBtnSure() {
    // The page closes even when nothing was picked. The lines after it still read _curAmmoIndex
    // and _editor, so unload() must not destroy this object.
    unload();
    if (!the<AmmoManager>().getAmmoInfo(_curAmmoIndex)) return;
    _editor.setAmmo(_curAmmoIndex);
    showTip("ammunition_7");
  }

  std::int32_t _curAmmoIndex = 0;
  const Ref<Label> _chosen = make<Label>("", look::bodyText());
  const Ref<CardGrid<AmmoEntry>> _cards = make<CardGrid<AmmoEntry>>(
      4, [this](const AmmoEntry& piece) { return card(piece); }, ListStyle::Heights::Equal);
};

}  // namespace

std::unique_ptr<SidePage> ammoPicker(ArmySettingPage& editor) {
  return std::make_unique<AmmoChoiceAlert>(editor);
}

}  // namespace kite
