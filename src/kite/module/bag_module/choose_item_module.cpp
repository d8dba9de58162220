/*
 * Lets the player pick one thing from a box and then uses the box with that choice. initUI copies
 * the choices and lays out an empty list and text; doRefresh fills both from _choices and _chosen.
 * A tap on an icon changes _chosen and refreshes, which moves the mark and the description
 * together. The choice leaves either as a request to the bag manager or, for a gift, as an event.
 */
#include "engine/list.h"
#include "engine/sprite.h"
#include "kite/event/bag/bag.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/service/vip.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

// The player picks one of the things in a box. The answer to its use closes the window.
class ChooseItemModule final : public DialogModule {
  using Choice = DaoJlibaoCfg::Entry;

  NodeRef initUI() override {
    setTitle(getLang("ship_equip_select"));
    // An unknown box leaves _choices empty, which doRefresh and use both check before they index
    // it.
    const auto* package = BagManager::getItemPackage(loadData<ChooseItemMod>().entry.itemId);
    if (package) _choices = package->item_list;
    // The list has five columns, so five choices fit the height of one row and a sixth needs the
    // taller list.
    _list->setSize({0, _choices.size() > 5 ? 236.f : 120.f});
    return column(
        {.gap = 14, .padding = {14, 16, 14, 22}, .across = Align::Fill},
        {_list, look::inset({.padding = {16, 0}, .across = Align::Fill, .height = 84}, {_text}),
         dialogButton("common_sure", [this] { use(); })});
  }
  void doRefresh() override {
    _list->show(_choices);
    if (_choices.empty()) return;
    const Thing thing = itemThing(_choices[_chosen].id);
    _text->setRich(
        getLang("bag_1044", getQualityRGB(thing.quality) + thing.name + colorCode(COLOR_7)) + "\n" +
        thing.text);
  }
  NodeRef cell(const Choice& choice, int at) {
    auto icon = itemIcon({choice.id, choice.count}, look::measure::itemAsReward);
    icon->setSelected(std::size_t(at) == _chosen);
    // The handler keeps the position, which counts from 0, and not the choice itself. The refresh
    // builds the marks anew, so the former choice loses its own.
    icon->onIconClickCallBack([this, at] {
      _chosen = std::size_t(at);
      refresh();
    });
    // The lock only shows what the server will decide.
    if (choice.vip <= earnedVipLevel(role().vipExp)) return icon;
    // The level needed takes the place of the icon's level text: with level 3 earned, a choice for
    // level 4 gets it and the padlock, one for level 3 neither. The icon keeps its tap, so a
    // locked choice can still be looked at.
    icon->setLevel(getLang("common_Vip_level", choice.vip));
    return stack({icon, make<Sprite>(look::icon("padlock", 44, {look::brassShades, 2, 2}))});
  }
  void use() {
    const auto& [entry, isGift] = loadData<ChooseItemMod>();
    if (_choices.empty()) return;
    // The receiver counts from 1, so the first choice, _chosen 0, is sent as 1.
    const auto index = std::int32_t(_chosen) + 1;
    if (!isGift) return the<BagManager>().toRequestUseItems(entry, index);
    // A gift makes no bag request here, only an event with the position and the item's id, and so
    // the window closes at once.
    dispatchEvent(EventName::ACTIVITY_TAG_GIFT{index, _choices[_chosen].id});
    close();
  }

  std::vector<Choice> _choices;
  std::size_t _chosen = 0;
  const Ref<List<Choice>> _list =
      make<List<Choice>>(ListStyle{.gap = 12, .padding = 8, .columns = 5},
                         [this](auto& choice, int at) { return cell(choice, at); });
  const Ref<Label> _text = make<Label>("", look::quietText(look::type::body));
};
const ModuleRow<ChooseItemModule, ChooseItemMod> row;

}  // namespace kite
