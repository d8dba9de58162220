/*
 * Draws progress as a straight bar or as a sector of a picture. In Bar, setProgress() stores the
 * target and show() puts a share on screen: it widens the clipping window over a fill of full
 * length and moves the glow to the window's end. A glide calls show() again and again, and
 * layout() repeats it with the last share, so that a new size keeps the state. RadialBar draws its
 * stored share directly.
 */
#include "look/widgets/bar.h"

namespace look {

using namespace engine;

constexpr float rim = 2.5;  // of the trough

// Keeps the share within 0..1: 3 of 4 gives 0.75, 5 of 4 gives 1, and a total of 0 gives 0 without
// a division.
static double share(double value, double total) {
  return total > 0 ? std::clamp(value / total, 0.0, 1.0) : 0;
}

// The fill is as wide as the trough and shows through a window that grows with the value.
Bar::Bar(BarStyle style) : Plate(picture::barTrough(style.height), {style.width, style.height}) {
  auto window = make<Node>();
  auto fill = make<Sprite>();
  auto tip = make<Sprite>(picture::glow());
  const float smallest = style.height < 20 ? type::smallest : type::count;
  TextStyle figures = outlinedText(std::max(smallest, style.height * 0.7f));
  figures.edgeWidth = 1.25f;  // a wide edge would blot a thin bar
  auto label = make<Label>("", figures);
  add(_window = window.get());
  window->add(_fill = fill.get());
  add(_tip = tip.get());
  add(_label = label.get());
  window->setClipped(true)->setAnchor(0, 0);
  fill->setAnchor(0, 0);
  tip->setSize({1.8f * style.height, 1.8f * style.height});
  tip->setBlend(Blend::Additive);
  // Comes last, because it needs the fill and the tip as well as the size.
  setKind(style.kind);
}

void Bar::setKind(BarKind kind) {
  _fill->setPictureKeepSize(picture::barFill(kind, size().height));
  _tip->setTint(barColors(kind)[0].fade(0.55));
}

void Bar::setProgress(double value, double total, Motion motion) {
  _progress = share(value, total);
  stop("glide");
  if (motion == Motion::Jump || !shown()) return show(_progress);
  // Starts from the share on screen, so a value that comes during a glide does not make the bar
  // jump.
  run(eased(change(0.3, _shown, _progress, [this](double part) { show(part); }), Ease::Out),
      "glide");
}

void Bar::setText(std::string text) {
  _label->setText(std::move(text));
  askLayout();
}

void Bar::setAhead(double value, double total) { _ahead = share(value, total); }

void Bar::show(double part) {
  _shown = part;
  // At a width of 200 and a share of 0.5 this is 2.5 + 195 * 0.5 = 100; at 0 the window still
  // covers the rim.
  float tip = rim + (size().width - 2 * rim) * float(part);
  _window->setSize({tip, size().height});
  _tip->setPosition(tip, size().height / 2);
  // The glow would hide a figure that stands at the tip.
  _tip->setVisible(part > 0 && part < 1 && _label->text().empty());
}

void Bar::layout() {
  _fill->setSize(size());
  _label->setPosition(size().width / 2, size().height / 2);
  show(_shown);
}

void Bar::draw(Pen& pen) const {
  Plate::draw(pen);
  float room = size().width - 2 * rim;
  // Reaches from the share on screen to `_ahead`, so it shrinks as a rising glide catches up.
  if (_ahead > _shown)
    pen.fill(
        {rim + room * float(_shown), rim, room * float(_ahead - _shown), size().height - 2 * rim},
        palette::brass4);
}

Ref<Bar> bar(BarStyle style, double value, double total, std::string text) {
  auto made = make<Bar>(style);
  made->setProgress(value, total);
  made->setText(std::move(text));
  return made;
}

RadialBar::RadialBar(PictureRef picture, Turn turn)
    : Node(picture->size), _picture(std::move(picture)), _turn(turn) {}

void RadialBar::setProgress(double value, double total) {
  stop("glide");
  _progress = share(value, total);
}

void RadialBar::glide(double seconds, double value, double total) {
  run(change(seconds, _progress, share(value, total), [this](double part) { _progress = part; }),
      "glide");
}

void RadialBar::draw(Pen& pen) const {
  Rect area{0, 0, size().width, size().height};
  // A share of 0.25 draws the sector from 0 to 0.25, or from 0.75 to 1 for Back.
  if (_turn == Turn::Clockwise)
    pen.sector(_picture, area, 0, _progress);
  else
    pen.sector(_picture, area, 1 - _progress, 1);
}

}  // namespace look
