#pragma once
#include "kite/kit/screen/base_page.h"

// The tabs of "YuanJingFactoryMod".
namespace kite {

std::unique_ptr<BasePage> crystalCompoundPage();
std::unique_ptr<BasePage> crystalSocketPage();

// "Attack +2%, Life +1%"
std::string crystalText(std::int32_t itemId);
// Opens the sources of the first crystal that fits such a socket.
void showCrystalSources(bool isDouble);

}  // namespace kite
