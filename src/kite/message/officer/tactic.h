#pragma once
#include "kite/message/officer/officer.h"

// Tactics. `id` is the tactic, `commanderId` the officer.
namespace kite {

// Learns a new tactic, or starts training the next level of one.
struct GeneralTacticLearnReq {
  std::int32_t id = 0;
  std::int32_t commanderId = 0;
  std::int32_t index = 0;  // slot, 1 to 3
};

struct GeneralTacticLearnRsp {
  std::int32_t id = 0;
  std::int32_t commanderId = 0;
  std::int32_t index = 0;  // slot, 1 to 3
};

// Stops the training. Nothing is refunded.
struct GeneralTacticCancelReq {
  std::int32_t id = 0;
  std::int32_t commanderId = 0;
};

struct GeneralTacticCancelRsp {
  std::int32_t id = 0;
  std::int32_t commanderId = 0;
};

struct GeneralTacticForgetReq {
  std::int32_t id = 0;
  std::int32_t commanderId = 0;
};

struct GeneralTacticForgetRsp {
  std::int32_t id = 0;
  std::int32_t commanderId = 0;
};

// Claims a level whose training task is done.
struct GeneralTacticCompleteReq {
  std::int32_t id = 0;
  std::int32_t commanderId = 0;
};

struct GeneralTacticCompleteRsp {
  std::int32_t id = 0;
  std::int32_t commanderId = 0;
};

struct GeneralTacticNotify {
  std::vector<TacticInfo> tacticList;
};

}  // namespace kite
