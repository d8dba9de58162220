#pragma once
#include <array>
#include <set>

#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/commander.h"
#include "kite/rule/commander.h"
#include "kite/rule/prosperity.h"
#include "kite/rule/talent.h"

namespace kite {

// The powers of the player's own commander, as the server tells them. Each area has a source file
// and a state of its own: skills and buffs (this one), chips (commander_chips.cpp),
// talents (commander_talents.cpp), prosperity and energy (commander_prosperity.cpp).
class CommanderManager final : public BaseManager {
 public:
  // Skills that are used.
  static constexpr std::int32_t usedSkills = 3, lastingSkills = 4;  // lists
  enum class SkillState : std::uint8_t { NotLearned = 1, Ready, Cooling };
  SkillState checkZhuDongSkillIsUse(std::int32_t skillId) const;
  double getSkillCdEnd(std::int32_t skillId) const;  // in server seconds; 0: it was never used
  // The buff that a use gives at the present level; 0: none.
  std::int32_t getSkillBuffId(std::int32_t skillId) const;
  // Ids of a list. Of skills that are used the ready ones come first.
  std::vector<std::int32_t> getZhuDongSkillsList(std::int32_t type);
  int isCanUseSkill(std::int32_t type);  // how many are ready
  void reqToUseSkill(std::int32_t skillId) {
    requestOnce<PlayerSkillUseRsp>(PlayerSkillUseReq{skillId}, skillId);
  }
  void reqResetAllSkill() { requestOnce<PlayerSkillResetRsp>(PlayerSkillResetReq{}); }

  // Buffs. The player has one of each coverage type at most; 204 is the shield over the base.
  static constexpr std::int32_t baseShield = 204;
  const PlayerBuff* getBuffInfoByType(std::int32_t type) const { return _buffs->held.find(type); }
  // What covers the type of that buff now, which may be another one.
  const PlayerBuff* getSkillBuffInfo(std::int32_t buffId) const;
  static double buffLeft(const PlayerBuff& buff);  // seconds; a paused buff keeps its own
  enum class Weapons : std::uint8_t { Normal, Super };
  std::vector<std::int32_t> getBuffTypeList(Weapons weapons = Weapons::Normal);

  // Chips. A skill without all its chips has no level.
  const ChipSkill* getChipSkillInfo(std::int32_t skillId) const {
    return _chips->skills.find(skillId);
  }
  std::int32_t getChipSkillLv(std::int32_t skillId) const;
  int countSkills() const;  // that have a level
  void reqChipSkillActivateReq(std::int32_t skillId, std::int32_t position) {
    requestOnce<ChipSkillActivateRsp>(ChipSkillActivateReq{skillId, position}, skillId);
  }
  void reqChipSkillUpgradeReq(std::int32_t skillId, Pay pay = Pay::Items) {
    requestOnce<ChipSkillUpgradeRsp>(ChipSkillUpgradeReq{skillId, std::int32_t(pay)}, skillId);
  }

  // Talents. One that was never learned has level 0.
  std::int32_t getTalentInfo(std::int32_t talent) const;
  std::int32_t getTalentPoint(Points points) const { return _talents->points[points]; }
  bool canRaise(std::int32_t talent) const;
  bool getTalentReset() const { return _talents->resetCosts; }
  void reqTalentAddPointReq(std::int32_t talent, std::int32_t points = 1) {
    requestOnce<TalentAddPointRsp>(TalentAddPointReq{talent, points}, talent);
  }
  void reqTalentResetReq(TalentTree tree = TalentTree::Units) {
    requestOnce<TalentResetRsp>(TalentResetReq{std::int32_t(tree)});
  }

  // Prosperity: its level is what the value reaches, within what the player has activated.
  static std::int32_t getProsperityMaxLv();
  static std::int32_t getHighestBuilding(std::int32_t type);  // its level
  bool checkNextCanActivate(std::int32_t level) const;
  Recovery getFanRongDuHuiFuCost() const;  // for what is lost now
  void setFrXiuLiValue(std::int64_t value) { _prosperity->repaired = value; }
  void reqProsperActivateReq(std::int32_t level) {
    requestOnce<ProsperActivateRsp>(ProsperActivateReq{level});
  }
  void recoverProsperity();  // after a question

  // Offers energy: what is in the bag, else for gold. `sent` is called when a purchase goes out;
  // its answer is PlayerBuyEnergyRsp.
  enum class Energy : std::uint8_t { BagFirst, ForGold };
  void checkBuyEnergy(Energy from = Energy::BagFirst, std::function<void()> sent = {});

 private:
  void registerAll() override;
  void registerProsperity();
  void registerChips();
  void registerTalents();
  void onTalentReset(TalentResetRsp& reset);
  template <class Message>
  void countPoints(Message& message) {
    _talents->points = {message.dbPoint, message.weaponPoint, message.tupoPoint};
  }
  ChipSkill& chipSkill(std::int32_t skillId);
  bool isCooling(std::int32_t skillId) const;
  void addBuff(const PlayerBuff& buff);
  void removeBuff(PlayerBuffRemoveNotify& ended);

  struct Buffs {
    KeyedList<PlayerBuff> held{{.key = [](auto& buff) { return coverageOf(buff.id); }}};
    std::set<std::pair<Weapons, std::int64_t>> listed;  // types, beside those that always are
    std::map<std::int32_t, std::int64_t> cooldowns;     // ends by skill
  };
  struct Chips {
    KeyedList<ChipSkill> skills{{.key = &ChipSkill::id}};
  };
  struct Talents {
    TalentLevels levels;
    std::array<std::int32_t, 3> points{};  // left, by Points
    bool resetCosts = false;
  };
  struct Prosperity {
    std::int64_t repaired = 0;  // makes the next repair dearer
  };
  PerLogin<Buffs> _buffs{this};
  PerLogin<Chips> _chips{this};
  PerLogin<Talents> _talents{this};
  PerLogin<Prosperity> _prosperity{this};
  TableIndex<SkillCfg> _skills{{.group = &SkillCfg::type}};
  TableIndex<ZengYixianshiCfg> _coverages{{.order = &ZengYixianshiCfg::buffSort}};
};

}  // namespace kite
