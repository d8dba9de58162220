#pragma once
#include "kite/rule/activity/collect/ids.h"
#include "kite/rule/activity/descriptor.h"

// What players send to each other: cards of a collection, festive gifts, paper cranes and greeting
// cards.
namespace kite::activity {

constexpr std::size_t longestGiftNote = 30, longestGreeting = 150;  // characters
constexpr std::int32_t hatRow = 1000;                               // claims the festive hat

// A crane is given with the sender's name or without.
enum CraneKind : std::int32_t { SignedCrane, AnonymousCrane };

// Players ask their corps for a gift by a link in the chat. It is a span <E> of this kind, with the
// asker's id, name, head, frame, cap and glasses in its fields 3 to 8, and perhaps a card and its
// place on the board. Overseas editions send it as a share.
struct GiftLink {
  std::int32_t kind, share, actId;
};
inline constexpr GiftLink giftLinks[] = {{140, 27, GameDef::YYHD_ACT_12169_ID},
                                         {150, 31, GameDef::YYHD_ACT_12182_ID},
                                         {170, 32, GameDef::YYHD_ACT_12193_ID}};

// The records of an activity are detail rows from this index on, the oldest first. The status tells
// what happened; an answered gift came from somebody who has had today's gift in return.
enum GiftRecordStatus : std::int32_t { SentGift, ReceivedGift, AnsweredGift };
std::int32_t firstRecord(std::int32_t actId);
std::vector<ActDetailRow> giftRecords(const ActivityState& state);

}  // namespace kite::activity
