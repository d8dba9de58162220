#include "look/sheet.h"

#include "look/widgets/bar.h"
#include "look/widgets/check_box.h"
#include "look/widgets/item.h"
#include "look/widgets/slider.h"
#include "look/widgets/tabs.h"
#include "look/widgets/window.h"

namespace look {
namespace {

using engine::grow;
using engine::Lie;
using engine::make;

constexpr std::array kinds{ButtonKind::Yellow, ButtonKind::Blue, ButtonKind::Green, ButtonKind::Red,
                           ButtonKind::Gray};

NodeRef buttons() {
  std::vector<NodeRef> large, small;
  const char* texts[] = {"CONFIRM", "DETAILS", "CLAIM", "ATTACK", "LOCKED"};
  const char* shortTexts[] = {"USE", "GO", "GET", "DROP", "FULL"};
  for (int i = 0; i < 5; ++i) {
    large.push_back(
        button(texts[i], {}, {.kind = kinds[i], .height = 52, .width = 116, .textSize = 19}));
    small.push_back(button(shortTexts[i], {}, {.kind = kinds[i], .height = 36, .width = 72}));
  }
  small.push_back(roundButton("magnifying-glass", {}));
  small.push_back(roundButton("cog", {}, ButtonKind::Yellow));
  small.push_back(closeButton({}, 40));
  small.push_back(make<Badge>(3));
  return column({.gap = 12, .across = Lie::Fill}, {row({.along = Lie::Fill}, std::move(large)),
                                                   row({.along = Lie::Fill}, std::move(small))});
}

NodeRef controls() {
  auto amount = make<Label>("");
  auto choose = slider(0, 100, [amount = amount.get()](int value) {
    amount->setText(std::to_string(value) + " / 100");
  });
  choose->setValue(60);
  return row({.gap = 14}, {checkBox("On", true), checkBox("Off"), grow(choose), amount});
}

NodeRef bars() {
  return row({.gap = 10}, {grow(bar({}, 72, 100, "72%")),
                           grow(bar({.kind = BarKind::Blue}, 4500, 10000, "4,500 / 10K")),
                           grow(bar({.kind = BarKind::Yellow}, 0.64, 1, "00:42:18")),
                           grow(bar({.kind = BarKind::Red, .height = 12}, 0.3))});
}

NodeRef items() {
  const char* icons[] = {"wrench",    "i-beam",       "oil-drum",
                         "stopwatch", "locked-chest", "nuclear-bomb"};
  const char* counts[] = {"×982", "×640", "×118", "×24", "×3", "×1"};
  std::vector<NodeRef> all;
  for (int i = 0; i < 6; ++i) {
    auto made = item(i + 1, icons[i], counts[i], 90);
    if (i == 1) made->setSelected(true);
    if (i == 4) made->setRibbon("NEW");
    if (i == 5) made->setLevel("Lv 3");
    all.push_back(made);
  }
  return row({.along = Lie::Fill}, std::move(all));
}

NodeRef speedUp() {
  return listRow(
      {item(4, "stopwatch", "×24"),
       grow(
           column({.gap = 4, .across = Lie::Start},
                  {make<Label>("60-min Speed-up", bodyText(type::rowTitle, qualityColors(4).light)),
                   make<Label>("Shortens any running queue by one hour.", quietText())})),
       button("USE", {}, {.width = 108})});
}

NodeRef question() {
  auto text = make<Label>("", quietText(20, palette::ice));
  text->setRich("Spend #4fd6ee320 gems#e4f0fa to finish #f7dc92Shipyard Lv 12#e4f0fa now?");
  return alertBox({.title = "CONFIRM PURCHASE", .width = 540, .closed = [] {}},
                  {text, checkBox("Don't ask again today")},
                  {button("CANCEL", {}, {.kind = ButtonKind::Blue, .height = 66, .width = 236}),
                   button("320", {}, {.height = 66, .width = 236, .icon = "cut-diamond"})});
}

}  // namespace

NodeRef widgetSheet() {
  auto sections = tabs({"Selected", "Normal", "With badge", "Normal"}, {});
  sections->setSelectedIndex(1);
  sections->getButtonAtIndex(3)->setBadge(7);
  auto window = make<FullWindow>("WIDGETS", [] {});
  window->setContent(column(
      {.gap = 12, .padding = {measure::screenMargin, 16}, .along = Lie::Start, .across = Lie::Fill},
      {buttons(), sections, controls(), bars(), sectionHead("Item qualities"), items(), speedUp(),
       question()}));
  return window;
}

}  // namespace look
