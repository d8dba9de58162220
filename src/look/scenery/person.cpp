/*
 * Paints the uniform and the head of a person in units of the head, with x = 0 in the middle, y
 * growing downward and the top of the cap at y = 0. The caller has to move and scale the canvas
 * first, as paintBust() in officer.cpp does, and paint the uniform before the head, because the
 * neck and chin overlap the collar. Both build up from back to front, so most of the order is
 * fixed by what covers what. Paired parts are written once for the right side and mirrored by a
 * side of -1 or 1. The light comes from the left.
 */
#include "look/scenery/person.h"

#include <array>

#include "look/scenery/props.h"

namespace look {

using palette::abyss;

void paintUniform(Canvas& canvas, const Person& who) {
  Color cloth = who.uniform;
  std::vector<Point> body = {{-0.2f, 0.88f}, {-0.68f, 1.1f}, {-0.9f, 1.26f}, {-1.0f, 1.5f},
                             {-1.03f, 2.2f}, {1.03f, 2.2f},  {1.0f, 1.5f},   {0.9f, 1.26f},
                             {0.68f, 1.1f},  {0.2f, 0.88f}};
  canvas.polygon(body, vertical(0.95f, 2.1f, {lighter(cloth, 0.22), cloth, darker(cloth, 0.55)}),
                 {abyss, 0.028f, true});
  // Shade over the right part of the chest. It lies under the shirt, the lapels and the badges, so
  // these keep their own colors.
  canvas.polygon({{0.3f, 0.98f}, {0.9f, 1.26f}, {1.03f, 2.2f}, {0.05f, 2.2f}}, rgb(0x030810, 0.25));
  for (float side : {-1.0f, 1.0f})  // sleeves
    canvas.line({{side * 0.74f, 2.2f}, {side * 0.7f, 1.72f}, {side * 0.76f, 1.55f}},
                {darker(cloth, 0.6), 0.02f});
  canvas.polygon({{-0.24f, 0.84f}, {0.24f, 0.84f}, {0.1f, 1.48f}, {0, 1.6f}, {-0.1f, 1.48f}},
                 vertical(0.98f, 1.5f, {rgb(0xFFFFFF), rgb(0xB4C4D2)}));
  canvas.polygon({{-0.06f, 1},
                  {0.06f, 1},
                  {0.045f, 1.08f},
                  {0.08f, 1.4f},
                  {0, 1.54f},
                  {-0.08f, 1.4f},
                  {-0.045f, 1.08f}},
                 linear({-0.08f, 0}, {0.08f, 0}, {{0, rgb(0x24364C)}, {1, rgb(0x0A1524)}}));
  for (float side : {-1.0f, 1.0f}) {
    // Mirrors a point: with side = -1 an x of 0.24 becomes -0.24. Shades that depend on the side
    // are not mirrored, which is why the left lapel is the lighter one.
    auto at = [&](float x, float y) { return Point{side * x, y}; };
    canvas.polygon(
        {at(0.24f, 0.85f), at(0.46f, 1.08f), at(0.34f, 1.22f), at(0.4f, 1.28f), at(0, 1.72f),
         at(0.13f, 1.28f)},
        vertical(0.98f, 1.68f, {lighter(cloth, side < 0 ? 0.36 : 0.24), darker(cloth, 0.2)}),
        {darker(cloth, 0.7), 0.012f});
    canvas.polygon(
        {at(0.5f, 1.02f), at(0.87f, 1.21f), at(0.94f, 1.36f), at(0.82f, 1.42f), at(0.5f, 1.19f)},
        vertical(0.98f, 1.4f, {palette::brass3, palette::brass4, palette::brass5}),
        {abyss, 0.014f});
    // Seven threads of fringe hang along the outer edge of the shoulder piece, each a little
    // further out and higher than the last: from (0.79, 1.43) to about (0.95, 1.35). Bright and
    // dark brass alternate.
    for (int i = 0; i < 7; ++i) {
      float x = 0.79f + i * 0.027f, y = 1.43f - i * 0.013f;
      canvas.line({at(x, y), at(x + 0.004f, y + 0.13f)},
                  {i % 2 ? palette::brass5 : palette::brass3, 0.025f});
    }
    canvas.polygon(star({side * 0.68f, 1.22f}, 0.07f), rgb(0x7C3A16));
  }
  for (int i = 0; i < 3; ++i)
    canvas.circle({0, 1.78f + i * 0.16f}, 0.03f, palette::brass3, {abyss, 0.01f});
  constexpr std::array ribbons{rgb(0xE23A36), rgb(0xF7DC92), rgb(0x3A93EA),
                               rgb(0x5BD67A), rgb(0xF2F6FA), rgb(0xA05FF0)};
  for (int i = 0; i < 6; ++i) {
    // Two rows of three. The steps of 0.135 and 0.085 are a little more than the size of a ribbon,
    // 0.125 by 0.07, which leaves a narrow gap. The row comes from a whole division: i = 4 gives
    // row 1, column 1.
    Rect ribbon{0.36f + (i % 3) * 0.135f, 1.6f + float(i / 3) * 0.085f, 0.125f, 0.07f};
    canvas.rect(ribbon, ribbons[i]);
    // The stripe takes its color from another ribbon of the same row: 0 and 2 trade colors, and so
    // do 3 and 5. Ribbons 1 and 4 get their own color and look plain.
    canvas.rect({ribbon.x + 0.045f, ribbon.y, 0.03f, 0.07f}, ribbons[(i * 5 + 2) % 6]);
  }
  canvas.polygon({{-0.57f, 1.58f}, {-0.43f, 1.58f}, {-0.46f, 1.72f}, {-0.54f, 1.72f}},
                 linear({-0.57f, 0}, {-0.43f, 0},
                        {{0, rgb(0x3A93EA)}, {0.5, rgb(0xF2F6FA)}, {1, rgb(0xE23A36)}}));
  canvas.polygon(star({-0.5f, 1.8f}, 0.1f),
                 vertical(1.7f, 1.9f, {palette::brass1, palette::brass4}), {rgb(0x4A3110), 0.01f});
}

void paintHead(Canvas& canvas, const Person& who) {
  const Skin& skin = who.skin;
  Color hair = who.hair;
  // One gradient over the full height of the hair, shared by the hair behind the head, the
  // temples, the strands and the full beard, so that pieces painted at different times match where
  // they meet.
  const Paint hairPaint = vertical(0.25f, 1.1f, {lighter(hair, 0.22), hair, darker(hair, 0.4)});
  // The hair behind the head has to come first; the neck and the face then cover its middle.
  if (who.woman)
    canvas.polygon(smooth({{-0.31f, 0.4f},
                           {-0.4f, 0.68f},
                           {-0.36f, 0.98f},
                           {-0.2f, 1.08f},
                           {0.2f, 1.08f},
                           {0.36f, 0.98f},
                           {0.4f, 0.68f},
                           {0.31f, 0.4f},
                           {0, 0.25f}}),
                   hairPaint, {abyss, 0.02f});
  canvas.polygon({{-0.15f, 0.75f}, {0.15f, 0.75f}, {0.18f, 1}, {0, 1.1f}, {-0.18f, 1}},
                 vertical(0.8f, 1.08f, {darker(skin.dark, 0.35), skin.dark}));
  // Only men get ears here; on a woman the strands painted later fall over that place.
  if (!who.woman)
    for (float side : {-1.0f, 1.0f})
      canvas.ellipse({side * 0.325f, 0.64f}, 0.05f, 0.09f, side < 0 ? skin.mid : skin.dark,
                     {darker(skin.dark, 0.4), 0.01f});
  // Half widths of the face at the chin and at the cheeks. A woman's are smaller, and the features
  // further down keep the same places for both, so a much narrower face would no longer hold them.
  float jaw = who.woman ? 0.17f : 0.215f, cheek = who.woman ? 0.275f : 0.305f;
  std::vector<Point> face = smooth({{-cheek, 0.42f},
                                    {-cheek, 0.68f},
                                    {-jaw, 0.89f},
                                    {-0.07f, 0.985f},
                                    {0.07f, 0.985f},
                                    {jaw, 0.89f},
                                    {cheek, 0.68f},
                                    {cheek, 0.42f},
                                    {0, 0.22f}});
  canvas.polygon(face, vertical(0.4f, 1, {skin.light, skin.mid, mix(skin.mid, skin.dark, 0.6)}),
                 {darker(skin.dark, 0.55), 0.014f});
  canvas.save();
  // The shade, the temples and the beard are drawn larger than the face and cut to it, so they end
  // exactly at its outline. The beard, for example, reaches down to 1.1 while the chin ends near
  // 0.985.
  canvas.clip(face);
  canvas.polygon({{0.05f, 0.2f}, {0.4f, 0.2f}, {0.4f, 1.1f}, {0, 1.1f}, {0.06f, 0.8f}},
                 rgb(0x46140A, 0.14));
  if (!who.woman) {  // temples, and the beard along the jaw
    for (float side : {-1.0f, 1.0f})
      canvas.polygon({{side * 0.34f, 0.3f},
                      {side * 0.25f, 0.3f},
                      {side * 0.265f, 0.56f},
                      {side * 0.34f, 0.66f}},
                     hairPaint);
    if (who.beard == Beard::Full || who.beard == Beard::Stubble)
      canvas.polygon(smooth({{-0.35f, 0.6f},
                             {-0.26f, 0.74f},
                             {-0.13f, 0.79f},
                             {0, 0.775f},
                             {0.13f, 0.79f},
                             {0.26f, 0.74f},
                             {0.35f, 0.6f},
                             {0.34f, 1.1f},
                             {-0.34f, 1.1f}}),
                     who.beard == Beard::Full ? hairPaint : Paint(hair.fade(0.28)));
  }
  canvas.restore();
  // These strands come after the restore, because they reach out to 0.34 and the cheek ends at
  // 0.275; the clip would cut them off.
  if (who.woman)
    for (float side : {-1.0f, 1.0f}) {
      auto at = [&](float x, float y) { return Point{side * x, y}; };
      canvas.polygon(smooth({at(0.33f, 0.38f), at(0.02f, 0.36f), at(0.19f, 0.46f),
                             at(0.265f, 0.62f), at(0.27f, 0.86f), at(0.34f, 0.8f)}),
                     hairPaint);
      canvas.line({at(0.3f, 0.5f), at(0.345f, 0.68f), at(0.325f, 0.9f)},
                  {lighter(hair, 0.4).fade(0.45), 0.014f, true});
    }

  // Nose and mouth
  canvas.line({{0.015f, 0.62f}, {0.045f, 0.735f}, {-0.02f, 0.75f}},
              {darker(skin.dark, 0.15).fade(0.7), 0.018f, true});
  if (who.woman) {
    canvas.polygon(smooth({{-0.075f, 0.845f},
                           {-0.025f, 0.828f},
                           {0, 0.836f},
                           {0.025f, 0.828f},
                           {0.075f, 0.845f},
                           {0, 0.878f}}),
                   rgb(0xB8433F));
  } else {
    // The mouth follows the beard, which starts above it at about 0.78 and would otherwise hide
    // it.
    canvas.line({{-0.075f, 0.85f}, {0, 0.856f}, {0.075f, 0.846f}},
                {darker(skin.dark, 0.5), 0.018f, true});
    // A full beard includes the moustache. It is a little darker than the hair, so it stands out
    // from the beard behind it.
    if (who.beard == Beard::Moustache || who.beard == Beard::Full)
      canvas.polygon(smooth({{0, 0.785f},
                             {0.06f, 0.77f},
                             {0.14f, 0.825f},
                             {0.185f, 0.8f},
                             {0.13f, 0.865f},
                             {0.05f, 0.84f},
                             {0, 0.83f},
                             {-0.05f, 0.84f},
                             {-0.13f, 0.865f},
                             {-0.185f, 0.8f},
                             {-0.14f, 0.825f},
                             {-0.06f, 0.77f}}),
                     darker(hair, 0.15));
  }

  for (float side : {-1.0f, 1.0f}) {
    auto at = [&](float x, float y) { return Point{side * x, y}; };
    // Glasses cover both eyes, a patch only the right one. The patch uses the shape of a lens, and
    // the left eye is then painted open as usual.
    if (who.eyes == Eyes::DarkGlasses || (who.eyes == Eyes::Patch && side > 0)) {
      canvas.polygon(smooth({at(0.03f, 0.575f), at(0.15f, 0.56f), at(0.265f, 0.575f),
                             at(0.25f, 0.67f), at(0.16f, 0.705f), at(0.06f, 0.675f)}),
                     vertical(0.56f, 0.7f, {rgb(0x3C4C5E), rgb(0x10161F)}),
                     {rgb(0x10161F), 0.012f});
      canvas.line({at(0.24f, 0.585f), at(0.32f, 0.57f)}, {rgb(0x10161F), 0.02f});
      if (who.eyes == Eyes::Patch)
        canvas.line({{0.25f, 0.58f}, {0.1f, 0.55f}, {-0.3f, 0.42f}}, {rgb(0x10161F), 0.018f});
      else
        canvas.line({{side * 0.14f - 0.05f, 0.6f}, {side * 0.14f + 0.01f, 0.585f}},
                    {rgb(0xCFE6F8, 0.7), 0.014f, true});
      // Skips the brow along with the eye, since the lens reaches up to about that height.
      continue;
    }
    canvas.polygon(
        smooth({at(0.06f, 0.635f), at(0.125f, 0.6f), at(0.19f, 0.628f), at(0.125f, 0.658f)}),
        rgb(0xFFFFFF));
    canvas.circle({side * 0.125f, 0.63f}, 0.028f, rgb(0x1B2A3A));
    // The offset of 0.009 is not mirrored either: both eyes catch the light on the same side.
    canvas.circle({side * 0.125f - 0.009f, 0.62f}, 0.009f, rgb(0xFFFFFF));
    // The upper lid. A woman's takes the color of the hair and is thicker, like lashes; a man's is
    // a thin, dark line of skin. With the brows below it is the other way around, and the man's
    // are thicker.
    canvas.line({at(0.05f, 0.63f), at(0.12f, 0.594f), at(0.2f, 0.622f)},
                {darker(who.woman ? hair : skin.dark, 0.5), who.woman ? 0.02f : 0.014f, true});
    canvas.line({at(0.045f, 0.57f), at(0.13f, 0.545f), at(0.21f, 0.57f)},
                {darker(hair, 0.3), who.woman ? 0.022f : 0.036f, true});
  }
  // The bridge is drawn once, after both lenses. It reaches from -0.04 to 0.04 and the lenses
  // begin at 0.03, so it joins them without a gap.
  if (who.eyes == Eyes::DarkGlasses)
    canvas.line({{-0.04f, 0.585f}, {0.04f, 0.585f}}, {rgb(0x10161F), 0.022f});
}

}  // namespace look
