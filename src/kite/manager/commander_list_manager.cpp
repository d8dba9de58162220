/*
 * Keeps the officers recruited in this login and joins them with the officer table into views that
 * screens and formations use. The lists build on one another: viewOf makes one view,
 * getCommanderListInfo collects them, getCommanderListByType filters by kind and level gate, and
 * getRecruited and getNotRecruited split and order the result. Server answers change the stored
 * records, and views are made afresh on each call, so a view held by a caller doesn't follow later
 * changes.
 */
#include "kite/manager/commander_list_manager.h"

#include "engine/storage.h"
#include "kite/event/officer.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/owned.h"
#include "kite/manager/role_manager.h"

namespace kite {

// In the device's storage, each followed by the role's id.
constexpr auto GET_NEW_COMMANDER = "newCommander", LIST_ORDER = "NewCommanderListPanel";

void CommanderListManager::registerAll() {
  auto& units = _session->units;
  on<GeneralInfoRsp>(replace(units, &GeneralInfoRsp::infoList),
                     [this] { _session->isKnown = true; });
  on<GeneralRecruitRsp>(&CommanderListManager::rspGeneralRecruitRsp);
  on<GeneralUpgradeRsp>(
      patch(units, &GeneralUpgradeRsp::id, [](auto& unit, auto& answer) { unit.lv = answer.lv; }),
      tip("officer_raised"));
  on<GeneralUpQualRsp>(patch(units, &GeneralUpQualRsp::id,
                             [](auto& unit, auto& answer) { unit.qual = answer.qual; }),
                       tip("officer_promoted"));
  on<GeneralUpSkillRsp>(
      patch(units, &GeneralUpSkillRsp::id,
            [](auto& unit, auto& answer) { learn(unit, answer.skillId, answer.skillLv); }),
      tip("officer_raised"));
  on<GeneralStatusNotify>(patch(units, &GeneralStatusNotify::id,
                                [](auto& unit, auto& push) { unit.status = push.status; }));
  askAt(When::Entry, GeneralInfoReq{});
  the<UnitProperties>().add([this](PropertySum& sum) { addToUnits(sum); });
}

// The skills of those who look after the base strengthen all units.
void CommanderListManager::addToUnits(PropertySum& sum) const {
  // The order has no bearing on a sum. Officers behind a closed level gate are left out, as
  // getCommanderListByType drops them.
  for (const auto& officer : getRecruited(OfficerKind::Logistics, OfficerOrder::Level)) {
    for (const auto& skill : skillsOf(officer))
      for (const auto& [property, value] : skill.cfg->xiaoguo) sum.add(property, value, skill.lv);
  }
}

static std::string keyOfRole(const std::string& name) {
  // The role's id keeps several roles on one device apart.
  return name + std::to_string(the<RoleManager>().getRoleId());
}

bool CommanderListManager::takeFirstOfficerFlag() {
  const bool isSet = the<engine::Storage>().flag(keyOfRole(GET_NEW_COMMANDER));
  // Reading uses the flag up: a second call returns false until it is set again.
  if (isSet) the<engine::Storage>().setFlag(keyOfRole(GET_NEW_COMMANDER), false);
  return isSet;
}

void CommanderListManager::rspGeneralRecruitRsp(GeneralRecruitRsp& answer) {
  // The formation editor explains officers once, to whoever recruits the first one.
  if (_session->isKnown && _session->units.size() == 0)
    the<engine::Storage>().setFlag(keyOfRole(GET_NEW_COMMANDER), true);
  // This must come after the check above, which needs the number of officers from before this one.
  // Fields not named here start at their defaults.
  _session->units.merge({{.id = answer.id, .type = answer.type, .qual = answer.qual}});
  open(NewCommanderMod{answer.id});
}

OfficerOrder CommanderListManager::getListOrder() const {
  const bool byQuality =
      the<engine::Storage>().number(keyOfRole(LIST_ORDER)) == int(OfficerOrder::Quality);
  // Any stored number other than that of Quality reads as Level, so Picker and Rating can't come
  // back from storage.
  return byQuality ? OfficerOrder::Quality : OfficerOrder::Level;
}

void CommanderListManager::setListOrder(OfficerOrder order) {
  the<engine::Storage>().setNumber(keyOfRole(LIST_ORDER), int(order));
}

void CommanderListManager::reqRecruit(std::int32_t id, RecruitFor price) {
  requestOnce<GeneralRecruitRsp>(GeneralRecruitReq{id, std::int32_t(price)});
}

void CommanderListManager::reqUpgrade(std::int32_t id) {
  requestOnce<GeneralUpgradeRsp>(GeneralUpgradeReq{id});
}

void CommanderListManager::reqUpQual(std::int32_t id) {
  requestOnce<GeneralUpQualRsp>(GeneralUpQualReq{id});
}

void CommanderListManager::reqUpSkill(std::int32_t id, std::int32_t pos) {
  requestOnce<GeneralUpSkillRsp>(GeneralUpSkillReq{id, pos});
}

std::optional<OfficerView> CommanderListManager::viewOf(const JunguanCfg& row) const {
  const auto* unit = _session->units.find(row.id);
  auto officer = unit ? officerView(*unit) : newOfficer(row.id);
  // The flag is set here for both sources, and the lists below rely on it to tell recruited
  // officers from the rest.
  if (officer) officer->recruit = unit != nullptr;
  return officer;
}

std::optional<OfficerView> CommanderListManager::getCommanderDetailInfo(std::int32_t id) const {
  const auto* row = config<JunguanCfg>().find(id);
  return row ? viewOf(*row) : std::nullopt;
}

CommanderListManager::Officers CommanderListManager::getCommanderListInfo() const {
  Officers officers;
  for (const auto& row : config<JunguanCfg>())
    if (auto officer = viewOf(row)) officers.push_back(*std::move(officer));
  return officers;
}

CommanderListManager::Officers CommanderListManager::getCommanderListByType(
    OfficerKind kind) const {
  auto officers = getCommanderListInfo();
  std::erase_if(officers, [=](auto& officer) {
    // An officer who isn't Logistics counts as Combat. The level gate applies to recruited
    // officers as well as to those still to be had.
    const auto own = officer.isLogistics() ? OfficerKind::Logistics : OfficerKind::Combat;
    return (kind != OfficerKind::All && kind != own) ||
           !the<RoleManager>().checkLevelXianzhi(LevelGate::Officer, officer.info.id).open;
  });
  return officers;
}

CommanderListManager::Officers CommanderListManager::getRecruited(OfficerKind kind,
                                                                  OfficerOrder order) const {
  auto officers = getCommanderListByType(kind);
  std::erase_if(officers, [](auto& officer) { return !officer.recruit; });
  sort(officers, order);
  return officers;
}

CommanderListManager::Officers CommanderListManager::getNotRecruited(OfficerKind kind) const {
  auto officers = getCommanderListByType(kind);
  std::erase_if(officers, [](auto& officer) { return officer.recruit; });
  std::stable_sort(officers.begin(), officers.end(),
                   [](auto& a, auto& b) { return a.cfg->xuhao < b.cfg->xuhao; });
  // This has to follow the sort: being stable, it moves those who can be recruited to the front
  // and keeps the order by xuhao in both groups. With 1, 2, 3 and only 3 recruitable, the result
  // is 3, 1, 2.
  std::stable_partition(officers.begin(), officers.end(),
                        [this](auto& officer) { return isJGCanRecruit(officer); });
  return officers;
}

void CommanderListManager::sort(Officers& officers, OfficerOrder order) {
  // Smaller keys go first, so values where more is better are negated: level 50 becomes -50 and
  // precedes -40. The table's xuhao breaks ties.
  const auto place = [order](const OfficerView& officer) {
    const auto& info = officer.info;
    const Keys last(officer.cfg->xuhao, officer.cfg->id);
    switch (order) {
      case OfficerOrder::Level:
        return Keys(-info.lv, -info.qual, last.of[0], last.of[1]);
      case OfficerOrder::Quality:
        return Keys(-info.qual, -info.lv, last.of[0], last.of[1]);
      case OfficerOrder::Picker:
        // False sorts before true: officers who aren't away lead, and among them the recruited
        // ones. Those not recruited all get 0 for quality, so xuhao alone orders them.
        return Keys(info.status == OFFICER_AWAY, !officer.recruit, officer.recruit ? -info.qual : 0,
                    last.of[0]);
      case OfficerOrder::Rating:
        // Rating takes its key from the return after the switch.
        break;
    }
    return Keys(-ratingOf(officer), last.of[0], last.of[1]);
  };
  std::vector<std::pair<Keys, OfficerView>> placed;
  // Each key is worked out once and not at every comparison. std::move is just a cast here, so
  // place still sees the whole officer before the pair takes it over.
  for (auto& officer : officers) placed.emplace_back(place(officer), std::move(officer));
  std::stable_sort(placed.begin(), placed.end(),
                   [](auto& a, auto& b) { return a.first < b.first; });
  officers.clear();
  for (auto& [key, officer] : placed) officers.push_back(std::move(officer));
}

bool CommanderListManager::isJGCanRecruit(const OfficerView& officer) const {
  // Nothing missing means that all conditions are met. The price is a separate matter, tested by
  // isEnoughItem.
  return missing(recruitConditions(*officer.cfg), ownedAmount).empty();
}

bool CommanderListManager::isEnoughItem(const OfficerView& officer) const {
  return missing(needsOf(officer.cfg->xiaohao), ownedAmount).empty();
}

int CommanderListManager::countRecruitable() const {
  const auto officers = getNotRecruited(OfficerKind::All);
  return int(std::count_if(officers.begin(), officers.end(), [this](auto& officer) {
    // Both tests are needed, as the list also holds officers whose conditions aren't met.
    return isJGCanRecruit(officer) && isEnoughItem(officer);
  }));
}

std::int64_t CommanderListManager::getCommanderDaiBingCount(const Ids& ids) const {
  std::int64_t sum = 0;
  for (const auto id : ids) {
    const auto officer = getCommanderDetailInfo(id);
    // Ids that are unknown or belong to officers not recruited add nothing, so a formation with
    // gaps can be passed as it is.
    if (officer && officer->recruit) sum += capacityOf(*officer);
  }
  return sum;
}

std::int64_t CommanderListManager::strategicSum(const Ids& ids, std::int32_t effect) const {
  std::int64_t sum = 0;
  for (const auto id : ids) {
    const auto officer = getCommanderDetailInfo(id);
    // The same rule as for the capacity: an officer who isn't recruited has no part in the sum.
    if (officer && officer->recruit) sum += strategicEffect(*officer, effect);
  }
  return sum;
}

std::int64_t CommanderListManager::getCommanderSuDu(const Ids& ids) const {
  return strategicSum(ids, MARCH_SPEED);
}

std::int64_t CommanderListManager::getFightJunguanExpAdd(const Ids& ids) const {
  return strategicSum(ids, FIGHT_EXPERIENCE);
}

CommanderListManager::Ids CommanderListManager::getCommanderCanFightList(
    Formation purpose, const std::set<std::int32_t>& usingObj) const {
  // The order by rating makes the choice below a pick of the best: the first six who are free are
  // taken.
  auto officers = getRecruited(OfficerKind::Combat, OfficerOrder::Rating);
  Ids ids;
  for (const auto& officer : officers) {
    const auto status = officer.info.status;
    // Defending the home asks only that the officer isn't away; any other purpose needs a status
    // of exactly 0.
    const bool free = purpose == Formation::HomeDefence ? status != OFFICER_AWAY : status == 0;
    // After six the loop runs on but adds no one. Officers in usingObj are passed over and don't
    // use up a place.
    if (free && !usingObj.contains(officer.info.id) && ids.size() < 6)
      ids.push_back(officer.info.id);
  }
  return ids;
}

bool CommanderListManager::getCommanderRenMingData(std::int32_t id, Formation purpose) const {
  const auto officer = getCommanderDetailInfo(id);
  // True for a combat officer whose status is above 0, unless the purpose is home defence, where
  // the answer is false whatever the status.
  return officer && !officer->isLogistics() && officer->info.status > 0 &&
         purpose != Formation::HomeDefence;
}

}  // namespace kite
