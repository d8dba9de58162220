/*
 * Plays gift sending, the festive hat, camp cooking, festival presents and weapon collection
 * against a local server, mostly through the requests that a phone would send. Cheat commands open
 * an activity and fill its counters, a request then yields a refusal code, and the stored counters
 * or the mail show what has really changed. Apart from the festival presents, which depend on the
 * server's date alone, an activity has to be opened by a stage command before it takes requests.
 * The stage arithmetic of the weapon collection is checked without a server.
 */
#include "kite/message/activity/collect.h"
#include "kite/message/activity/services.h"
#include "kite/message/bag/bag.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/friends.h"
#include "kite/message/service/mail.h"
#include "kite/rule/activity/collect/gifts.h"
#include "kite/rule/activity/collect/treasures.h"
#include "kite/rule/activity/collect/weapons.h"
#include "server/activity/tokens.h"
#include "server/attempts.h"
#include "server/bag/bag.h"
#include "server/phone.h"
#include "server/stand_ins.h"

namespace server {
namespace {

using namespace GameDef;

// The server is declared before the phones because members are built in that order and both phones
// are built from it.
struct Gifts : testing::Test {
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"}, boris{server, "boris"};

  Gifts() {
    anna.ask(NamingReq{"Anna"});
    boris.ask(NamingReq{"Boris"});
  }
  // Reads the stored progress, not an answer to the client. A counter that was never touched
  // counts as 0, so it can be compared before and after a first gift.
  std::int64_t number(const Phone& who, std::int32_t actId, const std::string& name) {
    const auto& numbers = readRun<ActivityProgress>(server.world(), who.id, actId).numbers;
    return numbers.contains(name) ? numbers.at(name).count : 0;
  }
  // Anna is the sender in each call. The result is the refusal code, and 0 means that the gift was
  // accepted.
  std::int32_t give(RoleId to, std::int32_t thing, std::int32_t actId, std::string text = {}) {
    return anna.ask(ActSendCardsReq{to, std::move(text), thing, actId}).refusal();
  }
};

TEST_F(Gifts, ACardReachesItsReceiverOnceOrStaysWithItsSender) {
  constexpr std::int32_t first = 29001150, single = first + 5, foreign = 29001187;
  anna.cheat("stage 12169");
  for (int place = 0; place < 5; ++place)
    anna.cheat("activityCount 12169 token" + std::to_string(first + place) + " 3");
  // The loop above gives three copies of the cards first to first + 4. This sixth card, 29001155,
  // gets a single copy, too few to give one away.
  anna.cheat("activityCount 12169 token" + std::to_string(single) + " 1");
  // The rows run in order on the same state, so they can't be rearranged. The second try with the
  // first card fails because the row before delivered it. The last row fails because three gifts
  // have gone out by then, while the five refusals at the top have not counted towards that limit.
  const struct {
    RoleId to;
    std::int32_t card, refusal;
    std::string text = {};
  } cases[] = {{boris.id, single, Code::GiftNeedsSecondCopy},
               {boris.id, foreign, Code::Impossible},
               {anna.id, first, Code::NotOneself},
               {1, first, Code::NoSuchPlayer},
               {boris.id, first, Code::GiftTextUnfit, std::string(longestGiftNote + 1, 'a')},
               {boris.id, first, 0, "For you"},
               {boris.id, first, Code::GiftHeldAlready},
               {boris.id, first + 1, 0},
               {boris.id, first + 2, 0},
               {boris.id, first + 3, Code::GiftsSentToday}};
  for (const auto& [to, card, refusal, text] : cases) {
    const auto name = "token" + std::to_string(card);
    const auto ofAnna = number(anna, 12169, name), ofBoris = number(boris, 12169, name);
    // Empties what Boris has received so far, so that the mail counted below can only come from
    // this gift.
    boris.heard();
    EXPECT_EQ(give(to, card, 12169, text), refusal) << card;
    // Becomes 1 for an accepted gift and 0 for a refused one, and serves as the expected change of
    // both counters and as the expected number of mails.
    const int moved = refusal == 0;
    EXPECT_EQ(number(anna, 12169, name), ofAnna - moved) << card;
    EXPECT_EQ(number(boris, 12169, name), ofBoris + moved) << card;
    EXPECT_EQ(boris.heard().all<MailInfoNotify>().size(), moved) << card;
  }
  anna.cheat("stage 12169 0");
  // Anna has also used up her three gifts for the day, so this code shows that the end of the
  // activity is checked before the daily limit.
  EXPECT_EQ(give(boris.id, first + 4, 12169), Code::ActivityOver);
}

TEST_F(Gifts, EachActivityTakesItsOwnGiftFromTheSender) {
  for (auto id : {"12182", "12192", "12121"}) anna.cheat("stage " + std::string(id));
  EXPECT_EQ(give(boris.id, 0, 12182), 0);
  EXPECT_EQ(give(boris.id, 0, 12182), Code::GiftSentAlready);
  EXPECT_EQ(number(boris, 12182, "exchanged"), 1);

  EXPECT_EQ(give(boris.id, SignedCrane, 12192), Code::NoGiftLeft);
  // Two cranes cover one signed and one anonymous gift, and the counter must then stand at 0.
  anna.cheat("activityCount 12192 cranes 2");
  // The text contains the character that separates the id from the name in a record. The two
  // records read below must still come out whole.
  EXPECT_EQ(give(boris.id, SignedCrane, 12192, "A#B|C"), 0);
  EXPECT_EQ(give(boris.id, AnonymousCrane, 12192), 0);
  EXPECT_EQ(number(anna, 12192, "cranes"), 0);
  // The new name comes after the gift, and the record must show it, so a record follows the
  // sender's present name and not the one at the time of sending.
  EXPECT_EQ(anna.ask(RenameReq{"Annika"}).refusal(), 0);
  const auto records =
      giftRecords({{.id = 12192}, boris.ask(ActInfoReq{12192}).last<ActInfoRsp>(), true});
  ASSERT_EQ(records.size(), 2);
  EXPECT_EQ(records[0].value1, std::to_string(anna.id) + "#Annika");
  EXPECT_EQ(records[1].value1, "") << "nobody learns who sent it";

  EXPECT_NE(give(boris.id, 0, 0, "Greetings"), 0) << "she has no card";
  anna.cheat("addItem 24700162 1");
  // Refused for its empty text although the card is there. The refusal must not use up the card,
  // since the next call succeeds with it.
  EXPECT_EQ(give(boris.id, 0, 0), Code::GiftTextUnfit);
  boris.heard();
  EXPECT_EQ(give(boris.id, 0, 0, "Greetings"), 0);
  EXPECT_EQ(boris.heard().all<MailInfoNotify>().size(), 1)
      << "the card can be read after the event";
  EXPECT_NE(give(boris.id, 0, 0, "Greetings"), 0) << "the card is gone";
  anna.cheat("populate");
  EXPECT_EQ(boris.cheat("habit writeGreeting").all<MailInfoNotify>().size(), 0)
      << "a stand-in's is no news";
  EXPECT_EQ(number(boris, 12121, "blessings"), 10) << "it has come all the same";
}

TEST_F(Gifts, WhatNeighborsSendBackTakesNoFriendsPlace) {
  anna.cheat("populate");
  anna.cheat("stage 12182");
  // Gives to one neighbor after another until Anna has nothing left to give. Other refusals are
  // passed over, so a neighbor who can't take a gift doesn't end the loop.
  for (const auto neighbor : standIns(server.world()))
    if (give(neighbor, 0, 12182) == Code::NoGiftLeft) break;
  server.pass(15);
  EXPECT_EQ(number(anna, 12182, "exchanged"), 10) << "five have gone out, and five have come back";
  // Her counter already stands at 10, yet a gift from Boris is still accepted.
  EXPECT_EQ(boris.ask(ActSendCardsReq{anna.id, "For you", 0, 12182}).refusal(), 0);
}

TEST_F(Gifts, AFestiveHatIsWornAboveTheSamePortrait) {
  constexpr std::int32_t hat = 29001170, hatPicture = 3104;
  const auto head = roleAt(server.world(), anna.id).touXiang;
  anna.cheat("addItem " + std::to_string(hat) + " 1");
  const auto& bag = look(server.world(), anna.id).get<Bag>().base;
  // The bag is keyed by place and the request names a place, so the item has to be searched for by
  // its id first.
  const auto item =
      std::ranges::find_if(bag, [](auto& place) { return place.second.itemId == hat; });
  ASSERT_NE(item, bag.end());
  EXPECT_EQ(anna.ask(BagUseItemReq{.pos = item->first}).refusal(), 0);
  EXPECT_EQ(roleAt(server.world(), anna.id).maoZi, hatPicture);
  EXPECT_EQ(roleAt(server.world(), anna.id).touXiang, head);
  anna.cheat("stage 12182");
  EXPECT_EQ(anna.ask(ActRewardDrawReq{12182, hatRow}).refusal(), Code::ActivityClaimed)
      << "nobody needs a second one";
}

TEST_F(Gifts, TheCampCooksThreeMealsAtATimeUntilTheyAreDone) {
  anna.cheat("stage 12067");
  for (const char* item : {"24700016", "24700017", "24700020"})
    anna.cheat(std::string("activityCount 12067 token") + item + " 9");
  // Both requests concern the same dish. The offset cookingClaim makes the row mean cooking, and
  // the plain row takes the finished food.
  const auto cook = frame(ActRewardDrawReq{YYHD_CAMP_FOOD, cookingClaim + 1});
  const auto take = frame(ActRewardDrawReq{YYHD_CAMP_FOOD, 1});
  expectRefusals({{anna, cook, 0},
                  {anna, cook, 0},
                  {anna, cook, 0},
                  {anna, cook, Code::CookingPlacesFull},
                  {anna, take, Code::FoodNotReady}});
  server.pass(600);
  // One claim takes all that is done, so a second finds nothing. It also frees the places, and
  // cooking can begin again.
  expectRefusals({{anna, take, 0}, {anna, take, Code::Impossible}, {anna, cook, 0}});
}

TEST(Festivals, GiveTheirPresentOnceOnTheirDay) {
  constexpr std::int32_t winter = 1, newYear = 2;
  LocalServer server{timeOn(20819, 10 * secondsOfHour)};
  Phone anna{server, "anna"};
  expectRefusals({{anna, frame(ActFestivalGetReq{winter}), Code::ActivityOver},
                  {anna, frame(ActFestivalGetReq{newYear}), 0},
                  {anna, frame(ActFestivalGetReq{newYear}), Code::ActivityClaimed}});
}

// The parts are a running total from which completed stages are taken off. With 1950 parts, two
// stages of 800 are complete and 350 remain for the third. Exactly 800 already means stage 2 with
// nothing collected.
TEST(WeaponCollection, EachStageBeginsWhereTheOneBeforeIsComplete) {
  const ActivityState state{.icon = {.id = YYHD_ACT_12177_ID}};
  const struct {
    std::int64_t parts;
    std::int32_t stage;
    std::int64_t collected, ofSecond, ofFourth;
  } cases[] = {{0, 1, 0, 0, 0},
               {799, 1, 799, 0, 0},
               {800, 2, 0, 0, 0},
               {1950, 3, 350, 800, 0},
               {4000, 5, 0, 800, 1200}};
  for (const auto& [parts, stage, collected, ofSecond, ofFourth] : cases) {
    const auto now = stepAt(state, "jieduanCondition", parts);
    EXPECT_EQ(now.number, stage) << parts;
    EXPECT_EQ(now.collected, collected) << parts;
    // A stage that is already complete shows its full goal, and one still ahead shows 0. With 1950
    // parts the second stage gives 800 and the fourth 0.
    EXPECT_EQ(collectedFor(now, 2, 800), ofSecond) << parts;
    EXPECT_EQ(collectedFor(now, 4, 1200), ofFourth) << parts;
  }
}

TEST(WeaponCollection, ARegionAlsoPaysWhoeverBeginsAfterItsCompletion) {
  constexpr std::int32_t regionMail = 3105;
  LocalServer server{timeOn(20822)};
  Phone anna{server, "anna"};
  anna.cheat("stage 12177");
  // A day goes by before Anna does her first deed, so that the regions are complete before she
  // begins.
  server.pass(secondsOfDay);
  anna.cheat("deed MonsterBeaten 100");
  // Asks for the whole mail list each time, so the result is the total so far and not the news
  // since the last call.
  const auto regionsPaid = [&] {
    const auto mails = anna.ask(MailInfoReq{}).last<MailInfoRsp>().mailList;
    return std::ranges::count(mails, regionMail, &MailRecord::cfgId);
  };
  EXPECT_EQ(regionsPaid(), 0);
  // Her deed alone has brought no region mail. Claiming her first stage brings all three.
  EXPECT_EQ(anna.ask(ActRewardDrawReq{YYHD_ACT_12177_ID, StageRow}).refusal(), 0);
  EXPECT_EQ(regionsPaid(), 3);
}

}  // namespace
}  // namespace server
