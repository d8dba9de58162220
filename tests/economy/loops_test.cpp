/*
 * Repeats tricks against a local server and checks that four repeats bring in all no more than the
 * trick may bring once. A row in the table of the first test names a trick, the number that it
 * might raise and the state that it needs; the test prepares a fresh Scene, measures, repeats the
 * trick and measures again. Tricks send requests from a Phone and use change to alter an account
 * directly. The time zone outlives a Scene, since it belongs to the process. The second test
 * follows a daily chest through a journey to another zone.
 */
#include <ctime>

#include "kite/config/equip/key_lottery.h"
#include "kite/message/activity/services.h"
#include "kite/message/armory/weapon_part.h"
#include "kite/message/bag/red_packet.h"
#include "kite/message/build/build.h"
#include "kite/message/campaign/fight.h"
#include "kite/message/city/city_war.h"
#include "kite/message/equip/commander_equip.h"
#include "kite/message/equip/key_lottery.h"
#include "kite/message/service/friends.h"
#include "kite/message/service/mail.h"
#include "kite/message/service/mall.h"
#include "kite/message/service/military_task.h"
#include "kite/rule/activity/task/ids.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "server/activity/run.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/campaign/chapter.h"
#include "server/city/cities.h"
#include "server/command.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/equip/equipment.h"
#include "server/pay.h"
#include "server/phone.h"
#include "server/troop/formations.h"
#include "server/world/marches.h"

// What a player could do again and again to gain without end, each step of it allowed.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t heavyTank = 11010004, packet = 71400002, corpsPacket = 24000141,
                       alloy = 24000203, piece = 25000001, greyPart = 70511011, sideBattle = 1311,
                       millbrook = 360101, festiveGifts = 12182, specialSale = 12111;

// A world for one run, so that nothing gained in one loop counts in the next. The phones are built
// from the server, so it has to stay declared before them; it is then also destroyed after them.
struct Scene {
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"};

  Scene() {
    for (const auto* phone : {&anna, &boris})
      server.change(phone->id, [&](Player& p) {
        p.role.jueSeMing = phone == &anna ? "Anna" : "Boris";
        runCommand(p, "setLevel 40");
        p.get<Armory>().stock = {{heavyTank, 2000}};
        giveAll(p, {{ITEM_GOLD, 5000}, {ITEM_GEM, 100000}, {alloy, 1000}});
      });
  }
  // Puts the process on UTC, whatever zone a trick has left behind. Without it, the days of the
  // next Scene could begin at other hours.
  ~Scene() { setZone("UTC0"); }

  // POSIX counts offsets westward, so "<+14>-14" is 14 hours ahead of UTC; the brackets hold just
  // a label. tzset makes the C library read the variable that setenv has changed.
  static void setZone(const char* zone) {
    setenv("TZ", zone, 1);
    tzset();
  }
  void change(const std::function<void(Player&)>& handler) { server.change(anna.id, handler); }
  // The handler fills in the count, so this relies on change having run it by the time it returns.
  std::int64_t has(std::int32_t item) {
    std::int64_t count = 0;
    change([&](Player& p) { count = owned(p, NeedKind::Item, item); });
    return count;
  }
  const State& state() { return look(server.world(), anna.id); }
};

// Spent gold that is still there.
std::int64_t keptSpending(Scene& scene) {
  // Spending 300 gold raises the counter by 300 and lowers the stock by 300, which leaves the sum
  // as it was. Gold that comes back raises the stock but not the counter, and so shows up as a
  // gain.
  return counted(scene.state(), measure(Deed::Spent, ITEM_GOLD)) + scene.has(ITEM_GOLD);
}

void winBadly(Scene& scene) {
  scene.change([](Player& p) {
    runCommand(p, "tongguan 104");
    p.role.nengLiang = 100;
    // The star is set back to 1 before each attack, so all four repeats start from a battle that
    // was won badly. The energy is refilled for the same reason: a lack of it must not end the
    // loop early.
    for (auto& battle : p.get<Campaign>().chapters[1].battleList)
      if (battle.battleId == sideBattle) battle.battleStar = 1;
  });
  const FightReq attack{.id = sideBattle, .fightUnit = {{1, heavyTank, 100}, {2, heavyTank, 100}}};
  // A lost attack would bring no gold, and the loop would pass without having tested anything.
  EXPECT_EQ(scene.anna.ask(attack).get<FightResV2>().result, 1);
}

// The energy is set once, by the preparation, and not refilled here. The reply goes unchecked
// because a refusal is a fair outcome; what counts is that four tries, five minutes apart, add at
// most one victory.
void fightWithTheLastEnergy(Scene& scene) {
  scene.anna.ask(FightReq{.id = 1301, .fightUnit = {{1, heavyTank, 100}}});
  scene.server.pass(300);
}

void resetPiece(Scene& scene) {
  std::int32_t pos = 0;
  scene.change([&](Player& p) {
    // A piece is given when there is none, so the trick works whether or not taking it apart
    // leaves the piece in its place.
    if (p.read<Equipment>().places.empty()) give(p, piece, 1);
    pos = p.read<Equipment>().places.begin()->first;
  });
  EXPECT_EQ(scene.anna.ask(CmderEquipStrengthReq{pos}).refusal(), 0);
  EXPECT_EQ(scene.anna.ask(CmderEquipMagnetOpenHoleReq{pos, piece, 3}).refusal(), 0);
  EXPECT_EQ(scene.anna.ask(CmderEquipDecomposeReq{pos}).refusal(), 0);
}

void exchangePackets(Scene& scene) {
  // One round goes both ways, so Anna pays for a packet and also opens one that Boris paid for.
  // Gold in his packet would raise her kept spending, for which the loop allows 0.
  for (auto [from, to] : {std::pair{&scene.anna, &scene.boris}, {&scene.boris, &scene.anna}}) {
    EXPECT_EQ(from->ask(MallBuyItemReq{.id = packet, .count = 1}).refusal(), 0);
    EXPECT_EQ(from->ask(BagUseRedpacketReq{packet, {{to->id, 1}}}).refusal(), 0);
    // The reply may hold several lists, of which the last is used. at(0) throws when that list is
    // empty, so a packet that did not arrive cannot go unnoticed.
    const auto lists = to->ask(RedpacketListReq{}).all<RedpacketListRsp>();
    EXPECT_EQ(to->ask(RedpacketGradReq{lists.back().infoList.at(0).redId}).refusal(), 0);
  }
}

// A new account each time, for the gold that it begins with.
void sendFromNewcomer(Scene& scene) {
  // The name ends in the number of roles so far. It is new each time as long as the account made
  // here is then counted among the roles.
  Phone newcomer(scene.server, "new" + std::to_string(scene.server.world().roles.size()));
  scene.server.change(newcomer.id,
                      [&](Player& p) { enterCorps(p, roleAt(p.world, scene.anna.id).junTuanId); });
  for (const auto kind : {packet, corpsPacket})
    newcomer.ask(MallBuyItemReq{.id = kind, .count = 1});
  newcomer.ask(BagUseRedpacketReq{packet, {{scene.anna.id, 1}}});
  newcomer.ask(RedpacketSendReq{CorpsPacket, corpsPacket});
  const auto lists = scene.anna.ask(RedpacketListReq{}).all<RedpacketListRsp>();
  for (const auto& waiting : lists.back().infoList) scene.anna.ask(RedpacketGradReq{waiting.redId});
}

// Two comrades a round make eight senders in four rounds, more than the five parcels that the loop
// allows, so the limit is really put to the test.
void askForParcels(Scene& scene) {
  for (int comrades = 0; comrades < 2; ++comrades) {
    Phone comrade(scene.server, "new" + std::to_string(scene.server.world().roles.size()));
    comrade.ask(ActSendCardsReq{scene.anna.id, "", 0, festiveGifts});
  }
}

std::int64_t parcels(Scene& scene) {
  auto progress = readRun<ActivityProgress>(scene.server.world(), scene.anna.id, festiveGifts);
  return progress.numbers["exchanged"].count;
}

// Two requests bring the switch back to where it was. The limit of this loop is negative: after
// four rounds at least 20 seconds must be gone, five for each round.
void switchAutoBuild(Scene& scene) {
  for (int times = 0; times < 2; ++times) EXPECT_EQ(scene.anna.ask(BuildAutoSetReq{}).refusal(), 0);
}

std::int64_t autoBuildSeconds(Scene& scene) {
  return scene.anna.ask(BuildAutoInfoReq{}).get<BuildAutoInfoRsp>().remainTime;
}

// Gems are paid for strengthening and may come back when the part is taken apart. The part and the
// two other items are given afresh each round, so the stock of gems is what tells whether a round
// paid off.
void dismantleAdvancedPart(Scene& scene) {
  std::int32_t pos = 0;
  scene.change([&](Player& p) {
    giveAll(p, {{greyPart, 1}, {70500005, 1}, {70500004, 10}});
    for (const auto& [place, item] : p.read<Bag>().equip)
      if (item.itemId == greyPart) pos = place;
  });
  for (int level = 2; level <= 5; ++level)
    EXPECT_EQ(scene.anna.ask(EquipStrengthReq{pos}).get<EquipStrengthRsp>().result, 1);
  EXPECT_EQ(scene.anna.ask(EquipAdvanceReq{pos}).refusal(), 0);
  const auto kind = config<DaoJbiaoCfg>().find(greyPart)->type;
  EXPECT_EQ(scene.anna.ask(EquipDecomposeReq{.pos = pos, .equipType = kind, .count = 1}).refusal(),
            0);
}

// The two zones are 25 hours apart, so the local date differs between them at any moment. Going
// back and forth would look like a new day each time if a change of date were enough for another
// key.
void travel(Scene& scene) {
  for (const char* zone : {"<+14>-14", "<-11>11"}) {
    Scene::setZone(zone);
    scene.anna.ask(CmderEquipLotteryInfoReq{});
  }
}

void followAgain(Scene& scene) {
  scene.anna.ask(FriendsAddReq{scene.boris.id});
  scene.anna.ask(FriendsDeleteReq{scene.boris.id});
}

void foundCorpsWithCities(Scene& scene) {
  scene.server.change(scene.boris.id, [](Player& p) {
    foundCorps(p, "Boris");
    runCommand(p, "takeCity " + std::to_string(millbrook));
  });
  const double now = scene.server.world().now;
  // Moves the clock to 01:01 of the next day: 3600 + 60 seconds after midnight, less the time now.
  scene.server.pass(timeOn(dayOf(now) + 1, secondsOfHour + 60) - now);
}

// Leaving at the end makes Anna a new member again in the next round.
void collectAsNewMember(Scene& scene) {
  scene.change([&](Player& p) { enterCorps(p, roleAt(p.world, scene.boris.id).junTuanId); });
  scene.anna.ask(CityTaxReq{0});
  scene.change(leaveCorps);
}

void joinBeforeSettlement(Scene& scene) {
  scene.change([](Player& p) { runCommand(p, "stage cityWar 1"); });
  scene.server.pass(60);
  // Joining, earning merit, ending the stage and leaving happen in one handler, so Anna is a
  // member at the moment when the stage ends and not a moment later.
  scene.change([&](Player& p) {
    enterCorps(p, roleAt(p.world, scene.boris.id).junTuanId);
    addCityMerit(p, WorldMap, 100);
    runCommand(p, "stage cityWar 0");
    leaveCorps(p);
  });
}

// Counts the entries of the lists, not the amounts in them, over all replies.
std::int64_t sharesInCities(Scene& scene) {
  std::int64_t items = 0;
  for (const auto& told : scene.anna.ask(CityRewardInfoReq{WorldMap}).all<CityRewardInfoRsp>())
    items += std::ssize(told.gxWpList);
  return items;
}

void parkGarrison(Scene& scene) {
  scene.change([](Player& p) {
    foundCorps(p, "Anna");
    runCommand(p, "stage cityWar 0");
    runCommand(p, "takeCity " + std::to_string(millbrook));
  });
  const auto request = marchRequest(TROOP_GUARD, tileOf(*config<ChengShiCfg>().find(millbrook)),
                                    strongestLineUp(scene.state()));
  EXPECT_EQ(scene.anna.ask(request).refusal(), 0);
  scene.server.pass(300);
}

// Anna sends nothing here, so merit that is counted comes from the garrison that parkGarrison left
// in the city.
void sitOutWar(Scene& scene) {
  for (const auto* line : {"stage cityWar 1", "stage cityWar 0"})
    scene.change([&](Player& p) { runCommand(p, line); });
}

void rebuildMine(Scene& scene) {
  constexpr std::int32_t lot = 208;
  scene.anna.ask(BuildDismantleReq{lot});
  EXPECT_EQ(scene.anna.ask(BuildUpgrateReq{.id = lot, .type = IronMine}).refusal(), 0);
  scene.server.pass(60);
}

// Wherever it is noon, a flash sale begins.
void travelToNoon(Scene& scene) {
  // The offset is the hour in UTC less 12, which makes it noon there: at 15 o'clock it is 3, three
  // hours west; at 5 o'clock it is -7, seven hours east. An hour later, the next round finds noon
  // one zone further west.
  const auto hour = std::int64_t(scene.server.world().now / secondsOfHour) % 24;
  Scene::setZone(("<east>" + std::to_string(hour - 12)).c_str());
  scene.anna.ask(ActRewardDrawReq{specialSale, 1, 1});
  scene.server.pass(secondsOfHour);
}

TEST(Loops, BringNothingTheSecondTime) {
  const struct {
    const char* name;
    void (*trick)(Scene&);
    std::function<std::int64_t(Scene&)> gain;
    int firstGain;  // the most that it may bring once
    // Rows that need no preparation leave this out and get a handler that does nothing, so the
    // loop can call it unasked.
    void (*prepare)(Scene&) = [](Scene&) {};
  } loops[] = {
      {"winning a side battle badly", winBadly, [](Scene& s) { return s.has(ITEM_GOLD); }, 20},
      {"fighting with the last energy", fightWithTheLastEnergy,
       [](Scene& s) { return counted(s.state(), Deed::BattleWon); }, 1,
       [](Scene& s) { s.change([](Player& p) { p.role.nengLiang = 1; }); }},
      {"resetting a piece", resetPiece, keptSpending, 100},
      {"sending packets to and fro", exchangePackets, keptSpending, 0},
      {"sending packets from new accounts", sendFromNewcomer,
       [](Scene& s) { return s.has(ITEM_GOLD); }, 0,
       [](Scene& s) { s.change([](Player& p) { foundCorps(p, "Anna"); }); }},
      {"asking for parcels", askForParcels, parcels, 5,
       [](Scene& s) { s.change([](Player& p) { runCommand(p, "stage 12182"); }); }},
      {"switching automatic building on and off", switchAutoBuild, autoBuildSeconds, -4 * 5,
       [](Scene& s) { s.anna.ask(BuildAutoBuyReq{}); }},
      {"leaving a garrison for the next wars", sitOutWar,
       [](Scene& s) { return counted(s.state(), Deed::CityMeritEarned); }, 50, parkGarrison},
      {"taking an advanced part apart", dismantleAdvancedPart,
       [](Scene& s) { return s.has(ITEM_GEM); }, 0},
      {"changing the time zone", travel, [](Scene& s) { return s.has(ITEM_LOTTERY_KEY); }, 1},
      {"traveling to where a flash sale begins", travelToNoon,
       [](Scene& s) { return counted(s.state(), measure(Deed::Spent, ITEM_GOLD)); }, 210,
       [](Scene& s) { s.change([](Player& p) { runCommand(p, "stage 12111"); }); }},
      {"tearing a mine down and building it again", rebuildMine,
       [](Scene& s) { return counted(s.state(), Deed::BuildingUpgraded); }, 0},
      {"following one player again", followAgain,
       [](Scene& s) { return counted(s.state(), Deed::FriendAdded); }, 1},
      {"collecting the tax of a new corps", collectAsNewMember,
       [](Scene& s) { return s.has(ITEM_IRON); }, 0, foundCorpsWithCities},
      {"joining a corps for the end of a war", joinBeforeSettlement, sharesInCities, 0,
       foundCorpsWithCities},
  };
  for (const auto& loop : loops) {
    SCOPED_TRACE(loop.name);
    Scene scene;
    // Preparation comes before the first measurement, so what it gives is not taken for a gain.
    loop.prepare(scene);
    const auto before = loop.gain(scene);
    // Four times, so that a trick that pays 1 each time brings 4 and exceeds a limit of 1.
    for (int times = 0; times < 4; ++times) loop.trick(scene);
    EXPECT_LE(loop.gain(scene) - before, loop.firstGain);
  }
}

// In the east the next day begins before the midnight that the player was waiting for.
TEST(Loops, JourneyEastPaysNoDayTwice) {
  constexpr std::int32_t firstChest = 100, convoy = 24000018;
  Scene scene;
  scene.server.pass(4 * secondsOfHour);
  const auto before = scene.has(convoy);
  const auto claim = [&] { return scene.anna.ask(JungongRewardReq{firstChest}).refusal(); };
  const auto earn = [&] { scene.change([](Player& p) { runCommand(p, "addJunGong 100"); }); };
  earn();
  EXPECT_EQ(claim(), 0);
  // A new day begins with this step when it is 10:00 or later in UTC, since 10 + 14 hours reach
  // midnight.
  Scene::setZone("<+14>-14");
  EXPECT_EQ(claim(), Code::RewardNotReached);  // nothing has been earned on the new day
  earn();
  EXPECT_EQ(claim(), 0);
  scene.server.pass(13 * secondsOfHour);
  EXPECT_EQ(claim(), Code::RewardTaken);
  // Rewards that came by mail have to be collected before the count, or a day paid twice in that
  // way would be missed. Two claims were accepted, so the stock may grow by 2.
  scene.anna.ask(GetAllAttachmentReq{});
  EXPECT_EQ(scene.has(convoy) - before, 2);
}

}  // namespace
}  // namespace server
