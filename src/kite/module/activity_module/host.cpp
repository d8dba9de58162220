/*
 * Hosts activities in a window: load() chooses the list and the first entry, select() builds or
 * reuses a panel and shows it, and leave() puts it away. Many messages end in one delayed refresh,
 * which updates the menu and the shown panel. Panels stay in _panels between selections and _shown
 * points into that map, so leave() has to come before a panel is replaced or the map is cleared.
 * The result of a draw is offered to the shown panel before the common window gets it.
 */
#include "kite/module/activity_module/host.h"

#include "kite/event/event_name.h"
#include "kite/event/officer/officer.h"
#include "kite/game/answers.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/message/activity/services.h"
#include "kite/message/bag/bag.h"
#include "kite/message/officer/officer.h"
#include "kite/message/role/role.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/rule/activity/ids.h"

namespace kite::activity {
namespace {

using namespace engine;

constexpr float menuWidth = 130;

ActivityManager& activities() { return the<ActivityManager>(); }

// A panel is built for one run, grade and status of its activity.
bool isSameRun(const ActIconInfo& a, const ActIconInfo& b) {
  // keepUp() sets the status to 0 once an activity has ended, so the same activity running again
  // with another status counts as a new run, and its panel is built afresh.
  return a.time1 == b.time1 && a.dangCi == b.dangCi && a.status == b.status;
}

}  // namespace

void keepUp(ActivityState& shown) {
  if (activities().isRunning(shown.id()))
    shown = activities().stateOf(shown.id());
  else
    shown.icon.status = shown.icon.num = 0;
}

NodeRef withMarks(NodeRef entry, std::int32_t actId) {
  if (!activities().isRunning(actId)) return entry;
  const auto state = activities().stateOf(actId);
  NodeRef mark;
  // New goes before hot, so an entry that is both carries one tag, the green one.
  if (activities().isNew(actId)) {
    mark = look::festive::tag(getLang("kit_new"), look::ButtonKind::Green, look::type::smallest);
  } else if (state.common().is_hot == 1) {
    mark =
        look::festive::tag(getLang("activity_1743"), look::ButtonKind::Red, look::type::smallest);
  }
  return stack({withDot(std::move(entry), state.icon.num > 0),
                grow(column({.along = Align::Start, .across = Align::Start}, {mark}))});
}

void onEntryTap(Node& entry, std::function<void()> tapped) {
  constexpr int menuSound = 20002;
  onTap(entry, std::move(tapped), {.limit = 20, .sound = menuSound});
}

// Has to come before load(), which uses up _first and puts it back to 0. The requester goes to the
// next panel that select() shows, and to no later one.
void ActivityHost::setFirst(std::int32_t actId, ActRequester requester) {
  _first = actId;
  _requester = std::move(requester);
}

void ActivityHost::registerAll() {
  const auto soon = [this] { refreshSoon(); };
  const auto hear = [&]<class... Events>() { (addEvent<Events>(soon), ...); };
  hear.operator()<ActInfoRsp, ActRewardDrawRsp, ActStateListRsp, ActStateNotify, ActTopRankRsp,
                  ActTopRankFormSyncRsp, ActTimeShipShopInfoRsp, ActTimeShipShopBuyRsp,
                  ActMonsterListNotify, ActMonsterTimesRsp, ActPmtpBuyRsp, ActDayLoginLoteryRsp,
                  BagUseItemRsp, BagChangeNotify, EventName::REQUEST_REFUSED,
                  EventName::CLOSE_ACT_DRAW_ALERT, EventName::ACT_SELECT_REWARDS>();
  on<PlayerAttrNotify>([this](auto& change) {
    constexpr std::int64_t gold = 93;
    for (const auto& attribute : change.attrList)
      if (attribute.key == gold) refreshSoon();
  });
  on<ActLotteryRsp>([this](auto& answer) { onDraw(answer); }, soon);
  on<ActDrawDetailRsp>(ifAskedHere([this](auto& records) {
    if (_shown && activities().isTopHost(this)) showDrawRecords(_shown->context.owner, records.id);
  }));
  on<GeneralRecruitRsp>([](auto& recruit) {
    constexpr std::int32_t fromActivity = 3;
    if (recruit.type == fromActivity) open(NewCommanderMod{recruit.id});
  });
  // The two handlers below hold it by copy, as this local is gone when they run.
  const auto askForRanks = [this] {
    if (_shown && activities().stateOf(_selected).activity().ranks())
      activities().reqActTopRankReq(_selected);
  };
  on<EventName::ACTIVITY_PLAY_OVER>([=, this](auto& over) {
    if (!_shown || over.id != _selected) return;
    askForRanks();
    refresh();
  });
  on<TimeTriggerNotify>([=](auto& moment) {
    if (moment.hours == 0) askForRanks();
  });
  // leave() sets _selected to 0, so the id is saved first. Without that reset select() would
  // return at once, as the id would still be the selected one. If nothing was selected, select(0)
  // does nothing.
  on<EventName::ACTIVITY_TABLES_REPLACED>([this] {
    const auto selected = _selected;
    // Noted here too, or the next load() would throw away the panels made since.
    _tables = activities().getTableUpdates();
    leave();
    _panels.clear();
    _menuLook = {};
    select(selected);
  });
}

// Only a side menu creates _list and only a menu on top creates _strip, so both stay null for a
// single activity. load() and showMenu() test them for that reason.
NodeRef ActivityHost::initUI() {
  const bool isOfOne = _hosting.menu == Menu::None;
  const auto none = getLang(isOfOne ? "activity_not_running" : "activity_1526");
  _room->add(_none = make<Label>(none, look::quietText(24)));
  if (isOfOne) return grow(column({.across = Align::Fill}, {_winners, grow(_room)}));
  auto ground = make<Fill>(Size{}, look::palette::abyss.fade(0.6));
  if (_hosting.menu == Menu::Top) {
    _strip = row({.gap = 8, .padding = {14, 8}, .along = Align::Start}, {});
    auto scroll = make<Scroll>(_strip, ScrollStyle{.axes = Axes::Horizontal});
    scroll->setSize({640, 116})->setName("activityStrip");
    return grow(
        column({.across = Align::Fill}, {stack({grow(ground), scroll}), _winners, grow(_room)}));
  }
  _list = make<List<std::int32_t>>(ListStyle{.gap = 8, .padding = {6, 8}},
                                   [this](std::int32_t id) { return entry(id, {118, 108}); });
  _list->setName("activityMenu");
  auto page = row({.across = Align::Fill},
                  {stack({.width = menuWidth}, {grow(ground), grow(_list)}), grow(_room)});
  return grow(column({.across = Align::Fill}, {_winners, grow(page)}));
}

void ActivityHost::load() {
  // A page that was away when a table changed has pictures of the old prizes.
  const auto tables = activities().getTableUpdates();
  if (std::exchange(_tables, tables) != tables) _panels.clear();
  _ids =
      _hosting.menu == Menu::None ? std::vector{_first} : activities().getActList(_hosting.actType);
  std::erase_if(_ids, [](auto id) { return !activities().isRunning(id); });
  _menuLook = {};
  BasePage::load();
  activities().addHost(this);
  if (_first != 0 && !_ids.empty() && !std::ranges::count(_ids, _first)) showTip("common_10054");
  // These two windows open where they were left.
  const bool returns = _hosting.actType == ActOpenServer || _hosting.actType == ActWeaponConver;
  // _left comes from the leave() in unload(). If that activity has ended meanwhile, the search
  // below misses it and place becomes 0, the first entry.
  if (_first == 0 && returns) _first = _left;
  const auto first = std::ranges::find(_ids, _first);
  _first = 0;
  _none->setVisible(_ids.empty());
  if (_ids.empty()) return;
  const auto place = first == _ids.end() ? 0 : first - _ids.begin();
  select(_ids[std::size_t(place)]);
  if (!_list) return;
  _list->run(call([this, place] { _list->scrollTo({0, _list->top(int(place))}); }));
}

void ActivityHost::unload() {
  // Without this check a second unload() would overwrite _left with 0.
  if (isLoaded()) {
    leave();
    activities().removeHost(this);
    ActivityManager::toFlyResourceEffect();
    activities().checkNewOfficer();
  }
  BasePage::unload();
}

// One request brings several messages, and the page is made anew only once for them.
void ActivityHost::refreshSoon() {
  addCaller("refresh", [this] { refresh(); }, 1, 0);
}

// A strip lists what runs now, and leaves an activity that has ended for its first one.
void ActivityHost::followRunning() {
  auto running = activities().getActList(_hosting.actType);
  // An empty answer leaves the strip as it is. Otherwise, with 6 selected, [5, 6, 7] becomes [5,
  // 7] when 6 ends, and 5 is selected.
  if (running.empty() || running == _ids) return;
  _ids = std::move(running);
  // The look holds no id but the selected one, so two different lists can have the same look.
  // Clearing it forces a new menu.
  _menuLook = {};
  if (!activities().isRunning(_selected)) select(_ids.front());
}

void ActivityHost::doRefresh() {
  if (_hosting.menu == Menu::Top && _selected != 0) followRunning();
  showMenu();
  if (!_shown) return;
  // It has ended and begun again while its page was open.
  const auto* icon = activities().getActIconInfo(_selected);
  // select() ignores the id that is already selected, hence the leave(). While the activity runs,
  // select() then finds the same difference and replaces the old panel.
  if (icon && !isSameRun(_shown->context.state.icon, *icon)) {
    const auto selected = _selected;
    leave();
    return select(selected);
  }
  keepUp(_shown->context.state);
  _shown->panel->refresh();
}

// The look is the selected id and a letter for each entry: a is plain, b has the dot, c is new, d
// is both. With 12 selected and entries that are plain, dotted and both, it is 12abd. An unchanged
// look spares making the menu again.
void ActivityHost::showMenu() {
  std::string look = std::to_string(_selected);
  for (auto id : _ids) {
    const auto* icon = activities().getActIconInfo(id);
    look += char('a' + (icon && icon->num > 0) + 2 * activities().isNew(id));
  }
  if (std::exchange(_menuLook, look) == look) return;
  if (_list) _list->show(_ids);
  if (!_strip) return;
  _strip->removeChildren();
  for (auto id : _ids) _strip->add(entry(id, {132, 100}));
}

NodeRef ActivityHost::entry(std::int32_t actId, Size size) {
  const auto state = activities().stateOf(actId);
  auto node = withMarks(
      look::festive::menuEntry(recipeOf(state), size, getLang(state.nameKey()), actId == _selected),
      actId);
  node->setName("activity" + std::to_string(actId));
  onEntryTap(*node, [this, actId] { select(actId); });
  return node;
}

void ActivityHost::select(std::int32_t actId) {
  if (actId == _selected) return;
  // The races of a new server are looked through tab by tab.
  const bool keepsTab = _hosting.actType == ActOpenServer && _shown;
  // Read before leave(), which sets _shown to null. The tab is announced again after the new panel
  // has loaded.
  const auto tab = keepsTab ? _shown->panel->tab() : "";
  leave();
  _selected = actId;
  activities().updateHuodongClickMap(actId);
  const auto state = activities().stateOf(actId);
  const bool runs = activities().isRunning(actId);
  if (runs && state.activity().asksDetail) activities().reqActInfoReq(actId);

  auto& shown = _panels[actId];
  // An ended activity keeps the panel it has, so its last contents can still be looked at.
  if (!shown || (runs && !isSameRun(shown->context.state.icon, state.icon))) {
    shown = std::make_unique<Shown>();
    shown->context.state = state;
    shown->context.width = _hosting.menu == Menu::Left ? 640 - menuWidth : 640;
    const auto& ownPanel = viewOf(actId).panel;
    shown->panel = ownPanel ? ownPanel(shown->context) : standardPanel(shown->context);
    shown->panel->setContainer(_room);
  }
  _shown = shown.get();
  _shown->context.requester = std::exchange(_requester, {});
  keepUp(_shown->context.state);
  if (const auto& selected = viewOf(actId).selected) selected(_shown->context);
  _shown->panel->load();
  if (!tab.empty()) dispatchEvent(EventName::ACTIVITY_CHOOSE_TAB{tab});
  showMenu();

  if (_hosting.menu == Menu::None || actId == GameDef::YYHD_DAILY_DRAW_ID)
    open(ActivityNoticeMod{actId, _hosting.moduleName, _winners}, Reopen::Yes);
}

void ActivityHost::leave() {
  _left = std::exchange(_selected, 0);
  if (!_shown) return;
  closeModule<ActivityNoticeMod>();
  the<Popups>().closeAll(_shown->context.owner);
  // _shown is null before the panel unloads, so a call that comes back to the host meanwhile finds
  // nothing shown. The panel stays in _panels.
  std::exchange(_shown, nullptr)->panel->unload();
}

// Only the top host reacts, so that one draw is not presented by several. The state is updated
// before the panel sees the answer, and a panel that returns true has dealt with it.
void ActivityHost::onDraw(const ActLotteryRsp& answer) {
  if (!activities().isTopHost(this) || answer.id == GameDef::YYHD_REAL_IDCAR) return;
  if (_shown && answer.id == _selected) {
    keepUp(_shown->context.state);
    if (_shown->panel->onDraw(answer)) return;
  }
  if (_shown && !viewOf(answer.id).hidesDraws) return presentDraw(_shown->context.owner, answer);
  ActivityManager::toFlyResourceEffect();
}

}  // namespace kite::activity
