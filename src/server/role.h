#pragma once
#include <cstdint>
#include <string>

namespace server {

// A player's attributes by their names in ShuXingBiaoCfg. The client is told of every change.
struct Role {
  std::string jueSeMing;  // name
  std::string qianMing;   // signature
  std::string gjName;     // country
  std::int64_t xingBie = 0;
  std::int64_t touXiang = 1;  // head, and what it wears
  std::int64_t guaJian = 0;
  std::int64_t maoZi = 0;
  std::int64_t yanJing = 0;
  std::int64_t touBianKuang = 0;

  std::int64_t dengJi = 5;
  std::int64_t SilingDengJi = 0;  // breakthroughs, which count as levels
  std::int64_t jingYan = 0;
  std::int64_t jingYanMax = 1000;
  std::int64_t vip = 0;
  std::int64_t vipExp = 0;
  std::int64_t zhanDouLi = 0;  // power
  std::int64_t junXian = 1;    // military rank
  std::int64_t junGong = 0;
  std::int64_t junGongNow = 0;
  std::int64_t shengWangLv = 1;  // prestige
  std::int64_t shiQi = 100;      // morale
  std::int64_t fanRong = 1000;   // prosperity
  std::int64_t fanRongMax = 1000;
  std::int64_t fanRongLv = 1;

  std::int64_t jinBi = 5000;  // gold
  std::int64_t baoShi = 200000;
  std::int64_t tie = 200000;
  std::int64_t you = 200000;
  std::int64_t tong = 200000;
  std::int64_t gui = 200000;
  std::int64_t nengLiang = 100;  // energy
  std::int64_t nengLiangMax = 100;
  std::int64_t nengLiangBuyCount = 0;
  std::int64_t csNengLiang = 0;
  std::int64_t kfcNengLiang = 0;

  std::int64_t jianZaoDL = 2;  // places in the queues of buildings, research and production
  std::int64_t keJiDL = 1;
  std::int64_t shengChanDL = 1;
  std::int64_t keJiRate = 0;
  std::int64_t xiuli = 0;
  std::int64_t daiBing = 100;  // units in each place of a formation
  std::int64_t tongShuai = 0;
  std::int64_t xingJunRate = 0;
  std::int64_t yuanJunSuDu = 0;
  std::int64_t fangGuaTime = 0;
  std::int64_t zuoBiao = 50050;  // tile of the base: x * 1000 + y

  std::string junTuan;  // corps: name, id (0: none), post, and its emblem
  std::int64_t junTuanId = 0;
  std::int64_t junTuanPos = 0;
  std::int64_t huiZhang = 0;
  std::int64_t bianKuang = 0;
};

}  // namespace server
