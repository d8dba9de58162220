#include "engine/sprite.h"
#include "kite/config/skill.h"
#include "kite/event/role.h"
#include "kite/event/ship.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/item_compoment.h"
#include "kite/kit/lang.h"
#include "kite/kit/main_icon.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/bag_manager.h"
#include "kite/manager/battle_ship_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/manager/ship_manager.h"
#include "kite/message/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/ship_module/ship_pages.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/item.h"
#include "look/scenery/spotlight.h"
#include "look/scenery/units.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

constexpr Size stageSize{640, 300};
constexpr int qualityTab = 3;

bool isQualityOpen() { return the<RoleManager>().getLevel() >= GameDef::SHIP_QUALITY_LIMIT; }

BagManager::Items piecesInBag() {
  auto pieces = the<BagManager>().getBaseBagItemsBySort(BagTab::All);
  std::erase_if(pieces, [](auto& item) { return !config<HangMuSkillCfg>().find(item.itemId); });
  return pieces;
}

NodeRef skillOf(const Carrier& ship) {
  const auto* skill = config<SkillCfg>().find(ship.row->add_skill.front());
  if (!skill) return nullptr;
  auto icon = look::item(skill->pinzhi, skill->icon, {}, 58);
  const std::string text =
      colored(getLang(skill->name), getQualityColor3b(skill->pinzhi)) + "\n" + getLang(skill->dec);
  onTap(*icon, [text] { the<AlertManager>().showPureTextTipsAlert({"shipSkill", text}); });
  return icon;
}

NodeRef warshipsOf(const Carrier& ship) {
  auto icon = look::item(3, "battleship", std::to_string(ship.warships.size()), 58);
  icon->setName("warships");
  onTap(*icon, [index = ship.data.index] {
    if (the<BattleShipManager>().isOpen()) open(BattleShipDetailMod{.ship = index});
  });
  return icon;
}

NodeRef powerOf(const Carrier& ship) {
  return row({.gap = 4},
             {make<Sprite>(look::icon("power-lightning", 24, {look::brassShades, 1.4f, 0})),
              make<Label>(formatNumber(double(shipStrength(ship))), look::titleText(22))});
}

NodeRef stageOf(const Carrier& ship) {
  const auto& data = ship.data;
  const int quality = ship.row->color;
  auto state = data.status == 0 ? nullptr
                                : make<Label>(getLang("ship_away"),
                                              look::outlinedText(18, look::palette::amber));
  auto corners = row({.gap = 12, .padding = 14, .across = Lie::Start},
                     {skillOf(ship), space(), state, warshipsOf(ship)});
  auto picture = make<Sprite>(look::shipPicture(look::UnitKind::Carrier, quality, 420));
  auto name = column({.padding = {0, 0, 0, 14}, .along = Lie::End},
                     {look::honour(ShipManager::getShipName(*ship.row, data.name, data.grade))});
  auto power = column({.padding = 14, .along = Lie::End, .across = Lie::End}, {powerOf(ship)});
  return stack({.width = stageSize.width, .height = stageSize.height},
               {make<Sprite>(look::spotlight(quality, stageSize)),
                grow(column({.padding = {0, 8, 0, 0}, .along = Lie::Start}, {picture})),
                grow(corners), grow(name), grow(power)});
}

}  // namespace

// The player's carriers: a card for each, and what can be done with the chosen one.
class ShipModule final : public TabUIModule {
 public:
  ShipModule() { setTitle(getLang("ship_title")); }

 private:
  std::vector<Tab> getTabs() override {
    const auto page = [this](auto make) {
      return nodePage([=, this]() -> NodeRef {
        const auto ship = the<ShipManager>().carrier(_index);
        return ship ? make(*ship) : nullptr;
      });
    };
    const auto gate = [] {
      if (!isQualityOpen()) the<TipsWordManager>().showKey("army_49", GameDef::SHIP_QUALITY_LIMIT);
      return isQualityOpen();
    };
    return {{"ship_tab_upgrade", page(shipUpgradePage)},
            {"ship_tab_equip",
             listPage(
                 piecesInBag, [this](auto& piece) { return pieceCell(piece); }, "ship_no_pieces",
                 {.gap = 8, .padding = {14, 4}}, [this] { return slots(); })},
            {.label = "ship_tab_quality", .page = page(shipQualityPage), .gate = gate},
            {"ship_tab_refit", page(shipRefitPage)}};
  }
  int firstTab() const override {
    const int wanted = loadData<ShipMod>().param1;
    return wanted == qualityTab && !isQualityOpen() ? 1 : wanted;
  }
  void registerAll() override {
    refreshOn<ShipInfoRsp, ShipDataNotify, ShipInfoNotify, ShipBuyRsp, ShipUpgradeRsp,
              ShipDismantleRsp, ShipQualityChangeRsp, ShipQualityRecoverRsp, ShipGaiZaoRsp,
              ShipChangeGenerationRsp, ShipFleetWarShipNotify, BagChangeNotify,
              EventName::BASE_RESOURCE_CHANGE>();
    on<ShipAddWeaponRsp>([this] {
      if (const auto* ship = the<ShipManager>().getShipDataByIndex(_index)) choose(*ship);
      refresh();
    });
  }

  NodeRef initUI() override {
    return column({.across = Lie::Fill}, {_cards, _stage, grow(TabUIModule::initUI())});
  }
  void doLoad() override {
    const auto ships = the<ShipManager>().getShipDatasInOrder(ShipManager::Order::Power);
    const auto wanted = std::size_t(loadData<ShipMod>().index - 1);
    if (ships.empty()) {  // nothing to show but what is on sale
      open(ShipBuildMod{});
      return close();
    }
    choose(ships[wanted < ships.size() ? wanted : 0]);
    TabUIModule::doLoad();
  }
  void doRefresh() override {
    const auto ship = the<ShipManager>().carrier(_index);
    if (!ship) return close();
    _cards->removeChildren();
    _cards->add(shipCards(_index, [this](auto& chosen) {
      choose(chosen);
      refresh();
    }));
    _stage->removeChildren();
    _stage->add(stageOf(*ship));
    TabUIModule::doRefresh();
  }

  // New equipment goes into the first free slot unless the player chooses another.
  void choose(const ShipData& ship) {
    _index = ship.index;
    const auto* row = config<HangMuCfg>().find(ship.id);
    _slot = std::min(int(ship.weaponList.size()) + 1, row ? row->jinengshangxian : 1);
  }
  NodeRef slots() {
    const auto ship = the<ShipManager>().carrier(_index);
    if (!ship) return nullptr;
    const auto& pieces = ship->data.weaponList;
    std::vector<NodeRef> icons;
    for (int slot = 1; slot <= ship->row->jinengshangxian; ++slot) {
      const bool isFree = std::size_t(slot) > pieces.size();
      Ref<look::ItemFrame> icon =
          isFree ? look::item(1, "health-normal") : itemIcon({pieces[std::size_t(slot) - 1], 0});
      icon->setSelected(slot == _slot);
      onTap(*icon, [this, chosen = std::min(slot, int(pieces.size()) + 1)] {
        _slot = chosen;  // slots are filled without gaps
        refresh();
      });
      icons.push_back(icon);
    }
    return row({.gap = 12, .padding = {0, 12}}, std::move(icons));
  }
  // It goes into the chosen slot; all others keep what they have.
  NodeRef pieceCell(const ItemData& piece) {
    auto info = itemRow({piece.itemId, piece.count});
    info.text = propertyText(config<HangMuSkillCfg>().find(piece.itemId)->shuxing);
    info.right = look::button(getLang("ship_fit"), [this, id = piece.itemId] {
      const auto ship = the<ShipManager>().carrier(_index);
      std::vector<std::int32_t> others;
      for (int slot = 1; ship && slot <= ship->row->jinengshangxian; ++slot)
        if (slot != _slot) others.push_back(slot);
      the<ShipManager>().reqAddShipWeapon(_index, id, std::move(others));
    });
    return infoRow(std::move(info));
  }

  const BoxRef _cards = stack({});
  const BoxRef _stage = stack({});
  std::int32_t _index = 0;
  int _slot = 1;
};
const ModuleRow<ShipModule, ShipMod> table{{.number = 50}};
const MainEntry<ShipMod> entry{{.name = "main_fleet", .icon = "carrier", .order = 3}};

}  // namespace kite
