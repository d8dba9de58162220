#pragma once
#include "kite/game/base_manager.h"
#include "kite/game/report_box.h"
#include "kite/message/arena/arena.h"

namespace kite {

// The player's reports of one read type: those of the arena, or those of fair play. Both use the
// same messages, and each box acts only on its own.
class ArenaReports final : public BaseManager {
 public:
  explicit ArenaReports(ArenaReadType readType) : _readType(readType) {}

  // Unread ones first, then the newest first, as they were when the list arrived.
  const std::vector<ArenaReportBrief>& list() const { return _box->briefs(); }
  int unread() const { return _box->unread(); }
  const ArenaReportDetail* getReportDetail(std::int64_t id) const { return _box->detail(id); }
  void replace(const std::vector<ArenaReportBrief>& briefs);

  // Id 0 stands for all reports.
  void reqRead(std::int64_t id) {
    requestOnce<ArenaReadReportRsp>(ArenaReadReportReq{id, _readType}, id);
  }
  void reqDelete(std::int64_t id) {
    requestOnce<ArenaDelReportRsp>(ArenaDelReportReq{id, _readType}, id);
  }

 private:
  using Box = ReportBox<ArenaReportBrief, ArenaReportDetail, &ArenaReportBrief::challengeTime,
                        &ArenaReportBrief::readStatus>;
  void registerAll() override;
  void onRead(ArenaReadReportRsp& answer);
  void onDeleted(ArenaDelReportRsp& answer);

  const ArenaReadType _readType;
  PerLogin<Box> _box{this};
};

ArenaReports& arenaReportsOf(std::int32_t readType);

// The name from the table of arena robots, or for anybody else the name that was sent.
std::string arenaNameOf(std::int64_t id, std::string sentName);

}  // namespace kite
