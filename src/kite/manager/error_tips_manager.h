#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/error.h"

namespace kite {

// Turns the server's refusals into what the player sees: mostly a tip, for some a screen. Features
// need not look at the codes. The texts are "error_" and the code in the language files.
class ErrorTipsManager final : public BaseManager {
 public:
  static std::string getErrorTipsString(std::int32_t code);  // empty: none

 private:
  void registerAll() override;
  void ErrCodeNotifyFun(ErrCodeNotify& refusal);
  void ErrCodeArgNotifyFun(ErrCodeArgNotify& refusal);
};

}  // namespace kite
