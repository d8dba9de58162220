#pragma once
#include "kite/rule/officer.h"

namespace kite {

// Offers him to the chat (SHARE_OFFICER), or says why that can't be.
void shareOfficer(const OfficerView& officer);

}  // namespace kite
