/*
 * Takes trade convoys from the formation editor to the map and prepares raids on them. TradeView
 * stops the editor's march and opens a confirmation sheet, whose button sends it; raidConvoy()
 * goes the other way and opens the editor with a convoy as target. MarchAdvisor answers the
 * editor's questions about marches to map events: handlers write their result into the event
 * itself, and isStopped tells that the march must not go out by the usual way. Forecast and
 * confirmation both rest on offerOf() and tradeForecast(), so they reckon alike.
 */
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/campaign/fight_office_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/manager/world/trade_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/sheet_window.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/march/march_view.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/events/trade_parts.h"
#include "kite/module/world_module/map_checks.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/rule/common.h"
#include "kite/rule/world/trade.h"

// Convoys in the formation editor and on the map, and what else the editor asks of the map's
// events.
namespace kite {
namespace {

using namespace engine;
using namespace EventName;
using namespace GameDef;

// Whether the trade day is running is asked on each call, so an offer can change while the editor
// is open.
TradeOffer offerOf(TradePlace place, const TradeGoods& goods) {
  return tradeOfferOf(place, goods, isEventRunning(ACT_TRADE_DAY_ID));
}

class TradeView final : public MarchView {
 public:
  explicit TradeView(ArmySettingPage& editor)
      : MarchView(editor, {.to = MarchTo::Trade,
                           .label = "protTrade_1001",
                           .icon = "cargo-ship",
                           .kind = TROOP_TRADE,
                           .isAttack = false,
                           .losesUnits = false}) {}

 private:
  TradePlace place() const { return {target().isCity, target().harborLv}; }
  std::string shownName() const {
    return target().isCity ? target().name : getLang("trade_27", target().name);
  }
  void registerAll() override {
    MarchView::registerAll();
    on<MARCH_CHECK>([this](auto& check) {
      // The check is also raised for marches of other kinds, which must pass untouched.
      if (check.request.type != TROOP_TRADE) return;
      const auto& goods = target().tradeInfo;
      check.request.tradeId = goods.key;
      // tradeAmount carries the tax rate of the goods, not a quantity.
      check.request.tradeAmount = goods.tax;
      // Stopped even though nothing is wrong: the request is handed to the confirmation sheet, and
      // its button calls sendMarch().
      check.isStopped = true;
      open(TradeConfirmMod{check.request, _editor.troop().getZaiZhong().load,
                           formatTime(marchSeconds()), target().harborLv, shownName(), goods,
                           target().targetXY, target().isCity});
    });
  }
  NodeRef initTop() override { return peacefulTop("ocean sea cargo-ship", shownName(), _forecast); }
  void doRefresh() override {
    MarchView::doRefresh();
    const auto offer = offerOf(place(), target().tradeInfo);
    // The load comes from the troop as it is set up now, so each refresh of the editor renews the
    // forecast.
    const auto [loaded, seconds] = tradeForecast(_editor.troop().getZaiZhong().load, offer);
    _forecast->removeChildren();
    _forecast->add(
        richText(getLang("army_47", itemThing(itemOfGoods(place(), target().tradeInfo.key)).name,
                         formatNumber(double(loaded)),
                         target().isCity ? target().name : getLang("army_46", target().harborLv),
                         formatNumber(double(offer.cap)), formatTime(double(seconds))),
                 look::bodyText(19)));
  }

  const BoxRef _forecast = column({.across = Align::Fill}, {});
};

const FormationModeRow tradeMode{
    {.enemyType = Trade, .carrier = AttackType::March, .view = makeView<TradeView>}};

NodeRef fact(const char* key, std::string value, const char* icon) {
  return attributeLine(getLang(key), std::move(value), "", "", icon);
}

NodeRef confirmation(const TradeConfirmMod& convoy) {
  const TradePlace place{convoy.isCity, convoy.harborLv};
  const auto [loaded, seconds] = tradeForecast(convoy.zaizhong, offerOf(place, convoy.tradeInfo));
  // The tax is in ten-thousandths: 50000 loaded at a rate of 250 costs 1250, and the cargo row
  // shows the remaining 48750. Multiplying first keeps small rates from being rounded away.
  const auto tax = loaded * convoy.tradeInfo.tax / 10000;
  auto cargo = itemRow({itemOfGoods(place, convoy.tradeInfo.key), loaded - tax});
  cargo.text = subColorStr(convoy.name) + "  " + tileText(convoy.pos);
  return sheet({infoRow(cargo), fact("trade_loaded", grouped(loaded), "cargo-crate"),
                fact("trade_taxes", grouped(tax), "two-coins"),
                fact("trade_way", convoy.xingjun, "cargo-ship"),
                fact("trade_loading_time", formatTime(double(seconds)), "stopwatch"),
                note(getLang("trade_warning")),
                dialogButton("trade_set_sail", [request = convoy.reqInfo, isCity = convoy.isCity] {
                  // The manager is told to await the departure before the march is sent, so it is
                  // ready when the answer comes. A city passes 0 in place of the seenId.
                  the<TradeManager>().awaitDeparture(request.targetXY, isCity ? 0 : request.seenId);
                  sendMarch(request);
                  visitTile(the<WorldManager>().getSelfPos());
                  closeModule<TradeConfirmMod>();
                })});
}

const auto confirm = sheetWindow<TradeConfirmMod>({.title = "trade_title", .content = confirmation},
                                                  {.onLayer = ALERT_LAYER});

NodeRef convoySheet(const TradeInfoMod& mod) {
  if (!mod.info.info) return nullptr;
  const auto& convoy = mod.info.info->convoy;
  std::vector<ItemCount> escort;
  // The count is left at 0, so the sheet receives which units escort the convoy but not how many.
  for (const auto& units : convoy.fightUnitList) escort.push_back({units.id, 0});
  // The sheet closes itself when the countdown of the convoy's remaining time ends.
  return sheet(
      {infoRow({.left = emblemIcon("cargo-ship"),
                .title = subColorStr(convoy.playerName),
                .text = getLang(convoy.type == TROOP_TRADE ? "trade_outbound" : "trade_40"),
                .right = countdownLabel(convoy.remainTime, formatTime, closeModule<TradeInfoMod>)}),
       fact("rank_lv", grouped(convoy.playerLv), "rank-3"),
       fact("trade_from", tileText(convoy.startPos), "anchor"),
       fact("trade_to", tileText(convoy.targetPos), "compass"),
       look::sectionHead(getLang("trade_escort")), smallRewards(escort)});
}

const auto convoyInfo = sheetWindow<TradeInfoMod>({.title = "trade_convoy", .content = convoySheet},
                                                  {.onLayer = ALERT_LAYER});

// Where the targeted convoy will be in so many seconds.
std::int32_t convoyTile(const ArmyMod& target, double seconds = 0) {
  // Without a line, or with a total time of zero that could not be divided by, the fixed target
  // tile is used. Otherwise the share of the way covered is reckoned: of 1000 seconds with 400
  // left it is 0.6 now, and 0.7 for 100 seconds ahead.
  const auto& line = target.troopInfo;
  if (!line || line->totalTime <= 0) return target.targetXY;
  return tileOnTheWay(line->startPos, line->targetPos,
                      1 - (line->remainTime.left() - seconds) / double(line->totalTime));
}

int distanceToConvoy(const ArmyMod& target) {
  // At least 1, so a convoy passing over the player's own tile still gives a distance to reckon
  // with.
  return std::max(1,
                  WorldUtil::getTileDistance(the<WorldManager>().getSelfPos(), convoyTile(target)));
}

void checkPlunder(MARCH_CHECK& check) {
  if (check.request.type != TROOP_TRADE_ATTACK) return;
  // Stopped from the outset, so each early return below refuses the raid; just the way to the end
  // releases it.
  check.isStopped = true;
  if (the<TradeManager>().getRemainCount().attackTimeLeft <= 0) return showTip("trade_76");
  // A convoy without a line is not at sea, and the request keeps the fixed tile it came with.
  if (const auto& line = check.target.troopInfo) {
    auto& request = check.request;
    request.tradeDistance = distanceToConvoy(check.target);
    const double travel = getTimeByDistance(request.tradeDistance);
    // The raid has to arrive with at least SEA_WAR_TIME of the convoy's voyage left, or there
    // would be no time for the battle. The editor closes because that target cannot be reached any
    // more.
    if (line->remainTime.left() - SEA_WAR_TIME < travel + 0.005) {
      showTip("trade_43");
      return closeModule<ArmyMod>();
    }
    // Aims ahead, at the tile the convoy will have reached after the travel time. The pixel
    // coordinates are derived from that tile, so they must be set after it.
    request.targetXY = convoyTile(check.target, travel);
    request.pixX = std::int32_t(WorldUtil::numToPix(request.targetXY).x);
    request.pixY = std::int32_t(WorldUtil::numToPix(request.targetXY).y);
  }
  check.isStopped = false;
  showTip("trade_58");
}

void setPace(MARCH_PACE& pace) {
  const auto& target = pace.target;
  // A raid gets its travel time from the convoy's present place and skips the factor below, which
  // concerns pirates and resource tiles on the world map.
  if (target.type == TROOP_TRADE_ATTACK) {
    pace.march.convoySeconds = getTimeByDistance(distanceToConvoy(target));
    return;
  }
  const auto object =
      target.mapId == WorldMap ? tileMap().getPosInfo(target.targetXY) : std::nullopt;
  if (!object || (object->type != TROOP_PIRATE && object->type != TROOP_RES)) return;
  if (the<FightOfficeManager>().isFightOfficeTime(
          object->type == TROOP_PIRATE ? FightOfficeCfg::Pirates : FightOfficeCfg::Mines,
          object->lvl))
    pace.march.warOfficeFactor = commonCfg("fogo");
}

void listRewards(MARCH_REWARDS& won) {
  const auto object =
      the<WorldManager>().view.objectAt(won.target.targetXY, toClientSceneId(won.target.mapId));
  // The object on the map has the say, as long as it is in view; otherwise the id the target came
  // with is used.
  const auto id = object ? std::int32_t(object->id) : won.target.id;
  if (won.target.enemyType == Pirate) won.items = getHaidaojiangli(id);
  // An id may be found in HunterCfg by chance, so the type of the march must say monster as well.
  if (const auto* monster = config<HunterCfg>().find(id);
      monster && won.target.type == TROOP_MONSTER)
    won.items = monster->reward;
}

// A manager, not a window, so the editor's events find a listener whichever window is open.
class MarchAdvisor final : public BaseManager {
  void registerAll() override {
    on<MARCH_CHECK>(checkPlunder);
    on<MARCH_PACE>(setPace);
    on<MARCH_REWARDS>(listRewards);
  }
};

const ManagerRow<MarchAdvisor> marchAdvisorRow;

}  // namespace

void raidConvoy(const XingJunInfo& convoy) {
  if (!checkHarbor("trade_53")) return;
  // The refusals run in order and the first that applies shows its tip: outbound convoys, those
  // from the player's own city, the player's own and those of allies.
  if (convoy.type == TROOP_TRADE) return showTip("trade_48");
  if (convoy.startPos == the<WorldManager>().getSelfPos()) return showTip("trade_51");
  const auto relation = relationTo(convoy.playerId, convoy.junTuanId);
  if (relation == Relation::Own) return showTip("trade_50");
  if (relation == Relation::Ally) return showTip("trade_57");
  // A convoy at sea has no fixed tile: it takes along its line, from which checkPlunder() works
  // out the meeting point when the march is sent. One in port is met at its starting place and
  // carries no line.
  const bool isAtSea = convoy.type == TROOP_TRADE_BACK;
  const ArmyMod raid{.enemyType = MapTarget,
                     .type = TROOP_TRADE_ATTACK,
                     .targetXY = isAtSea ? 0 : convoy.startPos,
                     .name = convoy.playerName,
                     .lv = convoy.playerLv,
                     .playerId = convoy.playerId,
                     .teamId = convoy.teamId,
                     .troopInfo = isAtSea ? std::optional(convoy) : std::nullopt};
  // With a shield up the player is asked first. The handler holds a copy of the raid, since the
  // answer comes after this call has returned.
  if (!the<CommanderManager>().buffs.getBuffInfoByType(CommanderBuffs::baseShield))
    return open(raid);
  ask({.name = "BuildCircleModule:onAttackHandler",
       .text = getLang("world_protect_attack"),
       .yes = [raid] { open(raid); }});
}

}  // namespace kite
