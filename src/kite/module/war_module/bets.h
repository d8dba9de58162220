#pragma once
#include "kite/core/item_count.h"
#include "kite/module/war_module/bracket.h"

// Betting on the matches of a tournament with flowers: the list of matches, the sheet of one match,
// and the record of what the player has bet.
namespace kite {

struct BetMatch {
  enum Status : std::uint8_t { Closed, Open, AllPlaced };
  std::string when;
  std::array<VersusSide, 2> sides;
  Status status = Closed;
  std::function<void()> bet;
  Outcome outcome = Outcome::Open;  // where the list of matches tells it
};
engine::NodeRef betMatchRow(const BetMatch& match);

// One of the two ways to bet. The button is dead while none is left.
struct BetOffer {
  std::int64_t flowers = 0;
  std::string left = {};  // how many of them remain
  bool isLeft = true;
  std::int64_t gold = 0;  // 0: free
  std::function<void()> bet;
};
struct BetSheet {
  std::string when;
  std::array<VersusSide, 2> sides;
  std::array<std::int64_t, 2> power{}, flowers{};
  int chosen = 0;  // 1 or 2; 0: nobody yet
  std::function<void(int side)> choose;
  BetOffer free, paid;
};
engine::NodeRef betSheet(const BetSheet& sheet);

struct BetLine {
  std::string when, name, text;
  std::int64_t flowers = 0;
  std::int64_t won = 0;
  Outcome outcome = Outcome::Open;  // First: the bet is won, Second: lost
  bool isClaimed = false;
};
engine::NodeRef betLine(const BetLine& line);
// The window about all bets, with the rule above their lines.
engine::NodeRef betRecord(std::vector<engine::NodeRef> lines, engine::NodeRef foot = nullptr);

}  // namespace kite
