/*
 * Gives the rules of activities one way to read state, config and table. Detail rows are found by
 * index through lastOf, for reading as well as writing, and parameters by number through `params`.
 * Cells go by column name: tableOf picks the table, then gradeRow or gradeRows the rows for the
 * player's grade. An unknown activity yields an empty default, an absent number 0, and only the
 * find methods return null.
 */
#include "kite/rule/activity/state.h"

#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

// Parameter n stands at index n - 1, so the order here must follow the numbers.
constexpr std::int64_t ActInfoRsp::* params[] = {&ActInfoRsp::param1, &ActInfoRsp::param2,
                                                 &ActInfoRsp::param3, &ActInfoRsp::param4,
                                                 &ActInfoRsp::param5};

// No count of the game comes near this. Prices and sums of such numbers stay within their type.
std::int64_t countable(std::int64_t number) {
  constexpr std::int64_t most = 100'000'000'000'000;
  return std::clamp(number, -most, most);
}

bool isParam(int number) { return number >= 1 && number <= int(std::size(params)); }

// Searches from the back, so that of several rows with one index the last one counts. Reads and
// writes both come through here and thus meet the same row.
template <class Rows>
auto* lastOf(Rows& rows, std::int32_t index) {
  const auto found =
      std::find_if(rows.rbegin(), rows.rend(), [index](auto& row) { return row.index == index; });
  return found == rows.rend() ? nullptr : &*found;
}

// Adding a row can move the vector's storage, so pointers and references from earlier lookups must
// not be used afterwards.
ActDetailRow& putInto(std::vector<ActDetailRow>& rows, std::int32_t index) {
  auto* row = lastOf(rows, index);
  return row ? *row : rows.emplace_back(ActDetailRow{.index = index});
}

// The table that a column's name begins with, which is then cut off; or else the activity's own.
Cell tableOf(const ActivityState& state, std::string_view& name) {
  // `Other:need` gives the table `Other` and leaves `need` in `name`, so a caller may look up
  // `name` only after this call.
  const auto colon = name.find(':');
  if (colon == name.npos) return state.table();
  const Cell other = activityTable(name.substr(0, colon));
  name.remove_prefix(colon + 1);
  return other;
}

Cell gradeRow(const ActivityState& state, Cell table) {
  // An empty Cell leads to the first entry, both for a grade without a row and for activities that
  // ignore grades.
  const Cell row = state.activity().ignoresGrade ? Cell() : table[state.grade()];
  return row ? row : table.step(1);
}

std::vector<Cell> gradeRows(const ActivityState& state, Cell table) {
  auto rows = table.entries();
  // A row without `dangci` fits every grade. Unlike gradeRow, this pays no heed to ignoresGrade.
  std::erase_if(rows,
                [&](Cell row) { return row["dangci"] && row["dangci"].id() != state.grade(); });
  return rows;
}

std::string textKey(const ActivityState& state, const std::vector<std::string>& keys,
                    const char* ending) {
  // The player's grade comes first, then grade 1; a key is built only if neither has one.
  for (auto grade : {state.grade(), 1})
    if (auto key = ofGrade(keys, grade); !key.empty()) return key;
  // An id of 0 marks the empty config that common() returns for an unknown activity. A known one
  // with the id 12150 gives `act12150_name`.
  if (state.common().id == 0) return "activity_unknown" + std::string(ending);
  return "act" + std::to_string(state.id()) + ending;
}

}  // namespace

const Activity& ActivityState::activity() const {
  // Static, so that the reference stays valid after the call when the id is unknown.
  static const Activity none;
  const auto* found = findActivity(id());
  return found ? *found : none;
}

const ActivityCommonCfg& ActivityState::common() const {
  static const ActivityCommonCfg none;
  const auto* found = config<ActivityCommonCfg>().find(id());
  return found ? *found : none;
}

// Clamped on reading, while setParam stores the number as it is. A number outside 1 to 5 reads as
// 0 and is ignored when written.
std::int64_t ActivityState::param(int number) const {
  return isParam(number) ? countable(detail.*params[number - 1]) : 0;
}

void ActivityState::setParam(int number, std::int64_t value) {
  if (isParam(number)) detail.*params[number - 1] = value;
}

const ActDetailRow* ActivityState::find(std::int32_t index) const {
  return lastOf(detail.detailList, index);
}

const ActDetailRow* ActivityState::findRankRow(std::int32_t index) const {
  return lastOf(detail.rankDetailList, index);
}

// A missing row and a row with status 0 look the same here; use find where the difference matters.
std::int32_t ActivityState::status(std::int32_t index) const {
  const auto* found = find(index);
  return found ? found->status : 0;
}

std::int64_t ActivityState::value(std::int32_t index) const {
  const auto* found = find(index);
  return found ? countable(found->value) : 0;
}

ActDetailRow& ActivityState::put(std::int32_t index) { return putInto(detail.detailList, index); }

ActDetailRow& ActivityState::putRankRow(std::int32_t index) {
  return putInto(detail.rankDetailList, index);
}

Cell ActivityState::table() const {
  const auto& name = activity().table;
  // Without a table name in its description, activity 12150 reads `Act_12150Cfg`.
  return activityTable(name.empty() ? "Act_" + std::to_string(id()) + "Cfg" : name);
}

Cell ActivityState::row() const { return gradeRow(*this, table()); }
std::vector<Cell> ActivityState::rows() const { return gradeRows(*this, table()); }

std::vector<Cell> ActivityState::series(std::string_view name) const {
  if (name.empty()) return {};
  const Cell from = tableOf(*this, name);
  // The star is looked for after the table's prefix is cut off, so `Other:*award` works too.
  // Without a star, the cells come from one row; with it, each grade row gives one cell, empty or
  // not, so that places match the rows.
  if (!name.starts_with('*')) return gradeRow(*this, from).series(name);
  std::vector<Cell> cells;
  for (Cell each : gradeRows(*this, from)) cells.push_back(each[name.substr(1)]);
  return cells;
}

Cell ActivityState::cell(std::string_view name) const {
  const Cell from = tableOf(*this, name);
  return gradeRow(*this, from)[name];
}

std::string ActivityState::nameKey() const { return textKey(*this, common().name, "_name"); }

std::string ActivityState::descriptionKey() const {
  return textKey(*this, common().namedesc, "_desc");
}

std::string ActivityState::rulesKey() const { return textKey(*this, common().actTips, "_rules"); }

}  // namespace kite::activity
