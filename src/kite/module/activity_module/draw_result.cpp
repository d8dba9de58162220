/*
 * Turns the server's answer to a draw into what the player sees. The way leads from presentDraw
 * through resultOf, which builds a DrawResult and lets the activity's view change it, to the
 * pop-up, the strip or the short gain display, and last to the window of a special prize. The
 * pop-up and the strip build their items with the same cells and the same lit ground. The lists of
 * a pool and of past draws are separate and meet in listPopup.
 */
#include "kite/module/activity_module/draw_result.h"

#include "kite/event/service/helper.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/pieces.h"

namespace kite::activity {
namespace {

using namespace engine;

// Opening, closing and asking whether a pop-up is open all go by these names, so each pop-up must
// use one constant throughout. The first also begins the alert keys that againOffers builds.
constexpr auto resultName = "ActivityDrawGiftAlert", stripName = "MilitaryGiftAlert",
               poolName = "PartsExAlert", recordsName = "NewTalentAlert";

// An item with its name, which appears after a delay.
NodeRef prizeCell(ItemCount item, const std::vector<std::int64_t>& highlights, float side,
                  double delay) {
  auto cell = stack({rewards({item}, {.side = side, .names = true})});
  if (std::ranges::count(highlights, item.id) > 0) {
    auto light = look::festive::lit({side, side}, side * 0.13f);
    // The light swings between opacity 110 and 255, half a second each way, for as long as the
    // cell lives.
    light->run(forever(sequence({fadeTo(0.5, 110), fadeTo(0.5, 255)})));
    cell->add(grow(column({.along = Align::Start}, {light})));
  }
  // The cell stays at scale zero until its delay is over, then grows past its size to 1.15 and
  // settles at 1, which takes 0.23 seconds in all.
  cell->setScale(0);
  cell->run(sequence({wait(delay), eased(scaleTo(0.15, 1.15f), Ease::Out), scaleTo(0.08, 1)}));
  return cell;
}

// Up to two items stand in one line, three to six in two, more in lines of four.
NodeRef prizeGrid(const DrawResult& result) {
  const auto count = result.items.size();
  // Four items give two lines of two, six give two of three and twelve give three of four. From
  // thirteen on a line holds five, and the cells shrink from 104 to 88 to fit.
  const std::size_t columns = count <= 4 ? 2 : count <= 6 ? 3 : count <= 12 ? 4 : 5;
  const float side = count == 1 ? 140 : count <= 12 ? 104 : 88;
  Nodes lines;
  for (std::size_t i = 0; i < count; ++i) {
    if (i % columns == 0) lines.push_back(row({.gap = 20, .across = Align::Start}, {}));
    // The items appear one after another: the first after 0.2 seconds, the tenth after 0.2 + 9 *
    // 0.07 = 0.83.
    lines.back()->add(prizeCell(result.items[i], result.highlights, side, 0.2 + 0.07 * double(i)));
  }
  return column({.gap = 14, .padding = {0, 24}}, std::move(lines));
}

NodeRef onLight(NodeRef content, float height) {
  const auto rim = []() -> NodeRef {
    return make<Sprite>(look::picture::brassLine())->setSize({640, 4});
  };
  auto light = make<Sprite>(look::festive::stageGround({"royal"}, {640, height}));
  return column({rim(), stack({.width = 640}, {grow(light), std::move(content)}), rim()});
}

// Offers to repeat the draw just made. A single draw takes the first offer and any other number
// the second; if the activity has too few offers the list stays empty, and the index below is
// never out of range.
DrawOffers againOffers(const ActLotteryRsp& answer) {
  auto offers = drawOffersOf(answer.id, answer.type);
  const bool isOne = answer.num == 1;
  if (offers.size() < (isOne ? 1u : 2u)) return {};
  DrawOffer offer = offers[isOne ? 0 : 1];
  if (offer.label == "activity_1016" || offer.label == "activity_1033")
    offer.label = "activity_1021";
  if (offer.label == "activity_1015" || offer.label == "activity_1034")
    offer.label = "activity_1037";
  // An offer without an alert stays without one. Otherwise it gets a key of this pop-up's own: ten
  // draws in activity 7 give "ActivityDrawGiftAlert:onClickTen7".
  if (!offer.alert.empty()) {
    offer.alert = std::string(resultName) + (isOne ? ":onClickOnece" : ":onClickTen") +
                  std::to_string(answer.id);
  }
  return {offer};
}

// An activity without a draw row still gets its items, but no glow, no points line and no button
// to draw again.
DrawResult resultOf(const ActivityState& state, const ActLotteryRsp& answer) {
  DrawResult result{.items = itemsOf(answer.itemList)};
  if (const auto* draw = state.activity().draw()) {
    result.highlights = highlightsOf(state, *draw);
    if (answer.wuZi > 0 && (draw->pointsEach > 0 || draw->prizesHavePoints))
      result.line = getLang("activity_1013", amountText(answer.wuZi));
    // The answer is copied because the function runs later, when the caller's answer may be gone.
    // Offers are worked out at each call, not stored here.
    if (draw->offersAgain) result.again = [answer] { return againOffers(answer); };
  }
  result.closed = [] { the<ActivityManager>().checkNewOfficer(); };
  // The view's own change comes last, so it can replace anything set above, including the items
  // and what happens on closing.
  if (const auto& change = viewOf(answer.id).result) change(state, answer, result);
  return result;
}

// Opens at most one window. A prize named by the result wins; otherwise the order of the common
// list decides, not the order of the items: with 5 before 9 in that list, winning 9 and 5
// celebrates 5.
void celebrateSpecialPrize(const ActivityState& state, const std::vector<ItemCount>& items,
                           const std::optional<ItemCount>& named) {
  if (named) return open(SpecialItemMod{named->id, named->count, state.id()});
  for (auto special : state.common().daojutan) {
    const auto won = std::ranges::find(items, special, &ItemCount::id);
    if (won != items.end()) return open(SpecialItemMod{special, won->count, state.id()});
  }
}

// The closing function keeps the bare pointer to the name, so the name must outlive the pop-up, as
// the constants above do.
void listPopup(const engine::Owner& owner, const char* name, const char* title, Nodes rows) {
  if (rows.empty()) rows.push_back(note(getLang("common_none")));
  popup(
      owner, name,
      look::dialog({.title = getLang(title), .width = 560, .closed = [name] { closePopup(name); }},
                   scrollBeyond(620, section(std::move(rows)))));
}

}  // namespace

void showDrawResult(const engine::Owner& owner, DrawResult result) {
  // Listeners hear of the closing only once the pop-up is gone, and the result's own function runs
  // after them.
  const auto close = [closed = result.closed] {
    const auto then = closed;  // this function ends with the pop-up
    closePopup(resultName);
    dispatchEvent(EventName::CLOSE_ACT_DRAW_ALERT{});
    if (then) then();
  };
  auto buttons = row(
      {.gap = 16, .across = Align::End},
      {row({.padding = {0, 6}},
           {look::button(
                getLang("common_10040"), close,
                {.kind = look::ButtonKind::Blue, .height = look::measure::hugeButton, .width = 220})
                ->setName("closeResult")})});
  if (result.again) {
    auto again = make<DrawBar>(result.again);
    // The counters come just after the result, and a second tap must not follow the first at once.
    again->setGray(true);
    again->run(sequence({wait(0.6), call([&bar = *again] {
                           bar.setGray(false);
                           bar.refresh();
                         })}));
    buttons->add(again);
  }
  popup(owner, resultName,
        column({.gap = 14},
               {make<Label>(getLang(result.title), look::headlineText(46)),
                result.line.empty() ? nullptr : richText(result.line, look::bodyText(22, COLOR_5)),
                onLight(scrollBeyond(640, prizeGrid(result)), 480), buttons}),
        Close::ByButton);
  ActivityManager::toFlyResourceEffect();
}

void closeDrawResult() { closePopup(resultName); }
bool isDrawResultOpen() { return the<Popups>().isOpen(resultName); }

void showItemStrip(const engine::Owner& owner, const std::vector<ItemCount>& items,
                   const std::vector<std::int64_t>& highlights) {
  // Without items no strip opens, but the resource effect still has to run, as it does at every
  // end of a draw.
  if (items.empty()) return ActivityManager::toFlyResourceEffect();
  constexpr double apart = 0.1, stays = 2.5;
  constexpr std::size_t inLine = 5;
  auto lines = column({.gap = 12, .padding = {0, 16}},
                      {make<Label>(getLang("team_1192"), look::headlineText(30))});
  for (std::size_t i = 0; i < items.size(); ++i) {
    if (i % inLine == 0) lines->add(row({.gap = 16, .across = Align::Start}, {}));
    lines->children().back()->add(prizeCell(items[i], highlights, 96, apart * double(i)));
  }
  auto strip = onLight(lines, 240);
  const auto close = [] { closePopup(stripName); };
  // The time grows with the items, so the last one can be seen too: ten items close after 10 * 0.1
  // + 2.5 = 3.5 seconds. A tap closes the strip sooner.
  strip->run(sequence({wait(apart * double(items.size()) + stays), call(close)}));
  onTap(*strip, close, {.look = TapStyle::Look::None});
  popup(owner, stripName, strip);
  ActivityManager::toFlyResourceEffect();
}

void presentDraw(const engine::Owner& owner, const ActLotteryRsp& answer, Ending ending) {
  const auto state = the<ActivityManager>().stateOf(answer.id);
  auto result = resultOf(state, answer);
  // Both are copied because the pop-up takes the result over by move, while the celebration below
  // still needs them.
  const auto special = result.special;
  const auto items = result.items;
  if (items.empty()) ending = Ending::None;  // such as a new board of cards
  if (ending == Ending::Alert) {
    showDrawResult(owner, std::move(result));
  } else if (ending == Ending::Strip) {
    showItemStrip(owner, result.items, result.highlights);
  } else {
    if (ending == Ending::Blink) showGain(result.items);
    ActivityManager::toFlyResourceEffect();
  }
  celebrateSpecialPrize(state, items, special);
}

// Goes through resultOf instead of reading the answer's list, so that the view's change to the
// items counts here too.
std::vector<ItemCount> wonIn(const ActLotteryRsp& answer) {
  return resultOf(the<ActivityManager>().stateOf(answer.id), answer).items;
}

void showPool(const engine::Owner& owner, const std::vector<Prize>& prizes,
              const std::function<std::string(const Prize&)>& line) {
  Nodes rows;
  for (const Prize& prize : prizes) {
    InfoRow row = itemRow(prize.item);
    if (line) row.text = line(prize);
    rows.push_back(infoRow(std::move(row)));
  }
  listPopup(owner, poolName, "activity_1081", std::move(rows));
}

void showDrawRecords(const engine::Owner& owner, std::int32_t actId) {
  const auto line = [](std::string time, std::string prize, Color color) {
    return look::pill({make<Label>(std::move(time), look::bodyText(17, color)), space(),
                       make<Label>(std::move(prize), look::bodyText(17, color))},
                      44);
  };
  Nodes rows{line(getLang("team_1146"), getLang("team_1147"), COLOR_5)};
  for (const auto& [time, itemId, count] : the<ActivityManager>().getActDrawNotice(actId)) {
    rows.push_back(line(timeFormat(getLang("activity_1568"), double(time)),
                        getLang("activity_1139", itemThing(itemId).name, count), COLOR_1));
  }
  // Only the heading is there, so it is dropped and listPopup puts its note for an empty list
  // instead.
  if (rows.size() == 1) rows.clear();
  listPopup(owner, recordsName, "activity_1143", std::move(rows));
}

}  // namespace kite::activity
