/*
 * Drives the program headless over the world map and expects no error notice after any deployment
 * that is pressed. The first step founds an account, stocks it by cheats and only then listens for
 * refusals, so it has to run before the visits. The two visiting methods choose tiles, and for
 * each tile one button not yet pressed is tried per round until the object offers nothing new.
 * Time moves only while frames are passed or the guide plays steps, so each tap is followed by
 * enough frames for its result to appear. Troops are called home between rounds.
 */
#include <gtest/gtest.h>

#include <set>

#include "app/program.h"
#include "app/tour.h"
#include "engine/temporary_folder.h"
#include "kite/event/troop/army.h"
#include "kite/event/world/map.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/error.h"
#include "kite/message/service/cheat.h"
#include "kite/message/world/march.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/rule/world/tile_map.h"
#include "look/widgets/button.h"
#include "touchable.h"

namespace kite {
namespace {

using namespace engine;

// Visits one object of each kind on the map, presses every button of its ring or sheet, fills the
// troop and deploys it.
class Visitor {
 public:
  // LEVEL and CORPS ("3 9": an officer's post and the corps's level) choose another player.
  void begin() {
    ASSERT_EQ(_program.start(), "");
    _guide = _program.guide();
    play(
        "wait START\ntap Account name\ntype falcon\ntap START\ntap TAKE COMMAND\n"
        "wait Command Center\ncheat populate\ncheat setLevel " +
        std::to_string(given("LEVEL", 40)));
    // Without CORPS the text is empty and the cheat is left out; LEVEL falls back to 40.
    if (!given("CORPS").empty()) play("cheat corps " + given("CORPS"));
    for (const auto unit : {11010001, 11020001, 11030001, 11040001})
      play("cheat addItem " + std::to_string(unit) + " 20000");
    pass(1);
    // Subscribed after the cheats, so that a notice caused by the preparation is not recorded.
    the<EventManager>().addEventListener<ErrCodeNotify>(
        _owner, [this](auto& refusal) { _refusals.push_back(refusal.code); });
  }

  void visitOneOfEachKind() {
    const auto& map = tileMap(WorldMap);
    // Type, wzzd and level together make a kind, so two objects of one type are both visited if
    // their levels differ, while a third that repeats a level is skipped.
    std::set<std::tuple<int, int, int>> seen;
    for (const auto& [pos, id] : map.objects())
      if (const auto object = map.getPosInfo(pos);
          object && seen.emplace(object->type, object->wzzd, object->lvl).second)
        visit(pos);
  }

  // Scans the view row by row until the given number of bases has been visited. Once the count
  // reaches zero the inner loop no longer runs and the outer one just finishes.
  void visitBases(int most) {
    const auto& map = tileMap(WorldMap);
    the<WorldManager>().showTile(WORLD_SCENE, the<WorldManager>().getSelfPos());
    pass(1);
    for (std::int32_t y = 1; y < map.height(); ++y) {
      for (std::int32_t x = 1; x < map.width() && most > 0; ++x) {
        const auto pos = WorldUtil::tileToNum(x, y);
        const auto object = the<WorldManager>().view.objectAt(pos, WORLD_SCENE);
        // The comma makes both actions depend on the condition: the count drops by one, then the
        // base is visited.
        if (object && object->type == GameDef::TROOP_PLAYER) --most, visit(pos);
      }
    }
  }

 private:
  static Stage& stage() { return the<Stage>(); }
  void play(const std::string& steps) {
    std::string error;
    EXPECT_TRUE(_guide->play(steps, error)) << error.substr(0, 400);
  }
  void pass(double seconds) {
    constexpr double frame = 0.05;
    // Whole frames are played until the time is used up: 0.05 is one frame, 0.8 about sixteen.
    for (double left = seconds; left > 0; left -= frame) {
      stage().clock().advance(frame);
      stage().frame(frame);
    }
  }
  // Joins the visible text of a node and its children, and takes in no further child once 24
  // characters are there. The result tells buttons apart and may lack later words.
  static std::string textIn(const Node& node) {
    if (!node.visible()) return {};
    std::string all = node.text();
    for (const auto& child : node.children())
      if (all.size() < 24) all += textIn(*child);
    return all;
  }
  void tap(const NodeRef& node) {
    // A node may have become covered or gone since it was listed; then nothing is pressed.
    const auto at = reachable(stage(), node);
    if (!at) return;
    stage().press(0, *at);
    pass(0.05);
    stage().release(0, *at);
    pass(0.8);
  }
  std::vector<NodeRef> reachableNodes() {
    // Positions must be up to date before nodes are tested for being reachable.
    stage().root().layoutNow();
    auto all = touchable(stage());
    std::erase_if(all, [](auto& node) { return !reachable(stage(), node); });
    return all;
  }
  // Taps the first button whose text contains the words and leaves the loop at once, as the tap
  // may change what is on the screen. False means that there was none.
  bool press(const std::string& words) {
    for (const auto& node : reachableNodes())
      if (dynamic_cast<look::Button*>(node.get()) && textIn(*node).find(words) != std::string::npos)
        return tap(node), true;
    return false;
  }
  void goHome() {
    closeModule<MapCircleMod>();
    const auto isFree = [](LAYER layer) {
      return the<LayerManager>().getLayer(layer)->children().empty();
    };
    // Back is pressed until both layers are empty, at most twelve times, so a window that does not
    // close cannot hang the test.
    for (int turn = 0; turn < 12 && !(isFree(FRAME_LAYER) && isFree(ALERT_LAYER)); ++turn) {
      stage().key(Key::Back);
      pass(0.3);
    }
    auto& marches = the<WorldManager>().marches;
    // A troop still under way would keep its units from the next deployment, so troops are called
    // back and waited for, in up to four rounds.
    for (int turn = 0; turn < 4 && !marches.getTroopsByDeparture().empty(); ++turn) {
      for (const auto& troop : marches.getTroopsByDeparture())
        request(TaskTroopReturnReq{troop.id});
      play("sleep 2500");
    }
  }

  // Each round starts afresh from the bare map, because the last button may have led anywhere. It
  // ends when the object is gone or no node shows a new text; as each round adds one text to the
  // set, the loop runs out with the texts.
  void visit(std::int32_t pos) {
    std::set<std::string> pressed;
    while (true) {
      goHome();
      the<WorldManager>().showTile(WORLD_SCENE, pos);
      std::optional<MapObject> object;
      // The view may need time to learn of the object: six turns of half a second are tried.
      for (int turn = 0; turn < 6 && !object; ++turn) {
        pass(0.5);
        object = the<WorldManager>().view.objectAt(pos, WORLD_SCENE);
      }
      if (!object) return;
      // What could be touched before the object was opened does not belong to its ring or sheet
      // and is left out below.
      const auto before = reachableNodes();
      if (const auto& tapped = mapKind(object->type).tapped) {
        tapped(*object);
      } else {
        const auto* mine = the<WorldManager>().view.getViewMine(pos, WORLD_SCENE);
        open(MapCircleMod{.pos = pos, .info = object, .power = mine ? mine->left : 0}, Reopen::Yes);
      }
      pass(0.7);
      NodeRef next;
      // The insertion stands last in the condition, so only the text of the chosen node is
      // remembered; the others stay for later rounds.
      for (const auto& node : reachableNodes())
        if (!next && std::ranges::count(before, node) == 0 && !textIn(*node).empty() &&
            pressed.insert(textIn(*node)).second)
          next = node;
      if (!next) return;
      const auto words = textIn(*next);
      tap(next);
      // A question may come before the army window. Once that is open, nothing more is confirmed.
      for (const char* yes : {"Confirm", "Attack", "Hunt"})
        if (!isOpen<ArmyMod>()) press(yes);
      if (isOpen<ArmyMod>()) deploy(object->name + " " + std::to_string(pos) + ", " + words);
    }
  }
  void deploy(const std::string& what) {
    for (const auto& node : reachableNodes())
      if (node->name() == "autoFill") tap(node);
    // Only refusals of this deployment may count against it.
    _refusals.clear();
    press("Deploy");
    // Pressed only if such a button appears; otherwise the call has no effect.
    press("Go alone");
    EXPECT_TRUE(_refusals.empty()) << what << ": " << testing::PrintToString(_refusals);
  }

  // Declared before the program, which writes there: the folder exists first and is removed last.
  TemporaryFolder _folder;
  app::Program _program{{.settings = {.writable = _folder.path}, .headless = true, .tour = "map"}};
  std::unique_ptr<app::Tour> _guide;
  engine::Owner _owner;
  std::vector<int> _refusals;
};

TEST(Map, OffersOnlyWhatTheServerAllows) {
  Visitor visitor;
  visitor.begin();
  visitor.visitOneOfEachKind();
  visitor.visitBases(6);
}

}  // namespace
}  // namespace kite
