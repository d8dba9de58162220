#pragma once
#include <functional>
#include <string>
#include <vector>

#include "kite/core/item_count.h"
#include "look/widgets/button.h"

// What windows put into their rows and headers.
namespace kite {

// The button at the right end of a row.
engine::Ref<look::Button> rowButton(const char* textKey, std::function<void()> pressed,
                                    look::ButtonKind kind = look::ButtonKind::Yellow);
// A button that shows its price, and leads to where there is more if the player can't pay it.
engine::Ref<look::Button> pricedButton(const char* textKey, ItemCount price,
                                       std::function<void()> pay);
// Asks before gold is spent; what costs nothing is done at once. Give a function for a price that
// rises with each purchase: the answer to the last one may come while the question is open.
void spendGold(const std::string& question, std::function<std::int64_t()> gold,
               std::function<void()> pay);
inline void spendGold(const std::string& question, std::int64_t gold, std::function<void()> pay) {
  spendGold(question, [gold] { return gold; }, std::move(pay));
}

std::string outOf(std::int64_t value, std::int64_t most);  // "1,200 / 5,000"

// Figures side by side, each below its caption (a text key).
struct CaptionedFigure {
  const char* caption;
  std::string value;
};
engine::NodeRef figureLine(const std::vector<CaptionedFigure>& figures);
// A line of figures on a panel, for the head of a page.
engine::NodeRef figureHeader(const std::vector<CaptionedFigure>& figures,
                             engine::NodeRef right = {});

}  // namespace kite
