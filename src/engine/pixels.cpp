#include "engine/pixels.h"

#include <cairo/cairo.h>

#include "engine/canvas.h"

namespace engine {
namespace {

// Beyond this no display can hold a texture.
constexpr int mostPixels = 8192;
// More than this (64 MB) no phone spares for one picture: a long text of many lines gets coarser.
constexpr double largestArea = 1 << 24;

int pixelsFor(float points, double density) {
  return std::clamp(int(std::ceil(points * density - 0.01)), 1, mostPixels);
}

// A view: the pixels must live as long.
cairo_surface_t* surfaceOf(const Pixels& pixels) {
  auto* data = const_cast<std::uint32_t*>(pixels.data.data());
  return cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(data),
                                             CAIRO_FORMAT_ARGB32, pixels.width, pixels.height,
                                             pixels.width * 4);
}

}  // namespace

Pixels paintPixels(const Picture& picture, double density) {
  const double area = double(picture.size.width) * picture.size.height * density * density;
  if (area > largestArea) density *= std::sqrt(largestArea / area);
  Pixels pixels{
      pixelsFor(picture.size.width, density), pixelsFor(picture.size.height, density), {}};
  pixels.data.resize(std::size_t(pixels.width) * std::size_t(pixels.height));
  if (!picture.paint || picture.size.width <= 0 || picture.size.height <= 0) return pixels;

  cairo_surface_t* surface = surfaceOf(pixels);
  cairo_t* context = cairo_create(surface);
  cairo_scale(context, pixels.width / picture.size.width, pixels.height / picture.size.height);
  Canvas canvas(context, picture.size);
  picture.paint(canvas);
  cairo_destroy(context);
  cairo_surface_finish(surface);
  cairo_surface_destroy(surface);
  return pixels;
}

bool savePixels(const Pixels& pixels, const std::string& pngPath) {
  cairo_surface_t* surface = surfaceOf(pixels);
  cairo_status_t status = cairo_surface_write_to_png(surface, pngPath.c_str());
  cairo_surface_destroy(surface);
  return status == CAIRO_STATUS_SUCCESS;
}

}  // namespace engine
