#pragma once
#include "server/activity/run.h"

namespace server {

// The standings now, or the final ones once play is over. Its ids are those of roles or of corps.
Board standingsOf(const World& world, std::int32_t actId);
// Notes who belongs to which corps when an event is decided, so that joining the winner afterwards
// earns nothing. Races do this by themselves once play is over.
void freezeSeats(World& world, EventId event);
// The corps of a player; once the seats are frozen, the one of that moment.
std::int64_t corpsInRace(const World& world, EventId event, RoleId id);
// Ranks the corps by what players have scored as their members. That stays with the corps when they
// leave. An event without a Ranks part says how players score in it:
//
//   scoresForCorps(event, damageBoard);
Board corpsRanks(const World& world, EventId event, std::int64_t least = 1);
// Of corps with the same score, the one with more power leads.
Board boardOfCorps(const World& world, std::vector<Ranked> corps, std::int64_t least = 1);
void scoresForCorps(EventId event, std::function<Board(const World& world)> players);
// For deeds that are counted later than they were done: they score for the corps of that time,
// whichever the player is in by now.
void scoreFor(Player& p, std::int64_t corpsId, const std::function<void()>& score);
// Whether the player has a final rank, or has scored for a corps, by what was done during the event
// and not by what players have, such as power.
bool hasScored(const World& world, EventId event, RoleId id);
// Whether the player has a share in the prize of the corps. Those who joined it during the event
// have one only if they have scored for it since, unless corps are ranked by what they are, such as
// their power.
bool sharesInCorpsPrize(const World& world, EventId event, RoleId id);
// The id under which the player stands there; 0 for a player without a corps in a race of corps.
// Once play is over, it is the corps to which the player belonged at that moment.
std::int64_t rankedIdOf(const Run& run, const Ranks& ranks);
// The present scores of one ranking of a running activity.
Board boardFor(const World& world, std::int32_t actId, const Ranks& ranks);
// What a stand-in has scored in this run of an activity. The next run has other winners.
std::int64_t pacedScore(const World& world, const State& standIn, const kite::ActIconInfo& icon,
                        double perDay);
// Names and levels for the entries of a board.
kite::RankData rankRowOf(const World& world, const Ranked& entry, bool isOfCorps);
// The first entries of a board, and the player's own.
void fillRanking(Run& run, const Ranks& ranks, const Board& all, kite::ActTopRankRsp& answer);

// Remembers when the player reached the present score, since the first of two with the same one
// leads. What there is at the first reading counts from the beginning of the run. A Ranks part does
// this by itself.
void noteScore(Run& run, const Ranks& ranks);
void readRanks(Run& run, const Ranks& ranks);
void claimRankReward(Run& run, const Ranks& ranks);
// Pays by mail, which is filled with the rank, once play is over. In a race of corps every member
// gets the reward of the corps's rank.
void mailRankRewards(World& world, std::int32_t actId, std::int32_t mail);

}  // namespace server
