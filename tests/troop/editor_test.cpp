/*
 * Works the troop editor with taps, drags and server messages, and checks which units, officers,
 * carrier and ammunition end up in the troop and in the requests. The editor keeps the troop that
 * was arranged apart from what can be fielded now: placesOf(troop()) reads the first, with units
 * that are lacking, and fielded() the second, from the last question for its power. Losses shrink
 * only the second, so units return to their places with the stock. Later tests load an
 * ArmySettingPage of their own, with a mode that changes where its troop comes from and what it
 * may use.
 */
#include "troop/editor.h"

#include "kite/event/officer/officer.h"
#include "kite/event/world/map.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/message/error.h"
#include "kite/message/role/role.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/stored_troops.h"

namespace kite {
namespace {

TEST_F(Editor, BeginsEachAttackWithAllOfTheLastOneThatIsAtHome) {
  employ({{lindt}, {reyes}});
  launch();
  show(firstBattle);
  press("army_33");
  // Both officers add to each place: 100 + 20 + 25 is 145, which leaves 105 of the 250 tanks.
  EXPECT_EQ(placesOf(troop()), "T145 T105 R30 - - -");

  show({});
  EXPECT_FALSE(says("army_saved") || says("army_not_saved"));  // nothing is placed there
  // Without Reyes a place holds 120, so the 200 tanks fill 120 and 80.
  receive(GeneralStatusNotify{reyes, 1});
  receive(WeaponInfoNotify{{{tank, 200}}});
  // The screen is built anew, so the troop has to come from what was kept outside it.
  the<ModuleManager>().disposeAllModules();
  show(firstBattle);
  EXPECT_EQ(fielded(), "T120 T80 R30 - - -");
  // Officer and tanks come home while another tab is open; the troop must have caught up when its
  // own tab returns.
  press("codeWord_112");
  receive(GeneralStatusNotify{reyes, 0});
  receive(WeaponInfoNotify{{{tank, 250}}});
  press("codeWord_110");
  EXPECT_EQ(fielded(), "T145 T105 R30 - - -");
  // The carrier that led is gone, so the other one has to take its place in the request.
  receive(ShipDismantleRsp{2});
  show(firstBattle);
  press("property_gongji");
  EXPECT_EQ(sent<FightReq>().back().shipIndex, 1);

  // A troop belongs to one player; another one must not find it.
  for (const int roleId : {1, 2}) the<RoleManager>().setRoleId(roleId);
  EXPECT_TRUE(troop().unitList.empty());
}

// Four places of 100 tanks are arranged, and then only 200 tanks are left. The drag swaps a full
// place with one whose tanks are lacking, and both keep their claim.
TEST_F(Editor, KeepsTheTroopThatThePlayerArrangesAfterLosses) {
  own({{tank, 400}});
  show(firstBattle);
  press("army_33");
  own({{tank, 200}, {rifles, 5}});
  show(firstBattle);
  drag({centreOf("slot1"), centreOf("slot4")});
  // None of these may count as a new arrangement or lose the one that was made.
  const std::function<void()> events[] = {
      [&] { receive(ErrCodeNotify{Code::Impossible}); },
      [&] { press("codeWord_112"), press("codeWord_110"); },
      [&] { touch("slot1"), press("unit_rifles"), press("common_cancel"); },
      [&] { show(firstBattle); }};
  for (const auto& happens : events) {
    happens();
    EXPECT_EQ(fielded(), "- T100 - T100 - -");
  }
  // The lacking tanks return to the places that waited for them.
  receive(WeaponInfoNotify{{{tank, 400}}});
  EXPECT_EQ(fielded(), "T100 T100 T100 T100 - -");

  receive(FormatWeaponRsp{{.id = 5, .unitList = {{4, tank, 100}}}});
  receive(WeaponInfoNotify{{{tank, 100}}});
  press("commander_10214");
  // Choosing the loadout replaces the arrangement all the same, so with 400 tanks the other three
  // places stay empty.
  press("troop_1008");  // the loadout looks like what is left
  receive(WeaponInfoNotify{{{tank, 400}}});
  EXPECT_EQ(fielded(), "- - - T100 - -");
}

TEST_F(Editor, LetsFullPlacesGrowWithTheCapacityFromSpareUnits) {
  own({{tank, 300}});
  show(firstBattle);
  press("army_33");
  // The first touch empties the place, the second opens the picker, and the minus sets 99 where
  // 100 would fit.
  touch("slot2"), touch("slot2"), press("unit_ranger"), press("-"), press("common_sure");
  closeModule<ArmyMod>();
  // Leaves the player and comes back, so that the troop is not simply still in memory.
  for (const int roleId : {1, 0}) the<RoleManager>().setRoleId(roleId);
  receive(PlayerLoginRes{});  // the troop is read again
  set("daiBing", 110);
  own({{tank, 305}});
  show(firstBattle);
  // Places that were full may grow to 110, the one set to 99 may not. The tanks beyond 299 are 6,
  // and the first full place takes them.
  EXPECT_EQ(fielded(), "T106 T99 T100 - - -");

  receive(WeaponInfoNotify{{{tank, 210}}});
  employ({{lindt}});
  press("army_31");
  // 210 tanks are 100 + 99 + 11. The third place still counts as full, so with enough tanks it
  // grows to 110 + 20.
  EXPECT_EQ(fielded(), "T100 T99 T11 - - -");
  receive(WeaponInfoNotify{{{tank, 400}}});
  EXPECT_EQ(fielded(), "T130 T99 T130 - - -");
}

// As after a login on a slow line.
TEST_F(Editor, TakesTheOfficersAndTheAmmunitionThatItLearnsOfLate) {
  // The troop names an officer and ammunition that the client has not heard of yet. Until then the
  // place holds 100, but the 120 are not forgotten.
  troop() = {
      .unitList = {{1, tank, 120}}, .generalUnitList = {{1, lindt}}, .ammoInfo = {shells, 7}};
  show(firstBattle);
  EXPECT_EQ(fielded(), "T100 - - - - -");
  receive(AmmoInfoRsp{{{7, shells, 3}}});
  employ({{lindt}});
  EXPECT_EQ(fielded(), "T120 - - - - -");
  EXPECT_TRUE(says("ammunition_23", 3, 6));
}

TEST_F(Editor, FillsForPowerAndLoadInTurnWhateverIsDoneWithOfficers) {
  // By power the rifles lead, 70 * 42 = 2940 against 50 * 56 = 2800; by load the tanks do, 50 * 40
  // = 2000 against 70 * 25 = 1750. So the order of the places tells which fill was used.
  own({{rifles, 70}, {tank, 50}});
  show(firstBattle);
  press("army_33");
  employ({{lindt}});
  // Places the officer alone. The units stay, and so does the turn of the next fill.
  press("army_31");
  EXPECT_EQ(placesOf(troop()), "R70 T50 - - - -");
  EXPECT_EQ(describe(troop().generalUnitList), describe(std::vector<GeneralUnit>{{1, lindt}}));
  press("army_32");
  EXPECT_EQ(placesOf(troop()), "T50 R70 - - - -");
  press("army_33");
  EXPECT_EQ(placesOf(troop()), "R70 T50 - - - -");
  press("codeWord_112");
  // 100 tanks now make 5600, which puts them ahead of the rifles by power too.
  receive(WeaponInfoNotify{{{tank, 100}}});
  press("codeWord_110");
  press("army_33");
  EXPECT_EQ(placesOf(troop()), "T100 R70 - - - -") << "after repairs it begins with power again";
}

TEST_F(Editor, BeginsAnEmptyTroopWithPowerOrSaysWhyItCannot) {
  own({{rifles, 70}, {tank, 50}});
  show(firstBattle);
  tap(centreOf("autoFill"));
  // Were the second tap taken as another fill, it would go by load and put the tanks first.
  touch("autoFill");  // a double tap
  EXPECT_EQ(placesOf(troop()), "R70 T50 - - - -");
  // Once both places are emptied by hand, the next fill begins with power again.
  touch("slot1");
  touch("slot2");
  touch("autoFill");
  EXPECT_EQ(placesOf(troop()), "R70 T50 - - - -");

  receive(WeaponInfoNotify{{{rifles, 0}, {tank, 0}}});
  touch("autoFill");
  EXPECT_TRUE(says("army_nothing_to_place"));
  // With no unit ready, the message depends on whether some are injured.
  receive(WeaponInjuredNotify{{{tank, 50}}});
  touch("autoFill");
  EXPECT_TRUE(says("army_all_injured"));
}

TEST_F(Editor, HoldsOnlyWhatThePlayerCanStillField) {
  const auto lose = [&] { receive(WeaponInfoNotify{{{tank, 130}}}); };
  // Each case starts from T120 T120 R30 T10. Lower limits cut each place by itself, and what this
  // frees does not move to the last place. While a fight is unanswered, losses leave the troop as
  // it was sent; a refusal lets them through.
  const struct {
    std::string what;
    std::function<void()> change;
    std::string places;
  } cases[] = {
      {"units", lose, "T120 T10 R30 - - -"},
      {"on another tab", [&] { press("codeWord_112"), lose(), press("codeWord_110"); },
       "T120 T10 R30 - - -"},
      {"officer", [&] { receive(GeneralStatusNotify{lindt, 1}); }, "T100 T100 R30 T10 - -"},
      {"capacity", [&] { set("daiBing", 30), receive(PlayerAttrNotify{}); }, "T50 T50 R30 T10 - -"},
      {"to be repaired", [&] { press("property_gongji"), lose(); }, "T120 T120 R30 T10 - -"},
      {"before a fight that is refused",
       [&] { press("property_gongji"), lose(), receive(ErrCodeNotify{Code::Impossible}); },
       "T120 T10 R30 - - -"},
  };
  for (const auto& [what, change, places] : cases) {
    set("daiBing", 100);
    own({{tank, 250}, {rifles, 30}});
    employ({{lindt}});
    show(firstBattle);
    press("army_33");
    change();
    EXPECT_EQ(fielded(), places) << what;
  }
}

TEST_F(Editor, TakesTheServersBestTroopOnlyIfAllOfItStandsReady) {
  // Takes 220 of the 250 tanks. Another 31 make 251, one too many, and the whole answer is
  // dropped.
  const MaxPowerTroopRsp best{{{5, tank, 110}, {6, tank, 110}}, {{3, lindt}}, 1, 8888};
  const std::string taken = "- - - - T110 T110", ownFill = "T120 T120 R30 T10 - -";
  const struct {
    std::function<void(MaxPowerTroopRsp&)> spoil;
    std::string places;
  } cases[] = {
      {[](auto&) {}, taken},
      {[](auto& told) { told.unitList.push_back({1, tank, 31}); }, ownFill},
      {[](auto& told) { told.generalUnitList.push_back({1, reyes}); }, ownFill},
      {[](auto& told) { told.shipIndex = 9; }, ownFill},
      {[&](auto&) { receive(ShipInfoNotify{1, 1}); }, ownFill},
  };
  employ({{lindt}, {.id = reyes, .status = 2}});
  for (const auto& [spoil, places] : cases) {
    // Brings both carriers home again, which the last case needs to start from.
    launch();
    troop().unitList.clear();
    show(firstBattle);
    auto told = best;
    spoil(told);
    // Clears earlier questions. A troop that is taken comes with its power, so no new question may
    // follow.
    sent<TroopPowerReq>();
    receive(told);
    play(0.4);
    EXPECT_EQ(placesOf(troop()), places);
    EXPECT_EQ((showing("Troop power 8,888") != nullptr), places == taken);
    EXPECT_EQ(sent<TroopPowerReq>().empty(), places == taken);

    press("army_32");
    press("army_33");
    EXPECT_EQ(placesOf(troop()), places) << "it is kept";
    // The number is the one the player had before, but the message counts as a change of the stock
    // and ends the use of the server's answer.
    receive(WeaponInfoNotify{{{tank, 250}}});
    press("army_32");
    press("army_33");
    EXPECT_EQ(placesOf(troop()), ownFill) << "until the stock changes";
  }
}

TEST_F(Editor, LosesNothingToADoubleTapOnAPicker) {
  employ({{lindt}});
  show(firstBattle);
  press("army_33");
  touch("officer1");
  // The first touch takes the officer out, this one opens the picker.
  touch("officer1");
  tap(getLang("ship_fight"));
  // Follows at once, without the pause that touch makes, so it belongs to the double tap and must
  // not empty the place. The 120 show that the officer is back.
  tap(centreOf("slot1"));
  EXPECT_EQ(placesOf(troop()), "T120 T120 R30 T10 - -");
}

TEST_F(Editor, OpensItsPickersInFrontAlsoWhenAPopUpHasLedToIt) {
  employ({{lindt}});
  const engine::Owner owner;
  // A pop-up that is already there could cover a picker opened behind it; then the tap below would
  // not reach the officer.
  the<Popups>().open(owner, "WayHere", engine::make<engine::Node>(), Close::ByButton);
  show(firstBattle);
  touch("officer1");
  tap(getLang("ship_fight"));
  EXPECT_EQ(troop().generalUnitList.size(), 1);
}

TEST_F(Editor, ClosesItsPanelsByATapBesideThemThatEmptiesNoPlace) {
  show(firstBattle);
  press("army_33");
  const auto places = placesOf(troop());
  // A point outside both panels.
  const engine::Point beside{320, 30};
  for (const auto& [key, panel] : {std::pair("commander_10214", "ArmyFangAnPanel"),
                                   std::pair("army_gather", "ArmyGatherPanel")}) {
    press(key);
    touch("slot1");
    EXPECT_TRUE(the<Popups>().isOpen(panel)) << "a tap on the panel itself";
    tap(beside);
    // Comes right after the tap that closes the panel, with no pause between, and must not reach
    // the place beneath.
    tap(centreOf("slot1"));
    EXPECT_FALSE(the<Popups>().isOpen(panel));
    EXPECT_EQ(placesOf(troop()), places);
    play(0.5);
  }
}

TEST_F(Editor, StaysWithinTheShortestScreen) {
  show(firstBattle);
  EXPECT_GT(centreOf("ammo").y - centreOf("autoFill").y, 100);    // the bar does not cover it
  EXPECT_GT(centreOf("restraint").y - centreOf("slot1").y, 200);  // the enemy has room

  // Where it has too little room it scrolls, but not with a unit that is dragged.
  stage.resize({640, 1080});
  show({.enemyType = 2, .battleId = 91013, .chapterId = 1051, .zyId = 9101});
  press("army_33");
  // The 50 tanks go from the third place to the sixth; a drag that begins on a unit moves the
  // unit.
  drag({centreOf("slot3"), centreOf("slot6")});
  EXPECT_EQ(placesOf(troop()), "T100 T100 - R30 - T50");
  const auto before = centreOf("ammo").y;
  // This one begins on the carrier, so it moves the page instead.
  drag({centreOf("carrier"), centreOf("slot2")});
  EXPECT_GT(centreOf("ammo").y, before);
}

TEST_F(Editor, ShowsWhatThePickerLeavesInThePlace) {
  // Opens the keypad and presses one key for each digit; an empty string confirms without typing.
  const auto type = [&](std::string_view digits) {
    touch("amount");
    for (const char digit : digits) press(std::string(1, digit));
    press("army_key_enter");
    press("common_sure");
  };
  // Closing with the back key keeps the choice, cancelling drops it, and changing to another kind
  // leaves nothing chosen. Typed amounts are held between 1 and 100, even one too large for 64
  // bits, and typing nothing keeps the 100.
  const struct {
    std::function<void()> leave;
    std::string places;
  } cases[] = {
      {[&] { press("common_sure"); }, "- T100 - - - -"},
      {[&] { back(); }, "- T100 - - - -"},
      {[&] { press("common_cancel"); }, "- - - - - -"},
      {[&] { press("armory_tab2"), press("common_sure"); }, "- - - - - -"},
      {[&] { press("-"), press("common_sure"); }, "- T99 - - - -"},
      {[&] { type("72"); }, "- T72 - - - -"},
      {[&] { type("12345678912345678912"); }, "- T100 - - - -"},
      {[&] { type("0"); }, "- T1 - - - -"},
      {[&] { type(""); }, "- T100 - - - -"},
  };
  for (const auto& [leave, places] : cases) {
    troop().unitList.clear();
    show(firstBattle);
    touch("slot2");
    press("unit_ranger");
    // The 100 just placed are no longer free: 250 - 100.
    EXPECT_TRUE(says("army_free", 150));
    leave();
    EXPECT_EQ(placesOf(troop()), places);
    const auto num = troop().unitList.empty() ? 0 : troop().unitList.front().amount;
    EXPECT_EQ(says("army_amount", num, 100), num > 0) << places;
    EXPECT_FALSE(says("troop_1006")) << places;
  }
}

TEST_F(Editor, SwapsByDraggingAndEmptiesByTapping) {
  employ({{lindt}});
  own({{tank, 240}, {rifles, 30}});
  show(firstBattle);
  press("army_33");
  const auto carry = [&](const char* from, const char* to) {
    drag({centreOf(from), centreOf(to)});
  };
  // Begins with T120 T120 R30. This swaps the rifles with the first tanks, and the next drag moves
  // those tanks to the empty fourth place.
  carry("slot3", "slot1");
  carry("slot3", "slot4");
  // An empty place has nothing to carry, and a unit cannot go to an officer's place, so these two
  // drags change nothing.
  carry("slot6", "slot2");
  carry("slot2", "officer2");
  carry("officer1", "officer6");
  EXPECT_EQ(placesOf(troop()), "R30 T120 - T120 - -");
  EXPECT_EQ(describe(troop().generalUnitList), describe(std::vector<GeneralUnit>{{6, lindt}}));
  // Without the officer the places hold 100 again, which the last check shows together with the
  // emptied first place.
  touch("officer6");
  touch("slot1");
  EXPECT_EQ(fielded(), "- T100 - T100 - -");
}

TEST_F(Editor, TakesFromAnOfficersWindowOnlyWhomItsPickerWould) {
  employ({{lindt}, {.id = reyes, .status = 1}, {.id = marchetti, .status = 2}});
  ArmySettingPage editor{{.view = defenceView}, {}}, other{{.view = defenceView}, {}};
  for (auto* page : {&other, &editor}) {
    page->setContainer(the<LayerManager>().getLayer(FRAME_LAYER), 0);
    page->load();
  }
  touch("officer1");
  const auto choose = [&](std::int32_t id, int loc) {
    // The event carries the number of the editor that it is meant for, so the other page must
    // ignore it.
    dispatchEvent(EventName::ARMY_SELECT_COMMANDER{id, {editor.number(), loc}});
  };
  // Neither of the two officers can be picked with the status they have, and there is no seventh
  // place. After these three the picker is still open.
  choose(reyes, 1);
  choose(marchetti, 2);
  choose(lindt, 7);
  EXPECT_TRUE(says("commanderList_1067"));
  choose(lindt, 4);
  // Lindt is already placed and the picker has closed, so this second choice must not move him.
  choose(lindt, 5);
  EXPECT_EQ(describe(editor.getTroopInfo()),
            describe(WeaponFormation{.generalUnitList = {{4, lindt}}}));
  EXPECT_EQ(describe(other.getTroopInfo()), describe(WeaponFormation{}));
  EXPECT_FALSE(says("commanderList_1067"));
}

TEST_F(Editor, LeavesNoPickerBehind) {
  for (const auto& [opener, title] : {std::pair{"slot1", "troop_1006"},
                                      {"officer1", "commanderList_1067"},
                                      {"ammo", "army_no_ammunition"},
                                      {"carrier", "army_carriers"}}) {
    show(firstBattle);
    touch(opener);
    back();
    // The back key closes the picker and leaves the screen open; closing the screen, further down,
    // takes the picker with it.
    EXPECT_TRUE(isOpen<ArmyMod>() && !says(title)) << opener;
    touch(opener);
    EXPECT_TRUE(says(title));
    closeModule<ArmyMod>();
    EXPECT_FALSE(says(title)) << opener;
  }
}

TEST_F(Editor, SetsTheDefenceOfItsMapAsItFoundIt) {
  employ({{.id = lindt, .status = 2}});
  launch();
  receive(AmmoInfoRsp{{{7, shells, 3}}});
  const SetDefWeaponReq abroad{1, {{4, tank, 120}}, {{2, lindt}}, 0, {shells, 7}};
  receive(WeaponDefInfoRsp{1, 0, abroad.unitList, abroad.generalUnitList, 0, abroad.ammoInfo});
  // The defence of another map arrives last and must not replace the one of map 1.
  receive(WeaponDefInfoRsp{.mapId = 0, .unitList = {{1, rifles, 5}}, .shipIndex = 1});
  const engine::Owner war;  // its limits are for those who march
  the<EventManager>().addEventListener<EventName::MAP_WAR_TROOPS>(
      war, [](auto& asked) { asked.capacity /= 2; });
  show({.mapId = 1});
  press("army_plans");  // another editor, with other ammunition
  press("codeWord_110");
  set("daiBing", 110);
  receive(PlayerAttrNotify{});
  press("army_41");
  // The second press must not send a second request.
  press("army_41");
  EXPECT_EQ(describe(sent<SetDefWeaponReq>()), describe(std::vector{abroad}));
}

// The player saves an empty troop, but the answer names the units that defend. The editor shows
// those and that they grow with the army.
TEST_F(Editor, ShowsWhoDefendsInPlaceOfAnEmptyTroop) {
  const std::vector<WeaponUnit> tanks{{1, tank, 100}};
  receive(WeaponDefInfoRsp{.unitList = tanks});
  show({});
  touch("slot1");
  press("army_41");
  ASSERT_EQ(sent<SetDefWeaponReq>().size(), 1);
  receive(SetDefWeaponRsp{.unitList = tanks, .growth = GrowsWithArmy});
  EXPECT_TRUE(says("army_saved_growing"));
}

TEST_F(Editor, CountsTheDefendersWithoutThoseWhoAreAwayButKeepsTheirPlaces) {
  // Reyes holds the first place but is away. The 145 units, which need the room of both officers,
  // stay in the troop, while the power is asked for with Lindt alone.
  employ({{lindt}, {.id = reyes, .status = OFFICER_AWAY}});
  receive(
      WeaponDefInfoRsp{.unitList = {{1, tank, 145}}, .generalUnitList = {{1, reyes}, {2, lindt}}});
  show({});
  const auto asked = sent<TroopPowerReq>().back();
  EXPECT_EQ(describe(asked.generalUnitList), describe(std::vector<GeneralUnit>{{2, lindt}}));
  EXPECT_EQ(asked.unitList.at(0).amount, 145);
  EXPECT_TRUE(says("ship_97") && says("army_saved_short"));
  // Takes Lindt out and opens the picker for his place, so that he can be put back.
  touch("officer2");
  touch("officer2");
  press("ship_fight");
  EXPECT_TRUE(says("army_saved_short")) << "he is back in his place";

  drag({centreOf("slot1"), centreOf("slot4")});
  press("army_41");
  // The one who is away goes into the request too, or saving would cost him his place.
  EXPECT_EQ(sent<SetDefWeaponReq>().at(0).generalUnitList.size(), 2);
  // Placing the officers anew uses those who are at home, so saving now has to ask first.
  press("army_31");
  press("army_41");
  EXPECT_TRUE(says("army_store_part_ask")) << "he would lose his place";
  press("alert_no");

  // Opening the screen anew drops the change that was not saved.
  show({});
  sent<TroopPowerReq>();
  receive(GeneralStatusNotify{reyes, 0});
  play(0.2);
  EXPECT_EQ(sent<TroopPowerReq>().back().generalUnitList.size(), 2);
  EXPECT_TRUE(!says("ship_97") && says("army_saved"));
}

TEST_F(Editor, ShowsTheAmmunitionThatWouldBeSent) {
  receive(AmmoInfoRsp{{{7, shells, 3}, {8, shells, 5}}});
  show(firstBattle);
  touch("ammo");
  tap("5/6");
  // The tap on 5/6 was not confirmed, so leaving by the back key drops it.
  back();
  EXPECT_TRUE(says("common_none"));
  touch("ammo");
  tap("3/6");
  press("common_sure");
  EXPECT_TRUE(says("ammunition_23", 3, 6));
  EXPECT_EQ(sent<TroopPowerReq>().back().ammoInfo.value, 7);
  // Above the 9000 of the player, but ammunition adds to the power, so the number is not cut as it
  // would be without it.
  receive(TroopPowerRsp{me, 12000});
  EXPECT_TRUE(showing("Troop power 12,000")) << "more than the player has without it";
  receive(FormatWeaponRsp{{.id = 1, .unitList = {{1, tank, 60}}, .ammoInfo = {shells, 8}}});
  press("army_plans");
  EXPECT_TRUE(says("ammunition_23", 5, 6));
  show(firstBattle);
  EXPECT_TRUE(says("ammunition_23", 3, 6)) << "each troop has its own";
  // Nothing is left of the chosen piece, so the troop must not go on showing it.
  receive(AmmoInfoNotify{{{7, shells, 0}}});
  EXPECT_TRUE(says("common_none"));
}

TEST_F(Editor, OffersAmmunitionOnlyInEditionsThatHaveIt) {
  for (const auto& [edition, hasIt] : {std::pair{"domestic", true},
                                       {"english", true},
                                       {"japanese", false},
                                       {"traditional", false}}) {
    useEdition(edition);
    show(firstBattle);
    EXPECT_EQ(says("ammunition_14"), hasIt) << edition;
    closeModule<ArmyMod>();
    open(MyArmyListMod{});
    EXPECT_TRUE(says("troop_1004")) << edition;
    EXPECT_EQ(says("ammunition_13"), hasIt) << edition;
    closeModule<MyArmyListMod>();
  }
}

TEST_F(Editor, MarksTheSelectedPlaceEvenWhenItIsEmpty) {
  show(firstBattle);
  touch("slot5");
  EXPECT_TRUE(stage.root().find("slot5")->find("focus"));
  EXPECT_FALSE(stage.root().find("slot1")->find("focus"));
}

TEST_F(Editor, TellsWhatAPlanLacks) {
  // Plan II wants 31 rifles where there are 30, and plan IV wants ammunition that the player does
  // not have. Plan III is not stored at all.
  receive(WeaponFormationRsp{{{2, "", {{1, tank, 100}, {2, rifles, 31}}},
                              {.id = 4, .unitList = {{1, tank, 9}}, .ammoInfo = {shells, 7}}}});
  launch();
  const struct {
    std::string tab, places;
    bool lacksUnits, lacksAmmo;
  } cases[] = {{"II", "T100 R30 - - - -", true, false},
               {"III", "- - - - - -", false, false},
               {"IV", "T9 - - - - -", false, true}};
  show({.tabId = 4});
  for (const auto& [tab, places, lacksUnits, lacksAmmo] : cases) {
    tap(tab);
    play(0.4);
    EXPECT_EQ(says("army_48"), lacksUnits) << tab;
    EXPECT_EQ(says("ammunition_20"), lacksAmmo) << tab;
    const auto shown = sent<TroopPowerReq>().back();
    EXPECT_EQ(placesOf({.unitList = shown.unitList}), places);
    EXPECT_EQ(shown.shipIndex, 0) << "it was stored without one";
    press("troop_1007");
    // A plan that lacks something is not saved at once, as that would overwrite what it asks for
    // with what is there.
    EXPECT_EQ(sent<FormatWeaponReq>().empty(), lacksUnits || lacksAmmo) << "the rest stays stored";
    play(3);
  }

  tap("II");
  touch("slot1");
  // With a rifle lacking, saving the changed plan asks first; with all 31 at home it goes out
  // without a question.
  for (const bool isBack : {false, true}) {
    if (isBack) receive(WeaponInfoNotify{{{rifles, 31}}});
    press("troop_1007");
    EXPECT_EQ(says("army_store_part_ask"), !isBack);
    if (!isBack) press("alert_no");
  }
  EXPECT_EQ(placesOf(sent<FormatWeaponReq>().back().formation), "- R30 - - - -");
}

TEST_F(Editor, SavesThePlanThatIsShownUnderItsName) {
  receive(WeaponFormationRsp{{{2, "Old", {{1, rifles, 7}}}}});
  show(firstBattle);
  press("army_33");
  press("army_plans");
  // The new name comes while the plans are open and has to be the one that is sent.
  receive(FormationRenameRsp{2, "Raid"});
  tap("II");
  // Saves the plan behind the tab and not the troop that was filled for the attack.
  press("troop_1007");
  EXPECT_EQ(describe(sent<FormatWeaponReq>()),
            describe(std::vector{FormatWeaponReq{{2, "Raid", {{1, rifles, 7}}}}}));
}

TEST_F(Editor, AsksBeforeItReplacesAPlan) {
  receive(WeaponFormationRsp{{{5, "Loadout 5 (empty)", {{1, rifles, 7}}}}});
  show(firstBattle);
  // The troop is empty, so saving would clear the plan. In the first round the screen is closed
  // before the answer, and the yes must then send nothing; the single request expected at the end
  // is that of the second round.
  for (const bool staysOpen : {false, true}) {
    press("commander_10214");
    press("troop_1007");  // that of the last plan
    EXPECT_TRUE(says("troop_plan_empty_ask", "Loadout 5"));
    EXPECT_TRUE(sent<FormatWeaponReq>().empty());
    if (!staysOpen) closeModule<ArmyMod>();
    press("alert_yes");
    if (!staysOpen) show(firstBattle);
  }
  EXPECT_EQ(describe(sent<FormatWeaponReq>()),
            describe(std::vector{FormatWeaponReq{{5, "Loadout 5"}}}));
}

TEST_F(Editor, StaysShutForModesThatAreNotOpen) {
  for (const auto enemyType : {18, 99}) {
    show({.enemyType = enemyType});
    EXPECT_FALSE(isOpen<ArmyMod>());
    EXPECT_TRUE(says("common_not_open"));
  }
}

// One of several troops that march together, in a screen of its own.
struct OneMoreMode : Editor {
  // Static, so that the mode's function can read it without a capture. It outlasts a test, and the
  // constructor therefore resets it.
  static inline bool isSet = false;
  static inline const FormationMode mode{
      .enemyType = Conquest,
      .page = PageType::Defence,
      .carrier = AttackType::March,
      .view = defenceView,
      .committed = [](const ArmyMod&) { return Committed{{{tank, 200}}, {lindt}, {2}, {7}}; },
      .isLocked = [](const ArmyMod&) { return isSet; }};

  OneMoreMode() {
    isSet = false;
    employ({{lindt}, {reyes}});
    launch();
    receive(AmmoInfoRsp{{{7, shells, 3}, {8, shells, 5}}});
    editor.setContainer(the<LayerManager>().getLayer(FRAME_LAYER), 0);
    editor.load();
  }
  ArmySettingPage editor{mode, {}};
};

TEST_F(OneMoreMode, GetsNothingThatTheOtherTroopsHold) {
  // What remains: 50 tanks, the rifles, carrier 1 and Reyes. The tanks lead both by power and by
  // load, so the two fills give the same places.
  const WeaponFormation left{.unitList = {{1, tank, 50}, {2, rifles, 30}},
                             .shipIndex = 1,
                             .generalUnitList = {{1, reyes}}};
  for (const auto* fill : {"army_33", "army_32"}) {
    press(fill);
    auto filled = editor.getTroopInfo();
    // Only the strongest troop is one that the server can form anew.
    EXPECT_EQ(std::exchange(filled.growth, 0) == GrowsWithArmy, fill == std::string("army_33"));
    EXPECT_EQ(describe(filled), describe(left)) << fill;
  }
  touch("ammo");
  EXPECT_TRUE(showing("5/6") && !showing("3/6"));

  the<ShipManager>().setSelectedIndex(1);  // another march has gone with it
  // The plan wants 60 tanks, Lindt, carrier 2 and ammunition 7. All but 50 tanks is held by
  // others, and carrier 1 has gone as well.
  receive(FormatWeaponRsp{{1, "", {{1, tank, 60}}, 0, 2, {{1, lindt}}, {shells, 7}}});
  editor.useFangAn(1);
  EXPECT_EQ(describe(editor.getTroopInfo()),
            describe(WeaponFormation{.unitList = {{1, tank, 50}}}));
}

TEST_F(OneMoreMode, CanOnlyBeLookedAtWhileItIsLocked) {
  press("army_33");
  const auto before = describe(editor.getTroopInfo());
  // The page learns of the lock when it is refreshed.
  isSet = true;
  editor.refresh();
  for (const auto* name : {"slot1", "slot6", "officer1", "officer6", "carrier", "ammo"})
    touch(name);
  EXPECT_EQ(describe(editor.getTroopInfo()), before);
  for (const auto* key : {"commander_10214", "troop_1006", "commanderList_1067", "army_carriers"})
    EXPECT_FALSE(says(key)) << key;
  set("daiBing", 10);
  drag({centreOf("slot1"), centreOf("slot6")});
  EXPECT_EQ(editor.troop().getWeaponInfoByLoc(1).num, 50) << "it stays as it was set";
  set("daiBing", 100);

  // Unlocks the page and starts from an empty troop, while isSet stays true. That is why the
  // reload below locks it again.
  editor.modify();
  EXPECT_EQ(describe(editor.getTroopInfo()), describe(WeaponFormation{}));
  press("army_33");
  EXPECT_EQ(describe(editor.getTroopInfo()), before);
  editor.reload();
  EXPECT_TRUE(editor.isLocked());
  EXPECT_FALSE(editor.troop().canAttack());  // this mode stores nothing
}

TEST_F(Editor, OpensForAMarchOnlyWhileACarrierIsAtHome) {
  launch();
  for (const bool isAway : {true, false}) {
    for (const auto index : {1, 2}) receive(ShipInfoNotify{index, isAway});
    // A march needs a carrier at home; the defence of the base opens without one.
    for (const auto type : {MapTarget, Garrison, City, Rescue, HomeDefence}) {
      show({.enemyType = type});
      EXPECT_EQ(isOpen<ArmyMod>(), !isAway || type == HomeDefence) << type;
      EXPECT_EQ(says("army_52"), !isOpen<ArmyMod>());
      closeModule<ArmyMod>();
      play(3);
    }
  }
}

TEST_F(Editor, OnlyTheCarrierOfAnAttackIsExpectedToLeadTheNextOne) {
  launch();
  // The defence comes first, while the stronger carrier 2 is still expected. Choosing carrier 1
  // there must leave that as it is; on the attack page it changes it.
  for (const auto page : {PageType::Defence, PageType::Attack}) {
    ArmySettingPage editor{{.page = page, .carrier = AttackType::March, .view = defenceView}, {}};
    editor.setContainer(the<LayerManager>().getLayer(FRAME_LAYER), 0);
    editor.load();
    dispatchEvent(EventName::ARMY_SELECT_SHIP{editor.number(), 1});
    EXPECT_EQ(editor.troop().getShipIndex(), 1);
    EXPECT_EQ(the<ShipManager>().getFightShipIndex(), page == PageType::Attack ? 1 : 2);
  }
}

TEST_F(Editor, TakesAnotherCarrierOnlyWhileTheChosenOneIsAway) {
  launch();
  receive(FormatWeaponRsp{{.id = 1, .shipIndex = 2}});
  ArmySettingPage editor{{.carrier = AttackType::March, .view = defenceView}, {}};
  editor.setContainer(the<LayerManager>().getLayer(FRAME_LAYER), 0);
  editor.load();
  press("army_33");
  for (const bool callsUpAPlan : {false, true}) {
    receive(ShipInfoNotify{2, 1});
    // The plan names carrier 2 too, so the choice has to outlast its absence whether it was made
    // by a fill or by a plan.
    if (callsUpAPlan) editor.useFangAn(1);
    EXPECT_EQ(editor.troop().getShipIndex(), 1);
    receive(ShipInfoNotify{2, 0});
    EXPECT_EQ(editor.troop().getShipIndex(), 2);
  }
}

TEST_F(Editor, KeepsTheUnitsOfAStoredTroopWhereverTheyAre) {
  // Static, as the function of the mode returns it without a capture. It holds 120 rifles, far
  // more than the 20 at home.
  static const WeaponFormation stored{.unitList = {{1, rifles, 90}, {2, rifles, 30}},
                                      .generalUnitList = {{3, lindt}}};
  employ({{.id = lindt, .status = OFFICER_AWAY}});
  ArmySettingPage editor{{.page = PageType::Stored,
                          .view = defenceView,
                          .stored = [](const ArmyMod&) { return stored; },
                          .placing = Placing::Whole},
                         {}};
  editor.setContainer(the<LayerManager>().getLayer(FRAME_LAYER), 0);
  editor.load();
  own({{rifles, 20}});
  EXPECT_EQ(describe(editor.getTroopInfo()), describe(stored));
  receive(TroopPowerRsp{me, 12000});
  EXPECT_TRUE(showing("12,000")) << "more than the player has at home";
  touch("slot1");
  // The units taken out of the troop can be placed again: 90, then 90 + 30. The 20 at home are not
  // added.
  EXPECT_EQ(editor.troop().getStandbyNum(rifles), 90);
  touch("slot2");
  EXPECT_EQ(editor.troop().getStandbyNum(rifles), 120);
}

TEST_F(Editor, TakesUnitsOfficersAndCarriersFromAModeThatLendsThem) {
  // Static, because the mode hands out a reference to it. It lends one officer and a carrier with
  // the index 9, which the player does not own.
  static const struct Season : Roster {
    std::vector<OfficerView> officers() const override { return {*newOfficer(reyes)}; }
    std::vector<Carrier> carriers(AttackType) const override {
      auto ship = newShip(*config<HangMuCfg>().begin());
      ship.index = 9;
      return {*carrierOf(ship)};
    }
  } season;
  static const WeaponFormation lent{.unitList = {{1, rifles, 70}}};
  // Nothing is at home, so the units of the troop have to be the lent ones.
  own({});
  ArmySettingPage editor{{.page = PageType::Stored,
                          .view = defenceView,
                          .stored = [](const ArmyMod&) { return lent; },
                          .placing = Placing::Whole,
                          .roster = []() -> const Roster& { return season; },
                          .hidden = {.plans = true, .figures = true, .power = true}},
                         {}};
  editor.setContainer(the<LayerManager>().getLayer(FRAME_LAYER), 0);
  editor.load();
  press("army_33");
  press("army_31");  // changes nothing, so the troop still grows
  EXPECT_EQ(describe(editor.getTroopInfo()),
            describe(WeaponFormation{.unitList = {{1, rifles, 70}},
                                     .shipIndex = 9,
                                     .generalUnitList = {{1, reyes}},
                                     .growth = GrowsWithArmy}));
  EXPECT_FALSE(says("commander_10160") || says("army_43") || says("army_45"));
  // A mode that hides the power does not ask for it either.
  EXPECT_TRUE(sent<TroopPowerReq>().empty());
}

}  // namespace
}  // namespace kite
