/*
 * Ranking boards drawn from a RankView: a podium if wanted, the headings, a list of rows, and a
 * bar with the player's own rank at the foot. RankBoard keeps the view it was last shown, and its
 * list asks rowAt for rows, which fetches each line from that view by position. RankPage puts a
 * board on a page and asks for a new view at every refresh. The marks, rank texts and reward bands
 * at the end also serve other windows.
 */
#include "kite/module/rank_board.h"

#include "kite/kit/parts/people.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/player_card.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/role/ids.h"
#include "look/podium.h"

namespace kite {

using namespace engine;

namespace {

constexpr float markWidth = 64;

NodeRef oneLine(std::string text, TextStyle style, TextAlign align = TextAlign::Left) {
  style.lines = 1;
  style.align = align;
  return make<Label>(std::move(text), std::move(style));
}

NodeRef cell(NodeRef content, float width) {
  return column({.across = Align::Fill, .width = width}, {std::move(content)});
}

// The last column ends at the right edge; the others are centered.
TextAlign alignOf(const RankView& view, std::size_t column) {
  return column + 1 == view.columns.size() ? TextAlign::Right : TextAlign::Centre;
}

bool isOwn(const RankLine& line) {
  // An id of 0 stands for no player and must not match. Lines that aren't a player's own id can
  // still be marked through `isOwn`.
  return line.isOwn || (line.playerId != 0 && line.playerId == the<RoleManager>().getRoleId());
}

NodeRef tappable(NodeRef node, const RankLine& line) {
  // A line's own action goes before the player's card. With neither, the node doesn't react to
  // taps.
  if (line.tapped)
    onTap(*node, line.tapped);
  else if (isPlayerId(line.playerId))
    onTap(*node, [id = line.playerId] { lookAtPlayer(id); });
  return node;
}

// Fills the width that it is given, unless the player's honors stand with it.
NodeRef nameOf(const RankLine& line, TextStyle style, NodeRef plain, Align across, float widest) {
  style.lines = 1;
  auto place = column({.across = Align::Fill}, {std::move(plain)});
  // The plain name stands until honors are there, and is then replaced. The id, name and style are
  // copied, because the line may be a local of the caller, as in podiumPlace.
  whenHonored(*place, line.playerId,
              [=, &place = *place, id = line.playerId, name = line.name](auto&) {
                place.removeChildren();
                place.add(row({.along = across}, {honoredName(id, name, style, widest)}));
              });
  return place;
}

// The mark's width, the column widths and the gap of 12 must be the same here as in rankRow, or
// the headings no longer stand above their values.
NodeRef headings(const RankView& view) {
  const TextStyle style = look::bodyText(17, COLOR_7);
  Nodes parts{cell(oneLine(getLang("team_1004"), style, TextAlign::Centre), markWidth),
              grow(oneLine(getLang(view.nameTitle), style))};
  for (std::size_t at = 0; at < view.columns.size(); ++at) {
    const auto& [title, width] = view.columns[at];
    parts.push_back(cell(oneLine(getLang(title), style, alignOf(view, at)), width));
  }
  return stack({.across = Align::Fill, .height = 38},
               {grow(make<Fill>(Size{}, look::palette::navy7)),
                row({.gap = 12, .padding = {26, 0, 30, 0}}, std::move(parts))});
}

NodeRef rankRow(const RankView& view, const RankLine& line) {
  const bool own = isOwn(line);
  NodeRef below;
  if (!line.below.empty()) below = oneLine(line.below, look::quietText(16));
  auto nameStyle = look::bodyText(21, own ? COLOR_5 : line.isLink ? COLOR_6 : COLOR_1);
  nameStyle.underline = line.isLink;
  constexpr float gap = 12;
  // What the name may take once the other parts have their share. With a view 612 wide and columns
  // of 100 and 120, that is 612 - 52 - 64 - 12 = 484, less 112 and 132, which leaves 240. The
  // honored name gets the same limit.
  float room = view.width - 52 - markWidth - gap;
  for (const auto& column : view.columns) room -= column.width + gap;
  nameStyle = look::fitted(line.name, nameStyle, room);
  Nodes parts{
      stack({.width = markWidth}, {rankMark(line.rank, own)}),
      grow(column(
          {.gap = 2, .across = Align::Fill},
          {nameOf(line, nameStyle, oneLine(line.name, nameStyle), Align::Start, room), below}))};
  for (std::size_t at = 0; at < view.columns.size(); ++at) {
    const float width = view.columns[at].width;
    // A line may have fewer cells than there are columns. Its last cell is the score and stands
    // out, the first free column takes what `last` makes, and later ones stay empty but keep their
    // width. With three columns and two cells, the second cell is the score and the third column
    // gets `last`. Cells beyond the columns are not shown.
    if (at < line.cells.size()) {
      const bool isScore = at + 1 == line.cells.size();
      const auto style =
          look::fitted(line.cells[at],
                       isScore ? look::bodyText(21, COLOR_5) : look::bodyText(19, COLOR_7), width);
      parts.push_back(cell(oneLine(line.cells[at], style, alignOf(view, at)), width));
    } else {
      const bool isNext = at == line.cells.size() && line.last;
      parts.push_back(row({.along = Align::End, .width = width}, {isNext ? line.last() : nullptr}));
    }
  }
  using look::picture::RowKind;
  return tappable(
      look::listRow(std::move(parts), own ? RowKind::New : RowKind::Normal, view.rowHeight), line);
}

NodeRef podiumPlace(const RankView& view, int at) {
  constexpr float width = 176;
  // `at` counts from 0. A missing line leaves a space, so that the others keep their places on the
  // picture.
  if (at >= view.lines.count) return space();
  const RankLine line = view.lines.at(at);
  const auto text = [&](const std::string& words, TextStyle style) {
    return make<Label>(words, look::fitted(words, std::move(style), width));
  };
  const auto nameStyle = at == 0 ? look::titleText(26) : look::outlinedText(21);
  Nodes parts{nameOf(line, nameStyle, row({text(line.name, nameStyle)}), Align::Middle, width)};
  // The last cell is shown below in any case, so the first one is added only if it is a different
  // cell.
  if (line.cells.size() > 1 && !view.columns.empty()) {
    const auto& first = line.cells.front();
    const bool isLevel = view.columns.front().title == "rank_lv";
    parts.push_back(text(isLevel ? getLang("people_level", first) : first, look::bodyText(15)));
  }
  if (!line.cells.empty())
    parts.push_back(text(line.cells.back(), look::outlinedText(20, look::palette::brass1)));
  return grow(tappable(column({.height = look::ranks::podiumTextHeight}, std::move(parts)), line));
}

NodeRef podium(const RankView& view) {
  // The winner stands in the middle, the second to his left and the third to his right.
  auto places = row({.padding = {6, 0, 6, 10}},
                    {podiumPlace(view, 1), podiumPlace(view, 0), podiumPlace(view, 2)});
  return stack({make<Sprite>(look::ranks::podium()),
                grow(column({.along = Align::End, .across = Align::Fill}, {places}))});
}

// Needs `view.own` to be set; show() checks that before the call.
NodeRef ownBar(const RankView& view) {
  const RankLine& own = *view.own;
  // A cap of 0 means no limit. With a cap of 100, rank 150 isn't listed: the mark shows "-", while
  // the text beside it says "100+".
  const bool isListed = own.rank > 0 && (view.cap == 0 || own.rank <= view.cap);
  NodeRef score, below;
  if (!view.ownScore.empty()) {
    score = oneLine(view.ownScore, look::outlinedText(22));
  } else if (!own.cells.empty() && own.cells.size() <= view.columns.size()) {
    const auto title = getLang(view.columns[own.cells.size() - 1].title);
    score = oneLine(title + " " + own.cells.back(), look::outlinedText(22));
  }
  if (!own.below.empty()) below = oneLine(own.below, look::outlinedText(16));
  constexpr float height = 80;
  auto words = column({.gap = below ? -2.f : 2.f, .across = Align::Fill},
                      {oneLine(getLang(view.ownRank, rankText(own.rank, view.cap)),
                               look::outlinedText(17, COLOR_5)),
                       score, below});
  auto ground = make<look::Plate>(look::ranks::ownRow({612, height}), Size{});
  auto bar = row({.gap = 12, .padding = {14, 0}, .height = height},
                 {stack({.width = markWidth}, {rankMark(isListed ? own.rank : 0, true)}),
                  grow(words), view.action});
  return look::bottomBar({grow(stack({.across = Align::Fill}, {grow(ground), bar}))});
}

NodeRef nobody(const std::string& text) {
  constexpr float widest = 560;
  auto laurels = brassIcon("laurels", 120);
  laurels->setOpacity(110);
  auto whole = column({.gap = 16}, {laurels, make<Label>(getLang(text), look::quietText(20))});
  whole->giveSize(whole->wantedSize(widest));
  return whole;
}

class RankPage final : public BasePage {
 public:
  RankPage(std::function<RankView()> view, std::function<NodeRef()> header)
      : _view(std::move(view)), _header(std::move(header)) {}

 private:
  NodeRef initUI() override { return grow(column({.across = Align::Fill}, {_top, grow(_board)})); }
  void doRefresh() override {
    _top->removeChildren();
    // The header may be left out, and its function may also return nothing.
    if (auto header = _header ? _header() : nullptr) _top->add(std::move(header));
    _board->show(_view());
  }

  const std::function<RankView()> _view;
  const std::function<NodeRef()> _header;
  const BoxRef _top = column({.across = Align::Fill}, {});
  const Ref<RankBoard> _board = make<RankBoard>();
};

}  // namespace

// The list's items are chars without meaning. Only their number counts, since rowAt finds the line
// by position.
RankBoard::RankBoard()
    : Box(Flow::Column, {.across = Align::Fill}, {}),
      _top(column({.across = Align::Fill}, {})),
      _foot(column({.across = Align::Fill}, {})),
      _list(make<List<char>>(ListStyle{.gap = 8, .padding = {14, 8}},
                             [this](char, int at) { return rowAt(at); })) {
  _list->setBar(make<Fill>(Size{4, 0}, look::palette::brass4));
  add(_top);
  add(grow(_list));
  add(_foot);
}

void RankBoard::show(RankView view, Rows::From from) {
  _view = std::move(view);
  // Both the view and this count must be set before the list is shown, because rowAt uses them.
  // With only two lines both stand on the podium and the list is empty.
  _onPodium = _view.podium ? std::min(_view.lines.count, 3) : 0;
  _top->removeChildren();
  if (_view.podium) _top->add(podium(_view));
  _top->add(headings(_view));
  _foot->removeChildren();
  if (_view.own) _foot->add(ownBar(_view));
  // An empty list below a filled podium isn't an empty board, so a blank node takes the place of
  // the text.
  _list->setPlaceholder(_onPodium > 0 ? make<Node>() : nobody(_view.none));
  // One more entry is added for the row that loads more. With 50 lines, 3 of them on the podium,
  // that makes 48.
  _list->show(std::vector<char>(std::size_t(_view.lines.count - _onPodium) + bool(_view.more)),
              from);
}

NodeRef RankBoard::rowAt(int at) const {
  at += _onPodium;
  return at < _view.lines.count ? rankRow(_view, _view.lines.at(at))
                                : moreRow(_view.more, _view.rowHeight);
}

std::function<std::unique_ptr<BasePage>()> rankPage(std::function<RankView()> view,
                                                    std::function<NodeRef()> header) {
  // The functions are copied into the maker, so it can be called again for another page.
  return [=] { return std::make_unique<RankPage>(view, header); };
}

std::string groupedNumber(std::int64_t number) { return grouped(number); }

// With a cap of 100, rank 100 gives "100" and rank 101 gives "100+". Zero and below count as
// unranked, whatever the cap.
std::string rankText(std::int64_t rank, int cap) {
  if (rank <= 0) return getLang("rank_unranked");
  return cap > 0 && rank > cap ? std::to_string(cap) + "+" : std::to_string(rank);
}

NodeRef rankMark(std::int32_t rank, bool isOwn) {
  // The first three get medals. Any rank below 1 falls through to the plate with "-".
  if (rank >= 1 && rank <= 3) return make<Sprite>(look::ranks::medal(rank, 52));
  const std::string text = rank > 0 ? std::to_string(rank) : "-";
  const TextStyle style = isOwn ? look::brassText(22) : look::bodyText(22);
  return stack({make<Sprite>(look::ranks::numberPlate(isOwn)),
                make<Label>(text, look::fitted(text, style, 46))});
}

std::string bandText(RankBand band) {
  // The open band is asked about first, as its text names only where it begins.
  if (band.isOpen()) return getLang("rank_bandOpen", band.first);
  return band.isSingle() ? getLang("rank_bandOne", band.first)
                         : getLang("rank_band", band.first, band.last);
}

NodeRef bandRow(BandRow band) {
  // Only a band of a single rank can have a medal: rank 2 alone gets one, ranks 1 to 3 together
  // get laurels.
  const bool hasMedal = band.band.isSingle() && band.band.first <= 3;
  NodeRef mark =
      hasMedal ? make<Sprite>(look::ranks::medal(band.band.first, 68)) : brassIcon("laurels", 56);
  auto title =
      row({.gap = 12, .along = Align::Start},
          {make<Label>(band.title.empty() ? bandText(band.band) : band.title,
                       look::bodyText(look::type::rowTitle, COLOR_5)),
           band.holder.empty() ? nullptr
                               : honoredName(band.holderId, band.holder, look::bodyText(18), 260)});
  // With rewards for a chief there are two lines, each with a label 96 wide in front, so a strip
  // has 3 columns instead of 5. A strip with names has 4 in either case.
  const bool isSplit = !band.chiefRewards.empty();
  const Strip strip = band.names ? Strip{.side = 68, .gap = 44, .columns = 4, .names = true}
                                 : Strip{.side = 68, .gap = 8, .columns = isSplit ? 3 : 5};
  const auto line = [&](const char* whose, const std::vector<ItemCount>& items) {
    return row({.along = Align::Start},
               {isSplit ? stack({.width = 96}, {make<Label>(getLang(whose), look::bodyText(18))})
                        : nullptr,
                rewards(items, strip)});
  };
  auto middle = column({.gap = 6, .padding = {0, 10}, .across = Align::Fill},
                       {title, isSplit ? line("team_1261", band.chiefRewards) : nullptr,
                        line("team_1349", band.rewards)});
  using look::picture::RowKind;
  // The band that holds the player's own rank stands out, as his own row does in a ranking.
  return look::listRow({stack({.width = 76}, {mark}), grow(middle), std::move(band.right)},
                       band.band.holds(band.ownRank) ? RowKind::New : RowKind::Normal, 0);
}

}  // namespace kite
