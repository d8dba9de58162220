/*
 * Sends attacks, scouts, guards and rescues from a map tile's ring, and carries on an attack from
 * a scout report. Each handler checks the rules for its target, shows a tip or a question where
 * needed, and ends by opening the army window or sending a request. Attacks narrow step by step
 * from onAttackHandler through onAttack, and for monsters attackMonster, to toAttack, which builds
 * the march. ScoutedAttack first brings the tile into view, keeps the report until the server has
 * answered, and then joins the same attack path or goes to the convoy raid.
 */
#include "kite/config/world/map.h"
#include "kite/event/event_name.h"
#include "kite/event/troop/army.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/manager/war/top_war_manager.h"
#include "kite/manager/world/manor_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/treasure_map_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/world_module/events/trade_parts.h"
#include "kite/module/world_module/map_checks.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/common.h"
#include "kite/rule/world/raid.h"

// The ring's actions that send troops or scouts.
namespace kite {
namespace {

using namespace GameDef;
using EventName::HUNT_FACTS;

// A question that can be silenced for the day.
void askOnce(std::string name, std::string text, std::function<void()> yes) {
  ask({.name = std::move(name),
       .text = std::move(text),
       .yes = std::move(yes),
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

// Who stands there by what the map shows.
std::int64_t seenAt(const MapObject& target) {
  // For anything but a mine the object's own id is enough. A mine gives the first id in its list,
  // or 0 when it is not in view or the list is empty.
  if (target.type != TROOP_RES) return target.id;
  const auto* mine = the<WorldManager>().view.getViewMine(target.pos, target.sceneId);
  return mine && !mine->idList.empty() ? mine->idList.front() : 0;
}

// Fills in what attacks, guards and rescues have in common. Scene ids are converted here because
// marches carry the server's numbering, and callers may still change the result before opening it.
ArmyMod marchOn(const MapObject& target, EnemyType enemyType, std::int32_t kind) {
  return {.enemyType = enemyType,
          .mapId = toServerSceneId(target.sceneId),
          .type = kind,
          .targetXY = target.pos,
          .name = target.name,
          .lv = target.lv,
          .seenId = seenAt(target)};
}

// Only some mines have room for several members of a corps.
bool isFullOfAllies(const MapObject& target) {
  // Without an allied mine there is nobody to share with, so the answer is no. If there is one, a
  // missing config row or a mine that is not of the shared kind counts as full, and otherwise the
  // number of ids is held against mostGatherers.
  const auto* mine = the<WorldManager>().view.getAlliedMine(target.pos, target.sceneId);
  if (!mine) return false;
  const auto* row = config<KuangDianCfg>().find(std::int32_t(target.id));
  return !row || row->zudui != row->shared || mine->idList.size() >= mostGatherers;
}

// The last step of an attack from the ring. The player's own mine, a mine that a troop is already
// marching to and a mine with no room beside allies are turned away before a march is built.
void toAttack(const MapCircleMod& ring) {
  const MapObject& target = *ring.info;
  if (the<WorldManager>().view.isMyMine(target.pos, target.sceneId)) {
    return the<AlertManager>().showPureTextTipsAlert(
        {"BuildCircleModule:onAttackClick", getLang("world_cant_attack_self")});
  }
  if (the<WorldManager>().marches.isMarchingToMine(target.pos, toServerSceneId(target.sceneId)))
    return showTip("error_22211");
  if (target.type == TROOP_RES && isFullOfAllies(target)) return showTip("error_22214");
  auto march = marchOn(target, MapTarget, target.type);
  march.wzzd = target.wzzd;
  // A mine held by an enemy is announced with the holder's name as well as its own.
  if (const auto* held = the<WorldManager>().view.getHostileMine(target.pos, target.sceneId))
    march.name = getLang("world_mine_of", held->playerName, target.name);
  // Outside the manor zone the march is complete. Inside it, the march needs a different type and
  // the mine's id in a field of its own.
  if (target.wzzd != ManorZone) return open(march);
  march.type = TROOP_MANOR_KUANG;
  march.kuangId = std::int32_t(target.id);
  // With a power of 0 the player is asked before the army window opens.
  if (ring.power > 0) return open(march);
  askOnce("BuildCircleModule.onAttackClick10", getLang("world_troop_1"), [march] { open(march); });
}

// How many of the player's troops are on their way to such monsters. Each may earn one of the
// rewards that are left today.
std::int64_t troopsTo(const std::function<bool(std::int64_t monster)>& isMeant) {
  // The list holds pairs, with the troop as the second part. The type is tested first, so isMeant
  // is given only ids of monster targets.
  return std::ranges::count_if(
      the<WorldManager>().marches.getTaskTroopList(), [&](const auto& each) {
        return each.second.type == TROOP_MONSTER && isMeant(each.second.targetId);
      });
}

// Sorts out the daily reward limits of hunters and treasure guards, then compares levels for
// whatever is left. Returning early with attack() skips the level question.
void attackMonster(const MapCircleMod& ring) {
  const MapObject& target = *ring.info;
  if (!checkZone(target.wzzd, ZoneVisit::Attacking)) return;
  const auto attack = [ring] { toAttack(ring); };
  // The id is looked up only for monsters. Any other type gets a null row and passes straight to
  // the level test.
  const auto* row =
      target.type == TROOP_MONSTER ? config<HunterCfg>().find(std::int32_t(target.id)) : nullptr;
  if (row) {
    const auto hunts = answerTo<HUNT_FACTS>();
    const auto askAnyway = [&](const char* key, HUNT_FACTS::Count count) {
      askOnce(std::string("BuildCircleModule:attackTreasureHunter/") + key,
              getLang(key, count.most), attack);
    };
    const bool isHigh = row->isHighLevel == 1;
    if (row->monstertype == row->Hunter) {
      const auto count = isHigh ? hunts.highHunters : hunts.hunters;
      // Troops already on their way will use up rewards too, so they are counted for the same
      // monster type and the same high or normal level. With 2 rewards left and 1 troop coming the
      // attack starts, but with 2 coming the player is asked first.
      const auto coming = troopsTo([row](std::int64_t monster) {
        const auto* other = config<HunterCfg>().find(std::int32_t(monster));
        return other && other->monstertype == row->Hunter && other->isHighLevel == row->isHighLevel;
      });
      return count.left > coming ? attack()
                                 : askAnyway(isHigh ? "treasureMap_19" : "treasureMap_15", count);
    }
    // Only the guard at the tile of the player's current treasure map target may be attacked. A
    // high guard with no rewards left leads to a question, a normal one with view.vip equal to 1
    // is attacked at once, and the others go on to the level test.
    if (row->monstertype == row->TreasureGuard) {
      if (the<TreasureMapManager>().getTarget().pos != target.pos) return showTip("error_22229");
      if (isHigh && hunts.highGuards.left <= 0)
        return askAnyway("treasureMap_20", hunts.highGuards);
      if (!isHigh && target.view.vip == 1) return attack();
    }
  }
  const bool hasAllies = the<WorldManager>().view.getAlliedMine(target.pos, target.sceneId);
  // Against a target of level 20, a player of level 19 or more attacks at once, while one of level
  // 18 is asked first. Allies at the tile also do away with the question.
  if (hasAllies || the<RoleManager>().getLevel() > target.lv - 2) return attack();
  ask({.name = "BuildCircleModule:attackMine",
       .text = getLang("world_attack_mine"),
       .yes = attack,
       .yesLabel = getLang("common_10047"),
       .noLabel = getLang("world_troop_back")});
}

// Looks the object up again, because the ring holds a copy from when it was opened and the shield
// may have changed since. Targets that are not players, and tiles with no object now, count as
// unshielded.
bool isShieldedNow(const MapObject& target) {
  const auto now = the<WorldManager>().view.objectAt(target.pos, target.sceneId);
  return target.type == TROOP_PLAYER && now && now->view.isProtected == 1;
}

// Chooses the checks by the kind of target. The pirate invitation comes first, since it opens a
// window of its own instead of a march.
void onAttack(const MapCircleMod& ring) {
  const MapObject& target = *ring.info;
  auto& world = the<WorldManager>();
  if (getInviteType(target.type) == InviteToPirate) {
    const auto level = commonCfg("haidao_level");
    if (the<RoleManager>().getLevel() < level) return showTip("world_pirate_level_limit", level);
    open(PirateGoMod{1, target.type, target.pos, target.name});
  } else if (target.type == TROOP_PLAYER) {
    if (isShieldedNow(target)) return showTip("error_22205");
    // checkProtect is given the attack to continue with, and toAttack runs here only if it returns
    // false. Dropping that condition could start the attack twice.
    if (!world.checkProtect([ring] { toAttack(ring); })) toAttack(ring);
  } else if (target.type == TROOP_RES) {
    // A mine in the manor zone can be attacked only if its tile has team information and the corps
    // named there is on the player's team. Missing information counts as a refusal.
    const auto* held = the<ManorManager>().getTeamInfoByPos(target.pos);
    if (target.wzzd == ManorZone && !(held && TeamManager::checkIsSameTeam(held->corpsId)))
      return showTip("error_22234");
    // The limit on mine levels leaves out the manor zone, which has passed its own test above.
    const auto highest = world.view.getKuanDianLvlOpen();
    if (target.wzzd != ManorZone && highest < target.lv)
      return showTip("world_kuangdian_max_lvl", highest);
    if (!checkZone(target.wzzd, ZoneVisit::Attacking)) return;
    // Protection matters only for a mine on the world map that an enemy holds. For other mines the
    // first half of the condition below is true, and checkProtect is not called.
    const bool endsShield = target.sceneId == WORLD_SCENE &&
                            world.view.getHostileMine(target.pos, target.sceneId) != nullptr;
    if (!endsShield || !world.checkProtect([ring] { toAttack(ring); })) toAttack(ring);
  } else {
    attackMonster(ring);
  }
}

void onAttackHandler(const MapCircleMod& ring) {
  // A ring with pt set stands for a convoy and is raided directly, before the war and reward
  // checks that follow.
  if (ring.pt) return raidConvoy(ring.info->convoy);
  if (!checkWarlordOperate({.hasStarted = true, .other = &*ring.info})) return;
  // Different monsters can belong to one hunt and share its rewards, so troops are matched by hunt
  // and not by monster id. With 1 reward left and 1 such troop on its way, the player is asked
  // first. An empty rewardsLeft means no such check.
  const auto facts = answerTo(HUNT_FACTS{.monster = ring.info->id});
  const auto isSameHunt = [&](std::int64_t monster) {
    return answerTo(HUNT_FACTS{.monster = monster}).hunt == facts.hunt;
  };
  if (ring.info->type == TROOP_MONSTER && facts.rewardsLeft &&
      *facts.rewardsLeft <= troopsTo(isSameHunt)) {
    return askOnce("BuildCircleModule.toAttackGuoQing/" + std::to_string(facts.hunt),
                   getLang("activity_1377"), [ring] { onAttack(ring); });
  }
  onAttack(ring);
}

// A convoy needs the harbour check, while any other target needs the shield check. Both come
// before the question, so a scout that cannot go is never priced.
void onDetectHandler(const MapCircleMod& ring) {
  const MapObject& target = *ring.info;
  if (!checkWarlordOperate({.hasStarted = true}) || !checkZone(target.wzzd, ZoneVisit::Scouting))
    return;
  if (ring.pt && !checkHarbor("trade_54")) return;
  if (!ring.pt && isShieldedNow(target)) return showTip("error_22205");
  // The target is copied into the callback, because the player may answer after the ring is gone.
  // The price reaches the request from the question, so both use the same figure.
  askToScout("BuildCircleModule:onDetectClick", target.lv, target.name,
             [target, isConvoy = ring.pt.has_value()](std::int64_t price) {
               constexpr std::int32_t fromTheRing = 1;
               auto& reports = the<MailManager>().reports;
               // A convoy is named by its owner and team instead of a tile, and so takes a
               // different request.
               if (isConvoy) {
                 return reports.reqTradeScout(
                     {.roleId = target.id, .troopId = target.convoy.teamId, .price = price});
               }
               reports.reqScout({.pos = target.pos,
                                 .mapId = toServerSceneId(target.sceneId),
                                 .extId = fromTheRing,
                                 .seenId = seenAt(target),
                                 .price = price});
             });
}

// A troop of the player guards that base, or is on the way there.
bool isGuarding(const MapObject& base) {
  // The garrison slot is kept apart from the list of troops, so both have to be searched. A troop
  // counts when its target id and server map match the base, whatever tile it was sent to.
  const auto& marches = the<WorldManager>().marches;
  const auto guards = [&](const TaskTroopInfo& troop) {
    return (troop.type == TROOP_GUARD || troop.type == TROOP_GUARDING) &&
           troop.targetId == base.id && troop.mapId == toServerSceneId(base.sceneId);
  };
  const auto& inSlot = marches.getGarrisonTroop();
  return (inSlot && guards(*inSlot)) ||
         std::ranges::any_of(marches.getTaskTroopList(),
                             [&](auto& each) { return guards(each.second); });
}

void onGuardHandler(const MapCircleMod& ring) {
  const MapObject& target = *ring.info;
  if (!checkWarlordOperate({.hasStarted = true, .other = &target})) return;
  if (isGuarding(target)) return showTip("error_22211");
  open(marchOn(target, Garrison, TROOP_GUARD));
}

// The player's own base opens the recovery panel before any other check. For another base, a full
// fanRong is tested first, then the state of the war, and last the rescue limit, which refuses as
// soon as view.value reaches it.
void onRescueHandler(const MapCircleMod& ring) {
  const MapObject& target = *ring.info;
  if (target.id == the<RoleManager>().getRoleId())
    return dispatchEvent(EventName::SHOW_WARLORD_RECOVER_PANEL{});
  if (target.view.fanRong >= target.view.fanRongMax) return showTip("kf_warlord_53");
  if (!checkWarlordOperate({.hasStarted = true})) return;
  if (answerTo<EventName::WARLORD_FACTS>().rescueLimit <= target.view.value)
    return showTip("kf_warlord_46");
  open(marchOn(target, Rescue, TROOP_RESCUE));
}

// Only a mine selects the marches tab; elsewhere the window keeps its default.
void onOwnTroops(const MapCircleMod& ring) {
  if (!checkWarlordOperate({})) return;
  ArmyMod troops{.mapId = toServerSceneId(ring.info->sceneId)};
  if (ring.info->type == TROOP_RES) troops.tabId = marchesTab;  // the one that gathers there
  open(troops);
}

// The attack that a scout report leads to. Whoever was scouted may have moved, and another player
// may stand there now, so it waits for the server's answer about the tile.
class ScoutedAttack final : public BaseManager {
 public:
  // Starts the wait for one report, and a later call replaces the report that is still waiting.
  void begin(const ScoutReportDetail& report) {
    // Only those who have a base in this battle of the Peak War can march there at once.
    const bool isReady =
        report.mapId == topWar().getMyBtlId() && the<WorldManager>().hasBaseOn(DFDJ_SCENE);
    // Without a base in that battle the player is only taken to the place, and no attack is stored
    // to follow.
    if (mapOf(report.mapId) == PeakWarMap && !isReady)
      return topWar().visit(report.mapId, WorldUtil::numToTile(report.pos));
    const int sceneId = toClientSceneId(report.mapId);
    visitTile(report.pos, sceneId);
    // If the scene has not changed to the wanted one by now, the attack is given up and nothing is
    // left waiting.
    if (the<SceneManager>().getSceneId() != sceneId) return;
    *_report = report;
    *_wantedAt = getTimerS();
    // The report is stored before this point because onTileKnown takes it from there. A player
    // base waits for that player's details, a mine or convoy waits for the players in view, and
    // anything else has no answer to wait for.
    if (report.type == TROOP_PLAYER) {
      the<WorldManager>().view.reqMapPlayerSamePlaceReq(report.pos, report.targetId, report.mapId);
    } else if (report.type == TROOP_RES || isConvoy(report)) {
      dispatchEvent(EventName::TO_VIEW_PLAYERS{WorldUtil::numToPix(report.pos)});
    } else {
      onTileKnown();
    }
  }

 private:
  static bool isConvoy(const ScoutReportDetail& report) {
    return report.type == TROOP_IN_TRADE || report.type == TROOP_TRADE_BACK;
  }

  void registerAll() override {
    on<MapPlayerDetailRsp>([this](auto& answer) {
      // The first star reaches the value held for this login and the second the report inside the
      // optional. Details of another player, or with no report waiting, are ignored.
      if (*_report && answer.mapViewData.playerId == (*_report)->targetId) onTileKnown();
    });
    on<MapViewPlayerRsp>([this](auto& view) {
      if (!*_report || view.mapId != (*_report)->mapId) return;
      // The answer covers a whole view, so a mine must be listed at the reported tile before the
      // attack goes on. For a convoy, an answer for the right map is enough.
      const bool showsMine =
          std::ranges::count(view.mapMineDataList, (*_report)->pos, &MapMineData::pos) > 0;
      if (showsMine || isConvoy(**_report)) onTileKnown();
    });
    // Without this, a report whose request was refused would stay behind, and a later answer could
    // start an attack the player no longer expects.
    on<EventName::REQUEST_REFUSED>([this] { _report->reset(); });
  }

  void onTileKnown() {
    // Empties the store while taking the report, so that a second matching answer does not attack
    // again. The report must be present, as the optional is dereferenced without a test.
    const auto report = *std::exchange(*_report, std::nullopt);
    the<Visits>().lookAt(*_wantedAt, [&] { attack(report); });
  }

  // Judges the tile by what stands there now, not by what the scout saw. A vacated tile gives a
  // tip, and so does a base that turns out to be the player's own or an ally's.
  static void attack(const ScoutReportDetail& report) {
    if (isConvoy(report)) return attackConvoy(report);
    const auto target =
        the<WorldManager>().view.objectAt(report.pos, toClientSceneId(report.mapId));
    if (!target) return showTip("error_22204");
    if (target->type == TROOP_PLAYER) {
      const auto relation = relationTo(target->id, target->view.junTuanID);
      if (relation == Relation::Own) return showTip("world_own_base");
      if (relation == Relation::Ally) return showTip("error_22206");
    }
    // A kind with its own tap handler is left to it. The others run the ring's attack action with
    // the fresh object, and so pass the same checks as a tap on the ring.
    const auto& tapped = mapKind(target->type).tapped;
    tapped ? tapped(*target) : runMapAction(OperateAttack, {report.pos, target});
  }

  static void attackConvoy(const ScoutReportDetail& report) {
    // Convoys are keyed by player id and tie together. If the convoy is among the known lines, its
    // current data is used; otherwise one is put together from the report, with the reported tile
    // as its start.
    const auto& lines = the<WorldManager>().marches.getWorldXingJun();
    const auto atSea = lines.find({report.targetId, report.tie});
    if (atSea != lines.end()) return raidConvoy(atSea->second);
    raidConvoy({.playerId = report.targetId,
                .teamId = report.tie,
                .startPos = report.pos,
                .type = TROOP_IN_TRADE,
                .playerName = report.name,
                .playerLv = report.lv});
  }

  // Empty when no attack is waiting. It is set together with _wantedAt, the time that is handed to
  // lookAt once the tile is known.
  PerLogin<std::optional<ScoutReportDetail>> _report{this};
  PerLogin<double> _wantedAt{this};
};
const ManagerRow<ScoutedAttack> scoutedAttackRow;

// Each of these handlers dereferences ring.info, so the operations need a ring with an object on
// it, even for convoys.
const MapActionRow rows[] = {{OperateAttack, onAttackHandler},
                             {OperateScout, onDetectHandler},
                             {OperateGuard, onGuardHandler},
                             {OperateRescue, onRescueHandler},
                             {OperateOwnTroops, onOwnTroops}};

}  // namespace

void attackScouted(const ScoutReportDetail& report) { the<ScoutedAttack>().begin(report); }

}  // namespace kite
