/*
 * Holds the player's record and keeps it in step with the server. setRoleData fills it at login
 * without announcing single attributes; afterwards notifyPropertyChange takes the pushed changes
 * and sends each known number through change, which raises events before and after the new value
 * is written. Gains are noted along the way, and a rise in power during a fight is held back until
 * the result window closes. Attributes are recognised by their address inside the record, so a
 * copy of a value would match nothing.
 */
#include "kite/manager/role/role_manager.h"

#include "engine/log.h"
#include "kite/core/find.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/jump.h"
#include "kite/event/main/main.h"
#include "kite/event/role/role.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/unit_properties.h"
#include "kite/message/commander/fashion.h"
#include "kite/message/role/naming.h"
#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/role.h"

namespace kite {

namespace {

bool isLevel(const Role& role, const std::int64_t& attribute) {
  return &attribute == &role.dengJi || &attribute == &role.SilingDengJi;
}

// These events come before the change, so their listeners still find the old value in the record.
void tellWhatComes(const Role& role, const std::int64_t& attribute, std::int64_t value) {
  using namespace EventName;
  // A value sent again unchanged raises none of the events below. tellWhatCame has no such check
  // and reports it all the same.
  if (attribute == value) return;
  // The event carries the total level to come: at a total of 83, with this part going from 3 to 4,
  // it is 83 - 3 + 4 = 84.
  if (isLevel(role, attribute)) dispatchEvent(ROLE_LEVEL_CHANGE{levelOf(role) - attribute + value});
  if (&attribute == &role.shengWangLv) dispatchEvent(PRESTIGE_LEVEL_CHANGE{value});
  if (&attribute == &role.junXian) dispatchEvent(JUNXIAN_LEVEL_CHANGE{value});
  // Sent only when the money grows, and with the new total, not the gain.
  if (&attribute == &role.jinBi && attribute < value) dispatchEvent(MONEY_AMOUNT_ADD{value});
}

void tellWhatCame(const Role& role, const std::int64_t& attribute) {
  using namespace EventName;
  if (isLevel(role, attribute)) dispatchEvent(MAIN_ROLELEVEL_CHANGE{levelOf(role)});
  if (&attribute == &role.shengWang) dispatchEvent(PRESTIGE_EXP_CHANGE{attribute});
  if (&attribute == &role.fanRongMax) dispatchEvent(FRD_MAX_CHANGE{attribute});
  if (&attribute == &role.fanRongLv) dispatchEvent(FRD_ACTIVE_LEVEL{attribute});
  if (&attribute == &role.jinBi) dispatchEvent(MONEY_AMOUNT_CHANGE{attribute});
  if (&attribute == &role.vip) dispatchEvent(VIP_LEVEL_CHANGE{attribute});
  if (&attribute == &role.junTuanId) dispatchEvent(TEAM_CHANGE{});
  if (&attribute == &role.shiQi) dispatchEvent(ROLE_MORALE_CHANGE{attribute});
}

}  // namespace

const Role& role() { return the<RoleManager>().getRoleData(); }

void RoleManager::registerAll() {
  on<PlayerLoginRes>(&RoleManager::setRoleData);
  on<PlayerAttrNotify>(&RoleManager::notifyPropertyChange);
  on<NamingRsp>(set(_session->role.jueSeMing, &NamingRsp::name));
  on<TimeTriggerNotify>(&RoleManager::onTimeTriggerNotify);
  askAt(When::Midnight, PowerTopPlayerIdsReq{});
  askAt(When::Entry, OfflineDataPaybackInfoReq{});

  on<EventName::JUMP_CHECK>(&RoleManager::checkJump);
  on<EventName::CLOSE_FIGHT_RESULT>([this] {
    // Set only if the power changed while a fight was pending, so a fight without such a change
    // shows nothing.
    if (_session->powerBeforeFight) showPowerChange(getPower());
  });

  on<DailyRechargeNotify>(set(_session->dailyCharge, &DailyRechargeNotify::ttlNum));
  on<PlayerInstrNotify>(set(_session->isInstr, &PlayerInstrNotify::isInstr));
  on<CorpsLeaderNotify>(set(_session->isLeader, &CorpsLeaderNotify::isLeader));
  on<BackPlayerStateNotify>(set(_session->isBackPlayer, &BackPlayerStateNotify::isBackPlayer));
  on<RealNameCertifyRsp>(set(_session->realNameFlag, &RealNameCertifyRsp::type));
  on<PlayerEnterMainRsp>(set(_session->platformId, &PlayerEnterMainRsp::platformId));
  on<DonateChangeNotify>([this](auto& push) {
    // The push carries the new total, so the gain is the difference: 620 after 500 notes 120. The
    // old total must be read before the next line replaces it.
    noteReceived({GameDef::ITEM_JUNTUAN_GONGXIAN, push.donate - _kept->personalContribute});
    _kept->personalContribute = push.donate;
  });
  on<EvaluateGameStateRsp>(set(_kept->evaluateState, &EvaluateGameStateRsp::state));
  on<PowerTopPlayerIdsRsp>(set(_kept->powerTopIds, &PowerTopPlayerIdsRsp::powerTopIds));
  on<CommonParmNotify>([this](auto& parameters) {
    // Merged key by key, so parameters that the message does not mention keep their values.
    for (const auto& [key, value] : parameters.infoList) _session->commonParm[key] = value;
  });
  on<TopPlayerInfoRsp>([this](auto& answer) {
    for (const auto& first : answer.infoList) _session->rankFirst[first.rankType] = first;
  });
  on<TopPlayerInfoNotify>(
      [this](auto& notify) { _session->rankFirst[notify.info.rankType] = notify.info; });
  on<OfflineDataPaybackInfoRsp>([this](auto& answer) {
    _kept->offlinePayback = answer.paybackList;
    // An empty answer raises no notice, but it does not remove one already stored either.
    if (!answer.paybackList.empty()) storeKonaInfo(Notice::KONA_RUIN_PAY_BACK, answer.paybackList);
  });
  on<PlayerChatBoxInfoRsp>([this](auto& answer) {
    const auto used = std::find_if(answer.boxList.begin(), answer.boxList.end(),
                                   [](auto& box) { return box.amount == 2; });
    // An amount of 2 marks the box in use. If no box has it, the former choice stays.
    if (used != answer.boxList.end()) _kept->chatBoxId = used->id;
  });
  the<UnitProperties>().add([this](PropertySum& sum) { addRank(sum, _session->role); });
  on<CheatNotify>(&RoleManager::onCheatNotify);
  on<CheatScriptNotify>([] { engine::logLine("A script from the server was not run"); });
}

void RoleManager::setRoleId(std::int64_t roleId) {
  Game::current().setRoleId(roleId);
  // The id is set in both places before the event, so that listeners can already read it.
  _session->roleId = roleId;
  dispatchEvent(EventName::ROLE_ID_INIT{});
}

void RoleManager::setRoleData(PlayerLoginRes& record) {
  _session->awaitsRecord = false;
  // Starts from an empty record, so that an attribute missing from the message does not keep the
  // value of an earlier login.
  Role& role = _session->role = {};
  for (const auto& [name, value] : record.playerData.numbers) {
    if (auto* attribute = numberOf(role, name)) *attribute = value;
  }
  for (const auto& [name, value] : record.playerData.texts) {
    if (auto* attribute = textOf(role, name)) *attribute = value;
  }
  // Gives change a true level to compare with. Otherwise the first push of fanRong could announce
  // a new level that is none.
  _session->prosperityLv = prosperityLevel(role.fanRong, role.fanRongLv);
  _session->dailyCharge = record.dailyRecharge;
  _session->isInstr = record.isInstr;
  _session->isLeader = record.isLeader;
  _session->realNameFlag = record.realNameFlag;
  setConqueror(record.conquerorName, record.conquerorSecs);
  setCmdCenterRewardId(record.zhzxRewardId);
  _kept->powerTopIds = record.powerTopIds;
  _kept->personalContribute = record.donate;
  _kept->evaluateState = record.evaluateState;
}

void RoleManager::notifyPropertyChange(PlayerAttrNotify& change_) {
  // Before the login record there is nothing to compare with, and the whole amount of a resource
  // would be noted as a gain.
  if (_session->awaitsRecord) return;
  Role& role = _session->role;
  bool resources = false;
  // Both are read before the loop, which may overwrite them in any order.
  const auto levelBefore = getLevel(), experienceBefore = role.jingYan;
  for (const auto& [id, value] : change_.attrList) {
    auto* attribute = numberOf(role, attributeName(id));
    if (!attribute) continue;
    // Noted before change, while the old value is still there to subtract. Experience is left out
    // because a plain difference is wrong across a level; it is worked out after the loop.
    for (const auto& resource : resourceItems)
      if (attribute == &(role.*resource.attribute) && attribute != &role.jingYan)
        noteReceived({resource.itemId, value - *attribute});
    change(*attribute, value);
    const auto base = {&role.tie, &role.you, &role.tong, &role.gui, &role.baoShi};
    // Only remembered here, so that several resources in one message lead to a single event after
    // the loop.
    resources |= std::find(base.begin(), base.end(), attribute) != base.end();
  }
  // Experience starts anew with each level.
  auto experience = role.jingYan - experienceBefore;
  // Adds what each finished level required. From level 10 with 900 of 1000 to level 11 with 50,
  // the difference is -850, and adding 1000 gives the 150 really gained.
  for (auto level = levelBefore; level < getLevel(); ++level)
    experience += upLevelCfg(level).jingYan;
  noteReceived({GameDef::ITEM_EXPERIENCE, experience});
  if (resources) dispatchEvent(EventName::BASE_RESOURCE_CHANGE{});
  for (const auto& [id, value] : change_.attrStrList) {
    // Texts are written directly, so their changes raise no event here.
    if (auto* attribute = textOf(role, attributeName(id))) *attribute = value;
  }
}

// The attribute must be a reference into the session's record, because its address decides which
// events and extra steps apply.
void RoleManager::change(std::int64_t& attribute, std::int64_t value) {
  const Role& role = _session->role;
  // Worked out now, since the old id is gone after the assignment. A switch from one corps to
  // another does not count as joining.
  const bool joinsCorps = &attribute == &role.junTuanId && attribute == 0 && value != 0;
  tellWhatComes(role, attribute, value);
  if (&attribute == &role.zhanDouLi && isOpen<World>()) {
    // What a fight brings is known before it is shown, and must not be given away.
    EventName::FIGHT_PENDING fight;
    // Listeners answer by setting isPending in this event.
    dispatchEvent(fight);
    // Shown before the assignment below, so that getPower can still supply the old power. While a
    // fight is pending only the first old value is kept: 5000 to 5200 to 5300 is later shown as
    // 5000 to 5300.
    if (!fight.isPending)
      showPowerChange(value);
    else if (!_session->powerBeforeFight)
      _session->powerBeforeFight = attribute;
  }
  if (&attribute == &role.fanRong) {
    const auto level = prosperityLevel(value, role.fanRongLv);
    // The exchange stores the new level in any case, and the event follows only if it differs from
    // the old one.
    if (std::exchange(_session->prosperityLv, level) != level)
      dispatchEvent(EventName::FRD_CHANGE_LEVEL{level});
  }
  attribute = value;
  tellWhatCame(role, attribute);
  // Comes last, so that whatever runs on joining finds the new corps in the record.
  if (joinsCorps) Game::current().reached(When::CorpsJoined);
}

void RoleManager::showPowerChange(std::int64_t now) {
  // Takes the held-back power and clears it in one step, so the same change is not shown again
  // when a later result window closes.
  const auto before = std::exchange(_session->powerBeforeFight, {}).value_or(getPower());
  the<TipsWordManager>().showPowerUp(before, now);
}

void RoleManager::storeKonaInfo(Notice id, std::vector<KeyInt64> value) {
  _kept->notices[id] = std::move(value);
  dispatchEvent(EventName::UPDATE_KONA_ICON{});
}

void RoleManager::removeKonaInfo(Notice id) {
  // The icon is updated only if there was a notice to remove.
  if (_kept->notices.erase(id) > 0) dispatchEvent(EventName::UPDATE_KONA_ICON{});
}

// No message confirms it.
void RoleManager::reqReceiveOfflinePayback() {
  if (request(GetOfflinePaybackReq{})) removeKonaInfo(Notice::KONA_RUIN_PAY_BACK);
}

void RoleManager::onTimeTriggerNotify(TimeTriggerNotify& trigger) {
  // Triggers for other hours are ignored. At hour 0 the daily recharge starts anew and the
  // requests registered for midnight become due.
  if (trigger.hours != 0) return;
  _session->dailyCharge = 0;
  Game::current().reached(When::Midnight);
}

void RoleManager::checkJump(EventName::JUMP_CHECK& check) {
  if (getLevel() < check.jump.level) {
    showTip("common_needLevel", check.jump.level);
  } else if (check.jump.corps && !isInGroup()) {
    showTip("common_needCorps");
  } else {
    return;
  }
  // The refusal goes back to the sender through the event. Level is tested before corps, so a
  // player lacking both sees one tip.
  check.refused = true;
}

void RoleManager::onCheatNotify(CheatNotify& cheat) {
  constexpr int console = 2;
  if (cheat.type != console) return;
  auto& modules = the<ModuleManager>();
  cheat.switch_ == 0 ? modules.close("CheatMod") : modules.open("CheatMod");
}

std::int64_t RoleManager::getProperty(std::string_view attrName) const {
  // An unknown name gives 0, which the caller cannot tell from an attribute that is really 0.
  const auto* attribute = numberOf(_session->role, attrName);
  return attribute ? *attribute : 0;
}

std::int64_t RoleManager::getProperty(std::int32_t id) const {
  return getProperty(attributeName(id));
}

void RoleManager::updateProperty(std::int32_t id, std::int64_t value) {
  // Writes past change: no events, no noted gain and no power display. An unknown id is ignored.
  if (auto* attribute = numberOf(_session->role, attributeName(id))) *attribute = value;
}

void RoleManager::updateProperty(std::int32_t id, std::string text) {
  if (auto* attribute = textOf(_session->role, attributeName(id))) *attribute = std::move(text);
}

std::int64_t RoleManager::getLevel(Breakthroughs counted) const {
  return counted == Breakthroughs::With ? levelOf(_session->role) : _session->role.dengJi;
}

const std::string& RoleManager::getRoleName() const {
  const auto& name = _session->role.jueSeMing;
  // Falls back to the separately kept name while the record has none.
  return name.empty() ? _kept->roleName : name;
}

std::string RoleManager::getGenderName() const {
  return getLang(role().xingBie == 0 ? "common_10058" : "common_10059");
}

std::int64_t RoleManager::getCommonParm(std::int32_t key) const {
  const auto found = _session->commonParm.find(key);
  return found == _session->commonParm.end() ? 0 : found->second;
}

const TopPlayer* RoleManager::getRankFirstInfo(std::int32_t rankType) const {
  return findIn(_session->rankFirst, rankType);
}

int RoleManager::getGamePlatFromId() const {
  const auto others = {108, 109, 112};
  return !isvorqa16() &&
         std::find(others.begin(), others.end(), _session->platformId) == others.end();
}

void RoleManager::setConqueror(std::string name, std::int64_t until) {
  _session->conquerorName = std::move(name);
  _session->conquerorSecs = until;
}

const ShuXingBiaoCfg* RoleManager::getPropertyCfgById(std::int32_t id) {
  return config<ShuXingBiaoCfg>().find(id);
}

const JunXianCfg* RoleManager::getJunXianCfg(std::int64_t level) {
  return config<JunXianCfg>().find(std::int32_t(level));
}

std::int32_t RoleManager::getMaxGradeLv() {
  // Takes the id of the last row as the highest grade, which holds only while the table is ordered
  // by id. An empty table gives 0.
  const auto* highest = config<JunXianCfg>().last();
  return highest ? highest->id : 0;
}

const ShengJiCfg& RoleManager::getRoleUpLevelCfg() const { return upLevelCfg(getLevel()); }

const ManagerRow<RoleManager> roleManagerRow{Hears::First};

}  // namespace kite
