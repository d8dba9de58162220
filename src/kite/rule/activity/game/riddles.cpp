/*
 * Keeps the state of the lantern riddles and judges typed answers. The open riddle is the first
 * row of detailList, which openRiddle reads and closeRiddle empties after an answer. Lanterns are
 * counted in the parameters, and the same counts decide whether any are left over. isRight
 * compares answers only after plain has brought both sides to one form.
 */
#include "kite/rule/activity/game/riddles.h"

#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/game/ids.h"

namespace kite::activity {
namespace {

// An answer closes the riddle, right or wrong. A call for help and the rank reward leave it open.
bool closeRiddle(const ActRewardDrawRsp& claim, ActivityState& state) {
  // With the list empty, openRiddle returns 0.
  if (claim.type == AnswerRiddle) state.detail.detailList.clear();
  // The rank reward is known by its index, the other two by their type.
  return claim.type == AnswerRiddle || claim.type == AskForHelp || claim.index == riddleRank;
}

std::string tellOfAnswer(const ActRewardDrawRsp& claim) {
  // Help comes first, since param1 is read as a verdict only for an answer.
  if (claim.type == AskForHelp) return "activity_1655";
  if (claim.type != AnswerRiddle) return {};
  return claim.param1 == rightAnswer   ? "activity_1651"
         : claim.param1 == wrongAnswer ? "activity_1652"
                                       : "";
}

bool hasLanterns(const ActivityState& state) {
  return lanternsOf(state, 1) > 0 || lanternsOf(state, 2) > 0;
}

// The state of the rank reward stands in the rank rows, so emptying detailList in closeRiddle does
// not touch it.
const ActivityRow riddles({.id = GameDef::YYHD_ACT_12141_ID,
                           .period = Period::Phases,
                           .parts = {OwnPart{.tab = "activity_1642"},
                                     Ranks{.tab = "activity_1643",
                                           .bandsTab = "activity_1207",
                                           .counts = own("points"),
                                           .pace = 60,
                                           .claimKey = riddleRank,
                                           .isInRankRows = true,
                                           .scoreIn = 1}},
                           .claimed = closeRiddle,
                           .claimTip = tellOfAnswer,
                           .leftovers = {"leftover_lanterns", hasLanterns}});

// "The  Moon!" becomes "the moon " in the loop, then "the moon", and at last "moon".
std::string plain(std::string_view answer) {
  std::string words;
  for (char c : answer) {
    const bool isBlank = c == ' ' || c == '.' || c == '!' || c == '?';
    if (!isBlank) {
      // Only the letters A to Z change; other bytes pass as they are, which keeps UTF-8 text
      // whole.
      words += c >= 'A' && c <= 'Z' ? char(c + 'a' - 'A') : c;
    } else if (!words.empty() && words.back() != ' ') {
      words += ' ';
    }
  }
  if (words.ends_with(' ')) words.pop_back();
  // The blank belongs to the article, so "another" keeps its beginning. At most one article goes.
  for (std::string_view article : {"a ", "an ", "the "})
    if (words.starts_with(article)) return words.substr(article.size());
  return words;
}

}  // namespace

std::int32_t openRiddle(const ActivityState& state) {
  const auto& rows = state.detail.detailList;
  return rows.empty() ? 0 : rows.front().index;
}

std::int64_t lanternsOf(const ActivityState& state, int kind) {
  // Kind 1 is parameter 2 and kind 2 is parameter 3. Negative numbers count as none.
  return std::max<std::int64_t>(state.param(1 + kind), 0);
}

bool isRight(const qiangdaCfg& question, std::string_view answer) {
  const auto given = plain(answer);
  // An answer of blanks and marks alone is wrong, even if the list of answers has an empty entry.
  if (given.empty()) return false;
  std::string_view left = question.daan;
  // Answers are separated by slashes. For "sun/moon" the first pass compares "sun" and cuts four
  // characters, and the second finds no slash and compares the rest, "moon".
  for (std::size_t end = 0; end != left.npos; left.remove_prefix(end + 1)) {
    end = left.find('/');
    if (plain(left.substr(0, end)) == given) return true;
    if (end == left.npos) break;
  }
  return false;
}

}  // namespace kite::activity
