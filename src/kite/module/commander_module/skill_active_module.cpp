/*
 * Shows the four chips of a skill and installs them, and adds two smaller windows, one for having
 * run out of chips and one for winning a chip. An installation starts in `install`, which pays,
 * notes whether this was the last chip and sends the request; the answer arrives in `onInstalled`.
 * From there the window either redraws, or, once the fourth chip is set, plays the opening padlock
 * and then changes to the unlocked skill. Two fields carry the state between these steps:
 * `_isOpening` holds back the unlocked view during the animation, and `_lastChip` keeps the notice
 * until it can be shown.
 */
#include <set>
#include "kite/event/commander/commander.h"
#include "kite/game/answers.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/celebration.h"
#include "kite/module/commander_module/skill_icon.h"
#include "kite/module/dialog_module.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "kite/module/step_window.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

// Installing the chips of a skill, and winning one.
namespace kite {
namespace {

using namespace engine;

// Sums what the player owns of the chips named in the skill table. The set is needed because a
// chip may stand in several rows: 3 pieces of a chip used by two skills count as 3, not 6.
std::int64_t chipsInBag() {
  std::set<std::int32_t> chips;
  for (const auto& row : config<XinPianSkillCfg>())
    for (const auto& chip : row.newcost) chips.insert(chip.id);
  std::int64_t held = 0;
  for (const auto id : chips) held += ownedAmount(NeedKind::Item, id);
  return held;
}

// The four chips of a skill. The last one opens its lock.
class SkillActiveModule final : public DialogModule {
 public:
  SkillActiveModule() { setTitle(getLang("commander_chips")); }

 private:
  const SkillActiveMod& mod() const { return loadData<SkillActiveMod>(); }
  ChipSkill skill() const { return the<CommanderManager>().chips.getChipSkill(mod().skillId); }

  void registerAll() override {
    refreshOn<ChipSkillInfoRsp, BagChangeNotify>();
    // An answer to an installation goes to onInstalled instead of a plain refresh, because it may
    // have to start the opening scene.
    on<ChipSkillActivateRsp>(ifAskedHere([this] { onInstalled(); }));
  }

  // Closes first and then opens the notice of the last chip, if one is waiting. The back key takes
  // the same way, so that leaving by it does not lose the notice.
  void closeClick() override {
    close();
    tellOfLastChip();
  }
  void onBackKey() override { closeClick(); }

  // The room stays the same node for the life of the window; doRefresh just exchanges its
  // children.
  NodeRef initUI() override { return _room; }

  void doRefresh() override {
    const auto* row = config<SkillCfg>().find(mod().skillId);
    const auto* chips = config<XinPianSkillCfg>().find(mod().skillId);
    // Must come before the drawing: chipCell indexes `newcost` and positions takes cells 0 to 3
    // with no check of their own. A skill without its rows, or with another number of chips,
    // closes the window.
    if (!row || !chips || std::ssize(chips->newcost) != chipPositions) return close();
    _room->removeChildren();
    // While the padlock is opening the skill already has its chips, so without `_isOpening` the
    // unlocked view would replace the animation at once.
    _room->add(hasAllChips(skill()) && !_isOpening ? opened(*row, *chips)
                                                   : positions(*row, *chips));
  }

  NodeRef positions(const SkillCfg& cfg, const XinPianSkillCfg& chips) {
    Nodes cells;
    for (std::int32_t position = 1; position <= chipPositions; ++position)
      cells.push_back(chipCell(chips, position));
    auto lock = brassIcon(_isOpening ? "padlock-open" : "padlock", 52);
    // Waits 0.3 s, then grows and fades for 0.5 s. The 0.8 s in onInstalled is the sum of the two,
    // so change them together.
    if (_isOpening) lock->run(sequence({wait(0.3), together({scaleTo(0.5, 3), fadeOut(0.5)})}));
    return sheet({presented(cfg.pinzhi, skillIcon(cfg.id, 120), getLang(cfg.name)),
                  note(getLang(cfg.dec)),
                  column({.across = Align::Fill}, {inColumns({cells[0], cells[1]}, 2), row({lock}),
                                                   inColumns({cells[2], cells[3]}, 2)}),
                  centred(getLang("commander_opens_" + std::to_string(chips.kaiqileixing)),
                          look::bodyText(17, COLOR_5))});
  }

  NodeRef chipCell(const XinPianSkillCfg& chips, std::int32_t position) {
    // Positions count from 1 and the table from 0: position 4 reads `newcost[3]`.
    const auto at = std::size_t(position) - 1;
    const ItemCount price = chips.newcost[at];
    const auto owned = itemThing(price.id).owned;
    const bool isSet = hasChip(skill(), position);
    auto icon = itemIcon({price.id, 0}, 72);
    setGray(*icon, !isSet);
    // Yellow means that the player owns enough, blue that chips are lacking. Both colors lead to
    // `install`, where payFor deals with the price.
    auto set = look::button(
        getLang("commander_activate"), [=, this] { install(position, price); },
        {.kind = owned < price.count ? look::ButtonKind::Blue : look::ButtonKind::Yellow,
         .width = 130});
    set->setName("chip" + std::to_string(position));
    auto state = isSet ? richText(getLang("commander_chipSet"), look::bodyText(18, COLOR_2))
                       : column({.gap = 2},
                                {richText(costText(owned, price.count), look::bodyText(17)), set});
    // The list of properties may be shorter than that of the chips; a position beyond its end
    // shows the name of the chip instead.
    auto gives = at < chips.newshuxing.size() ? propertyText({chips.newshuxing[at]})
                                              : itemThing(price.id).name;
    return look::inset({.gap = 8, .padding = 12},
                       {row({.gap = 14, .height = 76}, {icon, stack({.width = 130}, {state})}),
                        richText(gives, look::bodyText(16, isSet ? COLOR_1 : COLOR_7))});
  }

  void install(std::int32_t position, ItemCount price) {
    payFor(needsOf({price}), [&] {
      const auto* popup = config<XinPianTanChuanCfg>().find(price.id);
      // Counted before the request goes out, while the chip to be installed is still in the bag,
      // so a total of 1 means that this is the last one. The notice also needs a table row for the
      // chip with `tanchuan` 1. Otherwise 0 is stored, which also clears a chip noted earlier.
      _lastChip = popup && popup->tanchuan == 1 && chipsInBag() <= 1 ? price.id : 0;
      the<CommanderManager>().chips.reqChipSkillActivateReq(mod().skillId, position);
    });
  }

  void onInstalled() {
    // During the mandatory guide the window leaves at once, with neither the opening scene nor the
    // notice of the last chip.
    if (isMandatoryGuide()) return close();
    // Set before the refresh, because doRefresh chooses its view by it and `positions` draws the
    // open padlock by it.
    _isOpening = hasAllChips(skill());
    refresh();
    if (!_isOpening) return tellOfLastChip();  // else once the player has seen the unlocked skill
    const auto reveal = [this] {
      // Cleared before the refresh, which now finds the chips complete and no opening under way,
      // and so draws the unlocked skill.
      _isOpening = false;
      refresh();
      look::popIn(*_room);
    };
    getRoot().run(sequence({wait(0.8), call(reveal)}), "opening");
  }

  // Taking the chip out of the field while reading it makes the notice appear once, even if both
  // onInstalled and closeClick come here.
  void tellOfLastChip() {
    if (const auto chip = std::exchange(_lastChip, 0)) open(NewWeaponChipMod{chip});
  }

  NodeRef opened(const SkillCfg& cfg, const XinPianSkillCfg& chips) {
    const auto unlocked = [](NodeRef icon, const std::string& name) -> NodeRef {
      // unlockIcon gives null for chips without a picture of their own; the row then gets null in
      // that place and shows just the skill.
      if (!icon) return nullptr;
      return column({.gap = 10},
                    {std::move(icon), make<Label>(getLang("commander_10051", getLang(name)),
                                                  look::outlinedText(19))});
    };
    // The target is put together now, while the data of this window is at hand. Leaving through
    // closeClick rather than `close` still brings up the notice if the fourth chip was also the
    // last in the bag.
    const auto toUpgrade = [this, next = SkillChipUpgradeMod{cfg.id, mod().type}] {
      open(next);
      closeClick();
    };
    return sheet(
        {showcase(cfg.pinzhi, {576, 340}, stack({}),
                  {column({.gap = 30},
                          {make<Label>(getLang("chip_skillUnlocked"), look::headlineText(34)),
                           row({.gap = 40},
                               {unlocked(unlockIcon(chips, 120), chips.jihuoname),
                                unlocked(look::item(cfg.pinzhi, cfg.icon, {}, 120), cfg.name)})})}),
         dialogButton("common_sure", toUpgrade)});
  }

  bool _isOpening = false;
  // Item id of the chip to tell of, or 0 for none.
  std::int32_t _lastChip = 0;
  const BoxRef _room = column({.across = Align::Fill}, {});
};

// `index` is an item id here. An item without a name counts as unknown and gives no content.
NodeRef outOfChips(const NewWeaponChipMod& mod) {
  const Thing chip = itemThing(mod.index);
  if (chip.name.empty()) return nullptr;
  return sheet({presented(chip.quality, itemIcon({mod.index, 0}, 120), chip.name),
                note(getLang("chip_findMore")),
                row({wayTo("ChapterMod", 1, "bag_btn_goto", closeModule<NewWeaponChipMod>)})});
}

// Takes the kind from the first skill that uses the chip, so for a chip shared by several skills
// the order of the table decides. 0 means that no skill uses it.
std::int32_t unitKindOfChip(std::int32_t itemId) {
  for (const auto& row : config<XinPianSkillCfg>())
    if (std::ranges::count(row.newcost, itemId, &ItemCount::id) > 0) return row.type;
  return 0;
}

// Links name it by number, so it may be any item.
std::optional<Celebration> wonChip(const GetSkillChipMod& mod) {
  const Thing chip = itemThing(mod.index);
  if (chip.name.empty()) return {};
  const auto kind = unitKindOfChip(mod.index);
  const auto toChips = [id = mod.index, kind] {
    constexpr std::int32_t guidedChip = 24300001;  // a running guide leads the way by itself
    // The exception is for that one chip; others open the list even while a guide is running.
    if (id != guidedChip || the<GuideManager>().getCurGuideId() == GuideManager::none)
      open(SkillChipMod{1, auraMenuOf(kind)});
  };
  // Kinds 1 to 4 have an aura menu, and the text then names the kind of unit. For another kind
  // auraMenuOf gives 0, and the item's own description is shown.
  return Celebration{
      .quality = chip.quality,
      .picture = column({.padding = {0, 0, 0, 90}}, {look::item(chip.quality, chip.icon, {}, 200)}),
      .title = getLang("commander_chipWon"),
      .name = getLang("commander_10079", chip.name),
      .text = auraMenuOf(kind) != 0 ? getLang("commander_10089", getLang(unitKindName(kind)))
                                    : chip.text,
      .button = "commander_10076",
      .confirmed = toChips,
      .otherButton = "commander_10077",
      .declined = [] { dispatchEvent(EventName::CLOSE_CHIPMOD_NOTIFY{}); }};
}

const ModuleRow<SkillActiveModule, SkillActiveMod> window;
const auto lastChipWindow =
    sheetWindow<NewWeaponChipMod>({.title = "chip_noneLeft", .content = outOfChips});
const auto wonWindow = celebration<GetSkillChipMod>(wonChip, {.audioId = 3017});

}  // namespace
}  // namespace kite
