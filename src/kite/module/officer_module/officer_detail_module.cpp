#include "engine/sprite.h"
#include "kite/event/officer.h"
#include "kite/kit/colors.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/manager/commander_list_manager.h"
#include "kite/module/node_page.h"
#include "kite/module/officer_module/officer_card.h"
#include "kite/module/officer_module/officer_pages.h"
#include "kite/module/tab_ui_module.h"
#include "look/scenery/officer.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

constexpr Size stageSize{640, 430};

NodeRef turnArrow(int way, std::function<void()> turn) {
  auto arrow = make<Sprite>(look::picture::turnArrow());
  arrow->setScale(float(way), 1);
  auto area = stack({.width = 56, .height = 120}, {arrow});
  onTap(*area, std::move(turn));
  return area;
}

NodeRef traitOf(const OfficerView& officer) {
  const auto& icon = officer.cfg->texing;
  const auto name = getLang("officer_" + icon);
  return row({.gap = 8},
             {look::item(5, icon, {}, 58),
              column({.gap = 2, .across = Lie::Start},
                     {make<Label>(name, look::outlinedText(17, look::palette::brass3)),
                      make<Label>(getLang("officer_specialist"), look::outlinedText(15))})});
}

NodeRef skillColumn(const OfficerView& officer) {
  std::vector<NodeRef> icons;
  for (const auto& skill : skillsOf(officer)) {
    icons.push_back(skillIcon(skill, 62));
    icons.push_back(make<Label>(getLang(skill.cfg->name), look::outlinedText(15)));
  }
  return column({.gap = 4, .along = Lie::Start}, std::move(icons));
}

// A tap shows the talents that it sums up.
NodeRef aptitudeBadge(const OfficerView& officer) {
  auto badge = look::pill({make<Label>(getLang("commanderList_1069"), look::bodyText(16, COLOR_7)),
                           make<Label>(grouped(aptitudeOf(officer)), look::titleText(20))});
  onTap(*badge, [id = officer.info.id] { open(NewCommanderRecruitMod{id, 1}); });
  return badge;
}

NodeRef powerOf(const OfficerView& officer) {
  return row({.gap = 4},
             {make<Sprite>(look::icon("power-lightning", 24, {look::brassShades, 1.4f, 0})),
              make<Label>(grouped(ratingOf(officer)), look::titleText(22))});
}

}  // namespace

// One who serves the player. The arrows lead through all of them, in the order of the list.
class OfficerDetailModule final : public TabUIModule {
 public:
  OfficerDetailModule() { setTitle(getLang("commanderList_1079")); }

 private:
  std::vector<Tab> getTabs() override {
    const auto shown = [this](NodeRef (*page)(const OfficerView&)) {
      return nodePage([this, page]() -> NodeRef {
        const auto officer = this->officer();
        return officer ? page(*officer) : nullptr;
      });
    };
    return {{"common_10049", shown(propertiesPage)},
            {"officer_stars", shown(qualityPage)},
            {"common_10078", shown(skillsPage)}};
  }
  int firstTab() const override { return loadData<NewCommanderDetailMod>().index; }
  void registerAll() override {
    refreshOn<GeneralInfoRsp, GeneralUpgradeRsp, GeneralUpQualRsp, GeneralUpSkillRsp,
              GeneralStatusNotify>();
  }

  NodeRef initUI() override {
    return column({.across = Lie::Fill}, {_stage, grow(TabUIModule::initUI())});
  }
  void doLoad() override {
    _id = loadData<NewCommanderDetailMod>().id;
    if (officer()) return TabUIModule::doLoad();
    close();
  }
  void doRefresh() override {
    const auto shown = officer();
    if (!shown) return close();
    _stage->removeChildren();
    _stage->add(stageOf(*shown));
    TabUIModule::doRefresh();
  }

  std::optional<OfficerView> officer() const {
    auto found = the<CommanderListManager>().getCommanderDetailInfo(_id);
    return found && found->recruit ? found : std::nullopt;
  }

  NodeRef stageOf(const OfficerView& officer) {
    const auto quality = officer.info.qual;
    auto bust = make<Sprite>(look::officerBust(officer.cfg->touxiang, 400));
    auto sides = row({.padding = {0, 0, 0, 60}}, {turnArrow(-1, [this] { turn(-1); }), space(),
                                                  turnArrow(1, [this] { turn(1); })});
    const auto place = loadData<NewCommanderDetailMod>().InData;
    sides->setVisible(place.page == 0);
    auto fight = look::button(getLang("ship_fight"),
                              [=, this] {
                                const auto chosen = this->officer();
                                if (chosen && placeOfficer(*chosen, place)) close();
                              },
                              {.kind = look::ButtonKind::Green});
    fight->setVisible(place.page != 0);
    auto corners = row({.padding = {14, 14, 46, 14}, .across = Lie::Start},
                       {column({.gap = 10, .across = Lie::Start},
                               {traitOf(officer), aptitudeBadge(officer), fight}),
                        space(), skillColumn(officer)});
    auto name = column(
        {.gap = 8, .padding = {0, 0, 0, 10}, .along = Lie::End},
        {look::honour(getLang(officer.cfg->name)),
         row({look::stars(std::min(quality, GENERAL_MAX_QUALITY), GENERAL_MAX_QUALITY, 34)})});
    return stack(
        {.width = stageSize.width, .height = stageSize.height},
        {make<Sprite>(look::spotlight(quality, stageSize)),
         grow(column({.along = Lie::End}, {bust})), make<Sprite>(look::footlight(stageSize)),
         grow(sides), grow(corners), grow(name),
         grow(column({.padding = 14, .along = Lie::End, .across = Lie::End}, {powerOf(officer)}))});
  }

  void turn(int way) {
    auto& manager = the<CommanderListManager>();
    const auto all = manager.getRecruited(OfficerKind::All, manager.getListOrder());
    const auto at = std::find_if(all.begin(), all.end(),
                                 [this](auto& officer) { return officer.info.id == _id; });
    if (at == all.end()) return;
    const auto count = int(all.size());
    _id = all[std::size_t((int(at - all.begin()) + way + count) % count)].info.id;
    refresh();
  }

  const BoxRef _stage = stack({});
  std::int32_t _id = 0;
};
const ModuleRow<OfficerDetailModule, NewCommanderDetailMod> row;

}  // namespace kite
