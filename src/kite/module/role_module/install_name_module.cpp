/*
 * Asks for a new name and sends it as a RenameReq, with one name card shown as the price. The
 * dialog closes when NamingRsp arrives.
 */
#include "kite/event/role/naming.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/name_box.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/role/naming.h"
#include "kite/rule/bag/item.h"

namespace kite {

// Another name for the player, for a card.
class InstallNameModule final : public NameBox {
  void registerAll() override { closeOn<NamingRsp>("install_1005"); }
  NameQuestion question() override {
    // Level and bag together decide which card is meant. It is worked out when the question is
    // built, so the price strip shows the card for that moment.
    const auto card = nameCard(the<RoleManager>().getLevel(),
                               [](std::int32_t id) { return the<BagManager>().getItemData(id); });
    return {.title = getLang("install_title"),
            .prompt = getLang("install_prompt"),
            .longest = 12,
            .send = [](auto& name) { requestOnce<NamingRsp>(RenameReq{name}); },
            .price = costStrip({{NeedKind::Item, card, 1}})};
  }
};
const ModuleRow<InstallNameModule, InstallNameMod> row{{.number = 19}};

}  // namespace kite
