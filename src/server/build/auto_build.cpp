#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/common.h"
#include "kite/rule/role/edition.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/armory/orders.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/login/language.h"
#include "server/pay.h"

namespace server {

// The time of automatic building runs only while it is on and the server runs.
struct AutoBuild {
  std::int64_t seconds = 0;  // without those until the next look at the base
  bool on = false;
  double nextLook = 0;
};

namespace {

constexpr auto deadline = "autoBuild";
constexpr std::int64_t pause = 5;  // seconds between two looks at the base

// The lowest building whose next level can be paid for. What is new, breakthroughs and all that
// costs more than resources are left to the player.
std::optional<BuildingRecord> nextToRaise(Player& p) {
  const auto isPrecious = [](const Need& need) {
    return need.kind == NeedKind::Weapon || need.kind == NeedKind::Item ||
           need.id == GameDef::ITEM_GOLD;
  };
  const Owner owner = ownerOf(p);
  std::optional<BuildingRecord> lowest;
  for (const auto& [id, building] : p.read<Base>().buildings) {
    if (building.lv == 0 || (lowest && lowest->lv <= building.lv)) continue;
    if (!hasBuilding(languageOf(p.state()), building.type)) continue;
    if (awaitsBreakThrough(building) || ordersOf(p, TimerKind::Building, id) > 0) continue;
    const auto step = nextStep(building);
    if (step && std::ranges::none_of(step->needs, isPrecious) &&
        missing(step->needs, owner).empty())
      lowest = building;
  }
  return lowest;
}

void work(Player& p) {
  while (hasFreeBuilder(p)) {
    const auto building = nextToRaise(p);
    if (!building) break;
    upgrade(p, {building->id, building->type});
  }
  p.again(pause, deadline);
  p.get<AutoBuild>().nextLook = p.world.now + pause;
}

// Whether any building could begin within so many seconds. If none could, the time is neither sold
// nor used up; while one still may, it runs on.
bool bringsWork(Player& p, std::int64_t seconds) {
  return canUpgradeAny(p) && hasFreeBuilder(p, double(seconds));
}

template <class Rsp>
Rsp stateOf(Player& p) {
  const auto& state = p.read<AutoBuild>();
  const double untilLook = state.on ? std::max(0.0, state.nextLook - p.world.now) : 0;
  return {state.seconds + std::int64_t(untilLook), state.on};
}

}  // namespace

const Feature autoBuild([] {
  answer<BuildAutoInfoReq>([](Player& p, auto&) { return stateOf<BuildAutoInfoRsp>(p); });
  answer<BuildAutoBuyReq>([](Player& p, auto&) {
    const auto seconds = p.read<AutoBuild>().seconds + commonCfg("auto_build_time");
    if (!canUpgradeAny(p)) refuse(Code::NothingToBuild);
    if (!hasFreeBuilder(p, double(seconds))) refuse(Code::BuildersBusy);
    take(p, GameDef::ITEM_GOLD, commonCfg("auto_build_cost"));
    p.get<AutoBuild>().seconds = seconds;
    return stateOf<BuildAutoBuyRsp>(p);
  });
  answer<BuildAutoSetReq>([](Player& p, auto&) {
    auto& state = p.get<AutoBuild>();
    if (state.seconds <= 0) refuse(Code::NoAutoTime);
    state.on = !state.on;
    if (state.on) {
      state.seconds -= pause;  // each look at the base costs time, also the first
      work(p);
    } else {
      p.cancel(deadline);
    }
    return stateOf<BuildAutoSetRsp>(p);
  });
  due(deadline, [](Player& p, auto) {
    auto& state = p.get<AutoBuild>();
    if (state.seconds > 0 && bringsWork(p, state.seconds)) {
      state.seconds -= pause;
      return work(p);
    }
    state = {.seconds = state.seconds};
    p.push(stateOf<BuildAutoSetRsp>(p));
  });
});

}  // namespace server
