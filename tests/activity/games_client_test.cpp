/*
 * Runs the pages of two activity games in the client and plays the server's part by hand. Taps go
 * to named nodes, the requests they cause are read back, and prepared answers are fed in,
 * sometimes late, for another activity or as a refusal. The tests check that a move is sent once
 * and that an answer has an effect only on the page and the move it belongs to.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/event_name.h"
#include "kite/kit/text/lang.h"
#include "kite/message/role/role.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/host.h"

namespace kite {
namespace {

constexpr std::int32_t board = 12137, cards = 12034, chest = 12005;

struct GamePage : testing::Test, Client {
  // Taps the middle of the node and lets half a second pass for the page to react. A missing node
  // ends only this helper, and the test goes on after the failure.
  void press(const std::string& name) {
    auto* node = stage.root().find(name);
    ASSERT_TRUE(node) << name;
    tap(node->toScreen({node->size().width / 2, node->size().height / 2}));
    play(0.5);
  }
};

struct BoardPage : GamePage {
  // The activity must be in the state list before its page is opened. The member detail is
  // declared further down but is already filled when this body runs.
  BoardPage() {
    receive(PlayerAttrNotify{.attrList = {{93, 1000}}});
    receive(ActStateListRsp{{{.id = board, .status = 1}}});
    activity::openActivity(board);
    receive(detail);
    play(0.5);
  }
  bool isFalling() { return stage.root().find("icon5")->running("fall"); }

  // Each entry holds a place and, last, the kind of its icon. Places 1, 2 and 5 share kind 1, so a
  // move on place 5 takes three icons.
  ActInfoRsp detail{.id = board,
                    .rankDetailList = {{1, 0, 1},
                                       {2, 0, 1},
                                       {3, 0, 2},
                                       {4, 0, 2},
                                       {5, 0, 1},
                                       {6, 0, 3},
                                       {7, 0, 3},
                                       {8, 0, 3},
                                       {9, 0, 2}}};
};

TEST_F(BoardPage, PaysOnceAndFallsOnlyForANewBoard) {
  press("icon5");
  press("icon5");  // within the group: asks for the move
  tap(getLang("common_sure"));
  const auto moves = sent<ActLotteryReq>();
  ASSERT_EQ(moves.size(), 1u);
  EXPECT_EQ(moves[0].num, 3);
  EXPECT_EQ(moves[0].type, 5);
  // The first move is still unanswered here, so neither tap may send another.
  press("icon5");
  press("move");
  EXPECT_TRUE(sent<ActLotteryReq>().empty()) << "a second tap pays again";
  receive(ActInfoRsp{.id = 12005});
  play(0.1);
  EXPECT_FALSE(isFalling()) << "another activity's answer lets the icons fall";
  receive(ActLotteryRsp{.id = board});
  receive(detail);
  play(0.1);
  EXPECT_TRUE(isFalling());
  // Lets the fall finish, so that it can't be mistaken for one in the second half.
  play(1);

  press("icon5");
  press("move");
  tap(getLang("common_sure"));
  EXPECT_EQ(sent<ActLotteryReq>().size(), 1u);
  // The refusal ends the waiting move. The detail that follows must then be shown as it is,
  // without a fall.
  receive(ErrCodeNotify{Code::ActivityPlayOver});
  play(0.2);
  receive(detail);
  play(0.1);
  EXPECT_FALSE(isFalling()) << "the icons fall after a refusal";
}

TEST_F(GamePage, CardsThatTurnWhileAnotherEventIsShownAreNoPrizes) {
  const ActInfoRsp fresh{.id = cards, .param2 = 1, .param4 = 5};
  receive(ActStateListRsp{{{.id = cards, .status = 1}, {.id = chest, .status = 1}}});
  activity::openActivity(cards);
  receive(fresh);
  play(0.5);
  press("hand1");
  // Leaves the page while the turned card is still unanswered, so the answer arrives with the
  // other activity open.
  press("activity" + std::to_string(chest));
  receive(ActLotteryRsp{.id = cards, .num = 1, .itemList = {{3, 1}}, .type = 1, .param2 = 5});
  play(0.5);
  EXPECT_FALSE(activity::isDrawResultOpen());
  press("activity" + std::to_string(cards));
  press("hand1");
  tap(getLang("common_sure"));
  // The late answer must still have released the page, or the claim could not be sent.
  EXPECT_EQ(sent<ActRewardDrawReq>().size(), 1u) << "the buttons still wait";
}

}  // namespace
}  // namespace kite
