#include "kite/config/campaign/chapter.h"
#include "kite/event/role/role.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/things.h"
#include "kite/manager/city/city_expand_manager.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/city_module/city_view.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/step_window.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

// The facilities of a city: looking at them, upgrading them, and choosing the barracks' troop.
namespace kite {
namespace {

using namespace engine;

constexpr std::int32_t slots = 6;  // the last one has no facility yet
constexpr auto actionMenu = "ExpandEntranceAlert";

bool commands(const CityView& city) { return city.isOurs() && TeamManager::isTeamOfficial(); }

NodeRef facilityFigure(std::int32_t facility, std::int32_t level) {
  const auto* row = config<CityEpFcltyCfg>().find(facility);
  if (!row)
    return column({.gap = 6}, {look::item(1, "padlock"), richText(getLang("commanderList_1021"))});
  return column({.gap = 6}, {look::item(level + 1, row->icon),
                             make<Label>(getLang(row->name), look::bodyText(18)),
                             richText(getLang("common_role_level", level))});
}

void visit(std::int32_t cityId, std::int32_t facility) {
  if (cityExpand().getEpBuildLevel(cityId, facility) <= 0) return cityTip("cityExpand_23");
  if (facility == FacilityPub) return open(CityPubMod{cityId});
  if (facility == FacilityDefense && CityView(cityId).isOurs())
    return open(CityEpDefendMod{cityId});
  open(CityEpBuildingInfoMod{cityId, facility});
}

class CityExpandBuildModule final : public DialogModule {
  CityView city() const { return CityView(loadData<CityExpandBuildMod>().cityId); }

  void registerAll() override {
    refreshOn<CityEpBuildInfoRsp, CityEpBuildUpLevelRsp, MapCityInfoNotify, BagChangeNotify,
              EventName::BASE_RESOURCE_CHANGE>();
  }

  void doLoad() override {
    setTitle(city().name());
    cityExpand().reqCityEpBuildInfoReq(city().cfg.id);
    DialogModule::doLoad();
  }

  void doUnLoad(Reopen reopen) override {
    closePopup(actionMenu);
    DialogModule::doUnLoad(reopen);
  }

  NodeRef initUI() override { return _room; }

  void doRefresh() override {
    const auto shown = city();
    Nodes cells;
    for (std::int32_t facility = 1; facility <= slots; ++facility)
      cells.push_back(cellOf(facility));
    auto holder = make<Label>(getLang("cityWarMap_4", shown.holderOr("common_none")),
                              look::bodyText(20, holderColor(shown.holder().corpsId)));
    _room->removeChildren();
    _room->add(sheet({row({.gap = 8}, {grow(holder), helpButton("CityExpandBuildModule:onClickTips",
                                                                cityEpCommon().cityepmaintips)}),
                      row({shown.view({560, 230})}), inColumns(std::move(cells), 3)}));
  }

  NodeRef cellOf(std::int32_t facility) {
    const auto shown = city();
    const auto level = cityExpand().getEpBuildLevel(shown.cfg.id, facility);
    const auto cost = facilityCost(facility, level + 1);
    const bool canUpgrade = commands(shown) && hasFacility(shown.cfg, facility) && cost &&
                            missing(needsOf(*cost), ownedAmount).empty();
    auto cell = look::inset({.padding = 8, .height = 164},
                            {withDot(facilityFigure(facility, level), canUpgrade)});
    onTap(*cell, [=, this] { tap(facility); });
    return cell;
  }

  void tap(std::int32_t facility) {
    const auto id = city().cfg.id;
    if (facility == slots) return cityTip("cityExpand_2");
    if (!hasFacility(city().cfg, facility)) return cityTip("cityExpand_10");
    if (!commands(city())) return visit(id, facility);
    const auto choice = [](const char* key, std::function<void()> then, look::ButtonKind kind) {
      return wideButton(
          key, [=] { then(), closePopup(actionMenu); }, kind);
    };
    popup(*this, actionMenu,
          look::panel({.gap = 12, .padding = 22},
                      {facilityFigure(facility, cityExpand().getEpBuildLevel(id, facility)),
                       choice(
                           "world_detail", [=] { visit(id, facility); }, look::ButtonKind::Blue),
                       choice(
                           "common_upgrade_text",
                           [=] {
                             open(CityEpLevelUpMod{id, facility});
                           },
                           look::ButtonKind::Yellow)}));
  }

  const BoxRef _room = column({.across = Lie::Fill}, {});
};
const ModuleRow<CityExpandBuildModule, CityExpandBuildMod> facilities;

NodeRef facilityHead(std::int32_t cityId, std::int32_t facility) {
  const auto level = cityExpand().getEpBuildLevel(cityId, facility);
  const auto effect =
      CityExpandManager::getBuildPropertyDesc(CityView(cityId).cfg, facility, level);
  return row(
      {.gap = 24, .padding = {12, 0}},
      {facilityFigure(facility, level), grow(richText(effect, look::quietText(19, COLOR_1)))});
}

const auto information =
    sheetWindow<CityEpBuildingInfoMod>({.title = "cityExpand_6", .content = [](auto& mod) {
                                          return sheet({facilityHead(mod.cityId, mod.id)});
                                        }});

std::optional<Step> nextLevel(const CityEpLevelUpMod& mod) {
  const CityView city(mod.cityId);
  if (!commands(city) || !hasFacility(city.cfg, mod.id)) return {};
  const auto level = cityExpand().getEpBuildLevel(mod.cityId, mod.id);
  const auto cost = facilityCost(mod.id, level + 1);
  if (!cost)
    return Step{.lines = {facilityHead(mod.cityId, mod.id)}, .blocked = getLang("team_1337")};
  const bool waitsForHall =
      mod.id != FacilityHall &&
      level >= facilityLimit(cityExpand().getEpBuildLevel(mod.cityId, FacilityHall));
  return Step{.now = facilityFigure(mod.id, level),
              .next = facilityFigure(mod.id, level + 1),
              .lines = {look::sectionHead(getLang("cityExpand_5")),
                        note(CityExpandManager::getBuildPropertyDesc(city.cfg, mod.id, level + 1))},
              .needs = needsOf(*cost),
              .blocked = waitsForHall ? getLang("error_22621") : "",
              .buyAlert = "CityEpLevelUpModule:doBuyItems",
              .buyQuestion = "refit_31"};
}

const auto levelUp = stepWindow<CityEpLevelUpMod>(
    {.title = "cityExpand_4",
     .button = "common_upgrade_text",
     .step = nextLevel,
     .send = [](auto& mod) { cityExpand().reqCityEpBuildUpLevelReq(mod.cityId, mod.id); },
     .refreshOn = messages<CityEpBuildUpLevelRsp, MapCityInfoNotify, BagChangeNotify,
                           EventName::BASE_RESOURCE_CHANGE>()});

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
    if (const auto* barracks = config<CityEpBarbackCfg>().find(level))
      for (const auto& choice : barracks->choices) cells.push_back(cellOf(choice));
    const auto send = [this] {
      _chosen.id == 0 ? cityTip("cityExpand_9")
                      : cityExpand().reqCityEpSetDefendReq(cityId(), _chosen);
    };
    _room->removeChildren();
    _room->add(
        sheet({facilityHead(cityId(), FacilityDefense),
               row({.gap = 8},
                   {grow(look::sectionHead(getLang("cityExpand_7"))),
                    helpButton("CityEpDefendModule:onClickTips", cityEpCommon().barbacktips)}),
               inColumns(std::move(cells), 4),
               commands(CityView(cityId())) ? dialogButton("city_station", send)
                                            : note(colored(getLang("cityExpand_8"), COLOR_6))}));
  }

  NodeRef cellOf(ItemCount choice) {
    const auto* lineUp = config<GuaiWuCfg>().find(choice.id);
    if (!lineUp) return nullptr;
    auto icon = itemIcon({lineUp->weizhi1_ID, choice.count}, 96);
    icon->setName("lineUp" + std::to_string(choice.id));
    icon->setSelected(choice.id == _chosen.id);
    icon->onIconClickCallBack([=, this] {
      _chosen = choice;
      refresh();
    });
    return column({.gap = 6}, {icon, plainLabel(getLang(lineUp->name), look::bodyText(16), 130)});
  }

  const BoxRef _room = column({.across = Lie::Fill}, {});
  ItemCount _chosen;
};
const ModuleRow<CityEpDefendModule, CityEpDefendMod> barracks;

}  // namespace
}  // namespace kite
