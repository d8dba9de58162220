/*
 * Builds a window of two tabs from the territory tables and the latest answers held by
 * ManorManager. The module has no fields of its own: taps send requests through the manager, and
 * the answers and notices named in registerAll refresh the window, which then reads the manager
 * again. askServer asks for the general info and the self info together, since the first tab needs
 * the holders and the second the finds and the energy. The base window supplies the opening time
 * for the header.
 */
#include "kite/event/role/role.h"
#include "kite/kit/screen/badges.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/manor_manager.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"

// The window of the territories: who holds them, and scanning those of the player's corps.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;
using Bonus = ManorBonusStateNotify;

ManorManager& manors() { return the<ManorManager>(); }

NodeRef territoriesPage() {
  Nodes rows;
  // Goes through the whole table, so territories that nobody holds are listed too. The holder's
  // name is coloured only for the player's own corps.
  for (const auto& territory : config<JunTuanLingDiCfg>()) {
    const auto tower = towerOf(territory);
    rows.push_back(
        infoRow({.left = emblemIcon("watchtower"),
                 .title = colored(getLang(territory.name), getQualityColor3b(territory.pinzhi)) +
                          "  " + tileText(tower),
                 .text = manors().isOurs(tower) ? colored(manors().getHolderName(tower), COLOR_2)
                                                : manors().getHolderName(tower),
                 .under = smallRewards(territory.reward),
                 .right = goButton(tower)}));
  }
  return pageOfRows(std::move(rows));
}

// A tile already in the list of finds shows its item and takes no tap. The others send a scan
// request for just that tile, and the window refreshes when ManorScanRsp comes.
NodeRef scanTile(std::int32_t pos, const ManorSelfInfoRsp& self) {
  // Both kinds of tile use this side, so the cells of the grid stay aligned.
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
    // Starts a new line after each range.w tiles: with 3, at counts 0, 3 and 6. Count 0 starts one
    // as well, so `line` is set before its first use. The tiles must come row by row for the grid
    // to match the map.
    if (count++ % territory.range.w == 0) grid->add(line = row({.gap = 6}, {}));
    line->add(scanTile(pos, self));
  }
  return grid;
}

NodeRef scanPage() {
  // Until the self info has come, an empty answer lets the page be built with no finds.
  const auto self = manors().getSelfInfo().value_or(ManorSelfInfoRsp());
  Nodes parts{note(getLang(manors().getMyManor().empty() ? "manor_none_held" : "manor_scan_hint"))};
  // With a time of 1000, server time 990 counts down to 1001, one second past the due moment. If
  // the same answer is still held at 1005, the next count runs to 1006.
  if (self.time != 0) {
    // A server that is a moment late is asked once a second.
    parts.push_back(row({countdownTo(
        std::max(double(self.time), getServerTime()) + 1,
        [](double left) { return getLang("manor_next_energy", formatTime(left)); },
        [] { manors().reqManorSelfInfo(); })}));
  }
  // A held tower without a matching territory in the table is skipped.
  for (const auto& holder : manors().getMyManor())
    if (const auto* territory = territoryAt(holder.pos))
      parts.insert(parts.end(),
                   {look::sectionHead(getLang(territory->name)), scanGrid(*territory, self)});
  for (const auto& donation : config<SaoMiaoJuanXianCfg>()) {
    const auto made = manors().getDonateCount(donation.id);
    auto donate = pricedButton("manor_donate", donation.cost, [donation] {
      // Without a corps the button below is only made to look gray, so that a tap still gets here
      // and tells the reason.
      if (role().junTuanId == 0) return showTip("error_22223");
      // Only a price in gold is passed on as an amount: 50 gold gives 50, while a price in another
      // item gives 0.
      spendGold("manor_donate_ask", donation.cost.id == ITEM_GOLD ? donation.cost.count : 0,
                [id = donation.id] { manors().reqManorDonate(id); });
    });
    donate->setGrayLook(role().junTuanId == 0);
    // A donation used up for the day is grayed with setGray, not just in its look. With a limit of
    // 3 and 3 made, the row shows 0 left.
    if (made >= donation.limit) donate->setGray(true);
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
              ManorBonusStateNotify, EventName::TEAM_CHANGE>();
    // Sets the id with which the base asks for the opening time, and makes the header follow the
    // start and the end of the activity.
    followActivity(YYHD_ACT_12145_ID);
  }
  void askServer() override {
    manors().reqManorInfo();
    manors().reqManorSelfInfo();
  }
  NodeRef header() override {
    const auto settings = settingsOf<LingDiCommonCfg>();
    const auto held = std::ssize(manors().getMyManor());
    const auto state = manors().getRewardNum();
    // Holding nothing is tested first, so it gives Unmet whatever the reward state is. The two
    // causes of Unmet are told apart again by `held` in the text passed to the button.
    const auto bonus = held == 0 || state == Bonus::FromTomorrow ? Claim::Unmet
                       : state == Bonus::Waiting                 ? Claim::Ready
                                                                 : Claim::Done;
    return withFigures(
        activityHeader(YYHD_ACT_12145_ID, opensAt(), getLang("act12145_rules", settings.mostHeld)),
        {{"manor_held", outOf(held, settings.mostHeld)},
         {"manor_energy", outOf(manors().getSelfInfo() ? manors().getSelfInfo()->scanEnergy : 0,
                                settings.mostEnergy)}},
        claimButton(bonus, [] { manors().reqManorReward(); },
                    {.unmet = held == 0 ? "kit_claim_unmet" : "manor_newcomer"}));
  }
};

const ModuleRow<ManorActModule, ManorActMod> table;
// The comparison counts as 1 or 0, so this window adds at most one to a sum of waiting things.
const Waits<ManorActMod> waits{[] { return manors().getRewardNum() == Bonus::Waiting; }};

}  // namespace
}  // namespace kite
