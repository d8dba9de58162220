/*
 * Pairs sides into rounds, fights their matches duel by duel and keeps the table. drawRound adds
 * matches with a winner of 0; playMatch settles one by fighting, decide by scores from elsewhere.
 * Both end in book, which adds wins, losses and scores to the sides, and the next draw pairs by
 * these or by the last winners. An id of 0 stands for the absent opponent of a bye throughout.
 */
#include "server/tournament.h"

#include <bit>

namespace server {
namespace {

using Ids = std::vector<std::int64_t>;  // each two meet; 0 stands for nobody

// The caller fills in the troop indexes of the bout. The duel is handed back because winnerStays
// goes on with the troops as the fight left them.
Duel fightBout(World& world, Match& match, Bout bout, const Troop& first, const Troop& second,
               DuelTerms terms) {
  Duel fought = duel(world, first, second, terms);
  bout.reportId = fought.reportId;
  bout.firstWon = fought.attackerWon();
  ++(bout.firstWon ? match.firstWins : match.secondWins);
  match.bouts.push_back(bout);
  return fought;
}

// Works on copies of the troops: losses carry over from bout to bout, but not into the sides.
bool winnerStays(World& world, Match& match, std::vector<Troop> first, std::vector<Troop> second,
                 DuelTerms terms) {
  std::size_t left = 0, right = 0;
  while (left < first.size() && right < second.size()) {
    const Duel fought = fightBout(world, match, {0, std::int32_t(left), std::int32_t(right)},
                                  first[left], second[right], terms);
    first[left] = fought.attacker;
    second[right] = fought.defender;
    ++(fought.attackerWon() ? right : left);
  }
  // For a bye the second side is empty, so the loop never runs and the first wins, even without
  // troops of its own.
  return right == second.size();
}

bool slotBySlot(World& world, Match& match, const Side& first, const Side& second,
                DuelTerms terms) {
  const auto slots = std::min(first.troops.size(), second.troops.size());
  for (std::size_t slot = 0; slot < slots; ++slot)
    fightBout(world, match, {0, std::int32_t(slot), std::int32_t(slot)}, first.troops[slot],
              second.troops[slot], terms);
  // With 3 troops against 5, three slots are fought and the second side gets 2 wins without a
  // duel.
  match.firstWins += std::int32_t(first.troops.size() - slots);
  match.secondWins += std::int32_t(second.troops.size() - slots);
  // Compares wins, then the power from before the fights. A tie in both goes to the first side.
  return std::pair(match.firstWins, first.power()) >= std::pair(match.secondWins, second.power());
}

// Seeds 1, 8, 4, 5, 2, 7, 3, 6 for eight. Missing seeds leave their opponents a bye.
Ids firstBracket(const std::vector<Side>& sides) {
  std::vector<std::size_t> seeds = {0};
  // Each pass sets seed s beside 2n - 1 - s: {0}, {0, 1}, {0, 3, 1, 2}. Five sides take 8 places,
  // where seeds 5 to 7 become 0. Fewer than half of the places are empty, so the first of a pair
  // is always a real side, on which book relies.
  while (seeds.size() < std::bit_ceil(sides.size())) {
    std::vector<std::size_t> doubled;
    for (const auto seed : seeds)
      doubled.insert(doubled.end(), {seed, 2 * seeds.size() - 1 - seed});
    seeds = std::move(doubled);
  }
  Ids ids;
  for (const auto seed : seeds) ids.push_back(seed < sides.size() ? sides[seed].id : 0);
  return ids;
}

// The unbeaten play among themselves, and so do those who have lost once, until one of each is
// left. In each group the best seed meets the worst, or has the bye.
Ids byLosses(const std::vector<Side>& sides) {
  Ids groups[2], ids;
  for (const Side& side : sides)
    if (side.losses < 2) groups[side.losses].push_back(side.id);
  // The last two meet although their losses differ. If the unbeaten side loses, both have one loss
  // and the next round pairs them again.
  if (groups[0].size() == 1 && groups[1].size() == 1) return {groups[0][0], groups[1][0]};
  for (Ids& group : groups) {
    // Five ids a to e give a-0, b-e and c-d.
    if (group.size() % 2 == 1) group.push_back(0);
    for (std::size_t i = 0; i < group.size() / 2; ++i)
      ids.insert(ids.end(), {group[i], group[group.size() - 1 - i]});
  }
  return ids;
}

// The order of the two doesn't matter. With 0 as the other, it tells whether a side has had a bye.
bool haveMet(const Tournament& tournament, std::int64_t one, std::int64_t other) {
  return std::ranges::any_of(tournament.matches, [&](const Match& match) {
    return std::minmax(match.first, match.second) == std::minmax(one, other);
  });
}

// From the top of the table each side meets the nearest one that it has not met yet. Of an odd
// number the last side that has had no bye gets one.
Ids byStandings(const Tournament& tournament) {
  std::vector<const Side*> waiting = tournament.standings();
  Ids ids, bye;
  if (waiting.size() % 2 == 1) {
    auto last = std::find_if(waiting.rbegin(), waiting.rend(),
                             [&](const Side* side) { return !haveMet(tournament, side->id, 0); });
    if (last == waiting.rend()) last = waiting.rbegin();
    bye = {(*last)->id, 0};
    // The base of a reverse iterator points one past its element, hence the step back.
    waiting.erase(std::prev(last.base()));
  }
  while (!waiting.empty()) {
    const Side& side = *waiting.front();
    waiting.erase(waiting.begin());
    auto other = std::ranges::find_if(
        waiting, [&](const Side* next) { return !haveMet(tournament, side.id, next->id); });
    // A side that has met all who still wait plays the next of them again.
    if (other == waiting.end()) other = waiting.begin();
    ids.insert(ids.end(), {side.id, (*other)->id});
    waiting.erase(other);
  }
  ids.insert(ids.end(), bye.begin(), bye.end());
  return ids;
}

}  // namespace

std::int64_t Side::power() const {
  std::int64_t sum = 0;
  for (const Troop& troop : troops) sum += troop.power();
  return sum;
}

Match match(World& world, const Side& first, const Side& second, std::int32_t format,
            DuelTerms terms) {
  Match result{.first = first.id, .second = second.id};
  const bool firstWon = format == Format::WinnerStays
                            ? winnerStays(world, result, first.troops, second.troops, terms)
                            : slotBySlot(world, result, first, second, terms);
  result.winner = firstWon ? first.id : second.id;
  return result;
}

const Side* Tournament::find(std::int64_t id) const {
  const auto found = std::ranges::find(sides, id, &Side::id);
  return found == sides.end() ? nullptr : &*found;
}

Side* Tournament::find(std::int64_t id) { return const_cast<Side*>(std::as_const(*this).find(id)); }

// With ByScore this holds for each side, so isOver stays false while there are two or more, and
// the caller has to settle the number of rounds.
bool Tournament::isIn(const Side& side) const {
  return pairing == Pairing::ByScore || side.losses < (pairing == Pairing::TwoLives ? 2 : 1);
}

bool Tournament::isOver() const {
  return std::ranges::count_if(sides, [this](const Side& side) { return isIn(side); }) <= 1;
}

std::vector<Match> Tournament::matchesOf(std::int32_t wanted) const {
  std::vector<Match> found;
  for (const Match& match : matches)
    if (match.round == wanted) found.push_back(match);
  return found;
}

// The pointers lead into `sides` and are void once that vector grows or is reordered. Equal sides
// keep their seed order.
std::vector<const Side*> Tournament::standings() const {
  std::vector<const Side*> order;
  for (const Side& side : sides) order.push_back(&side);
  // Sides that are out have played one match in each round that they lasted.
  std::ranges::stable_sort(order, std::greater(), [this](const Side* side) {
    return std::tuple(isIn(*side), side->wins, -side->losses, side->score);
  });
  return order;
}

void Tournament::drawRound() {
  if (isOver() || std::ranges::count(matches, 0, &Match::winner) > 0) return;
  Ids ids;
  if (pairing == Pairing::ByScore) {
    ids = byStandings(*this);
  } else if (pairing == Pairing::TwoLives) {
    ids = byLosses(sides);
  } else if (round == 0) {
    ids = firstBracket(sides);
  } else {
    // Winners stay in bracket order: those of matches 1 and 2 meet, then those of 3 and 4.
    for (const Match& last : matchesOf(round)) ids.push_back(last.winner);
  }
  ++round;
  for (std::size_t i = 0; i + 1 < ids.size(); i += 2)
    matches.push_back({std::int32_t(matches.size()) + 1, round, ids[i], ids[i + 1]});
}

void Tournament::playRound(World& world) {
  // Must come before the loop, as adding matches can move those that `planned` refers to.
  drawRound();
  for (Match& planned : matches)
    if (planned.winner == 0) playMatch(world, planned);
}

void Tournament::playMatch(World& world, Match& planned) {
  const Side &first = *find(planned.first), *second = find(planned.second);
  // A bye is a match against an empty side with id 0. The result is a new Match without id and
  // round, so both are copied over before it replaces the planned one.
  Match played = match(world, first, second ? *second : Side{}, format, terms);
  played.id = planned.id;
  played.round = planned.round;
  planned = std::move(played);
  book(planned);
}

// An unknown match or one with a winner is left alone, so no result is booked twice here. Equal
// scores go to the first side.
void Tournament::decide(std::int32_t matchId, std::int32_t firstScore, std::int32_t secondScore) {
  const auto decided = std::ranges::find(matches, matchId, &Match::id);
  if (decided == matches.end() || decided->winner != 0) return;
  decided->firstWins = firstScore;
  decided->secondWins = secondScore;
  decided->winner = firstScore >= secondScore ? decided->first : decided->second;
  book(*decided);
}

// Adds to running totals, so it must run once for a match, after its winner is set. For a bye find
// gives nullptr for the id 0, and nobody takes the loss.
void Tournament::book(const Match& played) {
  find(played.first)->score += played.firstWins;
  if (Side* second = find(played.second)) second->score += played.secondWins;
  ++find(played.winner)->wins;
  if (Side* loser = find(played.loser())) ++loser->losses;
}

}  // namespace server
