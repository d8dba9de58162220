/*
 * Builds a window with four unit kinds in a square and arrows that run clockwise from one to the
 * next. The order comes from restraintCycle, and an arrow is lit by what the commander's chips
 * report for the kind it starts from. The content is made in initUI() and this class adds no
 * refresh of its own.
 */
#include "kite/kit/colors.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/unit_kinds.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/module/troop_module/army_cells.h"
#include "kite/module/troop_module/side_page.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// The picture points down at 0 degrees, so -90 turns it to the right, 90 to the left and 180 up.
NodeRef arrow(bool isLit, float size, float degrees = -90) {
  const Color color = isLit ? look::palette::brass4 : look::palette::steel4;
  auto sprite = make<Sprite>(look::icon("plain-arrow", size, {look::shades(color), 1.5f, 0}));
  sprite->setRotation(degrees);  // it points down
  return sprite;
}

// The number of the kind becomes part of the text key, as in army_reach2 for 2, so a further kind
// needs a text of its own.
NodeRef kindCard(TroopKind kind) {
  const auto& [name, icon, color] = unitKind(kind);
  auto reach = look::quietText(15);
  reach.align = TextAlign::Centre;
  return look::inset({.gap = 2, .padding = 8, .width = 224, .height = 164},
                     {make<Sprite>(look::icon(icon, 84, {look::shades(color), 1.8f, 3})),
                      make<Label>(getLang(name), look::bodyText(look::type::rowTitle)),
                      make<Label>(getLang("army_reach" + std::to_string(kind)), reach)});
}

// Shows which unit type counters which.
class ArmyRestraintAlert final : public SidePage {
 public:
  explicit ArmyRestraintAlert(ArmySettingPage& editor)
      : SidePage(editor, "ArmyRestraintAlert", getLang("army_74")) {}

 private:
  NodeRef initUI() override {
    // Clockwise from the top left.
    const auto [first, second, third, fourth] = restraintCycle;
    const auto from = [](TroopKind kind, float degrees) {
      return arrow(the<CommanderManager>().chips.getWeaponKeZhi(kind), 48, degrees);
    };
    const auto legend = [](bool isLit, const std::string& text) {
      return row({.gap = 10}, {arrow(isLit, 26), make<Label>(text, look::quietText())});
    };
    auto rule = look::bodyText();
    rule.align = TextAlign::Centre;
    // The gap of 256 puts the side arrows in line with the middles of the cards. Card centres lie
    // 112 + 16 + 48 + 16 + 112 = 304 apart, and arrow centres 24 + 256 + 24 = 304. A change to a
    // card width, arrow size or gap has to keep the two equal.
    return column({.gap = 12, .padding = 24},
                  {make<Label>(getLang("army_restraint", restraintBonus / 100), rule),
                   row({.gap = 16}, {kindCard(first), from(first, -90), kindCard(second)}),
                   row({.gap = 256}, {from(fourth, 180), from(second, 0)}),
                   row({.gap = 16}, {kindCard(fourth), from(third, 90), kindCard(third)}),
                   column({.gap = 6, .padding = {0, 8, 0, 0}, .across = Align::Start},
                          {legend(true, getLang("army_75", counterBonus / 100)),
                           legend(false, getLang("army_76"))})});
  }
};

}  // namespace

std::unique_ptr<SidePage> restraintAlert(ArmySettingPage& editor) {
  return std::make_unique<ArmyRestraintAlert>(editor);
}

}  // namespace kite
