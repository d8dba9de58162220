/*
 * Shows a notice whose times are copied from the stages of the peak war. It is open only while the
 * war runs, and followWar sets its icon. Each new stage of the war calls tellActivities, so that
 * players hear of the change.
 */
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/war/peak_war.h"
#include "server/activity/run.h"
#include "server/answer.h"

// The notice of the peak war runs as long as the war.
namespace server {
namespace {

void followWar(Run& run) {
  const Stage war = stageOf(run.p.world, peakWarEvent);
  auto& icon = run.state.icon;
  icon.time1 = std::int64_t(war.runFrom);
  icon.time2 = icon.time3 = std::int64_t(war.runUntil);
  icon.param = std::int64_t(stageBegins(run.p.world, peakWarEvent, PeakMuster));
}

const RulesRow peakWarNotice(GameDef::YYHD_ACT_12142_ID,
                             {.isOpenTo =
                                  [](const Player& p) { return isRunning(p.world, peakWarEvent); },
                              .span = followWar});

const Feature following([] {
  onStage(peakWarEvent, [](World& world, auto&) { tellActivities(world); });
});

}  // namespace
}  // namespace server
