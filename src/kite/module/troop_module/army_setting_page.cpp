/*
 * Runs the formation editor: it places a stored troop, the last attack or an empty troop, lets
 * buttons, pickers and events change it, and shows the result. load() either starts anew with
 * begin() or brings the placed troop up to date with keepUp(). The player's changes pass through
 * edit(), or for swaps and loadouts straight to changed(), which marks the troop as edited, notes
 * an attack in LastAttack and refreshes. A refresh then asks the server for the troop's power
 * after a short delay, and the answer comes back as ARMY_POWER with the number of this editor. The
 * mode supplies the stored troop, the limits, the lock and the view.
 */
#include "kite/module/troop_module/army_setting_page.h"

#include <limits>

#include "engine/scroll.h"
#include "engine/sprite.h"
#include "kite/core/number.h"
#include "kite/event/event_name.h"
#include "kite/event/main/guide.h"
#include "kite/event/officer/officer.h"
#include "kite/event/world/map.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/ship/yuan_jing_factory_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/commander/commander.h"
#include "kite/module/showcase.h"
#include "kite/module/troop_module/army_cells.h"
#include "kite/module/troop_module/own_troop.h"
#include "kite/module/troop_module/side_page.h"
#include "kite/rule/troop/troop.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// Gives its content all of its height, and scrolls only where that is not enough.
class Room final : public Scroll {
 public:
  explicit Room(NodeRef shown) : Scroll(std::move(shown), {.bounce = false}) {}

 private:
  Size contentSize(float widest) override {
    // Content of 600 in a view of 800 is laid out with 800, so that growing parts can fill the
    // rest; content of 1000 keeps its 1000 and scrolls.
    return {widest, std::max(Scroll::contentSize(widest).height, size().height)};
  }
};

// Carries no ammunition and no growth. The editor keeps both itself and adds them in equipped().
WeaponFormation lineUpOf(const MaxPowerTroopRsp& best) {
  return {.unitList = best.unitList,
          .shipIndex = best.shipIndex,
          .generalUnitList = best.generalUnitList};
}

}  // namespace

Ref<look::Button> barButton(const std::string& textKey, look::ButtonKind kind, std::string icon,
                            std::function<void()> pressed) {
  constexpr int marchSound = 3029;
  // Any kind but Blue counts as the final step of the bar: it gets larger text, the march sound
  // and 1.45 shares of the width to a blue button's 1.
  const bool isFinal = kind != look::ButtonKind::Blue;
  auto button = look::button(getLang(textKey), std::move(pressed),
                             {.kind = kind,
                              .height = 72,
                              .icon = std::move(icon),
                              .textSize = isFinal ? 30.f : 22.f,
                              .sound = isFinal ? marchSound : clickSound});
  grow(button, isFinal ? 1.45f : 1);
  return button;
}

// Events reach every open editor, so each one needs a number of its own to know the answers to its
// own questions. The first editor gets 1.
static EditorNumber nextNumber() {
  static std::int32_t last = 0;
  return EditorNumber(++last);
}

// `_view` is declared before the troop and the number, so it is made before them. A mode's view()
// may keep the reference to the editor, but must not use its troop yet.
ArmySettingPage::ArmySettingPage(const FormationMode& mode, ArmyMod loadData)
    : _mode(mode), _loadData(std::move(loadData)), _view(mode.view(*this)), _number(nextNumber()) {}

// Defined here because the header only declares SidePage and OwnTroop, and destroying their owners
// needs the full types.
ArmySettingPage::~ArmySettingPage() = default;

void ArmySettingPage::load() {
  if (isLoaded()) return;
  const bool isFirst = !isCreated();
  // The condition reads as (first load, or a stored troop that nobody is changing). An attack that
  // is loaded again therefore keeps what was placed, and so does a stored troop with open changes.
  isFirst || (_mode.stored && !isAtWork()) ? begin() : keepUp();
  _nextFill = Fill::Power;  // the player may have repaired units on another tab
  // Otherwise askPower() would stay silent for a troop that looks the same as before.
  _powerAskedFor.reset();
  BasePage::load();
  _view->load();
  // Has to follow BasePage::load(), as askPower() does nothing while the page isn't loaded.
  askPower();
  if (!_mode.hidden.gather) the<YuanJingFactoryManager>().reqCrystalListReq();
  if (!isFirst) return;
  startOfficerGuide();
  dispatchEvent(EventName::GUIDE_UI_INIT_COMPLETE{});
}

void ArmySettingPage::unload() {
  if (!isLoaded()) return;
  if (_sidePage) _sidePage->unload();
  closeModule<ShipFightMod>();
  _view->unload();
  // changed() only updates LastAttack in memory; the save waits until the page is left.
  if (isAttack()) the<LastAttack>().save();
  BasePage::unload();
}

// Sets up the troop from its record and touches no widget, because the first load runs it before
// the page is built. Whoever calls it later has to refresh, as reload() does.
void ArmySettingPage::begin() {
  WeaponFormation record;
  if (_mode.stored)
    record = _mode.stored(_loadData);
  else if (isAttack())
    record = *the<LastAttack>().troop;

  TroopSources sources{.roster = &_mode.roster()};
  if (_mode.placing == Placing::Whole) sources.kept = record;
  // The bound capacity holds a copy of `_loadData`. A plan chosen later reaches it only with the
  // next begin().
  if (_mode.capacity) sources.capacity = std::bind_front(_mode.capacity, _loadData);
  auto committed = _mode.committed ? _mode.committed(_loadData) : Committed{};
  // The limits of a war on the map are for troops that march there.
  if (_loadData.mapId != 0 && _mode.officers != Formation::HomeDefence) {
    // The event is question and answer in one: its listeners fill in `asked` during the dispatch,
    // and the filled event is returned.
    const auto limits = [mapId = _loadData.mapId](std::int64_t usual) {
      EventName::MAP_WAR_TROOPS asked{mapId, usual};
      dispatchEvent(asked);
      return asked;
    };
    // Only the units set aside matter here, so the usual capacity is given as 0. They add to what
    // the mode has committed: 30 and 20 of the same unit make 50.
    for (const auto& units : limits(0).setAside) committed.units[units.id] += units.amount;
    sources.capacity = [limits](std::int64_t usual) { return limits(usual).capacity; };
  }
  // An attack takes another carrier instead of one that is away or gone. A stored troop fights
  // without.
  sources.leader = [this](std::int32_t wanted) {
    // If carrier 3 is wanted and the roster offers 5, an attack gets 5 and a stored troop gets 0,
    // which is no carrier.
    const auto leader = _mode.roster().leadingCarrier(wanted, _mode.carrier);
    return leader == wanted || !_mode.stored ? leader : 0;
  };
  _troop.initTroop(_mode.officers, std::move(committed), std::move(sources));
  // A troop that was stored as it was placed by hand doesn't grow with the capacity.
  constexpr auto never = std::numeric_limits<std::int64_t>::max();
  const auto storedFullPlace = record.growth == GrowsWithArmy ? 0 : never;
  _troop.useTroopInfo(record, isAttack() ? *the<LastAttack>().fullPlace : storedFullPlace);
  // Needs the committed pieces, so it comes after initTroop().
  useAmmo(record.ammoInfo);
  // An outgrown record goes on as placed by hand; that it was outgrown survives only in
  // `_isFillAdvised`, which makes the fill button pulse.
  _growth = record.growth == GrowsWithArmy ? GrowsWithArmy : PlacedByHand;
  _isFillAdvised = record.growth == Outgrown;
  _isEdited = false;
  // isShort() looks at `_isEdited`, the growth and the ammunition, so all of them must be set
  // before this.
  _isPart = isShort();
}

void ArmySettingPage::reload() {
  if (!isCreated()) return;  // the first load reads the stored troop
  if (_sidePage) _sidePage->unload();
  _isModifying = false;
  _maxPowerInfo.reset();
  begin();
  refresh();
}

void ArmySettingPage::follow() {
  if (!isAtWork()) reload();
}

// An open side page counts as work even before it has changed anything, since reload() would close
// it. Changes that lead back to the stored troop don't count.
bool ArmySettingPage::isAtWork() const {
  if (_sidePage && _sidePage->isOpen()) return true;
  return _isEdited && !isSameTroop(getTroopInfo(), _mode.stored(_loadData));
}

// Officers who are away stay in the placed troop and are left out only for the second comparison.
// If stored and placed troop both hold officer 7 and he is away, the two are equal, but present()
// drops him, and the troop is short.
bool ArmySettingPage::isShort() const {
  if (!_mode.stored || _mode.placing != Placing::Available) return false;
  const auto now = getTroopInfo(), stored = _mode.stored(_loadData);
  return (!_isEdited || isSameTroop(now, stored)) && !isSameTroop(present(now), stored);
}

// Places the stored troop once more, on a copy, to see what of it could be fielded now. If that
// still differs from the stored one, something is missing, and saving the player's version would
// lose it.
bool ArmySettingPage::isRemnant() const {
  if (!_isPart || !_isEdited) return false;
  const auto now = getTroopInfo(), stored = _mode.stored(_loadData);
  auto troop = _troop;
  troop.useTroopInfo(stored);
  auto available = troop.getTroopInfo();
  // The copied troop knows nothing of ammunition. The stored piece is filled in if it still
  // exists; if it is gone, the difference remains and counts as missing.
  if (the<AmmoManager>().getAmmoInfo(std::int32_t(stored.ammoInfo.value)))
    available.ammoInfo = stored.ammoInfo;
  // Officers who are away are lost only if the player has taken them out.
  std::erase_if(available.generalUnitList, [&](auto& officer) {
    // With officer 7 away but still placed, he stays in `available` and counts as no loss. Once
    // the player has taken him out he is erased here, and the troop is a remnant.
    return _troop.isAway(std::int32_t(officer.id)) &&
           std::ranges::count(now.generalUnitList, officer.id, &GeneralUnit::id) == 0;
  });
  return !isSameTroop(now, stored) && !isSameTroop(available, stored);
}

// ReadOnly stays locked even after modify(); any other lock is lifted while `_isModifying` is set.
// A mode without isLocked has no lock of its own.
bool ArmySettingPage::isLocked() const {
  if (_mode.page == PageType::ReadOnly) return true;
  return !_isModifying && _mode.isLocked && _mode.isLocked(_loadData);
}

void ArmySettingPage::modify() {
  // Comes first, because edit() refuses a locked troop.
  _isModifying = true;
  clearAll();
}

void ArmySettingPage::clearAll() {
  // The ammunition is cleared inside the change, so that edit() counts it when it compares before
  // and after.
  edit([this](auto& model) {
    model.useTroopInfo({});
    _ammo = 0;
  });
}

// Something has changed that the troop is made of. The losses of a fight that is under way show
// only in the next editor.
void ArmySettingPage::keepUp() {
  _maxPowerInfo.reset();
  if (the<FightManager>().isCanFight() && !isLocked()) _troop.keepUp();
  refresh();
}

// Explains officers once, to whoever has recruited a first one.
void ArmySettingPage::startOfficerGuide() const {
  constexpr int officerGuide = 280, marchGuide = 2000;
  // The flag is taken last, after every other condition holds; otherwise it could be used up
  // without the guide being shown.
  if (!_mode.hidden.officerGuide && the<GuideManager>().getCurGuideId() != marchGuide &&
      !the<CommanderListManager>().getRecruited(OfficerKind::Combat, OfficerOrder::Level).empty() &&
      CommanderListManager::takeFirstOfficerFlag())
    dispatchEvent(EventName::ADD_GUIDE{officerGuide});
}

void ArmySettingPage::registerAll() {
  using namespace EventName;
  on<ARMY_SELECT_COMMANDER>([this](auto& chosen) {
    if (chosen.place.editor == _number) onSelectCommandar(chosen.id, chosen.place.loc);
  });
  on<ARMY_SELECT_SHIP>([this](auto& chosen) {
    if (chosen.editor != _number) return;
    sideClosed();
    // Asks for the page and not isAttack(), so a mode with a stored troop on an attack page sets
    // the selected carrier too.
    if (_mode.page == PageType::Attack)
      the<ShipManager>().setSelectedIndex(chosen.shipIndex, _mode.carrier);
    edit([&](auto& model) { model.setShipIndex(chosen.shipIndex); });
  });
  on<GUIDE_MAX_POWER>([this] { onMaxPower(); });
  on<GUIDE_USE_SOME_WEAPON>([this] { useSomeWeapon(); });
  on<MaxPowerTroopRsp>(&ArmySettingPage::rspMaxPowerTroop);
  // The troop itself is as before, so refreshing the view is enough.
  on<ARMY_POWER>([this](auto& answer) {
    if (answer.editor != _number) return;
    _power = answer.power;
    _view->doRefresh();
  });

  on<WeaponInfoNotify>(&ArmySettingPage::keepUp);
  on<REQUEST_REFUSED>(&ArmySettingPage::keepUp);  // the losses of a fight that never began
  // These can change the power while the record stays equal, as when a placed officer is upgraded.
  // onPowerChange() therefore forgets the last question before keepUp(), and the same troop is
  // asked about again.
  onPowerChange<GeneralInfoRsp, GeneralUpgradeRsp, GeneralUpQualRsp, GeneralUpSkillRsp,
                GeneralRecruitRsp, GeneralStatusNotify, ShipDataNotify, ShipInfoNotify,
                PlayerBuffAddNotify, PlayerBuffChangeNotify, PlayerBuffRemoveNotify,
                ChipSkillActivateRsp, ChipSkillUpgradeRsp, ChipAuraActivateRsp, CrystalWearRsp,
                CrystalUseRsp>();
  on<TROOP_LIMITS_CHANGE>([this] {
    if (troop().hasNewCapacity()) keepUp();
  });
  // Even with the same capacity a refresh is needed: getPower() is capped by the player's own
  // power.
  on<PlayerAttrNotify>([this] { troop().hasNewCapacity() ? keepUp() : refresh(); });
  refreshOn<WeaponPowerListRsp, AmmoInfoRsp, AmmoInfoNotify, FormatWeaponRsp, FormationRenameRsp,
            SetDefWeaponRsp, WeaponDefInfoRsp, DefWeaponNotify>();
}

NodeRef ArmySettingPage::initUI() {
  constexpr float margin = look::measure::screenMargin;
  _ownTroop = make<OwnTroop>(*this);
  auto middle = column({.gap = 8, .padding = {margin, 4, margin, 8}, .across = Align::Fill},
                       {initFigures(), _ownTroop});
  auto bottom = initBottomBar();
  auto sides = column({.across = Align::Fill}, {grow(_view->initTop()), middle});
  // The bar is built even where it is hidden, because showMaxBtn() works on its button with every
  // refresh. It stands outside the Room and so doesn't scroll with the rest.
  bottom->setVisible(!_mode.hidden.bottomBar);
  return grow(column({.across = Align::Fill}, {grow(make<Room>(sides)), bottom}));
}

NodeRef ArmySettingPage::initFigures() {
  // `page` is a factory and not a page: each press makes a new one, which openSide() then owns.
  const auto opener = [this](const char* textKey, auto page) {
    return look::button(
        getLang(textKey), [=, this] { openSide(page(*this)); },
        {.kind = look::ButtonKind::Blue, .height = look::measure::touch, .width = 124});
  };
  _fanganBtn = opener("commander_10214", planPanel);
  _gatherBtn = opener("army_gather", gatherPanel);
  _daibingLabel = make<Label>("", look::bodyText());
  _zaizhongLabel = make<Label>("", look::bodyText());
  const auto figure = [this](const char* icon, const char* caption, NodeRef value) {
    auto shown = row(
        {.gap = 6}, {brassIcon(icon, 24), make<Label>(getLang(caption), look::quietText()), value});
    shown->setVisible(!_mode.hidden.figures);
    return shown;
  };
  return row({.gap = 12, .padding = {0, 0, 0, 4}},
             {row({.gap = 12}, {_fanganBtn, _gatherBtn}), space(),
              figure("minions", "army_43", _daibingLabel),
              figure("cargo-crate", "army_44", _zaizhongLabel)});
}

NodeRef ArmySettingPage::initBottomBar() {
  _maxBtn =
      barButton("army_33", look::ButtonKind::Blue, "clockwise-rotation", [this] { onMaxPower(); });
  _maxBtn->setName("autoFill");
  _maxBtn->guard(0.3);  // a double tap would go on to the weaker fill
  auto buttons = _view->initButtons();
  buttons.insert(buttons.begin(), _maxBtn);
  // Taps just above the buttons must not reach what the notes offer for gold.
  auto shielded = row({.gap = 10, .padding = {0, 10, 0, 0}}, std::move(buttons));
  shielded->listen({.began = [](const Touch&) { return true; }});
  auto content =
      column({.gap = 4,
              .padding = {look::measure::screenMargin, 10, look::measure::screenMargin, 12},
              .across = Align::Fill},
             {_view->initNotes(), shielded});
  return stack({.across = Align::Fill}, {grow(make<Sprite>(look::picture::band())), content});
}

void ArmySettingPage::doRefresh() {
  _fanganBtn->setVisible(!isLocked() && !_mode.hidden.plans);
  _gatherBtn->setVisible(!isLocked() && !_mode.hidden.gather);
  showMaxBtn();
  _daibingLabel->setText(grouped(troop().getDaiBing()));
  const auto [load, isCut] = troop().getZaiZhong();
  _zaizhongLabel->setRich(colored(formatNumber(double(load)), isCut ? COLOR_6 : COLOR_1));
  _ownTroop->refresh();
  _view->doRefresh();
  if (_sidePage) _sidePage->refresh();
  // All the changes of a moment ask only once: a slider makes many.
  addCaller("power", [this] { askPower(); }, 1, 0.1);
}

// With an empty troop it is the main step, and begins with power again.
void ArmySettingPage::showMaxBtn() {
  constexpr auto pulse = "pulse";
  const bool isEmpty = !troop().canAttack();
  if (isEmpty) _nextFill = Fill::Power;
  _maxBtn->setVisible(!isLocked() && !_mode.hidden.autoFill);
  _maxBtn->setKind(isEmpty ? look::ButtonKind::Yellow : look::ButtonKind::Blue);
  _maxBtn->setText(getLang(_nextFill == Fill::Power ? "army_33" : "army_32"));
  _maxBtn->setDetail(isEmpty ? getLang("army_start_here") : "");

  const bool pulses = isEmpty || _isFillAdvised;
  // Runs an animation only when the state changes; otherwise each refresh would start the pulse
  // over. Since a pulse can stop anywhere between 0.97 and 1.05, the button is led back to 1.
  if (std::exchange(_maxBtnPulses, pulses) == pulses) return;
  _maxBtn->run(
      pulses ? forever(sequence({scaleTo(0.4, 1.05f), scaleTo(0.4, 0.97f)})) : scaleTo(0.1, 1),
      pulse);
}

void ArmySettingPage::askPower() {
  auto record = present(getTroopInfo());
  record.growth = PlacedByHand;  // it makes no troop stronger
  if (!isLoaded() || _mode.hidden.power) return;
  // The answer to an equal record is already here or on its way.
  if (_powerAskedFor && sameFields(*_powerAskedFor, record)) return;
  _powerAskedFor = record;
  the<FightManager>().reqFightPower(_number, record);
}

WeaponFormation ArmySettingPage::equipped(WeaponFormation record) const {
  const auto piece = ammo();
  record.ammoInfo = {piece.id, piece.index};
  record.growth = _growth;
  return record;
}

WeaponFormation ArmySettingPage::present(WeaponFormation record) const {
  std::erase_if(record.generalUnitList,
                [this](auto& officer) { return _troop.isAway(std::int32_t(officer.id)); });
  return record;
}

// `_ammo` may name a piece that has since gone. It is looked up with each call, and a missing one
// gives an empty entry.
AmmoEntry ArmySettingPage::ammo() const {
  const auto* piece = the<AmmoManager>().getAmmoInfo(_ammo);
  return piece ? *piece : AmmoEntry{};
}

std::int64_t ArmySettingPage::getPower() const {
  // The player's own power counts neither ammunition nor injured units.
  const bool mayPassIt = ammo().id != 0 || _mode.placing == Placing::Whole;
  // With 5200 from the server and 5000 of the player's own, a troop without ammunition shows 5000,
  // and one with ammunition 5200.
  return mayPassIt ? _power : std::min(_power, the<RoleManager>().getPower());
}

// Applies the change and then compares the whole record, ammunition included. Setting a place to
// the 40 units it already has leaves a growing troop growing; 41 makes it PlacedByHand, unless the
// caller names a growth. An automatic fill that finds the very same units still counts as a change
// if the troop was placed by hand, because the growth differs.
void ArmySettingPage::edit(const std::function<void(TroopManager&)>& change,
                           std::optional<TroopGrowth> growth) {
  if (isLocked()) return;
  const auto former = getTroopInfo();
  auto unchanged = _troop;  // together with what it lacks for now
  change(_troop);
  const bool isSame = sameFields(getTroopInfo(), former);
  if (isSame && growth.value_or(_growth) == _growth) {
    // A change without effect may still have dropped what the troop lacks for now, so the copy
    // goes back in.
    _troop = std::move(unchanged);
    return refresh();
  }
  _growth = growth.value_or(PlacedByHand);
  changed();
}

void ArmySettingPage::setAmmo(std::int32_t index) {
  // Passes the present growth on, so that a growing troop stays so with other ammunition.
  edit([=, this](auto&) { _ammo = index; }, _growth);
}

void ArmySettingPage::changed() {
  // From here on load() and follow() leave the troop alone as long as it differs from the stored
  // one.
  _isEdited = true;
  if (isAttack()) {
    *the<LastAttack>().troop = equipped(troop().getWholeTroop());
    *the<LastAttack>().fullPlace = troop().getFullPlace();
  }
  refresh();
}

// Goes round edit(), which would refuse a locked troop, and so sets the growth and calls changed()
// itself.
void ArmySettingPage::swapPlaces(void (TroopManager::*swap)(int, int), int one, int other) {
  (_troop.*swap)(one, other);
  _growth = PlacedByHand;
  changed();
}

void ArmySettingPage::openSide(std::unique_ptr<SidePage> page) {
  if (isLocked()) return;
  if (_sidePage) _sidePage->unload();
  _sidePage = std::move(page);
  _sidePage->load();
}

void ArmySettingPage::sideClosed() { _ownTroop->shield(); }

void ArmySettingPage::onMaxPower() {
  // The exchange presets power for next time, and useMaxPower() then sets load. Presses thus go
  // power, load, power, until an empty troop begins with power again.
  if (std::exchange(_nextFill, Fill::Power) == Fill::Power)
    useMaxPower();
  else
    fill(Fill::Load, &TroopManager::maxLoad);
  if (troop().canAttack()) return the<AudioManager>().playAudio(placingSound);
  showTip(whyEmpty());
}

const char* ArmySettingPage::whyEmpty() const {
  const auto& marches = the<WorldManager>().marches;
  const bool isAway = marches.getTaskTroopSize() > 0 ||
                      (marches.getGarrisonTroop() && marches.getGarrisonTroop()->id != 0);
  const bool isInjured = !the<ArmoryManager>().getInjureWeaponData().empty();
  // Committed units are named before all other reasons, even if some units are also away or
  // injured.
  if (!troop().getCommitted().units.empty()) return "army_all_committed";
  if (isAway) return isInjured ? "army_away_or_injured" : "army_all_away";
  return isInjured ? "army_all_injured" : "army_nothing_to_place";
}

void ArmySettingPage::useSomeWeapon(std::int64_t num) {
  fill(Fill::Power, [=](auto& model) { model.useWeaponNum(num); });
}

// No button asks for it: the editor finds the strongest troop by itself, and an answer that came
// late would undo what the player has changed since. A server may still suggest one.
void ArmySettingPage::rspMaxPowerTroop(MaxPowerTroopRsp& best) {
  // A suggestion the player can't field is dropped, and useMaxPower() then searches by itself.
  _maxPowerInfo = troop().canField(lineUpOf(best)) ? std::optional(best) : std::nullopt;
  useMaxPower();
}

// The server's troop brings its power along.
void ArmySettingPage::useMaxPower() {
  // Set before edit(), whose refresh reads it for the button's text.
  _nextFill = Fill::Load;
  if (!_maxPowerInfo) return fill(Fill::Power, &TroopManager::maxPower, GrowsWithArmy);
  _isFillAdvised = false;
  edit(
      [this](auto& model) {
        model.useTroopInfo(lineUpOf(*_maxPowerInfo));
        _power = _maxPowerInfo->power;
        // Set along with the power, so that askPower() doesn't ask for an equal record again.
        _powerAskedFor = model.getTroopInfo();
      },
      GrowsWithArmy);
}

void ArmySettingPage::fill(Fill goal, const std::function<void(TroopManager&)>& units,
                           TroopGrowth growth) {
  _isFillAdvised = false;
  edit(
      [&](auto& model) {
        units(model);
        // Units and carrier change in one edit, so they are compared and refreshed together.
        model.setShipIndex(bestCarrier(goal));
      },
      growth);
}

std::int32_t ArmySettingPage::bestCarrier(Fill goal) const {
  const auto& roster = troop().roster();
  const auto& taken = troop().getCommitted().ships;
  if (goal == Fill::Load) {
    const auto roomiest = roster.roomiestCarrier(_mode.carrier);
    // If another troop has the roomiest carrier, the strongest one that is still free is used.
    if (!taken.contains(roomiest)) return roomiest;
  }
  return roster.strongestCarrier(_mode.carrier, taken);
}

void ArmySettingPage::highlightMaxBtn() {
  _isFillAdvised = true;
  showMaxBtn();
}

Node& ArmySettingPage::getJiangLingBtn() const { return _ownTroop->fillOfficersButton(); }

Node& ArmySettingPage::getSlotCell(int loc) const { return _ownTroop->slotCell(loc); }

void ArmySettingPage::onSelectCommandar(std::int32_t officerId, int loc) {
  // The lock is checked here too, as edit() alone would refuse silently and the tip below would
  // still report success. An officer of 0 empties the place and shows no tip.
  if (loc < 1 || loc > troopPlaces || isLocked()) return;
  if (officerId != 0 && !troop().canPlace(officerId)) return showTip("army_officer_busy");
  if (_sidePage) _sidePage->unload();
  edit([=](auto& model) { model.setJiangLingToLoc(loc, officerId); });
  if (officerId != 0) showTip("army_21");
}

// False: it names a piece that is gone.
bool ArmySettingPage::useAmmo(const KeyInt64& ammoInfo) {
  const auto index = std::int32_t(ammoInfo.value);
  _ammo = troop().getCommitted().ammoPieces.contains(index) ? 0 : index;
  return ammoInfo.key == 0 || the<AmmoManager>().getAmmoInfo(index);
}

// The troop is the plan from now on, even if both look the same while units are away.
void ArmySettingPage::useFangAn(std::int32_t index) {
  if (isLocked()) return;
  const auto* saved = the<ArmoryManager>().getFangAn(index);
  const auto plan = saved ? *saved : WeaponFormation{};
  _loadData.plan = index;
  // Both calls run in any case, so the ammunition is put on even if units are lacking. If both
  // fall short, the tip speaks of the units.
  const bool storeEnough = _troop.useTroopInfo(plan), ammoEnough = useAmmo(plan.ammoInfo);
  if (!storeEnough || !ammoEnough) showTip(storeEnough ? "ammunition_20" : "army_48");
  // Where the plan's carrier can't go, the usual one leads. If another troop has it, the player
  // chooses.
  if (_troop.getShipIndex() == 0)
    _troop.setShipIndex(_troop.roster().leadingCarrier(plan.shipIndex, _mode.carrier));
  _growth = PlacedByHand;
  changed();
}

void ArmySettingPage::showFangAn(std::int32_t index) {
  useFangAn(index);  // it says what the plan lacks
  // Clears the edited mark that useFangAn() has set. `_loadData.plan` stays, and begin() hands it
  // to the mode.
  reload();          // without the carrier that an attack would get
}

void ArmySettingPage::saveFangAn(std::int32_t index, std::string name) {
  // Sends ammunition and growth too. The current plan and the edited mark stay as they are.
  auto plan = getTroopInfo();
  plan.id = index;
  plan.name = std::move(name);
  requestOnce<FormatWeaponRsp>(FormatWeaponReq{std::move(plan)}, index);
}

}  // namespace kite
