// The corps's shops, welfare, honor, title and emblems.
#include "server/corps/benefits.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/rates.h"
#include "server/bag/bag.h"
#include "server/command.h"
#include "server/deeds.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/service/unclaimed.h"

namespace server {
namespace {

using namespace GameDef;
using Goods = JunTuanShangdianCfg;

constexpr std::int32_t spoilsMail = 1406;

// What a member has bought since the store was restocked, which it is at 0:00, 12:00 and 18:00.
struct CorpsPurchases {
  // The number of the stocking that the counts in bought belong to, as purchases() works it out.
  std::int64_t stocking = 0;
  std::map<std::int32_t, std::int32_t> bought;
};

// Brings the counts up to the present stocking before it returns them, so go through here to read
// or change them. No timer clears them: old counts stay until the next call.
std::map<std::int32_t, std::int32_t>& purchases(Player& p) {
  const auto hour = hourOf(p.world) % 24;
  // Three stockings a day get consecutive numbers: day 10 has 30 from midnight, 31 from 12:00 and
  // 32 from 18:00, and day 11 begins with 33.
  const std::int64_t stocking = dayOf(p.world) * 3LL + (hour >= 12) + (hour >= 18);
  auto& part = p.get<CorpsPurchases>();
  if (std::exchange(part.stocking, stocking) != stocking) part.bought.clear();
  return part.bought;
}

std::int64_t contributionOf(const Player& p) { return p.read<Contribution>().points; }

CorpsStoreInfoRsp storeInfo(Player& p) {
  const Corps& corps = corpsOf(p);
  CorpsStoreInfoRsp info{contributionOf(p), {}, countersOf(purchases(p))};
  // Goods outside the gift shelf are listed by id alone, wage goods among them. Gift goods come
  // from the corps's stock with the number left, and drop out of the list at zero.
  for (const auto& goods : config<Goods>())
    if (goods.biaoqian != Goods::Gifts) info.itemList.push_back({goods.id});
  for (const auto& [key, left] : corps.giftStock)
    if (left > 0) info.itemList.push_back({key, left});
  return info;
}

// Hands over what the caller then takes the price for.
const Goods& sell(Player& p, std::int32_t key, bool forWage) {
  Corps& corps = changeCorps(p);
  const auto* goods = config<Goods>().find(key);
  // Keeps the two shops apart: wage goods can't be bought with contribution, nor the others with
  // wage.
  if (!goods || (goods->biaoqian == Goods::Wages) != forWage) refuse(Code::Impossible);
  if (goods->level > corps.level()) refuse(Code::CorpsLevelTooLow);
  // Counts first and tests afterwards: with a limit of 3, the fourth purchase makes 4 and is
  // refused. Like the stock below, this relies on a refusal undoing what the request has changed.
  if (++purchases(p)[key] > goods->limit) refuse(Code::CorpsSoldOut);
  // Gift goods that were never stocked start at 0 here, fall to -1 and are refused as sold out.
  if (goods->biaoqian == Goods::Gifts && --corps.giftStock[key] < 0) refuse(Code::CorpsSoldOut);
  // This kind is a title frame, which goes to the corps and not to the buyer, so the corps can own
  // each one only once.
  if (goods->leixing == 1) {
    if (std::ranges::count(corps.titleFrames, goods->item_id) > 0) refuse(Code::CorpsOwnsIt);
    corps.titleFrames.push_back(goods->item_id);
  } else {
    give(p, goods->item_id, goods->count);
  }
  did(p, Deed::CorpsShopBought);
  return *goods;
}

// All members share the stock of the gift goods.
void tellOtherBuyers(Player& p) {
  // Each member gets a list of their own, because contribution and purchases differ. The buyer is
  // left out, having the reply.
  tellEach(p.world, corpsOf(p), [](Player& member) { member.push(storeInfo(member)); }, p.id);
}

void answerStore() {
  answer<CorpsStoreInfoReq>([](Player& p, auto&) { return storeInfo(p); });
  answer<CorpsBuyReq>([](Player& p, auto& m) {
    const auto& goods = sell(p, m.key, false);
    take(p, ITEM_JUNTUAN_GONGXIAN, goods.price);
    if (goods.biaoqian == Goods::Gifts) tellOtherBuyers(p);
    // Goods without a shared stock have no entry here and are reported with 0 left.
    const auto& stock = corpsOf(p).giftStock;
    return CorpsBuyRsp{{m.key, stock.contains(m.key) ? stock.at(m.key) : 0},
                       purchases(p)[m.key],
                       contributionOf(p)};
  });
  answer<CorpsWageShopBuyReq>([](Player& p, auto& m) {
    const auto price = sell(p, m.key, true).price;
    // Holds the balance after the price is taken: a wage of 50 and a price of 80 give -30, which
    // is refused.
    const auto wage = p.get<CorpsLife>().wage -= price;
    if (wage < 0) refuse(Code::NoWage);
    tellRecord(p.world, corpsOf(p));  // a frame belongs to all members
    return CorpsWageShopBuyRsp{m.key, {m.key}, purchases(p)[m.key], wage};
  });
}

// Clients ask for it every midnight, also those without a corps.
CorpsWelfareInfoRsp welfareInfo(Player& p) {
  // Returns before corpsOf is asked for a corps. Status 1 is what a member sees who has claimed
  // the daily welfare.
  if (p.role.junTuanId == 0) return {.dWelfareStatus = 1};
  const Corps& corps = corpsOf(p);
  const auto& today = ofToday<CorpsDay>(p);
  CorpsWelfareInfoRsp info{.dWelfareStatus = today.welfareClaimed,
                           .kfcWarList = corps.warGifts,
                           .liveness = corps.activity,
                           .level = corps.level(WelfareHall),
                           .conTtl = corps.construction,
                           .donate = contributionOf(p),
                           .wageLevel = today.wageLevel};
  for (const auto& [itemId, count] : corps.spoils) info.warRewardList.push_back({itemId, count});
  return info;
}

// Ranks the player by honor and, where that is equal, by power. The player must hold a seat in the
// corps, because their own honor is read from it.
CorpsHonorInfoRsp honorInfo(Player& p) {
  const auto& members = corpsOf(p).members;
  CorpsHonorInfoRsp info{.own = std::ranges::find(members, p.id, &CorpsSeat::roleId)->honor,
                         .claimed = p.read<CorpsLife>().honorWeek == weekOf(p.world)};
  std::int32_t ahead = 0;
  for (const auto& seat : members) {
    info.total += seat.honor;
    // Pairs compare honor first: with 50 honor and 900 power, a member with 50 and 1000 is ahead,
    // which makes the player second.
    ahead += std::pair(seat.honor, playerLine(p.world, seat.roleId).power) >
             std::pair(info.own, p.role.zhanDouLi);
  }
  // Without honor of their own a player gets no rank, however few members are ahead.
  if (info.own > 0) info.rank = ahead + 1;
  return info;
}

void claimDailyWelfare(Player& p) {
  const auto* level = config<JianzhuShengjiCfg>().find(corpsOf(p).level(WelfareHall));
  // The level is tested first, so a hall without a row doesn't mark the welfare as claimed. The
  // exchange sets the mark and refuses when it was already set.
  if (!level || std::exchange(ofToday<CorpsDay>(p).welfareClaimed, true))
    refuse(Code::CorpsClaimed);
  take(p, ITEM_JUNTUAN_GONGXIAN, dailyWelfarePrice);
  for (const auto& [id, count] : level->fuli) give(p, id, count);
}

// Pays the wage for today's corps activity beyond the level that this player was already paid for.
// It can be claimed again on the same day once more is due.
void claimWage(Player& p) {
  const Corps& corps = corpsOf(p);
  auto& paidLevel = ofToday<CorpsDay>(p).wageLevel;
  const auto activity = activityOf(p.world, corps);
  const auto due = wageDue(activity, paidLevel);
  if (due == 0) refuse(Code::NothingEarned);
  // Has to follow wageDue, which needs the level paid before. The next claim of the day starts
  // from this one.
  paidLevel = activityLevel(activity);
  p.get<CorpsLife>().wage += due;
  p.push(corpsInfo(p.world, corps, p.id));
  p.push(welfareInfo(p));
}

void claimHonorReward(Player& p) {
  const auto honor = honorInfo(p);
  const auto* band = honorReward(honor.rank);
  // Both cases end in a refusal, and the code depends on the band: without one nothing was earned,
  // otherwise the reward was taken this week.
  if (honor.claimed || !band) refuse(band ? Code::CorpsClaimed : Code::NothingEarned);
  p.get<CorpsLife>().honorWeek = weekOf(p.world);
  for (const auto& [id, count] : band->reward) give(p, id, count);
  // Worked out anew, because the copy above still says that the reward is unclaimed.
  p.push(honorInfo(p));
}

// Lets the holder of the first position give spoils or war gifts to a member. Type 0 takes from
// the spoils by item, any other type from the war gift at the given place.
CorpsRewardAssignRsp handOut(Player& p, const CorpsRewardAssignReq& m) {
  Corps& corps = changeCorps(p, CORPS_POS_1);
  Player member(p.world, corps.seatOf(m.roleId).roleId);
  const auto gift = std::ranges::find(corps.warGifts, m.pos, &CorpsWarGift::pos);
  // The item must match too, so that a request made from an old list can't hand out whatever has
  // that place now.
  if (m.type != 0 && (gift == corps.warGifts.end() || gift->itemId != m.itemId))
    refuse(Code::CorpsSoldOut);
  // A reference into the stores, so the subtraction below changes the corps itself. An item that
  // isn't among the spoils gets an entry of 0, and no amount passes the next test.
  auto& left = m.type == 0 ? corps.spoils[m.itemId] : gift->count;
  if (m.amount < 1 || m.amount > left) refuse(Code::CorpsSoldOut);
  left -= m.amount;
  // These two erase emptied entries, after which left and gift may no longer be used.
  std::erase_if(corps.spoils, [](auto& spoil) { return spoil.second == 0; });
  std::erase_if(corps.warGifts, [](auto& one) { return one.count == 0; });
  give(member, m.itemId, m.amount);
  if (member.id != p.id)
    sendMail(member, {.cfgId = spoilsMail,
                      .args = {p.role.jueSeMing, MailArgument::items({{m.itemId, m.amount}})}});
  tellWelfare(p.world, corps, p.id);
  addCorpsNews(
      p.world, corps.id, NewsHandedOut,
      {member.role.jueSeMing, "i", std::to_string(m.itemId) + " " + std::to_string(m.amount)});
  return {m.type, m.itemId, m.pos, m.amount};
}

// Once a day a stand-in chief shares out everything equally. Stand-ins have no economy, so their
// own shares just go.
void shareOut(Player& human) {
  const auto* led = human.world.all<Corps>().find(human.role.junTuanId);
  if (!led || !isStandIn(chiefOf(human.world, *led))) return;
  std::vector<ItemCount> won;
  for (const auto& [id, count] : led->spoils) addItems(won, {{id, count}});
  for (const auto& gift : led->warGifts) addItems(won, {{gift.itemId, gift.count}});
  // The day's turn comes for each player. The first human of the corps shares out everything, and
  // the later ones find the stores empty and stop here.
  if (won.empty()) return;
  std::vector<RoleId> humans;
  for (const auto& seat : led->members)
    if (isHuman(seat.roleId)) humans.push_back(seat.roleId);
  // Where there isn't one for each, somebody else comes first the next day.
  std::ranges::rotate(humans, humans.begin() + dayOf(human.world) % std::ssize(humans));
  // What is left runs down from one human to the next, so the last in the rotated order may get
  // less or nothing.
  for (auto left = won; const RoleId id : humans) {
    std::vector<ItemCount> share;
    for (std::size_t i = 0; i < won.size(); ++i) {
      // Divides by all members but gives only to humans. Of 10 items among 4 members each share is
      // 3: four humans get 3, 3, 3 and 1, while two get 3 each and the other 4 are dropped.
      const auto equal = divided(won[i].count, std::ssize(led->members), Round::Up);
      share.push_back({won[i].id, std::min(equal, left[i].count)});
      left[i].count -= share.back().count;
    }
    // Empty shares are taken out, and a member for whom nothing remains gets no mail.
    std::erase_if(share, [](auto& item) { return item.count == 0; });
    if (share.empty()) continue;
    Player member(human.world, id);
    giveAll(member, share);
    sendMail(member, {.cfgId = spoilsMail,
                      .args = {playerLine(human.world, chiefOf(human.world, *led)).name,
                               MailArgument::items(share)}});
  }
  Corps& corps = changeCorps(human);
  corps.spoils.clear();
  corps.warGifts.clear();
  tellWelfare(human.world, corps);
}

// The corps ends with its last member, who could have handed out all of this as its chief.
void claimStores(Player& p) {
  Corps& corps = changeCorps(p);
  // While others remain the stores stay with the corps, so an ordinary member who leaves is
  // refused here.
  if (corps.members.size() > 1) refuse(Code::NoCorpsRight);
  for (const auto& [id, count] : std::exchange(corps.spoils, {})) give(p, id, count);
  for (const auto& gift : std::exchange(corps.warGifts, {})) give(p, gift.itemId, gift.count);
}

void answerWelfare() {
  answer<CorpsWelfareInfoReq>([](Player& p, auto&) { return welfareInfo(p); });
  answer<CorpsWelfareReceiveReq>([](Player& p, auto& m) {
    // The client's welType is the index, so the order is part of the protocol: 0 is the daily
    // welfare, 1 the wage, 2 the honor reward.
    constexpr std::array claims{claimDailyWelfare, claimWage, claimHonorReward};
    // The reply carries the growth of the wage, so it needs the balance from before the claim.
    const auto before = p.read<CorpsLife>().wage;
    required(claims, std::size_t(m.welType))(p);
    return CorpsWelfareReceiveRsp{m.welType, p.read<CorpsLife>().wage - before};
  });
  answer<CorpsRewardAssignReq>(handOut);
  due("day", [](Player& p, auto) { shareOut(p); });
  answer<CorpsHonorInfoReq>([](Player& p, auto&) { return honorInfo(p); });
  answer<CorpsMemberHonorRankReq>([](Player& p, auto&) {
    const Corps& corps = corpsOf(p);
    CorpsMemberHonorRankRsp ranks;
    // In this list gongXian carries the member's honor in place of what memberLine put there.
    for (const auto& seat : corps.members)
      ranks.rankList.emplace_back(memberLine(p.world, corps, seat)).gongXian = seat.honor;
    return ranks;
  });
}

// An emblem that the corps owns is decided by its end alone: 0 lasts forever, any other value is
// the time it ends. One that it doesn't own can be worn only if it is a border without a term and
// the corps's level suffices.
bool mayWear(const World& world, const Corps& corps, const TeamLogoCfg& row) {
  if (const auto owned = corps.emblems.find(row.id); owned != corps.emblems.end())
    return owned->second == 0 || owned->second > world.now;
  return row.leixing == TeamLogoCfg::Border && row.youxiaoqi == 0 && row.juntuan <= corps.level();
}

void dropExpiredEmblems(World& world, std::int64_t corpsId) {
  // The timer can outlast the corps, and then there is nothing to do.
  if (!world.all<Corps>().find(corpsId)) return;
  Corps& corps = world.all<Corps>().change(corpsId);
  // Puts back the default for whatever may no longer be worn, or has lost its row. The ended
  // emblem keeps its entry in corps.emblems, where mayWear turns it down.
  const auto lasts = [&](std::int32_t id) {
    const auto* row = config<TeamLogoCfg>().find(id);
    return row && mayWear(world, corps, *row);
  };
  if (!lasts(corps.icon)) corps.icon = DEF_TEAM_TEAMLOGO_ID;
  if (!lasts(corps.border)) corps.border = DEF_TEAM_BORDERICON_ID;
  refreshMembers(world, corps);
}

void answerEmblems() {
  answer<CorpsBuyEmblemReq>([](Player& p, auto& m) {
    Corps& corps = changeCorps(p, CORPS_POS_2);
    const auto* row = config<TeamLogoCfg>().find(m.emblemId);
    // Only icons without a term are for sale.
    if (!row || row->leixing != TeamLogoCfg::Icon || row->youxiaoqi > 0) refuse(Code::Impossible);
    if (row->juntuan > corps.level()) refuse(Code::CorpsLevelTooLow);
    // Stores 0, which mayWear reads as lasting forever. emplace leaves an existing entry alone and
    // so shows that the corps has the emblem already.
    if (!corps.emblems.emplace(row->id, 0).second) refuse(Code::CorpsOwnsIt);
    take(p, ITEM_GOLD, row->price);
    tellRecord(p.world, corps);
    return CorpsBuyEmblemRsp{row->id};
  });
  answer<CorpsActiveEmblemReq>([](Player& p, auto& m) {
    Corps& corps = changeCorps(p, CORPS_POS_2);
    const auto* row = config<TeamLogoCfg>().find(m.emblemId);
    // The type sent must be that of the row, since the reply repeats it while the row decides
    // which of the two is changed.
    if (!row || row->leixing != m.emblemType || !mayWear(p.world, corps, *row))
      refuse(Code::Impossible);
    (row->leixing == TeamLogoCfg::Icon ? corps.icon : corps.border) = row->id;
    refreshMembers(p.world, corps);
    return CorpsActiveEmblemRsp{m.emblemType, m.emblemId};
  });
  // The corps id is the subject without its last three digits: 12007 belongs to corps 12.
  due("corpsEmblemEnds",
      [](World& world, std::int64_t subject) { dropExpiredEmblems(world, subject / 1000); });

  answer<CorpsSetTitleReq>([](Player& p, auto& m) {
    Corps& corps = changeCorps(p, CORPS_POS_1);
    // An empty title skips the name check and clears the old one. Likewise a border of 0 takes the
    // frame off, while any other must be among those bought.
    if (!m.corpsTitle.empty()) checkCorpsName(m.corpsTitle);
    if (m.titleBorder != 0 && std::ranges::count(corps.titleFrames, m.titleBorder) == 0)
      refuse(Code::Impossible);
    corps.title = m.corpsTitle;
    corps.titleFrame = m.titleBorder;
    refreshMembers(p.world, corps);
    return CorpsSetTitleRsp{1, m.corpsTitle, m.titleBorder};
  });
}

const Feature benefits([] {
  answerStore();
  answerWelfare();
  answerEmblems();
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    if (wasThere(p, today(p.world))) claimWage(p);
  });
  lastsUntil(Lasting::Week, [](Player& p, auto) {
    if (wasThere(p, {weekOf(p.world), dayOf(p.world)})) claimHonorReward(p);
  });
  for (const auto claim : {claimWage, claimHonorReward, claimStores})
    lastsUntil(Lasting::Corps, [claim](Player& p, auto) { claim(p); });
  command("wage", [](Player& p, const Words& words) {
    // Without a number the command adds 1000.
    p.get<CorpsLife>().wage += words.numberOr(0, 1000);
    p.push(corpsInfo(p.world, corpsOf(p), p.id));
  });
});

}  // namespace

void stockGifts(World& world, Corps& corps) {
  for (const auto& goods : config<Goods>()) {
    if (goods.biaoqian != Goods::Gifts) continue;
    // Removes only the count of this gift and leaves the other purchases and their stocking number
    // as they are. Members who bought none are only looked at, not changed.
    for (const auto& seat : corps.members)
      if (look(world, seat.roleId).get<CorpsPurchases>().bought.contains(goods.id))
        Player(world, seat.roleId).get<CorpsPurchases>().bought.erase(goods.id);
    // Adds to what is still there: 3 left and a stock of 10 make 13.
    tellCorps(world, corps,
              CorpsAddItemsNotify{{goods.id, corps.giftStock[goods.id] += goods.stock}});
  }
}

void tellWelfare(World& world, const Corps& corps, RoleId except) {
  // Built for each member, because claims, contribution and rank are personal.
  const auto push = [](Player& member) {
    member.push(welfareInfo(member));
    member.push(honorInfo(member));
  };
  tellEach(world, corps, push, except);
}

}  // namespace server
