/*
 * Answers two requests about festival gifts: which festival is today and whether its gift is
 * taken, and the claim itself. Both look up the festival again by today's calendar date. The
 * player's record holds just the key of the last festival claimed.
 */
#include <chrono>

#include "kite/config/activity/cell.h"
#include "kite/message/activity/activity.h"
#include "kite/message/activity/services.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/days.h"

// Each festival day has one gift for every player.
namespace server {
namespace {

using activity::activityTable;

struct FestivalGifts {
  std::int32_t lastClaimed = 0;
};

std::int32_t festivalToday(const World& world) {
  using namespace std::chrono;
  const year_month_day date{sys_days(days(dayOf(world)))};
  // One decimal number with the year first: 5 March 2024 becomes 20240305, to be compared with
  // jieritime.
  const auto number =
      int(date.year()) * 10000 + int(unsigned(date.month())) * 100 + int(unsigned(date.day()));
  for (auto festival : activityTable("JieRiShijianCfg").entries())
    if (festival["jieritime"].number() == number) return std::int32_t(festival.key());
  return 0;
}

const Feature festival([] {
  answer<ActFestivalReq>([](Player& p, auto&) {
    const auto id = festivalToday(p.world);
    return ActFestivalRsp{id, id != 0 && p.read<FestivalGifts>().lastClaimed == id};
  });
  answer<ActFestivalGetReq>([](Player& p, auto& m) {
    // The id 0 stands for no festival; without the first test, a request with 0 would match an
    // ordinary day.
    if (m.id == 0 || m.id != festivalToday(p.world)) refuse(Code::ActivityOver);
    // Stores the id and tests the old one in one step; on a repeat both are equal, so the record
    // stays as it was.
    if (std::exchange(p.get<FestivalGifts>().lastClaimed, m.id) == m.id)
      refuse(Code::ActivityClaimed);
    for (const auto& [itemId, count] :
         activityTable("JieRiRewardCfg").step(levelOf(p.role))["reward"].items())
      give(p, itemId, count);
    return ActFestivalGetRsp{m.id, 1};
  });
});

}  // namespace
}  // namespace server
