#pragma once
#include "kite/manager/corps/war/corps_war_model.h"
#include "kite/module/tab_host.h"

// The pages that the windows of the three corps wars are made of.
namespace kite {

// How a war presents itself.
struct CorpsWarLook {
  const char *name, *title, *text, *rules, *picture;  // three text keys follow the name
};
const CorpsWarLook& lookOfWar(CorpsWarKind war);

Tab warSignUpTab(CorpsWarKind war);
Tab warMembersTab(CorpsWarKind war);
Tab warTroopEditorTab(CorpsWarKind war);
Tab warTroopViewTab(CorpsWarKind war);
Tab warTechTab(CorpsWarKind war);
Tab warReportsTab(CorpsWarKind war);
std::vector<Tab> warBattlefieldTabs(CorpsWarKind war);
Tab warRanksTab(CorpsWarKind war);

// The last cross-server result with its claim button; nothing if the player has none.
engine::NodeRef warPrizeRow(CorpsWarKind war);

// Counts down to the end of the sign-up or to the battle, once it is no farther away than this.
engine::NodeRef warDeadline(const CorpsWarModel& war, double lastStretch = 86400);

// A line of a table: texts in columns of these widths.
struct WarTableCell {
  std::string text;
  float width;
  std::optional<engine::Color> color = {};
};
engine::NodeRef warTableHead(const std::vector<WarTableCell>& cells);  // of text keys
engine::NodeRef warTableRow(const std::vector<WarTableCell>& cells);

}  // namespace kite
