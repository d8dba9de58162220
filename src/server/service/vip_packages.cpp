/*
 * Hands out the packages of the VIP levels, lists the recharge offers a player has bought before,
 * and keeps the player's own spending limit. Each level has a package that is drawn once and can
 * then be bought once more for gold, and a daily one that only the present earned level brings.
 * Lasting draws are kept in VipPackages, those of the day in VipPackagesToday.
 */
#include "kite/config/bag/recharge.h"
#include "kite/config/service/vip.h"
#include "kite/message/service/mall.h"
#include "kite/message/service/vip.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/service/vip.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/claims.h"
#include "server/deeds.h"
#include "server/service/unclaimed.h"
#include "server/service/vip.h"

namespace server {
namespace {

constexpr std::int32_t daysOfLimit = 30;

struct VipPackages {
  std::vector<std::int32_t> drawn, bought;
};
// There is a package for each level, so that a promotion brings that day's better one too.
struct VipPackagesToday {
  std::int32_t day = 0;
  std::vector<std::int32_t> drawn = {};
};
struct RechargeLimit {
  std::int32_t type = 0;
};

// A level that a trial lends brings no package.
const vipDengjiCfg& earnedRow(const Player& p, std::int32_t level) {
  const auto* row = config<vipDengjiCfg>().find(level);
  // Compares with the level from the experience, not with role.vip, which a trial can raise.
  if (!row || level > earnedVipLevel(p.role.vipExp)) refuse(Code::VipNotEarned);
  return *row;
}

VipPackageInfoRsp packageInfo(const Player& p) {
  VipPackageInfoRsp info{p.read<VipPackages>().drawn, p.read<VipPackages>().bought};
  // Both kinds of draws share one list for the client; the daily ones differ by the
  // dailyVipPackage added to their level.
  std::ranges::copy(readToday<VipPackagesToday>(p).drawn, std::back_inserter(info.drawList));
  return info;
}

VipPackageDrawRsp draw(Player& p, const VipPackageDrawReq& request) {
  // One number carries both kinds: level 3 is asked for as 3 for the single package, and as
  // dailyVipPackage + 3 for the daily one.
  const bool isDaily = request.lv >= dailyVipPackage;
  const auto& level = earnedRow(p, isDaily ? request.lv - dailyVipPackage : request.lv);
  const auto& items = isDaily ? level.Gongneng_26 : level.Gongneng_20;
  // The single packages of lower levels can still be drawn later, but a daily one has to match the
  // earned level exactly.
  if (items.empty() || (isDaily && level.id != earnedVipLevel(p.role.vipExp)))
    refuse(Code::Impossible);
  claimOnce(isDaily ? ofToday<VipPackagesToday>(p).drawn : p.get<VipPackages>().drawn, request.lv);
  giveAll(p, items);
  return {request.lv};
}

FirstRechargeListNotify firstRecharges(const Player& p) {
  FirstRechargeListNotify list;
  for (const auto& offer : config<ChongZhiCfg>())
    if (counted(p.state(), measure(Deed::Purchased, offer.id)) > 0)
      list.infoList.push_back(offer.id);
  return list;
}

const Feature vipPackages([] {
  answer<VipPackageInfoReq>([](Player& p, auto&) { return packageInfo(p); });
  answer<VipPackageDrawReq>(draw);
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    // Players who did not log in that day get no daily package.
    if (wasThere(p, today(p.world)))
      draw(p, {dailyVipPackage + std::int32_t(earnedVipLevel(p.role.vipExp))});
  });
  answer<VipPackageBuyReq>([](Player& p, auto& m) {
    const auto& level = earnedRow(p, m.lv);
    // The package has to be drawn before it can be bought, and a price of 0 or less means it is
    // not for sale.
    if (level.price <= 0 || !contains(p.read<VipPackages>().drawn, m.lv)) refuse(Code::Impossible);
    if (contains(p.read<VipPackages>().bought, m.lv)) refuse(Code::OfferSoldOut);
    p.get<VipPackages>().bought.push_back(m.lv);
    take(p, GameDef::ITEM_GOLD, level.price);
    giveAll(p, level.Gongneng_20);
    return VipPackageBuyRsp{m.lv};
  });
  answer<FirstRechargeListRsq>([](Player& p, auto&) { return firstRecharges(p); });
  afterwards<Role>([](Player& p, const Role& before) {
    // Both are compared because experience gained during a trial can raise the earned level while
    // role.vip stays the same.
    if (p.role.vip != before.vip || earnedVipLevel(p.role.vipExp) != earnedVipLevel(before.vipExp))
      p.push(packageInfo(p));
    if (p.role.chongZhi != before.chongZhi) p.push(firstRecharges(p));
  });
  answer<PlayerRechargeLimitReq>([](Player& p, auto& m) {
    if (m.type != 0 && !config<ChongZhiXianZhiCfg>().find(m.type)) refuse(Code::Impossible);
    // Type 0 changes nothing and just asks for the present choice.
    if (m.type != 0) p.get<RechargeLimit>().type = m.type;
    return PlayerRechargeLimitRsp{p.read<RechargeLimit>().type};
  });
});

}  // namespace

void checkRechargeLimit(const Player& p, std::int64_t cents) {
  const auto* row = config<ChongZhiXianZhiCfg>().find(p.read<RechargeLimit>().type);
  if (!row || row->limit <= 0) return;
  // Today counts as one of the 30 days: on day 100 the period starts with day 71.
  const Days lastMonth{dayOf(p.world) - daysOfLimit + 1};
  // The limit is scaled by 100 to compare with cents: a limit of 50 lets the sum reach 5000 with
  // this purchase included, and refuses 5001.
  if (counted(p.state(), Deed::Paid, lastMonth) + cents > row->limit * 100)
    refuse(Code::RechargeLimitReached);
}

}  // namespace server
