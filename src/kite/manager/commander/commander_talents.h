#pragma once
#include <array>
#include "kite/game/base_manager.h"
#include "kite/message/commander/commander.h"
#include "kite/rule/commander/talent.h"

namespace kite {

// The commander's talents and the points left to spend. A talent never learned has level 0.
class CommanderTalents final : public BaseManager {
 public:
  std::int32_t getTalentInfo(std::int32_t talent) const;
  const TalentLevels& getTalentInfo() const { return _talents->levels; }
  std::int32_t getTalentPoint(Points points) const;    // none for the tree while it is closed
  bool hasTalentPoints() const;                        // that some talent can take
  std::int32_t mostPoints(std::int32_t talent) const;  // that this one can take now
  bool canRaise(std::int32_t talent) const { return mostPoints(talent) > 0; }
  bool getTalentReset() const { return _talents->resetCosts; }
  void reqTalentAddPointReq(std::int32_t talent, std::int32_t points = 1) {
    requestOnce<TalentAddPointRsp>(TalentAddPointReq{talent, points}, talent);
  }
  void reqTalentResetReq(TalentTree tree = TalentTree::Units) {
    requestOnce<TalentResetRsp>(TalentResetReq{std::int32_t(tree)});
  }

 private:
  void registerAll() override;
  void onTalentReset(TalentResetRsp& reset);
  template <class Message>
  void countPoints(Message& message) {
    _talents->points = {message.dbPoint, message.weaponPoint, message.tupoPoint};
  }

  struct Talents {
    TalentLevels levels;
    std::array<std::int32_t, 3> points{};  // left, by Points
    bool resetCosts = false;
  };
  PerLogin<Talents> _talents{this};
};

}  // namespace kite
