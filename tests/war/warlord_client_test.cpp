/*
 * Checks the client's side of the warlord war: offers to join, warnings, rankings and troop
 * limits. Messages set the situation, play lets time run on the screen, and the tests look for
 * visible texts or for requests that were sent. The announced state and season drive most of it,
 * as a new season makes the client forget the last war while a repeated notice changes nothing.
 * Reading the requests also clears them, so some tests do it merely to start afresh.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/service/mail.h"
#include "kite/event/troop/army.h"
#include "kite/event/war/warlord.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/war/kf_warlord_manager.h"
#include "kite/manager/world/world_manager.h"

namespace kite {
namespace {

struct WarlordClient : testing::Test, Client {
  static KfWarlordManager& war() { return the<KfWarlordManager>(); }
  // Announces a state that began secondsAgo and ends an hour from now. The season is what tells a
  // new war from a repeated notice.
  void enter(std::int32_t state, double secondsAgo = 0, std::int32_t season = 1) {
    receive(KfzStateNotify{.id = KfzEvent::Warlord,
                           .state = state,
                           .startTime = std::int64_t(getServerTime() - secondsAgo),
                           .endTime = std::int64_t(getServerTime()) + 3600,
                           .num = season});
  }
};

TEST_F(WarlordClient, OffersToJoinOnlyWhileItIsPossible) {
  // Taken from the settings, so that the two rows for state 4 lie 10 seconds before and after the
  // moment when joining closes.
  const auto delay = double(settingsOf<JunFaFenZhengCfg>().baoming_delay);
  const struct {
    std::int32_t state;
    double secondsAgo;
    bool hasBase, hasJoined;
    std::string shown;
  } cases[] = {{0, 0, true, true, ""},
               {1, 0, false, false, "kf_warlord_51"},
               {2, 0, false, false, "kf_warlord_50"},
               {4, delay - 10, false, false, "kf_warlord_50"},
               {4, delay + 10, false, false, "kf_warlord_51"},
               {5, 0, true, false, "kf_warlord_55"}};
  for (const auto& each : cases) {
    enter(each.state, each.secondsAgo);
    receive(CrsCityPosNotity{each.hasBase ? 20020 : WorldUtil::noTile});
    // The reference points into the array, so the subtraction gives the index of the failing row.
    // A copy in the loop would break this.
    EXPECT_EQ(war().hasJoinWarlord(), each.hasJoined) << &each - cases;
    play(0.3);
    if (!each.shown.empty()) EXPECT_TRUE(showing(getLang(each.shown))) << &each - cases;
    // Several rows expect the same text. The alert is cleared and given 5 seconds to vanish, or a
    // row could pass on the message of the one before.
    the<AlertManager>().clearAlert("KfWarlordManager:hasJoinWarlord");
    play(5);
  }
}

TEST_F(WarlordClient, CallsNobodyToABaseThatCannotBeRescuedAgain) {
  const auto most = settingsOf<JunFaFenZhengCfg>().other_recovery;
  enter(4);
  receive(CrsCityPosNotity{20020});
  // The last rescue and none: the button shows 1 left, then 0, and the notice may appear just for
  // 0.
  for (const auto rescues : {most - 1, most}) {
    receive(WarlordSelfInfoNotify{.fanRong = 1, .fanRongMax = 10, .rescues = rescues});
    open(KfWarlordRecoverMod{}, Reopen::Yes);
    play(0.5);
    tap("Call for rescue\n" + getLang("warlord_rescues_left", most - rescues));
    play(0.3);
    EXPECT_EQ(showing(getLang("kf_warlord_46")) != nullptr, rescues == most);
    play(5);
  }
}

TEST_F(WarlordClient, TheReportOfALostWarBaseLeadsToItsOwnDefense) {
  constexpr std::int32_t outgrown = 4;  // of ZhanBaoFenXiCfg
  for (const auto mapId : {WorldMap, CrossServerMap}) {
    FightReportDetail report{.mapId = mapId};
    report.fight.loseReason = outgrown;
    open(FightReportMod{GameDef::MAIL_REPORT_TYPE_1, report}, Reopen::Yes);
    play(0.5);
    tap("Set defense");
    play(0.5);
    EXPECT_TRUE(showing(mapId == WorldMap ? "Home defense" : "War base defense"));
    // Closed after each pass, so that the second map cannot be satisfied by the window of the
    // first.
    closeModule<ArmyMod>();
  }
}

TEST_F(WarlordClient, WarnsOnceAtEachAlarmOfACountdown) {
  enter(4);
  const auto ruin = [&](std::int64_t seconds) {
    receive(WarlordSelfInfoNotify{.outTime = {seconds}, .fanRongMax = 100});
  };
  const auto warns = [&](int seconds) { return showing(getLang("kf_warlord_43", seconds)); };
  // After 1 second 61 are left, which is no alarm yet. After 2.5 seconds the count has gone below
  // 60 and the warning is due.
  ruin(62);
  play(1);
  EXPECT_FALSE(warns(60));
  play(1.5);
  EXPECT_TRUE(warns(60));
  // Ends the countdown. Without this, 29.5 of the 62 seconds would be left after the next wait,
  // and the warning at 30 would have come.
  ruin(0);
  play(30);
  EXPECT_FALSE(warns(30));
}

TEST_F(WarlordClient, ANewWarForgetsTheLastOneAndARepeatedNoticeNothing) {
  enter(4);
  receive(WarlordSelfInfoNotify{.fanRong = 5, .fanRongMax = 100});
  receive(WarlordScoreTargetRsp{90, 10, {1}});
  receive(WarlordPunishNotify{1});
  open(KfWarlordMod{2});
  EXPECT_EQ(sent<WarlordRankReq>().size(), 1U);
  receive(WarlordRankRsp{2, 0, {{.id = 7, .rank = 1, .name = "Hugo"}}, {}});
  play(0.5);
  EXPECT_TRUE(showing("Hugo"));
  // The same season again: the reward and the open ranking stay, and nothing is requested.
  enter(4);
  EXPECT_TRUE(war().hasGetReward(1));
  EXPECT_TRUE(showing("Hugo"));
  EXPECT_TRUE(sent<WarlordRankReq>().empty());

  // A new season clears the own state, the punishment, the rewards and the rows, and the window
  // that is still open asks for page 1 again.
  enter(1, 0, 2);
  play(0.5);
  EXPECT_FALSE(war().getSelfInfo());
  EXPECT_FALSE(war().isInPunishment());
  EXPECT_FALSE(war().hasGetReward(1));
  EXPECT_FALSE(showing("Hugo"));
  EXPECT_EQ(sent<WarlordRankReq>().at(0).page, 1);
}

TEST_F(WarlordClient, ARankingKeepsItsPagesWhenTheOwnScoreChanges) {
  constexpr auto type = std::int32_t(WarlordRank::Players);
  const std::vector<RankData> rows(20);
  open(KfWarlordMod{type});
  // Discards the request made by opening the window, so that the one read below is caused by the
  // notice.
  sent<WarlordRankReq>();
  for (const std::int32_t page : {1, 2}) receive(WarlordRankRsp{type, page, rows, {}});
  receive(WarlordDrawNumNotify{});
  const auto asked = sent<WarlordRankReq>().at(0);
  receive(WarlordRankRsp{type, asked.page, rows, {.rank = 3}});
  // Two pages of 20 rows are held. Replacing them all with the new answer would leave 20, and
  // appending it would give 60.
  EXPECT_EQ(war().getRankInfoByType(WarlordRank::Players)->held().size(), 40);
  EXPECT_EQ(war().getSelfRankByType(WarlordRank::Players)->rank, 3);
}

TEST_F(WarlordClient, ARankingThatComesAfterItsWindowWasClosedIsAskedForAgain) {
  constexpr auto type = std::int32_t(WarlordRank::Players);
  open(KfWarlordMod{type});
  closeModule<KfWarlordMod>();
  receive(WarlordRankRsp{type, 0, {{.id = 7, .rank = 1, .name = "Hugo"}}, {}});
  // Discards the earlier requests. The late answer must not count as a loaded ranking, so opening
  // the window again has to send a new one.
  sent<WarlordRankReq>();
  open(KfWarlordMod{type});
  EXPECT_EQ(sent<WarlordRankReq>().size(), 1U);
  receive(WarlordRankRsp{type, 0, {{.id = 8, .rank = 1, .name = "Ines"}}, {}});
  play(0.5);
  EXPECT_TRUE(showing("Ines"));
}

TEST_F(WarlordClient, LimitsTroopsByProsperityAndDefense) {
  const auto limitsOn = [](std::int32_t mapId) {
    return answerTo(EventName::MAP_WAR_TROOPS{mapId, 1000});
  };
  receive(WeaponDefInfoRsp{.mapId = 1, .unitList = {{1, 11010001, 40}}});
  receive(WarlordSelfInfoNotify{.fanRong = 0, .fanRongMax = 100});
  const struct {
    std::int32_t state, mapId;
    std::int64_t capacity;
    std::size_t setAside;
  } cases[] = {{1, 1, 1000, 0}, {3, 1, 1000, 1}, {4, 1, 700, 1}, {4, 0, 1000, 0}, {5, 1, 1000, 0}};
  for (const auto& each : cases) {
    enter(each.state);
    // Sent again after the notice, because the first notice of a war can clear what the client
    // knew before.
    receive(WarlordSelfInfoNotify{.fanRong = 0, .fanRongMax = 100});
    const auto limits = limitsOn(each.mapId);
    EXPECT_EQ(limits.capacity, each.capacity) << &each - cases;
    EXPECT_EQ(limits.setAside.size(), each.setAside) << &each - cases;
  }
}

}  // namespace
}  // namespace kite
