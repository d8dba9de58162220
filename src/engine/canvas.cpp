/*
 * Draws shapes, gradients, images and SVG outlines through a Cairo context. Most shapes first
 * build the context's current path and then call shape(), which fills it, strokes it and clears it
 * for the next one; moveTo() to finish() spread the same work over several calls. use() turns a
 * paint into Cairo's source and applies the canvas opacity, which is kept here beside Cairo's own
 * state and has to be saved and restored with it. Outline translates SVG path text into Cairo
 * calls, keeping the current point and the last control point itself.
 */
#include "engine/canvas.h"

#include <cairo/cairo.h>

#include <cmath>
#include <cstdlib>

#include "engine/pixels.h"

namespace engine {
namespace {

void stop(cairo_pattern_t* pattern, const Paint::Stop& stop) {
  const Color& c = stop.color;
  cairo_pattern_add_color_stop_rgba(pattern, stop.at, c.r / 255.0, c.g / 255.0, c.b / 255.0,
                                    c.a / 255.0);
}

// Reads the numbers and commands of an SVG outline and draws it as a Cairo path.
class Outline {
 public:
  // The text is only viewed, so it must outlive the call of trace().
  Outline(cairo_t* context, std::string_view text) : _cr(context), _text(text) {}

  // A command letter may be left out when it repeats, and after a move the repeats are lines: "M0
  // 0 10 0 10 10" moves once and then draws two lines.
  void trace() {
    while (skip(), _at < _text.size()) {
      if (std::isalpha(static_cast<unsigned char>(_text[_at])))
        _command = _text[_at++];
      else if (_command == 'M')
        _command = 'L';
      else if (_command == 'm')
        _command = 'l';
      // An unknown letter or a missing number ends the reading. The path built until then stays in
      // the context and is still painted.
      if (!step()) return;
    }
  }

 private:
  void skip() {
    while (_at < _text.size() &&
           (std::isspace(static_cast<unsigned char>(_text[_at])) || _text[_at] == ','))
      ++_at;
  }
  // Takes the longest run that can be one number, as SVG allows numbers to touch: "10-5" gives 10
  // and -5, and "1.5.5" gives 1.5 and .5.
  double number() {
    skip();
    std::size_t end = _at;
    bool point = false, exponent = false;
    if (end < _text.size() && (_text[end] == '-' || _text[end] == '+')) ++end;
    for (; end < _text.size(); ++end) {
      char c = _text[end];
      if (c == '.' && !point && !exponent)
        point = true;
      else if ((c == 'e' || c == 'E') && !exponent) {
        exponent = true;
        // A sign right after the exponent letter belongs to the number, as in "1e-3"; anywhere
        // else it begins the next one.
        if (end + 1 < _text.size() && (_text[end + 1] == '-' || _text[end + 1] == '+')) ++end;
      } else if (!std::isdigit(static_cast<unsigned char>(c)))
        break;
    }
    if (end == _at) {
      _broken = true;
      return 0;
    }
    // strtod needs a terminating zero, which a view into the text does not have, hence the copy.
    double value = std::strtod(std::string(_text.substr(_at, end - _at)).c_str(), nullptr);
    _at = end;
    return value;
  }
  // Takes exactly one character, because flags may be written without blanks: in "0110" the flags
  // are 0 and 1 and the next number is 10, where number() would swallow all four digits.
  bool flag() {
    skip();
    if (_at >= _text.size() || (_text[_at] != '0' && _text[_at] != '1')) {
      _broken = true;
      return false;
    }
    return _text[_at++] == '1';
  }

  // Numbers are read in statements of their own: arguments of one call have no order.
  bool step() {
    bool relative = std::islower(static_cast<unsigned char>(_command));
    // Small letters count from the current point. It is copied before the command moves it, so all
    // pairs of one curve are relative to the same start.
    double ox = relative ? _x : 0, oy = relative ? _y : 0;
    // S and T need to know which command came before, and the next line overwrites it.
    char last = _last;
    _last = static_cast<char>(std::toupper(static_cast<unsigned char>(_command)));
    switch (_last) {
      case 'M':
        _x = ox + number(), _y = oy + number();
        // Z returns to this point.
        _startX = _x, _startY = _y;
        cairo_move_to(_cr, _x, _y);
        break;
      case 'L': {
        double x = ox + number();
        line(x, oy + number());
        break;
      }
      case 'H':
        line(ox + number(), _y);
        break;
      case 'V':
        line(_x, oy + number());
        break;
      case 'C': {
        double x1 = ox + number(), y1 = oy + number(), x2 = ox + number(), y2 = oy + number();
        double x = ox + number();
        curve(x1, y1, x2, y2, x, oy + number());
        break;
      }
      case 'S': {
        // The first control point mirrors the last one of the curve before: with the current point
        // at 10 and the control at 7, it is 13. After anything but C or S it is the current point
        // itself.
        double x1 = last == 'C' || last == 'S' ? 2 * _x - _cx : _x;
        double y1 = last == 'C' || last == 'S' ? 2 * _y - _cy : _y;
        double x2 = ox + number(), y2 = oy + number(), x = ox + number();
        curve(x1, y1, x2, y2, x, oy + number());
        break;
      }
      case 'Q': {
        double qx = ox + number(), qy = oy + number(), x = ox + number();
        quad(qx, qy, x, oy + number());
        break;
      }
      case 'T': {
        // quad() stores the mirrored point as well, so a chain of T commands keeps mirroring from
        // one to the next.
        double qx = last == 'Q' || last == 'T' ? 2 * _x - _cx : _x;
        double qy = last == 'Q' || last == 'T' ? 2 * _y - _cy : _y;
        double x = ox + number();
        quad(qx, qy, x, oy + number());
        break;
      }
      case 'A': {
        double rx = number(), ry = number(), turn = number();
        bool large = flag(), sweep = flag();
        double x = ox + number();
        arc(rx, ry, turn, large, sweep, x, oy + number());
        break;
      }
      case 'Z':
        cairo_close_path(_cr);
        // A relative command after Z counts from the start of the closed outline.
        _x = _startX, _y = _startY;
        break;
      default:
        return false;
    }
    return !_broken;
  }

  void line(double x, double y) { cairo_line_to(_cr, _x = x, _y = y); }
  void curve(double x1, double y1, double x2, double y2, double x, double y) {
    cairo_curve_to(_cr, x1, y1, x2, y2, x, y);
    _cx = x2, _cy = y2, _x = x, _y = y;
  }
  void quad(double qx, double qy, double x, double y) {
    // Cairo knows only cubic curves. Moving both controls two thirds of the way to the quadratic
    // one gives the same curve: from 0 to 60 with the control at 30, they are 20 and 40.
    cairo_curve_to(_cr, _x + 2 * (qx - _x) / 3, _y + 2 * (qy - _y) / 3, x + 2 * (qx - x) / 3,
                   y + 2 * (qy - y) / 3, x, y);
    _cx = qx, _cy = qy, _x = x, _y = y;
  }
  // From end points to a center, as the SVG standard's implementation notes derive it.
  void arc(double rx, double ry, double degrees, bool large, bool sweep, double x, double y) {
    rx = std::abs(rx), ry = std::abs(ry);
    // A radius of 0 means a straight line in SVG. Equal end points would make `below` 0, and k
    // could not be computed.
    if (rx == 0 || ry == 0 || (x == _x && y == _y)) return line(x, y);
    double phi = degrees * M_PI / 180, c = std::cos(phi), s = std::sin(phi);
    double dx = (_x - x) / 2, dy = (_y - y) / 2;
    // Half the way between the end points, turned into the axes of the ellipse.
    double px = c * dx + s * dy, py = -s * dx + c * dy;
    double grow = px * px / (rx * rx) + py * py / (ry * ry);
    // Radii too small to reach both ends grow until they just do: for ends 20 apart and radii of
    // 5, `grow` is 4 and the radii become 10.
    if (grow > 1) rx *= std::sqrt(grow), ry *= std::sqrt(grow);
    double below = rx * rx * py * py + ry * ry * px * px;
    // After such growth the difference should be 0, but rounding can take it below, where the root
    // would be NaN.
    double k = std::sqrt(std::max(0.0, (rx * rx * ry * ry - below) / below));
    // Two ellipses pass through both ends; the sign picks the centre that matches the flags.
    if (large == sweep) k = -k;
    double qx = k * rx * py / ry, qy = -k * ry * px / rx;
    // Angles on the unit circle, before scaling. They need no ordering: cairo_arc adds full turns
    // to the end until it lies past the start, and cairo_arc_negative subtracts them.
    double from = std::atan2((py - qy) / ry, (px - qx) / rx);
    double to = std::atan2((-py - qy) / ry, (-px - qx) / rx);
    cairo_save(_cr);
    cairo_translate(_cr, c * qx - s * qy + (_x + x) / 2, s * qx + c * qy + (_y + y) / 2);
    cairo_rotate(_cr, phi);
    cairo_scale(_cr, rx, ry);
    if (sweep)
      cairo_arc(_cr, 0, 0, 1, from, to);
    else
      cairo_arc_negative(_cr, 0, 0, 1, from, to);
    // Restores the matrix but not the path, so the arc stays, and a later stroke is not stretched
    // with the ellipse.
    cairo_restore(_cr);
    _x = x, _y = y;
  }

  cairo_t* _cr;
  std::string_view _text;
  std::size_t _at = 0;
  char _command = 'M', _last = 0;
  bool _broken = false;
  double _x = 0, _y = 0, _startX = 0, _startY = 0, _cx = 0, _cy = 0;
};

}  // namespace

Paint vertical(float y0, float y1, std::span<const Color> colors) {
  std::vector<Paint::Stop> stops;
  for (std::size_t i = 0; i < colors.size(); ++i)
    stops.push_back({colors.size() > 1 ? double(i) / double(colors.size() - 1) : 0, colors[i]});
  return linear({0, y0}, {0, y1}, std::move(stops));
}

Paint vertical(float y0, float y1, std::initializer_list<Color> colors) {
  return vertical(y0, y1, std::span(colors.begin(), colors.size()));
}

Paint linear(Point from, Point to, std::vector<Paint::Stop> stops) {
  Paint paint;
  paint.kind = Paint::Kind::Linear;
  paint.x0 = from.x, paint.y0 = from.y, paint.x1 = to.x, paint.y1 = to.y;
  paint.stops = std::move(stops);
  return paint;
}

Paint radial(Point centre, float radius, std::vector<Paint::Stop> stops) {
  Paint paint;
  paint.kind = Paint::Kind::Radial;
  paint.x0 = centre.x, paint.y0 = centre.y, paint.radius = radius;
  paint.stops = std::move(stops);
  return paint;
}

Canvas::Canvas(_cairo* context, Size size) : _context(context), _size(size) {}

void Canvas::use(const Paint& paint) {
  if (paint.kind == Paint::Kind::Plain) {
    const Color& c = paint.color;
    cairo_set_source_rgba(_context, c.r / 255.0, c.g / 255.0, c.b / 255.0, c.a / 255.0 * _opacity);
    return;
  }
  cairo_pattern_t* pattern =
      paint.kind == Paint::Kind::Linear
          ? cairo_pattern_create_linear(paint.x0, paint.y0, paint.x1, paint.y1)
          : cairo_pattern_create_radial(paint.x0, paint.y0, 0, paint.x0, paint.y0, paint.radius);
  // A copy of each stop, so the caller's paint keeps its alpha. Adding 0.5 rounds: 255 at opacity
  // 0.5 becomes 128.
  for (Paint::Stop each : paint.stops) {
    each.color.a = std::uint8_t(each.color.a * _opacity + 0.5);
    stop(pattern, each);
  }
  cairo_set_source(_context, pattern);
  // The context holds its own reference to the pattern, so ours can go.
  cairo_pattern_destroy(pattern);
}

void Canvas::shape(const Paint& fill, const Stroke& edge) {
  if (!fill.none()) {
    use(fill);
    // The path is preserved for the edge, which is drawn second and so covers the rim of the fill.
    cairo_fill_preserve(_context);
  }
  if (!edge.paint.none()) {
    use(edge.paint);
    cairo_set_line_width(_context, edge.width);
    cairo_set_line_join(_context, edge.round ? CAIRO_LINE_JOIN_ROUND : CAIRO_LINE_JOIN_MITER);
    cairo_set_line_cap(_context, edge.round ? CAIRO_LINE_CAP_ROUND : CAIRO_LINE_CAP_BUTT);
    // An empty list of dashes turns dashing off, which also clears the pattern of an earlier
    // stroke.
    cairo_set_dash(_context, edge.dash.data(), int(edge.dash.size()), 0);
    cairo_stroke_preserve(_context);
  }
  // The next shape relies on an empty path: its first cairo_line_to then acts as a move instead of
  // joining it to this one.
  cairo_new_path(_context);
}

void Canvas::polygon(std::span<const Point> points, const Paint& fill, const Stroke& edge) {
  for (Point p : points) cairo_line_to(_context, p.x, p.y);
  cairo_close_path(_context);
  shape(fill, edge);
}
void Canvas::polygon(std::initializer_list<Point> points, const Paint& fill, const Stroke& edge) {
  polygon(std::span(points.begin(), points.size()), fill, edge);
}
void Canvas::line(std::span<const Point> points, const Stroke& stroke) {
  for (Point p : points) cairo_line_to(_context, p.x, p.y);
  shape({}, stroke);
}
void Canvas::line(std::initializer_list<Point> points, const Stroke& stroke) {
  line(std::span(points.begin(), points.size()), stroke);
}
void Canvas::rect(Rect area, const Paint& fill, const Stroke& edge) {
  cairo_rectangle(_context, area.x, area.y, area.width, area.height);
  shape(fill, edge);
}
void Canvas::roundRect(Rect a, float r, const Paint& fill, const Stroke& edge) {
  // More than half of the shorter side would make the corners overlap: a box of 40 by 20 with
  // radius 15 gets 10.
  r = std::min({r, a.width / 2, a.height / 2});
  // Without a new sub-path, cairo_arc would draw a line from the current point to the start of the
  // arc.
  cairo_new_sub_path(_context);
  // Four quarter circles, clockwise from the top right; Cairo adds the straight sides between
  // them.
  cairo_arc(_context, a.x + a.width - r, a.y + r, r, -M_PI / 2, 0);
  cairo_arc(_context, a.x + a.width - r, a.y + a.height - r, r, 0, M_PI / 2);
  cairo_arc(_context, a.x + r, a.y + a.height - r, r, M_PI / 2, M_PI);
  cairo_arc(_context, a.x + r, a.y + r, r, M_PI, 3 * M_PI / 2);
  cairo_close_path(_context);
  shape(fill, edge);
}
void Canvas::ellipse(Point centre, float rx, float ry, const Paint& fill, const Stroke& edge,
                     float rotation) {
  // Scaling by 0 gives a matrix without an inverse, which puts the Cairo context into an error
  // state that stops all later drawing.
  if (rx <= 0 || ry <= 0) return;
  cairo_save(_context);
  cairo_translate(_context, centre.x, centre.y);
  cairo_rotate(_context, rotation);
  cairo_scale(_context, rx, ry);
  cairo_new_sub_path(_context);
  cairo_arc(_context, 0, 0, 1, 0, 2 * M_PI);
  cairo_close_path(_context);
  // Back to the old matrix before stroking, so that the edge is equally wide all round.
  cairo_restore(_context);
  shape(fill, edge);
}
void Canvas::arc(Point centre, float radius, float from, float to, const Stroke& stroke) {
  cairo_new_sub_path(_context);
  cairo_arc(_context, centre.x, centre.y, radius, from, to);
  shape({}, stroke);
}
void Canvas::path(std::string_view outline, const Paint& fill, const Stroke& edge) {
  // Drops whatever moveTo() and its companions have begun, so only the outline is painted.
  cairo_new_path(_context);
  Outline(_context, outline).trace();
  shape(fill, edge);
}

void Canvas::moveTo(Point p) { cairo_move_to(_context, p.x, p.y); }
void Canvas::lineTo(Point p) { cairo_line_to(_context, p.x, p.y); }
void Canvas::curveTo(Point a, Point b, Point p) {
  cairo_curve_to(_context, a.x, a.y, b.x, b.y, p.x, p.y);
}
void Canvas::quadTo(Point c, Point p) {
  double x = p.x, y = p.y;
  // The first cubic control is computed from the current point, so it is read before the curve is
  // added.
  if (cairo_has_current_point(_context)) cairo_get_current_point(_context, &x, &y);
  cairo_curve_to(_context, x + 2 * (c.x - x) / 3, y + 2 * (c.y - y) / 3, p.x + 2 * (c.x - p.x) / 3,
                 p.y + 2 * (c.y - p.y) / 3, p.x, p.y);
}
void Canvas::close() { cairo_close_path(_context); }
void Canvas::finish(const Paint& fill, const Stroke& edge) { shape(fill, edge); }

void Canvas::image(const Pixels& pixels, Rect area) {
  auto* data = reinterpret_cast<const unsigned char*>(pixels.data.data());
  // The surface uses the caller's pixels without copying them and expects rows of width * 4 bytes
  // with no gaps.
  cairo_surface_t* surface =
      cairo_image_surface_create_for_data(const_cast<unsigned char*>(data), CAIRO_FORMAT_ARGB32,
                                          pixels.width, pixels.height, pixels.width * 4);
  cairo_save(_context);
  cairo_rectangle(_context, area.x, area.y, area.width, area.height);
  // The paint below would cover the whole canvas, so it is limited to the area. Padding repeats
  // the border pixels, which keeps the edges of a scaled image from fading into transparency.
  cairo_clip(_context);
  cairo_translate(_context, area.x, area.y);
  cairo_scale(_context, area.width / float(pixels.width), area.height / float(pixels.height));
  cairo_set_source_surface(_context, surface, 0, 0);
  cairo_pattern_set_extend(cairo_get_source(_context), CAIRO_EXTEND_PAD);
  cairo_paint_with_alpha(_context, _opacity);
  cairo_restore(_context);
  cairo_surface_destroy(surface);
}
double Canvas::density() const {
  // The device length of one unit along x: 2 on a canvas scaled by 2, and the same if it is also
  // rotated.
  double x = 1, y = 0;
  cairo_user_to_device_distance(_context, &x, &y);
  return std::hypot(x, y);
}
Point Canvas::sharp(Point p) const {
  double x = p.x, y = p.y;
  cairo_user_to_device(_context, &x, &y);
  // Rounds in device pixels, not in units: at a density of 2, 10.3 becomes 20.6, then 21, and
  // returns as 10.5.
  x = std::round(x), y = std::round(y);
  cairo_device_to_user(_context, &x, &y);
  return {float(x), float(y)};
}

void Canvas::save() {
  cairo_save(_context);
  // Cairo's saved state does not know the opacity, so it gets a stack of its own. Calls must be
  // paired: restore() takes the last entry without checking that there is one.
  _opacities.push_back(_opacity);
}
void Canvas::restore() {
  cairo_restore(_context);
  _opacity = _opacities.back();
  _opacities.pop_back();
}
void Canvas::translate(float x, float y) { cairo_translate(_context, x, y); }
void Canvas::scale(float x, float y) { cairo_scale(_context, x, y); }
void Canvas::clip(std::span<const Point> points) {
  for (Point p : points) cairo_line_to(_context, p.x, p.y);
  cairo_close_path(_context);
  // A clip can only narrow the one in force; restore() brings back the wider one. It also uses up
  // the path.
  cairo_clip(_context);
}
void Canvas::clip(std::initializer_list<Point> points) {
  clip(std::span(points.begin(), points.size()));
}
void Canvas::clip(Rect a) {
  cairo_rectangle(_context, a.x, a.y, a.width, a.height);
  cairo_clip(_context);
}
void Canvas::additive(bool on) {
  // Stays in force for all later drawing until it is switched off or restore() is called.
  cairo_set_operator(_context, on ? CAIRO_OPERATOR_ADD : CAIRO_OPERATOR_OVER);
}
// Multiplies, so nested parts fade together: 0.5 inside 0.5 gives 0.25. restore() brings back the
// value from before.
void Canvas::opacity(double value) { _opacity *= value; }

}  // namespace engine
