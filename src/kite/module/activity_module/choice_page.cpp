/*
 * Shows a row of choices above the content of the chosen one, and builds both anew on a refresh or
 * a tap. _chosen is 0 until a tap or keepsFirst sets it, and showChosen() makes a valid number of
 * it each time. The choices are worked out from the present state, so their locks, dots and ticks
 * follow it.
 */
#include "kite/module/activity_module/choice_page.h"

#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/pieces.h"
#include "look/widgets/tabs.h"

namespace kite::activity {
namespace {

using namespace engine;

class ChoicePage final : public ActivityPage {
 public:
  ChoicePage(const Context& context, Choices choices)
      : ActivityPage(context), _choices(std::move(choices)) {}

  void load() override {
    if (!_choices.keepsFirst) _chosen = 0;
    ActivityPage::load();
  }

 private:
  NodeRef initUI() override {
    _scroll = make<Scroll>(_room);
    return grow(column({.across = Align::Fill},
                       {_strip, grow(pageBody(context(), _room, _scroll)), _foot}));
  }

  void doRefresh() override {
    if (_choices.returnsToFirst) _chosen = 0;
    showChosen();
    showLinks(*_foot, context(), _choices.tab);
  }

  void showChosen() {
    const auto all = _choices.choices(state());
    // The player's choice comes before `first`, and without both it is 1.
    int chosen = _chosen != 0 ? _chosen : _choices.first ? _choices.first(state()) : 1;
    // If the list has shrunk, say to 4 while 5 was chosen, the first one is shown.
    if (chosen < 1 || chosen > std::ssize(all)) chosen = 1;
    // Waits for the detail, as a number worked out without it would otherwise be kept for good.
    if (_choices.keepsFirst && state().hasDetail) _chosen = chosen;
    _strip->removeChildren();
    _room->removeChildren();
    if (all.empty()) return;
    // The tabs and the gaps between them fill the width less the padding: 4 choices in 600 get
    // (572 + 8) / 4 - 8 = 137 each. Rounding down keeps the row from growing too wide, and the
    // check above rules out a division by 0.
    const float width = std::floor((context().width - 28 + gap) / float(all.size()) - gap);
    for (int number = 0; const Choice& choice : all) {
      ++number;
      _strip->add(entry(choice, number, number == chosen, width));
    }
    if (auto content = _choices.content(context(), chosen)) _room->add(std::move(content));
  }

  NodeRef entry(const Choice& choice, int number, bool isChosen, float width) {
    const auto choose = [this, number, locked = choice.locked] {
      if (locked) return showTip(locked());
      // Stores the number and compares the former one in one step. While _chosen is still 0, a tap
      // on the tab already shown goes on, and makes it the player's own choice.
      if (std::exchange(_chosen, number) == number) return;
      // The old position belongs to the content that is about to go.
      _scroll->scrollTo({0, 0});
      showChosen();
    };
    NodeRef node;
    if (choice.picture.empty()) {
      auto tab = make<look::Tab>(choice.label, choose);
      tab->setSelected(isChosen);
      node = stack({.width = width, .height = 52}, {grow(tab)});
    } else {
      node = look::festive::menuEntry(recipeOf(choice.picture, number), {width, 116}, choice.label,
                                      isChosen);
      onTap(*node, choose, {.limit = 20});
    }
    if (choice.isDone && !choice.picture.empty()) {
      node = stack({node, grow(column({.padding = 6, .along = Align::Start, .across = Align::End},
                                      {look::festive::tick(14)}))});
    }
    node->setName("choice" + std::to_string(number));
    return withDot(std::move(node), choice.waits && the<ActivityManager>().isRunning(state().id()));
  }

  static constexpr float gap = 8;
  const Choices _choices;
  int _chosen = 0;  // by the player
  const BoxRef _strip = row({.gap = gap, .padding = {14, 12, 14, 4}}, {});
  const BoxRef _room =
                   column({.padding = {14, 8}, .along = Align::Start, .across = Align::Fill}, {}),
               _foot = column({.across = Align::Fill}, {});
  Ref<Scroll> _scroll;
};

}  // namespace

std::map<std::string, PageMaker> choicePage(Choices choices) {
  const PageMaker make = [choices](const Context& context) {
    // Each page gets its own copy of the choices, so the maker can be called again.
    return std::make_unique<ChoicePage>(context, choices);
  };
  return {{choices.tab, make}};
}

}  // namespace kite::activity
