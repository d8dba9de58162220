#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/event_name.h"
#include "kite/kit/text/lang.h"
#include "kite/message/role/role.h"
#include "kite/module/activity_module/host.h"

namespace kite {
namespace {

constexpr std::int32_t board = 12137;

struct BoardPage : testing::Test, Client {
  BoardPage() {
    receive(PlayerAttrNotify{.attrList = {{93, 1000}}});
    receive(ActStateListRsp{{{.id = board, .status = 1}}});
    activity::openActivity(board);
    receive(detail);
    play(0.5);
  }
  void press(const char* name) {
    auto* node = stage.root().find(name);
    ASSERT_TRUE(node) << name;
    tap(node->toScreen({node->size().width / 2, node->size().height / 2}));
    play(0.5);
  }
  bool isFalling() { return stage.root().find("icon5")->running("fall"); }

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
  press("icon5");
  press("move");
  EXPECT_TRUE(sent<ActLotteryReq>().empty()) << "a second tap pays again";
  receive(ActInfoRsp{.id = 12005});
  play(0.1);
  EXPECT_FALSE(isFalling()) << "another activity's answer lets the icons fall";
  receive(detail);
  play(0.1);
  EXPECT_TRUE(isFalling());
  play(1);

  press("icon5");
  press("move");
  tap(getLang("common_sure"));
  EXPECT_EQ(sent<ActLotteryReq>().size(), 1u);
  receive(ErrCodeNotify{Code::ActivityPlayOver});
  play(0.2);
  receive(detail);
  play(0.1);
  EXPECT_FALSE(isFalling()) << "the icons fall after a refusal";
}

}  // namespace
}  // namespace kite
