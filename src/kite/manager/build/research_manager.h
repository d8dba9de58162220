#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/build/research.h"
#include "kite/message/build/timer.h"
#include "kite/rule/build/research.h"

namespace kite {

// The research lab: technologies, agents and scientists.
class ResearchManager final : public BaseManager {
 public:
  enum class TechState : std::uint8_t { Ready, Short, Locked, Maxed };
  struct TechEntry {
    ResearchListInfo info;  // at level 0 if the server never reported it
    TechState state = TechState::Ready;
  };
  // Running research first, then what is open, what is at its highest level, and what is locked.
  std::vector<TechEntry> getTechList() const;
  std::vector<TechEntry> getFutureList() const;
  TechEntry getTechEntry(std::int32_t id) const;
  const ResearchListInfo* getTechInfo(std::int32_t id) const { return _session->techs.find(id); }
  std::int32_t getTechLevel(std::int32_t id) const;
  std::int32_t getCurTechId() const { return _session->currentTech; }
  std::optional<Timer> getTimer(std::int32_t id) const;  // none unless it is being researched
  Needs getTechNeeds(std::int32_t id) const;             // of its next level
  std::int64_t getNeedTime(std::int64_t time, std::int32_t lv, std::int64_t actPer = 0) const;
  std::int64_t getListMax() const;
  int getCurListNum() const;
  bool isTechCanHelp() const;
  double getAddExp() const;  // in percent

  const ResearchListInfo* getAngentInfo(std::int32_t id) const { return _session->agents.find(id); }
  std::int32_t getCurAngentId() const { return _session->currentAgent; }
  std::int32_t getAgentRemainNum() const { return _session->missionsLeft; }
  bool hasAgentBack() const;
  int getAgentCount() const;  // agents that are back, and one more if another can be sent
  int getAgentBadge() const;  // the same, but 0 before the lab has unlocked an agent
  static std::int64_t getLabUpgradeNeed(std::int32_t lv);

  bool isScientistActived(std::int32_t id) const { return _session->scientists.contains(id); }
  int countTechsAtLevel(std::int32_t level) const;
  bool isScientistCanActive(int num, std::int32_t needLv) const {
    return countTechsAtLevel(needLv) >= num;
  }

  void markHelped(std::int32_t id);  // the corps has been asked
  void reqResearchList() { request(ResearchListReq{}); }
  void reqTech(std::int32_t skillId);
  void reqTechSpeed(std::int32_t id);
  void reqTechCancel(std::int32_t id);
  void reqAgent(std::int32_t id);
  void reqReceiveAgent(std::int32_t id);
  void reqExchangeReward(std::int32_t id, std::int32_t rewardId);
  void reqActiveScientist(std::int32_t id, Pay pay = Pay::Items);

 private:
  struct Session {
    KeyedList<ResearchListInfo> techs{{.key = &ResearchListInfo::id}};
    KeyedList<ResearchListInfo> agents{{.key = &ResearchListInfo::id}};
    std::set<std::int32_t> scientists;
    std::int32_t currentTech = 0, currentAgent = 0, missionsLeft = 0;
  };
  void registerAll() override;
  void store(const ResearchListInfo& record);
  void onResearchListNotify(ResearchListNotify& push);
  void announceEnd(const ResearchListInfo& record) const;

  PerLogin<Session> _session{this};
};

}  // namespace kite
