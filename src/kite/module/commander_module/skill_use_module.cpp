/*
 * Lists the commander's skills in tabs and shows a single skill in a sheet from which it can be
 * used. The lists come from the commander manager by skill type, skillRow draws an entry, and a
 * tap on it opens the sheet that useSheet builds. Both windows read the managers when drawn and
 * are drawn again on answers and buff notifications, so using a skill changes nothing locally. The
 * list window itself keeps just two badge counts, which start from its load data, and a pointer to
 * its inner tabs.
 */
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/data_window.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "kite/module/tab_ui_module.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

// The list of the commander's skills, and the window in which one is used.
namespace kite {
namespace {

using namespace engine;
using State = CommanderSkills::SkillState;

constexpr std::int32_t strategySkills = 1, passiveSkills = 4;

// Both skill windows are closed before the chip window is opened, and the event goes out last.
void toChips() {
  closeModule<SkillUseMod>();
  closeModule<SkillListMod>();
  open(SkillChipMod{});
  dispatchEvent(EventName::HIDE_SKILLUSE_ALERT{});
}

NodeRef useSheet(const SkillUseMod& mod) {
  const auto* skill = config<SkillCfg>().find(mod.skillId);
  // An id without a config row gives no sheet.
  if (!skill) return nullptr;
  const auto level = the<CommanderManager>().chips.getChipSkillLv(skill->id);
  Nodes parts{
      presented(skill->pinzhi, skillIcon(skill->id, 120), getLang(skill->name)),
      centred(skillText(skill->id, level), look::bodyText(21, level > 0 ? COLOR_2 : COLOR_1))};
  // Level 0 means not learned, and the sheet then leads to the chips. A learned passive skill
  // takes neither branch and is left with its icon, name and text, as there is nothing to press.
  if (level == 0) {
    parts.insert(parts.end(),
                 {note(getLang("commander_10033")), dialogButton("commander_10028", toChips)});
  } else if (skill->type != passiveSkills) {
    const auto* buff = runningBuff(skill->id);
    // Null while the skill is ready, so it serves both as the bar in the sheet and as the test for
    // graying the button.
    auto cooldown = cooldownBar(skill->id, refreshScreen<SkillUseMod>);
    auto use = wideButton("bag_btn_useItem", [id = skill->id] { useSkill(id); });
    // While the buff runs, a press tells why nothing happens.
    buff ? use->setGrayLook(cooldown != nullptr) : use->setGray(cooldown != nullptr);
    if (!skill->xiaoguo.empty()) parts.push_back(note(getLang("commander_boostTroopsOut")));
    parts.insert(parts.end(),
                 {note(skillDurations(skill->id, level)), cooldown,
                  row({.gap = 12},
                      {buff ? look::pill({richText(getLang("commander_10030"), look::bodyText()),
                                          buffTime(*buff)},
                                         44)
                            : nullptr,
                       use})});
  }
  return sheet(std::move(parts));
}

NodeRef skillRow(std::int32_t id) {
  // The row is dereferenced at once, so the id must be one that SkillCfg has.
  const auto& skill = *config<SkillCfg>().find(id);
  const auto& manager = the<CommanderManager>();
  const auto state = manager.skills.checkZhuDongSkillIsUse(id);
  // Shared by the button and the whole row: the button opens the sheet and does not use the skill
  // by itself.
  const auto showSkill = [id] { open(SkillUseMod{id}); };
  // Stays empty for a learned passive skill that is not cooling down.
  NodeRef right;
  if (state == State::NotLearned)
    right = richText(getLang("commander_notLearned"), look::quietText(16));
  else if (state == State::Cooling)
    right = countdownTo(manager.skills.getSkillCdEnd(id), formatTime, refreshScreen<SkillListMod>);
  else if (skill.type != passiveSkills)
    right = look::button(getLang("bag_btn_useItem"), showSkill, {.width = 116});
  const auto level = manager.chips.getChipSkillLv(id);
  // An unlearned skill has level 0 and shows the durations of level 1 as a preview. Its text below
  // still gets the real 0, and so tells what the skill is about.
  const auto durations = skillDurations(id, std::max(1, level));
  auto words =
      column({.gap = 8, .across = Align::Start},
             {richText(getLang(skill.name), look::bodyText(22, getQualityColor3b(skill.pinzhi))),
              richText(skillText(id, level), look::bodyText(17, level > 0 ? COLOR_2 : COLOR_1)),
              durations.empty() ? nullptr : richText(durations, look::quietText(16))});
  auto line =
      look::listRow({skillIcon(id, 112), grow(words), right}, look::picture::RowKind::Normal, 150);
  onTap(*line, showSkill);
  return line;
}

auto skillsOf(std::int32_t type, Header header = {}) {
  // The manager is asked through a lambda, so the list can be fetched again and is not fixed when
  // the tabs are made.
  return listPage([type] { return the<CommanderManager>().skills.getZhuDongSkillsList(type); },
                  skillRow, {}, {.gap = 8, .padding = 14}, std::move(header));
}

// A logistics officer who could have a post.
NodeRef idleOfficer() {
  const auto& manager = the<CommanderListManager>();
  // The officers are asked for in level order and the first that passes the check is returned, so
  // there is one row at most.
  for (const auto& officer : manager.getRecruited(OfficerKind::Logistics, OfficerOrder::Level)) {
    const auto id = officer.info.id;
    if (!manager.checkHasCommanderNot(id)) continue;
    return infoRow(
        {.left = officerHead(officer, 84),
         .title = starredName(officer),
         .text = getLang("post_gives", prosperityOfPost(officer)),
         .right = look::button(getLang("commanderList_1042"),
                               [id] { open(CommanderAppointMod{id}); }, {.width = 130})});
  }
  // With no such officer the heading is left with its section title.
  return nullptr;
}

// The commander's skills as lists: those that are used, and those that always work.
class SkillListModule final : public TabUIModule {
 public:
  SkillListModule() { setTitle(getLang("common_10078")); }

 private:
  std::vector<Tab> getTabs() override {
    const auto heading = [] {
      return column({.gap = 8, .padding = {14, 12, 14, 0}, .across = Align::Fill, .width = 640},
                    {idleOfficer(), look::sectionHead(getLang("commanderList_1127"))});
    };
    return {{.label = "commander_10029",
             .page = [this] { return activePage(); },
             .chosen =
                 [this] {
                   // Choosing this tab takes the count from the load data once more. The inner
                   // tabs are switched only if activePage has built them; until then the pointer
                   // is null.
                   _addNum = loadData<SkillListMod>().addNum;
                   if (_active) _active->setFirst(firstList());
                 }},
            {.label = "commander_10093", .page = skillsOf(passiveSkills, heading), .badge = [this] {
               return _idleOfficers;
             }}};
  }

  static int firstList() {
    // The result is a tab number counted from 1: 2 is the list of skills that are used, picked if
    // the manager reports one that can be used, and 1 is the strategy skills.
    return the<CommanderManager>().skills.isCanUseSkill(CommanderSkills::usedSkills) > 0 ? 2 : 1;
  }

  std::unique_ptr<BasePage> activePage() {
    // Choosing the second tab counts as having seen what its badge announced, so both the count
    // and the mark already shown are cleared.
    auto page = std::make_unique<TabHost>(
        std::vector<Tab>{{"commander_10210", skillsOf(strategySkills)},
                         {.label = "commanderList_1127",
                          .page = skillsOf(CommanderSkills::usedSkills),
                          .chosen = [this] { _addNum = 0, _active->setUnread(2, 0); },
                          .badge = [this] { return _addNum; }}},
        look::TabsStyle{.height = 46});
    page->setFirst(firstList());
    // The pointer is taken before ownership passes to the caller. Moving the unique_ptr does not
    // move the page, so the pointer stays good for as long as the page lives.
    _active = page.get();
    return page;
  }

  void registerAll() override {
    refreshOn<PlayerSkillUseRsp, PlayerBuffAddNotify, PlayerBuffRemoveNotify,
              PlayerBuffChangeNotify, ChipSkillUpgradeRsp, ChipSkillInfoRsp>();
    addEvent<GeneralAppointRsp>([this](auto& appointed) {
      showTip(appointed.apType == 0 ? "commanderList_1047" : "commanderList_1046");
      // Counted anew before the refresh, because the badge of the passive tab reads this field.
      _idleOfficers = the<CommanderListManager>().checkHasCommanderNot();
      refresh();
    });
  }

  void doLoad() override {
    // Set before the base class loads, so that a badge drawn during loading has its number. The
    // answer to the request below is among the messages that refresh the window.
    _idleOfficers = loadData<SkillListMod>().junguanNum;
    the<CommanderManager>().chips.reqChipSkillInfoReq();
    TabUIModule::doLoad();
  }

  int _addNum = 0, _idleOfficers = 0;
  TabHost* _active = nullptr;  // the window's tabs own it
};

// The sheet holds nothing between two builds. The listed messages have useSheet run again, which
// is how the buff time and the cooldown appear after a skill was used.
const auto useWindow = sheetWindow<SkillUseMod>(
    {.title = "commander_skillUse",
     .content = useSheet,
     .refreshOn = messages<PlayerSkillUseRsp, PlayerBuffAddNotify, PlayerBuffRemoveNotify,
                           PlayerBuffChangeNotify, ChipSkillInfoRsp>()});
const ModuleRow<SkillListModule, SkillListMod> listWindow;

}  // namespace
}  // namespace kite
