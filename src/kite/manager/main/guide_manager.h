#pragma once
#include <map>
#include <optional>

#include "kite/game/base_manager.h"

namespace kite {

namespace GameDef {
constexpr std::int32_t MANDATORY_GUIDE_ID = 100001;
}

// Where the player stands in the guides for newcomers.
class GuideManager final : public BaseManager {
 public:
  static constexpr std::int32_t none = -1;
  std::int32_t getCurGuideId() const { return _session->guideId; }
  // The first steps of a newcomer, in which some things go without questions.
  bool isBeginning() const {
    const auto id = getCurGuideId();
    return (id >= 0 && id <= 20) || id == GameDef::MANDATORY_GUIDE_ID;
  }
  void saveCurGuideId(std::int32_t id) { _session->guideId = id; }  // here only
  // Keeps the step on the server too. Steps count from 1.
  void reqSaveGuide(std::int32_t guideId, std::int32_t step, std::int32_t operateId);
  std::int32_t getGuideCompleteIndex(std::int32_t guideId) const;  // the last step that was saved
  bool isGuideComplete(std::int32_t guideId) const {               // it has begun, and runs no more
    return getGuideCompleteIndex(guideId) > 0 && getCurGuideId() != guideId;
  }

  // The guide that a function (YinDaogongnengCfg) ties to a key.
  static std::optional<std::int32_t> getYinDaoFuncCfg(std::int32_t function, std::int32_t key);
  // The guide after a victory waits here while the troops screen is open.
  void saveBattleGuideId(std::optional<std::int32_t> id) { _session->battleGuideId = id; }
  std::optional<std::int32_t> getBattleGuideId() const { return _session->battleGuideId; }

  bool isOut() const { return _session->isOut; }  // of the area for newcomers
  void reqOut();
  bool isCreateRole() const { return _session->isCreateRole; }

 private:
  struct Session {
    std::int32_t guideId = none;
    std::optional<std::int32_t> battleGuideId;
    std::map<std::int32_t, std::int32_t> completed;  // the last step of each guide
    bool isOut = false, isCreateRole = true;
  };
  void registerAll() override;
  void complete(std::int32_t guideId, std::int32_t step);

  PerLogin<Session> _session{this};
};

}  // namespace kite
