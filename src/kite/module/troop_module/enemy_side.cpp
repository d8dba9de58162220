/*
 * Draws the enemy's half of the editor: portrait, names, six places, a note, and the comparison of
 * both powers. The constructor builds what stays the same and leaves two spots, _verdict and _bar,
 * which showPower() fills and may fill again whenever a power changes. showReach() works on the
 * finished cells and adds its lines to a node of the caller, who also has to clear them.
 */
#include "kite/module/troop_module/enemy_side.h"

#include <numbers>

#include "engine/stage.h"
#include "kite/core/number.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/text/lang.h"
#include "kite/module/troop_module/army_cells.h"
#include "look/formation.h"
#include "look/scenery/officer.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

constexpr float margin = look::measure::screenMargin;

NodeRef verdict(std::int64_t own, std::int64_t enemy) {
  // Covers the unknown power, which is -1, and keeps a zero out of the divisions below.
  if (own <= 0 || enemy <= 0) return nullptr;
  const bool isStronger = own >= enemy;
  // 150 against 100 gives 50 and is shown as "+50%"; 80 against 100 gives 20 and is shown as
  // "-20%".
  const auto percent = std::llround(100 * std::abs(double(own) / double(enemy) - 1));
  // Less than half a percent, such as 1003 against 1000, rounds to 0 and counts as equal.
  if (percent == 0) return nullptr;
  // A whole-number division: 350 against 100 becomes "×3", while 299 against 100 gives 2 and stays
  // "+199%". For a weaker troop it gives 0, so "×" appears only for a stronger one.
  const auto by = own / enemy >= 3 ? "×" + grouped(own / enemy)
                                   : (isStronger ? "+" : "-") + grouped(percent) + "%";
  return column(
      {.across = Align::End},
      {make<Label>(getLang(isStronger ? "army_stronger" : "army_weaker"), look::quietText(15)),
       make<Label>(by, look::bodyText(24, isStronger ? COLOR_2 : COLOR_6))});
}

NodeRef powerBar(std::int64_t own, std::int64_t enemy) {
  constexpr float least = 0.02f;
  // Two powers of 0 would divide by zero, so they are treated like unknown ones and split the bar
  // in half.
  const bool isKnown = own != unknownPower && enemy != unknownPower && own + enemy > 0;
  // 300 against 100 gives 0.75. The clamp keeps a strip of both colours in sight: 10 against 990
  // would be 0.01 and is drawn as 0.02.
  const float share =
      isKnown ? std::clamp(float(own) / float(own + enemy), least, 1 - least) : 0.5f;
  const auto side = [](look::BarKind kind, float part) {
    return grow(make<Sprite>(look::formation::powerShare(kind)), part);
  };
  const auto figure = [](const std::string& text, look::BarKind kind) {
    return make<Label>(text, look::bodyText(18, look::barColors(kind)[0]));
  };
  // The empty nodes grow by the same shares as the two colours, which puts the mark on the border
  // between them.
  auto mark = row({grow(make<Node>(), share), make<look::Plate>(look::formation::powerMark()),
                   grow(make<Node>(), 1 - share)});
  using enum look::BarKind;
  auto bar =
      stack({.height = 30}, {grow(row({side(Blue, share), side(Red, 1 - share)})), grow(mark)});
  return row({.gap = 12, .padding = {margin, 0}},
             {figure(getLang("army_45") + " " + powerText(own), Blue), grow(bar),
              figure(getLang("army_25", powerText(enemy)), Red)});
}

// Large cells stand in two ranks, as they do in the fight.
NodeRef ranks(const std::vector<NodeRef>& cells, CellSize size) {
  const auto rank = [&](int first, int last) {
    return row({.padding = {margin, 0}, .along = Align::Fill},
               {cells.begin() + first, cells.begin() + last});
  };
  if (size == CellSize::Small) return rank(0, troopPlaces);
  // The first places form the lower rank, nearer to the player's troop, which stands beneath the
  // enemy.
  return column({.gap = 8, .across = Align::Fill},
                {rank(rowPlaces, troopPlaces), rank(0, rowPlaces)});
}

}  // namespace

std::string powerText(std::int64_t power) { return power == unknownPower ? "" : grouped(power); }

EnemySide::EnemySide(const EnemyFacts& enemy, std::vector<NodeRef> buttons)
    : Box(Flow::Stack, {.along = Align::Fill, .across = Align::Fill}, {}) {
  constexpr int hostile = 6;  // the quality that is red
  constexpr float tall = 1320;
  // On a stage lower than 1320 the cells are small and stand in a single row, to leave room for
  // the rest of the editor.
  const auto size = the<Stage>().size().height < tall ? CellSize::Small : CellSize::Large;
  // Places count from 1. One without a unit still gets a cell, so place n is at _cells[n - 1],
  // whatever the order or gaps of the unit list. showReach() relies on that.
  for (int loc = 1; loc <= troopPlaces; ++loc) {
    const auto unit = std::ranges::find(enemy.unitList, loc, &WeaponUnit::index);
    _cells.push_back(enemyCell(unit == enemy.unitList.end() ? WeaponUnit{} : *unit, size));
  }
  const auto oneLine = [](const std::string& text, TextStyle style) {
    style.lines = 1;
    return make<Label>(text, style);
  };
  auto names = column({.gap = 2, .across = Align::Start},
                      {oneLine(enemy.name, look::bodyText(20, getQualityColor3b(hostile))),
                       oneLine(enemy.where, look::quietText(16))});
  auto head =
      row({.gap = 10, .padding = {margin, 0}},
          {enemy.head != 0 ? playerHead({enemy.head}, 60)
                           : make<Sprite>(look::officerPortrait(enemy.face, hostile, {58, 60})),
           grow(names), _verdict, row({.gap = 12}, std::move(buttons))});
  const auto noteStyle = look::fitted(enemy.note, look::bodyText(16, COLOR_5), 640 - 2 * margin);
  auto note = enemy.note.empty() ? nullptr : make<Label>(enemy.note, noteStyle);

  add(grow(make<Sprite>(look::formation::zone(look::palette::red))));
  add(column({.gap = 4, .padding = {0, 8, 0, 2}, .along = Align::Fill, .across = Align::Fill},
             {head, ranks(_cells, size), note ? row({note}) : nullptr, _bar}));
}

NodeRef rewardsButton(std::int64_t experience, std::function<void()> show) {
  auto button =
      experience == 0
          ? look::roundButton("present", std::move(show), look::ButtonKind::Blue, signSide)
          : look::button(getLang("army_experience", formatNumber(double(experience))),
                         std::move(show),
                         {.kind = look::ButtonKind::Blue,
                          .height = signSide,
                          .icon = "present",
                          .textSize = 16});
  button->setName("rewards");
  return button;
}

void EnemySide::showPower(std::int64_t own, std::int64_t enemy) {
  _verdict->show({own, enemy}, [=] { return verdict(own, enemy); });
  _bar->show({own, enemy}, [=] { return powerBar(own, enemy); });
}

void EnemySide::showReach(Node& lines, const Node& from,
                          const std::vector<std::int32_t>& places) const {
  const auto at = [&](const Node& node, float height) {
    // The two cells have different parents, so their points go through screen coordinates into
    // those of `lines`. Height 1 on the own cell and 0 on the enemy's are the edges that face each
    // other.
    return lines.fromScreen(node.toScreen({node.size().width / 2, node.size().height * height}));
  };
  const Point start = at(from, 1);
  for (const auto loc : places) {
    const Point way = at(*_cells.at(std::size_t(loc - 1)), 0) - start;
    const float length = std::hypot(way.x, way.y);
    // The line is thin and pale, since it crosses the figures of both sides. A shot flies along it.
    auto line = make<Fill>(Size{length, 2}, look::palette::amber.fade(0.35));
    auto shot = make<Fill>(Size{36, 6}, look::palette::amber);
    shot->setAnchor(0, 0.5f);
    // The shot is 36 long and anchored at its rear, so it stops 36 short: on a line of 200 it
    // moves from 0 to 164 and its tip ends at 200.
    shot->run(forever(sequence({place({0, 1}), moveTo(0.7, {length - 36, 1}), wait(0.2)})));
    // Anchored at its end, the line turns about the start point and not about its middle.
    line->setAnchor(0, 0.5f)->setPosition(start);
    // setRotation() takes degrees and turns the opposite way to atan2(), hence the minus: a target
    // straight up gives -90.
    line->setRotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
    line->add(shot);
    lines.add(line);
  }
}

}  // namespace kite
