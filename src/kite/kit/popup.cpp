/*
 * Puts content and a backdrop on a layer and keeps them by name. A popup ends when its entry in
 * _open is erased, since ~Popup then takes the root off its layer; close() and the check for
 * expired owners both end there.
 */
#include "kite/kit/popup.h"

#include "kite/kit/module_manager.h"
#include "look/widgets/window.h"

namespace kite {

void Popups::registerAll() {
  the<SchedulerCaller>().addCaller(
      *this, "owners",
      [this] { std::erase_if(*_open, [](auto& popup) { return popup.second->owner.expired(); }); },
      0, 0);
}

void Popups::open(const engine::Owner& owner, std::string name, engine::NodeRef content,
                  Close close, LAYER layer) {
  const auto shut = [this, name] { this->close(name); };
  auto backdrop = close == Close::OutsideTap ? engine::make<look::Backdrop>(shut)
                                             : engine::make<look::Backdrop>();
  content->listen({});  // a tap on the content is not one beside it
  look::popIn(*content);
  auto root = engine::stack({engine::grow(backdrop), std::move(content)});
  // The former popup of this name has to go before the new page is added: disposePage() goes by
  // name alone and would otherwise hit the new one.
  this->close(name);
  the<LayerManager>().getLayer(layer)->add(engine::grow(root));
  the<ModuleManager>().addPage(name, owner, shut);
  (*_open)[std::move(name)] = std::make_shared<Popup>(owner.life(), root);
}

void Popups::close(std::string_view name) {
  const auto found = _open->find(name);
  if (found == _open->end()) return;
  the<ModuleManager>().disposePage(name);
  _open->erase(found);
}

}  // namespace kite
