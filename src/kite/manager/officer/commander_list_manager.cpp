/*
 * Keeps the player's roster of officers in step with the server's answers and derives views,
 * lists, sums and checks from it. The request methods only send; a record in _session->units
 * changes when the matching answer reaches a handler set up in registerAll. The adjutant and
 * tactics managers hold a reference to the same roster, so their handlers change the records read
 * here. Views are built afresh on each call from a config row and, for an officer who serves, his
 * record; the list methods then filter and sort these views.
 */
#include "kite/manager/officer/commander_list_manager.h"

#include "engine/storage.h"
#include "kite/event/build/build.h"
#include "kite/event/main/guide.h"
#include "kite/event/officer/officer.h"
#include "kite/game/role_key.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/role/install_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/role/option.h"
#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/role/gates.h"

namespace kite {

// In the device's storage, each followed by the role's id.
constexpr auto GET_NEW_COMMANDER = "newCommander", LIST_ORDER = "NewCommanderListPanel";

void CommanderListManager::registerAll() {
  auto& units = _session->units;
  // isKnown tells a roster that is really empty from one that has not arrived yet;
  // rspGeneralRecruitRsp relies on the difference.
  on<GeneralInfoRsp>(replace(units, &GeneralInfoRsp::infoList),
                     [this] { _session->isKnown = true; });
  on<GeneralRecruitRsp>(&CommanderListManager::rspGeneralRecruitRsp);
  on<GeneralUpgradeRsp>(
      patch(units, &GeneralUpgradeRsp::id, [](auto& unit, auto& answer) { unit.lv = answer.lv; }));
  on<GeneralUpQualRsp>(
      patch(units, &GeneralUpQualRsp::id,
            [](auto& unit, auto& answer) { unit.qual = answer.qual; }),
      tip("commanderList_1030"), [this](auto& answer) {
        constexpr int breakthroughGuide = 26001;
        // The window closes at the highest quality or above, but the guide below needs exactly the
        // highest.
        if (answer.qual >= GENERAL_MAX_QUALITY) closes<NewCommanderAdvanceMod>()(answer);
        const auto officer = serving(answer.id);
        // The guide starts only for a combat officer who serves, and only in a language for which
        // hasFinalPromotion holds.
        if (answer.qual != GENERAL_MAX_QUALITY || !officer || officer->isLogistics() ||
            !hasFinalPromotion(languageCode()))
          return;
        dispatchEvent(EventName::ADD_GUIDE{.id = breakthroughGuide, .checkComplete = true});
      });
  on<GeneralUpSkillRsp>(patch(units, &GeneralUpSkillRsp::id, [](auto& unit, auto& answer) {
    learn(unit, answer.skillId, answer.skillLv);
  }));
  on<GeneralStatusNotify>(patch(units, &GeneralStatusNotify::id,
                                [](auto& unit, auto& push) { unit.status = push.status; }));
  // A post is stored as the building's id, and 0 means free: ToPost with buildId 12 gives status
  // 12, any other apType gives 0.
  on<GeneralAppointRsp>(patch(units, &GeneralAppointRsp::id, [](auto& unit, auto& answer) {
    unit.status = answer.apType == int(Appoint::ToPost) ? answer.buildId : 0;
  }));
  on<JuGuanTuPoRsp>(&CommanderListManager::rspJuGuanTuPoRsp);
  on<GeneralTuPoRsp>(&CommanderListManager::rspGeneralTuPoRsp);
  on<GeneralTuPoInfoNotify>(keep(_session->merit));
  // The answer goes back through the event itself: ready.id is written only if the merit suffices,
  // and otherwise keeps what the sender put there.
  on<EventName::OFFICER_TUPO_CHECK>([this](auto& ready) {
    if (hasGeneralCanTupo()) ready.id = getTuPoInfo().id;
  });
  askAt(When::Entry, GeneralInfoReq{});
  the<UnitProperties>().add([this](PropertySum& sum) { addToUnits(sum); });
}

// Works on the records, so only officers who serve count. A record for which officerView gives
// nothing is passed over.
void CommanderListManager::addToUnits(PropertySum& sum) const {
  for (const auto& unit : getLoginListInfo())
    if (const auto officer = officerView(unit)) addOfficer(sum, *officer, Leads::No);
}

// The two names are joined with nothing between them, so a space or bracket has to be part of
// nameold already.
std::string CommanderListManager::checkCommanderName(const std::string& name,
                                                     const std::string& nameold) const {
  return the<InstallManager>().isOn(PlayerOption::OldOfficerNames) && !isAbroad() ? name + nameold
                                                                                  : name;
}

// Reading uses the flag up: a second call returns false until another first recruitment sets it.
// Call it only where the explanation is really going to be shown.
bool CommanderListManager::takeFirstOfficerFlag() {
  const bool isSet = the<engine::Storage>().flag(keyOfRole(GET_NEW_COMMANDER));
  if (isSet) the<engine::Storage>().setFlag(keyOfRole(GET_NEW_COMMANDER), false);
  return isSet;
}

void CommanderListManager::rspGeneralRecruitRsp(GeneralRecruitRsp& answer) {
  // The formation editor explains officers once, to whoever recruits the first one.
  if (_session->isKnown && _session->units.size() == 0)
    the<engine::Storage>().setFlag(keyOfRole(GET_NEW_COMMANDER), true);
  // The new record carries only id, type and quality, so it must not replace a fuller one that is
  // already there. The test for an empty roster has to come before this merge, which ends that
  // state.
  if (!getJunGuanInfo(answer.id))
    _session->units.merge({{.id = answer.id, .type = answer.type, .qual = answer.qual}});
  open(NewCommanderMod{answer.id});
}

// An id that is not in the roster changes nothing and opens no window.
void CommanderListManager::rspJuGuanTuPoRsp(JuGuanTuPoRsp& answer) {
  auto* unit = _session->units.find(answer.id);
  if (!unit) return;
  unit->tuPoNum = answer.tuPoNum;
  open(JGTuPoSuccessMod{answer.id});
}

// Only the Finish step changes the officer. The merit itself is not touched here; it comes with
// GeneralTuPoInfoNotify.
void CommanderListManager::rspGeneralTuPoRsp(GeneralTuPoRsp& answer) {
  if (answer.type != int(MeritStep::Finish)) return;
  if (auto* unit = _session->units.find(answer.id)) unit->qual = answer.qual;
  open(CommanderTuPoEffectMod{answer.id});
  closes<NewCommanderTuPoMod>()(answer);
}

// Reaching the amount exactly is enough: with a jungong of 500, a value of 500 gives true and 499
// false. An id without a config row gives false.
bool CommanderListManager::hasGeneralCanTupo() const {
  const auto* row = getJunGuanCfg(getTuPoInfo().id);
  return row && getTuPoInfo().value >= row->jungong;
}

// Listeners may write the grade into the event while it is dispatched, so it must be read
// afterwards. If none does, the event's default grade is used.
BreakthroughTerms CommanderListManager::termsWithEvent(const OfficerView& officer) {
  EventName::OFFICER_EVENT_GRADE event;
  dispatchEvent(event);
  return breakthroughTerms(officer, event.grade);
}

// The officer must stand at the cap of his present stage but below the highest level there is,
// where no further cap could be lifted. If the stage's cap were 30 and the highest level 60, level
// 30 would pass, 29 and 60 would not. The officers' chain of tasks must allow it too.
bool CommanderListManager::canBreakLevelCap(const OfficerView& officer) {
  const auto& info = officer.info;
  return info.lv >= levelCap(info.tuPoNum) && info.lv < highestOfficerLevel() &&
         the<CommanderTuPoManager>().getTaskStateByType(Chain::Officers);
}

// Looks for a logistics officer with status 0 whose strategic skill has a level above 0. With id 0
// each record is a candidate, otherwise only the one with that id.
bool CommanderListManager::checkHasCommanderNot(std::int32_t id) const {
  return std::ranges::any_of(getLoginListInfo(), [=](auto& unit) {
    const auto officer = officerView(unit);
    if (!officer || !officer->isLogistics() || unit.status != 0 || (id != 0 && id != unit.id))
      return false;
    const auto strategic = officer->cfg->skill_zhanlve;
    // The level may come from the chips, which are asked by skill id alone, or from the officer's
    // own skills; either is enough.
    return the<CommanderManager>().chips.getChipSkillLv(strategic) > 0 ||
           std::ranges::any_of(skillsOf(*officer), [=](const OfficerSkill& skill) {
             return skill.cfg->id == strategic && skill.lv > 0;
           });
  });
}

// A stored number other than that of Quality, which is 2, reads as Level. Picker, Rating and Share
// are therefore never returned, even if setListOrder stored one of them.
OfficerOrder CommanderListManager::getListOrder() const {
  const bool byQuality =
      the<engine::Storage>().number(keyOfRole(LIST_ORDER)) == int(OfficerOrder::Quality);
  return byQuality ? OfficerOrder::Quality : OfficerOrder::Level;
}

void CommanderListManager::setListOrder(OfficerOrder order) {
  the<engine::Storage>().setNumber(keyOfRole(LIST_ORDER), int(order));
}

void CommanderListManager::reqRecruit(std::int32_t id, RecruitFor price) {
  requestOnce<GeneralRecruitRsp>(GeneralRecruitReq{id, std::int32_t(price)});
}

// The level is the key, so that the next one can follow at once.
void CommanderListManager::reqUpgrade(std::int32_t id) {
  const auto* officer = getJunGuanInfo(id);
  // At level 7 the key is 7; once the answer has set the record to 8, the next request has the key
  // 8 and is not taken for a repeat. An officer outside the roster gets the key 0.
  requestOnce<GeneralUpgradeRsp>(GeneralUpgradeReq{id}, officer ? officer->lv : 0);
}

void CommanderListManager::promote(std::int32_t id) {
  requestOnce<GeneralUpQualRsp>(GeneralUpQualReq{id});
}

void CommanderListManager::reqUpSkill(std::int32_t id, std::int32_t pos) {
  requestOnce<GeneralUpSkillRsp>(GeneralUpSkillReq{id, pos});
}

void CommanderListManager::reqAppoint(std::int32_t id, std::int32_t buildId, Appoint what) {
  requestOnce<GeneralAppointRsp>(GeneralAppointReq{id, buildId, std::int32_t(what)});
}

void CommanderListManager::reqJuGuanTuPoReq(std::int32_t id) {
  requestOnce<JuGuanTuPoRsp>(JuGuanTuPoReq{id});
}

void CommanderListManager::reqGeneralTuPo(std::int32_t id, MeritStep step) {
  requestOnce<GeneralTuPoRsp>(GeneralTuPoReq{id, std::int32_t(step)});
}

// The roster is asked first because getCommanderDetailInfo also gives views of officers who could
// still be recruited.
std::optional<OfficerView> CommanderListManager::serving(std::int32_t id) const {
  return getJunGuanInfo(id) ? getCommanderDetailInfo(id) : std::nullopt;
}

// Joins the config row with the record, or makes a fresh officer where there is no record. The
// recruit mark that the lists filter by is set here, a step that direct calls of officerView do
// not pass through.
std::optional<OfficerView> CommanderListManager::viewOf(const JunguanCfg& row) const {
  const auto* unit = _session->units.find(row.id);
  auto officer = unit ? officerView(*unit) : newOfficer(row.id);
  if (officer) officer->recruit = unit != nullptr;
  return officer;
}

std::optional<OfficerView> CommanderListManager::getCommanderDetailInfo(std::int32_t id) const {
  const auto* row = config<JunguanCfg>().find(id);
  return row ? viewOf(*row) : std::nullopt;
}

// Follows the order of the config table and leaves out rows without a view, so the result can be
// shorter than the table.
CommanderListManager::Officers CommanderListManager::getCommanderListInfo() const {
  Officers officers;
  for (const auto& row : config<JunguanCfg>())
    if (auto officer = viewOf(row)) officers.push_back(*std::move(officer));
  return officers;
}

// The level gate is asked only about officers not yet recruited; one who serves stays in the list
// whatever the player's level.
CommanderListManager::Officers CommanderListManager::getCommanderListByType(
    OfficerKind kind) const {
  auto officers = getCommanderListInfo();
  std::erase_if(officers, [=](auto& officer) {
    const auto own = officer.isLogistics() ? OfficerKind::Logistics : OfficerKind::Combat;
    return (kind != OfficerKind::All && kind != own) ||
           (!officer.recruit &&
            !the<RoleManager>().checkLevelXianzhi(LevelGate::Officer, officer.info.id).open);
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

// The partition must be stable to keep the order by xuhao within both groups. With xuhao 1 to 4,
// of which 2 and 4 meet the conditions, the result is 2, 4, 1, 3.
CommanderListManager::Officers CommanderListManager::getNotRecruited(OfficerKind kind) const {
  auto officers = getCommanderListByType(kind);
  std::erase_if(officers, [](auto& officer) { return officer.recruit; });
  std::stable_sort(officers.begin(), officers.end(),
                   [](auto& a, auto& b) { return a.cfg->xuhao < b.cfg->xuhao; });
  std::stable_partition(officers.begin(), officers.end(), isJGCanRecruit);
  return officers;
}

// Gives each officer a key and sorts by it, the smallest first. Values are negated where the
// greater one should lead: under Level, level 30 with quality 4 gives -30, -4 and comes before
// level 30 with quality 3. xuhao and, in most orders, the id settle ties.
void CommanderListManager::sort(Officers& officers, OfficerOrder order) {
  const auto place = [order](const OfficerView& officer) {
    const auto& info = officer.info;
    const Keys last(officer.cfg->xuhao, officer.cfg->id);
    switch (order) {
      case OfficerOrder::Level:
        return Keys(-info.lv, -info.qual, last.of[0], last.of[1]);
      case OfficerOrder::Quality:
        return Keys(-info.qual, -info.lv, last.of[0], last.of[1]);
      // Officers who are away go last, whoever they are. Among the others, those who serve come
      // first, by quality; those who do not all get 0 there, so that xuhao alone orders them.
      case OfficerOrder::Picker:
        return Keys(info.status == OFFICER_AWAY, !officer.recruit, officer.recruit ? -info.qual : 0,
                    last.of[0]);
      // The groups are 0 for those who could be recruited, 1 for those who serve and 2 for the
      // rest.
      case OfficerOrder::Share:
        return officer.recruit ? Keys(1, -info.qual, last.of[0])
                               : Keys(isJGCanRecruit(officer) ? 0 : 2, 0, last.of[0]);
      case OfficerOrder::Rating:
        break;
    }
    return Keys(-exactRatingOf(officer), last.of[0], last.of[1]);
  };
  std::vector<std::pair<Keys, OfficerView>> placed;
  // The key is worked out once for each officer, not at each comparison, and before the officer is
  // moved into the pair.
  for (auto& officer : officers) placed.emplace_back(place(officer), std::move(officer));
  std::stable_sort(placed.begin(), placed.end(),
                   [](auto& a, auto& b) { return a.first < b.first; });
  officers.clear();
  for (auto& [key, officer] : placed) officers.push_back(std::move(officer));
}

// Looks at the conditions only, not the price, which isEnoughItem checks. An officer without
// conditions passes.
bool CommanderListManager::isJGCanRecruit(const OfficerView& officer) {
  return missing(recruitConditions(*officer.cfg), ownedAmount).empty();
}

bool CommanderListManager::isEnoughItem(const OfficerView& officer) {
  return missing(needsOf(officer.cfg->xiaohao), ownedAmount).empty();
}

int CommanderListManager::countRecruitable() const {
  const auto officers = getNotRecruited(OfficerKind::All);
  return int(std::count_if(officers.begin(), officers.end(), [](auto& officer) {
    return isJGCanRecruit(officer) && isEnoughItem(officer);
  }));
}

// Ids that do not serve are skipped, and an id given twice counts twice.
template <class Count>
std::int64_t CommanderListManager::sumOf(const Ids& ids, Count count) const {
  std::int64_t sum = 0;
  for (const auto id : ids)
    if (const auto officer = serving(id)) sum += count(*officer);
  return sum;
}

std::int64_t CommanderListManager::getCommanderDaiBingCount(const Ids& ids) const {
  return sumOf(ids, capacityOf);
}

std::int64_t CommanderListManager::getCommanderSuDu(const Ids& ids) const {
  return sumOf(ids, [](auto& officer) { return strategicEffect(officer, MARCH_SPEED); });
}

std::int64_t CommanderListManager::getFightJunguanExpAdd(const Ids& ids) const {
  return sumOf(ids, [](auto& officer) { return skillEffect(officer, FIGHT_EXPERIENCE); });
}

CommanderListManager::Ids CommanderListManager::getCommanderCanFightList(
    Formation purpose, const std::set<std::int32_t>& usingObj) const {
  // Also those whom the player's level does not show yet: an activity may have brought them.
  auto officers = getCommanderListInfo();
  std::erase_if(officers, [](auto& officer) { return !officer.recruit || officer.isLogistics(); });
  // The order matters because the loop below takes the first six who are free.
  sort(officers, OfficerOrder::Rating);
  Ids ids;
  for (const auto& officer : officers) {
    const auto status = officer.info.status;
    // Home defence accepts an officer who holds a post, since only being away rules him out. With
    // status 12 he can defend, but cannot join a formation for another purpose, which needs status
    // 0.
    const bool free = purpose == Formation::HomeDefence ? status != OFFICER_AWAY : status == 0;
    if (free && !usingObj.contains(officer.info.id) && ids.size() < 6)
      ids.push_back(officer.info.id);
  }
  return ids;
}

// Home defence gives false for everyone, in line with getCommanderCanFightList, where a post does
// not keep an officer from defending.
bool CommanderListManager::getCommanderRenMingData(std::int32_t id, Formation purpose) const {
  const auto officer = getCommanderDetailInfo(id);
  return officer && !officer->isLogistics() && officer->info.status > 0 &&
         purpose != Formation::HomeDefence;
}

// Null if the table has no such row; callers must check.
const JunguanCfg* CommanderListManager::getJunGuanCfg(std::int32_t id) {
  return config<JunguanCfg>().find(id);
}

const ManagerRow<CommanderListManager> commanderListManagerRow;

}  // namespace kite
