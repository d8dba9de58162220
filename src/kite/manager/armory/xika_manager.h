#pragma once
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/armory/energy_card.h"
#include "kite/rule/armory/energy_card.h"

namespace kite {

// The player's energy cards, pieces and card materials. The formulas stand in
// rule/armory/energy_card.h.
class XiKaManager final : public BaseManager {
 public:
  using Cards = std::vector<ItemData>;

  static bool isOpen();  // if not, the player is told why
  // Empty if the unit's cards are open, else the condition that opens them.
  static std::string getWeaponCondition(const xikawuqiCfg& unit);
  static std::string getXiKaName(std::int32_t itemId);

  // The card in a slot; one with item 0 if the slot was unlocked and is empty.
  const ItemData* getXiKaBodyInfo(std::int32_t weaponId, std::int32_t slot) const;
  const ItemData* getCard(std::int32_t pos) const;  // stored or mounted
  const ItemData* getXiKaSuiPianInfo(std::int32_t itemId) const {
    return _session->pieces.find(itemId);
  }
  const Cards& getXiKaMaterialInfo() const { return _session->materials.rows(); }
  std::int64_t getMaterialItemCount(std::int32_t itemId) const;
  bool getHaveXiKa(std::int32_t weaponId) const;
  std::int64_t getKezhiAndGuanHuanValue(std::int32_t weaponId, std::int32_t property) const;

  std::vector<const xikawuqiCfg*> getWuQiCfg(std::int32_t troopKind);
  enum class Mounted : std::uint8_t { No, Too };
  Cards getCanMosaicXiKaDatas(std::int32_t cardKind, std::int32_t troopKind, Mounted mounted) const;
  Cards getStoreXiKaData(CardStore store) const;
  // The handbook's cards for a kind of units, or for `allKinds`, by group.
  static std::map<std::int32_t, std::vector<const xikaCfg*>> getTuJianData(std::int32_t kind);
  // What a batch takes apart: of these qualities, and for these kinds of units or `allKinds`.
  Cards getDecomposeData(CardStore store, const std::vector<std::int32_t>& qualities,
                         const std::vector<std::int32_t>& kinds) const;
  std::vector<ItemCount> getComposeData(const std::vector<std::int32_t>& qualities) const;
  Cards getAdvanceData(const ItemData& card) const;

  // Red dots: a stored card is better than what a slot holds.
  bool isShowRedIcon();
  bool isShowRedIconByWeaponType(std::int32_t troopKind);
  bool isBestXiKaByWeaponId(std::int32_t weaponId, std::int32_t troopKind) const;
  bool isBestXiKaByPos(std::int32_t weaponId, std::int32_t slot, std::int32_t troopKind) const {
    return betterCard(weaponId, slot, troopKind, {}).has_value();
  }
  std::set<std::int32_t> getBetterCards();  // the positions of those cards, one for each slot

  void reqEneCardInfoReq() { request(EneCardInfoReq{}); }
  void reqSlotDeblockReq(std::int32_t weaponId, std::int32_t slot);
  void reqEneCardOnOffReq(std::int32_t pos, CardOperation operation, std::int32_t weaponId,
                          std::int32_t slot);
  void reqEneCardDecomposeReq(const EneCardDecomposeReq& decompose);
  void reqEneComposeReq(const EneComposeReq& compose);
  void reqEneCardLevelReq(std::int32_t pos);
  void reqEneCardFosterReq(std::int32_t pos, std::vector<std::int32_t> itemList);

 private:
  struct Session {
    static bool isGone(const ItemData& entry) { return entry.count <= 0; }
    // Mounted cards are kept by unit and slot, stored ones by their position.
    static std::int64_t keyOf(std::int64_t weaponId, std::int32_t slot) {
      return -(weaponId * 10 + slot);
    }
    KeyedList<ItemData> cards{{.key =
                                   [](auto& card) {
                                     return card.weaponId != 0 ? keyOf(card.weaponId, card.slot)
                                                               : card.pos;
                                   },
                               .gone = isGone}};
    KeyedList<ItemData> pieces{{.key = &ItemData::itemId, .gone = isGone}};
    KeyedList<ItemData> materials{{.key = &ItemData::itemId, .gone = isGone}};
  };
  // Made at its first use, and the same for every player.
  struct Tables {
    TableIndex<xikawuqiCfg> units{{.group = &xikawuqiCfg::type, .order = &xikawuqiCfg::index}};
  };
  void registerAll() override;
  std::optional<ItemData> betterCard(std::int32_t weaponId, std::int32_t slot,
                                     std::int32_t troopKind,
                                     const std::set<std::int32_t>& taken) const;
  void onSlotDeblock(SlotDeblockRsp& unlocked);

  PerLogin<Session> _session{this};
  Lasting<Tables> _tables{this};
};

}  // namespace kite
