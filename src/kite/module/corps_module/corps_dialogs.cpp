// The small windows that other players and corps cause: a corps's card, invitations and calls.
#include "kite/config/world/map.h"
#include "kite/event/world/scene.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/sheet_window.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/world/world_util.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// Frames words that arrive with an event, such as an announcement or an invitation's comment. They
// are not language keys, so they go through typedText and not getLang.
NodeRef quoted(const std::string& text) {
  return look::inset({.padding = 14, .across = Align::Fill}, {typedText(text)});
}

// Goes from the region to its language in two lookups. If either row is missing the whole line is
// empty, so a half-filled one never shows.
std::string regionOf(std::int32_t nationalId) {
  const auto* region = config<GuoJiaCfg>().find(nationalId);
  const auto* language = region ? config<GuoJiaYuYanCfg>().find(region->yuyan) : nullptr;
  return language ? getLang("team_region_line", getLang(region->name), getLang(language->name))
                  : "";
}

// Gives no button for the player's own corps. An application already made comes first and greys
// the button, whichever way the corps takes members; otherwise the label and colour tell joining
// freely from applying.
NodeRef joinButton(const CorpsDetail& corps) {
  const auto id = corps.summary.corpsId;
  if (TeamManager::checkIsSameTeam(id)) return nullptr;
  // A player who is already in a corps is sent to the exit window with the new corps's id; others
  // apply at once. Only the id is captured, because closing the card can free the details it came
  // from.
  const auto join = [id] {
    closeModule<TeamInfoMod>();
    the<RoleManager>().isInGroup() ? open(ExitTeamMod{.teamId = id})
                                   : team().joining.reqCorpsApplyJoinReq(id);
  };
  const bool isOpen = corps.summary.joinType == JoinFreely;
  auto button = wideButton(corps.applied ? "team_1143"
                           : isOpen      ? "member_join"
                                         : "team_1008",
                           join, isOpen ? ButtonKind::Green : ButtonKind::Yellow);
  button->setGray(corps.applied);
  // A corps counts as full when its members reach the limit for its level, as with 50 of 50. Its
  // button is then wrapped with a condition that gives the same error key at every press.
  const bool isFull = corps.summary.memberNum >= memberLimit(corps.summary.corpsLv);
  return isFull ? pressUnless([] { return "error_22406"; }, button, join) : button;
}

NodeRef corpsCard(const TeamInfoMod& mod) {
  const auto& detail = mod.corpsDetail;
  const auto& corps = detail.summary;
  // Copies id and name, since both are needed after the card has been closed.
  const auto openBoard = [id = corps.corpsId, name = corps.corpsName] {
    closeModule<TeamInfoMod>();
    open(MessageBoardMod{id, name}, Reopen::Yes);
  };
  // A limit of 0 or less means no requirement, and no line is shown. With a limit of 20 a player
  // at 18 does not meet the condition, and one at exactly 20 does. The lines only inform; the join
  // button does not look at them.
  const auto least = [](const char* key, std::int64_t limit, std::int64_t own) {
    return limit > 0 ? condition(getLang(key, limit), own >= limit) : nullptr;
  };
  return sheet({row({.gap = 16},
                    {emblemPicture(corps.emblem, corps.border, 120),
                     grow(column({.gap = 6, .across = Align::Start},
                                 {make<Label>(corps.corpsName, look::titleText(28)),
                                  make<Label>(getLang("team_chief_line", detail.chiefName),
                                              look::bodyText()),
                                  make<Label>(regionOf(detail.nationalId), look::quietText())}))}),
                figureLine({{"team_level", std::to_string(corps.corpsLv)},
                            {"team_members", outOf(corps.memberNum, memberLimit(corps.corpsLv))},
                            {"team_power", formatNumber(double(corps.power))}}),
                quoted(detail.announceOuter),
                least("team_least_level", detail.lvLimit, the<RoleManager>().getLevel()),
                least("team_least_power", detail.powerLimit, role().zhanDouLi),
                row({.gap = 12},
                    {wideButton("team_board", openBoard, ButtonKind::Blue), joinButton(detail)})});
}

// Both buttons close the window.
template <class Mod>
NodeRef yesOrNo(const char* yesKey, std::function<void()> yes) {
  // Closing the window can destroy the button and this callback with it, so the action is first
  // copied to a local variable and run from there. It runs last, which lets it open another window
  // after this one is gone.
  const auto agree = [yes = std::move(yes)] {
    const auto then = yes;
    closeModule<Mod>();
    then();
  };
  return row({.gap = 12}, {wideButton("common_cancel", closeModule<Mod>, ButtonKind::Blue),
                           wideButton(yesKey, agree)});
}

// Leaving and applying to the new corps travel in one request. A chief first goes through the
// question about disbanding, which receives that request as its next step; any other member sends
// it at once.
NodeRef exitSheet(const ExitTeamMod& mod) {
  const auto move = [id = mod.teamId] { team().joining.reqCorpsExitAndApplyReq(id); };
  return sheet({note(getLang("team_switch_ask")), yesOrNo<ExitTeamMod>("common_sure", [move] {
                  TeamManager::isChief() ? askToDisband(move) : move();
                })});
}

// It stays open until the player has joined, since the request can be lost.
NodeRef invitationSheet(const TeamInvitedMod& mod) {
  const auto& from = mod.invitation;
  // For a player in another corps this opens the exit window, which sends an exit with an
  // application instead of accepting the invitation. Nothing is closed here, unlike in the join
  // button of the card.
  const auto join = [id = from.corpsId] {
    the<RoleManager>().isInGroup() ? open(ExitTeamMod{.teamId = id})
                                   : team().joining.reqApplyInviteReq(id);
  };
  return sheet(
      {note(getLang("team_invited", from.inviterName, from.corpsName)),
       from.comment.empty() ? nullptr : quoted(from.comment),
       row({.gap = 12}, {wideButton("common_cancel", closeModule<TeamInvitedMod>, ButtonKind::Blue),
                         wideButton("member_join", join)})});
}

// Agreeing does not join the corps. It only asks for the corps's details, so the player can look
// before deciding.
NodeRef recruitmentSheet(const TeamHelpMod& offer) {
  return sheet({row({.gap = 14},
                    {playerHead({offer.head}),
                     grow(note(getLang("team_recruiting", offer.playerName, offer.corpsName)))}),
                offer.text.empty() ? nullptr : quoted(offer.text),
                yesOrNo<TeamHelpMod>("team_view_corps", [id = offer.corpsId] {
                  team().joining.reqCorpsDetailReq(id);
                })});
}

// An empty context marks an alarm, which has its own wording and no quoted text. The callback
// copies the whole call, as its position and map are read after the window has closed.
NodeRef callSheet(const TeamCallMod& call) {
  return sheet(
      {note(getLang(call.context.empty() ? "team_alarm_heard" : "team_call_heard", call.name)),
       call.context.empty() ? nullptr : quoted(call.context),
       yesOrNo<TeamCallMod>("kit_go",
                            [call] { visitTile(call.pos, toClientSceneId(call.mapId)); })});
}

NodeRef cityCallSheet(const ControlCityGetMod& call) {
  const auto* city = config<ChengShiCfg>().find(call.cityId);
  // Covers an unknown city as well as one with fewer than two coordinates, so both can be read
  // below without a further check.
  if (!city || city->zuobiao.size() < 2) return nullptr;
  const auto pos = WorldUtil::tileToNum(city->zuobiao[0], city->zuobiao[1]);
  // A kuafu of 1 selects KUAF_SCENE and any other value WORLD_SCENE; the tile number alone does
  // not say which scene it belongs to.
  const int scene = city->kuafu == 1 ? KUAF_SCENE : WORLD_SCENE;
  return sheet({note(getLang("team_city_call", getLang(city->name))),
                yesOrNo<ControlCityGetMod>("kit_go", [=] { visitTile(pos, scene); })});
}

// Each of these constants pairs an event type with a title and the function that builds the sheet
// from that event. The buttons close a window by the same type, so the type given to yesOrNo or
// closeModule must match the one used here.
const auto card = sheetWindow<TeamInfoMod>({.title = "team_title", .content = corpsCard});
const auto leaving = sheetWindow<ExitTeamMod>({.title = "team_switch", .content = exitSheet});
const auto invited =
    sheetWindow<TeamInvitedMod>({.title = "team_invitation", .content = invitationSheet});
const auto recruited =
    sheetWindow<TeamHelpMod>({.title = "team_invitation", .content = recruitmentSheet});
const auto called = sheetWindow<TeamCallMod>({.title = "team_needs_you", .content = callSheet});
const auto cityCall =
    sheetWindow<ControlCityGetMod>({.title = "team_needs_you", .content = cityCallSheet});
// Names only the two calls to a place. The card, the invitation and the recruitment are also meant
// for players without a corps.
const MembersOnly<TeamCallMod, ControlCityGetMod> membersOnly;

}  // namespace
}  // namespace kite
