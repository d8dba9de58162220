/*
 * Holds three windows over the same city data: the corps's cities on the world map, the
 * cross-server cities, and the call of the corps to a city. Each puts together its tabs from the
 * shared pages. The two modules send their requests on loading, the rally window when a tab is
 * chosen; answers arrive as messages that redraw the tabs. A chat link and an entry among the
 * corps's features open the first window, the link at a certain tab.
 */
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/message/main/main.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/corps_module/corps_entry.h"
#include "kite/module/node_page.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

// The windows that list the cities of the corps and all others, on either map.
namespace kite {
namespace {

using namespace engine;
using Style = ZhuChengShuXingCfg::Style;

// The name of a grade stands at its number less one. A list that offers five grades uses the first
// five names.
constexpr const char* gradeNames[] = {"ship_buy_tab0",   "cityBattle_1052", "cityBattle_1053",
                                      "cityBattle_1054", "cityBattle_1055", "cityBattle_1056"};
// Opening and closing the menu must use the same name, as closePopup finds it by this.
constexpr auto sortMenu = "CitySortBtnAlert";

NodeRef listRow(std::int32_t cityId) { return cityListRow(cityId); }

// The window's data is copied into the handler, so each tap opens it with the values given here.
template <class Mod>
NodeRef wayButton(const char* key, Mod window) {
  return look::button(getLang(key), [=] { open(window); }, {.kind = look::ButtonKind::Blue});
}

// On a review server there is no bar at all. The rally button is kept for officials.
NodeRef heldCitiesBar() {
  if (isReviewServer()) return nullptr;
  return cityBar(
      {wayButton("cityBattle_1092", CityDetailMod{2}), wayButton("city_merit", CityDetailMod{}),
       wayButton("city_overview", CityWarMapMod{}),
       TeamManager::isTeamOfficial() ? wayButton("city_rally", ControlChoiceCityMod{}) : nullptr});
}

class TeamCityModule final : public TabUIModule {
  int firstTab() const override { return loadData<TeamCityMod>().index; }

  std::vector<Tab> getTabs() override {
    setTitle(getLang("cityBattle_1023"));
    // The number beside each style is how many grades can be sorted first; trade ports pass 0 and
    // so have no menu. The subIndex of the opening data picks the list shown first.
    const auto lists = subTabs({{"cityBattle_1024", sortedList(Style::Center, 6)},
                                {"cityBattle_1083", sortedList(Style::Factory, 5)},
                                {"trade_30", sortedList(Style::TradePort, 0)}},
                               loadData<TeamCityMod>().subIndex);
    // The office tab sends a request of its own when chosen. The tax tab carries the same badge as
    // the corps entry below.
    return {{"cityBattle_1005", scrollPage([] { return heldCities(WorldMap); }, heldCitiesBar)},
            {.label = "cityBattle_1009", .page = taxPage(), .badge = waitingTax},
            {.label = "cityBattle_1006",
             .page = officePage(),
             .chosen = [] { cityWar().reqCityCnInfoReq(); }},
            {"cityBattle_1007", lists}};
  }

  void registerAll() override {
    refreshOn<CityStateListRsp, CityBonusRsp, CityTaxRsp, CityRecoveryRsp, CityAllOfficeListRsp,
              CityOfficeNotify, CitySetOffcieRsp, PlayerAttrNotify>();
    on<ModuleRewardsAddNotify>([] {  // such as at each full hour
      // The tax rows and the summary read from different answers, so both are asked for again.
      cityWar().reqCityBonusReq();
      cityWar().reqCityOwnBonusRep();
    });
    // A change in a war can alter which cities pay tax, so the list is fetched anew.
    on<CityWarStateNotify>([] { cityWar().reqCityBonusReq(); });
  }

  // Asks for the data of all tabs at once. The answers come later and reach the tabs through the
  // messages listed in registerAll.
  void doLoad() override {
    cityWar().reqCityStateListReq();
    cityWar().reqCityOwnBonusRep();
    cityWar().offices.reqCityAllOfficeListReq();
    cityWar().reqCityBonusReq();
    TabUIModule::doLoad();
  }

  // `grades` is how many the sort menu offers.
  PageMaker sortedList(Style style, std::int32_t grades) {
    // The header looks up the chosen grade each time it is built, so after a refresh the button
    // bears the new name.
    const auto header = [=, this]() -> NodeRef {
      if (grades == 0) return nullptr;
      return row({.gap = 10, .padding = {16, 8, 16, 0}, .along = Align::Start},
                 {make<Label>(getLang("city_sort"), look::quietText()),
                  look::button(getLang(gradeNames[_firstGrades[style] - 1]),
                               [=, this] { showSortMenu(style, grades); },
                               {.kind = look::ButtonKind::Blue, .height = 44, .width = 170})});
    };
    // The grade is read inside the lambda as well; reading it outside would fix the order at the
    // time the tabs were made.
    return listPage([=, this] { return cityWar().getCityList(style, _firstGrades[style]); },
                    listRow, "", {.gap = 8, .padding = 14}, header);
  }

  void showSortMenu(Style style, std::int32_t grades) {
    Nodes choices;
    for (std::int32_t grade = 1; grade <= grades; ++grade) {
      // The grade in use is left out: with 2 chosen among 5, the menu offers 1, 3, 4 and 5.
      if (grade == _firstGrades[style]) continue;
      // The choice is stored before the refresh, because the header and the list read it while
      // redrawing.
      const auto choose = [=, this] {
        _firstGrades[style] = grade;
        refresh();
        closePopup(sortMenu);
      };
      choices.push_back(wideButton(gradeNames[grade - 1], choose, look::ButtonKind::Blue));
    }
    popup(*this, sortMenu, look::panel({.gap = 10, .padding = 20}, choices));
  }

  // Grades start at 1, and each style keeps its own. The style's value is the index, so a style
  // used in sortedList must be below 4.
  std::array<std::int32_t, 4> _firstGrades{1, 1, 1, 1};  // by style
};
const ModuleRow<TeamCityModule, TeamCityMod> teamCities{{.number = GameDef::MOD_CITYWAR}};
const ChatLinkRow link{'l', GameDef::MOD_CITYWAR, [](const ChatLink& fields) {
                         const auto text = fields.text(2);  // "module|index|subIndex"
                         // The last part counts only if there are exactly two bars: "7|4|3" gives
                         // "3", while "7|4" gives an empty text.
                         const auto subIndex = std::ranges::count(text, '|') == 2
                                                   ? text.substr(text.rfind('|') + 1)
                                                   : "";
                         // Anything but "2" or "3" falls back to 1, so a shortened or odd link
                         // still opens at a list that exists.
                         open(TeamCityMod{linkIndex(fields), subIndex == "3"   ? 3
                                                             : subIndex == "2" ? 2
                                                                               : 1},
                              Reopen::Yes);
                       }};
const CorpsEntry<TeamCityMod> entry{{"cityBattle_1023", "ocean city modern-city", 75, waitingTax}};

// The cross-server counterpart has no tax, offices or sorting, but a ranking of players by merit
// and a help page. Its list of held cities uses the same rows as the world map.
class KuaFuCityModule final : public TabUIModule {
  int firstTab() const override { return loadData<KuaFuCityMod>().index; }

  std::vector<Tab> getTabs() override {
    setTitle(getLang("warCenter_1047"));
    const auto bar = [] {
      return look::bottomBar({grow(richText(getLang("cityBattle_1105"))),
                              wayButton("activity_1098", KuaFuCityWarRankGiftMod{CrossServerMap})});
    };
    return {{"cityBattle_1005", scrollPage([] { return heldCities(CrossServerMap); }, bar)},
            {"cityBattle_1112", meritPage(CrossServerMap, 0)},
            {"cityBattle_1007", listPage([] { return warCities(CrossServerMap); }, listRow)},
            {"cityBattle_1033", helpPage(12)}};
  }

  void registerAll() override { refreshOn<CityStateListRsp, CityMeritListRsp>(); }

  // The merit list is requested here because the merit page only reads stored results and asks for
  // nothing itself.
  void doLoad() override {
    cityWar().reqCityStateListReq(CrossServerMap);
    cityWar().results.reqCityMeritListReq(1, 0, CrossServerMap);
    TabUIModule::doLoad();
  }
};
const ModuleRow<KuaFuCityModule, KuaFuCityMod> crossServerCities;

// The chief or a deputy calls the corps to a city.
Tab rallyTab(const char* label, std::int32_t mapId) {
  // Choosing a city sends the call at once, with no question in between, and closes the window.
  const auto rowOf = [](std::int32_t cityId) {
    return cityListRow(cityId, [=] {
      the<TeamManager>().news.reqCityWarArmyAssemblyReq(cityId);
      closeModule<ControlChoiceCityMod>();
    });
  };
  // Each tab asks for the states of its own map when chosen, so the rows show current holders
  // without loading both maps on opening.
  return {.label = label, .page = listPage([=] { return warCities(mapId); }, rowOf), .chosen = [=] {
            cityWar().reqCityStateListReq(mapId);
          }};
}
// The answer to that request redraws the rows; until then they show the states already at hand.
const auto rally = dataWindow<ControlChoiceCityMod>(
    {.title = "city_rally",
     .tabs = {rallyTab("cityBattle_1109", WorldMap), rallyTab("warCenter_1049", CrossServerMap)},
     .refreshOn = messages<CityStateListRsp>()});

}  // namespace
}  // namespace kite
