/*
 * Sends a phone's requests to a local server and checks which line-ups it stores, how defenses
 * change with the army, and how the total power follows. Where no request would lead quickly to a
 * situation, a test edits the player's state through server.change() and then reads the outcome by
 * a request or straight from the world. Most tests start a new server, but steps inside one test
 * build on each other, so their order matters.
 */
#include "kite/message/build/repack.h"
#include "kite/message/campaign/fight.h"
#include "kite/message/service/cheat.h"
#include "server/armory/armory.h"
#include "server/armory/orders.h"
#include "server/campaign/fight.h"
#include "server/phone.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"

namespace server {
namespace {

TEST(LineUps, AreKeptOnlyWithWhatThePlayerOwns) {
  LocalServer server;
  Phone anna(server, "anna");
  constexpr auto tank = Armory::firstTank;  // 20 of them
  const WeaponFormation good{.id = 2, .unitList = {{1, tank, 15}, {6, tank, 5}}, .shipIndex = 1};
  // `good` uses up the 20 tanks as 15 + 5, while 15 + 6 = 21 is one too many and has its own
  // error. Using a place twice is refused although 1 + 1 tanks are there.
  const struct {
    WeaponFormation lineUp;
    std::int32_t refusal;
  } cases[] = {
      {{.id = 2}, 0},
      {good, 0},
      {{.id = 2, .unitList = {{1, tank, 15}, {2, tank, 6}}}, Code::TooFewUnits},
      {{.id = 2, .unitList = {{1, tank, 1}, {1, tank, 1}}}, Code::Impossible},
      {{.id = 2, .unitList = {{1, tank, -1}}}, Code::Impossible},
      {{.id = 2, .shipIndex = 9}, Code::Impossible},
      {{.id = 2, .generalUnitList = {{1, 101}}}, Code::Impossible},
      {{.id = 2, .ammoInfo = {1, 1}}, Code::Impossible},
  };
  // The order counts: the good line-up replaces the empty one, and the refused ones that follow
  // must leave it untouched, which the readings after the loop confirm.
  for (const auto& [lineUp, refusal] : cases) {
    SCOPED_TRACE(describe(lineUp));
    EXPECT_EQ(anna.ask(FormatWeaponReq{lineUp}).refusal(), refusal);
    const SetDefWeaponReq defence{0, lineUp.unitList, lineUp.generalUnitList, lineUp.shipIndex,
                                  lineUp.ammoInfo};
    EXPECT_EQ(anna.ask(defence).refusal(), refusal);
  }
  EXPECT_EQ(anna.ask(FormatWeaponReq{{.id = 6}}).refusal(), Code::Impossible) << "of five troops";
  EXPECT_EQ(describe(anna.ask(WeaponFormationReq{}).get<WeaponFormationRsp>().formationList),
            describe(std::vector{good}));
  EXPECT_EQ(describe(anna.ask(WeaponDefInfoReq{}).get<WeaponDefInfoRsp>().unitList),
            describe(good.unitList));
}

TEST(LineUps, TheStrongestIsOneThatCanBeKeptAndHasItsPower) {
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(CheatReq{"addItem 11010002 650"});
  const auto best = anna.ask(MaxPowerTroopReq{}).get<MaxPowerTroopRsp>();
  // 650 units fill six places of 100 and leave 50 over. The size is asserted because back() of an
  // empty list is undefined.
  ASSERT_EQ(best.unitList.size(), 6);
  EXPECT_EQ(describe(best.unitList.back()), describe(WeaponUnit{6, 11010002, 100}));
  EXPECT_EQ(best.shipIndex, 1);
  EXPECT_GT(best.power, 600 * 100);
  // What the server proposes must also pass its own checks when it is sent back as a defense.
  EXPECT_EQ(
      anna.ask(SetDefWeaponReq{0, best.unitList, best.generalUnitList, best.shipIndex}).refusal(),
      0);
}

TEST(LineUps, GrowWithTheArmyUnlessTheyWerePlacedByHand) {
  LocalServer server;
  Phone anna(server, "anna");
  const auto best = anna.ask(MaxPowerTroopReq{}).get<MaxPowerTroopRsp>();
  for (const auto& [map, growth] : {std::pair{0, GrowsWithArmy}, {1, PlacedByHand}})
    anna.ask(SetDefWeaponReq{map, best.unitList, best.generalUnitList, best.shipIndex, {}, growth});
  const auto defence = [&](std::int32_t map) {
    return anna.ask(WeaponDefInfoReq{map}).get<WeaponDefInfoRsp>();
  };
  EXPECT_EQ(defence(1).growth, PlacedByHand);
  // The new units enter defense 0, which follows the army. Defense 1 keeps the units placed by
  // hand and is merely marked as outgrown.
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock[11010003] = 500; });
  EXPECT_EQ(defence(0).unitList.at(0).id, 11010003);
  EXPECT_EQ(defence(0).growth, GrowsWithArmy);
  EXPECT_EQ(describe(defence(1).unitList), describe(best.unitList));
  EXPECT_EQ(defence(1).growth, Outgrown);
  // Setting the same line-up once more doesn't clear the mark: the answer to this very request
  // already carries it.
  const auto again = anna.ask(SetDefWeaponReq{1, best.unitList, best.generalUnitList});
  EXPECT_EQ(again.get<SetDefWeaponRsp>().growth, Outgrown);
  // Whoever sets an empty one reads who defends all the same.
  const auto emptied = anna.ask(SetDefWeaponReq{1}).get<SetDefWeaponRsp>();
  EXPECT_EQ(describe(emptied.unitList), describe(defence(0).unitList));
  EXPECT_EQ(describe(defence(1).unitList), describe(defence(0).unitList));
}

// What stands in the places of the defense, after orders of a refit plant that the player has
// given all at once or one after the other.
TEST(LineUps, ADefensePlacedByHandFollowsItsRefittedUnits) {
  constexpr std::int32_t old = 11010002, refitted = 11010005;
  enum End : std::uint8_t { AllDone, RestCanceled, FirstAway, OthersInjured };
  // In `defence`, O is an old unit and N a refitted one. After 150 of 600, the 450 old ones fill
  // four places, and the new ones take the fifth with 100 and the sixth with 50. After 40 of 600,
  // the 560 old ones fill five places and put 60 into the sixth, more than the 40 new ones could.
  const struct {
    const char* name;
    std::int64_t owned;
    std::vector<std::int64_t> orders;
    End end;
    std::string defence;
  } cases[] = {
      {"all at once", 600, {600}, AllDone, "N100 N100 N100 N100 N100 N100"},
      {"in parts", 600, {70, 250, 130, 150}, AllDone, "N100 N100 N100 N100 N100 N100"},
      {"a part", 600, {150}, AllDone, "O100 O100 O100 O100 N100 N50"},
      {"less than half a place", 600, {40}, AllDone, "O100 O100 O100 O100 O100 O60"},
      {"spare ones", 750, {150}, AllDone, "O100 O100 O100 O100 O100 O100"},
      {"the rest canceled", 600, {40, 560}, RestCanceled, "O100 O100 O100 O100 O100 O60"},
      {"while the first are away", 600, {300, 300}, FirstAway, "N100 N100 N100 N100 N100 N100"},
      {"while others are injured", 600, {600}, OthersInjured, "N100 N100 N100 N100 N100 N100"},
      {"after losses", 570, {570}, AllDone, "N100 N100 N100 N100 N100 N70"},
  };
  for (const auto& [name, owned, orders, end, expected] : cases) {
    SCOPED_TRACE(name);
    LocalServer server;
    Phone anna(server, "anna");
    anna.cheat("addItem 11010002 600");
    SetDefWeaponReq defence;
    for (std::int32_t place = 1; place <= 6; ++place) defence.unitList.push_back({place, old, 100});
    ASSERT_EQ(anna.ask(defence).refusal(), 0);
    // The stock is set after the defense has been accepted, so that 600 placed units can stand
    // against 570 owned ones, as after losses.
    server.change(anna.id, [&](Player& p) {
      p.get<Armory>().stock[old] = owned;
      // Injured units of the old kind are still owned, but they must not keep the refitted ones
      // from taking over the places.
      if (end == OthersInjured) p.get<Armory>().injured[old] = 600;
      for (const auto amount : orders) {
        // The units of an order leave the stock at once and are noted as its price. A canceled
        // order has to give them back: five places of 100 and one of 60 need all 560 old units.
        p.get<Armory>().stock[old] -= amount;
        begin(p, {.kind = std::int32_t(TimerKind::Refit),
                  .place = 104,
                  .product = refitted,
                  .amount = amount,
                  .total = 60,
                  .paid = {{old, amount}}});
      }
    });
    // These 60 seconds are for the first order, and later ones get their time in the passes below.
    // So the cancellation comes when 40 units are already refitted and 560 are still waiting.
    server.pass(60);
    if (end == RestCanceled) anna.ask(DereformReq{104, 2});
    // The second round undoes the first, since taking away -300 adds 300. In between, the second
    // order gets its time while the first 300 refitted units are away.
    for (const std::int64_t leaving : {300, -300}) {
      if (end == FirstAway)
        server.change(anna.id, [&](Player& p) {
          p.get<Armory>().stock[refitted] -= leaving;
          p.get<Armory>().away[refitted] += leaving;
        });
      server.pass(300);
    }
    // The phone has set its defense but never asked for it, so an answer of this type must have
    // come from the server unasked.
    if (end != RestCanceled)
      EXPECT_FALSE(anna.heard().all<WeaponDefInfoRsp>().empty()) << "who stays behind in a war";
    std::string standing;
    for (const auto& units : defenceLineUp(look(server.world(), anna.id)).unitList)
      standing += (standing.empty() ? "" : " ") + std::string(units.id == old ? "O" : "N") +
                  std::to_string(units.amount);
    EXPECT_EQ(standing, expected);
  }
}

// Rankings, opponents and limits go by the total.
TEST(Power, OfAPlayerIsNeverBelowThatOfHisBestTroop) {
  LocalServer server;
  const Phone anna(server, "anna");
  server->change(populate);
  const auto check = [&](const std::string& when) {
    for (const auto& [id, role] : server.world().roles)
      for (const auto muster : {Muster::AtHome, Muster::Well})
        EXPECT_GE(role.get<Role>().zhanDouLi, powerOf(ownArmy(role, strongestLineUp(role, muster))))
            << id << " at level " << role.get<Role>().dengJi << when;
  };
  check(" at first");
  for (const RoleId id : standIns(server.world(), 0))
    server.change(id, [](Player& p) {
      auto& armory = p.get<Armory>();
      for (auto& [unit, amount] : armory.stock) {
        // `amount` refers to the stock itself, so the part that leaves is noted before the stock
        // shrinks. Of 5 units, 2 leave and 3 stay, and the sum is kept.
        armory.away[unit] = amount / 2;
        amount -= amount / 2;
      }
    });
  check(" with units away");

  const auto total = [&] { return roleAt(server.world(), anna.id).zhanDouLi; };
  const auto before = total();
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock[Armory::firstTank] += 1000; });
  // Six places of 100 hold 600 units, so a rise beyond the power of 600 shows that more of the
  // 1000 new tanks count than a troop could take.
  EXPECT_GT(total(), before + 600 * config<WuQiCfg>().find(Armory::firstTank)->zhanli)
      << "units count beside the troop too";
}

// Feeds an extra term into the power count, registered before the tests run. It is zero except in
// the test below, so it adds nothing to the totals elsewhere.
std::int64_t newInThisVersion = 0;
const Feature newVersion([] { addsPower([](const State&) { return newInThisVersion; }); });

TEST(Power, IsCountedAnewForEverybodyWhenTheServerStarts) {
  LocalServer server;
  const Phone anna(server, "anna");
  const auto total = [&] { return roleAt(server.world(), anna.id).zhanDouLi; };
  const auto before = total();
  // `before` was read while the term was zero; the restart has to bring the 500 into the stored
  // total.
  newInThisVersion = 500;
  server.restart();
  // exchange() hands over the 500 for the comparison and sets the term back to zero, so that tests
  // run later count without it.
  EXPECT_EQ(total(), before + std::exchange(newInThisVersion, 0));
}

}  // namespace
}  // namespace server
