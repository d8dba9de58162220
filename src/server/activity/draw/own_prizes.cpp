/*
 * Stores a chosen prize per pool and mixes it into that pool for a draw. What is kept is the
 * position in the list of choices, from 1, so reordering that list would change the prize.
 */
#include "server/activity/draw/own_prizes.h"

#include "server/answer.h"

namespace server {

static std::string nameOf(int pool) { return "choice" + std::to_string(pool); }

bool keepChoice(Run& run, const ActRewardDrawReq& request, const std::string& lists) {
  constexpr std::int32_t choice = 100;
  if (request.type != choice) return false;
  const auto prizes = run.state.row().at(lists, request.subIndex).prizes();
  if (request.index < 1 || request.index > std::ssize(prizes)) refuse(Code::Impossible);
  run.set(nameOf(request.subIndex), request.index);
  return true;
}

std::vector<Prize> withChoice(const Run& run, const std::string& pools, const std::string& lists,
                              int pool) {
  const auto choice = run.number(nameOf(pool));
  const auto choices = run.state.row().at(lists, pool).prizes();
  // Checked again on use, since nothing may have been chosen or the list may be shorter than the
  // stored position.
  if (choice < 1 || choice > std::ssize(choices)) refuse(Code::Impossible);
  auto prizes = run.state.row().at(pools, pool).prizes();
  prizes.push_back(choices[std::size_t(choice) - 1]);
  return prizes;
}

}  // namespace server
