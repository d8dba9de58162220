/*
 * Decides what a press in a city's pop-up does and gives the reason when it can't be done. Both
 * start from the same verdict, worked out from the city's record, the pop-up and the player's
 * corps, so the reason functions and the action functions must be changed together. An attack ends
 * in the troop editor, opened with a target that records the circumstances of the war. When the
 * troop is about to march, a manager checks that target again. Scouting, giving up a city and the
 * card of a defender stand beside this path.
 */
#include "kite/module/city_module/map/city_actions.h"

#include "kite/event/troop/army.h"
#include "kite/kit/names.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/player_card.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/troop_module/march/march_view.h"
#include "kite/module/world_module/map_checks.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using enum CityVerdict;

void closeCityPopups() {
  for (const auto name :
       {typeName<CityInfoMod>(), typeName<CityOperationMod>(), typeName<CityWarOperInfoMod>(),
        typeName<FactoryInfoMod>(), typeName<BranchCityInfoMod>(), typeName<CityDefendMod>()})
    the<ModuleManager>().close(name);
}

// The target keeps the state of this moment, and CityMarches later compares it with the city. For
// an attack on the city isForWar follows the war, and for a garrison it follows the siege, so a
// garrison sent outside a siege isn't stopped when no war is on.
void openEditor(const CityView& city, EnemyType enemyType, std::int32_t kind) {
  const ArmyMod target{.enemyType = enemyType,
                       .mapId = city.cfg.kuafu,
                       .type = kind,
                       .targetXY = city.pos(),
                       .name = city.name(),
                       .lv = city.cfg.lvl,
                       .seenId = city.insideId(),
                       .isCpWar = enemyType == City && city.isBesieged(),
                       .isFriendly = city.isHeldByAllies(),
                       .isForWar = enemyType == City ? city.isWarOn() : city.isBesieged()};
  // The target is complete before the pop-ups close, and the editor opens after them, so it isn't
  // among what is closed.
  closeCityPopups();
  open(target);
}

// A troop that was put together for a war doesn't march once that is over. In a siege the capital
// goes back and forth meanwhile: the troop fights those inside, or joins them if they are its side.
class CityMarches final : public BaseManager {
  void registerAll() override {
    on<EventName::MARCH_CHECK>([](auto& check) {
      const auto& target = check.target;
      // The id noted when the editor opened may name a side that has since lost the place, so the
      // check on who is inside is lifted for a siege.
      if (target.isCpWar) check.request.seenId = anybody;
      // Targets not meant for a war skip the lookup, and so does a tile without a city: a null
      // city lets the march go on.
      const auto* city = target.isForWar ? cityOnTile(target.mapId, target.targetXY) : nullptr;
      if (!city || CityView(city->id).isWarOn()) return;
      check.isStopped = true;
      showTip("city_war_over");
      closeModule<ArmyMod>();
    });
  }
};
const ManagerRow<CityMarches> cityMarchesRow;

void attackCity(const CityView& city) { openEditor(city, City, GameDef::TROOP_CITY); }

void askThenAttack(const CityView& city, const char* alertName, const char* question) {
  // The id is kept and not the view, and a new view is made on the answer. The city may have
  // changed while the question was open.
  ask({.name = alertName, .text = getLang(question), .yes = [id = city.cfg.id] {
         attackCity(CityView(id));
       }});
}

// Troops march to the cities of the cross-server map only from a base there.
bool needsBase(const CityView& city) {
  return city.cfg.kuafu != 0 && !the<WorldManager>().hasBaseOn(KUAF_SCENE);
}

void askToMoveIn() {
  if (!cityWar().checkKuaFuCityOpenDay()) return;
  ask({.name = "CityInfoModule.joinTheWarAlert", .text = getLang("cityBattle_1120"), .yes = [] {
         closeCityPopups();
         open(KuafCityWarMapMod{});
       }});
}

std::string whyTooWeak() {
  const bool isReached = the<RoleManager>().getLevel() >= cityWarLevel;
  return isReached ? "" : getLang("cityBattle_1089", cityWarLevel);
}

// The rules of a factory city hold in every pop-up.
CityPopup rulesOf(CityPopup popup, const CityView& city) {
  return city.isFactory() ? CityPopup::Factory : popup;
}

// Without a record, or with type 0, the attack needs no question. Type 1 asks one question and
// other types the second.
void attackFactory(const CityView& city) {
  const auto* info = cityWar().getCityAtkInfo(city.cfg.id);
  if (!info || info->type == 0) return attackCity(city);
  askThenAttack(city, "FactoryInfoModule.toAtkCity",
                info->type == 1 ? "cityBattle_1128" : "cityBattle_1129");
}

// An empty result means that nothing is in the way. The verdict must come from verdictOn for the
// same city: it gives none without a tile, and the protected cases read the tile here without
// testing it.
std::string whyNot(CityVerdict verdict, CityPopup popup, const CityView& city) {
  switch (verdict) {
    case Unheld:
      return city.isOurs() ? "city_garrison_war_only" : "city_war_only";
    case Garrison:
      return "";
    case Protected:
    case NeutralProtected:
      // The time left is the end of protection minus the server's time.
      return getLang(verdict == Protected ? "cityBattle_1090" : "cityBattle_1091",
                     formatTime(double(city.tile()->pTime) - getServerTime()));
    case War: {
      if (!the<RoleManager>().isInGroup()) return "teamBattle_1085";
      const auto* info =
          popup == CityPopup::Factory ? cityWar().getCityAtkInfo(city.cfg.id) : nullptr;
      // The wait applies to the factory pop-up alone. If the record says 1000 and the server's
      // time is 940, the text shows 60 seconds; from 1000 on the result is empty.
      const auto wait = info ? double(info->time) - getServerTime() : 0;
      return wait > 0 ? getLang("cityBattle_1127", formatTime(wait)) : "";
    }
    case Attack:  // a city of the cross-server map can't be raided between wars
      return city.cfg.kuafu == 1 ? "city_war_only" : "";
    case Barred:
      return popup == CityPopup::War ? "cityBattle_1155" : "team_1341";
  }
  return "";
}

// The verdicts that forbid a fight aren't tested here, so whyNot has to be asked first. A war
// attack goes ahead at once, while an attack outside a war asks for consent if the player's base
// has a shield.
void actOn(CityVerdict verdict, CityPopup popup, const CityView& city) {
  if (verdict == Garrison) return openEditor(city, EnemyType::Garrison, GameDef::TROOP_GUARD);
  if (verdict == War && popup == CityPopup::Factory) return attackFactory(city);
  if (verdict == War ||
      !the<CommanderManager>().buffs.getBuffInfoByType(CommanderBuffs::baseShield))
    return attackCity(city);
  askThenAttack(city, "CityInfoModule:doAttack", "world_protect_attack_city");
}

void sendScouts(const CityView& city) {
  askToScout(
      "CityOperationModule:toFightOrSpy", city.cfg.lvl, city.name(),
      [pos = city.pos(), mapId = city.cfg.kuafu, seenId = city.insideId()](std::int64_t price) {
        the<MailManager>().reports.reqScout(
            {.pos = pos, .mapId = mapId, .seenId = seenId, .price = price});
      });
}

}  // namespace

std::optional<CityVerdict> verdictOn(CityPopup popup, const CityView& city) {
  if (!city.tile()) return {};
  return cityVerdict(popup, city.cfg, *city.tile(), role().junTuanId);
}

// The order matters. A branch has its own two reasons, and a missing base comes before the
// player's level because the button then offers to move in and doesn't attack. A besieged city
// passes the test of closed cities. The verdict is asked last, and without a record there is no
// reason to give.
std::string whyNoCityFight(CityPopup popup, const CityView& city) {
  popup = rulesOf(popup, city);
  if (popup == CityPopup::Branch)
    return city.holder().corpsId != 0 ? "cityBattle_1162" : "city_war_only";
  if (needsBase(city)) return cityWar().isMoveInOpen() ? "" : "cityBattle_1131";
  if (const auto why = whyTooWeak(); !why.empty()) return why;
  if (!city.isBesieged() && isCityClosed(city.cfg, the<VipManager>().getOpenDays()))
    return "error_22604";
  const auto verdict = verdictOn(popup, city);
  return verdict ? whyNot(*verdict, popup, city) : "";
}

void fightForCity(CityPopup popup, const CityView& city) {
  // Matches the reason function: without a base, the press leads to the question about moving in.
  if (needsBase(city)) return askToMoveIn();
  popup = rulesOf(popup, city);
  if (const auto verdict = verdictOn(popup, city)) actOn(*verdict, popup, city);
}

// In the war pop-up a city that nobody holds is the sole obstacle. Elsewhere a war verdict without
// a base gives no reason, because scoutCity then offers to move in.
std::string whyNoCityScouts(CityPopup popup, const CityView& city) {
  const auto verdict = verdictOn(popup, city);
  if (popup == CityPopup::War) return verdict == Unheld ? "cityBattle_1154" : "";
  if (const auto why = whyTooWeak(); !why.empty()) return why;
  if (!verdict || verdict == Attack || (verdict == War && needsBase(city))) return "";
  return verdict == Unheld ? "team_1340" : whyNot(*verdict, popup, city);
}

void scoutCity(CityPopup popup, const CityView& city) {
  const auto verdict = verdictOn(popup, city);
  // Scouts go out from the war pop-up or against a city open to attack. With a war verdict
  // elsewhere the press shows the defenders or offers the move, and the other verdicts do nothing.
  if (popup == CityPopup::War || verdict == Attack) return sendScouts(city);
  if (verdict == War) needsBase(city) ? askToMoveIn() : open(CityDefendMod{city.cfg.id});
}

void askToGiveUp(const CityView& city) {
  ask({.name = "FactoryInfoModule.toGiveUpCity",
       .text = getLang("cityBattle_1126"),
       .yes = [id = city.cfg.id] { cityWar().reqCityAbandonReq(id); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

NodeRef defenderCard(const CityDefender& defender, const char* icon, const char* kindKey) {
  constexpr float side = 56, textWidth = 180;
  // A name found for the id alone marks a defender who is no player. This one test decides the
  // head, the line below the name and whether a tap does something.
  const bool isPlayer = nameOf(defender.roleId).empty();
  const bool isOwn = defender.roleId == the<RoleManager>().getRoleId();
  auto head = isPlayer ? playerHead({defender.headId}, side, isOwn ? 0 : defender.roleId)
                       : stack({.width = side}, {brassIcon(icon, 46)});
  auto words = column(
      {.gap = 2, .across = Align::Start},
      {honoredName(defender.roleId, nameOf(defender.roleId, defender.roleName), look::bodyText(17),
                   textWidth - 50),
       plainLabel(isPlayer ? defender.corpsName : getLang(kindKey), look::quietText(15), textWidth),
       defender.ext == 0
           ? nullptr
           : look::bar({.kind = look::BarKind::Red, .width = textWidth, .height = 20},
                       double(defender.ext), double(defender.ext2),
                       formatNumber(defender.ext) + " / " + formatNumber(defender.ext2))});
  auto card = look::inset({.padding = {8, 6}, .across = Align::Fill},
                          {row({.gap = 8, .along = Align::Start}, {head, words})});
  // The player's own card doesn't react to taps. The id is copied because the defender's record
  // needn't outlive this call.
  if (isPlayer && !isOwn) onTap(*card, [id = defender.roleId] { lookAtPlayer(id); });
  return card;
}

}  // namespace kite
