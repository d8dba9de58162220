#pragma once
#include <memory>

#include "kite/kit/screen/base_page.h"

// What the commander gives units one by one, each as a page with the four kinds to choose from.
namespace kite {

std::unique_ptr<BasePage> auraPage(std::int32_t& menu);  // the window keeps the choice; 0: tanks
std::unique_ptr<BasePage> modificationPage();

}  // namespace kite
