/*
 * Builds one notice from a calendar stage and hooks it to logins, corps changes, new stages and
 * skipped runs, so that all of them send the same content.
 */
#include "server/war/event_state.h"

#include "server/answer.h"
#include "server/topics.h"

namespace server {

void announces(EventId event, std::int32_t id, AdjustNotice adjust) {
  const auto announce = [=](World& world, RoleId role, const Stage& stage) {
    KfzStateNotify notice{.id = id,
                          .state = stage.state,
                          .startTime = std::int64_t(stage.from),
                          .endTime = std::int64_t(stage.until),
                          .num = stage.run,
                          .subState = stage.sub};
    if (adjust) adjust(world, role, notice);
    tell(world, role, notice);
  };
  atLogin([=](Player& p, auto&) { announce(p.world, p.id, stageOf(p.world, event)); });
  // Without adjust the notice does not depend on the player, so a change of corps gives no reason
  // to repeat it.
  if (adjust) {
    changed<Role>([=](Player& p, const Role& was) {
      if (p.role.junTuanId != was.junTuanId) announce(p.world, p.id, stageOf(p.world, event));
    });
  }
  const auto announceToAll = [=](World& world, const Stage& stage) {
    for (const auto& [role, presence] : world.online) announce(world, role, stage);
  };
  onStage(event, announceToAll);
  onSkippedRun(event, announceToAll);
}

}  // namespace server
