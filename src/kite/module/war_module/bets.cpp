/*
 * Builds the nodes for betting on matches: a row in the list of matches, the sheet for one match,
 * and the record of bets. The functions keep no state; they turn plain structs into nodes and
 * leave what a bet or a choice does to the callbacks in those structs. The pictures of two
 * opponents come from versus, which puts the button or text given as its middle below the sign.
 */
#include "kite/module/war_module/bets.h"

#include "engine/sprite.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/text/lang.h"
#include "kite/rule/bag/item.h"
#include "look/festive/banner.h"
#include "look/widgets/check_box.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

NodeRef figure(const std::string& icon, const std::string& text) {
  return look::pill({brassIcon(icon, 22), make<Label>(text, look::bodyText(18))}, 34);
}

NodeRef flowers(const std::string& text) {
  const std::vector<Color> pink{Color::hex(0xFFE0EC), Color::hex(0xFF7FA6)};
  return look::pill(
      {make<Sprite>(look::icon("rose", 26, {pink, 1, 0})), make<Label>(text, look::bodyText(18))},
      34);
}

// The amount of gold decides what is offered: 0 keeps the free caption and the green button, while
// more gives a yellow one with the bet caption and the price.
NodeRef offerColumn(const BetOffer& offer, const char* name) {
  auto button = look::button(getLang("main_newTips_free"), offer.bet,
                             {.kind = offer.gold > 0 ? ButtonKind::Yellow : ButtonKind::Green,
                              .height = 62,
                              .width = 236});
  if (offer.gold > 0) {
    button->setText(getLang("armyWar_bet"));
    setPrice(*button, {GameDef::ITEM_GOLD, offer.gold});
  }
  button->setGray(!offer.isLeft);
  button->setName(name);
  return grow(column(
      {.gap = 8}, {flowers("+" + grouped(offer.flowers)), button,
                   make<Label>(offer.left, look::bodyText(16, offer.isLeft ? COLOR_7 : COLOR_6))}));
}

// Heading and lines both use these widths, so a change here moves both and the columns stay
// aligned; the name takes the rest.
constexpr float flowersWidth = 84, resultWidth = 92, pointsWidth = 76;  // of the record

// The titles above its lines.
NodeRef betHead() {
  const auto title = [](const char* key) { return make<Label>(getLang(key), look::quietText(16)); };
  return row({.gap = 12, .padding = {10, 0, 14, 0}},
             {grow(row({.along = Align::Start}, {title("conquest_32")})),
              stack({.width = flowersWidth}, {title("armyWar_66")}),
              stack({.width = resultWidth}, {title("armyWar_67")}),
              stack({.width = pointsWidth}, {title("armyWar_56")})});
}

}  // namespace

NodeRef betMatchRow(const BetMatch& match) {
  NodeRef middle;
  // A closed match shows a text only while its outcome is open. After that the middle stays empty,
  // and for First or Second versus draws the verdicts instead.
  if (match.status == BetMatch::Closed) {
    if (match.outcome == Outcome::Open)
      middle = make<Label>(getLang("common_10086"), look::quietText(16));
  } else {
    auto button =
        look::button(getLang(match.status == BetMatch::Open ? "armyWar_bet" : "armyWar_90"),
                     match.bet, {.height = 40, .width = 104, .textSize = 18});
    button->setGray(match.status != BetMatch::Open);
    middle = button;
  }
  return column(
      {.gap = 2, .across = Align::Fill},
      {row({.padding = {6, 0}, .along = Align::Start},
           {make<Label>(match.when, look::quietText(16))}),
       versus({.sides = match.sides, .outcome = match.outcome, .height = 104, .middle = middle})});
}

NodeRef betSheet(const BetSheet& sheet) {
  // Copied because the figures are filled in here and the sheet is const.
  std::array sides = sheet.sides;
  Nodes choices;
  for (const int side : {1, 2}) {
    const auto at = std::size_t(side - 1);
    sides[at].figures = {figure("power-lightning", formatNumber(double(sheet.power[at]))),
                         flowers(formatNumber(double(sheet.flowers[at])))};
    // Holds its own copy of the callback, since the box outlives this call. The state the box
    // passes is ignored, so whatever it is, the side is reported.
    const auto choose = [pick = sheet.choose, side](bool) { pick(side); };
    auto box = look::checkBox(sides[at].name, sheet.chosen == side, choose);
    box->setName("side" + std::to_string(side));
    choices.push_back(grow(row({}, {box})));
  }
  return column({.gap = 14, .across = Align::Fill},
                {note(sheet.when), row({}, {versus({.sides = sides, .height = 170, .width = 560})}),
                 row({}, std::move(choices)),
                 row({.across = Align::Start},
                     {offerColumn(sheet.free, "freeBet"), offerColumn(sheet.paid, "goldBet")})});
}

// Only Open and First are told apart from the rest, so None is shown like a lost bet.
NodeRef betLine(const BetLine& line) {
  const bool isOpen = line.outcome == Outcome::Open, isWon = line.outcome == Outcome::First;
  auto result = isOpen ? make<Label>(getLang("conquest_43"), look::quietText(17))
                       : look::festive::tag(getLang(isWon ? "warCenter_1054" : "warCenter_1055"),
                                            isWon ? ButtonKind::Yellow : ButtonKind::Gray, 16);
  // An open bet has no result yet and stays blank; a claimed one shows a text in place of the
  // amount.
  const auto points = isOpen ? "" : line.isClaimed ? getLang("common_10002") : grouped(line.won);
  return look::listRow(
      {grow(column({.gap = 3, .across = Align::Start},
                   {make<Label>(line.name, look::fitted(line.name, look::bodyText(21), 200)),
                    make<Label>(line.when, look::quietText(16))})),
       stack({.width = flowersWidth}, {flowers(grouped(line.flowers))}),
       stack({.width = resultWidth}, {result}),
       stack({.width = pointsWidth},
             {make<Label>(points, look::bodyText(17, isWon ? COLOR_2 : COLOR_7))})},
      isWon && !line.isClaimed ? look::picture::RowKind::New : look::picture::RowKind::Normal, 84);
}

NodeRef betRecord(Nodes lines, NodeRef foot) {
  // Has to come before the lines are moved into the column. Without lines the titles would head
  // nothing, so a note takes their place.
  const auto head = lines.empty() ? note(getLang("armyWar_no_bets")) : betHead();
  return sheet({note(getLang("armyWar_bet_rule")), head,
                scrollBeyond(560, column({.gap = 8, .across = Align::Fill}, std::move(lines))),
                std::move(foot)});
}

}  // namespace kite
