/*
 * Declares the pieces from which the achievement list and the achievement windows are built, so
 * that both show icons, points, goals and progress alike; the functions taking a config row expect
 * one that was already found.
 */
#pragma once
#include "engine/node.h"
#include "kite/manager/commander/achievement_manager.h"
#include "kite/module/share_chooser.h"

// How an achievement is shown and shared.
namespace kite {

engine::NodeRef achievementRow(const engine::Owner& page, const AchievementManager::Entry& entry);
engine::NodeRef achievementIcon(const AchieveTypeCfg& family, std::int32_t tierId, float side);
engine::NodeRef achievementPoints(std::int64_t points, float textSize = 18);
std::string achievementGoal(const AchieveShowCfg& tier);  // "Attack 20 enemy bases."
engine::NodeRef achievementBar(const AchieveShowCfg& tier, std::int64_t progress);
Share achievementShare(std::int32_t familyId, std::int32_t tierId);

}  // namespace kite
