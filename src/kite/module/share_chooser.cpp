/*
 * Lets the player choose where a share goes, and sends it there. An event tells which channels are
 * served; each one left gets a button that is barred while whyNotTo gives a reason. A press runs
 * choose, which checks the waiting time, calls the share's own send function, records the time and
 * closes the popup. The popup is known by one name, so the buttons close it without holding a
 * reference to it.
 */
#include "kite/module/share_chooser.h"

#include "kite/event/chat/share.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/chat/share_manager.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

constexpr auto popupName = "CommanderEquipShare";

struct Target {
  ShareTo channel;
  const char* label;
};

std::vector<Target> targetsOf(const Share& share) {
  // The event is a local that is read right after the dispatch, so its handlers have to fill in
  // served before dispatchEvent returns.
  EventName::SHARE_CHANNELS channels;
  dispatchEvent(channels);
  std::vector<Target> targets{{ShareTo::WorldChat, "mail_btnLabel_toWorld"},
                              {ShareTo::CorpsChat, "mail_btnLabel_toTeam"}};
  // The order here is the order of the buttons: other servers come first, the picture last. The
  // filter below drops channels that are not served and keeps that order.
  if (share.isAcrossServers) targets.insert(targets.begin(), {crossServerChat, "share_servers"});
  if (share.hasPicture && isAbroad() && !isFanti())
    targets.push_back({ShareTo::Picture, "shareThird_1004"});
  std::erase_if(targets,
                [&](auto& target) { return !channels.served.contains(int(target.channel)); });
  return targets;
}

// An empty text means that nothing stands in the way. The level is checked first, so a player of
// level 13 without a group is told about level 14, not about the group.
std::string whyNotTo(ShareTo channel) {
  const auto& player = the<RoleManager>();
  if (player.getLevel() < shareLevel) return getLang("common_lv_share", shareLevel);
  return channel == ShareTo::CorpsChat && !player.isInGroup() ? "team_1148" : "";
}

// After a refusal the player can choose again.
void choose(Share share, ShareTo channel) {
  auto& player = the<RoleManager>();
  // Too early a share returns before anything is sent, and the popup stays open.
  if (share.isPaced && !player.canShare(share.cooldown, channel)) return;
  const bool sent = share.send(channel);
  // The time is saved only after a share that went out, so a failed one doesn't make the player
  // wait.
  if (sent && share.isPaced) player.saveShareTime(share.cooldown, channel);
  // A picture that went out gets no tip here; a failure is told for each channel.
  if (!sent || channel != ShareTo::Picture) showTip(sent ? "mail_1060" : "share_failed");
  closePopup(popupName);
}

}  // namespace

Share shareOf(SharePayload payload) {
  return {.send = [payload = std::move(payload)](ShareTo channel) {
    // The result is read from the event after the dispatch, so a handler must set sent before it
    // returns.
    auto share = shareEvent(payload, int(channel));
    dispatchEvent(share);
    return share.sent;
  }};
}

// A share that can become a post needs no channel, since the chooser then has at least that
// button.
bool canShare(const Share& share) { return share.post || !targetsOf(share).empty(); }

void showShareChooserIfChatting(const engine::Owner& owner, Share share) {
  if (const auto [isOpen, level] = the<RoleManager>().checkChatOrMail(); !isOpen)
    return showTip("common_lv_share", std::max<int>(level, shareLevel));
  showShareChooser(owner, std::move(share));
}

void showShareChooser(const engine::Owner& owner, Share share) {
  Nodes buttons;
  for (const auto& target : targetsOf(share)) {
    // The functions hold copies of the share and the channel, because they run long after this
    // loop and its target are gone.
    auto button = pressUnless([channel = target.channel] { return whyNotTo(channel); },
                              wideButton(target.label, {}, look::ButtonKind::Blue),
                              [=] { choose(share, target.channel); });
    button->setBadge(target.channel == ShareTo::Picture && share.isPictureNew);
    buttons.push_back(engine::row({button}));
  }
  if (share.post) {
    const auto write = [post = share.post] {
      const auto opens = post;  // closing the list frees this function
      closePopup(popupName);
      opens();
    };
    buttons.push_back(engine::row({wideButton("circle_tab", write, look::ButtonKind::Blue)}));
  }
  popup(owner, popupName,
        look::dialog({.title = getLang("mail_title_share"),
                      .width = 440,
                      .closed = [] { closePopup(popupName); }},
                     sheet(std::move(buttons))));
}

}  // namespace kite
