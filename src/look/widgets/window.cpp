/*
 * Builds the windows of the interface, from full-screen pages and dialogs on a dark backdrop to
 * short notices, and animates how they come and go. Dialogs and alert boxes share framed, which
 * lays a ground, a chart and a column of title and content over each other. A full window keeps
 * plain pointers to its children and places them by hand in layout. Backdrops agree among
 * themselves which one darkens the screen: each searches the whole stage and draws only if it
 * finds itself.
 */
#include "look/widgets/window.h"

#include <cmath>

#include "engine/pen.h"
#include "engine/sprite.h"
#include "engine/stage.h"

namespace look {

using namespace engine;

// The text between two rows of fading arrows.
static BoxRef titleLine(Ref<Label> label) {
  // A negative scale mirrors the picture, so one drawing serves both sides.
  auto left = make<Sprite>(picture::chevrons());
  left->setScale(-1, 1);
  return row({.gap = 16}, {left, label, make<Sprite>(picture::chevrons())});
}

FullWindow::FullWindow(std::string title, std::function<void()> closed) {
  auto label = make<Label>("", headlineText());
  auto close = look::closeButton(std::move(closed));
  auto bar = make<Plate>();
  auto plate = stack({.height = measure::titleBar},
                     {grow(make<Plate>(picture::titlePlate())), titleLine(label)});
  auto background = screenBackground();
  _title = label.get();
  add(_background = background.get());
  add(_bar = bar.get(), 1);
  add(_plate = plate.get(), 1);
  add(_close = close.get(), 1);
  setAnchor(0, 0);
  listen({});  // nothing below is touched
  // Comes last because it writes through _title and _plate, which are set above.
  setTitle(std::move(title));
}

void FullWindow::setTitle(std::string title) {
  constexpr float widest = 320;  // leaves the buttons beside it free
  // The style has to be fitted before the next line moves the title away.
  _title->setStyle(fitted(title, headlineText(), widest));
  _title->setText(std::move(title));
  // The plate leaves 160 around the text but never gets narrower than 280: a text 100 wide gives
  // 280, one 200 wide gives 360.
  _plate->setSize({std::max(280.f, _title->textWidth() + 160), measure::titleBar});
}

// Empty content just removes the old one; _content is then null and layout leaves it out.
void FullWindow::setContent(NodeRef content) {
  if (_content) NodeRef(_content)->remove();
  _content = content.get();
  if (content) add(std::move(content));
}

Size FullWindow::wantedSize(float widest) {
  // Off the stage there is no screen to fill.
  return stage() ? stage()->size() : Node::wantedSize(widest);
}

void FullWindow::layout() {
  auto [width, height] = size();
  // Heights count from the bottom: the bar's middle lies half a bar below the top, and the content
  // reaches from 0 up to the bar.
  float middle = height - measure::titleBar / 2;
  _background->giveSize(size());
  _background->setAnchor(0, 0);
  // The picture is made for one width, so it is asked for anew at each layout. The cast holds
  // because the constructor makes _bar a Plate.
  static_cast<Plate*>(_bar)->wear(picture::titleBar(width));
  _bar->giveSize({width, measure::titleBar});
  _bar->setPosition(width / 2, middle);
  _plate->setPosition(width / 2, middle);
  _close->setPosition(width - 40, middle + 2);
  if (!_content) return;
  _content->giveSize({width, height - measure::titleBar});
  _content->setAnchor(0, 0)->setPosition(0, 0);
}

Backdrop::Backdrop(std::function<void()> tapped) {
  onTap(*this, std::move(tapped), {.look = TapStyle::Look::None});
}

// Searches children from last to first and before their parent. A node that is hidden or below
// leastOpacity rules out everything under it as well.
static const Node* foremostBackdrop(const Node& node, int leastOpacity) {
  if (!node.visible() || node.opacity() < leastOpacity) return nullptr;
  for (auto child = node.children().rbegin(); child != node.children().rend(); ++child)
    if (const Node* found = foremostBackdrop(**child, leastOpacity)) return found;
  return node.touches() && dynamic_cast<const Backdrop*>(&node) ? &node : nullptr;
}

void Backdrop::draw(Pen& pen) const {
  // While one comes or goes, the next one keeps the screen dark.
  const Node* foremost = foremostBackdrop(stage()->root(), 255);
  // Reached when no backdrop is fully opaque. One alone at 100 is found here; with another at 255
  // behind it, the first search has already chosen that one.
  if (!foremost) foremost = foremostBackdrop(stage()->root(), 1);
  if (foremost != this) return;
  Size screen = stage()->size();
  // The screen's corners are turned into the node's own coordinates, so the fill covers the screen
  // wherever the node stands.
  Point low = fromScreen({0, 0}), high = fromScreen({screen.width, screen.height});
  pen.fill({low.x, low.y, high.x - low.x, high.y - low.y}, palette::dimmer);
}

namespace {

// The measures in which a dialog and an alert box differ.
struct TitleSize {
  float height, text, close;
};

// Smaller where it would reach the close button.
void writeTitle(Label& label, std::string title, float textSize, float windowWidth) {
  // Kept free on both sides, though the button is at one: a window 612 wide leaves 404 for the
  // text.
  constexpr float beside = 104;
  label.setStyle(fitted(title, headlineText(textSize), windowWidth - 2 * beside));
  label.setText(std::move(title));
}

BoxRef framed(DialogStyle style, TitleSize sizes, NodeRef content) {
  auto label = make<Label>("");
  writeTitle(*label, std::move(style.title), sizes.text, style.width);
  // setDialogTitle finds the label by this name.
  label->setName("title");
  auto title =
      stack({.height = sizes.height},
            {grow(make<Plate>(picture::windowTitle(style.width, sizes.height))), titleLine(label)});
  if (style.closed)
    title->add(grow(row({.padding = {0, 0, 12, 0}, .along = Align::End},
                        {closeButton(std::move(style.closed), sizes.close)})));

  auto ground = make<Plate>(picture::panel(picture::PanelKind::Brackets), Size{});
  ground->listen({});  // taps on the window do not reach what lies below
  return stack({.along = Align::Fill, .across = Align::Fill, .width = style.width},
               {grow(ground), grow(chart()),
                column({.across = Align::Fill}, {title, grow(std::move(content))})});
}

}  // namespace

BoxRef dialog(DialogStyle style, NodeRef content) {
  // Until the first answer comes, the content may be empty, and a sign of waiting takes its place.
  constexpr float lowest = 172;
  auto made = framed(std::move(style), {58, type::windowTitle, 40}, std::move(content));
  // An empty node in the same stack keeps the dialog from getting lower than this.
  made->add(make<Node>(Size{0, lowest}));
  return made;
}

// Needs a node that holds the label named in framed. The text is fitted to the dialog's present
// width, in the text size of dialog, not the 22 of alertBox.
void setDialogTitle(Node& dialog, std::string title) {
  writeTitle(static_cast<Label&>(*dialog.find("title")), std::move(title), type::windowTitle,
             dialog.size().width);
}

BoxRef alertBox(DialogStyle style, std::vector<NodeRef> content, std::vector<NodeRef> buttons) {
  content.push_back(row({.gap = 20}, std::move(buttons)));
  return framed(std::move(style), {46, 22, 34},
                column({.gap = 22, .padding = {24, 28, 24, 28}}, std::move(content)));
}

// The backdrop goes first, so that the window lies over it.
BoxRef dimmed(NodeRef window, std::function<void()> outside) {
  return stack({grow(make<Backdrop>(std::move(outside))), std::move(window)});
}

NodeRef toast(std::string_view text, double seconds, const std::string& icon) {
  constexpr float longestLine = 430, widest = 500;  // clear of the button that closes a page
  TextStyle style = bodyText(19);
  auto label = make<Label>("", style);
  label->setRich(text);
  // Measured as one line first; only a longer text gets a fixed width to wrap in.
  if (label->textWidth() > longestLine) {
    style.width = longestLine;
    style.align = TextAlign::Centre;
    label->setStyle(style);
  }
  std::vector<NodeRef> line;
  // The parameter hides the function of the same name, hence look::.
  if (!icon.empty()) line.push_back(make<Sprite>(look::icon(icon, 26, {{palette::green}, 0, 1})));
  line.push_back(label);
  // A text 100 wide gives 300, one 300 wide gives 372, and 430 would give 502 but stops at 500.
  float width = std::clamp(label->textWidth() + 72, 300.f, widest);
  auto made =
      stack({.width = width, .height = label->size().height + 24},
            {grow(make<Plate>(picture::toast(), Size{})), row({.gap = 8}, std::move(line))});
  // By default it is gone after 1.8 seconds of waiting and 0.3 of fading.
  made->run(sequence({wait(0.2 + seconds), fadeOut(0.3), removeSelf()}));
  return made;
}

// Grows slightly past full size and settles back, 0.18 seconds in all.
void popIn(Node& window) {
  window.setScale(0.92f);
  window.setOpacity(0);
  auto grow = sequence({scaleTo(0.12, 1.02f), scaleTo(0.06, 1)});
  window.run(together({std::move(grow), fadeIn(0.12)}), "pop");
}

// Does not remove the window itself; that is left to then, which is called once the shrinking is
// over.
void popOut(Node& window, std::function<void()> then) {
  auto shrink = together({scaleTo(0.12, 0.92f), fadeOut(0.12)});
  window.run(sequence({std::move(shrink), call(std::move(then))}), "pop");
}

}  // namespace look
