/*
 * Tests the bag on the server's side with a real LocalServer inside the process and phones that
 * log in by name. A second phone with the same name gets the same player, and its login record
 * shows what the server has kept. Most tests go through Owner, which logs in, then folds the
 * notices that come with each answer into its own picture of attributes and places, so that a test
 * compares what the player was told. Cheat lines set up the items and levels, and pass or restart
 * moves the server's time on. A refusal of 0 means that the request was accepted.
 */
#include "kite/message/bag/bag.h"
#include "kite/message/bag/red_packet.h"
#include "kite/message/build/build.h"
#include "kite/message/chat/chat.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/vip.h"
#include "kite/message/ship/ship.h"
#include "kite/message/world/map.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/role.h"
#include "server/attempts.h"
#include "server/bag/bag.h"
#include "server/phone.h"

namespace server {
namespace {

TEST(Cheat, BringsItemsAndLevels) {
  LocalServer server;
  Phone anna(server, "anna");
  const auto places = anna.ask(BagInfoReq{}).get<BagInfoRsp>().baseBagList.size();
  const auto first = anna.ask(CheatReq{"addItem 30000001 5"}).get<BagChangeNotify>().baseBagList;
  ASSERT_EQ(first.size(), 1);
  // Puts a second item into the bag, so that the next notice could wrongly bring it along.
  anna.ask(CheatReq{"addItem 30000002 1"});
  const auto more = anna.ask(CheatReq{"addItem 30000001 2"}).get<BagChangeNotify>().baseBagList;
  ASSERT_EQ(more.size(), 1) << "only what changed";
  EXPECT_EQ(more[0].pos, first[0].pos);
  EXPECT_EQ(more[0].count, 7);
  // Two places more, not three: the second lot of 30000001 went onto the first, 5 + 2 = 7.
  EXPECT_EQ(anna.ask(BagInfoReq{}).get<BagInfoRsp>().baseBagList.size(), places + 2);

  const auto building = anna.ask(CheatReq{"setBuildLevel 101 9"}).get<BuildUpgrateNotify>();
  EXPECT_EQ(building.buildDatas[0].lv, 9);
  // A fresh login reads the level from the server's own record, not from the notice.
  EXPECT_EQ(Phone(server, "anna").record.buildData[0].lv, 9);
}

TEST(Cheat, RefusesOtherLines) {
  LocalServer server;
  Phone anna(server, "anna");
  // Covers an empty line, missing or unreadable arguments, a negative count, a level below 1, an
  // unknown command, an unfit building and an id that is beyond 32 bits.
  for (auto line : {"", "addItem", "addItem x 1", "addItem 30000001 -1", "setLevel 0",
                    "openSesame 1 1", "setBuildLevel 5 1", "addItem 99999999999999 1"})
    EXPECT_EQ(anna.ask(CheatReq{line}).refusal(), Code::Impossible) << line;
}

// A player who keeps track of what the server tells of items and attributes.
struct Owner {
  // Must stand before the phone, which is built from it and has to be destroyed first.
  LocalServer server;
  Phone phone{server, "anna"};
  Role role;
  std::map<std::int32_t, ItemData> places;

  // Starts from the login record and the full list of the bag; from then on only notices change
  // the picture. Numbers that Role has no field for are skipped.
  Owner() {
    for (const auto& [name, value] : phone.record.playerData.numbers)
      if (auto* attribute = numberOf(role, name)) *attribute = value;
    for (const auto& item : phone.ask(BagInfoReq{}).get<BagInfoRsp>().baseBagList)
      places[item.pos] = item;
  }
  template <class Req>
  Heard ask(const Req& request) {
    // Takes in the attributes and places before the answer is returned, so role and places are up
    // to date when a test looks at them. A full BagInfoRsp is not taken in, which means that a
    // change counts only if the server sends a notice of it.
    Heard heard = phone.ask(request);
    for (const auto& change : heard.all<PlayerAttrNotify>())
      for (const auto& [id, value] : change.attrList) *numberOf(role, attributeName(id)) = value;
    for (const auto& change : heard.all<BagChangeNotify>())
      for (const auto& item : change.baseBagList) places[item.pos] = item;
    return heard;
  }
  // Uses the item from the lowest place that holds it, and from that place alone. If no place
  // does, nothing is sent and an empty Heard comes back.
  Heard use(std::int32_t itemId, std::int64_t count, std::int32_t choice = 0) {
    for (const auto& [pos, item] : places)
      if (item.itemId == itemId) return ask(BagUseItemReq{1, pos, count, choice});
    return {};
  }
  // Resources are read from their attribute, everything else is summed over all its places.
  std::int64_t owns(std::int32_t itemId) const {
    if (const auto* resource = resourceItem(itemId)) return role.*resource->attribute;
    std::int64_t sum = 0;
    for (const auto& [pos, item] : places) sum += item.itemId == itemId ? item.count : 0;
    return sum;
  }
};

TEST(Bag, ShowsWhereAnItemHasMovedTheBase) {
  Owner anna;
  anna.ask(CheatReq{"addItem 24000016 1"});
  const auto shown = anna.use(24000016, 1).get<BaseRelocateRsp>().pos;
  // The answer tells the place to show, and the attribute reaches the role through a notice; both
  // have to name the same spot.
  EXPECT_EQ(shown, anna.role.zuoBiao);
}

TEST(Bag, GivesWhatItemsHoldOrKeepsThem) {
  struct Case {
    const char* what;
    std::int32_t itemId;
    std::int64_t count;
    std::int32_t choice, refusal;
    // What the player gains on top of what was there, for the whole count: two boxes with choice 5
    // give 6 items, 3 from each.
    std::vector<ItemCount> got = {};
  };
  const Case cases[] = {
      {"resources", 24000110, 3, 0, 0, {{20000003, 30000}}},
      {"a box", 24000130, 1, 0, 0, {{20000001, 100}, {24000001, 10}, {24000110, 5}}},
      {"a choice", 24000131, 2, 5, 0, {{24000004, 6}}},
      {"no choice", 24000131, 1, 0, Code::Impossible},
      {"a choice that is not there", 24000131, 1, 7, Code::Impossible},
      {"a VIP trial", 24000019, 1, 0, 0},
      {"a choice for those who have earned their VIP level", 24000132, 1, 2, Code::VipNotEarned},
      {"a choice of the level", 24000133, 1, 1, 0, {{24000110, 10}}},
      {"a choice of a higher one", 24000133, 1, 3, Code::LevelTooLow},
      {"an item of a higher level", 24000122, 1, 0, Code::LevelTooLow},
      {"more than there is", 24000112, 1000, 0, Code::TooFew},
      {"less than one", 24000112, -1, 0, Code::TooFew},
      {"a move to a corps without one", 24000014, 1, 0, Code::Impossible},
      {"two moves at once", 24000016, 2, 0, Code::Impossible},
      {"a week card as if it were a box", 24000142, 1, 0, Code::Impossible},
      {"what cannot be used", 24000023, 1, 0, Code::Impossible},
      {"a permit for what an event gives", 70200002, 1, 0, Code::PermitInVain},
  };
  // One player goes through all cases, so their order matters. The VIP trial is still running when
  // the box for an earned VIP level is tried, and a lent level must not open it.
  Owner anna;
  anna.ask(CheatReq{"stage 12181"});
  for (const auto& [what, itemId, count, choice, refusal, got] : cases) {
    SCOPED_TRACE(what);
    // Five are added before each case, so a refusal can't come from having none, and 1000 is still
    // too many.
    anna.ask(CheatReq{"addItem " + std::to_string(itemId) + " 5"});
    // The item that is used comes first, so got[i] is compared with before[i + 1].
    std::vector<std::int64_t> before{anna.owns(itemId)};
    for (const auto& item : got) before.push_back(anna.owns(item.id));
    EXPECT_EQ(anna.use(itemId, count, choice).refusal(), refusal);
    // A refused request must not take anything.
    EXPECT_EQ(anna.owns(itemId), before[0] - (refusal ? 0 : count));
    for (std::size_t i = 0; i < got.size(); ++i)
      EXPECT_EQ(anna.owns(got[i].id), before[i + 1] + got[i].count);
  }
}

TEST(Bag, KeepsExperienceThatAPlayerAtTheMaxLevelCannotGain) {
  Owner anna;
  // Leaves the player 700 short of the full experience of level 80. One item gives 500, so the
  // second fills the rest, and the other three of the five asked for stay in the bag.
  const auto lacks700 = "addItem 20000007 " + std::to_string(upLevelCfg(80).jingYan - 700);
  for (const auto& line : {std::string("setLevel 80"), lacks700, std::string("addItem 24000002 5")})
    anna.ask(CheatReq{line});
  const auto before = anna.owns(24000002);
  EXPECT_EQ(anna.use(24000002, 5).refusal(), 0) << "two of 500 are enough";
  EXPECT_EQ(anna.owns(24000002), before - 2);
  // With the experience full not even one is taken, and the request is refused instead of using
  // none.
  EXPECT_EQ(anna.use(24000002, 1).refusal(), Code::ExperienceFull);
  EXPECT_EQ(anna.owns(24000002), before - 2);
}

TEST(Bag, AHornIsBlownFromItsLevelWithAFittingText) {
  constexpr std::int32_t horn = GameDef::ITEM_HORN, iron = 24000110;
  Owner anna;
  for (const auto item : {horn, iron}) anna.phone.cheat("addItem " + std::to_string(item) + " 5");
  const auto blow = [](std::int32_t item, std::string text) {
    return frame(BagUseSmallHornReq{item, std::move(text)});
  };
  // One level below the limit with a text that fits, so that only the level can be the reason.
  anna.phone.cheat("setLevel " + std::to_string(hornLevel - 1));
  expectRefusals({{anna.phone, blow(horn, "Hello"), Code::LevelTooLow}});
  anna.phone.cheat("setLevel " + std::to_string(hornLevel));
  // The iron is in the bag as well, so it is refused for not being a horn. The long text is one
  // letter over the limit.
  expectRefusals({{anna.phone, blow(iron, "Hello"), Code::Impossible},
                  {anna.phone, blow(horn, ""), Code::ChatUnfit},
                  {anna.phone, blow(horn, std::string(longestHornText + 1, 'a')), Code::ChatUnfit},
                  {anna.phone, blow(horn, "Hello"), 0}});
}

TEST(Bag, AnEmptiedPlaceStaysEmptyAfterARestart) {
  Owner anna;
  // No cheat is needed, as a new player's bag already holds this box.
  anna.use(24000130, 1);
  anna.server.restart(60);
  const auto places = Phone(anna.server, "anna").ask(BagInfoReq{}).get<BagInfoRsp>().baseBagList;
  // The list begins at place 2: the emptied first place is neither listed nor filled with the
  // starting item again.
  EXPECT_EQ(places.front().pos, 2);
}

TEST(Bag, ANewNameCostsACardUnlessItIsRefused) {
  using namespace GameDef;
  Owner anna;
  anna.ask(NamingReq{"Anna"});
  Phone(anna.server, "ben").ask(NamingReq{"Ben"});
  anna.ask(CheatReq{"addItem 24000098 1"});
  const struct {
    RenameReq request;
    // Refusals leave both kinds of card alone. Cleo then costs the newcomer's card, Dora the plain
    // one, and Eve finds none left. A player's own present name counts as taken too.
    std::int32_t refusal;
    std::int64_t newcomers, plain;  // cards that are left
  } cases[] = {{{"A"}, Code::NameUnfit, 1, 1},
               {{"Ben"}, Code::NameTaken, 1, 1},
               {{"Anna"}, Code::NameTaken, 1, 1},
               {{"1", 1}, Code::LevelTooLow, 1, 1},
               {{"Cleo"}, 0, 0, 1},
               {{"Dora"}, 0, 0, 0},
               {{"Eve"}, Code::TooFew, 0, 0}};
  for (const auto& [request, refusal, newcomers, plain] : cases) {
    SCOPED_TRACE(request.newName);
    const auto heard = anna.ask(request);
    EXPECT_EQ(heard.refusal(), refusal);
    // A name is confirmed exactly when the request was accepted.
    EXPECT_EQ(heard.all<NamingRsp>().size(), refusal == 0);
    EXPECT_EQ(anna.owns(ITEM_NEWPLAYER), newcomers);
    EXPECT_EQ(anna.owns(ITEM_RENAME), plain);
  }
}

TEST(Bag, AnOutgrownNameCardBringsGoldAndNoName) {
  Owner anna;
  anna.ask(CheatReq{"setLevel 31"});
  const auto gold = anna.role.jinBi;
  // The same request is refused with LevelTooLow at the starting level. At 31 it turns the card
  // into 50 gold, and the "1" doesn't become a name.
  EXPECT_TRUE(anna.ask(RenameReq{"1", 1}).all<NamingRsp>().empty());
  EXPECT_EQ(anna.role.jinBi, gold + 50);
  EXPECT_EQ(anna.owns(GameDef::ITEM_NEWPLAYER), 0);
}

TEST(Bag, WeekCardsPaySevenDaysEachAlsoWhileTheServerIsOff) {
  constexpr double day = 86400;
  Owner anna;
  const auto gold = anna.role.jinBi;
  // No card is owned yet, so this is TooFew; the wrong requests below come with two cards in the
  // bag and are Impossible.
  EXPECT_EQ(anna.ask(ActZkYkUseReq{3, 1}).refusal(), Code::TooFew);
  anna.ask(CheatReq{"addItem 24000142 2"});
  for (const auto& wrong : {ActZkYkUseReq{3, 0}, {3, 3}, {1, 1}})
    EXPECT_EQ(anna.ask(wrong).refusal(), Code::Impossible);
  EXPECT_EQ(anna.ask(ActZkYkUseReq{3, 1}).get<ActZkYkUseRsp>().state, 1);
  anna.server.pass(day + 1);
  anna.ask(BagInfoReq{});
  // Paid once on use and once after the first day, 2 * 50. The request before it is there to bring
  // the notice.
  EXPECT_EQ(anna.role.jinBi, gold + 2 * 50);
  anna.ask(ActZkYkUseReq{3, 1});
  // The second card makes it 14 days in all. Thirty days away cover the rest, and no more than 14
  // * 50 may be paid.
  anna.server.restart(30 * day);
  const Phone again(anna.server, "anna");
  for (const auto& [name, value] : again.record.playerData.numbers)
    if (name == "jinBi") {
      EXPECT_EQ(value, gold + 14 * 50);
    }
}

TEST(Bag, SomeItemsKeepForAWhileOnly) {
  constexpr double week = 7 * 86400;
  Owner anna;
  // Lets time pass, then asks for something, so that the notice of expired items can arrive and
  // change the places.
  const auto ownedAfter = [&](double seconds) {
    anna.server.pass(seconds);
    anna.ask(BagInfoReq{});
    return anna.owns(24000019);
  };
  const auto first = anna.ask(CheatReq{"addItem 24000019 1"}).get<BagChangeNotify>();
  EXPECT_GT(first.baseBagList.at(0).exp, 0);
  EXPECT_EQ(ownedAfter(week - 10), 1);
  // Added ten seconds before the first would expire. Twenty seconds later both are there, as the
  // stack took the later date; a further week goes beyond that date too, and both are gone.
  anna.ask(CheatReq{"addItem 24000019 1"});
  EXPECT_EQ(ownedAfter(20), 2) << "the old one keeps as long as the new one";
  EXPECT_EQ(ownedAfter(week), 0);
}

TEST(Bag, AVipTrialEndsAfterADayAtTheLevelThatWasBought) {
  const struct {
    // The level during the trial is the higher of the lent and the bought one: paying 6 leaves it
    // at 3 and shows as 1 afterwards, while 198 gives 5 at once.
    std::vector<int> prices;  // paid during the trial
    std::int64_t during, after;
  } cases[] = {{{}, 3, 0}, {{6}, 3, 1}, {{30, 30}, 3, 3}, {{198}, 5, 5}};
  for (const auto& [prices, during, after] : cases) {
    Owner anna;
    // Two trials, so that the second is refused for the running one and not for lack of items.
    anna.ask(CheatReq{"addItem 24000019 2"});
    anna.use(24000019, 1);
    EXPECT_EQ(anna.use(24000019, 1).refusal(), Code::VipAlready);
    for (const auto price : prices) anna.ask(CheatReq{"chongZhi " + std::to_string(price)});
    EXPECT_EQ(anna.role.vip, during);
    anna.server.pass(86401);
    anna.ask(BagInfoReq{});
    EXPECT_EQ(anna.role.vip, after);
  }
}

TEST(SavedGames, KeepContributionThatLayUnderItsFormerId) {
  LocalServer server;
  // This login creates the player whose record is changed below.
  const Phone first(server, "anna");
  // Replaces the bag with the former layout, where contribution lay as an item in a place. The
  // next login has to move the 40 into donate and leave the bag empty.
  server.change(server.world().roles.begin()->first, [](Player& p) {
    p.get<Bag>().base = {{1, {.pos = 1, .itemId = GameDef::ITEM_EXPERIENCE, .count = 40}}};
  });
  Phone again(server, "anna");
  EXPECT_EQ(again.record.donate, 40);
  EXPECT_TRUE(again.ask(BagInfoReq{}).get<BagInfoRsp>().baseBagList.empty());
}

}  // namespace
}  // namespace server
