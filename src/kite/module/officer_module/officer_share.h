#pragma once
#include "kite/manager/chat/share_manager.h"
#include "kite/module/share_chooser.h"
#include "kite/rule/officer/officer.h"

namespace kite {

SharePayload officerPayload(const GeneralInfo& info);
Share officerShare(const OfficerView& officer);
// Asks where to, or says why that can't be.
void shareOfficer(const engine::Owner& owner, const OfficerView& officer);

}  // namespace kite
