/*
 * Queues tips and floats them one at a time into a column near the top of the screen. The other
 * show methods build a plate and pass it to show, which puts it into _waiting under a name; next
 * moves the foremost to _place, pushes the others down and calls itself again 0.25 seconds later,
 * until the queue is empty. The name ties like tips together, both in the queue and on the screen.
 * TipsOfLogin clears everything when the login's state is renewed.
 */
#include "kite/kit/screen/tips_word_manager.h"

#include "engine/sprite.h"
#include "kite/core/number.h"
#include "kite/game/base_manager.h"
#include "kite/kit/screen/layer_manager.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;

constexpr int aboveAlerts = 1'000'000'000;
constexpr std::size_t mostShown = 3, mostWaiting = 5;
constexpr float gap = 6, greatHeight = 60;
// Where the newest tip stands, from the upper edge of the screen.
constexpr float highest = look::measure::titleBar + look::measure::tabs + gap;
constexpr double moveTime = 0.2;
constexpr auto powerTip = "power";

NodeRef greatTip(std::vector<NodeRef> content) {
  auto shine = make<Sprite>(look::picture::glow());
  shine->setTint(look::palette::brass4.fade(0.5));
  shine->setBlend(Blend::Additive);
  constexpr float usualWidth = 440, widest = 620;
  auto line = row({.gap = 14, .padding = {24, 0}}, std::move(content));
  auto tip =
      stack({.width = std::max(usualWidth, line->wantedSize(widest).width), .height = greatHeight},
            {grow(make<look::Plate>(look::picture::toast(), Size{})), grow(shine), line});
  tip->setScale(1.3f);
  tip->run(scaleTo(0.2, 1));
  tip->run(sequence({wait(2), fadeOut(0.3), removeSelf()}));
  return tip;
}

// What was said to one player is not left for the next, or for the start screen.
class TipsOfLogin final : public BaseManager {
  struct Tips final : State {
    using State::State;
    void renew() override { the<TipsWordManager>().clear(); }
    std::size_t size() const override { return sizeof(*this); }
  } _tips{this, Lifetime::Login};
};
const ManagerRow<TipsOfLogin> tipsOfLoginRow;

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
  if (now < before) remove(powerTip);  // the total of an earlier gain is no longer true
  if (now <= before) return;
  // A gain that nobody has seen yet is not lost when this one takes its place.
  if (std::ranges::any_of(_waiting, [](auto& tip) { return tip->name() == powerTip; }))
    before = std::min(before, _powerBefore);
  // With 100 to 150 still waiting, a rise from 150 to 180 is shown as +80, counted from 100.
  _powerBefore = before;
  auto sign = make<Sprite>(look::icon("power-lightning", 38, {look::brassShades, 1.5f, 2}));
  auto total = make<Label>(grouped(now), look::titleText(32));
  auto gain =
      make<Label>("+" + grouped(now - before), look::outlinedText(24, look::palette::green));
  // Captured as a plain reference, since a NodeRef inside an action of the same node would keep
  // that node alive through itself.
  total->run(change(0.6, double(before), double(now), [&total = *total](double value) {
    total.setText(grouped(std::llround(value)));
  }));
  show(powerTip, greatTip({sign, total, gain}));
}

// A tip takes the place of its like: a button may be pressed often.
void TipsWordManager::show(const std::string& name, NodeRef tip) {
  std::erase_if(_waiting, [&](const NodeRef& former) { return former->name() == name; });
  // With five waiting, the one that has waited longest is dropped unseen.
  if (_waiting.size() == mostWaiting) _waiting.pop_front();
  tip->setName(name);
  _waiting.push_back(std::move(tip));
  // While the pause after the last tip runs, it will fetch this one by itself; a direct call would
  // cut the pause short.
  if (!_place->running("next")) next();
}

void TipsWordManager::remove(std::string_view name) {
  std::erase_if(_waiting, [=](const NodeRef& tip) { return tip->name() == name; });
  if (const NodeRef shown = _place->child(name)) shown->remove();
}

void TipsWordManager::clear() {
  // A pause under way may still call next, which then finds the queue empty and stops.
  _waiting.clear();
  _place->removeChildren();
}

void TipsWordManager::next() {
  if (_waiting.empty()) return;
  const NodeRef tip = _waiting.front();
  _waiting.pop_front();
  if (const NodeRef like = _place->child(tip->name())) like->remove();
  if (_place->children().size() == mostShown) NodeRef(_place->children().front())->remove();
  // The size is needed below, for the starting height and for the steps of the column.
  tip->layoutNow();
  _place->add(tip);
  float ceiling = _place->stage()->size().height / 2 - highest;  // the place is the screen's middle
  tip->setPosition(0, ceiling + tip->size().height / 2 + gap);
  const auto& tips = _place->children();
  // From the newest to the oldest: with the ceiling at 500 and a tip 60 high, its middle goes to
  // 470 and the next ceiling is 434.
  for (auto shown = tips.rbegin(); shown != tips.rend(); ++shown) {
    const float height = (*shown)->size().height;
    (*shown)->run(moveTo(moveTime, {0, ceiling - height / 2}), "move");
    ceiling -= height + gap;
  }
  // Longer than moveTime, so that the column has come to rest before the next tip pushes it.
  _place->run(sequence({wait(0.25), call(_owner.guard([this] { next(); }))}), "next");
}

}  // namespace kite
