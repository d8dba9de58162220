#pragma once
#include <array>
#include <functional>
#include <string>
#include <vector>

#include "engine/scroll.h"

// Who meets whom: in tournaments, in their reports and in bets. Names are drawn as they stand.
namespace kite {

struct VersusSide {
  std::string name, text;  // the second line is a server or a corps
  bool isOwn = false;
  std::int32_t seed = 0;                      // shown in a bracket; 0: none
  std::vector<engine::NodeRef> figures = {};  // pills below the names, in a tall picture
  std::int64_t playerId = 0;                  // to show the title; 0 for a corps or a squad
};
enum class Outcome : std::uint8_t { Open, First, Second, None };

// A picture as wide as a window, with the verdict at its ends. `middle` stands below the "VS".
struct Versus {
  std::array<VersusSide, 2> sides;
  Outcome outcome = Outcome::Open;
  float height = 70, width = 612;
  engine::NodeRef middle = {};
};
engine::NodeRef versus(const Versus& versus);

// The tree of a tournament, which scrolls in both directions. Places count from the top left
// corner.
struct BracketMatch {
  engine::Point centre;
  std::vector<VersusSide> sides;  // one: it only shows who waits there
  Outcome outcome = Outcome::Open;
  std::string letter = {};  // at its right edge
  std::string today = {};   // above it, when it is fought today
  std::function<void()> tapped = {};
};
struct BracketTag {
  engine::Point at;
  std::string text;
  bool isLosers = false;
};
struct Bracket {
  engine::Size size;
  float split = 0;  // where the losers' side begins
  std::vector<BracketMatch> matches;
  std::vector<std::pair<int, int>> ways;            // from a match to the next, counted from 0
  std::vector<std::pair<float, std::string>> days;  // the middle of each column
  int today = -1;                                   // among them
  std::vector<BracketTag> tags = {};
  engine::Point cup;
  VersusSide champion = {};
};

// The room below `above`, where the window's title and tabs stand, but at least `least`.
float bracketHeight(float least, float above);

class BracketView final : public engine::Scroll {
 public:
  BracketView();
  void show(const Bracket& bracket);  // a new day scrolls to its matches

 private:
  int _today = -1;
};

}  // namespace kite
