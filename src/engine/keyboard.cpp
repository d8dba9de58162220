#include "engine/keyboard.h"

#include <SDL.h>

#include "engine/stage.h"

namespace engine {

static void paste(Stage& stage) {
  char* text = SDL_GetClipboardText();
  std::string_view pasted = text;
  // A copied line often brings its line break along.
  while (pasted.ends_with('\n') || pasted.ends_with('\r')) pasted.remove_suffix(1);
  if (!pasted.empty()) stage.type(pasted);
  SDL_free(text);
}

// On a Cyrillic or Greek keyboard, say, a shortcut is the key that bears its Latin letter as well.
static SDL_Keycode latin(const SDL_Keysym& key) {
  const bool isLetter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
  return isLetter && key.sym > 0x7F ? SDLK_a + (key.scancode - SDL_SCANCODE_A) : key.sym;
}

bool isShortcut(const SDL_KeyboardEvent& event) {
  // Control with Alt is how some keyboards type letters.
  return (event.keysym.mod & (KMOD_CTRL | KMOD_GUI)) && !(event.keysym.mod & KMOD_ALT);
}

// Without NumLock the keypad has arrows and the like.
static SDL_Keycode ofKeypad(const SDL_Keysym& key) {
  static constexpr std::pair<SDL_Keycode, SDL_Keycode> keys[] = {
      {SDLK_KP_4, SDLK_LEFT},   {SDLK_KP_6, SDLK_RIGHT},      {SDLK_KP_8, SDLK_UP},
      {SDLK_KP_2, SDLK_DOWN},   {SDLK_KP_7, SDLK_HOME},       {SDLK_KP_1, SDLK_END},
      {SDLK_KP_0, SDLK_INSERT}, {SDLK_KP_PERIOD, SDLK_DELETE}};
  if (!(key.mod & KMOD_NUM))
    for (const auto& [code, meaning] : keys)
      if (code == key.sym) return meaning;
  return key.sym;
}

void pressKey(const SDL_KeyboardEvent& event, Stage& stage) {
  struct Meaning {
    SDL_Keycode code;
    Key plain, shifted = plain;
  };
  static constexpr Meaning keys[] = {{SDLK_ESCAPE, Key::Back},
                                     {SDLK_AC_BACK, Key::Back},
                                     {SDLK_RETURN, Key::Enter},
                                     {SDLK_KP_ENTER, Key::Enter},
                                     {SDLK_TAB, Key::Tab, Key::TabBack},
                                     {SDLK_BACKSPACE, Key::Erase},
                                     {SDLK_DELETE, Key::Delete},
                                     {SDLK_LEFT, Key::Left, Key::SelectLeft},
                                     {SDLK_RIGHT, Key::Right, Key::SelectRight},
                                     {SDLK_UP, Key::Up, Key::SelectUp},
                                     {SDLK_DOWN, Key::Down, Key::SelectDown},
                                     {SDLK_HOME, Key::Home, Key::SelectHome},
                                     {SDLK_END, Key::End, Key::SelectEnd}};
  static constexpr Meaning shortcuts[] = {
      {SDLK_a, Key::SelectAll}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}};
  const bool control = isShortcut(event);
  const SDL_Keycode code = control ? latin(event.keysym) : ofKeypad(event.keysym);
  const bool shift = event.keysym.mod & KMOD_SHIFT;
  if ((control && code == SDLK_v) || (shift && code == SDLK_INSERT)) return paste(stage);
  for (const Meaning& key : shortcuts)
    if (control && key.code == code) return stage.key(key.plain);
  for (const Meaning& key : keys) {
    if (key.code != code || (event.repeat && key.plain == Key::Enter)) continue;
    return stage.key(shift ? key.shifted : key.plain);
  }
}

}  // namespace engine
