#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/common.h"
#include "kite/rule/role/edition.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/armory/orders.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/corps/corps.h"
#include "server/login/language.h"
#include "server/pay.h"

namespace server {

// The time of automatic building runs only while something is being built that it has begun.
struct AutoBuild {
  std::int64_t seconds = 0;  // without those until `usedUntil`
  bool on = false;
  double usedUntil = 0;
  bool stands = false;  // the time, though it is on
};

namespace {

constexpr auto deadline = "autoBuild";
constexpr std::int64_t pause = 5;       // seconds between two looks at the base
constexpr std::int64_t longPause = 60;  // the longest while the server makes up for a stop

bool makesUpForStop(const Player& p) { return p.world.present - p.world.now > longPause; }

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

// Seconds until the first of its buildings is done; none: it has begun none.
std::optional<std::int64_t> untilOneIsDone(const Player& p) {
  std::optional<std::int64_t> soonest;
  for (const auto& order : p.read<Orders>().all) {
    if (!order.isAutomatic) continue;
    const auto left = std::int64_t(std::ceil(order.endsAt() - p.world.now));
    soonest = std::min(soonest.value_or(left), left);
  }
  return soonest;
}

template <class Rsp>
Rsp stateOf(Player& p) {
  const auto& state = p.read<AutoBuild>();
  const double used = state.on ? std::max(0.0, state.usedUntil - p.world.now) : 0;
  const auto status = !state.on ? AutoBuildOff : state.stands ? AutoBuildStands : AutoBuildOn;
  return {state.seconds + std::int64_t(used), status};
}

// While it builds, each look at the base costs the time until the next one, also the first.
void work(Player& p) {
  const bool isLate = makesUpForStop(p);
  if (isLate) deliverMined(p);  // saves the mines a turn of their own
  while (hasFreeBuilder(p)) {
    const auto building = nextToRaise(p);
    if (!building) break;
    upgrade(p, {building->id, building->type});
    orderAt(p, TimerKind::Building, building->id).isAutomatic = true;
  }
  auto& state = p.get<AutoBuild>();
  const auto done = untilOneIsDone(p);
  const auto wait =
      isLate ? std::clamp<std::int64_t>(done.value_or(longPause), 1, longPause) : pause;
  const auto next = std::min(state.seconds, wait);
  const auto used = done ? next : 0;
  state.seconds -= used;
  state.usedUntil = p.world.now + double(used);
  state.stands = !done;
  p.later(double(next), deadline);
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
    state.on ? work(p) : p.cancel(deadline);
    return stateOf<BuildAutoSetRsp>(p);
  });
  due(deadline, [](Player& p, auto) {
    auto& state = p.get<AutoBuild>();
    // Like the mines, the builders go on for a day without the player.
    const bool isTooLong =
        makesUpForStop(p) && p.world.now - p.read<CorpsLife>().seenAt > secondsOfDay;
    // Time that would be over before a builder is free is kept. While it stands still, it can wait.
    const bool runsInVain = untilOneIsDone(p) && !hasFreeBuilder(p, double(state.seconds));
    if (isTooLong || state.seconds <= 0 || !canUpgradeAny(p) || runsInVain) {
      state = {.seconds = state.seconds};
      return p.push(stateOf<BuildAutoSetRsp>(p));
    }
    const bool stood = state.stands;
    work(p);
    if (state.stands != stood) p.push(stateOf<BuildAutoInfoRsp>(p));
  });
});

}  // namespace server
