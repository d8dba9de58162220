/*
 * Checks, during a tour, that a button tells the truth about its price and that a bright button is
 * not refused. taps() notes the button's words, its price signs and the player's money; listeners
 * then compare these with what the server sends within a moment. A finding waits in _problem or
 * _refusal until problem() fetches it, and reads() withdraws a refusal that the tour expected. The
 * tap before is remembered as well, since a purchase may be confirmed in a second window.
 */
#include "app/tap_witness.h"

#include <regex>

#include "engine/pen.h"
#include "kite/core/number.h"
#include "kite/event/event_level.h"
#include "kite/game/game.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/typed_text.h"
#include "kite/kit/things.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/error.h"
#include "kite/message/role/role.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/button.h"

namespace app {
namespace {

using namespace kite;

constexpr double moment = 1;  // in which a tap has its effect

// The names of the pictures that a node and all in it are drawn with.
class Pictures final : public engine::Pen {
 public:
  explicit Pictures(const engine::Node& node) { look(node); }
  void picture(const engine::PictureRef& picture, engine::Rect, engine::Color,
               engine::Blend) override {
    names.insert(picture->name);
  }
  void sector(const engine::PictureRef&, engine::Rect, double, double) override {}
  void fill(engine::Rect, engine::Color) override {}

  std::set<std::string> names;

 private:
  void look(const engine::Node& node) {
    // A hidden node hides its children too, so a price sign that the player can't see does not
    // count.
    if (!node.visible()) return;
    node.draw(*this);
    for (const auto& child : node.children()) look(*child);
  }
};

std::string wordsOf(const engine::Node& node) {
  std::string words = node.text();
  for (const auto& child : node.children()) words += " " + wordsOf(*child);
  return words;
}

// The largest number in a text; "12.3K" is 12,300.
double largestIn(const std::string& words) {
  static const std::regex number("([0-9][0-9,]*(\\.[0-9]+)?)([KMB]?)");
  double largest = 0;
  for (std::sregex_iterator at(words.begin(), words.end(), number), end; at != end; ++at) {
    std::string digits = (*at)[1];
    std::erase(digits, ',');
    const std::string unit = (*at)[3];
    const double factor = unit == "K" ? 1e3 : unit == "M" ? 1e6 : unit == "B" ? 1e9 : 1;
    largest = std::max(largest, std::atof(digits.c_str()) * factor);
  }
  return largest;
}

// As a whole: "1,200" does not name 20.
bool names(const std::string& words, std::int64_t number) {
  // The number may not touch other digits, separators or a unit, but it may end a sentence: "costs
  // 20." names 20, while "20.5", "20K" and "1,20" do not. The point in a short form such as "1.2K"
  // is escaped, or it would match any character.
  const auto stands = [&](const std::string& text) {
    return std::regex_search(
        words, std::regex("(^|[^0-9,.])" + std::regex_replace(text, std::regex("\\."), "\\.") +
                          "($|[^0-9,.KMB]|[,.]($|[^0-9]))"));
  };
  // The price may be written in full or in the short form.
  return stands(grouped(number)) || stands(formatNumber(double(number)));
}

const look::Button* buttonAround(const engine::Node& node) {
  for (const auto* up = &node; up; up = up->parent())
    if (const auto* button = dynamic_cast<const look::Button*>(up)) return button;
  return nullptr;
}

}  // namespace

void TapWitness::taps(engine::Node& node, const std::string& screen) {
  // The last tap moves to _before, and the new one starts with the screen alone. If no button is
  // found, its words and signs stay empty and refusals are not judged.
  _before = std::exchange(_tapped, {.screen = screen});
  _isBright = false;
  if (const auto* button = buttonAround(node)) {
    _tapped.words = wordsOf(*button);
    _isBright = !button->isGray();
    // "price/gem" is kept as "gem", to be compared with the icon of the thing that was taken.
    for (const auto& name : Pictures(*button).names)
      if (name.starts_with("price/")) _tapped.signs.insert(getStringSplit(name, "/").at(1));
  }
  _tappedAt = the<engine::Stage>().clock().seconds();
  _gold = role().jinBi, _gems = role().baoShi;
  // Each device has its own EventManager, so its address tells whether the tour has since changed
  // to another device. Events there say nothing about this tap.
  _game = &the<EventManager>();
  listen();
}

void TapWitness::listen() {
  const auto isAtOnce = [this] {
    return _game == &the<EventManager>() &&
           the<engine::Stage>().clock().seconds() <= _tappedAt + moment;
  };
  the<EventManager>().addEventListener<PlayerAttrNotify>(
      _owner,
      [=, this] {
        if (isAtOnce()) compareMoney();
      },
      LOW_LEVEL);
  const auto refused = [=, this](const auto& refusal) {
    if (!isAtOnce() || !_isBright) return;
    _refusal = findLang("error_" + std::to_string(refusal.code));
    // Only the text before the first '%' can be compared, as "Needs %d more" reads differently
    // once it is filled in. Without a '%', find() gives npos and the smaller size keeps the whole
    // text.
    _refusal.resize(std::min(_refusal.size(), _refusal.find('%')));  // a value follows
  };
  the<EventManager>().addEventListener<ErrCodeNotify>(_owner, refused);
  the<EventManager>().addEventListener<ErrCodeArgNotify>(_owner, refused);
}

void TapWitness::compareMoney() {
  // The new amounts replace the old ones at once, so each notice is judged by its own change: from
  // 100 to 80 and then to 50 gives 20 and 30. Gains are not checked.
  const auto gold = std::exchange(_gold, role().jinBi), gems = std::exchange(_gems, role().baoShi);
  if (_gold < gold) checkPrice({GameDef::ITEM_GOLD, gold - _gold});
  if (_gems < gems) checkPrice({GameDef::ITEM_GEM, gems - _gems});
}

void TapWitness::checkPrice(ItemCount taken) {
  const Thing thing = itemThing(taken.id);
  const auto told = "it took " + grouped(taken.count) + " " + thing.name + ", but ";
  // The button just tapped is judged first, then the one before it. A button without price signs
  // makes no promise here and is left to the search through the screens below.
  for (const Sight* sight : {&_tapped, &_before}) {
    if (sight->signs.empty()) continue;
    const bool isNamed = names(sight->words, taken.count);
    const bool hasSign = sight->signs.contains(thing.icon);
    // A question may offer a part of it.
    const bool isLess = sight == &_before && largestIn(sight->words) >= double(taken.count);
    // The sign must fit, and the number must be there too. For the earlier button a larger number
    // is enough: an offer of 50 allows 20 to be taken after the question.
    if (hasSign && (isNamed || isLess)) return;
    // The right number without the sign is wrong on either button. The right sign with another
    // number is wrong only on the one just tapped.
    if (isNamed || (hasSign && sight == &_tapped))
      _problem = told + "the button said:" + sight->words;
  }
  // Last, the amount must have stood somewhere on one of the two screens, whatever the buttons
  // said.
  if (!names(_tapped.screen, taken.count) && !names(_before.screen, taken.count))
    _problem = told + "that stood nowhere";
}

void TapWitness::reads(const std::string& text) {
  // Either text may be the longer one: the tour may read the whole message with its value filled
  // in, or only a part of it.
  if (text.starts_with(_refusal) || _refusal.find(text) != std::string::npos) _refusal.clear();
}

// Asking also clears the finding, so the next tap starts afresh. A refusal that nobody read takes
// the place of a complaint about the price.
std::string TapWitness::problem() {
  if (!_refusal.empty())
    _problem = "the button is bright, but the server refuses: " + std::exchange(_refusal, {});
  return std::exchange(_problem, {});
}

}  // namespace app
