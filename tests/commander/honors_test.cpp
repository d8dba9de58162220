/*
 * Feeds the client server replies through receive() and checks what the achievement, title and
 * uniform managers report, what appears on the stage and which requests go out. Looped tests keep
 * one client for all their rows, so each row starts from what the last one left behind. sent()
 * hands over the matching requests and removes them, which makes a second call count just what is
 * new. play() lets time pass, so that countdowns run and collected requests leave.
 */
#include "kite/event/commander/honors.h"
#include "commander/commander_client.h"
#include "kite/event/commander/commander.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/commander/achievement_manager.h"
#include "kite/manager/commander/fashion_manager.h"
#include "kite/manager/commander/title_manager.h"
#include "kite/rule/role/ids.h"
#include "look/texts.h"

namespace kite {
namespace {

using Honors = CommanderClient;
using Tiers = AchievementManager::Tiers;

// The status decides, not the progress. Status 1 keeps tier 1001 listed with a dot even at 19 of
// 20. Status 2, or status 0 with the target of 20 reached, counts it as finished, so the family
// moves on to tier 1002.
TEST_F(Honors, ListAchievementsByProgressAndClaimThemByStatus) {
  auto& manager = the<AchievementManager>();
  const struct {
    AchieveTierInfo first;  // its target is 20
    std::int32_t listed;
    std::size_t finished;
    bool hasDot;
  } cases[] = {{{1001, 20, 1}, 1001, 0, true},
               {{1001, 20, 2}, 1002, 1, false},
               {{1001, 20, 0}, 1002, 1, false},
               {{1001, 19, 1}, 1001, 0, true}};
  for (const auto& [first, listed, finished, hasDot] : cases) {
    // The second tier carries the same progress but no status, and family 2 never changes, so a
    // difference between rows comes from the first tier alone.
    receive(AchieveInfoRsp{{{1, {first, {1002, first.progress}}}, {2, {{2001, 4}}}}});
    const auto open = manager.getSortAchieveList(1, Tiers::Open);
    ASSERT_EQ(open.size(), 10) << "one row for each family";
    EXPECT_EQ(std::tuple(open[0].dangCiId, open[1].dangCiId,
                         manager.getSortAchieveList(1, Tiers::Finished).size(),
                         manager.isShowRedByType(1)),
              std::tuple(listed, 2001, finished, hasDot))
        << describe(first);
  }
}

// The lower bound of a stage belongs to it: 499 points still show badge 1 with stage 2 ahead, 500
// show badge 2 with stage 3 ahead. At 4000 badge and next stage are both 7, as nothing follows.
TEST_F(Honors, ReachAStageWithExactlyItsPoints) {
  const auto& manager = the<AchievementManager>();
  for (const auto& [points, badge, next] :
       {std::array{0, 1, 1}, {499, 1, 2}, {500, 2, 3}, {4000, 7, 7}}) {
    receive(AchieveInfoRsp{.point = points});
    EXPECT_EQ(std::pair(manager.getAchieveJdIconId(), manager.getAchieveJdId()),
              std::pair(badge, next));
  }
}

TEST_F(Honors, TellTheStoreOfClaimsInOneEditionOnly) {
  const struct {
    const char* edition;
    std::int32_t tier;
    std::string types;
  } cases[] = {{"traditional-global", 1005, "12"},
               {"traditional-global", 1002, "2"},
               {"traditional", 1005, ""}};
  for (const auto& [edition, tier, types] : cases) {
    useEdition(edition);
    receive(AchieveInfoRsp{{{1, {{tier}}}}});
    // Calls made while the edition was set or the list came in must not count as a result of the
    // claim.
    sdk.calls.clear();
    receive(AchieveDrawRsp{1, tier});
    std::string told;
    // The types are joined in the order of the calls, so a missing, extra or swapped call changes
    // the string. The plain traditional edition must leave it empty.
    for (const auto& call : sdk.calls)
      if (call.name == "fantiGoogleAchievement") told += call.arguments.at("type");
    EXPECT_EQ(told, types) << edition << ", tier " << tier;
  }
}

TEST_F(Honors, SayThatThePhoneHasNoStoreAchievements) {
  AchievementManager::showStoreAchievements();
  play(0.1);
  EXPECT_TRUE(showing("Not available yet."));
}

// Refused are a tier of another family (2001 in family 1), an unknown family (99) and a tier of
// -1. The progress is shown as it was sent, not cut to the target: 25 of 20.
TEST_F(Honors, ShowASharedAchievementOnlyIfItExists) {
  for (const auto& [family, tier, opens] :
       {std::array{1, 1001, 1}, {1, 2001, 0}, {99, 1001, 0}, {1, -1, 0}}) {
    open(AchievementShareMod{"Boris", family, tier, {{tier, 25}}}, Reopen::Yes);
    EXPECT_EQ(showing("25 / 20") != nullptr, opens == 1) << family << ", " << tier;
  }
}

// The share holds name, family and tier. The link adds the tier's title and takes over the tail
// "#1001#25" unchanged. An unknown tier such as 1099 gives an empty text instead of a broken link.
TEST_F(Honors, TravelThroughTheChatAsALink) {
  const std::string link = "<E>110#Boris#1#Raider I#1001#1001#25";
  EXPECT_EQ(expandShare("13|Boris|1|1001|#1001#25"), "I earned an achievement: " + link + "</E>");
  EXPECT_EQ(expandShare("13|Boris|1|1099|#1099#25"), "");
  chatInfoLinkto(link);
  EXPECT_TRUE(showing("Boris earned this achievement") && showing("25 / 20"));
}

TEST_F(Honors, OfOtherPlayersAreAskedForTogetherAndShownWhenTheyAreKnown) {
  // The id 7 lies below lowestPlayerId, so it belongs to no player and must not be asked for.
  constexpr std::int64_t vega = lowestPlayerId + 1, boris = vega + 1, robot = 7;
  const auto name = [this](std::int64_t id) {
    auto node = honoredName(id, "Somebody", look::bodyText());
    stage.root().add(node);
    return node;
  };
  const auto first = name(vega), plain = name(boris), again = name(vega), unknown = name(robot);
  // The names made so far wait for a moment and then leave in one request, in which vega appears
  // once although two names show her.
  play(0.5);
  const auto asked = sent<PlayerHonorsReq>();
  ASSERT_EQ(asked.size(), 1);
  EXPECT_EQ(asked[0].idList, (std::vector{vega, boris}));
  receive(PlayerHonorsRsp{{{vega, 1, 2}, {boris}}});
  play(0.5);
  const auto partsOf = [](const engine::NodeRef& shown) { return shown->children().size(); };
  // A name with honours has a second child beside its text. Boris is answered without any, so his
  // stays at one like the robot's.
  EXPECT_EQ((std::array{partsOf(first), partsOf(plain), partsOf(again), partsOf(unknown)}),
            (std::array<std::size_t, 4>{2, 1, 2, 1}));
  EXPECT_EQ(partsOf(name(vega)), 2) << "known by now";
  play(0.5);
  EXPECT_TRUE(sent<PlayerHonorsReq>().empty());
}

// The third tab asks for titles in the domestic and Japanese editions at level 22, for
// achievements in the English one even at level 5, and for neither at domestic level 21.
TEST_F(Honors, HaveATitlesTabByEditionAndLevel) {
  const struct {
    const char* edition;
    std::int64_t level;
    std::size_t titleRequests, achievementRequests;
  } cases[] = {
      {"domestic", 21, 0, 0}, {"domestic", 22, 1, 0}, {"japanese", 22, 1, 0}, {"english", 5, 0, 1}};
  for (const auto& [edition, level, titles, achievements] : cases) {
    useEdition(edition);
    setLevel(level);
    open(CommanderMod{3});
    EXPECT_EQ(sent<ChengHaoInfoReq>().size(), titles) << edition << level;
    closeModule<CommanderMod>();
    open(CommanderMod{3});
    // This covers both openings of the window, so it tells whether achievements were asked for,
    // not how often.
    EXPECT_EQ(sent<AchieveInfoReq>().empty(), achievements == 0) << edition << level;
    closeModule<CommanderMod>();
    // The second opening may have asked for titles again. They are taken away here, or the next
    // row would count them.
    sent<ChengHaoInfoReq>();
  }
}

// The owned titles 3 and 2 come first, sorted by id, then the rest. Title 2 thereby heads the list
// and is the chosen one, which clears its mark while 3 stays new.
TEST_F(Honors, ListOwnedTitlesFirstAndForgetThatTheChosenOneIsNew) {
  setLevel(22);
  open(CommanderMod{3});
  receive(ChengHaoInfoRsp{.idList = {3, 2}, .newIdList = {2, 3}});
  auto& titles = the<TitleManager>();
  EXPECT_EQ(titles.getTitleIdArrByType(1), (std::vector{2, 3, 1, 4, 5}));
  EXPECT_EQ(std::pair(titles.isNewChengHaoId(2), titles.isNewChengHaoId(3)),
            std::pair(false, true));
  // Progress is known for the first condition only; the missing one reads as 0. The 41 is not cut
  // to its target of 40.
  receive(ChengHaoDetailRsp{2, {{1, 41}}});
  EXPECT_TRUE(showing("Level: 41 / 40") && showing("Days logged in: 0 / 7"));
}

TEST_F(Honors, CountUniformsDownAndAddOnlyTheOneInUse) {
  const auto& fashion = the<FashionManager>();
  const auto bare = bonusOf(tank);
  receive(FashionInfoRsp{{{1, 0}, {2, 3}}, 2});
  EXPECT_EQ(bonusOf(tank), bare + 150);
  play(5);
  // Three seconds were left and five have passed, so the time runs on below zero. A uniform sent
  // with 0 is not counted down, and one that is not owned gives -1.
  EXPECT_NEAR(fashion.getFashionRemainTime(2), -2, 1);
  EXPECT_EQ(std::pair(fashion.getFashionRemainTime(1), fashion.getFashionRemainTime(3)),
            std::pair(0.0, -1.0));
  receive(FashionExchangeRsp{2});
  EXPECT_EQ(bonusOf(tank), bare) << "a uniform that is bought anew is taken off";
}

}  // namespace
}  // namespace kite
