#pragma once
#include "kite/message/role/role.h"
#include "kite/rule/role/role.h"

namespace server {

// What every role begins with.
inline const kite::Role beginner{.touXiang = 1,
                                 .dengJi = 5,
                                 .junXian = 1,
                                 .shengWangLv = 1,
                                 .shiQi = 10000,
                                 .fanRong = 1000,
                                 .fanRongMax = 1000,
                                 .fanRongLv = 1,
                                 .jinBi = 5000,
                                 .baoShi = 200000,
                                 .tie = 200000,
                                 .you = 200000,
                                 .tong = 200000,
                                 .gui = 200000,
                                 .nengLiang = 100,
                                 .nengLiangMax = 100,
                                 .jianZaoDL = 2,
                                 .keJiDL = 1,
                                 .shengChanDL = 3,
                                 .daiBing = 100,
                                 .zuoBiao = 50050};

}  // namespace server
