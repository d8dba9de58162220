/*
 * Applies the server's answers about tactics to the officers' records in the shared roster.
 * Nothing is stored here: requests leave the records as they are, and the answer or a push changes
 * them later.
 */
#include "kite/manager/officer/officer_tactics.h"

#include "kite/event/officer/officer.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/rule/officer/tactic.h"

namespace kite {

void OfficerTactics::registerAll() {
  on<GeneralTacticLearnRsp>(
      patch(_roster, &GeneralTacticLearnRsp::commanderId,
            [](auto& officer, auto& answer) { startTactic(officer, answer.id, answer.index); }));
  on<GeneralTacticCancelRsp>(
      patch(_roster, &GeneralTacticCancelRsp::commanderId,
            [](auto& officer, auto& answer) { cancelTactic(officer, answer.id); }));
  on<GeneralTacticForgetRsp>(
      patch(_roster, &GeneralTacticForgetRsp::commanderId,
            [](auto& officer, auto& answer) { forgetTactic(officer, answer.id); }));
  on<GeneralTacticCompleteRsp>(
      patch(_roster, &GeneralTacticCompleteRsp::commanderId, [](auto& officer, auto& answer) {
        // The record is completed first, so that it is up to date when the window opens.
        completeTactic(officer, answer.id);
        open(NewTacticCompleteMod{answer.id});
      }));
  on<GeneralTacticNotify>(&OfficerTactics::onTacticNotify);
}

// A push only replaces tactics that the officer already holds; it adds none, and entries for
// unknown officers are skipped.
void OfficerTactics::onTacticNotify(GeneralTacticNotify& push) {
  for (const auto& pushed : push.tacticList) {
    auto* officer = _roster.find(pushed.commanderId);
    if (!officer) continue;
    for (auto& held : officer->tacticList)
      if (held.id == pushed.id) held = pushed;
  }
}

// Counts tactics, not officers: two trained ones with one officer and one with another make 3.
int OfficerTactics::getTacticCompleteNum() const {
  std::ptrdiff_t trained = 0;
  for (const auto& officer : _roster.rows())
    trained +=
        std::ranges::count(officer.tacticList, int(TacticState::Trained), &TacticInfo::state);
  return int(trained);
}

}  // namespace kite
