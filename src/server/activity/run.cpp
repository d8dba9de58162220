/*
 * Builds what one player sees of a running activity, and keeps that player's progress in it. The
 * constructor refuses an activity that does not run for the player, then read() fills a fresh
 * state from the registered rules, the descriptor's parts and the stored progress. The order
 * inside read() matters, because later steps use the times, parameters and rows that earlier ones
 * wrote. Changes go through changeProgress() and do not alter a state already read, so call read()
 * again to see them there.
 */
#include "server/activity/run.h"

#include "kite/core/clashes.h"
#include "server/activity/draws.h"
#include "server/activity/ranks.h"
#include "server/answer.h"
#include "server/bag/bag.h"

namespace server {
namespace {

using Dated = ActivityProgress::Dated;

// The map lives inside the function because RulesRow objects in other files fill it during static
// initialization, whose order across files is not fixed.
std::map<std::int32_t, ActivityRules>& allRules() {
  static std::map<std::int32_t, ActivityRules> all;
  return all;
}

// Returns a copy, or an empty value for an unknown key, so that looking something up never adds an
// entry to the progress.
template <class Map, class Key>
typename Map::mapped_type valueIn(const Map& map, const Key& key) {
  const auto found = map.find(key);
  return found == map.end() ? typename Map::mapped_type() : found->second;
}

std::int64_t ofToday(const Dated& dated, const World& world) {
  // While an earlier day is looked at (AsOf), what has begun since stays counted.
  return dated.day >= dayOf(world) ? dated.ofDay : 0;
}

// The right side is worked out from the old value before it is replaced, so the day's count
// restarts when the day changes. With count 5, day 10 and ofDay 2, adding 3 on day 10 gives 8, 10,
// 5; on day 11 it gives 8, 11, 3. The day never moves back, even while an earlier one is looked
// at.
void addTo(Dated& dated, std::int64_t amount, const World& world) {
  dated = {dated.count + amount, std::max(dated.day, dayOf(world)), ofToday(dated, world) + amount};
}

// The dereference relies on runsFor having found the activity, and on refuse not returning.
const Activity& runningActivity(const Player& p, std::int32_t actId) {
  if (!runsFor(p, actId)) refuse(Code::ActivityOver);
  return *findActivity(actId);
}

}  // namespace

RulesRow::RulesRow(std::int32_t actId, ActivityRules rules, std::source_location where) {
  claimName("rules of activity " + std::to_string(actId), placeText(where));
  allRules().emplace(actId, std::move(rules));
}

// An activity without registered rules gets an empty set, so callers test the single rule and
// never the result itself.
const ActivityRules& rulesOf(std::int32_t actId) {
  static const ActivityRules none;
  const auto found = allRules().find(actId);
  return found == allRules().end() ? none : found->second;
}

bool runsFor(const Player& p, std::int32_t actId) {
  const auto& isOpenTo = rulesOf(actId).isOpenTo;
  return findActivity(actId) && isRunning(p.world, actId) && (!isOpenTo || isOpenTo(p));
}

std::optional<ActIconInfo> iconOf(const World& world, std::int32_t actId) {
  const Stage stage = stageOf(world, actId);
  if (stage.state == 0) return {};
  // Without an end of the play stage, play lasts as long as the run.
  const double playEnd = stageEnds(world, actId, PlayStage);
  return ActIconInfo{.id = actId,
                     .status = 1,
                     .dangCi = stage.grade,
                     .time1 = std::int64_t(stage.runFrom),
                     .time2 = std::int64_t(playEnd > 0 ? playEnd : stage.runUntil),
                     .time3 = std::int64_t(stage.runUntil)};
}

ActivityState stateOf(const World& world, std::int32_t actId) {
  return {.icon = iconOf(world, actId)
                      .value_or(ActIconInfo{.id = actId, .dangCi = stageOf(world, actId).grade})};
}

// Counts within the play time of the icon, which a span rule may have set for this player alone.
// The end is exclusive: one second is taken off, so play that ends at midnight has the day before
// as its last. Span Today gives 0 once that day is over, while Ever ignores the times altogether.
std::int64_t countOf(const World& world, RoleId roleId, const ActIconInfo& icon,
                     const Count& count) {
  const State& role = look(world, roleId);
  const bool isEndless = double(icon.time2) >= never;
  const Days days =
      isEndless ? ever : Days{dayOf(double(icon.time1)), dayOf(double(icon.time2) - 1)};
  const auto now = dayOf(world);
  switch (count.span) {
    case Count::Span::None:
      return 0;
    case Count::Span::Run:
      return counted(role, count.measure, days);
    case Count::Span::Today:
      return now <= days.last ? counted(role, count.measure, today(world)) : 0;
    case Count::Span::Ever:
      return counted(role, count.measure);
    case Count::Span::Own:
      return valueIn(readRun<ActivityProgress>(world, roleId, icon.id).numbers, count.measure.what)
          .count;
    case Count::Span::Days:
      break;
  }
  // This counts the days on which anything was done, not the amounts: 3, 0 and 5 on three days
  // make 2. It looks back no further than the remembered days.
  std::int64_t found = 0;
  for (auto day = std::max(days.first, now - rememberedDays); day <= std::min(days.last, now);
       ++day)
    found += counted(role, count.measure, {day, day}) > 0;
  return found;
}

Run::Run(Player& player, std::int32_t actId, Reading reading)
    : p(player),
      id(actId),
      activity(runningActivity(player, actId)),
      rules(rulesOf(actId)),
      _reading(reading) {
  read();
}

// Starts from a new state, so that repeated calls do not add up the number on the icon. The span
// comes first because the counts depend on its times, and update comes before the counts because
// it may change what they read. prepare must precede goals and offers, which can depend on what it
// writes.
void Run::read() {
  state = {*iconOf(p.world, id), {.id = id}, true};
  if (rules.span) rules.span(*this);
  if (rules.update && _reading != Reading::WithoutUpdate) rules.update(*this);
  for (const auto& [number, counts] : activity.params) state.setParam(number, count(counts));
  for (const Part& part : activity.parts) {
    if (part.goals && part.goals->counts)
      state.setParam(part.goals->counterIn, count(part.goals->counts));
    if (part.draw) readDraw(*this, *part.draw);
    if (part.ranks) readRanks(*this, *part.ranks);
  }
  if (rules.prepare) rules.prepare(*this);
  for (const Part& part : activity.parts) {
    if (part.goals) readGoals(*part.goals);
    if (part.offers) readOffers(*part.offers);
  }
  // Rows were put in part by part; here they get the order of their index, and those with the same
  // index keep their order.
  std::ranges::stable_sort(state.detail.detailList, {}, &ActDetailRow::index);
  // Once play is over, only goals and ranks can still add to the number on the icon.
  for (const Part& part : activity.parts)
    if (isPlayed() || part.goals || part.ranks) state.icon.num += waitingIn(state, part);
  if (rules.detail) rules.detail(*this);
}

// Under the rules with a counter, a goal has a row only once it is claimed.
void Run::readGoals(const Goals& goals) {
  const bool hasRows = goals.rule == GoalRule::RowStatus || goals.rule == GoalRule::RowValue;
  const auto& taken = progress().taken;
  for (const Goal& goal : goalsOf(state, goals)) {
    const Dated claims = valueIn(taken, goal.key);
    const bool isClaimed = (goals.isDaily ? ofToday(claims, p.world) : claims.count) > 0;
    if (!hasRows && !isClaimed) continue;
    ActDetailRow& row = state.put(goal.key);
    // A goal without a count of its own keeps the value that prepare put into the row, unless the
    // goal brings a higher one.
    row.value = goal.counts ? count(goal.counts) : std::max(row.value, goal.value);
    // The order of the cases decides: a claimed goal stays claimed after it expires, and an
    // expired one cannot be claimed even if its need is met.
    row.status = isClaimed                                       ? ActClaimed
                 : goal.isExpired                                ? ActExpired
                 : goal.locked.empty() && row.value >= goal.need ? ActClaimable
                                                                 : ActUnmet;
  }
}

// A purchase may put another pack on offer, whose purchases are then written too.
void Run::readOffers(const Offers& offers) {
  std::set<std::int32_t> written;
  // Another pass follows only if this one wrote a bought pack for the first time. If pack A is
  // bought and brings up pack B, the second pass writes B; with B not bought, the loop ends. As a
  // key is new only once, packs already written cannot keep it going.
  for (bool isNew = true; std::exchange(isNew, false);) {
    for (const Pack& pack : packsOf(state, offers)) {
      const auto bought = offers.isDaily || pack.isDaily ? takenToday(pack.key) : taken(pack.key);
      ActDetailRow& row = state.put(pack.key);
      row.value = bought;
      // A limit of 0 means no limit, so such a pack never shows as claimed.
      row.status = pack.limit > 0 && bought >= pack.limit ? ActClaimed : ActClaimable;
      // Each pack has its own parameter: with boughtIn 3, pack number 2 writes parameter 4.
      if (offers.boughtIn != 0) state.setParam(offers.boughtIn + pack.number - 1, bought);
      isNew |= written.insert(pack.key).second && bought > 0;
    }
  }
}

bool Run::isPlayed() const { return stageOf(p.world, id).state == PlayStage; }

// The day of the start is day 1, so a run begun on day 100 is in its third on day 102.
std::int32_t Run::day() const { return dayOf(p.world) - dayOf(double(state.icon.time1)) + 1; }

// The activity's own rule is asked first. If it gives nothing, the number kept under that name
// counts. A name with a space would then silently read as 0, hence the exception.
std::int64_t Run::count(const Count& count) {
  if (count.span == Count::Span::Own && rules.count)
    if (const auto own = rules.count(*this, count.measure.what)) return *own;
  // A name with an argument is always worked out; nobody counts under it.
  if (count.span == Count::Span::Own && count.measure.what.find(' ') != std::string::npos)
    throw std::logic_error("no rule works out the count " + count.measure.what);
  return countOf(p.world, p.id, state.icon, count);
}

const ActivityProgress& Run::progress() const {
  return readRun<ActivityProgress>(p.world, p.id, id);
}
ActivityProgress& Run::changeProgress() { return ofRun<ActivityProgress>(p, id); }

std::int64_t Run::number(const std::string& name) const {
  return valueIn(progress().numbers, name).count;
}

std::int64_t Run::numberToday(const std::string& name) const {
  return ofToday(valueIn(progress().numbers, name), p.world);
}

// An amount of 0 leaves the progress untouched and creates no entry.
void Run::add(const std::string& name, std::int64_t amount) {
  if (amount != 0) addTo(changeProgress().numbers[name], amount, p.world);
}

// Only the difference is added, and it also goes into today's count: from 10 down to 4 adds -6 to
// both.
void Run::set(const std::string& name, std::int64_t value) { add(name, value - number(name)); }

std::vector<std::int64_t> Run::list(const std::string& name) const {
  return valueIn(progress().lists, name);
}

// Compares first, so that writing the same values again does not count as a change.
void Run::setList(const std::string& name, std::vector<std::int64_t> values) {
  if (values != list(name)) changeProgress().lists[name] = std::move(values);
}

std::string Run::text(const std::string& name) const { return valueIn(progress().texts, name); }

void Run::setText(const std::string& name, std::string value) {
  if (value != text(name)) changeProgress().texts[name] = std::move(value);
}

std::int64_t Run::taken(std::int32_t key) const { return valueIn(progress().taken, key).count; }

std::int64_t Run::takenToday(std::int32_t key) const {
  return ofToday(valueIn(progress().taken, key), p.world);
}

void Run::markTaken(std::int32_t key, std::int64_t times) {
  addTo(changeProgress().taken[key], times, p.world);
}

// Drops the total and today's count together, so the key can be claimed or bought as if for the
// first time.
void Run::forgetTaken(std::int32_t key) {
  if (progress().taken.contains(key)) changeProgress().taken.erase(key);
}

void Run::give(const std::vector<ItemCount>& items, std::int64_t times) {
  for (const auto& [itemId, amount] : items) server::give(p, itemId, amount * times);
}

void Run::take(const std::vector<ItemCount>& items, std::int64_t times) {
  for (const auto& [itemId, amount] : items)
    if (amount != 0) server::take(p, itemId, amount * times);
}

void Run::takeGold(std::int64_t gold) { take({{GameDef::ITEM_GOLD, gold}}); }

// A time that is already reached sets no reminder. The scheduler takes a delay, hence the
// subtraction.
void Run::remindAt(double time) {
  if (time > p.world.now) p.later(time - p.world.now, "activityReminder", id);
}

}  // namespace server
