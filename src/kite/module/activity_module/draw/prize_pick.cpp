/*
 * Runs a page with two chests, one drawn with gems and one with gold, where the player first picks
 * a prize to go into each. offerOf describes a draw for the page's buttons as well as for the
 * repeat button on the result. An answer opens the matching chest, greys the buttons while it
 * plays, and then hands the draw to the result. If the play is cut short, the prizes are shown as
 * a plain gain instead.
 */
#include "kite/rule/activity/draw/prize_pick.h"
#include "kite/event/armory/add_ons.h"
#include "kite/game/open_requests.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/chosen_prizes.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/gift_box.h"
#include "kite/module/activity_module/pieces.h"

namespace kite::activity {
namespace {

using namespace engine;
namespace festive = look::festive;

enum class From : std::uint8_t { Page, Result };

// Gives each gold draw its own name per place: five draws from the result give
// "Draw12160RewardAlert.doDrawFive". The gem draw has an empty name.
std::string alertOf(PickType type, From from) {
  if (type == PickForGems) return {};
  return std::string(from == From::Page ? "Act12160Panel" : "Draw12160RewardAlert") +
         (type == PickOnce ? ".doDrawOne" : ".doDrawFive");
}

// Drawing again keeps the choice that the server knows, and is never free.
DrawOffer offerOf(PickType type, From from) {
  // The order matters: the offer is filled in first, and it is returned without a send while the
  // details are not loaded or the activity is closed. Reasons that depend on the chosen prize are
  // looked at only after that.
  auto& activities = the<ActivityManager>();
  const auto state = activities.stateOf(YYHD_PRIZE_PICK);
  const auto price = pickPrice(state, type);
  const int pool = poolOf(type);
  DrawOffer offer{.label = type == PickFive ? "commanderList_1057" : "activity_1285",
                  .price = price,
                  .currency = type == PickForGems ? GameDef::ITEM_GEM : GameDef::ITEM_GOLD,
                  .alert = alertOf(type, from),
                  .still = [=] {
                    // The price is read anew and compared with the copy made for the offer. An
                    // offer made at 100 still holds if the price is now 80, but not if it is 120.
                    return pickPrice(the<ActivityManager>().stateOf(YYHD_PRIZE_PICK), type) <=
                           price;
                  }};
  // The free draws are passed as a pointer into the manager, so the offer sees later changes of
  // the count. This applies to the single gold draw on the page alone.
  if (from == From::Page && type == PickOnce) offer.free = &activities.freeDraws(YYHD_PRIZE_PICK);
  offer.missing = activities.whyClosed(YYHD_PRIZE_PICK);
  if (!state.hasDetail || !offer.missing.empty()) return offer;
  if (from == From::Page) {
    offer.send = [=] { the<ChosenPrizes>().draw(YYHD_PRIZE_PICK, pool, 0, type); };
  } else {
    offer.send = [type] {
      requestOnce<ActLotteryRsp>(ActLotteryReq{YYHD_PRIZE_PICK, 0, type}, YYHD_PRIZE_PICK);
    };
  }
  // On the page a prize must have been chosen for the pool; 0 means none. The gem draw has a
  // further obstacle once isPickedOut says so, which counts on the result too.
  if (from == From::Page && the<ChosenPrizes>().of(YYHD_PRIZE_PICK, pool) == 0) {
    offer.missing = "activity_2090";
  } else if (type == PickForGems && isPickedOut(state)) {
    offer.missing = "activity_1601";
  }
  return offer;
}

// Two chests side by side, to each of which the player adds a prize of their choice.
class PrizePickPage final : public ActivityPage {
 public:
  explicit PrizePickPage(const Context& context) : ActivityPage(context) {
    // The page begins without choices left over from an earlier visit.
    the<ChosenPrizes>().forget(YYHD_PRIZE_PICK);
  }

  bool onDraw(const ActLotteryRsp& answer) override {
    // With a result already open, the answer is declined here and no chest plays.
    if (isDrawResultOpen()) return false;
    // A chest that is still playing is finished first, since _playing and _won hold one draw at a
    // time. _playing is then set before the refresh so that the buttons turn grey, and cleared
    // before the next one so that they come back.
    stopPlaying();
    _playing = chestOf(PickType(answer.type)).box;
    _won = wonIn(answer);
    refresh();
    _playing->peek([this, answer] {
      _playing = nullptr;
      refresh();
      presentDraw(context().owner, answer);
    });
    return true;
  }

  // Leaving in the middle of the play still shows what was won, because stopPlaying reports it.
  void unload() override {
    stopPlaying();
    ActivityPage::unload();
  }

 private:
  struct Chest {
    Ref<GiftBox> box;
    BoxRef slot;
    Ref<DrawBar> bar;
  };

  void registerAll() override { refreshOn<EventName::ACT_SELECT_REWARDS>(); }

  NodeRef initUI() override {
    auto handbook =
        look::button(getLang("ship_88"), [] { open(XiKaOverviewMod{4}); },
                     {.kind = look::ButtonKind::Blue, .height = 42, .icon = "book-cover"});
    handbook->setName("handbook");
    auto ground = make<Sprite>(festive::stageGround(recipeOf(state()), {context().width, 700}));
    // The chests must be made in pool order, because chestOf and doRefresh take the position in
    // _chests as the pool number. The braces guarantee evaluation from left to right.
    auto chests = row({.gap = 12, .across = Align::Fill},
                      {chest(1, "ocean", {PickForGems}), chest(2, "royal", {PickOnce, PickFive})});
    auto content =
        column({.gap = 12, .padding = {14, 10}, .across = Align::End}, {handbook, chests});
    return grow(stack({grow(ground), grow(fittedIn(content))}));
  }

  NodeRef chest(int pool, const std::string& palette, std::vector<PickType> types) {
    constexpr float width = 300;
    const auto text = [](const char* key, TextStyle style) {
      style.width = width - 24;
      style.align = TextAlign::Centre;
      return richText(getLang(key), style);
    };
    // The bar gets a function rather than finished offers, so they can be made again from the
    // current state. The second argument shares the width among the buttons: one type gives 280 -
    // 12 = 268, two give 140 - 12 = 128.
    auto bar = make<DrawBar>(
        [types] {
          DrawOffers offers;
          for (auto type : types) offers.push_back(offerOf(type, From::Page));
          return offers;
        },
        (width - 20) / float(types.size()) - 12);
    Chest made{make<GiftBox>(festive::BoxKind::Chest, 236, palette), row({.gap = 12}, {}), bar};
    bar->setName("drawBar" + std::to_string(pool));
    _chests.push_back(made);
    const bool isFirst = pool == 1;
    return look::panel({.gap = roomy(12, 30),
                        .padding = {10, roomy(18, 40)},
                        .along = Align::Start,
                        .width = width},
                       {text(isFirst ? "activity_1648" : "activity_1649", look::titleText(24)),
                        text(isFirst ? "activity_1640" : "activity_1669", look::quietText(17)),
                        made.box, made.slot, text("activity_1791", look::quietText(15)), bar},
                       look::picture::PanelKind::Brackets);
  }

  void doRefresh() override {
    for (int pool = 1; const Chest& chest : _chests) {
      const auto prizes = state().row().at("xreward_", pool).items();
      chest.slot->removeChildren();
      chest.slot->add(prizeSlot(YYHD_PRIZE_PICK, pool++, prizes, 100));
      chest.slot->add(make<Label>(getLang("act12160_choose"), look::bodyText(17)));
      chest.bar->refresh();
      // Both bars turn grey while either chest plays, so that no second draw starts from the page
      // meanwhile.
      chest.bar->setGray(_playing || !state().hasDetail);
    }
  }

  const Chest& chestOf(PickType type) const { return _chests[std::size_t(poolOf(type)) - 1]; }

  void stopPlaying() {
    // The exchange clears _playing before anything else happens, so a second call finds nothing to
    // do. After a play that ran to its end _playing is already empty, and the prizes are not shown
    // twice.
    if (const auto chest = std::exchange(_playing, nullptr)) {
      chest->close();
      showGain(std::exchange(_won, {}));
      ActivityManager::toFlyResourceEffect();
    }
  }

  std::vector<Chest> _chests;
  Ref<GiftBox> _playing;        // none: nothing plays
  std::vector<ItemCount> _won;  // what it is about to show
};

void drawAgain(const ActivityState&, const ActLotteryRsp& answer, DrawResult& result) {
  // The offer is made when the function is called, not when the draw is answered, so price and
  // obstacles are those of that moment.
  result.again = [type = PickType(answer.type)] { return DrawOffers{offerOf(type, From::Result)}; };
}

const ViewRow prizePick(YYHD_PRIZE_PICK, {.pages = {{"activity_tab_draw", pageOf<PrizePickPage>}},
                                          .result = drawAgain,
                                          .spends = {GameDef::ITEM_GOLD, GameDef::ITEM_GEM}});

}  // namespace
}  // namespace kite::activity
