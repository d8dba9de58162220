/*
 * Trains the tactics of officers by counting the player's deeds. Learning pays, puts the tactic
 * into the officer's list and notes in TacticTrainings how often the task's deed had been done by
 * then. After changes, train() measures the progress from that number and marks a tactic as
 * trained once its task is fulfilled. The player can then complete it, or cancel it while it is
 * still in training.
 */
#include "kite/config/commander/breakthrough.h"
#include "kite/message/officer/tactic.h"
#include "kite/rule/officer/tactic.h"
#include "server/answer.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/rows.h"

namespace server {

// By officer and tactic: the count of the task's deed when the training began.
struct TacticTrainings {
  std::map<std::int32_t, std::map<std::int32_t, std::int64_t>> begunAt;
};

namespace {

const Act_RenWuCfg* taskOf(const TacticInfo& tactic) {
  const auto* row = config<JGzhanshuCfg>().find(tactic.id);
  return row ? tacticTask(*row, tactic.lv) : nullptr;
}

std::int64_t deedsFor(Player& p, const Act_RenWuCfg& task) {
  return counted(p.state(), measure(task.deed, task.subject));
}

// The officer, who must have the tactic in this state.
GeneralInfo& holder(Player& p, const auto& request, std::optional<TacticState> state = {}) {
  auto& officer = required(p.get<Officers>().serving, request.commanderId);
  const auto* tactic = findTactic(officer, request.id);
  // Without a state, as when forgetting, it is enough that the officer has the tactic.
  if (!tactic || (state && tactic->state != int(*state))) refuse(Code::Impossible);
  return officer;
}

GeneralTacticLearnRsp learnTactic(Player& p, const GeneralTacticLearnReq& m) {
  auto& info = required(p.get<Officers>().serving, m.commanderId);
  const auto officer = officerView(info);
  const auto* row = config<JGzhanshuCfg>().find(m.id);
  if (!officer || !row || info.qual < tacticQuality || m.index < 1 || m.index > tacticSlots ||
      tacticLimit(*officer, *row) != TacticLimit::None)
    refuse(Code::Impossible);
  // A new tactic needs an empty slot; a known one stays in its own.
  const auto* held = findTactic(info, m.id);
  const auto level = held ? held->lv : 0;
  const auto* task = tacticTask(*row, level);
  // For a new tactic both sides must be null, which means an empty slot. For a known one both must
  // be the same entry, so a tactic in slot 2 cannot be trained in slot 1.
  if (!task || held != tacticInSlot(info, m.index) ||
      (held && held->state != int(TacticState::Idle)))
    refuse(Code::Impossible);

  payOfficerCost(p, tacticPrice(*officer->cfg, *row, level));
  startTactic(info, m.id, m.index);
  // Replaces the number from any earlier training, so that deeds done before this one do not
  // count.
  p.get<TacticTrainings>().begunAt[m.commanderId][m.id] = deedsFor(p, *task);
  return {m.id, m.commanderId, m.index};
}

// Brings every running training up to date with the player's deeds.
void train(Player& p) {
  // Changes are gathered by reading only, and the officers are opened for writing just when there
  // is something to store.
  GeneralTacticNotify news;
  for (const auto& [officerId, begunAt] : p.read<TacticTrainings>().begunAt) {
    for (auto tactic : p.read<Officers>().serving.at(officerId).tacticList) {
      const auto* task = tactic.state == int(TacticState::Training) ? taskOf(tactic) : nullptr;
      if (!task || !begunAt.contains(tactic.id)) continue;
      // If training began at 40 deeds and the task asks for 10, a count of 47 gives 7, and 55
      // gives 10.
      const auto value = std::min(deedsFor(p, *task) - begunAt.at(tactic.id), task->canshu);
      // Progress never goes back, and a run that finds nothing new stores and sends nothing.
      if (value <= tactic.value) continue;
      tactic.value = value;
      if (value >= task->canshu) tactic.state = int(TacticState::Trained);
      news.tacticList.push_back(tactic);
    }
  }
  if (news.tacticList.empty()) return;
  for (const auto& tactic : news.tacticList) {
    // The entry is sure to be found, as the copy was taken from this list in the loop above.
    auto& held = p.get<Officers>().serving.at(tactic.commanderId).tacticList;
    *std::ranges::find(held, tactic.id, &TacticInfo::id) = tactic;
  }
  p.push(news);
}

const Feature tactics([] {
  afterChange(train);
  answer<GeneralTacticLearnReq>(learnTactic);
  answer<GeneralTacticCancelReq>([](Player& p, auto& m) {
    cancelTactic(holder(p, m, TacticState::Training), m.id);
    return GeneralTacticCancelRsp{m.id, m.commanderId};
  });
  answer<GeneralTacticForgetReq>([](Player& p, auto& m) {
    forgetTactic(holder(p, m), m.id);
    return GeneralTacticForgetRsp{m.id, m.commanderId};
  });
  answer<GeneralTacticCompleteReq>([](Player& p, auto& m) {
    completeTactic(holder(p, m, TacticState::Trained), m.id);
    did(p, Deed::TacticRaised, 1, m.commanderId);
    return GeneralTacticCompleteRsp{m.id, m.commanderId};
  });
});

}  // namespace
}  // namespace server
