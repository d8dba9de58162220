#pragma once
#include <source_location>

#include "kite/message/activity/services.h"
#include "kite/rule/activity/collect/gifts.h"
#include "server/activity/run.h"

// How players send something of an activity to each other. What all gifts have in common is checked
// here; the activity moves the gift:
//
//   const GiftRow cards(12169, {.deliver = [](Run& from, Run& to, auto& gift) { ... }});
namespace server {

struct GiftRules {
  // Takes the gift from one player and hands it to the other, or refuses.
  std::function<void(Run& from, Run& to, const kite::ActSendCardsReq& gift)> deliver;
  std::size_t longest = longestGiftNote;  // characters of the message
  // Lets a stand-in have something to send back, and says what. None: nothing comes back.
  std::function<std::optional<kite::ActSendCardsReq>(Run& standIn, const Run& player)> thanks = {};
};

// The name of the deadline at which a stand-in sends its return gift to the player for whom it was
// set.
std::string giftThanks(std::int32_t actId);

struct GiftRow {
  GiftRow(std::int32_t actId, GiftRules rules,
          std::source_location where = std::source_location::current());
};

// The records of gifts that a player sees in some activities.
struct GiftRecord {
  std::int32_t status = 0;
  std::int64_t value = 0;
  std::string value1, value2;
};
void addRecord(Run& run, GiftRecord record);
void showRecords(Run& run);  // for ActivityRules::prepare

// The name of the receiver's number that counts gifts from this sender. Gifts of stand-ins are
// counted apart, so that they take no friend's place.
std::string receivedFrom(const Run& sender);

// Refuses the second gift of a day from the same player to the same other one.
void onceADay(Run& from, const Run& to);
bool hasGiftOfToday(const Run& run, RoleId receiver);  // from the player of that run

}  // namespace server
