#include "kite/message/activity/limit_time_gift.h"
#include "kite/rule/activity/recharge/packs.h"
#include "server/activity/run.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/service/store.h"

// Series of packs that are bought one after the other. The server offers some by itself, and five
// activities offer one each to those who have bought something before.
namespace server {
namespace {

constexpr auto giftEnds = "limitedGiftEnds";

struct LimitedGifts {
  std::map<std::int32_t, GiftInfo> offered;    // by series
  std::map<std::int32_t, std::int64_t> ended;  // when the last offer of a series ended, or ends
};

// A series with `days` is offered for so long once the player has paid `paid` credits in all, and
// again `pause` days after its end.
std::vector<GiftInfo> offerDueSeries(Player& p) {
  constexpr std::int64_t centsOfCredit = 100;
  std::vector<GiftInfo> added;
  for (Cell series : activityTable("XianshilbCfg").entries()) {
    const auto id = std::int32_t(series.key());
    const auto& gifts = p.read<LimitedGifts>();
    const double pause = double(series["pause"].number()) * secondsOfDay;
    if (!series["days"] || gifts.offered.contains(id) ||
        counted(p.state(), Deed::Paid) < series["paid"].number() * centsOfCredit ||
        (gifts.ended.contains(id) && p.world.now < double(gifts.ended.at(id)) + pause))
      continue;
    const double end = timeOn(dayOf(p.world) + series["days"].id());
    added.push_back({id, 1, std::int64_t(end)});
    p.get<LimitedGifts>().offered[id] = added.back();
    p.get<LimitedGifts>().ended[id] = std::int64_t(end);
    p.later(end - p.world.now, giftEnds, id);
  }
  return added;
}

void withdraw(Player& p, std::int64_t seriesId) {
  if (p.get<LimitedGifts>().offered.erase(std::int32_t(seriesId)) > 0)
    p.push(ActGiftListUpdate{ActGiftListUpdate::Remove, {std::int32_t(seriesId)}});
}

std::int64_t packsBought(const Player& p, std::int32_t actId) {
  const auto& taken = readRun<ActivityProgress>(p.world, p.id, actId).taken;
  return std::ssize(taken);
}

// Moves the offer on past its pack at `place`, and returns its series. Refuses any other place.
std::int32_t advance(Player& p, std::int32_t actId, std::int32_t seriesId, std::int32_t place) {
  if (actId != 0) {
    Run run(p, actId);
    if (run.state.common().actType != ActLimitedGift) refuse(Code::Impossible);
    if (place != run.state.icon.param) refuse(Code::ActivitySoldOut);
    run.markTaken(place);
    return seriesOfActivity(actId, run.state.grade());
  }
  auto& offered = p.get<LimitedGifts>().offered;
  if (!offered.contains(seriesId) || offered.at(seriesId).danCi != place)
    refuse(Code::ActivitySoldOut);
  if (giftIdOf(seriesId, ++offered.at(seriesId).danCi) == 0) {
    withdraw(p, seriesId);
  } else {
    p.push(ActGiftListUpdate{ActGiftListUpdate::Replace, offered.at(seriesId)});
  }
  return seriesId;
}

ActGetGiftRsp buyWithGold(Player& p, const ActGetGiftReq& request) {
  const auto seriesId = advance(p, request.actId, request.id, request.danCi);
  const Pack pack = limitedPack(seriesId, request.danCi);
  const Cell choices = getLibaorewardCfg(giftIdOf(seriesId, request.danCi))["choice"];
  if (pack.money != 0 || std::ssize(request.selected) != (choices ? 1 : 0))
    refuse(Code::Impossible);
  for (const auto& [itemId, count] : pack.price) take(p, itemId, count);
  giveAll(p, pack.goods);
  for (auto place : request.selected) {
    if (!choices[place]) refuse(Code::Impossible);
    giveAll(p, choices[place].items());
  }
  return {};
}

// The tag names the activity, or else the series, and the place in it.
std::int32_t buyWithMoney(Player& p, const Purchase& purchase) {
  const auto actId = findActivity(purchase.id) ? purchase.id : 0;
  const Pack pack = limitedPack(advance(p, actId, purchase.id, purchase.index), purchase.index);
  giveAll(p, pack.goods);
  return pack.money;
}

const std::vector<RulesRow> giftActivities = [] {
  std::vector<RulesRow> rows;
  for (auto id : GameDef::limitedGiftActivities) {
    const auto isOpenTo = [id](const Player& p) {
      return counted(p.state(), Deed::Paid) > 0 &&
             giftIdOf(seriesOfActivity(id, stageOf(p.world, id).grade), packsBought(p, id) + 1) !=
                 0;
    };
    const auto tellPlace = [](Run& run) { run.state.icon.param = packsBought(run.p, run.id) + 1; };
    rows.emplace_back(id, ActivityRules{.isOpenTo = isOpenTo, .detail = tellPlace});
  }
  return rows;
}();

const Feature limitedGifts([] {
  answer<ActGiftListReq>([](Player& p, auto&) {
    offerDueSeries(p);
    ActGiftListRsp list;
    for (const auto& [id, gift] : p.read<LimitedGifts>().offered) list.giftInfoList.push_back(gift);
    return list;
  });
  answer<ActGetGiftReq>([](Player& p, auto& m) { return buyWithGold(p, m); });
  sells(std::int32_t(PackKind::LimitedGift), buyWithMoney);
  afterPurchase([](Player& p, auto) {
    for (const GiftInfo& gift : offerDueSeries(p))
      p.push(ActGiftListUpdate{ActGiftListUpdate::Add, gift});
  });
  due(giftEnds, withdraw);
});

}  // namespace
}  // namespace server
