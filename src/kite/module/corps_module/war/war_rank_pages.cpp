// The rankings of the corps wars, and what their ranks pay.
#include "kite/game/answers.h"
#include "kite/kit/colors.h"
#include "kite/kit/screen/player_card.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/war/war_lists_page.h"
#include "kite/module/corps_module/war/war_pages.h"
#include "kite/module/rank_board.h"
#include "kite/module/sheet_window.h"

namespace kite {
namespace {

using namespace engine;

// Crossed out for those who are knocked out.
std::function<NodeRef()> powerCell(std::int64_t power, std::int32_t state) {
  // Returns a function that makes the label, not the label itself. Power and state are captured by
  // value, so it can run after the ranking entry is gone, and each call gives a new label.
  return [=] {
    auto style = look::bodyText(20, state == 0 ? COLOR_6 : COLOR_2);
    style.strike = state == 0;
    return make<Label>(formatNumber(double(power)), style);
  };
}

RankLine corpsLine(const CorpsWarRank& corps) {
  return {.rank = corps.rank,
          .name = corps.corpsName,
          .cells = {grouped(corps.memberAmount), grouped(corps.score)},
          .below = getLang("team_1263",
                           corps.leaderName.empty() ? getLang("common_none") : corps.leaderName),
          .isOwn = TeamManager::checkIsSameTeam(corps.corpsId),
          .tapped =
              [id = corps.leaderId] {
                // A leader id of 0 stands for no player to look at, so the tap does nothing.
                if (id != 0) lookAtPlayer(id);
              },
          .last = powerCell(corps.power, corps.state)};
}

RankLine memberLine(const CorpsWarMemberRank& member) {
  return {.rank = member.rank,
          .name = member.name,
          .playerId = member.roleId,
          .cells = {grouped(member.score)},
          .last = powerCell(member.power, member.state)};
}

RankView corpsRanking(CorpsWarKind war) {
  const auto& list = corpsWar(war).getCorpsRankInfo();
  // There are three column heads but two cells in corpsLine: the third column is filled by `last`,
  // the power. In memberRanking it is two heads and one cell. A new column needs its cell in the
  // same place.
  RankView view{
      .nameTitle = "teamBattle_1032",
      .columns = {{"teamBattle_1033", 96}, {"teamBattle_1038", 90}, {"teamBattle_1034", 110}},
      .lines = rankLines(list.held(), corpsLine),
      .rowHeight = 72,
      .none = "teamBattle_1083"};
  // Asks with the same call as the first page. Without more entries `more` stays unset.
  if (list.hasMore()) view.more = [war] { corpsWar(war).reqCorpsRank(); };
  return view;
}

RankView memberRanking(CorpsWarKind war) {
  const auto& list = corpsWar(war).getScoreRankInfo();
  RankView view{.nameTitle = "teamBattle_1037",
                .columns = {{"teamBattle_1038", 110}, {"teamBattle_1039", 130}},
                .lines = rankLines(list.held(), memberLine),
                .none = "teamBattle_1083"};
  if (list.hasMore()) view.more = [war] { corpsWar(war).reqMemberRank(); };
  return view;
}

std::vector<Tab> rankingTabs(CorpsWarKind war) {
  const auto ranking = [war](const char* label, auto view, void (CorpsWarModel::*ask)()) {
    // The request takes no page number and also serves to fetch further entries. The held entries
    // are therefore cleared before it is sent, so that choosing the tab starts the ranking from
    // the top.
    const auto askFirstPage = [=] {
      corpsWar(war).cleanRankListInfo();
      (corpsWar(war).*ask)();
      the<Answers>().forgetAskedNow();
    };
    return Tab{.label = label, .page = rankPage([=] { return view(war); }), .chosen = askFirstPage};
  };
  std::vector<Tab> tabs{ranking("teamBattle_1068", corpsRanking, &CorpsWarModel::reqCorpsRank)};
  // The contest war has no ranking of single members, so its page has one list.
  if (war != ContestWar)
    tabs.push_back(ranking("teamBattle_1069", memberRanking, &CorpsWarModel::reqMemberRank));
  return tabs;
}

template <class Mod>
NodeRef rewardButton(CorpsWarKind war, const char* key, WarRewards table) {
  // A war that has no bands in this table gets no button, which spares the player an empty window.
  if (warRewardBands(war, table).empty()) return nullptr;
  return look::button(getLang(key), [war] { open(Mod{war}); },
                      {.kind = look::ButtonKind::Blue, .height = 52, .width = 196, .textSize = 19});
}

// WarListsPage calls this at each refresh, so the prize row changes once the claim is answered.
NodeRef ranksFooter(CorpsWarKind war) {
  return column(
      {.across = Align::Fill},
      {column({.padding = {14, 4}, .across = Align::Fill},
              {warPrizeRow(war), note(getLang("teamBattle_out_hint"))}),
       look::bottomBar({rewardButton<TeamRewardMod>(war, "teamBattle_1035", WarRewards::Corps),
                        rewardButton<LeaderRewardMod>(war, "teamBattle_1102", WarRewards::Leader),
                        rewardButton<MyRewardMod>(war, "teamBattle_1036", WarRewards::Member)})});
}

// `footers` has a text key for each war.
template <class Mod>
auto rewardWindow(const char* title, WarRewards table, std::array<const char*, 3> footers) {
  const auto content = [=](const Mod& mod) {
    const auto war = corpsWar(mod.war).kind;
    Nodes rows;
    for (const auto& [ranks, reward, name] : warRewardBands(war, table)) {
      // A band's own name goes before its ranks. Otherwise an open band is worded by bandText,
      // ranks 4 to 4 name just the 4, and 4 to 10 name both ends.
      const auto heading = !name.empty()      ? getLang(name)
                           : ranks.isOpen()   ? bandText(ranks)
                           : ranks.isSingle() ? getLang("teamBattle_1050", ranks.first)
                                              : getLang("teamBattle_1051", ranks.first, ranks.last);
      rows.push_back(bandRow({.band = ranks, .rewards = reward, .title = heading, .names = true}));
    }
    // The note stands outside the scrolled part and stays in view under a long list. Kinds are
    // counted from 1 and the array from 0, so kind 3 reads footers[2]; a kind outside 1 to 3 has
    // no entry here.
    return sheet({scrollBeyond(660, column({.gap = 8, .across = Align::Fill}, std::move(rows))),
                  note(getLang(footers[war - 1]))});
  };
  return sheetWindow<Mod>({.title = title, .content = content});
}

// The Mod type is what links a window to its button: rewardButton opens the same type with the war
// in it. Each footer list follows the order of the war kinds.
const auto corpsRewards =
    rewardWindow<TeamRewardMod>("teamBattle_1040", WarRewards::Corps,
                                {"teamBattle_1052", "teamBattle_by_mail", "kf_battle_claim_here"});
const auto memberRewards = rewardWindow<MyRewardMod>(
    "teamBattle_1041", WarRewards::Member,
    {"teamBattle_by_mail", "kf_battle_claim_here", "kf_battle_claim_here"});
const auto leaderRewards =
    rewardWindow<LeaderRewardMod>("teamBattle_1102", WarRewards::Leader,
                                  {"teamBattle_1103", "kf_battle_gifts", "kf_battle_gifts"});

}  // namespace

Tab warRanksTab(CorpsWarKind war) {
  return {.label = "rank_title",
          .page =
              [war] {
                // The lists and the footer capture the war kind, not the model, and look the model
                // up whenever they need it.
                return std::make_unique<WarListsPage>(war, rankingTabs(war),
                                                      [war] { return ranksFooter(war); });
              },
          .badge = [war] { return int(corpsWar(war).hasReward()); }};
}

}  // namespace kite
