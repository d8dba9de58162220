/*
 * Builds the windows that improve one weapon part: strengthening, modifying, advancing, shifting
 * to another part and recasting its extras. The first three describe a step, made of a present and
 * a changed copy of the part, the lines that compare them, the needs and perhaps a reason that
 * blocks it. Nothing here changes the player's part itself: requests go out through EquipManager,
 * and the bag update that follows makes the windows draw themselves again from fresh data.
 * Questions keep copies of the parts they were asked about and compare them with the bag before
 * the answer counts.
 */
#include "kite/event/bag/bag.h"
#include "kite/event/event_name.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/quality_name.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/armory_module/parts/part_views.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/step_window.h"
#include "kite/rule/activity/bonuses.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/bar.h"
#include "look/widgets/check_box.h"

// The windows that improve one weapon part. Each looks its part up again before it sends.
namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

EquipManager& parts() { return the<EquipManager>(); }

// Gives the common frame of a step from the part and a changed copy of it. Callers add their own
// lines, extra needs and a blocking reason to what it returns.
Step stepTo(const ItemData& part, const ItemData& next, Needs needs) {
  return {.now = partIcon(part),
          .next = partIcon(next),
          .lines = partLines(part, next),
          .needs = std::move(needs)};
}

// A step with one optional item, which a check box turns on and off.
class AidedStep : public StepModule {
 protected:
  using StepModule::StepModule;
  // What step() tells depends on the items owned and on the player's level, so either kind of news
  // must rebuild it.
  void registerAll() override { refreshOn<EventName::EQUIP_BAG_UPDATE, PlayerAttrNotify>(); }
  // A refresh makes a new box, so the tick is kept in _aided and not in the widget.
  NodeRef aidBox(std::string text) const {
    return row({look::checkBox(std::move(text), _aided, _toggle)});
  }

  // Sending a step does not reset this; it stays until the box is tapped again.
  bool _aided = false;

 private:
  // Stores the tick before the refresh, because step() reads it to work out needs and chances.
  const std::function<void(bool)> _toggle = [this](bool on) {
    _aided = on;
    refresh();
  };
};

class EquipStrengthModule final : public AidedStep {
 public:
  EquipStrengthModule() : AidedStep("part_strengthen", "part_strengthen") {}

 private:
  const ItemData* part() const { return EquipManager::find(loadData<EquipStrengthMod>().part); }
  // As many as make success certain, as far as the player has them.
  std::int32_t stabilizers() const {
    // Chances are in ten-thousandths, so 10000 is certain. If none gave 9000, one 9600 and two
    // 10000, an owner of five would use two and an owner of one would use one. With the box off,
    // owned is 0 and so is the result. A stabilizer setting of 0 also gives 0, as more items would
    // not help. The part must exist here; step() checks that before it calls.
    std::int32_t count = 0;
    const auto owned = _aided ? ownedAmount(NeedKind::Item, partSettings().item_1) : 0;
    while (count < owned && partSettings().stabilizer > 0 &&
           strengthenChance(part()->level + 1, count) < 10000)
      ++count;
    return count;
  }
  std::optional<Step> step() const override {
    // The table is asked for the level to be reached, not the present one. Without such a row, as
    // past the last level, there is no step.
    const auto* row = part() ? config<PJqianghuaCfg>().find(part()->level + 1) : nullptr;
    if (!row) return {};
    ItemData next = *part();
    ++next.level;
    Step step =
        stepTo(*part(), next, needsOf({{GameDef::ITEM_GEM, row->gems(itemQuality(next.itemId))}}));
    // Dividing by 100 turns ten-thousandths into whole percent and drops the rest: 9550 is shown
    // as 95%. The chance already counts the stabilizers that would be used.
    step.lines.push_back(
        attributeLine(getLang("part_chance"),
                      formatText("%d%%", strengthenChance(next.level, stabilizers()) / 100), "", "",
                      "perspective-dice-six-faces-five"));
    // At 10000 the step succeeds without help, so no box is offered.
    if (row->chance < 10000)
      step.lines.push_back(aidBox(
          getLang("part_use_stabilizers", ownedAmount(NeedKind::Item, partSettings().item_1))));
    if (stabilizers() > 0)
      step.needs.push_back({NeedKind::Item, partSettings().item_1, stabilizers()});
    // The limit on levels is told first. A player whose task state lifts it still meets the second
    // test: with player level 40, a part at 40 would go to 41 and is blocked until the player
    // reaches 41.
    if (next.level > partSettings().levels &&
        !the<CommanderTuPoManager>().getTaskStateByType(Chain::Parts))
      step.blocked = getLang("part_beyond_limit");
    else if (next.level > the<RoleManager>().getLevel())
      step.blocked = getLang("armory_condition1", next.level);
    return step;
  }
  // Counts the stabilizers afresh, so the request fits the stock at this moment and not that of
  // the last refresh.
  void send(Pay) override { parts().reqStrengthEquip(part()->pos, stabilizers()); }
};

class EquipDiyModule final : public AidedStep {
 public:
  EquipDiyModule() : AidedStep("part_modify", "part_modify") {}

 private:
  const ItemData* part() const { return EquipManager::find(loadData<EquipDiyMod>().part); }
  // A tick alone is not enough. At level 1 there are no levels to lose, and while an activity
  // keeps parts safe none are lost, so in both cases no blueprint is asked for or sent.
  bool usesBlueprint() const {
    return _aided && part()->level > 1 && !activity::arePartsSafe(the<ActivityManager>().running());
  }
  std::optional<Step> step() const override {
    const auto* row = part() ? config<PJgaizaoCfg>().find(part()->diy + 1) : nullptr;
    if (!row) return {};
    ItemData next = *part();
    ++next.diy;
    const bool isSafe = activity::arePartsSafe(the<ActivityManager>().running());
    // Shows the loss of levels in the preview, never below 1: with lostLevels at 5, a part at 12
    // would show 7 and a part at 3 would show 1.
    if (!usesBlueprint() && !isSafe)
      next.level = std::max(1, next.level - partSettings().lostLevels);
    Step step = stepTo(*part(), next, needsOf(row->cost(itemQuality(next.itemId))));
    // These are the conditions of usesBlueprint() without the tick, so the box is there just when
    // ticking it would change something.
    if (part()->level > 1 && !isSafe) step.lines.push_back(aidBox(getLang("part_use_blueprint")));
    if (usesBlueprint()) step.needs.push_back({NeedKind::Item, partSettings().item_2, 1});
    return step;
  }
  void send(Pay) override {
    parts().reqDiyEquip(part()->pos, EquipManager::Blueprint(usesBlueprint()));
  }
};

// Advancing swaps the item id and keeps level and modification in the preview. The row is found by
// the present id and names the next one; without a row there is no step. Having exactly GZlvl
// modifications is enough: if it is 3, a part with 2 is blocked and one with 3 is not.
std::optional<Step> advanceStep(const EquipAdvanceMod& mod) {
  const auto* part = EquipManager::find(mod.part);
  const auto* row = config<PJjinjieCfg>().find(mod.part.itemId);
  if (!part || !row) return {};
  ItemData next = *part;
  next.itemId = row->next;
  Step step = stepTo(*part, next, needsOf(advancePrice(*part)));
  if (part->diy < row->GZlvl) step.blocked = getLang("part_needs_modify", row->GZlvl);
  return step;
}

// Compares a copy taken when a question was put with the part as it is now. A part that is no
// longer found counts as changed.
bool isUnchanged(const ItemData& part) {
  const auto* now = EquipManager::find(refTo(part));
  return now && sameFields(*now, part);
}

// Takes only pairs that have a shift row, since the row is dereferenced; shiftSheet drops pairs
// that shifted() refuses before it asks for a price.
std::int64_t shiftPrice(const ItemData& from, const ItemData& to) {
  return activity::shiftPrice(the<ActivityManager>().running(), *shiftRow(from, to));
}

// The price depends on running activities and may change while the question is open. If 200 was
// asked and the price is now 400, the question no longer holds, even with both parts unchanged.
// The lambdas copy both parts and the price, because the references may be gone by the time of the
// answer.
void askToShift(const ItemData& from, const ItemData& to) {
  const auto result = *shifted(from, to);
  const auto price = shiftPrice(from, to);
  ask({.name = "EquipShiftModule:onShiftClick",
       .text = getLang("part_shift_ask", price, EquipManager::getEquipName(result),
                       EquipManager::getEquipName(from)),
       .still =
           [=] { return isUnchanged(from) && isUnchanged(to) && shiftPrice(from, to) == price; },
       .yes =
           [=] {
             parts().reqEquipAttrShiftReq({from.pos, to.pos});
             closeModule<EquipShiftMod>();
           }});
}

NodeRef shiftSheet(const EquipShiftMod& mod) {
  const auto* from = EquipManager::find(mod.part);
  if (!from) return nullptr;
  Nodes rows;
  // Goes through the parts in the bag and leaves out those that cannot take part in a shift with
  // this one.
  for (const auto& to : the<BagManager>().getEquipBagData(EquipTab::Parts)) {
    if (!shifted(*from, to)) continue;
    // The button keeps copies of both parts, since it outlives this loop and the bag may change
    // before the tap.
    auto button = look::button(getLang("part_shift"), [from = *from, to] { askToShift(from, to); },
                               {.height = 64, .width = 140});
    setPrice(*button, {GameDef::ITEM_GOLD, shiftPrice(*from, to)});
    rows.push_back(partRow(to, button));
  }
  if (rows.empty()) rows.push_back(note(getLang("part_shift_none")));
  return sheet({partRow(*from, nullptr), note(getLang("part_shift_help")),
                row({balance({GameDef::ITEM_GOLD})}),
                scrollBeyond(560, column({.gap = 8, .across = Align::Fill}, std::move(rows)))});
}

// Rolls a part's four extras anew: once, for a result that waits until it is kept or replaced, or
// many times by itself.
class EquipRecastModule final : public DialogModule {
  // A run asks for 10 rounds. After each progress answer, 0.4 seconds pass before the next round
  // is requested.
  static constexpr int autoRounds = 10;
  static constexpr double roundSeconds = 0.4;

  const ItemData* part() const { return EquipManager::find(loadData<EquipRecastMod>().part); }

  NodeRef initUI() override {
    setTitle(getLang("part_recast"));
    return _body;
  }
  void registerAll() override {
    _stopsAtBetter = parts().getAutoRecastInfo().stopFlag == 1;
    // A result that was rolled earlier and is still waiting is in extList2, so a window opened
    // later offers it again.
    if (part()) _rolled = part()->extList2;
    refreshOn<EventName::EQUIP_BAG_UPDATE, EquipRecastEgInfoNotify>();
    on<EquipRecastRsp>(ifAskedHere([this](auto& rolled) { show(rolled.extList); }));
    on<EquipRecastSaveRsp>(ifAskedHere([this] { show({}); }));
    on<EquipRecastAutoRsp>(ifAskedHere([this](auto& progress) { onAutoRound(progress); }));
    // A refusal ends the run on this side: at 0 the timer sends nothing, and the refresh brings
    // the usual buttons back.
    on<EventName::REQUEST_REFUSED>([this] {
      _roundsLeft = 0;
      refresh();
    });
  }
  // Closing during a run tells the server to stop. The count is set to 0 first, so a second unload
  // sends no second stop.
  void doUnLoad(Reopen reopen) override {
    if (std::exchange(_roundsLeft, 0) > 0) parts().reqEquipRecastAutoStopReq();
    DialogModule::doUnLoad(reopen);
  }
  // Whatever replaces the new result first asks if that is better than what the part has.
  void dropResult(std::function<void()> then) {
    // With no result waiting, `then` runs at once. Otherwise the same part is valued with the
    // rolled extras in place of its own, and only a higher worth leads to a question: if the part
    // is worth 500, a roll worth 500 is dropped silently and one worth 501 is not.
    if (!part() || _rolled.empty()) return then();
    ItemData better = *part();
    better.extList1 = _rolled;
    if (partWorth(better) <= partWorth(*part())) return then();
    // The question may outlive this window, so the life token is tested before anything that uses
    // `this`.
    ask({.name = "EquipRecastModule:dropResult",
         .text = getLang("part_recast_drop_ask"),
         .still = [this, life = life()] { return !life.expired() && isLoaded() && part(); },
         .yes = std::move(then)});
  }
  void show(std::vector<std::int32_t> rolled) {
    _rolled = std::move(rolled);
    refresh();
  }
  // Keeps a run going: each answer tells the rounds left and sets a timer, which requests the next
  // round.
  void onAutoRound(EquipRecastAutoRsp& progress) {
    _roundsLeft = progress.left;
    // Takes away a wait that is still pending, so that one timer at a time drives the run.
    removeCaller("round");
    if (_roundsLeft == 0) showTip("part_auto_done", progress.improved);
    addCaller(
        "round",
        [this] {
          // Tested again when the timer fires, because a refusal or the closing of the window may
          // have set the count to 0 meanwhile.
          if (_roundsLeft > 0 && part()) parts().reqEquipRecastAutoReq(part()->pos);
        },
        1, roundSeconds);
    // Rounds of a run leave no single result to choose, so the waiting one is cleared; the refresh
    // also shows the new count.
    show({});
  }

  // The box stays and only its content is replaced. A part that has gone closes the window before
  // the functions below use it.
  void doRefresh() override {
    if (!part()) return close();
    _body->removeChildren();
    _body->add(
        sheet({partRow(*part(), nullptr), engineer(), extras(),
               canRecast(*part(), the<RoleManager>().getLevel()) ? controls() : conditions()}));
  }
  static NodeRef engineer() {
    const auto proficiency = parts().getEngineerCurSld();
    const auto level = engineerLevel(proficiency);
    // At the highest level there is no next row, and the bar measures proficiency against itself
    // and is full. With 350 points and a next row at 500 it shows 350 of 500.
    const auto* next = config<CZgongchengshiCfg>().find(level + 1);
    return look::bar({.kind = look::BarKind::Blue, .height = 26}, double(proficiency),
                     double(next ? next->num : proficiency),
                     getLang("part_engineer", level, proficiency));
  }
  NodeRef extras() const {
    // A list may be shorter than the properties, as when a part has no extras yet; what is absent
    // counts as 0.
    const auto at = [](const std::vector<std::int32_t>& list, std::size_t i) {
      return i < list.size() ? double(list[i]) : 0;
    };
    Nodes lines;
    for (std::size_t i = 0; i < recastProperties.size(); ++i) {
      const auto now = at(part()->extList1, i);
      lines.push_back(propertyLine(recastProperties[i], now,
                                   _rolled.empty() ? std::nullopt : std::optional(at(_rolled, i))));
      // Rows count from 1 and the properties from 0, so the first property uses row 1.
      if (const auto* halo = config<CZguanghuanCfg>().find(std::int32_t(i) + 1)) {
        const auto text =
            getLang("part_halo", propertyText({{recastProperties[i], halo->QDtiaojian.count}}),
                    propertyText({{halo->jineng.id, halo->jineng.count / 100}}));
        // The present value decides the colour, not the rolled one. With a threshold of 50, a part
        // at 40 keeps COLOR_7 even while a roll of 60 waits.
        lines.push_back(make<Label>(
            text, look::quietText(16, now >= double(halo->QDtiaojian.count) ? COLOR_2 : COLOR_7)));
      }
    }
    return look::inset({.gap = 4, .padding = {16, 10}, .across = Align::Fill}, std::move(lines));
  }
  NodeRef conditions() const {
    const auto* needs = config<CZqitaCfg>().find(1);
    if (!needs) return nullptr;
    return column(
        {.gap = 6, .across = Align::Fill},
        {condition(getLang("armory_condition1", needs->lvl),
                   the<RoleManager>().getLevel() >= needs->lvl),
         condition(getLang("part_needs_quality", qualityName(needs->color)),
                   itemQuality(part()->itemId) >= needs->color),
         condition(getLang("part_needs_strengthen", needs->QHlvl), part()->level >= needs->QHlvl),
         condition(getLang("part_needs_modify", needs->GZlvl), part()->diy >= needs->GZlvl)});
  }
  // Payment comes first, then the question about a better waiting result, and only then the
  // request.
  NodeRef recastButton(const char* key, RecastType type, ButtonKind kind) {
    auto button = wideButton(
        key,
        [this, type] {
          payFor(needsOf({recastPrice(type)}), [=, this] {
            dropResult([=, this] { parts().reqEquipRecastReq(part()->pos, type); });
          });
        },
        kind);
    setPrice(*button, recastPrice(type));
    button->setName("recast" + std::to_string(type));
    return button;
  }
  // Both replace the extras that the part has now.
  void askToKeep() {
    const ItemData seen = *part();
    ask({.name = "EquipRecastModule:onKeepClick",
         .text = getLang("part_recast_keep_ask"),
         .still = [seen] { return isUnchanged(seen); },
         .yes = [seen] { parts().reqEquipRecastSaveReq(seen.pos); }});
  }
  void askToStartAuto() {
    const ItemData seen = *part();
    // The settings are fixed when the question is put, so the check box can't alter a run that is
    // already being confirmed.
    const EquipRecastAutoStartReq settings{seen.pos, PlainRecast, autoRounds, _stopsAtBetter};
    ask({.name = "EquipRecastModule:onAutoClick",
         .text = getLang("part_auto_ask", autoRounds),
         .still = [seen] { return isUnchanged(seen); },
         .yes = [settings] { parts().reqEquipRecastAutoStartReq(settings); }});
  }

  NodeRef controls() {
    // While a run goes on, its stop button replaces all other controls, so no single roll or save
    // is started in between.
    if (_roundsLeft > 0)
      return column({.gap = 10}, {note(getLang("part_auto_runs", _roundsLeft)),
                                  wideButton(
                                      "part_auto_stop", [] { parts().reqEquipRecastAutoStopReq(); },
                                      ButtonKind::Red)});
    // Payment is checked for one plain recast, then a better waiting result may raise its
    // question, and last comes the question that names the number of rounds.
    const auto start = [this] {
      payFor(needsOf({recastPrice(PlainRecast)}),
             [this] { dropResult([this] { askToStartAuto(); }); });
    };
    auto keep = wideButton("part_recast_keep", [this] { askToKeep(); }, ButtonKind::Green);
    keep->setGray(_rolled.empty());
    return column(
        {.gap = 10},
        {balance({recastPrice(PlainRecast).id, recastPrice(ExpertRecast).id}),
         row({.gap = 12}, {recastButton("part_recast_expert", ExpertRecast, ButtonKind::Blue),
                           recastButton("part_recast", PlainRecast, ButtonKind::Yellow)}),
         row({.gap = 12}, {wideButton("part_auto", start, ButtonKind::Blue), keep}),
         look::checkBox(getLang("part_auto_stops"), _stopsAtBetter,
                        [this](bool on) { _stopsAtBetter = on; })});
  }

  const BoxRef _body = column({.across = Align::Fill}, {});
  // The result that waits to be kept; empty when there is none.
  std::vector<std::int32_t> _rolled;
  // Above 0 only during a run. It decides which controls are shown, whether the timer sends and
  // whether closing sends a stop.
  int _roundsLeft = 0;
  // Starts from the stored stopFlag and then follows the check box.
  bool _stopsAtBetter = false;
};

// Each pairs a window with the data it is opened with, which must be the type that the class names
// in loadData.
const ModuleRow<EquipStrengthModule, EquipStrengthMod> strengthen;
const ModuleRow<EquipDiyModule, EquipDiyMod> modify;
const ModuleRow<EquipRecastModule, EquipRecastMod> recast;
// Advancing and shifting keep no state between refreshes, so plain functions of their data are
// enough instead of classes.
const auto advance =
    stepWindow<EquipAdvanceMod>({.title = "part_advance",
                                 .button = "part_advance",
                                 .step = advanceStep,
                                 .send = [](auto& mod) { parts().reqAdvanceEquip(mod.part.pos); },
                                 .refreshOn = messages<EventName::EQUIP_BAG_UPDATE>()});
const auto shift =
    sheetWindow<EquipShiftMod>({.title = "part_shift",
                                .content = shiftSheet,
                                .refreshOn = messages<EventName::EQUIP_BAG_UPDATE>()});

}  // namespace
}  // namespace kite
