/*
 * Keeps one race per corps and works out what a roll does to it. raceOf() renews the race for the
 * day and fits its pieces to the corps's members; movePiece() then checks the piece and lets a
 * Mover walk it leg by leg, duels included, and returns what the caller has to book. The order of
 * pieces is shared state: place() puts the latest arrival last, and duels and standings read it
 * that way.
 */
#include "server/arena/board_race.h"

#include "kite/rule/arena/board.h"
#include "server/days.h"
#include "server/weighted.h"

namespace server {
namespace {

using namespace kite;

constexpr std::size_t mostRecords = 50, mostLegs = 8;

// On a free grid beyond the first roll. Returns the grid, or 0 if there was none.
std::int32_t layTrap(BoardRace& race, std::int32_t item) {
  std::vector<std::int32_t> free;
  for (std::int32_t grid = 7; grid < finishGrid(); ++grid) {
    const bool isHeld = std::ranges::count(race.pieces, grid, &BoardPiece::grid) > 0;
    if (!isHeld && !fixedItemOf(grid) && !race.traps.contains(grid)) free.push_back(grid);
  }
  if (free.empty()) return 0;
  const auto grid = free[std::size_t(random(0, std::ssize(free) - 1))];
  race.traps[grid] = item;
  return grid;
}

// Serves for one move: it gathers the notice, prize and power change in _move and keeps
// references, so the world, race and die must outlive it.
class Mover {
 public:
  Mover(const World& world, BoardRace& race, RoleId id, const Die& duelDie)
      : _world(world),
        _race(race),
        _id(id),
        _name(roleAt(world, id).jueSeMing),
        _duelDie(duelDie) {}

  BoardMove move(std::int32_t rolled) {
    _move.notice = {_id, _name, std::int32_t(roleAt(_world, _id).touXiang)};
    auto& legs = _move.notice.roundList;
    // An item can send the piece on, backwards too: a roll of 4 from grid 10 onto a setback of 3
    // makes legs to 14 and to 11. mostLegs ends chains that could otherwise run in circles.
    for (auto distance = rolled; distance != 0 && legs.size() < mostLegs;)
      distance = walk(distance);
    // Sprung traps are laid anew only now, so that the same move can't meet them again.
    for (const auto item : _sprung)
      if (const auto grid = layTrap(_race, item))
        legs.back().gridList.push_back(gridInfo(_world, _race, grid));
    // The piece already stands there and is counted, so the third to arrive gets rank 3.
    if (at() == finishGrid())
      _move.finishRank = std::int32_t(std::ranges::count(_race.pieces, at(), &BoardPiece::grid));
    return _move;
  }

 private:
  std::int32_t at() const { return _race.find(_id)->grid; }

  void record(std::int32_t type, std::int64_t first, std::int64_t second = 0) {
    record({0, type, _name, "", first, second});
  }
  void record(BfRecordInfo line) {
    line.recordTime = std::int64_t(_world.now);
    // Newest first, because catchUpStandIns() takes the front record as the latest; beyond
    // mostRecords the oldest goes.
    _race.records.insert(_race.records.begin(), std::move(line));
    if (_race.records.size() > mostRecords) _race.records.pop_back();
  }

  // One leg. Returns how far the item at its end sends the piece on.
  std::int32_t walk(std::int32_t distance) {
    const auto from = at();
    BfRoundInfo leg{.diceNum = std::clamp(from + distance, 0, finishGrid())};
    std::set<std::int32_t> changed{leg.diceNum};
    // Duels are fought on forward legs only. The piece is placed before useItem(), which acts on
    // the grid where it then stands; after a lost duel that is the one before.
    const auto stop = distance > 0 ? duel(leg, changed) : leg.diceNum;
    _race.place(_id, stop);
    changed.insert(stop);
    const auto onward = useItem();

    leg.gridList.push_back(gridInfo(_world, _race, from));
    for (const auto grid : changed) leg.gridList.push_back(gridInfo(_world, _race, grid));
    _move.notice.roundList.push_back(std::move(leg));
    return onward;
  }

  // Against the member who came last to the leg's grid, if there is one. Returns where the mover
  // stops.
  std::int32_t duel(BfRoundInfo& leg, std::set<std::int32_t>& changed) {
    // Runs to the end of the list, so the last match, the latest arrival, is the one challenged.
    // The finish holds any number of pieces without a duel.
    for (const auto& piece : _race.pieces)
      if (piece.grid == leg.diceNum && piece.grid != finishGrid()) leg.bActId = piece.roleId;
    if (leg.bActId == 0) return leg.diceNum;

    const Role& other = roleAt(_world, leg.bActId);
    leg.bActName = other.jueSeMing;
    leg.bIconId = std::int32_t(other.touXiang);
    leg.aResult = _duelDie();
    leg.bResult = _duelDie();
    // A loser stops one grid short and fights nobody there; the other piece stays.
    if (leg.aResult < leg.bResult) {
      record({0, duelRecordType, leg.bActName, _name, 1});
      return leg.diceNum - 1;
    }
    if (leg.aResult > leg.bResult) {
      // A push of 3 from grid 2 ends at 0. The pushed piece neither duels nor uses an item where
      // it lands.
      const auto pushedTo = std::max(leg.diceNum - boardSettings().pushBack, 0);
      _race.place(leg.bActId, pushedTo);
      changed.insert(pushedTo);
      record({0, duelRecordType, _name, leg.bActName, leg.diceNum - pushedTo});
      ++_move.duelsWon;
    }
    return leg.diceNum;
  }

  std::int32_t useItem() {
    auto itemId = fixedItemOf(at());
    // A fixed item takes precedence over a trap on the same grid. A sprung trap is removed here
    // and remembered for move() to lay again.
    if (const auto trap = _race.traps.find(at()); itemId == 0 && trap != _race.traps.end()) {
      _sprung.push_back(itemId = trap->second);
      _race.traps.erase(trap);
    }
    const auto* item = config<DaFuWengItemCfg>().find(itemId);
    if (!item) return 0;
    switch (item->type) {
      case AdvanceItem:
      case SetbackItem:
        record(item->type, item->value);
        return item->type == AdvanceItem ? item->value : -item->value;
      case AirliftItem:
        record(item->type, at(), std::min(at() + item->value, finishGrid()));
        return item->value;
      case PowerGainItem:
      case PowerLossItem:
        record(item->type, item->value);
        // Power items and prizes lead to a return of 0 and end the move, so a move brings at most
        // one of them.
        _move.powerChange = item->type == PowerGainItem ? item->value : -item->value;
        break;
      case RewardItem:
        const auto& prize = pickByWeight(item->prizes, &DaFuWengItemCfg::Prize::weight);
        record(item->type, prize.id, prize.count);
        _move.prize = {prize.id, prize.count};
    }
    return 0;
  }

  const World& _world;
  BoardRace& _race;
  const RoleId _id;
  const std::string _name;
  const Die& _duelDie;
  std::vector<std::int32_t> _sprung;
  BoardMove _move;
};

}  // namespace

const BoardPiece* BoardRace::find(RoleId roleId) const {
  const auto found = std::ranges::find(pieces, roleId, &BoardPiece::roleId);
  return found == pieces.end() ? nullptr : &*found;
}

void BoardRace::place(RoleId roleId, std::int32_t grid) {
  const auto found = std::ranges::find(pieces, roleId, &BoardPiece::roleId);
  if (found == pieces.end()) refuse(Code::Impossible);
  found->grid = grid;
  // Moves this piece to the back and keeps the others in order: A B C becomes B C A when A is
  // placed.
  std::rotate(found, found + 1, pieces.end());
}

std::vector<BoardPiece> BoardRace::standings() const {
  auto sorted = pieces;
  // Stable, so pieces on the same grid keep their order of arrival.
  std::ranges::stable_sort(sorted, std::greater(), &BoardPiece::grid);
  return sorted;
}

BoardRace& raceOf(Player& p) {
  const auto corpsId = p.role.junTuanId;
  if (corpsId == 0) refuse(Code::BoardNeedsCorps);
  auto& race = p.world.all<BoardRace>().put(corpsId);
  // The first use on a new day replaces the whole race, records and pieces included; the pieces
  // are filled in again below.
  if (const auto today = dayOf(p.world); race.day != today) {
    race = {.id = corpsId, .day = today};
    for (const auto& item : config<DaFuWengItemCfg>())
      for (int laid = 0; laid < item.traps; ++laid) layTrap(race, item.id);
  }
  // Whoever has reached the finish keeps that place, so the ranks behind stay as they were given.
  std::erase_if(race.pieces, [&](auto& piece) {
    return piece.grid != finishGrid() && roleAt(p.world, piece.roleId).junTuanId != corpsId;
  });
  for (const auto& [id, role] : p.world.roles)
    if (role.get<Role>().junTuanId == corpsId && !race.find(id)) race.pieces.push_back({id});
  return race;
}

BfGridInfo gridInfo(const World& world, const BoardRace& race, std::int32_t grid) {
  BfGridInfo info{.gid = grid};
  for (const auto& piece : race.pieces)
    if (piece.grid == grid) info.pList.push_back(piece.roleId);
  if (race.traps.contains(grid)) info.trapDt = {race.traps.at(grid), 1};
  if (info.pList.size() == 1) {
    const Role& occupant = roleAt(world, info.pList.front());
    info.bName = occupant.jueSeMing;
    info.iconId = std::int32_t(occupant.touXiang);
  }
  return info;
}

BoardMove movePiece(const World& world, BoardRace& race, RoleId roleId, std::int32_t rolled,
                    const Die& duelDie) {
  const auto piece = std::ranges::find(race.pieces, roleId, &BoardPiece::roleId);
  if (piece == race.pieces.end() || piece->grid == finishGrid()) refuse(Code::AlreadyAtFinish);
  // Counted before the Mover runs, because placing the piece shifts the list and this iterator
  // could then point at another.
  ++piece->rolls;
  piece->steps += rolled;
  return Mover(world, race, roleId, duelDie).move(rolled);
}

}  // namespace server
