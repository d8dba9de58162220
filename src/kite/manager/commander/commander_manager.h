#pragma once
#include <array>
#include <set>

#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/commander/commander.h"
#include "kite/rule/commander/aura.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/commander/prosperity.h"
#include "kite/rule/commander/talent.h"

namespace kite {

// The powers of the player's own commander, as the server tells them. Each area has a source file
// and a state of its own: skills, buffs and command (this one), chips and auras
// (commander_chips.cpp), talents (commander_talents.cpp), prosperity, energy and the square of the
// base (commander_prosperity.cpp).
class CommanderManager final : public BaseManager {
 public:
  // Skills that are used.
  static constexpr std::int32_t usedSkills = 3;  // their list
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
  std::int64_t withStorageBuff(std::int64_t capacity) const;  // of a store, for a resource
  enum class Weapons : std::uint8_t { Normal, Super };
  std::vector<std::int32_t> getBuffTypeList(Weapons weapons = Weapons::Normal);
  // Those of them that matter before a fight.
  std::vector<std::int32_t> getBuffIconIdList(Weapons weapons = Weapons::Normal);
  static const ZengYixianshiCfg* getBuffTypeCfg(std::int32_t type) {
    return config<ZengYixianshiCfg>().find(type);
  }

  // Command, which lets him lead more units.
  void reqCaptainUpgradeReq(Pay pay = Pay::Items) {
    requestOnce<CaptainUpgradeRsp>(CaptainUpgradeReq{std::int32_t(pay)});
  }
  static void showRoleExpTips();

  // Chips. A skill without all its chips has no level. Kinds are those of units.
  const ChipSkill* getChipSkillInfo(std::int32_t skillId) const {
    return _chips->skills.find(skillId);
  }
  ChipSkill getChipSkill(std::int32_t skillId) const;  // as new while there is no record
  std::int32_t getChipSkillLv(std::int32_t skillId) const { return levelOf(getChipSkill(skillId)); }
  bool checkSkillIsActive(std::int32_t skillId) const { return hasAllChips(getChipSkill(skillId)); }
  bool getWeaponKeZhi(std::int32_t kind) const {
    return checkSkillIsActive(skillThatOpens(Opens::Counter, kind));
  }
  int countSkills() const;  // that have a level
  // Chips in the bag for the skills of a group, each as often as a position names it.
  static std::int64_t getChipActiveNum(ChipGroup group);
  static std::int64_t getCurCanActiveNum();    // of all groups
  static std::int32_t checkChipActiveIndex();  // the menu of the first group that has some; 0: none
  static void checkChipActive();               // tells it to the tab
  bool checkChipAuraActive() const;            // a chip or an aura waits
  bool checkChipIsLevel() const;               // a beginner has books to spare for a skill
  void reqChipSkillInfoReq() { request(ChipSkillInfoReq{}); }
  void reqChipSkillActivateReq(std::int32_t skillId, std::int32_t position) {
    requestOnce<ChipSkillActivateRsp>(ChipSkillActivateReq{skillId, position},
                                      skillId * 10LL + position);
  }
  void reqChipSkillUpgradeReq(std::int32_t skillId, Pay pay = Pay::Items) {
    requestOnce<ChipSkillUpgradeRsp>(ChipSkillUpgradeReq{skillId, std::int32_t(pay)}, skillId);
  }

  // Auras.
  bool checkAuraIsOpen(std::int32_t kind) const {
    return checkSkillIsActive(skillThatOpens(Opens::Auras, kind));
  }
  bool getAuraActiveId(std::int32_t auraId) const { return _chips->auras.contains(auraId); }
  // Those that work for a troop of these units.
  std::vector<const GuangHuanCfg*> getTroopAuras(const std::vector<std::int32_t>& units) const;
  bool canActivate(const GuangHuanCfg& aura) const;
  int getWeaponAuraCanActive(std::int32_t kind) const;  // how many can
  void checkAuraActive() const;                         // tells those of all kinds to the tab
  void reqChipAuraActivateReq(std::int32_t auraId) {
    requestOnce<ChipAuraActivateRsp>(ChipAuraActivateReq{auraId}, auraId);
  }

  // Modification chips, by the id of their unit.
  std::int32_t getGZXinPianLv(std::int32_t id) const;  // 0: there is none yet
  bool getGZXinPianIsActive(std::int32_t id) const;    // it may be raised
  std::int64_t getGZWQSpeed(std::int32_t id) const { return remodelSpeed(id, getGZXinPianLv(id)); }
  std::int64_t getGZWQCost(std::int32_t id) const { return remodelSilicon(id, getGZXinPianLv(id)); }
  void reqChipExUpgradeReq(std::int32_t id, std::int32_t level) {
    requestOnce<ChipExUpgradeRsp>(ChipExUpgradeReq{id, level}, id);
  }

  // Talents. One that was never learned has level 0.
  std::int32_t getTalentInfo(std::int32_t talent) const;
  const TalentLevels& getTalentInfo() const { return _talents->levels; }
  std::int32_t getTalentPoint(Points points) const;  // none for the tree while it is closed
  bool hasTalentPoints() const;
  bool canRaise(std::int32_t talent) const;
  bool getTalentReset() const { return _talents->resetCosts; }
  void reqTalentAddPointReq(std::int32_t talent, std::int32_t points = 1) {
    requestOnce<TalentAddPointRsp>(TalentAddPointReq{talent, points}, talent);
  }
  void reqTalentResetReq(TalentTree tree = TalentTree::Units) {
    requestOnce<TalentResetRsp>(TalentResetReq{std::int32_t(tree)});
  }

  // Prosperity: its level is what the value reaches, within what the player has activated.
  static std::int32_t getProsperityLevel();
  static std::int32_t getProsperityMaxLv();
  static std::int32_t getHighestBuilding(std::int32_t type);  // its level
  bool checkNextCanActivate(std::int32_t level) const;
  Recovery getFanRongDuHuiFuCost() const;  // for what is lost now
  void setFrXiuLiValue(std::int64_t value) { _prosperity->repaired = value; }
  void reqProsperActivateReq(std::int32_t level) {
    requestOnce<ProsperActivateRsp>(ProsperActivateReq{level});
  }
  enum class Money : std::int32_t { Gems, Gold };
  // The map as the server counts them; 0 is the world.
  void reqProsperRecover(Money money, std::int32_t mapId = 0) {
    requestOnce<ProsperRecoverRsp>(ProsperRecoverReq{std::int32_t(money), mapId});
  }
  void recoverProsperity(Money money = Money::Gems);  // after a question

  // Offers energy: what is in the bag, else for gold. `sent` is called when a purchase goes out;
  // its answer is PlayerBuyEnergyRsp. A question is silenced for the day by its name.
  enum class Energy : std::uint8_t { BagFirst, ForGold };
  void checkBuyEnergy(Energy from = Energy::BagFirst, std::function<void()> sent = {},
                      std::string alertName = "CommanderInfoView.buyEnergy");
  static std::optional<NengLiangCfg> getBuyEnergyCfg(std::int64_t bought) {
    return energyOffer(bought);
  }
  bool reqPlayerBuyEnergy(std::int32_t type = 0) {  // false: one is under way
    return requestOnce<PlayerBuyEnergyRsp>(PlayerBuyEnergyReq{type}, type);
  }
  static void showRoleEnergyTips();

  // The square of the base: its decoration, and the question that waits there. 0: none.
  static constexpr std::int32_t square = 126;  // among the things of the scene
  std::int32_t getDecoration() const { return _prosperity->decoration; }
  std::string getSquareModel() const;  // as it is drawn
  void reqPlayerDecorate(std::int32_t id) {
    requestOnce<PlayerDecorateNotify>(PlayerDecorateReq{id}, id);
  }
  std::int32_t getTuMuId() const { return _quiz->pending; }
  // Replies, and the end of the window, mean the question that waited when it was opened. One
  // that has come since stays untouched.
  void reqAskAnswerOpenReq();
  void reqAskAnswerReplyReq(std::int32_t answerId);

 private:
  void registerAll() override;
  void registerProsperity();
  void registerChips();
  void registerAuras();
  void registerTalents();
  void registerSquare();
  void onSkillRaised(ChipSkillUpgradeRsp& raised);
  void onTalentReset(TalentResetRsp& reset);
  template <class Message>
  void countPoints(Message& message) {
    _talents->points = {message.dbPoint, message.weaponPoint, message.tupoPoint};
  }
  ChipSkill& chipSkill(std::int32_t skillId);
  int countAuras() const;  // that can be activated
  bool isCooling(std::int32_t skillId) const;
  void addBuff(const PlayerBuff& buff);
  void removeBuff(PlayerBuffRemoveNotify& ended);
  void showSquare() const;

  struct Buffs {
    KeyedList<PlayerBuff> held{{.key = [](auto& buff) { return coverageOf(buff.id); }}};
    std::set<std::pair<Weapons, std::int64_t>> listed;  // types, beside those that always are
    std::map<std::int32_t, std::int64_t> cooldowns;     // ends by skill
  };
  struct Chips {
    KeyedList<ChipSkill> skills{{.key = &ChipSkill::id}};
    std::set<std::int32_t> auras;  // that are activated
    ChipLevels modifications;
  };
  struct Talents {
    TalentLevels levels;
    std::array<std::int32_t, 3> points{};  // left, by Points
    bool resetCosts = false;
  };
  struct Prosperity {
    std::int64_t repaired = 0;  // makes the next repair dearer
    std::int32_t decoration = 0;
  };
  struct Quiz {
    std::int32_t pending = 0, opened = 0;
  };
  PerLogin<Buffs> _buffs{this};
  PerLogin<Chips> _chips{this};
  PerLogin<Talents> _talents{this};
  PerLogin<Prosperity> _prosperity{this};
  PerRole<Quiz> _quiz{this};
  TableIndex<SkillCfg> _skills{{.group = &SkillCfg::type}};
  TableIndex<ZengYixianshiCfg> _coverages{{.order = &ZengYixianshiCfg::buffSort}};
};

}  // namespace kite
