/*
 * Keeps one table of rewards that features register with reminds(). The client can ask which of
 * them are waiting for a player, and draw one by its id.
 */
#include "server/main/reminders.h"

#include "kite/core/clashes.h"
#include "kite/message/main/main.h"
#include "kite/message/service/task.h"
#include "server/answer.h"
#include "server/rows.h"

namespace server {
namespace {

// Built at the first call, so a feature in another file can register at start-up before this
// file's own globals exist.
std::map<std::int32_t, Reminder>& reminders() {
  static std::map<std::int32_t, Reminder> all;
  return all;
}

const Feature rewardReminders([] {
  answer<RewardReminderInfoReq>([](Player& p, auto&) {
    RewardReminderInfoRsp waiting;
    for (const auto& [id, reminder] : reminders())
      if (reminder.waits(p)) waiting.rewardInfoList.push_back({id, 0});
    return waiting;
  });
  answer<RewardReminderDrawReq>([](Player& p, auto& m) {
    const auto& reminder = required(reminders(), m.id);
    // Asked again at the draw, because the reward may have been claimed since the client got its
    // list.
    if (!reminder.waits(p)) refuse(Code::RewardTaken);
    reminder.claim(p);
    return RewardReminderDrawRsp{m.id};
  });
});

}  // namespace

void reminds(std::int32_t id, Reminder reminder, std::source_location where) {
  claimName("reminder " + std::to_string(id), placeText(where));
  reminders()[id] = std::move(reminder);
}

}  // namespace server
