#pragma once
#include "look/icons.h"
#include "look/pictures.h"

// The painted parts of the main screen's frame.
namespace look::hud {

using engine::PictureRef;

// Darkens the scene toward an edge of the screen, so that what lies on it can be read. It is
// painted as wide as the screen, because stretching it would cost time in every frame.
enum class ScreenEdge { Upper, Lower };
PictureRef shade(ScreenEdge edge);

// Along the upper edge.
inline constexpr float topBarHeight = 47;
PictureRef topBar();
PictureRef nameGround(Size size);  // beside the portrait
PictureRef levelTag();             // below it
PictureRef vipTag();

// At the left edge: a queue that works, or waits for work.
enum class Queue { Busy, Free };
PictureRef queue(Queue state);

PictureRef taskBar(float width);
inline constexpr float chatLineHeight = 44;
PictureRef chatLine();
inline constexpr float bottomBarHeight = 124;
PictureRef bottomBar();

// The large round button that leads to another scene, with the plate for its name.
PictureRef medallion(const std::string& icon);
// An entry at the right edge: a lit icon in a ring.
PictureRef sideButton(const std::string& icon, Color light);
PictureRef sideName(Size size);  // behind its name, which is read over whatever the scene shows
// An entry of the bottom bar.
PictureRef entry(const std::string& icon);
// Under the buttons that stand in a circle around something in a scene.
PictureRef ring(float radius);

}  // namespace look::hud
