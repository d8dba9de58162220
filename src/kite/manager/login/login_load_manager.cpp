/*
 * Fetches what the game needs at login. beginLoad gathers a list of requests, with the entry into
 * the main screen as the last, and a timer sends them one after another. Answers are matched by
 * opcode against the same list, which moves the progress from 99 to 100. The answer to the entry
 * ends the load; if the load takes a minute, the connection is given up.
 */
#include "kite/manager/login/login_load_manager.h"

#include "kite/event/event_name.h"
#include "kite/event/login/login.h"
#include "kite/kit/platform.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/login/res_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/corps/corps.h"
#include "kite/message/service/task.h"
#include "kite/message/ship/battle_ship.h"
#include "kite/rule/common.h"
#include "kite/rule/role/role.h"

namespace kite {
namespace {

constexpr double betweenItems = 0.03;
constexpr double longestLoad = 60;  // an answer may have been lost

// Only opcodes go into the merged message, so a request that needs values in its fields can't be
// listed in information().
MessageMergeReq mergedRequest() {
  MessageMergeReq merged;
  for (const auto name : LoginLoadManager::information())
    merged.opcodeList.push_back(opcodeOf(name));
  return merged;
}

}  // namespace

std::span<const std::string_view> LoginLoadManager::information() {
  // static, because the returned span only points into the array.
  static constexpr std::string_view all[] = {
      "ActHotUpdateInfoReq",
      "ChapterListReq",
      "BagInfoReq",
      "ProducerInfoReq",
      "ReformInfoReq",
      "WeaponInfoReq",
      "WeaponPowerListReq",
      "ResearchListReq",
      "ChipSkillInfoReq",
      "PlayerBuffInfoReq",
      "FriendsInfoReq",
      "ChapterTaskInfoReq",
      "ChatServerInfoReq",
      "DiyProductionInfoReq",
      "ShipInfoReq",
      "SystemOptionInfoReq",
      "RefugeeListReq",
      "ActGiftListReq",
      "ActStateListReq",
      "OpenDaysReq",
      "CircleServerInfoReq",
      "CmderEquipBagReq",
      "CmderEquipCollectReq",
      "FashionInfoReq",
      "OfficeInfoReq",
      "CrystalInfoReq",
      "EneCardInfoReq",
      "CityCapitalActOpenReq",
      "ShipFleetWarShipQueueReq",
      "AskAnswerInfoReq",
      "TaskInfoReq",
      "PlayerChatBoxInfoReq",
  };
  return all;
}

void LoginLoadManager::registerAll() {
  on<EventName::NET_RECEIVED>([this](auto& received) { onAnswer(received.opcode); });
}

void LoginLoadManager::beginLoad() {
  constexpr std::int64_t firstWithoutPreload = 5;
  // Has to come before the items are added, as they go behind whatever the list still holds.
  stop();
  if (the<RoleManager>().getLevel() < firstWithoutPreload) the<ResManager>().beginLoadAudio();
  if (the<RoleManager>().isInGroup()) {
    addLoadItem<CorpsInfoRsp>(CorpsInfoReq{});
    addLoadItem<CorpsApplyListRsp>(CorpsApplyListReq{});
  }
  addLoadItem<MessageMergeRsp>(mergedRequest());
  addLoadItem<TaskCheckCompleteRsp>(TaskCheckCompleteReq{std::int32_t(commonCfg("zhixiankaiqi"))});
  addLoadItem<ShipFleetInfoRsp>(ShipFleetInfoReq{});
  if (isIos()) addLoadItem<PayIdentifiersRsp>(PayIdentifiersReq{});
  // Must stay last, because its answer stands for the full list and ends the load.
  _loadList->push_back(
      {opcodeOf<PlayerEnterMainRsp>(), [] { the<LoginManager>().reqEnterMain(); }});
  // n counts from 1, so the first call sends entry 0. No request waits for the answer to the one
  // before it.
  addCaller(
      "LoadItem", [this](double, int n) { (*_loadList)[std::size_t(n - 1)].request(); },
      int(_loadList->size()), betweenItems);
  addCaller(
      "longestLoad", [] { the<LoginManager>().loseConnection(NetError::NoLogin); }, 1, longestLoad);
}

void LoginLoadManager::onAnswer(std::uint32_t opcode) {
  const auto item = std::find_if(_loadList->begin(), _loadList->end(),
                                 [&](auto& each) { return each.answer == opcode; });
  if (item == _loadList->end()) return;
  // Goes by the place in the list, not by the number of answers: the second of four gives 99.5,
  // the last 100.
  const double part = double(item - _loadList->begin() + 1) / double(_loadList->size());
  dispatchEvent(EventName::LOGIN_UPDATE_PERCENT{getLang("login_loading"), 99 + part});
  if (opcode == opcodeOf<PlayerEnterMainRsp>()) stop();
}

const ManagerRow<LoginLoadManager> loginLoadManagerRow{Hears::Late};

}  // namespace kite
