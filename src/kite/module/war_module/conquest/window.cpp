// The home of the conquest tournament: its stages, the rankings and the shop.
#include "kite/core/clock.h"
#include "kite/event/war/event_state.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/text/list_text.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "kite/module/tab_ui_module.h"
#include "kite/module/war_module/conquest/conquest_parts.h"
#include "kite/module/war_module/war_center.h"
#include "look/festive/banner.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Used plain in the war center row, and varied by the stage in stageBanner.
constexpr auto picture = "frost peaks podium";

// The number of the stage is part of the text key, so each stage that is shown needs a text with
// its number.
std::string stageKey(std::int32_t stage) { return "conquest_stage_" + std::to_string(stage); }

// Stacks the help button over the banner, and puts below the title what is known of the times.
// Either time line can be missing, which leaves the banner with its title alone.
NodeRef stageBanner() {
  using namespace look::festive;
  const auto& now = ConquestManager::getActState();
  const bool isOff = now.state == ConquestOff;
  Nodes below;
  // An end time of 0 means that there is nothing to count down to.
  if (now.endTime > 0) below.push_back(stageClock(now));
  // The next step is announced when it lies after the start of the stage. A subTime1 of 0 or one
  // equal to the start gives no line, nor does a tournament that is off.
  if (now.subTime1 > now.startTime && !isOff)
    below.push_back(timeTag(make<Label>(
        getLang("conquest_next", timeFormat(getLang("conquest_104"), double(now.subTime1))),
        look::bodyText(17))));
  // The score rounds have a title with the round from subState. The off state takes a general text
  // in place of a stage name.
  const auto title = now.state == ConquestScoreRounds
                         ? getLang("conquest_score_round", now.subState)
                         : getLang(isOff ? "activity_1422" : stageKey(now.state));
  return row(
      {}, {stack({banner(recipeOf(picture, now.state), {612, 210}, {title, "", std::move(below)}),
                  grow(row({.padding = 12, .along = Align::End, .across = Align::Start},
                           {helpButton("ConquestModule:onClickTips", "conquest_rules")}))})});
}

// How the player stands, as a title and a text.
std::pair<std::string, std::string> standing() {
  const auto stage = ConquestManager::getActState().state;
  const auto needed = conquestSettings().baomingLv;
  // Takes text keys without values; the text with the needed level is therefore built by hand
  // below.
  const auto say = [](const char* title, const char* text) {
    return std::pair(getLang(title), getLang(text));
  };
  // A player who has not signed up gets one of three answers: too late or too early outside the
  // sign-up stage, able to sign up, or below the level. With a needed level of 40, level 40 passes
  // and level 39 is told the number.
  if (!conquest().getSignState()) {
    if (stage != ConquestSignUp) return say("conquest_no_part", "conquest_sign_up_note");
    if (the<RoleManager>().getLevel() >= needed)
      return say("conquest_not_signed_up", "conquest_sign_up_note");
    return {getLang("conquest_not_signed_up"), getLang("team_least_level", needed)};
  }
  // From here on the player has signed up. The order matters, because the last return takes every
  // stage not caught before it as a knockout stage, where isInTaoTai tells those still in from
  // those knocked out.
  if (stage == ConquestSignUp) return say("conquest_signed_up", "conquest_troops_note");
  if (stage == ConquestOver || stage == ConquestOff)
    return say("conquest_took_part", "conquest_finished");
  if (stage == ConquestScoreRounds) return say("conquest_taking_part", "conquest_in_rounds");
  return conquest().isInTaoTai() ? say("conquest_taking_part", "conquest_in_knockout")
                                 : say("conquest_took_part", "conquest_knocked_out");
}

// The button exists only while the player can still sign up; at other times the row gets an empty
// reference on its right. Icon and item quality follow the sign state, the two texts come from
// standing().
NodeRef ownState() {
  const bool isIn = conquest().getSignState();
  Ref<look::Button> button;
  if (!isIn && ConquestManager::getActState().state == ConquestSignUp) {
    const auto needed = conquestSettings().baomingLv;
    const bool isTooLow = the<RoleManager>().getLevel() < needed;
    // A player below the level can still press the gray button and is then told which level is
    // needed, without a request being sent. The values are copied into the handler, so a level
    // gained later counts from the next redraw.
    button = look::button(
        getLang("conquest_sign_up"),
        [=] { isTooLow ? showTip("team_least_level", needed) : conquest().reqConquestSign(); },
        {.kind = look::ButtonKind::Yellow, .width = 130});
    button->setGrayLook(isTooLow);
    button->setName("signUp");
  }
  auto [title, text] = standing();
  return infoRow({.left = look::item(isIn ? 5 : 2, isIn ? "podium" : "hourglass"),
                  .title = std::move(title),
                  .text = std::move(text),
                  .right = button});
}

NodeRef program() {
  const auto stage = ConquestManager::getActState().state;
  Nodes lines;
  // Counts through the stages by number, so the values from ConquestSignUp to ConquestOver must
  // stay without gaps and in the order in which they are played. Each line gets its own stage and
  // the present one to compare.
  for (std::int32_t each = ConquestSignUp; each <= ConquestOver; ++each)
    lines.push_back(programLine(getLang(stageKey(each)), each, stage));
  return look::panel({.padding = {18, 10}, .across = Align::Fill}, std::move(lines));
}

// The text about the stage is keyed by the bare state number, so the off state needs one as well.
NodeRef stagePage() {
  const auto& now = ConquestManager::getActState();
  std::string servers;
  for (const auto& name : now.srvNameList) addToList(servers, name);
  return section({stageBanner(), note(getLang("conquest_about_" + std::to_string(now.state))),
                  ownState(), program(), note(getLang("conquest_servers", servers))},
                 14);
}

// The count on the bets button is the number of waiting rewards, the same one that feeds the badge
// of the first tab and of the war center row.
NodeRef stageBar() {
  return look::bottomBar(
      {grow(footButton("battle-tank", "armyWar_12", [] { open(ConquestArmyMod{}); })),
       grow(footButton(
           "rose", "armyWar_11", [] { open(ConquestBetsMod{}); }, conquest().getRewardNum())),
       grow(footButton("present", "warCenter_1031", [] { open(ConquestRewardsMod{}); }))});
}

// The cells must match in number and order the columns that rankTab declares: server, wins and
// duels for the places, server and merit otherwise. A places row with value2 "S7", value 5 and
// value1 8 gives the cells S7, 5 and 8; the merit ranking would drop the 8.
RankLine rankLine(const RankData& row, std::int32_t type) {
  std::vector<std::string> cells{row.value2, grouped(row.value)};
  if (type == ConquestPlaces) cells.push_back(grouped(row.value1));
  return {.rank = row.rank, .name = row.name, .playerId = row.id, .cells = std::move(cells)};
}

Tab rankTab(const char* label, std::int32_t type) {
  // Builds the whole view anew from what the manager holds at that moment. Before the first answer
  // there are no lines and no way to ask for more, just the columns.
  const auto view = [type] {
    RankView view{.columns = {{"conquest_server", 90}}, .none = "conquest_no_ranks"};
    if (type == ConquestPlaces) {
      view.columns.push_back({"conquest_wins", 90});
      view.columns.push_back({"conquest_duels", 90});
    } else {
      view.columns.push_back({"conquest_merit", 140});
    }
    if (const auto* held = conquest().getRankInfoByType(type)) {
      view.lines = rankLines(held->held(), [type](auto& row) { return rankLine(row, type); });
      // The next part of the list is asked for with the same request as the first; the manager is
      // given nothing but the type.
      if (held->hasMore()) view.more = [type] { conquest().reqConquestRank(type); };
    }
    const auto* own = conquest().getSelfRankInfoByType(type);
    // A missing own entry and a rank of 0 both give an empty line.
    view.own = own && own->rank > 0 ? rankLine(*own, type) : RankLine{};
    return view;
  };
  return {.label = label,
          .page = rankPage(view,
                           [type] {
                             return helpLine(
                                 getLang(type == ConquestPlaces ? "conquest_places_note"
                                                                : "conquest_merit_note"),
                                 "conquest_rules");
                           }),
          .chosen = [type] {
            // A ranking already held is not asked for again when the tab is chosen. What follows
            // it comes through the "more" handler above.
            if (!conquest().getRankInfoByType(type)) conquest().reqConquestRank(type);
          }};
}

// Turns the shop table into the form that the common war shop page shows. The values are given by
// position, so id, item, price and limit must keep this order.
std::vector<WarGoods> goods() {
  std::vector<WarGoods> listed;
  for (const auto& row : config<SJZBshangdianCfg>())
    listed.push_back({row.id, row.item, row.price, row.limit});
  return listed;
}

// Each tab draws from the manager. The module's part is to ask when it loads, to redraw on the
// answers and to tell the server when the player leaves.
class ConquestModule final : public TabUIModule {
 public:
  ConquestModule() { setTitle(getLang("conquest_title")); }

 private:
  std::vector<Tab> getTabs() override {
    // The order of this list is the meaning of ConquestMod::index: 0 is the stages, 1 the bracket,
    // 2 the battles, 3 the rankings and 4 the shop. Moving a tab changes what a caller with a
    // fixed index opens.
    return {{.label = "armyWar_9",
             .page = scrollPage(stagePage, stageBar),
             .badge = [] { return conquest().getRewardNum(); },
             .dotOnly = true},
            conquestBracketTab(),
            conquestBattlesTab(),
            {.label = "conquest_39",
             .page =
                 [] {
                   // The two rankings are tabs within a tab, with a host of their own that is made
                   // when the page is.
                   return std::make_unique<TabHost>(
                       std::vector<Tab>{rankTab("conquest_places", ConquestPlaces),
                                        rankTab("conquest_merit", ConquestMerit)},
                       look::TabsStyle{.height = 46});
                 }},
            {.label = "armyWar_shop",
             .page = warShopPage(
                 goods, [] { return helpLine(getLang("armyWar_shop_note"), "conquest_rules"); }),
             .chosen = [] { conquest().reqConquestStoreInfo(); },
             .again = Again::Run}};
  }
  int firstTab() const override { return loadData<ConquestMod>().index; }

  void doLoad() override {
    // Asks on each load, so the pages may first draw what the manager still holds and are redrawn
    // when ConquestInfoRsp comes.
    conquest().reqConquestInfo();
    TabUIModule::doLoad();
  }
  void doUnLoad(Reopen reopen) override {
    // Sent at each unload, whatever the reopen value is.
    conquest().reqConquestPanelState(0);
    TabUIModule::doUnLoad(reopen);
  }
  void registerAll() override {
    // Any of these can change what an open tab or a badge shows. A new answer that the pages
    // depend on has to be added here, or they keep the old values until something else redraws
    // them.
    refreshOn<ConquestInfoRsp, ConquestSignRsp, ConquestReportRsp, ConquestReportNotify,
              ConquestRankRsp, ConquestBattleTableRsp, ConquestWinInfoNotify,
              ConquestRaceResultNotify, ConquestStoreInfoRsp, ConquestStoreBuyRsp,
              ConquestBetRewardRsp>();
    // The notice is shared by the events of the server, so those of other events are dropped by
    // their id.
    on<KfzStateNotify>([this](auto& notice) {
      if (notice.id != KfzEvent::Conquest) return;
      conquest().reqConquestStoreInfo();  // a stage can end with points
      refresh();
    });
  }
};
const ModuleRow<ConquestModule, ConquestMod> window;

const WarCenterRow<ConquestMod> centerRow{{.name = "conquest",
                                           .title = "conquest_title",
                                           .text = "conquest_about",
                                           .picture = picture,
                                           .order = 62,
                                           .event = conquestEvent,
                                           .go =
                                               [] {
                                                 // Outside the open days this handler opens nothing.
                                                 if (ConquestManager::checkConquestOpenDay())
                                                   open(ConquestMod{});
                                               },
                                           .stageName = stageKey,
                                           .badge = [] { return conquest().getRewardNum(); }}};

const KuaFuChatRow chatRow{2, [] {
                             // True from the score rounds up to and including the finals, in the
                             // evening by server time. Both hours are included, so it holds from
                             // 18:00 until 20:59 and ends at 21:00.
                             const auto state = ConquestManager::getActState().state;
                             const int hour = getHour(getServerTime());
                             return state >= ConquestScoreRounds && state <= ConquestFinals &&
                                    hour >= 18 && hour <= 20;
                           }};

}  // namespace
}  // namespace kite
