/*
 * Lists in a side panel what else strengthens the troop: auras, buffs, crystal presets and the
 * commander's battle skills. doRefresh() reads everything from the managers and the editor's troop
 * and builds the list from scratch, so the panel keeps no state of its own besides the box of
 * rows. Its buttons send a request or open another window. The answers named in registerAll() then
 * cause the next refresh, which shows the new state.
 */
#include "kite/event/commander/commander.h"
#include "kite/event/ship/device.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/ship/yuan_jing_factory_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/showcase.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/side_page.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using Weapons = CommanderBuffs::Weapons;

// The skills that the commander uses before a battle, and the word on the button of each.
constexpr struct {
  std::int32_t id;
  const char* use;
} battleSkills[] = {{61000002, "army_69"}, {61000001, "army_70"}, {61000003, "army_71"}};

NodeRef auraCard(const GuangHuanCfg& aura) {
  auto icon = look::item(aura.pinzhi, aura.icon, {}, 56);
  auto name = richText(getLang(aura.name) + "  " + getLang("codeWord_132", aura.lvl()),
                       look::bodyText(17, getQualityColor3b(aura.pinzhi)));
  auto gives = richText(auraText(aura), look::quietText(15));
  auto card = look::listRow({icon, grow(column({.gap = 2, .across = Align::Fill}, {name, gives}))},
                            look::picture::RowKind::Normal, 84);
  const Thing unit = itemThing(aura.bingzhong);
  // The text is put together now and held by value, so a later tap doesn't need the aura's row.
  onTap(*card,
        [text = colored(unit.name, getQualityColor3b(unit.quality)) + ": " + auraText(aura)] {
          the<AlertManager>().showPureTextTipsAlert({"GuangHuanCell:onClick", text});
        });
  return card;
}

// A button for each crystal preset, and the way to the sockets.
NodeRef crystalPresetRow() {
  const auto& crystals = the<YuanJingFactoryManager>();
  Nodes buttons;
  // Presets are numbered from 1, and the number is both what the request sends and what an unused
  // preset shows as its name.
  for (std::int32_t id = 1; id <= crystalPresets; ++id) {
    const bool isInUse = id == crystals.getCurFananId();
    // A preset without a record has nothing in it: it gets a general label with its number, a
    // detail line, and a grey button.
    const bool isEmpty = !crystals.getOneFananInfo(id);
    auto button = look::button(
        isEmpty ? getLang("commander_10160") + " " + std::to_string(id) : crystals.loadoutName(id),
        [id] { the<YuanJingFactoryManager>().reqCrystalUseReq(id); },
        {.kind = isInUse ? look::ButtonKind::Green : look::ButtonKind::Blue, .textSize = 15});
    if (isEmpty) button->setDetail(getLang("commander_10209"));
    button->setGray(isEmpty);
    buttons.push_back(grow(button));
  }
  auto sockets = look::roundButton(
      "crystal-cluster", [] { open(YuanJingFactoryMod{}); }, look::ButtonKind::Yellow, 46);
  sockets->setName("crystals");
  buttons.push_back(withDot(sockets, crystals.isShowRedIcon()));
  return row({.gap = 8}, std::move(buttons));
}

// What else works for the troop: the auras of its units, the commander's buffs, the crystal
// presets, and the skills that give more buffs.
class ArmyGatherPanel final : public SidePage {
 public:
  explicit ArmyGatherPanel(ArmySettingPage& editor)
      : SidePage(editor, "ArmyGatherPanel", getLang("army_gather"), Close::OutsideTap) {}

 private:
  void registerAll() override {
    // Each of these answers can change a section below. A new button whose request is answered by
    // another event needs that event added here.
    refreshOn<PlayerSkillUseRsp, PlayerSkillResetRsp, PlayerBuffInfoRsp, ChipSkillInfoRsp,
              CrystalListRsp, CrystalUseRsp>();
  }
  NodeRef initUI() override { return scrollBeyond(780, _rows); }

  void doRefresh() override {
    auto& commander = the<CommanderManager>();
    std::vector<std::int32_t> units;
    // One id for each entry of the line-up, so a unit that stands in two places is passed twice.
    for (const auto& unit : _editor.troop().getTroopInfo().unitList) units.push_back(unit.id);
    Nodes auras;
    for (const auto* aura : commander.auras.getTroopAuras(units)) auras.push_back(auraCard(*aura));

    // The sections are appended one after another, so the old rows must go first, or each refresh
    // would add a second copy. The calls below set the order on the screen.
    _rows->removeChildren();
    addSection("army_61", std::move(auras), "army_no_auras");
    addSection("army_62", buffPills(commander.buffs.getBuffIconIdList()), "army_no_buffs");
    // Has no text for the empty case, so without such buffs the whole section, heading included,
    // is left out.
    addSection("army_63", buffPills(commander.buffs.getBuffIconIdList(Weapons::Super)));
    addSection("army_64", {crystalPresetRow()});
    // Added directly and not through addSection(), which would set the skills in two columns; each
    // takes a full row.
    _rows->add(look::sectionHead(getLang("army_65")));
    for (const auto& [id, use] : battleSkills) {
      const auto* skill = config<SkillCfg>().find(id);
      // A skill without a config row is passed over, and the others still appear.
      if (!skill) continue;
      _rows->add(infoRow({.left = skillIcon(id, look::measure::itemInRow),
                          .title = getLang(skill->name),
                          .text = skillText(id, commander.chips.getChipSkillLv(id)),
                          .right = skillButton(id, use)}));
    }
  }

  // An empty section shows the text `noneKey`, or is left out if there is none.
  void addSection(const char* titleKey, Nodes parts, const char* noneKey = nullptr) {
    if (parts.empty() && !noneKey) return;
    _rows->add(look::sectionHead(getLang(titleKey)));
    _rows->add(parts.empty() ? look::inset({.padding = 12}, {richText(getLang(noneKey))})
                             : inColumns(std::move(parts), 2));
  }

  // Chooses among three forms: a skill not yet learned gets a button that opens SkillChipMod, a
  // ready one gets its use button, and any other state gets that button in grey above a countdown.
  NodeRef skillButton(std::int32_t id, const char* useKey) {
    using State = CommanderSkills::SkillState;
    constexpr float width = 136;
    const auto& commander = the<CommanderManager>();
    const auto state = commander.skills.checkZhuDongSkillIsUse(id);
    if (state == State::NotLearned)
      return look::button(getLang("commander_10028"), [] { open(SkillChipMod{}); },
                          {.kind = look::ButtonKind::Blue, .width = width});
    auto use =
        look::button(getLang(useKey), [id] { the<CommanderManager>().skills.reqToUseSkill(id); },
                     {.width = width});
    if (state == State::Ready) return use;
    use->setGray(true);
    // At the end of the countdown the panel refreshes, so the state is read again and a skill that
    // has become ready gets its plain button back without a tap.
    auto left =
        countdownTo(commander.skills.getSkillCdEnd(id), formatTime, guard([this] { refresh(); }));
    left->setStyle(look::bodyText(16, look::palette::amber));
    return column({.gap = 2}, {use, left});
  }

  // Handed out once by initUI() and kept for the panel's life; doRefresh() exchanges only its
  // children.
  const BoxRef _rows = column({.gap = 8, .padding = {12, 8, 12, 16}, .across = Align::Fill}, {});
};

}  // namespace

// The class stays private to this source file, and callers handle the panel as a SidePage that
// they own.
std::unique_ptr<SidePage> gatherPanel(ArmySettingPage& editor) {
  return std::make_unique<ArmyGatherPanel>(editor);
}

}  // namespace kite
