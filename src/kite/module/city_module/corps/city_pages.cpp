/*
 * Supplies the rows and page makers that the city war windows share: held cities, city lists,
 * prizes, merit rankings and help. The rows have one card layout in common and take their data
 * from a CityView and its state record, which may be missing. Page functions return makers rather
 * than pages, so a window can build its tabs when it needs them. Content is read from the city war
 * data inside their lambdas, which is why a refresh shows new values.
 */
#include "kite/module/city_module/corps/city_pages.h"

#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Lines may be null: callers pass null for a line that does not apply to the city.
NodeRef cityCard(NodeRef left, Nodes lines, NodeRef right) {
  return look::listRow(
      {grow(row({.gap = 12, .padding = {0, 10}},
                {left, grow(column({.gap = 4, .across = Align::Fill}, lines)), right}))},
      look::picture::RowKind::Normal, 0);
}

// The view is made anew at the tap from the id, so the button keeps no reference to the row's
// data.
NodeRef goButton(std::int32_t cityId) {
  return smallButton("cityBattle_1008", [=] { CityView(cityId).goTo(); }, look::ButtonKind::Blue);
}

// The row of a city the corps holds. The prosperity bar, the damage line and the choice of details
// window all hang on hasProsperity.
NodeRef heldCityRow(const CityView& city, const CityStateRecord& state) {
  const auto id = city.cfg.id;
  // Prosperity concerns center cities alone, and is left out while a war is on there.
  const bool hasProsperity = hasStyle(id, ZhuChengShuXingCfg::Center) && !city.isWarOn();
  const bool isDamaged = hasProsperity && state.frCur < state.frMax;
  const auto moment = timeFormat(getLang("activity_1568"), double(state.time2));
  // For a factory city time2 is an end: while it lies ahead its moment is shown, and afterwards a
  // fixed text. For other cities the moment is shown in any case.
  const auto since = !city.isFactory()                       ? getLang("cityBattle_1159", moment)
                     : double(state.time2) > getServerTime() ? getLang("cityBattle_1158", moment)
                                                             : getLang("cityBattle_1119");
  // getCityShuaiJian gives the remaining yield in hundredths of a percent: 8500 becomes 85, so the
  // line reports a cut of 15.
  const auto cut = 100 - getCityShuaiJian(state.frCur, state.frMax) / 100;
  // A city with prosperity opens the window that leads on to repairs, any other the general
  // property window. The dot on this button appears only for officials, who alone may repair.
  auto details = smallButton(city.isFactory() ? "cityBattle_1094" : "cityBattle_1025", [=] {
    hasProsperity ? open(CityPropertyAlert{id}) : open(CityWarProPertyMod{id});
  });
  return cityCard(
      city.picture({110, 100}),
      {make<Label>(city.nameAndLevel(), look::bodyText(21)),
       city.row ? richText(getLang(city.row->aera)) : nullptr,
       richText(state.status == ListAtWar ? colored(getLang("cityBattle_1022"), COLOR_6) : since),
       hasProsperity ? prosperityBar(state.frCur, state.frMax) : nullptr,
       isDamaged ? richText(colored(getLang("cityBattle_1102", cut), COLOR_6)) : nullptr},
      column({.gap = 8},
             {withDot(details, isDamaged && TeamManager::isTeamOfficial()), goButton(id)}));
}

// Starts from the holder, then lets the status override it. A city at war or open for attack shows
// that state even while a corps still holds it, and a city without a record counts as not held.
NodeRef holderLine(const CityView& city) {
  const auto* state = city.state();
  const bool isHeld = state && state->corpsId != 0;
  auto text =
      isHeld ? getCrsName(state->corpsSrvName, state->corpsName) : getLang("cityBattle_1156");
  auto color = isHeld ? holderColor(state->corpsId) : COLOR_7;
  if (state && state->status == ListAtWar) text = getLang("cityBattle_1022"), color = COLOR_6;
  if (state && state->status == ListOpen) text = getLang("cityBattle_1068"), color = COLOR_2;
  return make<Label>(text, look::bodyText(18, color));
}

// Counts down only for a settled city with a holder. Otherwise the end time is 0, which leads to
// the fixed text used when no time is left.
NodeRef factoryTime(const CityView& city) {
  const auto* state = city.state();
  const bool isHeld = state && state->status == ListSettled && state->corpsId != 0;
  return countdownTo(isHeld ? double(state->time2) : 0, [](double left) {
    return left > 0 ? getLang("cityBattle_1088", formatTime(left)) : getLang("cityBattle_1119");
  });
}

}  // namespace

// The tabs are captured by value, so the maker can outlive its caller and build a fresh host at
// each call. The first tab is counted from 1.
PageMaker subTabs(std::vector<Tab> tabs, int first) {
  return [=] {
    auto host = std::make_unique<TabHost>(tabs, look::TabsStyle{.height = 46});
    host->setFirst(first);
    return host;
  };
}

// An empty list is replaced by one block with a picture and the note under noneKey, so a caller
// whose list can be empty should pass a key.
NodeRef pageOf(Nodes rows, const char* noneKey) {
  if (rows.empty())
    rows = {column({.gap = 20, .padding = {30, 160}, .across = Align::Fill},
                   {row({brassIcon("modern-city", 120)}), note(getLang(noneKey))})};
  return column({.gap = 8, .padding = 14, .across = Align::Fill}, std::move(rows));
}

NodeRef heldCities(std::int32_t mapId) {
  Nodes rows;
  // Every id in this list must have a state record, as the record is dereferenced here without a
  // test.
  for (const auto id : cityWar().getMyTeamCityList(mapId))
    rows.push_back(heldCityRow(CityView(id), *cityWar().getWarCityInfo(id)));
  // The note for an empty list differs for a player without a corps, who cannot hold cities at
  // all.
  return pageOf(std::move(rows),
                the<RoleManager>().isInGroup() ? "cityBattle_1174" : "city_needs_corps");
}

// The choice of a city takes the place of the way there, and it also drops the factory countdown.
// Without choose the last button leads to the city.
NodeRef cityListRow(std::int32_t cityId, std::function<void()> choose) {
  const CityView city(cityId);
  auto details = smallButton(city.isFactory() ? "world_detail" : "cityBattle_1001",
                             [=] { open(CityWarProPertyMod{cityId}); });
  auto last = choose ? NodeRef(smallButton("teamControl_0024", choose, look::ButtonKind::Yellow))
                     : goButton(cityId);
  return cityCard(city.badge(),
                  {plainLabel(city.nameAndLevel(), look::bodyText(21), 250), holderLine(city),
                   city.isFactory() && !choose ? factoryTime(city) : nullptr},
                  row({.gap = 8}, {details, last}));
}

NodeRef cityPrizeRow(std::int32_t cityId, CityPrize whose, std::int32_t edition) {
  const CityView city(cityId);
  const auto* state = city.state();
  // A holder is named only once the city is settled; during a war the row shows the text for no
  // holder.
  const bool isHeld = state && state->status == ListSettled && state->corpsId != 0;
  // The prize depends on the edition, which by default is the current one. An empty prize shows a
  // text instead of items.
  const auto items = cityPrize(cityId, whose, edition);
  return cityCard(
      city.badge(),
      {make<Label>(city.name(), look::bodyText(21)),
       make<Label>(
           isHeld ? getCrsName(state->corpsSrvName, state->corpsName) : getLang("cityBattle_1173"),
           look::bodyText(18, isHeld ? holderColor(state->corpsId) : COLOR_7))},
      items.empty() ? richText(getLang("cityWarMap_3")) : rewards(items, {.side = 64, .gap = 8}));
}

// Any map id other than WorldMap gives the cross-server cities.
std::vector<std::int32_t> warCities(std::int32_t mapId) {
  return cityWar().getCityList(mapId == WorldMap ? ZhuChengShuXingCfg::Center
                                                 : ZhuChengShuXingCfg::CrossServer);
}

// Type 1 ranks corps, any other type ranks players. The type picks the list, the titles and the
// meaning of the row ids.
PageMaker meritPage(std::int32_t mapId, std::int32_t type) {
  const bool isOfCorps = type == 1;
  const auto toLine = [=](const CityMeritRow& row) {
    // In a corps ranking row.id is a corps id, so it must not be passed on as a player id; 0 is
    // given instead. It is compared with the viewer's own corps to mark that line.
    RankLine line{.rank = row.rank,
                  .name = row.name,
                  .playerId = isOfCorps ? 0 : row.id,
                  .isOwn = isOfCorps && row.id == role().junTuanId};
    // The two cells match the two columns set below. Both depend on the same test, so change them
    // together.
    if (!isReviewServer()) line.cells = {formatNumber(double(row.value)), grouped(row.value1)};
    return line;
  };
  return rankPage(
      [=] {
        RankView view{
            .nameTitle = isOfCorps ? "rank_team_name" : "team_1055",
            .lines = rankLines(cityWar().results.getCityWarMeritList(mapId, type), toLine),
            .none = isOfCorps ? "cityBattle_1071" : "cityBattle_1070"};
        if (!isReviewServer()) view.columns = {{"team_1006"}, {"cityBattle_1032"}};
        return view;
      },
      [=] {
        // The button for the rank rewards appears for the cross-server map only.
        const auto showRankRewards = [=] {
          open(KuaFuCityWarRankGiftMod{.mapType = mapId, .index = 2});
        };
        return row(
            {.gap = 8, .padding = {16, 6}},
            {grow(richText(getLang("cityBattle_1036"))),
             mapId == CrossServerMap ? smallButton("activity_1098", showRankRewards) : nullptr,
             helpButton("DetailMeritPanel:onClickTips", "cityBattle_1046")});
      });
}

// The help text is looked up when the page is drawn, not when the maker is created.
PageMaker helpPage(std::int32_t helpKey) {
  return scrollPage([=] {
    return pageOf(
        {look::panel({.padding = 22, .across = Align::Fill},
                     {richText(getLang(cityHelp(helpKey)), look::quietText(20, COLOR_1))})});
  });
}

}  // namespace kite
