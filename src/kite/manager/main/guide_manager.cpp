#include "kite/manager/main/guide_manager.h"

#include "engine/log.h"
#include "kite/config/main/guide.h"
#include "kite/config/table.h"
#include "kite/event/event_name.h"
#include "kite/message/login/login.h"
#include "kite/message/main/guide.h"

namespace kite {

void GuideManager::registerAll() {
  on<PlayerLoginRes>([this](auto& record) {
    _session->guideId = record.guideId == 0 ? 1 : record.guideId;
    _session->isOut = record.isOut == 1;
    _session->isCreateRole = record.isCreateRole == 0;
    _session->completed.clear();
    for (const auto& [guideId, step] : record.guidList) complete(guideId, step);
  });
  on<EventName::BACK_KEY>([this](auto& key) { key.toPhone |= getCurGuideId() > 0; });
}

void GuideManager::complete(std::int32_t guideId, std::int32_t step) {
  auto& last = _session->completed[guideId];
  last = std::max(last, step);
}

void GuideManager::reqSaveGuide(std::int32_t guideId, std::int32_t step, std::int32_t operateId) {
  if (guideId == 0) return engine::logLine("There is no guide 0");
  saveCurGuideId(guideId);
  request(SaveGuideStepReq{guideId, step, operateId});
  complete(guideId, step);
}

std::int32_t GuideManager::getGuideCompleteIndex(std::int32_t guideId) const {
  const auto found = _session->completed.find(guideId);
  return found == _session->completed.end() ? 0 : found->second;
}

std::optional<std::int32_t> GuideManager::getYinDaoFuncCfg(std::int32_t function,
                                                           std::int32_t key) {
  if (const auto* row = config<YinDaogongnengCfg>().find(function))
    for (const auto& pair : row->gongneng)
      if (pair.key == key) return pair.guide;
  return {};
}

void GuideManager::reqOut() {
  request(GuideOutVillageReq{.type = 1, .value = 1});
  _session->isOut = true;
}

const ManagerRow<GuideManager> guideManagerRow{Hears::Late};

}  // namespace kite
