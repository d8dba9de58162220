/*
 * Draws the pages of two gift activities, festive gifts and paper cranes. Both use giftStage for a
 * moving picture beside a count, a button that opens the gift window and one that opens the
 * records. Festive gifts add a request to the corps, a hat to claim and a badge, and use
 * answerLink so that a requester's link leads on to the gift window. The parts read their numbers
 * from the state in the context, while showRecords asks the manager again when it is tapped.
 */
#include "kite/event/activity/collect.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/collect/gift_links.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/collect/gifts.h"

// Festive gifts and paper cranes.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;
namespace festive = look::festive;

// The label is a key for getLang; name is what the node is called.
struct StageButton {
  const char *label, *name;
  std::function<void()> pressed;
  look::ButtonKind kind = look::ButtonKind::Blue;
};

Ref<look::Button> stageButton(StageButton button) {
  auto node = look::button(getLang(button.label), std::move(button.pressed),
                           {.kind = button.kind, .height = 56, .width = 230});
  node->setName(button.name);
  return node;
}

// A hero on a lit ground, with texts and buttons beside it.
NodeRef giftStage(const Context& context, float height, NodeRef hero, Nodes beside) {
  const Size size{context.width - 28, height};
  auto ground = make<Sprite>(festive::stageGround(recipeOf(context.state), size));
  return stack(
      {ground, row({.gap = 14}, {std::move(hero), column({.gap = 10}, std::move(beside))})});
}

void showRecords(std::int32_t actId, const char* none) {
  // Read at the time of the tap, so records that came after the page was drawn count too. The
  // window is not opened for an empty list.
  if (giftRecords(the<ActivityManager>().stateOf(actId)).empty()) return showTip(none);
  open(ActSendRecordMod{actId});
}

NodeRef countLine(const char* key, std::int64_t count) {
  return richText(getLang(key, colored(amountText(count), COLOR_5)), look::outlinedText(22));
}

// Festive gifts.

NodeRef parcelStage(const Context& context) {
  const auto& state = context.state;
  // Held at 0 or above, so the line never shows a negative count and the test for 0 below is
  // enough.
  const auto left = std::max<std::int64_t>(state.param(2), 0);
  auto parcel = make<Sprite>(festive::heroPicture({"crimson", "rays", "gift"}, 300));
  // Grows to 1.05 and shrinks back to 1, each in 1.1 seconds, so every round ends where the next
  // begins.
  parcel->run(forever(sequence({scaleTo(1.1, 1.05f), scaleTo(1.1, 1)})));
  // The items are copied into the handler, which runs after this function has returned.
  const auto look = [items = state.cell("liwuShow").items()] {
    open(ActGiftRewardMod{YYHD_ACT_12182_ID, getLang("activity_1141"), items, true});
  };
  parcel->setName("parcel");
  onTap(*parcel, look);
  const auto send = [] { open(Act12169GiftMod{YYHD_ACT_12182_ID}); };
  const auto give = stageButton({"activity_1955", "giveGift", send, look::ButtonKind::Yellow});
  const auto askForGifts =
      stageButton({"activity_1956", "askCorps", [] { askCorps(YYHD_ACT_12182_ID); }});
  // Only giving is blocked when nothing is left. Asking the corps stays possible, as it uses up
  // none of the player's own gifts.
  if (left == 0) block(*give, getLang("activity_1972"));
  for (const auto& button : {give, askForGifts}) blockAfterPlay(*button, state.id());
  return giftStage(
      context, grownHeight(540),
      column({.gap = 4}, {parcel, richText(getLang("activity_1959"), look::outlinedText(17))}),
      {countLine("activity_1958", left), give, askForGifts,
       stageButton({"activity_1957", "giftRecords",
                    [] { showRecords(YYHD_ACT_12182_ID, "activity_1969"); }})});
}

NodeRef hatLine(const Context& context) {
  const auto& state = context.state;
  const bool hasEnded = state.icon.status == 0;  // then it has come by mail
  // param(1) is not 0 once the hat has been claimed. An ended activity counts as claimed as well,
  // so no claim is offered then.
  const bool isClaimed = state.param(1) != 0 || hasEnded;
  // The detail is tested first, because without it param(1) cannot tell whether the hat was
  // claimed.
  auto button = claimButton(!state.hasDetail ? Claim::Unmet
                            : isClaimed      ? Claim::Done
                                             : Claim::Ready,
                            [] { claim(YYHD_ACT_12182_ID, {.claimIndex = hatRow}); },
                            {.claim = getLang("activity_1389")});
  button->setName("claimHat");
  return infoRow({.left = itemIcon({state.cell("shengDanMao").id()}),
                  .title = getLang("activity_1962"),
                  .text = getLang("act12182_hat_text"),
                  .right = button,
                  .isNew = state.hasDetail && !isClaimed});
}

int festiveBadge(const ActivityState& state, const std::string& tab) {
  if (tab != "activity_1141" || !state.hasDetail) return 0;
  // Adds the gifts left and one more for an unclaimed hat: param(2) at 3 and param(1) at 0 give 4.
  // A negative count is taken as 0, so it cannot eat up the hat's point.
  return int(std::max<std::int64_t>(state.param(2), 0)) + (state.param(1) == 0);
}

NodeRef snow(const Context& context) { return falling(context, look::picture::glow(), 0.08f); }

const ViewRow festiveGifts(YYHD_ACT_12182_ID, {.parts = {{"stage", parcelStage}, {"hat", hatLine}},
                                               .badge = festiveBadge,
                                               .selected = answerLink,
                                               .overBanner = snow});

// Paper cranes.

void showSources(const ActivityState& state) {
  // The amounts in param(3) to param(5) pair with limits[1] to limits[3], and the text takes them
  // in turns: amount, limit, amount, limit.
  const Cell limits = state.cell("shoujiLimit");
  the<AlertManager>().showPureTextTipsAlert(
      {"Act12192Panel:onClickTips",
       getLang("activity_2009", state.param(3), limits[1].number(), state.param(4),
               limits[2].number(), state.param(5), limits[3].number())});
}

NodeRef craneStage(const Context& context) {
  const auto& state = context.state;
  auto crane = make<Sprite>(festive::heroPicture({"frost", "peaks", "paper-crane"}, 190));
  // Moves by 12 and back by the same amount, so the crane does not drift however long it runs.
  crane->run(forever(
      sequence({eased(moveBy(1.2, {0, 12}), Ease::Out), eased(moveBy(1.2, {0, -12}), Ease::In)})));
  const auto send = [] { open(Act12169GiftMod{YYHD_ACT_12192_ID}); };
  const auto give = stageButton({"activity_2012", "giveCrane", send, look::ButtonKind::Yellow});
  // The count of cranes is in param(1), unlike the festive gifts, which keep theirs in param(2).
  if (state.param(1) <= 0) block(*give, getLang("activity_2018"));
  blockAfterPlay(*give, state.id());
  auto sources = look::helpButton([&state] { showSources(state); });
  sources->setName("craneSources");
  return giftStage(context, 250, crane,
                   {make<Label>(getLang("activity_2015"), look::headlineText(30)),
                    row({.gap = 10}, {countLine("activity_2013", state.param(1)), sources}), give,
                    stageButton({"activity_2027", "craneRecords",
                                 [] { showRecords(YYHD_ACT_12192_ID, "act12192_no_records"); }})});
}

NodeRef craneHint(const Context&) { return note(getLang("activity_2016")); }

// Registers neither a badge nor answerLink, so a requester handed to this activity is not kept
// waiting for its detail.
const ViewRow paperCranes(YYHD_ACT_12192_ID,
                          {.parts = {{"stage", craneStage}, {"hint", craneHint}}});

}  // namespace
}  // namespace kite::activity
