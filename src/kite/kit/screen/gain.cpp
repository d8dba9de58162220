/*
 * Adds up what the player has received and shows it on a plate. The note functions fill a list for
 * the current frame, and showReceived() empties that list into showGain(). When showGain() is
 * given items directly, it first takes them off the list, so that they are not told twice.
 * gainPlate() builds the plate, which goes to TipsWordManager under a name made of title and text.
 * The items shown last are remembered, so that a plate of the same name within half a second can
 * take them over.
 */
#include "kite/kit/screen/gain.h"

#include "engine/sprite.h"
#include "kite/game/base_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/item_name.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;

constexpr std::size_t inLine = 5, mostShown = 15;
constexpr double glanceSeconds = 0.5;  // nobody has read a plate that stood for less

// Keeps one entry for each item id. A negative count lowers an entry, even to zero or below, and
// is dropped if the item is not listed; removing used-up entries is left to the caller.
void addTo(std::vector<ItemCount>& items, ItemCount more) {
  const auto same = std::ranges::find(items, more.id, &ItemCount::id);
  if (same != items.end())
    same->count += more.count;
  else if (more.count > 0)
    items.push_back(more);
}

// What has come in during this frame, and what was shown last.
class ReceivedItems final : public BaseManager {
 public:
  struct Shown {
    std::string plate;
    std::vector<ItemCount> items;
    double since = 0;
  };
  PerLogin<std::vector<ItemCount>> items{this};
  PerLogin<Shown> last{this};

 private:
  void registerAll() override {
    the<SchedulerCaller>().addCaller(*this, "forget", [this] { items->clear(); }, 0, 0);
  }
};
const ManagerRow<ReceivedItems> receivedItemsRow;

NodeRef namedItem(ItemCount item, float width, double delay) {
  const Thing thing = itemThing(item.id);
  auto icon = itemIcon(item, 72);
  icon->onIconClickCallBack({});
  icon->setScale(0);
  // Each icon starts 0.04 s after the one before it, so the fifteenth pops up after 0.56 s.
  icon->run(sequence({wait(delay), scaleTo(0.12, 1.15f), scaleTo(0.08, 1)}));
  auto name = look::bodyText(15, getQualityColor3b(thing.quality));
  name.width = width;
  name.lines = 2;
  return column({.gap = 6, .along = Align::Start}, {icon, itemName(thing.name, name)});
}

std::vector<NodeRef> itemLines(const std::vector<ItemCount>& items) {
  const std::size_t shown = std::min(items.size(), mostShown);
  std::vector<NodeRef> lines, line;
  for (std::size_t i = 0; i < shown; ++i) {
    // Four items of 132 take 546 with their gaps of 6, and five of 106 take 554, so either line
    // stays below the plate's limit of 612.
    line.push_back(namedItem(items[i], shown <= 4 ? 132 : 106, 0.04 * double(i)));
    // The second condition closes a line that is not full: 7 items give lines of 5 and 2. Of 18
    // items, 15 fill three lines and the label below tells of 3 more.
    if (line.size() == inLine || i + 1 == shown)
      lines.push_back(row({.gap = 6, .across = Align::Start}, std::exchange(line, {})));
  }
  if (items.size() > shown)
    lines.push_back(make<Label>(getLang("kit_gainMore", items.size() - shown), look::quietText()));
  return lines;
}

}  // namespace

NodeRef gainPlate(Gain gain) {
  std::vector<ItemCount> items;
  for (const ItemCount& item : gain.items) addTo(items, item);
  const std::string title = gain.title.empty() ? getLang("kit_gain") : gain.title;
  std::vector<NodeRef> words{make<Label>(title, look::fitted(title, look::headlineText(24), 420))};
  if (!gain.text.empty()) {
    auto text = make<Label>("", look::bodyText(19));
    text->setRich(gain.text);
    words.push_back(text);
  }
  // Must be read before the picture is moved into the row below.
  const Align side = gain.picture ? Align::Start : Align::Middle;
  std::vector<NodeRef> lines = itemLines(items);
  lines.insert(lines.begin(),
               row({.gap = 16}, {std::move(gain.picture),
                                 column({.gap = 2, .across = side}, std::move(words))}));
  auto content = column({.gap = 10, .padding = {24, 12}}, std::move(lines));
  // The width is settled first, because the height depends on how the text wraps within it.
  const float width = std::clamp(content->wantedSize(Node::unlimited).width, 340.f, 612.f);

  auto shine = make<Sprite>(look::picture::glow());
  shine->setTint(look::palette::brass4.fade(0.4));
  shine->setBlend(Blend::Additive);
  auto plate =
      stack({.width = width, .height = content->wantedSize(width).height},
            {grow(make<look::Plate>(look::picture::toast(), Size{})), grow(shine), content});
  look::popIn(*plate);
  // 2.1 s of waiting and 0.3 s of fading add up to gainSeconds.
  plate->run(sequence({wait(gainSeconds - 0.3), fadeOut(0.3), removeSelf()}));
  return plate;
}

void showGain(Gain gain) {
  // A text or a picture alone is not enough to show a plate.
  if (gain.items.empty() && gain.title.empty()) return;
  const std::string name = "gain/" + gain.title + gain.text;
  // What an answer has listed is not told again by the next one of this frame.
  auto& received = *the<ReceivedItems>().items;
  // With 5 of an item noted and 3 of them listed here, 2 stay for a later showReceived() in this
  // frame.
  for (const auto& item : gain.items) addTo(received, {item.id, -item.count});
  std::erase_if(received, [](auto& item) { return item.count <= 0; });
  // A plate takes the place of its like, and brings along what nobody can have read there.
  auto& last = *the<ReceivedItems>().last;
  // gainPlate() merges the doubled entries. The joined list becomes the new `last`, so quick
  // claims keep adding up: three claims of 10, each 0.2 s after the one before, end in a plate
  // that says 30.
  if (last.plate == name && getTimerS() < last.since + glanceSeconds)
    gain.items.insert(gain.items.end(), last.items.begin(), last.items.end());
  last = {name, gain.items, getTimerS()};
  the<TipsWordManager>().show(name, gainPlate(std::move(gain)));
}

bool showReceived(std::string title) {
  // The list is emptied before showGain() runs, which therefore finds nothing there to subtract
  // from.
  auto items = std::exchange(*the<ReceivedItems>().items, {});
  if (items.empty()) return false;
  // Units and officers, which have a figure, are the main prizes.
  std::ranges::stable_partition(items, [](auto& item) { return bool(itemThing(item.id).figure); });
  showGain({.title = std::move(title), .items = std::move(items)});
  return true;
}

void showReceivedAgain() {
  auto& last = *the<ReceivedItems>().last;
  // Taking the items out of `last` keeps showGain() from adding them a second time when the last
  // plate had no title or text either.
  if (getTimerS() < last.since + glanceSeconds) showGain({.items = std::exchange(last.items, {})});
}

void noteReceived(ItemCount item) {
  if (item.count > 0) addTo(*the<ReceivedItems>().items, item);
}

// Reports only increases: 10 before and 25 now notes 15, an item not held before counts in full,
// and noteReceived() drops what shrank or stayed the same.
void noteGrowth(const Possessions& before, const Possessions& now) {
  for (const auto& [id, count] : now) {
    const auto held = before.find(id);
    noteReceived({id, count - (held == before.end() ? 0 : held->second)});
  }
}

}  // namespace kite
