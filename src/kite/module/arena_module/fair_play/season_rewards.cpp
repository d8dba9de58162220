/*
 * Lists what each rank earns in a season, one band per configuration row, with the viewer's own
 * rank passed to each band and repeated below the list.
 */
#include "kite/event/arena/fair_play.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/module/rank_board.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/arena/fair_play.h"

// What a season of fair play pays by rank.
namespace kite {
namespace {

using namespace engine;

NodeRef seasonRewards(const FairPlayRewardMod& mod) {
  Nodes bands;
  for (const auto& row : config<GPrewardCfg>())
    bands.push_back(bandRow({.band = row.rank, .rewards = row.award, .ownRank = mod.info.rank}));
  // The paid flag changes only the note on top; the bands and the rank line stay the same.
  return sheet(
      {note(getLang(mod.info.isPaid ? "fair_rewards_paid" : "fair_rewards_hint")),
       scrollBeyond(640, column({.gap = 8, .across = Align::Fill}, std::move(bands))),
       centred(getLang("rank_my_rank", rankText(mod.info.rank)), look::bodyText(21, COLOR_5))});
}
const auto rewardWindow =
    sheetWindow<FairPlayRewardMod>({.title = "fair_season_rewards", .content = seasonRewards});

}  // namespace
}  // namespace kite
