/*
 * Draws the panel of development points and the two windows that open from it, one on the pace of
 * progress with shortcuts to improve it, the other a list of chores carried out with one request.
 * Points, milestones, pace and shortcuts are read from HelperManager at each draw, so the panel
 * keeps nothing itself and relies on the page around it for redraws. Only the chores window has
 * state of its own, the set of ticked chores, which its callbacks share.
 */
#include "kite/module/service_module/tasks/development.h"

#include "kite/event/service/helper.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/helper_manager.h"
#include "kite/manager/service/task_jump.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/service_module/tasks/task_row.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/service/task.h"
#include "look/widgets/check_box.h"

namespace kite {
namespace {

using namespace engine;

// Equal numbers with separate uses: the first selects the shortcuts to list, the second is the key
// under which the tip is silenced. Saving and reading that choice must use the same key.
constexpr std::int32_t paceShortcuts = 1, paceTip = 1;

// A later milestone would forfeit the earlier ones, so any waiting chest claims the lowest.
void tapMilestone(int chest) {
  auto& helper = the<HelperManager>();
  const ChestTrack track = helper.getMilestones();
  const auto* next = nextTier<ActiveTaskCfg>(helper.getDevelopRewardId());
  // With chests 1 and 2 waiting, a tap on chest 2 claims chest 1. A chest that is not waiting, or
  // a track with no next tier, falls through to the preview of the tapped chest.
  if (next && track.state(chest) == Chest::Waiting) return helper.reqDevelopReward(next->id);
  // Chests count from 1, so chest 2 reads marks[1]. The points found there serve as the row's key
  // and as the number in the title.
  const auto points = std::int32_t(track.marks[std::size_t(chest) - 1].at);
  if (const auto* milestone = config<ActiveTaskCfg>().find(points)) {
    rewardSheet(getLang("helper_milestone", points),
                {{"", milestoneReward(*milestone, the<RoleManager>().getLevel(),
                                      the<VipManager>().getOpenDays())}});
  }
}

std::string paceText() {
  const auto& helper = the<HelperManager>();
  // The state becomes part of a text key, so it is held between 1 and 6: a 0 reads "helper_pace1".
  // States 1 and 2 are amber, 3 and 4 take COLOR_1, 5 and 6 take COLOR_2.
  const int state = std::clamp(helper.getDevelopState(), 1, 6);
  const Color color = state <= 2 ? look::palette::amber : state <= 4 ? COLOR_1 : COLOR_2;
  // The speed is shown times 60 and rounded, so 0.42 appears as 25.
  return getLang("helper_pace",
                 colored(getLang("helper_pace" + std::to_string(state)), color, COLOR_7),
                 std::round(helper.getDevelopSpeed() * 60));
}

NodeRef paceSheet(const DevelopPaceMod&) {
  Nodes parts{note(getLang("helper_paceHelp")), note(paceText())};
  for (const auto* shortcut : the<HelperManager>().getShortcuts(paceShortcuts)) {
    // Copies the shortcut itself, so the tap does not depend on the pointer from the list, even
    // after the window has closed.
    const auto follow = [shortcut = *shortcut] {
      closeModule<DevelopPaceMod>();
      gotoHandler(shortcut);
    };
    parts.push_back(infoRow({.left = look::item(3, shortcut->icon),
                             .title = getLang(shortcut->name),
                             .right = claimButton(Claim::Unmet, {}, {.go = follow})}));
  }
  if (!HelperManager::getNoTipByType(paceTip)) {
    parts.push_back(row({look::checkBox(getLang("helper_noPaceTip"), false,
                                        [](bool) { HelperManager::saveNoTipByType(paceTip); })}));
  }
  return sheet(std::move(parts));
}

NodeRef choresSheet(const AssistantMod&) {
  // The checkboxes and the button must work on one set that outlives this function, hence the
  // shared pointer. It starts with each chore in it, to match boxes that are drawn ticked.
  const auto chosen = std::make_shared<std::set<std::int32_t>>();
  Nodes parts{note(getLang("helper_choresHelp"))};
  for (const auto& chore : config<xmsMainCfg>()) {
    chosen->insert(chore.id);
    const auto toggle = [chosen, id = chore.id](bool isOn) {
      if (isOn)
        chosen->insert(id);
      else
        chosen->erase(id);
    };
    parts.push_back(look::pill({look::checkBox(getLang(chore.name), true, toggle), space()}, 52));
  }
  parts.push_back(dialogButton("helper_doChores", [chosen] {
    the<HelperManager>().reqOneKeyAutoDoReq({chosen->begin(), chosen->end()});
    closeModule<AssistantMod>();
  }));
  return sheet(std::move(parts));
}

void openAssistant() {
  // Without a settings row there is no level to compare with, and the window opens.
  const auto* settings = config<xmsCommonCfg>().find(1);
  if (settings && the<RoleManager>().getLevel() < settings->openLevel)
    return showTip("common_needLevel", settings->openLevel);
  open(AssistantMod{});
}

const auto paceWindow = sheetWindow<DevelopPaceMod>({.title = "helper_paceTitle",
                                                     .content = paceSheet,
                                                     .refreshOn = messages<ActivityPaceNotify>()});
const auto choresWindow =
    sheetWindow<AssistantMod>({.title = "helper_assistant", .content = choresSheet});

}  // namespace

NodeRef developmentPanel() {
  const auto& helper = the<HelperManager>();
  const ChestTrack track = helper.getMilestones();
  const look::ButtonStyle small{.kind = look::ButtonKind::Blue, .height = 44, .width = 124};
  // The dot marks the amber states, 1 and 2, and stays away once the player has silenced the tip.
  const bool isSlow = helper.getDevelopState() <= 2 && !HelperManager::getNoTipByType(paceTip);
  auto words = column({.gap = 2, .across = Align::Start},
                      {make<Label>(getLang("helper_progress", track.value), look::titleText(22)),
                       richText(paceText(), look::quietText(16))});
  return headPanel(
      {row({.gap = 8},
           {grow(words),
            withDot(look::button(
                        getLang("helper_faster"), [] { open(DevelopPaceMod{}); }, small),
                    isSlow),
            look::button(getLang("helper_assistant"), openAssistant, small)}),
       row({chestTrack(track, tapMilestone, {.width = 560})})});
}

}  // namespace kite
