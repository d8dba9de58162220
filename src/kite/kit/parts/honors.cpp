/*
 * Builds the ornaments for titles, names and chat messages from config rows found by id. All of
 * them lay their content on the same stretching plate; titles and names put an emblem beside the
 * text, while a bubble pins its emblems to the corners. An id without a row gives no node for a
 * title, and a plain look for a name or a bubble.
 */
#include "kite/kit/parts/honors.h"

#include "engine/sprite.h"
#include "kite/config/bag/item.h"
#include "kite/config/commander/honors.h"
#include "kite/config/table.h"
#include "kite/kit/colors.h"
#include "kite/kit/text/lang.h"
#include "kite/rule/corps/title.h"
#include "look/icons.h"
#include "look/shapes.h"
#include "look/texts.h"
#include "look/widgets/panel.h"
#include "look/widgets/plate.h"

namespace kite {
namespace {

using namespace engine;

// The content on a painted plate that stretches with it.
NodeRef onPlate(Color face, Color edge, NodeRef content) {
  constexpr float cut = 7;
  constexpr Size size{40, 24};
  const auto paint = [=](Canvas& canvas) {
    look::plate(canvas, {0, 0, size.width, size.height}, cut, face, {edge, 1.6f});
  };
  // The name is made of the two colors, the only things in which one plate's painting differs from
  // another's; a new parameter that changes the painting has to join it. The borders of 10 are
  // wider than the cut of 7, so the corners keep their shape and only the middle stretches.
  auto picture = look::picture::part("honor/" + colorCode(face) + colorCode(edge), size, paint,
                                     {10, 10, 10, 10});
  return stack({grow(make<look::Plate>(picture, Size{})), std::move(content)});
}

NodeRef emblem(const std::string& icon, Color color, float size) {
  return make<Sprite>(look::icon(icon, size, {look::shades(color), 1, 1}));
}

// Corners count clockwise from the top left: 1 is top left, 2 top right, 3 bottom right and 4
// bottom left. The negative padding lets the ornament stick out over the edge.
NodeRef inCorner(NodeRef ornament, std::int32_t corner) {
  return grow(column({.padding = -7,
                      .along = corner <= 2 ? Align::Start : Align::End,
                      .across = corner == 2 || corner == 3 ? Align::End : Align::Start},
                     {std::move(ornament)}));
}

// Without text the name stays null and the padding shrinks from 8 to 3, which leaves a small plate
// around the emblem. At a height of 30 the emblem is 24 and the text 15.6, unless the smallest
// type size is larger.
NodeRef titlePlate(std::int32_t quality, const std::string& icon, const std::string& text,
                   float height) {
  const auto colors = look::qualityColors(quality);
  NodeRef name;
  if (!text.empty())
    name = make<Label>(
        text, look::outlinedText(std::max(look::type::smallest, height * 0.52f), colors.light));
  return onPlate(colors.dark, colors.mid,
                 row({.gap = 4, .padding = {name ? 8.f : 3.f, 0}, .height = height},
                     {emblem(icon, colors.light, height - 6), name}));
}

}  // namespace

NodeRef titleIcon(std::int32_t titleId, TitleSize size, float height) {
  const auto* title = config<ChengHaoCfg>().find(titleId);
  if (!title) return nullptr;
  return titlePlate(title->pinzhi, title->icon, size == TitleSize::Full ? getLang(title->name) : "",
                    height);
}

NodeRef corpsTitleIcon(std::int32_t pendant, const std::string& title, float height) {
  // The pendant is tested before the lookup, so one that is no corps title gives nothing even if
  // the table has a row for it.
  const auto* frame = isCorpsTitle(pendant) ? config<DaoJbiaoCfg>().find(pendant) : nullptr;
  return frame ? titlePlate(frame->color, "ribbon", title, height) : nullptr;
}

NodeRef framedName(const std::string& name, std::int32_t frameId, TextStyle style, float widest) {
  constexpr float gap = 5, side = 8;
  const auto* frame = config<MingZiKuangCfg>().find(frameId);
  // Quality 0 marks a plain frame and is treated like an unknown id.
  if (!frame || frame->pinzhi == 0) return make<Label>(name, look::fitted(name, style, widest));
  const auto colors = look::qualityColors(frame->pinzhi);
  style.color = colors.light;
  // Room for the name once emblem, gap and both sides are taken off: with a widest of 300 and a
  // size of 20 that is 300 - 20 - 5 - 16 = 259. If the name would then have to go below 15, three
  // quarters of its size, the plate is dropped.
  const auto within = look::fitted(name, style, widest - style.size - gap - 2 * side);
  // A narrow column shows the frame's color only.
  if (within.size < 0.75f * style.size) return make<Label>(name, look::fitted(name, style, widest));
  return onPlate(colors.deep, colors.mid,
                 row({.gap = gap, .padding = {side, 2}},
                     {emblem(frame->icon, colors.mid, within.size), make<Label>(name, within)}));
}

Color nameFrameColor(std::int32_t frameId) {
  const auto* frame = config<MingZiKuangCfg>().find(frameId);
  return frame && frame->pinzhi != 0 ? getQualityColor3b(frame->pinzhi) : COLOR_1;
}

NodeRef chatBubble(std::int32_t bubbleId, NodeRef content) {
  // Stands in for the row of an unknown id. It must live as long as `bubble`, which may refer to
  // it.
  const liaotianqipaoCfg plain;
  const auto* known = config<liaotianqipaoCfg>().find(bubbleId);
  const auto& bubble = known ? *known : plain;
  // Despite its name, path2 holds a color, as path1 does. Where one can't be parsed, a palette
  // color takes its place.
  const Color edge = parseColor3b(bubble.path2).value_or(look::palette::steel5);
  auto all = stack({onPlate(parseColor3b(bubble.path1).value_or(look::palette::navy8), edge,
                            column({.padding = {16, 9}}, {std::move(content)}))});
  // Icons and corners are parallel lists, and the shorter one ends the loop: three icons with two
  // corners show two.
  for (std::size_t at = 0; at < bubble.zhuangshiPath.size() && at < bubble.zhuangshiPos.size();
       ++at)
    all->add(inCorner(emblem(bubble.zhuangshiPath[at], edge, 24), bubble.zhuangshiPos[at]));
  return all;
}

Color bubbleTextColor(std::int32_t bubbleId) {
  const auto* bubble = config<liaotianqipaoCfg>().find(bubbleId);
  return parseColor3b(bubble ? bubble->liaotianColor : "").value_or(COLOR_1);
}

}  // namespace kite
