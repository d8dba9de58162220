#pragma once

struct SDL_KeyboardEvent;

namespace engine {

class Stage;

// Hands a key of the keyboard to the stage, as a Key or as the text of the clipboard.
void pressKey(const SDL_KeyboardEvent& event, Stage& stage);

}  // namespace engine
