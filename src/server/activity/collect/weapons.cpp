/*
 * Runs a collection in which players hand in found parts, and mails rewards as the common total
 * completes its steps. Parts drop while a run is updated; handIn turns all held parts into prizes
 * and adds them to the player's own numbers and to the shared HandedIn. payCompleted compares the
 * total with the steps already dealt with. Since the update also pays, the last feature only has
 * to build a Run for everyone who handed in something.
 */
#include "kite/rule/activity/collect/weapons.h"

#include "server/activity/claims.h"
#include "server/activity/draws.h"
#include "server/activity/tokens.h"
#include "server/answer.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"

// The weapon collection. What stand-in players and other servers hand in follows from the time.
namespace server {
namespace {

using GameDef::YYHD_ACT_12177_ID;

constexpr std::int32_t stageMail = 3104, regionMail = 3105;
constexpr std::int64_t gatheredForAPart = 20000, partsOfOthersInADay = 1200, allServers = 5;
constexpr auto handedIn = "handedIn";

// By the players themselves.
struct HandedIn {
  // Grows only in handIn; what others bring is computed in partsOf and not stored.
  std::int64_t parts = 0;
};

// The time is cut off at time2, so the share of others stands still afterwards. Half a day after
// time1 they have brought 600 parts; the region row counts that five times, 3000, but the players'
// own parts once.
std::int64_t partsOf(const Run& run, CollectionRow row) {
  const double end = std::min(run.p.world.now, double(run.state.icon.time2));
  const auto byOthers = std::int64_t((end - double(run.state.icon.time1)) / secondsOfDay *
                                     double(partsOfOthersInADay));
  return readRun<HandedIn>(run.p.world, run.id).parts +
         byOthers * (row == RegionRow ? allServers : 1);
}

CollectionStep present(const Run& run, CollectionRow row) {
  return stepAt(run.state, row == StageRow ? "jieduanCondition" : "quyuCondition",
                partsOf(run, row));
}

std::string inStage(std::int32_t stage) { return "stage" + std::to_string(stage); }

// Pays for stages and regions that have been completed since the last time. A stage pays those who
// have handed in enough meanwhile, a region everybody who takes part, even if only afterwards.
void payCompleted(Run& run) {
  // The number under paid is the last step dealt with. With 1 there and step 4 in progress, steps
  // 2 and 3 are handled and step 4 waits.
  const auto pay = [&](CollectionRow row, const std::string& paid, const char* rewards,
                       std::int32_t mail, const std::function<bool(std::int32_t)>& isDue) {
    const auto now = present(run, row).number;
    for (auto number = std::int32_t(run.number(paid)) + 1; number < now; ++number) {
      // Advances even when nothing is due, so a stage is judged once. Regions passed over this way
      // are why handIn sets their count back.
      run.add(paid);
      if (isDue(number))
        sendMail(
            run.p,
            {.cfgId = mail, .args = {number}, .items = run.state.cell(rewards)[number].items()});
    }
  };
  pay(StageRow, "paidStages", "jieduanReward", stageMail, [&](auto stage) {
    return run.number(inStage(stage)) >= run.state.cell("choujiangNum")[stage].number();
  });
  pay(RegionRow, "paidRegions", "quyuReward", regionMail,
      [&](auto) { return run.number(handedIn) > 0; });
}

void collectParts(Run& run) {
  const Count ways[] = {during(Deed::BattleWon), during(Deed::MonsterBeaten),
                        during(Deed::Gathered)};
  const auto part = run.state.cell("shoujiDaoju").id();
  for (int way = 1; way <= 3; ++way) {
    const Cell source = run.state.cell("shoujiTujing")[way];
    addTokens(
        run, part,
        newDropsToday(run, {ways[way - 1], source[3].number(), way == 3 ? gatheredForAPart : 1},
                      "way" + std::to_string(way), source[2].number()));
  }
  payCompleted(run);
}

void showCollection(Run& run) {
  run.state.setParam(1, run.isPlayed() ? tokensHeld(run, run.state.cell("shoujiDaoju").id()) : 0);
  run.state.setParam(2, run.number(inStage(present(run, StageRow).number)));
  for (const auto row : {StageRow, RegionRow}) {
    const auto now = present(run, row);
    auto& shown = run.state.put(row);
    shown.status = now.number;
    shown.value = now.collected;
  }
  // Adds 1 however many parts are held, and nothing after play, when the parameter is 0.
  run.state.icon.num += run.state.param(1) > 0;
}

// All parts are handed in at once, and each brings something.
bool handIn(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index != StageRow) return false;
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  const auto part = run.state.cell("shoujiDaoju").id();
  const auto parts = tokensHeld(run, part);
  if (parts <= 0) refuse(Code::ActivityGoalUnmet);
  addTokens(run, part, -parts);
  const auto prizes = run.state.cell("tijiaoReward").prizes();
  for (auto left = parts; left > 0; --left) run.give({prizes[pickPrize(prizes)].item});
  // The stage is read before the shared total grows, so the whole batch counts for the stage in
  // which it was handed in, even if it completes that stage.
  run.add(inStage(present(run, StageRow).number), parts);
  // Has to precede the addition below, after which the number is no longer 0.
  if (run.number(handedIn) == 0) run.set("paidRegions", 0);  // those completed before pay now
  run.add(handedIn, parts);
  ofRun<HandedIn>(run.p.world, run.id).parts += parts;
  tellActivities(run.p.world);
  return true;
}

const RulesRow collection(YYHD_ACT_12177_ID, {.update = collectParts,
                                              .detail = showCollection,
                                              .claim = handIn,
                                              .playEnds = byClaims({{StageRow}})});

// Players who are away when play ends get what is still due to them.
const Feature lastPayment([] {
  onStage(YYHD_ACT_12177_ID, [](World& world, const Stage& stage) {
    if (stage.state != ClaimStage) return;
    // The ids are gathered first, so no run is updated while the roles are being iterated.
    std::vector<RoleId> players;
    for (const auto& [id, role] : world.roles)
      if (isHuman(id) &&
          readRun<ActivityProgress>(world, id, YYHD_ACT_12177_ID).numbers.contains(handedIn))
        players.push_back(id);
    for (RoleId id : players) {
      Player player(world, id);
      const Run paid(player, YYHD_ACT_12177_ID);  // its update pays
    }
  });
});

}  // namespace
}  // namespace server
