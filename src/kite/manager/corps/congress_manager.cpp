/*
 * Turns the server's congress messages into session state and tips, and answers questions from
 * that state and the config tables. registerAll() ties some messages to a plain store and others
 * to handlers that also tell the player something. Whole lists replace what was held, while the
 * answer to a single action changes just the row it concerns, so the getters show the result
 * without another fetch. Texts of events are put together on demand from the event's content and
 * the tables.
 */
#include "kite/manager/corps/congress_manager.h"

#include "kite/kit/screen/gain.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_texts.h"
#include "kite/manager/service/vip_manager.h"

namespace kite {
namespace {

using Right = GuohuiRightCfg;

// The sort is stable, so events of the same time keep the order in which the server sent them.
void sortNewestFirst(std::vector<CongressEvent>& events) {
  std::ranges::stable_sort(events, std::greater(), &CongressEvent::time);
}

// The commendation is tested by id before the type is looked at, so it gets its own text whatever
// its type. cdTime is an end time: 1000 at server time 400 is shown as 600 seconds left.
void tellInForce(CongressRightStateNotify& state) {
  constexpr std::int32_t commendation = 10;
  const auto* right = CongressManager::getPolicyCfg(state.key);
  if (!right) return;
  const char* text = right->id == commendation         ? "congress_71"
                     : right->type == Right::ForServer ? "congress_69"
                                                       : "congress_70";
  showTip(text, getLang(right->name), formatTime(double(state.cdTime) - getServerTime()));
}

}  // namespace

void CongressManager::registerAll() {
  // The sort stands before keep() because it works on the message itself, and the stored copy must
  // already be in order for getCongressInfo().
  on<CongressInfoRsp>([](auto& info) { sortNewestFirst(info.eventLit); }, keep(_session->info));
  on<CongressGuoKuInfoRsp>([](auto& info) { sortNewestFirst(info.eventList); },
                           keep(_session->treasury));
  on<CongressOfficerInfoRsp>(replace(_session->offices, &CongressOfficerInfoRsp::list));
  on<CongressSetOfficerRsp>(&CongressManager::rspSetOfficer);
  on<CongressGetTaxNotify>(set(_session->taxStatus, &CongressGetTaxNotify::status));
  on<CongressGetTaxRsp>(tip("congress_48"), received());
  on<CongressDonateInfoRsp>(replace(_session->donations, &CongressDonateInfoRsp::list));
  on<CongressDonateRsp>([this](auto& made) { _session->donations.merge({{made.key, made.times}}); },
                        tip("congress_44"));
  on<CongressRightInfoRsp>(replace(_session->rights, &CongressRightInfoRsp::list));
  on<CongressUseRightRsp>(merge(_session->rights, &CongressUseRightRsp::info),
                          &CongressManager::rspUseRight);
  on<CongressRightStateNotify>(tellInForce);
  on<CongressCorpsListRsp>(set(_session->corps, &CongressCorpsListRsp::list));
  on<CongressCorpsPollRsp>(&CongressManager::rspPoll, tip("congress_39"));
  // An answer with no ballots means that the guard held; otherwise the gain is shown under a
  // title.
  on<CongressCityAttackRsp>([](auto& result) {
    if (result.ballots == 0) return showTip("congress_guard_held");
    showReceived(getLang("congress_guard_beaten"));
  });
}

void CongressManager::rspSetOfficer(CongressSetOfficerRsp& answer) {
  // Type 0 puts a holder into the office, any other type empties it. The tip below must choose by
  // the same test.
  if (answer.type == 0)
    _session->offices.merge({answer.info});
  else
    _session->offices.erase(answer.info.num);
  showTip(answer.type == 0 ? "commanderList_1047" : "commanderList_1046");
}

void CongressManager::rspUseRight(CongressUseRightRsp& answer) {
  // The count lives inside the congress info, so before that has arrived there is nothing to
  // update.
  if (_session->info) _session->info->count = answer.count;
  const auto* right = getPolicyCfg(answer.info.id);
  if (!right) return;
  // Rights for a corps or a player fetch the congress info again, and an audit reports its result.
  // A right for the server gets no tip here, since tellInForce() announces it when its state
  // notify comes.
  if (right->type == Right::ForCorps || right->type == Right::ForPlayer) {
    reqCongressInfoReq();
    showTip("congress_9");
  } else if (right->type == Right::Audit) {
    answer.result == 0 ? showTip("congress_66") : showTip("congress_67", answer.num);
  }
}

// The loop visits every corps so that the mark of an earlier vote is cleared: at most the corps
// just voted for keeps isAdd, and only its votes change.
void CongressManager::rspPoll(CongressCorpsPollRsp& answer) {
  for (auto& corps : _session->corps) {
    corps.isAdd = corps.id == answer.corpsId;
    if (corps.isAdd) corps.value1 = answer.num;
  }
  if (_session->info) _session->info->count = answer.count;
}

std::int32_t CongressManager::getDonateInfo(std::int32_t key) const {
  const auto* made = _session->donations.find(key);
  return made ? made->value : 0;
}

// Sorts a copy and leaves the session's order alone. Pairs compare votes first and power second,
// so (5, 10) comes before (5, 7), and that before (4, 99).
std::vector<CongressCorps> CongressManager::getTeamList() const {
  auto list = _session->corps;
  std::ranges::stable_sort(list, std::greater(),
                           [](auto& corps) { return std::pair(corps.value1, corps.value); });
  return list;
}

bool CongressManager::holdsOffice(std::int64_t roleId) const {
  return std::ranges::count(_session->offices.rows(), roleId, &CongressOffice::roleId) > 0;
}

// While the offices have not been told, or the seat is empty, nobody is president.
bool CongressManager::isPresident() const {
  const auto* president = getOfficeInfo(presidentOffice);
  return president && president->roleId == the<RoleManager>().getRoleId();
}

const GuohuiCommonCfg& CongressManager::getCommonCfg() { return congressRules(); }

const GuohuiGuanzhiCfg* CongressManager::getOfficerCfg(std::int32_t id) {
  return config<GuohuiGuanzhiCfg>().find(id);
}

const Right* CongressManager::getPolicyCfg(std::int32_t id) { return config<Right>().find(id); }

std::vector<std::int32_t> CongressManager::getPolicyList(std::int32_t type) {
  std::vector<std::int32_t> ids;
  for (const auto& right : config<Right>())
    if (right.type == type) ids.push_back(right.id);
  return ids;
}

// The content is a list of fields parted by '#', and for some events the last field is an id that
// must become a name. "Ann#3" gives last = 4 and id = 3, and for an office event "Ann#" followed
// by the name of office 3. Without any '#', rfind() returns npos, which wraps to 0 when 1 is
// added, so the whole content is read as the id.
std::string CongressManager::getEventText(const CongressEvent& event) {
  const auto* row = config<GuohuiShijiCfg>().find(event.id);
  if (!row) return {};
  const auto last = event.content.rfind('#') + 1;
  const auto id = std::int32_t(std::strtol(event.content.c_str() + last, nullptr, 10));
  auto content = event.content;
  // The same id is looked up among offices and rights alike, so the row's type has to decide which
  // name goes in. It matches one of the two at most, and so `last` is still right for the second
  // replacement.
  if (const auto* office = getOfficerCfg(id); office && row->type == GuohuiShijiCfg::NamesOffice)
    content.replace(last, content.npos, getLang(office->name));
  // A right fills two fields, its name and its description, which is why another '#' is put
  // between them.
  if (const auto* right = getPolicyCfg(id); right && row->type == GuohuiShijiCfg::NamesRight)
    content.replace(last, content.npos, getLang(right->name) + "#" + getLang(right->rightdesc));
  return fillTemplate(row->neirong, content);
}

std::int64_t CongressManager::getMyShuiPiaoAcount() {
  return itemThing(GameDef::ITEM_ID_27000419).owned;
}

// The platforms have opening days of their own. An opening day of 7 gives 2 when getOpenDays() is
// 5, and -2 when it is 9.
std::int32_t CongressManager::getCongressOpenDay() {
  const auto& rules = getCommonCfg();
  const bool isIos = the<RoleManager>().getGamePlatFromId() == 1;
  return (isIos ? rules.GuohuiOpendayIos : rules.GuohuiOpendayAnd) -
         the<VipManager>().getOpenDays();
}

void CongressManager::reqCongressSetOfficerReq(std::int32_t type, std::int64_t roleId,
                                               std::int32_t officeId) {
  requestOnce<CongressSetOfficerRsp>(CongressSetOfficerReq{type, roleId, officeId}, officeId);
}

void CongressManager::reqCongressDonateReq(std::int32_t key) {
  requestOnce<CongressDonateRsp>(CongressDonateReq{key}, key);
}

void CongressManager::reqCongressUseRightReq(std::int32_t key, std::string roleName) {
  requestOnce<CongressUseRightRsp>(CongressUseRightReq{key, std::move(roleName)}, key);
}

void CongressManager::reqCongressCorpsPollReq(std::int64_t corpsId, std::int64_t votes) {
  requestOnce<CongressCorpsPollRsp>(CongressCorpsPollReq{corpsId, votes});
}

const ManagerRow<CongressManager> congressManagerRow;

}  // namespace kite
