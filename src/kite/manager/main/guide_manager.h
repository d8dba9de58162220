#pragma once
#include <map>
#include <optional>

#include "kite/config/main/guide.h"
#include "kite/event/main/guide.h"
#include "kite/game/base_manager.h"

namespace kite {

namespace GameDef {
constexpr std::int32_t MANDATORY_GUIDE_ID = 100001;
}

// Where the player stands in the guides. "GuideMod" shows them.
class GuideManager final : public BaseManager {
 public:
  static constexpr std::int32_t none = -1;

  std::int32_t getCurGuideId() const { return _session->guideId; }
  std::int32_t getCurIndex() const { return _session->step; }  // from 1
  // The first steps of a newcomer, in which some things go without questions.
  bool isBeginning() const {
    const auto id = getCurGuideId();
    return (id >= 0 && id <= 20) || id == GameDef::MANDATORY_GUIDE_ID;
  }
  // Whether the player can tap only where the guide leads. While it waits for something, such as
  // the repair of units, they can do anything.
  bool isPointing() const { return _session->isPointing && _session->guideId != none; }
  void notePointing(bool isPointing) { _session->isPointing = isPointing; }
  // While a forced guide runs, features hold their pop-ups back.
  bool isInStrengthGuide() const;
  static bool isLesson(std::int32_t guideId);  // it is not forced, and explains a feature
  void saveCurGuideId(std::int32_t id) { _session->guideId = id, _session->step = 1; }  // here only
  void reqSaveGuide(std::int32_t guideId, std::int32_t step, std::int32_t operateId);   // and there
  // The highest step that was saved.
  std::int32_t getGuideCompleteIndex(std::int32_t guideId) const;
  bool isGuideComplete(std::int32_t guideId) const;

  // The operation of a guide's step; none if either has no row.
  static const YinDaoxiCfg* getStepCfg(std::int32_t guideId, std::int32_t step);
  // The guide that a function (YinDaogongnengCfg) ties to a key.
  static std::optional<std::int32_t> getYinDaoFuncCfg(std::int32_t function, std::int32_t key);

  // Decides where a guide goes on that was interrupted, or which one begins if none runs.
  void checkDiaoXian();
  // Announces a new building, after the forced guide if one runs. Without a type, it announces the
  // one that had to wait.
  void toOpenNewBuilding(std::optional<std::int32_t> jiesuoType = {});
  static void toAddFirstResourceGuide();
  static void toAddAtkPlayerGuide();
  // The guide after a victory waits here while the troops screen is open.
  void saveBattleGuideId(std::optional<std::int32_t> id) { _session->battleGuideId = id; }
  std::optional<std::int32_t> getBattleGuideId() const { return _session->battleGuideId; }

  // The rest of a lesson that goes on once nothing lies over the main screen.
  PerRole<std::optional<EventName::ADD_GUIDE>> postponed{this};

  bool isOut() const { return _session->isOut; }  // of the area for newcomers
  std::int32_t getfirstAnswer() const { return _session->firstAnswer; }
  bool isCreateRole() const { return _session->isCreateRole; }
  void reqOut();
  void reqAnswerFirst(std::int32_t value);
  void reqGuideReward();
  void reqGuideStuckDeathReq(std::int32_t guideId);

 private:
  struct Session {
    std::int32_t guideId = none, step = 1, firstAnswer = 0;
    std::optional<std::int32_t> battleGuideId, heldBuilding;
    std::map<std::int32_t, std::int32_t> completed;  // the highest step of each guide
    bool isOut = false, isCreateRole = true, isPointing = false;
  };
  void registerAll() override;
  void complete(std::int32_t guideId, std::int32_t step);
  bool checkSpecialId(std::int32_t id, std::int32_t battle) const;

  PerLogin<Session> _session{this};
};

}  // namespace kite
