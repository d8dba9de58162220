#include "kite/event/bag.h"
#include "kite/kit/lang.h"
#include "kite/manager/bag_manager.h"
#include "kite/module/bag_module/amount_sheet.h"
#include "kite/module/dialog_module.h"

namespace kite {

// Uses several items of one place of the bag. It stays open when the server refuses.
class BatchUsrItemsModule final : public DialogModule {
  engine::NodeRef initUI() override {
    setTitle(getLang("bag_itemPiLiang_useTitle"));
    const auto& [entry, index] = loadData<BatchUsrItemsMod>();
    return amountSheet({entry.itemId, entry.count}, [entry = entry, index = index](int count) {
      the<BagManager>().reqUsingItems(entry, count, index);
    });
  }
  void registerAll() override {
    on<BagUseItemRsp>(ifOk(&BagUseItemRsp::result, [this] { close(); }));
    on<EventName::BAG_REMOVE_BAGCELL>([this](auto& emptied) {
      if (emptied.pos == loadData<BatchUsrItemsMod>().entry.pos) close();
    });
  }
};
const ModuleRow<BatchUsrItemsModule, BatchUsrItemsMod> row;

}  // namespace kite
