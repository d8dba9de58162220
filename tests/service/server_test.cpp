/*
 * Checks the services around the game, such as tasks, rewards, letters, shops, friends and
 * rankings, by talking to a local server through phones. Cheats and server.change bring a player
 * into the wanted state, server.pass moves the clock, and ask sends a request whose answer holds
 * either a refusal code or a typed message. Claims that may succeed once go through
 * expectOnlyOnce, which restarts the server between two attempts, so the record of a claim has to
 * outlive the process state. Where a test compares before and after, it copies the earlier value
 * first.
 */
#include "kite/config/service/shop.h"
#include "kite/config/service/vip.h"
#include "kite/message/activity/services.h"
#include "kite/message/arena/arena.h"
#include "kite/message/commander/player_honors.h"
#include "kite/message/login/login.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/assistant.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/mail.h"
#include "kite/message/service/mall.h"
#include "kite/message/service/military_task.h"
#include "kite/message/service/rank.h"
#include "kite/message/service/vip.h"
#include "kite/message/world/pirate.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/common.h"
#include "kite/rule/role/edition.h"
#include "kite/rule/service/task.h"
#include "server/attempts.h"
#include "server/build/base.h"
#include "server/deeds.h"
#include "server/phone.h"
#include "server/rows.h"
#include "server/service/friends.h"
#include "server/service/mail.h"
#include "server/service/merit.h"
#include "server/service/reports.h"
#include "server/service/vip.h"
#include "server/stand_ins.h"

namespace server {
namespace {

// This task is met once building 101 has reached level 2, which the cheat setBuildLevel brings
// about.
constexpr std::int32_t firstTask = 40010001;

struct Services : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"};

  // Returns what the phone heard in answer, so that a test can also read the notices which the
  // cheat set off.
  Heard cheat(const std::string& line) { return anna.ask(CheatReq{line}); }
  // A reference into the world and not a snapshot. Copy it to compare an earlier state with a
  // later one.
  const Role& role() { return roleAt(server.world(), anna.id); }
  // Claims, restarts the server and claims again as the same player. The first attempt has to
  // raise the count of things gained, the second has to be refused with the given code and leave
  // the count as it was. Some claims are refused with another code than RewardTaken, hence the
  // parameter.
  template <class Req>
  void expectOnlyOnce(const Req& claim, std::int32_t refusal = Code::RewardTaken) {
    SCOPED_TRACE(typeName<Req>());
    const auto gained = [&] { return counted(look(server.world(), anna.id), Deed::Gained); };
    auto before = gained();
    EXPECT_EQ(anna.ask(claim).refusal(), 0);
    EXPECT_GT(gained(), before);
    server.restart();
    Phone again(server, "anna");
    // Counted anew after the login, so that the comparison below covers the second claim alone.
    before = gained();
    EXPECT_EQ(again.ask(claim).refusal(), refusal);
    EXPECT_EQ(gained(), before);
    // The member is rebuilt in place with a phone made after the restart. Its address stays the
    // same, so helpers and lambdas that refer to anna go on working in the rest of the test.
    std::destroy_at(&anna);
    std::construct_at(&anna, server, "anna");
  }
  // Reports the deed of each configured task in its full amount, whether or not the task has been
  // handed out. This can leave tasks that are already met when their turn comes.
  void doEverything() {
    for (const auto& task : config<RenWuCfg>()) {
      // Such a deed is judged by the player's state, so a test has to bring about that state
      // itself, for example with setBuildLevel.
      if (isReadFromState(task.deed)) continue;
      server.change(anna.id,
                    [&](Player& p) { did(p, task.deed, task.target_value, task.subject); });
    }
  }
};

TEST_F(Services, EveryRewardIsPaidOnlyOnce) {
  for (const char* line : {"setLevel 20", "setBuildLevel 101 2", "addJunGong 100", "chongZhi 6"})
    cheat(line);
  doEverything();
  anna.ask(TaskInfoReq{});
  anna.ask(ChapterTaskActiveReq{1});
  expectOnlyOnce(TaskCompleteReq{firstTask});
  expectOnlyOnce(TaskActiveOneTaskRewardReq{40040001});
  expectOnlyOnce(TaskActiveRewardReq{1});
  expectOnlyOnce(ChapterTaskCollectReq{0, 101});
  for (const auto& task : anna.ask(DailyMTaskListReq{}).get<DailyMTaskListRsp>().taskList)
    expectOnlyOnce(DailyMTaskRewardReq{task.id});
  expectOnlyOnce(WeekMTaskRewardReq{1});
  // A letter outlives its gift, so the second claim is answered with NothingAttached.
  expectOnlyOnce(GetMailRewardReq{anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList.at(0).id},
                 Code::NothingAttached);
  // Steps are named by the merit that they ask for; the 100 added at the start already cover this
  // one.
  expectOnlyOnce(JungongRewardReq{100});
  expectOnlyOnce(OpenSrvReceiveRewardReq{firstTask});
  expectOnlyOnce(VipPackageDrawReq{1});
  expectOnlyOnce(VipPackageDrawReq{101});
  expectOnlyOnce(VipPackageBuyReq{1}, Code::OfferSoldOut);
  expectOnlyOnce(MallBuyItemReq{.id = 1, .type = MallBuyItemReq::weekly}, Code::OfferSoldOut);
  expectOnlyOnce(MallBuyItemReq{24000144, 1}, Code::OfferOwned);  // a portrait
  // The key is taken from the current offers, because the request names an offer by its key.
  expectOnlyOnce(HeishiBuyReq{anna.ask(HeishiInfoReq{}).get<HeishiInfoRsp>().itemList.at(0).key},
                 Code::OfferSoldOut);
}

// The daily reward asks for all daily tasks, yet a player whose buildings are all at the top level
// cannot upgrade any more. The task for upgrades must then stop counting against the reward.
TEST_F(Services, AFinishedBaseDoesNotHoldTheDailyTasksBack) {
  constexpr std::int32_t upgrades = 40040001;
  cheat("setLevel 20");
  server.change(anna.id, [](Player& p) {
    for (const auto& task : config<RenWuCfg>())
      if (task.task_type == TaskType::Active && task.id != upgrades)
        did(p, task.deed, task.target_value, task.subject);
  });
  // One daily task, the one for upgrades, is still open here while something can be built.
  EXPECT_EQ(anna.ask(TaskActiveRewardReq{1}).refusal(), Code::RewardNotReached);
  server.change(anna.id, [](Player& p) {
    for (auto& [id, building] : p.get<Base>().buildings) building.lv = MaxLv;
  });
  // The task itself still pays nothing, since nobody has done it; it merely no longer blocks the
  // common reward.
  EXPECT_EQ(anna.ask(TaskActiveOneTaskRewardReq{upgrades}).refusal(), Code::TaskNotDone);
  EXPECT_EQ(anna.ask(TaskActiveRewardReq{1}).refusal(), 0);
}

TEST_F(Services, NothingIsGivenOrSpentForWhatIsNotDue) {
  anna.ask(TaskInfoReq{});
  cheat("addJunGong 650");
  cheat("setBuildLevel 102 2");
  // Lends a VIP level without it being earned, so that the cases below can tell the two apart.
  server.change(anna.id, beginVipTrial);
  // A copy, because role() refers to the live state, which would always equal itself.
  const Role before = role();
  const auto refusalOf = [this](const auto& request) { return anna.ask(request).refusal(); };
  // The requests are sent while the array is being filled, and a braced list is evaluated in the
  // order written. All of them have therefore been answered before the first comparison, and they
  // share one state: 650 merit, for example, would be enough for step 300, but step 100 has not
  // been claimed.
  const std::pair<std::int32_t, std::int32_t> cases[] = {
      {refusalOf(TaskCompleteReq{firstTask}), Code::TaskNotDone},
      {refusalOf(TaskCompleteReq{40010006}), Code::TaskNotDone},    // met, but not handed out yet
      {refusalOf(TaskActiveRewardReq{1}), Code::RewardNotReached},  // no task of it is open
      {refusalOf(ChapterTaskActiveReq{2}), Code::TaskNotDone},
      {refusalOf(ChapterTaskCollectReq{1, 1}), Code::RewardNotReached},
      {refusalOf(JungongRewardReq{300}), Code::RewardNotReached},  // out of order
      {refusalOf(WeekMTaskRewardReq{1}), Code::RewardNotReached},
      {refusalOf(DailyMTaskRewardReq{firstTask}), Code::TaskNotDone},
      {refusalOf(ActivityRewardReq{25}), Code::RewardNotReached},
      {refusalOf(OpenSrvFinalRewardReq{}), Code::RewardNotReached},
      {refusalOf(VipPackageDrawReq{3}), Code::VipNotEarned},  // only lent
      {refusalOf(ActPmtpBuyReq{}), Code::ActivityOver},       // the growth fund: so is VIP 2
      {refusalOf(MallBuyItemReq{24000110, -1}), Code::Impossible},
      {refusalOf(MallBuyItemReq{24000005, 999}), Code::NoGold},
      {refusalOf(MallBuyItemReq{24000121, 1}), Code::OfferGone},
      {refusalOf(MallBuyItemReq{1, 2, 0, MallBuyItemReq::weekly}), Code::OfferSoldOut},
      {refusalOf(HeishiBuyReq{999}), Code::OfferGone},
      {refusalOf(FriendsAddReq{anna.id}), Code::NotOneself},
      {refusalOf(FriendsAddReq{anna.id + 5}), Code::NoSuchPlayer},
      {refusalOf(FriendsWishReq{1}), Code::NobodyToWish},
      {refusalOf(SendMailReq{{"Nobody"}, "", "Hello"}), Code::NoSuchReceiver},
      {refusalOf(FriendsSettingInfoReq{.content = std::string(41, 'x')}), Code::Impossible},
  };
  // The difference of the pointers prints the index of the failing case, counted from 0.
  for (const auto& refusal : cases) EXPECT_EQ(refusal.first, refusal.second) << &refusal - cases;
  // One comparison after all the refusals suffices, since none of them may have changed the role.
  EXPECT_TRUE(sameFields(role(), before));
}

TEST_F(Services, NobodyClaimsOrWritesBeyondTheirLevel) {
  Phone boris(server, "boris");
  server.change(anna.id, [](Player& p) { p.role.vipExp = 10'000'000; });
  // Taken before the deeds are done, so that the search below can pick a task outside this list.
  const auto given = anna.ask(DailyMTaskListReq{}).get<DailyMTaskListRsp>().taskList;
  doEverything();
  // Looks for a military task whose deed has been reported but which this player was not given. If
  // several qualify, the last one is used.
  std::int32_t other = 0;
  for (const auto& task : config<RenWuCfg>())
    if (task.task_type == TaskType::Military && !isReadFromState(task.deed) &&
        std::ranges::count(given, task.id, &TaskRecord::id) == 0)
      other = task.id;
  const std::vector<std::string> eleven(11, "boris");
  expectRefusals({{anna, frame(VipPackageDrawReq{dailyVipPackage + 1}), Code::Impossible},
                  {anna, frame(DailyMTaskRewardReq{other}), Code::TaskNotDone},
                  {anna, frame(OneKeyAutoDoReq{}), Code::LevelTooLow},
                  {anna, frame(SendMailReq{eleven, "", "Hello"}), Code::Impossible},
                  {anna, frame(FriendsAddReq{boris.id}), 0},
                  {anna, frame(FriendsAddReq{boris.id}), Code::FollowsAlready}});
  const auto followers = [&] { return boris.ask(FriendsInfoReq{}).last<FriendsInfoRsp>().fansNum; };
  // The second attempt to follow was refused and must not count as another follower.
  EXPECT_EQ(followers(), 1);
  anna.ask(FriendsDeleteReq{boris.id});
  EXPECT_EQ(followers(), 0);
  server.pass(7 * secondsOfDay);  // newcomers of an older server have to wait with their letters
  expectRefusals({{anna, frame(SendMailReq{{"boris"}, "", "Hello"}), Code::LevelTooLow}});
}

TEST_F(Services, TheChainTellsProgressAndHandsOutTheNextTaskAfterAClaim) {
  // A new player starts with three open tasks.
  EXPECT_EQ(anna.ask(TaskInfoReq{}).get<TaskInfoRsp>().taskList.size(), 3);
  // The notice comes with the answer to the cheat, without a request for the tasks.
  EXPECT_EQ(cheat("setBuildLevel 101 2").get<TaskInfoNotify>().taskList.at(0).state,
            TaskRecord::claimable);
  cheat("setBuildLevel 101 1");  // what was reached once stays claimable
  // The claim is answered with the new list, in which the successor has taken the first place.
  EXPECT_EQ(anna.ask(TaskCompleteReq{firstTask}).get<TaskInfoNotify>().taskList.at(0).id, 40011106);
}

// All deeds are reported before the assistant runs, so a task that is handed out after a claim may
// be met already. The assistant has to go on along the chain until those that remain are still
// open.
TEST_F(Services, TheAssistantLeavesNoFinishedGrowthTask) {
  cheat("setLevel 20");
  doEverything();
  anna.ask(DailyMTaskListReq{});
  anna.ask(OneKeyAutoDoReq{{1, 2, 3, 4, 5}});
  for (const auto& task : anna.ask(TaskInfoReq{}).get<TaskInfoRsp>().taskList)
    EXPECT_EQ(task.state, TaskRecord::open) << task.id;
}

TEST_F(Services, NoTaskAsksForWhatTheEditionLacks) {
  constexpr std::int32_t trial = 40010220;
  cheat("setLevel 62");
  cheat("task2 " + std::to_string(trial));
  const auto isOpen = [&] {
    const auto tasks = anna.ask(TaskInfoReq{}).get<TaskInfoRsp>().taskList;
    return std::ranges::count(tasks, trial, &TaskRecord::id) > 0;
  };
  EXPECT_TRUE(isOpen());
  // Player, level and task stay the same; this login changes the language, and with it the task
  // must disappear from the list.
  anna.ask(PlayerLoginDataReq{.language = GameDef::JAPAN});
  EXPECT_FALSE(isOpen());
}

TEST_F(Services, DaysAndWeeksBeginAnew) {
  cheat("setLevel 20");
  doEverything();
  anna.ask(DailyMTaskListReq{});
  anna.ask(OneKeyAutoDoReq{{2, 3}});
  anna.ask(WeekMTaskRewardReq{1});
  // Five military tasks have been claimed, each worth the configured merit.
  EXPECT_EQ(role().junGongNow, 5 * commonCfg("military_task_merit"));
  server.pass(secondsOfDay);
  EXPECT_EQ(role().junGongNow, 0);
  for (const auto& task : anna.ask(TaskActiveInfoReq{}).get<TaskActiveInfoRsp>().taskActiveList)
    EXPECT_EQ(task.curVal + task.state, 0) << task.id;
  // The claim for the week must survive the change of day, although the day's merit is gone.
  EXPECT_EQ(anna.ask(DailyMTaskListReq{}).get<DailyMTaskListRsp>().weekStatusList.size(), 1);
  // Together with the day above this makes seven, so a new week has begun.
  server.pass(6 * secondsOfDay);
  const auto nextWeek = anna.ask(DailyMTaskListReq{}).get<DailyMTaskListRsp>();
  EXPECT_EQ(nextWeek.weekNum + nextWeek.weekStatusList.size(), 0);
}

TEST_F(Services, RewardsOfADayArriveByMailWhenNobodyClaimedThem) {
  constexpr std::int32_t yesterdaysMail = 2101;
  const auto mails = [&] {
    std::vector<MailRecord> found;
    // Collects the letters from the pushed notices, so the test also proves that the player is
    // told without asking.
    for (const auto& push : anna.heard().all<MailInfoNotify>())
      for (const auto& mail : push.mailList)
        if (mail.cfgId == yesterdaysMail) found.push_back(mail);
    return found;
  };
  cheat("setLevel 20");
  doEverything();
  anna.ask(DailyMTaskListReq{});
  server.pass(secondsOfDay);
  const auto found = mails();
  ASSERT_EQ(found.size(), 1);
  for (const auto& task : config<RenWuCfg>()) {
    // Tasks above level 20 were not due for this player and owe her nothing.
    if (task.task_type != TaskType::Active || task.zhujue_lv > 20) continue;
    for (const auto& [id, count] : task.award) {
      const auto item = std::ranges::find(found[0].itemList, id, &ItemCount::id);
      // At least, not exactly, as many: one letter gathers the rewards of several tasks and merit
      // steps, which may give the same item.
      EXPECT_TRUE(item != found[0].itemList.end() && item->count >= count) << task.id;
    }
  }
  // The five military tasks count for the week although nobody claimed them by hand.
  EXPECT_EQ(anna.ask(DailyMTaskListReq{}).get<DailyMTaskListRsp>().weekNum, 5);
  // The merit of five military tasks is enough for these.
  for (const std::int32_t merit : {100, 300}) {
    for (const auto& [id, count] : requiredRow<meirijungongCfg>(merit).jiangli)
      EXPECT_TRUE(std::ranges::count(found[0].itemList, id, &ItemCount::id)) << merit << " " << id;
  }
}

// The number of letters must be the same after two days away as after five, so it may not grow
// with the absence.
TEST(Unclaimed, StopsComingWhenAPlayerStaysAway) {
  for (const int days : {2, 5}) {
    LocalServer server;
    // The phone is a temporary and is gone at the end of this statement, which is how she leaves
    // the server.
    Phone(server, "anna").ask(ArenaInfoReq{});
    server.pass(1);  // it notices that she has gone
    for (int day = 0; day < days; ++day) server.pass(secondsOfDay);
    const auto mails = Phone(server, "anna").ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
    EXPECT_EQ(std::ranges::count(mails, 2101, &MailRecord::cfgId), 2)
        << "for her only day, and for her rank in the arena that evening, after " << days
        << " days";
  }
}

TEST_F(Services, TheOpeningEventEndsWithItsFinalReward) {
  doEverything();
  server.pass(7 * secondsOfDay);
  // Read before the single claim below, so that a goal claimed there still stands here as
  // claimable. The final count has to include it together with those that the last reward
  // collects.
  const auto goals = anna.ask(OpenSrvJinBiInfoReq{}).get<OpenSrvJinBiInfoRsp>().taskList;
  anna.ask(OpenSrvReceiveRewardReq{goals.at(0).id});
  const auto gold = role().jinBi;
  expectOnlyOnce(OpenSrvFinalRewardReq{});
  EXPECT_GT(role().jinBi, gold);
  const auto over = anna.ask(OpenSrvJinBiInfoReq{}).get<OpenSrvJinBiInfoRsp>();
  EXPECT_EQ(over.days, 0);
  EXPECT_EQ(over.completedAmount,
            std::ranges::count(goals, OpeningState::Claimable, &TaskRecord::state))
      << "those that were still waiting have been claimed with it";
}

// The first payment of 198 goes through under the chosen limit, while an equal second one is
// refused.
TEST_F(Services, AChosenLimitStopsPurchases) {
  anna.ask(PlayerRechargeLimitReq{1});
  EXPECT_EQ(cheat("chongZhi 198").get<FirstRechargeListNotify>().infoList, std::vector{198});
  EXPECT_EQ(cheat("chongZhi 198").refusal(), Code::RechargeLimitReached);
}

TEST_F(Services, StandInsFollowBackAndReturnWishesUntilTheListIsFull) {
  server->change(populate);
  const auto others = standIns(server.world());
  anna.ask(FriendsAddReq{others[0]});
  anna.ask(FriendsWishReq{0, others[0]});
  server.pass(11);
  const auto lists = anna.ask(FriendsInfoReq{}).last<FriendsInfoRsp>();
  EXPECT_EQ(lists.friendList.at(0).focus, 1);
  EXPECT_EQ(lists.fansNum, 1);
  Phone boris(server, "boris");
  boris.ask(FriendsAddReq{anna.id});
  boris.ask(FriendsDeleteReq{anna.id});
  EXPECT_EQ(anna.ask(FriendsInfoReq{}).last<FriendsInfoRsp>().fansNum, 1);
  expectOnlyOnce(FriendsGetWishReq{0, others[0]}, Code::NoWishToCollect);
  const auto most = std::size_t(commonCfg("follow_max"));
  for (std::size_t at = 1; at <= most; ++at)
    EXPECT_EQ(anna.ask(FriendsAddReq{others[at]}).refusal(), at < most ? 0 : Code::FollowListFull);
  cheat("instructor 1");
  // The same player who has just been refused is accepted, since the instructor may follow more.
  EXPECT_EQ(anna.ask(FriendsAddReq{others[most]}).refusal(), 0);

  anna.ask(FriendsWishReq{1});
  server.pass(11);
  Phone clara(server, "clara");
  clara.ask(FriendsAddReq{anna.id});
  clara.ask(FriendsWishReq{1});
  EXPECT_EQ(anna.ask(FriendsInfoReq{}).last<FriendsInfoRsp>().wishList.size(),
            commonCfg("wishes_max") + 1)
      << "stand-ins have taken the friend's place";
}

TEST_F(Services, WhatAPlayerBlocksOrHidesStaysAway) {
  Phone boris(server, "boris");
  // He has to follow her first, so that the block has something to undo.
  boris.ask(FriendsAddReq{anna.id});
  anna.ask(FriendsAddBlackListReq{{boris.id}});
  anna.ask(FriendsSettingInfoReq{.content = "secret", .showSign = 0});
  anna.ask(ShipRankSetStateReq{1});
  anna.ask(NamingReq{"Anna"});
  boris.ask(FriendsWishReq{1});
  EXPECT_EQ(boris.ask(SendMailReq{{"Anna"}, "", "Hello"}).refusal(), Code::BlockedByPlayer);
  boris.ask(NamingReq{"Boris"});
  // Blocking works both ways, but the code tells her that the cause is her own list.
  EXPECT_EQ(anna.ask(SendMailReq{{"Boris"}, "", "Hello"}).refusal(), Code::OnOwnBlacklist);
  const auto heard = anna.heard();
  // He gets no further with wishes than with letters; a sum of 0 means that neither kind of notice
  // reached her.
  EXPECT_EQ(heard.all<FriendsWishNotify>().size() + heard.all<MailInfoNotify>().size(), 0);
  EXPECT_EQ(boris.ask(FriendsLookReq{anna.id}).get<FriendsLookRsp>().info.content, "");
  EXPECT_EQ(boris.ask(ShipRankDataReq{anna.id, 1}).refusal(), Code::CarrierHidden);
  // He no longer has her as a friend, or the refusal would say that instead.
  EXPECT_EQ(boris.ask(FriendsAddReq{anna.id}).refusal(), Code::BlockedByPlayer);
}

// Two ids are in play: that of the recorded fight and that of the report in the mail which points
// to it. The filed report keeps its recording alive through sixty further fights, and deleting the
// report lets the recording go.
TEST_F(Services, AReportInTheMailCanBeReplayedHoweverManyFightsFollow) {
  std::int64_t fight = 0;
  server.change(anna.id, [&](Player& p) {
    const auto own = strongestTroopOf(p.state());
    const auto fought = duel(p.world, own, own);
    fight = fought.reportId;
    fileFightReport(p.world, {.atkId = p.id, .fight = describeDuel(p.world, own, own, fought)});
    for (int i = 0; i < 60; ++i) duel(p.world, own, own);
  });
  const auto report = anna.heard().get<ReportBriefNotify>().reportBriefList.at(0).id;
  EXPECT_EQ(anna.ask(FightReportReq{fight}).refusal(), 0);
  anna.ask(ReportDeleteReq{report});
  EXPECT_EQ(anna.ask(FightReportReq{fight}).refusal(), Code::ReportGone);
}

TEST_F(Services, ClearingTheInboxKeepsWhatWasSent) {
  cheat("setLevel 30");
  Phone boris(server, "boris");
  boris.ask(NamingReq{"Boris"});
  anna.ask(MailInfoReq{});  // brings the welcome
  anna.ask(GetAllAttachmentReq{});
  EXPECT_EQ(anna.ask(SendMailReq{{"Boris"}, "", "Hello"}).refusal(), 0);
  // Deletes the given scope and returns how many letters remain, so each call starts from what the
  // one before has left.
  const auto left = [this](MailScope scope) {
    anna.ask(DelMailReq{0, scope});
    return anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList.size();
  };
  // The letter that remains is the one she wrote to Boris.
  EXPECT_EQ(left(AllMail), 1);
  EXPECT_EQ(left(AllSentMail), 0);
}

TEST_F(Services, LettersThatNobodyHasReadStay) {
  Phone boris(server, "boris");
  boris.ask(NamingReq{"Boris"});
  boris.ask(CheatReq{"setLevel 30"});
  anna.ask(NamingReq{"Anna"});
  anna.ask(MailInfoReq{});  // brings the welcome
  const auto write = [&](const std::string& title) {
    EXPECT_EQ(boris.ask(SendMailReq{{"anna"}, title, "Hello"}).refusal(), 0);
  };
  // Returns the titles of the letters from players, in the order of the list, and the id of the
  // last one. Mail from the server has no opposite id and is skipped. The comma keeps both
  // assignments under the one condition.
  const auto letters = [this] {
    std::string titles;
    std::int64_t last = 0;
    for (const auto& mail : anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList)
      if (mail.oppsiteId != 0) titles += mail.title + " ", last = mail.id;
    return std::pair(titles, last);
  };
  write("first");
  write("second");
  // Opens "second", the last letter, and leaves "first" unread. Clearing the inbox then removes
  // just the opened one.
  anna.ask(ReadMailReq{OneMail, letters().second});
  anna.ask(GetAllAttachmentReq{});
  anna.ask(DelMailReq{0, AllMail});
  EXPECT_EQ(letters().first, "first ");

  server.change(anna.id, [](Player& p) {
    for (int i = 0; i < 100; ++i) sendMail(p, {.cfgId = 2, .items = {{11010001, 1}}});
  });
  write("third");
  EXPECT_EQ(letters().first, "first third ") << "gifts take no room";
  server.change(anna.id, [](Player& p) {
    // These carry no items, unlike the hundred above, and so compete for room, but they have to
    // give way before an unread letter does.
    for (int i = 0; i < 120; ++i) sendMail(p, {.cfgId = 2});
  });
  EXPECT_EQ(letters().first, "first third ") << "news go before letters";
  // With "first" and "third" this makes 101 unread letters, at which the oldest has to go.
  for (int i = 0; i < 99; ++i) write("x");
  EXPECT_FALSE(letters().first.starts_with("first")) << "there is a limit";
}

// Phones put a blank after a word that they complete.
TEST_F(Services, APlayerIsFoundHoweverHisNameIsTyped) {
  Phone boris(server, "boris");
  boris.ask(NamingReq{"Boris"});
  for (const auto* typed : {"Boris ", "boris", "BORIS"})
    EXPECT_EQ(anna.ask(FriendsSearchReq{typed}).get<FriendsSearchRsp>().info.id, boris.id);
  // A lone blank must not match anybody.
  EXPECT_EQ(anna.ask(FriendsSearchReq{" "}).get<FriendsSearchRsp>().info.id, 0);
  cheat("setLevel 30");
  // Boris can be reached in each case, so the refusal is due to the other name, which comes back
  // as the argument.
  const auto writeTo = [this](const std::string& another) {
    return anna.ask(SendMailReq{{"boris", another}, "", "Hello"}).get<ErrCodeArgNotify>();
  };
  EXPECT_EQ(writeTo("Nobody").arg1, "Nobody");
  Phone clara(server, "clara");
  clara.ask(NamingReq{"Clara"});
  clara.ask(FriendsAddBlackListReq{{anna.id}});
  EXPECT_EQ(std::pair(writeTo("Clara").code, writeTo("Clara").arg1),
            std::pair(Code::OneReceiverBlocked, std::string("Clara")));
  // One bad receiver stops the whole letter: Boris has received none of them, though he was named
  // each time.
  EXPECT_TRUE(boris.heard().all<MailInfoNotify>().empty());
}

TEST_F(Services, AHighMilitaryRankGivesMoreAttacksOnPirates) {
  const auto attacks = [this] {
    return anna.ask(PirateTimesInfoReq{}).get<PirateTimesBuyRsp>().hdNum;
  };
  const auto asRecruit = attacks();
  cheat("setLevel 60");
  cheat("addJunGong 9000000");
  EXPECT_GT(attacks(), asRecruit);
}

// Up to 40'000 the cases give one merit per hundred destroyed, rounded down, so 99 give 0. The
// larger ones equal twice the square root: 2 * 2'000 = 4'000 and 2 * 10'000 = 20'000. Both ways
// agree at 40'000 with 400, so there is no jump.
TEST(Merit, GrowsMoreSlowlyThanArmies) {
  const std::pair<std::int64_t, std::int64_t> cases[] = {
      {0, 0}, {99, 0}, {4'000, 40}, {40'000, 400}, {4'000'000, 4'000}, {100'000'000, 20'000}};
  for (const auto& [destroyed, merit] : cases) EXPECT_EQ(meritFor(destroyed), merit);
}

TEST_F(Services, RankingsFollowTheRealStateAndEndAtAHundred) {
  anna.ask(NamingReq{"Anna"});
  server->change(populate);
  const auto page = [this](std::int32_t type, std::int32_t number) {
    return anna.ask(RankInfoReq{type, number}).get<RankInfoRsp>();
  };
  // Rank 0 stands for a player who is not in the ranking, as here without merit.
  EXPECT_EQ(page(RankType::Merit, 1).selfRank.rank, 0);
  cheat("addJunGong 9000000");
  EXPECT_EQ(page(RankType::Merit, 1).rankList.at(0).name, "Anna");
  // Page 5 ends at rank 100 and page 6 is empty, which makes twenty ranks to a page.
  EXPECT_EQ(page(RankType::Power, 5).rankList.back().rank, 100);
  PlayerHonorsReq listed;
  for (const auto& row : page(RankType::Power, 1).rankList) listed.idList.push_back(row.id);
  EXPECT_TRUE(std::ranges::any_of(anna.ask(listed).get<PlayerHonorsRsp>().playerList,
                                  &PlayerHonors::title));
  EXPECT_TRUE(page(RankType::Power, 6).rankList.empty());

  // The time of the sorted list goes back with the request for page 2, so that it continues the
  // same list. Meanwhile the first player of that page gets enough merit to lead, and in a list
  // sorted anew would have left the page.
  const auto turned = page(RankType::Merit, 1).sortTime;
  const auto next = page(RankType::Merit, 2).rankList.at(0).id;
  server.change(next, [](Player& p) { p.role.junGong = 99'000'000; });
  const auto goesOn = anna.ask(RankInfoReq{RankType::Merit, 2, turned}).get<RankInfoRsp>();
  EXPECT_EQ(goesOn.rankList.at(0).id, next) << "the ranks may not change between two pages";
  server.pass(7 * secondsOfDay);
  // After a week the leader by power stands first in the hall of fame.
  EXPECT_EQ(page(RankType::HallOfFame, 1).fameInfo.at(0).id,
            page(RankType::Power, 1).rankList.at(0).id);
}

}  // namespace
}  // namespace server
