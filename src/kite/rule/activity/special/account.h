#pragma once
#include "kite/rule/activity/state.h"

// The reward for an account that is verified or bound. Whether it is, only the server decides; the
// phone's services tell no more than yes or no.
namespace kite::activity {

enum class AccountEdition : std::uint8_t { Domestic, Traditional, Publisher };

struct AccountFacts {
  AccountEdition edition = AccountEdition::Domestic;
  bool hasVerifyScreen = false;             // of the phone's services, in the domestic edition
  bool isKnownThere = false;                // verified or bound, as those services say
  std::optional<std::int32_t> status = {};  // of the detail's first row
};

// What the reward's button does. Where the phone offers nothing, a second button asks the server.
enum class AccountStep : std::uint8_t { Guide, VerifyScreen, AccountSettings, Claim, Done };
struct AccountButtons {
  AccountStep step = AccountStep::Guide;
  bool hasCheck = false;
};
AccountButtons accountButtons(const AccountFacts& facts);

}  // namespace kite::activity
