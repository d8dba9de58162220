/*
 * Works out what running activities add to battles, attempts, merit, pirate attacks and gathering.
 * Rates that hold for everybody are read through rateOf. Those of returning players go through
 * useReturnBonus, which takes one of a limited number of uses, so a caller must ask just once for
 * each event. bonusForVictory sums both kinds, and it and addPirateBonus also add random finds.
 */
#include "server/activity/special/benefits.h"

#include "kite/core/random.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "server/activity/bonuses.h"
#include "server/activity/recharge/catch_up.h"
#include "server/activity/task/spans.h"
#include "server/answer.h"

namespace server {
namespace {

using namespace GameDef;

// Whether the activity was on when yesterday ended. One that is on now must have begun before
// midnight; one that is off must have gone off at midnight or later. If it ended at 05:00 today it
// counts, and if it began at 00:00 today it does not.
bool ranAtMidnight(const World& world, std::int32_t actId) {
  const Stage stage = stageOf(world, actId);
  const double midnight = timeOn(dayOf(world));
  return stage.state != 0 ? stage.runFrom < midnight : stage.from >= midnight;
}

// Exactly while it runs: the attempts that it adds to a day are taken back at its end.
std::int64_t rateOf(const World& world, std::int32_t actId, std::string_view column,
                    BonusDay day = BonusDay::Today) {
  // An activity that ended after midnight has no running icon any more, so yesterday's rate is
  // read from its state instead.
  if (day == BonusDay::Yesterday)
    return ranAtMidnight(world, actId) ? stateOf(world, actId).cell(column).number() : 0;
  return whileRunning([&](auto id) { return iconOf(world, id); }, actId, column).number();
}

// Bonuses of returning players.

enum ReturnBonus : std::int32_t { MoreGathered = 1, MorePirateLoot, MoreExperience };

// The number of the bonus is both the suffix of its columns and the key under which its uses are
// counted, so the enum must agree with the table. With cishu_1 at 3, the fourth call for
// MoreGathered returns 0 and counts nothing.
std::int64_t useReturnBonus(Player& p, ReturnBonus bonus) {
  if (!runsFor(p, YYHD_ACT_12132_ID)) return 0;
  Run run(p, YYHD_ACT_12132_ID);
  const Cell row = run.state.row();
  if (run.taken(bonus) >= row.at("cishu_", bonus).number()) return 0;
  run.markTaken(bonus);
  return row.at("add_", bonus).number();
}

void showUses(Run& run) {
  for (auto bonus : {MoreGathered, MorePirateLoot, MoreExperience})
    run.state.put(bonus).value = run.taken(bonus);
}

const RulesRow returnBonuses(YYHD_ACT_12132_ID, forReturners({.detail = showUses}));

// The world level helps those who are below it.

std::int64_t worldLevelBonus(const Run& run) {
  // Level 40 under a world level of 52 gives a gap of 12, which must lie within a bracket, both
  // bounds included. The bracket's key then picks the rate from jingyan. A gap outside the
  // brackets gives 0.
  const auto gap = run.number("worldLevel") - levelOf(run.p.role);
  for (Cell bracket : run.state.cell("level").entries())
    if (bracket[1].number() <= gap && gap <= bracket[2].number())
      return run.state.cell("jingyan")[bracket.key()].number();
  return 0;
}

void showWorldLevel(Run& run) {
  run.state.setParam(2, run.number("worldLevel"));
  run.state.setParam(3, worldLevelBonus(run));
}

const RulesRow worldLevel(YYHD_ACT_12165_ID,
                          {.update = measureWorldLevel, .detail = showWorldLevel});

// The siege action hides its items in the story's chapters, more of them in the later ones.
void findItems(Player& p, std::int32_t chapterId, std::vector<ItemCount>& finds) {
  if (!runsFor(p, YYHD_SIEGE_ACTION)) return;
  const Run run(p, YYHD_SIEGE_ACTION);
  if (!run.isPlayed()) return;
  // Each item is drawn on its own, so one victory may bring several or none. A chance of 2500 hits
  // on a quarter of the draws, and 0 can't hit because the draw starts at 1.
  for (Cell item : run.state.cell("reward").entries())
    if (random(1, 10000) <= run.state.row().at("gailv_", item.key()).step(chapterId).number())
      finds.push_back({item.id(), 1});
}

// The anniversary's pirates bring one of these for a number of victories a day.
void findTreasure(Player& p, std::vector<ItemCount>& finds) {
  if (!runsFor(p, YYHD_ACT_12150_ID)) return;
  Run run(p, YYHD_ACT_12150_ID);
  // Counted before the daily limit is tested, since showPast shows all the kills and not just the
  // rewarded ones.
  run.add("kills");
  if (run.numberToday("rewarded") >= run.state.cell("rewardnum").number()) return;
  run.add("rewarded");
  const auto all = run.state.cell("showreward_1").items();
  // Both ends of the draw are included, hence the - 1; the column must list at least one item.
  addItems(finds, {all[std::size_t(random(0, std::ssize(all) - 1))]});
}

}  // namespace

BattleBonus bonusForVictory(Player& p, std::int32_t chapterId) {
  BattleBonus bonus;
  // Leaving here for other kinds of chapters also keeps them from using up a returning player's
  // bonus.
  if (kindOf(chapterId) != ChapterKind::Common) return bonus;
  bonus.experience =
      rateOf(p.world, YYHD_ACT_12126_ID, "fuli_1") +
      whileRunning(activitiesIn(p.world), YYHD_MARCH_FORWARD, "jingyandate")[2].number() +
      useReturnBonus(p, MoreExperience);
  if (runsFor(p, YYHD_ACT_12165_ID)) bonus.experience += worldLevelBonus(Run(p, YYHD_ACT_12165_ID));
  findItems(p, chapterId, bonus.finds);
  return bonus;
}

std::int64_t attackBonusIn(const World& world, std::int32_t chapterId) {
  return costOf(kindOf(chapterId)) == BattleCost::Attempt
             ? rateOf(world, YYHD_WAR_SUPPLY, "xiaoguo_2")
             : 0;
}

// The first rate applies to each counter type, and officer and parts chapters add one of their
// own. missedBattles asks for yesterday, so that an activity begun or ended today doesn't distort
// what was missed.
std::int32_t extraAttempts(const World& world, std::int32_t counterType, BonusDay day) {
  auto extra = rateOf(world, YYHD_ACT_12126_ID, "fuli_2", day);
  if (counterType == counterTypeOf(OFFICER_CHAPTER))
    extra += rateOf(world, YYHD_OFFICER_SUPPLY, "junguancishu", day);
  if (counterType == counterTypeOf(PARTS_CHAPTER))
    extra += rateOf(world, YYHD_PARTS_SUPPLY, "peijiancishu", day);
  return std::int32_t(extra);
}

std::int64_t meritBonus(const World& world) { return rateOf(world, YYHD_ACT_12127_ID, "fuli_1"); }

std::int32_t extraPirateAttacks(const World& world, BonusDay day) {
  return std::int32_t(rateOf(world, YYHD_ACT_12126_ID, "fuli_4", day));
}

void addPirateBonus(Player& p, std::vector<ItemCount>& items) {
  // Asked once before the loop, so all the items together cost one use. With 2000 more, 500
  // becomes 500 * 12000 / 10000 = 600.
  const auto more = useReturnBonus(p, MorePirateLoot);
  for (ItemCount& item : items)
    if (isBaseResource(item.id)) item.count = part(item.count, 10000 + more, Round::Down);
  // Added after the loop, so the finds themselves are not increased.
  findTreasure(p, items);
}

std::int64_t gatheringSpeedBonus(const World& world) {
  return rateOf(world, YYHD_ACT_12126_ID, "fuli_3");
}

std::int64_t gatheredLoadBonus(Player& p) { return useReturnBonus(p, MoreGathered); }

}  // namespace server
