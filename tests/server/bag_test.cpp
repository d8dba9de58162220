/*
 * Sends cheat lines from a phone to a local server and reads the notifications that answer them,
 * then checks with new requests or a new login that the player's state has kept the change.
 */
#include "kite/message/bag.h"
#include "kite/message/build.h"
#include "kite/message/cheat.h"
#include "server/phone.h"

namespace server {
namespace {

TEST(Cheat, BringsItemsAndLevels) {
  LocalServer server;
  Phone anna(server, "anna");
  const auto places = anna.ask(BagInfoReq{}).get<BagInfoRsp>().baseBagList.size();
  const auto first = anna.ask(CheatReq{"addItem 30000001 5"}).get<BagChangeNotify>().baseBagList;
  ASSERT_EQ(first.size(), 1);
  anna.ask(CheatReq{"addItem 30000002 1"});
  const auto more = anna.ask(CheatReq{"addItem 30000001 2"}).get<BagChangeNotify>().baseBagList;
  ASSERT_EQ(more.size(), 1) << "only what changed";
  EXPECT_EQ(more[0].pos, first[0].pos);
  EXPECT_EQ(more[0].count, 7);
  // The first item grew from 5 to 7 in its old place and the second took a new one, which makes
  // two more entries.
  EXPECT_EQ(anna.ask(BagInfoReq{}).get<BagInfoRsp>().baseBagList.size(), places + 2);

  const auto building = anna.ask(CheatReq{"setBuildLevel 101 9"}).get<BuildUpgrateNotify>();
  EXPECT_EQ(building.buildDatas[0].lv, 9);
  // The level is read from a second login, so it must be in the stored state and not just in the
  // notification.
  EXPECT_EQ(Phone(server, "anna").record.buildData[0].lv, 9);
}

TEST(Cheat, RefusesOtherLines) {
  LocalServer server;
  Phone anna(server, "anna");
  for (auto line : {"", "addItem", "addItem x 1", "addItem 30000001 -1", "setLevel 0",
                    "openSesame 1 1", "setBuildLevel 5 1", "addItem 99999999999999 1"})
    EXPECT_EQ(anna.ask(CheatReq{line}).refusal(), Code::Impossible) << line;
}

}  // namespace
}  // namespace server
