#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/list.h"
#include "kite/config/rank_band.h"
#include "kite/core/item_count.h"
#include "kite/kit/screen/base_page.h"

// Rankings and their rewards. Names and cells are drawn as they stand, never as markup.
//
//   Tab{"rank_title", rankPage([] {
//     return RankView{
//         .columns = {{"rank_lv", 90}, {"rank_score"}},
//         .lines = rankLines(the<RaceManager>().rows(), [](const RankData& row) {
//           return RankLine{.rank = row.rank, .name = row.name, .playerId = row.id,
//                           .cells = {std::to_string(row.level), groupedNumber(row.value)}};
//         })};
//   })}
namespace kite {

struct RankLine {
  std::int32_t rank = 0;  // 0: not ranked
  std::string name = {};
  // A player's line shows title and name frame and opens the player card; one's own is highlighted.
  std::int64_t playerId = 0;
  std::vector<std::string> cells = {};  // one for each column
  std::string below = {};  // under the name, or the player's score; a row then needs a height of 72
  bool isOwn = false;      // for corps and squads, which have no player id
  bool isLink = false;     // its name is a red link, for a tap that leads elsewhere
  std::function<void()> tapped = {};  // instead of the player card
  // A button or rewards. It fills the column after the last cell.
  std::function<engine::NodeRef()> last = {};
};

// Lines are made only when they come into view.
struct RankLines {
  int count = 0;
  std::function<RankLine(int at)> at = {};
};
template <class Row, class ToLine>
RankLines rankLines(std::vector<Row> rows, ToLine toLine) {
  const auto kept = std::make_shared<const std::vector<Row>>(std::move(rows));
  return {int(kept->size()), [kept, toLine](int at) { return toLine((*kept)[std::size_t(at)]); }};
}

struct RankColumn {
  std::string title;  // a text or its key
  float width = 140;
};

struct RankView {
  std::string nameTitle = "rank_name";
  std::vector<RankColumn> columns = {};  // after rank and name; the last one is the score
  RankLines lines = {};
  std::function<void()> more = {};  // given while there is another page: asks for it
  // The bar below the list: the player's rank, and the last cell as the score.
  std::optional<RankLine> own = {};
  std::string ownRank = "rank_my_rank";  // text key, for a corps or a squad another one
  std::string ownScore = {};             // instead of that cell and its title
  int cap = 0;                           // a rank of the player beyond it reads "10+"
  engine::NodeRef action = {};           // at the right end of that bar: a claim button
  bool podium = false;  // the first three stand above the list; for a full screen only
  float rowHeight = 58;
  float width = 640;               // of the list; long names are written smaller
  std::string none = "rank_none";  // what an empty list says
};

// Fills the room that it is given: grow(board). show() keeps the place it is scrolled to.
class RankBoard final : public engine::Box {
 public:
  RankBoard();
  void show(RankView view, engine::Rows::From from = engine::Rows::From::Here);

 private:
  engine::NodeRef rowAt(int at) const;

  RankView _view;
  int _onPodium = 0;
  const engine::BoxRef _top, _foot;
  const engine::Ref<engine::List<char>> _list;
};

// For a tab. Both functions are asked at each refresh.
std::function<std::unique_ptr<BasePage>()> rankPage(std::function<RankView()> view,
                                                    std::function<engine::NodeRef()> header = {});

std::string groupedNumber(std::int64_t number);                   // "4,984,560"
std::string rankText(std::int64_t rank, int cap = 0);             // "7", "10+", "Unranked"
engine::NodeRef rankMark(std::int32_t rank, bool isOwn = false);  // a medal, or the number
std::string bandText(RankBand band);                              // "Rank 1", "Ranks 4-10"

// The reward of a band of ranks.
struct BandRow {
  RankBand band;
  std::vector<ItemCount> rewards;
  std::string holder = {};    // who stands there now
  std::int64_t holderId = 0;  // for a player, to show title and name frame
  std::int64_t ownRank = 0;   // the band that holds it is highlighted
  std::string title = {};     // absent: bandText
  engine::NodeRef right = {};
  bool names = false;                        // below the icons
  std::vector<ItemCount> chiefRewards = {};  // with these, `rewards` are for a corps's members
};
engine::NodeRef bandRow(BandRow band);

}  // namespace kite
