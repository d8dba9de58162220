// The menu that opens at a tap on another player.
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/player_card.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/service/friends_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/chat_module/chat_entries.h"
#include "kite/module/circle_module/post_pages.h"

namespace kite {
namespace {

using Sender = const EventName::CLICK_SOMEBODY_HEAD&;
using enum ChatShowType;

// One name serves both the opening and the closing, so the close button and a press on an action
// shut the same popup.
constexpr auto popupName = "ChatHeadBtnsPanel";

bool isFollowed(Sender sender) { return the<FriendsManager>().isMyFriends(sender.id); }

void showProfile(Sender sender) {
  // Three kinds of place lead to three scenes: Chat to WORLD_SCENE, Circle to KUAF_SCENE, and
  // whatever is left to DFDJ_SCENE.
  const int scene = sender.showType == Chat     ? WORLD_SCENE
                    : sender.showType == Circle ? KUAF_SCENE
                                                : DFDJ_SCENE;
  lookAtPlayer(sender.id, toServerSceneId(scene));
}

// The state is read again at the press, so the request follows the friend list of that moment and
// not the label that was chosen when the menu opened.
void toggleFollow(Sender sender) {
  if (isFollowed(sender)) return the<FriendsManager>().reqFriendsDeleteReq(sender.id);
  the<FriendsManager>().reqFriendsAddReq(sender.id);
}

// Plain function pointers take only lambdas without captures, so an action learns about the player
// from its Sender argument alone.
struct SenderAction {
  std::string (*name)(Sender);  // a text key; empty: it is not offered
  void (*pressed)(Sender);
  std::string (*whyNot)() = [] { return std::string(); };  // what is in the way
};

// Rows stand in the order of the buttons. Chat offers all five, Circle the first three, and
// CrossServer only chat_0003 and chat_0001.
const SenderAction actions[] = {
    {[](Sender) { return std::string("chat_0003"); }, showProfile},
    {[](Sender sender) { return std::string(sender.showType == CrossServer ? "" : "chat_0014"); },
     [](Sender sender) { open(ChatReportOtherMod{sender.id}, Reopen::Yes); }, whyNoPlayerPosts},
    {[](Sender sender) {
       return std::string(sender.showType == CrossServer ? ""
                          : isFollowed(sender)           ? "friend_1058"
                                                         : "chat_report_1006");
     },
     toggleFollow},
    {[](Sender sender) { return std::string(sender.showType == Circle ? "" : "chat_0001"); },
     [](Sender sender) { dispatchEvent(EventName::AT_SOMEBODY{sender.id, sender.name}); }},
    {[](Sender sender) { return std::string(sender.showType == Chat ? "world_detial_chat" : ""); },
     [](Sender sender) { ChatManager::PrivateChat(sender.id, sender.name); }},
};

}  // namespace

void showSenderActions(const engine::Owner& owner, Sender sender) {
  Nodes buttons;
  for (const auto& action : actions) {
    // The action may be held by reference because the table lives as long as the program; the
    // sender is copied, as the press comes after this function has returned.
    const auto press = [&action, sender] {
      const auto tapped = sender;  // closing the menu frees this function
      // Bound before the popup closes: it refers into the table, whereas the captured action goes
      // away together with the closure.
      const auto& pressed = action.pressed;
      closePopup(popupName);
      pressed(tapped);
    };
    if (const auto name = action.name(sender); !name.empty())
      buttons.push_back(engine::row(
          {pressUnless(action.whyNot, wideButton(name, {}, look::ButtonKind::Blue), press)}));
  }
  popup(owner, popupName,
        look::dialog({.title = sender.name, .width = 400, .closed = [] { closePopup(popupName); }},
                     sheet(std::move(buttons))));
}

}  // namespace kite
