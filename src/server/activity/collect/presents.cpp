#include "kite/message/activity/collect.h"
#include "kite/rule/chat/markup.h"
#include "server/activity/claims.h"
#include "server/activity/collect/gifts.h"
#include "server/activity/draws.h"
#include "server/activity/tokens.h"
#include "server/answer.h"
#include "server/role/settings.h"
#include "server/rows.h"
#include "server/service/mail.h"

// Festive gifts and paper cranes.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t festiveMail = 3102, craneMail = 3103, signedCraneMail = 3110;

// Festive gifts. Everybody may send and receive a few each day, and wears a hat for it.

constexpr auto hatClaimed = "hatClaimed", sentHats = "sent", exchanged = "exchanged";

std::int64_t hatsLeft(const Run& run) {
  if (!run.isPlayed()) return 0;
  // A limit of 5 with 3 sent leaves 2. The lower bound of 0 matters when more have been sent than
  // the limit now allows.
  return std::max<std::int64_t>(run.state.cell("limit").number() - run.numberToday(sentHats), 0);
}

// The hat of an earlier run can still be worn, so its owner gets no other.
bool hasHat(const Run& run) {
  // The cell names an item, and the picture to be worn is the first entry in that item's own list,
  // so ownership is tested by that entry.
  const auto& hat = requiredRow<DaoJlibaoCfg>(run.state.cell("shengDanMao").id());
  return run.number(hatClaimed) > 0 || ownsPicture(run.p, hat.item_list[0].id);
}

bool claimHat(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp& answer) {
  if (request.index != hatRow) return false;
  if (hasHat(run)) refuse(Code::ActivityClaimed);
  run.set(hatClaimed, 1);
  run.give({{run.state.cell("shengDanMao").id(), 1}});
  answer.info = {.index = hatRow, .status = ActClaimed};
  return true;
}

void deliverHat(Run& from, Run& to, const ActSendCardsReq& gift) {
  if (hatsLeft(from) <= 0) refuse(Code::NoGiftLeft);
  if (to.numberToday(receivedFrom(from)) >= to.state.cell("limit").number())
    refuse(Code::GiftsFullToday);
  // Stands after both limits because it records the receiver at once.
  onceADay(from, to);
  from.add(sentHats);
  // This number serves the receiver's daily limit and depends on who sends, while exchanged goes
  // up by one on both sides.
  to.add(receivedFrom(from));
  for (Run* run : {&from, &to}) run->add(exchanged);
  // Each side gets its own record naming the other. The receiver's one is later shown as answered
  // if a gift goes back the same day.
  addRecord(from, {SentGift, to.p.id, to.p.role.jueSeMing, gift.content});
  addRecord(to, {ReceivedGift, from.p.id, from.p.role.jueSeMing, gift.content});
  sendMail(to.p, {.cfgId = festiveMail,
                  .args = {from.p.role.jueSeMing, gift.content},
                  .items = to.state.cell("liwu").items()});
}

const RulesRow festiveGifts(YYHD_ACT_12182_ID, {.prepare =
                                                    [](Run& run) {
                                                      run.state.setParam(1, hasHat(run));
                                                      run.state.setParam(2, hatsLeft(run));
                                                      showRecords(run);
                                                    },
                                                .detail =
                                                    [](Run& run) {
                                                      // Adds the gifts left and one more for a hat not yet
                                                      // owned: 3 left and no hat make 4. Param 1 is set in
                                                      // prepare, which therefore has to run first.
                                                      run.state.icon.num +=
                                                          int(hatsLeft(run)) +
                                                          (run.state.param(1) == 0);
                                                    },
                                                .claim = claimHat,
                                                .ends = byClaims({{hatRow, 0}})});
const GiftRow hats(YYHD_ACT_12182_ID,
                   {.deliver = deliverHat, .thanks = [](Run&, const Run& player) {
                      return std::optional(ActSendCardsReq{player.p.id, "", 0, player.id});
                    }});

// Paper cranes, which are found in three ways, each with a limit for the day.

constexpr std::int64_t gatheredForACrane = 20000;
constexpr auto given = "given", cranes = "cranes";

std::string wayName(int way) { return "way" + std::to_string(way); }

// Each way has its own odds, its own limit and its own counter for the day, so reaching one limit
// does not stop the others. Battles and monsters are counted singly, gathering in units of 20000.
void findCranes(Run& run) {
  const Count counts[] = {during(Deed::BattleWon), during(Deed::MonsterBeaten),
                          during(Deed::Gathered)};
  for (int way = 1; way <= 3; ++way) {
    const DropSource source{counts[way - 1], run.state.cell("shoujigailv")[way].number(),
                            way == 3 ? gatheredForACrane : 1};
    run.add(cranes,
            newDropsToday(run, source, wayName(way), run.state.cell("shoujiLimit")[way].number()));
  }
}

void showCranes(Run& run) {
  run.state.setParam(1, run.number(cranes));
  run.state.setParam(2, run.number(given));
  // The three ways fill params 3, 4 and 5 from the counters named in findCranes.
  for (int way = 1; way <= 3; ++way) run.state.setParam(2 + way, run.numberToday(wayName(way)));
  showRecords(run);
}

// The receiver finds something small inside the crane.
void deliverCrane(Run& from, Run& to, const ActSendCardsReq& gift) {
  // For cranes, cardId carries the kind, signed or anonymous, and not a card.
  if (gift.cardId != SignedCrane && gift.cardId != AnonymousCrane) refuse(Code::Impossible);
  if (from.number(cranes) <= 0) refuse(Code::NoGiftLeft);
  if (to.numberToday(receivedFrom(from)) >= to.state.cell("zengsongLimit").number())
    refuse(Code::GiftsFullToday);
  from.add(cranes, -1);
  from.add(given);
  to.add(receivedFrom(from));
  const bool isSigned = gift.cardId == SignedCrane;
  // Has the form "id#name" that the record display splits again to look up the present name.
  const auto sender = std::to_string(from.p.id) + "#" + spanField(from.p.role.jueSeMing);
  // An anonymous crane is stored without its sender, so the record itself can't give the name
  // away. An empty text becomes a single space.
  addRecord(to,
            {0, gift.cardId, isSigned ? sender : "", gift.content.empty() ? " " : gift.content});
  const auto inside = to.state.cell("zengsongReward").prizes();
  SystemMail mail{.cfgId = craneMail, .args = {gift.content}};
  // Replaces the whole mail, so the items have to be added afterwards or they would be lost.
  if (isSigned) mail = {.cfgId = signedCraneMail, .args = {from.p.role.jueSeMing, gift.content}};
  if (!inside.empty()) mail.items = {inside[pickPrize(inside)].item};
  sendMail(to.p, mail);
}

std::optional<ActSendCardsReq> craneBack(Run& standIn, const Run& player) {
  if (standIn.number(cranes) <= 0) standIn.add(cranes);
  return ActSendCardsReq{player.p.id, "", SignedCrane, player.id};
}

const RulesRow craneRules(YYHD_ACT_12192_ID, {.update = findCranes, .prepare = showCranes});
const GiftRow craneGifts(YYHD_ACT_12192_ID, {.deliver = deliverCrane, .thanks = craneBack});

}  // namespace
}  // namespace server
