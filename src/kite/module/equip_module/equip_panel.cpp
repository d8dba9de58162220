/*
 * Builds the page of the commander: his figure between six slots, the sum of his bonuses, the
 * suits he wears and a bar of buttons. The functions content() and bar() are handed to ScrollPage,
 * and they read the managers afresh on each call, so the page keeps no state of its own. Taps open
 * other windows by their Mod structs. registerAll() names the messages after which the page is out
 * of date.
 */
#include "kite/module/equip_module/equip_panel.h"

#include "engine/sprite.h"
#include "kite/event/commander/commander.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/commander_module/profile.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/equip_module/suit_view.h"
#include "kite/module/showcase.h"
#include "look/scenery/officer.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// Passes 2 only if three things hold together: the part is bare, no loose piece is better, and a
// suit piece is. A part with something on it gives 1 at the first test, whatever the bag holds.
void openPart(std::int32_t part) {
  using Kind = CommanderEquipManager::Kind;
  const auto& manager = the<CommanderEquipManager>();
  const bool onlySuitPiecesFit = !manager.getBodyEquipInfo(part) &&
                                 !manager.isBetterEquipByEquipType(Kind::Loose, part) &&
                                 manager.isBetterEquipByEquipType(Kind::Suit, part);
  open(CommanderEquipPartMod{part, onlySuitPiecesFit ? 2 : 1});
}

NodeRef slot(std::int32_t part) {
  const auto& manager = the<CommanderEquipManager>();
  // The icon gets the part as well as the piece, because the piece is null when nothing is worn
  // there. The dot tells of a better piece in the bag.
  auto place = column({.gap = 2, .along = Align::Start, .height = 146},
                      {withDot(pieceIcon(manager.getBodyEquipInfo(part), part, 96),
                               manager.isBetterEquipOfBagByPart(part)),
                       make<Label>(manager.getPartName(part), look::outlinedText(16))});
  onTap(*place, [part] { openPart(part); });
  return place;
}

// Three parts in a row, counted from the given one: 1 gives parts 1, 2 and 3, and 4 gives 4, 5 and
// 6.
NodeRef slots(std::int32_t first) {
  return column({.gap = 6}, {slot(first), slot(first + 1), slot(first + 2)});
}

NodeRef figure() {
  const Size stage = heroSize(526);
  // The figure takes 84 percent of the stage but at most 540: a stage 600 high gives 504, while
  // one of 700 would give 588 and is held at 540.
  auto bust = commanderFigure(std::min(stage.height * 0.84f, 540.f));
  auto name =
      look::honour(role().jueSeMing + " " + getLang("codeWord_132", the<RoleManager>().getLevel()));
  return showcase(
      3, stage, column({.along = Align::End}, {bust}),
      {row({.padding = {16, 18}, .across = Align::Start}, {slots(1), space(), slots(4)}),
       column({.padding = {14, 4}, .along = Align::End, .across = Align::Fill},
              {nameAndPower(name, role().zhanDouLi)}),
       row({.gap = 10, .padding = {14, 6}, .across = Align::End},
           {sideButton("locked-chest", "lottery_button", [] { open(EquipLotteryMod{}); }),
            helpButton("CommanderEquipPanel:onClickTips", "zhuangbeitips"), space()})});
}

// Every property that some piece has, each once however many add to it.
NodeRef totals() {
  // The order is by falling property id, as the map compares with greater.
  std::map<std::int32_t, std::int64_t, std::greater<>> sum;
  // Puts in a zero for each property first, so that one without any bonus still gets its line.
  // This must come before the adding, since it assigns and would wipe the sums.
  for (const auto& piece : config<EquipTableCfg>())
    for (const auto& bonus : piece.shuxing0) sum[bonus.id] = 0;
  // Adds instead of assigning, so two entries of 30 and 20 for one property show as a single 50.
  for (const auto& [property, value] : the<CommanderEquipManager>().getBonuses())
    sum[property] += value;
  Nodes lines;
  for (const auto& [property, value] : sum) lines.push_back(propertyLine(property, double(value)));
  return inColumns(std::move(lines), 2);
}

// The suits of which the commander wears a piece, or else the first one to aim for.
Nodes suits() {
  auto& manager = the<CommanderEquipManager>();
  const auto worn = manager.getWorn();
  const auto all = manager.getShopEquipSuitList();
  Nodes shown;
  // Adds one suit as a pair, its heading and then its texts, with the star lines after the bonus
  // lines.
  const auto show = [&](const TaozhuangCfg& suit) {
    auto lines = suitBonusLines(suit, worn, SuitValues::AsWorn);
    std::ranges::move(suitStarLines(suit, worn), std::back_inserter(lines));
    shown.insert(shown.end(), {suitHeading(suit, worn), suitTexts(lines)});
  };
  for (const auto* suit : all)
    if (suitWorn(suit->id, worn) > 0) show(*suit);
  // Runs after the loop, because only then is it known that no suit is worn. With an empty suit
  // list nothing is added, and the section shows the totals alone.
  if (shown.empty() && !all.empty()) show(*all.front());
  return shown;
}

NodeRef content() {
  Nodes parts = suits();
  parts.insert(parts.begin(), {look::sectionHead(getLang("equip_totals")), totals()});
  return column({.padding = {0, 3, 0, 0}, .across = Align::Fill},
                {figure(), section(std::move(parts))});
}

NodeRef bar() {
  using look::ButtonKind;
  const auto& manager = the<CommanderEquipManager>();
  const auto& name = manager.getCurFananName();
  auto loadout =
      wideButton("commander_10160", [] { open(EquipFangAnMod{}); }, ButtonKind::Blue, 196);
  // The button keeps its general caption until the loadout in use has a name.
  if (!name.empty()) loadout->setText(name);
  loadout->setName("loadouts");
  auto collection = wideButton(
      "common_10004", [] { open(CommanderEquipCollectionMod{}); }, ButtonKind::Blue, 196);
  collection->badge().setDot(manager.getCollectActivityNum() > 0);
  return look::bottomBar(
      {wideButton(
           "commander_10226", [] { open(CommanderEquipShopMod{}); }, ButtonKind::Yellow, 196),
       loadout, collection});
}

}  // namespace

// Passes the functions themselves, not finished nodes, so that the page can build its parts again.
CommanderEquipPanel::CommanderEquipPanel() : ScrollPage(content, bar) {}

// The list follows what the page draws: pieces, loadout name, collection dot, level and power.
// Whoever adds a new kind of data to the page needs to add its message here too.
void CommanderEquipPanel::registerAll() {
  refreshOn<CmderEquipBagRsp, CmderEquipBagNotify, CmderEquipCollNotify, CmderEquipFormationListRsp,
            CmderEquipFormationRenameRsp, CmderEquipFormationUseRsp, BagChangeNotify,
            PlayerAttrNotify>();
}

}  // namespace kite
