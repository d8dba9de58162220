#include "kite/rule/activity/game/riddles.h"

#include "kite/core/random.h"
#include "kite/rule/activity/game/ids.h"
#include "server/activity/draws.h"
#include "server/activity/tokens.h"
#include "server/answer.h"
#include "server/chat/chat.h"
#include "server/stand_ins.h"

// The run keeps the lanterns, the open riddle, those that were asked, and the points.
namespace server {
namespace {

constexpr std::int32_t riddles = GameDef::YYHD_ACT_12141_ID;
constexpr std::int64_t helpADay = 5;

// The ways to find lanterns, with their limit and the pool that each draws from. Their counters are
// the rank rows 1 to 4.
struct LanternSource {
  DeedName deed;
  const char *limit, *pool;
  std::int64_t each = 1;
};
// showLanterns numbers its rows by this order, so moving an entry moves its counter on the client.
// The limit columns follow another order: the second entry uses rewardnum_4.
constexpr LanternSource sources[] = {{Deed::BattleWon, "rewardnum_1", "reward_1"},
                                     {Deed::MonsterBeaten, "rewardnum_4", "reward_2"},
                                     {Deed::Gathered, "rewardnum_3", "reward_1", 20000},
                                     {Deed::ArenaFought, "rewardnum_2", "reward_2"}};

// newDropsToday and showLanterns must use the same name, or the client would not see what was
// found.
std::string foundBy(const LanternSource& source) { return "found" + std::string(source.deed); }

std::int32_t lantern(const Run& run, int kind) { return run.state.row().at("huadeng_", kind).id(); }

void findLanterns(Run& run) {
  if (!run.isPlayed()) return;
  // The first update of a day during play gives one lantern of each kind; the "daily" mark stops a
  // second gift.
  if (run.numberToday("daily") == 0) {
    run.add("daily");
    for (int kind = 1; kind <= lanternKinds; ++kind) addTokens(run, lantern(run, kind));
  }
  for (const auto& source : sources) {
    const auto pool = run.state.cell(source.pool).prizes();
    const DropSource drop{during(source.deed), run.state.cell("gailv_1").number(), source.each};
    const auto most = run.state.cell(source.limit).number();
    // Only drops that are new since the last update come back, within the day's limit, and each
    // draws from the pool on its own.
    for (auto left = newDropsToday(run, drop, foundBy(source), most); left > 0; --left) {
      const ItemCount found = pool[pickPrize(pool)].item;
      addTokens(run, found.id, found.count);
    }
  }
}

// Riddles come again only once all of their kind were asked.
std::int32_t nextRiddle(Run& run, int kind) {
  // Kind 2 is typed and kind 1 is any other riddle. judge splits them the same way to find prize
  // and points, so both must change together.
  const auto ofKind = [kind](auto& row) {
    return row.isRiddle() && (isTypedRiddle(row) ? 2 : 1) == kind;
  };
  auto asked = run.list("asked");
  std::vector<std::int32_t> fresh;
  for (const auto& row : config<qiangdaCfg>())
    if (ofKind(row) && std::ranges::count(asked, row.id) == 0) fresh.push_back(row.id);
  // Forgets only this kind, along with ids that the table no longer has. If 3, 4 and 9 are all of
  // kind 1 and the list is 3, 4, 9, 20, it shrinks to 20 and the three are fresh again.
  if (fresh.empty()) {
    std::erase_if(asked, [&](auto id) {
      const auto* row = config<qiangdaCfg>().find(std::int32_t(id));
      return !row || ofKind(*row);
    });
    for (const auto& row : config<qiangdaCfg>())
      if (ofKind(row)) fresh.push_back(row.id);
  }
  // Reached only if the table has no riddle of this kind.
  if (fresh.empty()) refuse(Code::Impossible);
  const auto chosen = fresh[std::size_t(random(0, std::ssize(fresh) - 1))];
  asked.push_back(chosen);
  run.setList("asked", std::move(asked));
  return chosen;
}

void open(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp& answer) {
  // The client numbers lanterns from firstLantern, which becomes kind 1.
  const int kind = request.subIndex - firstLantern + 1;
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  // Checked before the lantern is spent. An open riddle must be answered first, so it cannot be
  // skipped by opening another.
  if (kind < 1 || kind > lanternKinds || run.number("riddle") != 0) refuse(Code::Impossible);
  spendTokens(run, {{lantern(run, kind), 1}}, 1);
  const auto riddle = nextRiddle(run, kind);
  run.set("riddle", riddle);
  answer.info.index = riddle;
}

void judge(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp& answer) {
  const auto* riddle = config<qiangdaCfg>().find(std::int32_t(run.number("riddle")));
  // The client must name the riddle that is open, so a late or repeated answer is not taken for
  // another one.
  if (!riddle || riddle->id != request.index) refuse(Code::Impossible);
  const bool wasRight = isRight(*riddle, request.param1);
  const int kind = isTypedRiddle(*riddle) ? 2 : 1;
  const auto prizes = run.state.row().at(wasRight ? "hdreward_" : "hdfail_", kind).prizes();
  run.give({prizes[pickPrize(prizes)].item});
  // The ranking is final once play is over.
  if (wasRight && run.isPlayed()) run.add("points", run.state.row().at("jifen_", kind).number());
  // Closed after a wrong answer too, so each lantern buys a single try.
  run.set("riddle", 0);
  answer.param1 = wasRight ? rightAnswer : wrongAnswer;
}

// Only counts the call against the day's limit. The hint itself comes from hearCall, when the chat
// line arrives.
void useHelp(Run& run) {
  if (run.number("riddle") == 0) refuse(Code::Impossible);
  if (run.numberToday("helped") >= helpADay) refuse(Code::ActivityNoDrawsLeft);
  run.add("helped");
}

bool handle(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp& answer) {
  if (request.type == OpenRiddle) return open(run, request, answer), true;
  if (request.type == AnswerRiddle) return judge(run, request, answer), true;
  if (request.type == AskForHelp) return useHelp(run), true;
  return false;
}

void showLanterns(Run& run) {
  for (int kind = 1; kind <= lanternKinds; ++kind)
    run.state.setParam(1 + kind, tokensHeld(run, lantern(run, kind)));
  run.state.setParam(4, std::max<std::int64_t>(helpADay - run.numberToday("helped"), 0));
  // An open riddle is sent again, so the client can go on with it.
  if (const auto riddle = std::int32_t(run.number("riddle"))) run.state.put(riddle);
  for (std::int32_t number = 0; const auto& source : sources)
    run.state.putRankRow(++number).value = run.numberToday(foundBy(source));
  run.state.putRankRow(riddleRank).value = run.isPlayed() ? 1 : riddlesOver;
  const bool hasLantern = lanternsOf(run.state, 1) > 0 || lanternsOf(run.state, 2) > 0;
  run.state.icon.num += run.isPlayed() && hasLantern;
}

const RulesRow rules(riddles, {.update = findLanterns, .detail = showLanterns, .claim = handle});

// Somebody in the world chat knows the answer to the riddle that a player asks about.
void hearCall(Player& p, const ChatData& line) {
  if (isStandIn(p) || line.channel != WorldChannel || line.mapId != 0 || !runsFor(p, riddles))
    return;
  const auto pieces = splitMarkup(line.contentInfo.msg);
  const auto helpers = standIns(p.world);
  // The message must be a single piece of markup with the tag 'a'; a link with text around it is
  // not a call.
  if (pieces.size() != 1 || pieces[0].tag != 'a' || helpers.empty()) return;
  const auto riddle = SpanFields::ofSpan(pieces[0].text).value(1);
  // Only the asker's own open riddle counts. The test for 0 matters because a player without an
  // open riddle also has 0 there.
  if (riddle == 0 || riddle != Run(p, riddles).number("riddle")) return;
  Player helper(p.world, helpers[std::size_t(random(0, std::ssize(helpers) - 1))]);
  // Just the riddle's id waits with the helper, so the answer is looked up when the hint falls
  // due.
  helper.later(replyDelay(), "riddleHint", riddle);
}

const Feature calls([] {
  onChat(hearCall);
  due("riddleHint", [](Player& helper, std::int64_t riddle) {
    const auto* question = config<qiangdaCfg>().find(std::int32_t(riddle));
    if (!question) return;
    // Accepted answers are separated by a slash and the first is told: "lamp/lantern" gives
    // "lamp". Without a slash the whole text is used.
    const auto answer = question->daan.substr(0, question->daan.find('/'));
    act(helper, ChatReq{{.channel = WorldChannel,
                         .contentInfo = {TypedContent, "I know that one: " + answer + "!"}}});
  });
});

}  // namespace
}  // namespace server
