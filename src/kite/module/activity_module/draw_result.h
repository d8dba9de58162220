#pragma once
#include "kite/module/activity_module/view.h"

// How the result of a draw is shown, and the other pop-ups that draws share.
namespace kite::activity {

struct DrawResult {
  std::vector<ItemCount> items;
  std::vector<std::int64_t> highlights = {};  // ids of the items that glow
  std::string title = "activity_result_title";
  std::string line = {};                   // under the title: the points that were gained
  std::function<DrawOffers()> again = {};  // the button that draws again, if there is one
  std::function<void()> closed = {};
  // Celebrated in a window of its own, instead of a prize that the activity's row names.
  std::optional<ItemCount> special = {};
};
// Over everything else, until it is closed. A further result takes its place.
void showDrawResult(const engine::Owner& owner, DrawResult result);
void closeDrawResult();
bool isDrawResultOpen();
// A strip into which the items fly, and which goes by itself.
void showItemStrip(const engine::Owner& owner, const std::vector<ItemCount>& items,
                   const std::vector<std::int64_t>& highlights = {});

// What the player has won. An answer may also name prizes that were missed.
std::vector<ItemCount> wonIn(const ActLotteryRsp& answer);
// Ends a draw of an activity in one of these ways, and celebrates a special prize.
void presentDraw(const engine::Owner& owner, const ActLotteryRsp& answer,
                 Ending ending = Ending::Alert);

// What a pool or a cell of a board may give; `line` writes the text below an item's name.
void showPool(const engine::Owner& owner, const std::vector<Prize>& prizes,
              const std::function<std::string(const Prize&)>& line = {});
// The notable draws that the manager keeps. Hosts open it on ActDrawDetailRsp.
void showDrawRecords(const engine::Owner& owner, std::int32_t actId);

}  // namespace kite::activity
