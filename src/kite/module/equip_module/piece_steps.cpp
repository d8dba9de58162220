/*
 * Works out the next star, upgrade or quality of a piece for three step windows. Each window has a
 * function that turns its load data into a step: the piece now, a changed copy as preview, the
 * lines between them and the price. The function runs on the current state of the piece and gives
 * nothing once the piece has left its place. Sending passes just the position of the piece.
 */
#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/equip_module/suit_view.h"
#include "kite/module/step_window.h"

// The windows in which a piece gets its next star, upgrade or quality.
namespace kite {
namespace {

using namespace engine;

// Needs a piece whose item id has a row. The step functions make sure of it through currentPiece
// before they call this.
const EquipTableCfg& rowOf(const ItemData& piece) {
  return *config<EquipTableCfg>().find(piece.itemId);
}

NodeRef named(const ItemData& piece) {
  return column({.gap = 4}, {pieceIcon(&piece, rowOf(piece).buwei, 104),
                             richText(pieceName(piece), look::bodyText())});
}

// A piece beside what it would become.
Step between(const ItemData& piece, const ItemData& next, const std::vector<ItemCount>& price) {
  return {named(piece), named(next), pieceLines(piece, &next), needsOf(price)};
}

// The step for a piece that can't go further: no preview and no price. The remark may be null, and
// then no note is added.
Step atTheTop(const ItemData& piece, const char* remark, const char* button) {
  Step step{.now = named(piece), .lines = pieceLines(piece), .button = button, .isLast = true};
  if (remark) step.lines.push_back(note(getLang(remark)));
  return step;
}

std::optional<Step> nextStar(const CommanderEquipStrengthMod& mod) {
  const auto* piece = currentPiece(mod.itemData);
  if (!piece) return {};
  const auto& prices = rowOf(*piece).qianghua_cost;
  // The star count is also the index of the next price. With five prices, stars 0 to 4 have a next
  // step and 5 is the top; a negative count turns into a huge index and ends here too.
  if (std::size_t(piece->level) >= prices.size())
    return atTheTop(*piece, "commander_10177", "commander_10165");
  ItemData next = *piece;
  ++next.level;
  return between(*piece, next, prices[std::size_t(piece->level)]);
}

std::optional<Step> nextUpgrade(const CommanderEquipUpgradeMod& mod) {
  const auto* piece = currentPiece(mod.itemData);
  if (!piece) return {};
  // The row is that of the level to be reached, and its lists are indexed by quality counted from
  // 1. A piece of quality 3 at upgrade 4 reads row 5, entry 2. A quality of 0 wraps to a huge
  // index, which the bounds tests below catch.
  const auto* level = config<EquipQianghuaCfg>().find(piece->diy + 1);
  const auto quality = std::size_t(rowOf(*piece).pinzhi) - 1;
  if (!level || quality >= level->cost.size() || quality >= level->probability.size())
    return atTheTop(*piece, "commander_10182", "commander_10184");
  ItemData next = *piece;
  ++next.diy;
  Step step = between(*piece, next, level->cost[quality]);
  // The upgrade level itself isn't among the property lines, so it is put in front of them, and
  // the chance goes to the end.
  step.lines.insert(step.lines.begin(),
                    attributeLine(getLang("equip_strength_lv"), grouped(piece->diy),
                                  grouped(next.diy), "+1", "upgrade"));
  step.lines.push_back(
      centred(getLang("commander_10185", propertyValueText(2, level->probability[quality])),
              look::bodyText(19, COLOR_5)));
  return step;
}

std::optional<Step> nextQuality(const CommanderEquipUpQualityMod& mod) {
  const auto* piece = currentPiece(mod.itemData);
  // Loose pieces have no suit row and so no quality step.
  const auto* suit = piece ? config<TaozhuangCfg>().find(rowOf(*piece).tztype) : nullptr;
  if (!suit) return {};
  const auto& row = rowOf(*piece);
  ItemData next = *piece;
  // The preview counts as raised to one above the row's quality: 4 becomes 5.
  next.extList1 = {row.pinzhi + 1};
  Step step = raisedQuality(*piece) != 0 ? atTheTop(*piece, nullptr, "commander_10238")
                                         : between(*piece, next, row.shengpin_cost1);
  // pieceLines puts the basic properties first, so cutting to their number drops just the extras:
  // two properties and one extra go from 3 lines to 2. This must happen before the heading is
  // inserted, which would shift the lines.
  step.lines.resize(row.shuxing0.size());  // the extras have a line of their own here
  step.lines.insert(step.lines.begin(), look::sectionHead(getLang("commander_10233")));
  if (!row.shengpinextrashuxing.empty())
    step.lines.push_back(centred(getLang("commander_10236", propertyText(row.shengpinextrashuxing)),
                                 look::bodyText(18, COLOR_2)));
  step.lines.push_back(look::sectionHead(getLang("commander_10239")));
  step.lines.push_back(
      suitTexts(suitBonusLines(*suit, the<CommanderEquipManager>().getWorn(), SuitValues::Raised)));
  // Too few stars or upgrades remove the button and explain why. The manager's own test below
  // merely grays the look.
  step.hasButton = piece->level >= starsToRaise && piece->diy >= upgradesToRaise;
  if (!step.hasButton) step.blocked = getLang("commander_10237", starsToRaise, upgradesToRaise);
  step.looksGray = !CommanderEquipManager::isCanUpgradeQuality(*piece);
  return step;
}

// This must stay above the windows: objects of one source file are initialized in order, and all
// three copy it. The bag message is included because prices depend on what is owned.
const auto changes = messages<CmderEquipBagNotify, BagChangeNotify>();

const auto star = stepWindow<CommanderEquipStrengthMod>(
    {.title = "commander_10137",
     .button = "commander_10186",
     .step = nextStar,
     .send =
         [](auto& mod) { the<CommanderEquipManager>().reqCmderEquipStrengthReq(mod.itemData.pos); },
     .refreshOn = changes});

const auto upgrade = stepWindow<CommanderEquipUpgradeMod>(
    {.title = "commander_10187",
     .button = "equip_strength",
     .step = nextUpgrade,
     .send =
         [](auto& mod) { the<CommanderEquipManager>().reqCmderEquipUpgradeReq(mod.itemData.pos); },
     .refreshOn = changes,
     .isOneOfMany = true});

const auto quality = stepWindow<CommanderEquipUpQualityMod>(
    {.title = "commander_10231",
     .button = "commanderList_1054",
     .step = nextQuality,
     .send =
         [](auto& mod) {
           the<CommanderEquipManager>().reqCmderEquipUpQualityReq(mod.itemData.pos);
         },
     .refreshOn = changes});

}  // namespace
}  // namespace kite
