/*
 * Turns table rows and the player's state into packs for sale. An activity's Offers either name
 * the columns to read or give a `read` function that builds the packs; most of these start from
 * packOfRow or levelsOf and then add what depends on the player, such as purchases and locks. The
 * key of a pack ties it to its purchases, so it has to be set before they are looked up. The
 * functions at the end serve the coupon price, the conversion types and the limited gifts, whose
 * packs are found through a series of gift ids.
 */
#include "kite/rule/activity/recharge/packs.h"

namespace kite::activity {
namespace {

using namespace GameDef;

// An amount of 0 still makes an entry in the price, so callers that mean "free" must leave the
// price out.
std::vector<ItemCount> inGold(std::int64_t gold) { return {{ITEM_GOLD, gold}}; }

// Tables of packs say by `style` whether `priceoff` is money or gold.
Pack packOfRow(Cell row, const char* goods) {
  // Fills in only what the row itself tells; key, limit and purchases are left to the caller.
  constexpr std::int32_t forMoney = 1;
  Pack pack{.title = row["giftname"].text(),
            .goods = row[goods].items(),
            .fullPrice = row["price"].number()};
  // A pack gets `money` or a gold price, never both. With style 1 a `priceoff` of 6 becomes
  // `money` 6; with another style 300 becomes 300 gold, and 0 leaves both at their defaults.
  if (row["style"].id() == forMoney) {
    pack.money = row["priceoff"].id();
  } else if (const auto gold = row["priceoff"].number(); gold > 0) {
    pack.price = inGold(gold);
  }
  return pack;
}

const ActivityRow shareFortune({
    .id = YYHD_SHARE_GIFT_ID,
    .period = Period::Whole,
    .ignoresGrade = true,
    .parts = {OwnPart{goalsTab, "boxes"}, Link{.way = toRecharge()}},
});

// The first row tells the coupons, so the purchases are counted in the second.
std::vector<Pack> couponPack(const ActivityState& state) {
  // With a `costgold` of 1000 and a deduction of 200 the pack costs 800 and keeps 1000 as its full
  // price.
  const auto full = state.cell("costgold").number();
  // The key 2 is the row of the purchases, while the claim still names pack 1.
  return {{.key = 2,
           .title = state.cell("desc").text(),
           .goods = state.cell("costreward").items(),
           .price = inGold(full - couponDeduction(state)),
           .fullPrice = full,
           .claimIndex = 1,
           .number = 1}};
}

// Row 1 holds the coupons, so the player has leftovers as long as its value is above 0.
const ActivityRow coupons({
    .id = YYHD_COUPON_PACK_ID,
    .parts = {OwnPart{shopTab, "unit"}, Offers{.question = "activity_1046", .read = couponPack}},
    .leftovers = {"leftover_coupons", [](auto& state) { return state.value(1) > 0; }},
});

// The first parameter is the VIP level.
std::vector<Pack> vipChests(const ActivityState& state) {
  std::vector<Pack> chests;
  const Cell row = state.row();
  for (Cell item : state.series("baoxiang_")) {
    // This number ties the item to the cap, name and price columns that end in it, and to the row
    // with the purchases. It is counted here, so it relies on the series coming in the order of
    // its columns.
    const int number = int(chests.size()) + 1;
    // VIP levels start at 0 and cells at 1: level 0 reads the first cap, level 3 the fourth.
    const auto cap = row.at("huangjin_", number)[state.param(1) + 1].number();
    // A cap of 0 means that this VIP level may not buy the chest at all, which is shown as a lock.
    chests.push_back({.key = number,
                      .title = row.at("name_", number).text(),
                      .goods = {{item.id(), 1}},
                      .price = inGold(row.at("qingtong_", number).number()),
                      .limit = cap,
                      .bought = state.value(number),
                      .left = "activity_1079",
                      .locked = cap > 0 ? "" : "error_23107",
                      .number = number});
  }
  return chests;
}

const ActivityRow vipChestShop({
    .id = YYHD_VIP_CHEST_ID,
    .period = Period::Whole,
    .parts = {Offers{.buying = Buying::Batch, .read = vipChests}},
    .params = {{1, inAll(Deed::VipLevel)}},
});

const ActivityRow returnPacks({
    .id = YYHD_RETURN_PACKS,
    .period = Period::None,
    .parts = {Offers{.goods = "award_",
                     .title = "name_",
                     .isForMoney = true,
                     .adjust = [](auto&, Pack& pack) { pack.buy = "activity_1542"; }}},
});

// The cards are items that the player then uses from the bag.
const ActivityRow weekCards({
    .id = YYHD_WEEK_CARDS,
    .period = Period::None,
    .parts = {Offers{.goods = "item_", .most = 0, .title = "zhouka_", .isForMoney = true}},
});

// A set of packs for each stage of a young server: a free one, and three for sale.
std::vector<Pack> openingPacks(const ActivityState& state) {
  std::vector<Pack> all;
  const Cell row = state.row();
  for (Cell day : row["openday"].entries()) {
    // The key of an `openday` entry is the set, and its value the server day on which the set
    // opens.
    const auto set = std::int32_t(day.key());
    const auto add = [&](Cell packIds, Cell vip) {
      // Taken before the pack is added: each set adds four, so the remainder runs 0, 1, 2, 3 and
      // starts again with the next set.
      const auto place = std::int32_t(std::ssize(all)) % packsOfOpeningSet;
      // The reference holds only until the next pack is added, as the vector may then move its
      // contents.
      Pack& pack = all.emplace_back(packOfRow(getLibaorewardCfg(packIds[set].id()), "reward"));
      // Set 2 has the keys 20 for its free pack and 21 to 23 for those on sale.
      pack.key = set * keysOfSeries + place;
      pack.limit = 1;
      pack.bought = state.value(pack.key);
      pack.vip = vip.id();
      // A set that opens on day 5 is locked on day 4 and can be had from day 5 on.
      pack.locked = state.param(1) < day.number() ? "act12092_locked" : "";
      pack.number = place + 1;
    };
    // The free pack must be added first, because the place follows from the number of packs so
    // far. It has no VIP column.
    add(row["freegift"], {});
    for (int place = 1; place < packsOfOpeningSet; ++place)
      add(row.at("paygift_", place), row.at("vip_", place));
  }
  return all;
}

// The tip is left out when the answer names the free pack's row. `openingPacks` compares parameter
// 1, the server day, with the opening days.
const ActivityRow openingShop({
    .id = YYHD_OPENING_PACKS,
    .period = Period::None,
    .parts = {Offers{.question = "recharge_pack_question", .read = openingPacks}},
    .params = {{1, own("serverDay")}},
    .claimTip =
        [](auto& claim) { return claim.info.index == freeOpeningPack ? "" : "activity_1394"; },
});

// One pack, and two bonuses that need no purchase.
Activity bonusPack(std::int32_t id, const char* goods, const char* title, const char* question) {
  // Kept in the returned activity and called later, so it copies its captures. They are bare
  // pointers, which is why `goods` and `title` must be literals or live as long.
  const auto read = [=](const ActivityState& state) {
    // Purchases come from parameter 2, the one that `boughtIn` names below, and not from the value
    // of a row.
    return std::vector<Pack>{{.key = 1,
                              .title = title,
                              .goods = state.cell(goods).items(),
                              .price = state.cell("LiBaoPrice").items(),
                              .limit = state.cell("BuyCount").number(),
                              .bought = state.param(2),
                              .number = 1}};
  };
  return {.id = id,
          .isUtcAbroad = true,
          .parts = {Offers{.boughtIn = 2, .question = question, .read = read},
                    OwnPart{shopTab, "bonuses"}}};
}
const ActivityRow crystalPack(bonusPack(YYHD_ACT_12167_ID, "YuanJingReward", "activity_1853",
                                        "activity_1855"));
const ActivityRow promotionPack(bonusPack(YYHD_ACT_12168_ID, "JunGuanReward", "activity_1859",
                                          "activity_1858"));

const ActivityRow researchPacks({
    .id = YYHD_ACT_12178_ID,
    .isUtcAbroad = true,
    .parts = {Offers{.question = "activity_1939",
                     .adjust =
                         [](const ActivityState& state, Pack& pack) {
                           // The titles follow the text of the question: pack 1 has activity_1940,
                           // pack 2 activity_1941.
                           pack.title = "activity_" + std::to_string(1939 + pack.number);
                           pack.limit = state.cell("buytimes").number();
                           pack.left = "activity_1825";
                         }}},
});

// Only the level after the last bought one is on sale.
std::vector<Pack> levelsOf(int series, Cell goods, Cell prices, Cell fullPrices,
                           std::int64_t levelsBought) {
  // The three cells are parallel lists with an entry for each level; the length of `goods` decides
  // how many levels there are.
  std::vector<Pack> levels;
  for (int level = 1; level <= goods.size(); ++level) {
    // With two levels bought, 1 and 2 count as bought, 3 is on sale and 4 is locked. Level 3 of
    // series 2 has the key 23; keys stay distinct between series up to ten levels.
    levels.push_back({.key = series * keysOfSeries + level,
                      .goods = goods[level].items(),
                      .price = inGold(prices[level].number()),
                      .fullPrice = fullPrices[level].number(),
                      .limit = 1,
                      .bought = level <= levelsBought,
                      .left = {},
                      .locked = level > levelsBought + 1 ? "recharge_level_locked" : "",
                      .claimIndex = level,
                      .number = level});
  }
  return levels;
}

std::vector<Pack> levelPacks(const ActivityState& state) {
  std::vector<Pack> all;
  const Cell row = state.row();
  // Stops at the first missing `reward_` column, so a gap in the numbers would hide the series
  // after it. The parameter with the number of a series holds its levels bought.
  for (int series = 1; row.at("reward_", series); ++series) {
    for (Pack& pack : levelsOf(series, row.at("reward_", series), row.at("priceoff_", series),
                               row.at("price_", series), state.param(series))) {
      // A claim here names the series first and the level second, so the level that levelsOf put
      // into `claimIndex` moves to `subIndex`.
      pack.claimIndex = series;
      pack.subIndex = pack.number;
      all.push_back(std::move(pack));
    }
  }
  return all;
}

const ActivityRow levelShop({
    .id = YYHD_LEVEL_PACKS,
    .parts = {Offers{.question = "recharge_pack_question", .read = levelPacks}},
    .claimTip = [](auto&) { return "activity_1394"; },
});

std::vector<Pack> officerPacks(const ActivityState& state) {
  // Parameter 1 picks one entry of each column and also serves as the series in the keys: 2 gives
  // the keys 21, 22 and so on. Parameter 3 is the number of levels bought.
  const int place = int(state.param(1));
  return levelsOf(place, state.cell("reward")[place], state.cell("priceoff")[place],
                  state.cell("price")[place], state.param(3));
}

const ActivityRow officerShop({
    .id = YYHD_OFFICER_PACKS,
    .parts = {OwnPart{shopTab, "officer"},
              Offers{.question = "recharge_pack_question", .read = officerPacks}},
});

std::vector<Pack> conversionPacks(const ActivityState& state) {
  std::vector<Pack> all;
  for (Cell type : conversionTypes(state)) {
    for (auto packId : type["reward"].numbers()) {
      const Cell row = activityTable("Act_12211_libaoCfg")[packId];
      // Skipped before anything is added, so an id without a row leaves no blank pack and no hole
      // in the numbers.
      if (!row) continue;
      Pack& pack = all.emplace_back(packOfRow(row, "reward_2"));
      // The key is the pack's id in the table, not one made from series and level.
      pack.key = std::int32_t(packId);
      pack.limit = row["buytimes"].number();
      pack.left = "activity_1825";
      pack.bought = state.value(pack.key);
      pack.subIndex = 1;
      // Counted after the pack was added, so it starts at 1 and runs on from one type to the next.
      pack.number = int(all.size());
    }
  }
  return all;
}

const ActivityRow conversionShop({
    .id = YYHD_CONVERSION_PACKS,
    .parts = {Offers{.payFrom = 2, .question = "limitTimeGift_2", .read = conversionPacks}},
});

// An option has a row once it is bought, which then tells of its rebate.
const ActivityRow freeRecharge({
    .id = YYHD_FREE_RECHARGE,
    .period = Period::Phases,
    .parts = {Offers{.goods = "reward_",
                     .title = "name_",
                     .isForMoney = true,
                     .adjust =
                         [](const ActivityState& state, Pack& option) {
                           option.bought = state.find(option.key) ? 1 : 0;
                           option.buy = "vipRecharge_money";
                         }}},
});

// These are shown and sold by the recharge window.
const std::vector<ActivityRow> limitedGifts = [] {
  std::vector<ActivityRow> rows;
  for (auto id : limitedGiftActivities) {
    rows.emplace_back(Activity{.id = id, .asksDetail = false, .screen = "RechargeMod"});
  }
  return rows;
}();

}  // namespace

const Offers& offersOf(const ActivityState& state) {
  // Static because a reference to it is returned; a local one would be gone by then.
  static const Offers none;
  for (const Part& part : state.activity().parts)
    if (part.offers) return *part.offers;
  return none;
}

std::int64_t couponDeduction(const ActivityState& state) {
  // No more than `dlimit` and never below 0, so the price cannot rise above `costgold`: 300
  // coupons with a limit of 200 take off 200.
  return std::max<std::int64_t>(std::min(state.value(1), state.cell("dlimit").number()), 0);
}

std::vector<Cell> conversionTypes(const ActivityState& state) {
  // Sorts a copy. The sort is stable, so types of equal `style` keep the order of the table.
  auto types = state.rows();
  std::ranges::stable_sort(types, {}, [](Cell type) { return type["style"].number(); });
  return types;
}

Cell getLibaorewardCfg(std::int32_t giftId) {
  // The first table with the id wins, so the order matters if two share one. An id found in none
  // gives an empty cell, which tests as false.
  for (auto table : {"ZhuangbeilbCfg", "JunguanlbCfg", "TongyonglbCfg"})
    if (const Cell row = activityTable(table)[giftId]) return row;
  return {};
}

std::vector<std::int64_t> getXianshilbCfg(std::int32_t seriesId) {
  return activityTable("XianshilbCfg")[seriesId]["reward"].numbers();
}

std::int32_t seriesOfActivity(std::int32_t actId, std::int32_t grade) {
  // Activity 12078 reads the table Act_12078Cfg, where the row of the grade names the series.
  return activityTable("Act_" + std::to_string(actId) + "Cfg")[grade]["giftID"].id();
}

std::int32_t giftIdOf(std::int32_t seriesId, std::int64_t place) {
  return activityTable("XianshilbCfg")[seriesId]["reward"][place].id();
}

Pack limitedPack(std::int32_t seriesId, std::int32_t place) {
  Pack pack = packOfRow(getLibaorewardCfg(giftIdOf(seriesId, place)), "reward");
  // The key is the place in the series, not the gift id, so packs of different series can share
  // it.
  pack.key = pack.number = place;
  return pack;
}

}  // namespace kite::activity
