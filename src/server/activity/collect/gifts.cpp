#include "server/activity/collect/gifts.h"

#include "kite/core/clashes.h"
#include "kite/message/activity/collect.h"
#include "kite/rule/chat/markup.h"
#include "kite/rule/role/name.h"
#include "server/answer.h"
#include "server/names.h"
#include "server/service/friends.h"
#include "server/stand_ins.h"

namespace server {
namespace {

constexpr std::size_t recordsKept = 50;

struct GiftRecords {
  std::vector<GiftRecord> all;  // the oldest first
};

// To whom a player has sent something today.
struct GiftsOfToday {
  std::int32_t day = 0;
  std::vector<RoleId> receivers;
};

// The map lives inside the function because GiftRow objects in other files register while the
// program starts, in no fixed order; the first of them creates it.
std::map<std::int32_t, GiftRules>& allGifts() {
  static std::map<std::int32_t, GiftRules> all;
  return all;
}

// Greeting cards leave the activity out.
std::int32_t activityOf(const ActSendCardsReq& gift) {
  return gift.id != 0 ? gift.id : GameDef::YYHD_ACT_12121_ID;
}

ActSendCardsRsp send(Player& p, ActSendCardsReq gift) {
  const auto actId = activityOf(gift);
  const auto rules = allGifts().find(actId);
  if (rules == allGifts().end()) refuse(Code::Impossible);
  Run from(p, actId);
  if (!from.isPlayed()) refuse(Code::ActivityPlayOver);
  // The length is measured on the text as it was sent, before markup is removed.
  if (!fitsOnLine(gift.content, rules->second.longest)) refuse(Code::GiftTextUnfit);
  gift.content = withoutMarkup(gift.content);
  // Whoever is blocked is not told so.
  if (blocks(otherPlayer(p, gift.roleId), p.id)) return {gift.id, 1};
  Player receiver(p.world, gift.roleId);
  if (!runsFor(receiver, actId)) refuse(Code::GiftNotOpenToReceiver);
  Run to(receiver, actId);
  rules->second.deliver(from, to, gift);
  did(p, Deed::GiftSent);
  tellAgain(p, actId);
  if (isStandIn(receiver) && !isStandIn(p) && rules->second.thanks)
    receiver.later(replyDelay(), giftThanks(actId), p.id);
  return {gift.id, 0};
}

const Feature gifts([] { answer<ActSendCardsReq>([](Player& p, auto& m) { return send(p, m); }); });

}  // namespace

std::string giftThanks(std::int32_t actId) { return "giftThanks" + std::to_string(actId); }

GiftRow::GiftRow(std::int32_t actId, GiftRules rules, std::source_location where) {
  claimName("gifts of activity " + std::to_string(actId), placeText(where));
  // The deadline is registered even for rules without thanks, but calling an empty function
  // throws. Whoever sets this deadline must know that the activity has thanks, as send checks.
  due(giftThanks(actId), [actId](Player& standIn, std::int64_t playerId) {
    Player player(standIn.world, playerId);
    // The activity may have ended for either of them during the delay.
    if (!runsFor(standIn, actId) || !runsFor(player, actId)) return;
    Run run(standIn, actId);
    if (!run.isPlayed()) return;
    if (const auto gift = allGifts().at(actId).thanks(run, Run(player, actId))) act(standIn, *gift);
  });
  allGifts().emplace(actId, std::move(rules));
}

void addRecord(Run& run, GiftRecord record) {
  auto& all = ofRun<GiftRecords>(run.p, run.id).all;
  all.push_back(std::move(record));
  if (all.size() > recordsKept) all.erase(all.begin());
}

bool hasGiftOfToday(const Run& run, RoleId receiver) {
  // Comparing the day makes yesterday's list count as empty, although it is cleared only when
  // onceADay next writes to it.
  const auto& sent = readRun<GiftsOfToday>(run.p.world, run.p.id, run.id);
  return sent.day == dayOf(run.p.world) && std::ranges::count(sent.receivers, receiver) > 0;
}

// Paper cranes tell their kind in `value`, and who has signed them in `value1`, as "id#name".
static std::string otherPlayerToday(const Run& run, const GiftRecord& record) {
  const World& world = run.p.world;
  // Elsewhere the value of a record is the other player's id. For cranes it is the kind, so the id
  // has to come from the first field of value1, and an id of 0 gives no name.
  if (run.id != GameDef::YYHD_ACT_12192_ID) return nameToday(world, record.value, record.value1);
  const SpanFields sender(record.value1, '#');
  const auto id = sender.id(1);
  return id == 0 ? "" : joinFields({id, nameToday(world, id, sender.text(2))});
}

void showRecords(Run& run) {
  auto index = firstRecord(run.id);
  for (const GiftRecord& record : readRun<GiftRecords>(run.p.world, run.p.id, run.id).all) {
    // Worked out anew each time and not stored: the row of a received gift turns to answered once
    // the player has sent that giver something today, and turns back the next day.
    const bool isAnswered = record.status == ReceivedGift && hasGiftOfToday(run, record.value);
    auto& row = run.state.put(index++);
    row.status = isAnswered ? AnsweredGift : record.status;
    row.value = record.value;
    row.value1 = otherPlayerToday(run, record);
    row.value2 = record.value2;
  }
}

std::string receivedFrom(const Run& sender) {
  return isStandIn(sender.p) ? "receivedFromStandIns" : "received";
}

// Checks and records in one step, so call it after the other refusals; otherwise a gift that fails
// later would be marked as sent.
void onceADay(Run& from, const Run& to) {
  auto& sent = ofRun<GiftsOfToday>(from.p, from.id);
  const auto today = dayOf(from.p.world);
  if (sent.day != today) sent = {today, {}};
  if (std::ranges::count(sent.receivers, to.p.id) > 0) refuse(Code::GiftSentAlready);
  sent.receivers.push_back(to.p.id);
}

}  // namespace server
