/*
 * Builds two scrolling pages on which a player picks one of four unit kinds and reads the rows for
 * it: auras on one page, modifications on the other. Both use the same page class, which is handed
 * a function that makes the rows of a kind and another that counts what waits there, for the
 * badge. Tapping a kind stores its index and refreshes, and the content is then built anew from
 * the managers, so rows hold no state of their own. Buttons in the rows send a request or open
 * another window.
 */
#include "kite/module/commander_module/unit_pages.h"

#include "kite/event/campaign/chapter.h"
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/node_page.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// The stored choice is an index, while the row and count functions take a kind, and the two
// numberings differ: index 3 stands for kind 4. The indices start at 2, which leaves 0 free to
// mean that nothing is chosen yet.
struct Menu {
  std::int32_t index, kind;
  const char *name, *icon;
};
constexpr Menu menus[] = {{2, 1, "commander_10067", "battle-tank"},
                          {3, 4, "commander_10070", "missile-launcher"},
                          {4, 3, "commander_10069", "jet-fighter"},
                          {5, 2, "commander_10068", "brodie-helmet"}};

// The kinds of units, and below them the rows of the chosen one.
class KindPage final : public ScrollPage {
 public:
  // With a menu pointer the choice lives in the caller's variable, which must then outlive the
  // page; without one it lives in _ownMenu. The lambda goes to the base before the members below
  // are set, so it may run only after construction.
  KindPage(Nodes (*rows)(std::int32_t kind), int (*waiting)(std::int32_t kind),
           std::int32_t* menu = nullptr)
      : ScrollPage([this] { return content(); }),
        _rows(rows),
        _waiting(waiting),
        _menu(menu ? *menu : _ownMenu) {}

 private:
  // A choice of 0 becomes the first entry's index, 2, and is written through the reference, so a
  // caller's variable changes too. Any other value that is not in the table highlights no kind and
  // shows a hint in place of rows.
  NodeRef content() {
    if (_menu == 0) _menu = menus[0].index;
    Nodes choices;
    for (const auto& menu : menus) choices.push_back(choice(menu));
    const auto* chosen = std::ranges::find(menus, _menu, &Menu::index);
    Nodes parts =
        chosen == std::end(menus) ? Nodes{note(getLang("chip_chooseType"))} : _rows(chosen->kind);
    // The choices go in front only now, since the rows function returns a complete list that knows
    // nothing of them.
    parts.insert(parts.begin(), inColumns(std::move(choices), std::size(menus)));
    return section(std::move(parts), 10);
  }
  NodeRef choice(const Menu& menu) {
    const bool isChosen = menu.index == _menu;
    auto icon = look::item(isChosen ? 5 : 3, menu.icon, {}, 84);
    icon->setSelected(isChosen);
    auto choice =
        column({.gap = 6, .padding = {0, 8}},
               {stack({.along = Align::Start, .across = Align::End},
                      {icon, make<look::Badge>(_waiting(menu.kind))}),
                make<Label>(getLang(menu.name), look::bodyText(18, isChosen ? COLOR_5 : COLOR_7))});
    // The highlight was fixed when the icon was built, so it moves to the tapped kind only through
    // the refresh.
    onTap(*choice, [this, index = menu.index] {
      _menu = index;
      refresh();
    });
    return choice;
  }

  Nodes (*const _rows)(std::int32_t);
  int (*const _waiting)(std::int32_t);
  std::int32_t _ownMenu = 0;
  // Bound once, in the constructor, to the caller's variable or to _ownMenu, so reads and writes
  // are the same in both cases.
  std::int32_t& _menu;
};

// The right part is 140 wide, the same width the buttons of both pages are given; the text column
// takes the rest.
NodeRef tallRow(NodeRef icon, Nodes lines, NodeRef right) {
  return look::listRow(
      {std::move(icon), grow(column({.gap = 6, .across = Align::Fill}, std::move(lines))),
       stack({.width = 140}, {std::move(right)})},
      look::picture::RowKind::Normal, 164);
}

NodeRef state(const char* key, Color color) {
  return make<Label>(getLang(key), look::bodyText(18, color));
}

// An active aura shows a word instead of the button and no stock bar. Otherwise the bar sets the
// units owned against the number needed, such as 30 of 50. The icon is greyed by whether the
// aura's type is open, the button by whether this one aura can be activated.
NodeRef auraRow(const GuangHuanCfg& aura) {
  const auto& manager = the<CommanderManager>();
  const Thing unit = the<Things>().find(NeedKind::Weapon, aura.bingzhong);
  const bool isActive = manager.auras.getAuraActiveId(aura.id);
  auto icon = look::item(aura.pinzhi, aura.icon, {}, 104);
  icon->setLevel(getLang("codeWord_132", aura.lvl()));
  setGray(*icon, !manager.auras.checkAuraIsOpen(aura.type));
  auto activate = look::button(
      getLang("prosperity_activate"),
      [id = aura.id] { the<CommanderManager>().auras.reqChipAuraActivateReq(id); }, {.width = 140});
  activate->setGray(!manager.auras.canActivate(aura));
  auto stock = look::bar({}, double(unit.owned), double(aura.shuliang),
                         getLang("aura_stock", unit.owned, aura.shuliang));
  return tallRow(icon,
                 {richText(getLang("aura_of", unit.name, getLang(aura.name)),
                           look::bodyText(look::type::rowTitle, getQualityColor3b(aura.pinzhi))),
                  richText(auraText(aura)), isActive ? nullptr : stock},
                 isActive ? state("commander_active", COLOR_2) : activate);
}

// What auras are; before they are open, what opens them.
NodeRef auraNote(std::int32_t kind) {
  // The skill is looked up even when auras are open, though its name is used only in the text for
  // closed ones. The right end holds a help button or, while closed, the button that leads to the
  // chapter.
  const auto opener = skillThatOpens(Opens::Auras, kind);
  const bool isOpen = the<CommanderManager>().auras.checkAuraIsOpen(kind);
  const auto name = the<Things>().find(NeedKind::Skill, opener).name;
  auto go = look::button(getLang("bag_btn_goto"), [] { open(ChapterMod{}); },
                         {.kind = look::ButtonKind::Blue, .width = 110});
  return look::inset(
      {.padding = {16, 0}, .across = Align::Fill},
      {row({.gap = 12, .height = 96},
           {isOpen ? nullptr : brassIcon("padlock", 40),
            grow(richText(isOpen ? getLang("aura_note")
                                 : getLang("commander_10075", colored(name, COLOR_5, COLOR_7)))),
            isOpen ? helpButton("WeaponAuraPanel:onClickTips", "guanghuantips") : go})});
}

Nodes auraRows(std::int32_t kind) {
  Nodes rows{auraNote(kind)};
  for (const auto* aura : aurasOfKind(kind)) rows.push_back(auraRow(*aura));
  return rows;
}

// A qz_level of 0 means no other unit has to come first, and the text takes zhg_level. Otherwise
// it names the unit with the id in qianzhiID and the level that unit needs: a qz_level of 3 puts
// that name and 3 into the text.
std::string whatOpens(const GZXinPianXiaoGuoCfg& chip) {
  if (chip.qz_level == 0) return getLang("commander_10176", chip.zhg_level);
  return getLang("modification_after", the<Things>().find(NeedKind::Weapon, chip.qianzhiID).name,
                 chip.qz_level);
}

NodeRef modificationRow(const GZXinPianXiaoGuoCfg& chip) {
  const auto& manager = the<CommanderManager>();
  const Thing unit = the<Things>().find(NeedKind::Weapon, chip.id);
  const auto level = manager.modifications.chipLevel(chip.id);
  const bool isOpen = manager.modifications.getGZXinPianIsActive(chip.id);
  auto icon = look::item(unit.quality, {}, {}, 104);
  // Not every unit brings a figure, so the icon may stay without a picture. The figure is asked
  // for at nine tenths of the icon's width: 104 gives 93.6, rounded to 94.
  if (unit.figure) icon->setPicture(unit.figure(std::round(icon->size().width * 0.9f)));
  setGray(*icon, !isOpen);
  // Being closed is tested first, so a closed chip tells what opens it whatever its level. An open
  // one shows its bonus, or a plain text at level 0.
  auto text = !isOpen     ? colored(whatOpens(chip), COLOR_6)
              : level > 0 ? propertyText(modificationBonus(chip.id, level))
                          : getLang("modification_none");
  if (const auto instant = instantRemodeling(chip.id, level); isOpen && !instant.empty())
    text += "\n" + instant;
  auto raise = look::button(getLang("equip_raise"), [id = chip.id] { open(ChipExUpgradeMod{id}); },
                            {.width = 140});
  raise->setGray(!isOpen);
  // At the highest level or above it, a word takes the place of the button.
  return tallRow(
      icon,
      {richText(unit.name, look::bodyText(look::type::rowTitle, getQualityColor3b(unit.quality))),
       richText(text), row({.along = Align::Start}, {look::stars(level, chip.max_level, 26)})},
      level >= chip.max_level ? state("breakthrough_complete", COLOR_2) : raise);
}

Nodes modificationRows(std::int32_t kind) {
  Nodes rows{look::inset({.padding = {16, 0}, .across = Align::Fill, .height = 96},
                         {richText(getLang("modification_note"))})};
  // Ids without a configuration row are skipped, so the list can be shorter than the ids given.
  for (const auto id : modificationChips(kind))
    if (const auto* chip = config<GZXinPianXiaoGuoCfg>().find(id))
      rows.push_back(modificationRow(*chip));
  return rows;
}

// Counts the open chips whose next step can be paid. The test for empty needs matters, because an
// empty list has nothing missing and would otherwise count as payable. Each chip is measured
// against the whole stock: with 10 of an item, two chips that need 10 each both count.
int affordableModifications(std::int32_t kind) {
  const auto& manager = the<CommanderManager>();
  return int(std::ranges::count_if(modificationChips(kind), [&](std::int32_t id) {
    const auto needs = nextModification(id, manager.modifications.chipLevel(id));
    return manager.modifications.getGZXinPianIsActive(id) && !needs.empty() &&
           missing(needs, ownedAmount).empty();
  }));
}

}  // namespace

// The page takes plain function pointers, so the lambda that wraps the manager's method must stay
// without captures.
std::unique_ptr<BasePage> auraPage(std::int32_t& menu) {
  return std::make_unique<KindPage>(
      auraRows,
      [](std::int32_t kind) { return the<CommanderManager>().auras.getWeaponAuraCanActive(kind); },
      &menu);
}

// No menu is passed, so each newly made page starts again at the first kind.
std::unique_ptr<BasePage> modificationPage() {
  return std::make_unique<KindPage>(modificationRows, affordableModifications);
}

}  // namespace kite
