#pragma once
#include "kite/config/service/helper.h"
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"

namespace kite {

// The assistant: knows what to do when something is short.
class HelperManager final : public BaseManager {
 public:
  // The topic that helps to get an item; 0: none.
  static std::int32_t getOperateCfgByKey(std::int32_t itemId);
  const TableIndex<newxiaozhushouCfg>::Rows& getAdvice(std::int32_t topic) {
    return _advice[topic];
  }

 private:
  void registerAll() override;
  TableIndex<newxiaozhushouCfg> _advice{{.group = &newxiaozhushouCfg::type}};
};

}  // namespace kite
