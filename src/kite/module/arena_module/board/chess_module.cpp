/*
 * Runs the board window: it asks for the state, draws the road, sends rolls and lets ChessPlayback
 * show the moves. A roll goes from the button to the server; its answer shows the die, and the
 * move itself comes by BfDiceNotify and is played from the manager's queue. Results can be known
 * before the piece has reached them, so the prize and the new power are held back until the
 * playback reports the item or the end of the move. Most changes end in a refresh, which derives
 * the button, the texts and the hints from that shared state.
 */
#include "kite/event/arena/board.h"
#include "kite/event/event_name.h"
#include "kite/game/answers.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/arena/chess_manager.h"
#include "kite/manager/corps/corps_windows.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/rank_manager.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/arena_module/board/chess_overlays.h"
#include "kite/module/arena_module/board/chess_playback.h"
#include "kite/module/base_window.h"
#include "kite/module/corps_module/corps_entry.h"
#include "kite/rule/bag/item.h"
#include "look/scenery/board_game.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

ChessManager& chess() { return the<ChessManager>(); }

// The windows that belong to the board are closed before it. The module is then disposed of as
// well, so that the board starts with fresh members instead of the state of the old race.
void openFreshBoard() {
  closeModule<ChessSkinMod>();
  closeModule<ChessRankMod>();
  closeModule<ChessRecordMod>();
  closeModule<ChessMod>();
  the<ModuleManager>().disposeModule(typeName<ChessMod>());
  open(ChessMod{});
}

// Without a price there is nothing to buy and no question appears. The price is captured when the
// question is asked, and the still condition compares it with the price for the current number of
// purchases, so an outdated offer can be told from a valid one.
void offerActionPower() {
  const auto price = actionPowerPrice(chess().getPowerBuyNum());
  if (!price) return;
  ask({.name = "ChessModule:onClickBtn",
       .text = getLang("activity_1831", *price, boardSettings().powerBought),
       .still = [price] { return actionPowerPrice(chess().getPowerBuyNum()) == price; },
       .yes = [] { chess().reqBfDiceReq(BuyActionPower); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, *price}});
}

// The board of the corps: the road with every member's piece, and the die.
class ChessModule final : public BaseWindow {
 public:
  ChessModule() { setTitle(getLang("chess_0004")); }

 private:
  void doLoad() override {
    // The playback takes its moves from the manager's role data, so what an earlier visit left
    // there has to go before new notices arrive.
    chess().cleanAllRoleData();
    BaseWindow::doLoad();
    chess().reqBfnStepReq();
    // The answer is accepted in onRanking because _awaitsRanking starts out true. It brings the
    // first value of _power.
    the<RankManager>().reqRankInfo(RankType::Race);
    chess().reqBfSceneNotifyReq(true);
    chess().reqBigRicherRedDotReq(DotsOnRankButton);
    chess().reqCorpsBigRicherSkinListReq();
    the<Answers>().forgetAskedNow();
  }

  void doUnLoad(Reopen reopen) override {
    // The playback stops before the role data it reads is cleaned below. A prize whose space was
    // not reached on screen is shown now, since nothing else would announce it; the exchange
    // empties it, so it cannot be shown twice. The scene notices switched on in doLoad are
    // switched off again.
    _playback.stop();
    if (_prize.id != 0) showGain({std::exchange(_prize, {})});
    chess().reqBigRicherRedDotReq(DotsOutside);
    chess().reqBfSceneNotifyReq(false);
    chess().cleanAllRoleData();
    BaseWindow::doUnLoad(reopen);
  }

  void registerAll() override {
    refreshOn<BigRicherRedDotRsp>();
    on<BfnStepRsp>(&ChessModule::onRoad);
    on<BFUpdateGridNotify>([this](auto& update) { _road->redraw(update.grid); });
    on<CorpsBigRicherSkinListRsp>([this] { _road->redrawFigures(); });
    on<RankInfoRsp>(&ChessModule::onRanking);
    on<BfDiceRsp>(&ChessModule::onRoll);
    // The new power may belong to a move that is still being played. It is parked here, and the
    // refresh adopts it at once if the player is not busy.
    on<BfBUffPowerRsp>([this](auto& told) {
      _powerAfterMove = told.power;
      refresh();
    });
    on<BfDiceNotify>([this] { _playback.start(); });
    // Brings an open arrival window up to date after a claim, but does not open one.
    on<BfRewardRsp>([this](auto& reward) {
      if (reward.type == FinishReward && isArrivalShown()) showArrival(*this);
    });
    // A refused roll gets no answer, and without this reset the button would stay grey. A roll
    // already answered keeps its state, because its move is still to come.
    on<EventName::REQUEST_REFUSED>([this] {
      if (_roll == Roll::Sent) _roll = Roll::None;
      refresh();
    });
  }

  NodeRef initUI() override {
    _dice->setName("roll");
    auto help = helpButton("ChessModule:onClickTips", "fenyongzhengxiantips");
    auto top = row({.padding = 12, .across = Align::Start}, {help, space(), _waiting, space()});
    auto power = column({.gap = 2, .across = Align::Start},
                        {make<Label>(getLang("chess_power"), look::quietText(16)),
                         row({.gap = 4}, {brassIcon("power-lightning", 24), _powerText}), _steps});
    auto hint = row({.padding = {50, 6}, .along = Align::End, .across = Align::End}, {_rollHint});
    auto board = stack({grow(_road), grow(top), grow(hint), grow(_overlays)});
    return grow(column({.across = Align::Fill},
                       {grow(board), look::bottomBar({_sideButtons, grow(power), _dice})}));
  }

  void doRefresh() override {
    _sideButtons->removeChildren();
    _sideButtons->add(footButton("battle-tank", "chess_0001", [] { open(ChessSkinMod{}); }));
    _sideButtons->add(footButton(
        "trophy", "chess_0002", [] { open(ChessRankMod{}); }, chess().getWaitingRewards()));
    _sideButtons->add(footButton("scroll-unfurled", "chess_0003", [] { open(ChessRecordMod{}); }));

    // The player is busy from sending a roll until that move has been played, and also while
    // someone else's move leads to a duel with him.
    const bool isBusy = _roll != Roll::None || _playback.involvesPlayer();
    if (!isBusy) takePowerAfterMove();
    const auto power = _power.value_or(0);
    _powerText->setRich(getLang("chess_0006",
                                colored(std::to_string(power), power > 0 ? COLOR_2 : COLOR_6),
                                boardSettings().xingdongli));
    // Before the first ranking answer _power is empty and the button is grey. At 0 it stays lit as
    // long as power can be bought, since the tap then leads to the offer.
    const bool canGoOn = _power && (power > 0 || actionPowerPrice(chess().getPowerBuyNum()));
    _dice->setGray(!canGoOn || isBusy);
    _rollHint->setVisible(power > 0 && !isBusy && !the<RankManager>().getRace().hasArrived);
    const auto mover = _playback.moverId();
    _waiting->setVisible(mover != 0 && mover != the<RoleManager>().getRoleId());
  }

  void onDiceButton() {
    if (the<RankManager>().getRace().hasArrived) return showTip("chess_0019");
    // An empty optional compares as less than 0, so unknown power takes this way as well.
    if (_power <= 0) return offerActionPower();
    if (chess().reqBfDiceReq()) _roll = Roll::Sent;
    refresh();
  }

  void onRoad(BfnStepRsp& road) {
    // Any other refresh type means that this board is outdated; its list is not drawn, and the
    // whole window is replaced.
    if (road.refreshType != BoardAsListed) return reopen(road.refreshType);
    for (const auto& grid : road.gList) _road->redraw(grid);
    _road->scrollToGrid(chess().getPositionIndex(the<RoleManager>().getRoleId()));
  }

  void reopen(std::int32_t reason) {
    if (reason == BoardHasNewRace) showTip("chess_0024");
    if (reason == BoardHasNewMembers) showTip("chess_0025");
    _playback.stop();
    // openFreshBoard disposes of this very module, so it is handed to addCaller rather than called
    // from within the handler.
    addCaller("reopen", openFreshBoard, 1, 0);
  }

  // Only the answers that this screen has asked for count: a later one may be ahead of the
  // playback.
  void onRanking(RankInfoRsp& ranking) {
    // The type is tested first, so a ranking of another type leaves the flag set. The exchange
    // then lets one answer through for each time the flag was set.
    if (ranking.type != RankType::Race || !std::exchange(_awaitsRanking, false)) return;
    const auto& race = the<RankManager>().getRace();
    _power = race.power;
    if (race.hasArrived) showArrival(*this);
    refresh();
  }

  // Buying power uses the same request as rolling. An answer with dResult 0 therefore just updates
  // the power and ends the waiting, without die or move.
  void onRoll(BfDiceRsp& roll) {
    _power = roll.power;
    _powerAfterMove.reset();  // the server told it before it heard of this roll
    _roll = roll.dResult != 0 ? Roll::Answered : Roll::None;
    if (roll.rewardTips.id != 0) _prize = {roll.rewardTips.id, roll.rewardTips.amount};
    if (roll.dResult != 0) {
      const auto steps = getLang("chess_0005", roll.dResult);
      // The text with the steps is set when the die lands, so it does not give the number away.
      // The callback holds the label and the text, not this window.
      _overlays->add(rollingDie(roll.dResult, [label = _steps, steps] { label->setText(steps); }));
    }
    refresh();
  }

  void takePowerAfterMove() {
    if (_powerAfterMove) _power = std::exchange(_powerAfterMove, std::nullopt);
  }

  // Runs in the middle of the own move. The prize is cleared once shown, or doUnLoad would show it
  // again. An item that changes the power adopts the parked value here, because the refresh alone
  // would wait until the move is over.
  void onOwnItem(const DaFuWengItemCfg& item) {
    showGridEvent(*this, item, _prize);
    if (item.type == RewardItem) _prize = {};
    if (item.type == PowerGainItem || item.type == PowerLossItem) takePowerAfterMove();
    refresh();
  }

  void onOwnMoveEnded(bool hasArrived) {
    _roll = Roll::None;
    takePowerAfterMove();
    chess().reqBigRicherRedDotReq(DotsOnRankButton);
    if (!hasArrived) return;
    // The flag must be set before the request, or onRanking would drop the answer that opens the
    // arrival window.
    _awaitsRanking = true;
    the<RankManager>().reqRankInfo(RankType::Race);
  }

  void onItemTapped(std::int32_t grid) {
    // A grid whose trap id has no row in the table is passed over silently.
    if (const auto* item = config<DaFuWengItemCfg>().find(chess().getTrapId(grid)))
      describeGridItem(*this, *item);
  }

  enum class Roll : std::uint8_t { None, Sent, Answered };  // until its move has been played
  Roll _roll = Roll::None;
  ItemCount _prize;  // in the bag already, but not shown before its space is reached
  // The power on display, empty until the server has told it, and the one parked until the move
  // has been seen.
  std::optional<std::int64_t> _power, _powerAfterMove;
  bool _awaitsRanking = true;

  const Ref<ChessRoad> _road = make<ChessRoad>([this](std::int32_t grid) { onItemTapped(grid); });
  const BoxRef _overlays = stack({}), _sideButtons = row({.gap = -8}, {});
  const NodeRef _waiting = look::pill({make<Label>(getLang("chess_0022"), look::bodyText())}, 38);
  const NodeRef _rollHint =
      column({make<Sprite>(look::board::die(5, 64)),
              make<Label>(getLang("chess_roll_hint"), look::outlinedText(18))});
  const Ref<Label> _powerText = make<Label>("", look::bodyText(23)),
                   _steps = make<Label>("", look::quietText(15));
  const Ref<look::Button> _dice =
      look::button(getLang("chess_roll"), [this] { onDiceButton(); },
                   {.height = 72, .width = 190, .icon = "perspective-dice-six-faces-five"});
  // Declared after the road and the overlays, because members are built in this order and the
  // playback takes references to both.
  ChessPlayback _playback{
      *_road,
      *_overlays,
      {.changed = [this] { refresh(); },
       .ownItem = [this](auto& item) { onOwnItem(item); },
       .ownMoveEnded = [this](bool hasArrived) { onOwnMoveEnded(hasArrived); }}};
};
const ModuleRow<ChessModule, ChessMod> table{{.number = 221}};
const MembersOnly<ChessMod, ChessSkinMod, ChessRankMod, ChessRecordMod> membersOnly;
const CorpsEntry<ChessMod> entry{
    {"chess_0004", "jade sea rolling-dices", 85, [] { return chess().getWaitingRewards(); }}};

}  // namespace
}  // namespace kite
