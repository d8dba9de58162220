/*
 * Two windows that list prizes for one of two maps. The first shows a few cities and the prizes by
 * rank; each tab requests its data when chosen and is redrawn when the answer comes. A button
 * under the cities opens the second window, which lists all war cities, once for members and once
 * for leaders.
 */
#include "kite/kit/parts/dialog_parts.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "look/widgets/panel.h"

// What a city war hands out for cities and for ranks. Nothing is claimed here.
namespace kite {
namespace {

using namespace engine;

NodeRef rankPrizes(std::int32_t mapId) {
  const auto champions = cityWar().results.getTopThreeList(mapId);
  constexpr const char* places[] = {"cityBattle_1170", "cityBattle_1171", "cityBattle_1172"};
  Nodes rows;
  for (const auto& row : config<PaiHangJiangLiCfg>()) {
    // Each row of the table carries two rank bands, one for the world map and one for the other.
    const auto band = mapId == WorldMap ? row.mingci : row.kfmingci;
    // Ranks count from 1, the lists below from 0, so rank 2 becomes place 1.
    const auto place = std::size_t(band.first - 1);
    const bool isNamed = place < champions.size() && !champions[place].empty();
    // Rank 2 alone shows the second name, or a fallback text if that is missing or empty, under
    // the second title. A band of several ranks, such as 4 to 10, shows neither holder nor title.
    rows.push_back(bandRow(
        {.band = band,
         .rewards = getPaiHangJiangLiCfg(mapId, band.first, cityWar().getEdition()),
         .holder = !band.isSingle() ? ""
                   : isNamed        ? champions[place]
                                    : getLang("cityBattle_1173"),
         .title = band.isSingle() && place < std::size(places) ? getLang(places[place]) : ""}));
  }
  return pageOf(std::move(rows));
}

NodeRef firstCities(std::int32_t mapId) {
  constexpr std::size_t shown = 5;
  Nodes rows;
  // Takes the first five in the order of warCities; with fewer, or none, the note still follows.
  for (const auto id : warCities(mapId))
    if (rows.size() < shown) rows.push_back(cityPrizeRow(id, CityPrize::Members));
  rows.push_back(note(getLang("cityBattle_1135")));
  return pageOf(std::move(rows));
}

class KuaFuCityWarRankGiftModule final : public TabUIModule {
  // True becomes map 1 and false map 0, so an unexpected mapType falls back to map 0.
  std::int32_t mapId() const { return loadData<KuaFuCityWarRankGiftMod>().mapType == 1; }
  int firstTab() const override { return loadData<KuaFuCityWarRankGiftMod>().index; }

  std::vector<Tab> getTabs() override {
    setTitle(getLang(mapId() == WorldMap ? "cityBattle_1141" : "warCenter_1047"));
    const auto bar = [this] {
      return look::bottomBar(
          {wideButton("cityBattle_1107", [this] { open(KuaFuCityRewardsAlert{mapId()}); })});
    };
    return {{.label = "cityBattle_1106",
             .page = scrollPage([this] { return firstCities(mapId()); }, bar),
             .chosen = [this] { cityWar().reqCityStateListReq(mapId()); }},
            {.label = "city_rank_rewards",
             .page = scrollPage([this] { return rankPrizes(mapId()); }),
             .chosen = [this] { cityWar().results.reqCityLastMeritListReq(mapId()); }}};
  }

  void registerAll() override { refreshOn<CityStateListRsp, CityLastMeritListRsp>(); }
};
const ModuleRow<KuaFuCityWarRankGiftModule, KuaFuCityWarRankGiftMod> rankGifts;

class CityRewardsModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("cityBattle_1108"));
    const auto pageFor = [this](CityPrize whose) {
      return listPage([this] { return warCities(loadData<KuaFuCityRewardsAlert>().mapType == 1); },
                      [=](std::int32_t id) { return cityPrizeRow(id, whose); });
    };
    return {{"warCenter_1044", pageFor(CityPrize::Members)},
            {"city_leader_rewards", pageFor(CityPrize::Leader)}};
  }

  // This window sends no request of its own; it is redrawn when a city list arrives that was asked
  // for elsewhere.
  void registerAll() override { refreshOn<CityStateListRsp>(); }
};
const ModuleRow<CityRewardsModule, KuaFuCityRewardsAlert> allCityRewards;

}  // namespace
}  // namespace kite
