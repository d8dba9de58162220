// The lists of battles and matches that players look at.
#include "server/answer.h"
#include "server/topics.h"
#include "server/war/conquest_matches.h"

namespace server {
namespace {

// A player's own battles are no list of their own but are picked from the others: the score
// battles for one type, all the rest for the other. Walkovers are left out there, though the
// general lists keep them.
bool isIn(std::int32_t type, const ListedReport& listed, RoleId id) {
  if (type != OwnScoreBattles && type != OwnKnockoutBattles) return listed.list == type;
  const bool isScore = listed.list == ScoreBattles;
  return isScore == (type == OwnScoreBattles) && listed.info.type != ConquestReport::Walkover &&
         (listed.info.atkId == id || listed.info.defId == id);
}

ConquestReportRsp reports(const Player& p, std::int32_t type) {
  constexpr std::size_t most = 40;
  ConquestReportRsp list{type};
  const auto& all = conquestRun(p.world).reports;
  // Going backwards gives the newest first, and the limit counts only reports that match the type.
  for (auto listed = all.rbegin(); listed != all.rend() && list.infoList.size() < most; ++listed)
    if (isIn(type, *listed, p.id)) list.infoList.push_back(listed->info);
  return list;
}

const Feature conquestViews([] {
  answer<ConquestReportReq>([](Player& p, auto& m) { return reports(p, m.type); });
  answer<ConquestPanelStateReq>([](Player& p, auto& m) {
    // Each state other than 1 ends the watching, whatever type was sent.
    m.state == 1 ? watch(p, {TopicKind::Conquest, m.type}) : unwatch(p, TopicKind::Conquest);
  });
  answer<ConquestBattleTableReq>([](Player& p, auto&) {
    const auto& run = conquestRun(p.world);
    ConquestBattleTableRsp table;
    for (const auto& match : knockoutMatches(run)) table.infoList.push_back(viewOf(match));
    // The winners go out as a message of their own, before the table is returned.
    p.push(ConquestWinInfoNotify{conquestWinners(run)});
    return table;
  });
});

}  // namespace
}  // namespace server
