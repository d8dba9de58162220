#pragma once
#include <cstdint>
#include <vector>

namespace kite {

// What a player shows beside the name: rows of ChengHaoCfg and MingZiKuangCfg.
struct PlayerHonors {
  std::int64_t id = 0;
  std::int32_t title = 0, nameFrame = 0;
};

inline constexpr std::size_t mostHonorsAtOnce = 50;

struct PlayerHonorsReq {
  std::vector<std::int64_t> idList;
};

struct PlayerHonorsRsp {
  std::vector<PlayerHonors> playerList;  // all that were asked for; 0 for strangers
};

}  // namespace kite
