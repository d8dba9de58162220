/*
 * Builds the parts with which windows present something: a spotlight with layers, captions that
 * belong to a picture or button, and a panel for the content of a tab. They are free functions
 * that combine nodes and keep no state between calls. The one type, Fitted, does its work at
 * layout, when the available room is known. The larger parts are made from the smaller ones, so a
 * change to showcase() or captioned() shows in their callers as well.
 */
#include "kite/module/showcase.h"

#include <cmath>

#include "engine/sprite.h"
#include "engine/stage.h"
#include "kite/core/number.h"
#include "kite/kit/text/lang.h"
#include "kite/module/phone_height.h"
#include "look/hud.h"
#include "look/scenery/spotlight.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

// Lays its content out at the size it wants for this width, then scales the result instead of
// squeezing it into less room.
class Fitted final : public Node {
 public:
  explicit Fitted(NodeRef content) : _content(content) { add(std::move(content)); }

  void layout() override {
    constexpr float margin = 8;
    const Size wanted = _content->wantedSize(size().width);
    _content->giveSize(wanted);
    _content->setPosition(size().width / 2, size().height / 2);
    // The tighter direction decides: in a room of 300 by 50, content of 200 by 84 gets min(1.5, 42
    // / 84) = 0.5. The upper limit of 1 means that small content is never enlarged. The max()
    // calls prevent a division by zero, and 0.1 keeps the scale positive where the height is less
    // than the margin.
    _content->setScale(std::clamp(std::min(size().width / std::max(wanted.width, 1.f),
                                           (size().height - margin) / std::max(wanted.height, 1.f)),
                                  0.1f, 1.f));
  }

 private:
  const NodeRef _content;
};

}  // namespace

BoxRef showcase(int quality, Size size, NodeRef shown, Nodes above) {
  // Order matters: the footlight lies over `shown`, and only the layers in `above` come after it.
  Nodes layers{grow(make<Sprite>(look::spotlight(quality, size))), grow(std::move(shown)),
               grow(make<Sprite>(look::footlight(size)))};
  for (auto& layer : above) layers.push_back(grow(std::move(layer)));
  auto all = stack({.width = size.width, .height = size.height}, std::move(layers));
  // Cuts off what a layer draws beyond the given size.
  all->setClipped(true);
  return all;
}

// Half of the additional height is rounded to a whole number: 101 more adds 51.
Size heroSize(float usualHeight) { return {640, usualHeight + std::round(additionalHeight() / 2)}; }

// Passes an empty node as `shown` and puts both picture and name into the layers above, so that
// the footlight does not cover them.
NodeRef presented(int quality, NodeRef shown, const std::string& name) {
  return row(
      {showcase(quality, {576, 230}, stack({}),
                {column({.padding = {0, 0, 0, 56}}, {std::move(shown)}),
                 column({.padding = {0, 0, 0, 8}, .along = Align::End}, {look::honour(name)})})});
}

NodeRef captioned(NodeRef picture, const std::string& caption, std::function<void()> tapped) {
  auto both =
      column({.gap = 2}, {std::move(picture), make<Label>(caption, look::outlinedText(14))});
  // The handler sits on the column that holds both parts. Without one the column takes no taps of
  // its own, which captionedButton() uses to add another.
  if (tapped) onTap(*both, std::move(tapped));
  return both;
}

// A tap on the caption presses the button, which sounds by itself.
static void pressesWith(Node& caption, look::Button& button) {
  // Keeps a plain reference to the button, so the button has to live as long as `caption`. The
  // callers ensure this by placing it inside that same node.
  onTap(caption, [&button] { button.press(); }, {.sound = noSound});
}

NodeRef captionedButton(const Ref<look::Button>& button, const std::string& caption) {
  auto both = captioned(button, caption);
  pressesWith(*both, *button);
  return both;
}

NodeRef buttonOverMap(const Ref<look::Button>& button, const char* caption) {
  const auto text = getLang(caption);
  // The word is fitted to 80 of the plate's 84, which leaves 2 free on either side.
  auto name = make<Label>(text, look::fitted(text, look::outlinedText(15, look::palette::ice), 80));
  auto plate = make<look::Plate>(look::hud::sideName({84, 20}));
  auto both = column({.gap = 1, .width = 84}, {button, stack({.height = 20}, {plate, name})});
  pressesWith(*both, *button);
  return both;
}

NodeRef sideButton(const std::string& icon, const std::string& caption,
                   std::function<void()> pressed, look::ButtonKind kind) {
  // The key is looked up here because captionedButton() expects finished text.
  return captionedButton(look::roundButton(icon, std::move(pressed), kind, 46), getLang(caption));
}

NodeRef powerFigure(std::int64_t power) {
  return row({.gap = 4},
             {brassIcon("power-lightning"), make<Label>(grouped(power), look::titleText(24))});
}

NodeRef fittedIn(NodeRef content) { return make<Fitted>(std::move(content)); }

NodeRef nameAndPower(NodeRef name, std::int64_t power) {
  auto figure = powerFigure(power);
  // An empty node as wide as the figure stands on the other side, so the name is centered in the
  // whole row. In a row of 640 with a figure of 120 and two gaps of 6, it has 388.
  const float beside = figure->wantedSize(Node::unlimited).width;
  return row({.gap = 6, .across = Align::Fill, .height = 58},
             {make<Node>(Size{beside, 0}), grow(fittedIn(std::move(name))),
              column({.padding = {0, 6}, .along = Align::End}, {figure})});
}

NodeRef showcasePage(std::vector<NodeRef> lines, NodeRef foot) {
  // The foot's column takes the height that the lines leave over and aligns to its end, which
  // pushes the foot down.
  if (foot) lines.push_back(grow(column({.along = Align::End}, {std::move(foot)})));
  auto page =
      look::panel({.gap = 10, .padding = {14, 12}, .along = Align::Start, .across = Align::Fill},
                  std::move(lines), look::picture::PanelKind::Brackets);
  return grow(column({.padding = {8, 4, 8, 8}, .across = Align::Fill}, {grow(page)}));
}

}  // namespace kite
