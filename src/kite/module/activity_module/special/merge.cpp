#include "kite/module/activity_module/pieces.h"
#include "kite/rule/activity/special/ids.h"

// The packs of merged servers: each purchase makes the next one larger.
namespace kite::activity {
namespace {

using namespace engine;

NodeRef growingPack(const Context& context, const Pack& pack) {
  const Offers& offers = *context.state.activity().parts.front().offers;
  const float width = std::floor((context.width - 20) / 2) - 8;
  auto button = buyButton(context, offers, pack, width - 32);
  if (pack.isSoldOut()) button->setText(getLang("activity_1464"));
  auto tag = look::festive::tag(getLang("activity_1547"), look::ButtonKind::Yellow, 13);
  return stack({.along = Lie::Fill, .across = Lie::Fill},
               {packCard(pack, width, button),
                grow(column({.padding = {4, 2}, .along = Lie::Start, .across = Lie::End}, {tag}))});
}

const ViewRow packs(GameDef::YYHD_ACT_12124_ID, {.packRow = growingPack});

}  // namespace
}  // namespace kite::activity
