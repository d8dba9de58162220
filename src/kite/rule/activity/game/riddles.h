#pragma once
#include "kite/config/chat/chat.h"
#include "kite/rule/activity/state.h"

// Lantern riddles. A lantern of the first kind holds a riddle with four answers to choose from; the
// answer to one of the second kind is typed.
namespace kite::activity {

// The requests are claims. `type` tells what is asked for, and `subIndex` the kind of the lantern.
enum RiddleRequest : std::int32_t { OpenRiddle = 11, AnswerRiddle, AskForHelp };
inline constexpr std::int32_t firstLantern = 11, lanternKinds = 2;
inline constexpr auto rightAnswer = "202", wrongAnswer = "404";

inline constexpr std::int32_t riddleRank = 200;  // the row of the rank reward
inline constexpr std::int64_t riddlesOver = 2;   // its value once no lantern can be opened

inline bool isTypedRiddle(const qiangdaCfg& question) {
  return question.leixing == qiangdaCfg::typedRiddle;
}
// The riddle that is open; 0: none is.
std::int32_t openRiddle(const ActivityState& state);
std::int64_t lanternsOf(const ActivityState& state, int kind);
// A letter for a choice; typed answers may differ in capitals, blanks and articles.
bool isRight(const qiangdaCfg& question, std::string_view answer);

}  // namespace kite::activity
