/*
 * Records when the player began and when the present corps was joined, and shows both in the
 * anniversary activity. remember updates the record at login and when the corps of a human player
 * changes, while showPast just reads it. The counters "kills" and "rewarded" come from
 * findTreasure.
 */
#include "kite/rule/activity/special/ids.h"
#include "server/activity/run.h"
#include "server/answer.h"
#include "server/login/online_time.h"

// What the anniversary tells of the player's past.
namespace server {
namespace {

using namespace GameDef;

struct Memories {
  std::int64_t createdAt = 0;
  std::int64_t corpsId = 0, joinedAt = 0;
};

// A role that is older than this record began on the day of its first visit.
void remember(Player& p) {
  const Memories was = p.read<Memories>();
  Memories now = was;
  if (now.createdAt == 0) {
    const auto firstDay = firstLoginDay(p);
    // On the first day itself, or if that day is unknown, the present moment is taken instead of a
    // day's start.
    const bool isOld = firstDay != 0 && firstDay < dayOf(p.world);
    now.createdAt = std::int64_t(isOld ? timeOn(firstDay) : p.world.now);
  }
  if (now.corpsId != p.role.junTuanId) {
    now.corpsId = p.role.junTuanId;
    now.joinedAt = std::int64_t(p.world.now);
  }
  if (!sameFields(now, was)) p.get<Memories>() = now;
}

void showPast(Run& run) {
  const auto& past = run.p.read<Memories>();
  const auto left = run.state.cell("rewardnum").number() - run.numberToday("rewarded");
  run.state.setParam(1, past.createdAt);
  // If the table allows 3 and 5 were already rewarded today, this shows 0 and not -2.
  run.state.setParam(2, std::max<std::int64_t>(left, 0));
  run.state.setParam(3, past.joinedAt);
  run.state.setParam(4, run.number("kills"));
}

const RulesRow anniversary(YYHD_ACT_12150_ID, {.prepare = showPast});

const Feature memories([] {
  atLogin([](Player& p, auto&) { remember(p); });
  changed<Role>([](Player& p, const Role& was) {
    if (was.junTuanId != p.role.junTuanId && isHuman(p.id)) remember(p);
  });
});

}  // namespace
}  // namespace server
