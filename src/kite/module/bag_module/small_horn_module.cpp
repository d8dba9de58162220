/*
 * Takes a short text from the player and sends it out, and adds the button that leads there from
 * the chat. One window has two uses, told apart by the item id: with an item the text goes out as
 * a horn through RedPacketManager, and with id 0 it is an office notice, sent as an event. The
 * chat button opens the window if a horn is in the bag and otherwise offers to buy one.
 */
#include "kite/event/bag/bag.h"
#include "kite/event/bag/red_packet.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lexicon.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/bag/red_packet_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/store_manager.h"
#include "kite/module/chat_module/chat_entries.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/chat/chat.h"

namespace kite {
namespace {

using namespace engine;
using GameDef::ITEM_HORN;

// Writes one short text that everybody on the server reads.
class SmallHornModule final : public DialogModule {
  const SmallHornMod& asked() const { return loadData<SmallHornMod>(); }
  bool isOfficeNotice() const { return asked().itemId == 0; }

  void registerAll() override {
    // The answer to a horn closes the bag along with this window.
    on<BagUseSmallHornRsp>(tip("mail_1038"), ifAskedHere([this] {
                             closeModule<BagMod>();
                             close();
                           }));
  }

  NodeRef initUI() override {
    setTitle(getLang(isOfficeNotice() ? "mail_1146" : "bag_use_smallHorn_title"));
    const auto horn = asked().itemId;
    // The field keeps its text in _text, where send() reads it, and Enter sends just as the button
    // does.
    auto field = editField(
        _text, {nl2Str, onlyDrawn, atMost(longestHornText), checkSensitiveWord},
        {.hint = getLang("chat_hint"), .height = 56, .focused = true, .enter = [this] { send(); }});
    auto cancel = wideButton("common_cancel", [this] { close(); }, look::ButtonKind::Blue);
    return sheet(
        {row({.gap = 14}, {isOfficeNotice() ? brassIcon("megaphone", 64) : itemIcon({horn, 0}),
                           grow(column({.gap = 4, .across = Align::Start},
                                       {richText(getLang("mail_1144", longestHornText)),
                                        isOfficeNotice() ? nullptr : balance({horn})}))}),
         field, isOfficeNotice() ? note(getLang("cityBattle_1064", asked().noticesLeft)) : nullptr,
         row({.gap = 14}, {isOfficeNotice() ? nullptr : cancel,
                           wideButton("common_sure", [this] { send(); })})});
  }

  void send() {
    // An empty text and one of spaces alone both end here, since neither has a character other
    // than a space. The checks run in order, and the first that fails shows its tip and leaves the
    // window open with the text kept.
    if (_text.find_first_not_of(' ') == _text.npos) return showTip("mail_toWrite_content_tips");
    if (_text.find('*') != _text.npos) return showTip("bag_1001");
    // Stands before the two ways part, so the level is required for an office notice as well as
    // for a horn.
    if (the<RoleManager>().getLevel() < hornLevel) return showTip("mail_1145", hornLevel);
    if (isOfficeNotice())
      return dispatchEvent(EventName::SEND_OFFICE_NOTICE{asked().officeId, _text});
    the<RedPacketManager>().reqBagUseSmallHornReq(asked().itemId, _text);
  }

  std::string _text;
};
const ModuleRow<SmallHornModule, SmallHornMod> hornRow{{.number = 1401}};

void onHornClick(const ChatTarget&) {
  if (the<BagManager>().getBaseItemAmount(ITEM_HORN) > 0) return open(SmallHornMod{});
  const auto* goods = StoreManager::getShopConfig(ITEM_HORN);
  // An item that the shop does not list has no price to ask about, so the tap does nothing.
  if (!goods) return;
  // Agreeing buys one horn and does not open the window; that takes another tap once the horn is
  // in the bag. The same price goes into the text and into the cost in gold.
  ask({.name = "ChatModule:onHornClick",
       .text = getLang("activity_1176", goods->price,
                       BagManager::getItemName(ITEM_HORN, NeedColor::No) + " ×1"),
       .yes = [] { the<StoreManager>().reqBuyItems(ITEM_HORN, 1); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, goods->price}});
}

const ChatButtonEntry chatButton{
    {.name = "chat_horn",
     .icon = "megaphone",
     .order = 40,
     .pressed = onHornClick,
     .isOffered = [](auto& shown) { return shown.channel != KuaFu1Tab; }}};

}  // namespace
}  // namespace kite
