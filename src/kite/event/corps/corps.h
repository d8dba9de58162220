#pragma once
#include <cstdint>
#include <string>

#include "kite/message/corps/joining.h"

// The windows of a corps, and what its managers tell them.
namespace kite {

// The home of the player's corps.
struct TeamMod {};
// Finds a corps or founds one.
struct CreateTeamMod {
  std::int32_t index = 1;  // tab
};
// The card of any corps.
struct TeamInfoMod {
  CorpsDetail corpsDetail;
};
// Greets somebody who has just joined the corps.
struct WelcomeBodyMod {
  std::int64_t roleId = 0;
  std::string roleName = {};
};
// Asks whether to leave the corps for another one.
struct ExitTeamMod {
  std::int32_t type = 1;
  std::int64_t teamId = 0;
};
// A corps that is looking for players like this one.
struct TeamHelpMod {
  std::int64_t corpsId = 0;
  std::int32_t head = 0;
  std::string playerName = {}, corpsName = {}, text = {};
};
struct TeamInvitedMod {
  CorpsInviteNotify invitation;
};

struct TeamMemberMod {
  std::int32_t index = 1;
};
struct TeamDonateMod {
  std::int32_t index = 1;
};
struct TechMod {
  std::int32_t index = 1;
  std::int32_t param = 0;  // the technology to donate to at once
};
struct TeamStoreMod {
  std::int32_t index = 1;
};
struct TeamWelfareMod {
  std::int32_t index = 1;
};
struct TeamInformationMod {
  std::int32_t index = 1;
};
struct MessageBoardMod {
  std::int64_t corpsId = 0;  // 0: the player's own
  std::string corpsName = {};
};
struct TeamSettingMod {};
struct TeamNoticeMod {};
struct TeamEmblemMod {
  std::int32_t index = 1;
};
struct JTChapterMod {
  std::int32_t index = 1;
};
struct TeamTreasureMod {
  std::int32_t index = 1;
};
struct CongressMod {
  std::int32_t index = 1;
};

// A member calls the corps to the member's base, or to a city.
struct TeamCallMod {
  std::string name = {}, context = {};
  std::int32_t pos = 0, mapId = 0;
};
struct ControlCityGetMod {
  std::int32_t cityId = 0;
};

namespace EventName {

// The player has left the corps or was removed. Whoever keeps something of it forgets it now.
struct CORPS_LEFT {};

struct APPLY_NUM {
  int value;  // the applications that the player may answer
};
struct UPDATE_TEAM_FULI {};  // today's welfare waits, or no longer does
struct TEAM_CHENGHAO_SET {};
struct TEAM_CHENGHAOIMG_SET {};
struct BUILD_HELP_OTHER {};
struct TECH_HELPED {};
struct UPDATE_CORPS_COUNTER {};  // the attempts at the corps chapters

}  // namespace EventName
}  // namespace kite
