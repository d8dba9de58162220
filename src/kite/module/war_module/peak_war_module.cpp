// The window of the peak war.
#include "kite/event/war/peak_war.h"
#include "kite/manager/war/event_state.h"
#include "kite/module/tab_ui_module.h"
#include "kite/module/war_module/peak_war_parts.h"

namespace kite {
namespace {

using namespace engine;

// The stage, bracket, rankings and shop are tabs of one window, and the requests here feed what
// those tabs draw. Answers are not handled one by one: they arrive as events, and the events
// listed in registerAll redraw the window.
class TopWarCoreModule final : public TabUIModule {
  static constexpr double askEvery = 10;

  int firstTab() const override { return loadData<TopWarCoreMod>().index; }

  std::vector<Tab> getTabs() override {
    setTitle(getLang("topWar_1"));
    return {peakStageTab(), peakBracketTab(), peakRankingsTab(), peakShopTab()};
  }

  void doLoad() override {
    askServer();
    TabUIModule::doLoad();
    addCaller(
        "scores",
        [] {
          // The stage is read each time the caller runs, so the polling takes effect when the
          // fighting begins and pauses when it ends, without registering anything anew.
          if (TopWarManager::getState() == PeakFighting) topWar().reqPeakWarMatchTableReq();
        },
        0, askEvery, askEvery);
  }

  void registerAll() override {
    refreshOn<PeakWarServerTableRsp, PeakWarMatchTableRsp, PeakWarPreselectRankRsp,
              PeakWarFinalsRankInfoRsp, PeakWarShopInfoRsp, PeakWarItemExchangeRsp,
              PeakWarRewardsInfoRsp>();
    on<KfzStateNotify>([this](auto& notice) {
      // The notice carries the id of its event, and a change in another one must not reload this
      // window.
      if (notice.id != KfzEvent::PeakWar) return;
      askServer();
      topWar().ranks.renew();
      topWar().reqPeakWarShopInfoReq();
      refresh();
    });
  }

  static void askServer() {
    topWar().reqPeakWarMatchTableReq();
    // The servers and the ranking of corps are drawn by the stage page only during the qualifiers.
    // In other stages the pairs are enough.
    if (TopWarManager::getState() != PeakQualifiers) return;
    topWar().reqPeakWarServerTableReq();
    // The reset comes before the request, so that the answer starts a new list.
    topWar().ranks.resetYxRankList();
    topWar().ranks.reqPeakWarPreselectRankReq(PeakCorpsRanks);
  }
};
const ModuleRow<TopWarCoreModule, TopWarCoreMod> window;

}  // namespace
}  // namespace kite
