/*
 * Looks things up by asking registered callbacks in turn, kind by kind. Descriptions and amounts
 * are kept apart, so both may come from different managers.
 */
#include "kite/kit/things.h"

namespace kite {

void Things::answer(NeedKind kind, Answer answer) {
  _answers[kind].insert(_answers[kind].begin(), std::move(answer));
}

void Things::count(NeedKind kind, Count count) {
  _counts[kind].insert(_counts[kind].begin(), std::move(count));
}

Thing Things::find(NeedKind kind, std::int32_t id) const {
  const auto answers = _answers.find(kind);
  // Without any answer for the kind, the counts are not asked either and `owned` stays 0.
  if (answers == _answers.end()) return {};
  for (const auto& answer : answers->second) {
    Thing thing = answer(id);
    if (thing.name.empty()) continue;
    thing.owned = owned(kind, id);
    return thing;
  }
  return {.owned = owned(kind, id)};
}

std::int64_t Things::owned(NeedKind kind, std::int32_t id) const {
  const auto counts = _counts.find(kind);
  if (counts == _counts.end()) return 0;
  // A count of 0 is an answer and ends the search; only nullopt passes the id on.
  for (const auto& count : counts->second)
    if (const auto amount = count(id)) return *amount;
  return 0;
}

std::int64_t ownedAmount(NeedKind kind, std::int32_t id) { return the<Things>().owned(kind, id); }

}  // namespace kite
