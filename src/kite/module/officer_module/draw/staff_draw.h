#pragma once
#include "kite/kit/parts/page_parts.h"
#include "kite/message/officer/adjutant.h"

// The two draw tabs of the officer window, and the pop-ups with their results.
namespace kite {

engine::NodeRef officerDrawPage();
void showOfficerPrizes(const engine::Owner& window, const GeneralDrawRsp& answer);

engine::NodeRef adjutantDrawPage();
void showAdjutantCards(const engine::Owner& window, const GeneralAdjutantDrawRsp& answer);

// What both pop-ups show: after a flash the prizes move from the middle to their places, and then
// the title and `foot` fade in. `shown` is called when all of that is over.
engine::NodeRef prizeStage(Nodes prizes, engine::NodeRef foot, double fadeSeconds,
                           std::function<void()> shown);

}  // namespace kite
