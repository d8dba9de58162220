#pragma once
#include <cstdint>
#include <string>
#include "engine/node.h"
#include "engine/text.h"

// What players have earned to show. The ids may be another player's, so unknown ones look plain.
namespace kite {

// A title on its plate; nothing for 0. A compact one shows only the title's emblem.
enum class TitleSize : bool { Compact, Full };
engine::NodeRef titleIcon(std::int32_t titleId, TitleSize size = TitleSize::Full,
                          float height = 30);
// The title of a corps in its frame, or only the emblem if the title is empty. Nothing for any
// other pendant.
engine::NodeRef corpsTitleIcon(std::int32_t pendant, const std::string& title, float height = 30);

// A player's name in a name frame, or by itself if the frame is plain.
engine::NodeRef framedName(const std::string& name, std::int32_t frameId, engine::TextStyle style,
                           float widest = 300);

engine::Color nameFrameColor(std::int32_t frameId);  // for names that have no room for their frame

// A message in a chat bubble, and the color of its text.
engine::NodeRef chatBubble(std::int32_t bubbleId, engine::NodeRef content);
engine::Color bubbleTextColor(std::int32_t bubbleId);

}  // namespace kite
