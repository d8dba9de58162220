/*
 * Shows the ranking of an activity in two forms: a page with a board of ranked rows, and a list of
 * reward bands headed by the player's own standing. Both read the ranking through rankingOf and
 * take from a Ranks object where rank, score and reward state are found and which texts apply. The
 * page turns ranked rows into board lines with rankLineOf; the list makes a row for each band and
 * names the holders of the first three places. Both use nextRankText and rankClaimButton. The page
 * keeps the Ranks object by reference, so that object must outlive it.
 */
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/rank_board.h"
#include "kite/rule/activity/rank/races.h"
#include "kite/rule/bands.h"

namespace kite::activity {
namespace {

using namespace engine;

// Returns a copy, and an empty response when the manager has no ranking for this activity, so
// callers read its fields without a null check.
ActTopRankRsp rankingOf(const ActivityState& state) {
  const auto* ranking = the<ActivityManager>().getActRankInfo(state.id());
  return ranking ? *ranking : ActTopRankRsp();
}

// Three sources are tried in a fixed order: the player's entry in the detail, then the parameter
// numbered by `rankIn`, then the ranking itself. A result of 0 means unranked; a negative
// parameter is raised to 0, which keeps it out of the text and band lookups as a rank.
std::int64_t ownRank(const ActivityState& state, const Ranks& ranks) {
  const auto& told = state.detail.playerInfo;
  if (ranks.isToldInDetail) return told.empty() ? 0 : told.front().maoziId;
  return ranks.rankIn != 0 ? std::max<std::int64_t>(state.param(ranks.rankIn), 0)
                           : rankingOf(state).selfRank.rank;
}

// Who holds the rank: in some races of corps, `name` is the chief of the corps.
const std::string& nameOf(const RankData& row, const Ranks& ranks) {
  return ranks.namesChiefs ? row.value2 : row.name;
}

// Only a player who is ranked can stand below the cap.
int capFor(std::int64_t rank, const Ranks& ranks) { return rank > 0 ? ranks.cap : 0; }

// A band of one rank and a band of several have separate text keys. With no key for its case, the
// band falls back to the plain bandText. The text gets both ends of the band, which are equal for
// a single rank.
std::string titleOf(const Ranks& ranks, RankBand band) {
  const auto& key = band.isSingle() ? ranks.oneRank : ranks.someRanks;
  return key.empty() ? bandText(band) : getLang(key, band.first, band.last);
}

std::string ownScoreText(const Ranks& ranks, std::int64_t score) {
  // A default-built Ranks tells whether the text key was left as it was. Only then does a ranking
  // of corps switch to the corps text; a key set on purpose is kept.
  const bool isUsual = ranks.ownScore == Ranks().ownScore;
  return getLang(ranks.isOfCorps && isUsual ? "activity_corps_score" : ranks.ownScore,
                 amountText(score));
}

// Gives null when the activity sets no least score or the ranking has no hint text; the callers
// place the result among their nodes as it is.
NodeRef hintOf(const ActivityState& state, const Ranks& ranks) {
  const auto least = state.common().wuziban;
  if (least <= 0 || ranks.hint.empty()) return nullptr;
  return row({.padding = {0, 10}},
             {richText(getLang(ranks.hint, colored(amountText(least), COLOR_5, COLOR_7)))});
}

// Lists what each rank wins, for activities that have no tab for it.
NodeRef previewButton(const ActivityState& state, const Ranks& ranks) {
  if (ranks.preview.empty()) return nullptr;
  // The bands are worked out at the tap, not when the button is built. The callback holds both
  // arguments by reference, so they must live as long as the button does.
  const auto show = [&state, &ranks] {
    std::vector<RewardSection> sections;
    for (const Band& band : bandsOf(state, ranks))
      sections.push_back({titleOf(ranks, band.ranks), band.reward});
    rewardSheet(getLang(ranks.preview), std::move(sections));
  };
  auto button = look::button(getLang("activity_1918"), show,
                             {.kind = look::ButtonKind::Blue, .height = 40, .width = 140});
  button->setName("rankRewards");
  return button;
}

// Explains how the score is counted, where that takes more words than the hint has.
NodeRef countingHelp(const ActivityState& state) {
  const auto tips = ofGrade(state.common().dangCiTips, state.grade());
  if (tips.empty()) return nullptr;
  // Copies the text key, because the callback runs after this function has returned.
  const auto explain = [tips] {
    the<AlertManager>().showPureTextTipsAlert({"ActRankPanel:onClickTips", getLang(tips)});
  };
  auto help = look::helpButton(explain);
  help->setName("countingRules");
  return help;
}

// What is ranked, and buttons that tell more.
NodeRef rankingHead(const ActivityState& state, const Ranks& ranks) {
  auto preview = previewButton(state, ranks), help = countingHelp(state);
  // Without buttons the hint stands alone, and the result is null if there is no hint either.
  if (!preview && !help) return hintOf(state, ranks);
  return row({.gap = 10, .padding = {20, 4}}, {grow(row({hintOf(state, ranks)})), preview, help});
}

class RankingPage final : public ActivityPage {
 public:
  // Stores a reference to `ranks`, not a copy, so a temporary must not be passed here.
  RankingPage(const Context& context, const Ranks& ranks) : ActivityPage(context), _ranks(ranks) {}

 private:
  NodeRef initUI() override {
    return grow(
        column({.across = Align::Fill}, {rankingHead(state(), _ranks), grow(_board), _foot}));
  }

  // Refills the board and the foot that initUI placed, rather than building new ones. The ranking
  // is fetched once at the start, so the rows, the own line and the text about the next rank all
  // agree with each other.
  void doRefresh() override {
    showLinks(*_foot, context(), _ranks.tab);
    const auto ranking = rankingOf(state());
    const auto& self = ranking.selfRank;
    // The score in the ranking comes first; a 0 there counts as not given, and the activity's own
    // parameter is shown instead.
    const auto score = self.value1 != 0 ? self.value1 : state().param(_ranks.scoreIn);
    const bool hasRewards = _ranks.places > 0;
    // Builds one line of the board. Rows with an id of 0 are the free places added by
    // withFreePlaces, and they show "--" in place of figures.
    const auto lineOf = [this, hasRewards, ownId = self.id](const RankData& row) {
      RankLine line = rankLineOf(row, _ranks.isOfCorps, ownId);
      const bool isFree = row.id == 0;
      // Here the chief becomes the main name and the name of the corps moves to the line below. A
      // free place keeps the text that rankLineOf gave it.
      if (_ranks.namesChiefs && !isFree) {
        line.name = nameOf(row, _ranks);
        line.below = getLang("team_1084", row.name);
      }
      const auto strength =
          _ranks.showsLevels ? std::to_string(row.level) : formatNumber(double(row.value));
      // The order of the cells must match the columns passed to show: strength or level and then
      // score without rewards, or the score alone with them. The rewards come through `last`,
      // built by a callback from the row's rank.
      if (!hasRewards) line.cells = {isFree ? "--" : strength};
      line.cells.push_back(isFree ? "--" : amountText(row.value1));
      if (hasRewards) line.last = [this, rank = row.rank] { return rewardOf(rank); };
      return line;
    };
    const RankColumn scores{_ranks.scoreTitle, !hasRewards ? 120.f : isNarrow() ? 72.f : 90.f};
    _board->show({.nameTitle = nameTitle(_ranks),
                  .columns = hasRewards
                                 ? std::vector{scores, {"common_10015", isNarrow() ? 132.f : 156.f}}
                                 : std::vector{_ranks.showsLevels ? RankColumn{"common_lv", 80}
                                                                  : RankColumn{"team_1006", 100},
                                               scores},
                  .lines = rankLines(withFreePlaces(ranking.rankList, _ranks.places), lineOf),
                  .own = RankLine{.rank = self.rank,
                                  .name = nameOf(self, _ranks),
                                  .below = nextRankText(state(), _ranks, ranking)},
                  .ownRank = _ranks.isOfCorps ? "rank_my_team" : "rank_my_rank",
                  .ownScore = ownScoreText(_ranks, score),
                  .cap = capFor(self.rank, _ranks),
                  .action = rankClaimButton(state(), _ranks),
                  .rowHeight = hasRewards || _ranks.namesChiefs ? 72.f : 58.f,
                  .width = context().width,
                  .none = "cityBattle_1070"});
  }

  // A rank outside all bands gives an empty list of rewards rather than a failure.
  NodeRef rewardOf(std::int32_t rank) const {
    const auto bands = bandsOf(state(), _ranks);
    const auto* band = bandOf(bands, rank, &Band::ranks);
    return rewards(band ? band->reward : std::vector<ItemCount>(),
                   {.side = isNarrow() ? 40.f : 48.f, .gap = 4});
  }
  bool isNarrow() const { return context().width < 600; }  // a menu stands beside the page

  const Ranks& _ranks;
  const Ref<RankBoard> _board = make<RankBoard>();
  const BoxRef _foot = column({.across = Align::Fill}, {});
};

// The line of members appears only if both numbers are there: seats of 12 and 30 read "12/30",
// while a shorter list leaves the line out.
NodeRef holderScore(const Ranks& ranks, const ActDetailRow& holder) {
  const auto& seats = holder.subStatus;  // of a corps: those taken, and all
  std::string members;
  if (seats.size() >= 2)
    members =
        getLang("rank_role_num") + " " + std::to_string(seats[0]) + "/" + std::to_string(seats[1]);
  return column({.gap = 2, .width = 130},
                {make<Label>(getLang(ranks.scoreTitle), look::quietText(16)),
                 make<Label>(amountText(holder.value), look::bodyText(22, COLOR_5)),
                 members.empty() ? nullptr : make<Label>(members, look::quietText(16))});
}

// Puts together the player's rank, score, claim button and way to the next rank. The score is left
// out when `scoreIn` is 0, and the button to the full ranking when the ranking names none, so
// `full` may stay null.
NodeRef standing(const ActivityState& state, const Ranks& ranks) {
  const auto own = ownRank(state, ranks);
  const auto rank = rankText(own, capFor(own, ranks));
  const auto next = nextRankText(state, ranks, rankingOf(state));
  auto texts = column(
      {.gap = 4, .across = Align::Start},
      {richText(getLang(ranks.isOfCorps ? "rank_my_team" : ranks.ownRank, colored(rank, COLOR_5)),
                look::bodyText(20)),
       ranks.scoreIn == 0 ? nullptr : richText(ownScoreText(ranks, state.param(ranks.scoreIn)))});
  Ref<look::Button> full;
  if (ranks.fullRanking) {
    // The general rankings go on when the race is over.
    const bool isFinal = getServerTime() >= double(state.icon.time2);
    full = wayButton(isFinal ? toOwnRanking(state.id()) : ranks.fullRanking);
  }
  if (full) blockAfterEnd(*full, state.id());
  return look::panel({.gap = 4, .padding = 12, .across = Align::Fill},
                     {row({.gap = 8}, {grow(texts), full, rankClaimButton(state, ranks)}),
                      next.empty() ? nullptr : richText(next)});
}

}  // namespace

std::string nameTitle(const Ranks& ranks) {
  if (!ranks.nameTitle.empty()) return ranks.nameTitle;
  return ranks.isOfCorps ? "rank_team_name" : "rank_role_name";
}

// Fills up to `places` rows with entries that have only a rank: 3 rows and 5 places add ranks 4
// and 5. The new rank comes from the row count, so the given rows must run from 1 without gaps.
// Zero places means 10, except that an empty list then stays empty. Surplus rows are kept.
std::vector<RankData> withFreePlaces(std::vector<RankData> rows, int places) {
  constexpr int usual = 10;
  if (places == 0 && !rows.empty()) places = usual;
  while (std::ssize(rows) < places) rows.push_back({.rank = int(rows.size()) + 1});
  return rows;
}

std::string nextRankText(const ActivityState& state, const Ranks& ranks,
                         const ActTopRankRsp& ranking) {
  const bool isFinal = getServerTime() >= double(state.icon.time2);
  // This check comes before the others, so a player without a corps is told to join one even when
  // the ranking has no hint or no data.
  if (ranks.isOfCorps && !isFinal && !the<RoleManager>().isInGroup())
    return getLang("activity_joins_corps");
  if (ranks.hint.empty() || ranking.id == 0 || isFinal) return {};
  const auto bands = bandsOf(state, ranks);
  // The last band is taken to reach furthest down, so the bands must be in rising order. Without
  // bands, the length of the list sets the limit.
  const auto lastRewarded = bands.empty() ? std::ssize(ranking.rankList) : bands.back().ranks.last;
  const auto [rank, missing] = nextRank(ranking, state.common().wuziban, lastRewarded);
  return rank > 0 ? getLang("activity_next_rank", amountText(missing), rank) : "";
}

// The player id is set only in rankings of persons. Rows of corps get a tap that requests the
// details of the corps instead, and free places get no tap. The check for 0 also keeps a free
// place from counting as one's own when `ownId` is 0.
RankLine rankLineOf(const RankData& row, bool isOfCorps, std::int64_t ownId) {
  RankLine line{.rank = row.rank,
                .name = row.id != 0 ? row.name : getLang("common_10068"),
                .playerId = isOfCorps ? 0 : row.id,
                .isOwn = row.id != 0 && row.id == ownId};
  if (isOfCorps && row.id != 0)
    line.tapped = [id = row.id] { the<TeamManager>().joining.reqCorpsDetailReq(id); };
  return line;
}

// Why there is nothing to claim. The reward of a corps isn't for all of its members.
static std::string unmetText(const ActivityState& state, const Ranks& ranks) {
  if (getServerTime() < double(state.icon.time2)) return "activity_claim_later";
  const auto bands = bandsOf(state, ranks);
  return bandOf(bands, ownRank(state, ranks), &Band::ranks) ? "activity_rank_no_share"
                                                            : "activity_rank_unpaid";
}

NodeRef rankClaimButton(const ActivityState& state, const Ranks& ranks) {
  if (ranks.claimKey == 0) return nullptr;
  // The state comes from a parameter if the ranking names one, else from rankRewardStatus. The
  // clamp keeps a number outside the known states from reaching Claim: a negative one becomes 0,
  // one above ActClaimed becomes ActClaimed.
  const auto told = ranks.stateIn != 0 ? std::int32_t(state.param(ranks.stateIn))
                                       : rankRewardStatus(state, ranks);
  auto status = std::clamp<std::int32_t>(told, 0, ActClaimed);
  const bool hasEnded = state.icon.status == 0;  // what still waited has come by mail
  if (hasEnded && status == ActClaimable) status = ActClaimed;
  const auto send = [id = state.id(), key = ranks.claimKey, type = ranks.claimType] {
    the<ActivityManager>().reqActRewardDrawReq(id, key, 0, type);
  };
  auto button = claimButton(Claim(status), send,
                            {.claim = getLang("common_10014"), .unmet = unmetText(state, ranks)});
  // Tested after the change above, so a reward turned into a claimed one isn't blocked as well.
  if (status != ActClaimed) blockAfterEnd(*button, state.id());
  button->setName("rankReward");
  return button;
}

NodeRef bandsNode(const Context& context, const Ranks& ranks) {
  const auto& state = context.state;
  const auto holders = rankingOf(state).rankList;
  Nodes rows{standing(state, ranks), hintOf(state, ranks)};
  for (std::int32_t number = 0; auto& [band, reward, chiefReward] : bandsOf(state, ranks)) {
    // Detail rows are numbered from 1 in the order of the bands. The number rises for every band,
    // also for those that show no holder, or later bands would get the wrong row.
    const auto* told = ranks.isToldInDetail ? state.findRankRow(++number) : nullptr;
    BandRow row{.band = band, .rewards = std::move(reward), .ownRank = ownRank(state, ranks)};
    row.title = titleOf(ranks, band);
    row.chiefRewards = std::move(chiefReward);
    // Only single ranks from 1 to 3 name a holder; a band such as 2 to 3 doesn't.
    if (band.isSingle() && band.first <= 3) {
      const auto holder = std::ranges::find(holders, band.first, &RankData::rank);
      const bool isListed = holder != holders.end();
      // The detail row has priority, then the ranking, then a text for nobody.
      row.holder = told ? told->value1 : isListed ? nameOf(*holder, ranks) : getLang("chess_0015");
      // The detail may name someone other than the ranking does, so the id is passed on only when
      // the shown name is the one listed with it.
      if (isListed && !ranks.isOfCorps && holder->name == row.holder) row.holderId = holder->id;
      if (told) row.right = holderScore(ranks, *told);
    }
    rows.push_back(bandRow(std::move(row)));
  }
  return column({.gap = 8, .across = Align::Fill}, std::move(rows));
}

std::unique_ptr<ActivityPage> rankingPage(const Context& context, const Ranks& ranks) {
  return std::make_unique<RankingPage>(context, ranks);
}

}  // namespace kite::activity
