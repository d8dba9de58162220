#include "kite/module/showcase.h"

#include "engine/sprite.h"
#include "kite/core/number.h"
#include "kite/kit/lang.h"
#include "look/icons.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

NodeRef captioned(NodeRef picture, const std::string& caption, std::function<void()> tapped) {
  auto both =
      column({.gap = 2}, {std::move(picture), make<Label>(caption, look::outlinedText(14))});
  if (tapped) onTap(*both, std::move(tapped));
  return both;
}

NodeRef sideButton(const std::string& icon, const std::string& caption,
                   std::function<void()> pressed, look::ButtonKind kind) {
  return captioned(look::roundButton(icon, pressed, kind, 46), getLang(caption), pressed);
}

NodeRef powerFigure(std::int64_t power) {
  return row({.gap = 4},
             {brassIcon("power-lightning"), make<Label>(grouped(power), look::titleText(24))});
}

NodeRef brassIcon(const std::string& icon, float size) {
  return make<Sprite>(look::icon(icon, size, {look::brassShades, 1.2f, 2}));
}

NodeRef showcasePage(std::vector<NodeRef> lines, NodeRef foot) {
  if (foot) lines.push_back(grow(column({.along = Lie::End}, {std::move(foot)})));
  auto page =
      look::panel({.gap = 10, .padding = {14, 12}, .along = Lie::Start, .across = Lie::Fill},
                  std::move(lines), look::picture::PanelKind::Brackets);
  return grow(column({.padding = {8, 4, 8, 8}, .across = Lie::Fill}, {grow(page)}));
}

Ref<look::Button> mainButton(const std::string& key, std::function<void()> pressed,
                             look::ButtonKind kind) {
  return look::button(getLang(key), std::move(pressed),
                      {.kind = kind, .height = look::measure::hugeButton, .width = 340});
}

NodeRef note(const std::string& text) {
  auto style = look::quietText(18);
  style.align = Align::Centre;
  style.width = 550;
  auto label = make<Label>("", style);
  label->setRich(text);
  return row({.padding = {0, 4}}, {label});
}

}  // namespace kite
