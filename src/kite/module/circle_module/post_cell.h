#pragma once
#include "kite/manager/circle/chat_report_manager.h"

// The rows of the circle: a post, a comment, and the way to another page.
namespace kite {

struct PostCellStyle {
  bool isHot = false;      // it was chosen as a classic
  bool canDelete = false;  // if it is the player's own
  bool hasFullDate = false;
  int likeChange = 0;  // +1 or -1 floats up from the like button
  // What the comment button does. Without it the counts are only shown.
  std::function<void()> comment = {};
};

engine::NodeRef postCell(const CircleReportData& post, const PostCellStyle& style);
engine::NodeRef commentCell(const BoardMessage& comment);
// `turn` gets +1 or -1.
engine::NodeRef pageMarkerCell(std::int32_t marker, std::function<void(int step)> turn);

}  // namespace kite
