// Where the peak war stands, in its window and in the war center.
#include "kite/event/war/peak_war.h"
#include "kite/event/war/rules.h"
#include "kite/kit/text/list_text.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/war/event_state.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "kite/module/war_module/bracket.h"
#include "kite/module/war_module/peak_war_parts.h"
#include "kite/module/war_module/war_center.h"
#include "kite/module/war_module/war_parts.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Returns a text key, not the text: state 2 gives "topWar_state_2". The banner translates it
// itself, and the war center does so for the row below, which passes this function on.
std::string stateName(std::int32_t state) { return "topWar_state_" + std::to_string(state); }

NodeRef stageBanner() {
  const auto& notice = the<EventState>().of(KfzEvent::PeakWar);
  return contestBanner("gold peaks trophy-cup", getLang(stateName(notice.state)),
                       {stageClock(notice)},
                       helpButton("TopWarCoreModule:onClickTips", "topWar_rules"));
}

// Who would be in the draw if it were held now.
NodeRef qualifiers() {
  constexpr std::size_t places = 8;
  const auto& ranked = topWar().ranks.getYuXuanRankList(PeakCorpsRanks).held();
  Nodes rows{note(getLang(ranked.empty() ? "topWar_no_qualifiers" : "topWar_qualifiers"))};
  // The note already counts as a row, so the limit is "<=": the eighth corps is added while there
  // are 8 rows, and at 9 the rest is skipped.
  for (const auto& corps : ranked)
    if (rows.size() <= places)
      rows.push_back(look::listRow(
          {rankMark(corps.rank, corps.id == role().junTuanId),
           grow(plainLabel(getCrsName(corps.value2, corps.name), look::bodyText(20), 340)),
           make<Label>(grouped(corps.value), look::bodyText(20, COLOR_5))},
          corps.id == role().junTuanId ? look::picture::RowKind::New
                                       : look::picture::RowKind::Normal,
          54));
  // The line with the servers appears once their state has arrived. Until then the section ends
  // with the corps.
  if (const auto& servers = topWar().getWarServerStateInfo()) {
    std::string names;
    for (const auto& name : servers->serverName) addToList(names, name);
    rows.push_back(note(getLang("topWar_servers", names)));
  }
  return section(std::move(rows));
}

NodeRef pairsOf(std::int32_t round) {
  // This is a copy, because the pairs are reordered below and the manager's list must keep its
  // order.
  auto pairs = topWar().getMatchListInfo(round);
  // Moves the player's own pair to the top and leaves the others in their order: with the own
  // corps in C, the pairs A, B, C, D become C, A, B, D.
  std::ranges::stable_partition(pairs, [](auto& pair) {
    const auto own = role().junTuanId;
    // Without the check for 0, a player who has no corps would match every pair with a bye, whose
    // empty side also has id 0.
    return own != 0 && (pair.first.corpsId == own || pair.second.corpsId == own);
  });
  Nodes cards{look::sectionHead(peakRoundName(round))};
  for (const auto& pair : pairs)
    cards.push_back(
        peakPairCard(pair, [round, id = pair.btlId] { open(TopWarDuiZhanInfoMod{round, id}); }));
  if (pairs.empty()) cards.push_back(note(getLang("topWar_no_pairs")));
  return column({.gap = 8, .across = Align::Fill}, std::move(cards));
}

// Chooses the page by stage. The qualifiers show the ranking, a running war shows its current
// round and the strongholds, and a finished one shows all rounds.
NodeRef stagePage() {
  const auto state = TopWarManager::getState();
  if (state == PeakQualifiers)
    return column({.across = Align::Fill}, {stageBanner(), qualifiers()});
  // State 0, with no war going on, is treated like the results, so the last war's rounds can still
  // be read.
  const bool isOver = state == PeakResults || state == 0;
  Nodes rounds;
  // The newest round comes first. With round 3 as the latest, a finished war lists 3, 2, 1, while
  // a running one stops after 3.
  for (auto round = peakRoundNow(); round >= (isOver ? 1 : peakRoundNow()); --round)
    rounds.push_back(pairsOf(round));
  if (!isOver) rounds.push_back(peakStrongholds(0));
  return column({.across = Align::Fill}, {stageBanner(), section(std::move(rounds), 14)});
}

void enterBattle() {
  if (!TopWarManager::isTopWarOpen()) return showTip("topWar_no_battle");
  const auto own = topWar().getMyBtlId();
  // A player without a battle of their own has id 0 and is sent to the first battle instead. The
  // button in stageBar is labeled "topWar_watch" in that case.
  topWar().reqPeakWarSceneEnterReq(own != 0 ? own : firstPeakBattle);
}

// The bar is built from the same two facts that enterBattle checks: whether the war is open
// decides the gray look, and whether there is an own battle decides the label.
NodeRef stageBar() {
  auto enter = look::button(getLang(topWar().getMyBtlId() != 0 ? "topWar_enter" : "topWar_watch"),
                            enterBattle);
  enter->setGrayLook(!TopWarManager::isTopWarOpen());
  auto prizes = look::button(getLang("activity_1098"), [] { open(TopWarRewardsMod{}); },
                             {.kind = look::ButtonKind::Blue});
  // The rewards button and the row in the war center count with the same method, so their badges
  // agree.
  prizes->setBadge(topWar().countRewards());
  return cityBar({look::button(getLang("topWar_3"), [] { open(TopWarRuleMod{}); },
                               {.kind = look::ButtonKind::Blue}),
                  prizes, enter});
}

// Building this object registers the war before the program's main part runs, so the callbacks
// must not be called here but only when the war center draws its cells.
const WarCenterRow<TopWarCoreMod> centerRow{{.name = "peak",
                                             .title = "topWar_1",
                                             .text = "topWar_text",
                                             .picture = "gold peaks trophy-cup",
                                             .order = 70,
                                             .event = peakWarEvent,
                                             .stageName = stateName,
                                             .badge = [] { return topWar().countRewards(); }}};

}  // namespace

Tab peakStageTab() { return {"topWar_war", scrollPage(stagePage, stageBar)}; }

}  // namespace kite
