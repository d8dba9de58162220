#pragma once
#include <string>
#include <vector>

#include "kite/message/records.h"

// What the player is told on coming back: notices, and the report of the time away.
namespace kite {

struct NoticeInfo {
  std::string name;     // stays the same when the notice is published again
  std::int32_t id = 0;  // its version
  std::string title, content;
  std::int32_t link = 0;  // a row of linkconfig
};

struct NoticeInfoReq {};

struct NoticeInfoRsp {
  std::vector<NoticeInfo> infoList;
};

struct NoticeInfoNotify {
  std::vector<NoticeInfo> infoList;
};

struct OfflineStatDataReq {};

// The server sends it only after an absence that is worth a report.
struct OfflineStatDataRsp {
  std::int64_t baoShi = 0, tie = 0, tong = 0, you = 0, gui = 0;
  std::int64_t fullMinedNum = 0;
  std::vector<std::string> enemys;
  std::vector<KeyInt64> wpLostList, resLostList;
};

// Asks whether an advertised item is on sale.
struct CGCheckADGoodsReq {
  std::int32_t sId = 0;
};

struct CGCheckADGoodsRsp {
  std::int32_t sId = 0;
  std::int32_t isOnSale = 0;
};

}  // namespace kite
