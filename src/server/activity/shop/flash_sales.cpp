#include "kite/rule/activity/shop/flash_sales.h"

#include "server/activity/run.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/dice.h"

namespace server {
namespace {

struct FlashSlot {
  std::int64_t number = 0, hour = 0;
  double from = 0, until = 0;
};

// The slot that runs or comes next today; after the last one, that one.
FlashSlot slotOf(const Run& run, const std::vector<std::int64_t>& hours, std::int64_t length) {
  const double now = run.p.world.now;
  FlashSlot slot;
  for (auto hour : hours) {
    const double from = timeOn(dayOf(now), double(hour) * secondsOfHour);
    slot = {slot.number + 1, hour, from, from + double(length) * secondsOfHour};
    if (now < slot.until) break;
  }
  return slot;
}

FlashSlot slotOf(const Run& run) {
  if (run.id != armsSale)
    return slotOf(run, run.state.cell("miaosha").numbers(), run.state.cell("mstime").number());
  constexpr std::int64_t armsSlotHours = 4;
  std::set<std::int64_t> hours;
  for (Cell row : run.state.rows())
    if (const auto hour = row["time_open"].number()) hours.insert(hour);
  return slotOf(run, {hours.begin(), hours.end()}, armsSlotHours);
}

// The client is told when a slot opens or closes.
void remindOfSlot(Run& run) {
  const FlashSlot slot = slotOf(run);
  const double next = run.p.world.now < slot.from ? slot.from : slot.until;
  if (run.number("reminder") == std::int64_t(next)) return;
  run.set("reminder", std::int64_t(next));
  run.remindAt(next);
}

void showSlot(Run& run) {
  const FlashSlot slot = slotOf(run);
  const double now = run.p.world.now;
  run.state.icon.param = run.id == armsSale ? slot.hour : slot.number;
  run.state.setParam(slotStartIn(run.id), std::int64_t(slot.from));
  run.state.setParam(slotStartIn(run.id) + 1, std::int64_t(slot.until));
  run.state.setParam(slotIsClosedIn, now < slot.from || slot.until <= now);
}

// The goods of every slot have the same keys, so their purchases begin anew with each.
void beginVoucherSlot(Run& run) {
  remindOfSlot(run);
  const FlashSlot slot = slotOf(run);
  // Counted as the clocks show it, so that another time zone brings no slot a second time.
  const auto hour = dayOf(run.p.world.now) * std::int64_t(24) + slot.hour;
  if (run.number("slotHour") >= hour) return;
  run.set("slotHour", hour);
  for (Cell goods : run.state.row().at("msitem_", slot.number).entries())
    run.forgetTaken(std::int32_t(goods.key()));
}

void showVoucherSale(Run& run) {
  showSlot(run);
  std::int64_t vouchers = 0;
  for (const auto& [pos, item] : run.p.read<Bag>().base)
    if (item.itemId == run.state.cell("daiquan").id()) vouchers += item.count;
  run.state.setParam(vouchersIn, vouchers);
}

const RulesRow special(specialSale, {.update = beginVoucherSlot, .prepare = showVoucherSale});
const RulesRow withVouchers(voucherSale, {.update = beginVoucherSlot, .prepare = showVoucherSale});

// What all players have bought in the present slot.
struct FlashStock {
  double slotFrom = 0;
  std::map<std::int32_t, std::int64_t> sold;
};

// Stand-in players buy at a steady pace, and some goods sell out before their slot ends.
std::int64_t soldToStandIns(const World& world, const FlashSlot& slot, Cell row) {
  const double passed = std::clamp((world.now - slot.from) / (slot.until - slot.from), 0.0, 1.0);
  const auto percent = Dice(std::uint64_t(slot.from) + std::uint64_t(row.key())).between(40, 140);
  return std::int64_t(passed * double(row["servernum"].number() * percent) / 100);
}

void showStock(Run& run) {
  const World& world = run.p.world;
  const FlashSlot slot = slotOf(run);
  const auto& stock = readRun<FlashStock>(world, run.id);
  for (Cell row : run.state.rows()) {
    if (row["time_open"].number() != slot.hour) continue;
    const auto key = std::int32_t(row.key());
    auto sold = soldToStandIns(world, slot, row);
    if (stock.slotFrom == slot.from && stock.sold.contains(key)) sold += stock.sold.at(key);
    run.state.put(key).status = std::int32_t(std::min(sold, row["servernum"].number()));
  }
}

void takeFromStock(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (run.state.table()[request.index]["servernum"].number() == 0) return;
  auto& stock = ofRun<FlashStock>(run.p.world, run.id);
  if (const double from = slotOf(run).from; stock.slotFrom != from) stock = {from, {}};
  ++stock.sold[request.index];
  tellActivities(run.p.world);
}

const RulesRow arms(armsSale, {.update = remindOfSlot,
                               .prepare = showSlot,
                               .detail = showStock,
                               .claimed = takeFromStock});

}  // namespace
}  // namespace server
