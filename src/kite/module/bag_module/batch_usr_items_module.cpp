#include "kite/event/bag/bag.h"
#include "kite/event/event_name.h"
#include "kite/game/answers.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/bag_module/amount_sheet.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/commander/breakthrough.h"

namespace kite {

// Uses several items of one place of the bag. It stays open when the server refuses.
class BatchUsrItemsModule final : public DialogModule {
  engine::NodeRef initUI() override {
    setTitle(getLang("bag_itemPiLiang_useTitle"));
    const auto& entry = loadData<BatchUsrItemsMod>().entry;
    const auto useful = std::max<std::int64_t>(1, usefulCount(role(), entry.itemId, entry.count));
    _sheet = amountSheet({entry.itemId, useful}, [this](int count) { use(count); });
    return _sheet.node;
  }
  void registerAll() override {
    on<EventName::REQUEST_REFUSED>([this] { ready(); });
    on<BagUseItemRsp>(ifAskedHere([this](auto& used) { used.result == 1 ? close() : ready(); }));
    on<EventName::BAG_REMOVE_BAGCELL>([this](auto& emptied) {
      if (emptied.pos == loadData<BatchUsrItemsMod>().entry.pos) close();
    });
  }

  // The button is gray until the answer comes, or counts as lost.
  void use(int count) {
    const auto& [entry, index] = loadData<BatchUsrItemsMod>();
    if (!the<BagManager>().reqUsingItems(entry, count, index)) return;
    _sheet.button->setGray(true);
  }
  void ready() { _sheet.button->setGray(false); }

  AmountSheet _sheet;
};
const ModuleRow<BatchUsrItemsModule, BatchUsrItemsMod> row;

}  // namespace kite
