/*
 * Runs a random game against one local server and checks the players' books after each step. The
 * fixture equips three accounts alike, then `actOnce` draws one action from the seeded dice and
 * sends it through a phone or applies it on the server. `expectNothingLostOrDoubled` then rebuilds
 * from the world's marches what each player has away and compares that with the player's own
 * state. Tank totals from the previous check are kept between steps, so the checks have to run in
 * sequence.
 */
#include "kite/rule/build/build.h"
#include "kite/rule/officer/officer.h"
#include "server/armory/armory.h"
#include "server/build/base.h"
#include "server/corps/corps.h"
#include "server/dice.h"
#include "server/officer/officers.h"
#include "server/phone.h"
#include "server/ship/ship.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/marches.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t tank = Armory::firstTank;

// Three players send, recall and hurry troops, move, and change their corps, while the server
// sometimes stops for hours.
struct RandomMarches : testing::Test {
  static constexpr const char* names[] = {"anna", "boris", "clara"};
  LocalServer server;
  std::vector<std::unique_ptr<Phone>> phones;
  std::vector<std::int32_t> officers, targets;
  std::map<RoleId, std::int64_t> units;
  Dice dice{7};

  RandomMarches() {
    for (const auto& row : config<JunguanCfg>())
      if (const auto officer = newOfficer(row.id);
          officer && !officer->isLogistics() && officers.size() < 4)
        officers.push_back(row.id);
    for (const auto& [pos, id] : tileMap().objects())
      if (WorldUtil::squaredDistance(pos, 50050) < 120) targets.push_back(pos);
    // The dice choose from this list, so a fixed order keeps a given roll on the same tile however
    // the map iterates its objects.
    std::ranges::sort(targets);
    logIn();
    for (const auto& phone : phones) server.change(phone->id, [this](Player& p) { equip(p); });
  }

  void logIn() {
    phones.clear();
    for (const auto* name : names) phones.push_back(std::make_unique<Phone>(server, name));
  }
  void equip(Player& p) const {
    runCommand(p, "setLevel 40");
    runCommand(p, "stage 12145");
    p.role.nengLiang = p.role.jinBi = 1'000'000;
    p.get<Armory>().stock = {{tank, 3000}};
    p.get<Base>().buildings[114] = {.id = 114, .type = Harbour, .lv = 3};
    for (const auto id : officers) p.get<Officers>().serving[id] = newOfficer(id)->info;
    auto& ships = p.get<Fleet>().ships;
    // Ship 1 must already exist, as `at` throws otherwise. The copies fill indexes 2 to 4,
    // matching the 1 to 4 that `anyMarch` rolls.
    for (int i = 2; i <= 4; ++i) ships[i] = ships.at(1);
  }

  AddTaskTroopReq anyMarch() {
    constexpr std::int32_t kinds[] = {TROOP_PLAYER, TROOP_GUARD, TROOP_TRADE, TROOP_TRADE_ATTACK};
    AddTaskTroopReq march{
        .type = kinds[dice.between(0, 3)],
        .targetXY = std::int32_t(roleAt(server.world(), dice.pick(phones)->id).zuoBiao),
        .shipIndex = std::int32_t(dice.between(1, 4)),
        .fightUnit = {{1, tank, dice.between(1, 100)}},
        .generalUnitList = {{1, dice.pick(officers)}},
        .tradeId = 1,
        .tradeAmount = 1000};
    // Half the marches go to a map object and take their type from its tile; the rest keep the
    // rolled type and a player's position, possibly the sender's own.
    if (dice.between(0, 1) == 0) {
      march.targetXY = dice.pick(targets);
      march.type = tileMap().getPosInfo(march.targetXY)->type;
    } else if (march.type == TROOP_TRADE_ATTACK) {
      // For a raid, `tradeId` carries the convoy owner's role and `tradeAmount` the convoy's march
      // id. The last returning convoy found wins; with none, 1 and 1000 stay.
      for (const auto& convoy : server.world().all<MarchingTroop>())
        if (convoy.kind == TROOP_TRADE_BACK)
          march.tradeId = convoy.roleId, march.tradeAmount = convoy.id;
    }
    return march;
  }
  void actOnce() {
    auto& phone = *dice.pick(phones);
    // The 0 keeps the list from being empty when the player has no marches.
    std::vector<std::int64_t> own{0};
    for (const auto& march : server.world().all<MarchingTroop>())
      if (march.roleId == phone.id) own.push_back(march.id);
    switch (dice.between(0, 9)) {
      case 0:
        return void(phone.ask(TaskTroopSpeedUpReq{dice.pick(own)}));
      case 1:
        return void(phone.ask(TaskTroopReturnReq{dice.pick(own)}));
      case 2:
        return server.change(phone.id,
                             [](Player& p) { placeBase(p, WorldMap, randomFreeTile(p.world)); });
      case 3:
        return server.change(phone.id, [this](Player& p) {
          const auto corps = "corps " + std::to_string(dice.between(1, 2));
          p.role.junTuanId != 0 ? leaveCorps(p) : runCommand(p, corps);
        });
      case 4:
        // This destroys the object `phone` refers to, so nothing after it in this case may use
        // `phone`.
        phones.clear();
        server.restart(double(dice.between(0, 5)) * 3600);
        return logIn();
      case 5:
      case 6:
        return server.pass(double(dice.between(1, 600)));
      default:
        phone.ask(anyMarch());
    }
  }

  // Units, officers and carriers are either at home or with exactly one troop.
  void expectNothingLostOrDoubled(const State& state) {
    std::map<std::int32_t, std::int64_t> away;
    std::set<std::int64_t> leaders, ships;
    for (const auto& march : server.world().all<MarchingTroop>()) {
      if (march.roleId != state.roleId) continue;
      for (const auto& each : march.troop.units()) away[each.id] += each.amount;
      for (const auto& placed : march.troop.officers) EXPECT_TRUE(leaders.insert(placed.id).second);
      EXPECT_TRUE(ships.insert(march.troop.shipIndex).second);
      // A moving march may be overdue by less than one second: with `until` 100, a clock of 100.5
      // passes and 101 fails.
      EXPECT_TRUE(!march.isMoving || march.until + 1 > server.world().now);
    }
    // Must precede the `away[tank]` lookup below, which inserts a zero entry when no tanks are out
    // and would upset this exact comparison.
    EXPECT_EQ(state.get<Armory>().away, away);
    for (const auto& [id, officer] : state.get<Officers>().serving)
      EXPECT_EQ(officer.status != 0, leaders.contains(id));
    for (const auto& [index, ship] : state.get<Fleet>().ships)
      EXPECT_EQ(ship.status != 0, ships.contains(index));

    std::int64_t count = away[tank];
    for (const auto* held : {&state.get<Armory>().stock, &state.get<Armory>().injured})
      if (held->contains(tank)) count += held->at(tank);
    // `emplace` stores only the first total, so the first check compares the count with itself.
    // Later ones compare with the previous step: 3000 then 2990 passes, but 2995 after that fails,
    // since losses are allowed and gains are not.
    const auto before = units.emplace(state.roleId, count).first;
    EXPECT_LE(count, std::exchange(before->second, count));
  }
};

TEST_F(RandomMarches, NeitherLoseNorDoubleUnitsOfficersOrCarriers) {
  for (int step = 0; step < 300 && !HasFailure(); ++step) {
    SCOPED_TRACE(step);
    actOnce();
    // Every player is checked, not just the one who acted, because a march can affect its target
    // too.
    for (const auto& phone : phones) expectNothingLostOrDoubled(look(server.world(), phone->id));
  }
}

}  // namespace
}  // namespace server
