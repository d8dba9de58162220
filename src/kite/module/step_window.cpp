#include "kite/module/step_window.h"

#include "engine/sprite.h"
#include "kite/kit/colors.h"
#include "kite/kit/costs.h"
#include "kite/manager/owned.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

StepModule::StepModule(const std::string& title, const std::string& button)
    : _body(column({.gap = 12, .across = Lie::Fill}, {})),
      _button(look::button(getLang(button), [this] { press(); },
                           {.height = look::measure::hugeButton, .width = 340})) {
  setTitle(getLang(title));
}

NodeRef StepModule::initUI() {
  return column({.gap = 18, .padding = {20, 18, 20, 22}, .across = Lie::Fill},
                {_body, row({_button})});
}

void StepModule::doRefresh() {
  const auto step = this->step();
  if (!step) return close();
  _body->removeChildren();
  if (step->now) {
    _body->add(row({.gap = 18}, {step->now, make<Sprite>(look::picture::chevrons()), step->next}));
  }
  _body->add(column({.gap = 4, .across = Lie::Fill}, step->lines));
  _body->add(look::sectionHead(getLang("kit_cost")));
  _body->add(costStrip(step->needs));
  if (!step->blocked.empty())
    _body->add(row({make<Label>(step->blocked, look::bodyText(look::type::body, COLOR_6))}));
  _button->setGray(!step->blocked.empty());
}

void StepModule::press() {
  const auto step = this->step();
  if (!step) return close();
  const auto short_ = missing(step->needs, ownedAmount);
  short_.empty() ? send() : doNotEnoughItem(short_.front().id);
}

}  // namespace kite
