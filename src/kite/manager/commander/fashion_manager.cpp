/*
 * Keeps the uniforms, name frames and chat bubbles that the server reports for this login, and
 * feeds the uniform in use into the unit properties.
 */
#include "kite/manager/commander/fashion_manager.h"

#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/unit_properties.h"
#include "kite/rule/armory/unit_bonus.h"

namespace kite {

void FashionManager::registerAll() {
  on<FashionInfoRsp>([this](auto& info) {
    // The list replaces the old one, so a uniform missing from it is no longer owned.
    _skins->owned.clear();
    for (const auto& [id, seconds] : info.fashionList) _skins->owned[id] = {seconds};
    _skins->inUse = info.usingId;
  });
  on<FashionExchangeRsp>(
      [this](auto& bought) {
        // The duration comes from the table; without a row no countdown is stored.
        if (const auto* row = config<FashionPropCfg>().find(bought.id))
          _skins->owned[bought.id] = {row->seconds()};
        // Buying the uniform in use again leaves none in use until FashionUseRsp names one.
        if (_skins->inUse == bought.id) _skins->inUse = 0;
      },
      tip("fashion_8"));
  on<FashionUseRsp>(set(_skins->inUse, &FashionUseRsp::id));
  the<UnitProperties>().add([this](PropertySum& sum) { addFashion(sum, _skins->inUse); });

  on<PlayerNameBoxInfoRsp>(set(_frames->owned, &PlayerNameBoxInfoRsp::boxList));
  on<PlayerNameBoxNotify>(set(_frames->newCount, &PlayerNameBoxNotify::num));
  on<PlayerNameBoxSetRsp>(set(*_lastResult, &PlayerNameBoxSetRsp::result));
  on<PlayerChatBoxInfoRsp>(set(_bubbles->owned, &PlayerChatBoxInfoRsp::boxList));
  on<PlayerChatBoxRedNotify>(set(_bubbles->newCount, &PlayerChatBoxRedNotify::num));
  on<PlayerChatBoxSetRsp>(set(*_lastResult, &PlayerChatBoxSetRsp::result));
}

double FashionManager::getFashionRemainTime(std::int32_t id) const {
  const auto found = _skins->owned.find(id);
  if (found == _skins->owned.end()) return -1;
  const auto& [sent, at] = found->second;
  // With 100 seconds sent at 40, the time 70 gives 100 - (70 - 40) = 70, and 150 gives -10.
  return sent == 0 ? 0 : double(sent) - (getTimerS() - at);
}

const ManagerRow<FashionManager> fashionManagerRow;

}  // namespace kite
