/*
 * Mirrors the captured units, those being won over and the conquered players in three keyed lists.
 * Full answers replace a list, while pushes and the answers to single actions edit rows by their
 * key. A separate set of role ids remembers which conquered players are new, and isShowRedIcon
 * must run after that set changes so that the tab follows. The player's own conquest is kept by
 * RoleManager instead.
 */
#include "kite/manager/world/prisoner_camp_manager.h"

#include "kite/core/sum.h"
#include "kite/event/event_name.h"
#include "kite/event/world/map_events.h"
#include "kite/manager/role/role_manager.h"

namespace kite {

static const ManagerRow<PrisonerCampManager> prisonerCampManagerRow;

void PrisonerCampManager::registerAll() {
  auto& captured = _session->captured;
  auto& capitulating = _session->capitulating;
  on<PrisonerInfoRsp>(replace(captured, &PrisonerInfoRsp::prinsonerList),
                      replace(capitulating, &PrisonerInfoRsp::capiList));
  on<PrisonerInfoNotify>([&captured](auto& push) {
    // Type 0 adds or updates the pushed prisoners; with another type the same list names those to
    // remove.
    if (push.type == 0) return captured.merge(push.list);
    for (const auto& gone : push.list) captured.erase(gone.id);
  });
  on<PrisonerCapitulateRsp>(tip("prisonerCamp_1023"), [&captured](auto& begun) {
    auto* held = captured.find(begun.id);
    if (!held) return;
    // With 50 held, a cost of 20 leaves 30 and the row stays; a cost of 50 leaves 0 and the row
    // goes, so no empty group is listed.
    addFitted(held->amount, -double(begun.amountCost));
    if (held->amount <= 0) captured.erase(begun.id);
  });
  on<PrisonerKillRsp>(erase(captured, &PrisonerKillRsp::id), tip("prisonerCamp_1017"));
  on<PrisonerReleaseRsp>(erase(captured, &PrisonerReleaseRsp::id), tip("prisonerCamp_1018"));
  on<PrisonerNotify>([&capitulating](auto& push) {
    if (push.type == 1) return capitulating.merge({push.info});
    // With a type other than 1 the unit leaves the list. The tip is built from the push alone, so
    // it appears even if the row was not there.
    capitulating.erase(push.info.id);
    const Thing unit = itemThing(push.info.weaponId);
    showTip("prisonerCamp_1024", colored(unit.name, getQualityColor3b(unit.quality)),
            push.info.amount);
  });
  on<PrisonerSpeedRsp>(tip("build_speed"));
  registerLosers();
}

// Shared end of the signature and head edits: mark points to the member to write, so one body
// serves both types of value.
template <class Value>
void PrisonerCampManager::markLoser(std::int64_t roleId, Value LoserInfo::* mark,
                                    const Value& value) {
  // Runs before the lookup, so an answered edit marks the new losers as seen even if this role is
  // no longer in the list.
  clearNewLoserList();
  auto* loser = _session->losers.find(roleId);
  if (!loser) return;
  // A value equal to Value(), such as an empty signature, leaves the stored mark as it was and
  // selects the other tip.
  if (value != Value()) loser->*mark = value;
  showTip(value != Value() ? "prisonerCamp_1045" : "prisonerCamp_1044");
}

void PrisonerCampManager::registerLosers() {
  auto& losers = _session->losers;
  on<PrisonerLoserInfoRsp>(replace(losers, &PrisonerLoserInfoRsp::loserList));
  on<PrisonerLoserNotify>([this, &losers](auto& push) {
    for (const auto& loser : push.loserList) {
      // A loser is new if the list does not hold him yet, so apply must come after this loop;
      // before it, nobody would be new. One who arrives with 0 seconds is inserted here and erased
      // by the next line.
      if (!losers.find(loser.roleId)) _session->newLosers.insert(loser.roleId);
      if (loser.secsLeft.sent == 0) _session->newLosers.erase(loser.roleId);
    }
    losers.apply(push.loserList);
    isShowRedIcon();
  });
  on<PrisonerEditLoserSigRsp>(
      [this](auto& answer) { markLoser(answer.roleId, &LoserInfo::sigStr, answer.sigStr); });
  on<PrisonerSetHeadRsp>(
      [this](auto& answer) { markLoser(answer.roleId, &LoserInfo::guaJian, answer.guaJianId); });
  on<PrisonerLoserReleaseRsp>(erase(losers, &PrisonerLoserReleaseRsp::roleId));
  on<PrisonerLoserReleaseNotify>(
      [](auto& push) { the<RoleManager>().setConqueror(push.conquerorName, push.conquerorSecs); });
}

// The negated captureTime puts the newest first: times 100 and 200 sort as -200, -100. Weapon and
// id settle ties, which keeps the order steady between calls.
std::vector<PrisonerInfo> PrisonerCampManager::getPrisonerList() const {
  return _session->captured.view(
      [](auto&) { return true; },
      [](auto& held) { return std::tuple(-held.captureTime, held.weaponId, held.id); });
}

std::vector<LoserInfo> PrisonerCampManager::getLoserList() const {
  return _session->losers.view(
      [](auto&) { return true; },
      [](auto& loser) { return std::tuple(loser.secsLeft.left(), loser.roleId); });
}

bool PrisonerCampManager::isShowRedIcon() const {
  // Also sent when nothing is new, with 0, so that a mark set earlier can be taken back.
  dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{"PrisonerCampMod", 3, int(hasNewLosers())});
  return hasNewLosers();
}

void PrisonerCampManager::clearNewLoserList() {
  // Must precede isShowRedIcon, which reads the set to fill its event.
  _session->newLosers.clear();
  isShowRedIcon();
  dispatchEvent(EventName::CLEAR_NEW_LOSER_LIST{});
}

bool PrisonerCampManager::isZhengFuBySelf() {
  auto& roles = the<RoleManager>();
  if (roles.getConquerorName().empty()) return false;
  // getConquerorSecs is a moment in server time, not a duration: 1000 at time 940 leaves 60
  // seconds, at 1000 it leaves 0 and the conquest is over.
  const double left = double(roles.getConquerorSecs()) - getServerTime();
  if (left <= 0) {
    // Nothing else here ends an expired conquest; with the name emptied, later calls return at the
    // first test.
    roles.setConqueror("", 0);
    return false;
  }
  showTip("prisonerCamp_1042", roles.getConquerorName(), formatTime(left));
  return true;
}

}  // namespace kite
