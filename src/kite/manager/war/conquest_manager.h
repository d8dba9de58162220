#pragma once
#include <array>
#include <map>
#include <optional>

#include "kite/game/base_manager.h"
#include "kite/game/paged_list.h"
#include "kite/message/corps/war.h"
#include "kite/message/war/conquest.h"
#include "kite/message/war/event_state.h"

namespace kite {

struct Committed;

// The conquest tournament as the client knows it; and what all tournaments between servers have in
// common: the three troops that the player sets for them, and the shop that takes their points.
class ConquestManager final : public BaseManager {
 public:
  using Ranks = PagedList<RankData>;

  static const KfzStateNotify& getActState();
  // Whether the server is old enough. Tells it when it is not, or when no tournament runs.
  static bool checkConquestOpenDay();
  bool getSignState() const { return _run->info.status == 1; }
  std::int32_t getRewardNum() const { return _run->info.betCount; }
  bool isInTaoTai() const { return _run->info.inTaoTai == 1; }

  // Both give null until the server has answered. Reports begin with the newest.
  const std::vector<ConquestReport>* getReportInfoByType(std::int32_t type) const;
  const Ranks* getRankInfoByType(std::int32_t type) const;
  const RankData* getSelfRankInfoByType(std::int32_t type) const;
  const std::vector<ConquestMatch>* getBattleInfoByGroup(std::int32_t group) const;
  const std::vector<ConquestMatch>* getBetListByType(std::int32_t group) const;
  const std::optional<ConquestBetRecordRsp>& getBetRecordInfo() const { return _run->record; }
  const std::optional<ConquestRewardInfoRsp>& getRewardInfo() const { return _run->rewards; }
  const ConquestWinner* getWinnerOfGroup(std::int32_t group) const;
  enum class NameOfGroup : std::uint8_t { No, Yes };
  static std::string getBattleName(std::int32_t groupId, NameOfGroup withGroup);

  void reqConquestInfo() { request(ConquestInfoReq{}); }
  void reqConquestSign() { requestOnce<ConquestSignRsp>(ConquestSignReq{}); }
  void reqConquestReport(std::int32_t type) { request(ConquestReportReq{type}); }
  void reqConquestPanelState(std::int32_t state, std::int32_t type = 0) {
    request(ConquestPanelStateReq{state, type});
  }
  void reqConquestRank(std::int32_t type);  // the next page
  void reqConquestBattleTable() { request(ConquestBattleTableReq{}); }
  void reqConquestBetList() { request(ConquestBetListReq{}); }
  void reqConquestBetInfo(std::int32_t groupId) { request(ConquestBetInfoReq{groupId}); }
  void reqConquestBetReq(std::int32_t groupId, std::int32_t side, std::int32_t costType) {
    requestOnce<ConquestBetRsp>(ConquestBetReq{groupId, side, costType}, groupId);
  }
  void reqConquestBetRecord() { request(ConquestBetRecordReq{}); }
  void reqConquestBetReward(std::int32_t groupId) {
    requestOnce<ConquestBetRewardRsp>(ConquestBetRewardReq{groupId}, groupId);
  }
  void reqConquestRewardInfo() { request(ConquestRewardInfoReq{}); }

  // Troops count from 1. The current one is the one that is being edited.
  const CorpsWarTroop& getArmyInfoByIndex(int index) const;
  bool hasArmyInfo() const { return _session->hasTroops; }
  int getCurIndex() const { return _session->current; }
  void setCurIndex(int index);
  Committed getCommitted(int index) const;  // what the other two troops hold

  std::int64_t getMyScore() const { return _session->score; }
  std::int32_t getShopBuyCount(std::int32_t key) const;

  void reqConquestArmyInfo() { request(ConquestArmyInfoReq{}); }
  void reqConquestArmyModify(int index, const CorpsWarTroop& troop);
  void reqConquestStoreInfo() { request(ConquestStoreInfoReq{}); }
  void reqConquestStoreBuy(std::int32_t key) {
    requestOnce<ConquestStoreBuyRsp>(ConquestStoreBuyReq{key}, key);
  }

 private:
  struct Session {
    std::array<CorpsWarTroop, 3> troops;
    bool hasTroops = false, hasStore = false;
    int current = 1;
    std::int64_t score = 0;
    std::map<std::int32_t, std::int32_t> bought;
  };
  // What the server has told of one tournament. Matches are kept by group, in the order in which
  // they came.
  struct Run {
    using Matches = std::map<std::int32_t, std::vector<ConquestMatch>>;
    ConquestInfoRsp info;
    std::map<std::int32_t, std::vector<ConquestReport>> reports;
    std::map<std::int32_t, Ranks> ranks;
    std::map<std::int32_t, RankData> ownRanks;
    std::optional<Matches> table, bets;
    std::map<std::int32_t, ConquestWinner> winners;
    std::optional<ConquestBetRecordRsp> record;
    std::optional<ConquestRewardInfoRsp> rewards;
  };
  struct Moment {
    std::int32_t season = 0, state = 0;
    std::int64_t round = 0;
    bool operator==(const Moment&) const = default;
  };
  void registerAll() override;
  void registerTroopsAndStore();
  void registerMatches();
  void registerBets();
  void followState(const KfzStateNotify& notice);
  void onReport(ConquestReportNotify& push);
  static Run::Matches byGroup(std::vector<ConquestMatch>& matches);

  PerLogin<Session> _session{this};
  PerLogin<Run> _run{this};
  PerLogin<Moment> _moment{this};
};

}  // namespace kite
