/*
 * A window with a golden wheel lets the player pay gold for a turn and win a multiple of it. A tap
 * on the hub sends the request; the answer stores the win and starts the spin, and when the
 * pointer rests the purse is renewed, the gain is told and the window refreshed. Until then the
 * window gives nothing away: doRefresh does nothing during a spin, and the purse is held still
 * from the request on. A flag bars further taps from the request to the end of the turn. A ticker
 * above the wheel runs through the last results.
 */
#include "kite/event/activity/draws.h"
#include "kite/event/activity/recharge.h"
#include "kite/event/event_name.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/ui_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/activity_module/activity_dialog.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/activity_module/wheel.h"
#include "kite/rule/activity/draw/turntable.h"
#include "look/festive/wheel.h"

namespace kite::activity {
namespace {

using namespace engine;
namespace festive = look::festive;

constexpr Size windowSize{612, 980};
constexpr float tickerHeight = 62;

// Multiples come in ten-thousandths: 15000 stands for 1.5.
std::string multipleText(std::int64_t multiple) {
  return formatText("%s", double(multiple) / 10000);
}

// The last results run upward through a small window. What fits into it stands still.
class Ticker final : public Node {
 public:
  Ticker() : Node({500, tickerHeight}) {
    setClipped(true);
    // With the anchor at the top centre, the y of the text is its upper edge. The positions in
    // show rely on this.
    _text->setAnchor(0.5f, 1);
    add(_text);
  }

  void show(const std::vector<ActDetailRow>& records) {
    constexpr double pointsPerSecond = 20;
    std::string lines;
    // The records are read from the last to the first, so the last one heads the text. The test
    // comes before the decrement takes effect, which lets the unsigned index end at 0 and skips an
    // empty list.
    for (std::size_t i = records.size(); i-- > 0;) {
      if (!lines.empty()) lines += '\n';
      lines += getLang("activity_1780", records[i].value1, double(records[i].index) / 10000,
                       records[i].status);
    }
    if (records.empty()) lines = getLang("act12159_no_winners");
    // The window refreshes often, and the same text must not start its run from the beginning each
    // time.
    if (lines == _shown) return;
    _shown = lines;
    _text->setRich(lines);
    // When the upper edge reaches end, the lower edge is at the top of the window and the text has
    // just left it. For a text 138 high that is at 200.
    const float height = _text->size().height, end = tickerHeight + height;
    // An earlier run has to stop first, or it would go on moving a text that should now stand
    // still.
    stop("run");
    // Half of end centres the text: one 22 high has its upper edge at 42 and its lower edge at 20,
    // with 20 free on both sides.
    _text->setPosition(size().width / 2, end / 2);
    if (height <= tickerHeight) return;
    const auto rise = [this, end](float from) {
      // Dividing the way by the speed keeps the pace equal for texts of different length. From 0
      // to 200 takes 10 seconds.
      return change((end - from) / pointsPerSecond, from, end,
                    [this](double y) { _text->setPosition(size().width / 2, float(y)); });
    };
    // The first run starts with the upper edge at 58, so that the top line is in sight at once.
    // The later ones start at 0, just below the window.
    run(sequence({rise(tickerHeight - 4), forever(rise(0))}), "run");
  }

 private:
  static TextStyle style() {
    TextStyle style = look::quietText(18, COLOR_1);
    style.align = TextAlign::Centre;
    style.lineGap = 6;
    return style;
  }

  const Ref<Label> _text = make<Label>("", style());
  std::string _shown;
};

// The golden turntable: each turn pays back more gold than it costs.
class TurntableModule final : public UIModule {
  void registerAll() override {
    // The answer may belong to another activity, so the id decides whether it matters here.
    on<ActInfoRsp>([this](auto& detail) {
      if (detail.id == YYHD_TURNTABLE) refresh();
    });
    refreshOn<EventName::ACTIVITY_ENDED>();
    on<ActRewardDrawRsp>([this](auto& turn) {
      if (turn.id != YYHD_TURNTABLE) return;
      // The win is stored before the spin starts, because a window closed during the spin still
      // has to tell it.
      _won = turn.info.status;
      _wheel->spin(turn.index, [this] { rest(); });
    });
    on<EventName::REQUEST_REFUSED>([this] {
      // A refusal does not say which request it was for, so it counts only while a turn waits for
      // its answer. During a spin the first test ends the condition and leaves _isBusy set, which
      // keeps taps barred until rest clears it.
      if (_wheel->isSpinning() || !std::exchange(_isBusy, false)) return;
      showPurse();
      ActivityManager::toFlyResourceEffect();
    });
  }

  void doLoad() override {
    // doUnLoad leaves this flag as it is. A window closed while waiting would otherwise refuse
    // every tap when it is opened again.
    _isBusy = false;
    UIModule::doLoad();
    showPurse();
    addUIShowEffect(getRoot());
    look::popIn(*_window);
    // The answer comes back through the ActInfoRsp handler. Until the detail is there, doRefresh
    // leaves the price and the ticker empty.
    if (activities().isRunning(YYHD_TURNTABLE)) activities().reqActInfoReq(YYHD_TURNTABLE);
  }

  // A spin that is cut short has paid out all the same. The manager tells of one that is answered
  // later.
  void doUnLoad(Reopen reopen) override {
    // _isBusy is set during a spin as well, so the spin has to be tested first or its gain would
    // not be told.
    if (_wheel->isSpinning()) {
      _wheel->cancel();
      tellGain();
    } else if (_isBusy) {
      ActivityManager::toFlyResourceEffect();
    }
    UIModule::doUnLoad(reopen);
  }

  NodeRef initUI() override {
    const auto state = activities().stateOf(YYHD_TURNTABLE);
    const auto colors = festive::colorsOf("crimson");
    const Point centre{windowSize.width / 2, 474};
    _window = make<Node>(windowSize);
    _window->listen({});
    // Nodes outside a layout get their size here, measured against the width of the window, and
    // are then placed by hand.
    const auto put = [this](NodeRef node, Point at) {
      node->giveSize(node->wantedSize(windowSize.width));
      node->setPosition(at);
      _window->add(std::move(node));
    };
    put(make<Sprite>(festive::poster(recipeOf(state), windowSize)),
        {centre.x, windowSize.height / 2});
    const auto title = getLang(state.nameKey());
    // The title is split at its first space: "Golden Lucky Wheel" puts "Golden" small and white
    // above a large "Lucky Wheel". Without a space, gap is npos, and npos + 1 wraps round to 0, so
    // the whole title goes into the large line.
    const auto gap = title.find(' ');
    if (gap != title.npos)
      put(festive::headline(title.substr(0, gap), 28, 460, colors, festive::Shade::White),
          {centre.x, 920});
    put(festive::headline(title.substr(gap + 1), 56, 460, colors), {centre.x, 874});
    auto shade = make<Fill>(Size{}, look::palette::abyss.fade(0.55));
    put(look::inset({}, {stack({grow(shade), _ticker})}), {centre.x, 798});
    put(make<Sprite>(festive::wheelStand(590)), {centre.x, 156});

    Nodes sectors;
    for (const Prize& multiple : multiplesOf(state, 1)) sectors.push_back(sectorOf(multiple));
    const int best = int(sectors.size());
    _wheel = make<Wheel>(sectors, best);
    _wheel->setHub(hub());
    _wheel->setName("turntable");
    put(_wheel, centre);
    put(_locked, {centre.x, 80});
    put(richText(getLang("activity_2116"), look::quietText(18, colors.light)), {centre.x, 34});
    auto close = look::closeButton([this] { this->close(); });
    close->setName("closeTurntable");
    put(close, {windowSize.width - 30, windowSize.height - 34});
    showPurse();
    put(_purse, {94, windowSize.height - 34});
    return stack({_window});
  }

  static NodeRef sectorOf(const Prize& multiple) {
    // From one bar to a pyramid of ten.
    constexpr int bars[] = {1, 2, 3, 5, 6, 10};
    // The field extra picks the heap, counted from 1: 4 gives 5 bars. Values outside the table are
    // drawn in to its ends, so 0 gives 1 bar and 9 gives 10.
    const int count = bars[std::clamp<std::int64_t>(multiple.extra, 1, std::size(bars)) - 1];
    auto figure = festive::headline("×" + multipleText(multiple.item.count), 28, 120,
                                    festive::colorsOf("crimson"), festive::Shade::White);
    // Larger heaps use smaller bars to fit the sector: 3 bars are drawn at 34, 5 at 27 and 10 at
    // 22.
    return column({.gap = -4}, {make<Sprite>(festive::goldBars(count, count > 6   ? 22
                                                                      : count > 3 ? 27
                                                                                  : 34)),
                                figure});
  }

  // The price inside the hub is an empty row at first; doRefresh fills it for the coming turn.
  NodeRef hub() {
    auto texts =
        column({.gap = -2, .padding = {0, 8, 0, 0}},
               {festive::headline(getLang("activity_1004"), 34, 120, festive::colorsOf("crimson")),
                _price});
    auto hub = stack({make<Sprite>(festive::wheelHub()), texts});
    hub->setName("spin");
    onTap(*hub, [this] { turn(); });
    return hub;
  }

  void doRefresh() override {
    const auto state = activities().stateOf(YYHD_TURNTABLE);
    // New detail may arrive while the wheel turns, and the ticker would show the result too early.
    // rest refreshes once the pointer stands.
    if (!state.hasDetail || _wheel->isSpinning()) return;
    const auto number = state.detail.param2;
    const Turn turn = turnOf(state, number);
    const bool isLocked = state.detail.param1 == 0;
    // A locked turn without a condition can never be unlocked, so the window has no more use.
    if (isLocked && turn.condition == Turn::None) return close();
    _price->removeChildren();
    _price->add(priceTag({GameDef::ITEM_GOLD, turn.price}, 20));
    _ticker->show(state.detail.detailList);
    _locked->removeChildren();
    // The end of the activity outweighs a condition, since meeting it would no longer help. An
    // open turn leaves the row empty, as it was cleared above.
    const bool hasEnded = !activities().isRunning(YYHD_TURNTABLE);
    if (!isLocked && !hasEnded) return;
    const auto why = hasEnded ? getLang("common_10054") : conditionText(turn);
    _locked->add(look::pill({brassIcon("padlock", 22), make<Label>(why, look::bodyText(19))}, 44));
  }

  static std::string conditionText(const Turn& turn) {
    if (turn.condition != Turn::VipLevel) return getLang("activity_1779");
    // This is asked only for a turn that is locked. With a level of 5 wanted, a player at 5 or
    // above gets the text about the trial, one at 4 the text about the missing level.
    const bool isOnTrial = the<RoleManager>().getVipLevel() >= turn.value;
    return getLang(isOnTrial ? "act12159_trial" : "activity_1778", turn.value);
  }

  void turn() {
    const auto state = activities().stateOf(YYHD_TURNTABLE);
    if (!state.hasDetail || _isBusy) return;
    if (!activities().isRunning(YYHD_TURNTABLE)) return showTip("common_10054");
    const Turn turn = turnOf(state, state.detail.param2);
    if (state.detail.param1 != 0) {
      // The flag takes the result of the request, so a request that was not sent leaves the hub
      // open for another tap.
      _isBusy = activities().reqActRewardDrawReq(YYHD_TURNTABLE);
      if (_isBusy) {
        the<FightManager>().setDrawing(true);
        _purse->stopAllActions();  // or it would tell the win before the pointer does
      }
    } else if (turn.condition == Turn::Recharge) {
      follow(toRecharge(4));
    } else if (turn.condition != Turn::None) {
      the<TipsWordManager>().showWord(conditionText(turn));
    }
  }

  void rest() {
    // The flag is cleared and the purse renewed before the gain is told, so the window is ready
    // for the next turn beneath it.
    _isBusy = false;
    showPurse();
    tellGain();
    refresh();
  }

  void tellGain() {
    showGain(std::vector<ItemCount>{{GameDef::ITEM_GOLD, _won}});
    ActivityManager::toFlyResourceEffect();
  }

  void showPurse() {
    // The purse is replaced, not updated, because turn may have stopped the actions of the old
    // one.
    _purse->removeChildren();
    _purse->add(purse({GameDef::ITEM_GOLD}));
  }

  static ActivityManager& activities() { return the<ActivityManager>(); }

  NodeRef _window;
  Ref<Wheel> _wheel;
  const Ref<Ticker> _ticker = make<Ticker>();
  // These rows exist before initUI, which only places them. Later their contents are exchanged and
  // the rows stay.
  const BoxRef _price = row({}), _locked = row({}), _purse = row({});
  // The gold from the last answer, kept for tellGain.
  std::int64_t _won = 0;
  bool _isBusy = false;  // from the request until the pointer rests
};

const ModuleRow<TurntableModule, ActLuckyDrawMod> row{};
const ActivityDialogIcon icon(YYHD_TURNTABLE, "ActLuckyDrawMod", "cartwheel", "act12159_icon", 42);

}  // namespace
}  // namespace kite::activity
