/*
 * A draw page puts a stage above a bar of draw buttons and carries each answer from one to the
 * result. While the stage plays, the answer is kept aside, so that a play that is cut short can
 * still present its prizes. The buttons come from drawOffersOf, which turns the state of an
 * activity into offers with price, question and request. The page then adapts them to a stage that
 * can be skipped.
 */
#include "kite/kit/edition.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/light_board.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/rule/rates.h"

namespace kite::activity {
namespace {

using namespace engine;

class DrawPage final : public ActivityPage {
 public:
  DrawPage(const Context& context, PartMaker below)
      : ActivityPage(context), _makeBelow(std::move(below)) {}

  bool onDraw(const ActLotteryRsp& answer) override {
    const Draw& draw = *state().activity().draw();
    // False leaves a draw of several to the caller, unless the activity wants those staged too.
    if (answer.num != 1 && !draw.stagesMany) return false;
    // A play still under way has to present its prizes before _playing is overwritten.
    stopPlaying();
    if (_stage->playsAgain()) closeDrawResult();
    // The flag is set before refresh, which then grays the bar where needed and spares the stage
    // the new state before it has played.
    _isPlaying = true;
    _playing = answer;
    refresh();
    _stage->play(answer, [this, answer, ending = draw.ending] {
      // The flag falls first, so that this refresh reaches the stage again.
      _isPlaying = false;
      refresh();
      presentDraw(context().owner, answer, ending);
    });
    return true;
  }

  void unload() override {
    // The stage exists only after initUI, so a page that was never loaded has none to stop.
    if (isLoaded()) {
      stopPlaying();
      _stage->left();
    }
    ActivityPage::unload();
  }

 private:
  void registerAll() override { refreshOn<EventName::ACT_SELECT_REWARDS>(); }

  NodeRef initUI() override {
    const auto& ownStage = viewOf(id()).stage;
    _stage = ownStage ? ownStage(context()) : stageOf<LightBoard>(context());
    // The bar is made a few lines below. The handler reads the member when it is called, so it
    // must not be called before then.
    _stage->poolChanged = [this] { _bar->refresh(); };
    const auto offers = [this] { return presentOffers(); };
    // Room is reckoned for at least two buttons, so a single one does not stretch. With a width of
    // 640, two buttons get the full 280 and three get about 190 each.
    const auto buttons = std::max<std::size_t>(offers().size(), 2);
    _bar = make<DrawBar>(offers, std::min(280.f, (context().width - 20) / float(buttons) - 16));
    _bar->setName("drawBar");
    auto ground =
        make<Sprite>(look::festive::stageGround(recipeOf(state()), {context().width, 600}));
    auto above = column({.across = Align::Fill}, {grow(fittedIn(_stage)), _below});
    auto foot =
        stack({.across = Align::Fill}, {grow(make<Sprite>(look::picture::band())),
                                        column({.padding = {0, 0, 0, 6}}, {_bar, _nextFree})});
    return grow(
        column({.padding = {0, context().width < 640 ? 8.f : 0.f, 0, 0}, .across = Align::Fill},
               {grow(stack({grow(ground), grow(above)})), foot}));
  }

  // While a result plays, the stage keeps what it shows.
  void doRefresh() override {
    // Only a stage that answers No locks the bar; one that can be skipped needs its buttons during
    // the play.
    const bool isLocked = _isPlaying && _stage->drawsMeanwhile() == DrawStage::DrawsMeanwhile::No;
    _bar->refresh();
    _bar->setGray(isLocked || !state().hasDetail);
    if (!_isPlaying) _stage->refresh();
    _below->removeChildren();
    if (auto below = _makeBelow ? _makeBelow(context()) : nullptr) _below->add(std::move(below));
    showNextFreeDraw();
  }

  DrawOffers presentOffers() {
    auto offers = drawOffersOf(id(), _stage->pool());
    if (_stage->drawsMeanwhile() != DrawStage::DrawsMeanwhile::Skip) return offers;
    for (DrawOffer& offer : offers) {
      // A skip costs nothing: neither a free draw nor gold, which nobody has to agree to spend.
      if (_isPlaying) {
        offer.alert.clear();
        offer.answer = 0;
      }
      // The offer is built anew with its label and request alone, so price and free draw fall back
      // to their defaults.
      if (_isPlaying && offer.free && offer.free->left() > 0)
        offer = {.label = offer.label, .send = offer.send};
      // The choice between skip and draw is made at the tap, as the play may have begun or ended
      // since the bar was filled. An offer without a request stays without one.
      if (offer.send)
        offer.send = guard([this, draw = offer.send] { _isPlaying ? _stage->skip() : draw(); });
    }
    return offers;
  }

  void showNextFreeDraw() {
    _nextFree->removeChildren();
    const int freeIn = state().activity().draw()->freeIn;
    const auto next = double(state().detail.param5);
    const auto playEnds = state().icon.time2;
    // A free draw that would come only when the draws are over is not announced.
    const bool isLastDay = playEnds > 0 && next >= double(playEnds);
    // freeIn is the number of the parameter that counts the free draws, with 0 for none. A
    // countdown makes sense only when none is left and the next lies ahead.
    if (!isFantiGloal() || freeIn == 0 || state().param(freeIn) > 0 || isLastDay ||
        next <= getServerTime())
      return;
    _nextFree->add(countdownTo(
        next, [](double left) { return getLang("activity_1953", formatTime(left)); },
        [id = id()] { the<ActivityManager>().reqActInfoReq(id); }));
  }

  // The prizes are the player's already, so they are told even if nobody waits for the stage.
  void stopPlaying() {
    // The exchange lets this be called at any time: without a play it does nothing, and a second
    // call does not present the prizes twice.
    if (!std::exchange(_isPlaying, false)) return;
    _stage->stopPlaying();
    presentDraw(context().owner, _playing, Ending::Blink);
  }

  const PartMaker _makeBelow;
  Ref<DrawStage> _stage;
  Ref<DrawBar> _bar;
  const BoxRef _below = column({.across = Align::Fill}, {}), _nextFree = row({});
  bool _isPlaying = false;
  ActLotteryRsp _playing;  // what the stage is about to show
};

DrawOffer offerOf(const ActivityState& state, const Draw& draw, int count, int pool) {
  const auto id = state.id();
  const auto price = drawPrice(state, draw, count, pool);
  DrawOffer offer{.label = count == 1 ? draw.oneLabel : draw.manyLabel,
                  .price = price,
                  .currency = draw.currency};
  // A draw without a price needs no consent, so it gets no alert.
  if (price > 0)
    offer.alert =
        "Act" + std::to_string(id) + (count == 1 ? "Panel:onClickOnece" : "Panel:onClickTen");
  if (draw.currency != GameDef::ITEM_GOLD) offer.question = "activity_2080";
  // Free draws belong to the single draw only. With vouchers they are counted for each pool,
  // otherwise for the whole activity.
  if (count == 1 && !draw.vouchers.empty()) {
    offer.free = &the<ActivityManager>().freeDraws(id, pool);
    offer.freeNote = "activity_1662";
  } else if (count == 1 && draw.freeIn != 0) {
    offer.free = &the<ActivityManager>().freeDraws(id);
  }
  // The tag tells the saving against single draws: 10 for 900 at 100 each gives 100 - 90 = 10. As
  // price is below full here, full is not zero.
  if (const auto full = drawPrice(state, draw, 1, pool) * count; price < full)
    offer.tag = getLang("activity_1744", 100 - divided(price * 100, full, Round::Nearest));
  // The offer stands as long as the price has not risen. draw is held by reference and has to
  // outlive the offer; the rest is copied.
  offer.still = [=, &draw] {
    return drawPrice(the<ActivityManager>().stateOf(id), draw, count, pool) <= price;
  };
  offer.missing = the<ActivityManager>().whyClosed(id);
  offer.answer = opcodeOf<ActLotteryRsp>();
  // Without detail, or with a reason why the activity is closed, the offer has no request.
  if (state.hasDetail && offer.missing.empty())
    offer.send = [=] { the<ActivityManager>().reqActLotteryReq(id, count, pool); };
  return offer;
}

}  // namespace

DrawOffers drawOffersOf(std::int32_t actId, int pool) {
  const auto state = the<ActivityManager>().stateOf(actId);
  DrawOffers offers;
  if (const auto* draw = state.activity().draw()) {
    offers.push_back(offerOf(state, *draw, 1, pool));
    if (draw->many > 1) offers.push_back(offerOf(state, *draw, draw->many, pool));
  }
  // The view of the activity has the last word and sees the finished offers.
  if (const auto& change = viewOf(actId).drawOffers) change(state, pool, offers);
  return offers;
}

std::unique_ptr<ActivityPage> drawPage(const Context& context, PartMaker below) {
  return std::make_unique<DrawPage>(context, std::move(below));
}

}  // namespace kite::activity
