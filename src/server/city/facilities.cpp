#include <algorithm>

#include "kite/message/city/city_expand.h"
#include "kite/message/corps/growth.h"
#include "server/city/cities.h"
#include "server/pay.h"
#include "server/topics.h"

// The facilities of a city. They stay with it when it changes hands.
namespace server {
namespace {

using namespace GameDef;

CityEpBuildUpLevelRsp upgrade(Player& p, const CityEpBuildUpLevelReq& m) {
  const auto& city = ownCity(p, m.id, CORPS_POS_2);
  auto& record = changeCity(p.world, city.id);
  const auto level = record.level(m.buildId) + 1;
  if (m.lv != level) refuse(Code::SomebodyWasFaster);
  const auto cost = facilityCost(m.buildId, level);
  if (!hasFacility(city, m.buildId) || !cost) refuse(Code::Impossible);
  if (m.buildId != FacilityHall && level > facilityLimit(record.level(FacilityHall)))
    refuse(Code::CityHallTooLow);
  buyAndPay(p, needsOf(*cost));
  record.facilities[m.buildId] = level;
  refreshCityBonuses(p.world, record.holder);
  tell(p.world, {TopicKind::Corps, record.holder},
       CityEpBuildInfoRsp{city.id, countersOf(record.facilities)});
  showCity(p.world, city);  // everybody who looks at it asks anew
  return {city.id, {m.buildId, level}};
}

// While the militia has losses, the new troop joins it only when it is next mustered.
CityEpSetDefendRsp setDefense(Player& p, const CityEpSetDefendReq& m) {
  const auto& city = ownCity(p, m.id, CORPS_POS_2);
  auto& record = changeCity(p.world, city.id);
  const auto* barracks = config<CityEpBarbackCfg>().find(record.level(FacilityDefense));
  if (!barracks) refuse(Code::CityFacilityMissing);
  const auto choice = std::ranges::find(barracks->choices, m.wpId, &ItemCount::id);
  if (choice == barracks->choices.end()) refuse(Code::Impossible);
  record.defense = *choice;
  showCity(p.world, city);
  return {1};
}

const Feature facilities([] {
  answer<CityEpBuildInfoReq>([](Player& p, auto& m) {
    return CityEpBuildInfoRsp{m.id, countersOf(cityRecord(p.world, m.id).facilities)};
  });
  answer<CityEpBuildUpLevelReq>([](Player& p, auto& m) { return upgrade(p, m); });
  answer<CityEpSetDefendReq>([](Player& p, auto& m) { return setDefense(p, m); });
});

}  // namespace
}  // namespace server
