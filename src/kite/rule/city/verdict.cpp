/*
 * Picks the verdict through a chain of early returns whose order is the rule: a tile that is
 * fought over in a war comes before ownership, and ownership before protection. Moving a test
 * changes the result for tiles that meet several.
 */
#include "kite/rule/city/verdict.h"

namespace kite {

CityVerdict cityVerdict(CityPopup popup, const ChengShiCfg& city, const MapCityInfo& tile,
                        std::int64_t ownCorps) {
  using enum CityVerdict;
  const bool isWar = tile.isAct != 0 && popup != CityPopup::Peace;
  const bool isPrincipal = getCityShuXingCfg(city.id) != nullptr;
  const bool isProtected = tile.status == TileProtected;
  if (popup == CityPopup::Factory) {
    // A factory without a war ends here, so isWar holds for those that go on.
    if (!isWar) return Unheld;
    if (ownCorps != 0 && tile.zlCorpsId == ownCorps) return Garrison;
  }
  if (isWar && isFoughtOver(tile)) return War;
  if (tile.corpsId == 0) return isWar ? War : Unheld;
  if (popup == CityPopup::Operations && !isPrincipal) return Barred;
  // In the war pop-up, a corps' own city that is not principal falls through to the tests below.
  if (tile.corpsId == ownCorps && (isPrincipal || popup != CityPopup::War)) return Garrison;
  if (popup == CityPopup::War && (isProtected || (!isPrincipal && !isWar))) return Barred;
  if (!isProtected) return isWar ? War : Attack;
  if (popup == CityPopup::Peace && city.kuafu == 1) return Unheld;
  return isWar && city.zhongli == 1 ? NeutralProtected : Protected;
}

}  // namespace kite
