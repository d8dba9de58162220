#include <random>

#include "kite/message/error.h"
#include "touchable.h"
#include "troop/editor.h"

namespace kite {
namespace {

// A player does anything with the troop of an attack, while units, an officer and a carrier leave
// and come back.
struct RandomTroop : Editor {
  using Troop = std::map<std::string, std::int64_t>;  // {"slot4 Ranger", 100}, {"officer2 Lv", 3}
  struct Step {
    std::string name;
    std::function<void()> act;
    std::function<void()> choose = [] {};  // if it has changed what is shown
  };
  Troop shown, loadout;
  Troop chosen;  // with all that may come back
  std::vector<Step> steps{
      {"auto-fill", [this] { touch("autoFill"); }, [this] { chosen = shown; }},
      {"pick best", [this] { touch("fillOfficers"); }, [this] { chooseOfficers(); }},
      {"loadout", [this] { press("commander_10214"), press("troop_1008"), chosen = loadout; }},
      {"losses", [this] { receive(WeaponInfoNotify{{{tank, 100}}}); }},
      {"repairs on their tab",
       [this] {
         press("codeWord_112"), receive(WeaponInfoNotify{{{tank, 300}}}), press("codeWord_110");
       }},
      {"officer leaves", [this] { receive(GeneralStatusNotify{reyes, 1}); }},
      {"officer returns", [this] { receive(GeneralStatusNotify{reyes, 0}); }},
      {"one carrier, reopened", [this] { receive(ShipDismantleRsp{2}), show(firstBattle); }},
      {"two carriers, reopened", [this] { launch(), show(firstBattle); }},
      {"attack", [this] { press("property_gongji"); }}};

  RandomTroop() {
    for (const std::string place : {"2", "5"}) {
      steps.push_back({"slot" + place, [=, this] { pick("slot" + place); }, steps[0].choose});
      steps.push_back({"officer" + place, [=, this] { pick("officer" + place); }, steps[1].choose});
    }
    for (const std::string kind : {"slot", "officer"})
      for (const auto& [one, other] : {std::pair{kind + "1", kind + "4"}, {kind + "4", kind + "2"}})
        steps.push_back({one + " to " + other,
                         [=, this] { drag({centreOf(one), centreOf(other)}); },
                         [=, this] { swap(one, other); }});
  }
  // Empties a place, or takes the first that its picker offers.
  void pick(const std::string& place) {
    touch(place);
    const auto isChoosing = [this] { return says("troop_1006") || says("commanderList_1067"); };
    for (const auto* choice : {"unit_ranger", "ship_fight"})
      if (isChoosing() && says(choice)) press(choice);
    if (isChoosing()) back();
  }
  void chooseOfficers() {
    constexpr std::int64_t mostRoom = 145;  // with both of them
    std::erase_if(chosen, [](auto& part) { return part.first.starts_with("officer"); });
    for (auto& [what, amount] : chosen)
      if (what.starts_with("slot")) amount = mostRoom;
    chosen.insert(shown.begin(), shown.end());
  }
  void swap(const std::string& one, const std::string& other) {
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
      for (std::string former, word; words >> word; former = word)
        if (former == "Lv" || word.find('/') != std::string::npos)
          troop[place + ' ' + former] = std::stoi(word);
    }
    return troop;
  }
};

TEST_F(RandomTroop, IsSentAsItIsShownAndHoldsOnlyWhatThePlayerHasChosen) {
  for (int seed = 1; seed <= given("SEEDS", 100); ++seed) {
    std::mt19937 dice{unsigned(seed)};
    own({{tank, 300}, {heavyTank, 100}});
    employ({{lindt}, {.id = reyes, .lv = 3}});
    launch();
    troop() = {5, "", {{1, tank, 100}}, 0, 1, {{2, reyes}}};
    receive(FormatWeaponRsp{troop()});
    show(firstBattle);
    server.sent.clear();
    chosen = loadout = shown = look();
    std::string story = "Seed " + std::to_string(seed);
    for (int count = 0; count < 10; ++count) {
      const auto& [name, act, choose] = steps[dice() % steps.size()];
      act();
      const auto before = std::exchange(shown, look());
      story += '\n' + name + ": " + testing::PrintToString(shown);
      for (const auto& fight : sent<FightReq>()) {
        Troop troop{{"carrier Lv", fight.shipIndex == 2 ? 10 : 1}};
        for (const auto& [loc, id, amount] : fight.fightUnit)
          troop["slot" + std::to_string(loc) + (id == tank ? " Ranger" : " Bulwark")] = amount;
        for (const auto& [loc, id] : fight.generalUnitList)
          troop["officer" + std::to_string(loc) + " Lv"] = id == lindt ? 1 : 3;
        ASSERT_EQ(troop, before) << story;
      }
      if (shown != before) choose();
      for (const auto& [what, amount] : shown)
        ASSERT_TRUE(chosen.contains(what) && amount <= chosen.at(what)) << what << ", " << story;
      receive(ErrCodeNotify{Code::Impossible});
      ASSERT_EQ(look(), shown) << "after a refusal. " << story;
    }
  }
}

}  // namespace
}  // namespace kite
