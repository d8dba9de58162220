/*
 * Holds the day's donation counts, the level of the technology hall and the corps's technologies,
 * and derives bonuses and recommendations from them. The info answers lay down the state, the
 * donation answers update single entries, and the technologies also feed the shared unit
 * properties. A new day goes through beginDay, which empties the counts before asking again.
 */
#include "kite/manager/corps/corps_growth.h"

#include "kite/core/sum.h"
#include "kite/kit/unit_properties.h"

namespace kite {
namespace {

std::int32_t countOf(const std::map<std::int32_t, std::int32_t>& counters, std::int32_t type) {
  const auto found = counters.find(type);
  return found == counters.end() ? 0 : found->second;
}

}  // namespace

void CorpsGrowth::registerArea() {
  on<CorpsLvDonateInfoRsp>([this](auto& today) {
    // Only the types in the answer are written; others keep their old count, which is why beginDay
    // has to clear the map.
    for (const auto& [type, times] : today.donateVarList) _session->levelDonations[type] = times;
  });
  on<CorpsLvDonateRsp>(&CorpsGrowth::rspLvDonate, tip("team_1114"));
  on<CorpsDonateRsp>([this](auto& answer) { addFitted(_session->earned, double(answer.gongXian)); },
                     tip("team_1114"));
  on<CorpsLvUpRsp>(
      [this](auto& raised) {
        // Other buildings can be raised too, but only the technology hall's level is kept here.
        if (raised.buildType == TechHall) _session->techHall = raised.lv;
      },
      tip("team_1124"));
  on<CorpsTechInfoRsp>([this](auto& info) {
    _session->techHall = info.lv;
    for (const auto& tech : info.techInfoList) _session->techs[tech.id] = tech;
    for (const auto& [type, times] : info.donateVarList) _session->techDonations[type] = times;
  });
  on<CorpsTechDonateRsp>(
      [this](auto& answer) {
        _session->techs[answer.techId] = {answer.techId, answer.techLv, answer.techCurVal};
        _session->techDonations[answer.donateType] = answer.times;
      },
      tip("team_1114"));
  askAsMember(CorpsTechInfoReq{}, CorpsLvDonateInfoReq{});
  // The callback reads the session's technologies when it runs, so donations that come later are
  // included without registering again.
  the<UnitProperties>().add([this](PropertySum& sum) { addCorpsTechs(sum, _session->techs); });
}

// The answer gives the count but not the contribution, which is looked up instead. The count
// already includes this donation: at 3 times, the row wanted is the one that follows 2 donations.
// A count below 1 has no such row and earns nothing.
void CorpsGrowth::rspLvDonate(CorpsLvDonateRsp& answer) {
  _session->levelDonations[answer.dType] = answer.times;
  if (answer.times < 1) return;
  if (const auto* made = nextDonation(DonateFor::Level, answer.dType, answer.times - 1))
    _session->earned += made->gongxian;
}

// The counts go first, since the answers overwrite types one by one and would leave yesterday's
// number in any type they omit.
void CorpsGrowth::beginDay() {
  _session->levelDonations.clear();
  _session->techDonations.clear();
  reqCorpsTechInfoReq();
  reqCorpsLvDonateInfoReq();
}

const JianzhuShengjiCfg* CorpsGrowth::getTeamCfg(std::int32_t level) {
  return config<JianzhuShengjiCfg>().find(level);
}

std::int32_t CorpsGrowth::getMaxTeamLevel() {
  const auto* top = config<JianzhuShengjiCfg>().last();
  return top ? top->id : 0;
}

// With a top level of 30, level 30 is taken as 29, the last one that has an upgrade; a level
// without a cost gives 0.
std::int64_t CorpsGrowth::FuliYuanUpcost(std::int32_t level) {
  return corpsUpgradeCost(WelfareHall, std::min(level, getMaxTeamLevel() - 1)).value_or(0);
}

std::int32_t CorpsGrowth::getLevelDonateInfo(std::int32_t type) const {
  return countOf(_session->levelDonations, type);
}

std::int32_t CorpsGrowth::getTechDonateInfo(std::int32_t type) const {
  return countOf(_session->techDonations, type);
}

std::int64_t CorpsGrowth::getTodayDonateNum() const {
  std::int64_t sum = 0;
  for (const auto& [type, times] : _session->techDonations) sum += times;
  return sum;
}

IdLvValue CorpsGrowth::getTechInfo(std::int32_t techId) const {
  const auto found = _session->techs.find(techId);
  return found == _session->techs.end() ? IdLvValue{techId} : found->second;
}

// Only level 1 rows enter the index, so a technology with a row for each level is listed once. The
// index is built on the first call and groups by tab, in the order of paixu.
std::vector<std::int32_t> CorpsGrowth::getFightKeJiCfg(std::int32_t tab) {
  static TableIndex<KeJiCfg> byTab{{.group = &KeJiCfg::biaoqian,
                                    .order = &KeJiCfg::paixu,
                                    .only = [](auto& row) { return row.lvl() == 1; }}};
  std::vector<std::int32_t> ids;
  for (const auto* row : byTab[tab]) ids.push_back(row->tech());
  return ids;
}

// Technologies at or above the hall's level are dropped, and the rest sorted by level, then
// progress, then smaller id. In a hall of level 5, technologies with (level, progress) of (4, 30),
// (4, 10) and (5, 0) leave the first two, in that order.
void CorpsGrowth::onParseKeJiInfo(const std::vector<std::int32_t>& techIds) {
  auto& raisable = _session->recommended = techIds;
  std::erase_if(raisable, [this](auto id) { return getTechInfo(id).lv >= _session->techHall; });
  std::ranges::sort(raisable, std::greater(), [this](std::int32_t id) {
    const auto tech = getTechInfo(id);
    return std::tuple(tech.lv, tech.curVal, -id);
  });
  // A plain resize to 2 would pad a shorter list with id 0.
  raisable.resize(std::min<std::size_t>(raisable.size(), 2));
}

bool CorpsGrowth::isShowRecommend(std::int32_t techId) const {
  return std::ranges::count(_session->recommended, techId) > 0;
}

// The bonus is kept in ten-thousandths: 500 gives 0.05 here, but 5 in the getters that return
// percent.
double CorpsGrowth::getTechnologyZZDS() const {
  return double(techBonus(_session->techs, TechLoad)) / 10000;
}

// Properties without a positive bonus are absent from the map, so callers must not expect every
// name.
std::map<std::string, double> CorpsGrowth::getTechJiaCheng() const {
  constexpr std::pair<CorpsTech, const char*> names[] = {{TechHit, "mingzhong"},
                                                         {TechDodge, "shanbi"},
                                                         {TechCritical, "baoji"},
                                                         {TechResistance, "kangbao"},
                                                         {TechLoad, "zaizhong"}};
  std::map<std::string, double> bonuses;
  for (const auto& [tech, name] : names)
    if (const auto bonus = techBonus(_session->techs, tech); bonus > 0)
      bonuses[name] = double(bonus) / 100;
  return bonuses;
}

double CorpsGrowth::getTechExpJiaCheng() const {
  return double(techBonus(_session->techs, TechExperience)) / 100;
}

// The next donation of the day has another key and a higher price.
template <class Row>
static std::int32_t donationType(std::int32_t key) {
  // An unknown key gives type 0.
  const auto* row = config<Row>().find(key);
  return row ? row->leixing : 0;
}

void CorpsGrowth::reqCorpsLvDonateReq(std::int32_t key) {
  requestOnce<CorpsLvDonateRsp>(CorpsLvDonateReq{key}, donationType<JuanXianCfg>(key));
}

void CorpsGrowth::reqCorpsLvUpReq(CorpsBuilding building, std::int32_t level) {
  requestOnce<CorpsLvUpRsp>(CorpsLvUpReq{building, level});
}

void CorpsGrowth::reqCorpsTechDonateReq(std::int32_t techId, std::int32_t key) {
  requestOnce<CorpsTechDonateRsp>(CorpsTechDonateReq{techId, key},
                                  donationType<KeJiJuanXianCfg>(key));
}

}  // namespace kite
