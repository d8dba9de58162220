/*
 * Remembers the last day a player was there and takes a long enough gap at login for a return.
 * Login notes the presence before it asks isReturning, so a return found just then is told at
 * once.
 */
#include "server/activity/returning.h"

#include "kite/message/role/role.h"
#include "server/answer.h"
#include "server/chat/chat.h"
#include "server/command.h"
#include "server/days.h"

namespace server {
namespace {

constexpr std::int32_t daysAway = 7;

struct Comeback {
  std::int32_t lastDay = 0;  // on which the player was there
  double at = 0;
  std::int32_t away = daysAway + 1;  // days, before the latest return
};

// A last day of 0 means no earlier visit, so it is no return. After day 100, day 107 is a gap of 7
// and too short; day 108 counts.
void notePresence(Player& p) {
  const auto today = dayOf(p.world), last = p.read<Comeback>().lastDay;
  if (last == today) return;
  p.get<Comeback>().lastDay = today;
  if (last != 0 && today - last > daysAway) p.get<Comeback>() = {today, p.world.now, today - last};
}

// The day of return is the first: back on day 108, welcomed through day 114.
bool isWelcomed(const World& world, const State& role) {
  const auto at = role.get<Comeback>().at;
  return at > 0 && dayOf(world) - dayOf(at) < welcomeDays;
}

const Feature returning([] {
  atLogin([](Player& p, auto&) {
    notePresence(p);
    if (isReturning(p)) p.push(BackPlayerStateNotify{1});
  });
  describesSpeaker([](const World& world, const State& role, ChatPlayerInfo& speaker) {
    speaker.isBackPlayer = isWelcomed(world, role);
  });
  // Without this, ten days spent online without a new login would pass for ten days away.
  due("day", [](Player& p, auto) {
    if (isOnline(p.world, p.id)) p.get<Comeback>().lastDay = dayOf(p.world);
  });
  command("comeBack", [](Player& p, const Words& words) {
    auto& comeback = p.get<Comeback>();
    comeback.at = p.world.now;
    comeback.away = words.numberOr(0, daysAway + 1);
  });
});

}  // namespace

double returnedAt(const Player& p) { return p.read<Comeback>().at; }

std::int32_t daysAwayOf(const Player& p) { return p.read<Comeback>().away; }

bool isReturning(const Player& p) { return isWelcomed(p.world, p.state()); }

}  // namespace server
