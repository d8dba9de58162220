/*
 * Shows the troops that a city's defense facility offers at its current level, lets the player
 * mark one, and sends the marked one as a request. A tap on an icon stores the choice and
 * refreshes; the refresh rebuilds the sheet, so the marking is drawn from that stored choice and
 * not kept in the icons. The button reads the same field when it is pressed. A player who doesn't
 * command the city gets a note in its place.
 */
#include "kite/config/campaign/chapter.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/things.h"
#include "kite/manager/city/city_expand_manager.h"
#include "kite/module/city_module/facilities/facility_parts.h"
#include "kite/module/step_window.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

// Choosing the troop that the barracks of a city station there.
namespace kite {
namespace {

using namespace engine;

class CityEpDefendModule final : public DialogModule {
  std::int32_t cityId() const { return loadData<CityEpDefendMod>().cityId; }

  void registerAll() override { refreshOn<CityEpBuildUpLevelRsp, MapCityInfoNotify>(); }

  NodeRef initUI() override {
    setTitle(getLang("cityExpand_19"));
    return _room;
  }

  void doRefresh() override {
    Nodes cells;
    const auto level = cityExpand().getEpBuildLevel(cityId(), FacilityDefense);
    // A level without a row leaves the grid empty, while the head and the button are still drawn.
    if (const auto* barracks = config<CityEpBarbackCfg>().find(level))
      for (const auto& choice : barracks->choices) cells.push_back(cellOf(choice));
    const auto send = [this] {
      // Id 0 stands for no choice, so a press before a troop is tapped gives a tip and sends
      // nothing.
      _chosen.id == 0 ? showTip("cityExpand_9")
                      : cityExpand().reqCityEpSetDefendReq(cityId(), _chosen);
    };
    _room->removeChildren();
    _room->add(sheet(
        {facilityHead(cityId(), FacilityDefense),
         row({.gap = 8},
             {grow(look::sectionHead(getLang("cityExpand_7"))),
              helpButton("CityEpDefendModule:onClickTips", cityEpCommon().barbacktips)}),
         inColumns(std::move(cells), 4),
         commandsCity(CityView(cityId())) ? dialogButton("city_station", send)
                                          : note(colored(getLang("cityExpand_8"), COLOR_6))}));
  }

  NodeRef cellOf(ItemCount choice) {
    const auto* lineUp = config<GuaiWuCfg>().find(choice.id);
    if (!lineUp) return nullptr;
    auto icon = itemIcon({lineUp->weizhi1_ID, choice.count}, 96);
    icon->setName("lineUp" + std::to_string(choice.id));
    icon->setSelected(choice.id == _chosen.id);
    // The choice is copied into the callback because the parameter is gone by the time of the tap.
    // The refresh then redraws the icons, which moves the mark from the old choice to the new.
    icon->onIconClickCallBack([=, this] {
      _chosen = choice;
      refresh();
    });
    return column({.gap = 6}, {icon, plainLabel(getLang(lineUp->name), look::bodyText(16), 130)});
  }

  const BoxRef _room = column({.across = Align::Fill}, {});
  ItemCount _chosen;
};
const ModuleRow<CityEpDefendModule, CityEpDefendMod> barracks;

}  // namespace
}  // namespace kite
