/*
 * Shows carriers above the draw and lets the player trade materials for them on a second page.
 * Stage and exchange share the strip of cards, and each keeps its own choice, counted from 1 in
 * the order of that strip. A tap does not rebuild the content directly but through a later step,
 * as the tapped card is part of what gets replaced. Two more hooks hold back the draw buttons and
 * count what waits on the exchange tab.
 */
#include "kite/rule/activity/draw/carrier_draw.h"

#include "engine/scroll.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/message/activity/services.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/ship_module/ship_pages.h"
#include "kite/module/showcase.h"
#include "look/scenery/units.h"

// Carriers to look at above the draw, and what its materials are traded for.
namespace kite::activity {
namespace {

using namespace engine;

// An id without a carrier is left out. The numbers in the strip therefore count the carriers
// found, not the ids in the cell.
std::vector<Carrier> carriersOf(const ActivityState& state) {
  std::vector<Carrier> carriers;
  for (auto id : state.cell("hangmu").numbers())
    if (const auto carrier = finestCarrier(std::int32_t(id))) carriers.push_back(*carrier);
  return carriers;
}

// A card for each carrier, with a mark on those that are new.
NodeRef carrierCards(const ActivityState& state, int chosen,
                     const std::function<void(int carrier)>& choose) {
  const auto news = state.cell("hangmu_new").numbers();
  auto cards = row({.gap = 12}, {});
  for (int number = 0; const Carrier& carrier : carriersOf(state)) {
    ++number;
    const bool isNew = std::ranges::count(news, carrier.row->id) > 0;
    // The callback copies the number as it is now, since the loop goes on counting. A tap on the
    // chosen card does nothing.
    auto card = offeredShip({carrier.row->id, isNew, number == chosen}, [=] {
      if (number != chosen) choose(number);
    });
    card->setName("carrier" + std::to_string(number));
    cards->add(card);
  }
  return cards;
}

// The quality sets the picture, the background and the ribbon with the name alike. Skills and
// figures lie in two layers over the picture.
NodeRef presentedCarrier(const Carrier& carrier) {
  constexpr Size size{600, 232};
  const int quality = carrier.row->color;
  auto picture = make<Sprite>(look::shipPicture(look::UnitKind::Carrier, quality, 330));
  auto corners = row({.padding = 10, .across = Align::Start},
                     {shipSkillButton(carrier), space(), hiddenSkillButton(carrier)});
  auto level = make<Label>(getLang("codeWord_132", carrier.data.level), look::outlinedText(20));
  auto rating = make<Label>(getLang("ship_power2", formatNumber(double(getShipPower2(carrier)))),
                            look::outlinedText(20));
  auto figures = row({}, {level, space(), rating});
  auto foot = column({.padding = 10, .along = Align::End, .across = Align::Fill},
                     {figures, row({look::honour(shipName(carrier), quality)})});
  return showcase(quality, size,
                  column({.padding = {0, 4, 0, 0}, .along = Align::Start}, {picture}),
                  {corners, foot});
}

class CarrierStage final : public DrawStage {
 public:
  explicit CarrierStage(const Context& context) : DrawStage(context) { show(1); }

 private:
  void show(int chosen) {
    const auto carriers = carriersOf(state());
    // Without such a carrier the old content stays. With an empty list the stage stays empty from
    // the start.
    if (chosen > std::ssize(carriers)) return;
    const Carrier& carrier = carriers[std::size_t(chosen) - 1];
    // Copied into the button's callback, which outlives this call.
    const auto prizes = state().cell("preshow").items();
    auto preview =
        look::button(getLang("activity_1061"), [prizes] { open(GiftPreviewMod{prizes}); },
                     {.kind = look::ButtonKind::Blue, .height = 40});
    preview->setName("prizes");
    // show replaces the content with the tapped card in it, so it runs as an action and not inside
    // the tap.
    const auto choose = [this](int number) { run(call([this, number] { show(number); })); };
    setContent(column(
        {.gap = 8, .across = Align::Fill, .width = 600},
        {row({.gap = 12}, {carrierCards(state(), chosen, choose), space(), preview}),
         presentedCarrier(carrier), row({equipmentSlots(carrier, 56)}), aptitudeLines(carrier)}));
  }
};

// The exchange of the chosen carrier above the others.
class CarrierExchange final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

 private:
  // The answer to an exchange does not tell what is left of the materials.
  void registerAll() override {
    on<ActTimeShipShopBuyRsp>([this] { request(ActTimeShipShopInfoReq{id()}); });
  }

  NodeRef initUI() override { return grow(make<Scroll>(_room)); }

  // Builds the whole room again: the strip, the offers for the chosen carrier, then those open to
  // all.
  void doRefresh() override {
    _room->removeChildren();
    const auto choose = [this](int number) {
      _chosen = number;
      run([this] { refresh(); });
    };
    _room->add(look::sectionHead(getLang("activity_2057")));
    _room->add(carrierCards(state(), _chosen, choose));
    // The number of a pack in this exchange is the place of its carrier in the strip, so only the
    // packs of the chosen one are shown.
    for (const Pack& pack : packsOf(state(), carrierExchange()))
      if (pack.number == _chosen) _room->add(exchangeRow(carrierExchange(), pack));
    _room->add(look::sectionHead(getLang("activity_2058")));
    for (const Pack& pack : packsOf(state(), commonExchange()))
      _room->add(exchangeRow(commonExchange(), pack));
  }

  // Gray while a material is short.
  NodeRef exchangeRow(Offers offers, Pack pack) {
    // Offers and pack are copies, so this changes the one row only. A pack that needs no question
    // is bought at the first tap.
    if (!asksBeforeExchange(state(), pack)) offers.buying = Buying::AtOnce;
    // What the player holds of each material, in the order of the price, so that the row can
    // compare them one by one.
    for (const auto& item : pack.price) pack.held.push_back(state().value(item.id));
    return packRow(context(), offers, pack);
  }

  void run(std::function<void()> next) {
    addCaller("choose", std::move(next), 1, 0);  // the tapped card goes with the old content
  }

  // Kept outside the room, so that the choice survives a refresh, such as the one after an
  // exchange.
  int _chosen = 1;
  const BoxRef _room =
      column({.gap = 10, .padding = {14, 10}, .along = Align::Start, .across = Align::Fill}, {});
};

// After a free draw, both buttons wait for the next counter.
void waitForCounter(const ActivityState& state, int, DrawOffers& offers) {
  // While the count of free draws is pending, it is open whether the next draw costs anything.
  if (the<ActivityManager>().freeDraws(state.id()).isPending())
    for (DrawOffer& offer : offers) offer.send = nullptr;
}

// The red count holds the exchanges too, beside what waits on the other tabs.
int exchangesOn(const ActivityState& state, const std::string& tab) {
  if (tab != exchangeTab) return 0;
  int others = 0;
  for (const Part& part : state.activity().parts) others += waitingIn(state, part);
  // With 5 on the icon and 2 waiting in the other parts, the tab shows 3. Neither a negative count
  // on the icon nor parts that hold more than the icon bring it below 0.
  return std::max(std::max(state.icon.num, 0) - others, 0);
}

// The exchange is a page of its own tab. The stage, the buttons and the badge hang on the same
// row.
const ViewRow view(carrierDraw, {.pages = {{exchangeTab, pageOf<CarrierExchange>}},
                                 .stage = stageOf<CarrierStage>,
                                 .drawOffers = waitForCounter,
                                 .badge = exchangesOn});

}  // namespace
}  // namespace kite::activity
