/*
 * Checks what becomes of scores and rewards when somebody leaves a corps. The fixture founds two
 * corps and puts Boris into the first. Most ranking tests let the three score and then hand
 * expectToStay a function that reads the ranking, so that it can move Boris about and compare. The
 * other tests set up a load, a decided event, a reward, a drill, a chest or a wage themselves, and
 * look at who has what once he is out.
 */
#include <gtest/gtest.h>

#include "kite/config/corps/treasure.h"
#include "kite/message/corps/corps.h"
#include "kite/message/corps/treasure.h"
#include "kite/message/service/mail.h"
#include "kite/message/war/event_state.h"
#include "kite/message/world/map_event.h"
#include "kite/message/world/pirate.h"
#include "kite/message/world/world_boss.h"
#include "kite/rule/world/map_events.h"
#include "server/activity/ranks.h"
#include "server/activity/run.h"
#include "server/armory/armory.h"
#include "server/command.h"
#include "server/corps/benefits.h"
#include "server/corps/corps.h"
#include "server/corps/drill.h"
#include "server/deeds.h"
#include "server/phone.h"
#include "server/troop/formations.h"
#include "server/war/peak_war.h"
#include "server/war/warlord.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/site.h"

namespace server {
namespace {

using Scores = std::map<std::string, std::int64_t>;

// What members have scored for a corps stays there when they leave it; what they have earned goes
// with them. Anna leads Alpha, with Boris as a member; Clara leads Beta.
struct Leavers : testing::Test {
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"}, boris{server, "boris"}, clara{server, "clara"};
  std::int64_t alpha = 0, beta = 0;

  Leavers() {
    // Anna's turn must come before that of Boris, since it sets the alpha he enters.
    for (Phone* phone : {&anna, &boris, &clara})
      server.change(phone->id, [&](Player& p) {
        p.role.jueSeMing = phone == &anna ? "Anna" : phone == &boris ? "Boris" : "Clara";
        runCommand(p, "setLevel 30");
        if (phone == &anna) alpha = foundCorps(p, "Alpha").id;
        if (phone == &boris) enterCorps(p, alpha);
        if (phone == &clara) beta = foundCorps(p, "Beta").id;
      });
  }

  // Boris has scored for Alpha. He leaves it for Beta, and then returns.
  void expectToStay(const std::string& ranking, const std::function<Scores()>& scores) {
    // The whole map is compared after each move, so Beta's score is checked along with Alpha's.
    // Boris must be in Alpha at the start and is there again at the end, which lets callers run
    // this in a loop.
    const Scores before = scores();
    // Two empty rankings would be equal as well, so Alpha must have a score before the comparisons
    // mean anything.
    EXPECT_GT(before.contains("Alpha") ? before.at("Alpha") : 0, 0)
        << ranking << " counted nothing";
    server.change(boris.id, leaveCorps);
    EXPECT_EQ(scores(), before) << ranking << ": Boris has left Alpha";
    server.change(boris.id, [&](Player& p) { enterCorps(p, beta); });
    EXPECT_EQ(scores(), before) << ranking << ": Boris has joined Beta";
    server.change(boris.id, leaveCorps);
    server.change(boris.id, [&](Player& p) { enterCorps(p, alpha); });
    EXPECT_EQ(scores(), before) << ranking << ": Boris is back in Alpha";
  }
};

TEST_F(Leavers, LeaveTheirScoreToTheCorpsInEveryActivity) {
  for (const auto& [id, activity] : allActivities()) {
    const Ranks* ranks = activity.ranks();
    if (!ranks || !ranks->isOfCorps) continue;
    const auto& [what, subject] =
        std::tie(ranks->counts.measure.what, ranks->counts.measure.subject);
    const bool isOwn = ranks->counts.span == Count::Span::Own;
    if (!isOwn && isReadFromState(what)) continue;  // power and the like are of today's members
    anna.cheat("stage " + std::to_string(id));
    for (Phone* phone : {&anna, &boris, &clara})
      server.change(phone->id, [&](Player& p) {
        // Boris brings most of Alpha's points. Where scores are summed, Alpha has 600,000 and Beta
        // 100,000; if he took his along to Beta, it would be the other way round.
        const std::int64_t score = phone == &boris ? 500'000 : 100'000;
        // An activity's own counts are added to its run, the others come from deeds. Inside a
        // test, plain Run would name a member function of testing::Test, so the namespace is
        // needed.
        isOwn ? server::Run(p, id).add(what, score) : did(p, what, score, subject);
      });
    expectToStay(std::to_string(id), [&, id = id] {
      Scores scores;
      for (const auto& row : anna.ask(ActTopRankReq{id}).get<ActTopRankRsp>().rankList)
        scores[row.value2] = row.value1;  // some activities name the chief first
      return scores;
    });
  }
}

TEST_F(Leavers, LeaveTheirScoreToTheCorpsInEveryMapEvent) {
  server.pass(3 * secondsOfDay);  // the zones are open by then
  Phone reader(server, "anna");
  const auto bossRanks = [&](std::int32_t kind) {
    return reader.ask(WorldBossRankReq{.type = BossCorps, .rankType = kind})
        .get<WorldBossRankRsp>()
        .rankList;
  };
  // The events answer with different messages. Each entry brings a function that unwraps its own,
  // so the loop below deals with one kind of list.
  const std::pair<EventId, std::function<std::vector<RankData>()>> rankings[] = {
      {1210, [&] { return bossRanks(OrdinaryBoss); }},
      {1212,
       [&] { return reader.ask(SafeMineCorpsRankReq{}).get<MapZoneRankRsp>().ranking.rankList; }},
      {12147, [&] {
         return reader.ask(PirateSiegeRankReq{SiegeCorps}).get<PirateSiegeRankRsp>().rankList;
       }}};
  for (const auto& [event, read] : rankings) {
    // Stage 0 comes first, so that stage 1 is entered from a known stage, whatever the three days
    // have made of the event.
    reader.cheat("stage " + std::to_string(event) + " 0");
    reader.cheat("stage " + std::to_string(event) + " 1");
    for (Phone* phone : {&anna, &boris, &clara})
      server.change(phone->id, [&, event = event](Player& p) {
        addEventScore(p, event, phone == &boris ? 5000 : 1000);
      });
    expectToStay(std::to_string(event), [&] {
      Scores scores;
      for (const auto& row : read()) scores[row.name] = row.value;
      return scores;
    });
  }
}

TEST_F(Leavers, LeaveTheirScoreToTheCorpsInEveryWar) {
  constexpr EventId pirateWeek = 1214;
  const struct {
    EventId event;
    std::int32_t stage;
    std::function<void(Player&)> score;
  } events[] = {{warlordEvent, WarlordMovingIn,
                 [](Player& p) {
                   joinWarlordWar(p, WorldUtil::tileToNum(20, 20));
                   addWarlordScore(p, 20);
                 }},
                {peakWarEvent, PeakQualifiers, [](Player& p) { did(p, Deed::DuelWon, 20); }},
                {pirateWeek, 1, [](Player& p) { did(p, Deed::MonsterBeaten, 20); }}};
  for (const auto& [event, stage, score] : events) {
    anna.cheat("stage " + std::to_string(event) + " " + std::to_string(stage));
    for (Phone* phone : {&anna, &boris, &clara}) server.change(phone->id, score);
    expectToStay(std::to_string(event), [&, event = event] {
      Scores scores;
      // The entries carry ids, while expectToStay looks for the name "Alpha".
      for (const auto& [id, sum, rank] : corpsRanks(server.world(), event).entries)
        scores[nameOfCorps(server.world(), id)] = sum;
      return scores;
    });
  }
}

TEST_F(Leavers, LeaveTheLoadOfATroopThatStillGathersToTheCorps) {
  constexpr EventId race = 12073, safeMine = 1212;
  server.pass(3 * secondsOfDay);  // the zone is open by then
  Phone gatherer(server, "boris");
  for (const EventId event : {race, safeMine}) gatherer.cheat("stage " + std::to_string(event));
  const auto& tiles = tileMap().objects();
  // Finds the first tile with a mine in the safe zone. Tiles without a mine give null and are
  // passed over.
  const auto mine = std::ranges::find_if(tiles, [](auto& tile) {
    const auto* found = tileMap().mineAt(tile.first);
    return found && found->wzzd == SafeMineZone;
  });
  server.change(boris.id, [](Player& p) { p.get<Armory>().stock = {{11010004, 30000}}; });
  const auto lineUp = strongestLineUp(look(server.world(), boris.id));
  ASSERT_EQ(gatherer.ask(marchRequest(GameDef::TROOP_RES, mine->first, lineUp)).refusal(), 0);
  server.pass(secondsOfHour);
  // Boris changes corps while his troop is still out, and it is called back when he already
  // belongs to Beta. With these two steps swapped, this would test an ordinary return.
  server.change(boris.id, [&](Player& p) {
    leaveCorps(p);
    enterCorps(p, beta);
  });
  server->change([](World& world) { recall(world, [](auto&) { return true; }); });
  for (const EventId event : {race, safeMine}) {
    // Nobody else has scored, so Alpha's points come from this load alone, and Beta must have
    // exactly 0.
    EXPECT_GT(corpsRanks(server.world(), event).scoreOf(alpha), 0) << event;
    EXPECT_EQ(corpsRanks(server.world(), event).scoreOf(beta), 0) << event;
  }
}

TEST_F(Leavers, MoveNoScoreOnceAnEventIsDecided) {
  // Boris is out before the points are given, so his 5000 count for neither corps: Anna's 2000
  // stand against Clara's 1000. Entering Beta after stage 2 must not raise it to 6000.
  server.change(boris.id, leaveCorps);
  anna.cheat("stage 12147 1");
  for (Phone* phone : {&anna, &boris, &clara})
    server.change(phone->id, [&](Player& p) {
      addEventScore(p, 12147, phone == &boris ? 5000 : phone == &anna ? 2000 : 1000);
    });
  anna.cheat("stage 12147 2");
  const auto scores = [&] {
    Scores found;
    for (const auto& row :
         anna.ask(PirateSiegeRankReq{SiegeCorps}).get<PirateSiegeRankRsp>().rankList)
      found[row.name] = row.value;
    return found;
  };
  const Scores final{{"Alpha", 2000}, {"Beta", 1000}};
  EXPECT_EQ(scores(), final);
  server.change(boris.id, [&](Player& p) { enterCorps(p, beta); });
  EXPECT_EQ(scores(), final) << "Boris has joined Beta";
  server.change(boris.id, leaveCorps);
  EXPECT_EQ(scores(), final) << "Boris has left Beta";
  // Clara is the last member of Beta, so the corps ends with her leaving. The decided ranking
  // still has to name it with its 1000.
  server.change(clara.id, leaveCorps);
  EXPECT_EQ(scores(), final) << "Beta has ended";
}

TEST_F(Leavers, LeaveTheirSeaWolvesToTheCorps) {
  constexpr EventId seaWolf = 12090;
  anna.cheat("stage 12090");
  boris.cheat("activityCount 12090 kills 6");
  expectToStay("Sea Wolf", [&] {
    Scores scores;
    // The count is read through the two chiefs, who stay where they are while Boris moves. The 6
    // kills are his alone, so Beta would show them as soon as they went along with him.
    for (Phone* phone : {&anna, &clara})
      server.change(phone->id, [&](Player& p) {
        scores[phone == &anna ? "Alpha" : "Beta"] = server::Run(p, seaWolf).count(own("kills"));
      });
    return scores;
  });
}

// Callers compare this number before and after a step, so rewards mailed earlier do no harm.
std::size_t mailsWithRewards(Phone& who) {
  const auto mails = who.ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
  return std::size_t(std::ranges::count_if(mails, [](auto& mail) { return mail.hasReward(); }));
}

TEST_F(Leavers, GetByMailWhatTheyHaveNotClaimed) {
  const std::pair<const char*, std::function<void()>> rewards[] = {
      {"honor",
       [&] { server.change(boris.id, [](Player& p) { changeCorps(p).seatOf(p.id).honor = 50; }); }},
      {"goals of the corps",
       [&] {
         server.change(anna.id, [](Player& p) { changeCorps(p).halls[CorpsHall] = 9; });
         anna.cheat("stage 12008");
       }},
      {"output of a territory", [&] {
         const auto tower = towerOf(*config<JunTuanLingDiCfg>().begin());
         server.change(anna.id,
                       [&](Player& p) { changeSite(p.world, WorldMap, tower).holder = alpha; });
       }}};
  // What a round sets up stays for the next ones: the hall is still at 9 when the territory's turn
  // comes. Mails are counted after earning, so that just the removal is measured, and Boris
  // returns at the end because the next round removes him again.
  for (const auto& [reward, earn] : rewards) {
    earn();
    const auto before = mailsWithRewards(boris);
    anna.ask(CorpsKickoutReq{boris.id});
    EXPECT_EQ(mailsWithRewards(boris), before + 1) << reward;
    server.change(boris.id, [&](Player& p) { enterCorps(p, alpha); });
  }
}

TEST_F(Leavers, ShareInTheDrillInWhichTheyFought) {
  server.change(anna.id, [](Player& p) { changeCorps(p).halls[CorpsHall] = drillCorpsLevel; });
  server.change(clara.id, leaveCorps);
  server.change(clara.id, [&](Player& p) { enterCorps(p, alpha); });
  anna.ask(CorpsBossStartReq{13401, 21}).get<CorpsBossStartRsp>();
  server.pass(11 * secondsOfHour);
  // It is 21:00 by now, eleven hours after the start. The entry in marches is what sets Boris
  // apart from Clara, who has none; both are still members here and are removed before the last
  // hour passes.
  server.change(boris.id, [&](Player& p) { p.world.all<Drill>().change(alpha).marches[p.id] = 1; });
  for (const Phone* phone : {&boris, &clara}) anna.ask(CorpsKickoutReq{phone->id});
  // Counted after the removals, so that a mail sent for leaving is not taken for one from the
  // drill.
  const auto before = std::pair(mailsWithRewards(boris), mailsWithRewards(clara));
  server.pass(secondsOfHour);
  EXPECT_EQ(mailsWithRewards(boris), before.first + 1);
  EXPECT_EQ(mailsWithRewards(clara), before.second) << "she only looked on";
}

TEST_F(Leavers, GetTheirChestsByMailUnlessTheyJoinAnotherCorps) {
  // The order matters. The first round leaves Boris in Beta, where the second one begins; the
  // second leaves him without a corps, and so without a list of chests for another round.
  for (const bool joins : {true, false}) {
    const auto chest =
        boris.ask(CorpsTreasureListReq{CorpsChests}).get<CorpsTreasureListRsp>().treasureList.at(0);
    EXPECT_EQ(boris.ask(CorpsTreasureOperaReq{ExploreChest, chest.uid}).refusal(), 0);
    server.change(boris.id, leaveCorps);
    if (joins) server.change(boris.id, [&](Player& p) { enterCorps(p, beta); });
    const auto before = mailsWithRewards(boris);
    // Lets the time pass that the config gives this chest to open. Without a corps its content
    // comes by mail and a claim is refused; in Beta no mail comes, and he can claim the chest
    // himself.
    server.pass(double(config<JTBZbaoxiangCfg>().find(chest.treasureId)->time_open));
    EXPECT_EQ(mailsWithRewards(boris), joins ? before : before + 1);
    const auto claim = boris.ask(CorpsTreasureOperaReq{ClaimChest, chest.uid, 0, boris.id});
    EXPECT_EQ(claim.refusal(), joins ? 0 : Code::NotInCorps);
  }
}

TEST_F(Leavers, AreStillPaid) {
  const auto wageOf = [&](const Phone& who) {
    return look(server.world(), who.id).get<CorpsLife>().wage;
  };
  const auto work = [](Player& p) { earnContribution(p, 2000); };
  server.change(boris.id, work);
  server.pass(secondsOfDay);
  const auto ofFirstDay = wageOf(boris);
  EXPECT_GT(ofFirstDay, 0) << "at midnight";
  // Anna has done no work, yet is paid as much as Boris: what one member contributes raises the
  // wage of both.
  EXPECT_EQ(wageOf(anna), ofFirstDay);
  // No time passes between this work and the check, so the rise must come from the removal and not
  // from another midnight.
  server.change(boris.id, work);
  anna.ask(CorpsKickoutReq{boris.id});
  EXPECT_GT(wageOf(boris), ofFirstDay) << "on leaving";
}

}  // namespace
}  // namespace server
