#pragma once
#include <string>
#include <string_view>

namespace kite {

// Danger is told only while a window hides the main screen, which has a bar for attacks itself.
enum class Bulletin { News, Danger };

// Tells players what others are doing to them, above whatever window is open. It takes no touches
// and stands where tips do. The text may have color codes. If it sends the player to a window, it
// disappears when that opens.
void showBulletin(const std::string& text, Bulletin kind = Bulletin::News,
                  std::string_view leadsTo = {});

}  // namespace kite
