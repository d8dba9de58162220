#pragma once
#include "kite/event/officer/officer.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/rule/officer/adjutant.h"
#include "kite/rule/officer/officer.h"

// How adjutants look in every window.
namespace kite {

inline const engine::TapStyle adjutantTap{.limit = 15};

// Face, quality and level. A record of level 0 stands for the kind, and shows no level.
engine::Ref<look::ItemFrame> adjutantIcon(const ItemData& adjutant, float side = 100);
std::string adjutantName(std::int32_t itemId);  // in the color of the quality
std::string adjutantQualityName(std::int32_t quality);

// The skill as a line that can be tapped; nothing without a skill. It is gray where it does not
// work for the officer, and then ends with `inactive`.
engine::NodeRef adjutantSkillLine(const FuguanCfg& adjutant, std::int32_t officerId,
                                  const std::string& inactive = {});
// Icon, name, properties and skill, one below the other.
engine::BoxRef adjutantCell(const ItemData& adjutant, std::int32_t officerId = 0,
                            std::function<void()> iconTapped = {});

// A line of a list: up to five icons.
constexpr std::size_t adjutantsInRow = 5;
using AdjutantRow = std::vector<ItemData>;
std::vector<AdjutantRow> adjutantRows(const std::vector<ItemData>& adjutants);
engine::NodeRef adjutantRow(const AdjutantRow& adjutants,
                            const std::function<bool(std::int32_t pos)>& isSelected,
                            const std::function<void(std::int32_t pos)>& tapped, float height);

void openAdjutantDraw();

// The tab of the officer's window, with his two slots.
engine::NodeRef adjutantsPage(const OfficerView& officer);

}  // namespace kite
