#pragma once

struct SDL_KeyboardEvent;

namespace engine {

class Stage;

// Hands a key of the keyboard to the stage, as a Key or as the text of the clipboard.
void pressKey(const SDL_KeyboardEvent& event, Stage& stage);
// With Control held a key types nothing, though some keyboards send its letter along.
bool isShortcut(const SDL_KeyboardEvent& event);

}  // namespace engine
