/*
 * Starts events by cheats, lets a player do deeds, moves the event to a later stage and compares
 * what the server then holds for her. In the stage cheat a bare id starts the event, 2 ends play
 * but leaves time for claims, and 0 ends it all. The tests compare readings from before and after
 * such a change, so their statements can't be reordered freely.
 */
#include "kite/config/calendar.h"
#include "kite/message/role/naming.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/mail.h"
#include "kite/rule/activity/draw/raffles.h"
#include "server/activity/ranks.h"
#include "server/activity/run.h"
#include "server/phone.h"

// What an event keeps for the player, apart from the bag, is used for the player when play ends,
// or the rules say that it will be lost.
namespace server {
namespace {

// Events without stages in the calendar are left out, since there is no stage to end.
std::vector<std::int32_t> eventsThatEnd() {
  std::vector<std::int32_t> ids;
  for (const auto& [id, activity] : allActivities())
    if (const auto* runs = config<CalendarCfg>().find(id); runs && !runs->stages.empty())
      ids.push_back(id);
  return ids;
}

// Members are initialized in this order, so the phone finds its server ready and activity its id.
struct EveryActivityOnServer : testing::TestWithParam<std::int32_t> {
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"};
  const std::int32_t id = GetParam();
  const Activity& activity = *findActivity(id);

  // Adds up all numbers whose names begin with the given text, so one call covers several kinds of
  // token.
  std::int64_t sumOf(const std::string& numbers) {
    std::int64_t sum = 0;
    for (const auto& [name, number] :
         readRun<ActivityProgress>(server.world(), anna.id, id).numbers)
      if (name.starts_with(numbers)) sum += number.count;
    return sum;
  }
};

TEST_P(EveryActivityOnServer, LosesNothingWithoutAWord) {
  constexpr std::int32_t eventMail = 2102, usedMail = 2104;
  const std::string event = std::to_string(id);
  anna.cheat("setLevel 60");
  anna.cheat("stage " + event);
  for (const char* deed :
       {"BattleWon 300", "MonsterBeaten 300", "ArenaFought 50", "Gathered 9000000"})
    anna.cheat(std::string("deed ") + deed);
  const auto heard = anna.ask(ActInfoReq{id});
  if (heard.refusal() != 0) return;  // it does not run for this player
  const ActivityState state{{.id = id}, heard.get<ActInfoRsp>(), true};

  const auto* draw = activity.draw();
  // The free draws of one day may lapse, only those beyond are owed: with 7 in the parameter and 2
  // each day, 5 have to be used at the end.
  const auto savedDraws =
      draw && draw->freeIn != 0 ? state.param(draw->freeIn) - draw->freeEachDay : 0;
  const auto drawn = sumOf("freeDraws");
  const bool keepsCards = savedDraws > 0;  // they are the collection itself
  const auto tokens = keepsCards ? 0 : sumOf("token");
  anna.send(frame(CheatReq{"stage " + event + " 0"}));
  std::size_t mailed = 0;
  for (const auto& push : anna.heard().all<MailInfoNotify>())
    for (const auto& mail : push.mailList)
      mailed += mail.cfgId == eventMail || mail.cfgId == usedMail;

  // With 3 counted before the end and 5 saved, at least 8 have to be counted after it.
  if (savedDraws > 0) EXPECT_GE(sumOf("freeDraws"), drawn + savedDraws) << "free draws are lost";
  if (sumOf("chances") > 0)
    EXPECT_EQ(sumOf("freeDraws"), sumOf("chances")) << "draws of unclaimed tasks are lost";
  if (tokens == 0) return;
  const bool isToldInTheRules = !activity.leftovers.name.empty();
  // Tokens may stay behind only if the descriptor names them as leftovers. Where playEnds is set,
  // a mail is due in either case.
  EXPECT_TRUE(isToldInTheRules || sumOf("token") == 0) << "tokens are lost without a word";
  if (rulesOf(id).playEnds) EXPECT_GT(mailed, 0u) << "nothing came for the tokens";
}

// Whoever has claimed nothing, and is asleep when play ends, is ranked by the same as the others.
TEST_P(EveryActivityOnServer, RanksWhatWasDoneByTheEndOfPlay) {
  const std::string event = std::to_string(id);
  const auto* ranks = activity.ranks();
  if (!ranks || ranks->isOfCorps || rulesOf(id).board) return;
  anna.ask(NamingReq{"Anna"});
  anna.cheat("setLevel 60");
  anna.cheat("stage " + event);
  const ActivityState state = stateOf(server.world(), id);
  std::vector<std::string> deeds{"BattleWon 300", "MonsterBeaten 300", "Gathered 9000000"};
  server.change(anna.id, [&](Player& p) {
    if (!runsFor(p, id)) return;
    const server::Run run(p, id);
    // Goals add deeds that suit the event, written as measure, amount and subject, like "Spent 300
    // 20000001". Those of the span Own are left out, since another cheat raises them. The deeds
    // are only collected here and done once the change is over.
    for (const Part& part : activity.parts)
      for (const Goal& goal : part.goals ? goalsOf(run.state, *part.goals) : std::vector<Goal>())
        if (goal.counts && goal.counts.span != Count::Span::Own)
          deeds.push_back(goal.counts.measure.what + " " + std::to_string(goal.need) + " " +
                          std::to_string(goal.counts.measure.subject));
  });
  for (const auto& deed : deeds) anna.ask(CheatReq{"deed " + deed});
  anna.cheat("stage " + event + " 2");
  const auto ranked = standingsOf(server.world(), id).scoreOf(anna.id);
  anna.cheat("stage " + event + " 0");
  // The standing was read with nothing claimed. Taking the attachments first lets the count below
  // include what they bring, and it still has to equal that standing.
  anna.ask(GetAllAttachmentReq{});
  const auto score = countOf(server.world(), anna.id, state.icon, ranks->counts);
  // Scores below wuziban are not ranked: if it is 100, a score of 99 has to stand as 0, and 100 as
  // 100.
  EXPECT_EQ(score < state.common().wuziban ? 0 : score, ranked);
}

INSTANTIATE_TEST_SUITE_P(Loop, EveryActivityOnServer, testing::ValuesIn(eventsThatEnd()),
                         [](auto& event) { return std::to_string(event.param); });

TEST(Banners, TellWhenPlayEndsIfOnlyClaimsFollow) {
  for (const auto id : eventsThatEnd()) {
    const auto period = findActivity(id)->period;
    // These two kinds show the very end, which would mislead players where a second stage leaves
    // only claims.
    const bool showsTheVeryEnd = period == Period::Whole || period == Period::Countdown;
    EXPECT_FALSE(showsTheVeryEnd && config<CalendarCfg>().find(id)->stages.size() > 1) << id;
  }
}

// Whoever has earned a ticket and not claimed it takes part with it; the box raffle is free.
TEST(Raffles, TakeInThoseWhoForgetToEnter) {
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"};
  for (const char* raffle : {"12140", "12097"}) {
    anna.ask(CheatReq{std::string("stage ") + raffle});
    anna.ask(CheatReq{"deed Spent 300 20000001"});
    // Nothing is claimed or entered between the deed and the end of play, so the row in taken has
    // to come from the server itself.
    anna.ask(CheatReq{std::string("stage ") + raffle + " 2"});
    const auto& taken = readRun<ActivityProgress>(server.world(), anna.id, std::atoi(raffle)).taken;
    EXPECT_TRUE(taken.contains(activity::raffleRow)) << raffle;
  }
}

}  // namespace
}  // namespace server
