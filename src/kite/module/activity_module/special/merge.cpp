#include "kite/module/activity_module/pieces.h"
#include "kite/rule/activity/special/ids.h"

// What merged servers show in a way of their own.
namespace kite::activity {
namespace {

using namespace engine;

// How often the recharge reward was claimed, of the times that there are.
NodeRef claims(const Context& context) {
  const auto& state = context.state;
  return note(getLang("activity_1534", state.param(2), state.cell("times").number()));
}

const ViewRow repeatedRecharge(GameDef::YYHD_ACT_12123_ID, {.parts = {{"claims", claims}}});

// Each purchase makes the next pack larger.
NodeRef growingPack(const Context& context, const Pack& pack) {
  const Offers& offers = *context.state.activity().parts.front().offers;
  const float width = std::floor((context.width - 20) / 2) - 8;
  auto button = buyButton(context, offers, pack, width - 32);
  if (pack.isSoldOut()) button->setText(getLang("activity_1464"));
  auto tag =
      look::festive::tag(getLang("activity_1547"), look::ButtonKind::Yellow, look::type::smallest);
  return stack(
      {.along = Align::Fill, .across = Align::Fill},
      {packCard(pack, width, button),
       grow(column({.padding = {4, 2}, .along = Align::Start, .across = Align::End}, {tag}))});
}

const ViewRow packs(GameDef::YYHD_ACT_12124_ID, {.packRow = growingPack});

}  // namespace
}  // namespace kite::activity
