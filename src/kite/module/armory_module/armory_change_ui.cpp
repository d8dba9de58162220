/*
 * Folds a row of building buttons in and out and jumps to the chosen factory or refit plant. The
 * toggle only flips _isOpen; doRefresh() rebuilds the buttons from what is built now, then sets
 * the visibility of row and background from that flag and reports it to the host by an event.
 */
#include "kite/module/armory_module/armory_change_ui.h"

#include "kite/event/armory/armory.h"
#include "kite/event/build/research.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/repack_manager.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

namespace {

constexpr std::int32_t refitPlant = GameDef::BUILDING_PEPACK;
constexpr std::pair<std::int32_t, const char*> buildings[] = {
    {102, "common_armory1"}, {103, "common_armory2"}, {refitPlant, "common_repack"}};

// The refit plant keeps its orders in another manager, so its id takes a separate path.
int ordersIn(std::int32_t id) {
  if (id != refitPlant) return int(the<ArmoryManager>().getProduceUnitsByBuildId(id).size());
  return int(the<RepackManager>().getRepackList().size());
}

void switchTo(std::int32_t id, const char* label) {
  // Both windows are closed whichever is the target, so the old one does not stay open beneath the
  // new one.
  closeModule<RepackMod>();
  closeModule<ArmoryMod>();
  if (id == refitPlant)
    open(RepackMod{.index = 1, .id = id});
  else
    open(ArmoryMod{.id = id, .index = factoryKind(id)});
  showTip(label);
}

}  // namespace

void ArmoryChangeUI::setBg(NodeRef background) {
  _background = std::move(background);
  _background->setVisible(_isOpen);
}

NodeRef ArmoryChangeUI::initUI() {
  const auto toggle = [this] {
    _isOpen = !_isOpen;
    refresh();
  };
  _fold = look::bottomBar(
      {look::button(getLang("armory_switch"), toggle, {.kind = look::ButtonKind::Blue})});
  return column({.across = Align::Fill, .width = 640}, {_buttons, _fold});
}

void ArmoryChangeUI::doRefresh() {
  _buttons->removeChildren();
  for (const auto& [id, label] : buildings) {
    if (!the<BuildManager>().isBuilt(id)) continue;
    auto button = look::button(getLang(label), [=] { switchTo(id, label); },
                               {.kind = look::ButtonKind::Blue, .height = 72});
    button->setDetail(
        getLang("armory_produce_list", ordersIn(id), the<ArmoryManager>().getListMax()));
    button->setName("building" + std::to_string(id));
    _buttons->add(grow(button));
  }
  const bool hasAny = !_buttons->children().empty();
  // With no button left the row folds itself, and it stays folded when a building appears later,
  // because the flag is lost here.
  _isOpen = _isOpen && hasAny;
  _fold->setVisible(hasAny);
  _buttons->setVisible(_isOpen);
  // The background is optional and stays null until setBg() is called.
  if (_background) _background->setVisible(_isOpen);
  dispatchEvent(EventName::ARMORY_SHOW_CHANGE{_isOpen});
}

}  // namespace kite
