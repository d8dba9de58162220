#include "engine/sprite.h"
#include "kite/event/build.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/angles.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/kit/typed_text.h"
#include "kite/kit/ui_module.h"
#include "kite/manager/build_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/manager/scene_manager.h"
#include "kite/manager/timed_work.h"
#include "look/widgets/button.h"

namespace kite {

using namespace engine;

namespace {

// Buttons with a meaning of their own; JianZhuOperateCfg says how they look.
enum Operate : std::int32_t {
  FirstMineButton = 1,
  LastMineButton = 5,
  Upgrade = 6,
  Dismantle = 7,
  Info = 30,
  SpeedUp = 31,
  Free = 36,
  BreakThroughButton = 50,
};

constexpr float radius = 105, buttonSide = 66;

}  // namespace

// The ring of actions around a building that was tapped. A tap beside it closes it.
class BuildCircleModule final : public UIModule {
  std::int32_t id() const { return loadData<BuildCircleMod>().id; }
  const BuildingRecord* building() const { return the<BuildManager>().getBuildDataById(id()); }

  NodeRef initUI() override {
    // Every press on the screen: one beside the buttons ends the ring, and goes on to what it hit.
    _ring->listen({.began = [this](auto& touch) { return !isOnButton(touch.at); },
                   .ended = [this](auto&) { close(); },
                   .swallow = false,
                   .capture = true});
    return _ring;
  }
  void registerAll() override { refreshOn<BuildUpgrateRes, BuildUpgrateNotify>(); }

  // It lies in the scene and moves with it.
  void toAdd() override {
    const auto* place = BuildManager::getBuildingCfgById(id());
    const auto scene = the<SceneManager>().getScene();
    if (!place || !scene) return;
    const Point centre{float(place->coordinate.x), float(place->coordinate.y)};
    getRoot().setPosition(centre);
    scene->objects().add(&getRoot(), Scene::aboveObjects * 2);
    scene->goTo(within(scene->view(), centre), 0.15);
    _ring->setScale(0.6f);
    _ring->run(sequence({eased(scaleTo(0.1, 1.06f), Ease::Out), scaleTo(0.08, 1)}));
    dispatchEvent(EventName::OPEN_BUILD_CIRCLE{true, id()});
  }
  void doUnLoad(Reopen reopen) override {
    dispatchEvent(EventName::OPEN_BUILD_CIRCLE{false, id()});
    UIModule::doUnLoad(reopen);
  }
  // The focus that has the whole ring on the screen, between the bars at its edges.
  static Point within(const ZoomView& view, Point centre) {
    const Rect seen = view.seen();
    const float reach = radius + buttonSide / 2 + 20;
    const float above = 150 / view.zoom(), below = 200 / view.zoom();
    const auto shift = [](float at, float low, float high) {
      return at < low ? at - low : at > high ? at - high : 0;
    };
    return view.focus() +
           Point{shift(centre.x, seen.x + reach, seen.x + seen.width - reach),
                 shift(centre.y, seen.y + reach + below, seen.y + seen.height - reach - above)};
  }

  void doRefresh() override {
    _ring->removeChildren();
    _buttons.clear();
    auto shade = make<Sprite>(look::picture::glow());  // so that the buttons stand out
    shade->setTint(look::palette::ink);
    shade->setSize({radius * 4.2f, radius * 3.8f})->setPosition(radius, radius);
    _ring->add(shade);
    for (const auto& [operate, angle] : operates()) addButton(shownAs(operate), angle);
  }
  bool isOnButton(Point screen) const {
    return std::any_of(_buttons.begin(), _buttons.end(),
                       [=](auto* button) { return button->hit(button->fromScreen(screen)); });
  }

  std::vector<JianZhuCfg::Operate> operates() const {
    const auto* place = BuildManager::getBuildingCfgById(id());
    if (!place) return {};
    if (isMine(the<BuildManager>().getBuildType(id())))
      return {{Upgrade, 0}, {Dismantle, 270}, {Info, 180}};
    return place->operate;
  }
  // What raising the building means at the moment.
  std::int32_t shownAs(std::int32_t operate) const {
    if (operate != Upgrade || !building()) return operate;
    const Timer timer = timerOf(*building());
    if (timer.left.left() > 0)
      return offerFor(timer, {Offer::Free}) == Offer::Free ? Free : SpeedUp;
    return awaitsBreakThrough(*building()) ? BreakThroughButton : operate;
  }

  void addButton(std::int32_t operate, double angle) {
    const auto* row = BuildManager::getBuildingOperateCfg(operate);
    if (!row) return;
    using look::ButtonKind;
    const auto kind = operate == Free        ? ButtonKind::Green
                      : operate == Dismantle ? ButtonKind::Red
                      : operate == Upgrade   ? ButtonKind::Yellow
                                             : ButtonKind::Blue;
    auto button = look::roundButton(
        row->pic, [this, operate] { onBtnClick(operate); }, kind, buttonSide);
    const Point middle{radius, radius};
    const Point at = getPointByDistanceAndAngle(middle, radius, angle);
    button->setPosition(at);
    _ring->add(button);
    _buttons.push_back(button.get());
    std::string caption = getLang(row->btnnum);
    if (operate <= LastMineButton) {
      const auto type = operate + FirstMine - FirstMineButton;
      caption += " (" + std::to_string(the<BuildManager>().getMineBuildingCount(type)) + ")";
    }
    auto label = make<Label>(caption, look::outlinedText(look::type::count));
    label->setPosition(at.x, at.y - buttonSide / 2 - 12);
    onTap(*label, [this, operate] { onBtnClick(operate); });
    _ring->add(label);
    _buttons.push_back(label.get());
  }

  void onBtnClick(std::int32_t operate) {
    switch (operate) {
      case Upgrade:
      case BreakThroughButton:
        return onUpgrade();
      case SpeedUp: {
        const Timer timer = timerOf(*building());
        hurry(timer, offerFor(timer, {Offer::Items, Offer::Free, Offer::Help, Offer::Gold}),
              "BuildCircleModule:onSpeedHandler");
        return close();
      }
      case Free:
        return the<BuildManager>().reqSpeedUpUpgrade(id());
      case Dismantle:
        open(DismantleMod{id()});
        return close();
      default:
        if (operate <= LastMineButton) {
          buildMine(operate + FirstMine - FirstMineButton);
        } else {
          openModByOperateId(operate);
        }
        close();
    }
  }

  void buildMine(std::int32_t type) {
    if (the<BuildManager>().canBuildMineByType(type)) {
      the<BuildManager>().reqBuildUpgrade(id(), type);
    } else {
      the<TipsWordManager>().showKey("build_follow_task");
    }
  }

  void openModByOperateId(std::int32_t operate) {
    const auto parts = getStringSplit(BuildManager::getBuildingOperateCfg(operate)->openId, "|");
    if (parts.size() < 2) return;
    the<ModuleManager>().open(
        std::atoi(parts[0].c_str()),
        {{"index", std::atoi(parts[1].c_str())}, {"id", id()}, {"buildId", id()}});
  }

  void openWindow() {
    open(BuildMod{id()});
    close();
  }

  void onUpgrade() {
    constexpr std::int32_t lastQuick = 6, harbour = 29;
    auto& base = the<BuildManager>();
    const auto* record = building();
    if (!record) return close();
    if (record->isTuPo == Running) {  // its time is over, and it keeps a builder busy
      base.reqBuildTupoReq(id());
      return close();
    }
    const bool closed = awaitsBreakThrough(*record) && !base.isBreakThroughOpen();
    const auto step = closed ? std::nullopt : nextStep(*record);
    if (base.getFreeListNum() == 0 || !step || record->lv > lastQuick || record->type == harbour)
      return openWindow();
    const auto missing = base.canBuild(*step);
    if (missing.empty()) return start(Pay::Items);
    const auto gold = goldFor(missing);
    if (gold) {
      ask({.name = "BuildCircleModule:onUpgradeHandler",
           .text = getLang("build_buy_resource", *gold),
           .yes =
               [id = id(), type = record->type] {
                 the<BuildManager>().reqBuildUpgrade(id, type, Pay::GoldForMissing);
               },
           .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
      return close();
    }
    openWindow();
  }

  // It stays open where the step can be ended at once.
  void start(Pay pay) {
    const auto step = nextStep(*building());
    const auto free = the<BuildManager>().getFreeTime(*building());
    const bool sent = the<BuildManager>().reqBuildUpgrade(id(), building()->type, pay);
    if (!sent || step->time > free) close();
  }

  const NodeRef _ring = make<Node>(Size{2 * radius, 2 * radius});
  std::vector<Node*> _buttons;  // with their captions
};
const ModuleRow<BuildCircleModule, BuildCircleMod> row;

}  // namespace kite
