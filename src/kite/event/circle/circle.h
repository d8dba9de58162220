#pragma once
#include <optional>

#include "kite/message/circle/posts.h"
#include "kite/message/service/report.h"

// The windows of the battle-report circle. Its feed is a tab of the chat window.
namespace kite {

struct ChatReportOtherMod {  // another player's posts
  std::int64_t roleId = 0;
};

struct ReportSendMod {
  std::optional<FightReportDetail> info = {};  // the battle report to attach
  std::int64_t roleId = 0;                     // from whose side it is told; 0: the player's
};

struct ReportDoCommentMod {
  std::int64_t reportId = 0;
};

struct QuickReportMod {  // the military news
  CircleReportHeadlineRsp headline;
};

}  // namespace kite
