/*
 * Runs a LocalServer through days of play and compares its world before and after a restart. Three
 * Fighters send requests over their Phones, and an answer of ServerFault fails the test at once.
 * When the day is over they leave, and sleepUntil turns the world into a Snapshot of texts,
 * restarts the server and compares the entries. Meanwhile a log sink gathers lines that tell of
 * failures, and the first of them makes that day the last.
 */
#include <iostream>
#include <random>

#include "engine/log_sink.h"
#include "given.h"
#include "kite/config/world/map.h"
#include "kite/data/exact_storing.h"
#include "kite/message/armory/armory.h"
#include "kite/message/army_war/army_war.h"
#include "kite/message/corps/contest.h"
#include "kite/message/corps/cross_war.h"
#include "kite/message/corps/local_war.h"
#include "kite/message/login/local_server.h"
#include "kite/message/war/capital_war.h"
#include "kite/message/war/conquest.h"
#include "kite/message/war/peak_war.h"
#include "kite/message/war/warlord.h"
#include "kite/rule/city/city.h"
#include "kite/rule/war/capital_war.h"
#include "server/army_war/battles.h"
#include "server/city/cities.h"
#include "server/corps/corps.h"
#include "server/days.h"
#include "server/phone.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/war/peak_war.h"
#include "server/war/warlord.h"
#include "server/world/map.h"
#include "server/world/site.h"

// The life of a whole server, with stand-ins and with players who take part in every war. It is
// restarted each night, and must then find the world as it was. No handler may fail.
//
// Usually the players see only the first battles of the peak war. The rest of them and two corps
// wars are fought while the server is stopped. With DAYS=60 it lives that long, and tells each day
// how many of the players' requests it has granted.
namespace server {
namespace {

using namespace GameDef;

// All that players, the world and its deadlines hold, and the records that others can name.
using Snapshot = std::map<std::string, std::string>;

// Adds the records of the given types, one type after the other. The type is part of the key
// because records of two types can have the same id.
template <class... Records>
void addRecords(Snapshot& all, const World& world) {
  const auto add = [&](const auto& record) {
    // Never read, but it has to live until storedText has run, so it can't be removed as unused.
    const ExactStoring exact;
    all[std::string(typeName<std::remove_cvref_t<decltype(record)>>()) + " " +
        std::to_string(record.id)] = storedText(record);
  };
  (std::ranges::for_each(world.all<Records>(), add), ...);
}

// Since when a countdown has had nothing left doesn't matter, and isn't saved anew.
std::string withoutIdleTimes(std::string text) {
  // Only a countdown with 0 sent matches. Of `["sent"] = 0,["at"] = 512,["x"] = 1` the 512 is
  // erased up to the comma, while a running countdown keeps its time.
  constexpr std::string_view idle = R"(["sent"] = 0,["at"] = )";
  for (std::size_t at = 0; (at = text.find(idle, at)) != text.npos;) {
    // Moves behind the match, or the next search would find the same place forever.
    at += idle.size();
    text.erase(at, text.find(',', at) - at);
  }
  return text;
}

Snapshot snapshotOf(const World& world) {
  Snapshot all;
  const auto addParts = [&](const std::string& owner, const State& state) {
    for (const auto& [name, text] : state.stored())
      all[owner + " " + name] = withoutIdleTimes(text);
  };
  addParts("world", world.shared);
  for (const auto& [id, state] : world.roles) addParts("role " + std::to_string(id), state);
  // takeDue removes what it returns, so this empties a copy. With never as the limit it yields
  // even the latest deadline.
  for (Deadlines left = world.deadlines; const auto next = left.takeDue(never);)
    all["deadline " + std::to_string(next->roleId) + " " + next->name + " " +
        std::to_string(next->id)] = std::to_string(next->at);
  // Only the record types listed here are compared, so a new type has to be added to be watched.
  addRecords<Corps, MarchingTroop, Site, WarSquad, ArmyWarCup, PeakBattle>(all, world);
  return all;
}

// A player who signs up for whatever takes sign-ups, sends troops into whatever is fought, and
// claims whatever there is. Most of it is refused at most times.
class Fighter {
 public:
  // The player must be online first, since the phone supplies the id under which the level and the
  // items are given.
  Fighter(LocalServer& server, std::string name, int level, std::int64_t tanks)
      : _server(server), _name(std::move(name)) {
    comeOnline();
    server.change(_phone->id, [&](Player& p) {
      p.role.jueSeMing = _name;
      runCommand(p, "setLevel " + std::to_string(level));
      runCommand(p, "addItem 11010004 " + std::to_string(tanks));
      runCommand(p, "addItem 20000001 100000");
      runCommand(p, "addItem 20000002 9000000");
    });
  }

  // An earlier phone is destroyed before the new one is made, so this may also be called while
  // online.
  void comeOnline() { _phone.emplace(_server, _name); }
  // Until comeOnline is called again there is no phone, and takePart must not be called, as it
  // reads the id from it.
  void leave() { _phone.reset(); }
  void founds(const std::string& corps) {
    _server.change(_phone->id, [&](Player& p) { foundCorps(p, corps).halls[CorpsHall] = 9; });
  }
  void joins(std::int64_t corpsId) {
    _server.change(_phone->id, [&](Player& p) { enterCorps(p, corpsId); });
  }

  void takePart() {
    ask(FixInjuredReq{});
    signUp();
    fight();
    claim();
  }
  int granted() const { return _granted; }

 private:
  const World& world() const { return _server.world(); }
  const State& state() const { return look(world(), _phone->id); }

  template <class Request>
  void ask(const Request& request) {
    // A refusal of 0 means granted. Other codes are a normal outcome and just don't count, except
    // ServerFault, which means that a handler failed.
    const auto refusal = _phone->ask(request).refusal();
    EXPECT_NE(refusal, Code::ServerFault) << typeName<Request>();
    _granted += refusal == 0;
  }

  void signUp() {
    // One line-up serves all the wars below, as it is worked out once from the state before the
    // first request.
    const auto best = strongestLineUp(state());
    const CorpsWarTroop troop{best.unitList, best.generalUnitList, best.shipIndex};
    ask(CorpsWarSignUpReq{});
    ask(withWarTroop<CorpsWarSettingReq>(troop));
    ask(KfCorpsWarSignUpReq{});
    ask(withWarTroop<KfCorpsWarSettingReq>(troop));
    ask(KfCorpsWarPlusSignUpReq{});
    ask(withWarTroop(troop, KfCorpsWarPlusSettingReq{1}));
    ask(ConquestSignReq{});
    ask(ConquestArmyModifyReq{best.unitList, best.generalUnitList, best.shipIndex, 1});
    ask(ArmyWarBackTeamReq{});
    ask(WarlordJoinMapReq{randomFreeTile(world(), CrossServerMap)});
  }

  void march(std::int32_t kind, std::int32_t mapId, std::int32_t target) {
    // Asks for the strongest line-up anew for each march, since an earlier one may have taken
    // troops away.
    auto request = marchRequest(kind, target, strongestLineUp(state()));
    if (request.fightUnit.empty()) return;
    // Sends half of each unit, rounded up: 5 become 3, and 1 stays 1, so no unit is sent with
    // nothing in it.
    for (auto& units : request.fightUnit) units.amount = (units.amount + 1) / 2;
    request.mapId = mapId;
    ask(request);
  }
  void fight() {
    // Picks an element by remainder, so the list must not be empty: a remainder by zero is
    // undefined.
    const auto any = [this](const auto& list) { return list[_dice() % list.size()]; };
    // A battle number of 0 means that the player is in none. Otherwise the number also serves as
    // the id of the map to march on.
    if (const auto battle = peakBattleOf(world(), _phone->id); battle != 0)
      march(TROOP_JUDIAN, battle, WorldUtil::tileToNum(5, 5));
    // There may be no warlords yet, and the one picked may have no base on this map. Either way
    // this march is left out.
    if (const auto rivals = warlords(world()); !rivals.empty())
      if (const auto pos = basePos(look(world(), any(rivals)), CrossServerMap))
        march(TROOP_PLAYER, CrossServerMap, *pos);
    march(TROOP_CITY, WorldMap, tileOf(*config<ChengShiCfg>().find(CITY_CAPITAL_ID)));
    const auto neighbors = standIns(world());
    if (const auto pos = basePos(look(world(), any(neighbors)), WorldMap))
      march(TROOP_PLAYER, WorldMap, *pos);
  }

  void claim() {
    // Asks for rewards 1 to 5 in every round, whether or not they have been claimed before.
    for (std::int32_t reward = 1; reward <= 5; ++reward) {
      ask(PeakWarRewardsGetReq{reward});
      ask(WarlordScoreRewardReq{reward});
      ask(CityCapitalTaskCollectReq{reward});
    }
    ask(KfCorpsWarGetRewardReq{});
    ask(KfCorpsWarPlusGetRewardReq{});
    ask(CityCapitalGiftCollectReq{});
    ask(ArmyWarJieSuanCollectReq{});
  }

  LocalServer& _server;
  const std::string _name;
  std::optional<Phone> _phone;
  // The fixed seed makes a fighter draw the same numbers in every run, so a failure can be
  // repeated.
  std::minstd_rand _dice{1};
  int _granted = 0;
};

// Restarts the server at once, and again for the night.
void sleepUntil(LocalServer& server, double time) {
  while (!server.world().online.empty()) server.step();
  server.step();
  // Taken right before a restart that skips no time, so a difference comes from saving and loading
  // and not from the world moving on.
  const auto before = snapshotOf(server.world());
  server.restart();
  for (const auto& [name, text] : snapshotOf(server.world())) {
    // An entry that exists only after the restart is compared with "nothing", and is so reported
    // under its name.
    const auto former = before.find(name);
    EXPECT_EQ(former == before.end() ? "nothing" : former->second, text) << name;
  }
  // Now the server sleeps for what is left until the given time: from 21:00 to 9:30 that is 12.5
  // hours, or 45000 seconds.
  server.restart(time - server.clock.seconds());
}

TEST(ServerLife, LosesNothingOverNightAndNeverFails) {
  std::vector<std::string> faults;
  // Handlers can fail where no player gets an answer, for instance in a battle overnight, and then
  // the log is what tells of it.
  engine::setLogSink([&](std::string_view line) {
    if (line.find("failed in") != line.npos || line.find("is damaged") != line.npos)
      faults.emplace_back(line);
  });
  constexpr int firstDay = 20000;
  constexpr double morning = 9.5 * secondsOfHour, evening = 18.1 * secondsOfHour,
                   endOfBattle = 18.8 * secondsOfHour, night = 21 * secondsOfHour;
  LocalServer server(timeOn(firstDay, evening));
  // The world is filled before the players come, so they find neighbors to march against.
  server->change([](World& world) { populate(world); });
  Fighter anna(server, "Anna", 50, 20000), boris(server, "Boris", 30, 2000),
      clara(server, "Clara", 8, 50);
  anna.founds("Herons");
  // Joins by id, so corps 1 must exist by now.
  boris.joins(1);

  const int days = given("DAYS", 0);
  // Without DAYS one day is lived and nothing is printed. A fault ends the run after its day, as
  // later days would only bury it.
  for (int day = 1; day <= std::max(days, 1) && faults.empty(); ++day) {
    for (auto* fighter : {&anna, &boris, &clara}) fighter->comeOnline();
    // A round lasts 20 minutes. The first day begins at 18:06 and ends after 18:48, which makes
    // about three rounds, and a later one from 9:30 to 21:00 makes about 35.
    while (server.clock.seconds() < timeOn(firstDay + day - 1, day == 1 ? endOfBattle : night)) {
      for (auto* fighter : {&anna, &boris, &clara}) fighter->takePart();
      for (int minutes = 0; minutes < 20; minutes += 5) server.pass(300);
    }
    for (auto* fighter : {&anna, &boris, &clara}) fighter->leave();
    sleepUntil(server, timeOn(firstDay + day, morning));
    if (days > 0)
      std::cout << "Day " << day << ": " << anna.granted() << ", " << boris.granted() << " and "
                << clara.granted() << " requests granted" << std::endl;
  }
  // The sink writes into the local faults, so it has to go before they do.
  engine::setLogSink({});
  EXPECT_EQ(faults, std::vector<std::string>());
  // Without this the test would also pass if the server refused everything. Clara's requests are
  // left out of the sum.
  EXPECT_GT(anna.granted() + boris.granted(), 20) << "they took part in nothing";
}

}  // namespace
}  // namespace server
