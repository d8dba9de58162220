/*
 * Fits the troop editor with everything that concerns a march: the target on top, notes on energy,
 * time and losses, and the button that sends the troop. A refresh reads target and troop from the
 * editor and updates the labels, and messages from the server trigger such refreshes. Sending
 * passes through a chain of checks, may pause for a purchase of energy, lets other parts of the
 * game alter or stop the request, and ends in an invitation to the corps or the march itself. The
 * end of the code registers the views by type of enemy, and a gate that stops the editor from
 * opening when no troop could leave.
 */
#include "kite/module/troop_module/march/march_view.h"

#include "engine/sprite.h"
#include "kite/core/find.h"
#include "kite/core/number.h"
#include "kite/event/event_name.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/manager/world/trade_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/error.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/banner_view.h"
#include "kite/module/troop_module/loss_text.h"
#include "kite/module/world_module/map_checks.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/service/vip.h"
#include "kite/rule/world/raid.h"

namespace kite {

using namespace engine;
using namespace EventName;
using namespace GameDef;

namespace {

const KuangDianCfg* mineOf(const ArmyMod& target) {
  // A manor mine is known by its row id, a mine on the map only by its tile. Other targets have no
  // mine, and callers must expect null.
  if (target.type == TROOP_MANOR_KUANG) return config<KuangDianCfg>().find(target.kuangId);
  return target.type == TROOP_RES ? tileMap(target.mapId).mineAt(target.targetXY) : nullptr;
}

bool mayTakeCorpsAlong(const ArmyMod& target, std::int32_t kind) {
  constexpr int marchGuide = 2000;
  const auto& corps = the<TeamManager>().getMyTeamInfo();
  // The count includes the player, so at least 2 are needed for anyone to invite. The invitation
  // is also left out during the guide's march step.
  if (!corps || corps->curMemberNum < 2 || the<GuideManager>().getCurGuideId() == marchGuide)
    return false;
  // For a mine its own sharing rule decides alone, and the kinds below are not consulted.
  if (const auto* mine = mineOf(target)) return mine->zudui == mine->shared;
  return kind == TROOP_PIRATE || kind == TROOP_ROBBER ||
         (kind == TROOP_PLAYER && target.mapId != CrossServerMap);
}

// Who else fights there, the officers that the scouts saw, and the gems where those can be taken.
std::string noteOn(const CachedScout& report) {
  std::string text;
  // The gap goes in front of each part but the first, so missing parts leave no stray spaces.
  const auto add = [&text](const std::string& part) { text += (text.empty() ? "" : "   ") + part; };
  if (report.garrisons > 0) add(getLang("mail_more_troops", report.garrisons));
  std::vector<std::string> officers;
  for (const auto& officer : report.generalList)
    if (const auto* row = CommanderListManager::getJunGuanCfg(officer.id))
      officers.push_back(getLang(row->name));
  // Officers without a table row were dropped before, so they don't count here: three known ones
  // give the first name and a 2.
  if (officers.size() > 1)  // six names have no room
    officers.front() += " " + getLang("kit_gainMore", officers.size() - 1);
  if (!officers.empty()) add(getLang("world_enemy_officers", officers.front()));
  // Cities count only on the world map; manor mines and players count on each map.
  if (report.baoshi > 0 && (report.type == TROOP_MANOR_KUANG || report.type == TROOP_PLAYER ||
                            (report.type == TROOP_CITY && report.mapId == WorldMap)))
    add(getLang("common_10158", formatNumber(double(report.baoshi))));
  return text;
}

void closeWaysToMarch() {
  for (const auto* way :
       {"MailMod", "FightReportMod", "SpyMailMod", "InviteMod", "ArmyMod", "RobberOperateMod"})
    the<ModuleManager>().close(way);
}

}  // namespace

// This refers to data that the editor owns. Whatever may run after the editor has closed needs a
// copy.
const ArmyMod& MarchView::target() const { return _editor.loadData(); }

// Whoever stands, sails or trades there may level up while the player fits out a troop.
std::int32_t MarchView::targetLevel() const {
  constexpr std::int32_t assumed = 20;
  const auto& world = the<WorldManager>();
  // Sources are tried from the freshest down: the convoy on the map, the harbour's answer, the
  // object on the tile, and last the level stored with the target.
  const auto* convoy =
      findIn(world.marches.getWorldXingJun(), Marches::LineKey{target().playerId, target().teamId});
  const auto now = world.view.objectAt(target().targetXY, toClientSceneId(target().mapId));
  const auto level = convoy                              ? convoy->playerLv
                     : _levelInHarbor > 0                ? _levelInHarbor
                     : now && now->id == target().seenId ? now->lv
                                                         : target().lv;
  // The first source that exists is final, even if its level is 0; then 20 is assumed, so that
  // prices and rewards always have a positive level to work with.
  return level > 0 ? level : assumed;
}

void MarchView::registerAll() {
  // A purchase left over from an earlier showing must not send a march now.
  _awaitsEnergy = false;
  on<ReportScoutInfoRsp>([this] { doRefresh(); });
  on<MapViewPlayerNotify>([this] { doRefresh(); });
  on<XingJunNotify>([this] { doRefresh(); });
  on<TradeDetailRsp>([this](auto& harbor) {
    const auto convoy = std::ranges::find(harbor.convoys, target().teamId, &ConvoyInfo::id);
    // A convoy that is no longer in the harbour leaves the last known level in place.
    if (convoy == harbor.convoys.end()) return;
    _levelInHarbor = convoy->lv;
    doRefresh();
  });
  on<ErrCodeNotify>([this](auto& refusal) {
    // The price follows from the target's level, so a refusal over the price means that the level
    // is out of date. The harbour is asked again, and its answer sets the level and refreshes the
    // price.
    if (refusal.code == Code::ScoutingDearer && target().type == TROOP_TRADE_ATTACK)
      the<TradeManager>().reqTradeDetailInfo(target().targetXY);
  });
  on<PlayerBuyEnergyRsp>([this](auto& answer) {
    // The order matters: the flag is cleared by any answer of type 0, successful or not, but only
    // a success goes on to march. Offer::No keeps it from asking for another purchase if the
    // energy is still short.
    if (answer.type == 0 && std::exchange(_awaitsEnergy, false) && answer.result == 1)
      addTaskTroop(Offer::No);
  });
  // Without this, a refused purchase would leave the flag set, and a later unrelated one would
  // send the troop.
  on<REQUEST_REFUSED>([this] { _awaitsEnergy = false; });
}

bool MarchView::canScout() const { return _style.isAttack && mapKind(target().type).isScouted; }

const CachedScout* MarchView::getScoutReport() const {
  const auto& cache = the<ScoutCache>();
  // A convoy moves, so its report is filed under its owner and team and not under a tile.
  const auto* report = target().type == TROOP_TRADE_ATTACK
                           ? cache.getScoutTradeReportInfo(target().playerId, target().teamId)
                           : cache.getScoutReportInfo(target().targetXY);
  // The cache knows tiles only by their number, which all three maps use, and whoever was scouted
  // may have left.
  const bool isOfTarget = report && report->mapId == target().mapId &&
                          (target().seenId == anybody || report->seenId == target().seenId);
  // The report has to match the target, be fresh enough and belong to a target that can be
  // scouted; otherwise callers treat the target as unscouted.
  return isOfTarget && report->age() < CachedScout::lifetime && canScout() ? report : nullptr;
}

// The spot starts empty; showTarget() fills it at the first refresh.
NodeRef MarchView::initTop() { return _top = make<Spot>(); }

NodeRef MarchView::ownPower() {
  // The label starts blank and is remembered, as doRefresh() writes the figure into it.
  _ownPower = make<Label>("", look::titleText(24));
  return powerLine(_ownPower);
}

NodeRef MarchView::peacefulTop(const char* recipe, std::string title, NodeRef forecast) {
  auto facts = column({.gap = 8, .across = Align::Fill},
                      {make<Label>(std::move(title), look::bodyText(22)), std::move(forecast),
                       row({.along = Align::Start}, {ownPower()})});
  return troopBanner(recipe, facts);
}

void MarchView::showTarget() {
  const auto* report = getScoutReport();
  // The time of the report and the level tell one content from another; without a report the time
  // is 0. A new report, an expired one or a changed level thus gives a new content.
  _top->show({report ? report->sendTime : 0, targetLevel()}, [&]() -> NodeRef {
    // Each of the two layouts creates only one of these nodes, so both are cleared first. A
    // pointer kept from the former layout would be updated though it is no longer shown.
    _enemy = nullptr;
    _ownPower = nullptr;
    if (!report) return unscoutedTarget();
    const auto level = targetLevel();
    const auto where = getLang("codeWord_132", level) + "  " + tileText(report->targetXY);
    return _enemy = make<EnemySide>(EnemyFacts{target().name, where, level, report->unitList,
                                               noteOn(*report), report->head},
                                    Nodes{rewardButton()});
  });
  // The enemy's side exists only if there is a report, which is why the report can be read here.
  // This stands outside the builder because the player's own power changes with each edit while
  // the target stays the same.
  if (_enemy) _enemy->showPower(_editor.getPower(), report->targetPower);
}

NodeRef MarchView::unscoutedTarget() {
  auto scout = look::button(getLang("world_scout"), [this] { onClickBtnZhencha(); },
                            {.kind = look::ButtonKind::Blue, .height = 60, .width = 170});
  // The price follows the target's level, so it changes once a better source for the level turns
  // up.
  setPrice(*scout, {ITEM_GEM, scoutPrice(targetLevel())});
  auto name = target().name + "  " + getLang("codeWord_132", targetLevel());
  // Position 0 means that the target has no place on the map to show.
  if (target().targetXY != 0) name += "  " + tileText(target().targetXY);
  auto words =
      column({.gap = 4, .across = Align::Start},
             {make<Label>(name, look::bodyText(22)),
              canScout() ? make<Label>(getLang("army_22"), look::bodyText(18, look::palette::amber))
              : _style.isAttack
                  ? nullptr
                  : make<Label>(getLang(_style.purpose), look::bodyText(18, look::palette::ice)),
              canScout() ? make<Label>(getLang("army_23"), look::quietText()) : nullptr, ownPower(),
              row({.gap = 12}, {canScout() ? scout : nullptr, rewardButton()})});
  return troopBanner(_style.isAttack ? "crimson radar binoculars" : _style.banner, words);
}

NodeRef MarchView::rewardButton() const {
  MARCH_REWARDS won{target()};
  const bool isHeld = target().seenId > 0;  // its guards are gone, and so is their reward
  // This fills in what the view knows by itself; the event below lets others add to it or replace
  // it.
  if (const auto* mine = mineOf(target()); mine && !isHeld) won.items = mine->item;
  if (target().type == TROOP_PLAYER && target().mapId == WorldMap) {
    won.items = {{ITEM_EXPERIENCE, raidExperience(the<RoleManager>().getLevel(), targetLevel())}};
  }
  // The event has to come before the test for emptiness, since for many targets its handlers are
  // the only source of rewards.
  dispatchEvent(won);
  if (won.items.empty()) return nullptr;
  const auto experience = std::ranges::find(won.items, ITEM_EXPERIENCE, &ItemCount::id);
  // The button carries the amount of experience, or 0 if the rewards hold none; the sheet behind
  // it lists everything.
  return rewardsButton(experience == won.items.end() ? 0 : experience->count,
                       [name = target().name, items = won.items] {
                         rewardSheet(name, {{getLang("chapter_1080"), items}});
                       });
}

void MarchView::onClickBtnZhencha() const {
  askToScout("ArmySettingPage:onClickBtnZhencha", targetLevel(), target().name,
             [target = target()](std::int64_t price) {
               constexpr auto here = Reports::Shown::ByTheAsker;
               auto& reports = the<MailManager>().reports;
               if (target.type == TROOP_TRADE_ATTACK) {
                 // A convoy is addressed by its owner and team, as it has no lasting tile; other
                 // targets go by tile, map and who was seen there.
                 return reports.reqTradeScout(
                     {.roleId = target.playerId, .troopId = target.teamId, .price = price}, here);
               }
               reports.reqScout({.pos = target.targetXY,
                                 .mapId = target.mapId,
                                 .seenId = target.seenId,
                                 .price = price},
                                here);
             });
}

NodeRef MarchView::initNotes() {
  _energy = make<Label>("", look::bodyText(look::type::body, COLOR_7));
  _moveTime = make<Label>("", look::bodyText());
  if (_style.losesUnits) {
    auto lossRow = lossRowOf(marchKind(), target().mapId, target().wzzd);
    // A robber's box has a loss rate of its own, though its march is of the same kind.
    if (lossRow == RobberLosses && target().isBox) lossRow = RobberBoxLosses;
    const auto usual = lossRate(lossRow);
    // Morale adds only to fights that cost units anyway: a usual rate of 3000 with 500 from morale
    // shows as 35, while a rate of 0 stays 0.
    const auto rate = usual > 0 ? usual + lossesOfMorale() : 0;
    _losses = make<Label>(getLang("army_37", rate / 100.0), look::quietText());
  }
  return row({.gap = 8, .along = Align::Fill, .height = 36}, {_energy, _moveTime, _losses});
}

std::vector<NodeRef> MarchView::initButtons() {
  const auto kind = _style.isAttack ? look::ButtonKind::Red : look::ButtonKind::Yellow;
  // A press may offer to buy energy; the retry after a purchase may not.
  _go = barButton(_style.label, kind, _style.icon, [this] { addTaskTroop(Offer::Yes); });
  _go->setName("march");
  return {_go};
}

void MarchView::doRefresh() {
  // This has to come first, because it creates or drops the label that the next line writes to.
  if (_top) showTarget();
  if (_ownPower) _ownPower->setText(powerText(_editor.getPower()));
  // The button only looks disabled: a press still reaches addTaskTroop(), which tells the player
  // what is wrong.
  _go->setGrayLook(!_editor.troop().canAttack());
  _moveTime->setText(getLang("army_20", formatTime(marchSeconds())));
  const auto energy = role().nengLiang;
  _energy->setVisible(needsEnergy());
  _energy->setRich(getLang("army_energy",
                           colored(std::to_string(energy), energy > 0 ? COLOR_1 : COLOR_6, COLOR_7),
                           role().nengLiangMax));
}

double MarchView::marchSeconds() const {
  const auto& troop = _editor.troop();
  // The way is measured from the player's home on the target's own map, as each scene has its own.
  const auto home = the<WorldManager>().getHomePos(toClientSceneId(target().mapId));
  // The bonuses from role, VIP rank, officers and a special war are added into one sum, while the
  // carrier's speed and the garrison bonus are passed separately.
  March march{.to = _style.to,
              .tiles = WorldUtil::getTileDistance(home, target().targetXY),
              .bonus = role().xingJunRate + vipGives(role().vip, marchSpeedVip) +
                       the<CommanderListManager>().getCommanderSuDu(troop.getJiangLingList()) +
                       (target().isCpWar ? commonCfg("sdbwspeedxz") : 0),
              .carrierPercent = the<ShipManager>().getShipSudu(troop.getShipIndex()),
              .garrisonBonus = role().yuanJunSuDu};
  // Handlers may change the march before its time is worked out, so the value from the answer is
  // used and not the local one.
  return marchTime(answerTo(MARCH_PACE{target(), march}).march);
}

std::int32_t MarchView::marchKind() const {
  // A kind set by the style wins over anything the target says; 0 means that the style leaves it
  // open.
  if (_style.kind != 0) return _style.kind;
  // A target without a type counts as kind 1.
  const auto kind = target().type != 0 ? target().type : 1;
  // A target already under attack carries the kind of the fight. It is turned back into the kind
  // that starts such a march, since requests and loss rates go by that one.
  if (kind == TROOP_FIGHT || kind == TROOP_ATTACK) return TROOP_PIRATE;
  if (kind == TROOP_FIGHT_CITY || kind == TROOP_CONGRESS_FIGHT) return TROOP_CITY;
  return kind == TROOP_RES && target().wzzd == ManorZone ? TROOP_MANOR_KUANG : kind;
}

bool MarchView::needsEnergy() const {
  // As long as the answer reports something left, the march costs no energy.
  if (answerTo(MARCH_ENERGY{target()}).left > 0) return false;
  // Raids on players of the cross-server map are free; everything else costs energy.
  return target().mapId != CrossServerMap || target().type != TROOP_PLAYER;
}

// Whether a march slot is free, and a carrier at home.
static bool checkSlotAndCarrier(std::int32_t kind) {
  const auto& marches = the<WorldManager>().marches;
  const auto& ships = the<ShipManager>();
  // A garrison can leave even when all march slots are taken, provided that its own slot is free.
  const bool isSlotFree = marches.getTaskTroopSize() < ships.getTotalXingJunNum() ||
                          (kind == TROOP_GUARD && marches.hasFreeGarrisonTroop());
  // Only one tip appears: a missing slot is reported before a missing carrier, and the text
  // depends on whether more slots can still be gained.
  if (!isSlotFree)
    showTip(ShipManager::canGetMoreXingJun() ? "error_10122" : "troop_1017");
  else if (!ships.hasFreeShip())
    showTip("army_52");
  return isSlotFree && ships.hasFreeShip();
}

void MarchView::addTaskTroop(Offer offer) {
  if (!_editor.troop().canAttack()) return showTip("army_50");
  // The guided first fight needs neither slot nor carrier.
  if (!target().newPlayer) {
    if (!checkSlotAndCarrier(marchKind())) return;
    if (_editor.troop().getShipIndex() == 0) return showTip("army_51");
  }
  if (needsEnergy() && role().nengLiang <= 0) {
    // The retry after a purchase ends here quietly if the energy is still short, instead of
    // offering the same purchase again.
    if (offer == Offer::No) return;
    // The flag is set only if the view is still loaded; the answer to the purchase then resumes
    // the march in registerAll().
    return the<CommanderManager>().energy.checkBuyEnergy(
        CommanderEnergy::Energy::BagFirst, guard([this] { _awaitsEnergy = isLoaded(); }),
        "ArmySettingPage:onAttack");
  }
  const auto troop = _editor.getTroopInfo();
  // A guided fight is handed over as an event with the chosen units, and no march request is sent.
  if (target().newPlayer) {
    dispatchEvent(GUIDE_FIGHT{target().pos, target().battleId, target().chapterId, troop.unitList});
    return closeWaysToMarch();
  }
  const auto kind = marchKind();
  // Compared by the translated kind, so a pirate whose target already carries a fight kind is
  // caught as well.
  if (kind == TROOP_PIRATE && the<WorldManager>().marches.isAttackingPirate(target().targetXY))
    return showTip("world_pirate_tip2");

  const ArmyMod wanted = target();  // the editor may be gone after the question
  // The request is built in full before the check, so that handlers can judge it, change it or
  // stop it. For trade targets the trade fields carry the owner and the team.
  const auto checked = answerTo(MARCH_CHECK{wanted,
                                            {.type = kind,
                                             .targetXY = wanted.targetXY,
                                             .income = wanted.income,
                                             .direction = wanted.attackType,
                                             .shipIndex = troop.shipIndex,
                                             .fightUnit = troop.unitList,
                                             .generalUnitList = troop.generalUnitList,
                                             .mapId = wanted.mapId,
                                             .ammoInfo = troop.ammoInfo,
                                             .tradeId = wanted.playerId,
                                             .tradeAmount = wanted.teamId,
                                             .seenId = wanted.seenId}});
  if (checked.isStopped) return;
  // From here on the request out of the answer counts, as handlers may have changed it. With a
  // corps to take along, the invitation receives the request; otherwise it leaves at once.
  mayTakeCorpsAlong(wanted, kind) ? open(InviteMod{checked.request}) : sendMarch(checked.request);
}

void shareTarget(std::int32_t pos, const std::string& name, std::int32_t level, std::int64_t id) {
  const auto& joint = the<WorldManager>().joint;
  const auto* held = joint.getOccupiedInfo(pos);
  // The status is shifted by one so that 0 can mean that nobody holds the place: a holder with
  // status 0 is sent as 1.
  const SharePayload target{
      SHARE_TYPE_5,
      {pos, joint.getTeamMineName(name, pos).first, level, held ? held->status + 1 : 0, id}};
  dispatchEvent(shareEvent(target, int(ShareTo::CorpsChat)));
}

void sendMarch(const AddTaskTroopReq& march) {
  request(march);
  // The carrier has left with this march, so the selection is cleared for the next one.
  the<ShipManager>().setSelectedIndex(0);
  closeWaysToMarch();
}

namespace {

class GarrisonView final : public MarchView {
 public:
  explicit GarrisonView(ArmySettingPage& editor)
      : MarchView(editor, {.to = MarchTo::Garrison,
                           .label = "main_1015",
                           .icon = "shield",
                           .isAttack = false,
                           .losesUnits = false}) {}

 private:
  bool needsEnergy() const override {
    // On the cross-server map a garrison is free; elsewhere the general rule applies.
    return target().mapId != CrossServerMap && MarchView::needsEnergy();
  }
};

std::unique_ptr<ModeView> viewOfTarget(ArmySettingPage& editor) {
  const auto& target = editor.loadData();
  // Friendly targets are settled first, before the map is searched for a mine held by allies.
  if (target.isFriendly) return std::make_unique<MarchView>(editor, joinsDefenders);
  const bool joinsAllies =
      the<WorldManager>().view.getAlliedMine(target.targetXY, toClientSceneId(target.mapId));
  // Joining an allied mine is neither an attack nor a cause of losses, so it gets a peaceful
  // style; anything else is an ordinary attack.
  return std::make_unique<MarchView>(editor, joinsAllies ? MarchStyle{.label = "world_gather",
                                                                      .icon = "mining",
                                                                      .isAttack = false,
                                                                      .losesUnits = false,
                                                                      .banner = "jade peaks mining",
                                                                      .purpose = "army_joins_mine"}
                                                         : MarchStyle{});
}

// Nobody puts a troop together that can't leave.
class MarchGate final : public BaseManager {
  void registerAll() override {
    on<MODULE_OPEN_CHECK>([](auto& check) {
      // The check is sent for any module, and the pointer form of the cast gives null instead of
      // throwing when the data is of another type.
      const auto* wanted = std::any_cast<ArmyMod>(&check.loadData);
      const auto* mode = wanted ? formationMode(wanted->enemyType) : nullptr;
      // The gate concerns only attacks by march. Guided fights pass, and so do players without a
      // single carrier.
      if (mode && mode->page == PageType::Attack && mode->carrier == AttackType::March &&
          !wanted->newPlayer && the<ShipManager>().hasShip())
        check.refused |= !checkSlotAndCarrier(wanted->type);
    });
  }
};
const ManagerRow<MarchGate> gate;

// The view is passed as a function, so that each editor gets one of its own when it needs it.
FormationMode marchMode(EnemyType enemyType, std::unique_ptr<ModeView> (*view)(ArmySettingPage&)) {
  return {.enemyType = enemyType, .carrier = AttackType::March, .view = view};
}
const FormationModeRow modes[] = {marchMode(MapTarget, viewOfTarget),
                                  marchMode(Pirate, makeView<MarchView>),
                                  marchMode(Garrison, makeView<GarrisonView>)};

}  // namespace
}  // namespace kite
