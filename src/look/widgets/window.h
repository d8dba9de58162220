#pragma once
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace look {

// A window over the whole screen: a title bar with a close button, and the content below it.
class FullWindow : public engine::Node {
 public:
  FullWindow(std::string title, std::function<void()> closed);
  void setTitle(std::string title);
  Button& closeButton() { return *_close; }
  void setContent(NodeRef content);  // fills the room below the title bar
  Size wantedSize(float widest) override;
  void layout() override;

 private:
  engine::Node *_background, *_bar, *_plate, *_content = nullptr;
  Label* _title;
  Button* _close;
};

// Darkens the whole screen, wherever it stands, and keeps touches from what lies below. Of
// several only the foremost darkens, so that stacked dialogs do not add up to black.
class Backdrop : public engine::Node {
 public:
  explicit Backdrop(std::function<void()> tapped = {});
  bool hit(Point) const override { return true; }
  void draw(engine::Pen& pen) const override;
};

// Windows as large as their content.
struct DialogStyle {
  std::string title;
  float width = 612;
  std::function<void()> closed = {};  // without it there is no close button
};
BoxRef dialog(DialogStyle style, NodeRef content);
void setDialogTitle(engine::Node& dialog, std::string title);
// The small kind, for questions: a text above its buttons.
BoxRef alertBox(DialogStyle style, std::vector<NodeRef> content, std::vector<NodeRef> buttons);
// The window on a backdrop. A tap beside it does nothing unless it is given something to do.
BoxRef dimmed(NodeRef window, std::function<void()> outside = {});

// A line or two that stay for a while and go by themselves. They take color codes and no touches.
NodeRef toast(std::string_view text, double seconds = 1.6, const std::string& icon = {});

// How windows come and go.
void popIn(engine::Node& window);
void popOut(engine::Node& window, std::function<void()> then);

}  // namespace look
