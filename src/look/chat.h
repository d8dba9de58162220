#pragma once
#include "engine/node.h"
#include "look/pictures.h"

// The painted parts of the chat.
namespace look::chat {

using engine::NodeRef;
using engine::PictureRef;

struct BubbleColors {
  Color top, bottom, edge;
};
inline constexpr BubbleColors othersBubble{Color::hex(0x2A4E76), Color::hex(0x1C3A5C),
                                           palette::steel4};
inline constexpr BubbleColors ownBubble{Color::hex(0x2C8564), Color::hex(0x1B5F4C),
                                        Color::hex(0x7FDDB0)};
inline constexpr BubbleColors hornBubble{Color::hex(0xFFEDB5), Color::hex(0xF0BE58),
                                         Color::hex(0xFFFBE8)};
inline constexpr BubbleColors quizBubble{Color::hex(0x56299A), Color::hex(0x32196A),
                                         Color::hex(0xC79BFF)};
inline constexpr BubbleColors systemBubble{Color::hex(0x101F33), Color::hex(0x0B1727),
                                           palette::brass5};

// A ground that takes any size. Its pointer reaches beyond it, toward the speaker.
enum class Pointer { Left, Right, None };
NodeRef bubble(const BubbleColors& colors, Pointer pointer);

// A face by its mood ("smile"), or else the icon of that name in the colors of a quality.
PictureRef emoji(const std::string& name, int quality, float side);
// In place of a portrait, for senders that are no players.
PictureRef sign(const std::string& icon, int quality, float side);
// The hint is asked for again as long as the packet is shown.
NodeRef redPacket(const std::string& title, const std::function<std::string()>& hint);
// The large envelope of the windows in which a packet is sent and opened, and its seal.
PictureRef envelope(Size size, float flapHeight);
PictureRef seal(float diameter);
// A small slanted brass label, such as "VIP 3".
NodeRef tag(const std::string& text);
PictureRef chosenChannel();

}  // namespace look::chat
