#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/commander/commander.h"

namespace kite {

// The square of the base: its decoration, and the quiz question that waits there. 0 means none.
class BaseSquare final : public BaseManager {
 public:
  static constexpr std::int32_t landmark = 126;  // among the things of the scene
  std::int32_t getDecoration() const { return *_decoration; }
  std::string getSquareModel() const;  // as it is drawn
  void reqPlayerDecorate(std::int32_t id) {
    requestOnce<PlayerDecorateNotify>(PlayerDecorateReq{id}, id);
  }
  std::int32_t getTuMuId() const { return _quiz->pending; }
  // Seconds to answer it; 0: the time begins when it is opened.
  double getTimeLeft() const { return _quiz->leftTime.left(); }
  // Replies, and the end of the window, mean the question that waited when it was opened. One
  // that has come since stays untouched.
  void reqAskAnswerOpenReq();
  void reqAskAnswerReplyReq(std::int32_t answerId);

 private:
  void registerAll() override;
  void showSquare() const;

  struct Quiz {
    std::int32_t pending = 0, opened = 0;
    Countdown leftTime;
  };
  PerLogin<std::int32_t> _decoration{this};
  PerRole<Quiz> _quiz{this};
};

}  // namespace kite
