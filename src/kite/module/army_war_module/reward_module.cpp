// What the army war pays: the preview, the settlement, and who takes part.
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/war/event_state.h"
#include "kite/module/army_war_module/army_war_parts.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "look/festive/banner.h"
#include "look/festive/contest.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Shows what the army war pays, in a preview by kind of reward and in a settlement with the
// player's own claim, and lists the servers taking part. Reward tables depend on the event's open
// day, which is read afresh whenever rewards are drawn. The preview and the settlement therefore
// ask for that day and redraw when it arrives. The settlement also asks for its result and, for a
// chosen tab, for that segment's ranks if they aren't held yet.
std::int32_t openDay() { return the<EventState>().getKfActOpenDay(KfzEvent::ArmyWar); }
// The answer comes later as KfActOpenDayRsp. A window that calls this has to refresh on that
// message, or it keeps showing rewards worked out with the earlier day.
void askOpenDay() { the<EventState>().reqKfActOpenDayReq(KfzEvent::ArmyWar); }

// For reward types where just the first row counts. The check for no rows is needed because
// front() on an empty vector is undefined.
std::vector<ItemCount> firstReward(std::int32_t type) {
  const auto rows = armyWarRewards(type, openDay());
  return rows.empty() ? std::vector<ItemCount>() : rows.front().reward;
}

NodeRef giftRow(const QJZCpaimingCfg& row) {
  return bandRow({.band = row.mingci, .rewards = row.reward, .title = getLang(row.title)});
}

// Keeps the bare pointer and looks the text up when the header is built, so the key must outlive
// the returned function. String literals, as passed here, do.
Header headed(const char* key) {
  return [key] { return row({.padding = {20, 10, 20, 0}}, {note(getLang(key))}); };
}

const ListStyle listStyle{.heights = ListStyle::Heights::Own, .gap = 8, .padding = 14};

const auto preview = dataWindow<ArmyWarRewardsMod>(
    {.title = "warCenter_1031",
     .tabs = {{.label = "arena_1002_final",
               .page = segmentPages([](std::int32_t segment) {
                 // The segment is copied into the inner function, which runs later than this one.
                 // The rewards are fetched inside it, so a redraw uses the open day known by then.
                 return Tab{.page = listPage([=] { return armyWarRewards(segment, openDay()); },
                                             giftRow, "armyWar_no_rewards", listStyle,
                                             headed("armyWar_6"))};
               }),
               .chosen = askOpenDay},
              {.label = "conquest_63",
               .page = listPage(
                   [] {
                     auto rows = armyWarRewards(QJZCpaimingCfg::Finalists, openDay());
                     // Cuts to one row but never grows the list: four rows become one, while none
                     // stay none. A plain resize(1) would add a blank row to an empty list.
                     rows.resize(std::min<std::size_t>(rows.size(), 1));
                     const auto others = armyWarRewards(QJZCpaimingCfg::Participation, openDay());
                     // Adds the first participation row below the finalists' row, so the page has
                     // two rows at most. With neither present the list is empty and shows its "no
                     // rewards" text.
                     if (!others.empty()) rows.push_back(others.front());
                     return rows;
                   },
                   giftRow, "armyWar_no_rewards", listStyle, headed("armyWar_7"))},
              {.label = "armyWar_2",
               .page = listPage([] { return armyWarRewards(QJZCpaimingCfg::Selection, openDay()); },
                                giftRow, "armyWar_no_rewards", listStyle, headed("armyWar_8"))}},
     .refreshOn = messages<KfActOpenDayRsp>()});

NodeRef serverSheet() {
  Nodes cells;
  // Until the server list has arrived this runs over an empty list, and the sheet holds just its
  // note.
  for (const auto& name : armyWar().getSrvList().value_or(std::vector<std::string>()))
    cells.push_back(
        look::inset({.height = 72}, {row({.gap = 10}, {brassIcon("earth-asia-oceania", 34),
                                                       make<Label>(name, look::bodyText(22))})}));
  return sheet({note(getLang("armyWar_servers")), inColumns(std::move(cells), 2)});
}
const auto servers = sheetWindow<ArmyWarSrvListMod>({.title = "armyWar_10",
                                                     .content = [](auto&) { return serverSheet(); },
                                                     .refreshOn = messages<ArmyWarServerListRsp>(),
                                                     .opened =
                                                         [](auto&) {
                                                           // Asks just when no list is held, so later openings
                                                           // reuse the one already received.
                                                           if (!armyWar().getSrvList())
                                                             armyWar().reqArmyWarServerListReq();
                                                         }});

class ArmyWarSettlementModule final : public TabUIModule {
 public:
  ArmyWarSettlementModule() { setTitle(getLang("armyWar_61")); }

 private:
  std::vector<Tab> getTabs() override {
    std::vector<Tab> tabs;
    // Segments count from 1 up to and including armyWarSegments.
    for (std::int32_t segment = 1; segment <= armyWarSegments; ++segment) {
      tabs.push_back({.label = segmentName(segment),
                      .page = rankPage([=] { return finalRanks(segment); }),
                      .chosen = [=] {
                        // Ranks already held are not asked for again when the player switches
                        // between tabs.
                        if (!armyWar().getRankInfo(RankingOfSegment, segment))
                          armyWar().reqArmyWarRankInfoReq(RankingOfSegment, segment);
                      }});
    }
    return tabs;
  }
  int firstTab() const override { return loadData<ArmyWarSettlementMod>().index; }
  void doLoad() override {
    TabUIModule::doLoad();
    armyWar().reqArmyWarJieSuanInfoReq();
    askOpenDay();
  }
  void registerAll() override {
    // The collect answer is among these because the claim button in the head has to change after a
    // claim.
    refreshOn<ArmyWarJieSuanInfoRsp, ArmyWarJieSuanCollectRsp, ArmyWarRankInfoRsp,
              KfActOpenDayRsp>();
    // A change of stage may decide the war, so the result is asked for again; its answer then
    // redraws the window through refreshOn.
    on<KfzStateNotify>([] { armyWar().reqArmyWarJieSuanInfoReq(); });
  }

  static RankView finalRanks(std::int32_t segment) {
    const auto* ranks = armyWar().getRankInfo(RankingOfSegment, segment);
    RankView view{.nameTitle = "armyWar_15",
                  .columns = {{"warCenter_1044", 240}},
                  .rowHeight = 76,
                  .none = "cityBattle_1070"};
    // Before the ranks arrive the view has its columns but no lines, and shows the "none" text.
    if (!ranks) return view;
    view.lines = rankLines(ranks->rankList, [segment](const ArmyWarRankRow& row) {
      auto line = squadLine(row, {});
      // Copies the rank and the segment rather than referring to the row, as the function outlives
      // this loop. The reward is looked up when the cell is drawn and so follows the open day.
      line.last = [=, rank = row.rank] {
        return rewards(armyWarReward(segment, rank, openDay()), {.side = 52, .gap = 6});
      };
      return line;
    });
    return view;
  }

  NodeRef initUI() override {
    // The head sits above the tabs and stays in view whichever segment is chosen.
    return column({.across = Align::Fill}, {_head, grow(TabUIModule::initUI())});
  }
  void doRefresh() override {
    // Emptied first, since headOf builds a new node each time. While no settlement is held the
    // head stays empty, and the tabs still refresh.
    _head->removeChildren();
    if (const auto& info = armyWar().getSettlement()) _head->add(headOf(*info));
    TabUIModule::doRefresh();
  }

  // One of the three reward boxes; an empty item list turns into the note named by none.
  static NodeRef box(const char* title, const std::vector<ItemCount>& items, const char* none) {
    return grow(
        look::inset({.gap = 6, .padding = 8, .across = Align::Middle, .height = 122},
                    {make<Label>(getLang(title), look::bodyText(16, COLOR_5)),
                     items.empty() ? note(getLang(none))
                                   : rewards(items, {.side = 54, .gap = 6, .columns = 3})}));
  }

  static NodeRef headOf(const ArmyWarJieSuanInfoRsp& info) {
    // An empty winner's name means that the war isn't decided yet, so neither a claim button nor
    // reward boxes are built.
    if (info.winName.empty()) return row({.padding = 20}, {note(getLang("armyWar_undecided"))});
    // States above 2 count as 2: a state of 3 becomes Claim(2), while 0 and 1 pass unchanged.
    auto claim = claimButton(Claim(std::min(info.state, 2)),
                             [] { armyWar().reqArmyWarJieSuanCollectReq(); });
    claim->setName("collectSettlement");
    // A rank of 0 stands for no placing. It shows as "--" here and leaves the first reward box
    // below without items.
    const auto squadRank = info.rank == 0 ? "--" : std::to_string(info.rank);
    auto words =
        column({.gap = 4, .across = Align::Start},
               {make<Label>(getLang("armyWar_62", info.winName), look::titleText(24)),
                make<Label>(getLang("armyWar_63", info.winSrv), look::quietText()),
                make<Label>(info.index == 0 ? getLang("armyWar_102")
                                            : getLang("armyWar_64", segmentName(info.index)),
                            look::bodyText(18)),
                make<Label>(getLang("armyWar_65", squadRank), look::bodyText(18))});
    // Each box depends on its own field: rank, top and canyu. With rank 5, top 0 and canyu 1, the
    // first box shows the reward for place 5 of segment info.index, the second its note, and the
    // third the first participation reward.
    return column(
        {.gap = 10, .padding = {14, 10}, .across = Align::Fill},
        {row({.gap = 12}, {make<Sprite>(look::festive::championCup(124)), grow(words), claim}),
         row({.gap = 8},
             {box("arena_1002_final",
                  info.rank == 0 ? std::vector<ItemCount>()
                                 : armyWarReward(info.index, info.rank, openDay()),
                  "armyWar_100"),
              box("kf_battle_15",
                  info.top == 0 ? std::vector<ItemCount>() : firstReward(QJZCpaimingCfg::Finalists),
                  "armyWar_111"),
              box("conquest_63",
                  info.canyu == 0 ? std::vector<ItemCount>()
                                  : firstReward(QJZCpaimingCfg::Participation),
                  "armyWar_101")})});
  }

  // Created once and refilled by doRefresh, so the layout made in initUI keeps pointing to the
  // same box.
  const BoxRef _head = column({.across = Align::Fill}, {});
};
const ModuleRow<ArmyWarSettlementModule, ArmyWarSettlementMod> settlement;

}  // namespace
}  // namespace kite
