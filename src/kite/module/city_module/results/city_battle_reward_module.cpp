/*
 * Shows how a city war ended on one of two maps: the cities under the player's own gains, a merit
 * ranking, and a button to claim the reward. Loading sends the requests, their answers trigger a
 * refresh, and the tabs and the claim bar are then filled from the stored results. Until there is
 * a record for the player, gains and button stay away. Closing the window notes the results as
 * read.
 */
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/main/main_manager.h"
#include "kite/message/main/main.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/rank_board.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/item_sum.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// The fixed height keeps boxes side by side equally tall, whether they hold items or the text
// under noneKey.
NodeRef prizeBox(const std::string& title, const std::vector<ItemCount>& items,
                 const char* noneKey) {
  return grow(look::inset({.gap = 6, .padding = {6, 8}, .height = 112},
                          {plainLabel(title, look::bodyText(17, COLOR_5), 280),
                           items.empty() ? centred(getLang(noneKey), look::quietText(16))
                                         : rewards(items, {.side = 54, .gap = 4})}));
}

// The settlement of a war: what the player can claim, who holds the cities, and the ranks.
class CityBattleRewardModule final : public TabUIModule {
  // The comparison itself is the id: mapType 1 gives map 1, any other value map 0.
  std::int32_t mapId() const { return loadData<CityBattleRewardMod>().mapType == 1; }
  int firstTab() const override { return loadData<CityBattleRewardMod>().index; }

  std::vector<Tab> getTabs() override {
    setTitle(getLang("city_results"));
    const auto cityRow = [this](std::int32_t id) {
      // With the record at hand the prizes are those for its openTimes; before that, cityPrizeRow
      // falls back on its own default.
      const auto* record = cityWar().results.getCityRewardInfo(mapId());
      return record ? cityPrizeRow(id, CityPrize::Members, record->openTimes)
                    : cityPrizeRow(id, CityPrize::Members);
    };
    return {{"cityBattle_1137", listPage([this] { return warCities(mapId()); }, cityRow, "",
                                         {.gap = 8, .padding = 14}, [this] { return gains(); })},
            {"cityBattle_1138", rankPage([this] { return ranks(); })}};
  }

  RankView ranks() const {
    return {.nameTitle = "rank_role_name",
            .columns = {{"cityBattle_1139"}, {"cityBattle_1140"}},
            .lines = rankLines(
                cityWar().results.getCityWarMeritList(mapId(), 0),
                [](const CityMeritRow& row) {
                  // The two values change places: value2 goes under the first column heading,
                  // value1 under the second.
                  return RankLine{
                      row.rank, row.name, row.id, {grouped(row.value2), grouped(row.value1)}};
                }),
            .none = "cityBattle_1070"};
  }

  void registerAll() override {
    refreshOn<CityStateListRsp, CityMeritListRsp, CityRewardInfoRsp, RewardReminderDrawNotify,
              RewardReminderInfoRsp>();
    // The reminder is gone only after all have heard the answer.
    on<RewardReminderDrawRsp>([this] { getRoot().run(call([this] { refresh(); })); });
  }

  void doLoad() override {
    // First, since it has no answer if the player won nothing: that is known with the next answer.
    if (!cityWar().results.getCityRewardInfo(mapId()))
      cityWar().results.reqCityRewardInfoReq(mapId());
    cityWar().reqCityStateListReq(mapId());
    cityWar().results.reqCityMeritListReq(1, 0, mapId());
    TabUIModule::doLoad();
  }

  void doUnLoad(Reopen reopen) override {
    cityWar().results.noteRead(mapId());
    TabUIModule::doUnLoad(reopen);
  }

  NodeRef initUI() override {
    // The claim bar stands outside the tabs, so it stays in view on both.
    return column({.across = Align::Fill}, {grow(TabUIModule::initUI()), _claim});
  }

  void doRefresh() override {
    TabUIModule::doRefresh();
    // Emptied on every refresh, or each answer would add another bar. It stays empty while there
    // is no record.
    _claim->removeChildren();
    if (!cityWar().results.getCityRewardInfo(mapId())) return;
    const bool waits = CityWarResults::isRewardWaiting(mapId());
    auto claim = wideButton(
        waits ? "common_10014" : "city_claimed",
        [id = cityRewardId(mapId())] { the<MainManager>().reqRewardReminderDrawReq(id); },
        look::ButtonKind::Green);
    claim->setGray(!waits);
    _claim->add(look::bottomBar({claim}));
  }

  NodeRef gains() const {
    const auto* found = cityWar().results.getCityRewardInfo(mapId());
    // Without a record the list of cities simply has no head.
    if (!found) return nullptr;
    const CityRewardInfoRsp& record = *found;
    std::vector<ItemCount> contribution;
    // The contribution is a bare number, so it is wrapped as an item to go through the same
    // prizeBox as the reward lists.
    addItems(contribution, {{GameDef::ITEM_JUNTUAN_GONGXIAN, record.gx}});
    const auto rankPrize = getPaiHangJiangLiCfg(record.type, record.rank, record.openTimes);
    // Worked out for everyone, but its box appears only when isLeader is 1.
    const auto leaderPrize = cityPrize(record.cityId, CityPrize::Leader, record.openTimes);
    const auto figures = getLang("cityBattle_1145", formatNumber(double(record.gj)),
                                 formatNumber(double(record.jg)));
    return section(
        {look::sectionHead(figures + "   " + getLang("cityBattle_1142", record.gx)),
         row({.gap = 8}, {prizeBox(getLang("cityBattle_1144"), fromRewardList(record.gxWpList),
                                   "cityBattle_1143"),
                          prizeBox(getLang("cityBattle_1146"), fromRewardList(record.gjWpList),
                                   "cityBattle_1150")}),
         row({.gap = 8},
             {prizeBox(getLang("city_rank_rewards"), rankPrize, "cityBattle_1147"),
              prizeBox(getLang("cityBattle_1148"), contribution, "cityBattle_1149"),
              record.isLeader == 1 ? prizeBox(getLang("kf_battle_18"), leaderPrize, "cityWarMap_3")
                                   : nullptr})});
  }

  // The same box for the life of the window; doRefresh changes only what is in it.
  const BoxRef _claim = column({.across = Align::Fill}, {});
};
const ModuleRow<CityBattleRewardModule, CityBattleRewardMod> settlement;

}  // namespace
}  // namespace kite
