#pragma once
#include <functional>

#include "server/player.h"

// Wars, seasons and activities run by CalendarCfg. After a pause the server finishes the run that
// had begun, stage by stage, and skips those between. Tours use the command
//
//   stage EVENT [STATE [SUB]] [grade GRADE] [in]
//
// which plays every stage up to that one now; state 0 ends the run, and "in" enrolls the player.
// The runs of an activity take turns with the grades of its table; "grade" chooses one.
namespace server {

using EventId = std::int32_t;

constexpr double never = 4e9;  // as a time

struct Stage {
  std::int32_t run = 0;    // from 1; between two runs, the one that has ended
  std::int32_t state = 0;  // 0: it does not run
  std::int32_t sub = 0;
  std::int32_t grade = 1;  // of the activity's table, for this run
  double from = 0, until = 0;
  double runFrom = 0, runUntil = 0;  // between two runs, of the one to come
};

Stage stageOf(const World& world, EventId event);
inline bool isRunning(const World& world, EventId event) {
  return stageOf(world, event).state != 0;
}
std::vector<EventId> runningEvents(const World& world);
// When a stage of the current or the coming run begins, and ends; 0 when it has no such stage.
double stageBegins(const World& world, EventId event, std::int32_t state);
double stageEnds(const World& world, EventId event, std::int32_t state,
                 std::int32_t sub = 0);  // 0: whichever is the last

// Called when a stage begins, and with state 0 when the run has ended.
void onStage(EventId event, std::function<void(World& world, const Stage& stage)> handler);
void onAnyStage(std::function<void(World& world, EventId event, const Stage& stage)> handler);
// Called when a stage is about to end, while it is still the present one.
void beforeStageEnds(std::function<void(World& world, EventId event)> handler);
// Called when a whole run was skipped, with the time of the next one.
void onSkippedRun(EventId event, std::function<void(World& world, const Stage& stage)> handler);
// How "stage ... in" signs the player up once this state has begun.
void enrolls(EventId event, std::int32_t state, std::function<void(Player& p)> handler);

namespace detail {

template <class T>
struct RunRecord {
  using StoredAs = T;
  std::int64_t id = 0;  // the event
  std::int32_t run = 0;
  T value;

  T& in(std::int32_t current) {
    if (run != current) *this = {id, current, T()};
    return value;
  }
  static const T& in(const RunRecord* record, std::int32_t current) {
    static const T fresh{};
    return record && record->run == current ? record->value : fresh;
  }
};
template <class T>
struct RunRecords {
  using StoredAs = T;
  std::map<EventId, RunRecord<T>> byEvent;
};

}  // namespace detail

// What a player has of an event. It stays after the run has ended and is as new when the next one
// begins, so nobody writes reset code. Don't use the same type with get<T>() or all<T>().
template <class T>
T& ofRun(Player& p, EventId event) {
  return p.get<detail::RunRecords<T>>().byEvent[event].in(stageOf(p.world, event).run);
}
template <class T>
const T& readRun(const World& world, RoleId id, EventId event) {
  const auto& all = look(world, id).get<detail::RunRecords<T>>().byEvent;
  return detail::RunRecord<T>::in(all.contains(event) ? &all.at(event) : nullptr,
                                  stageOf(world, event).run);
}
// An ofRun() for what all players share: a bracket, a boss, a stock.
template <class T>
T& ofRun(World& world, EventId event) {
  return world.all<detail::RunRecord<T>>().put(event).in(stageOf(world, event).run);
}
template <class T>
const T& readRun(const World& world, EventId event) {
  return detail::RunRecord<T>::in(world.all<detail::RunRecord<T>>().find(event),
                                  stageOf(world, event).run);
}
// What the last run that used ofRun(world, event) has left, also when another one has begun since.
template <class T>
const T& lastRun(const World& world, EventId event) {
  static const T none{};
  const auto* last = world.all<detail::RunRecord<T>>().find(event);
  return last ? last->value : none;
}

}  // namespace server
