/*
 * Draws contests between two sides: a wide picture of one pairing, and a scrolling tree of a whole
 * tournament. Both rest on hasLost and lookOf, which turn an outcome and a side into the look of
 * that side. BracketView::show throws away the children of its sheet and builds them anew from the
 * Bracket, ground and lines first, then the marks, cells and cup. The view itself keeps just the
 * last shown day between calls, to decide whether to scroll.
 */
#include "kite/module/war_module/bracket.h"

#include "engine/sprite.h"
#include "engine/stage.h"
#include "kite/kit/parts/honors.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/text/lang.h"
#include "look/festive/banner.h"
#include "look/festive/contest.h"
#include "look/texts.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using namespace look::festive;
using look::ButtonKind;

// Side 0 loses when the outcome is Second, side 1 when it is First. Open and None give false for
// both sides, so "not lost" doesn't mean won.
bool hasLost(Outcome outcome, std::size_t side) {
  return outcome == (side == 0 ? Outcome::Second : Outcome::First);
}

// The order matters: a side without a name is empty whatever the outcome, and the player's own
// side looks lost once it has lost.
SideLook lookOf(const VersusSide& side, bool lost) {
  return side.name.empty() ? SideLook::Empty
         : lost            ? SideLook::Lost
         : side.isOwn      ? SideLook::Own
                           : SideLook::Other;
}

NodeRef slanted(const std::string& text, float size, float room, std::vector<Color> shades) {
  auto style = look::fitted(text, look::outlinedText(size), room);
  style.shades = std::move(shades);
  auto label = make<Label>(text, style);
  label->setSkew(10, 0);
  return label;
}

NodeRef verdict(bool won) {
  return tag(getLang(won ? "warCenter_1054" : "warCenter_1055"),
             won ? ButtonKind::Yellow : ButtonKind::Gray, 17);
}

NodeRef sideOf(const Versus& versus, std::size_t at) {
  const VersusSide& side = versus.sides[at];
  const bool lost = hasLost(versus.outcome, at), isTall = versus.height > 100;
  const bool isDecided = versus.outcome == Outcome::First || versus.outcome == Outcome::Second;
  // Half the picture less what stands beside the name. At a width of 612 that leaves 230 in a tall
  // picture, 188 beside a verdict and 250 without one.
  const float room = versus.width / 2 - (isTall ? 76 : isDecided ? 118 : 56);
  const auto color = lost         ? look::palette::steel4
                     : side.isOwn ? look::palette::green
                                  : look::palette::white;
  const Align align = isTall ? Align::Middle : at == 0 ? Align::Start : Align::End;
  constexpr float titleHeight = 26;
  // For a player the name gives up 32 from the start, 26 for the icon and 6 for the gap, so the
  // row still fits when the callback below adds the title.
  auto name =
      row({.gap = 6}, {slanted(side.name, isTall ? 28 : 21,
                               side.playerId != 0 ? room - titleHeight - 6 : room, {color})});
  whenHonored(*name, side.playerId, [&name = *name](const PlayerHonors& honors) {
    if (auto title = titleIcon(honors.title, TitleSize::Compact, titleHeight))
      name.add(std::move(title));
  });
  Nodes lines{name,
              side.text.empty()
                  ? nullptr
                  : make<Label>(side.text, look::fitted(side.text, look::quietText(16), room))};
  if (!side.figures.empty())
    lines.push_back(row({.gap = 8, .padding = {0, 6, 0, 0}}, side.figures));
  auto words = column({.gap = 2, .across = align}, std::move(lines));
  // In a tall picture the words keep clear of the sign in the middle.
  if (isTall)
    return grow(
        column({.gap = 4, .padding = at == 0 ? Padding(10, 0, 44, 0) : Padding(44, 0, 10, 0)},
               {words, isDecided ? verdict(!lost) : nullptr}));
  if (!isDecided) return grow(row({.padding = {18, 0}, .along = align}, {words}));
  Nodes parts{verdict(!lost), words};
  // Verdicts stand at the outer ends: the left side lists its verdict first, the right side last.
  if (at == 1) std::swap(parts[0], parts[1]);
  return grow(row({.gap = 14, .padding = {12, 0}, .along = align}, std::move(parts)));
}

NodeRef bracketSide(const VersusSide& side, bool lost, bool won) {
  constexpr float seedSize = 26;
  // The seed's circle and the gap after it take 32 of the row, so the texts get 30 less.
  const float room = side.seed > 0 ? 120 : 150;
  auto name = look::fitted(
      side.name, look::bodyText(17, lost ? look::palette::steel4 : look::palette::white), room);
  auto text = look::fitted(side.text,
                           look::quietText(14, lost         ? look::palette::steel4
                                               : side.isOwn ? look::palette::ice
                                                            : look::palette::steel3),
                           room);
  NodeRef seed;
  if (side.seed > 0)
    seed = stack(
        {.width = seedSize, .height = seedSize},
        {make<Sprite>(painted(
             lost ? "festive/seedLost" : "festive/seed", {seedSize, seedSize},
             [lost](Canvas& canvas) {
               canvas.circle({13, 13}, 11.5f,
                             lost ? Paint(Color::hex(0x2A3542))
                                  : vertical(2, 24, {look::palette::brass3, look::palette::brass5}),
                             {look::palette::abyss, 2});
             })),
         make<Label>(std::to_string(side.seed),
                     lost ? look::bodyText(15, look::palette::steel4) : look::brassText(15))});
  return row({.gap = 6, .padding = {7, 0}, .along = Align::Start, .height = bracketPlace},
             {seed, column({.gap = -3, .across = Align::Start},
                           {make<Label>(side.name, name),
                            row({.gap = 6}, {make<Label>(side.text, text),
                                             won ? brassIcon("laurel-crown", 18) : nullptr})})});
}

NodeRef letterMark(const std::string& letter, bool isToday) {
  constexpr float side = 24;
  return stack(
      {.width = side, .height = side},
      {make<Sprite>(painted(isToday ? "festive/letterToday" : "festive/letter", {side, side},
                            [isToday](Canvas& canvas) {
                              canvas.circle(
                                  {12, 12}, 10.5f, look::palette::ink,
                                  {isToday ? look::palette::brass3 : look::palette::steel4, 1.5f});
                            })),
       make<Label>(letter, look::bodyText(14))});
}

NodeRef dayMark(const std::string& text, bool isToday) {
  constexpr Size size{204, 32};
  const auto style = isToday ? look::brassText(18) : look::bodyText(18, look::palette::steel3);
  return stack({.width = size.width, .height = size.height},
               {make<look::Plate>(dayPlate(size, isToday)), make<Label>(text, style)});
}

NodeRef matchCell(const BracketMatch& match) {
  std::vector<SideLook> looks;
  Nodes places;
  for (std::size_t at = 0; at < match.sides.size(); ++at) {
    // A side has won when the other one has lost, which is why an open match gives neither. 1 - at
    // is the other side only for places 0 and 1.
    const bool lost = hasLost(match.outcome, at), won = hasLost(match.outcome, 1 - at);
    looks.push_back(lookOf(match.sides[at], lost));
    places.push_back(bracketSide(match.sides[at], lost, won));
  }
  // Each place has the fixed height bracketPlace, so a cell with one side is half as tall as one
  // with two. The plate gets the looks in the same order as the places.
  auto cell = stack({.width = bracketWidth, .height = bracketPlace * float(looks.size())},
                    {make<look::Plate>(bracketCell(looks, !match.today.empty())),
                     grow(column({.across = Align::Fill}, std::move(places)))});
  if (match.tapped)
    onTap(*cell, match.tapped, {.limit = 20, .look = TapStyle::Look::Bright, .through = true});
  return cell;
}

}  // namespace

NodeRef versus(const Versus& versus) {
  const std::array looks{lookOf(versus.sides[0], hasLost(versus.outcome, 0)),
                         lookOf(versus.sides[1], hasLost(versus.outcome, 1))};
  // The sign grows with the picture: a height of 70 gives 25, 170 gives 61.
  auto sign = slanted("VS", std::round(versus.height * 0.36f), 200,
                      {look::palette::white, Color::hex(0xFFE9A6), Color::hex(0xF2A92E)});
  return stack({.width = versus.width, .height = versus.height},
               {make<Sprite>(versusGround({versus.width, versus.height}, looks)),
                grow(row({.along = Align::Fill}, {sideOf(versus, 0), sideOf(versus, 1)})),
                grow(column({.gap = 2}, {sign, versus.middle}))});
}

float bracketHeight(float least, float above) {
  // With 200 above and a least of 400, a stage 960 high gives 760, and one 560 high gives 400
  // rather than 360.
  return std::max(least, the<Stage>().size().height - above);
}

BracketView::BracketView() : Scroll(make<Sheet>(), {.axes = Axes::Both, .bounce = false}) {}

void BracketView::show(const Bracket& bracket) {
  Node& sheet = content();
  sheet.removeChildren();
  sheet.setSize(bracket.size);
  // Bracket counts y from the top, node positions from the bottom: in a sheet 800 high, 26 becomes
  // 774. The layout runs first, so callers can read the node's size afterwards.
  const auto put = [&](NodeRef node, Point centre) {
    node->layoutNow();
    node->setPosition(centre.x, bracket.size.height - centre.y);
    sheet.add(std::move(node));
  };
  const Point middle{bracket.size.width / 2, bracket.size.height / 2};
  put(make<Sprite>(bracketGround(bracket.size, bracket.split)), middle);

  std::vector<BracketLine> lines;
  // Both numbers index matches without a check, so they have to be in range. A line runs from the
  // right edge of one cell to the left edge of the next and is marked once the first match has an
  // outcome.
  for (const auto& [from, to] : bracket.ways) {
    const auto &one = bracket.matches[std::size_t(from)], &next = bracket.matches[std::size_t(to)];
    lines.push_back({one.centre + Point{bracketWidth / 2, 0},
                     next.centre - Point{bracketWidth / 2, 0}, one.outcome != Outcome::Open});
  }
  put(make<Sprite>(bracketLines(bracket.size, lines)), middle);

  // Columns count from 0, so a today of -1 marks none of them.
  for (int at = 0; const auto& [x, text] : bracket.days) {
    put(dayMark(text, at++ == bracket.today), {x, 26});
  }
  for (const auto& each : bracket.tags)
    put(tag(each.text, each.isLosers ? ButtonKind::Red : ButtonKind::Blue, 16), each.at);

  for (int number = 0; const auto& match : bracket.matches) {
    const auto cell = matchCell(match);
    cell->setName("match" + std::to_string(++number));
    put(cell, match.centre);
    // Points from the centre to the top right corner, as y grows downwards here. It has to follow
    // put, which lays the cell out. The tag of the day ends up 52 left of that corner and 11 above
    // it.
    const Point corner{bracketWidth / 2, -cell->size().height / 2};
    if (!match.letter.empty())
      put(letterMark(match.letter, !match.today.empty()), match.centre + Point{corner.x, 0});
    if (!match.today.empty())
      put(tag(match.today, ButtonKind::Red, 14), match.centre + corner - Point{52, 11});
  }

  // Matches can be listed before anybody stands in them, so the names are what counts.
  const bool isDrawn = std::ranges::any_of(bracket.matches, [](const BracketMatch& match) {
    return std::ranges::any_of(match.sides, [](auto& side) { return !side.name.empty(); });
  });
  if (!isDrawn) {
    // The matches may still be on their way, so it doesn't say at once that there are none.
    auto none = look::pill({make<Label>(getLang("conquest_no_matches"))}, 44);
    none->setOpacity(0)->run(sequence({wait(1), fadeIn(0.2)}));
    put(none, {320, middle.y});
  }

  // Scrolls only when the day differs from the last one shown, so a refresh leaves the player's
  // scrolling alone. The new day is stored even when it is -1. For a column at 900 the target is
  // 580, which puts it in the middle of the screen.
  if (std::exchange(_today, bracket.today) != bracket.today && bracket.today >= 0) {
    constexpr float screenWidth = 640;  // the view may not have its size yet
    layoutNow();
    scrollTo({bracket.days[std::size_t(bracket.today)].first - screenWidth / 2, 0});
  }

  constexpr float cupWidth = 190;
  put(make<Sprite>(championCup(cupWidth)), bracket.cup);
  if (bracket.champion.name.empty()) return;
  // The name is centred on the cup, so it may be twice as wide as the distance to the right edge,
  // less 16. A sheet 1000 wide with the cup at 900 leaves 184.
  const float room = std::min(240.f, 2 * (bracket.size.width - bracket.cup.x) - 16);
  put(column({.gap = 0},
             {slanted(bracket.champion.name, 26, room,
                      {look::palette::white, Color::hex(0xFFE9A6), Color::hex(0xF2A92E)}),
              make<Label>(bracket.champion.text, look::quietText(16))}),
      bracket.cup + Point{0, cupWidth / 2 + 22});
}

}  // namespace kite
