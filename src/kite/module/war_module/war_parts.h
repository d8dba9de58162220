#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "kite/core/item_count.h"
#include "kite/kit/screen/base_page.h"

// What the windows of the tournaments between servers have in common.
namespace kite {

// A line of a tournament's program: a stage that is over, in progress or to come.
engine::Ref<engine::Box> programLine(const std::string& name, std::int32_t stage, std::int32_t now);

struct WarGoods {
  std::int32_t key = 0;
  ItemCount item;
  std::int64_t price = 0;
  std::int32_t limit = 0;
};
// A page of the shop that takes tournament points. Its window asks for what has been bought.
std::function<std::unique_ptr<BasePage>()> warShopPage(std::function<std::vector<WarGoods>()> goods,
                                                       std::function<engine::NodeRef()> above);

// "Troop 2".
std::string troopName(std::int32_t number);

}  // namespace kite
