/*
 * Builds three windows: the stages of achievement points, the reward of one stage, and the card of
 * a shared achievement. The stage cells open the reward window by stage id, and both take their
 * state from claimOf(), so they agree on what can be claimed. Content is made by plain functions
 * that read the manager and the tables again on each call, which is why a refresh on the listed
 * messages is enough to update a window. The shared card works from the fields of its mod instead
 * of the player's own progress.
 */
#include "kite/event/commander/honors.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/kit/text/typed_text.h"
#include "kite/kit/things.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/commander_module/honors/achievement_row.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

// The stages of achievement points, their rewards, and an achievement that somebody has shared.
namespace kite {
namespace {

using namespace engine;

Claim claimOf(const AchieveStageCfg& stage) {
  const auto& manager = the<AchievementManager>();
  // Points are checked first. For a stage at 100, 99 points give Unmet, and 100 give Ready until
  // the reward has been taken.
  if (manager.getAchievePoint() < stage.scoresum) return Claim::Unmet;
  return manager.isHasGetAchieveById(stage.id) ? Claim::Done : Claim::Ready;
}

NodeRef stageBadge(const AchieveStageCfg& stage, float side) {
  // The stage's id serves as the quality of its icon too, just as it picks the colour of the title
  // in stageCell().
  return look::item(stage.id, stage.stageicon, {}, side);
}

NodeRef stageCell(const AchieveStageCfg& stage) {
  const Claim claim = claimOf(stage);
  // Keeps the id and not the stage, because the handler runs after this function has returned.
  const auto showReward = [id = stage.id] { open(AchievementRewardMod{id}); };
  auto badge = stageBadge(stage, 80);
  setGray(*badge, claim == Claim::Unmet);
  // The cell shows just the first reward, so a stage must have at least one. The full list is in
  // the reward window.
  auto reward = itemIcon(stage.reward.front(), 72);
  reward->setGot(claim == Claim::Done);
  reward->onIconClickCallBack(showReward);
  auto mark = richText(getLang(claim == Claim::Done ? "common_10002" : "achievement_ready"),
                       look::bodyText(17, claim == Claim::Done ? COLOR_7 : COLOR_2));
  auto cell =
      look::panel({.gap = 6, .height = 196},
                  {richText(getLang(stage.btnnum), look::bodyText(18, getQualityColor3b(stage.id))),
                   row({.gap = 8}, {badge, withDot(reward, claim == Claim::Ready)}),
                   richText(getLang("achievement_2", stage.scoresum), look::quietText(16)),
                   stack({.height = 22}, {claim == Claim::Unmet ? nullptr : mark})});
  onTap(*cell, showReward);
  return cell;
}

NodeRef stages() {
  const auto& manager = the<AchievementManager>();
  const auto all = config<AchieveStageCfg>();
  // Two different stages may be meant: reached supplies the badge and name on show, and current
  // the point total that the bar runs towards. Without either of them the page has no content.
  const auto *reached = all.find(manager.getAchieveJdIconId()),
             *current = all.find(manager.getAchieveJdId());
  if (!reached || !current) return nullptr;
  // The percentage is measured against the last stage, so the table must end with the highest
  // total, and it stops at 100: 250 points towards 200 would otherwise read 125. The factor 100.0
  // keeps the division from dropping its fraction.
  const auto points = manager.getAchievePoint();
  Nodes cells;
  for (const auto& stage : all) cells.push_back(stageCell(stage));
  return section(
      {look::panel(
           {.gap = 10, .padding = 16, .across = Align::Fill},
           {presented(reached->id, stageBadge(*reached, 120), getLang(reached->btnnum)),
            row({richText(getLang("achievement_6", points), look::bodyText(19, COLOR_5)), space(),
                 richText(getLang("achievement_7",
                                  std::min(100.0, 100.0 * points / all.last()->scoresum)))}),
            look::bar({.kind = look::BarKind::Yellow, .height = 26}, points, current->scoresum,
                      outOf(points, current->scoresum))},
           look::picture::PanelKind::Brackets),
       inColumns(std::move(cells), 3)},
      12);
}

NodeRef stageReward(const AchievementRewardMod& mod) {
  const auto* stage = config<AchieveStageCfg>().find(mod.jdId);
  if (!stage) return nullptr;
  // Sends the request and closes at once, without waiting for the response; the stages window
  // refreshes when that arrives.
  const auto claim = [id = stage->id] {
    the<AchievementManager>().reqAchievePointDrawReq(id);
    closeModule<AchievementRewardMod>();
  };
  return sheet({note(getLang("achievement_2", stage->scoresum)),
                rewards(stage->reward, {.side = look::measure::itemAsReward, .names = true}),
                row({claimButton(claimOf(*stage), claim, {.claim = getLang("team_getBtn")})})});
}

// Another player may have written every field.
NodeRef sharedCard(const AchievementShareMod& mod) {
  // The first pair of tier and progress wins over the separate tier id, which serves when the list
  // is empty.
  const KeyInt64 shown = mod.dangCiList.empty() ? KeyInt64{mod.dangCiId} : mod.dangCiList.front();
  const auto* family = config<AchieveTypeCfg>().find(mod.achieveId);
  const auto* tier = config<AchieveShowCfg>().find(shown.key);
  // Both ids may exist and still not belong together: tier 3004 sent with family 5 is refused,
  // since 3004 / 1000 is 3. Below, a negative progress is raised to 0 before it reaches the bar.
  if (!family || !tier || tier->id / 1000 != family->id) return nullptr;
  return sheet(
      {presented(5, achievementIcon(*family, tier->id, 120),
                 AchievementManager::getTierName(tier->id)),
       row({make<Label>(getLang("achievement_12", getStringByNum(mod.roleName, 24)),
                        look::bodyText(20, COLOR_5))}),
       row({.gap = 12}, {richText(achievementGoal(*tier)), achievementPoints(tier->score)}),
       family->isCounted() ? achievementBar(*tier, std::max<std::int64_t>(0, shown.value))
                           : look::bar({}, 1, 1, getLang("common_10095"))});
}

// Choosing the tab asks for the current points. The response redraws the stages, and so does the
// response to a claim.
const auto overview = dataWindow<AchievementPandectMod>(
    {.title = "achievement_1",
     .tabs = {{.label = "achievement_1",
               .page = scrollPage(stages),
               .chosen = [] { the<AchievementManager>().reqAchievePointInfoReq(); }}},
     .refreshOn = messages<AchievePointInfoRsp, AchievePointDrawRsp>()});
const auto reward =
    sheetWindow<AchievementRewardMod>({.title = "achievement_5",
                                       .content = stageReward,
                                       .refreshOn = messages<AchievePointInfoRsp>()});
const auto card =
    sheetWindow<AchievementShareMod>({.title = "commander_menuTab_text6", .content = sharedCard});

}  // namespace
}  // namespace kite
