/*
 * Builds the dice and the popups that appear over the road. Dice are timed nodes: they tumble for
 * dieRollSeconds, then reveal number and verdict together, and later remove themselves, so a
 * caller just adds them to a layer. The popups go by two fixed names, one for events on a grid and
 * one for the arrival, and are closed or looked up by these. The arrival window reads rank, reward
 * status and position from the managers each time it is shown.
 */
#include "kite/module/arena_module/board/chess_overlays.h"

#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/arena/chess_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/rank_manager.h"
#include "kite/rule/arena/board.h"
#include "look/scenery/board_game.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

namespace kite {

using namespace engine;

namespace {

constexpr auto eventAlert = "ChessEventAlert", arriveAlert = "ChessArriveAlert";

// The node takes up its place in the layout from the start but stays invisible until the die has
// landed, so nothing shifts or is betrayed early.
NodeRef shownOnLanding(NodeRef node) {
  node->setOpacity(0);
  node->run(sequence({wait(dieRollSeconds), fadeIn(0.1)}));
  return node;
}

NodeRef dieWithNumber(std::int32_t number) {
  constexpr float side = 116;
  auto die = make<Sprite>(look::board::die(1, side));
  // The plain pointer is enough, as the actions that use it run on the die itself.
  const auto showFace = [sprite = die.get()](int face) {
    sprite->setPictureKeepSize(look::board::die(face, side));
  };
  // The argument counts tenths of a second. Multiplying by 5 modulo 6 steps the face down by one:
  // tenths 0, 1, 2, 3 give 1, 6, 5, 4. So the face differs from the one before at each step and
  // stays within 1 to 6.
  const auto tumble = [showFace](double tenth) { showFace(int(tenth) * 5 % 6 + 1); };
  // The rotation makes two full turns and thus ends upright. The true face is set after both
  // actions are over; earlier, the tumbling would overwrite it.
  die->run(sequence({together({change(dieRollSeconds, 0, dieRollSeconds * 10, tumble),
                               eased(rotateBy(dieRollSeconds, 720), Ease::Out)}),
                     call([=] { showFace(number); })}));
  auto glow = make<Sprite>(look::board::burst(220));
  glow->setPosition(side / 2, side / 2)->run(forever(rotateBy(4, 360)));
  die->setPosition(side / 2, side / 2);
  auto place = make<Node>(Size{side, side});
  // Added before the die, so that the glow lies behind it.
  place->add(glow);
  place->add(die);
  auto style = look::titleText(74);
  style.edgeWidth = 5;
  return row({.gap = 6}, {place, shownOnLanding(make<Label>(std::to_string(number), style))});
}

NodeRef briefly(NodeRef overlay) {
  // The waiting time includes the roll, so the result can be read for dieShownSeconds.
  overlay->run(sequence({wait(dieRollSeconds + dieShownSeconds), removeSelf()}));
  return overlay;
}

// Called once per side with the numbers swapped: for 5 against 3 the first call says won and the
// second lost. On a tie both verdicts are blank, and duelDice writes the draw between them.
NodeRef duelSide(const std::string& name, std::int32_t head, std::int32_t own, std::int32_t other) {
  const auto verdict =
      own == other ? " " : getLang(own > other ? "chess_duel_won" : "chess_duel_lost");
  return column({.gap = 10, .width = 220},
                {portrait(head, 0, 72),
                 make<Label>(name, look::fitted(name, look::bodyText(21), 210)), dieWithNumber(own),
                 shownOnLanding(make<Label>(
                     verdict, look::outlinedText(28, own > other ? COLOR_2 : COLOR_6)))});
}

NodeRef eventPicture(const DaFuWengItemCfg& item) {
  return look::item(qualityOfBoardItem(item), item.EventImagePath, "", look::measure::itemAsReward);
}

// Events met on a grid and items tapped by the player share one name, so they take each other's
// place.
void showEventAlert(const engine::Owner& owner, NodeRef content, std::function<void()> closed) {
  popup(owner, eventAlert,
        look::dialog({.title = getLang("chess_0021"), .width = 480, .closed = std::move(closed)},
                     std::move(content)));
}

}  // namespace

NodeRef rollingDie(std::int32_t number, std::function<void()> landed) {
  auto overlay = column({.padding = 40, .along = Align::End}, {dieWithNumber(number)});
  // Fires as the die shows its final face, well before briefly removes the overlay.
  overlay->run(sequence({wait(dieRollSeconds), call(std::move(landed))}));
  return grow(briefly(overlay));
}

// The mover is side a of the leg and stands on the left; the opponent's name and head come from
// the leg itself.
NodeRef duelDice(const BfRoundInfo& leg, const ChessPiece::Member& mover) {
  const auto draw = leg.aResult == leg.bResult ? getLang("chess_duel_draw") : " ";
  auto middle = column({.gap = 60, .width = 110},
                       {make<Label>("VS", look::titleText(56)),
                        shownOnLanding(make<Label>(draw, look::outlinedText(28, COLOR_5)))});
  return briefly(
      look::panel({.padding = {16, 20}},
                  {row({duelSide(mover.name, mover.head.value_or(0), leg.aResult, leg.bResult),
                        middle, duelSide(leg.bActName, leg.bIconId, leg.bResult, leg.aResult)})},
                  look::picture::PanelKind::Brackets));
}

void showGridEvent(const engine::Owner& owner, const DaFuWengItemCfg& item, ItemCount prize) {
  const bool isReward = item.type == RewardItem;
  auto title = centred(getLang(isReward ? "chess_0026" : item.EventTitle), look::titleText(26));
  // A reward space with a known prize shows the prize. With prize id 0 it falls back to the
  // picture of the item and the title, without a note. Other items add their description with the
  // value filled in.
  auto content =
      isReward && prize.id != 0
          ? sheet({title, rewards({prize}, {.side = look::measure::itemAsReward, .names = true})})
          : sheet({row({eventPicture(item)}), title,
                   isReward ? nullptr : note(getLang(item.EventDesc, item.value))});
  // Closes the popup after a second without a tap, which is why no close handler is passed below.
  // describeGridItem has no such timer and stays until it is closed.
  content->run(sequence({wait(1), call([] { closePopup(eventAlert); })}));
  showEventAlert(owner, content, {});
}

void describeGridItem(const engine::Owner& owner, const DaFuWengItemCfg& item) {
  showEventAlert(
      owner,
      sheet({row({eventPicture(item)}),
             centred(getLang("chess_0028", getLang(item.EventTitle)), look::bodyText(21)),
             note(getLang(item.EventDesc, item.value))}),
      [] { closePopup(eventAlert); });
}

void showArrival(const engine::Owner& owner) {
  const auto rank = the<ChessManager>().getCurrentRank();
  const auto status = the<RankManager>().getRace().rewardStatus;
  // The dots are asked for again after the claim, since it may have used up the reward they point
  // to.
  const auto claim = [] {
    the<ChessManager>().reqBfRewardReq();
    the<ChessManager>().reqBigRicherRedDotReq(DotsOnRankButton);
  };
  auto button = wideButton(status == int(Claim::Done) ? "common_10002" : "common_10014", claim,
                           look::ButtonKind::Green);
  // The button is lit just while the reward is ready; before that and after the claim it is grey.
  button->setGray(status != int(Claim::Ready));
  // Who has changed corps since stands at the start of another board. The prize came by mail.
  const bool isAtFinish =
      the<ChessManager>().getPositionIndex(the<RoleManager>().getRoleId()) == finishGrid();
  // Away from the finish the list stays empty, which also selects the title without a rank below.
  const auto items =
      isAtFinish ? finishRewards(rank, ChessManager::getDangCi()) : std::vector<ItemCount>();
  auto content = sheet({row({make<Sprite>(look::board::finishChest())}),
                        centred(items.empty() ? getLang("chess_0014") : getLang("chess_0012", rank),
                                look::titleText(26)),
                        rewards(items, {.side = look::measure::itemAsReward}), row({button})});
  popup(
      owner, arriveAlert,
      look::dialog(
          {.title = getLang("chess_0013"), .width = 540, .closed = [] { closePopup(arriveAlert); }},
          content),
      Close::ByButton);
}

// Lets the board refresh this window after a claim without opening it for someone who has closed
// it.
bool isArrivalShown() { return the<Popups>().isOpen(arriveAlert); }

}  // namespace kite
