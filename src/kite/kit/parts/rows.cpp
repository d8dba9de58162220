/*
 * Builds the rows of lists and the small live things in them. itemRow() only fills an InfoRow,
 * which infoRow() then turns into nodes. Properties go from a config row through propertyText()
 * into attributeLine(), which knows nothing of the config. Countdowns and keepShowing() run a
 * repeated action on the node that they update, reading their value anew each time, and hold back
 * while the stage awaits a tap.
 */
#include "kite/kit/parts/rows.h"

#include "engine/sprite.h"
#include "engine/stage.h"
#include "kite/config/role/role.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/list_text.h"
#include "look/scenery/officer.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

NodeRef infoRow(InfoRow info) {
  auto title =
      info.title.empty() ? nullptr : richText(info.title, look::bodyText(look::type::rowTitle));
  auto text = info.text.empty() ? nullptr : richText(info.text, look::quietText());
  // Has to be read before `under` is moved into the column below.
  const bool isPlain = info.under == nullptr;
  auto middle = column({.gap = 5, .padding = {0, isPlain ? 0 : 10.f}, .across = Align::Start},
                       {title, text, std::move(info.under)});
  // A line more fits into a row; something larger makes it higher.
  constexpr float usualWidth = 370;
  // A row without `under` always gets the standard height. Otherwise the middle is measured at the
  // usual width, and one that is too high passes 0 instead of a fixed height.
  const bool fits = isPlain || middle->wantedSize(usualWidth).height <= look::measure::row;
  auto row =
      look::listRow({std::move(info.left), grow(middle), std::move(info.right)},
                    info.isNew ? look::picture::RowKind::New : look::picture::RowKind::Normal,
                    fits ? look::measure::row : 0);
  if (info.tapped) onTap(*row, std::move(info.tapped));
  return row;
}

InfoRow itemRow(ItemCount item, bool isNew) {
  const Thing thing = itemThing(item.id);
  auto icon = itemIcon(item);
  if (isNew) icon->setRibbon(getLang("kit_new"));
  return {.left = icon,
          .title = colored(thing.name, getQualityColor3b(thing.quality)),
          .text = thing.text,
          .isNew = isNew};
}

NodeRef attributeLine(std::string name, std::string value, std::string next, std::string gain,
                      const std::string& icon) {
  // Equal shares, so that the values of several lines stand below each other. One that is alone
  // stands at the edge, and has as much room as it needs.
  const bool isAlone = next.empty() && gain.empty();
  const auto part = [isAlone](std::string text, Color color, TextAlign align) {
    TextStyle style = look::bodyText(17, color);
    style.align = align;
    // Alone, name and value share the line by their text widths, so 80 and 40 become 81 and 41.
    // With more parts the name has 1.8 shares and each number 1, whatever the texts are.
    const float share = isAlone                    ? textWidth(text, style.size, style.bold) + 1
                        : align == TextAlign::Left ? 1.8f
                                                   : 1;
    return grow(make<Label>(std::move(text), style), share);
  };
  std::vector<NodeRef> parts;
  if (!icon.empty()) parts.push_back(make<Sprite>(look::icon(icon, 24, {look::brassShades, 1, 2})));
  parts.push_back(part(std::move(name), COLOR_7, TextAlign::Left));
  parts.push_back(part(std::move(value), COLOR_1, TextAlign::Right));
  if (!next.empty()) {
    auto arrow = make<Sprite>(look::icon("plain-arrow", 20, {look::shades(COLOR_2), 0, 1}));
    arrow->setRotation(-90);
    parts.push_back(row({.padding = {16, 0, 0, 0}}, {arrow}));
    // The next value has the color of an improvement only if no gain follows to carry it.
    parts.push_back(part(std::move(next), gain.empty() ? COLOR_2 : COLOR_1, TextAlign::Right));
  }
  if (!gain.empty()) {
    // The sign in the text decides the color, so a loss must come with a leading minus.
    const Color color = gain.starts_with('-') ? COLOR_6 : COLOR_2;
    parts.push_back(part(std::move(gain), color, TextAlign::Right));
  }
  return look::pill(std::move(parts));
}

// An unknown id gives an empty default row, so callers need no null check. It is static because a
// reference to it is returned.
static const ShuXingBiaoCfg& propertyRow(std::int32_t propertyId) {
  static const ShuXingBiaoCfg unknown;
  const auto* row = config<ShuXingBiaoCfg>().find(propertyId);
  return row ? *row : unknown;
}

std::string propertyText(std::int32_t propertyId, double value) {
  const int type = propertyRow(propertyId).valueType;
  // Type 2 is rounded to whole numbers, so 150.4 becomes 150; in other types 1.239 becomes 1.24.
  const double finest = type == 2 ? 1 : 100;  // two decimals are shown
  return propertyValueText(type, std::round(value * finest) / finest);
}

NodeRef propertyLine(std::int32_t propertyId, double value, std::optional<double> next) {
  const auto& row = propertyRow(propertyId);
  const auto text = [&](double number) { return propertyText(propertyId, number); };
  if (!next) return attributeLine(getLang(row.attrDes), text(value), "", "", row.icontype);
  // The difference is taken the positive way round and the sign is put before it: from 120 to 135
  // gives "+15", from 135 to 120 gives "-15".
  const std::string gain = *next > value   ? "+" + text(*next - value)
                           : *next < value ? "-" + text(value - *next)
                                           : " ";  // the columns stay in line
  // The text of an equal value is a blank and not empty, so attributeLine() still adds the last
  // column.
  return attributeLine(getLang(row.attrDes), text(value), text(*next), gain, row.icontype);
}

std::string propertyText(const std::vector<ItemCount>& properties) {
  std::string text;
  for (const auto& [id, value] : properties) {
    const auto* row = config<ShuXingBiaoCfg>().find(id);
    // Properties without a config row are left out of the list.
    if (!row) continue;
    const auto name = getLang(row->attrDes);
    addToList(text,
              row->valueType == 2
                  ? getLang("team_1343", name, double(value) / 100)
                  : getLang("team_1392", name, propertyValueText(row->valueType, double(value))));
  }
  return text;
}

static Ref<Label> running(std::function<double()> left, DurationText text,
                          std::function<void()> atZero) {
  auto label = make<Label>(text(left()), look::bodyText());
  // Runs every 0.2 seconds. At zero it goes on ticking while a tap is awaited, then stops itself
  // before calling back, so `atZero` comes only once. A time that was already over is reported
  // from here too, not while the label is being built.
  const auto tick = [&label = *label, left, text, atZero] {
    const double seconds = left();
    label.setText(text(seconds));
    if (seconds > 0 || label.stage()->awaitsTap()) return;
    label.stop("countdown");
    if (atZero) atZero();
  };
  label->run(forever(sequence({call(tick), wait(0.2)})), "countdown");
  return label;
}

Ref<Label> countdownLabel(const Countdown& countdown, DurationText text,
                          std::function<void()> atZero) {
  return running([countdown] { return countdown.left(); }, std::move(text), std::move(atZero));
}

Ref<Label> countdownTo(double serverTime, DurationText text, std::function<void()> atZero) {
  // Held at zero, so `text` gets no negative seconds once the moment has passed.
  return running([serverTime] { return std::max(0.0, serverTime - getServerTime()); },
                 std::move(text), std::move(atZero));
}

static constexpr auto follower = "keepShowing";

void keepShowing(Node& node, std::function<std::int64_t()> value, std::function<void()> write) {
  write();
  // The value is noted after the first write, so a change made by that write does not cause
  // another.
  const auto look = [&node, value, write, shown = std::make_shared<std::int64_t>(value())] {
    const auto now = value();
    // A change seen while a tap is awaited is not noted as shown, so it is written in a later
    // round.
    if (*shown == now || node.stage()->awaitsTap()) return;
    *shown = now;
    write();
  };
  node.run(forever(sequence({call(look), wait(0.1)})), follower);
}

void stopShowing(Node& node) { node.stop(follower); }

NodeRef medal(int rank, float side) {
  // Without a rank an empty node of the same size keeps the place.
  if (rank <= 0) return make<Node>(Size{side, side});
  auto number = make<Label>(std::to_string(rank), look::bodyText(side * 0.36f));
  if (rank > 3) return stack({.width = side, .height = side}, {number});
  const Color metals[] = {look::palette::brass4, Color::hex(0xB9CBDA), Color::hex(0xC98A55)};
  // Ranks 1 to 3 are the only ones that get here, and they pick entries 0 to 2.
  const Color metal = metals[rank - 1];
  number->setStyle(look::outlinedText(side * 0.4f, look::lighter(metal, 0.6)));
  return stack({.width = side, .height = side},
               {make<Sprite>(look::icon("laurels", side, {look::shades(metal), 1.5f, 2})), number});
}

NodeRef portrait(std::int32_t head, std::int32_t frame, float side) {
  // Any frame from 0 up falls on 1 to 6: 0 gives 1, 5 gives 6, and 6 gives 1 again.
  return make<Sprite>(look::officerPortrait(head, 1 + frame % 6, {side, side}));
}

}  // namespace kite
