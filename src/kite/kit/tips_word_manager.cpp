/*
 * Shows short tips one after another, each new one pushing the earlier ones up. The public methods
 * build a node and hand it to show(), which queues it; next() moves one from the queue to the
 * screen and calls itself again after a pause. That pause is an action named "next" on `_place`,
 * and its presence tells show() that the queue is already being worked off.
 */
#include "kite/kit/tips_word_manager.h"

#include "engine/sprite.h"
#include "kite/core/number.h"
#include "kite/kit/layer_manager.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;

constexpr int aboveAlerts = 1'000'000'000;
constexpr float aboveMiddle = 160;  // an alert stays readable
constexpr std::size_t mostWaiting = 5;

NodeRef greatTip(std::vector<NodeRef> content) {
  auto shine = make<Sprite>(look::picture::glow());
  shine->setTint(look::palette::brass4.fade(0.5));
  shine->setBlend(Blend::Additive);
  auto tip =
      stack({.width = 600, .height = 76}, {grow(make<look::Plate>(look::picture::toast(), Size{})),
                                           grow(shine), row({.gap = 14}, std::move(content))});
  tip->setScale(1.3f);
  tip->run(scaleTo(0.2, 1));
  // Removing itself also takes the tip out of the children that next() lifts.
  tip->run(sequence({moveBy(0.2, {0, 40}), wait(1.8), fadeOut(0.3), removeSelf()}));
  return tip;
}

}  // namespace

TipsWordManager::TipsWordManager() : _place(make<Node>(Size{1, 1})) {
  the<LayerManager>().getLayer(PLOT_LAYER)->add(_place, aboveAlerts);
}

TipsWordManager::~TipsWordManager() { _place->remove(); }

void TipsWordManager::showWord(const std::string& text, double seconds) {
  if (!text.empty()) show(text, look::toast(text, seconds));
}

void TipsWordManager::showGreat(const std::string& text) {
  auto label = make<Label>("", look::titleText());
  label->setRich(text);
  show(text, greatTip({label}));
}

void TipsWordManager::showPowerUp(std::int64_t before, std::int64_t now) {
  if (now <= before) return;
  auto sign = make<Sprite>(look::icon("power-lightning", 44, {look::brassShades, 1.5f, 2}));
  auto total = make<Label>(grouped(now), look::titleText(38));
  auto gain =
      make<Label>("+" + grouped(now - before), look::outlinedText(26, look::palette::green));
  // The action runs on the label that it changes, so a plain reference is enough.
  total->run(change(0.6, double(before), double(now), [&total = *total](double value) {
    total.setText(grouped(std::llround(value)));
  }));
  show(grouped(now), greatTip({sign, total, gain}));
}

// The same tip does not wait twice in a row: a button may be pressed often.
void TipsWordManager::show(const std::string& text, NodeRef tip) {
  if (!_waiting.empty() && _waiting.back()->name() == text) return;
  // In a burst the oldest waiting tip gives way, so the latest ones are still seen.
  if (_waiting.size() == mostWaiting) _waiting.pop_front();
  tip->setName(text);
  _waiting.push_back(std::move(tip));
  if (!_place->running("next")) next();
}

void TipsWordManager::next() {
  if (_waiting.empty()) return;
  const NodeRef tip = _waiting.front();
  _waiting.pop_front();
  if (!_place->children().empty()) {
    // Half of both heights plus a gap of 4: two tips of height 76 need a lift of 80.
    const float lift = (tip->size().height + _place->children().back()->size().height) / 2 + 4;
    for (const auto& former : _place->children()) former->run(moveBy(0.2, {0, lift}));
  }
  tip->setPosition(0, aboveMiddle);
  _place->add(tip);
  // The pause follows the last tip too, so one that arrives within it still keeps its distance.
  _place->run(sequence({wait(0.25), call(_owner.guard([this] { next(); }))}), "next");
}

}  // namespace kite
