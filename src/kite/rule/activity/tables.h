#pragma once
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

// What is wrong with the tables of an activity, as its descriptor reads them at each grade.
std::vector<std::string> problemsOf(const Activity& activity);

// Puts a table from the server in place of the one of its name. False, with the reasons in the
// log, when the name is none, or the text does not parse or fails the checks: the old one stays.
bool replaceTable(const std::string& name, const std::string& content);

}  // namespace kite::activity
