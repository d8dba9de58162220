#pragma once
#include <functional>

#include "server/dice.h"
#include "server/player.h"

// The other players of a game that is played alone. They are ordinary roles without an account and
// without an economy, and do things through act(), so that no rule exists twice. Tests and tours
// have none until they call populate() or say "cheat populate".
namespace server {

constexpr std::int32_t lowestStandInLevel = 5, highestStandInLevel = 60;

// Makes all 240, always the same ones. Nothing happens when they are there already.
void populate(World& world);
void populateBy(World& world, int count);  // only the next so many
bool isPopulated(const World& world);
// By rising id; server 0 stands for all. The first few at home are weak and live by the first base.
std::vector<RoleId> standIns(const World& world, std::int32_t server = homeServer);

// The stand-ins who are meant to form one corps. The first member is the strongest.
struct StandInGroup {
  std::int32_t server = homeServer;
  std::vector<RoleId> members;
};
std::vector<StandInGroup> standInGroups();

// What a stand-in of this level owns of a feature. Name, level, tile, buildings, units, officers
// and carrier are there before.
void furnishes(std::function<void(Player& standIn, Dice& dice)> handler);
// Called once when all of them exist, for what they have in common, such as their corps.
void populates(std::function<void(World& world, Dice& dice)> handler);
// Called after all of those, for what depends on corps and their technologies.
void afterPopulating(std::function<void(World& world)> handler);

// Due for the world when all of them have changed overnight, about a minute after midnight.
constexpr auto standInsReady = "standInsReady";

// Something that stand-ins do around a human every so many seconds, while that player is online;
// the first time within five minutes of the login. "cheat habit NAME" does it now.
void habit(const std::string& name, double seconds, std::function<void(Player& human)> handler);
// The same for what concerns the whole server: it happens once, however many humans are online.
void serverHabit(const std::string& name, double seconds,
                 std::function<void(World& world)> handler);
// How long a stand-in takes to reply: standIn.later(replyDelay(), "corpsApplied", p.id).
double replyDelay();
// How long it leaves to the players what they may want to take themselves.
constexpr double playersFirst = 60;

// A stand-in's score in a race that has run for so many seconds; `race` is any number that tells
// one race from another. The strongest gain about `perDay` in a day, and nobody gains more. Where
// there is only so much to score, it is what a player can reach without spending gold.
std::int64_t pacedScore(const State& standIn, std::int64_t race, double seconds, double perDay);

}  // namespace server
