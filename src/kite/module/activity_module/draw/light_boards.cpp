/*
 * Sets up two boards with running lights and a season's draw paid with tickets. Both boards extend
 * LightBoard and supply its middle, and DoubleFortune also keeps a second light in step with the
 * first. The season's draw has no stage here: its functions mark offers that can't be paid, count
 * for the badge and let petals fall over the banner.
 */
#include "kite/core/number.h"
#include "kite/event/activity/draws.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/host.h"
#include "kite/module/activity_module/light_board.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/rule/activity/draw/ids.h"

namespace kite::activity {
namespace {

using namespace engine;
namespace festive = look::festive;

// Around a chest, from which ten draws at once win an extra prize.
class SupplyRing final : public LightBoard {
 public:
  // The base is left unbuilt because virtual calls made in its constructor wouldn't reach the
  // overrides below. build() therefore waits for this body.
  explicit SupplyRing(const Context& context) : LightBoard(context, Unbuilt()) { build(); }

 private:
  // A nonzero isDaoJu leaves the picture to LightBoard; with zero the prize is shown as a plain
  // item.
  NodeRef prizeNode(int cell, const Prize& prize, float side) override {
    const bool showsPools = state().cell("isDaoJu").number() != 0;
    return showsPools ? LightBoard::prizeNode(cell, prize, side) : itemIcon(prize.item, side);
  }

  NodeRef middle(Size size) override {
    const auto recipe = recipeOf(state());
    const auto colors = festive::colorsOf(recipe.palette);
    const float room = size.width - 40;
    TextStyle style = look::outlinedText(16);
    style.width = size.width - 30;
    style.align = TextAlign::Centre;
    auto title =
        festive::headline(getLang("activity_1889"), 20, room, colors, festive::Shade::White);
    auto chest = stack(
        {.width = size.width, .height = size.height},
        {make<Sprite>(festive::boardCell(recipe, size, false)),
         column({.gap = 0}, {column({.gap = -4}, {title, festive::headline(getLang("activity_1890"),
                                                                           30, room, colors)}),
                             make<Sprite>(festive::heroPicture(recipe, 130)),
                             richText(getLang(state().cell("desc").text()), style)})});
    chest->setName("extraChest");
    // The items are read once, when the middle is made, and the tap opens that copy.
    onTap(*chest, [items = state().cell("reward_sp").items()] {
      open(SpecialRewardMod{items, getLang("activity_1886")});
    });
    return chest;
  }
};

// A second light runs around the multipliers in the middle, where the player's luck stands.
class DoubleFortune final : public LightBoard {
 public:
  // middle() fills _boxes and places _luck, so building has to wait until these members exist.
  explicit DoubleFortune(const Context& context) : LightBoard(context, Unbuilt()) {
    constexpr float middleHeight = 262;
    build(0, middleHeight);
  }

  void refresh() override { _luck->setText(getLang("activity_2097", state().param(2))); }

  // Neither light ends the draw before the other: the first one stays on its prize until then.
  void play(const ActLotteryRsp& answer, std::function<void()> done) override {
    // Both callbacks hold a copy of this function, but share the count. Whichever light arrives
    // first lowers it from 2 to 1 and is held; the other brings it to 0, makes both blink and
    // finishes the draw. A new count is made for each play.
    const auto rests = [this, running = std::make_shared<int>(2), done](RunningLight& first) {
      if (--*running > 0) return first.hold();
      light().blink();
      _boxLight->blink();
      finish(done);
    };
    constexpr Light slow{.tick = 0.2, .slowFromLap = 6, .testAfter = 1, .zone = 3};
    takeSkips(true);
    // The outer light goes to answer.index, and its settings have to be there, as the pointer
    // isn't checked. The light in the middle goes to param1, which counts the boxes from 1.
    light().start(*drawPart().light, cellCount(), answer.index, [this, rests] { rests(light()); });
    _boxLight->start(slow, int(_boxes.size()), int(answer.param1),
                     [this, rests] { rests(*_boxLight); });
  }

  // The base class doesn't know the second light, so it has to be cancelled here too.
  void stopPlaying() override {
    LightBoard::stopPlaying();
    _boxLight->cancel();
  }

 private:
  NodeRef middle(Size size) override {
    auto dial = make<Node>(size);
    const Point centre{size.width / 2, size.height / 2};
    const auto put = [&dial](NodeRef node, Point at) {
      // No layout sizes the nodes in the dial, so each gets the size it wants before it is placed.
      node->giveSize(node->wantedSize(unlimited));
      node->setPosition(at);
      dial->add(std::move(node));
    };
    // Clockwise from the top.
    constexpr Point ways[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
    constexpr Size box{82, 78};
    for (Cell multiple : state().cell("shuliangreward").entries()) {
      // There are four ways from the centre, so entries after the fourth are left out. The number
      // of boxes made so far picks the way for the next.
      if (_boxes.size() >= std::size(ways)) break;
      const Point way = ways[_boxes.size()];
      // The box ends at the edge of the dial: with a height of 262 the top one is centred (262 -
      // 78) / 2 = 92 above the middle.
      const Point at = centre + Point{way.x * (size.width - box.width) / 2,
                                      way.y * (size.height - box.height) / 2};
      put(make<Sprite>(festive::boardCell({"royal"}, box, false)), at);
      // The lit picture covers the dark one and stays hidden until the light arrives. The
      // multiplier is added after both, so that it can be read in either state.
      auto lit =
          stack({make<Sprite>(festive::boardCell({"royal"}, box, true)), festive::lit(box, 14)});
      put(lit, at);
      lit->setVisible(false);
      _boxes.push_back(lit);
      put(festive::headline(getLang("activity_2096", multiple[1].number()), 34, 70,
                            festive::colorsOf("royal")),
          at);
    }
    put(column({.gap = 0}, {brassIcon("shamrock", 40), _luck}), centre);
    // The light counts boxes from 1, the vector from 0.
    dial->add(_boxLight = make<RunningLight>([this](int number, bool isOn) {
                _boxes[std::size_t(number) - 1]->setVisible(isOn);
              }));
    return dial;
  }

  // Both have to skip, because the draw isn't finished until each light has reported its rest to
  // play().
  void skipLight() override {
    LightBoard::skipLight();
    _boxLight->skip();
  }

  std::vector<NodeRef> _boxes;
  Ref<RunningLight> _boxLight;
  const Ref<Label> _luck = make<Label>("", look::outlinedText(18, look::palette::brass3));
};

const ViewRow supplyRing(YYHD_SUPPLY_RING, {.stage = stageOf<SupplyRing>});
const ViewRow doubleFortune(YYHD_DOUBLE_FORTUNE, {.stage = stageOf<DoubleFortune>});

// The season's board has a window of its own, and is paid with tickets.

NodeRef petals(const Context& context) {
  const auto petal = painted("festive/petal", {20, 14}, [](Canvas& canvas) {
    canvas.ellipse({10, 7}, 9, 5.5f, vertical(0, 14, {Color::hex(0xFFE3EC), Color::hex(0xFF8FB2)}));
  });
  return falling(context, petal, 0.6f);
}

// Owning exactly the price is enough: with a price of 10, 9 tickets mark the offer and 10 don't.
// Offers that send nothing are left as they are.
void tellOfTickets(const ActivityState&, int, DrawOffers& offers) {
  for (DrawOffer& offer : offers)
    if (offer.send && itemThing(offer.currency).owned < offer.price)
      offer.missing = "activity_2088";
}

// The badge is 0 while the activity is closed and on any tab but that of the draw. The state's
// activity must have a draw part, since it is used unchecked.
int ticketsOn(const ActivityState& state, const std::string& tab) {
  const bool canDraw = the<ActivityManager>().whyClosed(state.id()).empty();
  return canDraw && tab == state.activity().draw()->tab ? fitted<int>(double(state.param(3))) : 0;
}

const ViewRow blossomSeason(YYHD_SEASON_DRAW, {.drawOffers = tellOfTickets,
                                               .badge = ticketsOn,
                                               .overBanner = petals});
const auto season = activityWindow<SakuraSeasonMod>(
    {.only = YYHD_SEASON_DRAW, .icon = "flowers", .iconName = "act12203_icon"}, {.number = 932});

}  // namespace
}  // namespace kite::activity
