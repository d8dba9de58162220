/*
 * Turns a suit's configuration and a set of worn pieces into colored lines of text and the widgets
 * that show them. Bonuses are first grouped by what they need, then each group becomes one line
 * whose color tells whether the worn pieces have earned it, and last the lines become labels.
 * suitBlock puts all of it together. Nothing is kept between calls, so a caller has to build the
 * widgets anew after the equipment has changed.
 */
#include "kite/module/equip_module/suit_view.h"

#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// The texts of bonuses, gathered by what they need.
std::map<std::int32_t, std::string> byNeed(const std::vector<TaozhuangCfg::Bonus>& bonuses) {
  // The map sorts by need, which gives the callers their lines in ascending order without sorting.
  std::map<std::int32_t, std::string> groups;
  for (const auto& [property, value, needs] : bonuses) {
    auto& text = groups[needs];
    // Bonuses with the same need share one line: two that both need 2 pieces are joined by the
    // separator, which is left out before the first.
    text += (text.empty() ? "" : getLang("common_10108") + " ") + propertyText({{property, value}});
  }
  return groups;
}

}  // namespace

// The worn set comes as a copy, so the pieces without raised quality can be erased from it and the
// usual count applied to the rest.
std::int32_t raisedSuitPieces(std::int32_t suit, Worn worn) {
  std::erase_if(worn, [](const auto& entry) { return raisedQuality(entry.second) == 0; });
  return suitWorn(suit, worn);
}

std::vector<SuitLine> suitBonusLines(const TaozhuangCfg& suit, const Worn& worn,
                                     SuitValues values) {
  const auto count = suitWorn(suit.id, worn), raised = raisedSuitPieces(suit.id, worn);
  // A copy, because values are overwritten below and the configuration must stay as it is.
  auto bonuses = suit.jihuoshuxing;
  // Raised values are matched to the plain ones by position, and only the value is taken over.
  // Where the raised list is shorter, the remaining bonuses keep their plain values.
  for (std::size_t at = 0; at < bonuses.size() && at < suit.shengpinjihuoshuxing.size(); ++at)
    if (values == SuitValues::Raised ||
        (values == SuitValues::AsWorn && bonuses[at].needs <= raised))
      bonuses[at].value = suit.shengpinjihuoshuxing[at].value;
  std::vector<SuitLine> lines;
  for (const auto& [pieces, text] : byNeed(bonuses)) {
    // With 4 pieces worn, 2 of them raised, the line for 2 gets COLOR_5, the one for 4 COLOR_2 and
    // the one for 6 COLOR_7. When raised values are shown, the line for 4 turns to COLOR_7 as
    // well, since four plain pieces do not earn them.
    const bool isActive = values != SuitValues::Raised && pieces <= count;
    lines.push_back({getLang("equip_forPieces", pieces) + getLang("common_10022") + " " + text,
                     pieces <= raised ? COLOR_5
                     : isActive       ? COLOR_2
                                      : COLOR_7});
  }
  return lines;
}

std::vector<SuitLine> suitStarLines(const TaozhuangCfg& suit, const Worn& worn) {
  std::vector<SuitLine> lines;
  for (const auto& [stars, text] : byNeed(suit.qianghuashuxing)) {
    // Stars count only for the whole suit: the pieces counted for this number of stars must be as
    // many as the suit has.
    const bool isActive = suitWorn(suit.id, worn, stars) >= std::ssize(suitPieces(suit.id));
    lines.push_back({getLang("commander_10178", stars) + getLang("common_10022") + " " + text,
                     isActive ? COLOR_2 : COLOR_7});
  }
  return lines;
}

NodeRef suitTexts(const std::vector<SuitLine>& lines) {
  Nodes labels;
  for (const auto& [text, color] : lines)
    labels.push_back(
        make<Label>(text, color == COLOR_7 ? look::quietText(17) : look::bodyText(17, color)));
  return look::inset({.gap = 3, .padding = {14, 8}, .across = Align::Start}, std::move(labels));
}

NodeRef suitHeading(const TaozhuangCfg& suit, const Worn& worn) {
  return look::sectionHead(getLang("equip_suitWorn", getLang(suit.name), suitWorn(suit.id, worn),
                                   suitPieces(suit.id).size()));
}

NodeRef suitMembers(const TaozhuangCfg& suit, const Worn& worn, std::size_t columns) {
  Nodes lines;
  for (const auto* piece : suitPieces(suit.id)) {
    // Another piece on the same part of the body does not count, hence the comparison of ids.
    const auto onBody = worn.find(piece->buwei);
    const bool isOn = onBody != worn.end() && onBody->second.itemId == piece->id;
    lines.push_back(make<Label>(itemThing(piece->id).name,
                                isOn ? look::bodyText(16, COLOR_2) : look::quietText(16)));
  }
  return column({.padding = {14, 0}, .across = Align::Fill},
                {inColumns(std::move(lines), columns)});
}

NodeRef suitBlock(const TaozhuangCfg& suit, const Worn& worn, SuitValues values,
                  std::size_t columns) {
  auto stars = suitStarLines(suit, worn);
  // The heading is added only when there are star lines, so an empty list stays empty and its
  // panel is left out below.
  if (!stars.empty()) stars.insert(stars.begin(), {getLang("commander_10158"), COLOR_1});
  return column(
      {.gap = 8, .across = Align::Fill},
      {suitHeading(suit, worn), suitMembers(suit, worn, columns),
       suitTexts(suitBonusLines(suit, worn, values)), stars.empty() ? nullptr : suitTexts(stars)});
}

NodeRef suitBadge(const TaozhuangCfg& suit, float side) {
  return look::item(suit.pinzhi, suit.tubiao, {}, side);
}

}  // namespace kite
