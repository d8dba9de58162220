/*
 * Declares empty window types and gives all but one of them an icon on the main screen, some with
 * a fixed badge count. Nothing reads the constants by name: fillMainScreen() finds their icons in
 * mainEntries(), by then filled, and drops the other entries. Tests that picture the main screen
 * thus get the same icons whatever else is linked in.
 */
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "town.h"

// Windows to fill the main screen with icons. They show nothing.
namespace kite {
namespace {

// The types are empty because only their identity matters: each serves as the key of one window
// and its icon.
struct FakeCampaignMod {};
struct FakeOfficersMod {};
struct FakeTroopsMod {};
struct FakeSackMod {};
struct FakeCorpsMod {};
struct FakeMailMod {};
struct FakeEventsMod {};
struct FakeDailyMod {};
struct FakeShopMod {};
struct FakeRanksMod {};
struct FakeDepotMod {};

// Keeps the count by value, so the badge function stays valid for as long as the icon that holds
// it.
std::function<int()> always(int count) {
  return [count] { return count; };
}

// Keeps the two registrations of a window together, so that an icon isn't declared without the
// module it opens.
template <class Mod>
struct Window {
  ModuleRow<UIModule, Mod> row;
  MainEntry<Mod> entry;
};
constexpr auto side = MainPlace::Side;

const Window<FakeMailMod> mail{
    {}, {{.name = "Mail", .icon = "envelope", .order = 6, .badge = always(5)}}};
const Window<FakeCampaignMod> campaign{
    {}, {{.name = "Campaign", .icon = "bullseye", .order = 1, .badge = always(3)}}};
const Window<FakeOfficersMod> officers{
    {}, {{.name = "Officers", .icon = "police-officer-head", .order = 2, .badge = always(1)}}};
const Window<FakeTroopsMod> troops{{}, {{.name = "Troops", .icon = "battle-tank", .order = 3}}};
const Window<FakeSackMod> bag{
    {}, {{.name = "Bag", .icon = "duffel-bag", .order = 4, .badge = always(12)}}};
const Window<FakeCorpsMod> corps{{}, {{.name = "Corps", .icon = "allied-star", .order = 5}}};
const Window<FakeEventsMod> events{{},
                                   {{.name = "Events",
                                     .icon = "present",
                                     .place = side,
                                     .order = 1,
                                     .badge = always(4),
                                     .light = engine::Color::hex(0xFF8A66)}}};
const Window<FakeDailyMod> daily{
    {}, {{.name = "Daily", .icon = "calendar", .place = side, .order = 2, .badge = always(1)}}};
const Window<FakeShopMod> shop{{},
                               {{.name = "Shop",
                                 .icon = "shopping-cart",
                                 .place = side,
                                 .order = 3,
                                 .badge = always(1),
                                 .light = engine::Color::hex(0x7FE7FF)}}};
const Window<FakeRanksMod> ranks{{},
                                 {{.name = "Ranks", .icon = "trophy", .place = side, .order = 4}}};

const ModuleRow<UIModule, FakeDepotMod> depot;  // without an icon

}  // namespace

// Has to be called before the main screen is opened, or that is built from the full list.
void fillMainScreen() {
  // Worked out on the first call only. By the second, mainEntries() is already cut down, and the
  // same list is assigned again.
  static const std::vector<MainIcon> own = [] {
    std::vector<MainIcon> icons;  // theirs are names, not keys of names
    for (const auto& icon : mainEntries())
      if (getLang(icon.name) == icon.name) icons.push_back(icon);
    return icons;
  }();
  mainEntries() = own;
}

}  // namespace kite
