/*
 * Plays server messages into a client and checks what the game then keeps, shows and asks for. A
 * test usually feeds in a message through receive, reads the state from a manager reached with
 * the<...>(), and looks at outgoing requests with sent<...>(). Daily joins the test framework with
 * Client, so receive, open, tap and the clock act on the same client within a test. Steps inside a
 * test build on each other, since later messages change what earlier ones set up. The threshold
 * rules at ServiceRules are plain functions and need no client.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/main/guide.h"
#include "kite/event/main/main.h"
#include "kite/event/service/mall.h"
#include "kite/event/service/rank.h"
#include "kite/event/service/task.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/badges.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/manager/service/helper_manager.h"
#include "kite/manager/service/mail_texts.h"
#include "kite/manager/service/rank_manager.h"
#include "kite/manager/service/store_manager.h"
#include "kite/manager/service/task_jump.h"
#include "kite/manager/service/task_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/message/service/mail.h"
#include "kite/message/service/mall.h"
#include "kite/rule/service/mall.h"

namespace kite {
namespace {

using Ids = std::vector<std::int64_t>;
// Does not fit into 32 bits, so an id cut short on its way through a message or manager would no
// longer match.
constexpr std::int64_t boris = 10000000002;

struct Daily : testing::Test, Client {
  // Sends the three attributes together, so a call that leaves out vip or vipExp sets them back to
  // 0 rather than keeping earlier values.
  void reach(std::int64_t level, std::int64_t vip = 0, std::int64_t vipExp = 0) {
    receive(PlayerAttrNotify{{{PlayerLevel, level}, {102, vip}, {103, vipExp}}});
  }
  // Keeps the order of the rows, so comparing the result checks the sorting as well as the
  // content.
  static Ids idsOf(const auto& rows) {
    Ids ids;
    for (const auto& row : rows) ids.push_back(row.id);
    return ids;
  }
};

TEST_F(Daily, TheTaskBarShowsTheFirstMainTaskAndAClaimableOneBeforeIt) {
  // A reference, so the checks below see what later messages make of the bar, up to its being
  // empty once the three tasks are completed.
  const auto& bar = the<MainManager>().getTask();
  receive(TaskInfoRsp{{{40020001, 1}, {40010002}, {77}, {40010001, 0, 1}}});
  ASSERT_TRUE(bar);
  EXPECT_EQ(subColorStr(bar->text), "Upgrade your Command Center to level 2");
  receive(TaskInfoNotify{{{40010002, 1, 2}}});
  bar->tapped();
  EXPECT_EQ(sent<TaskCompleteReq>().at(0).id, 40010002);
  EXPECT_EQ(the<TaskManager>().getRewardsNum(), 2);
  for (const auto id : {40010001, 40010002, 40020001}) receive(TaskCompleteRsp{id});
  EXPECT_FALSE(bar);
}

TEST_F(Daily, EveryTaskLeadsToAWindowAndHasItsTexts) {
  for (const auto& task : config<RenWuCfg>()) {
    // Only rows with go_type 1 are checked for a window, whose number is the first one in model.
    // The texts are checked for each row, whatever its type.
    if (task.go_type == 1)
      EXPECT_NE(the<ModuleManager>().nameOf(jumpNumbers(task.model, 1)[0]), "") << task.id;
    EXPECT_NE(findLang(task.name), "") << task.id;
    EXPECT_TRUE(task.about.empty() || !findLang(task.about).empty()) << task.id;
  }
}

TEST_F(Daily, JumpsLeadWhereTheirRowSays) {
  std::string story;
  // The listeners write into story by reference and are registered under this owner, which is
  // declared after story and therefore destroyed before it.
  const engine::Owner owner;
  auto& events = the<EventManager>();
  events.addEventListener<EventName::ADD_GUIDE>(
      owner, [&](auto& guide) { story += std::to_string(guide.id); });
  events.addEventListener<EventName::JUMP_TO_SCENE>(owner, [&](auto& to) {
    story += std::to_string(int(to.place->x)) + "," + std::to_string(int(to.place->y));
  });
  events.addEventListener<EventName::SHOW_TASK_TIP_ALERT>(owner,
                                                          [&](auto& hint) { story += hint.text; });
  // Each row holds type, model, level, expected story and whether TaskMod stays open. With type 6
  // the model is pairs of level and guide, highest first: "30|201|10|101" gives guide 201 at level
  // 35, 101 at level 20, and only the hint "!" at level 5. Types 2 and 4 read their place from
  // different positions of the same model, 5,6 and 6,7.
  const std::tuple<int, const char*, int, const char*, bool> cases[] = {
      {2, "1001|5|6|7", 5, "5,6!", false},
      {4, "1001|5|6|7", 5, "6,7!", false},
      {6, "30|201|10|101", 20, "101!", false},
      {6, "30|201|10|101", 35, "201!", false},
      {6, "30|201|10|101", 5, "!", false},
      {1, "36|3", 5, "", true},
      {1, "6|9", 5, "!", true},  // there is no ninth factory
      {3, "6|1|2|1", 5, "!", true},
      {9, "x||", 5, "!", true}};
  for (const auto& [type, model, level, told, staysOpen] : cases) {
    reach(level);
    // Opened anew for each row because a successful jump to a place or guide closes it. The story
    // is cleared only afterwards, so events caused by the level or the opening don't count.
    open(TaskMod{});
    story.clear();
    gotoHandler(type, model, "!");
    EXPECT_EQ(story, told) << model;
    EXPECT_EQ(isOpen<TaskMod>(), staysOpen) << model;
  }
}

TEST_F(Daily, AWayLeadsToItsTabThoughTheWindowIsOpen) {
  open(StoreMod{.index = 1});
  // Takes away the requests made by opening the window, so that the check below can only be met by
  // the jump itself.
  sent<HeishiInfoReq>();
  gotoHandler(1, "705|6");
  EXPECT_FALSE(sent<HeishiInfoReq>().empty()) << "the sixth tab asks for the market's goods";
}

TEST_F(Daily, DailyTasksAndMilestonesShareOneBadge) {
  const auto badge = [] { return the<Badges>().of("TaskMod").at(2); };
  reach(12);
  receive(ActivityInfoRsp{30, 40, 25});
  // The two tasks with 1 give the badge of 2. They also lead the list, followed by the one with 0
  // and then the one with 2; 40040005 is not in the message and still appears, at the end.
  receive(TaskActiveInfoRsp{{}, {{40040001, 2}, {40040002, 0}, {40040003, 1}, {40040004, 1}}});
  EXPECT_EQ(badge(), 2);
  EXPECT_EQ(idsOf(the<TaskManager>().active.getActiveTasks(1)),
            (Ids{40040003, 40040004, 40040002, 40040001, 40040005}));
  // No message arrives here, only time passes, yet the badge grows by three. The reward answer
  // takes those three away again and leaves the two tasks.
  pass(121);
  EXPECT_EQ(badge(), 5);
  receive(ActivityRewardRsp{100});
  EXPECT_EQ(badge(), 2);
  receive(TimeTriggerNotify{0});
  EXPECT_EQ(the<TaskManager>().active.getActiveRewardsNum(), 0);
}

// Goes through three ways for a letter to stop counting: the answer to a deletion, a notice
// listing deleted ids, and the answer to taking all attachments, which clears the remaining two at
// once.
TEST_F(Daily, LettersThatAreGoneCountAsUnreadNoMore) {
  const auto badge = [] { return the<Badges>().of("MailMod").at(2); };
  MailInfoRsp letters;
  for (const auto id : {1, 2, 3, 4}) letters.mailList.push_back({.id = id, .type = MailReceived});
  receive(letters);
  EXPECT_EQ(badge(), 4);
  receive(DelMailRsp{.mailId = 1});
  EXPECT_EQ(badge(), 3);
  receive(MailDelNotify{{2}});
  EXPECT_EQ(badge(), 2);
  receive(GetAllAttachmentRsp{});
  EXPECT_EQ(badge(), 0);
}

TEST_F(Daily, AListOfMilitaryTasksReplacesTheClaimedChests) {
  auto& military = the<TaskManager>().military;
  receive(DailyMTaskListRsp{{{40060001, 2, 2}, {40060002, 0, 1}, {40060003, 0, 9}}, 10, {{1, 1}}});
  EXPECT_EQ(idsOf(military.getArmyTaskList()), (Ids{40060003, 40060002, 40060001}));
  EXPECT_EQ(military.getWeekChests().waiting(), 1);
  // The same 10 points with an empty chest list raise the waiting chests from 1 to 2, which would
  // fail if the new list were merged into the old one.
  receive(DailyMTaskListRsp{{}, 10, {}});
  EXPECT_EQ(military.getWeekChests().waiting(), 2);
}

TEST(ServiceRules, TurnTheirThresholdsIntoValues) {
  // The bar starts at the first threshold, not at zero: 7 gives (7 - 5) / (20 - 5) = 13.3 percent,
  // and counts outside 5 to 20 are held at 0 or 100. The first pair is spelled out because the
  // braced ones after it take their type from it.
  for (const auto& [count, percent] :
       {std::pair(0, 0.0), {5, 0.0}, {7, 13.3}, {12, 46.7}, {25, 100.0}})
    EXPECT_NEAR((ChestTrack{{{5}, {10}, {15}, {20}}, count}.fillFromFirst() * 100), percent, 0.05);
  // Upper bounds belong to the lower state: 20 of 100 is still state 2, while 20.5 is already 3. A
  // pace of 0 has a state of its own.
  for (const auto& [pace, state] :
       {std::pair(0.0, 1), {20, 2}, {20.5, 3}, {50, 3}, {80, 4}, {99, 5}, {150, 6}})
    EXPECT_EQ(developState(pace, 100), state) << pace;
  // The last entry whose level has been reached sets the price, so 29 still pays 100 and 30 pays
  // 200. Below the first entry the plain price of 7 holds.
  const ShopCfg goods{.price = 7, .level_price = {{10, 100}, {30, 200}, {60, 300}}};
  for (const auto& [level, price] : {std::pair(9, 7), {29, 100}, {30, 200}, {60, 300}})
    EXPECT_EQ(levelPrice(goods, level), price);
}

TEST_F(Daily, ThePaceIsJudgedByThePlacesInQueuesThatThereAreNow) {
  // The key of the attribute, not an amount; the amount sent below is 20. As the pace stays at
  // 0.5, a lower state can only come from the added places.
  constexpr std::int32_t buildingPlaces = 45;
  receive(ActivityInfoRsp{.pace = 0.5});
  const int before = the<HelperManager>().getDevelopState();
  receive(PlayerAttrNotify{{{buildingPlaces, 20}}});
  EXPECT_LT(the<HelperManager>().getDevelopState(), before);
}

TEST_F(Daily, VipPackagesAreCountedByEditionAndNotForATrial) {
  // At VIP 5 there are five packages, less those drawn, and the english edition adds one numbered
  // 105: 5 - 2 + 1 = 4 with 1 and 3 drawn, but 3 in the domestic edition. Without experience the
  // level counts as a trial and nothing waits.
  const std::tuple<const char*, std::int64_t, std::vector<std::int32_t>, int> cases[] = {
      {"english", 2000, {1, 3, 105}, 3},
      {"english", 2000, {1, 3}, 4},
      {"english", 0, {}, 0},
      {"domestic", 2000, {1, 3}, 3},
      {"traditional", 2000, {}, 5}};
  for (const auto& [edition, experience, drawn, waiting] : cases) {
    useEdition(edition);
    reach(5, 5, experience);
    receive(VipPackageInfoRsp{drawn, {2}});
    EXPECT_EQ(the<VipManager>().getVipRewardsNum(), waiting) << edition;
  }
  // The last row left the traditional edition in force, in which package 105 is not counted.
  useEdition("english");
  reach(5, 8, 2000);  // a trial has begun
  open(VipRewardMod{2});
  tap(getLang("common_10001"));
  EXPECT_EQ(sent<VipPackageDrawReq>().at(0).lv, 105);
  receive(VipPackageDrawRsp{105});
  EXPECT_FALSE(isOpen<VipRewardMod>());
}

TEST_F(Daily, MarketGoodsAreOfferedUntilTheirTimeIsUpIfTheyHaveOneAndADotTellsOfTheNext) {
  // A time of 0 means no limit, so those goods are still offered after six seconds, while those
  // with 5 are gone and the dot returns. The dot is cleared first so that only the passing of time
  // can light it.
  for (const auto& [seconds, offers] : {std::pair{0, 1u}, {5, 0u}}) {
    receive(HeishiInfoRsp{{seconds}, {{1}}});
    EXPECT_EQ(the<StoreManager>().getFlushItemList().size(), 1u);
    the<StoreManager>().clearRedIconState();
    EXPECT_FALSE(the<StoreManager>().getRedIconState());
    clock.advance(6);
    EXPECT_EQ(the<StoreManager>().getRedIconState(), offers == 0);
    EXPECT_EQ(the<StoreManager>().getFlushItemList().size(), offers);
  }
}

TEST_F(Daily, FriendsAreOrderedByFollowCorpsAndTime) {
  // Followed friends come first, then those with a corpsState, 1 before 2 and 0 last, then the
  // smaller time. Hence 3 precedes 1 although both are followed, and 6 precedes 5.
  receive(FriendsInfoRsp{{{.id = 1, .focus = 1},
                          {.id = 2, .corpsState = 2},
                          {.id = 3, .focus = 1, .corpsState = 3},
                          {.id = 4, .corpsState = 1},
                          {.id = 5, .time = 9},
                          {.id = 6, .time = 8}}});
  EXPECT_EQ(idsOf(the<FriendsManager>().getFriendsInfo()), (Ids{3, 1, 4, 2, 6, 5}));
}

TEST_F(Daily, FriendsHaveTheirHeadsEvenIfAnOlderServerTellsNothingElseOfTheirLooks) {
  // No looks are sent here, so they have to be made from the friend's own head. Once the message
  // brings looks, as further down, their frame is used too.
  receive(FriendsInfoRsp{.friendList = {{.id = 1, .head = 7}}});
  receive(FriendsAddRsp{{.id = 2, .head = 7}});
  for (const auto& entry : the<FriendsManager>().getFriendsInfo())
    EXPECT_EQ(entry.looks->head, 7) << entry.id;
  receive(FriendsInfoRsp{.friendList = {{.id = 1, .head = 7}}, .looks = {{.head = 7, .frame = 3}}});
  EXPECT_EQ(the<FriendsManager>().getFriendsInfo().at(0).looks->frame, 3);
}

TEST_F(Daily, AReportQuotesOnlyWhatTheReportedPlayerSaid) {
  // The remembered words go into the report only if their sender is the player looked up; with
  // boris + 1 the evidence stays empty.
  for (const auto& [sender, evidence] : {std::pair(boris, "words"), {boris + 1, ""}}) {
    the<FriendsManager>().setInformContent({sender, "words"});
    receive(FriendsLookRsp{{.id = boris, .name = "#ff0000Boris", .content = "#00ff00Hi"}});
    // Colour codes typed by a player must appear as plain text instead of colouring the name or
    // message.
    EXPECT_TRUE(showing("#ff0000Boris") && showing("#00ff00Hi"));
    play(1);
    tap("Report");
    play(1);
    tap("Send report");
    EXPECT_EQ(sent<PlayerReportReq>().at(0).evidence, evidence);
    receive(PlayerReportRsp{});
    EXPECT_FALSE(isOpen<InformMod>());
  }
}

TEST_F(Daily, MarkersInAMailNameThePieceAfterThem) {
  using Pieces = std::vector<std::string>;
  // A marker disappears and decides how the next piece is read; an id without a known name, such
  // as 987654, is shown as it is. An item list is read as pairs of id and count: the unknown 77 is
  // left out, and the last id, having no count, gets 1. A marker with nothing after it simply
  // drops out.
  const std::pair<Pieces, Pieces> cases[] = {
      {{"7", "b", "987654"}, {"7", "987654"}},
      {{"b", "1301"}, {"Coast Raiders"}},
      {{"i", "20000003 2 77 1 20000001"}, {"Iron ×2, Gold ×1"}},
      {{"x", "B"}, {"x"}}};
  for (const auto& [sent, shown] : cases) EXPECT_EQ(findList(sent), shown);
  // The ordinary # separates the pieces, so a # within a text travels as the full-width ＃ and is
  // turned back at the end.
  EXPECT_EQ(fillTemplate("city_mail_text", "Ada#We are ＃1"), "President Ada announces: We are #1");
}

TEST_F(Daily, RaceValuesOutliveTheRankings) {
  auto& ranks = the<RankManager>();
  the<RoleManager>().setRoleId(boris);
  receive(RankInfoRsp{
      RankType::Race, 7, {{.id = boris, .value = 12, .value1 = 3, .value3 = 1, .level = 1}}});
  // A first page of 20 rows makes the next request ask for page 2 and hand back the 99 that came
  // with page 1.
  receive(RankInfoRsp{RankType::Power, 1, std::vector<RankData>(20), {}, {}, 99});
  ranks.reqRankInfo(RankType::Power);
  EXPECT_EQ(describe(sent<RankInfoReq>().at(0)), describe(RankInfoReq{RankType::Power, 2, 99}));
  ranks.clearAll();
  // This page arrives after the clearing and must not start a list from its middle. The race
  // distance, taken from the player's own row, survives the same clearing.
  receive(RankInfoRsp{RankType::Power, 2, std::vector<RankData>(20)});
  EXPECT_TRUE(ranks.getRankInfoByType(RankType::Power).empty());
  EXPECT_EQ(ranks.getRace().distance, 12);
}

}  // namespace
}  // namespace kite
