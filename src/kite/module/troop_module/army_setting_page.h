#pragma once
#include "kite/kit/screen/base_page.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/message/armory/ammo.h"
#include "kite/message/troop/formation.h"
#include "kite/module/troop_module/enemy_side.h"
#include "kite/module/troop_module/formation_mode.h"
#include "look/widgets/button.h"

namespace kite {

class OwnTroop;
class SidePage;

// The formation editor: the one page on which every troop is put together. The troop and its
// ammunition belong to the editor; what they are for is up to the mode. An editor serves one
// opening of its screen, and keeps its troop while other tabs or windows are shown.
class ArmySettingPage final : public BasePage {
 public:
  ArmySettingPage(const FormationMode& mode, ArmyMod loadData);
  ~ArmySettingPage() override;
  void load() override;
  void unload() override;

  const FormationMode& mode() const { return _mode; }
  const ArmyMod& loadData() const { return _loadData; }
  const TroopManager& troop() const { return _troop; }
  AmmoEntry ammo() const;  // as worn as it is now; an id of 0 stands for none
  WeaponFormation getTroopInfo() const { return equipped(_troop.getTroopInfo()); }
  // As the server last told it, and no more than the player has; before that, unknownPower.
  std::int64_t getPower() const;

  EditorNumber number() const { return _number; }

  // Every change of the troop but a loadout goes through here. What changes nothing leaves a stored
  // one as it is.
  void edit(const std::function<void(TroopManager&)>& change) { edit(change, std::nullopt); }
  void setAmmo(std::int32_t index);  // 0: none
  bool isLocked() const;
  // Two places may be swapped even in a locked troop; that sends nothing.
  void swapPlaces(void (TroopManager::*swap)(int, int), int one, int other);
  // Begins again with the stored troop: after a save, or when the host shows another of its troops.
  void reload();
  // The stored troop may have changed, or its units may be back. What the player is changing stays.
  void follow();
  void modify();  // empties a locked troop and lets the player edit it, until reload()
  void clearAll();
  // Opens a picker or panel over the editor, in place of the former one.
  void openSide(std::unique_ptr<SidePage> page);
  void sideClosed();  // one of those, or the window of carriers

  void onMaxPower();                          // fills for power and for load in turn
  const char* whyEmpty() const;               // the text for a player who has no units to place
  void useSomeWeapon(std::int64_t num = 15);  // for a guide
  void onSelectCommandar(std::int32_t officerId, int loc);
  // The player has changed nothing, and only a part of the stored troop can be fielded now.
  bool isShort() const;
  // The player has changed what was left of a stored troop, and the rest isn't back yet. Stored, it
  // would replace the whole.
  bool isRemnant() const;
  void useFangAn(std::int32_t index);
  void showFangAn(std::int32_t index);  // as the stored troop of this editor
  void saveFangAn(std::int32_t index, std::string name);
  std::int32_t getCurFangAnIndex() const { return _loadData.plan; }

  engine::Node& getSlotCell(int loc) const;
  engine::Node& getMaxBtn() const { return *_maxBtn; }
  engine::Node& getJiangLingBtn() const;
  void highlightMaxBtn();  // until the next fill

 private:
  enum class Fill : std::uint8_t { Power, Load };

  void registerAll() override;
  engine::NodeRef initUI() override;
  void doRefresh() override;
  engine::NodeRef initFigures();
  engine::NodeRef initBottomBar();
  void showMaxBtn();

  void begin();
  void keepUp();
  void edit(const std::function<void(TroopManager&)>& change, std::optional<TroopGrowth> growth);
  bool isAtWork() const;
  bool isAttack() const { return _mode.page == PageType::Attack && !_mode.stored; }
  template <class... Changes>
  void onPowerChange() {
    (on<Changes>([this] { _powerAskedFor.reset(); }, &ArmySettingPage::keepUp), ...);
  }
  void startOfficerGuide() const;
  bool useAmmo(const KeyInt64& ammoInfo);
  WeaponFormation equipped(WeaponFormation record) const;  // with the ammunition
  WeaponFormation present(WeaponFormation record) const;   // without officers who are away
  void changed();
  void rspMaxPowerTroop(MaxPowerTroopRsp& best);
  void useMaxPower();
  void fill(Fill goal, const std::function<void(TroopManager&)>& units,
            TroopGrowth growth = PlacedByHand);
  std::int32_t bestCarrier(Fill goal) const;
  void askPower();

  const FormationMode _mode;
  ArmyMod _loadData;
  std::unique_ptr<ModeView> _view;
  std::unique_ptr<SidePage> _sidePage;

  TroopManager _troop;
  std::int32_t _ammo = 0;  // the index of its piece
  const EditorNumber _number;
  Fill _nextFill = Fill::Power;
  bool _isFillAdvised = false, _maxBtnPulses = false;
  bool _isModifying = false;
  bool _isEdited = false;                         // since a stored troop was placed
  bool _isPart = false;                           // of the stored troop, when it was placed
  TroopGrowth _growth = PlacedByHand;             // if the troop is stored as it is
  std::optional<MaxPowerTroopRsp> _maxPowerInfo;  // while the player can field it
  std::int64_t _power = unknownPower;
  std::optional<WeaponFormation> _powerAskedFor;

  engine::Ref<OwnTroop> _ownTroop;
  engine::Ref<look::Button> _fanganBtn, _gatherBtn, _maxBtn;
  engine::Ref<look::Label> _daibingLabel, _zaizhongLabel;
};

// The look of the buttons in the editor's bottom bar.
engine::Ref<look::Button> barButton(const std::string& textKey, look::ButtonKind kind,
                                    std::string icon, std::function<void()> pressed);

}  // namespace kite
