/*
 * Two tabs, one for each kind of hunt, made from one template. A tab shows the possible rewards,
 * what the player owns and a button that calls hunt. That sends a free draw, a draw paid with
 * coins, or first asks whether gold may replace the missing coins. The answer to a draw refreshes
 * the tab, so the button changes between free and paid.
 */
#include "kite/event/activity/sign_in.h"
#include "kite/game/open_requests.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/activity/activity_services.h"
#include "kite/module/activity_module/host.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/ids.h"

namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

constexpr int ordinary = 1, advanced = 2;

// Only the ordinary hunt can be free, whatever the count says while the advanced tab is shown.
bool isFree(int kind) { return kind == ordinary && ActivityServices::getFreeTreasureCount() > 0; }

void hunt(int kind) {
  const auto send = [kind](int drawType) {
    requestOnce<ActTresWeaponDrawRsp>(ActTresWeaponDrawReq{drawType, kind});
  };
  if (isFree(kind)) return send(0);
  const auto [price, coins] = ActivityServices::getTreasureCost(kind);
  const auto owned = itemThing(ITEM_LUCKY_COIN).owned, missing = coins - owned;
  if (missing <= 0) return send(1);
  // The price covers all the coins of a hunt, so this is the share of the missing ones: a price of
  // 100 for 10 coins with 4 owned gives 100 / 10 * 6 = 60.
  const auto gold = price / coins * missing;
  // The question stands only while the player has at least the coins counted above; with fewer,
  // the gold named would not cover the gap. A yes sends the same request as with enough coins.
  ask({.name = "WeaponTreasure:buyCoins",
       .text = getLang("act1004_buy", gold, missing),
       .still = [owned] { return itemThing(ITEM_LUCKY_COIN).owned >= owned; },
       .yes = [send] { send(1); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {ITEM_GOLD, gold}});
}

// What one kind of hunt can find today, and the button that starts it.
template <int kind>
class HuntTab final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

 private:
  NodeRef initUI() override { return grow(_room); }

  void registerAll() override { refreshOn<ActTresWeaponDrawRsp>(); }

  void doRefresh() override {
    // The button captures nothing, as kind is a template argument. At the tap hunt checks again
    // whether the draw is free, so the label does not decide it.
    auto button = wideButton(
        isFree(kind) ? "act1004_free" : "act1004_hunt", [] { hunt(kind); },
        isFree(kind) ? look::ButtonKind::Green : look::ButtonKind::Yellow);
    if (!isFree(kind))
      setPrice(*button, {ITEM_LUCKY_COIN, ActivityServices::getTreasureCost(kind).coins});
    button->setName("hunt");
    _room->removeChildren();
    _room->add(heroOn(kind == ordinary ? "ocean" : "royal", "chest",
                      {context().width - 28, heroHeight(240)}));
    _room->add(framed({look::sectionHead(getLang("activity_1081")),
                       rewards(ActivityServices::getRewardByDayAndIndex(kind),
                               {.side = 88, .gap = 0, .columns = 4, .names = true})}));
    _room->add(row({.gap = 20}, {balance({ITEM_LUCKY_COIN, ITEM_GOLD})}));
    _room->add(row({button}));
  }

  const BoxRef _room =
      column({.gap = 12, .padding = {14, 10}, .along = Align::Start, .across = Align::Fill}, {});
};

const ViewRow view(ACTIVITY_TRES_ID, {.pages = {{"activity_1129", pageOf<HuntTab<ordinary>>},
                                                {"activity_1130", pageOf<HuntTab<advanced>>}}});
const auto window = activityWindow<WeaponTreasureMod>({.only = ACTIVITY_TRES_ID}, {.number = 931});

}  // namespace
}  // namespace kite::activity
