/*
 * Supplies the tips on gaining power, the corps ranking by level, and the items and stage names of
 * the campaign race. One function builds the tips from a table, both for a window and for a page
 * part. The corps ranking takes several steps: its window first draws an empty board, asks for the
 * list on load, and draws again when the answer arrives.
 */
#include "kite/event/activity/rank.h"
#include "kite/game/answers.h"
#include "kite/game/game.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/manager/service/task_jump.h"
#include "kite/message/activity/services.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/module/dialog_module.h"
#include "kite/module/rank_board.h"
#include "kite/rule/corps/corps.h"

// What the races for power, corps levels and corps stages show beyond their descriptors.
namespace kite::activity {
namespace {

using namespace engine;

NodeRef powerTips() {
  Nodes rows;
  for (Cell tip : activityTable("Act_12003JumpCfg").entries()) {
    const auto go = [type = tip["go_type"].id(), model = tip["model"].text()] {
      const auto target = model;  // this button goes with its window
      const auto how = type;
      // Closing the window can destroy the button and this closure with its captures, so from here
      // on only the local copies may be read.
      closeModule<WildRageAlertMod>();
      gotoHandler(how, target);
    };
    auto button =
        look::button(getLang("bag_btn_goto"), go, {.kind = look::ButtonKind::Blue, .width = 100});
    button->setName("powerTip" + std::to_string(tip.key()));
    rows.push_back(
        look::listRow({brassIcon(tip["icon"].text(), 52),
                       grow(richText(getLang(tip["desc"].text()), look::bodyText(18))), button}));
  }
  return below(std::move(rows));
}

class WildRageAlert final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("activity_1137"));
    return scrollBeyond(680, sheet({powerTips()}));
  }
};

class TeamRankAlert final : public DialogModule {
  void registerAll() override {
    on<ActCorpLvRankRsp>(ifAskedHere([this](auto& answer) { show(answer.rankList); }));
  }

  NodeRef initUI() override {
    setTitle(getLang("activity_1023"));
    _board = make<RankBoard>();
    // Before the answer there are no rows. withFreePlaces leaves an empty list empty, so the board
    // gets no lines and has the text in `none` for that case.
    show({});
    return column({.padding = {0, 8}, .across = Align::Fill, .height = 680}, {grow(_board)});
  }

  void doLoad() override {
    DialogModule::doLoad();
    request(ActCorpLvRankReq{});
  }

  void show(std::vector<RankData> corps) {
    constexpr std::size_t listed = 10;
    // The minimum matters because resize also lengthens: 14 corps become 10, but 3 must stay 3 and
    // not be padded with default rows.
    corps.resize(std::min(corps.size(), listed));
    const auto lineOf = [](const RankData& row) {
      // Id 0 marks a place that nobody holds. It still needs two cells, one for each column.
      if (row.id == 0) return RankLine{row.rank, getLang("common_10068"), 0, {"--", "--"}};
      auto members = std::to_string(row.value);
      // Here value is the number of members. With 28 members and a limit of 30 the cell reads
      // "28/30"; a limit of 0 leaves just "28".
      if (const auto limit = memberLimit(row.level)) members += "/" + std::to_string(limit);
      return RankLine{
          .rank = row.rank, .name = row.name, .cells = {members, std::to_string(row.level)}};
    };
    // The columns stand in the order of the cells made above, members and then level, so change
    // both together.
    _board->show({.nameTitle = "rank_team_name",
                  .columns = {{"team_1005", 120}, {"common_lv", 90}},
                  .lines = rankLines(withFreePlaces(std::move(corps)), lineOf),
                  .none = "cityBattle_1070"});
  }

  Ref<RankBoard> _board;
};

const ModuleRow<WildRageAlert, WildRageAlertMod> tipsRow{{.onLayer = ALERT_LAYER}};
const ModuleRow<TeamRankAlert, TeamRankAlertMod> levelsRow{{.onLayer = ALERT_LAYER}};

NodeRef headedTips(const Context&) {
  return below({look::sectionHead(getLang("activity_1070")), powerTips()});
}

const ViewRow corpsPowerRace(12017, {.parts = {{"tips", headedTips}}});

NodeRef raceItems(const Context& context) {
  Nodes rows{look::sectionHead(getLang("activity_race_items"))};
  for (Cell row : context.state.rows())
    if (const auto item = row["item"].id()) rows.push_back(infoRow(itemRow({item})));
  // Table rows whose item is 0 have been passed over; the heading stays even if no item is left.
  return below(std::move(rows));
}

// The goals count stages, and are named by chapter and stage.
NodeRef stageGoal(const Context& context, const Goal& goal) {
  constexpr std::int64_t stagesInChapter = 5;
  Goal named = goal;
  // Stages count from 1, so one is taken off before dividing and put back after. A need of 10
  // gives 9 / 5 + 1 = 2 and 9 % 5 + 1 = 5, chapter 2 stage 5; a need of 11 gives chapter 3 stage
  // 1.
  named.title = getLang(goal.title, (goal.need - 1) / stagesInChapter + 1,
                        (goal.need - 1) % stagesInChapter + 1);
  return goalRow(context, named);
}

// With stageGoal as its goalRow, this race gets goal titles filled with chapter and stage.
const ViewRow corpsCampaignRace(12014, {.parts = {{"drops", raceItems}}, .goalRow = stageGoal});

}  // namespace
}  // namespace kite::activity
