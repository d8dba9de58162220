#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"

namespace kite {

// Announcements. A notice span names one and brings the values for its text.
struct GongGaoCfg {
  static constexpr std::int32_t recruitment = 1, freeText = 99;
  std::int32_t id = 0;
  std::string title, content;  // text keys; the content may hold spans
  std::int32_t show = 0;       // 1: it also scrolls through the ticker
  std::string bg;              // color of the ticker behind it; empty: black
};

// Questions of the chat quiz, and riddles.
struct qiangdaCfg {
  static constexpr std::int32_t remark = 1, withAnswers = 3, riddle = 11, typedRiddle = 12,
                                untitled = 99;
  std::int32_t id = 0;
  std::int32_t leixing = remark;                            // one of the kinds above
  std::string neirong, answerA, answerB, answerC, answerD;  // text keys
  // The letter of the right answer. That of a typed riddle in words, perhaps in several:
  // "map/chart".
  std::string daan;

  bool isQuestion() const { return leixing != remark && leixing != untitled; }
  bool hasAnswers() const { return leixing == withAnswers || leixing == riddle; }
  bool isRiddle() const { return leixing == riddle || leixing == typedRiddle; }
};

// The hours of the chat quiz, in row 1.
struct qiangdaqitaCfg {
  std::int32_t id = 0;
  std::vector<std::int32_t> time;  // daily start times, written as HHMM
  std::int32_t chixu = 0;          // seconds that it lasts
  std::int32_t fayanjiange = 1;    // seconds between a player's world messages meanwhile
};

// The ids run from 1 without a gap.
struct EmojiCfg {
  std::int32_t id = 0;
  std::string file;        // a painted face, or the name of an icon
  std::string word;        // stands for it in the edit box
  std::int32_t pinlv = 0;  // how often it bounces when it appears
  std::int32_t color = 5;  // of an icon, as a quality

  void check(TableCheck& check) const { check.exists("EmojiCfg", id - 1); }
};

}  // namespace kite
