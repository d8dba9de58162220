#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/records.h"

namespace kite {

// A player's attributes, by their names in ShuXingBiaoCfg. Client and server keep the same record;
// the server tells the client of every change.
struct Role {
  std::string jueSeMing;      // name
  std::string qianMing;       // signature
  std::string gjName;         // country
  std::int64_t xingBie = 0;   // gender
  std::int64_t touXiang = 0;  // head, and what it wears
  std::int64_t guaJian = 0;
  std::int64_t maoZi = 0;
  std::int64_t yanJing = 0;
  std::int64_t touBianKuang = 0;
  std::int64_t chengHao = 0;     // the title on show
  std::int64_t mingZiKuang = 0;  // name frame
  std::int64_t qiPao = 0;        // chat bubble

  std::int64_t dengJi = 1;        // level
  std::int64_t SilingDengJi = 0;  // breakthroughs, which count as levels
  std::int64_t jingYan = 0;       // experience
  std::int64_t jingYanMax = 0;
  std::int64_t vip = 0;
  std::int64_t vipExp = 0;
  std::int64_t zhanDouLi = 0;  // power
  std::int64_t junXian = 0;    // military rank
  std::int64_t junGong = 0;    // merit
  std::int64_t junGongNow = 0;
  std::int64_t shengWangLv = 0;  // prestige
  std::int64_t shengWang = 0;
  std::int64_t shiQi = 0;    // morale
  std::int64_t fanRong = 0;  // prosperity
  std::int64_t fanRongMax = 0;
  std::int64_t fanRongLv = 0;  // activated level

  std::int64_t jinBi = 0;      // gold
  std::int64_t baoShi = 0;     // gems
  std::int64_t tie = 0;        // iron
  std::int64_t you = 0;        // petroleum
  std::int64_t tong = 0;       // copper
  std::int64_t gui = 0;        // silicon
  std::int64_t chongZhi = 0;   // recharged so far, in cents
  std::int64_t nengLiang = 0;  // energy
  std::int64_t nengLiangMax = 0;
  std::int64_t nengLiangBuyCount = 0;
  std::int64_t csNengLiang = 0;
  std::int64_t kfcNengLiang = 0;

  std::int64_t jianZaoDL = 0;  // places in the queues of buildings, research and production
  std::int64_t keJiDL = 0;
  std::int64_t shengChanDL = 0;
  std::int64_t keJiRate = 0;  // speed of research
  std::int64_t xiuli = 0;     // discount on repairs
  std::int64_t daiBing = 0;   // units in each place of a formation
  std::int64_t tongShuai = 0;
  std::int64_t xingJunRate = 0;  // speed of marches
  std::int64_t yuanJunSuDu = 0;
  std::int64_t fangGuaTime = 0;
  std::int64_t zuoBiao = 0;  // tile of the base: x * 1000 + y

  std::string junTuan;  // corps: name, id (0: none), post, and its emblem
  std::int64_t junTuanId = 0;
  std::int64_t junTuanPos = 0;
  std::int64_t huiZhang = 0;
  std::int64_t bianKuang = 0;
};

struct PlayerAttrNotify {
  std::vector<KeyInt64> attrList;  // by their ids in ShuXingBiaoCfg
  std::vector<KeyString> attrStrList;
};

struct TimeTriggerNotify {
  std::int32_t hours = 0;  // 0: a new day
};

struct PowerTopPlayerIdsReq {};

struct PowerTopPlayerIdsRsp {
  std::vector<std::int64_t> powerTopIds;
};

struct TopPlayer {
  std::int32_t rankType = 0;
  std::int64_t roleId = 0;
  std::string name;
};

struct TopPlayerInfoReq {};

struct TopPlayerInfoRsp {
  std::vector<TopPlayer> infoList;
};

struct TopPlayerInfoNotify {
  TopPlayer info;
};

struct RealNameCertifyReq {
  std::int32_t type = 0;
};

struct RealNameCertifyRsp {
  std::int32_t type = 0;
};

struct EvaluateGameStateReq {
  std::int32_t state = 0;
};

struct EvaluateGameStateRsp {
  std::int32_t state = 0;
};

struct OfflineDataPaybackInfoReq {};

struct OfflineDataPaybackInfoRsp {
  std::vector<KeyInt64> paybackList;
};

struct GetOfflinePaybackReq {};

struct DailyRechargeNotify {
  std::int64_t ttlNum = 0;  // in cents
};

struct PlayerInstrNotify {
  std::int32_t isInstr = 0;
};

struct CorpsLeaderNotify {
  std::int32_t isLeader = 0;
};

struct DonateChangeNotify {
  std::int64_t donate = 0;
};

struct BackPlayerStateNotify {
  std::int32_t isBackPlayer = 0;
};

struct CommonParmNotify {
  std::vector<KeyInt32> infoList;
};

struct ChargeCompleteNotify {
  std::int64_t money = 0;  // in cents
};

}  // namespace kite
