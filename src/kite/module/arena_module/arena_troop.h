#pragma once
#include <functional>
#include <memory>

#include "kite/kit/screen/base_page.h"

namespace kite {

// The tab with the editor of the arena troop, once the server has sent that.
std::function<std::unique_ptr<BasePage>()> arenaTroopPage(std::function<bool()> hasArrived);

}  // namespace kite
