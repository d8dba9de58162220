#include "kite/kit/screen/tips_word_manager.h"

#include "engine/sprite.h"
#include "kite/core/number.h"
#include "kite/kit/screen/layer_manager.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;

constexpr int aboveAlerts = 1'000'000'000;
constexpr std::size_t mostShown = 3, mostWaiting = 5;
constexpr float gap = 4, rise = 40, greatHeight = 60;
constexpr double riseTime = 0.2;
constexpr auto powerTip = "power";

// The title of the foremost dialog or celebration.
const Node* foremostTitle() {
  for (const int layer : {ALERT_LAYER, FRAME_LAYER}) {
    const auto& windows = the<LayerManager>().getLayer(layer)->children();
    for (auto window = windows.rbegin(); window != windows.rend(); ++window)
      if (const Node* title = (*window)->find("title"); title && title->shown()) return title;
  }
  return nullptr;
}

// Where the lowest tip stands, from the middle of the screen: above a title, or well below one that
// leaves no room there.
float floorOfTips(const Node& middle) {
  constexpr float usual = 110, aboveTitle = 24, room = 184;
  const Node* title = foremostTitle();
  if (!title) return usual;
  const float above = middle.fromScreen(title->toScreen({0, title->size().height})).y + aboveTitle;
  return above + room <= middle.stage()->size().height / 2 ? std::max(usual, above) : usual;
}

NodeRef greatTip(std::vector<NodeRef> content) {
  auto shine = make<Sprite>(look::picture::glow());
  shine->setTint(look::palette::brass4.fade(0.5));
  shine->setBlend(Blend::Additive);
  auto tip = stack({.width = 520, .height = greatHeight},
                   {grow(make<look::Plate>(look::picture::toast(), Size{})), grow(shine),
                    row({.gap = 14}, std::move(content))});
  tip->setScale(1.3f);
  tip->run(scaleTo(0.2, 1));
  tip->run(sequence({wait(2), fadeOut(0.3), removeSelf()}));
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
  const auto isPower = [](const NodeRef& tip) { return tip->name() == powerTip; };
  // A gain that nobody has seen yet is not lost when this one takes its place.
  if (std::ranges::any_of(_waiting, isPower)) before = std::min(before, _powerBefore);
  _powerBefore = before;
  auto sign = make<Sprite>(look::icon("power-lightning", 38, {look::brassShades, 1.5f, 2}));
  auto total = make<Label>(grouped(now), look::titleText(32));
  auto gain =
      make<Label>("+" + grouped(now - before), look::outlinedText(24, look::palette::green));
  total->run(change(0.6, double(before), double(now), [&total = *total](double value) {
    total.setText(grouped(std::llround(value)));
  }));
  show(powerTip, greatTip({sign, total, gain}));
}

// A tip takes the place of its like: a button may be pressed often.
void TipsWordManager::show(const std::string& text, NodeRef tip) {
  std::erase_if(_waiting, [&](const NodeRef& former) { return former->name() == text; });
  if (_waiting.size() == mostWaiting) _waiting.pop_front();
  tip->setName(text);
  _waiting.push_back(std::move(tip));
  if (!_place->running("next")) next();
}

void TipsWordManager::next() {
  if (_waiting.empty()) return;
  const NodeRef tip = _waiting.front();
  _waiting.pop_front();
  if (const NodeRef like = _place->child(tip->name())) like->remove();
  if (_place->children().size() == mostShown) NodeRef(_place->children().front())->remove();
  tip->setPosition(0, floorOfTips(*_place) + tip->size().height / 2 - rise);
  _place->add(tip);
  arrange();
  _place->run(sequence({wait(0.25), call(_owner.guard([this] { next(); }))}), "next");
}

// Again and again while there are tips, since windows come and go below them.
void TipsWordManager::arrange() {
  const auto& tips = _place->children();
  if (tips.empty()) return;
  float floor = floorOfTips(*_place);
  for (auto tip = tips.rbegin(); tip != tips.rend(); ++tip) {
    const float height = (*tip)->size().height;
    (*tip)->run(moveTo(riseTime, {0, floor + height / 2}), "rise");
    floor += height + gap;
  }
  _place->run(sequence({wait(riseTime), call(_owner.guard([this] { arrange(); }))}), "arrange");
}

}  // namespace kite
