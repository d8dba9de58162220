/*
 * Sends requests to a local server as a player's phone would and checks the answers, refusals and
 * stored state around pictures, signatures, ranks, the safety lock and the guide reward. Where a
 * test needs a state that it does not reach by requests, it edits the player on the server
 * directly. A second phone with the same account is a new login of the same player.
 */
#include <gtest/gtest.h>

#include "kite/data/digest.h"
#include "kite/message/bag/bag.h"
#include "kite/message/main/guide.h"
#include "kite/message/role/naming.h"
#include "kite/message/role/option.h"
#include "kite/message/role/safe_lock.h"
#include "kite/message/service/cheat.h"
#include "kite/rule/role/pictures.h"
#include "server/attempts.h"
#include "server/bag/bag.h"
#include "server/phone.h"
#include "server/role/safe_lock.h"

namespace server {
namespace {

struct SettingsServerTest : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"};
};

TEST_F(SettingsServerTest, OnlyPicturesThatAreOwnedCanBeWorn) {
  // Four wishes name three different keys, 2101 twice, and the answer holds three.
  const std::vector<KeyInt32> wanted = {{2101, 2}, {3103, 3}, {4102, 4}, {2101, 5}};
  EXPECT_EQ(anna.ask(PlayerdressupReq{wanted}).get<PlayerdressupRsp>().dressupList.size(), 3u);
  for (const auto head : {11, 13, 15, 999})
    EXPECT_EQ(anna.ask(SystemOptionHeadReq{head, 1}).refusal(), Code::PictureNotOwned) << head;
  constexpr std::int32_t freeCap = 3101, freePendant = 2101;
  // A cap is refused in the place of a pendant, although the same cap is accepted in its own place
  // below. The refused requests must leave the naming open, since the valid one still has to
  // succeed.
  for (const auto& first : {NamingReq{.name = "Anna", .head = 11},
                            {.name = "Anna", .guajian = freeCap},
                            {.name = "Anna", .cap = 999}})
    EXPECT_EQ(anna.ask(first).refusal(), Code::PictureNotOwned);
  anna.ask(NamingReq{.name = "Anna", .guajian = freePendant, .cap = freeCap}).get<NamingRsp>();
  anna.ask(CheatReq{"addItem 20000001 1000"});
  EXPECT_EQ(anna.ask(SystemHeadBuyReq{15, 1}).refusal(), Code::Impossible);
  // Head 11, refused at the start, can be bought once and then worn.
  anna.ask(SystemHeadBuyReq{11, 1}).get<SystemHeadBuyRsp>();
  EXPECT_EQ(anna.ask(SystemHeadBuyReq{11, 1}).refusal(), Code::Impossible);
  anna.ask(SystemOptionHeadReq{11, 1}).get<SystemOptionHeadRsp>();
}

TEST_F(SettingsServerTest, ASignatureFitsOnItsLine) {
  expectRefusals({{anna, frame(SystemOptionSignReq{"Two\nlines"}), Code::SignatureUnfit},
                  {anna, frame(SystemOptionSignReq{std::string(99, 'a')}), Code::SignatureUnfit},
                  {anna, frame(SystemOptionSignReq{"Ready"}), 0}});
}

TEST_F(SettingsServerTest, ALoginNamesTheStrongestPlayers) {
  anna.ask(NamingReq{.name = "Anna"});
  anna.ask(CheatReq{"addItem 11010001 10"});
  // The list comes with the login itself. Boris, who has only just arrived, is not on it.
  EXPECT_EQ(Phone(server, "boris").record.powerTopIds, std::vector{anna.id});
}

TEST_F(SettingsServerTest, AFrameForTheStrongestGoesWithTheRank) {
  constexpr std::int32_t firstsFrame = 5104;
  Phone boris(server, "boris");
  // Strengthens the given player and also changes Anna's own role in each round, then reads the
  // frame she is left with.
  const auto frameAfter = [&](const Phone& stronger) {
    server.change(stronger.id, [](Player& p) { give(p, 11010001, 50); });
    server.change(anna.id, [](Player& p) { ++p.role.dengJi; });
    return roleAt(server.world(), anna.id).touBianKuang;
  };
  frameAfter(anna);
  anna.ask(SystemOptionHeadReq{firstsFrame, FramePicture}).get<SystemOptionHeadRsp>();
  EXPECT_EQ(frameAfter(anna), firstsFrame);
  // Anna has received 100 of the items by now. Two rounds bring Boris level with that, and the
  // third, checked below, takes him to 150, so she loses the frame.
  for (int times = 0; times < 2; ++times) frameAfter(boris);
  EXPECT_EQ(frameAfter(boris), 0);
}

TEST_F(SettingsServerTest, TheSecurityQuestionResetsAForgottenPassword) {
  anna.ask(SetSafeLockReq{"2468", 2, "Älmhult"}).get<SetSafeLockRsp>();
  // The answer must not be readable in what is stored.
  server.change(anna.id, [](Player& p) {
    EXPECT_EQ(storedText(p.read<SafeLock>()).find("Älmhult"), std::string::npos);
  });
  Phone later(server, "anna");
  EXPECT_EQ(later.ask(VerifySafeLockIssuesReq{2, "Bremen"}).get<VerifySafeLockIssuesRsp>().wrongNum,
            1);
  EXPECT_EQ(later.ask(SetSafeLockReq{"1"}).refusal(), Code::SafeLocked);
  // Case and a trailing space do not matter, not even for a letter outside ASCII.
  EXPECT_EQ(
      later.ask(VerifySafeLockIssuesReq{2, "älmhult "}).get<VerifySafeLockIssuesRsp>().isCorrect,
      1);
  later.ask(SetSafeLockReq{"1357"}).get<SetSafeLockRsp>();
  EXPECT_EQ(later.ask(SetSafeLockReq{"1"}).refusal(), Code::SafeLocked) << "one answer, one reset";
  // The refused second reset has left the password of the first in force.
  EXPECT_EQ(later.ask(UnlockSafeLockReq{"1357"}).get<UnlockSafeLockRsp>().isCorrect, 1);
}

TEST_F(SettingsServerTest, ALockOfAnEarlierVersionStillOpensAndIsHashedAnew) {
  // Puts an md5 digest of the id and the password in place, as such a lock holds it.
  server.change(anna.id,
                [](Player& p) { p.get<SafeLock>().digest = md5(std::to_string(p.id) + "/2468"); });
  // The wrong password must not spoil the old digest. The first right one is checked against it,
  // the second against the new hash that replaced it.
  for (const auto& [password, opens] : {std::pair{"1", 0}, {"2468", 1}, {"2468", 1}})
    EXPECT_EQ(anna.ask(UnlockSafeLockReq{password}).get<UnlockSafeLockRsp>().isCorrect, opens);
  server.change(anna.id, [](Player& p) { EXPECT_EQ(p.read<SafeLock>().digest, ""); });
}

TEST_F(SettingsServerTest, TheGuideRewardIsPaidOnceAndOnlyAtItsEnd) {
  // Asking is also claiming: each call requests the reward, and a change of the bag in the answer
  // shows that it was paid. The order of the calls below therefore matters.
  const auto isPaid = [this] { return !anna.ask(GuideRewardReq{}).all<BagChangeNotify>().empty(); };
  anna.ask(SaveGuideStepReq{3, 6});
  EXPECT_FALSE(isPaid());
  anna.ask(SaveGuideStepReq{8, 1});
  EXPECT_TRUE(isPaid());
  EXPECT_FALSE(isPaid());
}

}  // namespace
}  // namespace server
