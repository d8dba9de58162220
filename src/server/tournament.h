#pragma once
#include "server/duel.h"

// Matches between sides of several troops, and tournaments of such matches. Everything here can be
// stored: keep a tournament with ofRun<Tournament>(world, event).
namespace server {

// A role, a squad or a corps with its troops.
struct Side {
  std::int64_t id = 0;  // not 0
  std::string name;
  std::vector<Troop> troops;
  std::int32_t server = homeServer;
  std::int32_t wins = 0, losses = 0;  // in a tournament; a bye counts as a win
  std::int64_t score = 0;             // duels won in it

  std::int64_t power() const;
};

namespace Format {
constexpr std::int32_t WinnerStays = 0;  // what is left of the winner meets the next troop
constexpr std::int32_t SlotBySlot = 1;   // first against first, second against second; most wins
}  // namespace Format

struct Bout {
  std::int64_t reportId = 0;
  std::int32_t first = 0, second = 0;  // among the troops of each side
  bool firstWon = false;
};

struct Match {
  std::int32_t id = 0;  // in its tournament, from 1; a bet names it
  std::int32_t round = 0;
  std::int64_t first = 0, second = 0;  // ids of sides; a second of 0 is a bye
  std::int64_t winner = 0;             // 0: not played yet
  std::int32_t firstWins = 0, secondWins = 0;
  std::vector<Bout> bouts;

  std::int64_t loser() const { return winner == 0 ? 0 : winner == first ? second : first; }
};

// A troop without an opponent wins its slot. If both sides win equally often, the greater power
// decides.
Match match(World& world, const Side& first, const Side& second, std::int32_t format,
            DuelTerms terms = {});

namespace Pairing {
constexpr std::int32_t KnockOut = 0;  // a bracket: the best seeds meet last
constexpr std::int32_t TwoLives = 1;  // out after two lost matches; equal losses meet
constexpr std::int32_t ByScore = 2;  // nobody is out; neighbors in the table meet, once if possible
}  // namespace Pairing

struct Tournament {
  std::int32_t pairing = Pairing::KnockOut;
  std::int32_t format = Format::WinnerStays;
  DuelTerms terms;
  std::vector<Side> sides;  // by seed, the best first
  std::vector<Match> matches;
  std::int32_t round = 0;  // the last that was drawn

  // Adds the matches of the next round, so that players can see them and bet. Nothing happens while
  // matches wait to be played, or when one side is left.
  void drawRound();
  void playRound(World& world);                  // draws it first, if that has not been done
  void playMatch(World& world, Match& planned);  // one of `matches`, for results that come in turn
  // For a match that is fought elsewhere, such as on a map: the higher score wins it.
  void decide(std::int32_t matchId, std::int32_t firstScore, std::int32_t secondScore);
  bool isOver() const;

  Side* find(std::int64_t id);  // its troops may be changed between rounds
  const Side* find(std::int64_t id) const;
  bool isIn(const Side& side) const;
  std::vector<Match> matchesOf(std::int32_t round) const;
  std::vector<const Side*> standings() const;  // the best first

 private:
  void book(const Match& played);
};

}  // namespace server
