/*
 * Builds the small text and layout pieces that pages and dialogs are put together from, as free
 * functions that return node trees and keep no state. note() goes through centred() and that
 * through richText(), while the layout helpers only wrap the parts they get. The buttons at the
 * end reach their windows through the shared managers when they are tapped. The module behind
 * wayTo() is looked up earlier, while the button is being built.
 */
#include "kite/kit/parts/page_parts.h"

#include "engine/sprite.h"
#include "kite/kit/colors.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "look/icons.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

NodeRef richText(std::string_view text, TextStyle style) {
  auto label = make<Label>("", std::move(style));
  label->setRich(text);
  return label;
}

NodeRef centred(std::string_view text, TextStyle style) {
  // These two replace whatever alignment and width the caller's style holds.
  style.align = TextAlign::Centre;
  style.width = 550;
  return row({richText(text, std::move(style))});
}

NodeRef note(std::string_view text) {
  return column({.padding = {0, 4}}, {centred(text, look::quietText(18))});
}

NodeRef brassIcon(const std::string& icon, float size) {
  return make<Sprite>(look::icon(icon, size, {look::brassShades, 1.2f, 2}));
}

NodeRef withDot(NodeRef thing, bool waits) {
  auto dot = make<look::Badge>();
  dot->setDot(waits);
  return stack(
      {std::move(thing), grow(column({.along = Align::Start, .across = Align::End}, {dot}))});
}

NodeRef condition(std::string text, bool isMet) {
  const Color color = isMet ? COLOR_2 : COLOR_6;
  auto mark = look::icon(isMet ? "check-mark" : "cross-mark", 20, {look::shades(color), 1, 1});
  return look::pill(
      {make<Sprite>(mark),
       grow(make<Label>(std::move(text), look::bodyText(17, isMet ? COLOR_1 : color)))},
      36);
}

NodeRef section(Nodes parts, float gap) {
  return column({.gap = gap, .padding = {14, 12}, .along = Align::Start, .across = Align::Fill},
                std::move(parts));
}

NodeRef sheet(Nodes parts) {
  return column({.gap = 12, .padding = {18, 16, 18, 22}, .across = Align::Fill}, std::move(parts));
}

NodeRef inColumns(Nodes parts, std::size_t columns) {
  if (parts.size() == 1) return parts.front();
  Nodes lines;
  for (std::size_t first = 0; first < parts.size(); first += columns) {
    Nodes line;
    // Spaces fill up the last line, so its parts keep the width of a column: 5 parts in 2 columns
    // give 3 lines, the last with one part and one space. `columns` must be at least 1, as it is
    // also the step of the outer loop.
    for (auto at = first; at < first + columns; ++at)
      line.push_back(at < parts.size() ? grow(parts[at]) : space());
    lines.push_back(row({.gap = look::measure::gap}, std::move(line)));
  }
  return column({.gap = look::measure::gap, .across = Align::Fill}, std::move(lines));
}

NodeRef helpButton(std::string alertName, std::string key) {
  return look::helpButton(
      [=] { the<AlertManager>().showPureTextTipsAlert({alertName, getLang(key)}); });
}

NodeRef wayTo(std::string moduleName, int tab, const std::string& key,
              std::function<void()> before) {
  const auto* target = the<ModuleManager>().getModuleCfg(moduleName);
  if (!target) return nullptr;
  // `before` runs ahead of loadData(), so what it changes is already in place when the window
  // opens. The row behind `target` is held by pointer and must outlive the button.
  const auto follow = [=] {
    if (before) before();
    the<ModuleManager>().open(moduleName, target->loadData({{"index", tab}}));
  };
  return look::button(getLang(key), follow, {.kind = look::ButtonKind::Blue, .width = 170});
}

}  // namespace kite
