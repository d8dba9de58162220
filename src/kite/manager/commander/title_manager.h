#pragma once
#include <set>
#include "kite/config/commander/honors.h"
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/commander/title.h"

namespace kite {

// The titles that the player has earned, which of them are new, and the one on show.
class TitleManager final : public BaseManager {
 public:
  static constexpr std::int32_t titleLevel = 22;  // from which the player can see them

  static std::set<std::int32_t> getTitleStyles();
  const TableIndex<ChengHaoCfg>::Rows& getTitleArrByType(std::int32_t style) {
    return _styles[style];
  }
  std::vector<std::int32_t> getTitleIdArrByType(std::int32_t style);  // the owned ones first
  int getTitleHasCount(std::int32_t style);
  bool isHaveNewChengHao(std::int32_t style);

  // No title counts as owned until reqChengHaoInfoReq has been answered.
  bool isGetIdList(std::int32_t id) const {
    return std::ranges::count(_session->info.idList, id) > 0;
  }
  bool isNewChengHaoId(std::int32_t id) const {
    return std::ranges::count(_session->info.newIdList, id) > 0;
  }
  bool isWearChengHao(std::int32_t id) const { return id == _session->info.jdId; }
  bool isTeamCH(std::int32_t id) const { return id != 0 && id == getTeamCHInfo().titleId; }
  const WornCorpsTitle& getTeamCHInfo() const { return _session->info.corpsTitle; }
  const std::vector<KeyInt64>* getChengHaoDetail(std::int32_t id) const;  // none until it was told
  std::int32_t getNewChengHaoNum() const;
  void removeNewIdListById(std::int32_t id) { std::erase(_session->info.newIdList, id); }

  void reqChengHaoInfoReq() { request(ChengHaoInfoReq{}); }
  void reqChengHaoDetailReq(std::int32_t id) { request(ChengHaoDetailReq{id}); }
  void reqChengHaoJdSetReq(std::int32_t id) { request(ChengHaoJdSetReq{id}); }

 private:
  void registerAll() override;

  struct Session {
    ChengHaoInfoRsp info;
    std::map<std::int32_t, std::vector<KeyInt64>> details;
    std::int32_t newCount = 0;
  };
  PerLogin<Session> _session{this};
  TableIndex<ChengHaoCfg> _styles{{.group = &ChengHaoCfg::style, .order = &ChengHaoCfg::rank_ID}};
};

}  // namespace kite
