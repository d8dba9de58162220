#include "kite/config/build/centre_reward.h"
#include "kite/config/service/shop.h"
#include "kite/event/service/helper.h"
#include "kite/event/service/mall.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/bag/red_packet_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/service/helper_manager.h"
#include "kite/module/build_module/build_details.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/officer/draw.h"
#include "kite/rule/service/ways.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"

namespace kite {

using namespace engine;

namespace {

// Rows of newxiaozhushouCfg.
enum Advice : std::int32_t {
  UpgradeMines = 2,
  UpgradeGemMines = 5,
  UpgradeCentre = 2301,
  OfficerDraw = 9004,
  UpgradeWarehouse,
  UpgradeDepot,
  UpgradeAcademy,
  BuildMine
};

constexpr std::int32_t bagWindow = 5;

using Way = newxiaozhushouCfg;

Way wayNamed(Advice id) { return *config<Way>().find(id); }

// Whether using something from the bag gives it.
bool isInBag(std::int32_t itemId) {
  return std::ranges::any_of(
      the<BagManager>().getBaseBagItemsBySort(BagTab::All), [=](const ItemData& entry) {
        const auto* inside = BagManager::getItemPackage(entry.itemId);
        return inside &&
               std::ranges::count(inside->item_list, itemId, &DaoJlibaoCfg::Entry::id) > 0;
      });
}

bool awaitsFromCentre(std::int32_t itemId) {
  const auto level = ownedAmount(NeedKind::Level, ControlCentre);
  for (const auto& reward : config<ZHZXjiangliCfg>())
    if (reward.id > level && std::ranges::count(reward.jiangli, itemId, &ItemCount::id) > 0)
      return true;
  return false;
}

// What helps in place of an advice that can't be followed yet, or wouldn't help.
std::optional<Way> helpful(const Way& way, std::int32_t itemId, std::int64_t needed) {
  const auto& base = the<BuildManager>();
  if (way.id == OfficerDraw && ownedAmount(NeedKind::Level, Academy) < officerDrawAcademyLevel)
    return wayNamed(UpgradeAcademy);
  if (way.id == UpgradeCentre && !awaitsFromCentre(itemId)) return {};
  if (way.module == bagWindow && !isInBag(itemId)) return {};
  if (way.id != UpgradeMines && way.id != UpgradeGemMines) return way;
  if (hasIdleMines(itemId) || doMinesStopBelow(needed, itemId))
    return wayNamed(storageToUpgrade() == Depot ? UpgradeDepot : UpgradeWarehouse);
  if (std::ranges::any_of(minesOf(itemId), [](auto& mine) { return bool(nextStep(mine)); }))
    return way;
  if (base.hasEmptyResource() == 0) return {};
  auto building = wayNamed(BuildMine);
  building.index = base.hasEmptyResource();
  return building;
}

// What can be done about a shortage. A storage that is too small is its reason and comes first;
// what isn't built yet comes last.
std::vector<Way> waysOut(std::int32_t itemId, std::int64_t needed) {
  std::vector<Way> ways;
  for (const auto& way : waysToGet(itemId))
    if (auto found = helpful(way, itemId, needed)) ways.push_back(*std::move(found));
  std::ranges::stable_sort(ways, {}, [](const Way& way) {
    if (way.id == UpgradeWarehouse || way.id == UpgradeDepot) return 0;
    return way.building == 0 || the<BuildManager>().getTaskBuildObjByType(way.building) != 0 ? 1
                                                                                             : 2;
  });
  return ways;
}

}  // namespace

// What can be done to get something, with the ways there.
class HelperModule final : public DialogModule {
  NodeRef initUI() override {
    const auto& asked = loadData<HelperMod>();
    const bool isForPackets = asked.funType == RedPacketManager::helperTopic;
    setTitle(getLang(isForPackets ? "bag_1008" : "helper_title"));
    std::vector<NodeRef> rows;
    for (const auto* advice : the<HelperManager>().getAdvice(asked.funType))
      rows.push_back(adviceRow(*advice));
    for (const auto& way : waysOut(asked.itemId, asked.needed)) rows.push_back(adviceRow(way));
    if (isForPackets)
      for (const auto& packet : RedPacketManager::getOwnedPackets())
        rows.push_back(packetRow(packet));
    if (rows.empty()) rows.push_back(make<Label>(getLang("helper_none"), look::quietText()));
    if (asked.itemId != 0) rows.insert(rows.begin(), shortage({asked.itemId, asked.needed}));
    return column({.gap = 8, .padding = 16, .across = Align::Fill}, std::move(rows));
  }
  NodeRef packetRow(const ItemData& packet) {
    const auto use = [this, packet] {
      the<BagManager>().toUseItem(packet, loadData<HelperMod>().roleId);
      close();
    };
    auto line = itemRow({packet.itemId, packet.count});
    line.right = look::button(getLang("bag_1006"), use, {.width = 110});
    return infoRow(std::move(line));
  }

  NodeRef adviceRow(const newxiaozhushouCfg& advice) {
    const Jump jump{.building = advice.building,
                    .module = advice.module,
                    .loadData = {{"index", advice.index},
                                 {"page", advice.page},
                                 {"item", loadData<HelperMod>().itemId}}};
    const auto leave = [this, jump, item = loadData<HelperMod>().itemId,
                        needed = loadData<HelperMod>().needed] {
      if (!go(jump)) return;
      close();
      // The shop's list is long, and the player has come for one thing.
      if (isOpen<StoreMod>() && config<ShopCfg>().find(item))
        open(StoreBuyMod{item, needed - the<BagManager>().getBaseItemAmount(item)});
    };
    return infoRow({.left = look::item(1, advice.icon),
                    .title = getLang(advice.name),
                    .text = getLang(advice.text),
                    .right = advice.module == 0
                                 ? nullptr
                                 : look::button(getLang("kit_go"), leave,
                                                {.kind = look::ButtonKind::Blue, .width = 96})});
  }
};
const ModuleRow<HelperModule, HelperMod> row{{.number = 18}};

}  // namespace kite
