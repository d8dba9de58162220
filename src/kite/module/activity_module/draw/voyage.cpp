/*
 * The stage of this draw is a sea map that scrolls sideways, on which a carrier sails from site to
 * site. Voyage decides where a journey begins and ends and splits it into legs; SeaMap draws the
 * sites and moves the ship along one leg, then calls back for the next. The start comes from the
 * state of the activity and the goal from the answer to the draw. Sites are counted from 1
 * throughout, although the vector behind them starts at 0, and a map without sites is left alone
 * by refresh and play.
 */
#include "engine/scroll.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/rule/activity/draw/ids.h"
#include "look/scenery/motion.h"
#include "look/scenery/realm.h"
#include "look/scenery/theatre.h"
#include "look/scenery/units.h"
#include "look/scenery/vehicles.h"
#include "look/scenery/world.h"

namespace kite::activity {
namespace {

using namespace engine;

constexpr float screenWidth = 640, roomOfSite = 300;

// On a taller phone both rows of sites lie further apart.
float mapHeight() { return grownHeight(540); }

// A chain of enemy sites along which the carrier sails.
class SeaMap final : public Node {
 public:
  // Each site gets 300 of width, but the map is never narrower than the screen: 2 sites make 640,
  // 5 make 1500.
  explicit SeaMap(const std::vector<Cell>& places)
      : Node({std::max(screenWidth, roomOfSite * float(places.size())), mapHeight()}) {
    std::vector<Point> islands;
    for (Cell place : places) {
      constexpr float low = 48;
      const float spread = mapHeight() / 270;  // the carrier sails between both rows
      // Positions are laid out for a height of 270 and stretched to the map. At a height of 540 a
      // site given as (100, 80) lands at (160, 208).
      const Point at{float(place[1].number()) + 60, float(place[2].number()) * spread + low};
      // The painted sea counts y from the top, the nodes from the bottom, so the islands are
      // flipped.
      islands.push_back({at.x, mapHeight() - at.y});
      addSite(at);
    }
    constexpr std::uint32_t seed = 9151;
    constexpr float strip = 800, reach = 230;
    // The sea is painted in strips. Each one is told its own left edge and gets the same seed and
    // islands, so that neighbours fit together. A map 1500 wide takes two.
    for (float left = 0; left < size().width; left += strip) {
      auto sea = make<Sprite>(look::realm(seed, {left, 0, strip, mapHeight()}, islands, reach));
      sea->setAnchor(0, 0)->setPosition(left, 0);
      add(sea);
    }
    // Lanes join neighbouring moorings, so all sites have to be added before this. One site or
    // none gives no lane.
    for (int site = 1; site < count(); ++site) addSeaLane(mooring(site), mooring(site + 1));
    _focus = make<Sprite>(look::siteRing());
    _focus->setTint(look::palette::brass3);
    // The ring starts small and opaque, grows while it fades, and then begins again.
    _focus->run(forever(
        sequence({scaleTo(0, 0.7f), fadeIn(0), together({scaleTo(1.1, 1.1f), fadeOut(1.1)})})));
    add(_focus, 1);
    // From the bottom up, the layers are the sea, then lanes, buildings and ring, then the
    // chevrons, the number plates and the carrier.
    add(_route, 2);
    _carrier->setVisible(false);
    add(_carrier, 4);
  }

  int count() const { return int(_sites.size()); }
  // The site must lie between 1 and count, as nothing is checked here.
  float middleOf(int site) const { return _sites[std::size_t(site) - 1].at.x; }

  void showSite(int current) {
    for (int site = 1; site <= count(); ++site) {
      // The current site keeps its colours; only those beyond it are dimmed.
      const bool isAhead = site > current;
      _sites[std::size_t(site) - 1].building->setFilter(isAhead ? Filter{0.75f, 0.75f, 0.8f, true}
                                                                : Filter{});
    }
    // A site outside the map hides the ring, and the test below then keeps the index within the
    // vector.
    _focus->setVisible(current >= 1 && current <= count());
    if (_focus->visible()) _focus->setPosition(_sites[std::size_t(current) - 1].at);
  }

  // One leg to the next site. The carrier fades out at the end of the last one.
  void sail(int from, bool isLast, std::function<void()> arrived) {
    constexpr double sailing = 5, fading = 1;
    // There must be a site after from, since its mooring is read here.
    const Point start = mooring(from), end = mooring(from + 1), way = end - start;
    showCarrier(way);
    _route->removeChildren();
    constexpr float gap = 17;
    const float length = std::hypot(way.x, way.y);
    // The first chevron lies 40 from the start, clear of the ship. On a way of 300 that makes 16
    // of them, 17 apart. A way shorter than 40 has none, so the divisions by length are not
    // reached with zero.
    for (float at = 40; at < length; at += gap) {
      auto chevron = make<Sprite>(look::marchChevron());
      chevron->setTint(look::palette::green);
      // atan2 measures against the clock and the rotation runs with it, hence the minus: a way up
      // at 45 degrees gives -45.
      chevron->setRotation(float(-std::atan2(way.y, way.x) * 180 / M_PI));
      chevron->setPosition(start + way * (at / length));
      // The ship covers the way as it goes.
      chevron->run(sequence({wait(sailing * at / length), fadeOut(0.2)}));
      _route->add(chevron);
    }
    // The opacity is set back because the last leg of an earlier journey may have faded the ship
    // to 0.
    _carrier->setVisible(true)->setPosition(start)->setOpacity(255);
    // On a leg that is not the last, the fade goes from 255 to 255 and so is a stop of one second
    // at the site. The callback stands last, so stopping the sequence early also drops the legs
    // that would follow.
    _carrier->run(sequence({moveTo(sailing, end), fadeTo(fading, isLast ? 0 : 255),
                            call(std::move(arrived))}),
                  "sail");
  }

  void dropAnchor() {
    _carrier->stop("sail");
    _carrier->setVisible(false);
    _route->removeChildren();
  }

 private:
  struct Site {
    Point at;
    NodeRef building;
  };

  void addSite(Point at) {
    using look::Stronghold;
    constexpr Stronghold kinds[] = {Stronghold::Battery, Stronghold::Radar, Stronghold::Fort};
    constexpr float widest = 130;
    // The number of sites so far picks the building and, one higher, the label. That is why the
    // site is stored only at the end: the first and the fourth both get a Battery, with the
    // numbers 1 and 4.
    auto building = look::standing(
        look::stronghold(kinds[_sites.size() % std::size(kinds)], look::palette::red));
    // Wide buildings shrink to 130, the others stay at 0.9: a width of 200 gives 0.65.
    building->setScale(std::min(0.9f, widest / building->size().width))->setPosition(at);
    add(building, 1);
    auto number = make<Label>(std::to_string(_sites.size() + 1), look::outlinedText(18));
    auto plate =
        stack({.padding = {14, 0}, .height = 28},
              {grow(make<look::Plate>(look::sitePlate(look::palette::brass4), Size{})), number});
    plate->giveSize(plate->wantedSize(unlimited));
    plate->setPosition(at + Point{0, -48});
    add(plate, 3);
    _sites.push_back({at, building});
  }

  // Buoys along the way that the carrier takes.
  void addSeaLane(Point from, Point to) {
    constexpr float gap = 26;
    const Point way = to - from;
    const float length = std::hypot(way.x, way.y);
    for (float at = 0; at < length; at += gap) {
      auto buoy = make<Fill>(Size{6, 6}, look::palette::ice.fade(0.55));
      add(buoy, 1);
      buoy->setPosition(from + way * (at / length));
    }
  }

  // The ship stops below a site in the upper half and above one in the lower half, which keeps its
  // way between the rows. On a map 540 high, a site at 400 has its mooring at 292 and one at 150
  // at 258.
  Point mooring(int site) const {
    const Point at = _sites[std::size_t(site) - 1].at;
    return at + Point{0, at.y > mapHeight() / 2 ? -108.f : 108.f};
  }

  // The ship is painted with its bow down right or up left; the latter is mirrored to go up right.
  void showCarrier(Point way) {
    // A level way counts as upward.
    const bool isDown = way.y < 0;
    const auto bow = isDown ? look::Bow::Near : look::Bow::Far;
    const auto art = look::art(isDown ? "voyage/near" : "voyage/far",
                               [bow](look::Iso& iso) { look::carrier(iso, look::heldColor, bow); });
    _carrier->setPicture(art.picture);
    // The anchor belongs to the picture and has to change with it.
    _carrier->setAnchor(art.anchor.x, art.anchor.y);
    constexpr float scale = 0.5f;
    _carrier->setScale(isDown ? scale : -scale, scale);
  }

  std::vector<Site> _sites;
  Ref<Sprite> _focus;
  const NodeRef _route = make<Node>();
  const Ref<Sprite> _carrier = make<Sprite>();
};

class Voyage final : public DrawStage {
 public:
  explicit Voyage(const Context& context) : DrawStage(context) {
    // The sites are read once, so the map keeps them for as long as the stage exists.
    _map = make<SeaMap>(state().cell("site").entries());
    _scroll = make<Scroll>(_map, ScrollStyle{.axes = Axes::Horizontal, .bounce = false});
    auto window = stack({.width = screenWidth, .height = mapHeight()}, {grow(_scroll)});
    setContent(column({.gap = 0, .across = Align::Fill, .width = screenWidth}, {prizes(), window}));
  }

  // The last landing shades the route, but the next one starts where the server says.
  void refresh() override {
    if (!state().hasDetail || _map->count() == 0) return;
    const auto& last = the<ActivityManager>().getLastDraw();
    _from = onRoute(int(state().param(3)));
    // The last draw counts only if it was made in this activity; otherwise the start of the next
    // journey is shown.
    const int current = last.id == YYHD_VOYAGE ? onRoute(last.index) : _from;
    _map->showSite(current);
    // Only the first refresh scrolls, so later ones do not take the map away from where the player
    // moved it.
    if (!std::exchange(_isPlaced, true)) lookAt(current);
  }

  // The result opens at once, and the carrier sails beneath it.
  void play(const ActLotteryRsp& answer, std::function<void()> done) override {
    // The journey has its own copy of both ends. The call to done may refresh the stage and move
    // _from, and that does not disturb it.
    if (_map->count() > 0) sail(std::max(_from, 1), onRoute(answer.index));
    done();
  }

 private:
  NodeRef prizes() {
    // An unknown ship leaves its column empty but still 200 wide, so the prizes keep their place.
    const auto* ship = ShipManager::getShipCfgById(state().cell("hangmu")[1].id());
    auto carrier = column({.gap = 0, .width = 200}, {});
    if (ship) {
      carrier->add(make<Sprite>(look::shipPicture(look::UnitKind::Carrier, ship->color, 150)));
      carrier->add(make<Label>(ShipManager::getShipName(*ship),
                               look::outlinedText(16, getQualityColor3b(ship->color))));
    }
    auto shown = column({.gap = 4, .across = Align::Start},
                        {make<Label>(getLang("act12151_prizes"), look::outlinedText(16)),
                         itemLine(state().cell("rewardshow").items(), 400, 84)});
    return row({.gap = 12, .padding = {12, 8}}, {carrier, grow(shown)});
  }

  // The map needs at least one site, for clamp must not get an upper bound below its lower one.
  // refresh and play test this first.
  int onRoute(int site) const { return std::clamp(site, 1, _map->count()); }

  void lookAt(int site) {
    // The site comes to the middle of the screen, but the view does not go past the left edge: a
    // site at 660 scrolls to 340, one at 200 to 0.
    _scroll->scrollTo({std::max(_map->middleOf(site) - screenWidth / 2, 0.f), 0}, 0.3);
  }

  void sail(int from, int to) {
    // The journey calls itself once for each leg. From 2 to 4 it sails 2 to 3 and 3 to 4, where
    // the ship fades, and the third call clears the map. A goal that is not ahead of the start
    // ends here at once.
    if (to <= from) {
      _map->dropAnchor();
      return lookAt(from);
    }
    lookAt(from + 1);
    _map->sail(from, from + 1 == to, [this, from, to] { sail(from + 1, to); });
  }

  Ref<SeaMap> _map;
  Ref<Scroll> _scroll;
  int _from = 1;  // where the next sail begins
  bool _isPlaced = false;
};

// The end of the voyage has a prize of its own.
void celebrateLanding(const ActivityState& state, const ActLotteryRsp& answer, DrawResult& result) {
  const auto prizes = state.cell("rewardshow").items();
  // param1 counts the prizes from 1: 2 picks the second. With 0 or a number beyond the list, the
  // result has no special prize.
  if (answer.param1 >= 1 && answer.param1 <= std::ssize(prizes))
    result.special = prizes[std::size_t(answer.param1) - 1];
}

const ViewRow voyage(YYHD_VOYAGE, {.stage = stageOf<Voyage>, .result = celebrateLanding});

}  // namespace
}  // namespace kite::activity
