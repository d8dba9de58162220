/*
 * Ties an object's event handlers to its loaded state: registerAll() adds them through listen(),
 * which notes each key in `_heard`, and unload() removes the noted ones.
 */
#include "kite/game/processable.h"

#include <stdexcept>
#include <typeinfo>

namespace kite {

void Processable::load() {
  if (_isLoaded) return;
  _isLoaded = true;
  registerAll();
}

void Processable::unload() {
  if (!_isLoaded) return;
  _isLoaded = false;
  // `_heard` is emptied here, so that the next load() starts from an empty list.
  for (const auto& key : std::exchange(_heard, {})) the<EventManager>().remove(key, *this);
}

void Processable::dispose() {
  // The qualified call runs this unload() even where a subclass overrides it.
  Processable::unload();
  Disposable::dispose();
}

bool Processable::listen(EventManager::Key key, std::optional<int> priority,
                         std::function<void(void*)> handler) {
  if (!the<EventManager>().add(key, *this, priority.value_or(_level), std::move(handler))) {
#ifdef KITE_CHECKED
    throw std::logic_error(std::string(typeid(*this).name()) +
                           " has two handlers for one event, of which players would lose one");
#endif
    return false;
  }
  _heard.push_back(key);
  return true;
}

void Processable::logSecondLine(std::string_view event) {
  engine::logLine("A second line is ignored: " + std::string(event));
}

}  // namespace kite
