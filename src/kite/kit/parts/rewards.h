#pragma once
#include <vector>

#include "kite/kit/parts/item_compoment.h"
#include "look/widgets/button.h"

namespace kite {

struct Strip {
  float side = look::measure::itemInRow;
  float gap = 12;      // 0: spread over the whole width
  int columns = 6;     // icons in a line
  bool names = false;  // below the icons
  bool got = false;    // claimed already
};
engine::NodeRef rewards(const std::vector<ItemCount>& items, Strip strip = {});

// Where the claim of a reward stands. Servers send it as a number.
enum class Claim : std::uint8_t { Unmet, Ready, Done, Expired };
struct ClaimLabels {
  std::string claim = {}, done = {};      // absent: "Claim", "Claimed"
  std::function<void()> go = {};          // while unmet: a button that leads there
  std::string unmet = "kit_claim_unmet";  // text key of what a tap says while it is unmet
};
engine::Ref<look::Button> claimButton(Claim status, std::function<void()> claim,
                                      ClaimLabels labels = {});

// Previews rewards in a window of their own. With `claim`, its button claims them and closes it; it
// is gray unless they are ready.
struct RewardSection {
  std::string title;
  std::vector<ItemCount> items;
};
void rewardSheet(std::string title, std::vector<RewardSection> sections,
                 std::function<void()> claim = {}, Claim status = Claim::Ready);

}  // namespace kite
