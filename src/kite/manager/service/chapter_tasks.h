#pragma once
#include "kite/config/service/task.h"
#include "kite/game/base_manager.h"
#include "kite/kit/parts/rewards.h"
#include "kite/message/service/task.h"

namespace kite {

// The chapters of tasks that new players work through, one at a time.
class ChapterTasks final : public BaseManager {
 public:
  struct ChapterState {
    std::int32_t index = 0, state = 0, rewardState = 0, open = 0;
  };

  const ChapterState& getChapterTaskStateInfo() const { return _session->chapter; }
  std::vector<TaskRecord> getChapterTasks() const;  // claimable ones first, claimed ones last
  Claim getChapterClaim() const;                    // of the chapter's own reward
  // The chapter that waits to be activated; 0: none.
  std::int32_t getChapterToActivate() const;

  void reqChapterTaskActiveReq(std::int32_t chapter) {
    requestOnce<ChapterTaskActiveRsp>(ChapterTaskActiveReq{chapter});
  }
  enum class Reward : std::int32_t { OfTask, OfChapter };
  void reqChapterTaskCollectReq(Reward reward, std::int32_t id) {
    requestOnce<ChapterTaskCollectRsp>(ChapterTaskCollectReq{std::int32_t(reward), id}, id);
  }

 private:
  struct Session {
    KeyedList<TaskRecord> tasks{{.key = &TaskRecord::id}};
    ChapterState chapter;
  };
  void registerAll() override;
  void showIcon();

  PerLogin<Session> _session{this};
};

}  // namespace kite
