#include "kite/data/layout.h"
#include "kite/message/chat/chat.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/cheat.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/role/role.h"
#include "server/arena/ladder.h"
#include "server/armory/armory.h"
#include "server/calendar.h"
#include "server/campaign/fight.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/login/ticket.h"
#include "server/open_days.h"
#include "server/phone.h"
#include "server/service/store.h"
#include "server/stand_ins.h"
#include "server/topics.h"
#include "server/tournament.h"
#include "server/troop/formations.h"

namespace server {
namespace {

struct WaveNotify {};

TEST(Topics, ReachThoseWhomTheyConcern) {
  LocalServer server;
  Phone anna(server, "anna"), boris(server, "boris"), chat(server);
  chat.ask(ChatRegisterReq{.playerInfo = {anna.id}, .ticket = lineTicket(anna.id)});
  server.change(anna.id, [](Player& p) {
    p.role.junTuanId = 77;
    view(p, 1, 50050);
  });
  server.change(boris.id, [](Player& p) {
    p.get<Residence>().server = 2;
    // The next watch is of the same kind and takes the place of this one, so battle 5 reaches
    // nobody below. Watching the red packets is another kind and leaves battle 6 in place.
    watch(p, {TopicKind::Battle, 5});
    watch(p, {TopicKind::Battle, 6});
    watch(p, {TopicKind::RedPackets});  // of the chat above it
  });
  // A refused change must leave nothing behind. If this view were kept, boris would hear the cases
  // for map 1 as well.
  server->change([&](World& world) {
    Player p(world, boris.id);
    view(p, 1, 50050);
    refuse(1);
  });
  const auto hearers = [&](const std::function<void(World&)>& change) {
    server->change(change);
    std::string letters;
    // Adds one letter for each notification, so one that came twice would read "aa".
    for (auto [phone, letter] : {std::pair{&anna, 'a'}, {&boris, 'b'}, {&chat, 'c'}})
      letters.append(phone->heard().all<WaveNotify>().size(), letter);
    return letters;
  };
  using enum TopicKind;
  // Corps 0 must reach nobody, although boris has joined no corps.
  const std::pair<Topic, std::string> cases[] = {
      {{Everyone}, "ab"}, {{Server, 2}, "b"}, {{Corps, 77}, "a"}, {{Corps, 0}, ""},
      {{Map, 1}, "a"},    {{Battle, 5}, ""},  {{Battle, 6}, "b"}};
  for (const auto& [topic, expected] : cases)
    EXPECT_EQ(hearers([&](World& world) { tell(world, topic, WaveNotify{}); }), expected);
  // The default topic concerns everyone, but on the chat line just the phone that registered there
  // hears it.
  EXPECT_EQ(hearers([](World& world) { tell(world, Topic{}, WaveNotify{}, Line::Chat); }), "c");
  // Anna looks at 50050 on this map: 70030 is still within her view, 71050 no longer.
  EXPECT_EQ(hearers([](World& world) { tellAround(world, 1, 70030, WaveNotify{}); }), "a");
  EXPECT_EQ(hearers([](World& world) { tellAround(world, 1, 71050, WaveNotify{}); }), "");
}

TEST(Topics, LetChatSpeakOnlyForARoleThatIsLoggedIn) {
  LocalServer server;
  // Held by pointer so that the phone can be destroyed in the middle of the test.
  auto anna = std::make_unique<Phone>(server, "anna");
  Phone chat(server), stranger(server);
  EXPECT_EQ(stranger.ask(ChatRegisterReq{.playerInfo = {anna->id + 1}}).refusal(),
            Code::NotLoggedIn);
  // The role is logged in, but one changed bit makes the ticket wrong, and the refusal is the same
  // as for a role that is not there.
  EXPECT_EQ(
      stranger.ask(ChatRegisterReq{.playerInfo = {anna->id}, .ticket = lineTicket(anna->id) ^ 1})
          .refusal(),
      Code::NotLoggedIn);
  chat.ask(ChatRegisterReq{.playerInfo = {anna->id}, .ticket = lineTicket(anna->id)});
  // The chat line registers for the same role and must not push out the connection of the game.
  EXPECT_TRUE(anna->connected());
  EXPECT_EQ(chat.ask(RandomNameReq{}).refusal(), 0);
  // The exchange hands the phone to a temporary, which lives until the end of this statement, long
  // enough to read the id. The server notices the lost connection only as it steps, hence the
  // loop.
  const RoleId id = std::exchange(anna, nullptr)->id;
  while (isOnline(server.world(), id)) server.step();
  EXPECT_EQ(chat.ask(RandomNameReq{}).refusal(), Code::NotLoggedIn);
}

TEST(Deeds, AreCountedByDayAndSubject) {
  LocalServer server;
  const RoleId id = Phone(server, "anna").id;
  const auto first = dayOf(server.clock.seconds());
  for (int day = 0; day < 40; ++day) {
    // Even days count for subject 1 and odd ones for subject 2, 20 days of 10 each.
    server.change(id, [day](Player& p) { did(p, Deed::Gathered, 10, 1 + day % 2); });
    server.restart(secondsOfDay);
  }
  const State& anna = look(server.world(), id);
  EXPECT_EQ(counted(anna, Deed::Gathered), 400);
  EXPECT_EQ(counted(anna, measure(Deed::Gathered, 2)), 200);
  // The last restart moved the clock on to a day on which nothing was done.
  EXPECT_EQ(counted(anna, Deed::Gathered, today(server.world())), 0);
  // Both ends belong to the range. Of the days 36 to 39 the odd ones, 37 and 39, count for subject
  // 2, which makes 20.
  EXPECT_EQ(counted(anna, measure(Deed::Gathered, 2), {first + 36, first + 39}), 20);
  // Older days are forgotten one by one, so a range over all days finds fewer than the 400 that
  // the plain total still holds.
  EXPECT_EQ(counted(anna, Deed::Gathered, {first}), 10 * rememberedDays);
  // The level is not a sum of deeds: it reads 5 today although nothing was recorded today.
  EXPECT_EQ(counted(anna, Deed::Level, today(server.world())), 5);
}

const Feature pack([] {
  // Returns the price of the offer, 12 for id 7, and 0 for an id that it does not sell. The player
  // is changed before the price is known, so the store has to undo a purchase that it refuses.
  sells(99, [](Player& p, const Purchase& purchase) {
    p.role.tie += purchase.index;
    return purchase.id == 7 ? 12 : 0;
  });
});

TEST(PracticeStore, DeliversOnlyAKnownOfferAtItsPrice) {
  LocalServer server;
  Phone anna(server, "anna");
  const State& state = look(server.world(), anna.id);
  const auto iron = state.get<Role>().tie;
  // A missing or negative amount, an amount without an offer, a wrong price for offer 7, an
  // unknown id, a number that nobody sells under, and a word in place of a number.
  for (const char* line : {"chongZhi", "chongZhi 7", "chongZhi -6", "chongZhi 6 0 99_7_1",
                           "chongZhi 12 0 99_8_1", "chongZhi 6 0 98", "chongZhi 6 0 x"})
    EXPECT_EQ(anna.ask(CheatReq{line}).refusal(), Code::Impossible) << line;
  anna.ask(CheatReq{"chongZhi 6 0 1"});
  // The two payments, 6 and 12, are told as 1800 in all and counted as 180 below.
  EXPECT_EQ(anna.ask(CheatReq{"chongZhi 12 0 99_7_5"}).get<DailyRechargeNotify>().ttlNum, 1800);
  // Just the index 5 of the accepted purchase was added; the refused 99_7_1 and 99_8_1 would have
  // added 1 each.
  EXPECT_EQ(state.get<Role>().tie, iron + 5);
  EXPECT_EQ(counted(state, Deed::Recharged), 60 + 120);
}

// After midnight the stand-ins take their turns.
void passMinute(LocalServer& server) {
  // 61 steps of one second take the clock past the full minute.
  for (int second = 0; second <= 60; ++second) server.pass(1);
}

TEST(StandIns, CanFightAndRepairTheirUnitsSoonAfter) {
  LocalServer server;
  Phone anna(server, "anna");
  ASSERT_EQ(anna.ask(CheatReq{"populate"}).refusal(), 0);
  EXPECT_EQ(Phone(server, "boris").id, anna.id + 1);
  const World& world = server.world();
  std::set<std::string> names;
  std::set<std::int64_t> tiles;
  for (const RoleId id : standIns(world, 0)) {
    names.insert(roleAt(world, id).jueSeMing);
    tiles.insert(roleAt(world, id).zuoBiao);
    EXPECT_TRUE(defenceOf(look(world, id)).stands()) << id;
  }
  EXPECT_EQ(names.size(), 240);
  EXPECT_EQ(tiles.size(), 240);
  for (const auto& [home, members] : standInGroups())
    for (const RoleId id : members) EXPECT_EQ(serverOf(look(world, id)), home);

  const State& neighbor = look(world, firstStandInId);
  // A copy, while neighbor is a reference: the lines below compare the troop as it was with the
  // troop as it is.
  const Troop whole = defenceOf(neighbor);
  EXPECT_LT(whole.power(), strongestTroopOf(look(world, anna.id)).power()) << "a first victim";
  server.change(firstStandInId, [&](Player& p) {
    const Duel lost = duel(p.world, strongestTroopOf(look(p.world, anna.id)), whole);
    // The duel works on troops apart from the player's state. Booking the difference between the
    // two armies is what takes the lost units from him.
    bookLosses(p, whole.army, lost.defender.army, 5000);
  });
  EXPECT_LT(defenceOf(neighbor).power(), whole.power());
  server.pass(secondsOfHour + 1);
  EXPECT_EQ(defenceOf(neighbor).power(), whole.power());

  server.change(firstStandInId, [](Player& p) {
    auto& armory = p.get<Armory>();
    // Marks every unit as away. None is left to defend the home, but the troop for tournaments
    // still counts them at full strength.
    armory.away = std::exchange(armory.stock, {});
  });
  EXPECT_FALSE(defenceOf(neighbor).stands());
  EXPECT_EQ(troopOf(neighbor, tournamentDefault(neighbor)).power(), whole.power());
}

TEST(StandIns, KeepUpWithTheStrongestPlayerAndLeaveWeakNeighbors) {
  LocalServer server;
  const Phone anna(server, "anna");
  server->change(populate);
  const State &weak = look(server.world(), firstStandInId),
              &rival = look(server.world(), firstStandInId + 1);
  const auto weakPower = defenceOf(weak).power();
  const struct {
    std::int64_t level, breakthroughs, rival, highest;
    int days;
  } cases[] = {{30, 0, 24, 60, 1}, {80, 0, 64, 80, 50}, {80, 6, 68, 86, 1}, {80, 6, 68, 100, 500}};
  std::vector<std::int64_t> powers;
  for (const auto& [level, breakthroughs, rivalLevel, highest, days] : cases) {
    // Makes the server older by moving its opening back. One day moves nothing, and the shifts of
    // the cases add up.
    server->change(
        [&](World& world) { world.shared.get<Opening>().at -= double(days - 1) * secondsOfDay; });
    server.change(anna.id, [&](Player& p) {
      p.role.dengJi = level;
      p.role.SilingDengJi = breakthroughs;
    });
    server.pass(secondsOfDay);
    passMinute(server);
    std::int64_t most = 0;
    for (const RoleId id : standIns(server.world(), 0))
      most = std::max(most, levelOf(roleAt(server.world(), id)));
    EXPECT_EQ(most, highest);
    EXPECT_EQ(levelOf(rival.get<Role>()), rivalLevel);
    // weakPower was measured before the first case. The rival must leave it far behind, while the
    // weak neighbor may not even double it.
    EXPECT_GT(defenceOf(rival).power(), 10 * weakPower);
    powers.push_back(defenceOf(rival).power());
  }
  EXPECT_GT(powers.back(), powers.front());
  EXPECT_LT(defenceOf(weak).power(), 2 * weakPower);
  for (const RoleId id : standIns(server.world(), 0))
    for (int race = 1; race <= 20; ++race)
      EXPECT_LE(pacedScore(look(server.world(), id), race, secondsOfDay, 1000), 1000);
}

TEST(StandIns, AreAMatchForTheStrongestPlayerAndTakeTurnsAtTheTop) {
  LocalServer server;
  const Phone anna(server, "anna");
  server->change(populate);
  server.change(anna.id, [](Player& p) {
    constexpr std::int32_t goliath = 11010012;
    p.role.dengJi = MaxLv;
    p.role.daiBing = 20000;
    // More than enough units, so that the stock does not limit the troop.
    p.get<Armory>().stock[goliath] = 1'000'000;
  });
  const auto corpsLevels = [&] {
    std::int64_t sum = 0;
    for (const auto& corps : server.world().all<Corps>()) sum += corps.level();
    return sum;
  };
  const auto firstLevels = corpsLevels();
  std::set<RoleId> champions;
  for (int week = 1; week <= 3; ++week) {
    server.restart(7 * secondsOfDay);
    passMinute(server);
    std::vector<std::pair<std::int64_t, RoleId>> troops;
    for (const RoleId id : standIns(server.world()))
      troops.emplace_back(strongestTroopOf(look(server.world(), id)).power(), id);
    // Pairs compare by power first, so the strongest comes to the front.
    std::ranges::sort(troops, std::greater());
    const auto own = strongestTroopOf(look(server.world(), anna.id)).power();
    EXPECT_GT(troops.front().first, own);
    EXPECT_LT(troops[troops.size() / 4].first, own);
    champions.insert(troops.front().second);
    EXPECT_EQ(arenaLadder(server.world()).entries.front().id, troops.front().second);
  }
  EXPECT_GT(champions.size(), 1);
  EXPECT_GT(corpsLevels(), firstLevels);

  // The set is ordered by id, so this is the champion with the highest id, not the latest one.
  const State& champion = look(server.world(), *champions.rbegin());
  const auto power = champion.get<Role>().zhanDouLi;
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock.clear(); });
  server.pass(secondsOfDay);
  passMinute(server);
  EXPECT_GE(champion.get<Role>().zhanDouLi, power) << "a player's losses are not those of others";
}

TEST(StandIns, EarnMeritAndBeatPiratesEveryDay) {
  LocalServer server;
  const Phone anna(server, "anna");
  server->change(populate);
  const auto sums = [&] {
    std::pair<std::int64_t, std::int64_t> all;
    for (const RoleId id : standIns(server.world())) {
      all.first += roleAt(server.world(), id).junGong;
      all.second += counted(look(server.world(), id), Deed::MonsterBeaten);
    }
    return all;
  };
  const auto atFirst = sums();
  server.restart(secondsOfDay);
  passMinute(server);
  const auto afterOne = sums();
  server.restart(5 * secondsOfDay);
  passMinute(server);
  const auto afterSix = sums();
  EXPECT_GT(afterOne.first, atFirst.first);
  EXPECT_GT(afterOne.second, atFirst.second);
  EXPECT_GT(afterSix.first, afterOne.first) << "wars bring merit as well, so by how much is chance";
  const auto ofFiveDays = afterSix.second - afterOne.second;
  // Asks for more than three times the first day, not for five, which leaves room for chance.
  EXPECT_GT(ofFiveDays, 3 * (afterOne.second - atFirst.second));
  server.restart(28 * secondsOfDay);
  passMinute(server);
  // If each missed day counted in full, 28 days would bring more than five times as much as 5 days
  // did.
  EXPECT_LT(sums().second - afterSix.second, 2 * ofFiveDays) << "pirates are ranked by the week";
}

int stagesBegun = 0;
const Feature stages([] { onAnyStage([](World&, EventId, auto&) { ++stagesBegun; }); });

TEST(StandIns, AreAllThereWhenTheFirstPlayerComes) {
  LocalServer atOnce, inSteps;
  atOnce->change(populate);
  // The new settings take effect with the restart, which opens a file that does not exist yet and
  // so begins an empty world.
  inSteps.settings = {.file = inSteps.folder / "new", .hasStandIns = true};
  inSteps.restart();
  inSteps.restart();
  const int before = stagesBegun;
  inSteps->change([](World&) {});
  EXPECT_EQ(stagesBegun, before) << "wars need the stand-ins";
  EXPECT_FALSE(isPopulated(inSteps.world()));
  const Phone anna(inSteps, "anna");
  ASSERT_TRUE(isPopulated(inSteps.world()));
  // The world filled at the first login, after two restarts, must have the same roles, field by
  // field, as the one filled at once.
  for (const RoleId id : standIns(atOnce.world(), 0))
    EXPECT_TRUE(sameFields(roleAt(atOnce.world(), id), roleAt(inSteps.world(), id)));
}

int waves = 0, parades = 0;
const Feature waving([] {
  habit("wave", 1000, [](Player&) {
    // The counter lies outside the world, so it keeps its value when the refusal undoes the
    // change. The refusal must not end the habit either.
    ++waves;
    refuse(1);
  });
  serverHabit("parade", 1000, [](World&) { ++parades; });
});

TEST(StandIns, KeepTheirHabitsWhileThePlayerIsOnline) {
  LocalServer server;
  waves = 0;
  auto anna = std::make_unique<Phone>(server, "anna");
  server.pass(5000);
  EXPECT_EQ(waves, 0) << "there are none yet";
  anna->ask(CheatReq{"populate"});
  // The first 300 seconds bring one wave, and the 1000 after them the second.
  for (const int seconds : {300, 999, 1}) server.pass(seconds);
  EXPECT_EQ(waves, 2);
  server.restart(5000);
  server.pass(5000);
  EXPECT_EQ(waves, 2);
}

TEST(StandIns, WaveToEveryHumanButHoldOneParade) {
  LocalServer server;
  server->change(populate);
  waves = parades = 0;
  const Phone anna(server, "anna"), boris(server, "boris");
  server.pass(300);
  // One wave for each of the two humans, but a serverHabit runs once for the whole server.
  EXPECT_EQ(waves, 2);
  EXPECT_EQ(parades, 1);
}

// One kind of tank in one slot, so the amount alone decides which troop is stronger.
Troop tanks(std::int64_t amount) { return monsterTroop(1, "", {{1, Armory::firstTank, amount}}); }

TEST(Duels, AreReplayedFromTheirReportsWhileSomebodyKeepsThem) {
  LocalServer server;
  Troop own = tanks(100);
  // The report needs a player who keeps it; the other troops here have no owner.
  own.owner = Phone(server, "anna").id;
  Duel first;
  server->change([&](World& world) { first = duel(world, own, tanks(80)); });
  server.restart();
  std::int64_t lost = 0;
  for (const auto& salvo : replay(*findReport(server.world(), first.reportId)).salvoList)
    for (const auto& hit : salvo.hitList) lost += salvo.side == 1 ? hit.lost : 0;
  EXPECT_EQ(lost, 100 - first.attacker.army[0].units.amount);
  server->change([&](World& world) {
    // The owner takes part in all of these. The fifty new reports push out the first one, but the
    // report right after it is still kept.
    for (int i = 0; i < 50; ++i) duel(world, tanks(1), own);
  });
  EXPECT_FALSE(findReport(server.world(), first.reportId));
  EXPECT_TRUE(findReport(server.world(), first.reportId + 1));
}

TEST(Matches, DependOnTheirFormat) {
  LocalServer server;
  const Side giant{1, "", {tanks(1000), tanks(1), tanks(1)}};
  const Side even{2, "", {tanks(50), tanks(50), tanks(50)}};
  server->change([&](World& world) {
    // The 1000 tanks stay on and beat the three troops of 50 in turn. Slot by slot they win one
    // fight, and the single tanks lose the other two.
    EXPECT_EQ(match(world, giant, even, Format::WinnerStays).winner, 1);
    EXPECT_EQ(match(world, giant, even, Format::SlotBySlot).winner, 2);
    // A side without troops loses instead of stopping the match.
    EXPECT_EQ(match(world, Side{3}, even, Format::WinnerStays).winner, 2);
  });
}

TEST(Tournaments, AreWonByTheStrongestOfAnyNumberOfSides) {
  LocalServer server;
  for (const auto pairing : {Pairing::KnockOut, Pairing::TwoLives, Pairing::ByScore}) {
    for (int count = 1; count <= 9; ++count) {
      SCOPED_TRACE(testing::Message() << "pairing " << pairing << ", sides " << count);
      Tournament cup{.pairing = pairing};
      // The product is formed before the shift, so side 1 has 1 << 18 tanks and side 9 has 1 << 2.
      // Each side has four times as many as the next, which leaves no doubt about the winner.
      for (int id = 1; id <= count; ++id)
        cup.sides.push_back({id, "", {tanks(1 << 2 * (10 - id))}});
      server->change([&](World& world) {
        // More rounds than nine sides need, so playing on after the end must change nothing.
        for (int round = 0; round < 12; ++round) cup.playRound(world);
      });
      // A tournament by score does not end by itself, unless there is just one side.
      EXPECT_EQ(cup.isOver(), pairing != Pairing::ByScore || count == 1);
      EXPECT_EQ(cup.standings()[0]->id, 1);
      if (count > 1 && cup.isOver()) EXPECT_EQ(cup.standings()[1]->id, 2);
    }
  }
}

// As the peak war does, whose battles are fought on a map.
TEST(Tournaments, PlayWhatIsLeftOfARoundInWhichAnyMatchWasDecidedElsewhere) {
  LocalServer server;
  for (int decided = 1; decided <= 4; ++decided) {
    Tournament cup;
    for (int id = 1; id <= 8; ++id) cup.sides.push_back({id, "", {tanks(100 * id)}});
    // The matches must be drawn before one of them can be decided from outside.
    cup.drawRound();
    cup.decide(decided, 5, 3);
    // Has to play the three open matches of the round already drawn, without drawing a new one or
    // playing the decided match again.
    server->change([&](World& world) { cup.playRound(world); });
    EXPECT_EQ(cup.round, 1);
    EXPECT_EQ(cup.matches.size(), 4);
    // A winner of 0 means that a match is still open.
    EXPECT_EQ(std::ranges::count(cup.matches, 0, &Match::winner), 0);
  }
}

}  // namespace
}  // namespace server
