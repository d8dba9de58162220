#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/march/march_view.h"
#include "kite/rule/world/tile_map.h"

namespace kite {
namespace {

using namespace engine;

// The editor for an attack on a city, a drill position or a stronghold. It spends their energy
// before the ordinary one.
class CityMarchView final : public MarchView {
 public:
  using MarchView::MarchView;

  NodeRef initNotes() override {
    _ownEnergy = make<Label>("", look::bodyText(look::type::body, COLOR_7));
    return row({.gap = 16}, {_ownEnergy, grow(MarchView::initNotes())});
  }

  void doRefresh() override {
    MarchView::doRefresh();
    _ownEnergy->setVisible(!needsEnergy());
    _ownEnergy->setText(getLang("city_war_energy", ownEnergy()));
  }

 private:
  std::int64_t ownEnergy() const {
    if (target().type != GameDef::TROOP_CITY)
      return answerTo(EventName::MARCH_ENERGY{target()}).left;
    return target().mapId == CrossServerMap ? role().kfcNengLiang : role().csNengLiang;
  }
  bool needsEnergy() const override { return ownEnergy() <= 0; }

  Ref<Label> _ownEnergy;
};

const FormationModeRow cityMode{
    {.enemyType = City, .carrier = AttackType::March, .view = makeView<CityMarchView>}};

}  // namespace
}  // namespace kite
