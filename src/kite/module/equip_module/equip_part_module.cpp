#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/equip_module/piece_view.h"
#include "kite/module/node_page.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "look/widgets/panel.h"

// The windows of a part of the body, and of one piece.
namespace kite {
namespace {

using namespace engine;

NodeRef wayOn(const char* key, std::function<void()> press, bool isPossible, std::string whyNot) {
  auto button = look::button(
      getLang(key),
      isPossible ? std::move(press) : [whyNot] { the<TipsWordManager>().showWord(whyNot); },
      {.width = 136, .textSize = 18});
  button->setGrayLook(!isPossible);
  return button;
}

// To the steps in which a piece rises.
Nodes steps(const ItemData& piece, const EquipTableCfg& row) {
  const auto pos = piece.pos;
  const auto atTop = getLang("equip_atTop");
  const bool canBeFiner = !row.shengpin_cost1.empty() && raisedQuality(piece) == 0;
  return {wayOn(
              "equip_strength", [pos] { open(CommanderEquipStrengthMod{pos}); },
              piece.level < row.qianghua_max, atTop),
          wayOn(
              "equip_upgrade", [pos] { open(CommanderEquipUpgradeMod{pos}); },
              config<EquipQianghuaCfg>().find(piece.diy + 1), atTop),
          withDot(wayOn(
                      "equip_quality", [pos] { open(CommanderEquipUpQualityMod{pos}); },
                      mayRaiseQuality(piece),
                      canBeFiner ? getLang("equip_qualityNeeds", starsToRaise, upgradesToRaise)
                                 : atTop),
                  CommanderEquipManager::isCanUpgradeQuality(piece))};
}

NodeRef wornPiece(const ItemData& piece, const EquipTableCfg& row) {
  Nodes buttons = steps(piece, row);
  buttons.push_back(look::button(getLang("equip_takeOff"), [piece] { putOnOrOff(piece); },
                                 {.kind = look::ButtonKind::Blue, .width = 136, .textSize = 18}));
  return look::panel(
      {.gap = 12, .padding = 16, .across = Lie::Fill},
      {presented(pieceQuality(piece), pieceIcon(&piece, row.buwei, 116),
                 itemThing(piece.itemId).name),
       pieceLines(piece), holes(piece, 72), engine::row({.gap = 8}, std::move(buttons))},
      look::picture::PanelKind::Brackets);
}

NodeRef emptyPlace(std::int32_t part) {
  return look::panel({.gap = 12, .padding = 16, .across = Lie::Fill},
                     {presented(1, pieceIcon(nullptr, part, 116), getLang("commander_10153")),
                      note(getLang("equip_choose"))},
                     look::picture::PanelKind::Brackets);
}

NodeRef partContent(std::int32_t part) {
  using Kind = CommanderEquipManager::Kind;
  auto& manager = the<CommanderEquipManager>();
  const auto* worn = manager.getBodyEquipInfo(part);
  const auto* row = worn ? config<EquipTableCfg>().find(worn->itemId) : nullptr;
  Nodes parts{row ? wornPiece(*worn, *row) : emptyPlace(part),
              look::sectionHead(getLang("commander_10200"))};
  const auto inBag = manager.getBagEquipInfo(Kind::All, part);
  for (const auto& piece : inBag) parts.push_back(bagPieceRow(piece));
  if (inBag.empty())
    parts.push_back(look::inset({.height = 70}, {richText(getLang("equip_noneInBag"))}));
  parts.push_back(look::sectionHead(getLang("equip_shop")));
  for (auto kind : {Kind::Loose, Kind::Suit})
    for (const auto* offer : manager.getEquipShopCfg(kind))
      if (offer->buwei == part) parts.push_back(shopPieceRow(*offer));
  return section(std::move(parts), 10);
}

// What can be done with a piece of the bag.
NodeRef bagActions(const ItemData& piece, const EquipTableCfg& row) {
  auto wear = wideButton("equip_wear", [piece] { putOnOrOff(piece); });
  wear->setGray(row.level > the<RoleManager>().getLevel());
  return engine::row(
      {.gap = 12, .padding = {0, 6, 0, 0}},
      {wideButton(
           isRaised(piece) ? "talent_reset" : "equip_decompose",
           [piece] { open(CommanderEquipDecomposeMod{piece}); }, look::ButtonKind::Red),
       wear});
}

// Another player may have written every number of a shared piece.
NodeRef pieceSheet(const CommanderSuitEquipShareMod& mod) {
  const auto& manager = the<CommanderEquipManager>();
  const auto whose = mod.shareType == 0 ? Whose::Own : Whose::Foreign;
  const auto* told = whose == Whose::Own ? manager.getEquipInfo(mod.itemData.pos) : &mod.itemData;
  const auto piece =
      told && told->itemId == mod.itemData.itemId ? checkedPiece(*told) : std::nullopt;
  if (!piece) return nullptr;
  const auto& row = *config<EquipTableCfg>().find(piece->itemId);
  const auto* suit = config<TaozhuangCfg>().find(row.tztype);
  const auto worn = whose == Whose::Own ? manager.getWorn() : checkedWorn(mod.bodyEquipList);
  return sheet(
      {presented(pieceQuality(*piece), pieceIcon(&*piece, row.buwei, 116), itemThing(row.id).name),
       note(getLang("equip_where", manager.getPartName(row.buwei), row.level)), pieceLines(*piece),
       holes(*piece, 64, whose), suit ? suitLines(*suit, worn) : nullptr,
       whose == Whose::Own && !isWorn(*piece) ? bagActions(*told, row) : nullptr});
}

NodeRef decomposeSheet(const CommanderEquipDecomposeMod& mod) {
  const auto* piece = the<CommanderEquipManager>().findAgain(mod.itemData);
  const auto* row = piece ? config<EquipTableCfg>().find(piece->itemId) : nullptr;
  if (!row || isWorn(*piece)) return nullptr;
  const bool resets = isRaised(*piece);
  const auto confirm = [piece = *piece, resets] {
    ask({.name = resets ? "CommanderEquipResetModule.onBtnClick"
                        : "CommanderEquipDecomposeModule.onBtnClick",
         .text = getLang(resets ? "commander_10230" : "equip_5", pieceName(piece)),
         .yes = [piece] { the<CommanderEquipManager>().reqCmderEquipDecomposeReq(piece); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         .lock = true});
  };
  const auto returns = returnsOf(*piece);
  return sheet(
      {presented(pieceQuality(*piece), pieceIcon(piece, row->buwei, 116), itemThing(row->id).name),
       look::sectionHead(getLang("equip_decompose_tip")),
       returns.empty() ? note(getLang("commander_10188"))
                       : rewards(returns, {.columns = 5, .names = true}),
       centred(getLang(resets ? "equip_resetNote" : "commander_10135"),
               look::bodyText(17, COLOR_5)),
       engine::row({.gap = 12}, {wideButton("equip_keep", closeModule<CommanderEquipDecomposeMod>,
                                            look::ButtonKind::Blue),
                                 wideButton(resets ? "talent_reset" : "equip_decompose", confirm,
                                            look::ButtonKind::Red)})});
}

const auto onePiece = sheetWindow<CommanderSuitEquipShareMod>(
    {.title = "equip_piece_title",
     .content = pieceSheet,
     .refreshOn = messages<CmderEquipBagNotify, BagChangeNotify>()});
const auto decompose =
    sheetWindow<CommanderEquipDecomposeMod>({.title = "commander_10136",
                                             .content = decomposeSheet,
                                             .refreshOn = messages<CmderEquipBagNotify>()});

}  // namespace

// One part of the body: what is worn there, and below it what could be.
class CommanderEquipPartModule final : public TabUIModule {
  std::int32_t part() const {
    return std::clamp(loadData<CommanderEquipPartMod>().part, 1, bodyParts);
  }
  std::vector<Tab> getTabs() override {
    setTitle(the<CommanderEquipManager>().getPartName(part()));
    return {{"commander_10200", scrollPage([this] { return partContent(part()); })}};
  }
  void registerAll() override { refreshOn<CmderEquipBagNotify, BagChangeNotify>(); }
};
const ModuleRow<CommanderEquipPartModule, CommanderEquipPartMod> partRow;

}  // namespace kite
