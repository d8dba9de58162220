/*
 * Holds the pieces that the windows of several wars build their pages from: lines of a program,
 * clocks, battle rows and a shop. They are independent of each other and return finished nodes or
 * pages, so a window combines them as it likes. Only the shop reads a manager, from which it takes
 * the score and the purchases. The others draw just what they are given.
 */
#include "kite/module/war_module/war_parts.h"

#include <algorithm>

#include "kite/kit/colors.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/war/conquest_manager.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/data_window.h"
#include "look/festive/banner.h"

namespace kite {

using namespace engine;

BoxRef programLine(const std::string& name, std::int32_t stage, std::int32_t now) {
  // Stages are compared by number, so they must rise with time. With stage 3 running, stage 2 is
  // over, 3 is current and 4 is still to come. Icon, color and text all follow from these two
  // flags.
  const bool isNow = stage == now, isOver = stage < now;
  const auto color = isNow ? COLOR_5 : isOver ? look::palette::steel4 : COLOR_1;
  const char* state = isNow ? "armyWar_13" : isOver ? "common_10086" : "conquest_43";
  return row({.gap = 10, .height = 40}, {brassIcon(isOver  ? "check-mark"
                                                   : isNow ? "stopwatch"
                                                           : "hourglass",
                                                   22),
                                         grow(make<Label>(name, look::bodyText(19, color))),
                                         make<Label>(getLang(state), look::bodyText(17, color))});
}

NodeRef stageClock(const KfzStateNotify& notice) {
  // State 0 has no running stage, so the end time is then read as the beginning of the next one.
  const char* text = notice.state == 0 ? "warCenter_next" : "war_time_left";
  return look::festive::timeTag(countdownTo(
      double(notice.endTime), [text](double left) { return getLang(text, formatTime(left)); }));
}

NodeRef helpLine(const std::string& text, const char* helpKey) {
  return row({.gap = 10, .padding = {14, 6}},
             {grow(make<Label>(text, look::bodyText(18))), helpButton("War:onClickTips", helpKey)});
}

// Keeps clear of what the map's own screen draws at the left and at the top, and places the panel
// above the other nodes.
NodeRef overWarMap(NodeRef panel, std::vector<NodeRef> below) {
  constexpr float marches = 142, top = 110, announcements = 262;  // where they end
  // The panel gets a fixed height of 262 - 110 = 152, so the nodes in "below" start under the
  // announcements however low the panel is.
  auto above = column({.along = Align::Start, .height = announcements - top}, {std::move(panel)});
  auto rest = column({.gap = 6, .across = Align::Start}, std::move(below));
  return grow(
      column({.padding = {marches, top, 0, 0}, .along = Align::Start, .across = Align::Start},
             {above, rest}));
}

NodeRef battleLine(const Versus& sides, std::int64_t time, const std::string& remark,
                   std::vector<NodeRef> buttons) {
  Nodes below{make<Label>(timeFormat(getLang("conquest_104"), double(time)), look::quietText(16)),
              grow(make<Label>(remark, look::bodyText(16, COLOR_5)))};
  below.insert(below.end(), buttons.begin(), buttons.end());
  return column({.gap = 2, .across = Align::Fill},
                {versus(sides), row({.gap = 8, .padding = {6, 0}}, std::move(below))});
}

NodeRef battleButton(const char* key, std::function<void()> pressed, look::ButtonKind kind) {
  return look::button(getLang(key), std::move(pressed),
                      {.kind = kind, .height = 36, .width = 104, .textSize = 16});
}

// Returns a factory for the page. Both callbacks are moved into its lambdas, because they are
// called long after this function has returned.
std::function<std::unique_ptr<BasePage>()> warShopPage(std::function<std::vector<WarGoods>()> goods,
                                                       std::function<NodeRef()> above) {
  const auto points = [] { return ShopPoints{"laurels", the<ConquestManager>().getMyScore()}; };
  const auto offers = [goods = std::move(goods)] {
    // The goods are fetched anew for each listing and joined with the number bought. The same key
    // serves for that count and for the purchase, so it must be the one the store uses.
    std::vector<ShopOffer> listed;
    for (const auto& [key, item, price, limit] : goods())
      listed.push_back({item, price, the<ConquestManager>().getShopBuyCount(key), limit,
                        [key] { the<ConquestManager>().reqConquestStoreBuy(key); }});
    return listed;
  };
  return listPage(
      offers, [points](const ShopOffer& offer) { return shopOfferRow(offer, points()); }, "",
      {.gap = 8, .padding = 14},
      [above = std::move(above), points] {
        // "above" is called without a check, so a caller must pass a function even if it has
        // little to show.
        return column({.across = Align::Fill},
                      {above(), shopHeader(points(), "armyWar_59", "armyWar_shop_limit")});
      });
}

std::string troopName(std::int32_t number) {
  static constexpr const char* names[] = {
      "conquest_50", "conquest_51", "conquest_52", "conquest_53", "conquest_54",
      "conquest_55", "conquest_56", "conquest_57", "conquest_58", "conquest_59"};
  // Numbers beyond the ten names use the nearest one: -1 gives the first and 12 the last. Without
  // the clamp they would read outside the array.
  return getLang(names[std::clamp(number, 0, 9)]);
}

}  // namespace kite
