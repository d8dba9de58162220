/*
 * Offers three ways to find a place on the map, one page each, of which the tabs show one. The
 * pages for mines and bases send a request through WorldManager: an answer with a mine closes the
 * window, while found bases are listed in _found on the same page. Coordinates need no request and
 * jump at once. The choice of mine is kept in LastMineSearch and the level of bases in
 * WorldManager, so both outlast the window.
 */
#include <charconv>

#include "kite/game/answers.h"
#include "kite/game/base_manager.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/raid.h"
#include "look/widgets/panel.h"
#include "look/widgets/tabs.h"

namespace kite {
namespace {

using namespace engine;

// Counted from 1, like the number that the tabs report and the index that the window is opened
// with.
enum SearchTab : int { Mines = 1, Bases, Coordinates };
enum JumpType : std::int32_t { ToCoordinates = 1, ToResult };

// What the player last searched for. Who gathers a lot searches for the same mines again and again.
class LastMineSearch final : public BaseManager {
 public:
  struct Choice {
    std::int32_t resource = GameDef::ITEM_IRON;
    int level = 0;  // 0: no search yet
  };
  // Handed out by reference, so the search button can assign to it directly.
  Choice& choice() { return *_choice; }

 private:
  PerRole<Choice> _choice{this};
};
const ManagerRow<LastMineSearch> lastMineSearchRow;

// Finds a free mine, the bases around the viewed tile, or a tile by its coordinates.
class MapSearchModule final : public DialogModule {
 public:
  MapSearchModule() { setTitle(getLang("world_search")); }

 private:
  // A scene numbered below WORLD_SCENE has no tile map to search, so the world map stands in for
  // it.
  static int shownMap() { return std::max<int>(the<SceneManager>().getSceneId(), WORLD_SCENE); }

  void registerAll() override {
    on<MapSearchRsp>(ifAskedHere([this] { showFound(); }));
    // A position of 0 means that no mine was found; the window then stays open for another try.
    on<MapSearchKdRsp>(ifAskedHere(
        [this](auto& found) { found.pos == 0 ? showTip("world_no_mine_found") : close(); }));
  }
  void outsideClick() override { close(); }

  NodeRef initUI() override {
    // The order must match SearchTab and the labels below, since the pages are told apart only by
    // counting.
    _pages = {minesPage(), basesPage(), coordinatesPage()};
    _tabs =
        look::tabs({getLang("world_mines"), getLang("world_bases"), getLang("world_coordinates")},
                   [this](int chosen) {
                     for (int tab = Mines; const auto& page : _pages)
                       page->setVisible(tab++ == chosen);
                   });
    auto parts = _pages;
    parts.insert(parts.begin(), _tabs);
    return sheet(std::move(parts));
  }
  void doLoad() override {
    DialogModule::doLoad();
    // An index out of range ends at the nearest tab: 0 opens the mines, 9 the coordinates.
    // initUI() must have run by now, as it makes _tabs.
    _tabs->setSelectedIndex(std::clamp<int>(loadData<MapSearchMod>().index, Mines, Coordinates));
  }

  static NodeRef page(Nodes parts) {
    return column({.gap = 14, .across = Align::Fill}, std::move(parts));
  }

  NodeRef minesPage() {
    // Relies on the ids from ITEM_GEM to ITEM_SILICON following one another without a gap.
    for (auto id = std::int32_t(GameDef::ITEM_GEM); id <= GameDef::ITEM_SILICON; ++id) {
      auto icon = itemIcon({id, 0}, 88);
      icon->setName("resource" + std::to_string(id - GameDef::ITEM_GOLD));
      onTap(*icon, [this, id] { chooseResource(id); });
      _resources[id] = icon;
    }
    const auto& last = the<LastMineSearch>().choice();
    // Only now, with _resources filled, can the icon of the last choice be marked as selected.
    chooseResource(last.resource);
    Nodes choices;
    for (const auto& [id, icon] : _resources)
      choices.push_back(
          column({.gap = 4}, {icon, make<Label>(itemThing(id).name, look::quietText(16))}));
    // The picker starts at 1, so its upper end must not be lower, even if no level is open yet.
    const int highest = std::max(1, the<WorldManager>().view.getKuanDianLvlOpen());
    const int wanted = last.level > 0 ? last.level : fairMineLevel(levelOf(role()));
    // A remembered level may be higher than what is open on this map: 5 with a highest of 3 starts
    // at 3. Before the first search the level comes from that of the player.
    auto level = amountPicker(1, highest, std::min(wanted, highest), [](int) {});
    return page({row({.along = Align::Fill}, std::move(choices)),
                 look::sectionHead(getLang("world_mine_level")), level,
                 dialogButton("world_find", [this, level = level.get()] {
                   // Remembered before the answer is known, so a search that finds nothing is also
                   // offered again next time.
                   the<LastMineSearch>().choice() = {_resource, level->value()};
                   the<WorldManager>().view.reqMapSearchKd(_resource - GameDef::ITEM_GOLD,
                                                           level->value(), 1);
                 })});
  }
  void chooseResource(std::int32_t chosen) {
    _resource = chosen;
    // Goes through all icons, so selecting one also clears the one before.
    for (const auto& [id, icon] : _resources) icon->setSelected(id == chosen);
  }

  NodeRef basesPage() {
    const auto* highest = config<ShengJiCfg>().last();
    // Each change is stored in WorldManager at once, and the button below reads it from there
    // instead of from the picker.
    auto level =
        amountPicker(1, highest ? highest->id : 1, the<WorldManager>().getSearchBaseLevel(),
                     [](int lv) { the<WorldManager>().setSearchBaseLevel(lv); });
    return page({look::sectionHead(getLang("world_base_level")), level, scrollBeyond(430, _found),
                 dialogButton("world_find", [] {
                   auto& world = the<WorldManager>();
                   world.view.reqSearchMap(world.getSearchBaseLevel(), world.getLastPos(shownMap()),
                                           0, shownMap());
                 })});
  }
  void showFound() {
    _found->removeChildren();
    // A copy, so that sorting leaves the manager's own list as it is.
    auto found = the<WorldManager>().view.getNearList();
    const auto home = the<WorldManager>().getHomePos(shownMap());
    // Nearest to home first; bases at the same distance keep the order in which they came.
    std::ranges::stable_sort(
        found, {}, [home](auto& base) { return WorldUtil::getTileDistance(home, base.pos); });
    if (found.empty()) _found->add(note(getLang("world_no_base_found")));
    for (const auto& base : found) {
      auto visit = look::button(getLang("kit_go"), [pos = base.pos] { jump(pos, ToResult); },
                                {.kind = look::ButtonKind::Blue, .width = 100});
      _found->add(personRow(
          {base.id, base.name, {base.head}, base.lv, 0, whereText(base.pos, shownMap())}, {visit}));
    }
  }

  NodeRef coordinatesPage() {
    const auto [x, y] = WorldUtil::numToTile(the<WorldManager>().getLastPos(shownMap()));
    const auto go = [this, x = x, y = y] {
      // A field left blank means the coordinate shown as its hint, so with 40 and 70 as hints,
      // typing 20 for Y alone leads to (40, 20).
      const WorldUtil::Tile tile{numberIn(_x, x), numberIn(_y, y)};
      // Text that is no number has become -1 and is turned away here together with tiles beyond
      // the edge.
      if (!tilesOf(shownMap()).contains(tile)) return showTip("world_off_map");
      jump(WorldUtil::tileToNum(tile.x, tile.y), ToCoordinates);
    };
    const auto field = [&](const char* axis, std::string& text, int present) {
      auto box = editField(text, {atMost(3)},
                           {.hint = std::to_string(present), .width = 150, .enter = go});
      box->setName(axis);
      return row({.gap = 10}, {make<Label>(axis, look::bodyText(24, COLOR_5)), box});
    };
    const auto& tiles = tilesOf(shownMap());
    return page({row({.gap = 36, .padding = {0, 12}}, {field("X", _x, x), field("Y", _y, y)}),
                 note(getLang("world_coordinates_hint", tiles.width() - 1)),
                 dialogButton("kit_go", go)});
  }
  // -1 for what is no number.
  static int numberIn(const std::string& text, int ifEmpty) {
    // Stays -1 if nothing can be read or the number is too large, as from_chars then leaves it
    // untouched.
    int number = -1;
    const auto end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
    // The whole text has to be read: "12" gives 12, but "12a" stops at the letter and gives -1.
    return text.empty() ? ifEmpty : end == text.data() + text.size() ? number : -1;
  }

  static void jump(std::int32_t pos, JumpType type) {
    // This closes the window itself, so nothing after it may touch the module; being static,
    // jump() cannot.
    visitTile(pos, shownMap());
    dispatchEvent(EventName::TO_VIEW_PLAYERS{WorldUtil::numToPix(pos), type});
  }

  Ref<look::Tabs> _tabs;
  Nodes _pages;
  std::map<std::int32_t, Ref<ItemCompoment>> _resources;
  std::int32_t _resource = 0;
  const BoxRef _found = column({.gap = 6, .across = Align::Fill}, {});
  std::string _x, _y;
};
const ModuleRow<MapSearchModule, MapSearchMod> table;

}  // namespace
}  // namespace kite
