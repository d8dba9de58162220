/*
 * Turns the login record, attribute changes and completed purchases into events for the
 * publisher's SDK. RoleReports only listens: each pair of a PlayerAttrNotify goes through
 * report(), which chooses a helper by the attribute's name, and the helper chooses events by the
 * running edition. Named events leave through send() as a table of strings. Two things are
 * remembered between changes: the last power, for this login, and the recharge thresholds already
 * reported, in the storage.
 */
#include "engine/storage.h"
#include "kite/event/main/main.h"
#include "kite/game/role_key.h"
#include "kite/kit/edition.h"
#include "kite/manager/bag/payment.h"
#include "kite/manager/role/role_manager.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

// Two of the traditional-Chinese edition's services get each event, under ids of their own. The
// names stand for the ids that its publisher hands out.
struct FantiEvent {
  const char *standard, *adjust;
};

// Matched by equality in reportVip(), so a change from 2 straight to 4 sends nothing for 3.
constexpr std::pair<std::int64_t, FantiEvent> vipEvents[] = {
    {1, {"TYPE_ADD_PAYMENT_INFO", "TYPE_ADD_PAYMENT_INFO_ADJSUT"}},
    {3, {"TYPE_ADD_TO_CARD", "TYPE_ADD_TO_CARD_ADJSUT"}},
    {5, {"TYPE_ADD_TO_WISHLIST", "TYPE_ADD_TO_WISHLIST_ADJSUT"}},
    {7, {"TYPE_COMPLETE_REGISTRATION", "TYPE_COMPLETE_REGISTRATION_ADJSUT"}},
    {10, {"TYPE_CONTENT_VIEW", "TYPE_CONTENT_VIEW_ADJSUT"}}};

// By the recharge total that is reached, the highest first.
constexpr std::pair<std::int64_t, FantiEvent> rechargeEvents[] = {
    {3000, {"TYPE_LEVEL_ACHIEVED_GLOAL_STANDARD", "TYPE_LEVEL_ACHIEVED_GLOAL"}},
    {1000, {"TYPE_INITIATED_CHECKOUT_GLOAL_STANDARD", "TYPE_INITIATED_CHECKOUT_GLOAL"}},
    {300, {"TYPE_CONTENT_VIEW_GLOAL_STANDARD", "TYPE_CONTENT_VIEW_GLOAL"}},
    {200, {"TYPE_COMPLETE_REGISTRATION_GLOAL_STANDARD", "TYPE_COMPLETE_REGISTRATION_GLOAL"}},
    {70, {"TYPE_ADD_TO_WISHLIST_GLOAL_STANDARD", "TYPE_ADD_TO_WISHLIST_GLOAL"}},
    {50, {"TYPE_ADD_TO_CARD_GLOAL_STANDARD", "TYPE_ADD_TO_CARD_GLOAL"}},
    {15, {"TYPE_ADD_PAYMENT_INFO_GLOAL_STANDARD", "TYPE_ADD_PAYMENT_INFO_GLOAL"}},
    {10, {"TYPE_ACHIEVEMENT_UNLOCKED_GLOAL_STANDARD", "TYPE_ACHIEVEMENT_UNLOCKED_GLOAL"}}};

void send(const std::string& operation, const sdk::Table& arguments) {
  the<sdk::SDKManager>().invokeSDKOnGLThread(operation, arguments);
}

// The two services read the id under different keys, "type" and "name", so the tables can't be
// shared.
void send(FantiEvent event) {
  send("fantiStandardEvent", {{"type", event.standard}});
  send("fantiAdjustEvent", {{"name", event.adjust}});
}

// `arguments` is a copy, to which the event's name and the player's id and level are added. The
// level is the default of getLevel(), with breakthroughs counted.
void track(const char* event, sdk::Table arguments = {}) {
  arguments["event"] = event;
  arguments["roleId"] = std::to_string(the<RoleManager>().getRoleId());
  arguments["roleLevel"] = std::to_string(the<RoleManager>().getLevel());
  send("pimoEventTrack", arguments);
}

// Levels other than 7 and 10 are dropped here, so that below "not the first" can only mean 10.
void reportFantiLevel(std::int64_t level) {
  if (level != 7 && level != 10) return;
  const bool isFirst = level == 7;
  if (isFantiGloal())
    return send(isFirst ? FantiEvent{"TYPE_EVENT2_GLOALl_STANDARD", "TYPE_EVENT2_GLOALl"}
                        : FantiEvent{"TYPE_EVENT3_GLOALl_STANDARD", "TYPE_EVENT3_GLOALl"});
  send("fantiEvent", {{"name", isFirst ? "event2" : "event3"}, {"value", ""}});
  send("fantiAdjustEvent", {{"name", isFirst ? "q3mz7p" : "ve5hko"}, {"value", ""}});
}

void reportLevel(std::int64_t level) {
  // Told of every level change, before the milestones below narrow it down.
  if (!isAbroad() || isFanti()) the<sdk::SDKManager>().putPlayerData(sdk::PlayerData::LevelChange);
  if (isFanti()) {
    reportFantiLevel(level);
  } else if (isJapan()) {
    // Exact matches only: 6 sends "lv.6", while 7 sends nothing.
    if (std::ranges::count(std::array{1, 4, 6, 10, 20, 30, 40}, level) > 0)
      send("japanEvent", {{"eventName", "lv." + std::to_string(level)}});
  } else if (isAbroad() && level == 9) {
    track("commander_9");
  }
}

void reportVip(std::int64_t vip) {
  // This edition has an event for the first VIP level alone. The return keeps the ids of the other
  // table from being sent as well.
  if (isFantiGloal()) {
    if (vip == 1) send({"TYPE_SPENT_COMPLETION_GLOALl_STANDARD", "TYPE_SPENT_COMPLETION_GLOALl"});
    return;
  }
  for (const auto& [level, event] : vipEvents)
    if (level == vip) send(event);
}

// Only the highest threshold that the total reaches is reported, and only once for each role.
void reportRechargeTotal(std::int64_t cents) {
  // The division drops the cents: 6999 gives 69, which misses the row of 70 and finds that of 50.
  // The first hit is the highest one only because the table runs downwards.
  const auto* reached =
      std::ranges::find_if(rechargeEvents, [=](auto& row) { return cents / 100 >= row.first; });
  if (reached == std::end(rechargeEvents)) return;
  // Role and threshold are both in the key, so each threshold has a mark of its own. A total that
  // jumps from 40 to 320 marks and reports 300 alone; 50, 70 and 200 are passed over.
  const auto key = keyOfRole("notifyPropertyChange314") + std::to_string(reached->first);
  if (the<engine::Storage>().number(key) != 0) return;
  the<engine::Storage>().setNumber(key, 1);
  send(reached->second);
}

void reportPurchase(const ChargeCompleteNotify& paid) {
  // Money comes in cents: 499 is reported as 4.99.
  const auto amount = plainNumber(double(paid.money) / 100);
  if (isPublisherEdition()) {
    // The groups are exact prices in cents, not ranges. A purchase at another price still sends
    // finish_purchase.
    if (paid.money == 99 || paid.money == 499) track("purchase_1_5");
    if (paid.money == 999 || paid.money == 1999) track("purchase_10_20");
    if (paid.money == 4999 || paid.money == 9999) track("purchase_50_100");
    track("finish_purchase", {{"amount", amount}});
  } else if (isFanti()) {
    send("fantiStandardEvent",
         {{"type", isFantiGloal() ? "TYPE_PURCHASE_GLOAL_STANDARD" : "TYPE_PURCHASE"},
          {"amount", amount}});
    send("fantiAdjustRevenueEvent",
         {{"name", isFantiGloal() ? "TYPE_PURCHASE_GLOAL" : "TYPE_PURCHASE_ADJSUT"},
          {"amount", amount}});
  }
}

// Tells the publisher's services of the milestones that the player reaches.
class RoleReports final : public BaseManager {
  void registerAll() override {
    // The power at login is the starting point. Without it the first change would be compared with
    // 0, and a player long above 100,000 would be reported as just having got there. role() must
    // hold the new record by the time this runs.
    on<PlayerLoginRes>([this] { *_power = role().zhanDouLi; });
    on<PlayerAttrNotify>([this](auto& push) {
      for (const auto& [id, value] : push.attrList) report(attributeName(id), value);
    });
    // A practice purchase pays no money, so there is no revenue to report.
    on<ChargeCompleteNotify>([](auto& paid) {
      if (payment() != Payment::Practice) reportPurchase(paid);
    });
  }

  void report(std::string_view attribute, std::int64_t value) {
    if (attribute == "dengJi" || attribute == "SilingDengJi") reportLevel(value);
    if (attribute == "vip" && isFanti()) reportVip(value);
    if (attribute == "chongZhi" && isFantiGloal() && payment() != Payment::Practice)
      reportRechargeTotal(value);
    if (attribute != "zhanDouLi") return;
    // Stored before the checks below, so that the next change is compared with the latest power
    // even when nothing is sent. A threshold passed while World is closed is therefore not
    // reported later.
    const auto before = std::exchange(*_power, value);
    if (!isAbroad() || !isOpen<World>()) return;
    // Both lines can apply at once: from 95,000 to 1,200,000 sends both events, from 100,000 to
    // 120,000 neither.
    if (before < 100'000 && value >= 100'000) track("power_100k");
    if (before < 1'000'000 && value >= 1'000'000) track("power_1M");
  }

  PerLogin<std::int64_t> _power{this};
};
const ManagerRow<RoleReports> roleReportsRow;

}  // namespace
}  // namespace kite
