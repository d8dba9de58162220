/*
 * Builds the tabs of the alarm window from lists that WorldManager holds. Each tab is a listPage
 * given functions for its list, its rows and its header, so the data is read anew when the page is
 * built and the module keeps no copy. Choosing the tab of garrisons or of invitations sends a
 * request, and the answers and notices named in registerAll refresh the window. Buttons in the
 * rows send their requests with values copied from the entry. Joining takes two steps: the button
 * asks about the target, and the handler of the answer leads to the map or says that it is too
 * late.
 */
#include "kite/game/answers.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/world_module/land_view.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/world/raid.h"

// The window of alarms, garrisons and invitations to joint attacks.
namespace kite {
namespace {

using namespace engine;

WorldManager& world() { return the<WorldManager>(); }

std::vector<AlarmInfo> alarms() { return world().garrisons.getPendingAlarms(); }

// Alarms of the Peak War come with those of the cross-server map.
int sceneOf(const AlarmInfo& alarm) {
  // The type decides first, so the mapId of a TROOP_JUDIAN alarm plays no part.
  return alarm.type == GameDef::TROOP_JUDIAN ? DFDJ_SCENE : toClientSceneId(alarm.mapId);
}

NodeRef alarmRow(const AlarmInfo& alarm) {
  auto time = countdownLabel(alarm.timeLeft);
  time->setStyle(look::bodyText(22, COLOR_6));
  // Only an alarm whose nameId is the player's can be worded as "your base" or "your convoy";
  // otherwise the row shows the name that came with the alarm.
  const bool isOwn = alarm.nameId == Game::current().roleId();
  const bool isBase = isOwn && alarm.type == GameDef::TROOP_PLAYER;
  const bool isConvoy = isOwn && alarm.type == GameDef::TROOP_TRADE_ATTACK;
  const auto target = isBase
                          ? getLang(alarm.mapId == WorldMap ? "world_your_base" : "kf_warlord_10")
                      : isConvoy ? getLang("world_your_convoy")
                                 : alarm.name;
  // The way leads to what can be defended, or else to the attacker.
  const auto goal = isBase || isConvoy ? alarm.startPos : alarm.targetPos;
  return personRow({alarm.atkerId,
                    alarm.atkerName,
                    {alarm.atkerHead},
                    alarm.atkerLv,
                    0,
                    getLang("world_alarm_target", target, tileText(alarm.targetPos))},
                   {time, goButton(goal, sceneOf(alarm))});
}

NodeRef alarmsHeader() {
  const auto all = alarms();
  // The header can draw a single map, so the first alarm picks it. With alarms on scenes A, B and
  // A, the map of A shows two attackers, while the list below still has all three rows. Without
  // alarms it is an empty world map.
  const int sceneId = all.empty() ? WORLD_SCENE : sceneOf(all.front());
  std::vector<LandMark> attackers;
  std::vector<LandRoute> routes;
  for (const auto& alarm : all) {
    if (sceneOf(alarm) != sceneId) continue;
    attackers.push_back({alarm.startPos, "crossed-swords", look::palette::red});
    routes.push_back({alarm.startPos, alarm.targetPos});
  }
  return landView(sceneId, std::move(attackers), routes);
}

// The player's base on the map that is shown, if there is one.
GarrisonPlace shownBase() {
  // Both the buttons and the request of the tab need one definite base. The cross-server base
  // counts only if the scene lies above WORLD_SCENE, the player has a base there and its garrisons
  // are open; if one of these fails, the world base is meant.
  const int sceneId = the<SceneManager>().getSceneId();
  const bool isAbroad = sceneId > WORLD_SCENE && the<WorldManager>().hasBaseOn(sceneId);
  return isAbroad && Garrisons::isKFGarrisonOpen() ? InCrossServerBase : InWorldBase;
}

NodeRef garrisonRow(const GarrisonInfo& garrison) {
  const auto id = garrison.id;
  // Fixed when the row is built: both buttons act on the base whose list this row came from, even
  // if another map is shown by the time of the click.
  const auto place = shownBase();
  const bool defends = garrison.state == GarrisonDefends;
  auto toggle = look::button(
      getLang(defends ? "world_stand_down" : "world_defend"),
      [=] {
        // The lambda copies the garrison, although the row got it by reference, so a click does
        // not depend on the list entry still being there. It asks for the opposite of the state
        // that the label was made for.
        world().garrisons.reqSetGarrisonState(garrison, defends ? GarrisonWaits : GarrisonDefends,
                                              place);
      },
      {.kind = defends ? look::ButtonKind::Blue : look::ButtonKind::Green, .width = 130});
  auto dismiss = look::roundButton(
      "return-arrow",
      [=, name = subColorStr(garrison.roleName)] {
        // Sending a garrison home waits for a yes. The inner lambda copies garrison and place once
        // more, because the question outlives the click that asked it.
        ask({.name = "MapRadar:repatriate", .text = getLang("world_repatriate", name), .yes = [=] {
               world().garrisons.reqRepatriateGarrison(garrison, place);
             }});
      },
      look::ButtonKind::Red, 44);
  dismiss->setName("repatriate");
  // An arrival up to 1 ahead of the server's time already counts: at time 1000, a garrison due at
  // 1001 has arrived and one due at 1002 is still coming.
  const bool hasArrived = double(garrison.arrivalTime) <= getServerTime() + 1;
  // Being on the way outranks the state: a garrison set to defend is shown as coming until it
  // arrives, though its button already offers to stand down.
  const auto state = !hasArrived ? "world_garrison_coming"
                     : defends   ? "world_garrison_defends"
                                 : "world_garrison_waits";
  return personRow({id,
                    garrison.roleName,
                    {garrison.headId},
                    garrison.lv,
                    0,
                    getLang(state, formatNumber(double(garrison.power)))},
                   {toggle, dismiss});
}

NodeRef garrisonsHeader() {
  // shownBase() gives another base than the world's only while its own map is on screen, so the
  // current scene is then the right one to draw.
  return landView(shownBase() == InWorldBase ? WORLD_SCENE : the<SceneManager>().getSceneId(), {});
}

const char* iconOf(const TeamInviteInfo& invite) {
  const bool gathers = invite.inviteType == InviteToMine || invite.inviteType == InviteToManorMine;
  return gathers ? "mining" : "crossed-swords";
}

NodeRef inviteRow(const TeamInviteInfo& invite) {
  auto join = look::button(getLang("world_join"),
                           [pos = invite.minePos, type = invite.inviteType] {
                             // This only asks how the target stands. The way there is taken in
                             // registerAll, when TeamInviteLookRsp arrives.
                             world().joint.reqTeamInviteLook(pos, type);
                           },
                           {.kind = look::ButtonKind::Green, .width = 110});
  return infoRow(
      {.left = brassIcon(iconOf(invite), 56),
       .title = subColorStr(invite.mineName) + " " + getLang("codeWord_132", invite.lv),
       .text = getLang("world_invite_line", subColorStr(invite.inviterName), invite.num) + "\n" +
               whereText(invite.minePos),
       .right = join});
}

NodeRef invitesHeader() {
  std::vector<LandMark> targets;
  for (const auto& invite : world().joint.getInviteList())
    targets.push_back({invite.minePos, iconOf(invite), look::palette::green});
  // The marks are passed without a move, since the next line still asks whether there were any.
  auto map = landView(WORLD_SCENE, targets);
  // With nothing to clear, the map stands alone without the button.
  if (targets.empty()) return map;
  auto clear = look::button(getLang("world_clear"), [] { world().joint.reqTeamInviteClear(); },
                            {.kind = look::ButtonKind::Blue, .height = 44, .width = 160});
  return column({.across = Align::Fill},
                {map, row({.padding = {14, 10, 14, 0}, .width = 640}, {space(), clear})});
}

class MapRadarModule final : public TabUIModule {
 public:
  MapRadarModule() { setTitle(getLang("world_radar")); }

 private:
  int firstTab() const override { return loadData<MapRadarMod>().index; }
  std::vector<Tab> getTabs() override {
    // The base is looked up at each call, so a refresh after a change of map lists the garrisons
    // of the base there.
    const auto garrisons = [] { return world().garrisons.getGarrisonList(shownBase()); };
    const auto invites = [] { return world().joint.getInviteList(); };
    const ListStyle style{.gap = 8, .padding = 14};
    // The alarms have no request of their own on being chosen; their page and badge follow
    // AtkAlarmRsp and AtkAlarmNotify. The last badge copies the invites function, which is local
    // and gone once getTabs returns.
    return {{.label = "world_alarms",
             .page = listPage(alarms, alarmRow, "world_no_alarms", style, alarmsHeader),
             .badge = [] { return int(alarms().size()); }},
            {.label = "world_garrisons",
             .page = listPage(garrisons, garrisonRow, "world_no_garrisons", style, garrisonsHeader),
             .chosen = [] { world().garrisons.reqGarrisonInfo(shownBase()); }},
            {.label = "world_invites",
             .page = listPage(invites, inviteRow, "world_no_invites", style, invitesHeader),
             .chosen = [] { world().joint.reqTeamInviteInfo(); },
             .badge = [=] { return int(invites().size()); }}};
  }
  void registerAll() override {
    refreshOn<AtkAlarmRsp, AtkAlarmNotify, GarrisonListRsp, GarrisonStateNotify, TeamInviteNotify,
              TeamInviteInfoRsp, TeamInviteDelNotify, TeamInviteClearRsp>();
    on<TeamInviteLookRsp>(ifAskedHere([this](auto& answer) {
      const auto* mine = tileMap().mineAt(answer.minePos);
      // Fullness is judged only for a mine that the map knows; for other targets the status of the
      // answer decides alone.
      const bool isFull = mine && answer.num >= int(mostGatherers);  // or will be soon
      // A full mine gets its own message even if the status is an error too. The window stays open
      // and is refreshed, so another invitation can be tried.
      if (answer.status != 0 || isFull) {
        showTip(isFull ? "error_22214" : "world_invite_over");
        return refresh();
      }
      // This must come before the ring is opened, because visitTile closes all windows and would
      // take the ring with them.
      visitTile(answer.minePos);
      // The map may not know enough yet of other targets, such as the mine of a territory.
      if (mine && mine->wzzd != ManorZone)
        dispatchEvent(EventName::OPEN_CIRCLE_MOD{answer.minePos});
    }));
  }
};
const ModuleRow<MapRadarModule, MapRadarMod> table;

}  // namespace
}  // namespace kite
