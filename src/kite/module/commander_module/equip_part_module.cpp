/*
 * Shows one part of the body: the worn piece with its actions on top, and below it two tabs, one
 * with the pieces of the bag for this part and one with those on sale. Every action either sends a
 * request through the manager or opens another module by the position of the piece. The bag and
 * strength messages then bring doRefresh(), which rebuilds the upper half and hands on to the base
 * class for the tabs.
 */
#include "kite/event/commander.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/costs.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/manager/commander_equip_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/message/bag.h"
#include "kite/module/commander_module/piece_view.h"
#include "kite/module/data_window.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

std::string levelNeeded(const EquipTableCfg& row) {
  // Reaching the level is enough: a piece from level 30 is open at 30. The grey of the wear button
  // follows the same rule.
  const bool open = row.level <= the<RoleManager>().getLevel();
  return colored(getLang("equip_fromLevel", row.level), open ? COLOR_7 : COLOR_6);
}

NodeRef bagRow(const ItemData& piece) {
  const auto* row = config<EquipTableCfg>().find(piece.itemId);
  auto wear =
      look::button(getLang("equip_wear"),
                   [pos = piece.pos] { the<CommanderEquipManager>().reqCmderEquipOnOffReq(pos); },
                   {.width = 116});
  wear->setGray(row->level > the<RoleManager>().getLevel());
  return infoRow({.left = pieceIcon(&piece, row->buwei, 72),
                  .title = pieceName(piece),
                  .text = levelNeeded(*row),
                  .under = engine::row({.width = 370}, {grow(pieceLines(piece))}),
                  .right = wear});
}

void askToBuy(std::int32_t itemId) {
  ask({.name = "CommanderEquipPartModule:buy",
       .text = getLang("equip_askBuy", itemThing(itemId).name),
       .yes = [itemId] { the<CommanderEquipManager>().reqCmderEquipBuyReq(itemId); }});
}

NodeRef shopRow(const EquipTableCfg& row) {
  // Goods on sale are no item of the bag yet, so one is made up from the row, just for icon and
  // name.
  const ItemData fresh{.itemId = row.id, .count = 1};
  // Needs at least one entry in buy_cost; the first is the price shown on the button.
  const auto& price = row.buy_cost.front();
  auto buy = look::button(getLang("equip_buy"), [id = row.id] { askToBuy(id); },
                          {.kind = look::ButtonKind::Green, .width = 116});
  buy->setDetail(formatNumber(double(price.count)), itemThing(price.id).icon);
  return infoRow({.left = pieceIcon(&fresh, row.buwei, 72),
                  .title = pieceName(fresh),
                  .text = levelNeeded(row),
                  .right = buy});
}

}  // namespace

// One part of the body: what is worn there, and below it what could be.
class CommanderEquipPartModule final : public TabUIModule {
  using Kind = CommanderEquipManager::Kind;

  // A part of 0 or below, as when none was given, falls back to part 1.
  std::int32_t part() const { return std::max(1, loadData<CommanderEquipPartMod>().part); }

  std::vector<Tab> getTabs() override {
    // The pages get functions instead of finished lists, so that each call reads the bag and the
    // part as they are then.
    const auto owned = [this] {
      return the<CommanderEquipManager>().getBagEquipInfo(Kind::All, part());
    };
    const auto offers = [this] {
      // The rows are copied, so the list holds its own and not pointers into the shop's tables.
      // Suits come before loose pieces.
      std::vector<EquipTableCfg> rows;
      for (auto kind : {Kind::Suit, Kind::Loose})
        for (const auto* row : the<CommanderEquipManager>().getEquipShopCfg(kind))
          if (row->buwei == part()) rows.push_back(*row);
      return rows;
    };
    const ListStyle style{.heights = ListStyle::Heights::Own, .gap = 8, .padding = 14};
    return {{"commander_10200", listPage(owned, bagRow, "equip_noneInBag", style)},
            {"equip_shop", listPage(offers, shopRow, {}, style)}};
  }
  void registerAll() override {
    refreshOn<CmderEquipBagNotify, CmderEquipStrengthRsp, BagChangeNotify>();
  }

  NodeRef initUI() override {
    // The tabs of the base class are kept whole and take the height that the worn piece leaves
    // over.
    return column({.gap = 10, .across = Lie::Fill}, {_worn, grow(TabUIModule::initUI())});
  }
  void doRefresh() override {
    const auto& manager = the<CommanderEquipManager>();
    setTitle(manager.getPartName(part()));
    // _worn itself stays in the layout; only its child is exchanged, for the piece or for the
    // empty place.
    _worn->removeChildren();
    const auto* piece = manager.getBodyEquipInfo(part());
    _worn->add(piece ? wornPiece(*piece) : emptyPlace());
    TabUIModule::doRefresh();
  }

  NodeRef emptyPlace() const {
    return column({.gap = 8, .height = 170},
                  {pieceIcon(nullptr, part(), 110),
                   make<Label>(getLang("commander_10153"), look::quietText())});
  }
  NodeRef wornPiece(const ItemData& piece) const {
    auto name = make<Label>("", look::bodyText(22));
    name->setRich(pieceName(piece));
    const auto rise = [](const char* text, std::function<void()> press) {
      return look::button(getLang(text), std::move(press), {.width = 132, .textSize = 17});
    };
    // Copied for the buttons, which outlive the reference to the piece.
    const auto pos = piece.pos;
    const auto* cfg = config<EquipTableCfg>().find(piece.itemId);
    auto star = rise("equip_strength", [pos] { open(CommanderEquipStrengthMod{pos}); });
    auto upgrade = rise("equip_upgrade", [pos] { open(CommanderEquipUpgradeMod{pos}); });
    auto quality = rise("equip_quality", [pos] { open(CommanderEquipUpQualityMod{pos}); });
    // Without a row for the piece the star is greyed as well. With a qianghua_max of 10, level 9
    // can still be strengthened and level 10 cannot.
    star->setGray(!cfg || piece.level >= cfg->qianghua_max);
    quality->setGray(!mayRaiseQuality(piece));
    auto takeOff = look::button(getLang("equip_takeOff"),
                                [pos] { the<CommanderEquipManager>().reqCmderEquipOnOffReq(pos); },
                                {.kind = look::ButtonKind::Blue, .width = 132, .textSize = 17});
    return look::panel(
        {.gap = 12, .padding = 16, .across = Lie::Fill},
        {row({.gap = 16, .across = Lie::Start},
             {pieceIcon(&piece, part(), 110),
              grow(column({.gap = 8, .across = Lie::Fill}, {name, pieceLines(piece)}))}),
         row({holes(piece, 64)}), row({.gap = 8}, {star, upgrade, quality, takeOff})});
  }

  const BoxRef _worn = column({.padding = {14, 10, 14, 0}, .across = Lie::Fill}, {});
};
const ModuleRow<CommanderEquipPartModule, CommanderEquipPartMod> partRow;

}  // namespace kite
