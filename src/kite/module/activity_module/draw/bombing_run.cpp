/*
 * Plays a draw as an air raid on a map of islands. BombingRun works out from the answer which
 * islands are hit, and RaidMap flies the planes and calls back after each round of bombs and at
 * the end. What the map last showed decides which islands still stand, so the targets are picked
 * before new hit points appear. A flag set at the start of each play sees to it that the extra
 * prize is told once, by the sheet after the result or on leaving.
 */
#include "kite/rule/activity/draw/bombing_run.h"
#include "kite/core/random.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/rule/activity/draw/ids.h"
#include "look/scenery/motion.h"
#include "look/scenery/realm.h"
#include "look/scenery/theatre.h"
#include "look/scenery/vehicles.h"
#include "look/widgets/bar.h"
#include "look/widgets/tabs.h"

namespace kite::activity {
namespace {

using namespace engine;

// On a taller phone the islands lie further apart.
constexpr float usualHeight = 516;
Size mapSize() { return {640, grownHeight(usualHeight)}; }
constexpr int takeOffSound = 3082, blastSound = 3083;

struct Site {
  Point at;
  look::Stronghold kind;
};
// Measured for the usual height, with y upwards. The order counts: island number n of the state
// and of the answer is entry n - 1 here.
constexpr Site sites[] = {{{100, 400}, look::Stronghold::Radar},
                          {{326, 430}, look::Stronghold::Fort},
                          {{536, 378}, look::Stronghold::Battery},
                          {{190, 182}, look::Stronghold::Airfield},
                          {{442, 154}, look::Stronghold::Depot}};

// Only y is stretched. On a map 774 high, a site at y 400 moves to 600.
Point placeOf(const Site& site) { return {site.at.x, site.at.y * mapSize().height / usualHeight}; }

PictureRef sea() {
  constexpr std::uint32_t seed = 9148;
  constexpr float reach = 160;
  const Size size = mapSize();
  std::vector<Point> islands;
  // The painted ground counts y from the top, the nodes from the bottom. At the usual height a
  // site at y 400 is painted at 116, right under its building.
  for (const Site& site : sites) islands.push_back({site.at.x, size.height - placeOf(site).y});
  return look::realm(seed, {0, 0, size.width, size.height}, islands, reach);
}

// Five islands with their hit points, over which the planes fly.
class RaidMap final : public Node {
 public:
  RaidMap() : Node(mapSize()) {
    // The planes start and end outside the map and would otherwise be seen over its neighbours.
    setClipped(true);
    auto ground = make<Sprite>(sea());
    ground->setAnchor(0, 0);
    add(ground);
    for (const Site& site : sites) {
      constexpr float widest = 138;
      auto building = look::standing(look::stronghold(site.kind, look::palette::red));
      // A building 200 wide shrinks to 0.69 to keep within 138. A narrow one stops at 0.95.
      building->setScale(std::min(0.95f, widest / building->size().width))
          ->setPosition(placeOf(site));
      add(building, 1);
      auto bar = make<look::Bar>(look::BarStyle{look::BarKind::Red, 116, 22});
      bar->setPosition(placeOf(site) + Point{0, -58});
      add(bar, 2);
      _islands.push_back({building, bar});
    }
  }

  // Goes as far as the shorter of both lists. Besides the bars it sets isUp, from which the next
  // raid picks its targets.
  void show(const std::vector<RaidIsland>& islands) {
    for (std::size_t i = 0; i < _islands.size() && i < islands.size(); ++i)
      showIsland(_islands[i], islands[i]);
  }

  // Islands count from 1, and the number must be one of the map's.
  bool isUp(int island) const { return _islands[std::size_t(island) - 1].isUp; }

  // The planes cross the map in a second, and the bombs burst on their targets.
  void raid(int planes, const std::vector<int>& targets, const std::function<void()>& hit,
            std::function<void()> done) {
    constexpr double beforeStart = 0.3, flight = 1, betweenBombs = 0.3, rest = 0.6;
    constexpr Point from{760, -60}, way{-1000, 500};
    // One start for each plane, so no more than three can fly.
    constexpr Point places[] = {{0, 0}, {150, 20}, {20, -110}};
    the<AudioManager>().playAudio(takeOffSound);
    for (int plane = 0; plane < planes; ++plane) {
      auto jet = make<Sprite>(jetArt().picture);
      jet->setPosition(from + places[plane]);
      // From below the right edge to beyond the left one: (760, -60) to (-240, 440) for the first
      // plane. Each plane removes itself at the end.
      jet->run(sequence({wait(beforeStart), moveBy(flight, way), removeSelf()}));
      add(jet, 4);
    }
    // The first bombs burst after 1 second, while the planes are still on their way until 1.3.
    std::vector<Action> steps{wait(beforeStart + flight * 0.7),
                              call([] { the<AudioManager>().playAudio(blastSound); })};
    // Four rounds. The hit comes 0.3 seconds after its blasts, so that these cover the change of
    // the bars. With the rest at the end, done is called after about 2.8 seconds.
    for (int bomb = 0; bomb < 4; ++bomb) {
      steps.push_back(call([this, targets] { drop(targets); }));
      steps.push_back(wait(betweenBombs));
      steps.push_back(call(hit));
    }
    steps.push_back(wait(rest));
    steps.push_back(call(std::move(done)));
    // The name lets stopRaid drop the steps that are left, and done is one of them.
    run(sequence(std::move(steps)), "raid");
  }

  void stopRaid() { stop("raid"); }

 private:
  struct Island {
    NodeRef building;
    Ref<look::Bar> bar;
    bool isUp = true;
  };

  // Drawn at the first raid and then shared by all planes.
  static const look::Art& jetArt() {
    constexpr float towardsTopLeft = 3.1415927f;
    static const auto art = look::art("raid/jet", [](look::Iso& iso) {
      look::jet(iso, {}, 110, towardsTopLeft, Color::hex(0x7E93A6));
    });
    return art;
  }

  // Each blast lands up to 30 beside its target on either axis, so the four rounds do not burst on
  // one spot.
  void drop(const std::vector<int>& targets) {
    for (int target : targets) {
      const auto off = [] { return float(random(-30, 30)); };
      auto blast = look::blast(0.9f);
      blast->setPosition(placeOf(sites[target - 1]) + Point{off(), 10 + off()});
      add(blast, 3);
    }
  }

  static void showIsland(Island& island, const RaidIsland& now) {
    // Rounded up, so that an island with 1 of 1000 points left still shows a trace of red. Only a
    // destroyed one reads 0.
    const auto percent = std::ceil(double(now.left) / double(now.full) * 100);
    island.bar->setProgress(percent, 100);
    island.bar->setText(progressText(now.left, now.full));
    island.isUp = now.left > 0;
    // A destroyed island shows only black walls.
    island.building->setFilter(island.isUp ? Filter{} : Filter{0.35f, 0.32f, 0.32f, true});
  }

  std::vector<Island> _islands;
};

class BombingRun final : public DrawStage {
 public:
  explicit BombingRun(const Context& context) : DrawStage(context) {
    _tabs = make<look::Tabs>(
        std::vector{getLang("activity_1681"), getLang("activity_1682")},
        [this](int tab) { showPrizes(tab); }, look::TabsStyle{.width = 340, .height = 44});
    auto prizes = row({.gap = 10, .padding = {12, 10, 12, 6}}, {_tabs, space(), _prizes});
    auto hints =
        column({.gap = 2, .padding = {0, 8, 0, 0}}, {hint("activity_1679"), hint("activity_1680")});
    _tabs->setSelectedIndex(1);  // the prizes count for the height
    setContent(column({.gap = 0, .across = Align::Fill, .width = 640}, {prizes, _map, hints}));
  }

  void refresh() override { _map->show(raidIslandsOf(state())); }

  void play(const ActLotteryRsp& answer, std::function<void()> done) override {
    // Set before the early end below, so that a draw without a raid tells of its extra prize too.
    _isExtraUntold = true;
    std::vector<int> targets;
    // A single draw hits the island named in the answer, a larger one every island that stands. If
    // 2 and 4 are down, the targets are 1, 3 and 5.
    for (int island = 1; island <= raidIslands; ++island)
      if (answer.num == 1 ? island == answer.index : _map->isUp(island)) targets.push_back(island);
    // The result comes first, the extra prize a second later.
    const auto end = [this, done] {
      done();
      tellOfExtraPrize();
    };
    // With nothing to hit, or with the result already open, no planes fly.
    if (targets.empty() || isDrawResultOpen()) return end();
    // The islands are read anew at each hit, so a detail that arrives during the flight still
    // counts.
    _map->raid(answer.num == 1 ? 1 : 3, targets, [this] { _map->show(islandsAfterRaid()); }, end);
  }

  void stopPlaying() override { _map->stopRaid(); }
  // Whoever leaves during the last raid, or just after it, hears of its extra prize all the same.
  void left() override {
    // Taking the flag here keeps the delayed sheet from telling of the same prize again.
    if (std::exchange(_isExtraUntold, false) && hasExtraPrize())
      showGain({.title = getLang("activity_1682"), .items = extraPrize()});
    stop("extraPrize");
  }
  // Whoever draws again from the result only sees the hit points change.
  bool playsAgain() const override { return false; }

 private:
  static NodeRef hint(const char* key) {
    return make<Label>(getLang(key), look::outlinedText(17, look::palette::ice));
  }

  // The tab number completes the column name. The second tab therefore shows the same items that
  // extraPrize returns.
  void showPrizes(int tab) {
    _prizes->removeChildren();
    _prizes->add(itemLine(state().row().at("rewardshow_", tab).items(), 250, 76));
  }

  bool hasExtraPrize() const { return state().param(3) == 1; }
  std::vector<ItemCount> extraPrize() const { return state().cell("rewardshow_2").items(); }

  // The detail that tells of the extra prize has new islands already. They appear with the result.
  std::vector<RaidIsland> islandsAfterRaid() const {
    auto islands = raidIslandsOf(state());
    if (hasExtraPrize())
      for (auto& island : islands) island.left = 0;
    return islands;
  }

  // By then the detail has come.
  void tellOfExtraPrize() {
    // The flag is taken even if there is no extra prize, which settles the matter for this raid.
    const auto show = [this] {
      if (std::exchange(_isExtraUntold, false) && hasExtraPrize())
        rewardSheet(getLang("activity_1682"), {{getLang("act12148_extra"), extraPrize()}});
    };
    run(sequence({wait(1), call(show)}), "extraPrize");
  }

  // Made before the constructor's body runs, which already puts the map and the prize row into the
  // content.
  const Ref<RaidMap> _map = make<RaidMap>();
  const BoxRef _prizes = row({});
  Ref<look::Tabs> _tabs;
  bool _isExtraUntold = false;  // whether the last raid has won the extra prize
};

const ViewRow bombingRun(YYHD_BOMBING_RUN, {.stage = stageOf<BombingRun>});

}  // namespace
}  // namespace kite::activity
