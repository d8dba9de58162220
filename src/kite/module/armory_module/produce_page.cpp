/*
 * Shows a factory's products as a strip of tiles, a large picture that can be swiped, and details
 * with the player's next step. Subclasses supply the products, facts and orders; this class keeps
 * the chosen place and the wanted amount. Tiles, arrows and swipes all change the chosen place,
 * forget the wanted amount and refresh. A refresh compares the new product list with the last one,
 * turns the pages only if it differs, and builds everything around them anew.
 */
#include "kite/module/armory_module/produce_page.h"

#include "engine/sprite.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/unit_kinds.h"
#include "kite/module/armory_module/unit_sheet.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/button.h"
#include "look/widgets/fitted_picture.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// The room below is the same for nearly all products, so that the picture keeps its size.
constexpr float factsHeight = 172, stepHeight = 252;
constexpr Size light{640, 360};

Action pulse() { return forever(sequence({scaleTo(0.3, 1.1f), scaleTo(0.5, 0.9f)})); }

// `way` is -1 or 1 and serves as mirror and direction: -1 flips the picture and moves it 10 to the
// left and back.
NodeRef arrow(int way, std::function<void()> turn) {
  auto picture = make<Sprite>(look::picture::turnArrow());
  picture->setScale(float(way), 1);
  const float out = 10.f * float(way);
  picture->run(forever(sequence({moveBy(0.3, {out, 0}), moveBy(0.5, {-out, 0}), wait(0.2)})));
  auto area = stack({.width = 72, .height = 120}, {picture});
  area->setName(way < 0 ? "previous" : "next");
  onTap(*area, std::move(turn));
  return area;
}

}  // namespace

NodeRef ProducePage::initUI() {
  _pages = make<Pages>([this](int place) { return page(place); });
  _pages->onPage([this](int place) {
    // A report of the place already chosen is ignored. choose() and doRefresh() set _chosen before
    // they turn the pages, so their own turns do not pass for a swipe and refresh again.
    if (std::exchange(_chosen, place) == place) return;
    the<Visits>().turn();
    _wanted = 0;
    refresh();
  });
  return grow(column({.across = Align::Fill},
                     {row({_strip}), grow(stack({grow(_pages), grow(_overlay)})), _details}));
}

void ProducePage::choose(int place) {
  _chosen = place;
  _wanted = 0;
  // The pages exist only after initUI(), so until then the place is just noted, and doRefresh()
  // brings it into range later.
  if (!isLoaded()) return;
  the<Visits>().turn();
  _pages->turnTo(place);
  refresh();
}

// A press that does not count leaves the wait as it is. With a gap of 0.5, after a press at 100
// one at 100.3 is ignored and one at 100.5 counts.
bool ProducePage::pressCounts(double gap) {
  if (getTimerS() < _nextPress) return false;
  _nextPress = getTimerS() + gap;
  return true;
}

void ProducePage::doRefresh() {
  auto now = products();
  // The list may have shrunk: place 4 of now 3 products becomes 2, and an empty list gives 0.
  _chosen = std::clamp(_chosen, 0, std::max(0, int(now.size()) - 1));
  // The new list must be stored before the pages are told of it, since page() reads _products. An
  // unchanged list leaves the pages alone, so a refresh does not disturb them.
  if (now != _products) {
    _products = std::move(now);
    _pages->setCount(int(_products.size()));
    _pages->turnTo(_chosen, Pages::Turn::Jump);
  }
  // Emptied before the test for products, so that an empty list also clears what was shown last.
  for (const auto& part : {_tiles, _overlay, _details}) part->removeChildren();
  if (_products.empty()) return;
  for (int place = 0; place < int(_products.size()); ++place) _tiles->add(tile(place));
  showTile(_chosen);
  _overlay->add(grow(overlay()));
  const Product& product = _products[std::size_t(_chosen)];
  const auto growth =
      std::exchange(_explained, product.id) == product.id ? Growth::None : Growth::Animated;
  auto next = step(product);
  // Usually 252, but a taller step gets what it wants plus 14: a height of 230 stays at 252, and
  // 260 makes 274. The width is the page's less 14 at either side, as in the padding below.
  const float room = std::max(stepHeight, next->wantedSize(light.width - 28).height + 14);
  _details->add(
      column({.padding = {14, 0}, .across = Align::Fill},
             {look::panel({.padding = {18, 8}, .across = Align::Fill, .height = factsHeight},
                          {facts(product.id, growth)}),
              column({.across = Align::Fill, .height = room}, {next})}));
}

// The strip is as wide as its tiles while they fit; else it keeps this one in its middle.
void ProducePage::showTile(int place) {
  constexpr float step = tileSide + tileGap;
  // A step is 92 + 18 = 110. Four tiles need 440 + 18 = 458, while six would need 678 and are held
  // to 640.
  const float width = std::min(step * float(_products.size()) + tileGap, light.width);
  _strip->setSize({width, tileSide + 28});
  // For place 5 in a full strip this scrolls to 110 * 5.5 - 320 = 285.
  _strip->scrollTo({step * (float(place) + 0.5f) - width / 2, 0}, 0.3);
}

NodeRef ProducePage::tile(int place) {
  const auto& [id, state, hintLevel] = _products[std::size_t(place)];
  auto icon = itemIcon({id, 0}, tileSide);
  icon->setName("tile" + std::to_string(place + 1));
  icon->setSelected(place == _chosen);
  icon->onIconClickCallBack([this, place] {
    // Tapping the chosen tile again does nothing, so the wanted amount is not lost.
    if (place != _chosen) choose(place);
  });
  // Whatever is not active is greyed and gets a lock: a pulsing key if it can be activated now,
  // else a still padlock.
  if (state == Activation::Active) return icon;
  setGray(icon->ground(), true);
  setGray(icon->icon(), true);
  if (hintLevel > 0) icon->setCount(getLang("codeWord_132", hintLevel));
  auto lock = make<Sprite>(
      look::icon(state == Activation::Unlocked ? "key" : "padlock", 40, {look::brassShades, 2, 2}));
  if (state == Activation::Unlocked) lock->run(pulse());
  return stack({icon, lock});
}

NodeRef ProducePage::page(int place) const {
  const Product& product = _products[std::size_t(place)];
  auto picture = productPicture(product.id, 220);
  setGray(*picture, product.state != Activation::Active);
  return stack({.padding = {0, 0, 0, 56}},
               {grow(make<look::FittedPicture>(
                    std::bind_front(look::spotlight, itemThing(product.id).quality), light)),
                grow(make<Sprite>(look::footlight(light))), picture});
}

// What stays in place while the pictures move below it.
NodeRef ProducePage::overlay() {
  const auto id = _products[std::size_t(_chosen)].id;
  const Thing thing = itemThing(id);
  auto owned = look::pill({make<Label>(getLang("armory_stock", thing.owned), look::bodyText())});
  // Gives no arrow past the first or last product.
  const auto neighbour = [this](int way) -> NodeRef {
    const int place = _chosen + way;
    if (place < 0 || place >= int(_products.size())) return nullptr;
    return arrow(way, [this, place] { choose(place); });
  };
  auto help = look::helpButton([this, id] { explain(id); });
  help->setName("explain");
  return column(
      {.padding = {0, 12}, .across = Align::Fill},
      {row({.padding = {14, 0}}, {owned, space(), help}),
       grow(row({neighbour(-1), space(), neighbour(1)})),
       column({.gap = 2},
              {make<Label>(thing.name,
                           look::outlinedText(look::type::title, getQualityColor3b(thing.quality))),
               make<Label>(thing.text, look::quietText())})});
}

// Mines deliver every minute, and what the player has chosen outlasts that.
NodeRef ProducePage::orderPart(std::int32_t id) {
  // The subclass's send is moved into a wrapper that takes its place, so the wrapper calls the
  // original and not itself.
  OrderSheet sheet = order(id);
  sheet.wanted = _wanted;
  sheet.chosen = [this](int wanted) {
    the<Visits>().turn();
    _wanted = wanted;
  };
  // A question may stand between the order and its sending, and outlast this page.
  sheet.send = [forget = guard([this] { _wanted = 0; }), send = std::move(sheet.send)](
                   int amount, Pay pay) mutable {
    // The amount is forgotten before sending, so a refresh that sending sets off starts from 0.
    forget();
    send(amount, pay);
  };
  return orderSheet(std::move(sheet));
}

// The state chooses the next step: ordering when active, the unmet conditions when locked, and
// otherwise the button that activates.
NodeRef ProducePage::step(const Product& product) {
  if (product.state == Activation::Active) return orderPart(product.id);
  if (product.state == Activation::Locked) {
    const TextStyle style{.size = 21, .color = COLOR_6, .lineGap = 8, .align = TextAlign::Centre};
    return column({.gap = 14}, {make<Sprite>(look::icon("padlock", 72, {look::brassShades, 2, 3})),
                                make<Label>(conditions(product.id), style)});
  }
  // The button keeps a copy of the id, because `product` refers into _products, which a refresh
  // may replace.
  auto button = look::button(getLang(activateLabel()), [this, id = product.id] { activate(id); },
                             {.height = look::measure::hugeButton, .width = 300, .icon = "key"});
  auto glow = make<Sprite>(look::picture::glow());
  glow->setTint(COLOR_2);
  glow->setBlend(Blend::Additive);
  glow->setSize({480, 150})->run(pulse());
  return column(
      {make<Label>(getLang("armory_canActivate"), look::bodyText()), stack({glow, button})});
}

// The button of the current kind is yellow and disabled, so `chosen` is called only for a change.
NodeRef kindBar(int current, std::function<void(int kind)> chosen,
                const std::function<int(int kind)>& badge) {
  std::vector<NodeRef> buttons;
  for (int kind = TankKind; kind <= MissileKind; ++kind) {
    auto button =
        look::button(kindName(kind), [=] { chosen(kind); },
                     {.kind = kind == current ? look::ButtonKind::Yellow : look::ButtonKind::Blue,
                      .height = 56,
                      .width = 144,
                      .icon = unitKind(kind).icon,
                      .textSize = 19});
    button->setName("kind" + std::to_string(kind));
    button->setEnabled(kind != current);
    // `badge` may be empty. It is asked while the bar is built, so the numbers stay as they were
    // until a new bar is made.
    if (badge) button->setBadge(badge(kind));
    buttons.push_back(button);
  }
  return look::bottomBar(std::move(buttons));
}

}  // namespace kite
