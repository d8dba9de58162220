#include "kite/event/service/rank.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/screen/player_card.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/rank_manager.h"
#include "kite/message/role/role.h"
#include "kite/module/data_window.h"
#include "kite/module/rank_board.h"
#include "kite/module/sheet_window.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/showcase.h"
#include "look/widgets/check_box.h"

namespace kite {
namespace {

using namespace engine;

constexpr std::int32_t weeklyChampions = 1;  // the page of the hall of fame

struct RankingTab {
  const char *label, *score;
};
constexpr RankingTab rankingTabs[] = {{"rank_power", "rank_power"},
                                      {"rank_campaign", "rank_stars"},
                                      {"rank_merit", "rank_merit"},
                                      {"rank_corps", "rank_power"},
                                      {"rank_arena", "army_45"},
                                      {"rank_pirates", "rank_week_wins"},
                                      {"rank_prosperity", "rank_prosperity"},
                                      {"rank_carriers", "rank_power"}};

RankManager& ranks() { return the<RankManager>(); }

RankLine lineOf(std::int32_t type, const RankData& row) {
  RankLine line{.rank = row.rank,
                .name = row.name,
                .playerId = row.id,
                .cells = {std::to_string(row.level), groupedNumber(row.value)}};
  if (type == RankType::Corps) {
    line.playerId = 0;
    line.isOwn = row.id == role().junTuanId;
    line.cells.front() = std::to_string(row.value1);
  } else if (type == RankType::Carriers) {
    line.cells.front() = row.value2;
    line.tapped = [id = row.id, index = std::int32_t(row.value1)] {
      ranks().reqShipRankData(id, index);
    };
  }
  return line;
}

RankView rankingView(std::int32_t type, const char* score) {
  const RankColumn first = type == RankType::Corps      ? RankColumn{"rank_members", 90}
                           : type == RankType::Carriers ? RankColumn{"rank_carrier", 170}
                                                        : RankColumn{"rank_lv", 80};
  RankView view{.nameTitle = type == RankType::Corps ? "rank_team_name" : "rank_name",
                .columns = {first, {score, 120}},
                .lines = rankLines(ranks().getRankInfoByType(type), std::bind_front(lineOf, type)),
                .podium = true};
  if (type == RankType::Corps) view.ownRank = "rank_my_team";
  if (ranks().hasMore(type)) view.more = [type] { ranks().reqRankInfo(type); };
  if (const auto* own = ranks().getSelfRank(type)) {
    view.own = lineOf(type, *own);
    if (type == RankType::Carriers) {
      view.action = look::checkBox(getLang("rank_showCarrier"), own->level == 0,
                                   [](bool isShown) { ranks().reqShipRankSetState(!isShown); });
    }
  }
  return view;
}

NodeRef fameRow(const FameInfo& champion) {
  auto words = column({.gap = 4, .across = Align::Start},
                      {make<Label>(getLang("rank_fameWeek", champion.session), look::quietText()),
                       honoredName(champion.id, champion.name, look::titleText(24))});
  auto line =
      look::listRow({brassIcon("trophy-cup", 68), grow(words),
                     make<Label>(groupedNumber(champion.value), look::bodyText(21, COLOR_5))});
  onTap(*line, [id = champion.id] { lookAtPlayer(id); });
  return line;
}

std::vector<Tab> allTabs() {
  std::vector<Tab> tabs;
  for (const auto& [label, score] : rankingTabs) {
    const auto type = RankManager::getTypeByIndex(std::int32_t(tabs.size()) + 1);
    tabs.push_back({.label = label,
                    .page = rankPage(std::bind_front(rankingView, type, score)),
                    .chosen = [type] { ranks().reqRankInfo(type, 1); }});
  }
  tabs.push_back({.label = "rank_fame",
                  .page = listPage([] { return ranks().getMingRenInfo(weeklyChampions); }, fameRow,
                                   "rank_fameNone"),
                  .chosen = [] { ranks().reqRankInfo(RankType::HallOfFame, weeklyChampions); }});
  return tabs;
}

// All of the server's rankings, in two lines of tabs.
class RankModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("rank_title"));
    return allTabs();
  }
  look::TabsStyle tabsStyle() const override { return {.height = 46, .columns = 5}; }
  int firstTab() const override { return loadData<RankMod>().index; }
  void registerAll() override {
    refreshOn<RankInfoRsp, ShipRankSetStateRsp>();
    on<TimeTriggerNotify>([this](auto& trigger) {
      if (trigger.hours == 0) tabs().askAgain();  // a week may have ended
    });
  }
};
const ModuleRow<RankModule, RankMod> table{{.number = 704}};
const MainEntry<RankMod> entry{{.name = "rank_title", .icon = "trophy", .order = 21}};

NodeRef carrierSheet(const RankShipMod& mod) {
  const auto carrier = carrierOf(mod.shipData);
  if (!carrier) return nullptr;
  Nodes lines;
  for (const auto& [id, value, scale] : getKeysAndValues(*carrier))
    lines.push_back(propertyLine(id, value));
  std::vector<ItemCount> pieces;
  for (const auto id : carrier->data.weaponList) pieces.push_back({id});
  return sheet({presented(carrier->row->color, shipCard(carrier->data, 140),
                          subColorStr(shipName(*carrier))),
                inColumns(std::move(lines), 2),
                pieces.empty() ? nullptr : rewards(pieces, {.side = 72})});
}
const auto carrierWindow =
    sheetWindow<RankShipMod>({.title = "rank_carrier", .content = carrierSheet});

}  // namespace
}  // namespace kite
