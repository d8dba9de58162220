/*
 * Builds one window that shows the widgets with made-up contents, each helper returning one row or
 * block of it. Most callbacks are empty; CONFIRM and CLAIM are live and add a dialog or a toast to
 * the window itself, which is why widgetSheet makes the window first and hands it to buttons.
 */
#include "look/sheet.h"

#include "look/widgets/bar.h"
#include "look/widgets/check_box.h"
#include "look/widgets/edit_field.h"
#include "look/widgets/item.h"
#include "look/widgets/slider.h"
#include "look/widgets/tabs.h"
#include "look/widgets/window.h"

namespace look {
namespace {

using namespace engine;

// In rich text a # and six hex digits set the colour of what follows, so #4fd6ee320 shows 320. The
// texts below set the base colour again after each highlight.
Ref<Label> rich(std::string_view text, TextStyle style) {
  auto label = make<Label>("", std::move(style));
  label->setRich(text);
  return label;
}

// Closing, cancelling and paying all run the same callback, since nothing is bought here. The
// sheet also shows this box in place, with an empty callback.
BoxRef question(std::function<void()> closed) {
  return alertBox({.title = "CONFIRM PURCHASE", .width = 540, .closed = closed},
                  {rich("Spend #4fd6ee320 gems#e4f0fa to finish #f7dc92Shipyard Lv 12#e4f0fa now?",
                        quietText(20, palette::ice)),
                   checkBox("Don't ask again today", true)},
                  {button("CANCEL", closed, {.kind = ButtonKind::Blue, .height = 66, .width = 236}),
                   button("320", closed, {.height = 66, .width = 236, .icon = "cut-diamond"})});
}

// The dialog hangs on a node of its own in the middle of the window, so it can be animated and
// removed as one.
void ask(Node& screen) {
  auto place = make<Node>();
  // The callback keeps a plain reference to the node and not its handle, because the box that
  // stores the callback is itself a child of that node. The node is removed in the callback of
  // popOut, not before.
  auto alert = dimmed(question([&place = *place] { popOut(place, [&place] { place.remove(); }); }));
  place->add(alert);
  place->setPosition(screen.size().width / 2, screen.size().height / 2);
  screen.add(place, 2);
  popIn(*place);
}

void tell(Node& screen) {
  auto line = toast("Queue shortened by #5bd67a60 minutes", 1.6, "check-mark");
  line->setPosition(screen.size().width / 2, screen.size().height / 2);
  // 3 is higher than the 2 that ask gives its dialog.
  screen.add(line, 3);
}

// The handlers keep a reference to screen, so it must outlive the buttons; here they become part
// of that very window.
NodeRef buttons(Node& screen) {
  auto wide = [](const char* text, ButtonKind kind, std::function<void()> pressed) {
    return button(text, std::move(pressed),
                  {.kind = kind, .height = 52, .width = 116, .textSize = 19});
  };
  auto small = [](const char* text, ButtonKind kind) {
    return button(text, {}, {.kind = kind, .height = 36, .width = 68});
  };
  auto locked = wide("LOCKED", ButtonKind::Yellow, {});
  locked->setGray(true);
  auto dot = make<Badge>();
  dot->setDot(true);
  return column(
      {.gap = 14, .across = Align::Fill},
      {row({.along = Align::Fill}, {wide("CONFIRM", ButtonKind::Yellow, [&screen] { ask(screen); }),
                                    wide("DETAILS", ButtonKind::Blue, {}),
                                    wide("CLAIM", ButtonKind::Green, [&screen] { tell(screen); }),
                                    wide("ATTACK", ButtonKind::Red, {}), locked}),
       row({.along = Align::Fill},
           {small("USE", ButtonKind::Yellow), small("GO", ButtonKind::Blue),
            small("GET", ButtonKind::Green), small("DROP", ButtonKind::Red),
            small("FULL", ButtonKind::Gray), roundButton("magnifying-glass", {}),
            roundButton("cog", {}, ButtonKind::Yellow), closeButton({}, 40), make<Badge>(3),
            dot})});
}

NodeRef sections() {
  auto made = tabs({"Selected", "Normal", "With badge", "Normal"}, {});
  made->setSelectedIndex(1);
  made->getButtonAtIndex(3)->setBadge(7);
  return made;
}

// The label starts empty and its text is written by the slider's callback alone. The callback
// holds a bare reference, which works because label and slider end up in the same row.
NodeRef amounts() {
  auto text = make<Label>("");
  auto amount = slider(
      0, 100, [&text = *text](int value) { text.setText(std::to_string(value) + " / 100"); });
  amount->setValue(60);
  return row({.gap = 14}, {checkBox("On", true), checkBox("Off"), grow(amount), text});
}

// The texts on the bars are not worked out from the values, so change both together. The second
// bar is filled to 45 percent, with 60 percent set as ahead.
NodeRef bars() {
  auto gain = bar({.kind = BarKind::Blue}, 4500, 10000, "4,500 / 10K");
  gain->setAhead(6000, 10000);
  return row({.gap = 10}, {grow(bar({}, 72, 100, "72%")), grow(gain),
                           grow(bar({.kind = BarKind::Yellow}, 0.64, 1, "00:42:18")),
                           grow(bar({.kind = BarKind::Red, .height = 12}, 0.3))});
}

NodeRef fields() {
  auto name = editField();
  name->setValue("Hawthorne");
  return row({.gap = 10}, {grow(editField({.hint = "Search"})), grow(name)});
}

NodeRef items() {
  const char* icons[] = {"wrench",    "i-beam",       "oil-drum",
                         "stopwatch", "locked-chest", "nuclear-bomb"};
  const char* counts[] = {"×982", "×640", "×118", "×24", "×3", "×1"};
  std::vector<NodeRef> all;
  for (int i = 0; i < 6; ++i) {
    // Qualities run from 1 to 6 while the arrays count from 0, and both arrays need an entry for
    // each turn. Selection, ribbon and level each appear on one item, so they can be compared with
    // plain ones.
    auto made = item(i + 1, icons[i], counts[i], 90);
    made->setSelected(i == 1);
    if (i == 4) made->setRibbon("NEW");
    if (i == 5) made->setLevel("Lv 3");
    all.push_back(made);
  }
  return row({.along = Align::Fill}, std::move(all));
}

NodeRef speedUp() {
  // The 4 matches the quality of the item beside it, so name and frame share their colours.
  auto name = make<Label>("60-min Speed-up", bodyText(type::rowTitle, qualityColors(4).light));
  auto use = make<Label>("Shortens any running queue by one hour.", quietText());
  return listRow({item(4, "stopwatch", "×24"),
                  grow(column({.gap = 4, .across = Align::Start}, {name, use})),
                  button("USE", {}, {.width = 108})});
}

NodeRef news() {
  return inset({.padding = {14, 8}, .across = Align::Start},
               {rich("#f7dc92Falcon_07#e4f0fa won #ffb8acDeep-Strike Warhead ×1", quietText(18)),
                rich("Need #f0524a1.08M#e4f0fa / 1.35M copper, next #5bd67a+25%", quietText(18))});
}

}  // namespace

NodeRef widgetSheet() {
  auto window = make<FullWindow>("WIDGETS", [] {});
  // The content is built after the window exists, because the buttons refer to it. The dialog at
  // the end is a still copy whose buttons do nothing; CONFIRM opens the working one.
  window->setContent(
      column({.gap = 12, .padding = {14, 20, 14, 8}, .along = Align::Start, .across = Align::Fill},
             {buttons(*window), sections(), sectionHead("Check box, slider, bars, edit boxes"),
              amounts(), bars(), fields(), sectionHead("Item qualities"), items(), speedUp(),
              news(), row({question({})})}));
  return window;
}

}  // namespace look
