#pragma once
#include "kite/manager/corps/corps_area.h"
#include "kite/message/corps/treasure.h"
#include "kite/rule/corps/treasure.h"

namespace kite {

// The chests of the corps treasure, and what the player may still do with them today.
class TeamTreasureManager final : public CorpsArea {
 public:
  using Chests = std::vector<TreasureChest>;

  Chests getLilst(TreasureList list) const;  // those that need the player come first
  static const JTBZbaoxiangCfg* getByIdBoxCfg(std::int32_t kind);
  static std::string getByIdBoxName(std::int32_t kind);
  static std::int32_t getTreasureDangCi();  // the tier

  // Before the first answer: nothing is used, and no limit is reached.
  Countdown getNextFlushTime() const { return info().nextRefreshSec; }
  std::int32_t getFlushCount() const { return info().reFreshNum; }
  std::int32_t getSurplusHelpCount() const { return info().helpNum; }
  std::int32_t getHelpingCount() const { return info().helpingCount; }
  std::int32_t getExploringCount() const { return info().exploringCount; }
  std::int32_t getSurplusSeekCount() const { return info().exploreNum; }
  bool isSeekingLimit() const;
  bool isFlushLimit() const;
  bool isHelpingLimit() const;
  // Gold for the next one after so many.
  static std::int64_t getFlushCost(std::int32_t count);
  static std::int64_t getHelpCost(std::int32_t count);
  static std::int64_t getSeekCost(std::int32_t count);

  int getCanGetNum() const { return readyIn(MyChests); }
  int getHelpListCanGetNum() const { return readyIn(HelpChests); }
  int getBubbleNum(TreasureList list) const;
  int getBubbleNum() const;  // of all three

  void reqCorpsTreasureInfoReq() { request(CorpsTreasureInfoReq{}); }
  void reqCorpsTreasureListReq(TreasureList list) { request(CorpsTreasureListReq{list}); }
  void reqCorpsTreasureOperaReq(TreasureAction action, const TreasureChest& chest = {});

  // Rewrites a line of the corps's chat that announces a treasure, "<T>announcement#text</T>". The
  // function gives the format of an announcement by its id, or nothing when there is none.
  using Announcements = std::function<std::string(std::int32_t id)>;
  static void chatDataDealWith(std::string& line, const Announcements& announcements);

 private:
  struct Session {
    std::optional<CorpsTreasureInfoRsp> info;
    std::array<Chests, 3> lists;
  };
  void registerArea() override;
  CorpsTreasureInfoRsp info() const;
  const Chests& held(TreasureList list) const { return _session->lists[std::size_t(list) - 1]; }
  int readyIn(TreasureList list) const;

  PerLogin<Session> _session{this};
};

}  // namespace kite
