/*
 * Asks for a new player name in a name box, shows the card that pays for it, and closes when the
 * server has answered.
 */
#include "kite/event/naming.h"
#include "kite/kit/costs.h"
#include "kite/kit/item_compoment.h"
#include "kite/kit/lang.h"
#include "kite/kit/name_box.h"
#include "kite/manager/bag_manager.h"
#include "kite/message/naming.h"
#include "kite/rule/item.h"

namespace kite {

// Another name for the player, for a card.
class InstallNameModule final : public NameBox {
  void registerAll() override { closeOn<NamingRsp>("install_1005"); }
  NameQuestion question() override {
    // The bag lookup is passed in, so the choice of card can depend on what the player holds.
    const auto card = nameCard([](std::int32_t id) { return the<BagManager>().getItemData(id); });
    auto price = engine::make<engine::Label>("", look::bodyText());
    // Sets the amount in the bag against the one card needed. The icon below gets the amount 0, as
    // this text already tells the numbers.
    price->setRich(BagManager::getItemName(card) + "  " +
                   costText(the<BagManager>().getBaseItemAmount(card), 1));
    return {.title = getLang("install_title"),
            .prompt = getLang("install_prompt"),
            .longest = 12,
            .send = [](auto& name) { requestOnce<NamingRsp>(RenameReq{name}); },
            .price = engine::row({.gap = 12}, {itemIcon({card, 0}, 56), price})};
  }
};
const ModuleRow<InstallNameModule, InstallNameMod> row{{.number = 19}};

}  // namespace kite
