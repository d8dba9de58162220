/*
 * Checks the tables of an activity by reading them as the game does, through goalsOf, packsOf,
 * prizesOf and bandsOf, and collects what is wrong as sentences. problemsOf makes one Checker for
 * each grade, whose constructor does all the work and leaves its findings in `problems`.
 * replaceTable passes problemsOfTable on as a callback, which maps a table name back to the
 * activities that may read it.
 */
#include "kite/rule/activity/tables.h"

#include "engine/log.h"
#include "kite/config/activity/task.h"
#include "kite/config/armory/armory.h"
#include "kite/config/named_table.h"

namespace kite::activity {
namespace {

// The state holds only the id and the grade, without rows or parameters from a server, so the
// readers must cope with hasDetail being false.
class Checker {
 public:
  Checker(const Activity& activity, std::int32_t grade)
      : _state{.icon = {.id = activity.id, .dangCi = grade}} {
    that(_state.common().id != 0, "ActivityCommonCfg has no row for it");
    for (const Part& part : activity.parts) {
      if (part.goals) check(*part.goals);
      if (part.offers) check(*part.offers);
      if (part.draw) check(*part.draw);
      if (part.ranks) check(*part.ranks);
      if (part.showing) exist(_state.cell(part.showing->items).items());
      if (part.notes && !part.notes->read) that(!notesOf(_state, *part.notes).empty(), "no notes");
    }
  }
  std::vector<std::string> problems;

 private:
  void that(bool holds, const std::string& otherwise) {
    if (!holds)
      problems.push_back("activity " + std::to_string(_state.id()) + ", grade " +
                         std::to_string(_state.grade()) + ": " + otherwise);
  }

  void exist(const std::vector<ItemCount>& items) {
    for (const auto& [id, count] : items) {
      that(config<DaoJbiaoCfg>().find(id) || config<WuQiCfg>().find(id),
           "there is no item " + std::to_string(id));
      that(count > 0, "item " + std::to_string(id) + " has no count");
    }
  }

  void isNewKey(std::int32_t key) {
    // One set serves all parts, since goals, packs and the rank claim share their numbers: a pack
    // with key 1 and a goal with key 1 are reported.
    that(_keys.insert(key).second,
         "the key " + std::to_string(key) + " is used twice: give a part another keyBase");
  }

  void check(const Goals& goals) {
    const auto all = goalsOf(_state, goals);
    // Only a list that comes from columns must have entries; one with its own `read` may be empty.
    that(goals.read || !all.empty(), "no goals in " + goals.reward);
    const bool hasCounter = goals.rule == GoalRule::Counter || goals.rule == GoalRule::AnyRow;
    that(!hasCounter || goals.counterIn != 0, "goals with a counter need counterIn");
    std::int64_t before = 0;
    for (const Goal& goal : all) {
      isNewKey(goal.key);
      exist(goal.reward);
      that(goal.need > 0 || !goal.counts, "goal " + std::to_string(goal.key) + " needs nothing");
      // exchange hands back the need of the goal before and stores this one. Needs of 5, 5, 10
      // pass, while 5, 10, 8 is reported at the 8.
      that(!hasCounter || goal.need >= std::exchange(before, goal.need), "the goals do not rise");
    }
  }

  void check(const Offers& offers) {
    const auto all = packsOf(_state, offers);
    that(offers.read || !all.empty(), "no packs in " + offers.goods);
    for (const Pack& pack : all) {
      isNewKey(pack.key);
      exist(pack.goods);
      exist(pack.price);
      that(!pack.isFree() || pack.limit > 0, "a free pack has no limit");
    }
  }

  void check(const Draw& draw) {
    // With 0 pools this runs once, for pool 0; with 3 it runs for pools 1 to 3.
    for (int pool = std::min(draw.pools, 1); pool <= draw.pools; ++pool) {
      std::int64_t weights = 0;
      for (const Prize& prize : prizesOf(_state, draw, pool)) {
        exist({prize.item});
        // A negative weight counts as 0, so that it can't cancel another: 5 and -5 make 5.
        weights += std::max<std::int64_t>(prize.weight, 0);
      }
      that(weights > 0, "no prize can be drawn from " + draw.pool);
      that(draw.price || draw.freeIn != 0 || drawPrice(_state, draw, 1, pool) > 0,
           "a draw costs nothing");
    }
    for (Cell cell : _state.series(draw.cells)) exist(cell.items());
  }

  void check(const Ranks& ranks) {
    const auto bands = bandsOf(_state, ranks);
    that(ranks.bandsTab.empty() || !bands.empty(), "no rank rewards in " + ranks.reward);
    for (const Band& band : bands) exist(band.reward);
    // A claim kept in the rank rows is not compared with the keys of the goals and packs.
    if (ranks.claimKey != 0 && !ranks.isInRankRows) isNewKey(ranks.claimKey);
  }

  const ActivityState _state;
  std::set<std::int32_t> _keys;
};

std::vector<std::string> problemsOfTable(const std::string& name) {
  TableCheck check;
  if (name == typeName<ActivityCommonCfg>()) check.run<ActivityCommonCfg>();
  if (name == typeName<Act_RenWuCfg>()) check.run<Act_RenWuCfg>();
  auto problems = check.problems();
  for (const auto& [id, activity] : allActivities()) {
    // An activity is checked if it names the table as its own, as with TanBaoputongCfg, or if the
    // name starts with its id, as Act_12050_RankCfg does for 12050.
    if (name != activity.table && !name.starts_with("Act_" + std::to_string(id))) continue;
    const auto found = problemsOf(activity);
    problems.insert(problems.end(), found.begin(), found.end());
  }
  return problems;
}

}  // namespace

std::vector<std::string> problemsOf(const Activity& activity) {
  std::vector<std::string> problems;
  for (auto grade : gradesOf(activity)) {
    auto found = Checker(activity, grade).problems;
    std::ranges::move(found, std::back_inserter(problems));
  }
  return problems;
}

bool replaceTable(const std::string& name, const std::string& content) {
  // The callback holds `name` by reference, so it must run before this function returns.
  if (isTableName(name))
    return replaceCheckedConfig(name, content, [&] { return problemsOfTable(name); });
  engine::logLine("A new table has a name that is not allowed; it is left out");
  return false;
}

}  // namespace kite::activity
