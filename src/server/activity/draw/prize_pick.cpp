#include "kite/rule/activity/draw/prize_pick.h"

#include "server/activity/draws.h"
#include "server/answer.h"

namespace server {
namespace {

std::string nameOf(const char* what, int pool) { return what + std::to_string(pool); }

// The chosen prize joins the pool until the player chooses another.
bool choose(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  constexpr std::int32_t choice = 100;
  if (request.type != choice) return false;
  const auto prizes = run.state.row().at("xreward_", request.subIndex).prizes();
  if (request.index < 1 || request.index > std::ssize(prizes)) refuse(Code::Impossible);
  run.set(nameOf("choice", request.subIndex), request.index);
  return true;
}

bool drawPicked(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  if (request.type < PickForGems || request.type > PickFive) refuse(Code::Impossible);
  const auto type = PickType(request.type);
  const int pool = poolOf(type);
  const auto choice = run.number(nameOf("choice", pool));
  if (choice == 0) refuse(Code::Impossible);
  if (type == PickForGems && isPickedOut(run.state)) refuse(Code::ActivityNoDrawsLeft);

  const auto price = pickPrice(run.state, type);
  if (type == PickOnce && freeDrawsLeft(run, *run.activity.draw()) > 0)
    run.add("freeDraws");
  else
    run.take({{type == PickForGems ? GameDef::ITEM_GEM : GameDef::ITEM_GOLD, price}});

  auto prizes = run.state.row().at("reward_", pool).prizes();
  prizes.push_back(run.state.row().at("xreward_", pool).prizes().at(std::size_t(choice) - 1));
  const int draws = type == PickFive ? 5 : 1;
  for (int i = 0; i < draws; ++i) {
    const ItemCount won = prizes[pickPrize(prizes)].item;
    answer.itemList.push_back({won.id, won.count});
  }
  run.add(nameOf("drawn", pool), draws);
  awardDraw(run, *run.activity.draw(), answer);
  return true;
}

void showPicks(Run& run) {
  for (int pool : {1, 2})
    if (const auto drawn = run.number(nameOf("drawn", pool)))
      run.state.setParam(2 + pool, drawn + 1);
}

const RulesRow prizePick(YYHD_PRIZE_PICK,
                         {.prepare = showPicks, .claim = choose, .draw = drawPicked});

}  // namespace
}  // namespace server
