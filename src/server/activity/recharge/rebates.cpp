/*
 * Registers a stage listener that, once the activity's state is 0, asks `owed` about every role in
 * the world and mails the gold.
 */
#include "server/activity/recharge/rebates.h"

#include "server/service/mail.h"

namespace server {

void mailsForgottenRebates(std::int32_t actId,
                           std::function<std::int64_t(const ActivityProgress&)> owed) {
  onStage(actId, [actId, owed = std::move(owed)](World& world, const Stage& stage) {
    constexpr std::int32_t rebateMail = 3120;
    if (stage.state != 0) return;
    std::vector<std::pair<RoleId, std::int64_t>> receivers;
    // Receivers are gathered before any mail goes out, so that nothing sendMail does can disturb
    // the walk over the roles.
    for (const auto& [id, role] : world.roles)
      if (const auto gold = owed(readRun<ActivityProgress>(world, id, actId)); gold > 0)
        receivers.emplace_back(id, gold);
    for (const auto& [id, gold] : receivers) {
      sendMail(world, id,
               {.cfgId = rebateMail, .args = {gold}, .items = {{kite::GameDef::ITEM_GOLD, gold}}});
    }
  });
}

}  // namespace server
