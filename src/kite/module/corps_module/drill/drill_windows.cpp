// The drill's notice, briefing, settlement and reward preview.
#include "kite/core/clock.h"
#include "kite/event/campaign/chapter.h"
#include "kite/event/war/war_center.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/drill/drill_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "look/festive/banner.h"
#include "look/widgets/bar.h"

namespace kite {
namespace {

using namespace engine;

// Gives callers a row they can read without a null check: an unknown type or level yields empty
// reward lists and an empty objective. The fallback is static, so the returned reference outlives
// the call.
const JTYXJiangLiCfg& rewardsOfType(std::int32_t bossType, std::int32_t level) {
  static const JTYXJiangLiCfg none;
  const auto* row = drillRewards(bossType, level);
  return row ? *row : none;
}

// Zero stands for a boss that the config doesn't contain.
std::int32_t typeOfBoss(std::int32_t bossId) {
  const auto* boss = config<JunTuanYanXiCfg>().find(bossId);
  return boss ? boss->type : 0;
}

NodeRef rewardBox(const char* titleKey, const std::vector<ItemCount>& items) {
  return column({.gap = 8, .across = Align::Fill},
                {look::sectionHead(getLang(titleKey)), row({rewards(items, {.side = 76})})});
}

NodeRef rewardPreview(const TeamYanxiRewardMod& mod) {
  const auto& pays = rewardsOfType(mod.bossType, mod.bossLv);
  return sheet({rewardBox("team_yanxi_5", pays.reward_victory),
                rewardBox("team_yanxi_6", pays.reward_lose),
                rewardBox("team_yanxi_39", pays.reward_personal_victory),
                rewardBox("team_yanxi_40", pays.reward_personal_lose)});
}

NodeRef notice(const TeamYanxiNoticeMod& mod) {
  const auto call = [] {
    ShareManager::send({GameDef::SHARE_TYPE_2}, {CorpsChannel});
    closeModule<TeamYanxiNoticeMod>();
  };
  // The notice closes as soon as the request is sent, without waiting for the answer.
  const auto brief = [] {
    drill().reqCorpsBossActInfoReq();
    closeModule<TeamYanxiNoticeMod>();
  };
  const auto start = double(mod.startTime);
  // The text function runs on the seconds left, so the advice changes by itself when the drill
  // begins, without a refresh of the window.
  auto advice = countdownTo(
      start, [](double left) { return getLang(left > 0 ? "team_yanxi_22" : "drill_begun"); });
  advice->setStyle(look::bodyText(19, look::palette::amber));
  return sheet(
      {drillBossBanner(mod.bossId, nameOf(mod.bossId),
                       getLang("team_yanxi_24", nameOf(mod.bossId), sharedTime("%H:%M", start))),
       row({advice}),
       row({countdownTo(start,
                        [](double left) {
                          return left > 0 ? getLang("team_yanxi_23", formatTime(left))
                                          : getLang("warCenter_running");
                        })}),
       row({.gap = 12}, {wideButton("teamControl_0035", call, look::ButtonKind::Blue),
                         wideButton("team_yanxi_briefing", brief)})});
}

// Describes a branch that is no longer running. A completed one gets a fixed text; otherwise
// lose_effect holds a property id and the loss for each monster short of the goal. Fewer than two
// entries, or a property that neither case below covers, gives an empty string.
std::string outcomeOf(const YanxiBranch& branch, const JTYXJieDuanCfg& stage) {
  if (branch.result == YanxiBranch::Completed) return colored(getLang("team_yanxi_51"), COLOR_2);
  if (stage.lose_effect.size() < 2) return {};
  constexpr std::int32_t lastProperty = 10000;
  // With summon_num 10, a value of 7 and a loss of 2 for each, the result is (10 - 7) * 2 = 6.
  const auto loss = (stage.summon_num - branch.value) * stage.lose_effect[1];
  // Piercing has a wording of its own that names the property, so it is tested before the general
  // range.
  if (stage.lose_effect[0] == piercingProperty)
    return colored(
        getLang("team_yanxi_49", getLang(stage.name) + " " + getLang("property_chuanci"), loss),
        COLOR_6);
  return stage.lose_effect[0] > lastProperty
             ? colored(getLang("team_yanxi_50", getLang(stage.name), loss), COLOR_6)
             : "";
}

// It begins to count with the drill.
NodeRef timeLeft(const YanxiBranch& branch, double drillStart) {
  const auto all = double(branch.time);
  // Before the start, the countdown ends at the start plus the branch's time, and the text is
  // capped at that time. With 300 seconds and a start in 60, it runs from 360 but shows 300 for
  // the first minute. After the start, the branch's time counts from the moment this row is built.
  auto left = countdownTo(std::max(getServerTime(), drillStart) + all, [all](double seconds) {
    return getLang("common_10055") + " " + formatTime(std::min(seconds, all));
  });
  left->setStyle(look::bodyText(17));
  return row({.along = Align::Start}, {left});
}

NodeRef branchRow(int number, const YanxiBranch& branch, double drillStart) {
  const auto* stage = config<JTYXJieDuanCfg>().find(branch.id);
  // The caller has already counted this branch, so the numbers of the branches after it don't
  // shift.
  if (!stage) return nullptr;
  // The colour code sits between the name and the numbers: COLOR_6 while the value is below the
  // goal, COLOR_2 once it is reached.
  const auto count = getLang(
      "team_yanxi_48",
      nameOf(stage->monsterid) + colorCode(branch.value < stage->summon_num ? COLOR_6 : COLOR_2),
      branch.value, stage->summon_num);
  return look::inset(
      {.gap = 3, .padding = {14, 10}, .across = Align::Fill},
      {richText(colored(getLang("team_yanxi_27", number), COLOR_5) + " " + count,
                look::bodyText(19)),
       stage->jieduanmubiao.empty() ? nullptr : richText(getLang(stage->jieduanmubiao)),
       branch.result == YanxiBranch::Running
           ? timeLeft(branch, drillStart)
           : richText(outcomeOf(branch, *stage), look::bodyText(17))});
}

// Builds the briefing from the drill data that the manager holds at this moment. Without such data
// it shows a note; the window builds its content again when CorpsBossActInfoRsp arrives.
NodeRef briefing(const TeamYanxiReadyMod&) {
  if (!drill().getActBossInfo()) return sheet({note(getLang("error_22480"))});
  // A copy, because the sort below reorders its branches and the manager's own data must keep its
  // order.
  auto info = *drill().getActBossInfo();
  const auto type = typeOfBoss(info.bossId);
  const auto& objective = rewardsOfType(type, info.level).renwuzhumubiao;
  Nodes parts{
      drillBossBanner(info.bossId, nameOf(info.bossId), getLang("codeWord_132", info.level)),
      drillDefenseBar(info.defenderAmount, info.maxAmount),
      look::sectionHead(getLang("activity_1178")),
      richText(getLang(objective), look::bodyText(18))};
  // The shown numbers are positions in this list, so sorting by id gives a branch the same number
  // whatever order the branches came in.
  std::ranges::sort(info.taskArr, {}, &YanxiBranch::id);
  for (int number = 0; const auto& branch : info.taskArr)
    parts.push_back(branchRow(++number, branch, double(info.startTime)));
  // A drill that has begun gets no countdown row. One that begins while the window is open leaves
  // an empty text there.
  if (double(info.startTime) > getServerTime()) {
    parts.push_back(row({countdownTo(double(info.startTime), [](double left) {
      return left > 0 ? getLang("team_yanxi_28", formatTime(left)) : std::string();
    })}));
  }
  // The buttons outlive the local info, so they capture the type, level and position by value.
  parts.push_back(row(
      {.gap = 16},
      {wideButton(
           "activity_1098", [type, level = info.level] { open(TeamYanxiRewardMod{type, level}); },
           look::ButtonKind::Blue),
       wideButton("warCenter_1011", [pos = info.pos] { goToDrill(pos); })}));
  return sheet(std::move(parts));
}

// Shows how the drill ended and lets the player claim the reward. initUI hands over an empty box,
// and doRefresh fills it again from the loaded info, so a change of the claimed state needs
// nothing more than a refresh.
class TeamYanxiJieSuanModule final : public DialogModule {
  void registerAll() override {
    _isClaimed = false;
    // The chest turns to claimed on the server's answer, not on the press, so a request without an
    // answer leaves it waiting.
    on<CorpsBossRewardRsp>([this] {
      _isClaimed = true;
      refresh();
    });
  }

  NodeRef initUI() override {
    setTitle(getLang("team_yanxi_29"));
    return _room;
  }

  void doRefresh() override {
    const auto& info = loadData<TeamYanxiJieSuanMod>().info;
    // Any result other than 1 is shown and paid as a defeat.
    const bool won = info.result == 1;
    const auto& pays = rewardsOfType(typeOfBoss(info.bossId), info.level);
    auto level = getLang("team_yanxi_32", nameOf(info.bossId), info.level);
    // The change is signed and the text names the level that results: level 5 with a change of -1
    // shows the "down" text with 4. No change adds nothing.
    if (info.lvChanged != 0) {
      level += " " + colored(getLang(info.lvChanged > 0 ? "team_yanxi_up" : "team_yanxi_down",
                                     std::int64_t(info.level) + info.lvChanged),
                             info.lvChanged > 0 ? COLOR_2 : COLOR_6);
    }
    auto claim =
        wideButton("friend_1012", [] { drill().reqCorpsBossRewardReq(); }, look::ButtonKind::Green);
    claim->setGray(_isClaimed);
    // Without this, each refresh would add another sheet below the old one.
    _room->removeChildren();
    _room->add(sheet(
        {drillBossBanner(info.bossId, getLang(won ? "team_yanxi_33" : "team_yanxi_34"),
                         getLang("team_yanxi_31", formatTime(double(info.totalSecs)))),
         centred(level, look::bodyText(20)),
         rewardBox("team_yanxi_7", won ? pays.reward_personal_victory : pays.reward_personal_lose),
         rewardBox("team_yanxi_30", won ? pays.reward_victory : pays.reward_lose),
         row({.gap = 20},
             {chestPicture(_isClaimed ? Chest::Claimed : Chest::Waiting, 84), claim})}));
  }

  // Created with the object and kept for its whole life, so doRefresh can replace the contents
  // while the window keeps the same box.
  const BoxRef _room = column({.across = Align::Fill}, {});
  bool _isClaimed = false;
};

// Nothing refers to this constant or the ones below by name; constructing them at start-up is what
// ties a data type to its window.
const auto previewWindow =
    sheetWindow<TeamYanxiRewardMod>({.title = "common_10015", .content = rewardPreview});
const auto noticeWindow =
    sheetWindow<TeamYanxiNoticeMod>({.title = "team_yanxi_26", .content = notice});
const auto briefingWindow = sheetWindow<TeamYanxiReadyMod>(
    {.title = "team_1345", .content = briefing, .refreshOn = messages<CorpsBossActInfoRsp>()});
const ModuleRow<TeamYanxiJieSuanModule, TeamYanxiJieSuanMod> settlementWindow{
    {.closeWhenOpen = {"TeamYanxiNoticeMod"}}};
const MembersOnly<TeamYanxiNoticeMod, TeamYanxiReadyMod, TeamYanxiTimeMod, TeamYanxiJieSuanMod>
    membersOnly;

}  // namespace

// The colour follows the whole percentage, rounded down: 299 of 1000 gives 29 and is yellow, 300
// gives 30 and is green. A full amount of zero counts as 0 percent, which avoids a division by
// zero and shows red.
NodeRef drillDefenseBar(std::int64_t left, std::int64_t full) {
  const auto percent = full > 0 ? left * 100 / full : 0;
  const auto color = percent >= 30   ? look::BarKind::Green
                     : percent >= 10 ? look::BarKind::Yellow
                                     : look::BarKind::Red;
  return row({.gap = 12},
             {make<Label>(getLang("world_guard_label"), look::bodyText(19)),
              look::bar({color, 400, 26}, double(left), double(full), outOf(left, full))});
}

// A boss that the config doesn't contain gets an empty recipe for its picture, while title and
// text still appear.
NodeRef drillBossBanner(std::int32_t bossId, std::string title, std::string text) {
  const auto* boss = config<JunTuanYanXiCfg>().find(bossId);
  const auto recipe =
      boss ? look::festive::recipeOf(boss->picture, bossId) : look::festive::Recipe{};
  return row({look::festive::banner(recipe, {560, 150}, {std::move(title), std::move(text)})});
}

void goToDrill(std::int32_t pos) {
  // These windows are closed before the world shows the tile, so that they don't stay open over
  // it.
  for (const auto* way : {"TeamYanxiReadyMod", "JTChapterMod", "TeamMod", "WarCenterMod"})
    the<ModuleManager>().close(way);
  the<WorldManager>().showTile(WORLD_SCENE, pos);
}

}  // namespace kite
