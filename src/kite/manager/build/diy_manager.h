/*
 * Holds the orders of the item workshop for one login, found by their index, and offers the
 * requests that change them. The goods that can be made come from a config table instead.
 */
#pragma once
#include "kite/config/build/research.h"
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/build/diy.h"

namespace kite {

// The queue of the item workshop.
class DiyManager final : public BaseManager {
 public:
  const std::vector<ProduceUnit>& getDiyGoodsList() const { return _session->queue.rows(); }
  // Null if no order has this index.
  const ProduceUnit* getOrder(std::int32_t index) const { return _session->queue.find(index); }
  int getCurListNum() const { return int(_session->queue.size()); }
  std::int64_t getFreeList() const;
  const std::vector<const ZhiZGCgongnengCfg*>& getDiyGoodsCfgArr() { return _goods[0]; }

  void DiyProductionInfoList() { request(DiyProductionInfoReq{}); }
  void diyGoods(std::int32_t itemId, std::int32_t count);
  void reqCancelDiyList(std::int32_t index);
  void reqSpeedUpRepack(std::int32_t index);

 private:
  struct Session {
    KeyedList<ProduceUnit> queue{{.key = &ProduceUnit::index}};
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
  // Only an order is given and no key to group by, so getDiyGoodsCfgArr reads the goods as the one
  // group 0.
  TableIndex<ZhiZGCgongnengCfg> _goods{{.order = &ZhiZGCgongnengCfg::paixu}};
};

}  // namespace kite
