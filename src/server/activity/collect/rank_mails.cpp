/*
 * Registers a listener for each of three activities that mails its ranking rewards, with a mail of
 * its own, when the claim stage begins; other stages pass without effect.
 */
#include "kite/rule/activity/collect/ids.h"
#include "server/activity/ranks.h"
#include "server/answer.h"

namespace server {
namespace {

using namespace GameDef;

// The rankings of collections are paid by mail.
const Feature rankMails([] {
  const std::pair<std::int32_t, std::int32_t> mails[] = {
      {YYHD_ACT_12177_ID, 3106}, {YYHD_ACT_12184_ID, 3107}, {YYHD_ACT_12192_ID, 3108}};
  for (const auto& [actId, mail] : mails) {
    onStage(actId, [actId, mail](World& world, const Stage& stage) {
      if (stage.state == ClaimStage) mailRankRewards(world, actId, mail);
    });
  }
});

}  // namespace
}  // namespace server
