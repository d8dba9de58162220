#pragma once
#include <cstdint>
#include <string>

#include "kite/message/service/mail.h"
#include "kite/message/service/report.h"

namespace kite {

struct MailMod {
  std::int32_t index = 0;  // 1 reports, 2 mail; 0: where something is unread
};
struct ReadEMailMod {
  MailRecord mail;
};
struct WriteEMailMod {
  std::string name = {};
};

// The role is the one who shared the report.
struct FightReportMod {
  std::int32_t openType = GameDef::MAIL_REPORT_TYPE_1;
  FightReportDetail info = {};
  std::int64_t roleId = 0;
  std::string roleName = {};
};
struct SpyMailMod {
  std::int32_t openType = GameDef::MAIL_REPORT_TYPE_1;
  ScoutReportDetail info = {};
  std::int64_t roleId = 0;
  std::string roleName = {};
};

}  // namespace kite
