/*
 * Keeps the list of open help requests in the corps, answers them and thanks helpers with a tip.
 * The list comes whole on joining and grows by notices; a request is identified by player, type
 * and building together. Helping removes the rows locally, while the player's own requests stay,
 * since nobody can help himself.
 */
#include "kite/manager/corps/corps_help.h"

#include "kite/config/build/build.h"
#include "kite/config/corps/treasure.h"
#include "kite/event/build/build.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {
namespace {

bool isOwn(const CorpsHelpInfo& request) {
  return request.playerId == the<RoleManager>().getRoleId();
}

// Serves both the held rows and the outgoing request, so that the two can be compared.
auto keyOf(const auto& request) {
  return std::tuple(request.playerId, request.type, request.buildId);
}

// A notice without a helper's name gives no tip. Buildings are named by BuildManager because
// subjectOf would need the buildType, which is not filled in here.
void thank(CorpsHelpNotify& help) {
  if (help.helpName.empty()) return;
  const auto subject = help.type == HelpBuilding
                           ? the<BuildManager>().getBuildName(help.buildId)
                           : CorpsHelp::subjectOf({.type = help.type, .buildId = help.buildId});
  const bool isTimer = help.type == HelpBuilding || help.type == HelpResearch;
  showTip(isTimer ? "team_1177" : "team_1397", help.helpName, subject);
}

}  // namespace

void CorpsHelp::registerArea() {
  on<CorpsHelpInfoRsp>(set(_requests->list, &CorpsHelpInfoRsp::helpList));
  on<CorpsAddHelpNotify>([this](auto& added) {
    auto& list = _requests->list;
    // A request with a known key replaces its row in place; otherwise a new row is appended.
    const auto held = std::ranges::find(list, keyOf(added.helpInfo), keyOf<CorpsHelpInfo>);
    (held == list.end() ? list.emplace_back() : *held) = added.helpInfo;
  });
  on<CorpsHelpNotify>(thank);
  askAsMember(CorpsHelpInfoReq{});
}

int CorpsHelp::getOpenRequests() const {
  return int(std::ranges::count_if(_requests->list, std::not_fn(isOwn)));
}

std::string CorpsHelp::subjectOf(const CorpsHelpInfo& request) {
  if (request.type == HelpResearch)
    return the<Things>().find(NeedKind::Skill, request.buildId).name;
  if (request.type == HelpBuilding) {
    const auto* building = config<JianZhuLeiXingCfg>().find(request.buildType);
    return building ? getLang(building->name) : "";
  }
  const auto* chest = config<JTBZbaoxiangCfg>().find(request.buildId);
  return chest ? getLang(chest->name) : "";
}

void CorpsHelp::reqCorpsHelpOther(const CorpsHelpInfo& request) {
  // The fields are copied into a new message, so it stays valid even if `request` refers to a row
  // that send then erases.
  if (!isOwn(request)) send({request.playerId, request.buildId, request.type});
}

void CorpsHelp::reqCorpsHelpAll() { send({.isOneKey = 1}); }

// Nothing answers, so the rows leave the list at once.
void CorpsHelp::send(const CorpsHelpOtherReq& help) {
  request(help);
  // Help for all clears every row of the other members, and single help only the row with the same
  // key.
  std::erase_if(_requests->list, [&](auto& held) {
    return !isOwn(held) && (help.isOneKey == 1 || keyOf(held) == keyOf(help));
  });
  dispatchEvent(EventName::BUILD_HELP_OTHER{});
  showTip("team_1176");
}

}  // namespace kite
