#include "kite/rule/activity/draw/cards_and_gifts.h"

#include "engine/scroll.h"
#include "kite/core/random.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/draw/card_stage.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/gift_box.h"
#include "kite/module/activity_module/pieces.h"

namespace kite::activity {
namespace {

using namespace engine;
namespace festive = look::festive;

// Items in one line, which moves with the finger where it is longer than the screen.
NodeRef previewStrip(const std::vector<ItemCount>& items, float width, float side) {
  auto line = row({.gap = 8}, {});
  for (const auto& item : items) line->add(itemIcon(item, side));
  return stack({.width = width, .height = side + 8},
               {grow(make<Scroll>(line, ScrollStyle{Axes::Horizontal}))});
}

// Nine cards below a look at the prizes, with a link that covers them again.
class NineCards final : public CardStage {
 public:
  explicit NineCards(const Context& context)
      : CardStage(context, {nineCards, 3, 148, "Draw12163Panel:onClickCellFun"}) {
    std::vector<ItemCount> shown;
    for (auto id : state().cell("yulan").numbers()) shown.push_back({std::int32_t(id)});
    _again->setName("coverCards");
    const auto cards = table();
    setContent(column({.gap = 8}, {make<Label>(getLang("activity_1803"), look::outlinedText(17)),
                                   previewStrip(shown, context.width - 40, 64),
                                   row({.gap = 12, .width = cards->size().width},
                                       {make<Label>(getLang("activity_1801"), look::titleText(22)),
                                        space(), _again}),
                                   cards}));
  }

  void refresh() override {
    CardStage::refresh();
    blockAfterPlay(*_again, state().id());
  }

 private:
  void cover() {
    showGain(turning());
    for (int card = 1; card <= nineCards; ++card) table()->card(card).cover();
    the<ActivityManager>().reqActLotteryReq(YYHD_NINE_CARDS, 0, coverCards);
  }

  const Ref<look::Button> _again = look::button(getLang("activity_1802"), [this] { cover(); },
                                                {.kind = look::ButtonKind::Blue, .height = 40});
};

void priceOfAll(const ActivityState&, int, DrawOffers& offers) {
  offers.back().tag = {};  // all that are left cost as much as one by one
}

const ViewRow cards(YYHD_NINE_CARDS, {.stage = stageOf<NineCards>, .drawOffers = priceOfAll});

// One of three gifts holds the prize: the one that was tapped, or any. Then the others open too.
class GiftTrio final : public DrawStage {
 public:
  explicit GiftTrio(const Context& context) : DrawStage(context) {
    auto prizes = previewStrip(state().cell("sreward").items(), context.width - 40, 76);
    setContent(column({.gap = 8}, {prizes, _scene}));
    wrap(1);
  }

  void refresh() override {
    const auto paper = state().param(3);
    if (paper != 0 && paper != _paper && !_boxes[0]->isOpen()) wrap(paper);
  }

  void play(const ActLotteryRsp& answer, std::function<void()> done) override {
    constexpr double untilOthers = 0.6, untilResult = 1.3, staysOpen = 4;
    closeAll();
    if (answer.itemList.empty()) return done();
    _isPlaying = true;
    const int tapped = std::exchange(_tapped, 0);
    const auto first = std::size_t(tapped != 0 ? tapped : random(1, boxes)) - 1;
    _boxes[first]->open(prizeIn(answer.itemList[0]));
    const auto openOthers = [this, first, items = answer.itemList] {
      for (std::size_t box = 0, item = 1; box < _boxes.size(); ++box)
        if (box != first && item < items.size()) _boxes[box]->open(prizeIn(items[item++]));
    };
    const auto end = [this, done = std::move(done)] {
      _isPlaying = false;
      done();
    };
    run(sequence({wait(untilOthers), call(openOthers), wait(untilResult), call(end),
                  wait(staysOpen), call([this] { closeAll(); })}),
        "gifts");
  }

  void stopPlaying() override { closeAll(); }

 private:
  static constexpr int boxes = 3;

  static NodeRef prizeIn(const ActItem& item) {
    auto icon = itemIcon({item.itemId, item.count}, 92);
    icon->onIconClickCallBack({});  // the tap is for the box
    icon->giveSize(icon->wantedSize(unlimited));
    return icon;
  }

  // The paper changes from day to day.
  void wrap(std::int64_t paper) {
    constexpr const char* palettes[] = {"crimson", "royal", "ocean", "jade", "gold"};
    constexpr Point places[boxes] = {{150, 360}, {312, 170}, {478, 360}};
    _paper = paper;
    _scene->removeChildren();
    _boxes.clear();
    for (int box = 1; box <= boxes; ++box) {
      const char* palette = palettes[std::size_t(paper + box) % std::size(palettes)];
      auto gift = make<GiftBox>(festive::BoxKind::Gift, 186, palette);
      gift->setPosition(places[box - 1])->setName("gift" + std::to_string(box));
      onTap(*gift, [this, box] { choose(box); }, {.limit = 20});
      _scene->add(gift, box == 2);
      _boxes.push_back(gift);
    }
  }

  // A tap on open boxes only closes them. It must not pay for the next draw.
  void choose(int box) {
    if (_isPlaying) return;
    if (running("gifts")) return closeAll();
    _tapped = box;
    auto offer = drawOffersOf(YYHD_GIFT_TRIO).front();
    if (!offer.alert.empty()) offer.alert = "Draw12164Panel:onClickCellFun";
    startDraw(offer);
    poolChanged();  // the free draw may be used up
  }

  void closeAll() {
    _isPlaying = false;
    stop("gifts");
    for (const auto& box : _boxes) box->close();
  }

  const NodeRef _scene = make<Node>(Size{624, 540});
  std::vector<Ref<GiftBox>> _boxes;
  std::int64_t _paper = 0;
  int _tapped = 0;  // since the last result
  bool _isPlaying = false;
};

// The other boxes only show what the player has missed.
void onlyThePrize(const ActivityState&, const ActLotteryRsp& answer, DrawResult& result) {
  if (answer.num == 1 && result.items.size() > 1) result.items.resize(1);
}

const ViewRow gifts(YYHD_GIFT_TRIO, {.stage = stageOf<GiftTrio>, .result = onlyThePrize});

}  // namespace
}  // namespace kite::activity
