/*
 * Builds one scrolling window that shows the kit's widgets filled with made-up things. kitSheet()
 * first registers answers for names, icons and owned amounts, then puts together buttons, rewards,
 * costs, rows and inputs. The widgets name things by id alone and get the rest from those answers.
 * The buttons work, so questions, reward sheets, rules and tips can be opened from the window.
 */
#include "sheet.h"

#include "engine/scroll.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;

// What the managers of these things would answer.
void knowThings() {
  const auto tint = [](std::uint32_t rgb) { return Color::hex(rgb); };
  // The ids are those used by the rewards and costs below, so a new id there needs an entry here.
  const std::map<std::int32_t, Thing> items{
      {1, {"Gold", "Pays for nearly everything.", "gold-bar", 5, tint(0xFFD35A), 8420000}},
      {2, {"Iron", "Builds hulls and halls.", "i-beam", 3, tint(0xC3D2DF), 3150000}},
      {3, {"Oil", "Moves what is built.", "oil-drum", 3, tint(0xF08A4B), 2960000}},
      {4, {"Copper", "Wires every device.", "wire-coil", 4, tint(0xF0A277), 1080000}},
      {5, {"60-min Speed-up", "Shortens any running queue by one hour.", "stopwatch", 4, {}, 24}},
      {6, {"Supply Chest", "Holds one of four officer sets.", "locked-chest", 5, {}, 3, true}},
      {7, {"Warhead", "Removes 15% of a city's defence, once.", "nuclear-bomb", 6, {}, 1, true}},
      {8, {"Spare Parts", "Repair damaged units.", "wrench", 1, {}, 982}}};
  // Holds a copy of the map, as the answers are asked for long after this function has returned.
  // An unknown id gives an empty Thing, which counts as none owned.
  const auto find = [items](std::int32_t id) {
    const auto found = items.find(id);
    return found == items.end() ? Thing() : found->second;
  };
  // Both kinds share one table, so id 1 is gold as an item and as a resource.
  for (const auto kind : {NeedKind::Item, NeedKind::Resource}) {
    the<Things>().answer(kind, find);
    the<Things>().count(kind, [find](std::int32_t id) { return find(id).owned; });
  }
}

NodeRef buttons() {
  // These handlers run at a later tap, when buttons() has returned, so they capture nothing from
  // it.
  const auto question = [] {
    ask({.name = "sheet",
         .text = "Spend " + colored("320 gems", look::palette::cyan) + " to finish " +
                 colored("Shipyard Lv 12", COLOR_5) + " now?",
         .yes = [] { the<TipsWordManager>().showWord("Finished"); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  };
  const auto sheet = [] {
    rewardSheet("REWARDS",
                {{"First place", {{1, 500000}, {5, 10}, {6, 2}, {7, 1}}},
                 {"Everyone", {{2, 20000}, {3, 20000}, {8, 40}}}},
                [] { the<TipsWordManager>().showPowerUp(1284560, 1287800); });
  };
  const auto rules = [] {
    the<AlertManager>().showPureTextTipsAlert(
        {"rules", colored("Rules\n", COLOR_5) + "Each day you may fight ten times."});
  };
  return row(
      {.along = Align::Fill},
      {look::button("ASK", question, {.width = 140}),
       look::button("REWARDS", sheet, {.kind = look::ButtonKind::Green, .width = 140}),
       look::button("RULES", rules, {.kind = look::ButtonKind::Blue, .width = 140}),
       look::button(
           "TIP",
           [] { the<TipsWordManager>().showWord("Not enough " + colored("copper", COLOR_6)); },
           {.kind = look::ButtonKind::Blue, .width = 140})});
}

NodeRef lists() {
  // Starts at 7200 seconds, two hours, and the function turns the time left into the text. It's
  // made before the rows because its colour is set separately.
  auto expires =
      countdownLabel(Countdown{7200}, [](double left) { return "Expires in " + formatTime(left); });
  expires->setColor(look::palette::amber);
  // The three battle rows show a claim in each of its states: 10 of 10 is ready, 10 of 25 is unmet
  // and offers a way to go there, and 5 of 5 is done, with its rewards marked as got.
  return column({.gap = 8, .across = Align::Fill},
                {infoRow({.left = itemIcon({6, 3}),
                          .title = colored("Supply Chest", getQualityColor3b(5)),
                          .text = "Holds one of four officer sets.",
                          .under = expires,
                          .right = look::button("OPEN", {}, {.width = 116}),
                          .isNew = true}),
                 infoRow({.left = medal(1),
                          .title = "Win 10 sea battles " + progressText(10, 10),
                          .under = rewards({{1, 50000}, {5, 2}, {8, 20}}, {.side = 60}),
                          .right = claimButton(Claim::Ready, [] {})}),
                 infoRow({.left = medal(2),
                          .title = "Win 25 sea battles " + progressText(10, 25),
                          .under = rewards({{1, 90000}, {6, 1}}, {.side = 60}),
                          .right = claimButton(Claim::Unmet, {}, {.go = [] {}})}),
                 infoRow({.left = medal(3),
                          .title = "Win 5 sea battles " + progressText(5, 5),
                          .under = rewards({{1, 20000}, {5, 1}}, {.side = 60, .got = true}),
                          .right = claimButton(Claim::Done, {})}),
                 infoRow({.left = portrait(3, 4),
                          .title = "Falcon_07",
                          .text = "Corps " + colored("Deep Blue", look::palette::cyan, COLOR_7) +
                                  ", power 1.2M",
                          .right = medal(12)})});
}

NodeRef inputs() {
  // Static, so the string outlives this function, while the field made with it lives on in the
  // window.
  static std::string name = "Hawthorne";
  // The picker grows with weight 2, to get more of the spare width than the name field.
  return row({.gap = 14},
             {grow(amountPicker(1, 24, 9, {}), 2), grow(editField(name, {}, {.hint = "Name"}))});
}

}  // namespace

NodeRef kitSheet() {
  // Comes before any widget is made, so that the answers are there when the widgets look up their
  // ids.
  knowThings();
  // The close handler is empty, so closing does nothing and the sheet stays.
  auto window = make<look::FullWindow>("KIT", [] {});
  // The first two lines show a value and what it becomes; the last has no next value.
  auto attributes =
      column({.gap = 4, .across = Align::Fill},
             {attributeLine("Build speed", "+22%", "+25%"),
              attributeLine("Power", "38,400", "42,900"), attributeLine("Berths", "4")});
  // The costs include one that can't be paid: copper needs 1,350,000 and only 1,080,000 are owned,
  // while the other three are covered. That shows both looks of a cost in one strip.
  auto content =
      column({.gap = 14, .padding = {14, 20, 14, 14}, .along = Align::Start, .across = Align::Fill},
             {buttons(), look::sectionHead("Rewards"),
              rewards({{1, 120000}, {2, 96000}, {5, 24}, {6, 3}, {7, 1}},
                      {.side = 96, .gap = 0, .names = true}),
              look::sectionHead("Costs"),
              costStrip({{NeedKind::Resource, 1, 420000},
                         {NeedKind::Resource, 2, 1200000},
                         {NeedKind::Resource, 3, 860000},
                         {NeedKind::Resource, 4, 1350000}}),
              attributes, look::sectionHead("Rows"), lists(), inputs()});
  // The content is taller than the window, so its lower rows are reached by scrolling.
  window->setContent(make<Scroll>(content));
  return window;
}

}  // namespace kite
