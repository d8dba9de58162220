/*
 * Holds what the server tells of the warlord war and answers other code from it, by direct calls
 * or by filling in events such as WARLORD_FACTS. Notices write into two stores: _session for
 * rankings, targets and warnings given, _kept for the player's base and the summary, stamped with
 * their season. A change of state goes through followState, which empties both when the season
 * number differs. A notice about the base starts or stops the countdown to knockout, and both
 * paths announce that troop limits may have changed.
 */
#include "kite/manager/war/kf_warlord_manager.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "kite/core/clock.h"
#include "kite/core/find.h"
#include "kite/event/bag/bag.h"
#include "kite/event/city/city.h"
#include "kite/event/war/event_state.h"
#include "kite/event/war/warlord.h"
#include "kite/event/world/scene.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/bag/bag.h"

namespace kite {
namespace {

constexpr auto ruinTimer = "KfWarlordManager:notifySelfInfo";

// The news that everybody in the war hears: text and seconds, by type. It names a player and, for
// some, a number.
void showNews(const KfzShowTipNotify& news) {
  constexpr std::pair<const char*, double> texts[] = {
      {"kf_warlord_69", 5}, {"kf_warlord_70", 5}, {"kf_warlord_74", 3}, {"kf_warlord_75", 3},
      {"kf_warlord_76", 3}, {"kf_warlord_77", 3}, {"kf_warlord_78", 3}};
  // Types count from 1, so type 3 takes the third row, kf_warlord_74 for 3 seconds. Types outside
  // the table show nothing.
  if (news.type < 1 || news.type > std::ssize(texts)) return;
  const auto& [key, seconds] = texts[news.type - 1];
  const auto value = [&](std::size_t i) {
    // A missing string becomes empty, and atof turns that into 0, so news with only a name can
    // still be shown.
    return i < news.strList.size() ? subColorStr(news.strList[i]) : "";
  };
  the<TipsWordManager>().showKeyWithTime(key, seconds, value(0),
                                         formatNumber(std::atof(value(1).c_str())));
}

const KuaFuChatRow chatRow{CrossServerMap, [] { return KfWarlordManager::isWarlordOpen(); }};
const ManagerRow<KfWarlordManager> kfWarlordManagerRow;

}  // namespace

void KfWarlordManager::registerAll() {
  // EventState has stored the notice before it sends this, so getActState in followState reads the
  // new one.
  on<EventName::EVENT_STATE_CHANGED>([this](auto& change) {
    if (change.id == KfzEvent::Warlord) followState();
  });
  on<KfzShowTipNotify>(showNews);
  on<WarlordSelfInfoNotify>(&KfWarlordManager::onSelfInfo);
  on<WarlordInfoNotify>(keep(_kept->summary));
  on<WarlordPunishNotify>([this](auto& notice) { _session->isPunished = notice.state == 1; });
  // The player's score or resources have changed. Of a longer ranking only the own row follows, so
  // that its reader keeps their place.
  on<WarlordDrawNumNotify>(set(_session->rewards, &WarlordDrawNumNotify::num), [this] {
    for (const auto& [type, list] : _session->ranks) request(WarlordRankReq{type, list.page()});
  });
  on<WarlordScoreTargetRsp>([this](auto& answer) {
    _session->claimed = {answer.rewardList.begin(), answer.rewardList.end()};
    _session->score = answer.score;
    _session->robbed = answer.score1;
  });
  on<WarlordScoreRewardRsp>([this](auto& answer) { _session->claimed.insert(answer.index); },
                            received());
  on<BagUseItemRsp>([](auto& used) {  // the bag tells of everything that is used from it
    if (used.itemId == GameDef::ITEM_WARLORD_PROTECT && used.result == 1 && !isOpen<BagMod>())
      showTip("bag_used_success");
  });
  on<EventName::WARLORD_FACTS>([this](auto& asked) { asked = facts(); });
  on<EventName::MAP_WAR_TROOPS>([this](auto& asked) { limitTroops(asked); });
  on<EventName::WARLORD_MOVE_BASE>(
      [this](auto& agreed) { reqWarlordSkilUse(WarlordRelocation, agreed.pos); });
  registerRanks();
}

void KfWarlordManager::registerRanks() {
  on<WarlordRankRsp>([this](auto& answer) {
    // A ranking that comes too late for its window would be out of date when the next one opens.
    if (isOpen<KfWarlordMod>())
      _session->ranks[answer.rankType].onPage(answer.page, std::move(answer.rankList));
    _session->ownRanks[answer.rankType] = std::move(answer.selfRank);
  });
  on<WarlordIsTopTenRsp>(ifStillWanted([](auto& found) {
    the<WorldManager>().showTile(KUAF_SCENE, found.pos);
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER});
  }));
}

// Whatever belongs to an earlier war goes when the next one is announced.
void KfWarlordManager::followState() {
  const auto& war = getActState();
  // The exchange stamps the new number while it compares, so later notices of the same season
  // leave the data alone.
  if (std::exchange(_kept->season, war.num) != war.num) {
    *_session = {};
    *_kept = {.season = war.num};
    // The timer has to go with the record: warnOfKnockout reads _kept->own without testing it, and
    // the reset has just emptied it.
    removeCaller(ruinTimer);
  }
  if (war.state == WarlordResults) _session->isPunished = false;
  // Sent on every change of state, since limitTroops adjusts the capacity only while the war is
  // being fought.
  dispatchEvent(EventName::TROOP_LIMITS_CHANGE{});
}

void KfWarlordManager::onSelfInfo(WarlordSelfInfoNotify& own) {
  _kept->own = own;
  // Each notice may start another countdown, which must be able to warn at seconds that the last
  // one has used up.
  _session->warned.clear();
  own.outTime.sent != 0 ? addCaller(
                              ruinTimer, [this] { warnOfKnockout(); }, 0, 1, 0)
                        : removeCaller(ruinTimer);
  dispatchEvent(EventName::TROOP_LIMITS_CHANGE{});
}

void KfWarlordManager::warnOfKnockout() {
  // Rounding up makes 9.2 seconds count as 10, and zero comes only when the time has run out.
  const auto left = std::int64_t(std::ceil(_kept->own->outTime.left()));
  // There is no return here, so an alarm set at 0 can still sound on the last tick.
  if (left <= 0) removeCaller(ruinTimer);
  const auto alarms = settingsOf<JunFaFenZhengCfg>().knockout_alarm;
  // Several ticks can fall into the same rounded second, and the insert succeeds for the first
  // alone. It runs only for seconds in the list, so `warned` holds nothing but alarms.
  if (std::ranges::count(alarms, left) > 0 && _session->warned.insert(left).second)
    showTip("kf_warlord_43", left);
}

bool KfWarlordManager::canJoin() {
  return canJoinWarlord(getActState().state, double(getActState().startTime), getServerTime());
}

bool KfWarlordManager::hasJoinWarlord() const {
  // Asked before the base, so once the results are out even a player with a base gets false.
  if (getActState().state == WarlordResults) {
    showTip("kf_warlord_55");
    return false;
  }
  if (the<WorldManager>().hasBaseOn(KUAF_SCENE)) return true;
  // Accepting the offer only opens the map. The result stays false, so a caller has to ask again
  // after the player has joined.
  if (canJoin()) {
    ask({.name = "KfWarlordManager:hasJoinWarlord", .text = getLang("kf_warlord_50"), .yes = [] {
           open(KuafCityWarMapMod{});
         }});
  } else {
    showTip("kf_warlord_51");
  }
  return false;
}

bool KfWarlordManager::checkWarlordOpenDay() {
  if (!crossServerWars.check()) return false;
  const bool isOn = getActState().state > WarlordAnnounced;
  if (!isOn) showTip("cityBattle_1131");
  return isOn;
}

const KfWarlordManager::Ranks* KfWarlordManager::getRankInfoByType(WarlordRank type) const {
  const auto found = _session->ranks.find(std::int32_t(type));
  // An entry whose page is still 0 counts as none, which makes reqWarlordRank ask for page 1.
  return found == _session->ranks.end() || found->second.page() == 0 ? nullptr : &found->second;
}

const RankData* KfWarlordManager::getSelfRankByType(WarlordRank type) const {
  return findIn(_session->ownRanks, std::int32_t(type));
}

void KfWarlordManager::reqWarlordRank(WarlordRank type) {
  const auto* held = getRankInfoByType(type);
  request(WarlordRankReq{std::int32_t(type), held ? held->nextPage() : 1});
}

EventName::WARLORD_FACTS KfWarlordManager::facts() const {
  const auto& war = getActState();
  const auto settings = settingsOf<JunFaFenZhengCfg>();
  const auto start = calendar(double(war.subTime1));
  // The start is packed as hour and minute: 19:30 becomes 1930. hasJoined is a call and not a
  // value, because hasJoinWarlord may show a tip or a question, which must wait until somebody
  // asks.
  EventName::WARLORD_FACTS facts{.state = war.state,
                                 .hasJoined = [this] { return hasJoinWarlord(); },
                                 .startTime = start.hour * 100 + start.min,
                                 .movePrices = settings.qiancheng,
                                 .rescueLimit = settings.other_recovery,
                                 .marchFactor = settings.yidongsudu,
                                 .rescueFactor = settings.jiuyuansudu};
  if (const auto& own = getSelfInfo()) {
    facts.hasRecord = true;
    facts.isOut = own->outState == 1;
    facts.protectedFor = own->buffTime.left();
    facts.movesMade = own->skill2;
  }
  return facts;
}

void KfWarlordManager::limitTroops(EventName::MAP_WAR_TROOPS& asked) const {
  if (!isInWarlordAct(asked.mapId)) return;
  const auto& defence = the<ArmoryManager>().getKfDefenceInfo();
  // One that grows makes do with what stays at home.
  if (defence.growth != GrowsWithArmy) asked.setAside = defence.unitList;
  const auto& own = getSelfInfo();
  // The maximum must be above zero: a blank record, as a player without a base has, leaves the
  // capacity as it was.
  if (getActState().state == WarlordFighting && own && own->fanRongMax > 0)
    asked.capacity = warlordCapacity(asked.capacity, own->fanRong, own->fanRongMax);
}

}  // namespace kite
