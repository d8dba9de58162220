/*
 * Plays ten random steps per seed on the troop editor and compares the screen with a small model
 * after each. A step acts through touches or server messages, then look() reads the screen back
 * into a map. `shown` and `before` are the last two readings, while `chosen` is an upper limit
 * that still remembers units and officers that are away. An attack must send what `before` holds,
 * and at the end plentiful units must bring the chosen troop back.
 */
#include <random>

#include "kite/message/error.h"
#include "touchable.h"
#include "troop/editor.h"

namespace kite {
namespace {

// A player does anything with the troop of an attack, while units, an officer and a carrier leave
// and come back, and the capacity grows.
struct RandomTroop : Editor {
  using Troop = std::map<std::string, std::int64_t>;  // {"slot4 Ranger", 100}, {"officer2 Lv", 3}
  struct Step {
    std::string name;
    std::function<void()> act;
    std::function<void()> choose = [] {};  // if it has changed the troop
  };
  // Marks a slot in `chosen` as full, so that its amount may rise with the capacity; the last
  // check of the test trims it to fullPlace().
  static constexpr std::int64_t asManyAsFit = 1'000'000;
  Troop shown, before, loadout;
  Troop chosen;               // with all that may come back
  std::int64_t capacity = 0;  // without officers
  std::vector<Step> steps{
      {"auto-fill", [this] { touch("autoFill"); }, [this] { chooseShown(); }},
      {"pick best", [this] { touch("fillOfficers"); }, [this] { chooseOfficers(); }},
      {"loadout", [this] { press("commander_10214"), press("troop_1008"), chosen = loadout; }},
      {"losses", [this] { receive(WeaponInfoNotify{{{tank, 100}}}); }},
      {"repairs on their tab",
       [this] {
         // The new count arrives while another tab is open, so the troop has to catch up once the
         // player is back.
         press("codeWord_112"), receive(WeaponInfoNotify{{{tank, 300}}}), press("codeWord_110");
       }},
      {"capacity grows", [this] { lead(capacity + 10); }},
      {"officer leaves", [this] { receive(GeneralStatusNotify{reyes, 1}); }},
      {"officer returns", [this] { receive(GeneralStatusNotify{reyes, 0}); }},
      {"one carrier, reopened", [this] { receive(ShipDismantleRsp{2}), show(firstBattle); }},
      {"two carriers, reopened", [this] { launch(), show(firstBattle); }},
      {"attack", [this] { press("property_gongji"); }}};

  RandomTroop() {
    for (const std::string place : {"2", "5"}) {
      // The first two steps lend their model updates to the single places, so auto-fill and pick
      // best must stay at the head of the list, in this order.
      steps.push_back({"slot" + place, [=, this] { pick("slot" + place); }, steps[0].choose});
      steps.push_back({"officer" + place, [=, this] { pick("officer" + place); }, steps[1].choose});
    }
    for (const std::string kind : {"slot", "officer"})
      for (const auto& [one, other] : {std::pair{kind + "1", kind + "4"}, {kind + "4", kind + "2"}})
        steps.push_back({one + " to " + other, [=, this] {
                           drag({centreOf(one), centreOf(other)});
                           // `shown` is still the reading from before the drag. If nothing stood
                           // at the start, `chosen` stays as it is, even if it remembers an absent
                           // officer there.
                           if (holds(one)) swap(one, other);
                         }});
  }
  // Empties a place, or takes the first that its picker offers.
  void pick(const std::string& place) {
    touch(place);
    const auto isChoosing = [this] { return says("troop_1006") || says("commanderList_1067"); };
    // Whether the picker is open is asked again before each choice, because the press before may
    // have closed it.
    for (const auto* choice : {"unit_ranger", "ship_fight"})
      if (isChoosing() && says(choice)) press(choice);
    if (isChoosing()) back();
  }
  void lead(std::int64_t units) {
    set("daiBing", capacity = units);
    receive(PlayerAttrNotify{});
  }
  std::int64_t fullPlace(const Troop& troop) const {
    // Officers raise the limit of every slot: with 100 units led, one officer of level 1 and one
    // of level 3 give 100 + 20 + 25 = 145.
    auto full = capacity;
    for (const auto& [what, level] : troop)
      if (what.starts_with("officer")) full += level == 1 ? 20 : 25;
    return full;
  }
  void chooseFull(std::int64_t full) {
    for (auto& [what, amount] : chosen)
      if (what.starts_with("slot") && amount >= full) amount = asManyAsFit;
  }
  void chooseShown() {
    chosen = shown;
    chooseFull(fullPlace(shown));
  }
  void chooseOfficers() {
    std::erase_if(chosen, [](auto& part) { return part.first.starts_with("officer"); });
    // The smaller limit decides what is full. A slot of 100 that was full before an officer raised
    // the limit to 120 has to grow with it, and a slot above a lowered limit counts as full too.
    chooseFull(std::min(fullPlace(before), fullPlace(shown)));
    // insert() leaves existing keys alone, so slots keep their remembered amounts even if fewer
    // units are on show, while the new officers are added.
    chosen.insert(shown.begin(), shown.end());
  }
  bool holds(const std::string& place) const {
    return std::ranges::any_of(shown, [&](auto& part) { return part.first.starts_with(place); });
  }
  void swap(const std::string& one, const std::string& other) {
    // The map is emptied and rebuilt, since renaming keys in place could overwrite the other side.
    // "slot1 Ranger" becomes "slot4 Ranger"; if the other place is empty, this is a plain move.
    for (const auto& [what, amount] : std::exchange(chosen, {})) {
      const auto place = what.substr(0, what.find(' ')), rest = what.substr(place.size());
      chosen[(place == one ? other : place == other ? one : place) + rest] = amount;
    }
  }
  Troop look() {
    pass();
    Troop troop;
    for (const std::string place :
         {"carrier", "slot1", "slot2", "slot3", "slot4", "slot5", "slot6", "officer1", "officer2",
          "officer3", "officer4", "officer5", "officer6"}) {
      std::istringstream words(wordsOf(*stage.root().find(place)));
      // `former` is the word before: "Ranger 100/120" becomes Ranger = 100, as stoi stops at the
      // slash, and "Lv 3" becomes Lv = 3. A place that shows neither adds no key.
      for (std::string former, word; words >> word; former = word)
        if (former == "Lv" || word.find('/') != std::string::npos)
          troop[place + ' ' + former] = std::stoi(word);
    }
    return troop;
  }
};

TEST_F(RandomTroop, IsSentAsItIsShownAndHoldsWhatThePlayerHasChosen) {
  for (int seed = 1; seed <= given("SEEDS", 100); ++seed) {
    // The standard fixes the numbers of mt19937, so the seed named in a failure replays the same
    // choice of steps.
    std::mt19937 dice{unsigned(seed)};
    // One fixture serves all seeds, so what the last seed left has to be set again before the
    // first reading.
    own({{tank, 300}, {heavyTank, 100}});
    employ({{lindt}, {.id = reyes, .lv = 3}});
    launch();
    lead(100);
    troop() = {5, "", {{1, tank, 100}}, 0, 1, {{2, reyes}}};
    *the<LastAttack>().fullPlace = 0;
    receive(FormatWeaponRsp{troop()});
    show(firstBattle);
    server.sent.clear();
    chosen = loadout = shown = look();
    std::string story = "Seed " + std::to_string(seed);
    for (int count = 0; count < 10; ++count) {
      const auto& [name, act, choose] = steps[dice() % steps.size()];
      const auto growth = troop().growth;  // a fill changes it, even if it shows the same
      act();
      before = std::exchange(shown, look());
      story += '\n' + name + ": " + testing::PrintToString(shown);
      // The request is put into the same keys as a reading of the screen. It has to match
      // `before`, the troop on show when attack was pressed.
      for (const auto& fight : sent<FightReq>()) {
        Troop troop{{"carrier Lv", fight.shipIndex == 2 ? 10 : 1}};
        for (const auto& [loc, id, amount] : fight.fightUnit)
          troop["slot" + std::to_string(loc) + (id == tank ? " Ranger" : " Bulwark")] = amount;
        for (const auto& [loc, id] : fight.generalUnitList)
          troop["officer" + std::to_string(loc) + " Lv"] = id == lindt ? 1 : 3;
        ASSERT_EQ(troop, before) << story;
      }
      if (shown != before || troop().growth != growth) choose();
      // This is only an upper limit: after losses, or with an officer away, less may be on show
      // than was chosen.
      for (const auto& [what, amount] : shown)
        ASSERT_TRUE(chosen.contains(what) && amount <= chosen.at(what)) << what << ", " << story;
      receive(ErrCodeNotify{Code::Impossible});
      ASSERT_EQ(look(), shown) << "after a refusal. " << story;
    }
    // With units enough, all of it comes back.
    own({{tank, 3000}, {heavyTank, 3000}});
    receive(GeneralStatusNotify{reyes, 0});
    show(firstBattle);
    shown = look();
    // 3000 of each kind are enough: ten growths lead to at most 200 units, two officers add 45,
    // and six slots of 245 take 1470. A place that failed to come back reads as 0 through
    // operator[] and so fails the comparison.
    for (const auto& [what, amount] : chosen)
      if (!what.starts_with("carrier"))
        ASSERT_EQ(shown[what], std::min(amount, fullPlace(shown))) << what << ", " << story;
  }
}

}  // namespace
}  // namespace kite
