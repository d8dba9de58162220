/*
 * Runs the store window, which sells gold and series of limited packs. A refresh rebuilds the
 * sections from the gift manager and the config tables, and each button carries copies of the gift
 * and pack it was drawn with. A tap goes one of three ways: to the payment service for a money
 * price, to a confirmation for a gold price, or first to a picker when the pack offers a choice of
 * extra. The picker answers through an event, so the gift in question waits in the window until
 * then. Because the offer can change meanwhile, it is compared again before a purchase goes out.
 */
#include "kite/config/bag/recharge.h"
#include "kite/event/bag/recharge.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/ui_manager.h"
#include "kite/manager/activity/limit_time_gift_manager.h"
#include "kite/manager/activity/pack_payments.h"
#include "kite/manager/bag/payment.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/module/base_window.h"
#include "look/widgets/bar.h"

namespace kite::activity {
namespace {

using namespace engine;

constexpr float cardWidth = 198;
constexpr int fromThisWindow = 1;  // tells the store where a purchase was made

LimitTimeGiftManager& gifts() { return the<LimitTimeGiftManager>(); }

// What the player has, and how far it is to the next VIP level.
NodeRef header() {
  const auto* next = VipManager::getVipGoal();
  InfoRow vip{.left = look::item(5, "crown"),
              .title = getLang("common_Vip_level", role().vip),
              .text = VipManager::vipGoalText()};
  // Without a next level there is nothing to measure against, so the row goes without a bar.
  if (next)
    vip.under =
        look::bar({.kind = look::BarKind::Yellow}, double(role().vipExp), double(next->vipExp));
  return column({.across = Align::Fill},
                {resourceStrip(),
                 column({.padding = {14, 6}, .across = Align::Fill}, {infoRow(std::move(vip))})});
}

NodeRef goldCard(const ChongZhiCfg& offer, std::size_t index) {
  // Colors repeat after the sixth card, so index 6 is "ocean" again. The picture depends on the
  // index too: the first four cards show gold, later ones a chest.
  constexpr const char* palettes[] = {"ocean", "jade", "royal", "ember", "crimson", "gold"};
  // The price id is copied into the handler, so a tap does not depend on the config row still
  // being there.
  auto buy = look::button(priceText(offer.id),
                          [price = offer.id] { payMoney(price, "1", fromThisWindow); },
                          {.width = cardWidth - 32});
  buy->guard(1);
  buy->setName("gold" + std::to_string(offer.id));
  return look::panel(
      {.gap = 6, .padding = {8, 8, 8, 12}},
      {heroOn(palettes[index % std::size(palettes)], index < 4 ? "gold" : "chest",
              {cardWidth - 16, heroHeight(120)}),
       make<Label>(getLang("recharge_amount", offer.jinBi), look::titleText(21)), buy});
}

NodeRef goldSection() {
  Nodes cards;
  // The size is read before the card is added, so it serves as the card's index from 0.
  for (const auto& offer : config<ChongZhiCfg>()) cards.push_back(goldCard(offer, cards.size()));
  // Without a payment method a note takes the place of the cards, while the heading stays.
  return below({look::sectionHead(getLang("recharge_gold")), payment() == Payment::None
                                                                 ? note(getLang("recharge_noStore"))
                                                                 : inColumns(std::move(cards), 3)});
}

// Asks before gold is spent. It reads the first entry of the price, so it is meant for packs with
// a gold price; buyGift sends money packs elsewhere before this point.
void askToBuy(const LimitedGift& gift, const Pack& pack, std::vector<std::int32_t> selected) {
  // Holds copies of what the player was shown. The offer stands if the gift still exists, is at
  // the same danCi, and the tables still give that pack the same price and goods. The last test
  // matters because the tables can be replaced while the question is open.
  const auto isStillOffered = [gift, pack] {
    const auto* now = gifts().getGiftInfo(gift.id, gift.actId);
    if (!now || now->danCi != gift.danCi) return false;
    const Pack offered = limitedPack(now->seriesId(), now->danCi);
    return sameFields(offered.price, pack.price) && sameFields(offered.goods, pack.goods);
  };
  // The selection is empty for a pack without a choice, else it holds the one index picked.
  ask({.name = "RechargeModule:onBuyGift",
       .text = getLang("limitTimeGift_2", pack.price.at(0).count, getLang(pack.title)),
       .still = isStillOffered,
       .yes = [gift, selected] { gifts().reqActGetGiftReq(gift, selected); }});
}

// Gold and limited packs for real money. Some packs cost gold, and let the buyer pick an extra.
class RechargeModule final : public BaseWindow {
  // The two boxes are placed once here and stay; later updates exchange what is inside them.
  NodeRef initUI() override {
    setTitle(getLang("recharge_title"));
    return grow(column({.across = Align::Fill}, {_header, grow(make<Scroll>(_room))}));
  }

  void registerAll() override {
    // These change what is on sale, so they rebuild the window, whereas a change of the player's
    // attributes below redraws just the header.
    refreshOn<ActGiftListRsp, ActGiftListUpdate, EventName::LIMIT_TIME_GIFT_REFRESH,
              EventName::ACTIVITY_TABLES_REPLACED>();
    on<PlayerAttrNotify>([this] { showHeader(); });
    on<EventName::ACT_SELECT_REWARDS>([this](auto& choice) {
      // The picker's event is also ignored when no gift is waiting here or when it names an
      // activity, as buyGift opens the picker without one.
      if (!_choosing || choice.actId != 0) return;
      // The waiting gift is cleared as it is taken, so a second event cannot start another
      // purchase.
      const LimitedGift gift = *std::exchange(_choosing, std::nullopt);
      askToBuy(gift, limitedPack(gift.seriesId(), gift.danCi), {choice.selsectIndex});
    });
  }

  void doLoad() override {
    // Set before the base class loads, so a refresh during that load already finds it.
    _slides = loadData<RechargeMod>().needEffect;
    BaseWindow::doLoad();
    gifts().setIsAlert(true);
    // After a payment that was canceled, the list is what puts its pack on sale again.
    if (payment() == Payment::Store) gifts().reqActGiftListReq();
  }

  void showHeader() {
    _header->removeChildren();
    _header->add(header());
  }

  void doRefresh() override {
    // A gift that is gone or has moved to another danCi makes the open choice pointless: the extra
    // would belong to a pack no longer on offer. The choice is dropped and the picker closed.
    const auto* chosen = _choosing ? gifts().getGiftInfo(_choosing->id, _choosing->actId) : nullptr;
    if (_choosing && (!chosen || chosen->danCi != _choosing->danCi)) {
      _choosing.reset();
      closeModule<ActSelectRewardMod>();
    }
    showHeader();
    Nodes sections;
    for (const LimitedGift& gift : gifts().getGiftInfoList())
      if (gift.giftId() != 0) sections.push_back(giftSection(gift));
    // The index the window was opened with decides where gold stands: 0 puts it after the gifts,
    // any other value before them.
    sections.insert(loadData<RechargeMod>().index == 0 ? sections.end() : sections.begin(),
                    goldSection());
    _room->removeChildren();
    for (const auto& section : sections) _room->add(section);
    // The flag is reset as it is read, so the sections slide in once per load and not at every
    // refresh.
    if (std::exchange(_slides, false)) showObjListAction(sections, {.vdirection = Entrance::Up});
  }

  // The whole series: what was bought, what is on offer, and what comes after it.
  NodeRef giftSection(const LimitedGift& gift) {
    auto left = countdownTo(double(gift.time), [](double seconds) {
      return getLang("activity_1476", formatTime(seconds));
    });
    left->setStyle(look::bodyText(15));
    const auto name = activityTable("XianshilbCfg")[gift.seriesId()]["name"].text();
    Nodes cards;
    const auto gifts = std::ssize(getXianshilbCfg(gift.seriesId()));
    // Places count from 1, as the pack numbers compared with danCi do.
    for (int place = 1; place <= gifts; ++place) {
      Pack pack = limitedPack(gift.seriesId(), place);
      if (choicesOf(gift, place)) pack.note = "limitTimeGift_choice";
      cards.push_back(packCard(pack, cardWidth, giftButton(gift, pack)));
    }
    return below(
        {row({.gap = 8}, {grow(look::sectionHead(getLang(name))), look::festive::timeTag(left)}),
         row({.gap = 8, .across = Align::Fill}, std::move(cards))});
  }

  // The cell tests false when the pack has no extra to choose, and both the note on the card and
  // the purchase path rely on that.
  static Cell choicesOf(const LimitedGift& gift, int place) {
    return getLibaorewardCfg(giftIdOf(gift.seriesId(), place))["choice"];
  }

  NodeRef giftButton(const LimitedGift& gift, const Pack& pack) {
    // With danCi 2, pack 1 is bought, pack 2 is on offer and pack 3 comes later.
    const bool isBought = pack.number < gift.danCi;
    const bool isLater = pack.number > gift.danCi;
    look::ButtonStyle style{.height = 54, .width = cardWidth - 32};
    if (!isBought && pack.money == 0) style.icon = itemThing(GameDef::ITEM_GOLD).icon;
    const auto text = isBought          ? getLang("limitTimeGift_bought")
                      : pack.money != 0 ? priceText(pack.money)
                                        : grouped(pack.price.at(0).count);
    auto button = look::button(text, [=, this] { buyGift(gift, pack); }, style);
    // A later pack gets the gray look alone, since buyGift has a tip to show when it is tapped.
    isBought ? button->setGray(true) : button->setGrayLook(isLater);
    button->guard(1);
    // A gift that belongs to an activity goes by actId, others by their own id. buyGift makes the
    // same choice for the payment.
    const auto source = gift.actId != 0 ? gift.actId : gift.id;
    button->setName("gift" + std::to_string(source) + "_" + std::to_string(pack.number));
    return button;
  }

  // Order matters here: first the pack must be the one on offer, then a money price goes straight
  // to payment, and what is left costs gold, with or without a choice.
  void buyGift(const LimitedGift& gift, const Pack& pack) {
    if (pack.number != gift.danCi) return showTip("limitTimeGift_later");
    if (pack.money != 0) {
      const auto id = gift.actId != 0 ? gift.actId : gift.id;
      the<PackPayments>().pay({PackKind::LimitedGift, id, gift.danCi}, pack.money, fromThisWindow);
      return;
    }
    const Cell choices = choicesOf(gift, gift.danCi);
    if (!choices) return askToBuy(gift, pack, {});
    // Stored before the picker opens, because the event handler drops an answer for which no gift
    // is waiting.
    _choosing = gift;
    open(ActSelectRewardMod{.cfg = choices.items(), .hint = "limitTimeGift_choose"});
  }

  const BoxRef _header = stack({});
  const BoxRef _room = column(
      {.gap = 12, .padding = {14, 6, 14, 14}, .along = Align::Start, .across = Align::Fill}, {});
  std::optional<LimitedGift> _choosing;  // the gift whose extra the player is picking
  bool _slides = false;
};

const ModuleRow<RechargeModule, RechargeMod> rechargeRow{{.number = 7}};

}  // namespace
}  // namespace kite::activity
