/*
 * Makes a fixed cast of computer-run players and raises them night by night. Each has a number,
 * added to firstStandInId for its id, from which its server, first level, name and dice follow, so
 * these can be worked out again without being stored. populateBy() creates roles in the order of
 * their numbers and, once the last exists, runs the registered handlers that concern them
 * together. Later, followPlayers() records in the shared Lead how strong the humans are, and
 * growUp() reads it, so it has to come first in a night.
 */
#include <cmath>

#include "kite/config/commander/breakthrough.h"
#include "kite/rule/build/build.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/tile_map.h"
#include "server/answer.h"
#include "server/days.h"
#include "server/login/beginner.h"
#include "server/open_days.h"
#include "server/servers.h"
#include "server/stand_in/belongings.h"
#include "server/stand_ins.h"

namespace server {
namespace {

constexpr int atHome = 120, onOtherServer = 40;
constexpr int population = atHome + (serverCount - 1) * onOtherServer;
constexpr int neighbors = 8;  // weak ones beside the first base; the first of those without a corps
constexpr int withoutCorps = 18;
constexpr std::uint64_t seed = 20;

// Some names are as long as players can make them.
constexpr std::string_view firstNames[] = {
    "Ada",   "Bram",  "Cleo",    "Dario",   "Wilhelm", "Falk",  "Greta",   "Hugo",
    "Ines",  "Joris", "Gwyneth", "Matilda", "Mira",    "Nuno",  "Octavia", "Pavel",
    "Quinn", "Rhea",  "Soren",   "Talia",   "Ulric",   "Vera",  "Wade",    "Xenia",
    "Yuri",  "Zara",  "Amir",    "Bea",     "Cato",    "Dagny", "Emil"};
constexpr std::string_view lastNames[] = {"Reef",  "Gale",  "Flint", "Marsh", "Drake", "Holt",
                                          "Frost", "Tide",  "Stone", "Vane",  "Cove",  "Ash",
                                          "Pike",  "North", "Shore", "Keel",  "Wren"};

struct Makers {
  std::vector<std::function<void(Player&, Dice&)>> ofEach;
  std::vector<std::function<void(World&, Dice&)>> ofAll;
  std::vector<std::function<void(World&)>> last;
};
// A static inside the function exists from the first call on, so features can register while other
// files are still being initialized.
Makers& makers() {
  static Makers all;
  return all;
}

// The first 120 numbers live at home, and each further 40 fill the next server: 120 to 159 get
// homeServer + 1, 160 starts homeServer + 2.
std::int32_t serverAt(int number) {
  return number < atHome ? homeServer : homeServer + 1 + (number - atHome) / onOtherServer;
}

// Each role has dice of its own, so that a new feature changes nothing that the others have rolled.
Dice diceOf(int number, std::uint64_t purpose) {
  // A purpose must stay below 1000, or its dice would match those of another number: number 5 with
  // purpose 2 has seed 5022.
  return Dice(seed + std::uint64_t(number) * 1000 + purpose);
}

// The level at creation, not the present one. Neighbors 0 to 7 get 5, 5, 6, 6, 7, 7, 8, 8.
std::int64_t levelAt(int number) {
  if (number < neighbors) return lowestStandInLevel + number / 2;
  return diceOf(number, 0).between(lowestStandInLevel, highestStandInLevel);
}

// The most that any player has ever reached. The stand-ins measure themselves by `matched`, which
// comes closer to it each night.
struct Lead {
  std::int64_t level = 0;
  Strength reached, matched;
};

// The highest level of stand-ins rises with the weeks, through all breakthroughs, and is never
// below that of a player.
std::int64_t highestLevel(const Lead& lead, std::int64_t days) {
  constexpr std::int64_t levelsAWeek = 2;
  const auto last = MaxLv + std::int64_t(config<RenwuTupoCfg>().size());
  return std::max(lead.level, std::min(highestStandInLevel + levelsAWeek * days / 7, last));
}

// All levels stretch with the highest. Every other neighbor stays close behind the best player, and
// the rest of them remain weak for newcomers.
std::int64_t levelBeside(const Lead& lead, std::int64_t highest, int number) {
  const auto first = levelAt(number);
  // With a best player of level 50, the odd neighbors come to 40.
  if (number < neighbors && number % 2 == 1) return std::max(first, lead.level * 4 / 5);
  // Maps the first range onto lowest to highest, multiplying before the integer division: a first
  // level of 30 with a highest of 71 gives 5 + 25 * 66 / 55 = 35.
  return lowestStandInLevel + (first - lowestStandInLevel) * (highest - lowestStandInLevel) /
                                  (highestStandInLevel - lowestStandInLevel);
}

// What a stand-in has at least: those of the highest levels are a match for the strongest player.
Strength strengthBeside(const Lead& lead, std::int64_t highest, std::int64_t level) {
  // The fourth power makes this fall steeply: 115% of the matched strength at the highest level,
  // but about 7% at half of it.
  const double part = 1.15 * std::pow(double(level) / double(highest), 4);
  return {lead.matched.troop * part, lead.matched.power * part};
}

// The two lists have no common divisor, so no pair comes twice.
std::string nameAt(int number) {
  // With 31 first and 17 last names, pairs repeat only from number 527 on, so the population has
  // to stay below that.
  return std::string(firstNames[std::size_t(number) % std::size(firstNames)]) +
         std::string(lastNames[std::size_t(number) % std::size(lastNames)]);
}

// Draws until a tile passes, so there must be free ones within reach. Its separate dice keep the
// number of tries from shifting other rolls, but the result still depends on which tiles were
// taken before.
std::int64_t freeTile(int number, std::set<std::int64_t>& taken) {
  const auto centre = WorldUtil::numToTile(std::int32_t(beginner.zuoBiao));
  const int reach = number < neighbors ? 4 : number % 3 == 0 ? 20 : WorldUtil::WORLD_MAX_TILE;
  Dice dice = diceOf(number, 1);
  const auto near = [&](int at) {
    return int(
        dice.between(std::max(1, at - reach), std::min(WorldUtil::WORLD_MAX_TILE - 2, at + reach)));
  };
  for (;;) {
    const int x = near(centre.x), y = near(centre.y);
    const auto tile = WorldUtil::tileToNum(x, y);
    if (tileMap().admitsBase(tile) && hasElbowRoom(tile, taken)) return *taken.insert(tile).first;
  }
}

struct Taken {
  std::set<std::string> names;
  std::set<std::int64_t> tiles = {beginner.zuoBiao};
};

void furnish(Player& p, int number, Dice& dice) {
  furnishBasics(p, dice);
  for (const auto& handler : makers().ofEach) {
    Dice own = diceOf(number, 3);
    handler(p, own);
  }
  // Comes last, so that the note includes what the handlers gave.
  noteBelongings(p);
}

void makeStandIn(World& world, int number, Taken& taken) {
  world.addRole(firstStandInId + number);
  Player p(world, firstStandInId + number);
  Dice dice = diceOf(number, 2);
  // Overwrites the whole role, so everything personal has to be set after it, and level, tile and
  // server before furnish().
  p.role = beginner;
  // If the name is in use, a 2 is appended until it is free: AdaReef, AdaReef2, AdaReef22.
  p.role.jueSeMing = nameAt(number);
  while (!taken.names.insert(p.role.jueSeMing).second) p.role.jueSeMing += '2';
  p.role.qianMing = "A stand-in player, run by the local server.";
  p.role.xingBie = dice.between(0, 1);
  p.role.touXiang = dice.between(1, 6);
  p.role.dengJi = levelAt(number);
  p.role.zuoBiao = freeTile(number, taken.tiles);
  p.get<Residence>().server = serverAt(number);
  furnish(p, number, dice);
}

const Feature populating([] {
  command("populate", [](Player& p, const Words&) { populate(p.world); });
});

}  // namespace

// Looking for the last id is enough, because they are made by rising number.
bool isPopulated(const World& world) {
  return world.roles.contains(firstStandInId + population - 1);
}

void populate(World& world) { populateBy(world, population); }

void populateBy(World& world, int count) {
  if (isPopulated(world)) return;
  Taken taken;
  int number = 0;
  for (const auto& [id, role] : world.roles) {
    taken.names.insert(role.get<Role>().jueSeMing);
    taken.tiles.insert(role.get<Role>().zuoBiao);
    number += isStandIn(id);
  }
  for (; number < population && count > 0; --count) makeStandIn(world, number++, taken);
  // A partial call ends here. The call that makes the last one goes on, and later calls return at
  // the top, so the shared handlers run once.
  if (!isPopulated(world)) return;
  world.countPowers();
  for (const auto& make : makers().ofAll) {
    Dice dice(seed);
    make(world, dice);
  }
  for (const auto& make : makers().last) make(world);
}

void followPlayers(World& world, std::int64_t nights) {
  constexpr double leftEachNight = 2.0 / 3;
  auto& lead = world.shared.get<Lead>();
  for (const RoleId id : humansIn(world)) {
    const auto own = strengthOf(look(world, id));
    lead.level = std::max(lead.level, levelOf(roleAt(world, id)));
    // Troop and power are separate maxima and may come from different players.
    lead.reached = {std::max(lead.reached.troop, own.troop),
                    std::max(lead.reached.power, own.power)};
  }
  // A third of the gap closes each night: from 0 towards 900 it goes to 300, then 500. Two nights
  // at once also give 500, and zero nights change nothing.
  const double left = std::pow(leftEachNight, nights);
  for (const auto part : {&Strength::troop, &Strength::power})
    lead.matched.*part = std::lerp(lead.reached.*part, lead.matched.*part, left);
}

void growUp(Player& standIn) {
  const auto days = openDays(standIn.world) - 1;
  const auto& lead = standIn.world.read<Lead>();
  const auto highest = highestLevel(lead, days);
  const int number = int(standIn.id - firstStandInId);
  // Levels only rise; a lower target leaves the role as it is.
  if (const auto level = levelBeside(lead, highest, number); level > levelOf(standIn.role)) {
    // Levels beyond MaxLv go into the second field: MaxLv + 3 is stored as MaxLv and 3.
    standIn.role.dengJi = std::min<std::int64_t>(level, MaxLv);
    standIn.role.SilingDengJi = level - standIn.role.dengJi;
    Dice dice = diceOf(number, 4);
    furnish(standIn, number, dice);
  }
  // The division keeps the same dice for seven days, so the form changes weekly although rearm()
  // runs on each call, after any rise in level.
  Dice ofWeek(std::uint64_t(standIn.id) * 31 + std::uint64_t(days / 7));
  rearm(standIn, strengthBeside(lead, highest, levelOf(standIn.role)), ofWeek);
}

// Empty until the whole population exists.
std::vector<RoleId> standIns(const World& world, std::int32_t server) {
  std::vector<RoleId> ids;
  for (int number = 0; number < population && isPopulated(world); ++number)
    if (server == 0 || serverAt(number) == server) ids.push_back(firstStandInId + number);
  return ids;
}

std::vector<StandInGroup> standInGroups() {
  // The sizes must add up, since a group takes its server from its first member: 18 + 4 * 12 + 18
  // * 3 = 120 ends exactly with the home server, and four groups of 10 fill each other one.
  constexpr struct {
    int count, size;
  } kinds[] = {{4, 12}, {18, 3}, {4 * (serverCount - 1), 10}};
  std::vector<StandInGroup> groups;
  int number = withoutCorps;
  for (const auto [count, size] : kinds) {
    for (int made = 0; made < count; ++made) {
      auto& group = groups.emplace_back(StandInGroup{serverAt(number)});
      while (std::ssize(group.members) < size) group.members.push_back(firstStandInId + number++);
      // Sorts by the level at creation, so the order stays the same as they grow; equal levels
      // keep the lower id first.
      std::ranges::stable_sort(group.members, std::greater(),
                               [](RoleId id) { return levelAt(int(id - firstStandInId)); });
    }
  }
  return groups;
}

void furnishes(std::function<void(Player&, Dice&)> handler) {
  makers().ofEach.push_back(std::move(handler));
}

void populates(std::function<void(World&, Dice&)> handler) {
  makers().ofAll.push_back(std::move(handler));
}

void afterPopulating(std::function<void(World&)> handler) {
  makers().last.push_back(std::move(handler));
}

// The dice depend only on role and race, so zeal stays fixed during a race and the score never
// falls as time passes.
std::int64_t pacedScore(const State& standIn, std::int64_t race, double seconds, double perDay) {
  Dice dice(std::uint64_t(standIn.roleId) * 31 + std::uint64_t(race) * 1000003);
  const double zeal = double(dice.between(40, 100)) / 100;
  // All of them grow, and each keeps its place among the others.
  const double strength =
      double(levelAt(int(standIn.roleId - firstStandInId))) / highestStandInLevel;
  // A first level of 30 with zeal 0.8 and 1000 per day gives 1000 * 0.8 * 0.5 * 0.5 = 200 after
  // half a day; before the start it is 0.
  return std::int64_t(perDay * zeal * strength * std::max(0.0, seconds) / secondsOfDay);
}

}  // namespace server
