#pragma once
#include <memory>
#include "kite/kit/screen/base_page.h"

// Pages of the commander's window.
namespace kite {

std::unique_ptr<BasePage> achievementPage(int firstTab);
std::unique_ptr<BasePage> titlePage();

}  // namespace kite
