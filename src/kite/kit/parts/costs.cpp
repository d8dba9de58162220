/*
 * Shows what things cost, what the player owns and what is lacking, as tiles, price tags, button
 * prices, strips and texts. Most of the nodes pass keepShowing an owned amount, or whether it
 * falls short, together with a function that redraws them from current values. Shortages go out as
 * an ITEM_SHORT event first, and words follow where that isn't enough. Colors come from one rule
 * throughout: owning exactly the needed amount is enough.
 */
#include "kite/kit/parts/costs.h"

#include "engine/sprite.h"
#include "kite/event/bag/item.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/list_text.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

constexpr float tileHeight = 82;

// A thing's own color comes before that of its quality.
Color colorOf(const Thing& thing) { return thing.color.value_or(getQualityColor3b(thing.quality)); }

NodeRef signOf(const Thing& thing, float side) {
  return make<Sprite>(look::icon(thing.icon, side, {look::shades(colorOf(thing)), 1.4f, 2}));
}

std::string shortageText(ItemCount needed) {
  const Thing thing = itemThing(needed.id);
  // A count of 0 stands for an unknown amount and gets the general text, as does a need that is
  // met by now. Needing 500 and owning 320 asks for 180 more.
  if (needed.count <= thing.owned) return getLang("kit_notEnough", nameInText(needed.id));
  return getLang("kit_needMore", thing.name, grouped(needed.count - thing.owned));
}

void tellShortage(EventName::ITEM_SHORT missing) {
  // Must come before the test below: `handled` is read from the same event after its listeners
  // have run.
  dispatchEvent(missing);
  // The window for gold says only that there is too little of it.
  if (!missing.handled || (missing.itemId == GameDef::ITEM_GOLD && missing.needed > 0))
    the<TipsWordManager>().showWord(shortageText({missing.itemId, missing.needed}));
}

Color metColor(std::int64_t owned, std::int64_t needed) {
  return owned >= needed ? COLOR_2 : COLOR_6;
}

PictureRef tilePicture(bool met) {
  constexpr float side = 48;
  return look::picture::part(
      met ? "cost/met" : "cost/short", {side, side},
      [=](Canvas& canvas) {
        using namespace look;
        const Rect area{0, 0, side, side};
        plate(canvas, {0, 3, side, side}, 8, palette::shadow.fade(0.45));
        plate(canvas, area, 8, vertical(0, side, {palette::navy6, palette::navy7, palette::navy8}),
              {palette::abyss, 2.5});
        plate(canvas, inner(area, 1.5f), 7, {},
              {met ? palette::steel4.fade(0.55) : palette::red, met ? 1.5f : 2});
      },
      {14, 14, 14, 14});
}

auto isShort(ItemCount price) {
  // The result is 0 or 1 rather than the amount, so what is watched changes only when the price
  // becomes affordable or stops being so. The price is copied, as the function outlives this call.
  return [price] { return std::int64_t(ownedAmount(NeedKind::Item, price.id) < price.count); };
}

// The kinds for which getMore can ask for more; their ids are used as item ids there.
bool isItem(const Need& need) {
  return need.kind == NeedKind::Item || need.kind == NeedKind::Resource;
}
void getMore(const Need& need) { doNotEnoughItem(ItemCount{need.id, need.count}); }

// Returns the layers of a tile from back to front: plate, content and plus. The last is null when
// nothing is short or the thing can't be obtained as an item, so the caller has to skip it.
std::vector<NodeRef> partsOfTile(const Need& need) {
  const Thing thing = the<Things>().find(need.kind, need.id);
  const bool met = thing.owned >= need.count;
  const bool hasPlus = !met && isItem(need);
  const float nameWidth = hasPlus ? 158 : 180;    // the plus takes the rest
  const float amountWidth = hasPlus ? 140 : 180;  // in a dialog, tiles are narrower
  const auto has = formatNumber(double(thing.owned)), of = "/ " + formatNumber(double(need.count));
  // Both halves are measured as one text, because they share a line. The needed amount may then
  // become smaller than the owned one, but not larger.
  const auto fitting =
      look::fitted(has + " " + of, look::bodyText(look::type::rowTitle), amountWidth);
  auto owned = make<Label>(has, look::bodyText(fitting.size, metColor(thing.owned, need.count)));
  auto needed = make<Label>(of, look::bodyText(std::min(fitting.size, look::type::body)));
  auto name = make<Label>(thing.name,
                          look::fitted(thing.name, look::bodyText(18, colorOf(thing)), nameWidth));
  auto texts = column({.gap = 4, .across = Align::Start}, {name, row({.gap = 6}, {owned, needed})});
  auto frame = look::item(thing.quality, {}, {}, 62);
  frame->setIcon(thing.icon, thing.color);
  if (thing.figure) frame->setPicture(thing.figure(56));
  auto content = row({.gap = 10, .padding = {8, 0}, .along = Align::Start}, {frame, texts});
  NodeRef plus;
  if (hasPlus)
    plus =
        column({.padding = 6, .along = Align::End, .across = Align::End},
               {look::button(
                   "+", [need] { getMore(need); },
                   {.kind = look::ButtonKind::Green, .height = 30, .width = 34, .textSize = 20})});
  return {grow(make<look::Plate>(tilePicture(met), Size{})), content, plus};
}

NodeRef tile(const Need& need) {
  auto made = stack({.across = Align::Fill, .height = tileHeight}, {});
  const auto owned = [need] { return ownedAmount(need.kind, need.id); };
  // The whole content is rebuilt, since the amount decides the plate, the colors, the plus and the
  // widths. The function refers to the node without owning it and must not run after the node is
  // gone.
  keepShowing(*made, owned, [need, &made = *made] {
    made.removeChildren();
    for (auto& part : partsOfTile(need))
      if (part) made.add(std::move(part));
  });
  onTap(*made, [=] {
    // The amount is read at the tap, not when the tile was made. A short item leads to ways of
    // getting more; anything else shows its description.
    if (owned() < need.count && isItem(need)) return getMore(need);
    the<AlertManager>().showThingTipsAlert(need.kind, need.id);
  });
  return grow(made, 2);
}

}  // namespace

std::string costText(std::int64_t owned, std::int64_t needed) {
  // `colored` returns to the plain color, so only the owned amount shows whether it is enough.
  // Owning 12,990 of 20,000 gives 12.9K in the color for short, then "/20K".
  return colored(formatNumber(double(owned)), metColor(owned, needed)) + "/" +
         formatNumber(double(needed));
}

// Unlike costText, this writes both numbers in full.
std::string progressText(std::int64_t value, std::int64_t goal) {
  return "(" + colored(grouped(value), metColor(value, goal)) + "/" + grouped(goal) + ")";
}

NodeRef costStrip(const std::vector<Need>& needs) {
  std::vector<NodeRef> lines;
  for (std::size_t i = 0; i < needs.size(); i += 2) {
    // Two tiles share a line, and an odd last one stands between two spaces: five needs give lines
    // of two, two and one.
    lines.push_back(i + 1 < needs.size()
                        ? row({.gap = look::measure::gap}, {tile(needs[i]), tile(needs[i + 1])})
                        : row({space(), tile(needs[i]), space()}));
  }
  return column({.gap = look::measure::gap, .across = Align::Fill}, std::move(lines));
}

void setPrice(look::Button& button, ItemCount price) {
  const auto lacks = isShort(price);
  // The button is held by reference and has to outlive the watching. Price and icon are read again
  // at each redraw, along with whether it is affordable.
  keepShowing(button, lacks, [=, &button] {
    const Thing thing = itemThing(price.id);
    button.setPrice(formatNumber(double(price.count)), thing.icon, colorOf(thing), lacks() != 0);
  });
}

void clearPrice(look::Button& button) {
  // The watching has to end first, or the next change would write the price back.
  stopShowing(button);
  button.setDetail("");
}

NodeRef priceTag(ItemCount price, float textSize) {
  const Thing thing = itemThing(price.id);
  auto amount = make<Label>(formatNumber(double(price.count)));
  const auto lacks = isShort(price);
  // The amount is fixed; only its color follows what the player owns.
  keepShowing(*amount, lacks, [=, usual = colorOf(thing), &amount = *amount] {
    amount.setStyle(look::bodyText(textSize, lacks() != 0 ? COLOR_6 : usual));
  });
  // The sign is half as large again as the text: a text of 19 gives 28.5, rounded to 29.
  return row({.gap = 6}, {signOf(thing, std::round(textSize * 1.5f)), amount});
}

// The label starts empty and takes its words from `format`, which is given the amount owned at
// that moment.
static Ref<Label> ownedLabel(std::int32_t itemId, TextStyle style,
                             std::function<std::string(std::int64_t)> format) {
  auto amount = make<Label>("", std::move(style));
  const auto owned = [itemId] { return ownedAmount(NeedKind::Item, itemId); };
  keepShowing(*amount, owned, [=, &amount = *amount] { amount.setText(format(owned())); });
  return amount;
}

// The row of signs and amounts that balance and purse have in common.
static std::vector<NodeRef> ownedAmounts(const std::vector<std::int32_t>& itemIds) {
  std::vector<NodeRef> parts;
  for (const std::int32_t id : itemIds) {
    const Thing thing = itemThing(id);
    parts.push_back(row(
        {.gap = 6}, {signOf(thing, 26), ownedLabel(id, look::bodyText(19, colorOf(thing)),
                                                   [](auto owned) { return grouped(owned); })}));
  }
  return parts;
}

NodeRef balance(std::vector<std::int32_t> itemIds) {
  auto parts = ownedAmounts(itemIds);
  parts.insert(parts.begin(), make<Label>(getLang("kit_balance"), look::quietText()));
  return row({.gap = 14}, std::move(parts))->setName("balance");
}

NodeRef purse(const std::vector<std::int32_t>& itemIds) {
  return stack({grow(make<Fill>(Size{}, look::palette::abyss.fade(0.66))),
                row({.gap = 10, .padding = {8, 2, 10, 2}}, ownedAmounts(itemIds))})
      ->setName("balance");
}

NodeRef resourceStrip() {
  std::vector<NodeRef> parts;
  // Walks the ids by number, so the resources must have consecutive ids from gold to silicon; any
  // id put between them would appear in the strip.
  for (std::int32_t id = GameDef::ITEM_GOLD; id <= GameDef::ITEM_SILICON; ++id) {
    parts.push_back(grow(row(
        {.gap = 4}, {signOf(itemThing(id), 26), ownedLabel(id, look::bodyText(17), [](auto owned) {
                       return formatNumber(double(owned));
                     })})));
  }
  return row(
      {.padding = {look::measure::screenMargin, 4, look::measure::screenMargin, 0}, .height = 48},
      std::move(parts));
}

// For a refusal that names the item but no amount, so the words can't say how much is lacking.
void doNotEnoughItem(std::int32_t itemId, std::int32_t code) { tellShortage({itemId, code}); }

void doNotEnoughItem(ItemCount needed) {
  tellShortage({.itemId = needed.id, .code = 0, .needed = needed.count});
}

NodeRef shortage(ItemCount needed) {
  auto words = make<Label>("");
  const auto owned = [id = needed.id] { return ownedAmount(NeedKind::Item, id); };
  keepShowing(*words, owned, [=, &words = *words] {
    // With a count of 0 the needed amount is unknown, so the words never change to "enough". With
    // 500 needed, they do so as soon as 500 are owned.
    const bool isOver = needed.count > 0 && owned() >= needed.count;
    words.setStyle(look::bodyText(22, isOver ? COLOR_2 : COLOR_6));
    words.setText(isOver ? getLang("kit_enoughNow", itemThing(needed.id).name)
                         : shortageText(needed));
  });
  return column({.gap = 6, .padding = {0, 4, 0, 8}}, {words, balance({needed.id})});
}

std::string nameInText(std::int32_t itemId) {
  // Inside a sentence, resources and this one item are written as common nouns; other items keep
  // their capital as proper names.
  const bool isCommonNoun = resourceItem(itemId) || itemId == GameDef::ITEM_JUNTUAN_GONGXIAN;
  const std::string name = itemThing(itemId).name;
  return isCommonNoun ? uncapitalized(name) : name;
}

std::string missingText(const std::vector<Need>& needs) {
  std::string text;
  for (const Need& need : needs) {
    const Thing thing = the<Things>().find(need.kind, need.id);
    // Needs that are met are left out, so the text is empty when nothing is missing.
    if (thing.owned >= need.count) continue;
    const auto count = grouped(need.count - thing.owned);
    addToList(text,
              colored(need.kind == NeedKind::Resource ? count + " " + uncapitalized(thing.name)
                                                      : thing.name + " ×" + count,
                      colorOf(thing)));
  }
  return text;
}

}  // namespace kite
