/*
 * Claims for players what they would lose at the end of a day, a week or a membership, and mails
 * the items. Features register their claims with lastsUntil, and claimWhatLasts runs those whose
 * end has come. mailUnclaimed wraps such a run: it sets the clock to the given moment, gathers the
 * items in a parcel and sends them as one mail.
 */
#include "server/service/unclaimed.h"

#include "engine/log.h"
#include "server/answer.h"
#include "server/as_of.h"
#include "server/bag/parcel.h"

namespace server {
namespace {

struct Perishable {
  Lasting end;
  std::function<void(Player&, double)> claimAll;
};
std::vector<Perishable>& perishables() {
  static std::vector<Perishable> all;
  return all;
}

const Feature unclaimed([] {
  due("dayOver", [](Player& p, std::int64_t number) {
    constexpr std::int32_t yesterdaysMail = 2101;
    const auto day = std::int32_t(number);
    if (isStandIn(p)) return;
    const double now = p.world.now;
    // The week has ended too if the present one began later than the week of the finished day.
    const bool isWeekOver = weekOf(p.world) > mondayBefore(day);
    // One second before the next day starts, so that whatever asks for today still gets the
    // finished day. The claims receive the real time separately, in now, which was read before the
    // clock is set back.
    mailUnclaimed(p, timeOn(day + 1) - 1, {.cfgId = yesterdaysMail}, [&] {
      isWeekOver ? claimWhatLasts(p, {Lasting::Day, Lasting::Week}, now)
                 : claimWhatLasts(p, {Lasting::Day}, now);
    });
  });
});

}  // namespace

bool wasThere(const Player& p, Days days) {
  return !isStandIn(p) && counted(p.state(), Deed::LoginDay, days) > 0;
}

void lastsUntil(Lasting end, std::function<void(Player&, double)> claimAll) {
  perishables().push_back({end, std::move(claimAll)});
}

void claimWhatLasts(Player& p, std::initializer_list<Lasting> ends, double now) {
  // The first round can bring merit or complete a goal, and the second claims what that earned.
  for (int round = 1; round <= 2; ++round)
    for (const auto& [end, claimAll] : perishables())
      if (std::ranges::count(ends, end) > 0) wasGranted([&] { claimAll(p, now); });
}

void mailBeforeLeaving(Player& p) {
  if (isStandIn(p)) return;
  const double now = p.world.now;
  mailUnclaimed(p, now, {.cfgId = leaversMail}, [&] { claimWhatLasts(p, {Lasting::Corps}, now); });
}

void mailUnclaimed(Player& p, double moment, SystemMail mail,
                   const std::function<void()>& claimAll) {
  {
    // The inner block destroys the parcel and the changed clock before the mail is sent.
    const AsOf then(p.world, moment);
    Parcel parcel(p);
    wasGranted(claimAll);  // a refusal must not keep other rewards, or those of other players
    mail.items = std::move(parcel.items);
  }
  if (!mail.items.empty()) sendMail(p, mail);
}

bool wasGranted(const std::function<void()>& claim) {
  try {
    claim();
    return true;
  } catch (const Refusal&) {
    // A refusal is an ordinary outcome here and is not logged, unlike the other exceptions below.
    return false;
  } catch (const std::exception& error) {
    engine::logLine("The local server failed in a claim for a player who is away: " +
                    std::string(error.what()));
    return false;
  }
}

}  // namespace server
