// What the conquest tournament pays.
#include "kite/event/service/mail.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/war/event_state.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "kite/module/war_module/conquest/conquest_parts.h"
#include "kite/rule/bands.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// The reward info carries the player's own ranks, while the open day decides which prize rows
// apply, so a band tab needs both answers.
void askRewards() {
  conquest().reqConquestRewardInfo();
  the<EventState>().reqKfActOpenDayReq(KfzEvent::Conquest);
}
std::int32_t openDay() { return the<EventState>().getKfActOpenDay(KfzEvent::Conquest); }

// Serves both rankings: Row is the prize table to read, with its openday, mingci and reward
// columns, and the member pointer picks the rank of the player that belongs to that table. A table
// and a rank from different rankings would mark the wrong band.
template <class Row>
Tab bandTab(const char* label, std::int32_t ConquestRewardInfoRsp::* rank) {
  // Passed as a function because the tabs are built at static initialization, long before the open
  // day is known.
  const auto bands = [] { return rowsForDay(config<Row>(), openDay(), &Row::openday); };
  const auto toRow = [rank](const Row& row) {
    const auto& own = conquest().getRewardInfo();
    // Until the reward info has arrived the own rank is 0, which rewardHead shows as "--".
    return bandRow({.band = row.mingci, .rewards = row.reward, .ownRank = own ? (*own).*rank : 0});
  };
  return {.label = label,
          .page = listPage(bands, toRow, "armyWar_no_rewards",
                           {.heights = ListStyle::Heights::Own, .gap = 8, .padding = 14}),
          .chosen = askRewards};
}

// These two prizes don't depend on a place, so both rows share one band and their own titles. The
// note below them changes to the winning text once the info is held and isServer is 1, and keeps
// the general text before that.
NodeRef commonRewards() {
  constexpr RankBand all{1, -1};
  const auto& own = conquest().getRewardInfo();
  return section(
      {bandRow({.band = all,
                .rewards = conquestReward(ConquestTakingPart, 0, openDay()),
                .title = getLang("conquest_63")}),
       bandRow({.band = all,
                .rewards = conquestReward(ConquestWholeServer, 0, openDay()),
                .title = getLang("conquest_server_reward")}),
       note(getLang(own && own->isServer == 1 ? "conquest_server_won" : "conquest_server_note"))},
      10);
}

NodeRef rewardHead() {
  const auto& own = conquest().getRewardInfo();
  // Zero covers both a player without a rank and an answer that is still on its way.
  const auto rank = [](std::int32_t rank) { return rank == 0 ? "--" : std::to_string(rank); };
  return column({.gap = 4, .across = Align::Fill},
                {figureHeader({{"conquest_places", rank(own ? own->rank : 0)},
                               {"conquest_merit_rank", rank(own ? own->meritRank : 0)}},
                              look::button(getLang("conquest_to_mail"), [] { open(MailMod{2}); },
                                           {.width = 130})),
                 row({.padding = {14, 4}}, {note(getLang("conquest_by_mail"))})});
}

// The two answers arrive separately, so each of them redraws the window.
const auto rewardWindow = dataWindow<ConquestRewardsMod>(
    {.title = "warCenter_1031",
     .header = rewardHead,
     .tabs = {bandTab<SJZBgerenCfg>("conquest_places", &ConquestRewardInfoRsp::rank),
              bandTab<SJZBgongjiCfg>("conquest_merit", &ConquestRewardInfoRsp::meritRank),
              {"conquest_for_all", scrollPage(commonRewards)}},
     .refreshOn = messages<ConquestRewardInfoRsp, KfActOpenDayRsp>()});

}  // namespace
}  // namespace kite
