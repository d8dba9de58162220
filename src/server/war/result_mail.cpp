/*
 * Mails the players of both sides how a decided match ended, naming the opponent to each.
 */
#include "server/war/result_mail.h"

#include "server/service/mail.h"

namespace server {

void mailResult(World& world, const Tournament& cup, const Match& match, ResultMail mail,
                const std::function<std::vector<RoleId>(std::int64_t)>& playersOf) {
  // Without a second side there is no opponent whose name could be looked up below.
  if (match.winner == 0 || match.second == 0) return;
  for (const auto id : {match.first, match.second}) {
    const bool hasWon = id == match.winner;
    const auto& opponent = *cup.find(hasWon ? match.loser() : match.winner);
    for (const auto player : playersOf(id))
      sendMail(world, player, {hasWon ? mail.won : mail.lost, {opponent.name}});
  }
}

}  // namespace server
