/*
 * Shows one officer in a dialog: talents, skills and motto, and for one still to be recruited
 * either the unmet conditions or the price. officer() decides on each refresh whether he comes
 * from the commander list by id or from a shared record in the module's data. doRefresh then
 * empties the body and builds it anew, so the helpers above the class keep no state and return new
 * nodes. When no officer can be found the dialog closes itself.
 */
#include "kite/config/role/role.h"
#include "kite/core/number.h"
#include "kite/event/officer/officer.h"
#include "kite/game/answers.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/build.h"
#include "kite/module/dialog_module.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/showcase.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Compared with isShareType in the module's data, so the numbers 0, 1 and 2 must stay as they are.
enum Mode : std::int32_t { Recruiting, Looking, Deploying };  // isShareType

struct Talent {
  std::string name;
  // A talent without a highest of its own is measured against highestTalent.
  std::int64_t value, highest = highestTalent;
};

std::vector<Talent> talentsOf(const OfficerView& officer) {
  const auto& cfg = *officer.cfg;
  // There is always a first entry. A nonzero daibing_zz wins and has the tactic capacity added;
  // otherwise fanrongdu_zz is shown, and if that is zero too the entry has no name and the value
  // 0.
  std::vector<Talent> talents{
      cfg.daibing_zz != 0
          ? Talent{getLang("commanderList_1081"), cfg.daibing_zz + tacticCapacityOf(officer)}
          : Talent{cfg.fanrongdu_zz != 0 ? getLang("commanderList_1082") : "", cfg.fanrongdu_zz}};
  // Given as both value and highest, so its bar is full. A zero effect adds no entry.
  if (const auto initiative = strategicEffect(officer, INITIATIVE, Learned::Top))
    talents.push_back({getLang("commanderList_1080"), initiative, initiative});
  for (const auto& property : propertiesOf(officer)) {
    const auto* row = RoleManager::getPropertyCfgById(property.propId);
    talents.push_back({row ? getLang(row->attrDes) : "", property.base});
  }
  return talents;
}

// Two in a line; the first is alone if it has to be.
NodeRef talentBars(const std::vector<Talent>& talents) {
  std::vector<NodeRef> lines, line;
  for (std::size_t i = 0; i < talents.size(); ++i) {
    const auto& [name, value, highest] = talents[i];
    auto style = look::bodyText(16, COLOR_7);
    style.width = 128;
    style.align = TextAlign::Right;
    // An empty name skips the template but keeps its label of width 128, so the bars stay aligned.
    line.push_back(grow(row(
        {.gap = 8}, {make<Label>(name.empty() ? name : getLang("commanderList_1088", name), style),
                     grow(look::bar({.kind = look::BarKind::Blue, .height = 24}, double(value),
                                    double(highest), grouped(value)))})));
    // Closes a line when the talents left, this one included, are odd in number. Five talents give
    // {0}, {1, 2}, {3, 4}, because 5, 3 and 1 are left at i = 0, 2 and 4; four give {0, 1}, {2,
    // 3}. At the last talent 1 is left, so nothing stays behind in line.
    if ((talents.size() - i) % 2 == 1) lines.push_back(row({.gap = 8}, std::exchange(line, {})));
  }
  return look::inset({.gap = 8, .padding = {6, 12, 14, 12}, .across = Align::Fill},
                     std::move(lines));
}

NodeRef skillRow(const OfficerView& officer) {
  std::vector<NodeRef> skills;
  for (const auto& skill : skillsOf(officer))
    skills.push_back(grow(captioned(skillIcon(skill, 68), getLang(skill.cfg->name))));
  return row(std::move(skills));
}

std::string conditionText(const Need& need) {
  if (need.kind == NeedKind::Chapter) {
    const auto name = the<Things>().find(need.kind, need.id).name;
    return getLang("commanderList_1006", name.empty() ? grouped(need.id) : name);
  }
  // Whatever is neither a chapter nor the Academy is read as a rank, with count as the key of its
  // row.
  if (need.id == Academy) return getLang("commanderList_1005", need.count);
  const auto* rank = RoleManager::getJunXianCfg(need.count);
  return getLang("commanderList_1007", rank ? getLang(rank->name) : "");
}

}  // namespace

// Somebody whom the player could recruit, with what that takes; or anybody who is only looked at.
class OfficerRecruitModule final : public DialogModule {
  NodeRef initUI() override { return _body; }
  void registerAll() override {
    refreshOn<BagChangeNotify, GeneralStatusNotify, BuildUpgrateNotify>();
    on<GeneralRecruitRsp>(ifAskedHere([this] { close(); }));
  }

  std::optional<OfficerView> officer() const {
    const auto& mod = loadData<NewCommanderRecruitMod>();
    // An id of 0 in the shared record means that there is none, and mod.id is looked up instead.
    if (mod.shared.id == 0) return the<CommanderListManager>().getCommanderDetailInfo(mod.id);
    // A copy, because the skills may be filled in below and the module's data must stay as it was.
    auto record = mod.shared;
    const auto* own = the<CommanderListManager>().getJunGuanInfo(record.id);
    // Without a skill list of its own, the record borrows the skills of the player's officer with
    // the same id, if there is one.
    if (own && !mod.hasSkillList) record.skill = own->skill;
    return officerView(std::move(record));
  }

  void doRefresh() override {
    const auto shown = officer();
    if (!shown) return close();
    const auto& mod = loadData<NewCommanderRecruitMod>();
    const bool isOwn = mod.shared.id == 0;
    // Once he is recruited, the next refresh takes away the price and changes the title.
    const bool recruits = mod.isShareType == Recruiting && isOwn && !shown->recruit;
    setTitle(getLang(recruits ? "commanderList_1089" : "commanderList_1079"));

    _body->removeChildren();
    _body->add(row({officerStage(*shown, {580, 330}, aptitudeBadge(aptitudeOf(*shown)))}));
    _body->add(look::sectionHead(getLang("commanderList_1069")));
    _body->add(talentBars(talentsOf(*shown)));
    if (shown->isLogistics()) _body->add(note(getLang("officer_logistics_text")));
    _body->add(skillRow(*shown));
    _body->add(motto(*shown));
    if (recruits) addPrice(*shown);
    // Needs both the mode and an editor to deploy into; the button gets close() to call.
    if (mod.isShareType == Deploying && mod.InData.editor != EditorNumber::None) {
      _body->add(row({fightButton(*shown, mod.InData, [this] { close(); },
                                  {.height = look::measure::largeButton, .width = 260})}));
    }
  }

  // The conditions while one is unmet, then the price. Medals that he wants to see are part of it.
  void addPrice(const OfficerView& officer) {
    auto conditions = recruitConditions(*officer.cfg);
    // Items are taken out before the check, so ready depends on the other conditions alone.
    // Whether the items suffice is asked by isEnoughItem below.
    std::erase_if(conditions, [](auto& need) { return need.kind == NeedKind::Item; });
    const bool ready = missing(conditions, ownedAmount).empty();
    _body->add(look::sectionHead(getLang(ready ? "kit_cost" : "officer_requires")));
    if (ready) {
      _body->add(costStrip(needsOf(officer.cfg->xiaohao)));
    } else {
      for (const auto& need : conditions) {
        const bool met = ownedAmount(need.kind, need.id) >= need.count;
        _body->add(row({make<Label>(conditionText(need),
                                    look::bodyText(look::type::body, met ? COLOR_2 : COLOR_6))}));
      }
    }

    const auto id = officer.info.id;
    auto recruit = wideButton("commanderList_1004", [id] {
      the<CommanderListManager>().reqRecruit(id, RecruitFor::Items);
    });
    // Gray for either of two reasons: a condition is unmet, or the items don't suffice.
    recruit->setGrayLook(!ready || !CommanderListManager::isEnoughItem(officer));
    const auto gold = officer.cfg->jinbicost;
    auto buy =
        wideButton("commanderList_1004_1", [=] { askForGold(id, gold); }, look::ButtonKind::Blue);
    setPrice(*buy, {GameDef::ITEM_GOLD, gold});
    // Depends on the gold price alone, not on ready; a price of 0 means that gold can't buy him.
    buy->setVisible(gold > 0);
    _body->add(row({.gap = 20}, {recruit, buy}));
  }

  // Static, and its callbacks copy id and gold, so they don't rely on the dialog still being there
  // when the player answers.
  static void askForGold(std::int32_t id, std::int64_t gold) {
    ask({.name = "NewCommanderRecruitModule.onClickBtnGold",
         .text = getLang("store_tips", gold),
         .still =
             [=] {
               // Looked up afresh on each call. It turns false once he is recruited or his price
               // differs from the one in the question, so the player can't agree to an outdated
               // amount.
               const auto officer = the<CommanderListManager>().getCommanderDetailInfo(id);
               return officer && !officer->recruit && officer->cfg->jinbicost == gold;
             },
         .yes = [=] { the<CommanderListManager>().reqRecruit(id, RecruitFor::Gold); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         .price = {GameDef::ITEM_GOLD, gold}});
  }

  const BoxRef _body = column({.gap = 12, .padding = {16, 12, 16, 20}, .across = Align::Fill}, {});
};
const ModuleRow<OfficerRecruitModule, NewCommanderRecruitMod> row;

}  // namespace kite
