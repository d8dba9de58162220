/*
 * Supplies what the event windows share: a base window that sends its requests when it loads and
 * again on a new day or a change of its activity, and free functions that build banners, rank
 * pages, prize rows and choice popups. A derived window gives the header and its own requests,
 * while the base decides when these run. The activity id and the opening time are the base's own
 * state, and both stay 0 unless followActivity is called. The free functions hold no state and
 * read managers and tables when called.
 */
#include "kite/module/world_module/events/event_window.h"

#include "kite/event/activity/activity.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/role/role.h"
#include "kite/message/war/war_times.h"
#include "kite/module/page_banner.h"
#include "look/widgets/window.h"

namespace kite {

using namespace engine;

// The lambda puts off the call to header(), which is pure virtual here, so it may run only once
// the derived object is fully built.
EventWindow::EventWindow(std::string title, std::vector<Tab> pages)
    : DataModule({std::move(title), [this] { return header(); }, std::move(pages)}) {}

// askWhen sends nothing unless followActivity has set an id by the time it runs here.
void EventWindow::doLoad() {
  askServer();
  DataModule::doLoad();
  askWhen();
  on<TimeTriggerNotify>([this](auto& trigger) {
    if (trigger.hours == 0) askAgain();  // the limits of the day are new
  });
}

// Only sends requests. The redraw comes from the handlers of the answers, or from a caller that
// refreshes by itself.
void EventWindow::askAgain() {
  askWhen();
  askServer();
  tabs().askAgain();
}

void EventWindow::askWhen() const {
  if (_actId != 0) request(WarTimesReq{{_actId}});
}

// The handlers compare with the member _actId when they run, not with the parameter, so the id is
// stored before they are registered.
void EventWindow::followActivity(std::int32_t actId) {
  _actId = actId;
  on<WarTimesRsp>([this](auto& answer) {
    // The answer may list other activities too. State 0 gives the coming start, any other state
    // resets the time to 0, and a list without this activity leaves the old value.
    for (const auto& time : answer.list)
      if (time.event == _actId) _opensAt = time.state == 0 ? double(time.until) : 0;
    refresh();
  });
  const auto follow = [this](std::int32_t changed) {
    if (changed != _actId) return;
    askAgain();
    // Drawn at once, without waiting for the answers, because activityHeader reads whether the
    // activity runs at each call.
    refresh();
  };
  on<ActStateNotify>([=](auto& push) { follow(push.info.id); });
  on<EventName::ACTIVITY_PLAY_OVER>([=](auto& over) { follow(over.id); });
}

NodeRef featureBanner(const std::string& recipe, const std::string& title, const std::string& text,
                      const std::string& rules, NodeRef status) {
  look::festive::BannerTexts texts{getLang(title), getLang(text)};
  if (status) texts.below.push_back(look::festive::timeTag(std::move(status)));
  return pageBanner(recipe, std::move(texts), helpButton("MapEvent:" + title, rules), 190);
}

bool isEventRunning(std::int32_t actId) { return the<ActivityManager>().isRunning(actId); }

// Picks one of three states. With an icon whose time2 is 1500 and time3 is 2000, server time 1000
// counts 500 down to the end, and 1600 counts 400 down with the text for claims. Without an icon,
// a later opensAt gives the time to the next run, and otherwise the closed label stays.
NodeRef activityHeader(std::int32_t actId, double opensAt, const std::string& rules) {
  const auto* cfg = ActivityManager::getActivityCfg(actId);
  const auto* icon = isEventRunning(actId) ? the<ActivityManager>().getActIconInfo(actId) : nullptr;
  auto status = make<Label>(getLang("map_event_closed"));
  if (icon) {
    const bool isPlayed = getServerTime() < double(icon->time2);
    // isPlayed is copied, so the text changes from the end to the claims only when the header is
    // made again.
    status = countdownTo(double(isPlayed ? icon->time2 : icon->time3), [isPlayed](double left) {
      return getLang(isPlayed ? "map_event_ends" : "map_event_claims", formatTime(left));
    });
  } else if (opensAt > getServerTime()) {
    status = countdownTo(opensAt,
                         [](double left) { return getLang("warCenter_next", formatTime(left)); });
  }
  status->setStyle(look::bodyText(18));
  // An id of 1210 gives act1210_name, act1210_desc and, if no rules are passed, act1210_rules.
  const auto key = "act" + std::to_string(actId);
  return featureBanner(cfg ? cfg->icon : "", key + "_name", key + "_desc",
                       rules.empty() ? key + "_rules" : rules, status);
}

NodeRef withFigures(NodeRef banner, const std::vector<CaptionedFigure>& figures, NodeRef right) {
  return column({.across = Align::Fill},
                {std::move(banner), figureHeader(figures, std::move(right))});
}

NodeRef buildButton(std::int32_t type) {
  return rowButton("build_build", [place = BuildManager::getBuildIdByType(type)] {
    const auto& base = the<BuildManager>();
    base.getBuildDataById(place) ? base.jumpToBuilding(place) : base.showNotOpenTip(place);
  });
}

NodeRef pageOfRows(Nodes parts) {
  return column({.gap = 8, .padding = 14, .across = Align::Fill}, std::move(parts));
}

NodeRef smallRewards(const std::vector<ItemCount>& items) {
  return rewards(items, {.side = 60, .gap = 8});
}

NodeRef emblemIcon(const std::string& icon) {
  return look::inset({.width = 80, .height = 80}, {brassIcon(icon, 56)});
}

// Null entries are dropped, so a caller can leave a button out with a condition in the list. With
// none left the result is null, not an empty bar.
NodeRef barOfButtons(Nodes buttons) {
  std::erase(buttons, nullptr);
  return buttons.empty() ? nullptr : look::bottomBar(std::move(buttons));
}

// The sheets share one popup name, and closing goes by that name. `chosen` runs before the popup
// closes.
void choiceSheet(const engine::Owner& owner, const char* title, Nodes parts, const char* button,
                 std::function<void()> chosen) {
  static constexpr auto name = "MapEventChoice";
  parts.push_back(dialogButton(button, [chosen] {
    chosen();
    closePopup(name);
  }));
  popup(owner, name,
        look::dialog({.title = getLang(title), .closed = [] { closePopup(name); }},
                     sheet(std::move(parts))));
}

std::optional<std::int32_t> nearestOnWorldMap(
    const std::function<bool(const MapObjectRow&)>& isWanted) {
  std::optional<std::pair<std::int64_t, std::int32_t>> nearest;
  for (const auto& [pos, id] : tileMap().objects()) {
    // Pairs compare by distance, then by tile, so the order of the map's objects doesn't matter.
    // If the nearest is {25, 900}, a wanted {25, 700} replaces it, while {36, 10} is passed over
    // without a table lookup.
    const std::pair found{WorldUtil::squaredDistance(std::int32_t(role().zuoBiao), pos), pos};
    const auto object = !nearest || found < *nearest ? getCfgById(id) : std::nullopt;
    if (object && isWanted(*object)) nearest = found;
  }
  return nearest ? std::optional(nearest->second) : std::nullopt;
}

RankView eventRankView(const EventRanking& ranking, RankedAs who, const char* scoreKey) {
  // Serves the list and the player's own line alike. A corps row gets player id 0, because its id
  // is not that of a player.
  const auto lineOf = [who, ownId = ranking.selfRank.id](const RankData& row) {
    return RankLine{.rank = row.rank,
                    .name = row.name,
                    .playerId = who == RankedAs::Players ? row.id : 0,
                    .cells = {std::to_string(row.level), groupedNumber(row.value)},
                    .isOwn = row.id == ownId};
  };
  return {.nameTitle = who == RankedAs::Players ? "rank_name" : "rank_team_name",
          .columns = {{"rank_lv", 90}, {scoreKey}},
          .lines = rankLines(ranking.rankList, lineOf),
          .own = lineOf(ranking.selfRank),
          .ownRank = who == RankedAs::Players ? "rank_my_rank" : "rank_my_team"};
}

// `ranking` is a function so that the page reads the current answer each time it is built.
// scoreKey is kept as a bare pointer, so it must outlive the tab, as a literal does.
Tab rankingTab(RankedAs who, const char* scoreKey, std::function<EventRanking()> ranking,
               std::function<void()> ask) {
  return {.label = who == RankedAs::Players ? "map_event_players" : "rank_corps",
          .page = rankPage([=] { return eventRankView(ranking(), who, scoreKey); }),
          .chosen = std::move(ask)};
}

NodeRef prizeRows(const EventPrizes& prizes, std::int32_t ownRank, std::int32_t corpsRank) {
  Nodes parts;
  const auto add = [&](const char* title, const RankPrizes& bands, std::int32_t rank) {
    if (!bands.empty()) parts.push_back(look::sectionHead(getLang(title)));
    for (const auto& [band, reward] : bands)
      parts.push_back(bandRow({.band = band, .rewards = reward, .ownRank = rank}));
  };
  add("map_event_own_prizes", prizes.players, ownRank);
  add("map_event_corps_prizes", prizes.corps, corpsRank);
  return pageOfRows(std::move(parts));
}

}  // namespace kite
