/*
 * Shows three tabs about the race: the members' steps, the rewards by order of arrival, and the
 * daily targets. The pages are free functions that read the managers and the tables whenever they
 * are built, and keep no state of their own. The window asks the server for the data when it loads
 * and again at midnight, and the answers trigger a refresh. A claim goes the same way: the button
 * sends a request, and its answer redraws the page.
 */
#include "kite/event/arena/board.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/arena/chess_manager.h"
#include "kite/manager/service/rank_manager.h"
#include "kite/message/role/role.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "kite/rule/arena/board.h"
#include "kite/rule/bands.h"
#include "look/festive/banner.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

ChessManager& chess() { return the<ChessManager>(); }

// Both kinds of reward on these tabs are claimed here. The dots are requested afterwards, so that
// they reflect the claim.
void claim(BoardRewardType type, std::int32_t targetId) {
  chess().reqBfRewardReq(type, targetId);
  chess().reqBigRicherRedDotReq(DotsOnRankTabs);
}

NodeRef underBanner(const char* recipe, const char* titleKey, const char* textKey,
                    NodeRef content) {
  using namespace look::festive;
  return column({.across = Align::Fill},
                {banner(recipeOf(recipe, 19), {640, 176}, {getLang(titleKey), getLang(textKey)}),
                 std::move(content)});
}

// A value1 of 1 marks the player's own row; ownSteps finds him by the same mark.
RankView stepRanking() {
  const auto toLine = [](const RankData& row) {
    return RankLine{.rank = row.rank,
                    .name = row.name,
                    .playerId = row.id,
                    .cells = {grouped(row.value)},
                    .isOwn = row.value1 == 1};
  };
  return {.nameTitle = "common_name",
          .columns = {{"chess_0032"}},
          .lines = rankLines(chess().getMyRankListData(), toLine)};
}

NodeRef ownSteps() {
  const auto& rows = chess().getMyRankListData();
  const auto own = std::ranges::find(rows, 1, &RankData::value1);
  // A player who is not in the list gets a text in place of the rank and 0 steps. The iterator may
  // be read just when this is true.
  const bool isListed = own != rows.end();
  const auto place = isListed ? std::to_string(own->rank) : getLang("chess_0033");
  return row({.padding = {24, 14}},
             {make<Label>(getLang("chess_0031", place), look::bodyText(21, COLOR_5)), space(),
              make<Label>(getLang("chess_0030", isListed ? own->value : 0), look::bodyText(21))});
}

NodeRef finishBands() {
  // This is a copy, so the filtering and sorting below leave the manager's ranking as it is.
  auto arrived = the<RankManager>().getRankInfoByType(RankType::Race);
  // The race ranking also holds members still on their way; just those standing on the finish
  // count as arrived.
  std::erase_if(arrived, [](auto& row) { return row.value != finishGrid(); });
  std::ranges::sort(arrived, {}, &RankData::rank);
  Nodes bands;
  for (const auto& row : config<DaFuWengRewardCfg>()) {
    // One band is added per row, so the size so far is the index of this row. With two arrivals,
    // bands 0 and 1 name them, band 2 says that its place is open, and later bands name nobody.
    const auto place = bands.size();
    const auto holder = place >= 3               ? ""
                        : place < arrived.size() ? getLang("chess_0016", arrived[place].name)
                                                 : getLang("chess_0015");
    bands.push_back(bandRow({.band = row.mingci,
                             .rewards = editionOf(row.jiangli, ChessManager::getDangCi()),
                             .holder = holder,
                             .ownRank = chess().getCurrentRank()}));
  }
  return underBanner("gold peaks chest", "chess_race_banner", "chess_race_hint",
                     section(std::move(bands)));
}

NodeRef raceBar() {
  const auto& race = the<RankManager>().getRace();
  // The clamp keeps the rest between 0 and the whole road: a negative distance counts as the
  // start, and one beyond the finish leaves 0, which also drops the hint below.
  const auto left = finishGrid() - std::clamp<std::int64_t>(race.distance, 0, finishGrid());
  auto words = column(
      {.gap = 4, .across = Align::Start},
      {make<Label>(getLang("chess_0009", chess().getCurrentRank()), look::bodyText(21, COLOR_5)),
       make<Label>(getLang("chess_0010", left), look::bodyText()),
       left > 0 ? make<Label>(getLang("chess_0011"), look::quietText(16)) : nullptr});
  auto button = wideButton(
      race.rewardStatus == int(Claim::Done) ? "common_10002" : "common_10014",
      [] { claim(FinishReward, 0); }, look::ButtonKind::Green, 170);
  button->setGray(race.rewardStatus != int(Claim::Ready));
  return look::bottomBar({grow(words), button});
}

NodeRef targetRow(const DaFuWengMuBiaoCfg& targets, std::size_t at) {
  // Targets are numbered from 1, the lists from 0: the third entry has id 3.
  const auto id = std::int32_t(at) + 1;
  const auto* known = chess().getDailyTarget(id);
  // A target the server has not reported yet is shown with the default progress.
  const auto progress = known ? *known : BigRicherDailyInfo();
  const auto goal = targets.condition[at];
  // Reaching the goal is enough for the other colour: with a goal of 5, 5 gets COLOR_2 and 4 gets
  // COLOR_6.
  const auto count = colored(getLang("activity_1684", progress.value, goal),
                             progress.value >= goal ? COLOR_2 : COLOR_6);
  // A status outside the known range is moved to its nearest end before the cast, so the button
  // gets a value of Claim that exists.
  const auto status = Claim(std::clamp(progress.status, 0, int(Claim::Done)));
  // The id is captured by value, because the button outlives this call.
  auto button = claimButton(status, [id] { claim(DailyTargetReward, id); },
                            {.claim = getLang("team_getBtn")});
  button->setName("target" + std::to_string(id));
  auto middle = column(
      {.gap = 8, .padding = {8, 14}, .across = Align::Start},
      {richText(getLang(editionOf(targets.word, id), goal) + "  " + count, look::bodyText(21)),
       rewards(editionOf(targets.reward, id))});
  using look::picture::RowKind;
  // A row whose reward is ready stands out from the others.
  return look::listRow({grow(middle), button},
                       status == Claim::Ready ? RowKind::New : RowKind::Normal, 0);
}

NodeRef dailyTargets() {
  Nodes rows;
  // Without a row for this level the page consists of the banner and an empty section. The loop
  // keeps the index within condition, as targetRow requires.
  if (const auto* targets = config<DaFuWengMuBiaoCfg>().find(ChessManager::getDangCi()))
    for (std::size_t at = 0; at < targets->condition.size(); ++at)
      rows.push_back(targetRow(*targets, at));
  return underBanner("jade rays rolling-dices", "activity_1674", "chess_targets_hint",
                     section(std::move(rows)));
}

// The steps of the members, the rewards of the race, and the daily targets.
class ChessRankModule final : public TabUIModule {
 public:
  ChessRankModule() { setTitle(getLang("chess_0002")); }

 private:
  std::vector<Tab> getTabs() override {
    // The functions themselves are passed, not finished nodes, so a page can be built anew from
    // current data.
    return {{"chess_0029", rankPage(stepRanking, ownSteps)},
            {"chess_0002", scrollPage(finishBands, raceBar)},
            {"activity_1674", scrollPage(dailyTargets)}};
  }
  // Whoever opens the window chooses the tab through the index.
  int firstTab() const override { return loadData<ChessRankMod>().index; }
  // Static, so that the midnight handler can call it without holding the window.
  static void askServer() {
    the<RankManager>().reqRankInfo(RankType::Race);
    chess().reqBigRicherDailyReq();
    chess().reqBigRicherRedDotReq(DotsOnRankTabs);
    chess().reqCorpsBigRicherStepRankReq();
  }
  void doLoad() override {
    TabUIModule::doLoad();
    askServer();
  }
  void doUnLoad(Reopen reopen) override {
    // Back on the board the dots of the rank button matter again, no longer those of the tabs.
    chess().reqBigRicherRedDotReq(DotsOnRankButton);
    TabUIModule::doUnLoad(reopen);
  }
  void registerAll() override {
    // Three of these answer requests from askServer; BfRewardRsp follows a claim.
    refreshOn<RankInfoRsp, BfRewardRsp, BigRicherDailyRsp, CorpsBigRicherStepRankRsp>();
    on<TimeTriggerNotify>([](auto& trigger) {
      if (trigger.hours == 0) askServer();  // a new race has begun
    });
  }
};
const ModuleRow<ChessRankModule, ChessRankMod> table;

}  // namespace
}  // namespace kite
