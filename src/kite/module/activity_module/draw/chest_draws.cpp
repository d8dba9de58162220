/*
 * Draws from chests on a carousel, where the one in front is the pool. Turning the carousel
 * refreshes the stage and tells the rest of the view that the pool has changed. Depending on the
 * table, a chest shows a bar of gifts for its points or a line of keys, and may have a slot for a
 * prize of the player's choice. The view rows below use one stage for several activities and
 * differ in their hooks: the fleet sends the choice along, and the grand chests add a row that
 * deals new tasks.
 */
#include "kite/rule/activity/draw/chest_draws.h"

#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/carousel.h"
#include "kite/module/activity_module/chosen_prizes.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/gift_box.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "look/widgets/bar.h"

namespace kite::activity {
namespace {

using namespace engine;
namespace festive = look::festive;

// The gifts of a chest along a bar, above the points for each. Those that wait are lit.
NodeRef giftBar(const ChestTrack& track, const std::vector<ItemCount>& gifts) {
  // The marks stand at equal distances, whatever their points are.
  constexpr float width = 372, side = 54, height = 112, barTop = 38;
  // Half an icon wider than the bar, because the last gift is centred on the bar's end.
  auto all = make<Node>(Size{width + side / 2, height});
  // The fill comes from the track, since the marks are spaced evenly and a plain share of the
  // points would miss them.
  auto bar = look::bar({look::BarKind::Yellow, width, 16}, track.fill());
  bar->setAnchor(0, 1)->setPosition(0, barTop);
  all->add(bar);
  for (std::size_t i = 0; i < std::min(gifts.size(), track.marks.size()); ++i) {
    const auto state = track.state(int(i) + 1);
    // Four marks stand at 93, 186, 279 and 372. The state of a mark counts from 1, the lists from
    // 0.
    const float x = width * float(i + 1) / float(track.marks.size());
    auto icon = itemIcon(gifts[i], side);
    icon->setGot(state == Chest::Claimed);
    auto gift = stack({icon, state == Chest::Waiting ? festive::lit({side, side}, 7) : nullptr});
    gift->setPosition(x, height - side / 2 - 4);
    all->add(gift);
    auto arrow = make<Sprite>(look::icon("plain-arrow", 14, {look::brassShades, 1, 0}));
    arrow->setOpacity(state == Chest::Locked ? 110 : 255)->setPosition(x, barTop + 8);
    all->add(arrow);
    auto points = make<Label>(amountText(track.marks[i].at), look::outlinedText(15));
    points->setPosition(x, 10);
    all->add(points);
  }
  return all;
}

// "50 / 200", and the gift at that mark. Both stand apart where the player chooses a prize.
std::string nextGift(const ChestTrack& track, const std::vector<ItemCount>& gifts, bool isApart) {
  // Ends at the first mark above the points, or at the last one. With marks at 50, 100 and 200, a
  // value of 50 already leads on to 100, and 300 stays at 200.
  std::size_t next = 0;
  while (next + 1 < track.marks.size() && track.marks[next].at <= track.value) ++next;
  if (next >= gifts.size() || next >= track.marks.size()) return {};
  const Thing gift = itemThing(gifts[next].id);
  const auto name = colored(gift.name, getQualityColor3b(gift.quality));
  const auto points = progressText(track.value, track.marks[next].at);
  return isApart ? getLang("activity_2007", points) + "    " + getLang("activity_2006", name)
                 : getLang("activity_1443", points, name);
}

// What the last mark pays.
std::string lastGift(const ChestTrack& track, const std::vector<ItemCount>& gifts) {
  // The last gift and the last mark are taken as a pair, so both lists should be equally long.
  if (gifts.empty() || track.marks.empty()) return {};
  const Thing gift = itemThing(gifts.back().id);
  return getLang("activity_2008", amountText(track.marks.back().at),
                 colored(gift.name, getQualityColor3b(gift.quality)),
                 amountText(gifts.back().count));
}

// Three chests, of which the one in front is drawn from. Its lid lifts before the result shows. In
// some activities the player adds a prize of their choice to each chest.
class ChestStage final : public DrawStage {
 public:
  explicit ChestStage(const Context& context) : DrawStage(context) {
    // A choice from an earlier visit does not count. It has to go before the slots are filled.
    the<ChosenPrizes>().forget(state().id());
    Nodes cards;
    // card() adds to _boxes and _slots as it goes, so chest n is found at n - 1 in both.
    for (int chest = 1; chest <= drawPart().pools; ++chest) cards.push_back(card(chest));
    constexpr float apart = 212;
    const CarouselStyle style{.size = {context.width, 300}, .apart = apart, .rise = 44};
    _carousel = make<Carousel>(style, std::move(cards), [this] {
      refresh();
      poolChanged();
    });
    // Only now, because pool() asks the carousel, which must exist by then.
    refresh();
    // Twice the distance of the chests and a little more, which puts the two counts over the
    // chests at the sides.
    auto badges = row({.width = 2 * apart + 24}, {_left, space(), _right});
    auto chests =
        stack({_carousel, grow(column({.padding = {0, 40}, .along = Align::Start}, {badges}))});
    // These rows stay for as long as the stage does. A refresh only changes what is in them.
    setContent(column({.gap = 6}, {_gifts, _text, chests, _prizes}));
  }

  int pool() const override { return _carousel->front(); }

  // Fills everything that depends on the chest in front. The slots are filled for all chests, as
  // the others can be seen at the sides.
  void refresh() override {
    const Cell row = state().row();
    const auto prizes = row.at("preview_", pool()).items();
    const auto gifts = row.at("gift_", pool()).items();
    const auto& own = row.at("des_", pool()).text();
    // The chest takes a choice and none has been made, for which the choice reads 0.
    const bool isOpen =
        row.at("xchests_", pool()) && the<ChosenPrizes>().of(state().id(), pool()) == 0;
    // A text of the chest's own goes first, then the call to choose a prize, and last what the
    // final mark pays.
    const auto text = !own.empty() ? getLang(own)
                      : isOpen     ? getLang("activity_2002")
                                   : lastGift(chestGifts(state(), pool()), gifts);
    for (const BoxRef& room : {_gifts, _text, _prizes}) room->removeChildren();
    _prizes->add(itemLine(prizes, context().width - 60, 78));
    if (!text.empty()) _text->add(richText(text, look::outlinedText(18)));
    for (int chest = 1; chest <= std::ssize(_slots); ++chest) {
      const BoxRef& slot = _slots[std::size_t(chest) - 1];
      slot->removeChildren();
      if (const auto choices = row.at("xchests_", chest).items(); !choices.empty())
        slot->add(prizeSlot(state().id(), chest, choices, 76));
    }
    const int chests = drawPart().pools;
    // The neighbours in a circle. With three chests and the first in front, the left one is (1 + 3
    // - 2) % 3 + 1 = 3 and the right one 1 % 3 + 1 = 2.
    _left->setNumber(chestGifts(state(), (pool() + chests - 2) % chests + 1).waiting());
    _right->setNumber(chestGifts(state(), pool() % chests + 1).waiting());
    // Chests with marks collect points for gifts. The others show their keys instead.
    if (row.at("mark_", pool())) {
      _gifts->add(giftPanel());
    } else {
      _gifts->add(voucherLine());
    }
  }

  void play(const ActLotteryRsp& answer, std::function<void()> done) override {
    refresh();  // the points of the draw come with the answer
    // Held still while the lid lifts, or the player could turn the opening chest away.
    _carousel->setLocked(true);
    // The answer names its chest from 1. A type of 0 opens the first one, a type too high the
    // last.
    const auto chest = std::size_t(std::clamp(answer.type, 1, int(std::ssize(_boxes)))) - 1;
    _boxes[chest]->peek([this, done = std::move(done)] {
      _carousel->setLocked(false);
      done();
    });
  }

  void stopPlaying() override {
    // Closing the boxes and unlocking both happen here, so that the carousel does not stay locked
    // when the lid's callback is not reached.
    for (const auto& box : _boxes) box->close();
    _carousel->setLocked(false);
  }
  DrawsMeanwhile drawsMeanwhile() const override { return DrawsMeanwhile::Yes; }

 private:
  NodeRef card(int chest) {
    static constexpr const char* palettes[] = {"jade", "royal", "crimson"};
    // The colours repeat after three chests, so a fourth would be jade again.
    const auto* palette = palettes[std::size_t(chest - 1) % std::size(palettes)];
    constexpr float width = 196;
    auto box = make<GiftBox>(festive::BoxKind::Chest, width, palette);
    _boxes.push_back(box);
    auto stand = make<Sprite>(festive::daisPicture(width * 1.4f, palette));
    const Size size{width * 1.4f, box->size().height + 44};
    auto all = make<Node>(size);
    all->add(stand->setPosition(size.width / 2, stand->size().height / 2));
    all->add(box->setPosition(size.width / 2, size.height - box->size().height / 2), 1);
    // Empty until the first refresh. It lies in the top left corner above the chest.
    _slots.push_back(row({}, {}));
    const Cell cells = state().row();
    // Tables name their chests in one of two columns, and the first one wins where it is filled.
    const Cell name =
        cells.at("baoxiang_", chest) ? cells.at("baoxiang_", chest) : cells.at("name", chest);
    // The ribbon rises in quality with the chest: 3, 4, 5.
    auto whole = column({.gap = -14}, {all, look::honour(getLang(name.text()), 2 + chest)});
    return stack(
        {whole, grow(column({.along = Align::Start, .across = Align::Start}, {_slots.back()}))});
  }

  // Built anew at each refresh, so the state of the button always belongs to the chest in front.
  NodeRef giftPanel() {
    const auto track = chestGifts(state(), pool());
    const auto gifts = state().row().at("gift_", pool()).items();
    // Activity and chest are fixed when the button is made, and one request names the chest, not a
    // single gift.
    const auto claimIt = [id = state().id(), chest = pool()] {
      the<ActivityManager>().reqActRewardDrawReq(id, chest);
    };
    // Judged by the last mark alone. Once that is claimed and nothing waits, the button shows that
    // all is done.
    const bool areAllClaimed = track.state(int(track.marks.size())) == Chest::Claimed;
    const auto claim = track.waiting() > 0 ? Claim::Ready
                       : areAllClaimed     ? Claim::Done
                                           : Claim::Unmet;
    auto button = claimButton(claim, claimIt, {.claim = getLang("common_10014")});
    blockAfterEnd(*button, state().id());
    button->setName("claimGifts");
    // After the last gift only the points are left to tell.
    const auto next = areAllClaimed
                          ? getLang("activity_2007", amountText(track.value))
                          : nextGift(track, gifts, bool(state().row().at("xchests_", pool())));
    return look::panel({.gap = 2, .padding = {14, 8}},
                       {row({.gap = 14}, {giftBar(track, gifts), button}),
                        next.empty() ? nullptr : richText(next, look::bodyText(17))});
  }

  // How many keys there are for each chest.
  NodeRef voucherLine() {
    // Goes through all pools, not just the one in front. Each key is the voucher of its chest,
    // with the draws it still allows.
    auto line = row({.gap = 20, .height = 60}, {});
    for (int chest = 1; chest <= drawPart().pools; ++chest) {
      const auto count = freeDrawsOf(state(), drawPart(), chest);
      line->add(row({.gap = 6}, {itemIcon({voucherOf(state(), drawPart(), chest)}, 48),
                                 make<Label>("×" + amountText(count), look::outlinedText(20))}));
    }
    return line;
  }

  // In the order of the chests, as are the slots.
  std::vector<Ref<GiftBox>> _boxes;
  std::vector<BoxRef> _slots;  // of the chosen prizes
  Ref<Carousel> _carousel;
  // How many gifts wait in the chests at the sides.
  const Ref<look::Badge> _left = make<look::Badge>(), _right = make<look::Badge>();
  const BoxRef _gifts = row({}), _text = row({.height = 26}, {}), _prizes = row({.height = 80}, {});
};

const ViewRow adjutants(adjutantChests, {.stage = stageOf<ChestStage>});
const ViewRow medals(medalChests, {.stage = stageOf<ChestStage>});

// The server is told of the choice before each draw.
void drawWithChoice(const ActivityState& state, int pool, DrawOffers& offers) {
  const auto& chosen = the<ChosenPrizes>();
  // The first offer draws once, the later ones as often as the activity's large draw: 1 and then
  // 10 if `many` is 10. The callback copies the count before it changes for the next offer.
  for (int num = 1; DrawOffer & offer : offers) {
    // Without a choice the offer gets a reason that it is missing. Offers that cannot be sent keep
    // what they have.
    if (offer.send && chosen.of(state.id(), pool) == 0) offer.missing = "activity_2090";
    if (offer.send)
      offer.send = [=, id = state.id()] { the<ChosenPrizes>().draw(id, pool, num, pool); };
    num = state.activity().draw()->many;
  }
}

// Drops the line under the result, which the fleet does without.
void withoutPoints(const ActivityState&, const ActLotteryRsp&, DrawResult& result) {
  result.line = {};
}

const ViewRow fleet(fleetChests, {.stage = stageOf<ChestStage>,
                                  .drawOffers = drawWithChoice,
                                  .result = withoutPoints});

// A heading with a button that deals new tasks for gold. The price and the limit come from the
// table, the refreshes done so far from the player's state.
NodeRef refreshRow(const Context& context) {
  const auto& state = context.state;
  const auto price = state.cell("refresh").number(), most = state.cell("times").number();
  const auto done = state.param(refreshesIn);
  // Asks with the price first. Only a yes sends the request, which is a reward request with a key
  // of its own in place of a chest.
  const auto deal = [price] {
    ask({.name = "Task12139PackagePanel:doRefresh",
         .text = getLang("activity_1227", price),
         .yes = [] { the<ActivityManager>().reqActRewardDrawReq(grandChests, refreshKey); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         .price = {GameDef::ITEM_GOLD, price}});
  };
  auto button = look::button(getLang("activity_1219"), deal,
                             {.kind = look::ButtonKind::Blue, .height = 54, .width = 150});
  setPrice(*button, {GameDef::ITEM_GOLD, price});
  // Off until the detail has come, since the count of refreshes is not known before, and off at
  // the limit: 3 of 3 done is gray.
  const bool isOff = !state.hasDetail || done >= most;
  isOff ? button->setGray(true) : blockAfterPlay(*button, state.id());
  button->setName("refreshTasks");
  return row({.gap = 12},
             {grow(look::sectionHead(getLang("activity_1498"))),
              make<Label>(getLang("activity_1564", done, most), look::quietText(17)), button});
}

NodeRef packageHead(const Context&) { return look::sectionHead(getLang("activity_1635")); }

// The parts are found by their names, so these must match the ones the rule of the activity uses.
const ViewRow grand(grandChests, {.parts = {{"package", packageHead}, {"refresh", refreshRow}},
                                  .stage = stageOf<ChestStage>});

}  // namespace
}  // namespace kite::activity
