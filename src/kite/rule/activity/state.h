#pragma once
#include "kite/config/activity/activity.h"
#include "kite/config/activity/cell.h"
#include "kite/message/activity/activity.h"

namespace kite::activity {

struct Activity;

// One activity as it stands for one player. The client has it from the server's messages, and the
// server builds the same record, so both read goals, prices and states with the same functions.
struct ActivityState {
  ActIconInfo icon;
  ActInfoRsp detail;
  bool hasDetail = false;

  std::int32_t id() const { return icon.id; }
  std::int32_t grade() const { return icon.dangCi > 0 ? icon.dangCi : 1; }
  bool hasEnd() const { return icon.time3 > 0 && icon.time3 < 4000000000; }  // or it always runs
  const Activity& activity() const;         // an unknown id has one without parts
  const ActivityCommonCfg& common() const;  // and an empty row

  // The parameters count from 1; any other number reads 0.
  std::int64_t param(int number) const;
  void setParam(int number, std::int64_t value);
  // If two rows have the same index, the later one counts.
  const ActDetailRow* find(std::int32_t index) const;
  const ActDetailRow* findRankRow(std::int32_t index) const;
  std::int32_t status(std::int32_t index) const;  // 0 without a row
  std::int64_t value(std::int32_t index) const;
  ActDetailRow& put(std::int32_t index);  // the row, added if it is new
  ActDetailRow& putRankRow(std::int32_t index);

  Cell table() const;  // Act_<id>Cfg
  Cell row() const;    // its row for the grade, or else its first
  // The rows of a table that lists things: those whose `dangci` is the grade, or that have none.
  std::vector<Cell> rows() const;
  // Descriptors name columns in these ways, each perhaps after "OtherCfg:" for another table:
  //   "reward_"  the columns reward_1, reward_2 ... of the grade's row
  //   "reward"   the entries of that column
  //   "*reward"  that column of all rows()
  std::vector<Cell> series(std::string_view name) const;
  Cell cell(std::string_view name) const;  // one column of the grade's row

  // Text keys for the grade.
  std::string nameKey() const;
  std::string descriptionKey() const;
  std::string rulesKey() const;
};

// The entry for a grade of a list that goes by grade; the first one where it has none.
template <class T>
T ofGrade(const std::vector<T>& list, std::int32_t grade) {
  if (list.empty()) return {};
  return list[grade >= 1 && grade <= std::ssize(list) ? std::size_t(grade) - 1 : 0];
}

}  // namespace kite::activity
