/*
 * Tries the deals on a veteran role that can afford them and checks what each one moves, when it
 * is refused and how often it can be made. An attempt runs through Veteran::tryOut, which ends it
 * with a refusal on purpose so that the next one starts from the same state. What was paid and
 * earned is the difference of the Deeds totals before and after. The later tests compare orders of
 * several with single ones, look for refusals of useless deals, and follow refunds, shops that
 * take points, and the wage of the corps.
 */
#include "deals.h"

#include "kite/config/arena/arena.h"
#include "kite/config/arena/fair_play.h"
#include "kite/config/armory/armory.h"
#include "kite/config/corps/corps.h"
#include "kite/config/war/conquest.h"
#include "kite/config/war/peak_war.h"
#include "kite/message/arena/arena.h"
#include "kite/message/arena/fair_play.h"
#include "kite/message/armory/armory.h"
#include "kite/message/armory/army_tech.h"
#include "kite/message/build/build.h"
#include "kite/message/build/diy.h"
#include "kite/message/build/repack.h"
#include "kite/message/build/research.h"
#include "kite/message/commander/breakthrough.h"
#include "kite/message/corps/benefits.h"
#include "kite/message/corps/super_weapon.h"
#include "kite/message/equip/commander_equip.h"
#include "kite/message/service/mall.h"
#include "kite/message/ship/ship.h"
#include "kite/message/war/conquest.h"
#include "kite/message/war/peak_war.h"
#include "kite/message/world/prisoner.h"
#include "kite/message/world/trade.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/pay.h"

// Each deal is made in full or not at all, and only as often as it is allowed.
namespace server {
namespace {

// Units are ordered from this building and cancelled under the same id, so the order and its
// undoing have to share it.
constexpr std::int32_t tankFactory = 102;

// The server has to be declared before the phone, since members are built in this order and the
// phone connects to the server.
struct Veteran {
  LocalServer server;
  Phone anna{server, "anna"};

  Veteran() {
    server.restart();  // since only what nobody has read yet can be restored
    makeVeteran(server, anna.id);
  }
  // What the change does to the player is undone. It answers the refusal, or 0.
  std::int32_t tryOut(const Step& change) { return tryOut(change, anna.id); }
  // A change that runs to its end is refused with -1, which makes the server drop it like any
  // other refusal. A refusal from inside the change ends it earlier and keeps its own code. So -1
  // becomes 0 for success, and no real refusal may use -1.
  std::int32_t tryOut(const Step& change, RoleId who) {
    constexpr std::int32_t worked = -1;
    const auto refusal = server->change([&](World& world) {
      Player p(world, who);
      change(p);
      refuse(worked);
    });
    return refusal == worked ? 0 : refusal;
  }
};

using Amounts = std::map<std::int32_t, std::int64_t>;  // by item

// Takes both deeds by value, because [] adds an empty entry when a deed or an item has no total
// yet. With {0: 5, 7: 5} before and {0: 8, 7: 8} now, the result is {7: 3}: setting was[0] to 8
// makes the sum cancel out, and zeros are erased. An item that is new since then keeps its full
// count.
Amounts added(Deeds before, Deeds now, DeedName deed) {
  Amounts was = before.totals[std::string(deed)], amounts = now.totals[std::string(deed)];
  was[0] = amounts[0];  // the sum of all
  for (const auto& [item, count] : was) amounts[item] -= count;
  std::erase_if(amounts, [](auto& each) { return each.second == 0; });
  return amounts;
}

// What the deal moves, or why it is refused.
struct Outcome {
  std::int32_t refusal = 0;
  Amounts paid, earned;
  // The bits of Sides are joined: paid alone gives 1, earned alone 2, and both give 3, which is
  // Trades. An outcome of 0 matches none of them.
  int sides() const { return (paid.empty() ? 0 : Pays) | (earned.empty() ? 0 : Earns); }
};

// The deeds are read after the preparation, so its own costs and gains do not count for the deal.
// The outcome lies outside the world and survives when the attempt is undone. After a refusal in
// the deal both lists stay empty.
Outcome makeOnce(Veteran& veteran, const Deal& deal) {
  Outcome outcome;
  outcome.refusal = veteran.tryOut([&](Player& p) {
    if (deal.prepare) deal.prepare(p);
    const Deeds before = p.read<Deeds>();
    deal.make(p);
    outcome.paid = added(before, p.read<Deeds>(), Deed::Spent);
    outcome.earned = added(before, p.read<Deeds>(), Deed::Gained);
  });
  return outcome;
}

TEST(Deals, AreMadeInFullOrNotAtAllAndOnlyAsOftenAsAllowed) {
  Veteran veteran;
  const Phone newcomer(veteran.server, "boris");
  for (const Deal& deal : deals()) {
    SCOPED_TRACE(deal.name);
    const Outcome outcome = makeOnce(veteran, deal);
    EXPECT_EQ(outcome.refusal, 0);
    // Without a successful attempt there are no prices to check, and the checks below would only
    // repeat the same failure.
    if (outcome.refusal != 0) continue;
    EXPECT_EQ(outcome.sides(), deal.sides);
    for (const auto& [item, price] : outcome.paid) {
      // Units have to be counted in the armory and other goods among the items, so owned needs the
      // right kind to see what the player has.
      const auto kind = config<WuQiCfg>().find(item) ? NeedKind::Weapon : NeedKind::Item;
      // Leaves the player with one less than the price: of a billion and a price of 5, it takes
      // 999,999,996 and leaves 4. The preparation comes first, as it may spend or bring the same
      // item. Each paid item is tried alone, so a price of two items must be refused for either.
      const auto poor = veteran.tryOut([&, item = item, price = price](Player& p) {
        if (deal.prepare) deal.prepare(p);
        take(p, item, owned(p, kind, item) - (price - 1));
        deal.make(p);
      });
      EXPECT_NE(poor, 0) << "with one " << item << " too few";
    }
    if (deal.sides == Earns && !deal.isForEveryone) {
      // A reward needs something done for it, so a new player must not get it. Where the veteran
      // needs a preparation, leaving that out must lead to a refusal too.
      EXPECT_NE(veteran.tryOut(deal.make, newcomer.id), 0) << "it was not earned";
      if (deal.prepare) EXPECT_NE(veteran.tryOut(deal.make), 0) << "it was not earned";
    }
    if (deal.refusal == 0) continue;
    // Counts the successes and lies outside the change, so the number is still there after the
    // attempt has been undone. A refusal leaves the loop before ++made: with a limit of 5 the
    // sixth try is refused and made is 5. The bound of 1000 ends the loop for a deal without a
    // limit, and last is then 0 and not the expected refusal.
    int made = 0;
    const auto last = veteran.tryOut([&](Player& p) {
      if (deal.prepare) deal.prepare(p);
      for (; made < 1000; ++made) deal.make(p);
    });
    EXPECT_EQ(last, deal.refusal);
    EXPECT_TRUE(deal.times == 0 || deal.times == made) << made;
  }
}

// An order is built from a count, and both runs start from the same undone state. Where a request
// counts in larger steps the order multiplies: 3 stands for 300 units or for 6 of the iron
// exchange.
TEST(Deals, OfSeveralAtOnceCostAndBringAsMuchAsOneByOne) {
  using Ordered = std::function<Step(std::int32_t count)>;
  const struct {
    const char* name;
    Ordered order;
    Step prepare = {};
  } deals[] = {
      {"conversion of units", [](auto count) { return asks(WarIndustryReformReq{11, count}); },
       console("setArmyTech 1106 1")},
      {"goods of the shop",
       [](auto count) { return asks(MallBuyItemReq{.id = 71400002, .count = count}); }},
      {"material for equipment",
       [](auto count) {
         return asks(CmderEquipExchangeReq{GameDef::ITEM_IRON, 2 * count, 24000203});
       }},
      {"goods of the harbor", [](auto count) { return asks(TradeShopItemExchangeReq{1, count}); }},
      {"goods of the workshop",
       [](auto count) { return asks(DiyProductionMakeReq{70500004, count}); }},
      {"units", [](auto count) { return asks(ProduceReq{tankFactory, {11010001, 100 * count}}); }},
  };
  Veteran veteran;
  for (const auto& [name, order, prepare] : deals) {
    SCOPED_TRACE(name);
    const auto made = [&, &order = order, &prepare = prepare](std::int32_t count) {
      // makeOnce uses only the make and prepare steps, so the name and the sides given here have
      // no influence on the result.
      const auto outcome = makeOnce(veteran, {name, Trades, order(count), 0, 0, prepare});
      EXPECT_EQ(outcome.refusal, 0);
      return outcome;
    };
    Outcome one = made(1);
    const Outcome three = made(3);
    // Two empty lists would be equal as well, so a price is required. Earnings are not, because an
    // order may deliver later.
    EXPECT_FALSE(one.paid.empty());
    for (auto* amounts : {&one.paid, &one.earned})
      for (auto& [item, count] : *amounts) count *= 3;
    EXPECT_EQ(three.paid, one.paid);
    EXPECT_EQ(three.earned, one.earned);
  }
}

TEST(Deals, ThatWouldBringNothingAreRefused) {
  const struct {
    const char* name;
    Step deal, finish;
    std::int32_t refusal;
  } useless[] = {
      {"automatic building when all is built", asks(BuildAutoBuyReq{}),
       [](Player& p) {
         for (auto& [id, building] : p.get<Base>().buildings) building.lv = MaxLv;
       },
       Code::NothingToBuild},
      {"automatic building without a free builder", asks(BuildAutoBuyReq{}),
       [](Player& p) { p.role.jianZaoDL = 0; }, Code::BuildersBusy},
      {"experience beyond the highest level", asks(PrisonerReleaseReq{1}),
       [](Player& p) { p.role.jingYan = p.role.jingYanMax; }, Code::ExperienceFull},
  };
  Veteran veteran;
  for (const auto& [name, deal, finish, refusal] : useless) {
    SCOPED_TRACE(name);
    // The deal has to succeed without the finishing step first. Only then does the refusal below
    // show that this step was the reason.
    EXPECT_EQ(veteran.tryOut(deal), 0);
    EXPECT_EQ(veteran.tryOut([&, finish = finish, deal = deal](Player& p) {
      finish(p);
      deal(p);
    }),
              refusal);
  }
}

// Runs the request three times within one change, so a reset has several levels to give back. If
// one of them is refused, the whole attempt ends with that refusal.
template <class Request>
Step thrice(Request request) {
  return [request](Player& p) {
    for (int i = 0; i < 3; ++i) act(p, request);
  };
}

TEST(Deals, ThatAreCancelledOrResetComeBack) {
  const struct {
    const char* name;
    Step pay, undo;
  } orders[] = {
      {"units", asks(ProduceReq{tankFactory, {11010001, 100}}), asks(DeproduceReq{tankFactory})},
      {"research", asks(ResearchTechReq{63000006}), asks(ResearchTechCancelReq{63000006})},
      {"goods", asks(DiyProductionMakeReq{70500004, 10}), asks(DiyProductionCancelReq{})},
      {"super weapon", asks(SuperWeaponProduceReq{25110101, 1}),
       [](Player& p) { act(p, DeproduceTechReq{1, std::int64_t(p.world.now) + 600}); }},
      {"remodel skill", thrice(RemodelSkillUpgradeReq{64000011}),
       asks(RemodelSkillResetReq{11010002})},
      {"army technology", thrice(WarIndustryTechUpgradeReq{1101}), asks(WarIndustryDataResetReq{})},
      {"equipment of a carrier", asks(ShipAddWeaponReq{1, 24423001}),
       asks(ShipAddWeaponReq{1, 24423004})},
  };
  Veteran veteran;
  for (const auto& [name, pay, undo] : orders) {
    SCOPED_TRACE(name);
    Amounts paid, back;
    EXPECT_EQ(veteran.tryOut([&](Player& p) {
      const Deeds before = p.read<Deeds>();
      pay(p);
      paid = added(before, p.read<Deeds>(), Deed::Spent);
      // Stores what is left after paying as a negative number, to which the amount after the
      // undoing is added. With 900 left and 950 afterwards, back is 50. Measuring after the
      // payment keeps the price itself out of the result.
      for (const auto& [item, count] : paid) back[item] = -owned(p, NeedKind::Item, item);
      undo(p);
      for (const auto& [item, count] : paid) back[item] += owned(p, NeedKind::Item, item);
    }),
              0);
    EXPECT_FALSE(paid.empty());
    for (const auto& [item, count] : paid) {
      // A part of the price is enough, but something of each paid item has to return, and never
      // more than was paid, or ordering and cancelling would create goods.
      EXPECT_GT(back[item], 0) << item;
      EXPECT_LE(back[item], count) << item;
    }
  }
}

// Searches the stored text of a part for the field and reads the number behind it. The 7 covers
// the characters around the name: for "score" the text ["score"] =  has 5 + 7 = 12 characters
// before the digits. A missing part or field gives 0.
std::int64_t pointsIn(const State& state, const std::string& part, const std::string& field) {
  for (const auto& [name, text] : state.stored())
    if (const auto at = text.find("[\"" + field + "\"] = "); name == part && at != text.npos)
      return std::atoll(text.c_str() + at + field.size() + 7);
  return 0;
}

// Points that are no items lie in a part of the saved game.
TEST(Deals, ForPointsTakeThemAndEndWithTheStock) {
  const struct {
    std::string part, field;
    Step buy;
    std::int32_t tooPoor, soldOut;
    std::int64_t stock;  // as its window tells
    std::string opens = "";
  } shops[] = {
      {"ArenaCareer", "score", asks(ArenaExchangeReq{101}), Code::TooFewArenaPoints,
       Code::ExchangeLimitReached, config<JJCDuiHuanCfg>().find(101)->limit_num},
      {"SeasonMedals", "count", asks(FairPlayExchangeReq{1}), Code::TooFewSeasonMedals,
       Code::ExchangeLimitReached, config<GPshopCfg>().find(1)->limit},
      {"WarPoints", "points", asks(ConquestStoreBuyReq{1711}), Code::TooFewWarPoints,
       Code::WarGoodsSoldOut, config<SJZBshangdianCfg>().find(1711)->limit},
      {"PeakPoints", "count", asks(PeakWarItemExchangeReq{24000202, 1}), Code::PeakWarTooFewPoints,
       Code::PeakWarSoldOut, config<DFDJshangdianCfg>().find(24000202)->limit, "stage peakWar 1"},
      {"CorpsLife", "wage", asks(CorpsWageShopBuyReq{31}), Code::NoWage, Code::CorpsSoldOut,
       config<JunTuanShangdianCfg>().find(31)->limit},
  };
  Veteran veteran;
  for (const auto& shop : shops) {
    SCOPED_TRACE(shop.part);
    std::int64_t left = 0;
    // Replaces the whole part by one that has nothing but the points, so earlier purchases are not
    // remembered. The points left are read inside the change, before it is undone, and only when
    // no purchase was refused.
    const auto buyWith = [&](std::int64_t points, int times = 1) {
      save(veteran.server, veteran.anna.id, shop.part,
           "{[\"" + shop.field + "\"] = " + std::to_string(points) + ",}");
      return veteran.tryOut([&](Player& p) {
        if (!shop.opens.empty()) runCommand(p, shop.opens);
        const Deeds before = p.read<Deeds>();
        for (int i = 0; i < times; ++i) shop.buy(p);
        left = pointsIn(p.state(), shop.part, shop.field);
        EXPECT_FALSE(added(before, p.read<Deeds>(), Deed::Gained).empty());
      });
    };
    EXPECT_EQ(buyWith(0), shop.tooPoor);
    EXPECT_EQ(buyWith(1'000'000), 0);
    // The price is not known to the test but follows from the last purchase: if 999,700 points are
    // left of a million, it is 300. It is worked out here because the next call writes left again.
    const auto price = 1'000'000 - left;
    EXPECT_EQ(buyWith(price), 0) << "the last points are enough";
    EXPECT_EQ(buyWith(price - 1), shop.tooPoor);
    // A million points must cover the whole stock, so that one purchase more fails because the
    // goods are sold out and not for want of points.
    EXPECT_EQ(buyWith(1'000'000, int(shop.stock)), 0);
    EXPECT_EQ(buyWith(1'000'000, int(shop.stock) + 1), shop.soldOut);
  }
}

// Both claims happen inside one change, since separate attempts would be undone and each would
// look like the first. The activity is set beforehand so that there is a wage to pay, and the
// check of the wage is reached only if no claim was refused.
TEST(Deals, TheWageOfTheCorpsIsPaidOnce) {
  Veteran veteran;
  const auto claim = [&](int times) {
    return veteran.tryOut([&](Player& p) {
      changeCorps(p).activity = 1'000'000;
      for (int i = 0; i < times; ++i) act(p, CorpsWelfareReceiveReq{ActivityWage});
      EXPECT_GT(p.read<CorpsLife>().wage, 0);
    });
  };
  EXPECT_EQ(claim(1), 0);
  EXPECT_EQ(claim(2), Code::NothingEarned);
}

}  // namespace
}  // namespace server
