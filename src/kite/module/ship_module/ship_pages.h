#pragma once
#include <functional>

#include "engine/node.h"
#include "kite/module/step_window.h"
#include "kite/rule/ship/ship.h"

// The tabs of a carrier. They are made anew whenever something changes.
namespace kite {

Step shipUpgrade(const Carrier& ship);  // for a StepPage
engine::NodeRef shipQualityPage(const Carrier& ship);
engine::NodeRef shipRefitPage(const Carrier& ship);

// Round the picture of a carrier: its skill, and the hidden one that works from the first
// generation on. A tap tells what they do. A carrier without one has no button.
engine::NodeRef shipSkillButton(const Carrier& ship);
engine::NodeRef hiddenSkillButton(const Carrier& ship);

// The carrier's aptitudes, beside what a reroll offers in their place.
engine::NodeRef aptitudeLines(const Carrier& ship);
std::int32_t nextMarkChance(const Carrier& ship);  // in 1/10000
// How far rerolls have brought the carrier toward its next generation; nothing after the last.
engine::NodeRef nextMarkRow(const Carrier& ship, std::function<void()> pressed);

}  // namespace kite
