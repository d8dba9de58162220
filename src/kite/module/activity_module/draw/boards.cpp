/*
 * Gives two activities their views. The daily draw gets a row of counts, a rule that blocks draw
 * buttons and a panel for its first goal, all plain functions that read the state they are handed
 * and keep nothing. The exploration gets a radar as its stage, built once in the constructor,
 * where a tap on a site opens its prizes. The two ViewRow constants tie these functions to their
 * activities.
 */
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/draw/parts_exploration.h"
#include "kite/rule/activity/ids.h"
#include "look/widgets/bar.h"

// The daily draw and the parts exploration.
namespace kite::activity {
namespace {

using namespace engine;

// A number above its caption. The caption is fitted to a width of 150, so that a long translation
// does not push the neighbours aside.
NodeRef figure(const char* key, std::int64_t value) {
  const auto text = getLang(key);
  return grow(look::inset({.gap = 2, .padding = {6, 8}},
                          {make<Label>(amountText(value), look::titleText(22)),
                           make<Label>(text, look::fitted(text, look::quietText(15), 150))}));
}

// The first figure, param(4), is the same number that dailyOffers holds against the size of a
// draw, so the row and the buttons agree.
NodeRef dailyCounts(const Context& context) {
  const auto& state = context.state;
  auto rule = look::quietText(16, COLOR_1);
  rule.width = context.width - 40;
  rule.align = TextAlign::Centre;
  return column({.gap = 8, .across = Align::Fill},
                {row({.gap = 8}, {figure("activity_1054", state.param(4)),
                                  figure("activity_1050", state.param(3)),
                                  figure("activity_1049", state.param(2))}),
                 row({richText(getLang("activity_1131", state.cell("jinbi").number()), rule)})});
}

// Shows only the first goal, so the list must hold at least one. The bar and the text on it both
// come from its value and need.
NodeRef dailyReward(const Context& context, const Goals& goals) {
  const Goal goal = goalsOf(context.state, goals).at(0);
  return framed(
      {heroOn(recipeOf(context.state).palette, "chest", {context.width - 60, grownHeight(210)}),
       row({make<Label>(getLang("activity_1060"), look::titleText(26))}),
       look::bar({.kind = look::BarKind::Yellow, .height = 28}, double(goal.value),
                 double(goal.need), outOf(goal.value, goal.need)),
       look::sectionHead(getLang("activity_1061")),
       row({itemLine(goal.reward, context.width - 90, 104)}),
       frameText(context, getLang(goal.title, goal.need)),
       frameText(context, getLang("activity_1063"), 16), wideClaim(context, goal)});
}

// The daily draws have no price, so the buttons tell by their color whether enough draws are left.
void dailyOffers(const ActivityState& state, int, DrawOffers& offers) {
  // The first button draws once, any later one ten times; the min below keeps a third offer inside
  // the array. With 7 draws left the first offer stays as it is, and the second gets the reason
  // and loses its send.
  constexpr std::int64_t counts[] = {1, 10};
  for (std::size_t i = 0; i < offers.size(); ++i) {
    offers[i].freeNote.clear();
    // An offer that cannot be sent already keeps the reason it has. The free note is cleared
    // before this test, so it goes from all offers.
    if (state.param(4) >= counts[std::min<std::size_t>(i, 1)] || !offers[i].send) continue;
    offers[i].missing = "activity_draws_short";
    offers[i].send = {};
  }
}

const ViewRow dailyDraw(GameDef::YYHD_DAILY_DRAW_ID, {.parts = {{"counts", dailyCounts}},
                                                      .drawOffers = dailyOffers,
                                                      .goalList = dailyReward});

// Screen and beam are two pictures of the same size and centre, so that the beam can turn above a
// screen that stands still.
PictureRef radarPicture(float side, bool isBeam) {
  return painted(isBeam ? "radar/beam" : "radar", {side, side}, [=](Canvas& canvas) {
    const auto colors = look::festive::colorsOf("jade");
    const Point centre{side / 2, side / 2};
    const float radius = side / 2 - 6;
    if (isBeam) {
      // Sectors that begin together and reach further and further back add up to a fading beam.
      std::vector<Point> sector{centre, look::festive::polar(centre, radius - 6, 0)};
      // Each round adds one point 0.035 radians further back and fills the whole sector again. At
      // the front edge 24 layers lie over each other, at the tail, 0.84 radians behind, only the
      // last one.
      for (int i = 1; i <= 24; ++i) {
        sector.push_back(look::festive::polar(centre, radius - 6, -float(i) * 0.035f));
        canvas.polygon(sector, colors.light.fade(0.02));
      }
      // The bright edge lies at angle 0, where all sectors begin. Returning here keeps the rings
      // and spokes out of the beam's picture.
      return canvas.line({centre, look::festive::polar(centre, radius - 6, 0)}, {colors.light, 3});
    }
    canvas.circle(centre, radius,
                  radial(centre, radius, {{0, colors.dark}, {0.7, colors.deep}, {1, colors.deep}}),
                  {look::palette::brass4, 5});
    for (float share : {0.3f, 0.55f, 0.8f})
      canvas.circle(centre, radius * share, {}, {colors.mid.fade(0.5), 1.5f});
    // Twelve spokes, 30 degrees apart. They start at a tenth of the radius, which leaves the
    // centre open.
    for (int i = 0; i < 12; ++i) {
      const float angle = float(i) * look::festive::fullTurn / 12;
      canvas.line({look::festive::polar(centre, radius * 0.1f, angle),
                   look::festive::polar(centre, radius - 6, angle)},
                  {colors.mid.fade(0.25), 1.5f});
    }
  });
}

// The sites lie on a radar screen. A tap on one tells what can be found there.
class RadarStage final : public DrawStage {
 public:
  explicit RadarStage(const Context& context) : DrawStage(context) {
    const float side = std::min(context.width - 30, 570.f), icon = 84;
    const Point middle{side / 2, side / 2};
    auto radar = make<Node>(Size{side, side});
    radar->add(make<Sprite>(radarPicture(side, false))->setPosition(middle));
    auto beam = make<Sprite>(radarPicture(side, true));
    beam->setPosition(middle);
    // One full turn in five seconds, without end.
    beam->run(forever(rotateBy(5, 360)));
    radar->add(beam);
    const auto sites = sitesOf(state());
    // A third of the sites, rounded down, forms the inner ring: 2 of 8, and none of 2. Below, the
    // count of a ring is never zero, since it is only taken for a site that lies in it.
    const std::size_t inner = sites.size() / 3;
    for (std::size_t i = 0; i < sites.size(); ++i) {
      const bool isInner = i < inner;
      const auto count = float(isInner ? inner : sites.size() - inner);
      // The place on the ring as a share of a full turn. Of 9 sites the first inner one gets 0.5 /
      // 3, a sixth of a turn, and the first outer one 0.
      const float turn = (float(isInner ? i : i - inner) + (isInner ? 0.5f : 0)) / count;
      const float far = side * (isInner ? 0.18f : 0.38f);
      auto site = itemIcon({sites[i].item}, icon);
      site->setName("site" + std::to_string(i + 1));
      // The site is copied into the callback, because the list ends with the constructor.
      site->onIconClickCallBack([this, found = sites[i]] { showSite(found); });
      radar->add(
          site->setPosition(look::festive::polar(middle, far, turn * look::festive::fullTurn)), 1);
    }
    setContent(radar);
  }

 private:
  // The range belongs to the site and not to a prize, so each prize of the pool carries the same
  // line.
  void showSite(const Site& site) {
    showPool(context().owner, site.prizes,
             [site](const Prize&) { return getLang("activity_1082", site.fewest, site.most); });
  }
};

void tellPoints(const ActivityState&, const ActLotteryRsp& answer, DrawResult& result) {
  result.line = getLang("activity_1013", amountText(answer.wuZi));
}

const ViewRow exploration(partsExploration, {.stage = stageOf<RadarStage>, .result = tellPoints});

}  // namespace
}  // namespace kite::activity
