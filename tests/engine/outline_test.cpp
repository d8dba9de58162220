/*
 * Draws outlines written as SVG path data and compares the pixels with those of a plain rectangle
 * or circle. Both go through the same helper, which paints on a small cairo surface that stores
 * coverage alone.
 */
#include <cairo/cairo.h>
#include <gtest/gtest.h>

#include "engine/canvas.h"

namespace {

std::vector<unsigned char> pixels(const std::function<void(engine::Canvas&)>& paint) {
  cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, 64, 64);
  cairo_t* context = cairo_create(surface);
  engine::Canvas canvas(context, {64, 64});
  paint(canvas);
  cairo_surface_flush(surface);
  const unsigned char* data = cairo_image_surface_get_data(surface);
  // Copies the bytes while the surface still owns them, with whole rows of the stride and any
  // padding in them.
  std::vector<unsigned char> result(data, data + 64 * cairo_image_surface_get_stride(surface));
  cairo_destroy(context);
  cairo_surface_destroy(surface);
  return result;
}

TEST(Outline, EveryCommandLeadsWhereItsNumbersSay) {
  const engine::Color black{0, 0, 0, 255};
  // Each outline below must give exactly these bytes, also with its numbers run together: "q.5.0
  // 4e1-0" reads as 0.5, 0, 40 and -0, and the arc flags "00" as two zeros. An arc with a radius
  // of zero is a straight line.
  const auto expected = pixels([&](auto& canvas) { canvas.rect({10, 20, 40, 8}, black); });
  // The same rectangle each time; curves have their control points on its edges.
  for (const char* outline : {
           "M10 20L50 20L50 28L10 28z",
           "m10,20l40,0l0,8l-40,0z",
           "M10 20 50 20 50 28 10 28Z",
           "M10 20H50V28H10Z",
           "m10 20h40v8h-40z",
           "M10 20C20 20 50 20 50 20S50 28 50 28L10 28z",
           "m10 20c5 0 40 0 40 0s0 8 0 8l-40 0z",
           "M10 20Q20 20 50 20L50 28T10 28z",
           "m10 20q.5.0 4e1-0l0 8t-40 0z",
           "M10 20A0 5 0 0 1 50 20a0 0 0 00 0 8L10 28z",
       })
    EXPECT_EQ(pixels([&](auto& canvas) { canvas.path(outline, black); }), expected) << outline;

  const auto circle = pixels([&](auto& canvas) { canvas.circle({30, 24}, 10, black); });
  const auto arcs = pixels(
      [&](auto& canvas) { canvas.path("M20 24a10 10 0 1 1 20 0A10 10 0 11 20 24z", black); });
  int different = 0;
  // Arcs and the circle may be approximated differently, so a pixel at the rim may differ by up to
  // 8 of 255.
  for (std::size_t i = 0; i < circle.size(); ++i) different += std::abs(circle[i] - arcs[i]) > 8;
  EXPECT_EQ(different, 0);
}

}  // namespace
