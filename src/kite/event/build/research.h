#pragma once
#include <cstdint>
#include <set>

// The research lab, the refit plant and the workshop.
namespace kite {

struct ResearchMod {
  enum Page : std::int32_t { Technologies = 1, Future, Agents, Exchange, Scientists };
  std::int32_t index = 0;  // 1: the future technologies, as the building's ring asks for them
  std::int32_t page = 0;
  std::int32_t itemId = 0;  // what the player came from in the bag
};
struct ResearchTechMod {
  std::int32_t id = 0;
};
struct ResearchRewardMod {
  std::int32_t id = 0;
};
struct RepackMod {
  std::int32_t index = 0;  // the line, which is the kind of units
  std::int32_t id = 0;
};
struct RemodelMod {};
struct RemodelSkillMod {
  std::int32_t id = 0;
};
struct DiyMod {
  std::int32_t item = 0;    // the goods to begin with
  std::int32_t itemId = 0;  // or a material: the window begins with goods that are made of it
};

namespace EventName {

struct RESEARCH_TECH_LIST_CHANGE {};
struct RESEARCH_AGENT_LIST_CHANGE {
  std::set<std::int32_t> ids;
};
// Question: what an activity does for research, in 1/10000.
struct RESEARCH_BONUS {
  std::int64_t discount = 0, speed = 0;
};

}  // namespace EventName
}  // namespace kite
