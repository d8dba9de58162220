/*
 * Draws the grid of a city's facilities and leads from a tap to the window that fits: the pub, the
 * choice of a troop, a description, or the upgrade. Opening the grid requests the facility levels,
 * and the answer redraws it. Officials of the corps that holds the city get a menu with a visit
 * and an upgrade, while others go straight to the visit. The upgrade window computes its step from
 * the current level and sends the request. Both the grid's dot and that step use the same cost and
 * the same limit by the hall's level.
 */
#include "kite/event/role/role.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/things.h"
#include "kite/manager/city/city_expand_manager.h"
#include "kite/manager/corps/corps_windows.h"
#include "kite/message/bag/bag.h"
#include "kite/module/city_module/facilities/facility_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/step_window.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

// The facilities of a city: looking at them and upgrading them.
namespace kite {
namespace {

using namespace engine;

constexpr std::int32_t slots = 6;  // the last one has no facility yet
constexpr auto actionMenu = "ExpandEntranceAlert";

// The hall's level caps the other facilities, and the hall itself is exempt. If the limit for the
// hall's level is 5, a facility at level 4 can still be upgraded, but one at level 5 has to wait.
bool waitsForHall(std::int32_t cityId, std::int32_t facility) {
  return facility != FacilityHall &&
         cityExpand().getEpBuildLevel(cityId, facility) >=
             facilityLimit(cityExpand().getEpBuildLevel(cityId, FacilityHall));
}

// The level is tested first, so a facility that isn't built gives a tip whatever its kind. The
// choice of a troop is for the corps that holds the city; for others the defense facility falls
// through to the plain description.
void visit(std::int32_t cityId, std::int32_t facility) {
  if (cityExpand().getEpBuildLevel(cityId, facility) <= 0) return showTip("cityExpand_23");
  if (facility == FacilityPub) return open(CityPubMod{cityId});
  if (facility == FacilityDefense && CityView(cityId).isOurs())
    return open(CityEpDefendMod{cityId});
  open(CityEpBuildingInfoMod{cityId, facility});
}

class CityExpandBuildModule final : public DialogModule {
  CityView city() const { return CityView(loadData<CityExpandBuildMod>().cityId); }

  void registerAll() override {
    refreshOn<CityEpBuildInfoRsp, CityEpBuildUpLevelRsp, BagChangeNotify,
              EventName::BASE_RESOURCE_CHANGE, EventName::TEAM_CHANGE>();
    // The city has another holder, or another official has upgraded something.
    on<MapCityInfoNotify>([this](auto& push) {
      // The notification may be about other cities, and those must not cause a request here.
      if (!city().isIn(push)) return;
      cityExpand().reqCityEpBuildInfoReq(city().cfg.id);
      refresh();
    });
  }

  void doLoad() override {
    setTitle(city().name());
    // The window first shows the levels already known. The answer to this request is among the
    // messages that refresh it.
    cityExpand().reqCityEpBuildInfoReq(city().cfg.id);
    DialogModule::doLoad();
  }

  void doUnLoad(Reopen reopen) override {
    // The menu acts on a facility of this window, so it is closed along with it.
    closePopup(actionMenu);
    DialogModule::doUnLoad(reopen);
  }

  NodeRef initUI() override { return _room; }

  void doRefresh() override {
    const auto shown = city();
    Nodes cells;
    // Facility ids start at 1, and the loop includes the last slot.
    for (std::int32_t facility = 1; facility <= slots; ++facility)
      cells.push_back(cellOf(facility));
    auto holder =
        make<Label>(shown.heldBy(), look::bodyText(20, holderColor(shown.holder().corpsId)));
    _room->removeChildren();
    _room->add(sheet({row({.gap = 8}, {grow(holder), helpButton("CityExpandBuildModule:onClickTips",
                                                                cityEpCommon().cityepmaintips)}),
                      row({shown.view({560, 230})}), inColumns(std::move(cells), 3)}));
  }

  NodeRef cellOf(std::int32_t facility) {
    const auto shown = city();
    const auto level = cityExpand().getEpBuildLevel(shown.cfg.id, facility);
    const auto cost = facilityCost(facility, level + 1);
    // The dot appears when an upgrade could be ordered right now. The test of cost has to stand
    // before needsOf(*cost), because there is no cost once the next level doesn't exist.
    const bool canUpgrade = commandsCity(shown) && hasFacility(shown.cfg, facility) && cost &&
                            !waitsForHall(shown.cfg.id, facility) &&
                            missing(needsOf(*cost), ownedAmount).empty();
    auto cell = look::inset({.padding = 8, .height = 164},
                            {withDot(facilityFigure(facility, level), canUpgrade)});
    onTap(*cell, [=, this] { tap(facility); });
    return cell;
  }

  // The order of the tests decides what a tap means: first the slot without a facility, then a
  // facility this city lacks, then players without command, who skip the menu. What remains is an
  // official with a real choice.
  void tap(std::int32_t facility) {
    const auto id = city().cfg.id;
    if (facility == slots) return showTip("cityExpand_2");
    if (!hasFacility(city().cfg, facility)) return showTip("cityExpand_10");
    if (!commandsCity(city())) return visit(id, facility);
    const auto choice = [](const char* key, std::function<void()> then, look::ButtonKind kind) {
      // The key's action is copied into the button, since it runs long after this function has
      // returned. It runs before the menu closes.
      return wideButton(key, [=] { then(), closePopup(actionMenu); }, kind);
    };
    popup(*this, actionMenu,
          look::panel({.gap = 12, .padding = 22},
                      {facilityFigure(facility, cityExpand().getEpBuildLevel(id, facility)),
                       choice(
                           "world_detail", [=] { visit(id, facility); }, look::ButtonKind::Blue),
                       choice(
                           "common_upgrade_text", [=] { open(CityEpLevelUpMod{id, facility}); },
                           look::ButtonKind::Yellow)}));
  }

  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<CityExpandBuildModule, CityExpandBuildMod> facilities;

const auto information =
    sheetWindow<CityEpBuildingInfoMod>({.title = "cityExpand_6", .content = [](auto& mod) {
                                          return sheet({facilityHead(mod.cityId, mod.id)});
                                        }});

// Gives no step if the player doesn't command the city, which can happen when it changes hands
// while the window is open, or if the city lacks the facility. At the highest level there is a
// step, but a blocked one with no next level. Otherwise level 3, for example, is shown beside
// level 4, with the cost and effect of level 4.
std::optional<Step> nextLevel(const CityEpLevelUpMod& mod) {
  const CityView city(mod.cityId);
  if (!commandsCity(city) || !hasFacility(city.cfg, mod.id)) return {};
  const auto level = cityExpand().getEpBuildLevel(mod.cityId, mod.id);
  const auto cost = facilityCost(mod.id, level + 1);
  if (!cost)
    return Step{.lines = {facilityHead(mod.cityId, mod.id)}, .blocked = getLang("team_1337")};
  return Step{.now = facilityFigure(mod.id, level),
              .next = facilityFigure(mod.id, level + 1),
              .lines = {look::sectionHead(getLang("cityExpand_5")),
                        note(CityExpandManager::getBuildPropertyDesc(city.cfg, mod.id, level + 1))},
              .needs = needsOf(*cost),
              .blocked = waitsForHall(mod.cityId, mod.id) ? getLang("error_22621") : "",
              .buyAlert = "CityEpLevelUpModule:doBuyItems",
              .buyQuestion = "refit_31"};
}

// The step depends on levels, the holder, items and resources, so the messages that change these
// are listed for a refresh. Whatever nextLevel starts to read needs its message here too.
const auto levelUp = stepWindow<CityEpLevelUpMod>(
    {.title = "cityExpand_4",
     .button = "common_upgrade_text",
     .step = nextLevel,
     .send = [](auto& mod) { cityExpand().reqCityEpBuildUpLevelReq(mod.cityId, mod.id); },
     .refreshOn = messages<CityEpBuildInfoRsp, CityEpBuildUpLevelRsp, MapCityInfoNotify,
                           BagChangeNotify, EventName::BASE_RESOURCE_CHANGE>()});
const MembersOnly<CityEpLevelUpMod> membersOnly;

}  // namespace
}  // namespace kite
