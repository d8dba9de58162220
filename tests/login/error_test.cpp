/*
 * Hands a client the refusals of a server and checks what comes of them: the words of a tip, an
 * ITEM_SHORT event that names the missing item, or a CLEAR_GUIDE event. The helper tips() joins
 * the names of the shown tips, one to a line.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/bag/item.h"
#include "kite/event/main/guide.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/manager/campaign/sweep_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/message/error.h"

namespace kite {
namespace {

// What tips show, in the order of their coming.
std::string tips() {
  std::string all;
  for (const auto& tip : the<LayerManager>().getLayer(PLOT_LAYER)->children().back()->children()) {
    all += tip->name() + '\n';
  }
  return all;
}

TEST(ErrorTips, TellWhyTheServerRefused) {
  // A new client for each refusal keeps earlier tips out of the result.
  const auto tip = [](const auto& refusal) {
    Client client;
    setServerTime(5000);
    client.receive(refusal);
    return tips();
  };
  EXPECT_EQ(tip(ErrCodeNotify{Code::Impossible}), "You can't do that right now.\n");
  EXPECT_EQ(tip(ErrCodeNotify{7}), "Something went wrong. Code=7\n");
  EXPECT_EQ(tip(ErrCodeArgNotify{7, "a#b"}), "Something went wrong. Code=7\n");
  // The argument is a point in time: 8600 is 3600 seconds after the 5000 set above, which gives
  // one hour. An argument that is no number brings no tip.
  EXPECT_EQ(tip(ErrCodeArgNotify{Code::Wait, "8600"}), "Please wait 01:00:00.\n");
  EXPECT_EQ(tip(ErrCodeArgNotify{Code::Wait, "now"}), "");
  // The percent signs must come through as they are, and not be taken for a format.
  EXPECT_EQ(tip(ErrTextNotify{"%s %n"}), "%s %n\n");
}

TEST(ErrorTips, AskForMoreOfWhatIsShort) {
  Client client;
  engine::Owner owner;
  std::string asked;
  the<EventManager>().addEventListener<EventName::ITEM_SHORT>(owner, [&](auto& missing) {
    asked += std::to_string(missing.itemId) + ' ';
    missing.handled = true;
  });
  for (const auto code : {10004, 10110, 10111, 10112, 10113, 10114, 10115, 10116}) {
    client.receive(ErrCodeNotify{code});
  }
  EXPECT_EQ(asked, "20000001 20000003 20000005 20000004 20000002 20000006 20000001 20000010 ");

  asked.clear();
  the<SweepManager>().beginSweep();
  // Codes 10004 and 10115 both stand for item 20000001, yet during a sweep the three codes ask
  // just once, and the silent ones leave no tip either.
  for (const auto code : {10004, 10113, 10115}) client.receive(ErrCodeNotify{code});
  EXPECT_EQ(asked, "20000001 ");
  EXPECT_EQ(tips(), "");
}

TEST(ErrorTips, EndOnlyTheGuidesThatSpendGold) {
  for (const auto& [guide, ends] : {std::pair{820, 1}, {850, 0}}) {
    Client client;
    int ended = 0;
    const engine::Owner owner;
    the<EventManager>().addEventListener<EventName::CLEAR_GUIDE>(owner, [&] { ++ended; });
    the<GuideManager>().saveCurGuideId(guide);
    client.receive(ErrCodeNotify{Code::NoMoreGold});
    EXPECT_EQ(ended, ends) << guide;
  }
}

}  // namespace
}  // namespace kite
