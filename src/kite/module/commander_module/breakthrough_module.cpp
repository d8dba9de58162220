#include "kite/event/commander.h"
#include "kite/event/role.h"
#include "kite/kit/colors.h"
#include "kite/kit/costs.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/commander_tupo_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/module/data_window.h"
#include "kite/rule/build.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

// The chains of tasks beyond the highest level.
namespace kite {
namespace {

using namespace engine;

std::vector<TupoOpenCfg> allChains() {
  std::vector<TupoOpenCfg> rows;
  for (const auto& row : config<TupoOpenCfg>()) rows.push_back(row);
  return rows;
}

NodeRef progress(const CommandTuPoTaskRsp& task) {
  const auto* deed = deedOf(task.keyId);
  if (!deed) return nullptr;
  auto text = make<Label>("", look::bodyText(17));
  text->setRich(getLang(deed->name, deed->canshu) + " " + progressText(task.curVal, deed->canshu));
  return text;
}

NodeRef chainRow(const TupoOpenCfg& row) {
  auto& manager = the<CommanderTuPoManager>();
  const auto chain = Chain(row.id);
  const auto* task = manager.getTaskProInfo(chain);
  NodeRef right;
  if (manager.getTaskStateByType(chain)) {
    right = make<Label>(getLang("breakthrough_complete"), look::bodyText(18, COLOR_2));
  } else if (manager.getTaskIsActivityByType(chain)) {
    auto finish =
        look::button(getLang("breakthrough_finish"),
                     [chain] { the<CommanderTuPoManager>().reqCommandTuPoTaskCompletedReq(chain); },
                     {.kind = look::ButtonKind::Green, .width = 124});
    finish->setGray(!manager.isCanFinishByTaskType(chain));
    right = finish;
  } else {
    auto begin =
        look::button(getLang("breakthrough_begin"),
                     [chain] { the<CommanderTuPoManager>().reqCommandTuPoActiveTaskReq(chain); },
                     {.width = 124});
    begin->setGray(role().dengJi < MaxLv || role().SilingDengJi < row.openlv);
    right = begin;
  }
  return infoRow({.left = look::item(5, row.icon),
                  .title = getLang(row.name),
                  .text = getLang(row.text),
                  .under = task ? progress(*task) : nullptr,
                  .right = right});
}

// Once his own chain is complete, the commander rises again and again.
NodeRef ownBreakthrough() {
  const auto* next = config<RenwuTupoCfg>().find(std::int32_t(role().SilingDengJi) + 1);
  if (!next || !the<CommanderTuPoManager>().getTaskStateByType(Chain::Commander)) return nullptr;
  auto rise = look::button(getLang("breakthrough_rise"),
                           [] { the<CommanderTuPoManager>().reqCommandTuPoUpgradeReq(); },
                           {.height = look::measure::largeButton, .width = 200});
  return row({.gap = 12, .padding = {14, 14, 14, 0}}, {grow(costStrip(needsOf(next->cost))), rise});
}

}  // namespace

const auto breakthroughs = dataWindow<TuPoDetailTaskMod>(
    {.title = "breakthrough_title",
     .header = ownBreakthrough,
     .tabs = {{.label = "breakthrough_title",
               .page = listPage(allChains, chainRow, {},
                                {.heights = ListStyle::Heights::Own, .gap = 8, .padding = 14}),
               .chosen = [] { the<CommanderTuPoManager>().reqCommandTuPoTaskListReq(); }}},
     .refreshOn = messages<CommandTuPoTaskListRsp, CommandTuPoTaskRsp, CommandTuPoTaskCompletedRsp,
                           PlayerAttrNotify>()});

}  // namespace kite
