/*
 * Carries requests for gifts through links in the chat, both outward and inward. askCorps packs
 * the player's id, name and looks into a link, and GiftLinks sends it to the corps channel. A tap
 * on such a link opens the activity with these fields as the requester; answerLink then leaves the
 * requester with GiftLinks until the activity's detail arrives, and only after that can the gift
 * window open. A return link from the records skips this wait and opens the gift window directly.
 */
#include "kite/module/activity_module/collect/gift_links.h"

#include "kite/event/activity/collect.h"
#include "kite/game/base_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/activity/collect/cards.h"
#include "kite/rule/activity/collect/gifts.h"
#include "kite/rule/role/looks.h"

namespace kite::activity {
namespace {

using namespace GameDef;

// The links by which players ask for gifts: the player's own, which have a pause between them, and
// those of others, which wait for the detail.
class GiftLinks final : public BaseManager {
 public:
  void ask(const SharePayload& link) {
    constexpr double pause = 10;
    const double now = getTimerS();
    // The pause counts from the last link that was really sent. After one at second 100, a try at
    // 107 gets the tip and one at 110 passes. A failed send returns before askedAt is set, so it
    // can be repeated at once.
    if (_session->askedAt && now - *_session->askedAt < pause) return showTip("activity_1883");
    if (!ShareManager::send(link, {.channel = CorpsChannel})) return;
    _session->askedAt = now;
    showTip("team_1179");
  }

  // There is one place to wait in, so a later requester replaces an earlier one.
  void await(std::int32_t actId, const ActRequester& asker) { _session->waiting = {actId, asker}; }

 private:
  struct Session {
    std::optional<double> askedAt;
    std::pair<std::int32_t, ActRequester> waiting;
  };

  void registerAll() override {
    on<ActInfoRsp>([this](auto& detail) {
      // An activity id of 0 means that nobody waits. A detail with id 0 would match that empty
      // state, hence the second test.
      if (_session->waiting.first != detail.id || detail.id == 0) return;
      // Emptied before give runs, so that later details of the same activity do not open the
      // window again.
      const auto asker = std::exchange(_session->waiting, {}).second;
      ifStillWanted([&] { give(detail.id, asker); })(detail);
    });
  }

  static void give(std::int32_t actId, const ActRequester& asker) {
    if (asker.roleId == the<RoleManager>().getRoleId()) return showTip("gift_own_link");
    const auto state = the<ActivityManager>().stateOf(actId);
    if (isCardActivity(actId) && !canGiveCard(state, asker.giftIndex))
      return showTip("activity_1870");
    open(Act12169GiftMod{actId, asker.giftId, asker.giftIndex, asker}, Reopen::Yes);
  }

  PerLogin<Session> _session{this};
};

// give reads the activity's state as soon as the detail comes, so this manager has to hear it
// after the one that keeps the state.
const ManagerRow<GiftLinks> giftLinksRow{Hears::Late};

// The fields are read in the order in which askCorps packs them: role id, name, head, frame, cap
// and glasses at 3 to 8, card and place at 9 and 10. Both sides have to change together.
void tapGiftLink(const ChatLink& link) {
  for (const auto& [kind, share, actId] : giftLinks) {
    if (link.value(1) != kind) continue;
    if (!the<ActivityManager>().isRunning(actId)) return showTip("common_10054");
    return open(CoreOperationsMod{actId,
                                  {.roleId = link.id(3),
                                   .roleName = link.text(4),
                                   .head = link.value(5),
                                   .touBianKuang = link.value(6),
                                   .maoZi = link.value(7),
                                   .yanJing = link.value(8),
                                   .giftId = link.value(9),
                                   .giftIndex = link.value(10)}},
                Reopen::Yes);
  }
}

// In the records of festive gifts: "232|role|name".
void tapReturnLink(const ChatLink& link) {
  if (!the<ActivityManager>().isRunning(YYHD_ACT_12182_ID)) return showTip("common_10054");
  // Parts count from 1 here: in "232|role|name" the role is part 2 and the name part 3. No looks
  // come with it.
  const auto target = link.list(2, '|');
  open(Act12169GiftMod{.actId = YYHD_ACT_12182_ID,
                       .roleInfo = {.roleId = target.id(2), .roleName = target.text(3)}},
       Reopen::Yes);
}

const ChatLinkRow links[] = {{'E', 140, tapGiftLink},
                             {'E', 150, tapGiftLink},
                             {'E', 170, tapGiftLink},
                             {'l', 232, tapReturnLink}};

}  // namespace

void askCorps(std::int32_t actId, std::int32_t card, int place) {
  const auto& player = the<RoleManager>();
  if (!player.isInGroup()) return showTip("common_10077");
  const auto link = std::ranges::find(giftLinks, actId, &GiftLink::actId);
  if (link == std::end(giftLinks)) return;
  const Looks looks = looksOf(role());
  SharePayload payload{link->share,
                       {player.getRoleId(), player.getRoleName(), looks.head, looks.frame,
                        looks.cap, looks.glasses}};
  // Card 0 asks for a gift of the activity as a whole and leaves the link at six fields. With card
  // 5 at place 2, the fields 5 and 2 follow.
  if (card != 0) payload.fields.insert(payload.fields.end(), {card, place});
  the<GiftLinks>().ask(payload);
}

void answerLink(const Context& context) {
  // Role id 0 means that no link led here. Otherwise the requester waits for the next ActInfoRsp
  // of this activity, even if a detail is already at hand.
  if (context.requester.roleId != 0) the<GiftLinks>().await(context.state.id(), context.requester);
}

}  // namespace kite::activity
