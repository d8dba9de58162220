/*
 * Works out points on a plane from degrees: angleToRadian feeds both point functions, one stepping
 * a distance from a start, the other turning a point about a centre.
 */
#pragma once
#include <cmath>
#include <numbers>

#include "engine/geometry.h"

// Angles in degrees, from the x axis toward the y axis.
namespace kite {

inline double angleToRadian(double degrees) { return degrees * std::numbers::pi / 180; }

inline engine::Point getPointByDistanceAndAngle(engine::Point from, double distance,
                                                double degrees) {
  const double angle = angleToRadian(degrees);
  return from + engine::Point{float(std::cos(angle) * distance), float(std::sin(angle) * distance)};
}

// Turning (1, 0) by 90 degrees about the origin gives (0, 1), up to rounding.
inline engine::Point getRotationPoint(engine::Point point, engine::Point centre, double degrees) {
  const double sine = std::sin(angleToRadian(degrees)), cosine = std::cos(angleToRadian(degrees));
  const engine::Point away = point - centre;
  return centre + engine::Point{float(away.x * cosine - away.y * sine),
                                float(away.x * sine + away.y * cosine)};
}

}  // namespace kite
