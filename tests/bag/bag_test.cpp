/*
 * Plays the client's side of the bag: made-up server messages go in through receive, taps and
 * passing time drive the windows, and the requests that come out of sent are compared. Time moves
 * when a test calls play, which is why windows are opened first and given a moment before they are
 * tapped. Calling sent hands over the requests made since the last call for that type, so a second
 * call counts new ones only. The manager and the windows are shared objects, so a test that runs
 * several cases has to bring them back to a known state between them.
 */
#include <gtest/gtest.h>

#include <bit>

#include "client.h"
#include "kite/data/resources.h"
#include "kite/event/bag/bag.h"
#include "kite/event/bag/red_packet.h"
#include "kite/game/open_requests.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/red_packet.h"
#include "kite/message/corps/corps.h"
#include "kite/message/error.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/friends.h"
#include "kite/module/main_module/guide_targets.h"
#include "kite/rule/bag/item.h"

namespace kite {
namespace {

enum : std::int32_t {  // of res/config/DaoJbiaoCfg
  Manual = 24000002,
  Convoy = 24000018,
  Beams = 24000110,
  Course = 24000122,  // from level 20 on
  Recruit = 24000130,
  Chest = 24000131,  // a choice, several at once
  Career = 24000133,
  Founders = 24000134,  // never several at once, by its row
  Glory = 24000136,
  Strongbox = 24000137,  // with a question
};

struct BagTest : testing::Test, Client {
  BagManager& bag = the<BagManager>();

  // A whole login answer stands in for a change of attributes, so a test can also call this in the
  // middle, as when a level rises.
  void has(std::vector<NameInt64> attributes) {
    receive(PlayerLoginRes{.playerData = {std::move(attributes), {}}});
  }
  // Taps the middle of the button, as its own coordinates start at a corner. A failed ASSERT
  // leaves only this helper, and the test goes on without the tap.
  void choose(const char* name) {
    pass();
    auto* button = stage.root().find(name);
    ASSERT_TRUE(button) << name;
    tap(button->toScreen({button->size().width / 2, button->size().height / 2}));
  }
  // The message names one place, and the others keep what they hold. A count of 0 empties the
  // place.
  void hold(std::int32_t pos, std::int32_t itemId, std::int64_t count) {
    receive(BagChangeNotify{.baseBagList = {{.pos = pos, .itemId = itemId, .count = count}}});
  }
  // Returns a copy, so it still tells of the old item after the place has changed. An empty place
  // gives an item with default values.
  ItemData at(std::int32_t pos) {
    for (const auto& item : bag.getBaseBagItemsBySort(BagTab::All))
      if (item.pos == pos) return item;
    return {};
  }
};

// Most rewards are shown without their names.
TEST_F(BagTest, ShowsNoTwoItemsAlike) {
  // From a look to the name of the first item that has it.
  std::map<std::string, std::string> looks;
  for (const auto& item : config<DaoJbiaoCfg>()) {
    const Thing thing = itemThing(item.id);
    std::string look = thing.icon + std::to_string(thing.quality);
    if (thing.color) look += std::to_string(std::bit_cast<std::uint32_t>(*thing.color));
    // A figure replaces the icon, quality and colour altogether, so two items with one figure
    // count as alike even if those differ.
    if (thing.figure) look = thing.figure(64)->name;
    // On a clash emplace keeps the entry that is there and returns it, which lets the message name
    // both items.
    const auto [other, isNew] = looks.emplace(look, thing.name);
    EXPECT_TRUE(isNew) << thing.name << " looks like " << other->second;
  }
}

TEST_F(BagTest, MarksPlacesThatGrew) {
  struct Case {
    std::int64_t count;
    bool isNew;
    int marked;
  };
  receive(BagInfoRsp{.baseBagList = {{.pos = 1, .itemId = Beams, .count = 3}}});
  // The place starts with 3. Growing to 5 marks it, falling to 4 ends isNewItem but leaves the
  // stack number at 1, and emptying it brings that number down to 0.
  for (const auto& [count, isNew, marked] :
       {Case{3, false, 0}, {5, true, 1}, {4, false, 1}, {6, true, 1}, {0, false, 0}}) {
    hold(1, Beams, count);
    EXPECT_EQ(bag.isNewItem(1), isNew) << count;
    EXPECT_EQ(bag.getBaseBagStackNum(), marked) << count;
  }
}

TEST_F(BagTest, ResourcesAreAttributesAndEverythingElseIsCounted) {
  has({{"jinBi", 80}, {"tie", 7}});
  hold(1, GameDef::ITEM_GOLD, 5);
  // Gold comes from the attribute, so the 5 in place 1 must not count, while beams have no
  // attribute and are summed over their places: 3 + 4 = 7.
  hold(2, Beams, 3);
  hold(3, Beams, 4);
  EXPECT_EQ(bag.getBaseItemAmount(GameDef::ITEM_GOLD), 80);
  EXPECT_EQ(bag.getBaseItemAmount(GameDef::ITEM_IRON), 7);
  EXPECT_EQ(bag.getBaseItemAmount(Beams), 7);
  EXPECT_EQ(bag.getBaseItemAmount(1), 0);
}

TEST_F(BagTest, WidgetsAndCostsCountAnItemInTheBagThatHoldsIt) {
  replaceConfig("DaoJbiaoCfg", R"({[7] = {name = "item_gold", bag_type = 2}})");
  receive(BagChangeNotify{.equipBagList = {{.pos = 1001, .itemId = 7, .count = 3}}});
  EXPECT_EQ(std::pair(itemThing(7).owned, ownedAmount(NeedKind::Item, 7)), std::pair(3L, 3L));
  // The table with one row would otherwise stay for the tests that follow. The check above is an
  // EXPECT, so this line is reached even when it fails.
  useResources("res");
}

TEST_F(BagTest, PlacesOfThePartBagBelongToHoles) {
  // Places 1011 and 1021 belong to holes 1 and 2, and 1069 to hole 6. The round numbers 1010, 1020
  // and 1070 belong to none, and what lies there is loose.
  const std::pair<std::int32_t, int> cases[] = {{1010, 0}, {1011, 1}, {1020, 0}, {1021, 2},
                                                {1069, 6}, {1070, 0}, {5, 0}};
  for (const auto& [pos, position] : cases) {
    receive(BagChangeNotify{.partBagList = {{.pos = pos, .itemId = 1, .count = 1}}});
    EXPECT_EQ(bag.getYuanJingBagData().size(), position == 0) << pos;
    // Goes one step past the holes at both ends, so that an item counted for hole 0 or 7 would be
    // noticed.
    for (int each = 0; each <= 7; ++each)
      EXPECT_EQ(bag.getZWBagLen(each), each != 0 && each == position) << pos;
    receive(BagChangeNotify{.partBagList = {{.pos = pos, .itemId = 1}}});
    EXPECT_TRUE(bag.getZWBagAllData().empty());
  }
}

TEST_F(BagTest, TheEquipmentBagTellsOfPartsApart) {
  constexpr std::int32_t part = Beams, chip = Manual;  // by their types
  int changes = 0, parts = 0;
  // Declared after the counters, so it is destroyed before them, as the listeners hold references
  // to both.
  engine::Owner ear;
  the<EventManager>().addEventListener<EventName::EQUIP_BAG_UPDATE>(ear, [&] { ++changes; });
  the<EventManager>().addEventListener<EventName::EQUIP_REFREH_EQUIPED>(ear, [&] { ++parts; });
  struct Case {
    ItemData item;
    // Running totals, not what one message adds. Each message raises the first, but the second
    // rises only if a part comes or goes: the fourth case counts because a chip pushes a part out,
    // the fifth doesn't because only a chip leaves.
    int changes, parts;
    // A part at place 203 is worn, those from 1005 on are loose.
    std::size_t worn, loose, chips;
  };
  const Case cases[] = {
      {{.pos = 1005, .itemId = part, .count = 1}, 1, 1, 0, 1, 0},
      {{.pos = 203, .itemId = part, .count = 1}, 2, 2, 1, 1, 0},
      {{.pos = 1006, .itemId = chip, .count = 1}, 3, 2, 1, 1, 1},
      {{.pos = 1005, .itemId = chip, .count = 1}, 4, 3, 1, 0, 2},  // another kind in its place
      {{.pos = 1005}, 5, 3, 1, 0, 1},                              // emptied without its item
  };
  for (const auto& [item, changesNow, partsNow, worn, loose, chips] : cases) {
    receive(BagChangeNotify{.equipBagList = {item}});
    EXPECT_EQ(changes, changesNow);
    EXPECT_EQ(parts, partsNow);
    EXPECT_EQ(bag.getEquipBagArr(EquipTab::Parts).size(), loose);
    EXPECT_EQ(bag.getEquipBagData(EquipTab::Parts).size(), worn + loose);
    EXPECT_EQ(bag.getEquipBagData(EquipTab::Chips).size(), chips);
  }
}

TEST_F(BagTest, ItemsAreUsedByWhatTheyAre) {
  struct Case {
    std::int32_t itemId;
    std::int64_t count, level;
    std::string_view opens;  // a window, a question or a tip; empty: it is spent at once
  };
  const Case cases[] = {{Recruit, 1, 1, ""},
                        {Recruit, 5, 1, ""},
                        {Convoy, 1, 1, ""},
                        {Convoy, 5, 1, "How many?"},
                        {Chest, 5, 1, "Choose one"},
                        {Career, 1, 1, "Choose one"},
                        {Strongbox, 1, 1, "Notice"},
                        {Course, 1, 19, "Requires level 20."},
                        {Course, 1, 20, ""},
                        {GameDef::ITEM_MIGRATE_TEAM, 1, 1, "Notice"},
                        {24000140, 1, 30, "Who is this red packet for?"},
                        {GameDef::ITEM_NEWPLAYER, 1, 30, "New name"},
                        {GameDef::ITEM_RENAME, 1, 60, "New name"},
                        {24000142, 1, 1, "Notice"},
                        {24000147, 1, 64, "Reach level 65 to unlock the aptitudes of carriers."}};
  for (const auto& [itemId, count, level, opens] : cases) {
    SCOPED_TRACE(itemId);
    has({{"dengJi", level}});
    hold(1, itemId, count);
    bag.toUseItem(at(1));
    play(0.1);
    const auto used = sent<BagUseItemReq>();
    // The comparison turns the flag into a number: one request if nothing is to open, none
    // otherwise.
    EXPECT_EQ(used.size(), opens.empty());
    if (!used.empty()) {
      EXPECT_EQ(describe(used[0]), describe(BagUseItemReq{.pos = 1}));
    }
    if (!opens.empty()) {
      EXPECT_TRUE(showing(opens)) << opens;
    }
    // Undoes the case before the next one: the place is emptied, a request that may still wait
    // gets its answer, and windows and game state are reset.
    hold(1, itemId, 0);
    receive(ErrCodeNotify{});
    the<ModuleManager>().disposeAllModules();
    game.reinitAll();
    play(3);
  }
}

TEST_F(BagTest, AQuestionSpendsOnlyWhatItWasAskedFor) {
  hold(1, Strongbox, 1);
  bag.toUseItem(at(1));
  play(0.3);
  // Another item takes the place while the question is open. The place alone would still be valid,
  // so confirming has to compare the item too.
  hold(1, Manual, 1);
  tap("Confirm");
  EXPECT_TRUE(sent<BagUseItemReq>().empty());
  EXPECT_TRUE(showing("This item is no longer in your bag."));
  hold(1, Strongbox, 1);
  bag.toUseItem(at(1));
  play(0.3);
  tap("Confirm");
  EXPECT_EQ(sent<BagUseItemReq>().size(), 1);
}

TEST_F(BagTest, ManyAreUsedInOneRequestAndTriedAgainAfterARefusal) {
  hold(4, Convoy, 7);
  bag.toUseItem(at(4));
  play(0.3);
  tap("-");
  tap("Use");
  // The second tap comes while the first request is unanswered and must not send another.
  tap("Use");
  const auto used = sent<BagUseItemReq>();
  ASSERT_EQ(used.size(), 1);
  // The window starts at all 7, and one tap on the minus leaves 6.
  EXPECT_EQ(describe(used[0]), describe(BagUseItemReq{.pos = 4, .count = 6}));
  receive(ErrCodeNotify{Code::TooFew});
  tap("Use");
  EXPECT_EQ(sent<BagUseItemReq>().size(), 1);
  // Only this answer closes the window; the refusal before it left the window open for another
  // try.
  receive(BagUseItemRsp{Convoy, 1});
  EXPECT_FALSE(isOpen<BatchUsrItemsMod>());
}

TEST_F(BagTest, ABoxIsUsedForTheChoiceThatWasMade) {
  hold(1, Chest, 1);
  bag.toUseItem(at(1));
  play(0.3);
  tap("×3");
  tap("Confirm");
  EXPECT_EQ(sent<BagUseItemReq>().at(0).index, 5);
  receive(BagUseItemRsp{Chest, 1});
  EXPECT_FALSE(isOpen<ChooseItemMod>());

  has({{"dengJi", 10}});
  hold(2, Career, 1);
  bag.toUseItem(at(2));
  play(0.3);
  // Level 10 is too low for this one. The first request having index 2 below shows that this tap
  // sent nothing.
  choose("box_admiral");
  EXPECT_TRUE(isOpen<ItemBoxMod>());
  choose("box_captain");
  EXPECT_EQ(sent<BagUseItemReq>().at(0).index, 2);
  EXPECT_FALSE(isOpen<ItemBoxMod>());

  hold(3, Career, 1);
  bag.toUseItem(at(3));
  play(0.3);
  // The window has to judge by the level at the time of the tap, not by the one it was opened
  // with.
  has({{"dengJi", 100}});  // the level rises while the box is open
  play(0.3);
  choose("box_admiral");
  EXPECT_EQ(sent<BagUseItemReq>().size(), 1u);
}

TEST_F(BagTest, AStackOfBoxesAsksHowManyUntilItsPlaceIsEmpty) {
  hold(1, Founders, 5);
  hold(2, Beams, 1);
  bag.toUseItem(at(1));
  play(0.3);
  // The choice comes first, and the number is asked for afterwards in a second window.
  choose("box_first_days");
  // An emptied place elsewhere must not close the window, only its own place 1 may.
  hold(2, Beams, 0);
  EXPECT_TRUE(isOpen<BatchUsrItemsMod>());
  hold(1, Founders, 0);
  EXPECT_FALSE(isOpen<BatchUsrItemsMod>());
}

TEST_F(BagTest, TheButtonForSeveralIsDeadUntilItsRequestHasEnded) {
  // Four ways for a request to end: an answer, two kinds of refusal, and no answer within the
  // longest wait. The answer carries 0 here and leaves the window open, where a 1 would close it.
  const std::function<void()> ends[] = {[&] { receive(BagUseItemRsp{Convoy, 0}); },
                                        [&] { receive(ErrCodeNotify{Code::TooFew}); },
                                        [&] { receive(ErrCodeArgNotify{Code::Wait, "9"}); },
                                        [&] { play(OpenRequests::longestWait); }};
  hold(1, Convoy, 7);
  bag.toUseItem(at(1));
  play(0.3);
  for (const auto& end : ends) {
    for (int taps = 0; taps < 2; ++taps) {
      tap("Use");
      // Long enough for the second tap to count as a tap of its own, so that only the open request
      // can hold it back.
      play(0.6);
    }
    EXPECT_EQ(sent<BagUseItemReq>().size(), 1);
    end();
    play(0.3);
  }
  tap("Use");
  EXPECT_EQ(sent<BagUseItemReq>().at(0).count, 7);
}

TEST_F(BagTest, NewsOfTheCorpsLeaveTheReceiversOfPacketsAlone) {
  constexpr std::int32_t packet = 71400002;
  const CorpsMemberListRsp both{{{.roleId = 3, .name = "Ada"}, {.roleId = 4, .name = "Bo"}}};
  const CorpsMemberListRsp left{{{.roleId = 4, .name = "Bo"}}};
  receive(both);
  receive(FriendsInfoRsp{.friendList = {{.id = 5, .name = "Cy"}}});
  hold(1, packet, 3);
  open(GiveRedPacketsMod{at(1)});
  play(0.5);
  const struct {
    const char* tab;
    std::vector<const char*> more;
    CorpsMemberListRsp news;
    // The role id and how many packets it gets. Ada has left the corps by the time of sending, so
    // only Bo's {4, 1} remains; on the other tab the news of the corps must not touch Cy.
    Key64Int32 sent;
  } cases[] = {{"Members", {"moreAda", "moreBo"}, left, {4, 1}},
               {"Friends", {"moreCy"}, both, {5, 1}}};
  for (const auto& [tab, more, news, sent] : cases) {
    tap(tab);
    for (const auto* name : more) choose(name);
    receive(news);
    tap("Send");
    // The binding called sent hides the method, hence the this.
    const auto requests = this->sent<BagUseRedpacketReq>();
    ASSERT_EQ(requests.size(), 1) << tab;
    EXPECT_EQ(describe(requests[0]), describe(BagUseRedpacketReq{packet, {sent}}));
    // The refusal ends the request, so that the second tab can send as well.
    receive(ErrCodeNotify{Code::TooFew});
    play(0.5);
  }
}

TEST_F(BagTest, AGloryBoxOpensOnlyAboveTheBag) {
  has({{"dengJi", 10}});
  hold(1, Glory, 1);
  hold(2, Glory, 1);
  // Without the bag window nothing opens. Once it is open, the first of two calls wins: the
  // request is for place 1, not 2.
  bag.toUseItem(at(1));
  EXPECT_FALSE(showing("Glory chest"));
  open(BagMod{});
  bag.toUseItem(at(1));
  bag.toUseItem(at(2));
  play(0.3);
  // At level 10 the third box sends nothing, and the tap on the second makes the only request.
  choose("box_glory_3");
  choose("box_glory_2");
  const auto used = sent<BagUseItemReq>();
  ASSERT_EQ(used.size(), 1);
  EXPECT_EQ(describe(used[0]), describe(BagUseItemReq{.pos = 1, .index = 2}));
  EXPECT_FALSE(showing("Glory chest"));
}

TEST_F(BagTest, OnlyAFitNameIsSentAndOnlyOnce) {
  // The forbidden word is found inside a longer one, and U+10FFFD is a private use character. The
  // last name has 14 letters and is cut to 12 instead of being refused.
  const std::pair<const char*, const char*> cases[] = {
      {"", "Please enter a name."},
      {"An\U0010FFFD", "This name contains characters that can't be displayed."},
      {"abastard", "This name contains a word that is not allowed."},
      {"Abcdefghijklmn", nullptr}};
  for (const auto& [typed, fault] : cases) {
    the<ModuleManager>().disposeAllModules();
    the<ModuleManager>().open("InstallNameMod");
    play(0.3);
    tap("Enter a name");
    stage.type(typed);
    tap("Confirm");
    tap("Confirm");
    play(0.5);
    const auto names = sent<RenameReq>();
    // Has to be an ASSERT, as names[0] is read below when no fault is expected.
    ASSERT_EQ(names.size(), fault ? 0 : 1) << typed;
    EXPECT_TRUE(fault ? showing(fault) != nullptr : names[0].newName == "Abcdefghijkl") << typed;
  }
}

TEST_F(BagTest, GuidesFindTheButtonOfTheFirstRow) {
  open(BagMod{});
  // With an empty bag there is no row, and the guide gets null instead of a button.
  EXPECT_FALSE(getFirstUstBtn());
  hold(1, Beams, 1);
  hold(2, Recruit, 1);  // stands first
  ASSERT_TRUE(getFirstUstBtn());
  tap(getFirstUstBtn()->toScreen({10, 10}));
  EXPECT_EQ(sent<BagUseItemReq>().at(0).pos, 2);
}

TEST_F(BagTest, RowsFollowTheBagWhileItIsOpen) {
  hold(1, Beams, 1);
  hold(2, Manual, 2);
  // The time of expiry counts from the server's clock, so 90 seconds are shown as 01:30 and
  // playing 91 goes just past the end.
  receive(BagChangeNotify{
      .baseBagList = {
          {.pos = 3, .itemId = Recruit, .count = 3, .exp = std::int64_t(getServerTime()) + 90}}});
  open(BagMod{});
  EXPECT_TRUE(showing("Commander's Handbook"));
  EXPECT_TRUE(showing("Expires in 01:30"));
  play(91);
  EXPECT_TRUE(showing("Expired"));
  hold(2, Manual, 0);
  EXPECT_FALSE(showing("Commander's Handbook"));
  EXPECT_TRUE(showing("Steel Beams"));
  tap("Boosts");
  EXPECT_TRUE(showing("Nothing here yet."));
  // Closing the window counts as having seen everything, which takes the marks away.
  the<ModuleManager>().close("BagMod");
  EXPECT_EQ(bag.getBaseBagStackNum(), 0);
}

}  // namespace
}  // namespace kite
