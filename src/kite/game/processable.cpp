#include "kite/game/processable.h"

namespace kite {

void Processable::load() {
  if (_isLoaded) return;
  _isLoaded = true;
  registerAll();
}

void Processable::unload() {
  if (!_isLoaded) return;
  _isLoaded = false;
  for (const auto& key : std::exchange(_heard, {})) the<EventManager>().remove(key, *this);
}

void Processable::dispose() {
  Processable::unload();
  Disposable::dispose();
}

}  // namespace kite
