#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/text.h"
#include "kite/core/fields.h"
#include "kite/core/item_count.h"
#include "kite/kit/text/time_text.h"

// Rows of lists, and the small things that stand in them. Texts may carry color codes.
namespace kite {

struct InfoRow {
  engine::NodeRef left = {};  // an icon, a portrait, a medal
  std::string title = {}, text = {};
  engine::NodeRef under = {};  // below the text: rewards, a bar, a countdown
  engine::NodeRef right = {};  // a button
  bool isNew = false;
  std::function<void()> tapped = {};
};
// The standard list row: an icon, a title with a description, and a button.
engine::NodeRef infoRow(InfoRow row);
// An item, for infoRow: icon with count, name and what it is good for.
InfoRow itemRow(ItemCount item, bool isNew = false);

// "Attack 120 -> 135 +15". Without a next value only the present one.
engine::NodeRef attributeLine(std::string name, std::string value, std::string next = {},
                              std::string gain = {}, const std::string& icon = {});

// An attributeLine() for a property of ShuXingBiaoCfg. Its values are written as in the tables.
engine::NodeRef propertyLine(std::int32_t propertyId, double value,
                             std::optional<double> next = {});
// "Attack +2%, Dodge +1%"
std::string propertyText(const std::vector<ItemCount>& properties);

// "1.2%": a value of such a property as a text.
std::string propertyText(std::int32_t propertyId, double value);

// Counts down while it is shown; `text` writes the seconds left. Calls back once when they are
// over, also when that was long ago.
using DurationText = std::function<std::string(double seconds)>;
engine::Ref<engine::Label> countdownLabel(const Countdown& countdown,
                                          DurationText text = formatTime,
                                          std::function<void()> atZero = {});
// A countdown to a moment on the server's clock.
engine::Ref<engine::Label> countdownTo(double serverTime, DurationText text = formatTime,
                                       std::function<void()> atZero = {});

// Writes what depends on a value into the node, and again whenever the value has changed.
void keepShowing(engine::Node& node, std::function<std::int64_t()> value,
                 std::function<void()> write);
void stopShowing(engine::Node& node);

// A rank: laurels for the first three, else the plain number. 0 is no rank.
engine::NodeRef medal(int rank, float side = 60);

// The face that a player has chosen, in its frame.
engine::NodeRef portrait(std::int32_t head, std::int32_t frame = 0, float side = 80);

}  // namespace kite
