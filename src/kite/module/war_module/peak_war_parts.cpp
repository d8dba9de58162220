/*
 * Turns the data of the peak war into the names, outcomes and nodes that its pages draw. A pair
 * reaches the screen through peakPairCard, which has its sides and its winner translated
 * separately and gives the result to the versus row. State is read from topWar(), role() and the
 * config tables at the moment of the call and is not kept here, so a page must be built again to
 * show a change.
 */
#include "kite/module/war_module/peak_war_parts.h"

#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/war_module/bracket.h"
#include "kite/module/war_module/war_parts.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

std::int32_t peakRoundNow() {
  // Searches from the last round down, so the latest round with pairs wins: with pairs in rounds 1
  // and 2 only, the result is 2. Round 1 is not looked at, since it is the answer anyway when
  // nothing is found.
  for (std::int32_t round = peakWarRounds; round > 1; --round)
    if (!topWar().getMatchListInfo(round).empty()) return round;
  return 1;
}

std::string peakRoundName(std::int32_t round) {
  // The clamp keeps the text key within the existing rounds: round 0 reads "topWar_round_1".
  return getLang("topWar_round_" + std::to_string(std::clamp(round, 1, peakWarRounds)));
}

VersusSide peakSideOf(const PeakWarSide& side) {
  // An empty side leaves before the comparison below. Otherwise a player without a corps, whose id
  // is 0 as well, would see the bye marked as their own.
  if (side.corpsId == 0) return {.name = getLang("topWar_bye")};
  return {.name = side.name,
          .text = side.srvName + "   " + formatNumber(double(side.power)),
          .isOwn = side.corpsId == role().junTuanId};
}

Outcome peakOutcomeOf(const PeakWarPair& pair) {
  // The winner is a corps id, not a position. 0 means undecided, and an id other than the first
  // corps' counts for the second.
  return pair.winner == 0                    ? Outcome::Open
         : pair.winner == pair.first.corpsId ? Outcome::First
                                             : Outcome::Second;
}

NodeRef peakStrongholds(std::int32_t battleId) {
  Nodes cells;
  for (const auto& row : config<DFDJjudianCfg>()) {
    const auto* state = topWar().getCityStateList(battleId, row.id);
    // A stronghold without a state in this battle is drawn like one that nobody holds.
    const auto holder = state ? state->corpsId : 0;
    cells.push_back(
        look::inset({.padding = {10, 6}, .across = Align::Fill},
                    {plainLabel(getLang(row.name), look::bodyText(17, holderColor(holder)), 250),
                     make<Label>(getLang("topWar_rate", row.score), look::quietText(15))}));
  }
  // An odd number of cells gets an empty one, so that both columns are equally long: 5 cells
  // become 6.
  if (cells.size() % 2 == 1) cells.push_back(make<Node>());
  return column({.gap = 8, .across = Align::Fill},
                {look::sectionHead(getLang("topWar_strongholds")), inColumns(std::move(cells), 2)});
}

NodeRef peakPairCard(const PeakWarPair& pair, std::function<void()> tapped, float width) {
  const auto score = grouped(pair.first.score) + " : " + grouped(pair.second.score);
  auto card = versus({.sides = {peakSideOf(pair.first), peakSideOf(pair.second)},
                      .outcome = peakOutcomeOf(pair),
                      .height = 100,
                      .width = width,
                      .middle = make<Label>(score, look::outlinedText(17))});
  // A pair with a bye has no battle to look at, so its card ignores the handler it was given.
  if (tapped && pair.second.corpsId != 0)
    onTap(*card, std::move(tapped), {.look = TapStyle::Look::Bright});
  return card;
}

void offerPeakEnergy() {
  const auto bought = topWar().getEnergyInfo().buyTimes;
  // The table is keyed by the number of the purchase: after 2 purchases, row 3 holds the next
  // price. No such row means that the limit is reached.
  const auto* offer = config<DFDJnengliangCfg>().find(bought + 1);
  if (!offer) return showTip("topWar_no_energy", getMaxBuyEnergy());
  // The price shown belongs to one certain purchase. The condition compares the count with the one
  // read above, so the offer no longer holds once another purchase has gone through.
  ask({.name = "TopWarModule:buyEnergy",
       .text = getLang("topWar_buy_energy", offer->cost, offer->count),
       .still = [bought] { return topWar().getEnergyInfo().buyTimes == bought; },
       .yes = [] { topWar().reqPeakWarSpecialEnergyBuyReq(); }});
}

}  // namespace kite
