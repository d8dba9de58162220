#pragma once
#include "kite/core/item_count.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/screen/base_page.h"
#include "kite/module/troop_module/formation_mode.h"

// What the windows of the arena, the board game and fair play have in common.
namespace kite {

struct FightResV2;

// A round button above its caption, for a bar at the foot of a page.
engine::NodeRef footButton(const std::string& icon, const std::string& textKey,
                           std::function<void()> pressed, int badge = 0);
// A banner as wide as the screen, with a help button. `recipe` is as for activities.
engine::NodeRef contestBanner(const char* recipe, const std::string& title, Nodes below,
                              engine::NodeRef help);
engine::NodeRef figurePill(const std::string& icon, const std::string& text);
// "Challenges: 3/5", with a plus that buys more.
engine::NodeRef triesLine(const char* textKey, std::int32_t left, std::int32_t granted,
                          std::function<void()> buy);

// The points that a contest's shop takes. They are no item.
struct ShopPoints {
  const char* icon;
  std::int64_t owned = 0;
};
struct ShopOffer {
  ItemCount item;
  std::int64_t price = 0;
  std::optional<std::int32_t> bought;  // none: not known yet
  std::int32_t limit = 0;
  std::function<void()> buy;
};
engine::NodeRef shopHeader(ShopPoints points, const char* nameKey, const char* noteKey);
engine::NodeRef shopOfferRow(const ShopOffer& offer, ShopPoints points);

// Plays a battle, unless it answers a request of the campaign.
void showContestBattle(const FightResV2& result);

// A tab with the editor of a troop that the server stores. The editor is built only when that troop
// has arrived, so that an empty one is never saved over it.
struct StoredTroopTab {
  FormationMode mode;
  std::function<bool()> hasArrived;
  bool sharesEditor = false;  // with another tab of its window: it reloads whenever it is shown
};
std::function<std::unique_ptr<BasePage>()> storedTroopPage(StoredTroopTab tab);

}  // namespace kite
