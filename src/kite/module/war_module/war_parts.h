#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "kite/core/item_count.h"
#include "kite/kit/screen/base_page.h"
#include "kite/message/war/event_state.h"
#include "kite/module/war_module/bracket.h"
#include "look/widgets/button.h"

// What the windows of the tournaments between servers have in common.
namespace kite {

// A line of a tournament's program: a stage that is over, in progress or to come.
engine::Ref<engine::Box> programLine(const std::string& name, std::int32_t stage, std::int32_t now);

// How long the present stage lasts, or when the next run begins.
engine::NodeRef stageClock(const KfzStateNotify& notice);
// A line above a list, with a button that explains it.
engine::NodeRef helpLine(const std::string& text, const char* helpKey);

// A battle in a list: both sides, and below them its time, a remark and its buttons.
engine::NodeRef battleLine(const Versus& sides, std::int64_t time, const std::string& remark,
                           std::vector<engine::NodeRef> buttons);
engine::NodeRef battleButton(const char* key, std::function<void()> pressed,
                             look::ButtonKind kind = look::ButtonKind::Blue);

struct WarGoods {
  std::int32_t key = 0;
  ItemCount item;
  std::int64_t price = 0;
  std::int32_t limit = 0;
};
// A page of the shop that takes tournament points. Its window asks for what has been bought.
std::function<std::unique_ptr<BasePage>()> warShopPage(std::function<std::vector<WarGoods>()> goods,
                                                       std::function<engine::NodeRef()> above);

// What a war shows over its map, beside the player's marches. Announcements pass between the panel,
// which is at most 112 points high, and the rest.
engine::NodeRef overWarMap(engine::NodeRef panel, std::vector<engine::NodeRef> below);

// "Troop 2".
std::string troopName(std::int32_t number);

}  // namespace kite
