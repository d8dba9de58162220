#ifdef KITE_CHECKED  // not in the builds that players get
#include "kite/message/service/cheat.h"

#include <sstream>

#include "kite/config/bag/recharge.h"
#include "kite/config/build/build.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/prosperity.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/commander/breakthroughs.h"
#include "server/officer/officers.h"
#include "server/service/vip.h"

namespace server {

// The developer console: addItem and delItem ITEM COUNT, setLevel LEVEL, setBuildLevel BUILDING
// LEVEL, completeChain CHAIN (of breakthrough tasks), chongZhi PRICE (gold as if it were paid),
// setOfficerLevel OFFICER LEVEL, addMerit COUNT (for the officer who is breaking through),
// setFanRong VALUE (prosperity, as after a raid).
const Feature cheat([] {
  answer<CheatReq>([](Player& p, auto& m) {
    std::istringstream words(m.content);
    std::string command;
    std::int32_t first = 0, second = 0;
    words >> command >> first >> second;
    if (command == "addItem" && second > 0) {
      give(p, first, second);
    } else if (command == "delItem") {
      take(p, first, second);
    } else if (command == "addMerit" && first > 0) {
      p.get<Officers>().merit.value += first;
    } else if (command == "setOfficerLevel" && second > 0) {
      p.push(GeneralUpgradeRsp{first, p.get<Officers>().serving.at(first).lv = second});
    } else if (command == "setLevel" && first > 0) {
      p.role.dengJi = first;
    } else if (command == "setFanRong" && first >= 0) {
      setProsperity(p.role, first, p.role.fanRongLv);
    } else if (command == "setBuildLevel" && second >= 0) {
      const auto* place = config<JianZhuCfg>().find(first);
      if (!place) refuse(Code::Impossible);
      auto& building = p.get<Base>().buildings[first];
      if (building.id == 0) building = {.id = first, .type = place->type};
      building.lv = second;
      showBuilding(p, first);
    } else if (command == "completeChain" && first >= 1 && first <= chains) {
      p.get<Breakthroughs>().tasks[first] = 0;
      p.push(CommandTuPoTaskListRsp{.taskList = {{first, 1}}, .activityList = {{first, 1}}});
    } else if (const auto* offer = config<ChongZhiCfg>().find(first);
               command == "chongZhi" && offer) {
      give(p, GameDef::ITEM_GOLD, offer->jinBi);
      gainVipExperience(p, offer->jinBi);
      p.role.chongZhi += offer->id * 100;
      p.push(ChargeCompleteNotify{offer->id * 100});
    } else {
      refuse(Code::Impossible);
    }
  });
});

}  // namespace server
#endif
