#include "kite/event/event_name.h"
#include "kite/event/world/map.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/march/march_view.h"
#include "kite/module/war_module/warlord/warlord_parts.h"

namespace kite {
namespace {

using namespace engine;

// The editor for a rescue: instead of an enemy it shows how much prosperity the troop will restore.
class RescueView final : public MarchView {
 public:
  explicit RescueView(ArmySettingPage& editor)
      : MarchView(editor, {.to = MarchTo::Rescue,
                           .label = "army_40",
                           .icon = "shield",
                           .kind = GameDef::TROOP_RESCUE,
                           .isAttack = false}) {}

 private:
  bool needsEnergy() const override { return false; }
  NodeRef initTop() override {
    return peacefulTop("jade comb health-normal", getLang("army_24", target().name), _cure);
  }
  void doRefresh() override {
    MarchView::doRefresh();
    const auto settings = settingsOf<JunFaFenZhengCfg>();
    const auto cure =
        rescueCure(_editor.troop().getZaiZhong().load, settings.load, settings.other_cure);
    _cure->removeChildren();
    _cure->add(richText(getLang("army_17", formatNumber(double(cure) / 100),
                                settings.other_cure / 100, formatNumber(double(settings.load))),
                        look::bodyText(19)));
  }

  const BoxRef _cure = column({.across = Align::Fill}, {});
};

const FormationModeRow rescueMode{
    {.enemyType = Rescue, .carrier = AttackType::March, .view = makeView<RescueView>}};

// While the warlords fight, rescues and attacks have a pace of their own.
class WarlordPace final : public BaseManager {
  void registerAll() override {
    on<EventName::MARCH_PACE>([](auto& asked) {
      constexpr std::int32_t warlordsFight = 4;
      const auto war = answerTo<EventName::WARLORD_FACTS>();
      if (asked.target.mapId != CrossServerMap || war.state != warlordsFight) return;
      if (asked.target.enemyType == Rescue) asked.march.warlordFactor = war.rescueFactor;
      if (asked.target.enemyType == MapTarget) asked.march.warlordFactor = war.marchFactor;
    });
  }
};
const ManagerRow<WarlordPace> paceRow;

}  // namespace
}  // namespace kite
