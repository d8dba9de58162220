#include "kite/config/build/build.h"
#include "kite/event/main/guide.h"
#include "kite/event/main/main.h"
#include "kite/event/troop/army.h"
#include "kite/event/world/map.h"
#include "kite/kit/screen/cover.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/message/main/guide.h"
#include "kite/module/build_module/build_details.h"
#include "kite/module/build_module/building_views.h"
#include "kite/module/main_module/way_in.h"
#include "look/scenery/officer.h"

namespace kite {
namespace {

using namespace engine;

constexpr double lookEvery = 0.05;
constexpr float margin = 10, pointerRoom = 104;
constexpr int adviser = 64;  // a face that no player, officer or adjutant has

GuideManager& guides() { return the<GuideManager>(); }

Rect areaOf(const Node& node) {
  const Point from = node.toScreen({}), to = node.toScreen({node.size().width, node.size().height});
  return {std::min(from.x, to.x), std::min(from.y, to.y), std::abs(to.x - from.x),
          std::abs(to.y - from.y)};
}

bool isTap(const Touch& touch, float limit = TapStyle{}.limit) {
  return std::abs(touch.moved().x) <= limit && std::abs(touch.moved().y) <= limit;
}

NodeRef placed(NodeRef node, Rect area) {
  node->setAnchor(0, 0)
      ->setPosition(area.x, area.y)
      ->setSize({std::max(area.width, 0.f), std::max(area.height, 0.f)});
  return node;
}

// Shows the running guide: a mask that leaves only the step's target free, a pointer, and a line of
// text. While the target is missing or covered there is no mask, so the screen is never locked; if
// it stays missing, the guide ends. A lesson, which explains a window at the first visit, begins
// when its target is in view, and a tap beside the target ends it and does what it always does.
class GuideModule final : public UIModule {
  NodeRef initUI() override { return grow(_overlay); }

  void registerAll() override {
    on<EventName::ADD_GUIDE>([this](auto& guide) {
      const bool isRunning = _isSaved && step();
      if (isRunning &&
          (guides().isInStrengthGuide() || !GuideManager::getStepCfg(guide.id, guide.index)))
        return;
      if (guide.checkComplete && isKnown(guide.id)) return;
      // What the lesson leads to may open with a lesson of its own.
      if (_lesson && _lesson->index > 1 && GuideManager::isLesson(guide.id)) return;
      if (isRunning && guides().getCurGuideId() == guide.id) return;
      if (GuideManager::isLesson(guide.id) && !the<Greetings>().isEnabled()) return end();
      postpone();
      begin(guide);
    });
    on<EventName::CLEAR_GUIDE>([this] { end(); });
    on<EventName::CLICKED>([this] {
      if (std::exchange(_hasRolled, false)) next();
    });
    addCaller("postponed", [this] { resume(); }, 0, 0.5);
  }
  void doLoad() override {
    UIModule::doLoad();
    // The server holds what was left running, and hears of its end.
    _isSaved = guides().getCurGuideId() != GuideManager::none;
    guides().checkDiaoXian();
    begin({guides().getCurGuideId(), guides().getCurIndex()});
  }

  // A lesson comes once, whether or not the player follows it to its end.
  static bool isKnown(std::int32_t guide) {
    return guides().isGuideComplete(guide) ||
           (GuideManager::isLesson(guide) && guides().getGuideCompleteIndex(guide) > 0);
  }

  static const YinDaoxiCfg* step() {
    return GuideManager::getStepCfg(guides().getCurGuideId(), guides().getCurIndex());
  }

  // While a lesson waits for its target, no guide runs: the back key still closes windows.
  void begin(EventName::ADD_GUIDE guide) {
    if (auto& rest = *guides().postponed; rest && rest->id == guide.id) rest.reset();
    if (!GuideManager::isLesson(guide.id)) return show(guide.id, guide.index);
    clear();
    guides().saveCurGuideId(GuideManager::none);
    _lesson = guide;
    watch();
  }
  void show(std::int32_t guide, std::int32_t index) {
    const auto* operation = GuideManager::getStepCfg(guide, index);
    if (!operation) return end();
    GuideManager::isLesson(guide) && index == 1
        ? guides().saveCurGuideId(guide)
        : guides().reqSaveGuide(guide, index, operation->id);
    _isSaved = true;
    clear();
    showMainScreen();
    watch();
  }
  void watch() {
    _missingSince = getTimerS();
    addCaller("look", [this] { look(); }, 0, lookEvery);
  }
  // A lesson counts from the player's first tap, since a lost connection may cut it off before.
  static void noteLesson() {
    const auto guide = guides().getCurGuideId();
    if (GuideManager::isLesson(guide) && guides().getCurIndex() == 1)
      guides().reqSaveGuide(guide, 1, step()->id);
  }
  void next() {
    noteLesson();
    const auto guide = guides().getCurGuideId();
    const auto index = guides().getCurIndex() + 1;
    if (leadsToMap(guide, index)) return end();
    if (GuideManager::getStepCfg(guide, index)) return begin({guide, index});
    const auto* row = config<YinDaozongCfg>().find(guide);
    if (row && row->next != 0) return show(row->next, 1);
    if (row && !row->award.empty()) guides().reqGuideReward();
    end();
  }
  static bool leadsToMap(std::int32_t guide, std::int32_t index) {
    const auto* operation = GuideManager::getStepCfg(guide, index);
    return operation && operation->node == "toMap" && GuideManager::isLesson(guide);
  }
  // The way to the map is shown when the player comes back to the main screen, whatever else they
  // do first.
  void postpone() const {
    if (!the<Greetings>().isEnabled()) return;
    auto left =
        _lesson.value_or(EventName::ADD_GUIDE{guides().getCurGuideId(), guides().getCurIndex()});
    if (!_lesson || !leadsToMap(left.id, left.index)) ++left.index;
    if (leadsToMap(left.id, left.index)) *guides().postponed = left;
  }
  void resume() {
    if (!*guides().postponed || _lesson || !isMainScreenFree()) return;
    auto lesson = *std::exchange(*guides().postponed, {});
    if (the<SceneManager>().getSceneId() != BASE_SCENE) ++lesson.index;
    begin(lesson);
  }
  void end() {
    postpone();
    noteLesson();
    clear();
    if (std::exchange(_showsReach, false)) dispatchEvent(EventName::GUIDE_SHOW_WEAPON_LINE{0});
    if (std::exchange(_isSaved, false)) guides().reqSaveGuide(GuideManager::none, 1, 0);
    guides().saveCurGuideId(GuideManager::none);
    if (!guides().isOut()) guides().reqOut();
    showMainScreen();
    guides().toOpenNewBuilding();
  }
  void clear() {
    removeCaller("look");
    _overlay->removeChildren();
    _hole.reset();
    _lesson.reset();
  }
  // The first two guides play over the bare base.
  static void showMainScreen() {
    const auto guide = guides().getCurGuideId();
    for (const auto name : {typeName<MainMod>(), typeName<MainIconsMod>()})
      if (auto* module = the<ModuleManager>().getModule(name))
        module->setRootVisible(guide != 1 && guide != 2);
  }

  // Null while the target is missing. It may be in a pop-up of its window. A step that only talks
  // has its whole window for one.
  static const Node* targetOf(const YinDaoxiCfg& operation) {
    const auto* module = the<ModuleManager>().getModule(operation.module);
    const Node* target = !module                  ? nullptr
                         : operation.node.empty() ? &module->getRoot()
                                                  : module->getRoot().find(operation.node);
    if (module && !target) target = the<Popups>().find(operation.node);
    return target && target->shown() ? target : nullptr;
  }
  // Where the finger may go, if the step's target can be tapped now. A step without a target has
  // an empty hole, but may still belong to a window, or to the main screen while no window is open.
  std::optional<Rect> holeOf(const YinDaoxiCfg& operation) const {
    const bool isTalk = operation.node.empty();
    if (operation.module.empty()) return Rect{};
    if (isTalk && operation.module == typeName<MainMod>())
      return isWindowOpen() ? std::nullopt : std::optional(Rect{});
    const Node* target = targetOf(operation);
    const auto* button = dynamic_cast<const look::Button*>(target);
    if (!target || (button && button->isGray())) return {};
    const Rect area = areaOf(*target);
    for (const auto& node :
         the<Stage>().under({area.x + area.width / 2, area.y + area.height / 2})) {
      if (_overlay->holds(*node)) continue;
      if (node.get() == target || node->holds(*target) || target->holds(*node))
        return isTalk ? Rect{} : area;
      if (node->touches()->swallow) break;
    }
    return {};
  }
  void look() {
    _hasRolled = false;
    if (_lesson) {
      const auto* first = GuideManager::getStepCfg(_lesson->id, _lesson->index);
      if (first && holeOf(*first)) return show(_lesson->id, _lesson->index);
      if (first && getTimerS() - _missingSince <= first->patience) return;
      return end();
    }
    const auto* operation = step();
    if (!operation) return end();
    const Node* target = targetOf(*operation);
    // Another player's invitation or a warning, say, may open over the target, or over the adviser.
    // The guide goes on when that is closed.
    const auto opensOverTarget = [target](LAYER layer) {
      const auto& windows = the<LayerManager>().getLayer(layer)->children();
      return !windows.empty() &&
             (!target || (windows.back().get() != target && !windows.back()->holds(*target)));
    };
    const bool isInterrupted = isAlertLayerTaken() && opensOverTarget(ALERT_LAYER);
    const auto hole = isInterrupted ? std::nullopt : holeOf(*operation);
    // Not earlier: a tap moves the guide on before the button below has heard of it.
    guides().notePointing(hole.has_value());
    const EventName::ADD_GUIDE running{guides().getCurGuideId(), guides().getCurIndex()};
    if (!hole && GuideManager::isLesson(running.id)) return begin(running);
    if (hole || isInterrupted || (target && opensOverTarget(FRAME_LAYER)))
      _missingSince = getTimerS();
    if (getTimerS() - _missingSince > operation->patience) {
      guides().reqGuideStuckDeathReq(running.id);
      return end();
    }
    const auto isNear = [](Rect a, Rect b) {
      return std::abs(a.x - b.x) + std::abs(a.y - b.y) < margin;
    };
    if (hole.has_value() == _hole.has_value() && (!hole || isNear(*hole, *_hole))) return;
    _overlay->removeChildren();
    if ((_hole = hole)) draw(*operation, *hole);
  }

  void draw(const YinDaoxiCfg& operation, Rect hole) {
    const auto [width, height] = the<Stage>().size();
    const bool isTalk = operation.node.empty();
    const float right = hole.x + hole.width, top = hole.y + hole.height;
    const bool isForced = guides().isInStrengthGuide();
    const auto dismiss = [this, isForced](const Touch& touch) {
      if (!isForced && isTap(touch)) end();
    };
    for (const Rect side :
         {Rect{0, 0, width, hole.y}, Rect{0, top, width, height - top},
          Rect{0, hole.y, hole.x, hole.height}, Rect{right, hole.y, width - right, hole.height}}) {
      // The shade is so light that a first victory still shines.
      auto shade = placed(make<Fill>(Size{}, Color::hex(0x000000, 0.2)), side);
      // A player who knows better than the lesson loses no tap.
      shade->listen({.ended = dismiss, .swallow = isForced});
      _overlay->add(shade);
    }
    // In a pop-up, what a button is for stands above it, such as an officer's face.
    const bool isLow = isTalk || hole.y > height / 2 || the<Popups>().find(operation.node);
    auto words = speech(operation);
    const Size size = words->wantedSize(width);
    // The words stand next to the pointer, and leave the rest of the window to be seen. On the map,
    // they speak of what lies in its middle, and stand at its upper edge.
    const bool isOnMap = operation.module == typeName<MapHudMod>();
    const float away = pointerRoom + size.height / 2;
    const float beside = isOnMap  ? height
                         : isTalk ? height * 0.27f
                         : isLow  ? hole.y - away
                                  : top + away;
    const float edge = margin + size.height / 2;
    words->setAnchor(0.5f, 0.5f)
        ->setPosition(width / 2, std::clamp(beside, edge, height - edge))
        ->setSize(size);
    words->listen({.ended = dismiss});
    _overlay->add(words);
    if (!isTalk) _overlay->add(pointer(hole, isLow));

    // The tap goes on to the target below, and moves the guide on when it ends. If the thumb has
    // rolled, only the target knows whether that was a tap.
    auto spot = placed(make<Node>(), isTalk ? Rect{0, 0, width, height} : hole);
    spot->setName("guideSpot");
    spot->listen({.ended =
                      [this, isTalk](const Touch& touch) {
                        if (isTap(touch, isTalk ? thumbRoll : TapStyle{}.limit)) return next();
                        _hasRolled = true;
                      },
                  .swallow = isTalk});
    _overlay->add(spot);
    if (operation.reach == 0) return;
    _showsReach = true;
    dispatchEvent(EventName::GUIDE_SHOW_WEAPON_LINE{operation.reach});  // may end the guide
  }
  static NodeRef speech(const YinDaoxiCfg& operation) {
    auto text = look::bodyText(22);
    text.width = 420;
    return look::panel(
        {.padding = 16, .width = 600},
        {row({.gap = 16},
             {make<Sprite>(look::officerPortrait(adviser, 4, {124, 124})),
              column({.gap = 8, .across = Align::Start},
                     {make<Label>(getLang(operation.text), text),
                      operation.node.empty() ? make<Label>(getLang("guide_tap"), look::quietText())
                                             : nullptr})})},
        look::picture::PanelKind::Brackets);
  }
  static NodeRef pointer(Rect hole, bool isBelow) {
    const float away = isBelow ? -1 : 1;
    auto arrow = make<Sprite>(look::icon("plain-arrow", 72, {look::brassShades, 3, 3}));
    arrow->setRotation(isBelow ? 180 : 0)
        ->setPosition(hole.x + hole.width / 2,
                      hole.y + hole.height / 2 + away * (hole.height / 2 + 44));
    arrow->run(forever(sequence({moveBy(0.35, {0, 16 * away}), moveBy(0.35, {0, -16 * away})})));
    return arrow;
  }

  const NodeRef _overlay = make<Node>();
  std::optional<Rect> _hole;
  std::optional<EventName::ADD_GUIDE> _lesson;  // it waits for its target
  double _missingSince = 0;
  bool _showsReach = false, _hasRolled = false;
  bool _isSaved = false;  // the server has heard of a step, and so has to hear of the end
};

const ModuleRow<GuideModule, GuideMod> guide{{.onLayer = PLOT_LAYER, .exitClose = false}};

// A plate that takes no touches, since the Command Center may be finished in the middle of
// anything.
class NewBuildingModule final : public UIModule {
  void doLoad() override {
    UIModule::doLoad();
    const auto* type = config<JianZhuLeiXingCfg>().find(loadData<NewBuildingMod>().index);
    if (!type) return close();
    // The level of the Command Center that unlocks this building may unlock others too.
    std::string names;
    for (const auto& place : config<JianZhuCfg>())
      if (place.type == type->id) names = buildingsUnlockedAt(place.lv_1);
    showGain({.title = getLang("guide_newBuilding"),
              .picture = buildingArt(type->id, 1, {120, 96}),
              .text = names + "\n" + getLang("guide_newBuildingText")});
    getRoot().run(sequence({wait(gainSeconds), call([this] { close(); })}), "shown");
  }
};
const ModuleRow<NewBuildingModule, NewBuildingMod> newBuilding{
    {.onLayer = PLOT_LAYER, .exitClose = false}};

}  // namespace
}  // namespace kite
