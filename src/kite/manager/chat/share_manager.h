#pragma once
#include <source_location>

#include "kite/event/chat/chat.h"
#include "kite/event/chat/share.h"
#include "kite/game/base_manager.h"
#include "kite/rule/chat/markup.h"

namespace kite {

namespace GameDef {
// The kinds of shares. The number is the first field of a payload.
enum ShareType : std::int32_t {
  SHARE_TYPE_1 = 1,  // carrier
  SHARE_TYPE_2,      // corps drill
  SHARE_TYPE_3,      // corps battle, won
  SHARE_TYPE_4,      // corps battle, lost
  SHARE_TYPE_5,      // target of a troop
  SHARE_TYPE_6,      // unit
  SHARE_TYPE_7,      // commander equipment
  SHARE_TYPE_8,      // weapon part
  SHARE_TYPE_9,      // officer
  SHARE_TYPE_10,     // position in the warlord war
  SHARE_TYPE_11,     // arena report, attacked
  SHARE_TYPE_12,     // arena report, defended
  SHARE_TYPE_13,     // achievement
  SHARE_TYPE_14,     // unit with counter and aura
  SHARE_TYPE_15,     // conquest battle
  SHARE_TYPE_16,     // lucky box
  SHARE_TYPE_17,     // lucky box notice
  SHARE_TYPE_18,     // trade
  SHARE_TYPE_19,     // corps order
  SHARE_TYPE_20,     // corps contact
  SHARE_TYPE_21,     // corps recruitment
  SHARE_TYPE_22,     // siege
  SHARE_TYPE_23,     // energy card
  SHARE_TYPE_24,     // fair-play report, attacked
  SHARE_TYPE_25,     // fair-play report, defended
  SHARE_TYPE_26,     // weapon device
  SHARE_TYPE_27,     // gift of activity 12169
  SHARE_TYPE_28,     // army-war report
  SHARE_TYPE_29,     // army-war recruitment
  SHARE_TYPE_30,     // warship
  SHARE_TYPE_31,     // greeting of activity 12182
  SHARE_TYPE_32,     // gift of activity 12193
};
}  // namespace GameDef

// A share as raw values, from which every reader builds the text in their own language. Shares of
// the player's own things (SharedThingRow) leave out the sharer's name, which is added for them.
struct SharePayload {
  std::int32_t type = 0;
  std::vector<SpanValue> fields = {};

  std::string text() const;     // as it travels in overseas editions
  std::string comment() const;  // the same without the sharer, for the battle-report circle
};

// Builds the markup of a share from its fields; empty if they name nothing known.
using ShareBuilder = std::function<std::string(const SpanFields& fields)>;
// Adds a kind of share, in any file. The builder gives the whole message.
struct ShareTypeRow {
  ShareTypeRow(std::int32_t type, ShareBuilder build,
               std::source_location where = std::source_location::current());
};
// Adds a kind of share that reads "<player> shared <thing>". The builder gives the thing's span.
struct SharedThingRow {
  SharedThingRow(std::int32_t type, ShareBuilder build,
                 std::source_location where = std::source_location::current());
};

// The markup of a received payload, or nothing. A known sender replaces the name in the payload.
std::string expandShare(std::string_view payload, const std::string& sender = {});
// The bare span of a circle post's attachment, or nothing.
std::string expandShareComment(std::string_view comment);

// Carries what features share: into the chat, and to other apps where the edition has a way there.
class ShareManager final : public BaseManager {
 public:
  // Sends the payload in overseas editions, and the finished text elsewhere.
  static bool send(const SharePayload& payload, const ChatTarget& to);

  struct ThirdShare {
    static constexpr std::int32_t picture = 32;
    std::int32_t channel = 0;  // any other channel shares the link
    std::string title = {}, path = {}, url = {};
    std::int32_t type = 1;
  };
  static bool hasShareApi();
  static bool shareThird(const ThirdShare& share);

 private:
  void registerAll() override;
};

// The event that sends a payload to a channel of ShareTo.
EventName::SHARE shareEvent(const SharePayload& payload, std::int32_t channel);

}  // namespace kite
