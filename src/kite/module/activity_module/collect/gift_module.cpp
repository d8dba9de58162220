/*
 * Shows what is about to be sent, a GiftForm for receiver and message, and one or two send
 * buttons. The activity id in Act12169GiftMod decides the wording, the item shown, the buttons and
 * what the request carries. Search answers and choices from the lists are passed to the form, a
 * new detail refreshes the buttons, and a successful send closes the window.
 */
#include "kite/game/answers.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/message/activity/services.h"
#include "kite/module/activity_module/collect/gift_form.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/activity/collect/cards.h"
#include "kite/rule/activity/collect/gifts.h"

// The window that sends a card, a festive gift or a paper crane.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

// Both are keys for getLang, not finished texts.
struct Wording {
  const char *title, *text;
};

Wording wordingOf(std::int32_t actId) {
  if (actId == YYHD_ACT_12182_ID) return {"activity_1974", "activity_1975"};
  if (actId == YYHD_ACT_12192_ID) return {"activity_2012", "activity_2021"};
  // Every id other than the two above gets the wording for cards.
  return {"activity_1866", "activity_1867"};
}

class Act12169GiftModule final : public DialogModule {
  void registerAll() override {
    on<FriendsSearchRsp>(ifAskedHere([this](auto& found) { _form->found(found.info); }));
    on<EventName::REPLY_TO_ACT_CARDS>([this](auto& choice) { _form->choose(choice); });
    on<ActSendCardsRsp>(ifAskedHere([this](auto& answer) {
      // On any other result the window stays open and keeps the receiver and the message for
      // another try.
      if (answer.result == 0) close();
    }));
    refreshOn<ActInfoRsp>();
  }

  void doLoad() override {
    if (!state().hasDetail) the<ActivityManager>().reqActInfoReq(state().id());
    DialogModule::doLoad();
    // Without a detail isOut is false, so the tip shows only if the detail was known before the
    // window opened.
    if (isOut()) showTip("activity_1972");
  }

  void doRefresh() override {
    // _secretly is null except for paper cranes. A closed activity only gives the buttons a gray
    // look, since send answers the tap with the reason.
    for (const auto& button : {_send, _secretly})
      if (button) isOut() ? button->setGray(true) : button->setGrayLook(!whyClosed().empty());
  }

  // The gifts of today are all on their way.
  bool isOut() const {
    // The count is in param(2) and means nothing before the detail has come, so a missing detail
    // does not count as being out.
    return state().id() == YYHD_ACT_12182_ID && state().hasDetail && state().param(2) <= 0;
  }

  NodeRef initUI() override {
    const auto& mod = loadData<Act12169GiftMod>();
    const auto [title, text] = wordingOf(mod.actId);
    setTitle(getLang(title));
    // An item named by the opener goes first, then the festive gift, then the crane. This id is
    // only for show; send works out its own.
    const auto thing = mod.giftId != 0                  ? mod.giftId
                       : mod.actId == YYHD_ACT_12182_ID ? state().cell("liwu")[1].id()
                                                        : state().cell("zhiheID").id();
    auto texts = column({.gap = 6, .across = Align::Start},
                        {make<Label>(itemThing(thing).name, look::titleText(22)), wrapped(text)});
    auto present = row({.gap = 16}, {itemIcon({thing}, 88), grow(texts)});
    _send = wideButton("bag_1006", [this] { send(SignedCrane); });
    _send->setName("sendGift");
    auto buttons = row({.gap = 16}, {});
    if (mod.actId == YYHD_ACT_12192_ID) {
      _secretly =
          wideButton("activity_2019", [this] { send(AnonymousCrane); }, look::ButtonKind::Blue);
      _secretly->setName("sendSecretly");
      buttons->add(_secretly);
    }
    buttons->add(_send);
    // Role id 0 means that the window was opened without a requester, and the form starts empty.
    // The looks are matched by name because the two structures call their parts differently:
    // touBianKuang is the frame, maoZi the cap, yanJing the glasses.
    if (const auto& asker = mod.roleInfo; asker.roleId != 0) {
      _form->choose({asker.roleId,
                     asker.roleName,
                     {.head = asker.head,
                      .cap = asker.maoZi,
                      .glasses = asker.yanJing,
                      .frame = asker.touBianKuang}});
    }
    return sheet({look::panel({.padding = 12, .across = Align::Fill}, {present}), _form, buttons});
  }

  static NodeRef wrapped(const char* key) {
    TextStyle style = look::quietText(17);
    style.width = 430;
    return richText(getLang(key), style);
  }

  ActivityState state() const {
    return the<ActivityManager>().stateOf(loadData<Act12169GiftMod>().actId);
  }

  std::string whyClosed() const {
    return the<ActivityManager>().whyClosed(loadData<Act12169GiftMod>().actId);
  }

  // The checks run from the activity to the receiver to the card, and the first that fails shows
  // its tip and stops. The card can only be checked with a detail; without one the request goes
  // out and the answer decides.
  void send(CraneKind kind) {
    const auto& mod = loadData<Act12169GiftMod>();
    if (const auto why = whyClosed(); !why.empty()) return showTip(why);
    if (!_form->checkReceiver()) return;
    if (isCardActivity(mod.actId) && state().hasDetail && !canGiveCard(state(), mod.giftIndex))
      return showTip("activity_1870");
    // For paper cranes this field carries the kind, signed or anonymous, instead of an item. In
    // the other activities kind has no effect, though their button also passes SignedCrane.
    const auto thing = mod.actId == YYHD_ACT_12192_ID ? std::int32_t(kind) : mod.giftId;
    const ActSendCardsReq gift{_form->receiver().roleId, _form->message(), thing, mod.actId};
    requestOnce<ActSendCardsRsp>(gift);
  }

  const Ref<GiftForm> _form = make<GiftForm>();
  Ref<look::Button> _send, _secretly;  // the latter only for paper cranes
};

const ModuleRow<Act12169GiftModule, Act12169GiftMod> window{
    {.number = 232, .onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite::activity
