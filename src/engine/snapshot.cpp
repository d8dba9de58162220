#include "engine/snapshot.h"

#include <cairo/cairo.h>

#include "engine/pixels.h"

namespace engine {

bool savePicture(const PictureRef& picture, double density, const std::string& pngPath) {
  Pixels pixels = paintPixels(*picture, density);
  cairo_surface_t* surface = cairo_image_surface_create_for_data(
      reinterpret_cast<unsigned char*>(pixels.data.data()), CAIRO_FORMAT_ARGB32, pixels.width,
      pixels.height, pixels.width * 4);
  bool written = cairo_surface_write_to_png(surface, pngPath.c_str()) == CAIRO_STATUS_SUCCESS;
  cairo_surface_destroy(surface);
  return written;
}

}  // namespace engine
