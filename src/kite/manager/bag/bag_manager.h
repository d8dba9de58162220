#pragma once
#include <map>
#include <set>

#include "kite/config/bag/item.h"
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/kit/things.h"
#include "kite/message/bag/bag.h"

namespace kite {

enum class BagTab : std::uint8_t { All = 1, Resources, Boosts, Other };
enum class EquipTab : std::uint8_t { Parts = 1, Chips, Materials };
enum class NeedColor : std::uint8_t { No, Yes };

// The player's three bags as the server tells them, what is known of every item, and the use of
// items (item_use.cpp).
class BagManager final : public BaseManager {
 public:
  using Items = std::vector<ItemData>;

  // What the tables say; none of an unknown item.
  static const DaoJbiaoCfg* getItemConfig(std::int32_t itemId);
  static const DaoJlibaoCfg* getItemPackage(std::int32_t itemId);
  static const ShengChanJiaSuCfg* getSpeedUpItemCfg(std::int32_t itemId);
  static std::string getItemName(std::int32_t itemId, NeedColor needColor = NeedColor::Yes);

  // The base bag. Resources are attributes of the player and count as owned items.
  Items getBaseBagItemsBySort(BagTab tab) const;
  const ItemData* getItemData(std::int32_t itemId) const;
  std::int64_t getBaseItemAmount(std::int32_t itemId) const;
  Items getMagnetList() const;  // stones for the commander's equipment
  std::int64_t getPirateItemNum() const;
  bool hasEnergyItem() const;
  // Ids of owned items for timers of a type, and of those that fit any timer before them.
  std::vector<std::int32_t> getItemSpeedUpList(std::int32_t type);
  std::vector<std::int32_t> getSpeedUpItemList(std::int32_t type);

  // Places that gained something since the player last closed the bag.
  bool isNewItem(std::int32_t pos) const;
  int getBaseBagStackNum() const { return int(_session->marks.size()); }
  void clearNewBagData() { _session->marks.clear(); }

  // The equipment bag: positions up to 1000 are parts that a weapon wears.
  Items getEquipBagData(EquipTab tab) const;
  Items getEquipBagArr(EquipTab tab) const;  // without those
  const ItemData* getEquipDataByPos(std::int32_t pos) const { return _session->equip.find(pos); }
  std::int64_t getEquipAmount(std::int32_t itemId) const;
  std::int32_t getMaxCapacity() const { return _session->equipCap; }

  // The part bag: crystals, loose or set into the holes of the six positions of a formation.
  Items getZWBagDataByZWPos(int position) const;
  Items getZWBagAllData() const;
  int getZWBagLen(int position) const { return int(getZWBagDataByZWPos(position).size()); }
  Items getYuanJingBagData() const;

  void reqGetBagInfo() { request(BagInfoReq{}); }
  void reqHunterPanelReq() { request(HunterPanelReq{}); }

  // Not if it is only needed elsewhere, or leads to a window that does not exist.
  static bool isUsable(const DaoJbiaoCfg& item);
  // Why the player can't use it yet, or has no use for it. Empty: nothing is in the way.
  static std::string whyUseless(const DaoJbiaoCfg& item);
  // What happens when the player uses what lies in a place: it is spent, perhaps after a question
  // or a choice, or leads to where it is spent. A red packet may be for somebody.
  void toUseItem(const ItemData& entry, std::int64_t targetRoleId = 0);
  // Spends one, or asks how many.
  void toRequestUseItems(const ItemData& entry, std::int32_t index = 0);
  // Sends nothing while it waits for an answer, nor when the place holds something else by now.
  bool reqUsingItems(const ItemData& entry, std::int64_t count = 1, std::int32_t index = 0);

 private:
  struct Session {
    static bool isGone(const ItemData& item) { return item.count <= 0; }
    KeyedList<ItemData> base{{.key = &ItemData::pos, .gone = isGone}};
    KeyedList<ItemData> equip{{.key = &ItemData::pos, .gone = isGone}};
    KeyedList<ItemData> parts{{.key = &ItemData::pos, .gone = isGone}};
    std::int32_t equipCap = 0;
    std::map<std::int32_t, bool> marks;  // by place: whether it still shows as new
    std::set<std::int32_t> unknown;      // items that were reported
  };
  void registerAll() override;
  void updateBagDatasInfo(BagChangeNotify& change);
  void mark(const ItemData& change);
  void reportUnknown(const Items& items);
  Thing thing(std::int32_t itemId) const;
  std::int64_t amountOf(std::int32_t itemId) const;

  void registerUse();
  void askToUse(const ItemData& entry, std::string name, std::string text);
  void toMigrate(const ItemData& entry);
  void toUseWeekCard(const DaoJbiaoCfg& item);

  PerLogin<Session> _session{this};
  TableIndex<ShengChanJiaSuCfg> _speedUps{{.group = &ShengChanJiaSuCfg::type}};
};

}  // namespace kite
