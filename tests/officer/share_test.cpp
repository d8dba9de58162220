/*
 * Follows a shared officer from the tap on the button to the text that leaves the client. The
 * fixture plays the carrier: its listeners name the channels it serves, take the message and
 * report whether it was sent.
 */
#include "kite/event/chat/share.h"

#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/message/login/login.h"
#include "kite/module/officer_module/officer_share.h"

namespace kite {
namespace {

// The window of an officer, and somebody who carries shares.
struct Sharing : testing::Test, Client {
  // Served and isOnline are read when an event arrives, so a test can change them between shares.
  Sharing() {
    the<EventManager>().addEventListener<EventName::SHARE_CHANNELS>(
        carrier, [this](auto& channels) { channels.served = served; });
    the<EventManager>().addEventListener<EventName::SHARE>(carrier, [this](auto& share) {
      message = share.message;
      share.sent = isOnline;
    });
  }
  void show(std::int64_t level) {
    receive(PlayerLoginRes{.playerData = {{{"dengJi", level}}, {{"jueSeMing", "A|B"}}}});
    receive(GeneralInfoRsp{
        {{.id = 101, .lv = 4, .qual = 7, .skill = {{1, 3}}, .adjutantList = {0, 8}}}});
    open(NewCommanderDetailMod{101}, Reopen::Yes);
    play(0.5);
  }
  // What went out. After a refusal the choice is still open.
  std::string share(const char* target) {
    // Opens the choice only if it is not there already. An empty result means that nothing was
    // sent.
    if (!showing(target)) tap("Share");
    play(0.5);
    tap(target);
    play(0.5);
    return std::exchange(message, {});
  }

  engine::Owner carrier;
  std::set<int> served{2, 3, 32};
  bool isOnline = true;
  std::string message;
};

TEST_F(Sharing, IsNotOfferedWhileNobodyCarriesIt) {
  served = {32};  // no app at home
  show(30);
  EXPECT_FALSE(showing("Share"));
}

// Both forms separate their fields, so the bar in the player's name is replaced by a wide one.
// Level 4, quality 7 and level 3 of the first skill follow.
TEST_F(Sharing, IsWrittenAsTheEditionReadsIt) {
  show(30);
  EXPECT_EQ(share("World chat"), "A｜B shared <c>101#Lt. Jonas Lindt★#4#7#1#3#0#0#0#0##0&8</c>");
  EXPECT_TRUE(showing("Shared."));
  play(30);
  useEdition("english");
  EXPECT_EQ(share("World chat"), "9|A｜B|101|4|7|1#3#0#0#0#0||0&8");
}

// Level 14 is enough, a corps is needed for its chat, and 30 seconds must pass between two shares.
TEST_F(Sharing, TakesALevelACorpsAndSomePatience) {
  show(13);
  EXPECT_EQ(share("World chat"), "");
  receive(PlayerAttrNotify{{{8, 14}}});
  EXPECT_EQ(share("Corps chat"), "");
  EXPECT_NE(share("World chat"), "");
  EXPECT_EQ(share("World chat"), "");
  play(30);
  EXPECT_NE(share("World chat"), "");
}

TEST_F(Sharing, RemembersAPictureOnceItGotOut) {
  useEdition("english");
  show(30);
  for (const bool online : {false, true}) {
    isOnline = online;
    EXPECT_NE(share("Another app"), "");
    // The picture stays new when sending failed.
    EXPECT_EQ(officerShare(*newOfficer(101)).isPictureNew, !online);
    play(3);
  }
}

}  // namespace
}  // namespace kite
