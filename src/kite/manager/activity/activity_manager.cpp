/*
 * Holds what the server has told about activities in this session and raises events when it
 * changes. registerAll ties each message to its handler: lists and single states end in store() or
 * end(), details are kept whole, and claims and draws alter the stored icon and detail in place.
 * Screens read through the getters, whose pointers lead into the session's maps and must not be
 * kept after an entry goes, or through stateOf(), which copies. The marks for seen activities live
 * in the session too, but are also written to the device's storage.
 */
#include "kite/manager/activity/activity_manager.h"

#include "engine/storage.h"
#include "kite/core/find.h"
#include "kite/data/serialize.h"
#include "kite/event/activity/activity.h"
#include "kite/event/activity/special.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/event/officer/officer.h"
#include "kite/game/open_requests.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/claim_answer.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/login/login_reports.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/campaign/chapter.h"
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/draw_counters.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/activity/recharge/ids.h"
#include "kite/rule/activity/tables.h"
#include "kite/rule/officer/officer.h"

namespace kite {
namespace {

using namespace GameDef;

// These have ways of their own on the main screen.
bool staysOutOfMenus(std::int32_t id) {
  return id == YYHD_OPENING_PACKS || id == YYHD_WEEK_CARDS || id == YYHD_GROWUP_ID ||
         id == YYHD_FIRST_CHARGE_ID;
}

// As in mails. There the short name on a tab can be too little.
const NameTable activityNames(NameOrder::Strongholds, [](std::int32_t id, NameColumn) {
  if (!activity::findActivity(id)) return std::string();
  const auto fullName = "act" + std::to_string(id) + "_mail";
  const activity::ActivityState state{.icon = {.id = id}};
  // The full name is used only if the texts have one; otherwise the state's own key serves.
  return getLang(findLang(fullName).empty() ? state.nameKey() : fullName);
});

std::string clickMapKey() {
  // Server and role are part of the key, so several roles on one device keep separate marks.
  return the<LoginManager>().getCurServer().server +
         std::to_string(the<RoleManager>().getRoleId()) + "huodongList";
}

}  // namespace

void ActivityManager::registerAll() {
  on<ActStateListRsp>([this](auto& list) {
    onList(list);
    // Added after onList, so that followPlay finds the new icons.
    addCaller("play", [this] { followPlay(); }, 0, 1);
  });
  on<ActStateNotify>([this](auto& push) { onState(push.info); });
  // This push is answered by asking for the whole list again.
  on<ActStateListNotify>([this] { reqActStateListReq(); });
  on<ActInfoRsp>([this](auto& detail) { onDetail(detail); });
  on<ActRewardDrawRsp>([this](auto& claim) { onClaim(claim); });
  on<ActLotteryRsp>([this](auto& draw) { onDraw(draw); });
  on<ActTopRankRsp>([this](auto& ranking) { _session->rankings[ranking.id] = ranking; });
  const auto keepRecords = [this](auto& all) { _session->drawRecords[all.id] = all.infoList; };
  on<ActDrawDetailRsp>(keepRecords);
  on<ActDrawDetailNotify>(keepRecords);
  // The handler does not learn which request was refused, so the counters of all pools are told.
  on<EventName::REQUEST_REFUSED>([this] {
    for (auto& [id, pools] : _session->freeDraws)
      for (auto& [pool, free] : pools) free.refused();
  });
  askAt(When::Midnight, ActStateListReq{});

  on<ActHotUpdateNotify>([] { request(ActHotUpdateInfoReq{}); });
  on<ActHotUpdateInfoRsp>([this](auto& update) {
    bool replaced = false;
    // With |= the call is made for each table, even after one has been replaced; || would stop at
    // the first.
    for (const auto& [name, content] : update.infoList)
      replaced |= activity::replaceTable(name, content);
    if (!replaced) return;
    ++_tableUpdates;
    dispatchEvent(EventName::ACTIVITY_TABLES_REPLACED{});
  });
}

void ActivityManager::followPlay() {
  std::set<std::int32_t> over;
  for (const auto& [id, icon] : _session->icons)
    if (!whyClosed(id).empty()) over.insert(id);
  // The new set is stored and the old one compared, so the event comes once when an activity
  // passes its end. If its time is extended it leaves the set and can be announced again.
  const auto before = std::exchange(_session->playOver, over);
  for (const auto id : over)
    if (!before.contains(id)) dispatchEvent(EventName::ACTIVITY_PLAY_OVER{id});
}

void ActivityManager::onList(const ActStateListRsp& list) {
  // Read before anything ends, because end() changes the marks and saves them.
  readStored(the<engine::Storage>().text(clickMapKey()), _session->clicks);
  std::set<std::int32_t> named;
  for (const auto& info : list.infoList) named.insert(info.id);
  // Collected first, since end() erases from the map that the loop walks through. Ids without a
  // row in the table are left alone.
  Ids ended;
  for (const auto& [id, icon] : _session->icons)
    if (!named.contains(id) && getActivityCfg(id)) ended.push_back(id);
  for (auto id : ended) end(id);
  // An activity that has ended is new again when it comes back.
  if (std::erase_if(_session->clicks, [&](auto& click) { return !named.contains(click.first); }))
    saveHuodongClickMap();
  for (const auto& info : list.infoList) store(info);
  // Set after the icons are stored: getRewardsNum and countWithRewards use the icon of each listed
  // id without a check.
  _session->listed = std::move(named);
}

void ActivityManager::onState(const ActIconInfo& info) {
  // Any status but 0 is stored, yet only 1 adds the id to those that menus can show.
  info.status == 0 ? end(info.id) : store(info);
  if (info.status == 1) _session->listed.insert(info.id);
  // These three give further attempts in the campaign.
  if (info.id == 12040 || info.id == 12041 || info.id == 12126) request(ChapterCountReq{});
}

void ActivityManager::store(const ActIconInfo& info) {
  constexpr std::int32_t levelGapRecharge = 12198;
  // Has to be asked before the icon is stored, which would make every activity look known.
  const bool isNew = !_session->icons.contains(info.id);
  // A page that is still open shows the ranking of the last run until the next one begins.
  if (isNew) _session->rankings.erase(info.id);
  _session->icons[info.id] = info;
  // Raised after storing, so that listeners find the icon.
  if (isNew) dispatchEvent(EventName::ACTIVITY_BEGUN{info.id});
  // The detail of this activity is fetched with each new state, without waiting for a page to ask.
  if (info.id == levelGapRecharge) reqActInfoReq(info.id);
}

void ActivityManager::end(std::int32_t actId) {
  _session->icons.erase(actId);
  _session->listed.erase(actId);
  _session->freeDraws.erase(actId);
  // stateOf still works with the icon gone, as it fills in one that has just the id.
  if (!stateOf(actId).activity().keepsRecords) _session->details.erase(actId);
  if (_session->clicks.erase(actId)) saveHuodongClickMap();
  // Comes last, so that listeners no longer find the activity.
  dispatchEvent(EventName::ACTIVITY_ENDED{actId});
}

void ActivityManager::onDetail(const ActInfoRsp& detail) {
  _session->details[detail.id] = detail;
  const auto state = stateOf(detail.id);
  const auto* draw = state.activity().draw();
  // Without vouchers only pool 0 is counted; with them pools 0 up to and including `pools`, so 3
  // means four counters. An activity that has no draw skips the loop.
  for (int pool = 0; draw && pool <= (draw->vouchers.empty() ? 0 : draw->pools); ++pool)
    freeDraws(detail.id, pool).counted(int(freeDrawsOf(state, *draw, pool)));
}

void ActivityManager::onClaim(const ActRewardDrawRsp& claim) {
  // The stored state changes before the player is told. Either pointer is null if nothing is
  // stored for the id.
  applyClaim(claim, changeIcon(claim.id), changeDetail(claim.id));
  tellOfClaim(claim);
}

void ActivityManager::onDraw(const ActLotteryRsp& draw) {
  // This answer is no draw of prizes, so it returns before the last draw or a detail is touched.
  if (draw.id == YYHD_REAL_IDCAR) {
    showTip(draw.param1 == 0 ? "activity_1272" : "activity_1273");
    return closeModule<RealIdWaitCheckMod>();
  }
  // Whoever has left before the answer came is told of the prizes at least.
  if (_session->hosts.empty()) {
    showReceived();
  } else if (draw.id != YYHD_ZSYT_PANEL) {
    // The flag stays set until toFlyResourceEffect clears it, so a host has to call that once the
    // result has been shown.
    the<FightManager>().setDrawing(true);
  }
  _session->lastDraw = draw;
  keepNewOfficer(draw);
  if (auto* detail = changeDetail(draw.id)) {
    // The detail is moved out and back to spare a copy. In between the stored one is emptied, so
    // nothing may read it until copyIntoDetail is done.
    activity::ActivityState state{.detail = std::move(*detail)};
    copyIntoDetail(draw, state);
    *detail = std::move(state.detail);
  }
}

const ActIconInfo* ActivityManager::getActIconInfo(std::int32_t actId) const {
  return findIn(_session->icons, actId);
}

const ActInfoRsp* ActivityManager::getActivityDetailInfo(std::int32_t actId) const {
  return findIn(_session->details, actId);
}

const ActTopRankRsp* ActivityManager::getActRankInfo(std::int32_t actId) const {
  return findIn(_session->rankings, actId);
}

// Gives the key of a message, or an empty text while the activity can be played. A `time2` of 0
// means no end; with 1000 it is over from second 1000 on.
std::string ActivityManager::whyClosed(std::int32_t actId) const {
  const auto* icon = getActIconInfo(actId);
  if (!icon) return "common_10054";
  const bool isOver = icon->time2 > 0 && getServerTime() >= double(icon->time2);
  return isOver ? "error_" + std::to_string(Code::ActivityPlayOver) : "";
}

ActIconInfo* ActivityManager::changeIcon(std::int32_t actId) {
  return findIn(_session->icons, actId);
}

ActInfoRsp* ActivityManager::changeDetail(std::int32_t actId) {
  return findIn(_session->details, actId);
}

const ActivityCommonCfg* ActivityManager::getActivityCfg(std::int32_t actId) {
  return config<ActivityCommonCfg>().find(actId);
}

// What is not stored is replaced by a blank with the id, and the last field tells whether the
// detail is real.
activity::ActivityState ActivityManager::stateOf(std::int32_t actId) const {
  const auto* icon = getActIconInfo(actId);
  const auto* detail = getActivityDetailInfo(actId);
  return {icon ? *icon : ActIconInfo{.id = actId}, detail ? *detail : ActInfoRsp{.id = actId},
          detail != nullptr};
}

// The function looks the icon up when it is called, so it follows later changes. It holds `this`
// and must not outlive the manager.
std::function<std::optional<ActIconInfo>(std::int32_t)> ActivityManager::running() const {
  return [this](std::int32_t id) {
    const auto* icon = getActIconInfo(id);
    return icon ? std::optional(*icon) : std::nullopt;
  };
}

ActivityManager::Ids ActivityManager::getActList(std::int32_t actType) const {
  // The set sorts by `paixu` and then by id, so equal places still have a fixed order.
  std::set<std::pair<std::int32_t, std::int32_t>> ordered;
  for (auto id : _session->listed) {
    const auto* row = getActivityCfg(id);
    if (row && row->actType == actType && !staysOutOfMenus(id)) ordered.emplace(row->paixu, id);
  }
  Ids ids;
  for (const auto& [order, id] : ordered) ids.push_back(id);
  return ids;
}

int ActivityManager::getRewardsNum(std::int32_t actType) const {
  std::int64_t sum = 0;
  bool hasNew = false;
  for (auto id : getActList(actType)) {
    sum += getActIconInfo(id)->num;
    hasNew |= isNew(id);
  }
  // For ActCore without rewards, the number is 1 if any activity is new, so that a mark can show
  // even then.
  return sum == 0 && actType == ActCore ? hasNew : fitted<int>(double(sum));
}

int ActivityManager::countWithRewards(std::int32_t actType) const {
  int count = 0;
  for (auto id : getActList(actType)) count += getActIconInfo(id)->num > 0;
  return count;
}

bool ActivityManager::isNew(std::int32_t actId) const {
  const auto* click = findIn(_session->clicks, actId);
  // A missing mark and a mark of 0 both mean not seen yet.
  return !click || *click == 0;
}

void ActivityManager::updateHuodongClickMap(std::int32_t actId) {
  // Only the first visit writes to storage and raises the event.
  if (!isNew(actId)) return;
  _session->clicks[actId] = 1;
  saveHuodongClickMap();
  dispatchEvent(EventName::CHECK_CORE_ACT_RED_POINT{});
}

void ActivityManager::saveHuodongClickMap() {
  the<engine::Storage>().setText(clickMapKey(), storedText(_session->clicks));
}

bool ActivityManager::reqActRewardDrawReq(std::int32_t actId, std::int32_t index,
                                          std::int32_t subIndex, std::int32_t type,
                                          std::string param1) {
  // Goals can share an index. A purchase names its terms, and its subIndex may be an amount.
  const std::int64_t goal = param1.empty() ? subIndex : 0;
  // The key tells pending claims apart: the index fills the low 32 bits, the activity starts at
  // bit 32 and the goal at bit 48. Activity 1 with index 2 and goal 0 gives 4294967298. Ids must
  // stay below 65536 to keep out of the goal's bits, and the unsigned cast keeps a negative index
  // from filling the upper ones.
  const auto key = goal << 48 | std::int64_t(actId) << 32 | std::uint32_t(index);
  const ActRewardDrawReq claim{actId, index, subIndex, type, std::move(param1)};
  const bool isSent = requestOnce<ActRewardDrawRsp>(claim, key);
  // A sign-in is reported only if the claim was sent, so a suppressed repeat does not count.
  if (isSent && actId == GameDef::ACTIVITY_SIGNIN_ID) reportSignInDay(index);
  return isSent;
}

void ActivityManager::reqActLotteryReq(std::int32_t actId, std::int32_t num, std::int32_t type) {
  request(ActLotteryReq{actId, num, type});
}

std::vector<ActDrawRecord> ActivityManager::getActDrawNotice(std::int32_t actId) const {
  const auto* records = findIn(_session->drawRecords, actId);
  return records ? *records : std::vector<ActDrawRecord>();
}

// The server tells of a new officer before it answers the draw that has won him, so his window is
// open already. It waits until the result has been seen.
void ActivityManager::keepNewOfficer(const ActLotteryRsp& draw) {
  // Without a host there is no result to wait for, so the window stays open.
  if (_session->hosts.empty() || !isOpen<NewCommanderMod>()) return;
  for (const auto& drawn : draw.itemList) {
    const auto* officer = officerOfCard(drawn.itemId);
    if (!officer) continue;
    // The first card that belongs to an officer decides; checkNewOfficer opens the window again
    // for him later.
    closeModule<NewCommanderMod>();
    _session->newOfficer = officer->id;
    return;
  }
}

void ActivityManager::checkNewOfficer() {
  // The id is cleared as it is read, so a second call opens nothing; 0 stands for no officer.
  if (const auto id = std::exchange(_session->newOfficer, 0)) open(NewCommanderMod{id});
}

void ActivityManager::toFlyResourceEffect() {
  // Cleared before the event, so listeners already see the draw as finished.
  the<FightManager>().setDrawing(false);
  dispatchEvent(EventName::TO_FLY_RESOURCE{});
}

FreeUses& ActivityManager::freeDraws(std::int32_t actId, int pool) {
  // Creates the counter when it is first asked for. The reference is good until end() drops the
  // activity's counters.
  return _session->freeDraws[actId][pool];
}

// Hosts serve only as addresses to compare and are not used through the pointer. Each has to
// remove itself, or draws would go on as if a page were open.
void ActivityManager::addHost(const void* host) { _session->hosts.push_back(host); }

void ActivityManager::removeHost(const void* host) { std::erase(_session->hosts, host); }

const ManagerRow<ActivityManager> activityManagerRow{Hears::Early};

}  // namespace kite
