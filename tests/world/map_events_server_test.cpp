/*
 * A local server runs inside the test, and phones send it the requests of players; the tests check
 * the refusals, answers and pushes that come back, and the state of the world behind them. A march
 * is started with send and moved on with finishLeg or comeHome, which let the server's time pass
 * until the troop has arrived. What would take long to reach by playing is set directly through
 * server.change or a cheat command. The tests go through pirates, convoys and trading posts, the
 * boss, territories of corps, zones, rankings, treasures, prisoners and the two arcade events, and
 * the last ones call the rules without a server.
 */
#include "kite/message/campaign/fight_office.h"
#include "kite/message/service/mail.h"
#include "kite/message/service/rank.h"
#include "kite/message/world/manor.h"
#include "kite/message/world/pirate.h"
#include "kite/message/world/port_trade.h"
#include "kite/message/world/prisoner.h"
#include "kite/message/world/treasure_map.h"
#include "kite/message/world/world.h"
#include "kite/message/world/world_boss.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/common.h"
#include "server/armory/armory.h"
#include "server/attempts.h"
#include "server/build/base.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/phone.h"
#include "server/troop/formations.h"
#include "server/world/harbors.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/pirates.h"
#include "server/world/site.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t tank = Armory::firstTank;

// The object's tile that lies nearest to 50050. Pairs compare the distance first and then the
// position, so of two equally near tiles the lower one wins and the result does not depend on the
// order of the objects. An id that is nowhere on the map makes value() throw, which fails the
// test.
std::int32_t tileOf(std::int32_t id) {
  std::optional<std::pair<std::int64_t, std::int32_t>> nearest;
  for (const auto& [pos, object] : tileMap().objects())
    if (const std::pair found{WorldUtil::squaredDistance(50050, pos), pos};
        object == id && (!nearest || found < *nearest))
      nearest = found;
  return nearest.value().second;
}

// Gives each test its own server with two players of equal strength. The helpers find a player's
// march by the id of his phone, so they still work after a restart, when the old phones are no
// longer used for requests.
struct MapEvents : testing::Test {
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"};

  MapEvents() {
    furnish(anna, "Anna");
    furnish(boris, "Boris");
  }
  void furnish(Phone& phone, const char* name) {
    server.change(phone.id, [&](Player& p) {
      p.role.jueSeMing = name;
      runCommand(p, "setLevel 30");
      // The stock is replaced and not added to; several tests count on exactly 2000 tanks and
      // nothing else.
      p.get<Armory>().stock = {{tank, 2000}};
      auto& buildings = p.get<Base>().buildings;
      // Without mines of their own, the iron that the players gain comes from what the tests make
      // them do.
      std::erase_if(buildings, [](auto& each) { return isMine(each.second.type); });
      buildings[113] = {.id = 113, .type = prisonType, .lv = 1};
      buildings[114] = {.id = 114, .type = Harbour, .lv = 1};
    });
    // Drops the pushes that the changes above caused, so that a test hears only its own.
    phone.heard();
  }
  const State& stateOf(const Phone& phone) { return look(server.world(), phone.id); }
  std::int32_t homeOf(const Phone& phone) {
    return std::int32_t(stateOf(phone).get<Role>().zuoBiao);
  }
  // A running total of what was received, not the amount in store: spending does not lower it.
  // Tests therefore compare a reading before with one after.
  std::int64_t gained(const Phone& phone, std::int32_t item) {
    return counted(stateOf(phone), measure(Deed::Gained, item));
  }
  // The command runs in the name of this player, but a stage command opens or ends the event for
  // everybody, as when anna opens the boss and boris is refused only for his missing troop.
  void cheat(Phone& phone, const std::string& line) {
    server.change(phone.id, [&](Player& p) { runCommand(p, line); });
  }
  void useShield(Phone& phone) {
    cheat(phone, "addItem 71200003 1");
    // The request names a place in the bag and not an item, so the place has to be looked up
    // first.
    for (const auto& [pos, item] : Bag::Places(stateOf(phone).get<Bag>().base))
      if (item.itemId == 71200003) phone.ask(BagUseItemReq{.pos = pos});
    EXPECT_TRUE(isShielded(stateOf(phone), WorldMap));
  }
  // Without a number of tanks the strongest troop goes.
  Heard send(Phone& phone, std::int32_t kind, std::int32_t target, std::int64_t tanks = 0,
             std::int64_t tradeId = 0, std::int64_t tradeAmount = 0) {
    auto request = marchRequest(kind, target, strongestLineUp(stateOf(phone)));
    // A given number replaces the whole line-up with a single group of tanks. Twelve of them are
    // enough to hurt a pirate camp but not to beat it.
    if (tanks > 0) request.fightUnit = {{1, tank, tanks}};
    // What these two mean depends on the kind of march: for TROOP_TRADE they are the key of the
    // goods and the tax that the player has seen, for TROOP_TRADE_ATTACK the owner of the convoy
    // and the id of its march.
    request.tradeId = tradeId;
    request.tradeAmount = tradeAmount;
    return phone.ask(request);
  }
  // The first march of this player, or null if he has none. The pointer leads into the world, so
  // it is fetched anew after time has passed or something has changed, and not kept.
  const MarchingTroop* troopOf(const Phone& phone) {
    for (const auto& march : server.world().all<MarchingTroop>())
      if (march.roleId == phone.id) return &march;
    return nullptr;
  }
  void finishLeg(const Phone& phone) {
    // Needs a march, since troopOf is not checked for null here. The extra 0.01 puts the clock
    // just past the arrival: a leg with 30 seconds to go passes 30.01. A leg that is already due
    // passes only the 0.01.
    server.pass(std::max(0.0, troopOf(phone)->until - server.world().now) + 0.01);
  }
  void comeHome(const Phone& phone) {
    // Way out, stay and way back fit into four legs. The bound ends the loop even if a troop never
    // gets home, and the checks that follow then fail instead of the test hanging.
    for (int legs = 0; legs < 4 && troopOf(phone); ++legs) finishLeg(phone);
  }
};

TEST_F(MapEvents, PiratesKeepTheirLossesAndEveryAttackerSharesTheReward) {
  const auto camp = tileOf(400002);
  ASSERT_EQ(send(boris, TROOP_PIRATE, camp, 12).refusal(), 0);
  comeHome(boris);
  const auto hurt = anna.ask(MapPirateWarSituationReq{camp}).get<MapPirateWarSituationRsp>();
  EXPECT_GT(hurt.hp, 0);
  EXPECT_LT(hurt.hp, hurt.hpMax);

  send(anna, TROOP_PIRATE, camp);
  comeHome(anna);
  EXPECT_GT(gained(anna, ITEM_PIRATE_FLAG), 0);
  // Anna struck the last blow, yet the camp counts as beaten for boris too, who only wounded it.
  EXPECT_EQ(counted(stateOf(boris), Deed::MonsterBeaten), 1);
  EXPECT_EQ(send(anna, TROOP_PIRATE, camp).refusal(), Code::TargetGone);
  // Beating the camp has fulfilled the first task of the office; its reward can be taken once.
  EXPECT_EQ(anna.ask(OfficeTakeTaskRewardReq{1}).refusal(), 0);
  EXPECT_NE(anna.ask(OfficeTakeTaskRewardReq{1}).refusal(), 0);
  // The server is away for 1000 seconds, and a new phone logs in as the same player afterwards. By
  // then the beaten camp is back at full strength.
  server.restart(1000);
  Phone again{server, "anna"};
  EXPECT_EQ(again.ask(MapPirateWarSituationReq{camp}).get<MapPirateWarSituationRsp>().hp,
            hurt.hpMax);
}

TEST_F(MapEvents, WoundedPiratesDoNotRecoverWhileATroopMarchesToThem) {
  const auto camp = tileOf(400002);
  const auto strength = [&] {
    return anna.ask(MapPirateWarSituationReq{camp}).last<MapPirateWarSituationRsp>();
  };
  // The time comes from the configuration, so the test holds when the number there changes.
  const double untilTheyRecover = config<HaiDaoCfg>().find(400002)->seconds;
  send(boris, TROOP_PIRATE, camp, 12);
  finishLeg(boris);
  const auto hurt = strength();
  ASSERT_LT(hurt.hp, hurt.hpMax);
  // Anna sets out 5 seconds before the pirates would recover. After 30 more seconds the moment is
  // 25 seconds past, and the camp must still have its wounds, because her troop is on the way.
  server.pass(untilTheyRecover - 5);
  send(anna, TROOP_PIRATE, camp, 12);
  server.pass(30);
  EXPECT_EQ(strength().hp, hurt.hp);
  comeHome(anna);
  // Her fight leaves the camp wounded again. With nobody marching to it any more, the full time
  // must now bring it back.
  server.pass(untilTheyRecover);
  EXPECT_EQ(strength().hp, hurt.hpMax);
}

TEST_F(MapEvents, PiratesAreAttackedByOneTroopOfAPlayerAtATimeAndOnlySoOftenADay) {
  const auto camp = tileOf(400002);
  const auto attack = [&](Phone& phone) { return send(phone, TROOP_PIRATE, camp, 1).refusal(); };
  // One level below the least that is allowed, so the refusal comes from the level alone.
  server.change(boris.id, [](Player& p) { p.role.dengJi = commonCfg("haidao_level") - 1; });
  EXPECT_EQ(attack(boris), Code::LevelTooLow);

  std::int64_t first = 0;
  // The march is put straight into the world, without going through a request, so it uses up none
  // of the day's attacks. Its id is kept to take it out again.
  server.change(anna.id, [&](Player& p) {
    p.role.nengLiang = 100;
    auto& march = p.world.all<MarchingTroop>().add();
    first = march.id;
    march.roleId = p.id;
    march.kind = TROOP_PIRATE;
    march.target = camp;
  });
  EXPECT_EQ(attack(anna), Code::AlreadyThere);
  server.change(anna.id, [&](Player& p) { p.world.all<MarchingTroop>().erase(first); });
  // The number of attacks left is read once, before the loop. Exactly that many must be accepted,
  // and the next one refused.
  for (auto left = anna.ask(PirateTimesInfoReq{}).get<PirateTimesBuyRsp>().hdNum; left > 0;
       --left) {
    ASSERT_EQ(attack(anna), 0);
    // The troop is called back at once; otherwise the next attack would be refused with
    // AlreadyThere.
    server.change(anna.id, [](Player& p) { bringHome(p, WorldMap); });
  }
  EXPECT_EQ(attack(anna), Code::NoPirateAttacks);
  expectRefusals({{anna, frame(PirateCommitReq{1, PirateCommitReq::ClaimTask}), Code::Impossible}});
}

TEST_F(MapEvents, AConvoyThatLeavesEarlyNeitherLosesNorDoublesGoods) {
  const auto stock = [&] {
    return boris.ask(TradeCenterInfoReq{}).get<TradeCenterInfoRsp>().itemList.at(0);
  };
  const auto before = stock();
  // The request carries the tax that the visitor believes in. One that is 100 too low is refused
  // and sends nothing, so the same troop can leave with the right tax just after.
  EXPECT_EQ(send(anna, TROOP_TRADE, homeOf(boris), 0, before.key, before.tax - 100).refusal(),
            Code::TradeTaxChanged);
  ASSERT_EQ(send(anna, TROOP_TRADE, homeOf(boris), 0, before.key, before.tax).refusal(), 0);
  finishLeg(anna);
  // The convoy trades for only 20 seconds and is then called back, so it has loaded just a part of
  // the goods.
  server.pass(20);
  anna.ask(TaskTroopReturnReq{troopOf(anna)->id});
  EXPECT_EQ(troopOf(anna)->kind, TROOP_TRADE_BACK);
  // Both totals are read while the goods are at sea: they have left the market but have not been
  // credited to anna, and boris has not taken his tax.
  const auto annaHad = gained(anna, ITEM_IRON), borisHad = gained(boris, ITEM_IRON);
  anna.heard();
  comeHome(anna);
  const auto convoys = anna.heard().all<InTradeListNotify>();
  // The return is announced in two pushes: first the one convoy that is gone, then a list that is
  // empty.
  ASSERT_EQ(convoys.size(), 2u);
  EXPECT_EQ(convoys[0].type, InTradeListNotify::Gone);
  EXPECT_EQ(convoys[0].inTradeList.size(), 1u);
  EXPECT_TRUE(convoys[1].inTradeList.empty());
  EXPECT_EQ(boris.ask(TradeTakeTaxReq{0, 1}).refusal(), 0);
  EXPECT_NE(boris.ask(TradeTakeTaxReq{0, 1}).refusal(), 0);
  EXPECT_GT(gained(boris, ITEM_IRON), borisHad);
  // Nothing is lost or made twice: if 1,000 left the market, the load of anna and the tax of boris
  // together come to 1,000, whatever the tax was.
  EXPECT_EQ(gained(anna, ITEM_IRON) - annaHad + gained(boris, ITEM_IRON) - borisHad,
            before.amount - stock().amount);
  EXPECT_TRUE(anna.ask(TradeHarborInfoReq{}).get<TradeHarborInfoRsp>().inTradeList.empty());
}

TEST_F(MapEvents, ACorpsReadsAtOnceWhatItsCityEarnsFromAConvoy) {
  const auto city = tileOf(380101);
  server.change(anna.id, [&](Player& p) {
    changeSite(p.world, WorldMap, city).holder = foundCorps(p, "Traders").id;
  });
  const auto goods = boris.ask(CityTradeItemsReq{city}).get<CityTradeItemsRsp>().itemList.at(0);
  ASSERT_EQ(send(boris, TROOP_TRADE, city, 0, goods.key, goods.tax).refusal(), 0);
  finishLeg(boris);
  anna.heard();
  // The first leg took the convoy to the city and this one is its stay there. When it ends, the
  // member of the corps must hear of the earnings without asking; the pushes from before were
  // dropped above.
  finishLeg(boris);
  const auto spoils = anna.heard().last<CorpsWelfareInfoRsp>().warRewardList;
  ASSERT_EQ(spoils.size(), 1u);
  EXPECT_GT(spoils[0].value, 0);
}

TEST_F(MapEvents, ConvoysEndWithTheGoodsAndTheDayAndAreNeverSpedUp) {
  const auto goods = boris.ask(TradeCenterInfoReq{}).get<TradeCenterInfoRsp>().itemList.at(0);
  // Sets the stock of the market and the number of trades that anna has made today, then tries to
  // send a convoy. A refused one leaves no march behind, so the calls do not disturb each other.
  const auto trade = [&](std::int64_t stock, std::int32_t tradesBefore) {
    server.change(boris.id, [&](Player& p) {
      changeGoods(p.world, marketOf(p.world, p.id), goods.key).amount = stock;
    });
    server.change(anna.id, [=](Player& p) { ofToday<TradeDay>(p).trades = tradesBefore; });
    return send(anna, TROOP_TRADE, homeOf(boris), 20, goods.key, goods.tax).refusal();
  };
  const auto limit = settingsOf<MaoYiCfg>().trades;
  EXPECT_EQ(trade(0, 0), Code::TradeSoldOut);
  EXPECT_EQ(trade(goods.amount, limit), Code::MapLimitReached);
  // With the last trade of the day the convoy leaves; at the limit itself it was refused, although
  // there were goods.
  EXPECT_EQ(trade(goods.amount, limit - 1), 0);
  expectRefusals({{anna, frame(TaskTroopSpeedUpReq{troopOf(anna)->id}), Code::Impossible}});
}

TEST_F(MapEvents, AConvoyThatTurnsBackAfterMidnightCountsForTheDayBefore) {
  const auto goods = boris.ask(TradeCenterInfoReq{}).get<TradeCenterInfoRsp>().itemList.at(0);
  const auto left = [&] {
    return anna.ask(TradeHarborInfoReq{}).get<TradeHarborInfoRsp>().tradeTimeLeft;
  };
  const auto all = left();
  for (const bool passesMidnight : {false, true}) {
    const double midnight = timeOn(dayOf(server.world().now) + 1);
    // The first round starts one second after midnight and stays within the day. The second starts
    // one second before the next midnight, so the 2 seconds that pass below carry it into a new
    // day.
    server.pass(midnight - server.world().now + (passesMidnight ? -1 : 1));
    ASSERT_EQ(send(anna, TROOP_TRADE, homeOf(boris), 0, goods.key, goods.tax).refusal(), 0);
    // The base moves away while the convoy is at sea, so it will find no harbour and has to turn
    // back.
    server.change(boris.id, [](Player& p) { placeBase(p, WorldMap, randomFreeTile(p.world)); });
    server.pass(2);
    // Stands for one trade of the current day. Turning back gives a trade back to the day on which
    // the convoy left: in the first round this 1 becomes 0 and all trades are left, in the second
    // it belongs to the new day and must stay.
    server.change(anna.id, [](Player& p) { ofToday<TradeDay>(p).trades = 1; });
    finishLeg(anna);
    EXPECT_EQ(left(), passesMidnight ? all - 1 : all);
    comeHome(anna);
  }
}

TEST_F(MapEvents, APlunderedConvoyLosesWhatTheRaiderBringsHome) {
  const auto city = tileOf(380101);
  ASSERT_EQ(send(anna, TROOP_TRADE, city, 20, 2, 1000).refusal(), 0);
  const auto convoy = troopOf(anna)->id;
  // The convoy is still on its way to the city, and there is nothing to rob yet.
  EXPECT_EQ(send(boris, TROOP_TRADE_ATTACK, city, 0, anna.id, convoy).refusal(), Code::TargetGone);
  // Two legs, the way out and the trading, after which the goods are aboard and sail home.
  finishLeg(anna);
  finishLeg(anna);
  const auto cargo = troopOf(anna)->carried.at(0);
  // The totals of both players before the raid, read with the cargo at sea and credited to nobody.
  const auto had = gained(anna, cargo.id) + gained(boris, cargo.id),
             raiderHad = gained(boris, cargo.id);
  ASSERT_EQ(send(boris, TROOP_TRADE_ATTACK, city, 0, anna.id, convoy).refusal(), 0);
  comeHome(boris);
  comeHome(anna);
  EXPECT_GT(gained(boris, cargo.id), raiderHad);
  // The cargo is split between raider and owner, and the two parts must add up to the whole.
  EXPECT_EQ(gained(anna, cargo.id) + gained(boris, cargo.id) - had, cargo.count);
}

TEST_F(MapEvents, NobodyRobsHimselfHisOwnMarketOrAnAlly) {
  // Dora is not furnished like the others and so has no harbour, which is what her two refusals
  // below are about.
  Phone clara(server, "clara"), dora(server, "dora");
  furnish(clara, "Clara");
  const auto goods = boris.ask(TradeCenterInfoReq{}).get<TradeCenterInfoRsp>().itemList.at(0);
  const auto trade = [&](const Phone& with) {
    return send(anna, TROOP_TRADE, homeOf(with), 20, goods.key, goods.tax).refusal();
  };
  EXPECT_EQ(trade(anna), Code::TargetGone);
  EXPECT_EQ(trade(dora), Code::HarborMissing);
  ASSERT_EQ(trade(boris), 0);
  finishLeg(anna);
  // No time passes from here on, so the convoy stays in the market of boris during all the
  // attempts to rob it.
  const auto convoy = troopOf(anna)->id;
  const auto rob = [&](Phone& raider, std::int64_t owner) {
    return send(raider, TROOP_TRADE_ATTACK, homeOf(boris), 20, owner, convoy).refusal();
  };
  const auto join = [&](const Phone& phone, std::int64_t corps) {
    server.change(phone.id, [=](Player& p) { p.role.junTuanId = corps; });
  };
  EXPECT_EQ(rob(anna, anna.id), Code::Impossible);
  EXPECT_EQ(rob(boris, anna.id), Code::Impossible);
  // The march exists but does not belong to boris: owner and convoy have to match.
  EXPECT_EQ(rob(clara, boris.id), Code::TargetGone);
  EXPECT_EQ(rob(dora, anna.id), Code::HarborMissing);
  // The number of the corps is only written into the roles; sharing it is enough to be allies, and
  // 0 takes clara out again.
  for (auto* phone : {&anna, &clara}) join(*phone, 7);
  EXPECT_EQ(rob(clara, anna.id), Code::TargetIsAlly);
  join(clara, 0);
  const auto haveRobbed = [&](std::int32_t times) {
    server.change(clara.id, [=](Player& p) { ofToday<TradeDay>(p).attacks = times; });
  };
  haveRobbed(settingsOf<MaoYiCfg>().attacks);
  EXPECT_EQ(rob(clara, anna.id), Code::MapLimitReached);
  // One raid below the limit, so this time nothing else stands in the way.
  haveRobbed(settingsOf<MaoYiCfg>().attacks - 1);
  useShield(clara);
  EXPECT_EQ(rob(clara, anna.id), 0);
  EXPECT_FALSE(isShielded(stateOf(clara), WorldMap)) << "who attacks gives up his own protection";
}

TEST_F(MapEvents, ARaiderWhoHasBecomeAnAllySparesTheConvoy) {
  const auto city = tileOf(380101);
  ASSERT_EQ(send(anna, TROOP_TRADE, city, 20, 2, 1000).refusal(), 0);
  finishLeg(anna);
  ASSERT_EQ(send(boris, TROOP_TRADE_ATTACK, city, 0, anna.id, troopOf(anna)->id).refusal(), 0);
  EXPECT_EQ(anna.ask(AtkAlarmReq{}).get<AtkAlarmRsp>().alarmList.size(), 1);
  // They become allies while the raid is under way. The alarm must disappear, and on arrival there
  // must be no fight.
  for (auto* phone : {&anna, &boris})
    server.change(phone->id, [](Player& p) { p.role.junTuanId = 7; });
  EXPECT_TRUE(anna.ask(AtkAlarmReq{}).get<AtkAlarmRsp>().alarmList.empty());
  comeHome(boris);
  EXPECT_EQ(counted(stateOf(boris), Deed::DuelFought), 0);
  // A raid that came to nothing is not charged: all raids of the day are still left.
  EXPECT_EQ(boris.ask(TradeHarborInfoReq{}).get<TradeHarborInfoRsp>().attackTimeLeft,
            settingsOf<MaoYiCfg>().attacks);
}

TEST_F(MapEvents, ARaidMeetsAConvoyAtSeaThatSailsBeforeItArrives) {
  const auto city = tileOf(380101);
  send(anna, TROOP_TRADE, city, 20, 2, 1000);
  finishLeg(anna);
  ASSERT_EQ(send(boris, TROOP_TRADE_ATTACK, city, 0, anna.id, troopOf(anna)->id).refusal(), 0);
  // Makes sure that the convoy really sails before the raiders could reach the city; otherwise the
  // test would prove nothing.
  ASSERT_GT(troopOf(boris)->until, troopOf(anna)->until);
  // The raid does not head for the city but for a tile where it meets the convoy on its way.
  EXPECT_NE(troopOf(boris)->target, city);
  finishLeg(boris);
  EXPECT_EQ(boris.heard().get<ReportBriefNotify>().reportBriefList.at(0).result, 1);
}

TEST_F(MapEvents, ATradingPostDealsOnlyAtThePriceThatTheVisitorHasSeen) {
  const auto offer = boris.ask(TradeInfoReq{anna.id}).get<TradeInfoRsp>().normalList.at(0);
  const auto paid = offer.price.count * 2;
  const auto iron = stateOf(boris).get<Role>().tie;
  // The tax changes after boris has seen the offer, so the sum he names no longer fits. Once it is
  // back at 1000 the same sum is accepted again below.
  anna.ask(TradeTaxSettingReq{offer.id, 2000});
  EXPECT_EQ(boris.ask(TradeDealReq{anna.id, offer.id, 2, paid}).refusal(), Code::TradeTaxChanged);
  anna.ask(TradeTaxSettingReq{offer.id, 1000});
  // The price is right for 21 pieces, so the refusal is about the amount.
  EXPECT_EQ(boris.ask(TradeDealReq{anna.id, offer.id, 21, offer.price.count * 21}).refusal(),
            Code::TradeSoldOut);
  EXPECT_NE(anna.ask(TradeDealReq{anna.id, offer.id, 1, offer.price.count}).refusal(), 0);
  ASSERT_EQ(boris.ask(TradeDealReq{anna.id, offer.id, 2, paid}).refusal(), 0);
  EXPECT_EQ(stateOf(boris).get<Role>().tie, iron + offer.goods.count * 2);
  EXPECT_EQ(counted(stateOf(boris), measure(Deed::Spent, offer.price.id)), paid);
  // The trading post sells from the same stock that convoys load from, so the two pieces sold are
  // missing there too.
  EXPECT_EQ(anna.ask(TradeCenterInfoReq{}).get<TradeCenterInfoRsp>().itemList.at(0).amount,
            offer.goods.count * (offer.amount - 2));
  const auto earned = anna.ask(TradeInfoReq{anna.id}).get<TradeInfoRsp>().revenueList;
  ASSERT_EQ(earned.size(), 1u);
  // The tax comes on top of the price. With a tax of one tenth, 1,100 paid are 1,000 for the goods
  // and 100 tax, which is an eleventh of the whole.
  EXPECT_EQ(earned[0].count, paid / 11);
}

TEST_F(MapEvents, GoldForSaleIsSetAsideAndSoldOnce) {
  const auto goldOf = [&](const Phone& phone) { return stateOf(phone).get<Role>().jinBi; };
  const auto annaHad = goldOf(anna), borisHad = goldOf(boris);
  struct Case {
    TradeGoldReq offer;
    std::int32_t refusal;
  };
  // The price of one piece of gold has limits: 10 for 140,000 iron is 14,000 each and allowed, one
  // iron below 130,000 or above 250,000 is not. 101 pieces are too many even at a fair price. -10
  // for -140,000 also comes to 14,000 each, so the sign has to be checked by itself. Silicon
  // passes at 8,000 each and has limits of its own.
  const Case cases[] = {{{ITEM_IRON, 10, 129999}, Code::Impossible},
                        {{ITEM_IRON, 10, 250001}, Code::Impossible},
                        {{ITEM_IRON, 101, 1500000}, Code::Impossible},
                        {{ITEM_IRON, -10, -140000}, Code::Impossible},
                        {{ITEM_GOLD, 10, 10}, Code::Impossible},
                        {{ITEM_IRON, 10, 140000}, 0},
                        {{ITEM_SILICON, 10, 80000}, 0}};
  for (const auto& [offer, refusal] : cases) EXPECT_EQ(anna.ask(offer).refusal(), refusal);
  // Two offers of 10 were accepted, and their gold is gone at once; the five refused ones cost
  // nothing.
  EXPECT_EQ(goldOf(anna), annaHad - 20);

  const auto sale = boris.ask(TradeInfoReq{anna.id}).get<TradeInfoRsp>().goldList;
  // Only the seller can take an offer back, and further down not even she can once it is sold.
  EXPECT_NE(boris.ask(TradeBackReq{anna.id, sale.at(0).id}).refusal(), 0);
  EXPECT_EQ(boris.ask(TradeDealReq{anna.id, sale.at(0).id, 1, 140000}).refusal(), 0);
  EXPECT_EQ(boris.ask(TradeDealReq{anna.id, sale.at(0).id, 1, 140000}).refusal(),
            Code::TradeSoldOut);
  EXPECT_NE(anna.ask(TradeBackReq{anna.id, sale.at(0).id}).refusal(), 0);
  EXPECT_EQ(anna.ask(TradeBackReq{anna.id, sale.at(1).id}).refusal(), 0);
  EXPECT_EQ(goldOf(boris), borisHad + 10);
  // Of the 20 set aside, 10 were sold and 10 came back.
  EXPECT_EQ(goldOf(anna), annaHad - 10);
  EXPECT_TRUE(anna.ask(TradeInfoReq{anna.id}).get<TradeInfoRsp>().goldList.empty());
}

TEST_F(MapEvents, GoldIsTradedThreeTimesADayAndTaxesAreSetOnlyByTheHolder) {
  server.change(anna.id, [](Player& p) { p.role.jinBi = 35; });
  const auto offer = frame(TradeGoldReq{ITEM_IRON, 10, 140000});
  // Of 35 pieces the first offer sets 10 aside, so 26 are more than the 25 left. That refusal does
  // not count as an offer: two more go through and leave 5. The last one lacks gold as well, but
  // is refused for the limit, which is therefore checked first.
  expectRefusals({{anna, offer, 0},
                  {anna, frame(TradeGoldReq{ITEM_IRON, 26, 26 * 14000}), Code::NoGold},
                  {anna, offer, 0},
                  {anna, offer, 0},
                  {anna, offer, Code::MapLimitReached}});
  const auto sale = boris.ask(TradeInfoReq{anna.id}).get<TradeInfoRsp>().goldList.at(0).id;
  server.change(boris.id, [](Player& p) {
    // Enough iron for the purchase, so that only the day's limit can be the reason for the
    // refusal.
    p.role.tie = 1'000'000;
    ofToday<TradeDay>(p).goldBought = settingsOf<MaoYiCfg>().goldDeals;
  });
  expectRefusals({{boris, frame(TradeDealReq{anna.id, sale, 1, 140000}), Code::MapLimitReached},
                  {boris, frame(CityTradeSetTaxReq{tileOf(380101), 2, 2000}), Code::Impossible}});
}

TEST_F(MapEvents, TheBossIsHitOnlyWhileItIsThereAndCostsNoUnits) {
  anna.ask(WorldBossFormationSetReq{strongestLineUp(stateOf(anna))});
  cheat(anna, "stage 1210");
  EXPECT_EQ(boris.ask(WorldBossFightReq{}).refusal(), Code::NoBossTroop);
  ASSERT_EQ(anna.ask(WorldBossAutoFightReq{1}).refusal(), 0);
  // The troop that fights the boss is visible on the map to others, here to boris, who looks at
  // the surroundings of his own base.
  const auto seen = boris.ask(MapViewPlayerReq{homeOf(boris)}).get<MapViewPlayerRsp>().xingJunList;
  ASSERT_EQ(seen.size(), 1);
  EXPECT_EQ(std::pair(seen[0].playerId, seen[0].type), std::pair(anna.id, +TROOP_WORLD_BOSS));
  server.pass(46);
  const auto first = anna.ask(WorldBossInfoReq{}).get<WorldBossInfoRsp>();
  // The second attack comes by itself, without another request, and adds to the damage of the
  // first.
  server.pass(46);
  EXPECT_GT(first.myHurt, 0);
  EXPECT_GT(anna.ask(WorldBossInfoReq{}).get<WorldBossInfoRsp>().myHurt, first.myHurt);
  cheat(anna, "stage 1210 0");
  EXPECT_EQ(anna.ask(WorldBossAccReq{}).refusal(), Code::MapEventClosed);
  // The units never leave the stock: fighting the boss costs none.
  EXPECT_EQ(stateOf(anna).get<Armory>().stock.at(tank), 2000);
}

TEST_F(MapEvents, ACorpsTakesATowerAndClaimsItsOutputOnceADay) {
  const auto tower = tileOf(420001);
  cheat(anna, "stage 12145");
  EXPECT_EQ(send(anna, TROOP_MANOR, tower).refusal(), Code::MapNeedsCorps);
  cheat(anna, "corps 1");
  send(anna, TROOP_MANOR, tower);
  finishLeg(anna);
  ASSERT_EQ(troopOf(anna)->kind, TROOP_MANOR_FIGHT);
  // Reward and scan are both accepted in the first round and refused in the second.
  for (const bool isFirst : {true, false}) {
    EXPECT_EQ(anna.ask(ManorRewardReq{}).refusal() == 0, isFirst);
    EXPECT_EQ(anna.ask(ManorScanReq{{tower + 1}}).refusal() == 0, isFirst);
  }
  EXPECT_NE(boris.ask(ManorScanReq{{tower + 1}}).refusal(), 0);
  boris.heard();
  // Boris joins the corps that already holds the tower. He is told that his share begins tomorrow,
  // and until then he gets no reward.
  cheat(boris, "corps 3");
  EXPECT_EQ(boris.heard().get<ManorBonusStateNotify>().state, ManorBonusStateNotify::FromTomorrow);
  EXPECT_NE(boris.ask(ManorRewardReq{}).refusal(), 0);
  EXPECT_NE(boris.ask(ManorGiveUpReq{tower}).refusal(), 0);
  EXPECT_EQ(anna.ask(ManorGiveUpReq{tower}).refusal(), 0);
  EXPECT_EQ(boris.heard().get<ManorBonusStateNotify>().state, 0);
  // Giving up the tower also sends home the troop that stood in it.
  EXPECT_TRUE(troopOf(anna)->isHomeward);
}

TEST_F(MapEvents, WhoLeavesTheCorpsOnTheWayToItsTowerTurnsBack) {
  const auto tower = tileOf(420001);
  cheat(anna, "stage 12145");
  cheat(anna, "corps 1");
  cheat(boris, "corps 3");
  // The tower is handed to the corps directly, so the troop of boris marches to a tower of his own
  // side and not into a fight.
  server.change(anna.id,
                [=](Player& p) { changeSite(p.world, WorldMap, tower).holder = p.role.junTuanId; });
  ASSERT_EQ(send(boris, TROOP_MANOR, tower).refusal(), 0);
  server.change(boris.id, leaveCorps);
  EXPECT_TRUE(troopOf(boris)->isHomeward);
}

TEST_F(MapEvents, ACorpsHoldsTwoTerritoriesAndScansOnlyThose) {
  for (Phone* phone : {&anna, &boris})
    server.change(phone->id, [](Player& p) { foundCorps(p, p.role.jueSeMing); });
  cheat(anna, "stage 12145");
  // Two territories are the most a corps may hold, so a march to a third is refused before it
  // starts.
  server.change(anna.id, [](Player& p) {
    for (const auto id : {420001, 420002})
      changeSite(p.world, WorldMap, tileOf(id)).holder = p.role.junTuanId;
  });
  EXPECT_EQ(send(anna, TROOP_MANOR, tileOf(420003)).refusal(), Code::TooManyTerritories);

  auto tiles = tilesOfTerritory(*config<JunTuanLingDiCfg>().find(420001));
  // One tile more than the energy of a day pays for. The whole list is refused and costs nothing,
  // the list without its last tile is accepted and uses up the energy, and the last tile alone
  // then finds none left. The territory must have at least this many tiles, or resize would fill
  // up with zeros.
  tiles.resize(std::size_t(settingsOf<LingDiCommonCfg>().mostEnergy) + 1);
  const ManorScanReq tooMany{tiles};
  const auto last = tiles.back();
  tiles.pop_back();
  expectRefusals({{boris, frame(ManorScanReq{{last}}), Code::Impossible},
                  {boris, frame(ManorGiveUpReq{tileOf(420001)}), Code::Impossible},
                  {anna, frame(tooMany), Code::NoScanEnergy},
                  {anna, frame(ManorScanReq{tiles}), 0},
                  {anna, frame(ManorScanReq{{last}}), Code::NoScanEnergy}});
}

TEST_F(MapEvents, EverybodyHearsOfANewNameAndOfTheEndOfTheCorpsThatHoldsATerritory) {
  cheat(anna, "corps 1");
  const auto corpsId = stateOf(anna).get<Role>().junTuanId;
  server.change(anna.id, [&](Player& p) {
    changeSite(p.world, WorldMap, tileOf(420001)).holder = corpsId;
    give(p, ITEM_GOLD, 10000);
  });
  // Boris belongs to no corps; the news about territories must reach him all the same.
  boris.heard();
  anna.ask(CorpsChangeNameReq{"Newcomers"}).get<CorpsChangeNameRsp>();
  EXPECT_EQ(boris.heard().get<ManorInfoNotify>().infoList.at(0).corpsName, "Newcomers");
  // Anna is the only member, so the corps ends with her leaving and the territory has no holder.
  anna.ask(CorpsQuitReq{corpsId}).get<CorpsQuitRsp>();
  EXPECT_EQ(boris.heard().get<ManorInfoNotify>().infoList.at(0).corpsId, 0);
}

TEST_F(MapEvents, AMineOfATerritorySharesOutWhatItHasForTheDayAmongItsHolders) {
  const auto pos = tileOf(306232);
  const auto& mine = *tileMap().mineAt(pos);
  // Without a corps she is a stranger to this territory. The ordinary march for gathering does not
  // work here for anybody, hence the different refusal in the next line.
  EXPECT_EQ(send(anna, TROOP_MANOR_KUANG, pos).refusal(), Code::TerritoryOfOthers);
  EXPECT_EQ(send(anna, TROOP_RES, pos).refusal(), Code::Impossible);
  for (auto* phone : {&anna, &boris}) cheat(*phone, "corps 1");
  server.change(anna.id, [&](Player& p) {
    changeSite(p.world, WorldMap, towerOf(*territoryAt(pos))).holder = p.role.junTuanId;
  });
  const auto gatherAll = [&] {
    for (auto* phone : {&anna, &boris}) {
      ASSERT_EQ(send(*phone, TROOP_MANOR_KUANG, pos).refusal(), 0);
      finishLeg(*phone);
      // Gives each troop some time in the mine, so the two begin to gather at different moments.
      server.pass(20);
    }
  };
  gatherAll();
  server.restart(3600);  // the shares hold although nobody watched
  for (const std::string name : {"anna", "boris"}) {
    Phone back(server, name);
    const auto troop = back.ask(TaskTroopReq{}).get<TaskTroopRsp>().troopList.at(0);
    EXPECT_EQ(troop.isGatherOver, 1) << name;
    back.ask(TaskTroopReturnReq{troop.id});
  }
  // Long enough for both troops to get home, because a load is credited on arrival.
  server.pass(1000);
  const auto gathered = gained(anna, ITEM_IRON) + gained(boris, ITEM_IRON);
  // Together the two bring home the reserve of the day. Each load is rounded, which the tolerance
  // of 2 allows for.
  EXPECT_NEAR(double(gathered), double(mine.reserve), 2);

  server.pass(secondsOfDay);
  Phone back(server, "anna");
  send(back, TROOP_MANOR_KUANG, pos);
  // The old phone serves only for its id here; the march was sent by the new one.
  finishLeg(anna);
  EXPECT_EQ(back.ask(TaskTroopReq{}).get<TaskTroopRsp>().troopList.at(0).isGatherOver, 0);
}

TEST_F(MapEvents, ATroopAttacksNobodyWhoHasTakenATowerOnItsWay) {
  for (Phone* phone : {&anna, &boris})
    server.change(phone->id, [](Player& p) { foundCorps(p, p.role.jueSeMing); });
  cheat(anna, "stage 12145");
  const auto tower = tileOf(420001);
  const auto corpsIdOf = [&](const Phone& phone) { return stateOf(phone).get<Role>().junTuanId; };
  // Hands the tower to a corps and renews the alarms for it, as the change is made directly in the
  // world.
  const auto passTo = [&](std::int64_t corpsId) {
    server->change([=](World& world) {
      changeSite(world, WorldMap, tower).holder = corpsId;
      renewAlarmsAt(world, WorldMap, tower);
    });
  };
  passTo(corpsIdOf(boris));
  ASSERT_EQ(send(boris, TROOP_MANOR, tower).refusal(), 0);
  finishLeg(boris);
  constexpr std::int64_t nobody = 0;
  // Anna sets out to a tower of her own corps in one round and to a free one in the other. In both
  // it belongs to boris when she arrives. She never chose to attack him, so there must be no
  // alarm, no battle report, and her troop turns back.
  for (const auto former : {corpsIdOf(anna), nobody}) {
    passTo(former);
    ASSERT_EQ(send(anna, TROOP_MANOR, tower, 1).refusal(), 0);
    passTo(corpsIdOf(boris));
    EXPECT_TRUE(boris.ask(AtkAlarmReq{}).get<AtkAlarmRsp>().alarmList.empty()) << former;
    finishLeg(anna);
    ASSERT_TRUE(troopOf(anna));
    EXPECT_TRUE(troopOf(anna)->isHomeward) << former;
    EXPECT_TRUE(boris.heard().all<ReportBriefNotify>().empty()) << former;
    // Brings her troop home, so that the next round can send it again.
    finishLeg(anna);
  }
}

TEST_F(MapEvents, AFullTroopInAMineOfATerritoryGathersOnAfterRepairsOfItsBase) {
  const auto pos = tileOf(306232);
  cheat(anna, "corps 1");
  server.change(anna.id, [&](Player& p) {
    changeSite(p.world, WorldMap, towerOf(*territoryAt(pos))).holder = p.role.junTuanId;
    // A base in ruins lets a troop carry less, and the repair further down raises the limit again.
    p.role.fanRong = 0;
  });
  const auto troop = [&] { return anna.ask(TaskTroopReq{}).get<TaskTroopRsp>().troopList.at(0); };
  ASSERT_EQ(send(anna, TROOP_MANOR_KUANG, pos, 100).refusal(), 0);
  finishLeg(anna);
  server.pass(6 * 3600);
  const auto full = troop();
  // The troop is full, while the mine still has something to give, as the growth after the repair
  // shows.
  ASSERT_EQ(full.valueCur, full.valueMax);
  server.change(anna.id, [](Player& p) { p.role.fanRong = p.role.fanRongMax; });
  EXPECT_EQ(troop().isGatherOver, 0);
  // The troop was never sent anew. It must go on from its full load and pass the old limit.
  server.pass(6 * 3600);
  EXPECT_GT(troop().valueCur, full.valueMax);
}

TEST_F(MapEvents, AZoneAdmitsGatherersDuringItsEventAndScoresTheirLoadsAtItsEnd) {
  const auto mine = tileOf(306302);
  EXPECT_EQ(send(anna, TROOP_RES, mine).refusal(), Code::MapEventClosed);
  server.pass(3 * secondsOfDay);
  cheat(anna, "stage 1212");
  ASSERT_EQ(send(anna, TROOP_RES, mine).refusal(), 0);
  finishLeg(anna);
  server.pass(10);
  cheat(anna, "stage 1212 0");
  EXPECT_TRUE(troopOf(anna)->isHomeward);
  // The load counts at the end of the event, while the troop is still on its way home with it.
  EXPECT_EQ(anna.ask(SafeMinePlayerRankReq{}).get<MapZoneRankRsp>().ranking.selfRank.value,
            troopOf(anna)->carried.back().count);
}

TEST_F(MapEvents, NoUnitIsLostForGoodInASafeMineHoweverLowTheMorale) {
  server.pass(3 * secondsOfDay);
  cheat(anna, "stage 1212");
  // Both march to the same mine, boris first, so that anna's troop meets his there and they fight.
  for (auto* phone : {&boris, &anna}) {
    server.change(phone->id, [](Player& p) { p.role.shiQi = 0; });
    ASSERT_EQ(send(*phone, TROOP_RES, tileOf(306302)).refusal(), 0);
    finishLeg(*phone);
  }
  for (auto* phone : {&boris, &anna}) {
    const auto& armory = stateOf(*phone).get<Armory>();
    // A type of unit without an entry counts as zero; at() alone would throw.
    const auto unitsIn = [](const auto& all) { return all.contains(tank) ? all.at(tank) : 0; };
    EXPECT_GT(unitsIn(armory.injured), 0);
    // Stock, away and injured must still make up the 2000: units were hurt, none was lost.
    EXPECT_EQ(unitsIn(armory.stock) + unitsIn(armory.away) + unitsIn(armory.injured), 2000);
  }
}

TEST_F(MapEvents, ARankingStaysAsItWasWhenItsEventEnded) {
  server.pass(3 * secondsOfDay);
  cheat(anna, "populate");
  const auto zone = [&] {
    return anna.ask(SafeMinePlayerRankReq{}).get<MapZoneRankRsp>().ranking.rankList;
  };
  const auto siege = [&] {
    return anna.ask(PirateSiegeRankReq{SiegePlayers}).get<PirateSiegeRankRsp>().rankList;
  };
  // The two events end with different commands: 0 for the zone, 2 for the siege.
  const std::tuple<std::string, const char*, std::function<std::vector<RankData>()>> events[] = {
      {"stage 1212", " 0", zone}, {"stage 12147", " 2", siege}};
  for (const auto& [stage, end, ranking] : events) {
    cheat(anna, stage + " 1");
    cheat(anna, stage + end);
    const auto final = ranking();
    ASSERT_FALSE(final.empty()) << stage;
    // The last in the ranking becomes enormously strong after the end. If the ranking were still
    // worked out from the current state, he would move up.
    server.change(final.back().id, [](Player& p) { p.get<Armory>().stock[tank] += 10'000'000; });
    EXPECT_EQ(ranking().back().id, final.back().id) << stage;
  }
}

TEST_F(MapEvents, OfTwoWithTheSameScoreTheOneWhoHadItFirstLeads) {
  cheat(anna, "stage 1210 1");
  for (Phone* player : {&boris, &anna}) {
    // A minute lies before each score, so boris has his 100 a minute earlier than anna, and the
    // tie goes to him.
    server.pass(60);
    server.change(player->id, [](Player& p) { addEventScore(p, ACTIVITY_WORLDBOSS_ID, 100); });
  }
  const auto ranks = eventBoard(server.world(), ACTIVITY_WORLDBOSS_ID, [](double) { return 0; });
  EXPECT_EQ(ranks.rankOf(boris.id), 1);
  EXPECT_EQ(ranks.rankOf(anna.id), 2);

  // The same rule for the ranking of pirates: each beats one camp, and boris is home before anna
  // sets out.
  for (const auto& [player, camp] : {std::pair{&boris, 400001}, {&anna, 400002}}) {
    send(*player, TROOP_PIRATE, tileOf(camp));
    comeHome(*player);
  }
  const auto hunters = anna.ask(RankInfoReq{RankType::Pirates, 1}).get<RankInfoRsp>().rankList;
  ASSERT_EQ(hunters.size(), 2U);
  EXPECT_EQ(hunters[0].name, "Boris");
  EXPECT_EQ(hunters[0].value, hunters[1].value);
}

TEST_F(MapEvents, PiratesBeatenOnTheLastEveningOfTheWeekCountForItsRanking) {
  constexpr EventId week = 1214;
  const double ends = stageOf(server.world(), week).runFrom + 7 * secondsOfDay;
  // Ten minutes before the end of the week. The pirates are beaten then, and the 600 seconds below
  // lead exactly to the end, when one mail of this event must have come.
  server.pass(ends - 600 - server.world().now);
  server.change(anna.id, [](Player& p) { beatMonsters(p, 1); });
  server.pass(600);
  const auto mails = anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
  EXPECT_EQ(std::ranges::count(mails, week, &MailRecord::cfgId), 1);
}

TEST_F(MapEvents, OnlyItsOwnerDigsUpATreasureIfTheTroopSetsOutInTime) {
  // Two maps, so that the second use is refused because of the open treasure and not for want of a
  // map.
  cheat(anna, "addItem 71200013 2");
  const auto treasure = anna.ask(TreasureMapUseReq{}).get<TreasureMapInfoNotify>();
  const auto pos = treasure.pos;
  EXPECT_EQ(anna.ask(TreasureMapUseReq{}).refusal(), Code::TreasureInUse);
  EXPECT_EQ(send(boris, TROOP_MONSTER, pos).refusal(), Code::TreasureOfAnother);
  const auto gold = gained(anna, ITEM_GOLD);
  // One second before the treasure expires. The troop leaves in time, and 2 seconds later the
  // treasure would be gone if the march did not keep it.
  server.pass(double(treasure.expireTime) - server.world().now - 1);
  send(anna, TROOP_MONSTER, pos);
  server.pass(2);
  EXPECT_GT(anna.ask(TreasureMapInfoReq{}).last<TreasureMapInfoNotify>().expireTime,
            treasure.expireTime)
      << "its window still shows it";
  comeHome(anna);
  EXPECT_GT(gained(anna, ITEM_GOLD), gold);
  EXPECT_FALSE(objectAt(server.world(), WorldMap, pos));
}

TEST_F(MapEvents, PrisonersComeOutOfTheUnitsThatWereLostForGood) {
  // So few tanks that the attack is sure to hit hard, and a total of 60 to check against.
  server.change(boris.id, [](Player& p) { p.get<Armory>().stock = {{tank, 60}}; });
  send(anna, TROOP_PLAYER, homeOf(boris));
  comeHome(anna);
  const auto held = anna.ask(PrisonerInfoReq{}).get<PrisonerInfoRsp>().prinsonerList.at(0);
  // A copy, because operator[] adds a missing entry and does not work on the constant state.
  auto victim = stateOf(boris).get<Armory>();
  // What is left, what is injured and what is held cannot exceed the 60 there were; prisoners
  // taken from the injured would be counted twice.
  EXPECT_LE(victim.stock[tank] + victim.injured[tank] + held.amount, 60);
  EXPECT_NE(anna.ask(PrisonerCapitulateReq{held.id, held.amount + 1}).refusal(), 0);
  const auto stock = stateOf(anna).get<Armory>().stock.at(tank);
  EXPECT_EQ(anna.ask(PrisonerCapitulateReq{held.id, held.amount}).refusal(), 0);
  // They have all been made to change sides, so there is nobody left to kill.
  EXPECT_NE(anna.ask(PrisonerKillReq{held.id}).refusal(), 0);
  EXPECT_NE(boris.ask(PrisonerLoserReleaseReq{boris.id}).refusal(), 0);
  EXPECT_EQ(anna.ask(PrisonerLoserInfoReq{}).get<PrisonerLoserInfoRsp>().loserList.size(), 1u);
  server.pass(5 * secondsOfHour);
  // The prisoners join the stock of anna only after some hours, in full number.
  EXPECT_EQ(stateOf(anna).get<Armory>().stock.at(tank), stock + held.amount);
  EXPECT_TRUE(anna.ask(PrisonerLoserInfoReq{}).get<PrisonerLoserInfoRsp>().loserList.empty());
}

TEST_F(MapEvents, AShotScoresOnlyWhatItReallyHitsAndOnlyOnce) {
  cheat(anna, "stage 12166");
  const auto target = anna.ask(MoniZcChallengeReq{}).get<MoniZcMonsterNotify>().monsterList.at(0);
  server.pass(2);
  // The moment of the shot, two seconds after the target has entered; its place is worked out for
  // the same moment.
  const double now = target.enters + 2;
  const auto place = targetPlace(target, now);
  const auto score = [&](FieldPoint at) {
    // The target is named twice in each shot and may still count only once.
    return anna.ask(MoniZcShootingReq{at, {target.id, target.id}, now})
        .get<MoniZcShootingRsp>()
        .score;
  };
  EXPECT_EQ(score({place.x, place.y + 200}), 0);
  EXPECT_EQ(score(place), config<MNZCMonsterCfg>().find(target.cfgId)->score);
  // The answer gives the total of the round, so the same number again means that a target already
  // hit adds nothing.
  EXPECT_EQ(score(place), config<MNZCMonsterCfg>().find(target.cfgId)->score);
}

TEST_F(MapEvents, EachWaveOfThePirateSiegePaysWhoeverRepelsIt) {
  cheat(anna, "stage 12147 1");
  const auto& wave = *config<HDWCbossCfg>().find(1);
  const auto had = gained(anna, wave.reward.at(0).id);
  anna.ask(PirateSiegeStartReq{}).get<PirateSiegeInfoRsp>();
  server.pass(double(commonCfg("siegeWaveSeconds")));
  EXPECT_EQ(anna.heard().get<PirateSiegeInfoRsp>().score, wave.score);
  // The reward is paid once and exactly, when the wave has been repelled.
  EXPECT_EQ(gained(anna, wave.reward.at(0).id), had + wave.reward.at(0).count);
  cheat(anna, "stage 12147 2");
  EXPECT_GT(anna.ask(PirateSiegeInfoReq{}).last<PirateSiegeInfoRsp>().wave, 1)
      << "the others come at the end";
  EXPECT_EQ(stateOf(anna).get<Armory>().stock.at(tank), 2000);
}

TEST_F(MapEvents, NobodyBeginsASecondSiegeOrMoreRoundsThanTheDayAllows) {
  const auto settings = settingsOf<MNZCCommonCfg>();
  const auto defend = frame(PirateSiegeStartReq{}), shoot = frame(MoniZcChallengeReq{});
  // A player without units, for the refusal NoDefenders further down.
  server.change(boris.id, [](Player& p) { p.get<Armory>().stock.clear(); });
  expectRefusals({{anna, defend, Code::MapEventClosed}, {anna, shoot, Code::MapEventClosed}});
  for (const auto* event : {"stage 12147 1", "stage 12166"}) cheat(anna, event);
  expectRefusals({{boris, defend, Code::NoDefenders},
                  {anna, defend, 0},
                  {anna, defend, Code::MapEventClosed}});
  for (auto left = settings.freeNum; left > 0; --left) {
    expectRefusals({{anna, shoot, 0}, {anna, shoot, 0}});  // the second goes on with the same round
    // Lets the round run out, so that the next pass of the loop starts a new one and uses up
    // another of the day.
    server.pass(settings.seconds);
  }
  expectRefusals({{anna, shoot, Code::MapLimitReached},
                  {anna, frame(MoniZcGetRewardReq{1}), Code::Impossible}});
}

TEST_F(MapEvents, TheShieldItemStopsAttacks) {
  useShield(boris);
  EXPECT_EQ(send(anna, TROOP_PLAYER, homeOf(boris)).refusal(), Code::TargetShielded);
}

TEST(MapEventRules, TheHurtBoxExcludesItsBorderAndTheCircleIncludesIt) {
  // The box reaches from (90, 195) to (110, 205) on the screen.
  const std::pair<FieldPoint, bool> shots[] = {
      {{100, 200}, true},  {{114.9, 200}, true}, {{115, 200}, false}, {{100, 190}, false},
      {{113, 209}, false}, {{112, 208}, true},   {{114, 209}, false}};
  for (const auto& [shot, hits] : shots)
    EXPECT_EQ(checkCollision({100, 200}, {10, 5}, shot, {0, 0}, {20, 10}, 5), hits)
        << shot.x << ", " << shot.y;
  // The centre lies at 100 - 10 + 12 = 102, and the radii 3 and 2 add up to 5. A shot at 107 just
  // touches and hits, one at 107.1 does not.
  EXPECT_TRUE(checkCircleCollision({100, 200}, {10, 5}, {12, 5}, 3, {107, 200}, 2));
  EXPECT_FALSE(checkCircleCollision({100, 200}, {10, 5}, {12, 5}, 3, {107.1, 200}, 2));
}

TEST(MapEventRules, LookUpsHoldAtTheEdgesOfTheirTables) {
  EXPECT_EQ(getTimeByDistance(0), 0);
  // Distances are grouped in steps: 1 to 5 take the same time, and 6 begins the next step.
  EXPECT_EQ(getTimeByDistance(5), getTimeByDistance(1));
  EXPECT_GT(getTimeByDistance(6), getTimeByDistance(5));
  // A harbour of level 21 is treated like one of level 20. For goods 1 even a huge remainder
  // leaves just the capacity, while goods 4 in the next line keep their remaining 7 on top of it.
  EXPECT_EQ(refilledStock(21, {.key = 1, .amount = 9'999'999}), stockCapacity({.harborLv = 20}, 1));
  EXPECT_EQ(refilledStock(1, {.key = 4, .amount = 7}), stockCapacity({.harborLv = 1}, 4) + 7);
  // After more purchases than the table has rows, the price of the last row goes on.
  EXPECT_EQ(bossSpeedUpPrice(SuperBoss, 99), config<BossSpeedCostCfg>().last()->SuperBossjinbicost);
  for (const auto& territory : config<JunTuanLingDiCfg>()) {
    EXPECT_EQ(tileMap().objectAt(towerOf(territory)), territory.id);
    EXPECT_EQ(territoryAt(tilesOfTerritory(territory).back()), &territory);
    // The tile after the last one must not belong to the same territory any more.
    EXPECT_NE(territoryAt(tilesOfTerritory(territory).back() + 1), &territory);
  }
}

}  // namespace
}  // namespace server
