#pragma once
#include "look/icons.h"

// The painted parts of widgets. Where the look allows it a picture keeps its border when it is
// stretched, so that one texture serves all widths.
namespace look::picture {

using engine::Border;
using engine::PictureRef;

// Outline and shadow reach this far beyond every part; sizes below are those of the part alone.
inline constexpr Border bleed{3, 3, 3, 7};

// A part painted from (0, 0) to its size. `stays` is what does not stretch of the part.
PictureRef part(std::string name, Size size, engine::Picture::Painter painter, Border stays = {});

// Frames.
enum class PanelKind { Plain, Brackets };
PictureRef panel(PanelKind kind);
PictureRef inset();
PictureRef pill(float height);
enum class RowKind { Normal, New };
PictureRef row(float height, RowKind kind = RowKind::Normal);
PictureRef band();         // along the lower edge of a screen, under its buttons
PictureRef screenShade();  // behind full-screen windows, under the chart
PictureRef chartRings();

// Titles.
PictureRef titleBar(float width);                   // of a full-screen window
PictureRef titlePlate();                            // in its middle, under the text
PictureRef windowTitle(float width, float height);  // of a window with a panel
PictureRef chevrons();                              // right of a title; mirrored on its left
PictureRef sectionMark();
PictureRef sectionLine();
PictureRef brassLine();
PictureRef toast();
PictureRef honourPlate();  // under a name

// What is pressed.
enum class State { Normal, Pressed };
PictureRef button(ButtonKind kind, float height, State state = State::Normal);
float buttonFace(float height);  // the height of a button without its lip
PictureRef roundButton(ButtonKind kind, float diameter);
PictureRef helpButton(float diameter);
PictureRef closeButton(float side);
PictureRef tab(float height, bool selected);  // a selected one is 9 higher than the others
PictureRef checkBox(float side, bool on);
PictureRef turnArrow();  // to the next one; mirrored to the one before
PictureRef sliderKnob();
PictureRef editBox(float height, bool focused);

// What tells.
PictureRef badge(float height);
PictureRef dot();
PictureRef barTrough(float height);
PictureRef barFill(BarKind kind, float height);  // as wide as the trough; clip it to the value
PictureRef itemFrame(int quality, float side);
PictureRef itemSelection(float side);
PictureRef ribbon();
PictureRef star(float size, bool lit);
PictureRef glow();  // white, 128 wide; tint it and blend it additively

}  // namespace look::picture
