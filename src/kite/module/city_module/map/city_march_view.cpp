/*
 * Extends the march editor for targets that have an energy of their own, used before the ordinary
 * one. In a city war it also offers to buy more. The notes are created once, and a refresh then
 * fills them in and decides which are visible, so initNotes has to run before the first doRefresh.
 * A new war state triggers that refresh, which brings a purchase into view.
 */
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/city/city_war_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/march/march_view.h"
#include "kite/rule/world/tile_map.h"

namespace kite {
namespace {

using namespace engine;

void offerWarEnergy(std::int32_t mapId) {
  // The rows are numbered by purchase: after 2 purchases, row 3 holds the next price and amount.
  // No such row means that everything has been sold.
  const auto bought = cityWar().getWarState(mapId).energyBought;
  const auto* offer = config<CsNengLiangCfg>().find(bought + 1);
  if (!offer) return showTip("city_energy_sold_out", bought);
  ask({.name = "CityMarchView:buyEnergy",
       .text = getLang("topWar_buy_energy", offer->cost, offer->count),
       .still = [=] { return cityWar().getWarState(mapId).energyBought == bought; },
       .yes = [=] { the<CommanderManager>().energy.reqPlayerBuyEnergy(cityEnergyKind(mapId)); }});
}

// The editor for an attack on a city, a drill position or a stronghold, or for joining those who
// defend it. It spends their energy before the ordinary one. In a city war it sells more of it.
class CityMarchView final : public MarchView {
 public:
  explicit CityMarchView(ArmySettingPage& editor)
      : MarchView(editor, editor.loadData().isFriendly ? joinsDefenders : MarchStyle{}) {}

  NodeRef initNotes() override {
    _ownEnergy = make<Label>("", look::bodyText(look::type::body, COLOR_7));
    _more = look::roundButton(
        "health-normal", [this] { offerWarEnergy(target().mapId); }, look::ButtonKind::Yellow, 36);
    _more->setName("buyWarEnergy");
    return row({.gap = 8}, {_ownEnergy, _more, grow(MarchView::initNotes())});
  }

  void doRefresh() override {
    // The base class goes first, so that the visibility set below has the last word, including
    // that of its label for losses.
    MarchView::doRefresh();
    const bool isForSale = target().type == GameDef::TROOP_CITY && !target().isCpWar &&
                           cityWar().checkIsInCityWar(target().mapId);
    // The label is hidden when this energy is used up and can't be bought. During a sale it stays
    // even at 0, next to the button.
    _ownEnergy->setVisible(isForSale || !needsEnergy());
    _ownEnergy->setText(getLang(ownEnergy().text, ownEnergy().left));
    _more->setVisible(isForSale);
    _losses->setVisible(!isForSale || !needsEnergy());  // there is no room for both energies and it
  }

 private:
  void registerAll() override {
    MarchView::registerAll();
    on<CityWarStateNotify>([this] { doRefresh(); });
  }

  // For a city the amount comes from the player's record, by map. Other targets put the question
  // as an event, and the answer brings both the text and the amount.
  EventName::MARCH_ENERGY ownEnergy() const {
    if (target().type != GameDef::TROOP_CITY) return answerTo(EventName::MARCH_ENERGY{target()});
    return {target(), target().mapId == CrossServerMap ? role().kfcNengLiang : role().csNengLiang};
  }
  // The ordinary energy is needed once the target's own is used up, so an amount of 1 still counts
  // as enough.
  bool needsEnergy() const override { return ownEnergy().left <= 0; }

  Ref<Label> _ownEnergy;
  Ref<look::Button> _more;
};

const FormationModeRow cityMode{
    {.enemyType = City, .carrier = AttackType::March, .view = makeView<CityMarchView>}};

}  // namespace
}  // namespace kite
