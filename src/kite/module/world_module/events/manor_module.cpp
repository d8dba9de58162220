#include "kite/event/troop/army.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/manor_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/module/world_module/tile_sheet.h"
#include "look/scenery/world_sights.h"

// Territories: their towers on the map, and the window of the event.
namespace kite {

struct ManorTowerMod {
  std::int32_t pos = 0;
};

namespace {

using namespace engine;
using namespace GameDef;
using look::ButtonKind;

ManorManager& manors() { return the<ManorManager>(); }

bool isOurs(std::int32_t tower) {
  const auto* holder = manors().getTeamInfoByManorPos(tower);
  return holder && team().checkIsSameTeam(holder->corpsId);
}

std::string holderName(std::int32_t tower) {
  const auto* holder = manors().getTeamInfoByManorPos(tower);
  return holder ? subColorStr(holder->corpsName) : getLang("manor_free");
}

MapLook towerLook(const MapObject& tower) {
  const bool isHeld = manors().getTeamInfoByManorPos(tower.pos);
  const auto color = isOurs(tower.pos) ? colorOf(Relation::Ally)
                     : isHeld          ? look::palette::red
                                       : look::palette::brass3;
  return {.art = [color] { return look::territoryTower(color); },
          .name = tower.name,
          .color = color,
          .tiles = 1,
          .status = holderName(tower.pos)};
}

const MapKindRow onMap{{.type = TROOP_MANOR, .look = towerLook, .tapped = [](auto& tower) {
                          open(ManorTowerMod{tower.pos});
                        }}};

class ManorTowerModule final : public TileSheet {
  std::int32_t pos() const { return loadData<ManorTowerMod>().pos; }
  const JunTuanLingDiCfg* territory() const {
    return config<JunTuanLingDiCfg>().find(tileMap().objectAt(pos()));
  }
  MapObject object() const override {
    return the<WorldManager>().view.objectAt(pos()).value_or(MapObject{pos(), WORLD_SCENE});
  }
  void registerAll() override {
    onOwnTile(&ManorScoutRsp::pos, _report);
    refreshOn<ManorInfoNotify>();
  }
  void askServer() override {
    if (territory()) manors().reqManorScout(pos());
  }
  Nodes facts() override {
    if (!territory()) return {};
    const auto report = _report.value_or(ManorScoutRsp());
    return {attributeLine(getLang("manor_holder"), holderName(pos()), "", "", "allied-star"),
            attributeLine(getLang("world_garrisons"), grouped(report.garrisons), "", "",
                          "checked-shield"),
            look::sectionHead(getLang("manor_guards", report.power)),
            smallRewards(report.units),
            look::sectionHead(getLang("manor_output")),
            smallRewards(territory()->reward)};
  }
  Nodes buttons() override {
    const bool isOwn = isOurs(pos());
    const auto giveUp = [pos = pos()] {
      ask({.name = "Manor:giveUp", .text = getLang("manor_give_up_ask"), .yes = [pos] {
             manors().reqManorGiveUp(pos);
           }});
    };
    auto go = wideButton(
        isOwn ? "main_1015" : "property_gongji", [this] { march(); },
        isOwn ? ButtonKind::Yellow : ButtonKind::Red, 230);
    go->setName("takeTower");
    return {isOwn && team().isTeamOfficial()
                ? wideButton("manor_give_up", giveUp, ButtonKind::Blue, 230)
                : nullptr,
            go};
  }
  void march() {
    if (!isEventRunning(YYHD_ACT_12145_ID)) return the<TipsWordManager>().showKey("error_22220");
    if (role().junTuanId == 0) return the<TipsWordManager>().showKey("error_22223");
    const auto tower = object();
    close();
    open(ArmyMod{.enemyType = MapTarget,
                 .type = TROOP_MANOR,
                 .targetXY = tower.pos,
                 .name = tower.name,
                 .lv = tower.lv});
  }

  std::optional<ManorScoutRsp> _report;
};

const ModuleRow<ManorTowerModule, ManorTowerMod> towerSheet{{.onLayer = ALERT_LAYER}};

NodeRef territoriesPage() {
  Nodes rows;
  for (const auto& territory : config<JunTuanLingDiCfg>()) {
    const auto tower = towerOf(territory);
    rows.push_back(
        infoRow({.left = emblemIcon("watchtower"),
                 .title = colored(getLang(territory.name), getQualityColor3b(territory.pinzhi)) +
                          "  " + tileText(tower),
                 .text = isOurs(tower) ? colored(holderName(tower), COLOR_2) : holderName(tower),
                 .under = smallRewards(territory.reward),
                 .right = goButton(tower)}));
  }
  return pageOfRows(std::move(rows));
}

NodeRef scanTile(std::int32_t pos, const ManorSelfInfoRsp& self) {
  constexpr float side = 76;
  const auto found = std::ranges::find(self.infoList, pos, &ManorFind::pos);
  if (found != self.infoList.end()) return itemIcon(found->item, side);
  auto tile = look::inset({.width = side, .height = side}, {brassIcon("radar-sweep", 36)});
  tile->setName("scan" + std::to_string(pos));
  onTap(*tile, [pos] { manors().reqManorScan({pos}); });
  return tile;
}

NodeRef scanGrid(const JunTuanLingDiCfg& territory, const ManorSelfInfoRsp& self) {
  auto grid = column({.gap = 6}, {});
  BoxRef line;
  int count = 0;
  for (const auto pos : tilesOfTerritory(territory)) {
    if (count++ % territory.range.w == 0) grid->add(line = row({.gap = 6}, {}));
    line->add(scanTile(pos, self));
  }
  return grid;
}

NodeRef scanPage() {
  const auto self = manors().getSelfInfo().value_or(ManorSelfInfoRsp());
  Nodes parts;
  if (self.time != 0) {
    parts.push_back(row({countdownTo(
        double(self.time) + 1,
        [](double left) { return getLang("manor_next_energy", formatTime(left)); },
        [] { manors().reqManorSelfInfo(); })}));
  }
  for (const auto& holder : manors().getMyManor())
    if (const auto* territory = territoryAt(holder.pos))
      parts.insert(parts.end(),
                   {look::sectionHead(getLang(territory->name)), scanGrid(*territory, self)});
  parts.push_back(
      note(getLang(manors().getMyManor().empty() ? "manor_none_held" : "manor_scan_hint")));
  for (const auto& donation : config<SaoMiaoJuanXianCfg>()) {
    const auto made = manors().getDonateCount(donation.id);
    auto donate = pricedButton("manor_donate", donation.cost, [donation] {
      spendGold("manor_donate_ask", donation.cost.id == ITEM_GOLD ? donation.cost.count : 0,
                [id = donation.id] { manors().reqManorDonate(id); });
    });
    donate->setGray(made >= donation.limit);
    parts.push_back(infoRow({.left = emblemIcon("battery-pack"),
                             .title = getLang("manor_donation", donation.energy),
                             .text = getLang("map_event_left_today", donation.limit - made),
                             .right = donate}));
  }
  return pageOfRows(std::move(parts));
}

class ManorActModule final : public EventWindow {
 public:
  ManorActModule()
      : EventWindow("act12145_name", {{"act12145_name", scrollPage(territoriesPage)},
                                      {"manor_scan", scrollPage(scanPage)}}) {}

 private:
  void registerAll() override {
    refreshOn<ManorInfoRsp, ManorInfoNotify, ManorSelfInfoRsp, ManorScanRsp, ManorDonateRsp,
              ManorBonusStateNotify>();
    on<ManorRewardRsp>(received());
    followActivity(YYHD_ACT_12145_ID);
  }
  void askServer() override {
    manors().reqManorInfo();
    manors().reqManorSelfInfo();
  }
  NodeRef header() override {
    const auto settings = settingsOf<LingDiCommonCfg>();
    const auto held = std::ssize(manors().getMyManor());
    const auto bonus = manors().getRewardNum() > 0 && held > 0 ? Claim::Ready
                       : held > 0                              ? Claim::Done
                                                               : Claim::Unmet;
    return withFigures(
        activityHeader(YYHD_ACT_12145_ID),
        {{"manor_held", outOf(held, settings.mostHeld)},
         {"manor_energy", outOf(manors().getSelfInfo() ? manors().getSelfInfo()->scanEnergy : 0,
                                settings.mostEnergy)}},
        claimButton(bonus, [] { manors().reqManorReward(); }));
  }
};

const ModuleRow<ManorActModule, ManorActMod> table;

}  // namespace
}  // namespace kite
