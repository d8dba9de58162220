/*
 * Adds to several shops what their descriptors do not cover: goods that depend on the server's
 * age, packs opened step by step, and gift codes. The shop rules only write into the state of a
 * run, apart from a reminder kept for the next online step. Gift codes have a request of their
 * own, and its handler checks, marks and gives in one go.
 */
#include <cctype>

#include "kite/message/activity/shop.h"
#include "kite/rule/activity/shop/discount_shop.h"
#include "server/activity/claims.h"
#include "server/answer.h"
#include "server/login/online_time.h"
#include "server/open_days.h"

namespace server {
namespace {

// The goods of the VIP shop change with the age of the server.
void offerVipRows(Run& run) {
  // The age starts at 0 on the opening day, and both bounds are included: 0 to 6 covers the first
  // seven days.
  const auto age = openDays(run.p.world) - 1;
  for (std::int32_t number = 0; Cell row : rowsInOrder(run.state, "order")) {
    // Rows that are not on offer are numbered too, so a row's key follows from its place in the
    // order and does not shift with age.
    ++number;
    if (row["open_days"][1].number() <= age && age <= row["open_days"][2].number())
      run.state.put(number).value1 = "1";
  }
}

const RulesRow vipShop(12161, {.prepare = offerVipRows});

const RulesRow resourcePacks(12089, {.detail = showPackSteps});
const RulesRow boxes(12098, {.detail = showPackSteps});
const RulesRow officerBoxes(12138, {.detail = showPackSteps});

// The free steps ask for time online, then for merit, then for a recharge.
void showHolidaySteps(Run& run) {
  showPackSteps(run);
  const std::int64_t reached[] = {onlineSeconds(run.p, since(double(run.state.icon.time1))),
                                  run.count(during(Deed::MeritEarned)),
                                  run.count(during(Deed::Recharged))};
  // The value of row 1 is the step the player is on, counted from 1; beyond the last step all is
  // claimed. On step 1 with a need of 3600 and 3000 seconds online, 600 are missing and the step
  // is unmet.
  ActDetailRow& row = run.state.put(1);
  if (row.value > std::min(run.state.cell("renwugift").size(), std::ssize(reached))) {
    row.status = ActClaimed;
    return;
  }
  const auto missing = run.state.row().at("renwu_", row.value).number() - reached[row.value - 1];
  row.status = missing <= 0 ? ActClaimable : ActUnmet;
  run.state.icon.num += row.status == ActClaimable;
}

// The time of the reminder is kept, so that further updates before it do not schedule more. At
// 1000 with 600 seconds missing it is set for 1601, one second after the need is met.
void remindOfOnlineStep(Run& run) {
  const auto missing = run.state.cell("renwu_1").number() -
                       onlineSeconds(run.p, since(double(run.state.icon.time1)));
  const auto now = std::int64_t(run.p.world.now);
  if (missing <= 0 || run.number("reminder") > now) return;
  run.set("reminder", now + missing + 1);
  run.remindAt(double(now + missing + 1));
}

const RulesRow holidayGifts(12117, {.update = remindOfOnlineStep, .detail = showHolidaySteps});

// Players may type a code in any case, and with spaces around it.
std::string plainCode(const std::string& typed) {
  std::string code;
  // The unsigned type matters: the character functions are undefined for negative values, which a
  // plain char can hold for letters outside ASCII.
  for (const unsigned char letter : typed)
    if (!std::isspace(letter)) code += char(std::toupper(letter));
  return code;
}

const Feature giftCodes([] {
  answer<PackageCodeReq>([](Player& p, auto& m) {
    Run run(p, 12029);
    const auto code = plainCode(m.codeStr);
    for (Cell row : run.state.rows()) {
      // The table's text is compared as it stands, so codes there must be in capitals and without
      // spaces. An empty input must not match a row without a code.
      if (code.empty() || row["code"].text() != code) continue;
      const auto key = std::int32_t(row.key());
      // Each row of codes works once per player and run; the refusal comes before anything is
      // marked or given.
      if (run.taken(key) > 0) refuse(Code::GiftCodeUsed);
      run.markTaken(key);
      run.give(row["reward"].items());
      return PackageCodeRsp{};
    }
    refuse(Code::GiftCodeUnknown);
  });
});

}  // namespace
}  // namespace server
