/*
 * Draws the knockout tree of the peak war, with columns of four, two and one matches. At each
 * refresh bracketNow() builds a complete description from the pairs that topWar() holds, and the
 * page hands it to its view, so no layout is kept between refreshes. peakBracketTab() offers the
 * page to the window.
 */
#include "kite/event/war/peak_war.h"
#include "kite/module/war_module/bracket.h"
#include "kite/module/war_module/peak_war_parts.h"
#include "kite/module/war_module/war_parts.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

Bracket bracketNow() {
  constexpr float firstColumn = 106, column = 213, top = 150, below = 110;
  // Read at round - 1 for every round, so it needs an entry for each up to peakWarRounds.
  constexpr int matches[] = {4, 2, 1};
  constexpr float aboveIt = 140;  // the title and the tabs
  const float height = bracketHeight(900, aboveIt),
              step = (height - top - below) / float(matches[0] - 1);
  Bracket bracket{.size = {640, height}, .split = height, .cup = {532, 210}};
  int first = 0;
  for (std::int32_t round = 1; round <= peakWarRounds; ++round) {
    const auto pairs = topWar().getMatchListInfo(round);
    const int count = matches[round - 1], spread = 4 / count;
    const float x = firstColumn + column * float(round - 1);
    bracket.days.push_back({x, peakRoundName(round)});
    for (int at = 0; at < count; ++at) {
      // Places a match midway between those that feed it. In round 2 the spread is 2, so its
      // matches stand 0.5 and 2.5 steps below the top; the final has spread 4 and stands at 1.5.
      BracketMatch match{.centre = {x, top + step * (float(spread * at) + float(spread - 1) / 2)},
                         .sides = {{}, {}}};
      // A match without a pair stays in the tree with empty sides and no tap handler.
      if (at < std::ssize(pairs)) {
        const auto& pair = pairs[std::size_t(at)];
        match.sides = {peakSideOf(pair.first), peakSideOf(pair.second)};
        match.outcome = peakOutcomeOf(pair);
        match.tapped = [round, id = pair.btlId] { open(TopWarDuiZhanInfoMod{round, id}); };
        if (pairs.size() == 1 && pair.winner != 0)  // the final
          bracket.champion = match.sides[match.outcome == Outcome::First ? 0 : 1];
      }
      // Both numbers index bracket.matches, where the rounds follow each other. The last match of
      // round 1 is 3 and leads to 0 + 4 + 3 / 2 = 5, the second of round 2.
      if (round < peakWarRounds) bracket.ways.push_back({first + at, first + count + at / 2});
      bracket.matches.push_back(std::move(match));
    }
    first += count;
  }
  // Rounds count from 1, the columns from 0.
  if (TopWarManager::getState() >= PeakMuster && TopWarManager::getState() <= PeakPause)
    bracket.today = peakRoundNow() - 1;
  return bracket;
}

class BracketPage final : public BasePage {
  NodeRef initUI() override { return grow(_view); }
  void doRefresh() override { _view->show(bracketNow()); }

  const Ref<BracketView> _view = make<BracketView>();
};

}  // namespace

Tab peakBracketTab() {
  return {"topWar_bracket", [] { return std::make_unique<BracketPage>(); }};
}

}  // namespace kite
