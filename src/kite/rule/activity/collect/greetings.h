#pragma once
#include "kite/rule/activity/collect/ids.h"
#include "kite/rule/activity/descriptor.h"

// Greeting cards: letters, the tasks of the day, and a pack of cards.
namespace kite::activity {

enum GreetingRow : std::int32_t {
  FirstGreetingTask = 21,
  CardPack = 50,
  FirstLetter = 101,
  LastLetter = 999,
  NewGreetingTasks = 1000,  // claims new tasks; no row of the detail is about it
};

// The latest first.
std::vector<ActDetailRow> lettersOf(const ActivityState& state);
int unreadLetters(const ActivityState& state);

// Greetings to choose from, by their style.
struct GreetingStyle {
  std::string name;
  std::vector<std::string> texts;  // text keys
};
std::vector<GreetingStyle> greetingStyles();

}  // namespace kite::activity
