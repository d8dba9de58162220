/*
 * Tallies what players do, in total, for the current day and for a limited span of days before it,
 * and answers how much was done in a range of days. did() sets the old day aside when the first
 * deed of a later day comes, then adds to the total and to the day. counted() reads these tallies,
 * unless measures() has registered a function for the name, which then answers from the state.
 */
#include "server/deeds.h"

#include "kite/core/clashes.h"
#include "server/answer.h"

namespace server {
namespace {

struct EarlierDeeds {
  std::map<std::int32_t, Tally> byDay;
};

std::map<DeedName, StateMeasure>& stateMeasures() {
  static std::map<DeedName, StateMeasure> all;
  return all;
}

std::int64_t countIn(const Tally& tally, const Measure& measure) {
  const auto deed = tally.find(measure.what);
  if (deed == tally.end()) return 0;
  const auto subject = deed->second.find(measure.subject);
  return subject == deed->second.end() ? 0 : subject->second;
}

void beginDay(Player& p, Deeds& deeds, std::int32_t day) {
  auto& earlier = p.get<EarlierDeeds>().byDay;
  if (!deeds.ofDay.empty()) earlier[deeds.day] = std::exchange(deeds.ofDay, {});
  // Days up to day - 35 are dropped: on day 100 those to 65 go and 66 to 99 stay, which makes 35
  // with the new day.
  earlier.erase(earlier.begin(), earlier.upper_bound(day - rememberedDays));
  deeds.day = day;
}

void noteLoginDay(Player& p) {
  // A login and the daily event can fall on the same day; today's count lets only the first of
  // them add.
  if (counted(p.state(), Deed::LoginDay, today(p.world)) == 0) did(p, Deed::LoginDay);
}

const Feature deeds([] {
  atLogin([](Player& p, auto&) {
    did(p, Deed::Login);
    noteLoginDay(p);
  });
  due("day", [](Player& p, auto) {
    if (isOnline(p.world, p.id)) noteLoginDay(p);
  });
  // deed NAME COUNT [SUBJECT]
  command("deed", [](Player& p, const Words& words) {
    if (isReadFromState(words.text(0))) refuse(Code::Impossible);
    did(p, words.text(0), words.number(1, 1), words.numberOr(2, 0));
  });
});

}  // namespace

void did(Player& p, DeedName deed, std::int64_t amount, std::int32_t subject) {
  if (amount <= 0) return;
  auto& deeds = p.get<Deeds>();
  if (const auto day = dayOf(p.world); day > deeds.day) beginDay(p, deeds, day);
  for (Tally* tally : {&deeds.totals, &deeds.ofDay}) {
    auto& bySubject = (*tally)[std::string(deed)];
    // Subject 0 holds the sum over all subjects, so a deed without a subject is added only once.
    bySubject[0] += amount;
    if (subject != 0) bySubject[subject] += amount;
  }
}

std::int64_t counted(const State& role, const Measure& measure, Days days) {
  if (const auto read = stateMeasures().find(measure.what); read != stateMeasures().end())
    return read->second(role, measure.subject);
  const auto& deeds = role.get<Deeds>();
  // The totals still include the days that beginDay() has dropped, so the whole past cannot be
  // summed day by day.
  if (days.first == ever.first && days.last == ever.last) return countIn(deeds.totals, measure);
  const auto isCounted = [days](std::int32_t day) { return day >= days.first && day <= days.last; };
  std::int64_t sum = isCounted(deeds.day) ? countIn(deeds.ofDay, measure) : 0;
  if (days.first >= deeds.day) return sum;
  for (const auto& [day, tally] : role.get<EarlierDeeds>().byDay)
    if (isCounted(day)) sum += countIn(tally, measure);
  return sum;
}

std::int64_t counted(const State& role, DeedName deed, Days days) {
  return counted(role, measure(deed), days);
}

void measures(DeedName name, StateMeasure read, std::source_location where) {
  claimName("measure of deed " + std::string(name), placeText(where));
  stateMeasures()[name] = std::move(read);
}

bool isReadFromState(DeedName name) { return stateMeasures().contains(name); }

}  // namespace server
