#include "kite/event/main/guide.h"
#include "kite/event/war/event_state.h"
#include "kite/game/answers.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/tab_ui_module.h"
#include "kite/module/war_module/war_center.h"
#include "kite/module/war_module/war_goals.h"
#include "kite/module/war_module/war_parts.h"
#include "kite/module/war_module/warlord/warlord_parts.h"
#include "kite/module/world_module/events/event_window.h"

// The window of the warlord war: its dates, both rankings and the targets.
namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

std::string stageKey(std::int32_t state) { return "kf_warlord_stage_" + std::to_string(state); }

std::string datesOfWar() {
  const auto* war = the<ActivityManager>().getActIconInfo(GameDef::YYHD_ACT_12119_ID);
  if (!war) return getLang("common_10028");
  constexpr auto format = "%m-%d %H:%M";
  return getLang("activity_1205", sharedTime(format, double(war->time1), ""),
                 sharedTime(format, double(war->time3)));
}

std::string serversOfWar() {
  std::string names;
  for (const auto& name : KfWarlordManager::getActState().srvNameList)
    names += (names.empty() ? "" : getLang("common_10034") + " ") + name;
  return names.empty() ? getLang("common_none") : names;
}

NodeRef informationPage() {
  const auto& war = KfWarlordManager::getActState();
  NodeRef stage;
  if (war.endTime > 0) {
    auto time = countdownTo(double(war.endTime), [state = war.state](double left) {
      return state == 0 ? getLang("warCenter_next", formatTime(left))
                        : getLang("warCenter_stage", getLang(stageKey(state)), formatTime(left));
    });
    time->setStyle(look::bodyText(17));
    stage = time;
  }
  Nodes program;
  for (std::int32_t each = 2; each <= 5; ++each)
    program.push_back(programLine(getLang(stageKey(each)), each, war.state));
  const auto& bases = warlord().getWarlordInfo();
  return column(
      {.across = Align::Fill},
      {featureBanner("ember city crossed-swords", "kf_warlord_1", "warlord_text",
                     "junfazhujiemiantips", stage),
       pageOfRows(
           {look::panel({.padding = {18, 10}, .across = Align::Fill}, std::move(program)),
            look::panel({.padding = 12, .across = Align::Fill},
                        {figureLine({{"activity_1204", datesOfWar()},
                                     {"kf_warlord_6", serversOfWar()},
                                     {"warlord_bases",
                                      getLang("warlord_joined", bases.bases, bases.knockedOut)}})}),
            look::sectionHead(getLang("warlord_top_prize")),
            rewards(prizeOfRank(warlordPrizes(WarlordRank::Players), 1)),
            look::sectionHead(getLang("activity_1144")),
            look::panel({.padding = 22, .across = Align::Fill},
                        {richText(getLang("junfazhujiemiantips"), look::quietText(20, COLOR_1))},
                        look::picture::PanelKind::Brackets)})});
}

// Leads into the war, or to the player's base in it.
NodeRef informationBar() {
  if (!KfWarlordManager::isWarlordOpen()) return nullptr;
  const bool hasBase = the<WorldManager>().hasBaseOn(KUAF_SCENE);
  if (!hasBase && !KfWarlordManager::canJoin())
    return barOfButtons({make<Label>(getLang("warlord_missed"), look::bodyText())});
  return barOfButtons({wideButton(hasBase ? "warlord_to_base" : "warlord_join", [] {
    if (!warlord().hasJoinWarlord()) return;
    the<WorldManager>().gotoSelfPos(KUAF_SCENE);
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER});
  })});
}

RankLine lineOf(WarlordRank type, const RankData& row) {
  const auto wealth = formatNumber(double(row.value)), score = grouped(row.value1);
  RankLine line{.rank = row.rank, .name = row.name};
  if (type == WarlordRank::Corps) {
    line.cells = {wealth, score};
    line.isOwn = row.id != 0 && row.id == the<RoleManager>().getGroupId();
    return line;
  }
  line.cells = {row.value2, wealth, score};
  line.playerId = row.id;
  line.isLink = row.level != 0;
  if (line.isLink) line.tapped = [id = row.id] { warlord().reqWarlordIsTopTen(id); };
  return line;
}

NodeRef preview(const char* key, std::int32_t index) {
  return look::button(getLang(key), [index] { open(KfTeamPreviewMod{index}); },
                      {.kind = ButtonKind::Blue, .height = 50, .width = 154, .textSize = 15});
}

RankView ranking(WarlordRank type) {
  RankView view{.columns = {{"store_res", 110}, {"common_score", 80}}, .none = "teamBattle_1083"};
  if (type == WarlordRank::Corps) {
    view.nameTitle = "rank_team_name";
    view.ownRank = "rank_my_team";
  } else {
    view.columns.insert(view.columns.begin(), {"rank_team_name", 150});
  }
  if (const auto* held = warlord().getRankInfoByType(type)) {
    view.lines = rankLines(held->held(), [type](auto& row) { return lineOf(type, row); });
    if (held->hasMore()) view.more = [type] { warlord().reqWarlordRank(type); };
  }
  const auto* own = warlord().getSelfRankByType(type);
  view.own = own ? lineOf(type, *own) : RankLine{};
  view.action = row({.gap = 8}, {preview("warCenter_1043", 4), preview("teamBattle_1035", 5)});
  return view;
}

NodeRef rankHeader(WarlordRank type) {
  const auto* own = warlord().getSelfRankByType(type);
  return figureHeader({{"store_res", formatNumber(own ? double(own->value) : 0)},
                       {"common_score", grouped(own ? own->value1 : 0)}});
}

void showRanking(WarlordRank type) {
  constexpr int exposedGuide = 28001;
  if (type == WarlordRank::Players && warlord().isInPunishment())
    dispatchEvent(EventName::ADD_GUIDE{.id = exposedGuide, .checkComplete = true});
  if (warlord().getRankInfoByType(type)) return;
  warlord().reqWarlordRank(type);
  the<Answers>().forgetAskedNow();  // the window keeps no ranking
}

Tab rankTab(const char* label, WarlordRank type) {
  return {.label = label,
          .page = rankPage([type] { return ranking(type); }, [type] { return rankHeader(type); }),
          .chosen = [type] { showRanking(type); }};
}

NodeRef targetRow(const JunFaMuBiaoCfg& target) {
  return warGoalRow({.title = getLang(target.desc, target.condition1),
                     .value = warlord().getCurScore(target),
                     .need = target.condition1,
                     .isClaimed = warlord().hasGetReward(target.id),
                     .rewards = target.reward1},
                    [id = target.id] { warlord().reqGetWarlordReward(id); });
}

std::vector<JunFaMuBiaoCfg> targets() {
  std::vector<JunFaMuBiaoCfg> all;
  for (const auto& target : config<JunFaMuBiaoCfg>()) all.push_back(target);
  return all;
}

class KfWarlordModule final : public TabUIModule {
  int firstTab() const override { return loadData<KfWarlordMod>().index; }

  std::vector<Tab> getTabs() override {
    setTitle(getLang("kf_warlord_1"));
    return {{.label = "activity_1005",
             .page = scrollPage(informationPage, informationBar),
             .chosen = [] { warlord().reqWarlordMemState(); }},
            rankTab("worldBoss_1015", WarlordRank::Players),
            rankTab("worldBoss_1016", WarlordRank::Corps),
            {.label = "kf_warlord_3",
             .page = listPage(targets, targetRow),
             .chosen = [] { warlord().reqWarlordScoreTarget(); },
             .badge = [] { return warlord().getTargetRewardNum(); }}};
  }

  void registerAll() override {
    refreshOn<WarlordRankRsp, WarlordScoreTargetRsp, WarlordScoreRewardRsp, WarlordInfoNotify,
              WarlordSelfInfoNotify, ActStateNotify>();
    // The score has changed, or a reward was claimed.
    on<WarlordDrawNumNotify>([this] {
      warlord().reqWarlordScoreTarget();
      refresh();
    });
    // Lists of an earlier war are gone by now, and the next stage may have another ranking.
    on<EventName::EVENT_STATE_CHANGED>([this](auto& change) {
      if (change.id != KfzEvent::Warlord) return;
      warlord().clearAll();
      tabs().askAgain();
      refresh();
    });
  }

  void doUnLoad(Reopen reopen) override {
    warlord().clearAll();
    TabUIModule::doUnLoad(reopen);
  }
};
const ModuleRow<KfWarlordModule, KfWarlordMod> window{{.number = 1220}};

// The rewards of both rankings.
class KfTeamPreviewModule final : public TabUIModule {
  int firstTab() const override { return loadData<KfTeamPreviewMod>().index == 5 ? 2 : 1; }
  std::vector<Tab> getTabs() override {
    setTitle(getLang("map_event_rewards"));
    return {{"worldBoss_1015", scrollPage([] {
               return prizeRows({.players = warlordPrizes(WarlordRank::Players)},
                                ownRank(WarlordRank::Players));
             })},
            {"worldBoss_1016", scrollPage([] {
               return prizeRows({.players = {}, .corps = warlordPrizes(WarlordRank::Corps)}, 0,
                                ownRank(WarlordRank::Corps));
             })}};
  }
  static std::int32_t ownRank(WarlordRank type) {
    const auto* own = warlord().getSelfRankByType(type);
    return own ? own->rank : 0;
  }
};
const ModuleRow<KfTeamPreviewModule, KfTeamPreviewMod> prizeWindow;

const WarCenterRow<KfWarlordMod> centerRow{
    {.name = "warlord",
     .title = "kf_warlord_1",
     .text = "warlord_text",
     .picture = "ember city crossed-swords",
     .order = 65,
     .event = GameDef::YYHD_ACT_12119_ID,
     .go =
         [] {
           if (KfWarlordManager::checkWarlordOpenDay()) open(KfWarlordMod{});
         },
     .stageName = stageKey,
     .badge = [] { return warlord().getTargetRewardNum(); }}};

}  // namespace
}  // namespace kite
