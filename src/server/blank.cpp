#include "kite/message/activity.h"
#include "kite/message/capital_war.h"
#include "kite/message/corps.h"
#include "kite/message/crystal.h"
#include "kite/message/diy.h"
#include "kite/message/energy_card.h"
#include "kite/message/fashion.h"
#include "kite/message/fight_office.h"
#include "kite/message/friends.h"
#include "kite/message/limit_time_gift.h"
#include "kite/message/option.h"
#include "kite/message/repack.h"
#include "kite/message/research.h"
#include "kite/message/task.h"
#include "kite/message/world.h"
#include "server/answer.h"

namespace server {

// What the client asks for while it loads, answered with nothing. A feature that has something to
// say takes its line away from here.
const Feature blank([] {
  echo<ActHotUpdateInfoReq, ActHotUpdateInfoRsp>();
  echo<ReformInfoReq, ReformInfoRsp>();
  echo<ResearchListReq, ResearchListRsp>();
  echo<FriendsInfoReq, FriendsInfoRsp>();
  echo<ChapterTaskInfoReq, ChapterTaskInfoRsp>();
  echo<DiyProductionInfoReq, DiyProductionInfoRsp>();
  echo<SystemOptionInfoReq, SystemOptionInfoRsp>();
  echo<RefugeeListReq, RefugeeListRsp>();
  echo<ActGiftListReq, ActGiftListRsp>();
  echo<ActStateListReq, ActStateListRsp>();
  echo<FashionInfoReq, FashionInfoRsp>();
  echo<OfficeInfoReq, OfficeInfoRsp>();
  echo<CrystalInfoReq, CrystalInfoRsp>();
  echo<EneCardInfoReq, EneCardInfoRsp>();
  echo<CityCapitalActOpenReq, CityCapitalActOpenRsp>();
  echo<TaskInfoReq, TaskInfoRsp>();
  echo<PlayerChatBoxInfoReq, PlayerChatBoxInfoRsp>();

  echo<CorpsInfoReq, CorpsInfoRsp>();
  echo<CorpsApplyListReq, CorpsApplyListRsp>();
  echo<TaskCheckCompleteReq, TaskCheckCompleteRsp>();
});

}  // namespace server
