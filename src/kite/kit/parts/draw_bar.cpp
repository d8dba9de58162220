/*
 * Shows a list of draw offers as a row of buttons and carries out a tap on one of them. The offers
 * come from a callback that is read both when painting and when tapping, so a tap acts on the
 * present price and not on the painted one. A tap goes through press() to startDraw(), which
 * chooses between a tip, a free draw and a paid one, and the row is painted again afterwards.
 */
#include "kite/kit/parts/draw_bar.h"

#include "kite/game/open_requests.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

bool isFree(const DrawOffer& offer) { return offer.free && offer.free->left() > 0; }

bool costs(const DrawOffer& offer) { return !isFree(offer) && offer.price > 0; }

std::string priceText(const DrawOffer& offer) {
  // The note stands where the price would. A free offer without a note falls through to the next
  // line and shows nothing.
  if (isFree(offer) && !offer.freeNote.empty()) return getLang(offer.freeNote);
  if (!costs(offer)) return {};
  return offer.currency == GameDef::ITEM_GOLD ? std::to_string(offer.price)
                                              : formatNumber(double(offer.price));
}

}  // namespace

void startDraw(const DrawOffer& offer) {
  if (!offer.missing.empty()) return showTip(offer.missing);
  if (!offer.send) return;
  // Both functions copy what they need from the offer, because the question may be answered after
  // the offer is gone. An answer of 0 switches this check off, and then each call sends.
  const auto isFirst = [answer = offer.answer] {
    return answer == 0 || the<OpenRequests>().begin(answer, 0);
  };
  const auto pay = [isFirst, send = offer.send] {
    if (isFirst()) send();
  };
  const bool followsFreeDraw = offer.free && offer.free->isPending();
  // A free offer ends here even if nothing was sent, so it can't slip into a paid draw. isFirst()
  // stands before take(), so that a repeated tap uses up no free draw.
  if (isFree(offer)) {
    // One at a time: the counter that answers the first would not know of a second.
    if (!followsFreeDraw && isFirst() && offer.free->take()) offer.send();
    return;
  }
  if (offer.alert.empty()) return pay();
  // A double tap on "Free" must not spend gold, even if the question is silenced for today.
  ask({.name = offer.alert,
       .text = getLang(offer.question, offer.price, getLang(offer.label)),
       .still = offer.still,
       .yes = pay,
       .noShowTip = followsFreeDraw ? AlertNoShowTips::NONE : AlertNoShowTips::NO_TIP_TODAY,
       .price = {offer.currency, offer.price}});
}

DrawBar::DrawBar(std::function<DrawOffers()> offers, float buttonWidth)
    : Box(Flow::Row, {.gap = 16, .padding = {0, 6}}, {}),
      _offers(std::move(offers)),
      _buttonWidth(buttonWidth) {
  refresh();
}

void DrawBar::refresh() {
  if (!_offers) return;
  const auto offers = _offers();
  while (_places.size() < offers.size()) addPlace();
  // The largest draw for gold is the main one. Draws for points stand behind it.
  std::size_t main = offers.empty() ? 0 : offers.size() - 1;
  // The last offer for gold wins, so offers are expected from small to large. With gold, gold and
  // points the main one is index 1; without any for gold it is the last offer.
  for (std::size_t index = 0; index < offers.size(); ++index)
    if (offers[index].currency == GameDef::ITEM_GOLD) main = index;
  for (std::size_t index = 0; index < _places.size(); ++index) {
    const auto& [button, tag] = _places[index];
    // Places are added but not removed: with three places and two offers the third is hidden. The
    // parent is the stack around button and tag, so both disappear together.
    button->parent()->setVisible(index < offers.size());
    if (index >= offers.size()) continue;
    const auto& offer = offers[index];
    button->setText(getLang(offer.label));
    button->setDetail(priceText(offer), costs(offer) ? itemThing(offer.currency).icon : "");
    button->setKind(!costs(offer)   ? look::ButtonKind::Green
                    : index == main ? look::ButtonKind::Yellow
                                    : look::ButtonKind::Blue);
    const bool isClosed = !offer.send && !offer.missing.empty();
    // A closed offer only looks gray, because its tap must still reach startDraw() to tell what is
    // missing.
    _gray ? button->setGray(true) : button->setGrayLook(isClosed);
    const bool beats = offer.beats && !_gray && !isClosed;
    // Asking whether it runs keeps a refresh from starting the beat over in the middle.
    if (beats && !button->running("beat"))
      button->run(forever(sequence({scaleTo(0.4, 1.05f), scaleTo(0.4, 1)})), "beat");
    if (!beats && button->running("beat")) button->run(scaleTo(0.1, 1), "beat");
    tag->removeChildren();
    if (!offer.tag.empty())
      tag->add(look::pill({make<Label>(offer.tag, look::bodyText(15, look::palette::amber))}, 24));
  }
}

void DrawBar::setGray(bool gray) {
  _gray = gray;
  refresh();
}

void DrawBar::addPlace() {
  // The index is copied before the place is pushed, so it equals the place's position in _places.
  // Names count from one: index 0 is "draw1".
  const Place place{look::button("", [this, index = _places.size()] { press(index); },
                                 {.height = look::measure::hugeButton, .width = _buttonWidth}),
                    column({.along = Align::Start, .across = Align::End}, {})};
  place.button->setName("draw" + std::to_string(_places.size() + 1));
  add(stack({.padding = {0, 10, 0, 0}}, {place.button, grow(place.tag)}));
  _places.push_back(place);
}

void DrawBar::press(std::size_t index) {
  const NodeRef keep(this);  // sending may rebuild the page that holds the bar
  // After cleaned() has dropped the callback the list is empty, and the refresh below returns at
  // once too.
  const auto offers = _offers ? _offers() : DrawOffers();
  if (index < offers.size()) startDraw(offers[index]);
  refresh();
}

}  // namespace kite
