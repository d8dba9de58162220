#pragma once
#include "engine/list.h"
#include "kite/kit/text/lang.h"
#include "look/widgets/panel.h"

namespace kite {

// A group of cards in a CardGrid. Its text keys are the title, and what stands there when it has no
// cards.
template <class Record>
struct CardSection {
  std::string title = {}, none = {};
  std::vector<Record> cards = {};
};

// Cards side by side, in sections. A card is a function from a record to a node.
//
//   auto grid = make<CardGrid<OfficerView>>(4, officerCard);
//   grid->showCards({{"commanderList_1075", "commanderList_1077", officers}});
template <class Record>
class CardGrid final : public engine::List<CardSection<Record>> {
  using Section = CardSection<Record>;  // in the list: a title, or one line of cards
  using Lines = engine::List<Section>;

 public:
  using Card = std::function<engine::NodeRef(const Record&)>;
  // A grid without titles has lines of equal heights: its cards are made as they come into view.
  using Heights = engine::ListStyle::Heights;
  CardGrid(int columns, Card card, Heights heights = Heights::Own)
      : Lines({.heights = heights, .gap = 8, .padding = 14},
              [=](const Section& line) { return lineOf(line, std::size_t(columns), card); }),
        _columns(std::size_t(columns)) {}

  // Keeps the place that it is scrolled to, unless told otherwise.
  void showCards(std::vector<Section> sections,
                 engine::Rows::From from = engine::Rows::From::Here) {
    std::vector<Section> lines;
    for (auto& [title, none, cards] : sections) {
      if (!title.empty()) lines.push_back({.title = std::move(title)});
      if (cards.empty()) lines.push_back({.none = std::move(none)});
      for (std::size_t at = 0; at < cards.size(); at += _columns) {
        const auto first = cards.begin() + std::ptrdiff_t(at);
        const auto count = std::ptrdiff_t(std::min(_columns, cards.size() - at));
        lines.push_back({.cards = {first, first + count}});
      }
    }
    Lines::show(std::move(lines), from);
  }

 private:
  static engine::NodeRef lineOf(const Section& line, std::size_t columns, const Card& card) {
    if (!line.title.empty()) return look::sectionHead(getLang(line.title));
    if (line.cards.empty()) {
      return engine::row({.height = 60},
                         {engine::make<engine::Label>(getLang(line.none), look::quietText())});
    }
    std::vector<engine::NodeRef> cards;
    for (const auto& record : line.cards) cards.push_back(engine::grow(card(record)));
    while (cards.size() < columns) cards.push_back(engine::space());
    return engine::row({.gap = look::measure::gap}, std::move(cards));
  }

  const std::size_t _columns;
};

}  // namespace kite
