/*
 * Describes two upgrade windows, one for command and one for modification chips, as data for
 * stepWindow. For each, a function works out the next step from the player's present level and
 * returns nothing when there is none to take. The window's entry then adds the requests to send
 * and the messages after which the step is worked out again. Both show the icon at the present and
 * the next level, with the gains between them.
 */
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/commander_module/profile.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/data_window.h"
#include "kite/module/step_window.h"
#include "look/widgets/item.h"

// The windows in which the commander's command and modification chips are upgraded.
namespace kite {
namespace {

using namespace engine;

// Each bonus beside what it was before.
Nodes compared(const std::vector<ItemCount>& now, const std::vector<ItemCount>& next) {
  Nodes lines;
  // Pairs the lists by position, so both must name their properties in the same order. What the
  // present level lacks starts at 0: nothing now and 50 next gives a line from 0 to 50.
  for (std::size_t at = 0; at < next.size(); ++at)
    lines.push_back(propertyLine(next[at].id, at < now.size() ? double(now[at].count) : 0,
                                 double(next[at].count)));
  return lines;
}

// Gold may make up for missing books, but not for the player's level.
Step withBooks(Needs needs, std::string buyAlert) {
  Step step{.needs = std::move(needs), .buyAlert = std::move(buyAlert)};
  // Reads step.needs, because the parameter has been moved from. A needed level of 30 with the
  // player at 28 sets the blocking text with 30 in it.
  for (const auto& [kind, id, count] : step.needs)
    if (kind == NeedKind::Level && ownedAmount(kind, id) < count)
      step.blocked = getLang("commander_10176", count);
  return step;
}

NodeRef atLevel(int quality, const std::string& icon, std::int64_t level) {
  auto frame = look::item(quality, icon, {}, 104);
  frame->setLevel(getLang("codeWord_132", level));
  return frame;
}

std::optional<Step> nextCommand(const CaptainUpgradeMod&) {
  const auto level = role().tongShuai;
  Step step = withBooks(commandNeeds(), "CommanderCell:buy");
  if (step.needs.empty()) return {};
  // The table gives just the gain, which is added to the player's total: from 500 to 560 with a
  // total of 2000, the line shows 2000, 2060 and +60.
  const auto gain = commandTroops(level + 1) - commandTroops(level);
  step.now = atLevel(5, "rally-the-troops", level);
  step.next = atLevel(5, "rally-the-troops", level + 1);
  step.lines = {attributeLine(getLang("talent_8"), grouped(role().daiBing),
                              grouped(role().daiBing + gain), "+" + grouped(gain), "minions")};
  return step;
}

std::optional<Step> nextModificationLevel(const ChipExUpgradeMod& mod) {
  const auto& manager = the<CommanderManager>();
  const auto level = manager.modifications.chipLevel(mod.id);
  const auto needs = nextModification(mod.id, level);
  // Without needs there is no next level, and a chip that is not active cannot be raised either.
  if (needs.empty() || !manager.modifications.getGZXinPianIsActive(mod.id)) return {};
  const auto unitAt = [&](std::int64_t shown) {
    auto frame = itemIcon({mod.id, 0}, 104);
    frame->setLevel(getLang("codeWord_132", shown));
    return frame;
  };
  // Filled by position: now, next, lines, needs. A change to the order of the fields in Step has
  // to be followed here.
  Step step{unitAt(level), unitAt(level + 1),
            compared(modificationBonus(mod.id, level), modificationBonus(mod.id, level + 1)),
            needs};
  // Asked for the level to come, so the note tells what this upgrade would bring.
  if (const auto instant = instantRemodeling(mod.id, level + 1); !instant.empty())
    step.lines.push_back(note(instant));
  return step;
}

// Buying sends the same request as upgrading, but lets gold cover what is missing. The window
// follows the bag and the player's attributes, not an answer of its own.
const auto command = stepWindow<CaptainUpgradeMod>(
    {.title = "commander_command_title",
     .button = "equip_upgrade",
     .step = nextCommand,
     .send = [](auto&) { the<CommanderManager>().reqCaptainUpgradeReq(); },
     .refreshOn = messages<BagChangeNotify, PlayerAttrNotify>(),
     .buy = [](auto&) { the<CommanderManager>().reqCaptainUpgradeReq(Pay::GoldForMissing); },
     .isOneOfMany = true});

const auto modification = stepWindow<ChipExUpgradeMod>(
    {.title = "modification_title",
     .button = "equip_raise",
     .step = nextModificationLevel,
     .send =
         [](auto& mod) {
           // The target level is worked out when the button is pressed, so it fits the chip's
           // level at that moment.
           auto& manager = the<CommanderManager>();
           manager.modifications.reqChipExUpgradeReq(mod.id,
                                                     manager.modifications.chipLevel(mod.id) + 1);
         },
     .refreshOn = messages<ChipExUpgradeRsp, BagChangeNotify, PlayerAttrNotify>()});

}  // namespace
}  // namespace kite
