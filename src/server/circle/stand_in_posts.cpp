#include "kite/core/number.h"
#include "kite/core/random.h"
#include "kite/message/world/troop_kind.h"
#include "kite/rule/chat/markup.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/circle/posts.h"
#include "server/days.h"
#include "server/duel.h"
#include "server/service/friends.h"
#include "server/service/reports.h"
#include "server/stand_ins.h"

// The stand-in players fight each other, post the reports, and react to the posts of humans.
namespace server {
namespace {

constexpr int firstPosts = 30;
constexpr double secondsBetweenFirstPosts = 16 * secondsOfHour;

constexpr const char* afterVictory[] = {"That's how it's done.",
                                        "They never saw the missiles coming.",
                                        "New formation, first try. I'm keeping it.",
                                        "Good fight, but the tanks held the line.",
                                        "All that research finally paid off.",
                                        "Scouted twice, struck once.",
                                        "The new carrier earns its keep.",
                                        "Closer than it looks. My repair yard is full.",
                                        "Thanks to my corps for the boosts!",
                                        "Best trade I have made all week."};
constexpr const char* afterDefeat[] = {"What went wrong here? Tips are welcome.",
                                       "I should have scouted first.",
                                       "So close! I'll be back tomorrow.",
                                       "Respect. That defense is something else.",
                                       "Lesson learned: never attack before coffee.",
                                       "My officers want a word with me now.",
                                       "Too many missiles. Far too many missiles."};
constexpr const char* replies[] = {"Well played!",
                                   "Which officers did you bring?",
                                   "I'm going to try that myself.",
                                   "Thanks for sharing.",
                                   "Ouch. Been there.",
                                   "Remind me never to attack you."};

// A fight between two of about the same strength.
CirclePost& postFight(World& world, std::vector<RoleId> players, Dice& dice, double age = 0) {
  // Sorting by level puts near equals side by side, so two neighbours make an even fight. The id
  // settles ties. The list is this function's own copy, so the caller's order stays as it was.
  std::ranges::sort(players, {},
                    [&](RoleId id) { return std::pair(levelOf(roleAt(world, id)), id); });
  // Needs at least two players, or the range is empty. With five players place is 0 to 3; place 2
  // and first 1 let player 3 attack and write the post while player 2 defends.
  const auto place = std::size_t(dice.between(0, std::ssize(players) - 2));
  const auto first = std::size_t(dice.between(0, 1));  // either of them may attack
  Player author(world, players[place + first]);
  const auto attacker = strongestTroopOf(author.state()),
             defender = strongestTroopOf(*findRole(world, players[place + 1 - first]));
  const auto fought = duel(world, attacker, defender);
  FightReportDetail report{.type = GameDef::TROOP_PLAYER,
                           .atkId = attacker.owner,
                           .atkName = attacker.name,
                           .defId = defender.owner,
                           .defName = defender.name,
                           .battleFieldId = defender.owner,
                           .battleFieldName = defender.name};
  report.fight = ownCopyOf(describeDuel(world, attacker, defender, fought), true);
  // This dates back the report alone. A caller that passes an age has to move the time of the post
  // by the same amount.
  report.fight.challengeTime = std::int64_t(world.now - age);
  report.atkJTName = report.fight.atkerJTName;
  report.defJTName = report.fight.defJTName;
  report.pos = std::int32_t(roleAt(world, defender.owner).zuoBiao);
  // The power that the attacker lost: 5000 before the duel and 3200 after it give 1800.
  report.zhansun = attacker.power() - fought.attacker.power();
  const auto span =
      markupSpan('z', {1, author.id, 0, report.defName, report.type, report.defName,
                       report.defJTName, grouped(report.zhansun), report.defId, "", ""});
  auto& post = addPost(author, "", span, &report);
  // In turn, so that nobody repeats what was said just before.
  const auto number = std::size_t(post.id);
  // Post 23 takes entry 3 of the ten lines after a victory, or entry 2 of the seven after a
  // defeat, counted from 0.
  post.words = fought.attackerWon() ? afterVictory[number % std::size(afterVictory)]
                                    : afterDefeat[number % std::size(afterDefeat)];
  return post;
}

void postHistory(World& world, Dice& dice) {
  const auto players = standIns(world);
  // Runs from the oldest post to the newest: the first lies 30 * 16 hours, or 20 days, back and
  // the last 16 hours.
  for (int left = firstPosts; left > 0; --left) {
    auto& post = postFight(world, players, dice, left * secondsBetweenFirstPosts);
    post.time -= std::int64_t(left * secondsBetweenFirstPosts);
    const auto fans = std::size_t(dice.between(0, 14));
    post.likes.assign(players.end() - std::ptrdiff_t(fans), players.end());
    // Up to 4 fans bring no comment, 5 to 9 bring one and 10 to 14 two, at 600 and 1200 seconds
    // after the post. They count from post.time, which therefore has to be moved back first.
    for (std::size_t i = 0; i < fans / 5; ++i)
      post.comments.push_back(
          {dice.pick(players), dice.pick(replies), post.time + std::int64_t(600 * (i + 1))});
  }
  for (const int weeksAgo : {2, 1}) chooseClassics(world, weekOf(world) - 7 * weeksAgo);
}

// A few players read the latest posts, whoever wrote them. By the end of its day a post has had
// about as many likes and comments as those of the history.
void readPosts(World& world, const std::vector<RoleId>& players, Dice& dice) {
  constexpr std::size_t latest = 12;
  // Ids are collected before anybody reacts, because act changes posts and the loop over them
  // should be finished by then.
  std::vector<std::int64_t> ids;
  for (const auto& post : world.all<CirclePost>())
    if (post.server == homeServer) ids.push_back(post.id);
  if (ids.size() > latest) ids.erase(ids.begin(), ids.end() - latest);
  for (const auto id : ids) {
    const auto reader = dice.pick(players);
    const auto& post = world.all<CirclePost>().at(id);
    if (reader == post.author || blocks(look(world, post.author), reader)) continue;
    const int likes = post.attachment.empty() ? 3 : 6;  // of ten readers; they come for the reports
    Player fan(world, reader);
    // With one new post an hour, a report stays among the latest for about 12 rounds. That makes
    // 12 * 6 / 10, or some 7 likes, and about one comment, close to the averages in postHistory.
    if (dice.between(1, 10) <= likes) act(fan, CircleLikeReq{id});
    if (dice.between(1, 10) == 1) act(fan, CircleReportMessagePublishReq{id, dice.pick(replies)});
  }
}

Dice freshDice() { return Dice(std::uint32_t(random(0, UINT32_MAX))); }

const Feature standInPosts([] {
  populates(postHistory);
  serverHabit("circle", secondsOfHour, [](World& world) {
    auto dice = freshDice();
    const auto players = standIns(world);
    auto atHome = players;
    // Whoever has something away sits out the fight but may still read posts, hence the two lists.
    std::erase_if(atHome, [&](RoleId id) { return !look(world, id).get<Armory>().away.empty(); });
    if (atHome.size() < 2) return;
    postFight(world, std::move(atHome), dice);
    readPosts(world, players, dice);
  });
  due("circleReaction", [](Player& human, std::int64_t postId) {
    const auto players = standIns(human.world, serverOf(human.state()));
    // The event carries just the id, and the post may be gone by the time it comes due.
    if (players.empty() || !human.world.all<CirclePost>().find(postId)) return;
    auto dice = freshDice();
    Player fan(human.world, dice.pick(players));
    if (blocks(human.state(), fan.id)) return;
    act(fan, CircleLikeReq{postId});
    act(fan, CircleReportMessagePublishReq{postId, dice.pick(replies)});
  });
});

}  // namespace
}  // namespace server
