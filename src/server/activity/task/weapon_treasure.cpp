/*
 * Lets a player hunt for a random prize in one of two tables, free within a daily allowance or for
 * lucky coins. `showHunt` puts the row of the day into the icon, and the request handler draws
 * from that same row.
 */
#include "kite/message/activity/services.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/activity/task/ids.h"
#include "server/activity/draws.h"
#include "server/answer.h"
#include "server/pay.h"

// A hunt costs lucky coins, which are bought where they are short. Row 0 of a table has the costs.
namespace server {
namespace {

using namespace GameDef;

std::int32_t freeHunts(const Run& run) {
  return std::int32_t(run.state.table()[0]["free"].number() - run.numberToday("freeHunts"));
}

void showHunt(Run& run) {
  // Row 0 is not a day, hence the subtraction; the minimum of 1 keeps the remainder below from
  // dividing by zero.
  const auto days = std::max<std::int64_t>(run.state.table().size() - 1, 1);
  // Cycles through rows 1 to `days`: with 7 rows, day 100 gives 100 % 7 + 1 = 3.
  run.state.icon.param = dayOf(run.p.world) % days + 1;
  run.state.icon.num = freeHunts(run);
}

const RulesRow weaponTreasure(ACTIVITY_TRES_ID, {.detail = showHunt});

const Feature hunts([] {
  answer<ActTresWeaponDrawReq>([](Player& p, auto& m) {
    Run run(p, ACTIVITY_TRES_ID);
    if (m.index != 1 && m.index != 2) refuse(Code::Impossible);
    const Cell table = activityTable(m.index == 1 ? "TanBaoputongCfg" : "TanBaogaojiCfg");
    if (m.drawType == 0) {
      // Free hunts exist only for the first table.
      if (m.index != 1 || freeHunts(run) <= 0) refuse(Code::ActivityNoDrawsLeft);
      run.add("freeHunts");
    } else {
      buyAndPay(p, needsOf({{ITEM_LUCKY_COIN, table[0]["xingyungbi"].number()}}));
    }
    const auto prizes = table[run.state.icon.param]["show"].prizes();
    const ItemCount won = prizes[pickPrize(prizes)].item;
    run.give({won});
    did(p, Deed::TreasureHunted, 1, m.index);
    // Counted anew, so the answer includes the free hunt just used.
    return ActTresWeaponDrawRsp{m.drawType, m.index, freeHunts(run), {{won.id, won.count}}};
  });
});

}  // namespace
}  // namespace server
