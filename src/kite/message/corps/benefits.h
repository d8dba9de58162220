#pragma once
#include "kite/message/corps/corps.h"

// What a corps gives its members: its shops, welfare, honor, title and emblems.
namespace kite {

namespace Code {
constexpr std::int32_t CorpsSoldOut = 22425;
constexpr std::int32_t NoWage = 22426;
constexpr std::int32_t CorpsOwnsIt = 22427;
constexpr std::int32_t NothingEarned = 22428;
}  // namespace Code

struct CorpsStoreItem {
  std::int32_t key = 0;   // in JunTuanShangdianCfg
  std::int32_t left = 0;  // of gift goods, which all members share
};

struct CorpsStoreInfoReq {};
struct CorpsStoreInfoRsp {
  std::int64_t donate = 0;  // the player's contribution
  std::vector<CorpsStoreItem> itemList;
  std::vector<KeyInt32> buyList;
};

struct CorpsBuyReq {
  std::int32_t key = 0;
};
struct CorpsBuyRsp {
  CorpsStoreItem info;
  std::int32_t times = 0;
  std::int64_t donate = 0;
};

struct CorpsWageShopBuyReq {
  std::int32_t key = 0;
};
struct CorpsWageShopBuyRsp {
  std::int32_t key = 0;
  CorpsStoreItem info;
  std::int32_t times = 0;
  std::int64_t wage = 0;
};

struct CorpsAddItemsNotify {
  CorpsStoreItem info;
};

struct CorpsWarGift {
  std::int32_t pos = 0;
  std::int32_t itemId = 0;
  std::int64_t count = 0;
};

struct CorpsWelfareInfoReq {};
struct CorpsWelfareInfoRsp {
  std::int32_t dWelfareStatus = 0;       // 0: today's welfare is not claimed yet
  std::vector<KeyInt64> warRewardList;   // spoils that wait to be handed out, by item
  std::vector<CorpsWarGift> kfcWarList;  // the same from cross-server wars
  std::int64_t liveness = 0;             // today's activity of all members
  std::int32_t level = 0;                // of the welfare hall
  std::int64_t conTtl = 0;
  std::int64_t donate = 0;     // the player's contribution
  std::int32_t wageLevel = 0;  // the activity level up to which today's wage is paid
};

enum CorpsWelfareType : std::int32_t { DailyWelfare, ActivityWage, HonorReward };
struct CorpsWelfareReceiveReq {
  std::int32_t welType = DailyWelfare;
};
struct CorpsWelfareReceiveRsp {
  std::int32_t welType = DailyWelfare;
  std::int64_t wage = 0;  // what was paid; 0 from servers that don't tell it
};

struct CorpsRewardAssignReq {
  std::int64_t roleId = 0;
  std::int32_t itemId = 0;
  std::int64_t amount = 0;
  std::int32_t type = 0;  // 0: spoils; otherwise the cross-server gift at `pos`
  std::int32_t pos = 0;
};
struct CorpsRewardAssignRsp {
  std::int32_t type = 0;
  std::int32_t itemId = 0;
  std::int32_t pos = 0;
  std::int64_t amount = 0;
};

struct CorpsHonorInfoReq {};
struct CorpsHonorInfoRsp {
  std::int64_t total = 0;  // of the corps
  std::int64_t own = 0;
  std::int32_t rank = 0;  // among the members; 0: without honor
  bool claimed = false;   // this week's reward
};

struct CorpsMemberHonorRankReq {};
struct CorpsMemberHonorRankRsp {
  std::vector<CorpsMember> rankList;  // with the honor of each as `gongXian`
};

struct CorpsSetTitleReq {
  std::string corpsTitle;
  std::int32_t titleBorder = 0;
};
struct CorpsSetTitleRsp {
  std::int32_t result = 0;
  std::string corpsTitle;
  std::int32_t titleBorder = 0;
};

struct CorpsBuyEmblemReq {
  std::int32_t emblemId = 0;
};
struct CorpsBuyEmblemRsp {
  std::int32_t emblemId = 0;
};

struct CorpsActiveEmblemReq {
  std::int32_t emblemType = 0;
  std::int32_t emblemId = 0;
};
struct CorpsActiveEmblemRsp {
  std::int32_t emblemType = 0;
  std::int32_t emblemId = 0;
};

}  // namespace kite
