/*
 * Lays out items as lines of icons and builds the buttons and the window through which they are
 * claimed. rewards() cuts the items into lines of reward() cells, and rewardSheet() stacks such
 * blocks in a scroll area inside a popup. claimButton() is for use in other rows; the sheet makes
 * its own button, which closes the window before it claims.
 */
#include "kite/kit/parts/rewards.h"

#include <algorithm>

#include "engine/scroll.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_name.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "look/widgets/window.h"

namespace kite {

using namespace engine;

// How far a name may reach into the gap between two icons, so that a long word fits.
static float reachOfNames(const Strip& strip) {
  // A gap of 40 gives 12, and one of 14 gives none, as 7 - 8 is below zero.
  return strip.names ? std::clamp(strip.gap / 2 - 8, 0.f, 22.f) : 0;
}

static NodeRef reward(ItemCount item, const Strip& strip) {
  auto icon = itemIcon(item, strip.side);
  icon->setGot(strip.got);
  if (!strip.names) return icon;
  const Thing thing = itemThing(item.id);
  auto name = look::outlinedText(15, getQualityColor3b(thing.quality));
  name.width = strip.side + 8 + reachOfNames(strip);
  name.lines = 3;
  return column({.gap = 6, .along = Align::Start}, {icon, itemName(thing.name, name)});
}

NodeRef rewards(const std::vector<ItemCount>& items, Strip strip) {
  std::vector<NodeRef> lines, line;
  const auto flush = [&] {
    if (line.empty()) return;
    // Each icon has a space before it, so this last one makes the margins equal: 3 icons stand
    // between 4 spaces.
    if (strip.gap == 0) line.push_back(space());
    // What the names gain in width is taken from the gap, so the icons keep their distance. With a
    // gap of 40 a cell is 12 wider and the gap shrinks to 28.
    lines.push_back(row({.gap = strip.gap - reachOfNames(strip), .across = Align::Start},
                        std::exchange(line, {})));
  };
  int inLine = 0;
  for (const auto& item : items) {
    if (strip.gap == 0) line.push_back(space());
    line.push_back(reward(item, strip));
    if (++inLine % strip.columns == 0) flush();
  }
  // Brings out an unfinished last line. If the count was a multiple of `columns`, the line is
  // empty and nothing is added.
  flush();
  return lines.size() == 1 ? lines.front() : column({.gap = 12, .across = Align::Fill}, lines);
}

Ref<look::Button> claimButton(Claim status, std::function<void()> claim, ClaimLabels labels) {
  using look::ButtonKind;
  constexpr float width = 116;
  // Comes first, because an unmet claim that has somewhere to lead needs neither the claim text
  // nor the gray button.
  if (status == Claim::Unmet && labels.go) {
    return look::button(getLang("kit_go"), std::move(labels.go),
                        {.kind = ButtonKind::Blue, .width = width});
  }
  const bool done = status == Claim::Done;
  auto text = done ? (labels.done.empty() ? getLang("common_10002") : labels.done)
                   : (labels.claim.empty() ? getLang("common_10001") : labels.claim);
  if (status == Claim::Unmet) claim = [why = std::move(labels.unmet)] { showTip(why); };
  auto button =
      look::button(std::move(text), std::move(claim), {.kind = ButtonKind::Green, .width = width});
  // An unmet claim only looks gray, since its press still has to show the tip set above. Done and
  // expired ones are grayed by setGray() instead.
  status == Claim::Unmet ? button->setGrayLook(true) : button->setGray(status != Claim::Ready);
  button->guard(0.5);
  return button;
}

void rewardSheet(std::string title, std::vector<RewardSection> sections,
                 std::function<void()> claim, Claim status) {
  constexpr auto name = "rewardSheet";
  constexpr float width = 600;
  std::vector<NodeRef> parts;
  for (auto& section : sections) {
    if (!section.title.empty()) parts.push_back(look::sectionHead(std::move(section.title)));
    if (section.items.empty())
      parts.push_back(row({make<Label>(getLang("common_none"), look::quietText())}));
    else
      parts.push_back(rewards(section.items, {.side = 88, .gap = 14, .columns = 5, .names = true}));
  }
  auto content = column({.gap = 16, .padding = {24, 20}, .across = Align::Fill, .width = width},
                        std::move(parts));
  // Leaves 340 of the stage's height for what surrounds the list. On a stage 1280 high the list
  // grows with its content up to 940 and scrolls beyond that.
  const float highest = the<Stage>().size().height - 340;
  auto list = make<Scroll>(content, ScrollStyle{.bounce = false});
  list->setSize({width, std::min(content->wantedSize(width).height, highest)});

  std::vector<NodeRef> all{list};
  if (claim) {
    auto press = [claim = std::move(claim)] {
      closePopup(name);
      claim();
    };
    auto button = look::button(getLang(status == Claim::Done ? "common_10002" : "common_10001"),
                               std::move(press),
                               {.kind = look::ButtonKind::Green, .height = 62, .width = 236});
    button->setGray(status != Claim::Ready);
    all.push_back(column({.padding = {0, 0, 0, 24}}, {button}));
  }
  popup(
      the<Popups>(), name,
      look::dialog({.title = std::move(title), .width = width, .closed = [] { closePopup(name); }},
                   column({.gap = 16}, std::move(all))));
}

}  // namespace kite
