/*
 * Builds pages that tell the effects of an activity and lead to the screen concerned. notice()
 * gives the common shape of poster, effects, rules and link, and carriersNotice puts one more line
 * into it. A few rows do more: partsOffer sells a single item, and marchGoals makes two goals
 * whose tiers come from the detail. For returning players, tellUsesLeft writes the remaining uses
 * into each note.
 */
#include "kite/rule/activity/ids.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/activity/task/goals.h"
#include "kite/rule/activity/task/ids.h"
#include "kite/rule/rates.h"

// Activities that change the rules of other features, and tell where.
namespace kite::activity {
namespace {

using namespace GameDef;

constexpr auto infoTab = "activity_tab_info";
// Must stand above returnBonuses: the objects of one file are initialized in the order they are
// written, and that row takes this one in at start-up.
const Way toTheMap{.scene = WORLD_SCENE};

// The chapter travels in `values` under the name `chapterId`, not as the way's index.
Way toChapter(std::int32_t chapterId) {
  return {.screen = "BattleMod", .label = "activity_1175", .values = {{"chapterId", chapterId}}};
}

// Returns an Activity rather than an ActivityRow, so that a caller such as carriersNotice can
// still change the parts before the row is made.
Activity notice(std::int32_t id, Notes effects, Way way) {
  return {.id = id,
          .period = Period::Whole,
          .parts = {OwnPart{infoTab, "poster"}, std::move(effects), OwnPart{infoTab, "rules"},
                    Link{.way = std::move(way)}}};
}

// With ActivityMod, the index of a way is the id of another activity.
const ActivityRow freeWelfare({
    .id = YYHD_FREE_FULI,
    .period = Period::None,
    .asksDetail = false,
    .parts = {OwnPart{infoTab, "poster"},
              Notes{.ways = {{.screen = "ActivityMod", .index = ACTIVITY_SIGNIN_ID},
                             {.screen = "ActivityMod", .index = YYHD_ONLINE_GIFT},
                             {.screen = "TaskMod", .index = 2},
                             {.screen = "TeamWelfareMod"}}}},
});

const ActivityRow warSupply(notice(
    YYHD_WAR_SUPPLY, {.figures = {"-xiaoguo_1", "xiaoguo_2"}},
    {.screen = "ChapterMod", .index = 2, .label = "activity_1175", .closes = "ActivityAllMod"}));
const ActivityRow officerSupply(notice(YYHD_OFFICER_SUPPLY, {.figures = {"junguancishu"}},
                                       toChapter(OFFICER_CHAPTER)));
const ActivityRow partsSupply(notice(YYHD_PARTS_SUPPLY, {.figures = {"peijiancishu"}},
                                     toChapter(PARTS_CHAPTER)));
const ActivityRow commanderUpgrade(notice(YYHD_COMMANDER_UPGRADE, {.figures = {"-tongshuai"}},
                                          {.screen = "CommanderMod", .label = "activity_1352"}));

Activity carriersNotice() {
  Activity carriers =
      notice(YYHD_ACT_12181_ID, {.figures = {"huandai_1%", "huandai_2%", "huandai_3%"}},
             {.screen = "ShipMod", .index = 1, .label = "ship_109", .values = {{"param1", 3}}});
  // Goes in right behind the poster, which notice() puts first, so the page reads poster, line,
  // effects, rules, link.
  carriers.parts.insert(carriers.parts.begin() + 1, TextLine{infoTab, "activity_1946"});
  return carriers;
}
const ActivityRow carrierUpgrade(carriersNotice());

const ActivityRow conversionSale({
    .id = YYHD_ACT_12209_ID,
    .period = Period::Whole,
    .parts = {OwnPart{infoTab, "poster"},
              Notes{.title = "title",
                    .text = "desc",
                    .icon = "icon",
                    .figures = {"-shuzhi1", "shuzhi2", "-shuzhi3", "-shuzhi4", "shuzhi5"}}},
});

// Parts are strengthened at less risk, and one item is on sale.
std::vector<Pack> partsOffer(const ActivityState& state) {
  // The price is rounded up, so a fraction costs a whole piece of gold. Row 1 of the detail tells
  // how many were bought, matching the pack's key.
  const auto full = state.cell("price").number();
  return {{.key = 1,
           .goods = {{state.cell("iconid").id(), 1}},
           .price = {{ITEM_GOLD, part(full, state.cell("saleoff").number(), Round::Up)}},
           .fullPrice = full,
           .limit = state.cell("purnum").number(),
           .bought = state.value(1),
           .number = 1}};
}

// With ignoresGrade, the cells that partsOffer reads come from the first row of the table,
// whatever the player's grade.
const ActivityRow partsEvolve({
    .id = YYHD_PARTS_EVOLVE_ID,
    .period = Period::Whole,
    .ignoresGrade = true,
    .parts = {OwnPart{infoTab, "poster"},
              Notes{.ways = {{.screen = "EquipMod", .label = "activity_1086"},
                             {.screen = "EquipMod", .label = "activity_1087"}}},
              Offers{.tab = infoTab, .question = "activity_1095", .read = partsOffer}},
});

const ActivityRow siegeAction({
    .id = YYHD_SIEGE_ACTION,
    .period = Period::Whole,
    .parts = {OwnPart{infoTab, "poster"}, OwnPart{infoTab, "finds"}, OwnPart{infoTab, "rules"},
              Link{.way = {.screen = "ChapterMod", .label = "activity_1195"}}},
});

// A battle that has to be won, and a number of battles. Each moves on to its next tier.
std::vector<Goal> marchGoals(const ActivityState& state) {
  const Way campaign{.screen = "ChapterMod", .closes = "ActivityAllMod"};
  // Each goal finds its detail row by its key. The subStatus of that row begins with the tier; for
  // the battle, a second entry names which battle is meant.
  Goal battle = stepGoal(state, 1, "guanqia", "guanqiareward");
  battle.counts = own("battle");
  // The column's number is a battle and not an amount, so it moves to tagValue, and a single win
  // becomes the need.
  battle.tagValue = std::exchange(battle.need, 1);  // the battle itself, unless its row names one
  // With a subStatus of {2, 305}, the goal is at tier 2 and means battle 305. The size is tested
  // first, as a row may hold the tier alone.
  if (const auto* row = state.find(battle.key); row && row->subStatus.size() > 1)
    battle.tagValue = row->subStatus[1];
  battle.title = "activity_1201";
  Goal battles = stepGoal(state, 2, "tiaozhan", "tiaozhanreward");
  battles.counts = during(Deed::BattleFought);
  battles.title = "activity_1202";
  // Goes through pointers so that the two goals themselves are changed, not copies of them.
  for (Goal* goal : {&battle, &battles}) {
    const auto* row = state.find(goal->key);
    // No row, or one with an empty subStatus, means the first tier.
    goal->subIndex = row && !row->subStatus.empty() ? std::int32_t(row->subStatus.front()) : 1;
    goal->go = campaign;
  }
  return {std::move(battle), std::move(battles)};
}

const ActivityRow marchForward({
    .id = YYHD_MARCH_FORWARD,
    .period = Period::Whole,
    .parts = {OwnPart{"activity_tab_goals", "poster"},
              TextLine{"activity_tab_goals", "activity_1196"},
              Notes{.tab = "activity_tab_goals", .figures = {"-repairoff", "jingyandate"}},
              Goals{.rule = GoalRule::RowStatus, .read = marchGoals}},
});

const ActivityRow speedUpSale({
    .id = YYHD_YINLI_SHICHANG,
    .period = Period::Whole,
    .parts = {OwnPart{infoTab, "kinds"}},
});

const ActivityRow tradeGuide({
    .id = YYHD_ACT_12094_ID,
    .period = Period::Countdown,
    .asksDetail = false,
    .parts = {OwnPart{infoTab, "poster"}, TextLine{infoTab, "activity_1387"},
              Notes{.text = "sdesc_", .icon = "", .items = "showitem_", .details = "desc_"}},
});

// Returning players.

void tellUsesLeft(const ActivityState& state, int number, Note& note) {
  // The note's number picks both the column and the detail row: with 5 in `cishu_1` and a value of
  // 2 in row 1, the first note shows 3.
  const auto uses = state.row().at("cishu_", number).number();
  note.value = std::to_string(uses - state.value(number));
  // Goes by the number in the table, not by what is left: a bonus with 0 uses there loses its way,
  // while a used-up one keeps it.
  if (uses == 0) note.go = {};
}

const ActivityRow returnBonuses({
    .id = YYHD_ACT_12132_ID,
    .period = Period::Countdown,
    .parts = {OwnPart{infoTab, "poster"},
              Notes{.ways = {toTheMap, toTheMap, {.screen = "ChapterMod"}},
                    .figures = {"add_1", "add_2", "add_3"},
                    .adjust = tellUsesLeft}},
});

const ActivityRow worldLevel({
    .id = YYHD_ACT_12165_ID,
    .period = Period::None,  // the page counts down by itself
    .parts = {OwnPart{infoTab, "level"}, OwnPart{infoTab, "rules"}},
});

}  // namespace
}  // namespace kite::activity
