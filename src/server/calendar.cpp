/*
 * Moves the events of the calendar through their stages and tells other features of it. Each event
 * has a stored progress, from idle through its stages and back, and a deadline at the end of its
 * present stage. When that is due, listeners first hear that the stage ends, then the progress
 * advances, and then they hear of the new stage. Handlers register in one shared set of listeners;
 * the `stage` command takes the same steps by hand, ahead of time.
 */
#include "server/calendar.h"

#include "kite/rule/activity/descriptor.h"
#include "server/answer.h"
#include "server/open_days.h"
#include "server/timetable.h"

namespace server {
namespace {

constexpr auto stageDue = "stage";
constexpr std::int32_t idle = -1;

// How far an event has come. Its times are clock times.
struct EventProgress {
  std::int64_t id = 0;
  std::int32_t index = idle;  // among its stages
  double runFrom = 0;         // of the current run, or the coming one; 0: none is to come
  double lastEnd = 0;
  bool isUntold = false;  // the handlers have yet to hear of this stage
  Stage stage;
};

struct Enrollment {
  std::int32_t state;
  std::function<void(Player&)> enroll;
};
struct Listeners {
  std::vector<std::function<void(World&, EventId, const Stage&)>> stages;
  std::vector<std::function<void(World&, EventId)>> ends;
  // An event may have several handlers for skipped runs, but only one enrollment; a later one
  // replaces it.
  std::multimap<EventId, std::function<void(World&, const Stage&)>> skippedRuns;
  std::map<EventId, Enrollment> enrollments;
};
Listeners& listeners() {
  static Listeners all;
  return all;
}

// Gives the seconds from the start of the run to the stage with that index. With stages of 100,
// 200 and 300 seconds, index 2 gives 300, and an index equal to their number gives the whole run.
double lengthBefore(const CalendarCfg& event, std::int32_t index) {
  double sum = 0;
  for (const auto& step : std::span(event.stages).first(std::size_t(index)))
    sum += double(step.seconds);
  return sum;
}

// Works out the stage from the index and the start of the run, and awaits its end.
void settleStage(World& world, const CalendarCfg& event, EventProgress& progress) {
  Stage& stage = progress.stage;
  const auto at = [&](double offset) {
    // Without a run to come, no stage can be dated, and the deadline set below lies at `never`.
    return progress.runFrom == 0 ? never : realTime(progress.runFrom + offset);
  };
  if (progress.index == idle) {
    // An idle stage has state 0 and lasts from the end of the last run to the start of the next.
    // Run and grade are carried along, because `gradeAfter` goes on from them.
    stage = {stage.run, 0, 0, stage.grade, realTime(progress.lastEnd), at(0)};
  } else {
    const auto& step = event.stages.at(std::size_t(progress.index));
    stage = {stage.run,
             step.state,
             step.sub,
             stage.grade,
             at(lengthBefore(event, progress.index)),
             at(lengthBefore(event, progress.index + 1))};
  }
  stage.runFrom = at(0);
  stage.runUntil = at(double(event.length()));
  world.deadlines.set({stage.until, 0, stageDue, event.id});
}

void awaitRun(World& world, const CalendarCfg& event, EventProgress& progress) {
  progress.index = idle;
  // If no further run is found, 0 takes the place of its start, which `settleStage` reads as none
  // to come.
  progress.runFrom = nextRun(event, clockTime(world.read<Opening>().at), progress.lastEnd,
                             clockTime(world.present))
                         .value_or(0);
  settleStage(world, event, progress);
}

std::vector<std::int32_t> gradesOf(EventId event) {
  const auto* activity = activity::findActivity(event);
  return activity ? activity::gradesOf(*activity) : std::vector{1};
}

std::int32_t gradeAfter(EventId event, const Stage& last) {
  const auto grades = gradesOf(event);
  // Grades take turns, and the list must be in ascending order for this search. With 1, 2 and 3,
  // grade 2 is followed by 3 and 3 by 1. Before the first run the search starts from 0, so its
  // grade isn't skipped.
  const auto next = std::ranges::upper_bound(grades, last.run == 0 ? 0 : last.grade);
  return next == grades.end() ? grades.front() : *next;
}

enum class Pace { OnTime, Now };

void advance(World& world, const CalendarCfg& event, Pace pace) {
  auto& progress = world.all<EventProgress>().change(event.id);
  const double now = std::floor(clockTime(world.now)), length = double(event.length());
  const double present = clockTime(world.present);
  // From idle, -1, this leads to the first stage. The limit also covers a table with fewer stages
  // than the stored index, in which case the run ends.
  const auto next = std::min(progress.index + 1, std::int32_t(event.stages.size()));
  // Shifts the run so that the next stage begins now: at 1000, with 100 seconds of stages before
  // it, the run counts from 900.
  if (pace == Pace::Now) progress.runFrom = now - lengthBefore(event, next);
  // Returning before `isUntold` is set is what makes `tellStage` turn to the handlers of skipped
  // runs.
  if (next == 0 && progress.runFrom + length <= present)  // the server was off for all of this run
    return awaitRun(world, event, progress);
  progress.isUntold = true;
  if (next == std::ssize(event.stages)) {
    progress.lastEnd = progress.runFrom + length;
    return awaitRun(world, event, progress);
  }
  if (next == 0) {
    // The grade must be chosen before the run is counted, since a run of 0 is the sign that there
    // was none yet.
    progress.stage.grade = gradeAfter(event.id, progress.stage);
    ++progress.stage.run;
  }
  progress.index = next;
  settleStage(world, event, progress);
}

void tellStageEnds(World& world, const CalendarCfg& event) {
  const auto* progress = world.all<EventProgress>().find(event.id);
  // An idle event or one without stages has nothing that could end.
  if (!progress || event.stages.empty() || progress->index == idle) return;
  for (const auto& listener : listeners().ends) listener(world, event.id);
}

void tellStage(World& world, std::int64_t event) {
  auto& progress = world.all<EventProgress>().change(event);
  const Stage stage = progress.stage;
  // The mark is cleared as it is read, so a stage is told once. If it wasn't set, the last advance
  // passed over a whole run, and the handlers get the idle stage that follows.
  if (!std::exchange(progress.isUntold, false)) {
    const auto [first, last] = listeners().skippedRuns.equal_range(EventId(event));
    for (auto each = first; each != last; ++each) each->second(world, stage);
    return;
  }
  for (const auto& listener : listeners().stages) listener(world, EventId(event), stage);
}

// Events that don't run are planned anew, since the table may have changed with an update.
void begin(World& world) {
  auto all = world.all<EventProgress>();
  for (const auto& event : config<CalendarCfg>()) {
    const auto* known = all.find(event.id);
    // A running event keeps its progress. So does one without stages, whose state stays 1 once it
    // is set.
    if (known && known->stage.state != 0) continue;
    auto& progress = all.put(event.id);
    if (!event.stages.empty()) {
      awaitRun(world, event, progress);
      continue;
    }
    const double opening = world.read<Opening>().at;
    // An event without stages runs from the opening of the server without end. The timer below
    // only serves to tell the handlers.
    progress.stage = {1, 1, 0, 1, opening, never, opening, never};
    progress.isUntold = true;
    world.later(0, stageDue, event.id);
  }
}

const CalendarCfg& eventCalled(const std::string& word) {
  for (const auto& event : config<CalendarCfg>())
    if (!word.empty() && (event.name == word || std::to_string(event.id) == word)) return event;
  refuse(Code::Impossible);
}

void stageCommand(Player& p, const Words& words) {
  const auto& event = eventCalled(words.text(0));
  const bool joins = words.text(words.size() - 1) == "in";
  // For the words `X 2 grade 3 in`, "in" goes first and leaves 4, then the grade leaves 2: the
  // event and state 2, with any `sub`.
  std::size_t given = words.size() - joins;
  std::int32_t grade = 0;  // any
  if (given > 2 && words.text(given - 2) == "grade") {
    grade = words.number(given - 1);
    given -= 2;
    if (!std::ranges::count(gradesOf(event.id), grade)) refuse(Code::Impossible);
  }
  const auto choose = [&] {
    auto& progress = p.world.all<EventProgress>().change(event.id);
    // The grade can be set only while the run hasn't passed its first stage. Below, it is applied
    // after each advance and before the telling, so the handlers hear the chosen grade and not the
    // one in turn.
    if (grade != 0 && progress.index <= 0) progress.stage.grade = grade;
  };
  if (event.stages.empty()) choose();
  const auto isWanted = [&](const Stage& stage) {
    if (grade != 0 && stage.grade != grade) return false;
    if (given < 2) return stage.state != 0;
    return stage.state == words.number(1) && (given < 3 || stage.sub == words.number(2));
  };
  const Enrollment* enrollment = joins ? &listeners().enrollments.at(event.id) : nullptr;
  // The rest of this run and all of the next hold every stage.
  for (std::size_t steps = 0; steps <= 2 * event.stages.size() + 1; ++steps) {
    const Stage stage = stageOf(p.world, event.id);
    // The pointer is emptied as it is used, so the player is enrolled once. Until then no stage
    // counts as wanted, however well it fits.
    if (enrollment && stage.state == enrollment->state)
      std::exchange(enrollment, nullptr)->enroll(p);
    if (!enrollment && isWanted(stage)) return;
    if (event.stages.empty()) break;
    tellStageEnds(p.world, event);
    advance(p.world, event, Pace::Now);
    choose();
    tellStage(p.world, event.id);
  }
  refuse(Code::Impossible);
}

// When the stages of a state begin and end, or only the one with that `sub`.
std::pair<double, double> spanOf(const World& world, EventId id, std::int32_t state,
                                 std::int32_t sub = 0) {
  const auto* event = config<CalendarCfg>().find(id);
  const auto* progress = world.all<EventProgress>().find(id);
  std::pair<double, double> span;
  // Two zeros stand for an unknown event, for one with no run to come, and, at the end, for a
  // state that no stage has.
  if (!event || !progress || progress->runFrom == 0) return span;
  double at = progress->runFrom;
  for (const auto& step : event->stages) {
    const bool isMeant = step.state == state && (sub == 0 || step.sub == sub);
    // The span goes from the first matching stage to the end of the last. In a run from 1000 with
    // 100 seconds of state 1, then 200 and 50 of state 2, state 2 spans 1100 to 1350. While the
    // event is idle, these are the times of the coming run.
    if (isMeant && span.first == 0) span.first = realTime(at);
    at += double(step.seconds);
    if (isMeant) span.second = realTime(at);
  }
  return span;
}

const Feature calendar([] {
  atStart(begin);
  // Three handlers, so that the calendar moves on even when a feature refuses its stage.
  due(stageDue, [](World& world, std::int64_t id) {
    if (const auto* event = config<CalendarCfg>().find(id)) tellStageEnds(world, *event);
  });
  due(stageDue, [](World& world, std::int64_t id) {
    const auto* event = config<CalendarCfg>().find(id);
    // An event that has left the table loses its progress, and the third handler then finds
    // nothing to tell.
    if (!event) return world.all<EventProgress>().erase(id);
    if (!event->stages.empty()) advance(world, *event, Pace::OnTime);
  });
  due(stageDue, [](World& world, std::int64_t id) {
    if (world.all<EventProgress>().find(id)) tellStage(world, id);
  });
  command("stage", stageCommand);
});

}  // namespace

Stage stageOf(const World& world, EventId event) {
  const auto* progress = world.all<EventProgress>().find(event);
  return progress ? progress->stage : Stage{};
}

std::vector<EventId> runningEvents(const World& world) {
  std::vector<EventId> events;
  for (const auto& progress : world.all<EventProgress>())
    if (progress.stage.state != 0) events.push_back(EventId(progress.id));
  return events;
}

double stageBegins(const World& world, EventId event, std::int32_t state) {
  return spanOf(world, event, state).first;
}

double stageEnds(const World& world, EventId event, std::int32_t state, std::int32_t sub) {
  return spanOf(world, event, state, sub).second;
}

void onAnyStage(std::function<void(World&, EventId, const Stage&)> handler) {
  listeners().stages.push_back(std::move(handler));
}

void onStage(EventId event, std::function<void(World&, const Stage&)> handler) {
  // Each handler is called for the stages of all events and filters by its own.
  onAnyStage([event, handler](World& world, EventId which, const Stage& stage) {
    if (which == event) handler(world, stage);
  });
}

void beforeStageEnds(std::function<void(World&, EventId)> handler) {
  listeners().ends.push_back(std::move(handler));
}

void onSkippedRun(EventId event, std::function<void(World&, const Stage&)> handler) {
  listeners().skippedRuns.emplace(event, std::move(handler));
}

void enrolls(EventId event, std::int32_t state, std::function<void(Player&)> handler) {
  listeners().enrollments[event] = {state, std::move(handler)};
}

}  // namespace server
