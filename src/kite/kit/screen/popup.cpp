/*
 * Keeps the open pop-ups in a map by name, and ties each to the life of its owner and of a login.
 * open puts the content with a backdrop on a layer and registers a page with ModuleManager; close
 * undoes both, the node going away with its Popup entry. A check handed to the scheduler closes
 * those whose owner or login has ended.
 */
#include "kite/kit/screen/popup.h"

#include "kite/kit/screen/cover.h"
#include "kite/kit/screen/module_manager.h"
#include "look/widgets/window.h"

namespace kite {

void Popups::registerAll() {
  const auto isOver = [](auto& popup) {
    return popup.second->owner.expired() || popup.second->login.expired();
  };
  the<SchedulerCaller>().addCaller(
      *this, "owners",
      [this, isOver] {
        // close erases from the map, so the names are gathered before anything is closed.
        std::vector<std::string> over;
        for (const auto& popup : *_open)
          if (isOver(popup)) over.push_back(popup.first);
        for (const auto& name : over) close(name);
      },
      0, 0);
}

void Popups::open(const engine::Owner& owner, std::string name, engine::NodeRef content,
                  Close close, PopupPlace place) {
  const auto shut = [this, name] { this->close(name); };
  auto backdrop = close == Close::OutsideTap ? engine::make<look::Backdrop>(shut)
                                             : engine::make<look::Backdrop>();
  if (!content->touches()) content->listen({});  // a tap on the content is not one beside it
  look::popIn(*content);
  auto root = engine::stack({engine::grow(backdrop), std::move(content)});
  // The former pop-up of this name has to go before addPage, since close disposes of the page by
  // name and would take the new one with it.
  this->close(name);
  the<LayerManager>().getLayer(layerToOpenOn(place.layer))->add(engine::grow(root), place.order);
  // While an answer is awaited, the page gets a closing function that does nothing, and the
  // owner's life stands in for the login's, so that a new login does not end it.
  const bool waits = close == Close::ByAnswer;
  the<ModuleManager>().addPage(name, owner, waits ? std::function<void()>([] {}) : shut);
  (*_open)[std::move(name)] =
      std::make_shared<Popup>(owner.life(), waits ? owner.life() : timerOwner().life(), root);
}

void Popups::close(std::string_view name) {
  const auto found = _open->find(name);
  if (found == _open->end()) return;
  the<ModuleManager>().disposePage(name);
  _open->erase(found);
}

void Popups::close(std::string_view name, double openAt) {
  const auto found = _open->find(name);
  if (found != _open->end() && found->second->openSince <= openAt) close(name);
}

const engine::Node* Popups::find(std::string_view node) const {
  for (const auto& [name, popup] : *_open)
    if (const auto* found = popup->root->find(node)) return found;
  return nullptr;
}

void Popups::closeAll(const engine::Owner& owner) {
  std::vector<std::string> names;
  for (const auto& [name, popup] : *_open) {
    if (popup->owner.lock() == owner.life().lock()) names.push_back(name);
  }
  for (const auto& name : names) close(name);
}

}  // namespace kite
