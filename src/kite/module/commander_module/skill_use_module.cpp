#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/celebration.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "kite/module/step_window.h"
#include "look/widgets/panel.h"

// The windows of one skill: its use, its chips, and a chip that was won.
namespace kite {
namespace {

using namespace engine;

NodeRef head(const SkillCfg& skill) {
  return presented(skill.pinzhi, skillIcon(skill.id, 120), getLang(skill.name));
}

const PlayerBuff* runningBuff(std::int32_t skillId) {
  const auto& manager = the<CommanderManager>();
  return manager.buffs.getSkillBuffInfo(manager.skills.getSkillBuffId(skillId));
}

void toLearn(std::int32_t skillId) {
  closeModule<SkillUseMod>();
  openSkill(skillId);
}

NodeRef action(std::int32_t id) {
  using State = CommanderSkills::SkillState;
  const auto& manager = the<CommanderManager>();
  const auto state = manager.skills.checkZhuDongSkillIsUse(id);
  if (state == State::NotLearned)
    return wideButton(
        "commander_10028", [id] { toLearn(id); }, look::ButtonKind::Blue);
  if (state == State::Ready)
    return wideButton("bag_btn_useItem", [id] {
      if (runningBuff(id)) return the<TipsWordManager>().showKey("commander_10035");
      the<CommanderManager>().skills.reqToUseSkill(id);
    });
  auto left = countdownTo(
      manager.skills.getSkillCdEnd(id),
      [](double seconds) { return getLang("commander_ready", formatTime(seconds)); },
      [] {
        if (auto* window = the<ModuleManager>().getModule(typeName<SkillUseMod>()))
          window->refresh();
      });
  left->setColor(look::palette::amber);
  return look::pill({left}, 44);
}

NodeRef useSheet(const SkillUseMod& mod) {
  const auto* skill = config<SkillCfg>().find(mod.skillId);
  if (!skill || skill->type != CommanderSkills::usedSkills) return nullptr;
  const auto level = std::max(1, the<CommanderManager>().chips.getChipSkillLv(skill->id));
  const auto* gift = config<BuffCfg>().find(buffOf(skill->id, level));
  const auto* buff = runningBuff(skill->id);
  return sheet({head(*skill), centred(skillText(skill->id, level), look::bodyText(21, COLOR_2)),
                attributeLine(getLang("commander_lasts"), formatTime(gift ? double(gift->time) : 0),
                              {}, {}, "hourglass"),
                attributeLine(getLang("commander_cooldown"), formatTime(double(skill->time)), {},
                              {}, "stopwatch"),
                row({.gap = 12, .padding = {0, 6, 0, 0}},
                    {buff ? look::pill({richText(getLang("commander_10030"), look::bodyText()),
                                        buffTime(*buff)},
                                       44)
                          : nullptr,
                     action(skill->id)})});
}

NodeRef chipCell(const ChipSkill& skill, const XinPianSkillCfg& row, std::int32_t position) {
  const auto at = std::size_t(position) - 1;
  const ItemCount price = row.newcost[at];
  const auto owned = itemThing(price.id).owned;
  const bool isSet = hasChip(skill, position);
  auto icon = itemIcon({price.id, 0}, 72);
  setGray(*icon, !isSet);
  auto set = look::button(
      getLang("commander_activate"),
      [=, id = skill.id] {
        payFor(needsOf({price}),
               [=] { the<CommanderManager>().chips.reqChipSkillActivateReq(id, position); });
      },
      {.kind = owned < price.count ? look::ButtonKind::Blue : look::ButtonKind::Yellow,
       .width = 130});
  set->setName("chip" + std::to_string(position));
  auto state =
      isSet ? richText(getLang("commander_chipSet"), look::bodyText(18, COLOR_2))
            : column({.gap = 2}, {richText(costText(owned, price.count), look::bodyText(17)), set});
  auto gives =
      at < row.newshuxing.size() ? propertyText({row.newshuxing[at]}) : itemThing(price.id).name;
  return look::inset(
      {.gap = 8, .padding = 12},
      {engine::row({.gap = 14, .height = 76}, {icon, stack({.width = 130}, {state})}),
       richText(gives, look::bodyText(16, isSet ? COLOR_1 : COLOR_7))});
}

NodeRef chipSheet(const SkillActiveMod& mod) {
  const auto* row = config<SkillCfg>().find(mod.skillId);
  const auto* chips = config<XinPianSkillCfg>().find(mod.skillId);
  if (!row || !chips || std::ssize(chips->newcost) != chipPositions) return nullptr;
  const auto skill = the<CommanderManager>().chips.getChipSkill(mod.skillId);
  Nodes cells;
  for (std::int32_t position = 1; position <= chipPositions; ++position)
    cells.push_back(chipCell(skill, *chips, position));
  const auto learn = [id = skill.id] {
    closeModule<SkillActiveMod>();
    openSkill(id);
  };
  return sheet({head(*row), note(getLang(row->dec)), inColumns(std::move(cells), 2),
                hasAllChips(skill)
                    ? engine::row({wideButton("commander_10028", learn)})
                    : centred(getLang("commander_opens_" + std::to_string(chips->kaiqileixing)),
                              look::bodyText(17, COLOR_5))});
}

// Links name it by number, so it may be any item.
std::optional<Celebration> wonChip(const GetSkillChipMod& mod) {
  const Thing chip = itemThing(mod.index);
  if (chip.name.empty()) return {};
  return Celebration{
      .quality = chip.quality,
      .picture = column({.padding = {0, 0, 0, 90}}, {look::item(chip.quality, chip.icon, {}, 200)}),
      .title = getLang("commander_chipWon"),
      .name = chip.name,
      .text = chip.text};
}

const auto use = sheetWindow<SkillUseMod>(
    {.title = "commander_skillUse",
     .content = useSheet,
     .refreshOn = messages<PlayerSkillUseRsp, PlayerBuffAddNotify, PlayerBuffRemoveNotify,
                           PlayerBuffChangeNotify, ChipSkillInfoRsp>()});
const auto chips = sheetWindow<SkillActiveMod>(
    {.title = "commander_chips",
     .content = chipSheet,
     .refreshOn = messages<ChipSkillInfoRsp, ChipSkillActivateRsp, BagChangeNotify>()});
const auto won = celebration<GetSkillChipMod>(wonChip, {.audioId = 3073});

}  // namespace
}  // namespace kite
