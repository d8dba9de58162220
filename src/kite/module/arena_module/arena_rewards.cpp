/*
 * Builds two windows, a reward sheet and a tabbed shop, both drawn from config rows joined with
 * the state that ArenaManager holds. Their buttons send requests through the manager, and the
 * answers listed for each window refresh it. The shop requests its purchase counts and the arena
 * info on loading; the sheet's own code requests nothing on opening and shows what the manager
 * already has.
 */
#include "kite/config/arena/arena.h"
#include "kite/event/arena/arena.h"
#include "kite/manager/arena/arena_manager.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/rank_board.h"
#include "kite/module/sheet_window.h"

// Where the arena pays out: the daily rewards by rank, and the shop.
namespace kite {
namespace {

using namespace engine;

ArenaManager& arena() { return the<ArenaManager>(); }

// Unless the reward is ready, one text key serves both the status and the button: common_10002
// once it is claimed, common_10032 in the remaining case.
NodeRef claimLine(const ArenaInfoRsp& info) {
  const bool isReady = info.rankReward == RankRewardReady;
  const char* otherwise = info.rankReward == RankRewardClaimed ? "common_10002" : "common_10032";
  const auto rank = getLang("arena_1018", rankText(info.lastRank));
  const auto status = getLang(isReady ? "common_10031" : otherwise);
  const double now = getServerTime();
  // getZeroLeftTime gives the time left, while countdownTo takes a moment to count to: with 3600
  // seconds left, that is now + 3600.
  auto clock = countdownTo(now + double(getZeroLeftTime(now)), [](double left) {
    return getLang("arena_next_reward", formatTime(left));
  });
  auto claim = wideButton(
      isReady ? "common_10014" : otherwise, [] { arena().reqArenaRankRewardReq(); },
      look::ButtonKind::Green, 180);
  claim->setName("claimRankReward");
  claim->setGray(!isReady);
  auto words = column({.gap = 6, .across = Align::Start},
                      {make<Label>(rank + " (" + status + ")", look::bodyText(18)),
                       row({.gap = 6}, {brassIcon("stopwatch", 22), clock})});
  return row({.gap = 8}, {grow(words), claim});
}

NodeRef rewardBands(const ArenaRewardMod&) {
  // Without arena info a default one stands in, so the bands can be read before the answer has
  // come.
  const auto info = arena().getArenaInfo().value_or(ArenaInfoRsp());
  Nodes bands;
  for (const auto& row : config<JJCJiangLiCfg>()) {
    const auto& band = row.rank;
    bands.push_back(
        bandRow({.band = band,
                 .rewards = row.award,
                 .ownRank = info.lastRank,
                 .title = band.isSingle() ? getLang("arena_1020", band.first) : bandText(band)}));
  }
  return sheet({note(getLang("arena_1019")),
                scrollBeyond(640, column({.gap = 8, .across = Align::Fill}, std::move(bands))),
                claimLine(info)});
}

const auto rankRewards =
    sheetWindow<ArenaRewardMod>({.title = "arena_1002",
                                 .content = rewardBands,
                                 .refreshOn = messages<ArenaInfoRsp, ArenaRankRewardRsp>()});

ShopPoints arenaPoints() {
  const auto& info = arena().getArenaInfo();
  return {"laurels", info ? info->score : 0};
}

Tab shopTab(const char* label, std::int32_t type) {
  // A function rather than a finished list, so that the purchase counts are read when the page
  // asks for them, not when the tabs are made.
  const auto offers = [type] {
    std::vector<ShopOffer> listed;
    for (const auto& row : config<JJCDuiHuanCfg>()) {
      // Nothing is offered before the arena info has arrived: arenaPoints would give 0 until then,
      // and an offer with a price would look too dear.
      if (row.type != type || !arena().getArenaInfo()) continue;
      listed.push_back({{row.item_id, row.item_num},
                        row.integral,
                        arena().getArenaShopList(row.id),
                        row.limit_num,
                        [key = row.id] { arena().reqArenaExchangeReq(key); }});
    }
    return listed;
  };
  return {label,
          listPage(
              offers, [](const ShopOffer& offer) { return shopOfferRow(offer, arenaPoints()); }, "",
              {.gap = 8, .padding = 14},
              [] { return shopHeader(arenaPoints(), "arena_1009", "trade_83"); })};
}

class ArenaExchangeModule final : public TabUIModule {
 public:
  ArenaExchangeModule() { setTitle(getLang("arena_1003")); }

 private:
  std::vector<Tab> getTabs() override {
    // The numbers 1 to 3 are matched against `type` in the rows of JJCDuiHuanCfg; a row with
    // another type appears in no tab.
    return {shopTab("arena_1007", 1), shopTab("bag_tab_resources", 2), shopTab("arena_1008", 3)};
  }
  int firstTab() const override { return loadData<ArenaExchangeMod>().index; }
  void doLoad() override {
    TabUIModule::doLoad();
    arena().reqArenaShopListReq();
    arena().reqArenaInfoReq();
  }
  void registerAll() override { refreshOn<ArenaInfoRsp, ArenaExchangeRsp, ArenaShopListRsp>(); }
};
const ModuleRow<ArenaExchangeModule, ArenaExchangeMod> shop;

}  // namespace
}  // namespace kite
