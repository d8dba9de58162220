/*
 * Turns an activity's goals into nodes. goalsNode() is the way in: it lets the activity's own view
 * supply the list, and otherwise builds a calendar, a chest track, a list with one shared button,
 * or rows with perhaps a banner on top. The smaller pieces, such as day cards, progress and
 * buttons, are also open to other pages. Claims go out through claim(), which changes no goal
 * here, so a new status shows only when the nodes are built again from a newer state.
 */
#include "kite/event/activity/sign_in.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/unit_figure.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/pieces.h"

namespace kite::activity {
namespace {

using namespace engine;
namespace festive = look::festive;

std::string titleOf(const Goal& goal) { return getLang(goal.title, amountText(goal.need)); }
// Whatever is neither unmet nor claimable counts as taken, not only ActClaimed. goalButton() tells
// the two apart.
bool isTaken(const Goal& goal) { return goal.status != ActUnmet && goal.status != ActClaimable; }

NodeRef cornerTag(const Goal& goal) {
  if (goal.tag.empty()) return nullptr;
  return festive::tag(getLang(goal.tag, goal.tagValue), look::ButtonKind::Red, 13);
}

// The last and largest goal, on a banner of its own. Beside a menu its rewards stand below it.
NodeRef featured(const Context& context, const Goal& goal) {
  const auto& state = context.state;
  // A width of 600 is narrow: the rewards get a line of their own, 544 wide. At 700 they stand
  // beside the picture and have 340.
  const bool isNarrow = context.width < 640;
  TextStyle style = look::titleText(22);
  style.width = context.width - 230;
  const auto& subtitle = state.cell("quest2").text();
  auto items = itemLine(goal.reward, context.width - (isNarrow ? 56 : 360), 68);
  auto texts = column(
      {.gap = 8, .across = Align::Start},
      {richText(titleOf(goal), style), subtitle.empty() ? nullptr : richText(getLang(subtitle)),
       isNarrow ? nullptr : row({.gap = 8}, {items, space()})});
  const float side = isNarrow ? 90 : 120;
  // The first reward gives the picture if it has a figure. Otherwise, or without rewards, the
  // activity's own picture is shown.
  const Thing prize = goal.reward.empty() ? Thing() : itemThing(goal.reward.front().id);
  NodeRef picture = prize.figure
                        ? thingPicture(prize, side)
                        : NodeRef(make<Sprite>(festive::heroPicture(recipeOf(state), side)));
  return look::panel(
      {.gap = 8, .padding = 14, .across = Align::Fill},
      {row({.gap = 10}, {picture, grow(texts),
                         column({.gap = 6}, {goalProgress(goal), goalButton(state.id(), goal)})}),
       isNarrow ? row({items}) : nullptr},
      look::picture::PanelKind::Brackets);
}

NodeRef calendar(const Context& context, const std::vector<Goal>& goals) {
  constexpr std::size_t columns = 4;
  // The side padding of 28 and three gaps of 8 are taken off: 640 leaves 588, which makes 147 for
  // each of the four cards.
  const float width = std::floor((context.width - 28 - 8 * (columns - 1)) / columns);
  const auto& ownRow = viewOf(context.state.id()).goalRow;
  Nodes days;
  for (const Goal& goal : goals) {
    const bool isDue = goal.status == ActClaimable;
    // Stays empty unless the goal is due, and dayCard() then leaves the card without a tap.
    std::function<void()> take;
    if (isDue) take = [actId = context.state.id(), goal] { claim(actId, goal); };
    days.push_back(ownRow ? ownRow(context, goal) : dayCard(goal, {width, 138}, isDue, take));
  }
  return inColumns(std::move(days), columns);
}

NodeRef chests(const Context& context, const Goals& part, const std::vector<Goal>& goals) {
  // The goals share one score, so the value of the first stands for them all.
  ChestTrack track{.value = goals.empty() ? 0 : goals.front().value};
  for (const Goal& goal : goals) track.marks.push_back({goal.need, isTaken(goal)});
  // The goals are copied, as a chest may be tapped long after this list is gone. Chests are
  // numbered from 1, the list from 0.
  const auto show = [actId = context.state.id(), goals, text = part.chest](int number) {
    const Goal& goal = goals[std::size_t(number) - 1];
    open(SignInGiftShowMod{actId, goal.claimIndex, goal.reward, goal.status, "siege_24",
                           getLang(text, amountText(goal.need))});
  };
  auto score = column(
      {.gap = 2, .width = 96},
      {make<Label>(getLang(part.title), look::fitted(getLang(part.title), look::quietText(), 96)),
       make<Label>(amountText(track.value), look::titleText(28))});
  return look::panel({.padding = {12, 10}},
                     {row({.gap = 8}, {score, chestTrack(track, show, {context.width - 166})})});
}

// The goals that one button claims together: what each asks for, its rewards, and a mark for what
// is due or claimed.
NodeRef claimedTogether(const Context& context, const std::vector<Goal>& goals) {
  constexpr float titleWidth = 170, markWidth = 84;
  // The heading and the goals share these widths: title and mark are fixed, and the rewards take
  // what is left.
  const auto inColumns = [](NodeRef title, NodeRef rewards, NodeRef mark) {
    return Nodes{row({.along = Align::Start, .width = titleWidth}, {std::move(title)}),
                 grow(row({.along = Align::Start}, {std::move(rewards)})),
                 row({.width = markWidth}, {std::move(mark)})};
  };
  const auto heading = [](const char* key) { return make<Label>(getLang(key), look::quietText()); };
  // One status for the shared button: a single claimable goal makes it claimable, else a single
  // unmet one makes it unmet. Claimed, unmet and claimable give claimable; claimed and unmet give
  // unmet.
  const auto status = std::ranges::count(goals, ActClaimable, &Goal::status) > 0 ? ActClaimable
                      : std::ranges::count(goals, ActUnmet, &Goal::status) > 0   ? ActUnmet
                                                                                 : ActClaimed;
  // An empty goal is passed, as the request stands for all of them and names none.
  const auto take = [actId = context.state.id()] { claim(actId, {}); };
  auto all = wideButton("friend_1012", take, look::ButtonKind::Green);
  blockUnlessReady(*all, status, context.state.id());
  // Needs at least one goal, which goalsNode() checks before it calls this.
  all->setName(goalName(goals.front()));
  Nodes lines{row({all}), row({.padding = {14, 0}},
                              inColumns(heading("activity_2084"), heading("activity_2085"), {}))};
  for (const Goal& goal : goals) {
    const bool isDue = goal.status == ActClaimable;
    // The progress is only the mark to start with; a taken goal replaces it with a tick, and a due
    // one with a tag.
    NodeRef mark = goalProgress(goal);
    if (isTaken(goal)) mark = festive::tick(18);
    if (isDue) mark = festive::tag(getLang("activity_1462"), look::ButtonKind::Green, 15);
    lines.push_back(look::listRow(
        inColumns(richText(titleOf(goal), look::bodyText(19)),
                  itemLine(goal.reward, context.width - titleWidth - markWidth - 76, 66), mark),
        isDue ? look::picture::RowKind::New : look::picture::RowKind::Normal, roomy(96, 124)));
  }
  return column({.gap = 8, .across = Align::Fill}, std::move(lines));
}

}  // namespace

std::string goalName(const Goal& goal) { return "goal" + std::to_string(goal.key); }

NodeRef dayCard(const Goal& goal, Size size, bool isLit, std::function<void()> tapped) {
  const bool isDue = goal.status == ActClaimable;
  // A card 147 wide gets an icon of 82, the most allowed; one of 100 gets 70.
  const float side = std::min(82.f, size.width - 30);
  auto icon = itemIcon(goal.reward.empty() ? ItemCount() : goal.reward.front(), side);
  // The icon gives up its own tap when the whole card has one.
  if (tapped) icon->onIconClickCallBack({});
  auto face = stack(
      {make<Sprite>(festive::dayCard(size, isDue)),
       grow(column(
           {.gap = 4, .along = Align::Start},
           {row({.height = festive::dayCardStrip},
                {make<Label>(titleOf(goal), isDue ? look::brassText(18) : look::bodyText(18))}),
            icon}))});
  // The face is a node of its own within the card. A taken day dims only the face, while the tick
  // and the tags, added to the card, keep their colours.
  auto card = stack({face});
  const auto corner = [&](Align across, NodeRef mark) {
    card->add(grow(column({.padding = {2, 32}, .along = Align::Start, .across = across}, {mark})));
  };
  const auto foot = [&](const char* key, look::ButtonKind kind) {
    card->add(grow(column({.along = Align::End}, {festive::tag(getLang(key), kind)})));
  };
  // Lit is the caller's choice and separate from due, which follows from the status alone.
  if (isLit) card->add(festive::lit(size, 10));
  if (isDue) foot("activity_1462", look::ButtonKind::Green);
  if (isTaken(goal)) {
    face->setFilter({0.55f, 0.55f, 0.6f});
    corner(Align::End, festive::tick(15));
    foot("common_10002", look::ButtonKind::Gray);
  }
  corner(Align::Start, cornerTag(goal));
  card->setName(goalName(goal));
  if (tapped) onTap(*card, std::move(tapped));
  return card;
}

NodeRef wideClaim(const Context& context, const Goal& goal) {
  const auto take = [actId = context.state.id(), goal] { claim(actId, goal); };
  // The label changes only for ActClaimed. Whether the button can be pressed is settled by the
  // status and the activity below.
  auto button = wideButton(goal.status == ActClaimed ? "common_10002" : "common_10014", take,
                           look::ButtonKind::Green);
  blockUnlessReady(*button, goal.status, context.state.id());
  button->setName(goalName(goal));
  return row({button});
}

NodeRef goalButton(std::int32_t actId, const Goal& goal) {
  // Nothing is left to press, so a text takes the button's place. Only a goal that was really
  // claimed gets the tick; any other taken status has a text of its own.
  if (isTaken(goal)) {
    const bool isClaimed = goal.status == ActClaimed;
    return column(
        {.gap = 2, .width = 116},
        {isClaimed ? festive::tick(20) : nullptr,
         make<Label>(getLang(isClaimed ? "common_10002" : "team_1167"), look::quietText())});
  }
  // Once only claims are left, nobody is sent to spend gold or money on what no longer counts.
  const bool isOver = !the<ActivityManager>().isRunning(actId);
  auto why = goal.locked;
  // The goal's own lock comes first. The activity's reason replaces it once the activity no longer
  // runs, and fills in for a goal without a lock unless that goal counts over the span Ever.
  if (isOver || (why.empty() && goal.counts.span != Count::Span::Ever))
    why = the<ActivityManager>().whyClosed(actId);
  // The way to the task is offered only for an unmet goal that has one and that nothing holds
  // back.
  if (goal.status == ActUnmet && goal.go && why.empty()) return wayButton(goal.go);
  ClaimLabels labels{.claim = getLang("team_getBtn")};
  if (!why.empty()) labels.unmet = why;
  // When the activity doesn't run, even a claimable goal is shown as unmet, with the reason as its
  // label if there is one. The cast needs Claim to number its states as the goal's status does.
  auto button = claimButton(
      isOver ? Claim::Unmet : Claim(goal.status), [actId, goal] { claim(actId, goal); },
      std::move(labels));
  button->setName(goalName(goal));
  return button;
}

NodeRef goalProgress(const Goal& goal) {
  // A claimed goal keeps the colour of a met one even if its value now stands below the need.
  const bool isMet = goal.value >= goal.need || goal.status == ActClaimed;
  const auto [value, need] = amountTexts(goal.value, goal.need);
  return richText(getLang("common_10089", colored(value, isMet ? COLOR_2 : COLOR_6), need),
                  look::bodyText(18));
}

void claim(std::int32_t actId, const Goal& goal) {
  the<ActivityManager>().reqActRewardDrawReq(actId, goal.claimIndex, goal.subIndex);
}

NodeRef goalRow(const Context& context, const Goal& goal, bool showsProgress) {
  // Progress is left out until the state has its detail. The conditional yields a NodeRef, which
  // picks the overload below and not this one again.
  return goalRow(context, goal,
                 showsProgress && context.state.hasDetail ? goalProgress(goal) : nullptr);
}

NodeRef goalRow(const Context& context, const Goal& goal, NodeRef standing) {
  // Unlike in dayCard(), a claimable goal is marked as due only while the activity runs.
  const bool isDue =
      goal.status == ActClaimable && the<ActivityManager>().isRunning(context.state.id());
  auto title = richText(titleOf(goal), look::bodyText(19));
  auto head =
      row({.gap = 10, .padding = {14, 5}}, {grow(title), cornerTag(goal), std::move(standing)});
  auto items = itemLine(goal.reward, context.width - 182, roomy(74, 84));
  // Title and rewards fade, but the tag, the progress and the button's place stay clear.
  if (isTaken(goal)) {
    title->setOpacity(150);
    items->setOpacity(130);
  }
  auto ribbon = make<Sprite>(festive::goalRibbon(isDue));
  auto all =
      column({.gap = roomy(8, 14), .padding = {2, 2, 2, roomy(12, 20)}, .across = Align::Fill},
             {stack({.across = Align::Fill}, {grow(ribbon), head}),
              row({.padding = {12, 0}}, {items, space(), goalButton(context.state.id(), goal)})});
  const auto kind = isDue ? look::picture::RowKind::New : look::picture::RowKind::Normal;
  // The plate's picture is drawn for a given height, so the content is built and measured first,
  // at the width it will have.
  const float height = all->wantedSize(context.width - 28).height;
  return stack({.across = Align::Fill},
               {grow(make<look::Plate>(look::picture::row(height, kind), Size{})), all});
}

NodeRef goalsNode(const Context& context, const Goals& goals) {
  if (goals.layout == GoalLayout::Hidden) return nullptr;
  // An activity's own list may decline by returning null, and then the usual layouts follow.
  if (const auto& ownList = viewOf(context.state.id()).goalList)
    if (auto list = ownList(context, goals)) return list;
  auto all = goalsOf(context.state, goals);
  if (goals.layout == GoalLayout::Days) return calendar(context, all);
  if (goals.layout == GoalLayout::Chests) return chests(context, goals, all);
  // Without the check for emptiness claimedTogether() would read the first of no goals.
  if (goals.isClaimedAtOnce && !all.empty()) return claimedTogether(context, all);
  Nodes rows;
  if (goals.layout == GoalLayout::Featured && !all.empty()) {
    rows.push_back(featured(context, all.back()));
    // The last goal already stands on the banner, so it is taken out before the rows are made.
    all.pop_back();
  }
  // An activity's own row takes the place of the usual one and isn't told of showsProgress.
  const auto& ownRow = viewOf(context.state.id()).goalRow;
  for (const Goal& goal : all)
    rows.push_back(ownRow ? ownRow(context, goal) : goalRow(context, goal, goals.showsProgress));
  return column({.gap = roomy(9, 16), .across = Align::Fill}, std::move(rows));
}

}  // namespace kite::activity
