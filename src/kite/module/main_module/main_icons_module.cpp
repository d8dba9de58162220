/*
 * Builds the icons that open windows, as a bar along the bottom and a column at the side, and
 * keeps the numbers on them current. doRefresh takes both lists from MainIconsManager, refills the
 * bar only when its contents differ and the side only while the drawer is closed. What finds no
 * room goes to a pop-up behind the bar's last place, or to the drawer beside the side column.
 * Every icon made here registers a counter in _counts, which showBadges goes through once a second
 * and after each refresh.
 */
#include "engine/sprite.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/event/world/scene.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/badges.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/module/main_module/fade.h"
#include "kite/module/main_module/way_in.h"
#include "look/hud.h"
#include "look/widgets/badge.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// When there are too many icons, the last place goes to the entry that leads to the rest. Eight
// icons for the bar give five in view and three behind "more"; seven at the side give four in view
// and three in the drawer.
constexpr std::size_t inBar = 6, atEdge = 5;
constexpr float barLeft = 140, barStep = 83;
constexpr std::string_view more = "MainIconsMod/more", drawerPage = "MainIconsMod/drawer";

int sumOfBadges(const std::vector<MainIcon>& icons) {
  int sum = 0;
  for (const auto& icon : icons) sum += shownCount(MainIconsManager::badgeOf(icon));
  return sum;
}

// The ways into every window. Those for which the bar has no room wait behind its last place.
class MainIconsModule final : public UIModule {
  void registerAll() override {
    using namespace EventName;
    refreshOn<MAIN_ICONS_CHANGE, SCENE_MOVE_COMPLETE>();
    on<TAB_MODULE_SET_UNREAD>([this] { showBadges(); });
    on<MAIN_SHOW_OR_HIDE_ALL>([this](auto& all) { fade(getRoot(), all.isShow); });
    // Whoever is led to a place wants to see it.
    on<CHANGE_SCENE>([] { closePopup(more); });
    on<TO_VIEW_WILD_POS>([] { closePopup(more); });
    // Counts of other kinds have events of many names.
    addCaller("badges", [this] { showBadges(); }, 0, 1);
  }
  NodeRef initUI() override;
  void doRefresh() override;

  NodeRef barIcon(const MainIcon& icon, float width = barStep);
  NodeRef sideIcon(const MainIcon& icon);
  Ref<look::Badge> badge(std::function<int()> count, Point at);
  void fillBar(std::vector<MainIcon> bar);
  void fillSide(std::vector<MainIcon> side);
  NodeRef drawer(const std::vector<MainIcon>& icons);
  void showDrawer(bool isOpen);
  void showMore();
  void showBadges();

  // Ties a counting function to the badge that displays its result. The last number displayed is
  // kept in shown, so that a badge is touched only when its number changes.
  struct Count {
    std::function<int()> count;
    Ref<look::Badge> badge;
    int shown = 0;
  };
  // Both point into the tree that initUI returns, and have no value before it has run.
  Box *_side, *_bar;
  std::vector<Count> _counts;
  // What the bar had no room for. The "more" entry counts it and showMore lists it, both from this
  // member, so fillBar has to keep it current.
  std::vector<MainIcon> _hidden;
  // What the bar was last filled with, as one string for doRefresh to compare.
  std::string _barContents;
  std::vector<std::string> _sideNames, _places;  // in their order now, and when the drawer opened
  NodeRef _drawer;
  const NodeRef _outside = make<Node>();  // a tap there closes the drawer
  bool _isDrawerOpen = false;
};

// _outside fills the screen as the lowest part of the stack, so the icons and the drawer get their
// taps before it does. It starts hidden, because it is wanted only while the drawer is open.
NodeRef MainIconsModule::initUI() {
  auto side = row({.gap = 4, .padding = {0, 108, 4, 0}, .across = Align::Start}, {});
  auto bar = row({.padding = {barLeft, 0, 0, 0}, .width = 640}, {});
  _side = side.get();
  _bar = bar.get();
  onTap(*_outside, [this] { showDrawer(false); }, {.look = TapStyle::Look::None});
  _outside->setVisible(false);
  return grow(stack({grow(_outside), grow(column({.across = Align::End}, {side, space(), bar}))}));
}

// _counts keeps one reference to the badge and the icon that takes it keeps another. showBadges
// relies on this to tell when the icon is gone.
Ref<look::Badge> MainIconsModule::badge(std::function<int()> count, Point at) {
  auto made = make<look::Badge>();
  made->setPosition(at);
  _counts.push_back({std::move(count), made});
  return made;
}

NodeRef MainIconsModule::barIcon(const MainIcon& icon, float width) {
  auto entry = make<Node>(Size{width, look::hud::bottomBarHeight});
  auto picture = make<Sprite>(look::hud::entry(icon.icon));
  picture->setPosition(width / 2, 72);
  entry->add(picture);
  const auto text = getLang(icon.name);
  auto label = make<Label>(text, look::fitted(text, look::bodyText(18), width - 4));
  label->setPosition(width / 2, 26);
  entry->add(label);
  entry->add(badge([icon] { return MainIconsManager::badgeOf(icon); }, {width / 2 + 26, 100}));
  entry->setName(icon.moduleName);
  return entry;
}

NodeRef MainIconsModule::sideIcon(const MainIcon& icon) {
  // A countdown needs a line of its own under the name, so the entry grows from 80 to 96 and
  // everything else moves up by 16: the name from 15 to 31, with the time at 14 below it.
  const float below = icon.until > 0 ? 16 : 0;
  auto entry = make<Node>(Size{76, 80 + below});
  auto ring = make<look::Plate>(look::hud::sideButton(icon.icon, icon.light));
  ring->setPosition(38, 50 + below);
  entry->add(ring);
  const auto text = getLang(icon.name);
  auto label =
      make<Label>(text, look::fitted(text, look::outlinedText(15, look::palette::ice), 84));
  label->setPosition(38, 15 + below);
  entry->add(label);
  if (icon.until > 0) {
    auto left = countdownTo(double(icon.until), formatTime);
    left->setStyle(look::outlinedText(15, look::palette::brass4));
    left->setPosition(38, 14);
    entry->add(left);
  }
  entry->add(badge([icon] { return MainIconsManager::badgeOf(icon); }, {59, 71 + below}));
  entry->setName(icon.moduleName);
  return entry;
}

// The bar is made anew only when its icons change, so that a finger on it keeps its tap.
void MainIconsModule::doRefresh() {
  const bool isBase = the<SceneManager>().getSceneId() == BASE_SCENE;
  _side->setVisible(isBase);  // the maps have their own
  // This comes before the side is filled, since it clears _isDrawerOpen and so lets fillSide run
  // in the same pass.
  if (!isBase && _isDrawerOpen) showDrawer(false);
  auto& icons = the<MainIconsManager>();
  auto bar = icons.getIcons(MainPlace::Bar);
  std::string contents;
  // Order, names and pictures count as a change. A new badge number does not, since showBadges
  // brings that to the icons already there.
  for (const auto& icon : bar) contents += icon.moduleName + icon.name + icon.icon;
  if (std::exchange(_barContents, contents) != contents) fillBar(std::move(bar));
  // While the drawer is open, its icons keep their places.
  if (!_isDrawerOpen) fillSide(icons.getIcons(MainPlace::Side));
  // New badges have no number yet, and would otherwise wait up to a second for the next round.
  showBadges();
}

void MainIconsModule::fillBar(std::vector<MainIcon> bar) {
  _bar->removeChildren();
  _hidden.clear();
  if (bar.size() > inBar) {
    // The surplus is copied out first, because resize drops it from bar.
    _hidden.assign(bar.begin() + inBar - 1, bar.end());
    bar.resize(inBar - 1);
  }
  // Four icons get 83 * 6 / 4 = 124.5 each. With nine, five keep the usual 83 and the sixth place
  // is left for "more".
  for (const auto& icon : bar) {
    // Fewer than there is room for share the whole bar.
    auto entry = barIcon(icon, _hidden.empty() ? barStep * inBar / float(bar.size()) : barStep);
    wayInto(*entry, icon.moduleName);
    _bar->add(entry);
  }
  if (!_hidden.empty()) {
    auto entry = barIcon({.name = "main_more", .icon = "hamburger-menu", .badge = [this] {
                            return sumOfBadges(_hidden);
                          }});
    onTap(*entry, [this] { showMore(); }, {.limit = thumbRoll});
    _bar->add(entry);
  }
}

// The first few stand at the edge. The others wait in a drawer, which leaves the base in view.
void MainIconsModule::fillSide(std::vector<MainIcon> side) {
  // Icons that come later don't move those that the player has seen.
  std::ranges::stable_sort(side, {}, [this](auto& icon) {
    // The sort key is the place an icon had when the drawer was last opened. A name not found
    // there gets the end, so with places A, B the list C, B, A becomes A, B, C. Before the first
    // opening all keys are equal, and the stable sort leaves the manager's order alone.
    return std::ranges::find(_places, icon.moduleName) - _places.begin();
  });
  // Taken after the sort and before the split, so that the order covers the icons in the drawer
  // too.
  _sideNames.clear();
  for (const auto& icon : side) _sideNames.push_back(icon.moduleName);
  _side->removeChildren();
  std::vector<MainIcon> folded;
  if (side.size() > atEdge) {
    folded.assign(side.begin() + atEdge - 1, side.end());
    side.resize(atEdge - 1);
  }
  auto edge = column({.gap = 6}, {});
  const auto put = [&edge](const NodeRef& entry) {
    // The plate has to lie behind the name at either height: 80 - 65 = 15 without a countdown and
    // 96 - 65 = 31 with one, just where sideIcon puts the label. Order -1 draws it below the
    // label.
    auto plate = make<Sprite>(look::hud::sideName({76, 20}));
    plate->setPosition(38, entry->size().height - 65);
    entry->add(plate, -1);
    edge->add(entry);
  };
  for (const auto& icon : side) {
    auto entry = sideIcon(icon);
    wayInto(*entry, icon.moduleName);
    put(entry);
  }
  // Null when nothing is folded; showDrawer checks for that.
  _drawer = folded.empty() ? nullptr : drawer(folded);
  if (_drawer) {
    _side->add(_drawer);
    // The badge function holds its own copy of folded, since it is called long after this method
    // has returned.
    auto handle = sideIcon({.name = "main_extras",
                            .icon = "hamburger-menu",
                            .badge = [folded] { return sumOfBadges(folded); },
                            .moduleName = "drawerHandle"});
    onTap(*handle, [this] { showDrawer(!_isDrawerOpen); }, {.limit = thumbRoll});
    put(handle);
  }
  _side->add(edge);
  if (_drawer) _drawer->setVisible(false);
}

NodeRef MainIconsModule::drawer(const std::vector<MainIcon>& icons) {
  constexpr std::size_t across = 4;
  std::vector<NodeRef> lines;
  BoxRef line;
  for (std::size_t i = 0; i < icons.size(); ++i) {
    // Both line and lines refer to the same row, so icons added later still land in it. Six icons
    // make a row of four and a row of two.
    if (i % across == 0) lines.push_back(line = row({.gap = 10, .across = Align::Start}, {}));
    auto entry = sideIcon(icons[i]);
    const auto tapped = [this, name = icons[i].moduleName] {
      showDrawer(false);
      the<ModuleManager>().open(name);
    };
    onTap(*entry, tapped, {.limit = thumbRoll});
    line->add(entry);
  }
  auto panel = look::panel({.gap = 8, .padding = {14, 14}, .across = Align::Start},
                           std::move(lines), look::picture::PanelKind::Brackets);
  panel->setName("drawer")->listen({});
  return panel;
}

// Opening and closing both go through here, so that the order on screen, the tap area outside, the
// drawer and its page in the module manager change together.
void MainIconsModule::showDrawer(bool isOpen) {
  auto& modules = the<ModuleManager>();
  _isDrawerOpen = isOpen;
  constexpr int aboveAnnouncements = 11;  // ChatNoticeMod has 10
  getRoot().setOrder(isOpen ? aboveAnnouncements : 0);
  // From here on fillSide sorts by the order the player now sees.
  if (isOpen) _places = _sideNames;
  _outside->setVisible(isOpen);
  if (_drawer) _drawer->setVisible(isOpen);
  if (isOpen) return modules.addPage(std::string(drawerPage), *this, [this] { showDrawer(false); });
  modules.disposePage(drawerPage);
  // The refresh that was held back comes in a later call. Done here, it would remove the icons of
  // the side while the tap on one of them is still being handled.
  addCaller("icons", [this] { refresh(); }, 1, 0);
}

void MainIconsModule::showMore() {
  constexpr std::size_t across = 5;
  std::vector<NodeRef> rows;
  // The inner bound keeps the last row within _hidden: seven icons give rows of five and two.
  for (std::size_t at = 0; at < _hidden.size(); at += across) {
    std::vector<NodeRef> cells;
    for (std::size_t i = at; i < std::min(_hidden.size(), at + across); ++i) {
      auto entry = barIcon(_hidden[i]);
      // The name is copied, because fillBar may refill _hidden while the pop-up is open.
      const auto tapped = [name = _hidden[i].moduleName] {
        closePopup(more);
        the<ModuleManager>().open(name);
      };
      onTap(*entry, tapped, {.limit = thumbRoll});
      cells.push_back(entry);
    }
    rows.push_back(row({.gap = 16}, std::move(cells)));
  }
  popup(*this, std::string(more),
        look::panel({.gap = 8, .padding = {20, 16}, .across = Align::Start}, std::move(rows),
                    look::picture::PanelKind::Brackets));
  showBadges();
}

void MainIconsModule::showBadges() {
  // One user left means that only _counts still holds the badge, its icon having been thrown away
  // by a refill or with the pop-up. Dropping these first keeps the list from growing and spares
  // the counting.
  std::erase_if(_counts, [](auto& each) { return each.badge->users() == 1; });
  for (auto& [count, badge, shown] : _counts) {
    const int now = count();
    // A first count of zero equals the initial value and leaves the badge as it was made. A change
    // to any number above zero makes it pop, even from 3 to 2.
    if (std::exchange(shown, now) == now) continue;
    badge->setNumber(now);
    if (now > 0) badge->pop();
  }
}

const ModuleRow<MainIconsModule, MainIconsMod> table{{.onLayer = MAIN_LAYER, .exitClose = false}};

}  // namespace
}  // namespace kite
