#pragma once
#include "kite/kit/parts/card_grid.h"
#include "kite/module/node_page.h"

namespace kite {

// A tab that is a grid of cards, with a bar below it that is rebuilt at each refresh.
template <class Record>
class CardPage final : public BasePage {
 public:
  using Sections = std::function<std::vector<CardSection<Record>>()>;
  CardPage(int columns, Sections sections, typename CardGrid<Record>::Card card,
           NodePage::Make bar = {})
      : _sections(std::move(sections)),
        _bar(std::move(bar)),
        _grid(engine::make<CardGrid<Record>>(columns, std::move(card))) {}

 private:
  engine::NodeRef initUI() override {
    return engine::grow(
        engine::column({.across = engine::Align::Fill}, {engine::grow(_grid), _foot}));
  }
  void doRefresh() override {
    _grid->showCards(_sections());
    _foot->removeChildren();
    if (_bar) _foot->add(_bar());
  }

  const Sections _sections;
  const NodePage::Make _bar;
  const engine::Ref<CardGrid<Record>> _grid;
  const engine::BoxRef _foot = engine::column({.across = engine::Align::Fill}, {});
};

}  // namespace kite
