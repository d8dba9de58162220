/*
 * Shows rankings and lists of rank rewards in separate windows. The ranking windows share a base
 * that asks the manager for a ranking, keeps the latest answer, and rebuilds head and board from
 * it and from the activity's present state. Derived windows only say which ranking is meant, how
 * its scores are worded and whether there is a button. The rewards window asks for nothing and
 * draws what it was opened with.
 */
#include "kite/event/activity/activity.h"
#include "kite/event/activity/rank.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/base_window.h"
#include "kite/module/dialog_module.h"
#include "kite/module/rank_board.h"
#include "kite/rule/activity/rank/gathering.h"

// Rankings and rank rewards in windows of their own.
namespace kite::activity {
namespace {

using namespace engine;

// What a ranking calls its scores.
struct ScoreWords {
  // These are language keys, and windows fill them by position, so their order matters. A window
  // that returns {} gets the defaults.
  std::string scoreTitle = "activity_1094";
  // If ownScore is empty, the head has no line for the player's score; if shortScore is empty, the
  // board gets an empty text.
  std::string ownScore = "activity_1057", shortScore = "activity_1078";  // filled with the player's
  std::string hint = "activity_1058";  // filled with the least score that is ranked
};

// Asks for one ranking whenever it opens, and draws only the answers of its own activity.
class RankingWindow : public BaseWindow {
 protected:
  // Read from the load data at each call, so title, state, rules and request all follow what the
  // window was last opened with.
  virtual ActTopRankReq asked() const = 0;
  virtual std::string title() const { return getLang("rank_title"); }
  virtual ScoreWords words() const = 0;
  virtual NodeRef action() const { return nullptr; }
  ActivityState state() const { return the<ActivityManager>().stateOf(asked().id); }

  // The gathering race has a ranking for each resource, so its rules depend on the index too.
  // Other activities bring their own, and one that is not found or has no ranking gets default
  // rules with claimKey 0.
  Ranks ranks() const {
    if (asked().id == gatheringRace) return gatheringRanks(asked().index);
    const auto* activity = findActivity(asked().id);
    return activity && activity->ranks() ? *activity->ranks() : Ranks{.claimKey = 0};
  }

 private:
  void registerAll() override {
    on<ActTopRankRsp>([this](auto& answer) {
      if (answer.id != asked().id) return;
      _ranking = answer;
      refresh();
    });
    // The end of play calls for a new ranking, whereas the end of the activity just redraws the
    // one at hand.
    on<EventName::ACTIVITY_PLAY_OVER>([this](auto& over) {
      if (over.id == asked().id) ask();
    });
    refreshOn<ActRewardDrawRsp, ActInfoRsp, EventName::ACTIVITY_ENDED>();
  }

  NodeRef initUI() override { return grow(column({.across = Align::Fill}, {_head, grow(_board)})); }

  void doLoad() override {
    // Cleared before the base loads, so that a window opened for another ranking does not start
    // with the rows of the last one.
    _ranking = {};
    setTitle(title());
    BaseWindow::doLoad();
    if (the<ActivityManager>().isRunning(asked().id)) ask();
    the<Answers>().forgetAskedNow();
  }

  void ask() const { the<ActivityManager>().reqActTopRankReq(asked().id, asked().index); }

  void doRefresh() override {
    const Ranks rules = ranks();
    const ScoreWords says = words();
    const RankData& self = _ranking.selfRank;
    const auto lineOf = [isOfCorps = rules.isOfCorps, ownId = self.id](const RankData& row) {
      RankLine line = rankLineOf(row, isOfCorps, ownId);
      // The cells follow the columns given to the board below: level, power from value, and the
      // score from value1.
      line.cells = {std::to_string(row.level), amountText(row.value), amountText(row.value1)};
      // A row without an id gets dashes, as many as there are columns. The own row passes through
      // here too, so it shows dashes while selfRank has no id.
      if (row.id == 0) line.cells.assign(line.cells.size(), "--");
      return line;
    };
    const auto least = state().common().wuziban;
    const auto score = amountText(self.value1);
    const bool isFinal = getServerTime() >= double(state().icon.time2);
    // The least score comes first, even after time2. With a least score of 500 and a hint, the
    // hint is shown; with 0 or no hint, the text depends on whether time2 has passed.
    const bool tellsLeast = least > 0 && !says.hint.empty();
    _head->removeChildren();
    _head->add(grow(
        column({.gap = 4, .across = Align::Start},
               {says.ownScore.empty()
                    ? nullptr
                    : richText(getLang(says.ownScore, colored(score, COLOR_5)), look::bodyText(20)),
                richText(getLang(tellsLeast ? says.hint
                                 : isFinal  ? "activity_rank_final"
                                            : "activity_claim_later",
                                 amountText(least)))})));
    _head->add(look::helpButton([this] { showRules(state()); }));
    RankLine own = lineOf(self);
    // For a corps with a level, that level goes in front, as in "Level 5. 120 more to reach rank
    // 4". If there is nothing to say about the next rank, the level stands alone.
    own.below = nextRankText(state(), rules, _ranking);
    if (rules.isOfCorps && self.level > 0) {
      const auto level = getLang("team_corps_level", self.level);
      own.below = own.below.empty() ? level : level + ". " + own.below;
    }
    // withFreePlaces takes its list by value, so the free places are added to a copy and the
    // stored answer does not grow with each refresh.
    _board->show({.nameTitle = nameTitle(rules),
                  .columns = {{"common_lv", 70}, {"activity_power", 120}, {says.scoreTitle, 120}},
                  .lines = rankLines(withFreePlaces(_ranking.rankList), lineOf),
                  .own = std::move(own),
                  .ownRank = rules.isOfCorps ? "rank_my_team" : "rank_my_rank",
                  .ownScore = says.shortScore.empty() ? "" : getLang(says.shortScore, score),
                  .cap = rules.cap,
                  .action = action(),
                  .none = "cityBattle_1070"});
  }

  // The last answer that matched, or empty from load until one arrives.
  ActTopRankRsp _ranking;
  // Head and board exist from construction on. A refresh empties and refills the head, but only
  // hands the board new content.
  const BoxRef _head = row({.gap = 10, .padding = {20, 8}}, {});
  const Ref<RankBoard> _board = make<RankBoard>();
};

// Serves any activity by the id it is opened with. Only for the gathering race does the index name
// a resource, which then appears in the title.
class DailyDrawRankModule final : public RankingWindow {
  ActTopRankReq asked() const override {
    return {loadData<DailyDrawRankMod>().actId, loadData<DailyDrawRankMod>().index};
  }

  std::string title() const override {
    if (asked().id != gatheringRace) return getLang("activity_1288");
    return getLang("activity_resource_ranking", getLang(resourceName(asked().index)));
  }

  ScoreWords words() const override {
    if (asked().id != gatheringRace) return {};
    // The empty hint means that the least score is never told for this race, whatever the state
    // holds.
    return {"activity_1107", "activity_1108", "activity_1479", ""};
  }

  NodeRef action() const override { return rankClaimButton(state(), ranks()); }
};

// The index it is opened with is the activity's id, not a ranking within one. Its head leaves out
// the own score and the hint, and the column title comes from the ranking's rules.
class ActivityCopyRankModule final : public RankingWindow {
  ActTopRankReq asked() const override { return {loadData<ActivityCopyRankMod>().index}; }
  ScoreWords words() const override { return {ranks().scoreTitle, "", "", ""}; }
};

// The titles are shown as they come, without a language lookup, so whoever opens the window must
// pass finished text.
class CommonRankRewardModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("rank_1"));
    Nodes rows;
    for (const auto& [title, reward] : loadData<CommonRankRewardMod>().rewardArr) {
      rows.push_back(look::sectionHead(title));
      rows.push_back(row({rewards(reward)}));
    }
    return scrollBeyond(640, sheet(std::move(rows)));
  }
};

const ModuleRow<DailyDrawRankModule, DailyDrawRankMod> pointsRow{{}};
const ModuleRow<ActivityCopyRankModule, ActivityCopyRankMod> corpsRow{{}};
const ModuleRow<CommonRankRewardModule, CommonRankRewardMod> rewardsRow{{.onLayer = ALERT_LAYER}};

}  // namespace
}  // namespace kite::activity
