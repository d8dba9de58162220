/*
 * Keeps the square of the base drawn to match its decoration, its level and a waiting quiz
 * question. Messages and events that change these end in showSquare, which hands the scene the
 * complete landmark again. The quiz remembers both the waiting question and the one last opened,
 * and comparing them protects a question that arrives in between.
 */
#include "kite/manager/commander/base_square.h"

#include "kite/config/commander/city.h"
#include "kite/event/commander/commander.h"
#include "kite/event/role/role.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/rule/common.h"

namespace kite {

void BaseSquare::registerAll() {
  const auto show = [this] { showSquare(); };
  on<PlayerDecorateNotify>(set(*_decoration, &PlayerDecorateNotify::type), show);
  on<AskAnswerInfoNotify>(set(_quiz->pending, &AskAnswerInfoNotify::id),
                          set(_quiz->leftTime, &AskAnswerInfoNotify::leftTime), show);
  on<AskAnswerReplyRsp>(received());
  on<EventName::ZHU_CHENG_ANSWER_OVER>(
      [this] {
        // Opened is reset in any case. If question 5 was opened and still waits, it is cleared; if
        // 8 has replaced it, 8 stays and keeps its sign.
        if (std::exchange(_quiz->opened, 0) == _quiz->pending) _quiz->pending = 0;
      },
      show);
  on<EventName::FRD_ACTIVE_LEVEL>(show);
  on<EventName::SCENE_BUILDING_TAPPED>([this](auto& tapped) {
    if (tapped.id != landmark) return;
    getTuMuId() != 0 ? open(HoldAnswerMod{}) : open(ProsperityMod{});
  });
  askAt(When::Entry, PlayerDecorateInfoReq{});
}

std::string BaseSquare::getSquareModel() const {
  const auto* decoration = config<ZhuangShiCfg>().find(getDecoration());
  return decoration ? decoration->model : "square";
}

void BaseSquare::showSquare() const {
  the<SceneManager>().setLandmark({.id = landmark,
                                   .at = {float(commonCfg("squareX")), float(commonCfg("squareY"))},
                                   .kind = getSquareModel(),
                                   .level = std::int32_t(role().fanRongLv),
                                   .name = getLang("prosperity_square"),
                                   .sign = getTuMuId() != 0 ? "help" : ""});
}

void BaseSquare::reqAskAnswerOpenReq() {
  // Without this step opened would differ from the waiting question, and reqAskAnswerReplyReq
  // would drop the reply.
  _quiz->opened = _quiz->pending;
  request(AskAnswerOpenReq{});
}

void BaseSquare::reqAskAnswerReplyReq(std::int32_t answerId) {
  // With 5 opened and 8 now waiting, nothing is sent, so an answer meant for 5 cannot count for 8.
  if (_quiz->opened == _quiz->pending) request(AskAnswerReplyReq{answerId});
}

}  // namespace kite
