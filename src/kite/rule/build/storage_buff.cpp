/*
 * Raises a storage cap by the rate in one config row while the caller reports the buff from
 * another row as covered; if either row is missing, the cap stays.
 */
#include "kite/rule/build/storage_buff.h"

#include "kite/config/commander/city.h"
#include "kite/config/commander/commander.h"
#include "kite/rule/rates.h"

namespace kite {

std::int64_t withStorageBuff(std::int64_t cap,
                             const std::function<bool(std::int32_t buffId)>& isCovered) {
  const auto* buff = config<ZiyuanshangCfg>().find(ZiyuanshangCfg::buffRow);
  const auto* rate = config<ZiyuanshangCfg>().find(ZiyuanshangCfg::rateRow);
  return buff && rate && isCovered(buff->score) ? part(cap, rate->score, Round::Down) : cap;
}

}  // namespace kite
