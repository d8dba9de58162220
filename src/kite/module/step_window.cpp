/*
 * Runs the windows and tabs in which a player pays for a step. A Step describes the present moment
 * only, so StepModule and StepPage ask for a new one at each refresh, tap and held repeat instead
 * of storing it. partsOf() turns it into nodes for all of them, and payFor() decides between
 * sending the request and pointing to a missing item. StepModule can also offer to buy what is
 * short for gold, which ends in send() with a different Pay.
 */
#include "kite/module/step_window.h"

#include "engine/sprite.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/things.h"
#include "kite/module/showcase.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/service/mall.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

static std::vector<NodeRef> partsOf(const Step& step) {
  std::vector<NodeRef> parts;
  // `next` is shown only together with `now`; the arrow is left out when nothing comes after.
  if (step.now) {
    const NodeRef arrow = step.next ? make<Sprite>(look::picture::chevrons()) : NodeRef();
    parts.push_back(row({.gap = 18}, {step.now, arrow, step.next}));
  }
  if (!step.lines.empty()) parts.push_back(column({.gap = 4, .across = Align::Fill}, step.lines));
  if (!step.needs.empty()) {
    // A level is reached and not spent, so a single need of that kind turns the heading from cost
    // into requirements.
    const bool isSpent =
        std::ranges::none_of(step.needs, [](auto& need) { return need.kind == NeedKind::Level; });
    parts.push_back(look::sectionHead(getLang(isSpent ? "kit_cost" : "build_requirements")));
    parts.push_back(costStrip(step.needs));
  }
  if (!step.blocked.empty())
    parts.push_back(row({make<Label>(step.blocked, look::bodyText(look::type::body, COLOR_6))}));
  return parts;
}

StepModule::StepModule(const std::string& title, const std::string& button)
    : _body(column({.gap = 12, .across = Align::Fill}, {})),
      _button(wideButton(button, [this] { press(); })),
      _holdHint(note(getLang("step_hold"))),
      _buttonKey(button) {
  _button->guard(0.5);  // the next step has its own price, which nobody has read yet
  setTitle(getLang(title));
}

// Only what the player has is spent: everything else takes a tap.
static bool goOn(const std::optional<Step>& step, const std::function<void()>& send) {
  // Returns true only if a request went out. A held button thus never opens an offer or leads away
  // to a missing item, as a tap can.
  if (!step || !step->hasButton || !step->blocked.empty()) return false;
  if (!missing(step->needs, ownedAmount).empty()) return false;
  send();
  return true;
}

void StepModule::goOnWhileHeld() {
  _isOneOfMany = true;
  _button->whileHeld([this] { return goOn(step(), [this] { send(Pay::Items); }); });
}

NodeRef StepModule::initUI() {
  return column({.gap = 18, .padding = {20, 18, 20, 22}, .across = Align::Fill},
                {_body, row({_button}), _holdHint});
}

void StepModule::doRefresh() {
  const auto step = this->step();
  if (!step) return close();
  _body->removeChildren();
  for (auto& part : partsOf(*step)) _body->add(std::move(part));
  _button->setText(getLang(step->button.empty() ? _buttonKey : step->button));
  _button->setVisible(step->hasButton);
  const bool isBlocked = !step->blocked.empty();
  // A blocked step kills the button unless serverRefuses is set; then it only looks gray and a tap
  // still goes through press(). The last step is dead in either case.
  const bool isDead = step->isLast || (isBlocked && !step->serverRefuses);
  isDead ? _button->setGray(true) : _button->setGrayLook(isBlocked || step->looksGray);
  _holdHint->setVisible(_isOneOfMany && !isBlocked && !isDead);
}

// The gold for what is short of a step; 0: nothing can be offered.
static std::int64_t offerFor(const std::optional<Step>& step) {
  // mallPrice() may have no price for what is missing; that counts as 0 too, and press() goes on
  // to its other ways.
  if (!step || step->buyAlert.empty() || !step->blocked.empty()) return 0;
  return mallPrice(missing(step->needs, ownedAmount)).value_or(0);
}

void StepModule::press() {
  tapped();
  // The step may have changed since the last refresh. What follows is in order of precedence: the
  // offer for gold, then the step's own whenShort, then payFor(), which sends if nothing is short.
  const auto step = this->step();
  if (!step) return close();
  if (const auto price = offerFor(step)) return offerToBuy(*step, price);
  if (step->whenShort && !missing(step->needs, ownedAmount).empty()) return step->whenShort();
  payFor(step->needs, [this] { send(Pay::Items); });
}

void StepModule::offerToBuy(const Step& step, std::int64_t price) {
  ask({.name = step.buyAlert,
       .text = step.buyQuestion.empty()
                   ? getLang("commanderList_1070", missingText(step.needs), price)
                   : getLang(step.buyQuestion, price),
       .still =
           [=, this, life = life()] {
             // `life` is tested first, because the window may be gone while the question is open
             // and `this` must not be touched then. A changed price also makes the question void,
             // since the player agreed to another sum.
             return !life.expired() && isLoaded() && offerFor(this->step()) == price;
           },
       .yes =
           [=, this] {
             // Only the gold is checked now, as it stands in for the missing items. If it is short
             // as well, payFor() leads to gold.
             payFor(needsOf({{GameDef::ITEM_GOLD, price}}), [this] { send(Pay::GoldForMissing); });
           },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, price}});
}

void payFor(const Needs& needs, const std::function<void()>& send) {
  const auto short_ = missing(needs, ownedAmount);
  if (short_.empty()) return send();
  const Need& first = short_.front();
  // missing() gives the shortfall, while the total is wanted here: with 100 owned and 20 short it
  // is 120. Only the first missing thing is shown.
  doNotEnoughItem(ItemCount{first.id, ownedAmount(first.kind, first.id) + first.count});
}

NodeRef stepPart(const Step& step, const std::string& button, std::function<void()> send) {
  auto parts = partsOf(step);
  // Copies the step, so the price is the one from when the part was made. The page has to build
  // the part anew when the step changes, unlike StepPage, which asks again at the tap.
  auto press = wideButton(button, [=] { payFor(step.needs, send); });
  press->setGray(!step.blocked.empty());
  parts.push_back(grow(column({.padding = {0, 8, 0, 0}, .along = Align::End}, {press})));
  return column({.gap = 10, .across = Align::Fill}, std::move(parts));
}

StepPage::StepPage(Next next, const std::string& button, std::function<void()> send)
    : _next(std::move(next)),
      _body(column({.gap = 6, .across = Align::Fill}, {})),
      _button(wideButton(button,
                         [this, send] {
                           // Asks for the step again, so the needs are those of the moment of the
                           // tap; without a step the tap does nothing.
                           if (const auto step = _next()) payFor(step->needs, send);
                         })),
      _foot(column({.gap = 8}, {_button, note(getLang("step_hold"))})) {
  _button->guard(0.5);  // as in a step window
  _button->whileHeld([this, send] { return goOn(_next(), send); });
}

NodeRef StepPage::initUI() { return showcasePage({_body}, _foot); }

void StepPage::doRefresh() {
  // Only the body is emptied. Without a step the page stays open and blank with its foot hidden,
  // where a step window would close.
  _body->removeChildren();
  const auto step = _next();
  _foot->setVisible(step && step->hasButton);
  if (!step) return;
  for (auto& part : partsOf(*step)) _body->add(std::move(part));
}

}  // namespace kite
