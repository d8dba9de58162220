#include "engine/sprite.h"
#include "kite/event/build.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/costs.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/build_manager.h"
#include "kite/manager/guide_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/message/bag.h"
#include "kite/module/build_module/timed_row.h"
#include "kite/module/dialog_module.h"
#include "look/scenery/buildings.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

constexpr Size pictureSize{232, 196};

NodeRef picture(const BuildingRecord& building, const JianZhuLeiXingCfg& type) {
  const auto art = look::building(type.model, look::grandeur(building.lv)).picture;
  const float scale = std::min((pictureSize.width - 20) / art->size.width,
                               (pictureSize.height - 28) / art->size.height);
  auto shown = make<Sprite>();
  shown->setPictureKeepSize(art);
  shown->setSize({art->size.width * scale, art->size.height * scale});
  auto level = make<Label>(getLang("common_role_level", building.lv),
                           look::outlinedText(look::type::body, look::palette::brass3));
  return look::inset(
      {.width = pictureSize.width, .height = pictureSize.height},
      {stack(
          {.across = Lie::End, .height = pictureSize.height},
          {shown, column({.padding = {0, 0, 0, 8}, .along = Lie::End, .height = pictureSize.height},
                         {level})})});
}

std::string percent(std::int64_t rate) { return "+" + propertyValueText(2, double(rate)); }

// What the next level is good for.
std::vector<NodeRef> gains(const BuildingRecord& building, const BuildStep* next) {
  std::vector<NodeRef> lines;
  const auto line = [&](const char* name, std::string now, std::string then) {
    lines.push_back(attributeLine(getLang(name), std::move(now), next ? std::move(then) : ""));
  };
  const auto* growth = config<JianZhuShengJiCfg>().find(building.type);
  line("build_level", std::to_string(building.lv), std::to_string(building.lv + 1));
  if (growth && growth->speed > 0) {
    line("build_speed_bonus", percent(growth->speed * building.lv),
         percent(growth->speed * (building.lv + 1)));
  }
  if (growth && growth->yield > 0) {
    line("build_yield", formatNumber(double(growth->yield * building.lv)),
         formatNumber(double(growth->yield * (building.lv + 1))));
  }
  return lines;
}

}  // namespace

// One building: what its next level brings and takes, and the step itself.
class BuildModule final : public DialogModule {
  NodeRef initUI() override { return _content; }
  void registerAll() override {
    refreshOn<BuildUpgrateNotify, BuildAddQueueRsp, BagChangeNotify, PlayerAttrNotify,
              EventName::BUILD_HELPED>();
    on<BuildUpgrateRes>([this](auto& answer) {
      const bool stays = answer.result != 1 || the<GuideManager>().isBeginning();
      stays ? refresh() : close();
    });
  }

  std::int32_t id() const {
    const auto& [buildId, index] = loadData<BuildMod>();
    return buildId != 0 ? buildId : index != 0 ? index : ControlCentre;
  }
  void doRefresh() override {
    const auto& base = the<BuildManager>();
    _content->removeChildren();
    const auto* building = base.getBuildDataById(id());
    const auto* type = building ? base.getBuildingTypeCfg(building->type) : nullptr;
    if (!type) return;
    setTitle(getLang(type->name));
    const bool closed = awaitsBreakThrough(*building) && !base.isBreakThroughOpen();
    const auto next = closed ? std::nullopt : nextStep(*building);

    auto text = look::quietText();
    text.lines = 3;
    auto facts = gains(*building, next ? &*next : nullptr);
    facts.insert(facts.begin(), make<Label>(getLang(type->name + "_text"), text));
    _content->add(row({.gap = 16, .across = Lie::Start},
                      {picture(*building, *type),
                       grow(column({.gap = 8, .across = Lie::Fill}, std::move(facts)))}));
    if (building->leftTime.left() > 0) {
      _content->add(timedRow({.timer = timerOf(*building),
                              .asker = "BuildModule:onSpeedClick",
                              .title = getLang("build_upgrading"),
                              .offers = {Offer::Free, Offer::Help, Offer::Items, Offer::Gold}}));
    } else if (next) {
      addStep(*building, *next);
    } else {
      _content->add(make<Label>(getLang("common_full"), look::bodyText(look::type::body, COLOR_5)));
    }
    if (base.getFreeListNum() == 0) addQueue();
  }

  void addStep(const BuildingRecord& building, const BuildStep& step) {
    Needs levels, costs;
    for (const auto& need : step.needs)
      (need.kind == NeedKind::Level || need.kind == NeedKind::Skill ? levels : costs)
          .push_back(need);
    if (!levels.empty()) _content->add(look::sectionHead(getLang("build_requirements")));
    for (const auto& need : levels) _content->add(requirement(need));
    _content->add(look::sectionHead(getLang("build_costs")));
    _content->add(costStrip(costs));
    _content->add(row({upgradeButton(building, step)}));
  }

  NodeRef requirement(const Need& need) {
    const Thing thing = the<Things>().find(need.kind, need.id);
    const bool met = thing.owned >= need.count;
    auto levels = make<Label>("", look::bodyText());
    levels->setRich(
        colored(getLang("codeWord_132", thing.owned), met ? COLOR_2 : COLOR_6, COLOR_7) + " / " +
        getLang("codeWord_132", need.count));
    const bool isBuilding = BuildManager::getBuildingCfgById(need.id) != nullptr;
    NodeRef end = make<Sprite>(look::icon(met ? "check-mark" : "cross-mark", 30,
                                          {look::shades(met ? COLOR_2 : COLOR_6), 1.3f, 2}));
    if (!met && isBuilding && need.kind == NeedKind::Level) {
      end = look::button(getLang("kit_go"), [id = need.id] { open(BuildMod{id}, Reopen::Yes); },
                         {.kind = look::ButtonKind::Blue, .height = 36, .width = 84});
    }
    return look::listRow(
        {make<Sprite>(look::icon(thing.icon, 34, {look::brassShades, 1.3f, 2})),
         grow(make<Label>(thing.name, look::bodyText())), levels, stack({.width = 96}, {end})},
        look::picture::RowKind::Normal, 52);
  }

  NodeRef upgradeButton(const BuildingRecord& building, const BuildStep& step) {
    using look::ButtonKind;
    const auto missing = the<BuildManager>().canBuild(step);
    const auto gold = goldFor(missing);
    const auto* text = building.lv == 0               ? "build_build"
                       : awaitsBreakThrough(building) ? "commanderList_1092"
                                                      : "common_upgrade_text";
    const bool buys = !missing.empty() && gold;
    auto button =
        look::button(getLang(buys ? "build_money_build" : text), [this] { upgrade(); },
                     {.kind = missing.empty() || buys ? ButtonKind::Yellow : ButtonKind::Gray,
                      .height = look::measure::hugeButton,
                      .width = 300});
    button->setDetail(formatTime(double(step.time)), "stopwatch");
    return button;
  }

  // Everything is looked at again: the button may be older than the player's resources.
  void upgrade() {
    auto& base = the<BuildManager>();
    const auto* building = base.getBuildDataById(id());
    const auto step = building ? nextStep(*building) : std::nullopt;
    if (!step) return;
    const auto missing = base.canBuild(*step);
    const auto start = [id = building->id, type = building->type](Pay pay) {
      the<BuildManager>().reqBuildUpgrade(id, type, pay);
    };
    if (missing.empty()) return start(Pay::Items);
    if (const auto gold = goldFor(missing)) {
      return ask({.name = "BuildModule:onUpgradeClick",
                  .text = getLang("build_buy_resource", *gold),
                  .yes = [=] { start(Pay::GoldForMissing); },
                  .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
    }
    const auto kind = missing.front().kind;
    if (kind == NeedKind::Item || kind == NeedKind::Resource)
      return doNotEnoughItem(missing.front().id);
    the<TipsWordManager>().showWord(BuildManager::textOf(missing.front()));
  }

  // While nobody is free to build: what could be hurried.
  void addQueue() {
    auto running = the<BuildManager>().getBuildDatas();
    std::erase_if(running,
                  [this](auto& each) { return each.leftTime.sent == 0 || each.id == id(); });
    if (running.empty()) return;
    _content->add(look::sectionHead(getLang("build_2", role().jianZaoDL, role().jianZaoDL)));
    for (const auto& building : running) {
      const auto* type = BuildManager::getBuildingTypeCfg(building.type);
      _content->add(timedRow({.timer = timerOf(building),
                              .asker = "BuildQueueCell:onBtnClickHandler",
                              .left = look::item(1, type ? type->icon : "", {}, 64),
                              .title = the<BuildManager>().getBuildName(building.id) + " " +
                                       getLang("codeWord_132", building.lv),
                              .canCancel = false}));
    }
  }

  const BoxRef _content = column({.gap = 12, .padding = 18, .across = Lie::Fill}, {});
};
const ModuleRow<BuildModule, BuildMod> row{{.number = 80}};

}  // namespace kite
