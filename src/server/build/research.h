#pragma once
#include "kite/message/build/research.h"
#include "kite/rule/build/research.h"
#include "server/player.h"

namespace server {

struct Research {
  std::map<std::int32_t, std::int32_t> levels;  // by technology
  std::int32_t scientist = 0;                   // the highest; all before it are active too
  kite::ResearchListInfo agent;                 // the one who is out or back; id 0: nobody
  std::int32_t missionsLeft = kite::missionsPerDay;
};

std::int32_t techLevel(const State& role, std::int32_t tech);
// What research adds to the experience from battles, in 1/10000.
std::int64_t experienceBonus(const State& role);

// An activity that makes research cheaper or faster says so here; rates are in 1/10000.
struct ResearchSale {
  std::int64_t discount = 0, speed = 0;
};
void researchSale(std::function<ResearchSale(Player& p)> sale);

}  // namespace server
