/*
 * Turns the columns of an activity's table into goals, packs, prizes, bands and notes, and adds
 * what the detail says about the player. The readers take columns as series of cells, and one
 * leading series sets how many entries there are. A part's own `read` replaces the reader here,
 * while `adjust` changes single entries. goalsOf and packsOf then fill in claim indexes for both
 * sources, and goalsOf also the values and statuses.
 */
#include "kite/rule/activity/parts.h"

#include "kite/config/activity/task.h"

namespace kite::activity {
namespace {

// Lets a column be shorter than the leading one, or absent: the entries beyond its end read as
// empty cells.
Cell nth(const std::vector<Cell>& cells, std::size_t index) {
  return index < cells.size() ? cells[index] : Cell();
}

// The need, reward, count and way that the activity names itself go before those of the task, but
// the title is always the task's. An unknown task leaves the goal as it was.
void fillFromTask(Goal& goal, std::int32_t taskId, bool hasNeed) {
  const auto* task = config<Act_RenWuCfg>().find(taskId);
  if (!task) return;
  if (!hasNeed) goal.need = task->target();
  if (goal.reward.empty()) goal.reward = task->reward;
  if (!task->deed.empty() && !goal.counts) goal.counts = during(task->deed, task->subject);
  if (!goal.go) goal.go = wayOf(*task);
  goal.title = task->renwudesc;
}

std::vector<Goal> readGoals(const ActivityState& state, const Goals& goals) {
  const auto needs = state.series(goals.need), rewards = state.series(goals.reward),
             titles = state.series(goals.title), tasks = state.series(goals.task);
  std::vector<Goal> all;
  // The tasks set the number of goals if there are some, otherwise the rewards do.
  for (std::size_t i = 0; i < (tasks.empty() ? rewards : tasks).size(); ++i) {
    const int number = int(i) + 1;
    Goal goal{.key = goals.keyBase + number,
              .need = goals.need.empty() ? number : nth(needs, i).number(),
              .reward = nth(rewards, i).items(),
              .title = titles.empty() ? goals.title : nth(titles, i).text(),
              .counts = goals.counts,
              .go = goals.go,
              .number = number};
    if (!tasks.empty()) fillFromTask(goal, tasks[i].id(), bool(nth(needs, i)));
    if (goals.adjust) goals.adjust(state, goal);
    // Tested after `adjust`, which may still give or take the reward. A goal left out keeps its
    // number, so the keys of later ones do not move: with keyBase 100 the third goal is 103 even
    // if the second is missing.
    if (!goal.reward.empty()) all.push_back(std::move(goal));
  }
  return all;
}

std::int32_t statusOf(const Goal& goal, GoalRule rule, const ActDetailRow* row) {
  // A locked goal is unmet however high its value is.
  const auto byValue = goal.value >= goal.need && goal.locked.empty() ? ActClaimable : ActUnmet;
  if (!row) {
    // Without a row only these two rules let the counter decide. RowValue stays unmet then, even
    // for a need of 0.
    const bool hasCounter = rule == GoalRule::Counter || rule == GoalRule::AnyRow;
    return goal.isExpired ? ActExpired : hasCounter ? byValue : ActUnmet;
  }
  if (rule == GoalRule::AnyRow) return ActClaimed;
  // RowStatus and Counter take the row's status as it is. Under RowValue a claimed goal stays
  // claimed after it expires; an unclaimed one with value 7 and need 5 is claimable until then.
  if (rule != GoalRule::RowValue || row->status == ActClaimed) return row->status;
  return goal.isExpired ? ActExpired : byValue;
}

// A plain number is gold. Zero or less gives an empty list, which Pack::isFree takes as free.
std::vector<ItemCount> priceOf(Cell price) {
  if (price.isList()) return price.items();
  if (price.number() <= 0) return {};
  return {{GameDef::ITEM_GOLD, price.number()}};
}

std::vector<Pack> readPacks(const ActivityState& state, const Offers& offers) {
  const auto goods = state.series(offers.goods), prices = state.series(offers.price),
             limits = state.series(offers.limit), full = state.series(offers.fullPrice),
             titles = state.series(offers.title);
  std::vector<Pack> all;
  for (std::size_t i = 0; i < goods.size(); ++i) {
    Pack pack{
        .key = offers.keyBase + int(i) + 1, .isSteady = !offers.isStepped, .number = int(i) + 1};
    // Must be known before the columns are read, since stepped ones depend on it. With boughtIn 3
    // the third pack is counted in parameter 5.
    pack.bought =
        offers.boughtIn != 0 ? state.param(offers.boughtIn + int(i)) : state.value(pack.key);
    const auto now = [&](const std::vector<Cell>& cells) {
      // After two purchases a stepped pack shows its third entry.
      return offers.isStepped ? nth(cells, i).step(pack.bought + 1) : nth(cells, i);
    };
    pack.title = now(titles).text();
    pack.goods = now(goods).items();
    // For packs sold for money, the price column holds the id of a price in the store instead of
    // an amount.
    if (offers.isForMoney) pack.money = now(prices).id();
    if (!offers.isForMoney) pack.price = priceOf(now(prices));
    pack.fullPrice = now(full).number();
    // Without limits, a stepped pack can be bought once for each entry of its goods.
    pack.limit = !limits.empty()    ? nth(limits, i).number()
                 : offers.isStepped ? goods[i].size()
                                    : offers.most;
    if (offers.adjust) offers.adjust(state, pack);
    // A claimed row means sold out, even if fewer purchases were counted. This follows `adjust` so
    // that a limit set there is the one reached.
    if (state.status(pack.key) == ActClaimed) pack.bought = std::max(pack.bought, pack.limit);
    if (!pack.goods.empty()) all.push_back(std::move(pack));
  }
  return all;
}

// The column of a pool: "price_" is price_2 for the second of several.
Cell ofPool(const ActivityState& state, const Draw& draw, const std::string& name, int pool) {
  // A pool without a column of its own shares the one without a number.
  const Cell numbered = draw.pools > 0 ? state.cell(name + std::to_string(pool)) : Cell();
  return numbered ? numbered : state.cell(name);
}

// A list holds the item that the bonus is about, and then the bonus.
std::string figureOf(const ActivityState& state, const std::string& column) {
  const bool isOff = column.starts_with('-'), isRate = column.ends_with('%');
  // The marks are cut from the name, each flag counting as one character: "-price" reads the
  // column "price".
  const Cell cell = state.cell(column.substr(isOff, column.size() - isOff - isRate));
  const auto bonus = cell.isList() ? cell[2].number() : cell.number();
  // With a least rate of 0 even small numbers are percentages: 50 becomes "+0.5%" instead of
  // "+50". A bonus of 0 shows nothing.
  return bonus == 0 ? "" : bonusFigure(isOff ? -bonus : bonus, isRate ? 0 : 1000);
}

}  // namespace

Count during(DeedName deed, std::int32_t subject) {
  return {Count::Span::Run, measure(deed, subject)};
}

Count daily(DeedName deed, std::int32_t subject) {
  return {Count::Span::Today, measure(deed, subject)};
}

Count daysWith(DeedName deed, std::int32_t subject) {
  return {Count::Span::Days, measure(deed, subject)};
}

Count inAll(DeedName deed, std::int32_t subject) {
  return {Count::Span::Ever, measure(deed, subject)};
}

Count own(std::string name) { return {Count::Span::Own, {std::move(name)}}; }

Way wayOf(const Act_RenWuCfg& task) {
  // The two scenes are entered as scenes; other targets are screens, opened at the task's tab.
  const auto target = task.gomodid;
  return target == BASE_SCENE || target == WORLD_SCENE ? Way{.scene = target}
                                                       : Way{.index = task.gotab, .module = target};
}

Way toRecharge(std::int32_t index) {
  return {.screen = "RechargeMod", .index = index, .label = "activity_1007"};
}

std::vector<Goal> goalsOf(const ActivityState& state, const Goals& goals) {
  auto all = goals.read ? goals.read(state) : readGoals(state, goals);
  for (Goal& goal : all) {
    if (goal.claimIndex == 0) goal.claimIndex = goal.key;
    if (!goal.counts) goal.counts = goals.counts;
    // Before the detail has come, goals keep the value and status that they were read with.
    if (!state.hasDetail) continue;
    // RowValue judges by the row, so it shows the row's value even if a counter is named.
    const bool showsRow = goals.counterIn == 0 || goals.rule == GoalRule::RowValue;
    goal.value = showsRow ? state.value(goal.key) : state.param(goals.counterIn);
    goal.status = statusOf(goal, goals.rule, state.find(goal.key));
    // Claims are taken to go in order: a parameter of 3 marks goals 1 to 3 as claimed, whatever
    // statusOf found.
    if (goals.claimedIn != 0 && goal.number <= state.param(goals.claimedIn))
      goal.status = ActClaimed;
    const bool hasEnded = state.icon.status == 0;  // what still waited has come by mail
    if (hasEnded && goal.status == ActClaimable) goal.status = ActClaimed;
  }
  return all;
}

std::vector<Pack> packsOf(const ActivityState& state, const Offers& offers) {
  auto all = offers.read ? offers.read(state) : readPacks(state, offers);
  for (Pack& pack : all)
    if (pack.claimIndex == 0) pack.claimIndex = pack.key;
  return all;
}

bool Pack::lacksHeldItems() const {
  // `held` runs parallel to `price`, which must be at least as long. If it is empty, nothing is
  // lacking.
  for (std::size_t i = 0; i < held.size(); ++i)
    if (held[i] < price[i].count) return true;
  return false;
}

// Two of item 5 for one of item 7 read "5x2 for 7x1 ". The order of the items and the last blank
// are part of the text, so both sides of a comparison must build it here.
std::string termsOf(const Pack& pack) {
  std::string terms;
  const auto add = [&](const std::vector<ItemCount>& items) {
    for (const auto& [id, count] : items)
      terms += std::to_string(id) + "x" + std::to_string(count) + " ";
  };
  add(pack.price);
  terms += "for ";
  add(pack.goods);
  return terms;
}

std::int64_t vouchersFor(std::int64_t price, std::int64_t share, std::int64_t held,
                         std::int64_t times) {
  // The share is rounded down for one purchase and then multiplied, so three at once use as many
  // as three in a row. Price 99 at share 5000 gives 49, three times 147, and at most what is held.
  return std::min(price * share / 10000 * times, held);
}

std::int64_t drawPrice(const ActivityState& state, const Draw& draw, int count, int pool) {
  if (draw.price) return draw.price(state, count, pool);
  // Any count but 1 takes the price of the second button, which is for the whole batch and is not
  // multiplied here.
  const bool isOne = count == 1;
  if (draw.one.empty())
    return ofGrade(isOne ? state.common().onecost : state.common().tencost, state.grade());
  // With no column for many, the first entry of the single one is the price of one draw and the
  // second that of many.
  if (draw.ten.empty()) return ofPool(state, draw, draw.one, pool).step(isOne ? 1 : 2).number();
  return ofPool(state, draw, isOne ? draw.one : draw.ten, pool).number();
}

std::int32_t voucherOf(const ActivityState& state, const Draw& draw, int pool) {
  return draw.vouchers.empty() ? 0 : ofPool(state, draw, draw.vouchers, pool).id();
}

std::int64_t freeDrawsOf(const ActivityState& state, const Draw& draw, int pool) {
  if (draw.vouchers.empty()) return state.param(draw.freeIn);
  // The rank rows are keyed by the voucher's item id; no row means none left.
  const auto* row = state.findRankRow(voucherOf(state, draw, pool));
  return row ? row->value : 0;
}

std::vector<Prize> prizesOf(const ActivityState& state, const Draw& draw, int pool) {
  if (draw.prizes) return draw.prizes(state, pool);
  if (draw.cells.empty()) return ofPool(state, draw, draw.pool, pool).prizes();
  std::vector<Prize> heads;
  for (Cell cell : state.series(draw.cells)) {
    const auto prizes = cell.prizes();
    // An empty cell still gets an entry, with weight 0, so that the places of the others hold.
    Prize& head = heads.emplace_back(prizes.empty() ? Prize() : prizes.front());
    head.weight = 0;
    // Weights 30, 50 and 20 make a head of weight 100, the chance of the cell as a whole.
    for (const Prize& prize : prizes) head.weight += prize.weight;
  }
  return heads;
}

std::vector<std::int64_t> highlightsOf(const ActivityState& state, const Draw& draw) {
  if (!draw.highlights.empty()) return state.cell(draw.highlights).numbers();
  const auto ids = ofGrade(state.common().itemEffect, state.grade());
  return {ids.begin(), ids.end()};
}

std::vector<Band> bandsOf(const ActivityState& state, const Ranks& ranks) {
  if (ranks.read) return ranks.read(state);
  const auto bands = state.series(ranks.band), rewards = state.series(ranks.reward),
             chiefs = state.series(ranks.chiefReward);
  std::vector<Band> all;
  for (std::size_t i = 0; i < rewards.size(); ++i) {
    const Cell band = nth(bands, i);
    const auto place = std::int32_t(i) + 1;
    // A reward without a band is for its own place: the third is for rank 3 alone.
    all.push_back({band ? RankBand{band.step(1).id(), band.step(2).id()} : RankBand{place, place},
                   rewards[i].items(), nth(chiefs, i).items()});
  }
  return all;
}

std::int32_t rankRewardStatus(const ActivityState& state, const Ranks& ranks) {
  const auto key = ranks.stateKey != 0 ? ranks.stateKey : ranks.claimKey;
  const auto* row = ranks.isInRankRows ? state.findRankRow(key) : state.find(key);
  // A ranking with claimKey 0 stays unmet, even if stateKey finds a row.
  return row && ranks.claimKey != 0 ? row->status : ActUnmet;
}

std::string bonusFigure(std::int64_t bonus, std::int64_t leastRate) {
  const auto size = std::abs(bonus);
  // The sign is set apart because the digits come from the absolute size; otherwise a rate of -50
  // would lose it, as 50 / 100 is 0.
  std::string text = (bonus < 0 ? "-" : "+") + std::to_string(size < leastRate ? size : size / 100);
  if (size < leastRate) return text;
  if (const auto rest = size % 100; rest != 0)
    text += "." + std::to_string(rest / 10) + (rest % 10 != 0 ? std::to_string(rest % 10) : "");
  return text + "%";
}

std::vector<Note> notesOf(const ActivityState& state, const Notes& notes) {
  if (notes.read) return notes.read(state);
  const auto titles = state.series(notes.title), texts = state.series(notes.text),
             icons = state.series(notes.icon), items = state.series(notes.items),
             details = state.series(notes.details);
  std::vector<Note> all;
  // The titles set the number of notes. Ways and figures belong to notes by position, and those
  // beyond the titles are not used.
  for (std::size_t i = 0; i < titles.size(); ++i) {
    Note& note = all.emplace_back(
        Note{titles[i].text(), nth(texts, i).text(), nth(icons, i).text(), nth(items, i).items()});
    note.details = nth(details, i).text();
    if (i < notes.ways.size()) note.go = notes.ways[i];
    if (i < notes.figures.size()) note.figure = figureOf(state, notes.figures[i]);
    // Runs last, so it can replace what the columns gave, and it counts notes from 1.
    if (notes.adjust) notes.adjust(state, int(i) + 1, note);
  }
  return all;
}

}  // namespace kite::activity
