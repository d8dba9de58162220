#pragma once
#include <string>

namespace kite {

// Danger is told only while a window hides the main screen, which has a bar for attacks itself.
enum class Bulletin { News, Danger };

// Tells the player what others are doing to him, above whatever window is open. It takes no touches
// and stands where tips do. The text may have colour codes.
void showBulletin(const std::string& text, Bulletin kind = Bulletin::News);

}  // namespace kite
