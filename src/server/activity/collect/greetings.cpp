#include "kite/rule/activity/collect/greetings.h"

#include "kite/core/random.h"
#include "kite/message/activity/collect.h"
#include "server/activity/collect/gifts.h"
#include "server/activity/task/dealt_tasks.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/names.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"

// Greeting cards.
namespace server {
namespace {

using GameDef::YYHD_ACT_12121_ID;

constexpr std::int32_t greetingMail = 3109;
constexpr auto blessings = "blessings";
constexpr DealtTasks greetingTasks{
    .list = "rewu", .firstRow = FirstGreetingTask, .renewal = NewGreetingTasks};

struct Letter {
  RoleId from = 0;
  std::string name, text;
  bool isRead = false;
};
// The position of a letter is its identity: the row index is FirstLetter plus that position.
// Append only, since removing a letter would shift the rows after it and mark the wrong ones as
// read.
struct Letters {
  std::vector<Letter> all;  // the oldest first
};

const Letters& lettersTo(const Run& run) { return readRun<Letters>(run.p.world, run.p.id, run.id); }

// The card may lie in several places of the bag, so the stacks are added up: 3 and 4 give 7.
std::int64_t cardsHeld(Run& run) {
  const auto card = run.state.cell("heka").id();
  std::int64_t held = 0;
  for (const auto& [pos, item] : run.p.read<Bag>().base)
    if (item.itemId == card) held += item.count;
  return held;
}

void showLetters(Run& run) {
  std::int32_t index = FirstLetter;
  for (const Letter& letter : lettersTo(run).all) {
    auto& row = run.state.put(index++);
    row.status = letter.isRead ? ActClaimed : ActUnmet;
    row.value = letter.from;
    row.value1 = nameToday(run.p.world, letter.from, letter.name);
    row.value2 = letter.text;
  }
}

// Handles the renewal of tasks and the reading of letters. False means that the index is neither,
// which leaves the claim to others.
bool claimOwn(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp& answer) {
  if (request.index == NewGreetingTasks) {
    renewTasks(run, greetingTasks);
    answer.info.index = NewGreetingTasks;
    return true;
  }
  // An index below FirstLetter wraps to a huge number here, so the next line tests the index
  // itself as well as the place.
  const auto place = std::size_t(request.index - FirstLetter);
  if (request.index < FirstLetter || place >= lettersTo(run).all.size()) return false;
  ofRun<Letters>(run.p, run.id).all[place].isRead = true;
  return true;
}

const RulesRow greetings(
    YYHD_ACT_12121_ID, {.update = [](Run& run) { dealFirstTasks(run, greetingTasks); },
                        .prepare =
                            [](Run& run) {
                              // The rows of letters put here are in the state that detail hands to
                              // unreadLetters.
                              run.state.setParam(2, cardsHeld(run));
                              run.state.setParam(4, run.taken(NewGreetingTasks));
                              showDealtTasks(run, greetingTasks);
                              showLetters(run);
                            },
                        .detail = [](Run& run) { run.state.icon.num += unreadLetters(run.state); },
                        .claim = claimOwn});

void deliverLetter(Run& from, Run& to, const ActSendCardsReq& gift) {
  // Refuses an empty text as well as one made of spaces, as neither has a character to find.
  if (gift.content.find_first_not_of(' ') == gift.content.npos) refuse(Code::GiftTextUnfit);
  auto& letters = ofRun<Letters>(to.p, to.id).all;
  // Keeps the rows within FirstLetter and LastLetter. If these were 1 and 10, nine letters would
  // let a tenth in, and ten would refuse the next.
  if (std::ssize(letters) > LastLetter - FirstLetter) refuse(Code::GiftsFullToday);
  if (!isStandIn(from.p)) from.take({{from.state.cell("heka").id(), 1}});
  // The two sides read different columns, so writing and receiving can be worth different amounts.
  from.add(blessings, from.state.cell("zhufu_1").number());
  to.add(blessings, to.state.cell("zhufu_2").number());
  letters.push_back({from.p.id, from.p.role.jueSeMing, gift.content});
  // Stand-ins write every half hour, which is no news.
  if (!isStandIn(from.p))
    sendMail(to.p, {.cfgId = greetingMail, .args = {from.p.role.jueSeMing, gift.content}});
}

std::optional<ActSendCardsReq> greetBack(Run&, const Run& player) {
  constexpr const char* replies[] = {"Thank you, Commander! Fair winds to you and your crew.",
                                     "What a surprise! All the best from our harbor to yours.",
                                     "Your card has made my day. Good luck out there!"};
  // An activity of 0 is what greeting cards send; activityOf turns it into this one.
  return ActSendCardsReq{player.p.id, replies[random(0, std::ssize(replies) - 1)], 0, 0};
}

const GiftRow letters(YYHD_ACT_12121_ID,
                      {.deliver = deliverLetter, .longest = longestGreeting, .thanks = greetBack});

// Stand-ins write first, now and then.
const Feature wellWishers([] {
  habit("writeGreeting", 1800, [](Player& human) {
    const auto all = standIns(human.world);
    if (all.empty() || !runsFor(human, YYHD_ACT_12121_ID)) return;
    Player standIn(human.world, all[std::size_t(random(0, std::ssize(all) - 1))]);
    // Takes the ordinary way of a gift, with its checks. The receiver is a player, so no return
    // letter is set off.
    act(standIn, ActSendCardsReq{human.id,
                                 "Greetings from a neighbor! I hope your harbor is doing "
                                 "well, Commander."});
  });
});

}  // namespace
}  // namespace server
