/*
 * Checks how a TroopManager shares out units and officers among six places, given what the player
 * owns, what other troops hold and how much a place takes. The tests set the stock with own() and
 * the officers with employ(), change the troop, and compare placesOf(), a text with one entry per
 * place such as "T100 R80 - - - -". A new stock or capacity reaches units that are already placed
 * through keepUp(), so the tests call it before they look at the places again.
 */
#include "kite/message/commander/commander.h"
#include "troop/barracks.h"

namespace kite {
namespace {

using Ids = TroopManager::Ids;

struct Troop : Barracks {
  // Tests that need another purpose, or units held by other troops, call initTroop() again.
  Troop() { troop.initTroop(Formation::Attack); }
  TroopManager troop;
};

TEST_F(Troop, PlacesNoMoreThanIsFreeAndFits) {
  const struct {
    std::int64_t owned;
    // Nothing here means as many as fit. A place takes 100, so of 250 tanks with 120 wanted 100
    // are placed and 150 stay free; with 0 wanted the place ends up empty.
    std::optional<std::int64_t> wanted;
    std::string places;
    std::int64_t free;
  } cases[] = {
      {250, {}, "T100 - - - - -", 150}, {250, 120, "T100 - - - - -", 150},
      {70, {}, "T70 - - - - -", 0},     {250, 30, "T30 - - - - -", 220},
      {250, 0, "- - - - - -", 250},     {0, {}, "- - - - - -", 0},
  };
  for (const auto& [owned, wanted, places, free] : cases) {
    own({{tank, owned}, {rifles, 9}});
    // The rifles stand on place 1 first, so the tanks have to push them out. All nine are free
    // again in each case, even where no tank takes their place.
    troop.setTroopToLoc(rifles, 1);
    troop.setTroopToLoc(tank, 1, wanted);
    EXPECT_EQ(placesOf(troop), places);
    EXPECT_EQ(troop.getStandbyNum(tank), free);
    EXPECT_EQ(troop.getStandbyNum(rifles), 9);
    EXPECT_EQ(troop.canAttack(), places[0] != '-');
  }
}

TEST_F(Troop, NeverCountsUnitsOfOtherTroopsAsFree) {
  own({{tank, 100}, {rifles, 10}});
  // The units given here are held by other troops. Of 100 tanks 30 are held and 50 placed, so 20
  // are free; 110 owned make it 30, and 60 owned would make it -20, which is shown as 0.
  troop.initTroop(Formation::Attack, {.units = {{tank, 30}, {rifles, 10}}});
  troop.setTroopToLoc(tank, 1, 50);
  EXPECT_EQ(troop.getStandbyNum(tank), 20);
  receive(WeaponInfoNotify{{{tank, 110}}});
  EXPECT_EQ(troop.getStandbyNum(tank), 30);
  receive(WeaponInfoNotify{{{tank, 60}}});
  EXPECT_EQ(troop.getStandbyNum(tank), 0);
  // The fifty tanks go back, and 60 less the 30 held elsewhere leaves 30. The rifles are all held
  // by others and are still listed, with 0.
  troop.returnToTroop(1);
  EXPECT_EQ(describe(troop.getWeaponList()),
            describe(std::vector<WeaponRecord>{{rifles, 0}, {tank, 30}}));
}

TEST_F(Troop, MayUseWhatItWasStoredWithWhereverThatIsByNow) {
  employ({{.id = lindt, .status = OFFICER_AWAY}});
  const struct {
    std::int64_t atHome, inOthers, free;
  } cases[] = {{0, 0, 6}, {3, 0, 6}, {9, 0, 9}, {9, 2, 7}, {9, 8, 6}};
  // The record was stored with 2 + 4 = 6 tanks, and these may be used wherever they are. So the
  // larger of 6 and atHome - inOthers is free: 9 - 2 gives 7, while 9 - 8 gives 1 and therefore 6.
  for (const auto& [atHome, inOthers, free] : cases) {
    own({{tank, atHome}});
    troop.initTroop(
        Formation::Attack, {.units = {{tank, inOthers}}},
        {.kept = {.unitList = {{1, tank, 2}, {2, tank, 4}}, .generalUnitList = {{1, lindt}}}});
    EXPECT_EQ(describe(troop.getWeaponList()), describe(std::vector<WeaponRecord>{{tank, free}}));
    // The officer is away, but the record was stored with him, so he may be placed and is also
    // found by maxJiangling().
    EXPECT_TRUE(troop.canPlace(lindt));
    troop.maxJiangling();
    EXPECT_EQ(troop.getJiangLingByLoc(1), lindt);
  }
}

TEST_F(Troop, FullPlacesFollowTheCapacityAndOthersAreOnlyCut) {
  own({{tank, 400}});
  employ({{lindt}});
  // 80 is less than a full place, so this place keeps its 80 to the end. Place 2 gets no number
  // and counts as full: it grows from 100 to 120 once the officer adds his 20.
  troop.setTroopToLoc(tank, 1, 80);
  troop.setTroopToLoc(tank, 2);
  troop.setJiangLingToLoc(4, lindt);
  // 110 is not full while 120 fit. When the officer leaves, the place is cut to 100 and is full
  // from then on, which is why it later rises to 110 together with place 2.
  troop.setTroopToLoc(tank, 3, 110);
  EXPECT_EQ(placesOf(troop), "T80 T120 T110 - - -");
  troop.setJiangLingToLoc(4, 0);
  EXPECT_EQ(placesOf(troop), "T80 T100 T100 - - -");
  EXPECT_EQ(troop.getStandbyNum(tank), 120);
  set("daiBing", 110);
  troop.keepUp();
  EXPECT_EQ(placesOf(troop), "T80 T110 T110 - - -");
  // The places hold 300 and only 270 are owned. Place 1 is spared, and the other two give up 10
  // and 20.
  own({{tank, 270}});
  troop.keepUp();
  EXPECT_EQ(placesOf(troop), "T80 T100 T90 - - -");
  troop.setJiangLingToLoc(4, lindt);
  EXPECT_EQ(placesOf(troop), "T80 T100 T90 - - -") << "no place gives units to another";
}

TEST_F(Troop, TakesTheOfficersOfARecordBeforeItsUnits) {
  own({{tank, 150}});
  employ({{lindt}});
  // 120 tanks fit on a place only with the officer, so placing the units first would cut them to
  // 100.
  EXPECT_TRUE(troop.useTroopInfo({.unitList = {{2, tank, 120}}, .generalUnitList = {{5, lindt}}}));
  EXPECT_EQ(placesOf(troop), "- T120 - - - -");
  // Without the officer place 2 takes 100, which leaves 50 of the 90 for place 3. The result is
  // false because the record could not be met in full.
  EXPECT_FALSE(troop.useTroopInfo({.unitList = {{2, tank, 120}, {3, tank, 90}}}));
  EXPECT_EQ(placesOf(troop), "- T100 T50 - - -");
}

// A record that was loaded with too few units is completed by keepUp() when they return. Moving
// units or changing the carrier leaves that open. Changing officers by hand gives up the missing
// officers but not the units, while placing or removing units gives up both.
TEST_F(Troop, TakesBackWhatItLacksUnlessThePlayerHasPlacedOrRemovedUnits) {
  const std::string whole = "T100 R80 T50 - - -";
  const struct {
    std::function<void()> change;
    std::string places = {};
    Ids officers = {};
  } cases[] = {{[] {}, whole, {reyes, lindt, 0}},
               {[&] { troop.setShipIndex(2); }, whole, {reyes, lindt, 0}},
               {[&] { troop.switchLoc(1, 5); }, "- R80 T50 - T100 -", {reyes, lindt, 0}},
               {[&] { troop.switchJiangLing(2, 3); }, whole, {reyes, 0, lindt}},
               {[&] { troop.setJiangLingToLoc(2, 0); }, whole, {0, 0, 0}},
               {[&] { troop.maxJiangling(); }, whole, {lindt, 0, 0}},
               {[&] { troop.returnToTroop(2); }, "T60 - - - - -", {0, lindt, 0}},
               {[&] { troop.setTroopToLoc(tank, 1, 40); }, "T40 R10 - - - -", {0, lindt, 0}}};
  launch();
  // The entries are copied because officers is resized below and the table is const.
  for (auto [change, places, officers] : cases) {
    own({{tank, 60}, {rifles, 10}});
    employ({{lindt}, {.id = reyes, .status = 1}});
    troop.useTroopInfo({.unitList = {{1, tank, 100}, {2, rifles, 80}, {3, tank, 50}},
                        .shipIndex = 2,
                        .generalUnitList = {{1, reyes}, {2, lindt}}});
    EXPECT_EQ(placesOf(troop), "T60 R10 - - - -");
    change();
    const auto seen = placesOf(troop);
    troop.keepUp();
    EXPECT_EQ(placesOf(troop), seen) << "nothing has come back yet";
    own({{tank, 250}, {rifles, 80}});
    employ({{lindt}, {reyes}});
    troop.keepUp();
    EXPECT_EQ(placesOf(troop), places);
    officers.resize(troopPlaces);
    EXPECT_EQ(troop.getJiangLingList(), officers);
    EXPECT_EQ(troop.getShipIndex(), 2);
  }
}

TEST_F(Troop, TakesNothingFromARecordThatThePlayerDoesNotHave) {
  own({{tank, 10}});
  employ({{lindt}, {okafor}});
  // Places 0 and 7 do not exist, no rifles are owned, -4 is no amount, and carrier 9 and reyes are
  // not the player's. okafor is employed but is not taken either. Of the three entries for lindt
  // the first with a valid place wins, so he stands on 3 and not on 4.
  troop.useTroopInfo(
      {.unitList = {{0, tank, 1}, {7, tank, 1}, {1, rifles, 5}, {2, tank, -4}},
       .shipIndex = 9,
       .generalUnitList = {{7, lindt}, {1, reyes}, {2, okafor}, {3, lindt}, {4, lindt}}});
  EXPECT_EQ(describe(troop.getTroopInfo()),
            describe(WeaponFormation{.generalUnitList = {{3, lindt}}}));
}

TEST_F(Troop, WhoIsBusyDependsOnWhatItIsFor) {
  employ({{lindt}, {.id = reyes, .status = 1}, {.id = marchetti, .status = 2}, {okafor}});
  const struct {
    Formation purpose;
    // offered is who is listed, chosen who can be placed by hand or by maxJiangling(), and loaded
    // who is taken from a record. For home defence a record may bring reyes, who is listed there
    // but cannot be chosen.
    Ids offered, chosen, loaded;
  } cases[] = {
      {Formation::Attack, {lindt, reyes}, {lindt}, {lindt}},
      {Formation::HomeDefence,
       {lindt, marchetti, reyes},
       {lindt, marchetti},
       {lindt, reyes, marchetti}},
  };
  // Empty places are dropped and the ids sorted, since it does not matter here who stands where.
  // chosen and loaded are therefore written in order of id.
  const auto placed = [&] {
    Ids ids = troop.getJiangLingList();
    std::erase(ids, 0);
    std::ranges::sort(ids);
    return ids;
  };
  for (const auto& [purpose, offered, chosen, loaded] : cases) {
    troop.initTroop(purpose);
    Ids listed, free;
    for (const auto& officer : troop.getOfferedOfficers()) {
      listed.push_back(officer.info.id);
      if (troop.canPlace(officer.info.id)) free.push_back(officer.info.id);
    }
    EXPECT_EQ(listed, offered);
    EXPECT_EQ(free, chosen);
    troop.maxJiangling();
    EXPECT_EQ(placed(), chosen);
    troop.useTroopInfo({.generalUnitList = {{1, lindt}, {2, reyes}, {3, marchetti}}});
    EXPECT_EQ(placed(), loaded);
    EXPECT_EQ(troop.getOfferedOfficers().size(), offered.size() - loaded.size());
  }
}

TEST_F(Troop, FillsWithTheBestStacks) {
  // Both fill methods run through one table by way of member pointers. Stacks are compared, not
  // kinds: 100 rifles come before one tank, and 70 rifles before 50 tanks by power but after them
  // by load. Level 15 puts the same units on other places than level 16, and four thousand million
  // tanks check that the count does not overflow 32 bits.
  const auto power = &TroopManager::maxPower, load = &TroopManager::maxLoad;
  const struct {
    void (TroopManager::*fill)();
    std::int64_t level, capacity;
    std::vector<WeaponRecord> owned;
    std::string places;
  } cases[] = {
      {power, 20, 100, {{tank, 250}, {heavyTank, 80}}, "B80 T100 T100 T50 - -"},
      {power, 16, 100, {{rifles, 100}, {tank, 50}, {helicopter, 10}}, "R100 T50 H10 - - -"},
      {power, 15, 100, {{rifles, 100}, {tank, 50}, {helicopter, 10}}, "T50 - - R100 H10 -"},
      {power, 15, 100, {{rifles, 600}, {tank, 1}}, "R100 R100 R100 R100 R100 R100"},
      {power, 20, 100, {{rifles, 70}, {tank, 50}}, "R70 T50 - - - -"},
      {load, 5, 100, {{rifles, 70}, {tank, 50}}, "T50 R70 - - - -"},
      {power, 20, 1, {{tank, 4'000'000'000}}, "T1 T1 T1 T1 T1 T1"},
      {power, 20, 0, {{tank, 50}}, "- - - - - -"},
      {load, 20, 100, {}, "- - - - - -"},
  };
  for (const auto& [fill, level, capacity, owned, places] : cases) {
    set("dengJi", level);
    set("daiBing", capacity);
    own(owned);
    (troop.*fill)();
    EXPECT_EQ(placesOf(troop), places);
  }
}

TEST_F(Troop, CarriesLessAfterARaid) {
  own({{tank, 100}});
  troop.setTroopToLoc(tank, 1);
  EXPECT_EQ(troop.getZaiZhong().load, 4000);
  set("fanRongMax", 1000);
  EXPECT_TRUE(troop.getZaiZhong().isCut && troop.getZaiZhong().load < 4000);
}

TEST_F(Troop, GivesAGuideTheWeakestKindThatHasEnough) {
  // Ten rifles are too few for 15, and of the two kinds that suffice the tank is the weaker. In
  // the second round no kind has 15, so all 8 tanks go rather than the 5 rifles.
  own({{rifles, 10}, {tank, 40}, {heavyTank, 100}});
  troop.useWeaponNum(15);
  EXPECT_EQ(placesOf(troop), "T15 - - - - -");
  own({{rifles, 5}, {tank, 8}});
  troop.useWeaponNum(15);
  EXPECT_EQ(placesOf(troop), "T8 - - - - -");
}

}  // namespace
}  // namespace kite
