/*
 * Keeps the saved plans and the two defending line-ups, and works out what a sweep can send. Plans
 * are merged by id, and a rename changes only the name of the plan it finds. The sweep methods
 * read the stock and change nothing in it.
 */
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"

// Plans, line-ups and sweeps.
namespace kite {

void ArmoryManager::registerFormations() {
  on<WeaponFormationRsp>(merge(_session->plans, &WeaponFormationRsp::formationList));
  on<FormatWeaponRsp>(merge(_session->plans, &FormatWeaponRsp::formation), tip("codeWord_47"));
  on<FormationRenameRsp>(patch(_session->plans, &FormationRenameRsp::idx,
                               [](auto& plan, auto& renamed) { plan.name = renamed.name; }));
  // Three messages bring the same fields.
  const auto keep = [this](auto& told) {
    (told.mapId == 0 ? _session->home : _session->abroad) = {
        told.mapId,     told.commanderId, told.unitList, told.generalUnitList,
        told.shipIndex, told.ammoInfo,    told.growth};
  };
  // keep fills the line-up by position, so its values must follow the field order of
  // WeaponDefInfoRsp.
  on<WeaponDefInfoRsp>(keep);
  on<DefWeaponNotify>(keep);
  on<SetDefWeaponRsp>(keep, tip("codeWord_47"));
  // The two bases are asked for one by one; keep puts mapId 0 into home and any other into abroad.
  askAt(When::Entry, WeaponFormationReq{}, WeaponDefInfoReq{0}, WeaponDefInfoReq{1});
}

std::vector<WeaponUnit> ArmoryManager::getSweepUnitList(
    const std::vector<WeaponUnit>& wanted) const {
  std::map<std::int32_t, std::int64_t> left;
  // Counts down per id, so a unit wanted in two places is not taken twice: with 100 in stock,
  // wishes of 80 and 50 become 80 and 20.
  for (const auto& unit : wanted) left[unit.id] = getWeaponAmount(unit.id);
  std::vector<WeaponUnit> taken;
  for (auto unit : wanted) {
    unit.amount = std::min(unit.amount, left[unit.id]);
    left[unit.id] -= unit.amount;
    // Entries with nothing left are omitted, so positions in the result may differ from those in
    // wanted.
    if (unit.amount > 0) taken.push_back(unit);
  }
  return taken;
}

bool ArmoryManager::hasSweepUnits(const std::vector<WeaponUnit>& wanted) const {
  return std::any_of(wanted.begin(), wanted.end(),
                     [this](auto& unit) { return getWeaponDataById(unit.id) != nullptr; });
}

bool ArmoryManager::isHighWeapon(std::int32_t id) {
  const auto level = the<BuildManager>().getArmoryBuildMaxLevel().first;
  std::int32_t lowest = 1;
  // The last row that fits wins, so the table has to run by ascending id. With rows 1, 10 and 20
  // and level 15, row 10 sets the lowest quality.
  for (const auto& row : config<SaoDangCfg>())
    if (row.id <= level) lowest = row.wuqipinzhi;
  const auto* weapon = getWeaponCfgById(id);
  return weapon && weapon->pinzhi >= lowest;
}

}  // namespace kite
