/*
 * Measures how long a player is online, split by day. The latest visit is kept as a start and the
 * last sign of life; the next login books it under its days and begins a new one. Totals add the
 * open visit to the booked days.
 */
#include "server/login/online_time.h"

#include "server/answer.h"
#include "server/corps/corps.h"

namespace server {
namespace {

// Signs of life are saved no more often than this.
constexpr double noteSeconds = 30;

// A since of 0 means that the player has never logged in.
struct OnlineTime {
  std::int32_t firstDay = 0;
  std::int64_t since = 0, seenAt = 0;          // of the latest visit
  std::map<std::int32_t, std::int64_t> byDay;  // of the visits before it
};

std::int64_t secondsWithin(std::int64_t from, std::int64_t until, Days days) {
  from = std::max(from, std::int64_t(timeOn(days.first)));
  // days.last is included. Comparing first avoids adding 1 to the last day of an open-ended range,
  // which could overflow.
  if (days.last < dayOf(double(until))) until = std::int64_t(timeOn(days.last + 1));
  return std::max<std::int64_t>(until - from, 0);
}

void beginVisit(Player& p) {
  auto& time = p.get<OnlineTime>();
  const auto today = dayOf(p.world), oldest = today - rememberedDays;
  if (time.firstDay == 0) time.firstDay = today;
  // A visit from 23:50 to 00:20 gives 600 seconds to the first day and 1200 to the second. It ends
  // at its last sign of life, so the time away is not counted.
  for (auto day = std::max(dayOf(double(time.since)), oldest); day <= dayOf(double(time.seenAt));
       ++day)
    time.byDay[day] += secondsWithin(time.since, time.seenAt, {day, day});
  time.byDay.erase(time.byDay.begin(), time.byDay.lower_bound(oldest));
  time.since = time.seenAt = std::int64_t(p.world.now);
}

const Feature onlineTime([] { atLogin([](Player& p, auto&) { beginVisit(p); }); });

}  // namespace

std::int64_t onlineSeconds(const Player& p, Days days) {
  const auto& time = p.read<OnlineTime>();
  if (time.since == 0) return 0;
  // Someone offline has been here only until the last sign of life.
  const auto until = isOnline(p.world, p.id) ? std::int64_t(p.world.now) : time.seenAt;
  auto seconds = secondsWithin(time.since, until, days);
  for (const auto& [day, earlier] : time.byDay)
    if (day >= days.first && day <= days.last) seconds += earlier;
  return seconds;
}

std::int32_t firstLoginDay(const Player& p) { return p.read<OnlineTime>().firstDay; }

void noteStillOnline(World& world, RoleId id) {
  if (world.now - double(look(world, id).get<OnlineTime>().seenAt) < noteSeconds) return;
  Player p(world, id);
  p.get<OnlineTime>().seenAt = std::int64_t(world.now);
  p.get<CorpsLife>().seenAt = world.now;
}

}  // namespace server
