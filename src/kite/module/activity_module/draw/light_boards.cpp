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
  explicit SupplyRing(const Context& context) : LightBoard(context, Unbuilt()) { build(); }

 private:
  NodeRef prizeNode(int cell, const Prize& prize, float side) override {
    const bool showsPools = state().cell("isDaoJu").number() != 0;
    return showsPools ? LightBoard::prizeNode(cell, prize, side) : itemIcon(prize.item, side);
  }

  NodeRef middle(Size size) override {
    const auto colors = festive::colorsOf(recipeOf(state()).palette);
    auto chest = LightBoard::middle(size);
    chest->setName("extraChest");
    onTap(*chest, [items = state().cell("reward_sp").items()] {
      open(SpecialRewardMod{items, getLang("activity_1886")});
    });
    TextStyle style = look::outlinedText(17);
    style.width = size.width - 30;
    style.align = Align::Centre;
    auto title = column({.gap = -6},
                        {festive::headline(getLang("activity_1889"), 24, size.width - 40, colors,
                                           festive::Shade::White),
                         festive::headline(getLang("activity_1890"), 36, size.width - 40, colors)});
    return stack({.width = size.width, .height = size.height},
                 {chest, grow(column({.padding = {0, 12}, .along = Lie::Start}, {title})),
                  grow(column({.padding = {0, 14}, .along = Lie::End},
                              {richText(getLang(state().cell("desc").text()), style)}))});
  }
};

const ViewRow supplyRing(YYHD_SUPPLY_RING, {.stage = stageOf<SupplyRing>});

// The season's board has a window of its own, and is paid with tickets.

NodeRef petals(const Context& context) {
  const auto petal = painted("festive/petal", {20, 14}, [](Canvas& canvas) {
    canvas.ellipse({10, 7}, 9, 5.5f, vertical(0, 14, {Color::hex(0xFFE3EC), Color::hex(0xFF8FB2)}));
  });
  return falling(context, petal, 0.6f);
}

void tellOfTickets(const ActivityState& state, int, DrawOffers& offers) {
  for (DrawOffer& offer : offers) {
    if (!state.hasDetail || itemThing(offer.currency).owned >= offer.price) continue;
    offer.alert = {};
    offer.send = tip("activity_2088");
  }
}

const ViewRow blossomSeason(YYHD_SEASON_DRAW, {.drawOffers = tellOfTickets, .overBanner = petals});
const auto season =
    activityWindow<SakuraSeasonMod>({.only = YYHD_SEASON_DRAW, .icon = "flower-twirl"});

}  // namespace
}  // namespace kite::activity
