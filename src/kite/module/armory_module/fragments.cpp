/*
 * Shows the cards, sheets and questions through which fragments are composed and entries are taken
 * apart, singly or in batches. Callers bring what differs between them as functions that find
 * entries, work out the yield and send the request; the code here talks to the player and checks
 * that an answer still fits. A batch decomposition goes through showBatch for the qualities and
 * then through askToDecompose for the exact entries. What a question told the player is compared
 * with the current state again before anything is sent.
 */
#include "kite/module/armory_module/fragments.h"

#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/text/list_text.h"
#include "kite/kit/text/quality_name.h"
#include "kite/module/showcase.h"
#include "kite/rule/item_sum.h"
#include "look/widgets/check_box.h"

namespace kite {
namespace {

using namespace engine;

constexpr auto batchPopup = "FragmentBatchAlert";
constexpr std::int32_t bestQuality = 6;

// Each entry counts with its whole stack, and the yields are gathered into one list, so a batch
// shows its total and not a list per entry.
std::vector<ItemCount> yieldOf(const std::vector<ItemData>& entries,
                               const decltype(Decomposing::yield)& yield) {
  std::vector<ItemCount> items;
  for (const auto& entry : entries) addItems(items, yield(entry, entry.count));
  return items;
}

// Takes one of three ways: enough fragments, too few even with universal ones, or a gap that
// universal ones can fill. With 30 needed and 22 owned the gap is 8, so at least 8 universal
// fragments must be there.
void pressCompose(const Composing& composing) {
  // A function and not a number, because the `still` checks count the fragments again while the
  // question is open. It is negative when the player owns more than needed.
  const auto gap = [=] {
    return composing.needed - ownedAmount(NeedKind::Item, composing.fragment);
  };
  const auto asked = gap();
  if (asked <= 0)
    return ask(
        {.name = "FragmentSheet:onComposeClick",
         .text = getLang("fragment_compose_ask", composing.needed,
                         itemThing(composing.fragment).name, itemThing(composing.product).name),
         .still = [=] { return gap() <= 0; },
         .yes = [=] { composing.send(false); }});
  if (ownedAmount(NeedKind::Item, composing.universal) < asked)
    return doNotEnoughItem(ItemCount{composing.fragment, composing.needed});
  // The text names the gap, so the answer holds only for that very number. If the gap goes from 8
  // to 5 meanwhile, the question no longer fits.
  ask({.name = "FragmentSheet:onComposeClick",
       .text = getLang("fragment_universal_ask", asked, itemThing(composing.universal).name),
       .still = [=] { return gap() == asked; },
       .yes = [=] { composing.send(true); }});
}

}  // namespace

NodeRef entryCard(const ItemData& entry, std::string level, std::function<void()> tapped) {
  const Thing thing = itemThing(entry.itemId);
  // The corner of the icon shows either a count or a level. With a level given, the count goes in
  // as 0 and setCount then writes the level there.
  auto icon = itemIcon({entry.itemId, level.empty() ? entry.count : 0}, 100);
  if (!level.empty()) icon->setCount(std::move(level));
  if (entry.diy > 0) icon->setLevel("+" + std::to_string(entry.diy));
  // The icon takes a copy, because the name below moves `tapped` away for the same reaction.
  icon->onIconClickCallBack(tapped);
  auto name = make<Label>(
      thing.name,
      look::fitted(thing.name, look::bodyText(17, getQualityColor3b(thing.quality)), 140));
  onTap(*name, std::move(tapped));
  return column({.gap = 4, .padding = {0, 4}}, {icon, name});
}

NodeRef composeSheet(Composing composing, NodeRef otherButton) {
  const Thing product = itemThing(composing.product);
  return sheet({presented(product.quality, itemIcon({composing.product, 0}, 130), product.name),
                note(product.text), costStrip(needsOf({{composing.fragment, composing.needed}})),
                row({balance({composing.universal})}),
                row({.gap = 12}, {std::move(otherButton), wideButton("fragment_compose", [=] {
                                    pressCompose(composing);
                                  })})});
}

// Takes a snapshot of the entries, and both the text and the request are built from it. With no
// entries there is nothing to ask, so it returns silently; `send` can therefore rely on at least
// one entry.
void askToDecompose(Decomposing decomposing) {
  const auto entries = decomposing.current();
  if (entries.empty()) return;
  std::string yield;
  for (const auto& [id, count] : yieldOf(entries, decomposing.yield))
    addToList(yield, formatNumber(double(count)) + " " + itemThing(id).name);
  const auto what = entries.size() == 1 ? itemThing(entries.front().itemId).name
                                        : getLang("fragment_many", entries.size());
  ask({.name = "FragmentSheet:onDecomposeClick",
       .text = getLang("fragment_decompose_ask", what, yield),
       .still =
           [=] {
             // Compares length, order and fields, so a changed count or a different sorting also
             // ends the question.
             return std::ranges::equal(decomposing.current(), entries,
                                       [](auto& a, auto& b) { return sameFields(a, b); });
           },
       .yes = [=] { decomposing.send(entries); }});
}

void showBatch(const engine::Owner& owner, Batch batch) {
  // Shared by the boxes, the preview and the button. It starts with quality 1 because the box of
  // quality 1 starts ticked; the two must agree.
  auto chosen = std::make_shared<Qualities>(Qualities{1});
  auto preview = stack({.height = 180}, {});
  auto button = wideButton(
      batch.title,
      [=] {
        // Sends before closing, as closing may take away the button that holds this function and
        // its captures.
        batch.send(*chosen);
        closePopup(batchPopup);
      },
      batch.kind);
  button->setName("batch");
  // Works out the preview anew from the ticked qualities. The preview and the button are captured
  // as plain references, so this function doesn't own nodes of the pop-up that its callbacks
  // belong to.
  const auto show = [=, &preview = *preview, &button = *button] {
    const auto items = batch.preview(*chosen);
    preview.removeChildren();
    preview.add(items.empty() ? note(getLang(batch.none))
                              : scrollBeyond(180, rewards(items, {.side = 76})));
    button.setGray(items.empty());
  };
  Nodes boxes;
  for (std::int32_t quality = 1; quality <= bestQuality; ++quality) {
    auto box = look::checkBox(qualityName(quality), quality == 1, [=](bool on) {
      // The list keeps the order of ticking, not of quality: ticking 3 and then 2 gives 1, 3, 2.
      on ? chosen->push_back(quality) : void(std::erase(*chosen, quality));
      show();
    });
    box->setTextColor(getQualityColor3b(quality));
    boxes.push_back(std::move(box));
  }
  // Fills the preview for the first time; otherwise it would stay empty until a box is tapped.
  show();
  popup(owner, batchPopup,
        look::dialog(
            {.title = getLang(batch.title), .closed = [] { closePopup(batchPopup); }},
            sheet({inColumns(std::move(boxes), 3), look::sectionHead(getLang("fragment_you_get")),
                   preview, row({button})})));
}

void showBatchDecompose(const engine::Owner& owner,
                        std::function<std::vector<ItemData>(const Qualities&)> chosen,
                        decltype(Decomposing::yield) yield,
                        std::function<void(const Qualities&, std::vector<std::int32_t>)> send) {
  // The qualities are copied into the functions below, since the question outlasts the press and
  // the list passed in belongs to the pop-up. `chosen` runs again for the check, with the same
  // qualities.
  const auto confirm = [=](const Qualities& qualities) {
    askToDecompose({[=] { return chosen(qualities); }, yield,
                    [=](auto& entries) {
                      // The positions come from the entries that the question named, not from a
                      // new search.
                      std::vector<std::int32_t> positions;
                      for (const auto& entry : entries) positions.push_back(entry.pos);
                      send(qualities, std::move(positions));
                    }});
  };
  showBatch(owner, {"fragment_decompose",
                    [=](auto& qualities) { return yieldOf(chosen(qualities), yield); }, confirm,
                    look::ButtonKind::Red, "fragment_dismantle_none"});
}

}  // namespace kite
