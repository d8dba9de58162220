/*
 * Repeats one battle by sending a request, waiting for its answer and then sending the next. A tap
 * goes through onButton and start to sendRun; the answer reaches onRun, which lists the run and
 * schedules sendRun again after the pause. Whether a sweep is under way is kept by SweepManager,
 * while this window counts the runs still to send. Finishing, defeat, refusal, a tap and closing
 * the window all end in stop, which does nothing when no sweep is on.
 */
#include "engine/list.h"
#include "kite/core/number.h"
#include "kite/event/campaign/fight.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/campaign/sweep_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/campaign/chapter.h"
#include "kite/message/error.h"
#include "kite/message/role/role.h"
#include "kite/module/campaign_module/fight_script.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

constexpr int mostRuns = 10;
constexpr double pause = 0.6;  // seconds between two runs

// Builds the row of one run. The number counts from 0, so the first run is labelled 1.
NodeRef runCell(const FightSweepRsp& run, int number) {
  constexpr std::ptrdiff_t mostItems = 5;  // the rare ones come last
  std::int64_t fallen = 0;
  for (const auto& loss : run.lossList)
    fallen = credible(fallen + credible(loss.lost) + credible(loss.injured));
  // This is a copy, so trimming it leaves the stored run whole. With 8 items the first 3 are
  // erased and the last 5 stay.
  auto items = run.fightReward.itemList;
  if (std::ssize(items) > mostItems) items.erase(items.begin(), items.end() - mostItems);
  const bool won = run.result == 1;
  auto texts = column(
      {.gap = 2, .across = Align::Start},
      {make<Label>(getLang(won ? "sweep_won" : "sweep_lost", number + 1),
                   look::bodyText(look::type::rowTitle, won ? COLOR_2 : COLOR_6)),
       make<Label>(getLang("sweep_fallen", grouped(fallen)), look::quietText()),
       run.repairGold > 0
           ? make<Label>(getLang("sweep_repaired", grouped(run.repairGold)), look::quietText())
           : nullptr});
  return look::listRow({grow(texts), rewards(items, {.side = 60, .gap = 6})});
}

}  // namespace

// Fights a battle again and again without showing it, and lists what each run brought. It stops at
// the first defeat or refusal.
class SweepModule final : public DialogModule {
  const SweepMod& sweep() const { return loadData<SweepMod>(); }
  static bool isSweeping() { return the<SweepManager>().isSweeping(); }
  // Asks the armory anew at each call. doRefresh and sendRun both use it, so the troop on show and
  // the troop sent are worked out the same way.
  std::vector<WeaponUnit> units() const {
    return the<ArmoryManager>().getSweepUnitList(sweep().troop.unitList);
  }

  void registerAll() override {
    refreshOn<WeaponInfoNotify, ChapterCountNotify, PlayerAttrNotify>();
    on<FightSweepRsp>(&SweepModule::onRun);
    on<SweepFixInjuredRsp>([this](auto& repaired) {
      if (repaired.result != 1) stop("sweep_noGold");
    });
    // These notices aren't tied to a sweep request. One that arrives while no sweep is on changes
    // nothing, because stop returns at once.
    on<ErrCodeNotify>([this](auto& refusal) {
      stop(refusal.code == Code::NoEnergy     ? "sweep_noEnergy"
           : refusal.code == Code::NoAttempts ? "sweep_noAttempts"
                                              : "sweep_refused");
    });
    on<ErrCodeArgNotify>([this] { stop("sweep_refused"); });
    on<ErrTextNotify>([this] { stop("sweep_refused"); });
  }

  NodeRef initUI() override {
    setTitle(getLang("sweep_title"));
    _runs->setSize({0, 330});
    _runs->setPlaceholder(make<Label>(getLang("sweep_none"), look::quietText()));
    _button->guard(pause);
    return column(
        {.gap = 12, .padding = {18, 14, 18, 24}, .across = Align::Fill},
        {look::sectionHead(getLang("sweep_troop")), _troop,
         look::inset({.across = Align::Fill}, {_runs}), stack({_status}),
         row({.gap = 14}, {make<Label>(getLang("sweep_runs"), look::bodyText()), grow(_picker)}),
         row({_button})});
  }

  void doRefresh() override {
    std::vector<ItemCount> owned;
    for (const auto& placed : units()) owned.push_back({placed.id, placed.amount});
    _troop->removeChildren();
    _troop->add(rewards(owned));
    _button->setText(getLang(isSweeping() ? "sweep_stop" : "sweep_start"));
    _button->setKind(isSweeping() ? look::ButtonKind::Red : look::ButtonKind::Yellow);
    // A running sweep keeps its colour even when nothing is left to pay with, since the button
    // then serves to stop it.
    _button->setGrayLook(!isSweeping() && !canPay());
  }
  // Whether there is energy, or an attempt, for another run. The last point of energy is enough.
  bool canPay() const {
    // Battles in chapters of type 1 draw on energy; those of other types count the attempts left
    // for this battle.
    return ChapterManager::getChapterTypeByBattleId(sweep().id) == 1
               ? role().nengLiang > 0
               : the<ChapterManager>().getChapterCountByBattleId(sweep().id) > 0;
  }

  // The sweep must end along with the window: this cancels the pending run and clears the mark in
  // SweepManager, which would otherwise stay set.
  void doUnLoad(Reopen reopen) override {
    stop("sweep_stopped");
    DialogModule::doUnLoad(reopen);
  }

  // One button both starts and stops. The number of runs is read before the question, so a yes
  // starts the number that was picked at the tap.
  void onButton() {
    if (isSweeping()) return stop("sweep_stopped");
    const int runs = _picker->value();
    if (!sweep().isJinbiReapir) return start(runs);
    // A troop may bring home more of them while the question is open.
    const auto gold = [] { return the<ArmoryManager>().getInjureCost(ArmoryManager::Money::Gold); };
    const auto question = [gold] {
      return gold() > 0 ? getLang("sweep_askGold_now", gold()) : getLang("sweep_askGold");
    };
    // start doesn't test whether a sweep is on already. onButton tests it before asking, and the
    // still condition tests it again for the open question.
    ask({.name = "SweepModule:onGoldRepair",
         .text = question,
         .still = [] { return isOpen<SweepMod>() && !isSweeping(); },
         .yes = guard([this, runs] { start(runs); }),
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         // Without anybody to repair yet there is no price, and so no silence.
         .price = gold() > 0 ? ItemCount{GameDef::ITEM_GOLD, gold()} : ItemCount()});
  }

  // beginSweep has to come before sendRun: with an empty troop sendRun calls stop, which gives its
  // reason only while a sweep is on.
  void start(int runs) {
    _runsLeft = runs;
    the<SweepManager>().beginSweep();
    refresh();
    sendRun();
  }

  void sendRun() {
    auto troop = sweep().troop;
    troop.unitList = units();
    if (troop.unitList.empty()) return stop("sweep_noUnits");
    // Shows the count with this run included, then lowers it. Three runs show 3, 2 and 1 and leave
    // 0, which onRun takes as the end.
    _status->setText(getLang("sweep_running", _runsLeft--));
    the<FightManager>().reqSweep(
        {.id = sweep().id, .chapterId = sweep().chapterId, .zyId = sweep().zyId}, troop,
        GoldRepair(sweep().isJinbiReapir));
  }

  // A run whose answer comes after a stop is still listed, but starts nothing further. Defeat is
  // tested before the count, so losing the last run reports a defeat and not a finished sweep.
  void onRun(FightSweepRsp& run) {
    _runs->insert(_runs->count(), run);
    _runs->scrollTo(_runs->range(), 0.2);
    if (!isSweeping()) return;
    if (run.result != 1) return stop("sweep_defeated");
    if (_runsLeft == 0) return stop("sweep_done");
    // The name lets stop cancel the wait. sendRun has no test of its own, so a call left behind
    // would fight once more after a stop.
    addCaller("next", [this] { sendRun(); }, 1, pause);
  }

  // The first reason wins: later calls return early and leave its text in place, as when the
  // window closes after a finished sweep.
  void stop(std::string_view reason) {
    if (!isSweeping()) return;
    removeCaller("next");
    the<SweepManager>().stopSweep();
    _status->setText(getLang(reason));
    refresh();
  }

  const BoxRef _troop = stack({.height = look::measure::itemInRow}, {});
  // start doesn't clear this list, so a second sweep in the same window adds its runs below those
  // of the first.
  const Ref<List<FightSweepRsp>> _runs =
      make<List<FightSweepRsp>>(ListStyle{.gap = 8, .padding = 8}, runCell);
  const Ref<Label> _status = make<Label>(getLang("sweep_cost"), look::bodyText(18, COLOR_5));
  const Ref<AmountPicker> _picker = amountPicker(1, mostRuns, 1, [](int) {});
  const Ref<look::Button> _button = look::button(
      "", [this] { onButton(); }, {.height = look::measure::largeButton, .width = 236});
  // Runs not sent yet; the one awaiting its answer is no longer counted.
  int _runsLeft = 0;
};
const ModuleRow<SweepModule, SweepMod> row{{.onLayer = ALERT_LAYER}};

}  // namespace kite
