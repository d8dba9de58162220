#include "engine/sprite.h"
#include "kite/config/role.h"
#include "kite/event/officer.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/costs.h"
#include "kite/kit/lang.h"
#include "kite/manager/commander_list_manager.h"
#include "kite/manager/owned.h"
#include "kite/manager/role_manager.h"
#include "kite/message/bag.h"
#include "kite/module/celebration.h"
#include "kite/module/dialog_module.h"
#include "kite/module/officer_module/officer_card.h"
#include "look/scenery/officer.h"
#include "look/widgets/bar.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

NodeRef talentBar(const std::string& name, std::int64_t value) {
  auto text = make<Label>(name, look::bodyText(16, COLOR_7));
  return grow(column({.gap = 4, .across = Lie::Fill},
                     {text, look::bar({.kind = look::BarKind::Yellow, .height = 20}, double(value),
                                      double(highestTalent), std::to_string(value))}));
}

std::vector<NodeRef> talents(const OfficerView& officer) {
  std::vector<NodeRef> bars{
      officer.isLogistics() ? talentBar(getLang("commanderList_1082"), officer.cfg->fanrongdu_zz)
                            : talentBar(getLang("commanderList_1081"), officer.cfg->daibing_zz)};
  const auto initiative = strategicEffect(officer, INITIATIVE, Learned::Top);
  bars.push_back(initiative > 0 ? talentBar(getLang("commanderList_1080"), initiative) : space());
  for (const auto& property : propertiesOf(officer)) {
    const auto* row = RoleManager::getPropertyCfgById(property.propId);
    bars.push_back(talentBar(row ? getLang(row->attrDes) : "", property.base));
  }
  std::vector<NodeRef> lines;
  for (std::size_t i = 0; i + 1 < bars.size(); i += 2)
    lines.push_back(row({.gap = 24}, {bars[i], bars[i + 1]}));
  return lines;
}

std::string conditionText(const Need& need) {
  if (need.kind == NeedKind::Chapter) {
    const auto name = the<Things>().find(need.kind, need.id).name;
    return getLang("commanderList_1006", name.empty() ? std::to_string(need.id) : name);
  }
  if (need.kind == NeedKind::Item)
    return getLang("officer_medals", itemThing(need.id).name, need.count);
  if (need.id == Academy) return getLang("commanderList_1005", need.count);
  const auto* rank = RoleManager::getJunXianCfg(need.count);
  return getLang("commanderList_1007", rank ? getLang(rank->name) : "");
}

const auto welcome = celebration<NewCommanderMod>([](auto& mod) -> std::optional<Celebration> {
  const auto officer = the<CommanderListManager>().getCommanderDetailInfo(mod.index);
  if (!officer) return {};
  return Celebration{.quality = officer->info.qual,
                     .picture = make<Sprite>(look::officerBust(officer->cfg->touxiang, 440)),
                     .title = getLang("officer_new"),
                     .name = getLang(officer->cfg->name),
                     .text = getLang("officer_joins")};
});

}  // namespace

// Somebody whom the player could recruit, with what that takes; or anybody who is only looked at.
class OfficerRecruitModule final : public DialogModule {
  NodeRef initUI() override { return _body; }
  void registerAll() override {
    refreshOn<BagChangeNotify>();
    on<GeneralRecruitRsp>([this] { close(); });
  }

  std::optional<OfficerView> officer() const {
    const auto& mod = loadData<NewCommanderRecruitMod>();
    if (mod.shared.id != 0) return officerView(mod.shared);
    return the<CommanderListManager>().getCommanderDetailInfo(mod.id);
  }

  void doRefresh() override {
    const auto shown = officer();
    if (!shown) return close();
    const auto& mod = loadData<NewCommanderRecruitMod>();
    const bool recruits = mod.isShareType == 0 && mod.shared.id == 0 && !shown->recruit;
    setTitle(getLang(recruits ? "commanderList_1089" : "commanderList_1079"));
    _body->removeChildren();
    _body->add(headOf(*shown));
    for (auto& line : talents(*shown)) _body->add(line);
    _body->add(row({make<Label>("\"" + getLang(shown->cfg->mingyan) + "\"", look::quietText())}));
    if (recruits) addPrice(*shown);
  }

  static NodeRef headOf(const OfficerView& officer) {
    std::vector<NodeRef> skills;
    for (const auto& skill : skillsOf(officer)) skills.push_back(skillIcon(skill, 68));
    auto name =
        make<Label>(officerName(officer),
                    look::bodyText(look::type::rowTitle, getQualityColor3b(officer.info.qual)));
    auto aptitude =
        row({.gap = 8}, {make<Label>(getLang("commanderList_1069"), look::quietText(19)),
                         make<Label>(std::to_string(aptitudeOf(officer)), look::titleText())});
    return row({.gap = 18}, {officerCard(officer),
                             grow(column({.gap = 12, .across = Lie::Start},
                                         {name, aptitude, row({.gap = 10}, std::move(skills))}))});
  }

  void addPrice(const OfficerView& officer) {
    auto& manager = the<CommanderListManager>();
    const bool ready = manager.isJGCanRecruit(officer);
    _body->add(look::sectionHead(getLang("officer_requires")));
    for (const auto& need : recruitConditions(*officer.cfg)) {
      const bool met = ownedAmount(need.kind, need.id) >= need.count;
      _body->add(make<Label>(conditionText(need),
                             look::bodyText(look::type::body, met ? COLOR_2 : COLOR_6)));
    }
    if (ready) _body->add(costStrip(needsOf(officer.cfg->xiaohao)));

    const auto id = officer.info.id;
    auto recruit =
        look::button(getLang("commanderList_1004"),
                     [id] { the<CommanderListManager>().reqRecruit(id, RecruitFor::Items); },
                     {.height = look::measure::largeButton, .width = 240});
    recruit->setGray(!ready || !manager.isEnoughItem(officer));
    const auto gold = officer.cfg->jinbicost;
    auto buy = look::button(
        getLang("commanderList_1004_1"), [=] { askForGold(id, gold); },
        {.kind = look::ButtonKind::Blue, .height = look::measure::largeButton, .width = 240});
    buy->setDetail(formatNumber(double(gold)), "gold-bar");
    buy->setVisible(gold > 0);
    _body->add(row({.gap = 20}, {recruit, buy}));
  }

  static void askForGold(std::int32_t id, std::int64_t gold) {
    ask({.name = "NewCommanderRecruitModule.onClickBtnGold",
         .text = getLang("store_tips", gold),
         .still =
             [=] {
               const auto officer = the<CommanderListManager>().getCommanderDetailInfo(id);
               return officer && !officer->recruit && officer->cfg->jinbicost == gold;
             },
         .yes = [=] { the<CommanderListManager>().reqRecruit(id, RecruitFor::Gold); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  }

  const BoxRef _body = column({.gap = 12, .padding = {20, 18}, .across = Lie::Fill}, {});
};
const ModuleRow<OfficerRecruitModule, NewCommanderRecruitMod> row;

}  // namespace kite
