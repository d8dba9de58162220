#pragma once
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

// What is wrong with the tables of an activity, as its descriptor reads them at each grade.
std::vector<std::string> problemsOf(const Activity& activity);

// Replaces the table of this name with one from the server. False, with the reasons in the log, if
// the name is not allowed, or if the text does not parse or fails the checks; the old table then
// stays.
bool replaceTable(const std::string& name, const std::string& content);

}  // namespace kite::activity
