/*
 * Passes time by hand, across midnight, through restarts and with the clock set back, and checks
 * for which moment an event counts. Small features give the server work at a deadline, at the end
 * of a day or on request. Their handlers are shared by the tests and reach a server's clock
 * through slowClock, which a test sets once its server exists and clears before that server is
 * gone.
 */
#include "engine/log_sink.h"
#include "kite/core/random.h"
#include "kite/message/activity/services.h"
#include "kite/message/build/build.h"
#include "kite/message/service/mail.h"
#include "kite/message/ship/ship.h"
#include "kite/rule/bag/item.h"
#include "server/armory/armory.h"
#include "server/armory/orders.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/commander/commander.h"
#include "server/corps/corps.h"
#include "server/corps/war/war.h"
#include "server/deeds.h"
#include "server/phone.h"
#include "server/service/unclaimed.h"
#include "server/world/marches.h"

// Everything that ends counts for the moment at which it ended.
namespace server {
namespace {

using namespace kite;

struct DailyGift {
  std::int32_t day = 0;
  std::int32_t taken = 0;
};
struct GiftReq {};
struct GiftRsp {
  std::int32_t taken = 0;
};
// Keeps the server busy, as many requests at once would.
struct SlowReq {
  std::int32_t seconds = 0;
};
engine::Clock* slowClock = nullptr;

struct BakeReq {
  std::int32_t seconds = 0;
};
struct BakedNotify {
  Countdown next;
};

int longWorks = 0;
bool isFeatureBroken = false;

const Feature gifts([] {
  // Registered before the handler that gives the gold, so that its exception shows whether the
  // others of the same day's end still run.
  lastsUntil(Lasting::Day, [](Player&, auto) {
    if (isFeatureBroken) throw std::logic_error("broken");
  });
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    if (p.read<DailyGift>().taken > 0) give(p, GameDef::ITEM_GOLD, 1);
  });
  // Sets its own successor a day later until times has come down to 1, so a start with 1000 means
  // 1000 works on as many days. With slowClock set, each takes a second.
  due("longWork", [](World& world, auto times) {
    ++longWorks;
    if (times > 1) world.later(secondsOfDay, "longWork", times - 1);
    if (slowClock) slowClock->advance(1);
  });
  answer<BakeReq>([](Player& p, auto& m) { p.later(m.seconds, "baked"); });
  due("baked", [](Player& p, auto) { p.push(BakedNotify{{60}}); });
  answer<GiftReq>([](Player& p, auto&) { return GiftRsp{++ofToday<DailyGift>(p).taken}; });
  answer<SlowReq>([](Player&, auto& m) {
    if (slowClock) slowClock->advance(m.seconds);
  });
});

double midnightAfter(const LocalServer& server) {
  return timeOn(dayOf(server.clock.seconds()) + 1);
}

TEST(Time, EndsTheDayBeforeTheFirstRequestOfTheNext) {
  LocalServer server;
  slowClock = &server.clock;
  Phone anna(server, "anna");
  server.pass(midnightAfter(server) - server.clock.seconds() - 1);
  anna.heard();
  // All of this reaches the server in one piece, a second before midnight.
  anna.send(frame(GiftReq{}) + frame(GiftReq{}) + frame(SlowReq{2}) + frame(GiftReq{}) +
            frame(SlowReq{1}) + frame(GiftReq{}));
  // Two gifts come before midnight and give 1 and 2. SlowReq{2} moves the clock to a second past
  // midnight, so the third gift is the first of the new day and the fourth its second.
  const auto answers = anna.heard().all<GiftRsp>();
  // Cleared before the assertion, which may leave the test and so end the clock that this points
  // to.
  slowClock = nullptr;
  ASSERT_EQ(answers.size(), 4);
  EXPECT_EQ(answers[1].taken, 2);
  EXPECT_EQ(answers[2].taken, 1);
  EXPECT_EQ(answers[3].taken, 2);
}

TEST(Time, BringsWhatWasNotClaimedThoughAFeatureIsBroken) {
  const engine::QuietLog faultsAreExpected;
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(GiftReq{});
  isFeatureBroken = true;
  server.pass(secondsOfDay);
  isFeatureBroken = false;
  const auto mails = anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
  constexpr std::int32_t yesterdaysMail = 2101;
  const auto mail = std::ranges::find(mails, yesterdaysMail, &MailRecord::cfgId);
  ASSERT_NE(mail, mails.end());
  EXPECT_EQ(std::ranges::count(mail->itemList, GameDef::ITEM_GOLD, &ItemCount::id), 1);
}

TEST(Time, LetsOrdersThatEndedWhileTheServerWasStoppedCountForTheirDay) {
  LocalServer server;
  const Phone anna(server, "anna");
  server.change(anna.id, [](Player& p) { p.role.tie = p.role.you = p.role.tong = 1'000'000; });
  server.pass(midnightAfter(server) - server.clock.seconds() - secondsOfHour);
  const auto yesterday = today(server.world());
  server.change(anna.id, [](Player& p) { upgrade(p, {.id = ControlCentre, .type = 1}); });
  // The upgrade begins an hour before midnight and ends while the server is stopped. The server is
  // back nine hours after midnight, yet must book it on the day before.
  server.restart(10 * secondsOfHour);
  const State& state = look(server.world(), anna.id);
  EXPECT_EQ(counted(state, Deed::BuildingUpgraded, yesterday), 1);
  EXPECT_EQ(counted(state, Deed::BuildingUpgraded, today(server.world())), 0);
}

TEST(Time, KnowsWhenAPlayerWasLastSeenThoughTheProgramEndedWhileConnected) {
  LocalServer server;
  Phone anna(server, "anna");
  server.pass(10 * secondsOfHour);
  // A sign of life at hour 10: her absence must count from here, one hour, and not from the login,
  // eleven hours.
  anna.ask(FetchServerTimeReq{});
  server.restart(secondsOfHour);
  EXPECT_EQ(awaySeconds(server.world(), anna.id), secondsOfHour);
}

enum class Program : std::uint8_t { Runs, Stopped };

// All that is kept of Anna after some time away. What she has begun ends without her: a boost of
// the stores that her mines fill, research for better mines, an order of units, a raid, a race and
// a war.
std::vector<NameString> ownedAfter(double seconds, Program program) {
  constexpr std::int32_t tank = Armory::firstTank, ironTech = 63000017, storageBuff = 20501;
  // Both variants draw the same random numbers, or they could differ by chance.
  seedRandom(1);
  // Ten hours into the day, so that 3 more stay within it and 24 cross midnight.
  LocalServer server(timeOn(20822, 10 * secondsOfHour));
  std::optional<Phone> anna(std::in_place, server, "anna");
  const RoleId boris = Phone(server, "boris").id;
  for (const RoleId id : {anna->id, boris}) {
    server.change(id, [&](Player& p) {
      p.role.jueSeMing = id == boris ? "Boris" : "Anna";
      p.role.dengJi = 50;
      p.role.daiBing = 500;
      p.get<Armory>().stock = {{tank, 1000}};
      foundCorps(p, p.role.jueSeMing + "s").halls[CorpsHall] = 9;
      signUp(p, LocalWar);
      setWarTroop(p, LocalWar, 1, {{{1, tank, id == boris ? 10 : 400}}});
    });
  }
  anna->cheat("setBuildLevel 208 25");
  anna->cheat("stage 12156");
  const auto ship = anna->ask(ShipInfoReq{}).get<ShipInfoRsp>().infoList.at(0);
  anna->ask(ActBeachApplyReq{ship.id, ship.index}).get<ActBeachApplyRsp>();
  server.change(anna->id, [&](Player& p) {
    addBuff(p, storageBuff);
    begin(p, {.kind = std::int32_t(TimerKind::Research),
              .place = ironTech,
              .product = ironTech,
              .total = 9000});
    begin(p,
          {.kind = std::int32_t(TimerKind::Weapon), .place = 102, .product = tank, .total = 999});
    const auto target = std::int32_t(roleAt(p.world, boris).zuoBiao);
    act(p, marchRequest(GameDef::TROOP_PLAYER, target,
                        {.unitList = {{1, tank, 400}}, .shipIndex = 1}));
  });
  // She must be offline in both variants; the loop waits until the server has noticed.
  anna.reset();
  while (!server.world().online.empty()) server.step();
  // Both variants end at the same moment. For 3 hours the running one takes 180 steps of 60
  // seconds and restarts with none left, while the stopped one restarts with all 10800.
  const double end = server.clock.seconds() + seconds;
  while (program == Program::Runs && server.clock.seconds() < end) server.pass(60);
  server.restart(end - server.clock.seconds());
  server.restart();  // what was only read isn't kept
  return look(server.world(), Phone(server, "anna").id).stored();
}

TEST(Time, BringsThePlayerTheSameWhetherTheProgramRunsOrNot) {
  for (const int hours : {3, 24}) {
    const auto running = ownedAfter(hours * secondsOfHour, Program::Runs);
    const auto stopped = ownedAfter(hours * secondsOfHour, Program::Stopped);
    ASSERT_EQ(running.size(), stopped.size());
    for (std::size_t part = 0; part < running.size(); ++part)
      EXPECT_EQ(running[part].value, stopped[part].value) << running[part].name << ", " << hours;
  }
}

// The program polls the server between two pictures, so a long absence must not stop the start
// screen.
TEST(Time, CatchesUpBitByBitBeforeItAnswers) {
  constexpr int all = 1000;
  LocalServer server;
  server->change([](World& world) { world.later(secondsOfDay, "longWork", all); });
  slowClock = &server.clock;
  // All 1000 works are overdue at once. The restart polls once and the loop 999 times more, and
  // after n polls no more than n + 1 works may be done.
  server.restart((all + 1) * secondsOfDay);
  for (int polls = 1; polls < all; ++polls) {
    EXPECT_LE(longWorks, polls + 1);
    server.step();
  }
  // The login returns when it is answered, which must not be before the last work is done.
  const Phone anna(server, "anna");
  slowClock = nullptr;
  EXPECT_EQ(longWorks, all);
}

// As after the sleep of a phone.
TEST(Time, LetsTheClientCountFromWhenItHearsOfIt) {
  LocalServer server;
  Phone anna(server, "anna");
  anna.ask(BakeReq{10});
  // The deadline falls due at second 10 but is met at 35. A countdown of 60 seconds that starts at
  // 10 ends at 70, so 35 are left when the phone hears of it.
  server.pass(35);
  EXPECT_EQ(anna.heard().get<BakedNotify>().next.sent, 35);
}

// Whoever sets the device's clock ahead keeps the lead, and can't gain it again and again.
TEST(Time, GoesOnAfterTheClockWasAheadOnce) {
  constexpr double month = 30 * secondsOfDay, night = secondsOfDay / 2;
  LocalServer server;
  const Phone anna(server, "anna");
  // Tells how far the world's time moves when the device's clock does. In days from the start, the
  // clock below stands at 30, 0, 0.5, 1 and 31, while the world gains 30, 0, 0.5, 0.5 and 1: the
  // second month brings no more than the day that lies beyond the earlier peak of 30.
  const auto worldAfter = [&](double clockMoves) {
    const double before = server.world().now;
    server.restart(clockMoves);
    return std::round(server.world().now - before);
  };
  EXPECT_EQ(worldAfter(month), month);
  EXPECT_EQ(worldAfter(-month), 0);
  EXPECT_EQ(worldAfter(night), night);
  EXPECT_EQ(worldAfter(night), night);
  EXPECT_EQ(worldAfter(month), secondsOfDay);
}

// As on a computer whose two systems differ by the time zone.
TEST(Time, GainsNothingFromAClockThatIsSometimesBehind) {
  LocalServer server;
  const double before = server.world().now;
  // Each pair of restarts leaves the clock where it was. A world that counted the forward moves
  // alone would end 1 + 8 + 8 = 17 hours ahead.
  for (const int hours : {1, 8, 8}) {
    server.restart(-hours * secondsOfHour);
    server.restart(hours * secondsOfHour);
  }
  EXPECT_NEAR(server.world().now, before, 60);
}

}  // namespace
}  // namespace server
