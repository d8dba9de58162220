// The peak war on its map: the strongholds, and the score above them.
#include "kite/event/chat/share.h"
#include "kite/event/troop/army.h"
#include "kite/event/war/peak_war.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/war/event_state.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/city_module/map/city_actions.h"
#include "kite/module/share_chooser.h"
#include "kite/module/troop_module/march/march_view.h"
#include "kite/module/war_module/peak_war_parts.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/tile_sheet.h"
#include "kite/rule/chat/markup.h"
#include "look/scenery/theatre.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Gives 0 both for a stronghold that nobody holds and for one the map has no data on. Callers
// can't tell these apart and treat both as free.
std::int64_t holderAt(std::int32_t pos) {
  const auto* tile = the<WorldManager>().view.getTopWarCityInfoByPos(pos, topWar().getBattleId());
  return tile ? tile->corpsId : 0;
}

// Empty while nobody holds it.
std::string holderName(std::int32_t pos) {
  const auto* tile = the<WorldManager>().view.getTopWarCityInfoByPos(pos, topWar().getBattleId());
  return tile && tile->corpsId != 0 ? getCrsName(tile->corpsSrvName, tile->corpsName) : "";
}

// The object id is the key of the stronghold table. The result is null when the table has no such
// row, which each caller checks.
const DFDJjudianCfg* strongholdOf(const MapObject& object) {
  return config<DFDJjudianCfg>().find(std::int32_t(object.id));
}

// Everything that depends on the holder is read here once, and the art function keeps copies of
// the kind and the color. An object without a table row falls back to look 0.
MapLook strongholdLook(const MapObject& object) {
  const auto holder = holderAt(object.pos);
  const auto* row = strongholdOf(object);
  return {.art =
              [kind = row ? row->look : 0, color = holderColor(holder)] {
                return look::stronghold(look::Stronghold(kind), color);
              },
          .variant = std::int32_t(holder),
          .name = object.name,
          .color = holderColor(holder),
          .tiles = 1,
          .status = holderName(object.pos)};
}

// Ties this kind of map object to its look and to the sheet below, which is opened by position
// alone.
const MapKindRow strongholds{
    {.type = GameDef::TROOP_JUDIAN, .look = strongholdLook, .tapped = [](auto& object) {
       open(TopWarStrongholdMod{object.pos});
     }}};

// Reads the stronghold from the map by its position whenever it is needed, so holder and name
// follow the map. The defenders are not on the map and come from a scouting report.
class TopWarStrongholdModule final : public TileSheet {
  std::int32_t pos() const { return loadData<TopWarStrongholdMod>().pos; }
  MapObject object() const override {
    // When the map no longer has the object, a bare one with the position stands in; facts() then
    // leaves the sheet empty if it finds no table row.
    return the<WorldManager>().view.objectAt(pos(), DFDJ_SCENE).value_or(MapObject{pos()});
  }
  std::string title() const override { return object().name; }

  void askServer() override { topWar().reqPeakWarCityScoutReq(topWar().getBattleId(), pos()); }
  void registerAll() override {
    // Keeps the report for this position.
    onOwnTile(&PeakWarCityScoutRsp::pos, _report);
    refreshOn<PeakWarSpecialEnergyRsp>();
    // A change on the map can mean new defenders, so they are scouted again. The refresh right
    // after shows the new holder without waiting for that answer.
    on<MapPeakWarCityInfoNotify>([this] {
      askServer();
      refresh();
    });
    on<KfzStateNotify>([this] {
      // Other stages of an open war leave the sheet open.
      if (!TopWarManager::isTopWarOpen()) close();
    });
  }

  Nodes facts() override {
    const auto* row = strongholdOf(object());
    if (!row) return {};
    const auto holder = holderName(pos());
    Nodes parts{
        centred(holder.empty() ? getLang("cityBattle_1156") : getLang("cityWarMap_4", holder),
                look::bodyText(20, holderColor(holderAt(pos())))),
        note(getLang("topWar_holding", row->score)), look::sectionHead(getLang("cityBattle_1004"))};
    Nodes cards;
    // Three cases: without a report neither cards nor a note appear, an empty report gives the
    // note, and otherwise each troop gets a card.
    if (_report)
      for (const auto& defender : _report->troopList) cards.push_back(defenderCard(defender));
    if (_report && cards.empty()) parts.push_back(note(getLang("topWar_undefended")));
    // Fills the last row of the two columns: three defenders make four nodes.
    if (cards.size() % 2 == 1) cards.push_back(make<Node>());
    parts.push_back(scrollBeyond(270, inColumns(std::move(cards), 2)));
    return parts;
  }

  Nodes buttons() override {
    // The place is written into the share when the buttons are built, and the handler sends that
    // text to whichever channel is chosen.
    const Share share{.send = [span = placeSpan()](ShareTo channel) {
      return answerTo(EventName::SHARE{.channel = int(channel), .message = span}).sent;
    }};
    // The label and color say whether this is a move to an own stronghold or an attack. The press
    // leads to march() unless whyNot() gives a reason.
    auto fight =
        pressUnless(whyNot,
                    wideButton(isOurs() ? "main_1015" : "world_attack", {},
                               isOurs() ? look::ButtonKind::Yellow : look::ButtonKind::Red),
                    [this] { march(); });
    return {canShare(share) ? wideButton(
                                  "world_share", [=, this] { showShareChooser(*this, share); },
                                  look::ButtonKind::Blue)
                            : nullptr,
            fight};
  }

  // The test against 0 is needed because a free stronghold has holder 0, which would otherwise
  // equal the id of a player without a corps.
  bool isOurs() const { return holderAt(pos()) != 0 && holderAt(pos()) == role().junTuanId; }

  std::string placeSpan() const {
    const auto shown = object();
    // The values are told apart by their position in the span. The battle id comes last, since the
    // same position exists in each battle.
    return markupSpan('t', {shown.pos, shown.name, shown.lv, 0, int(DFDJ_SCENE), shown.id,
                            topWar().getBattleId()});
  }

  // Gives the key of the reason, or an empty string when the player may march. Taking part is
  // tested first, so a watcher is told so in every stage and not that the fight has yet to begin.
  static std::string whyNot() {
    if (topWar().getMyBtlId() == 0 || topWar().getMyBtlId() != topWar().getBattleId())
      return "topWar_only_watching";
    return TopWarManager::getState() == PeakFighting ? "" : "topWar_not_begun";
  }

  void march() {
    // Without war energy the offer takes the place of the march, and the sheet stays open behind
    // it.
    if (topWar().getEnergyInfo().count <= 0) return offerPeakEnergy();
    const auto shown = object();
    // Built in full before close(), as it reads the position and the holder through this sheet.
    // seenId records who held the place when the player decided to march.
    const ArmyMod target{.enemyType = City,
                         .mapId = topWar().getBattleId(),
                         .type = GameDef::TROOP_JUDIAN,
                         .targetXY = shown.pos,
                         .name = shown.name,
                         .lv = shown.lv,
                         .seenId = holderAt(shown.pos),
                         .isFriendly = isOurs()};
    close();
    open(target);
  }

  std::optional<PeakWarCityScoutRsp> _report;
};
const ModuleRow<TopWarStrongholdModule, TopWarStrongholdMod> strongholdSheet;

// Tells the formation editor of the war energy.
class PeakMarches final : public BaseManager {
  void registerAll() override {
    // The question is answered by writing into it. Marches to other targets are left untouched, so
    // their own rules for energy still apply.
    on<EventName::MARCH_ENERGY>([](auto& asked) {
      if (asked.target.type == GameDef::TROOP_JUDIAN) asked.left = topWar().getEnergyInfo().count;
    });
  }
};
const ManagerRow<PeakMarches> peakMarchesRow;

// The score of both corps while the map of a battle is shown.
class TopWarHudModule final : public UIModule {
  static constexpr double askEvery = 10;
  static constexpr float sideWidth = 118;

  void registerAll() override {
    refreshOn<PeakWarScoreNotfiy, PeakWarSpecialEnergyRsp, PeakWarBattleFieldInfoRsp,
              KfzStateNotify>();
    // A stronghold that changes hands alters the scores, which the map notice doesn't carry; they
    // are asked for at once instead of at the next tick.
    on<MapPeakWarCityInfoNotify>([] { askServer(); });
  }
  void doLoad() override {
    UIModule::doLoad();
    // The energy is asked for once per load, unlike the scores, which the timer repeats every ten
    // seconds.
    topWar().reqPeakWarSpecialEnergyReq();
    askServer();
    addCaller("scores", [] { askServer(); }, 0, askEvery, askEvery);
  }
  static void askServer() {
    const auto battle = topWar().getBattleId();
    // Tested at each call, because the timer goes on running when no battle is shown or the war
    // has closed.
    if (battle == 0 || !TopWarManager::isTopWarOpen()) return;
    topWar().reqPeakWarScoreReq(battle);
    topWar().reqPeakWarBattleFieldInfoReq(battle);
  }

  // The two boxes live as long as the module; doRefresh changes just what is in them.
  NodeRef initUI() override { return overWarMap(_scores, {_own}); }

  static NodeRef side(std::int64_t corpsId, const std::string& name, std::int64_t score,
                      std::int32_t rate) {
    return column({.gap = 0, .width = sideWidth},
                  {plainLabel(name, look::bodyText(17, holderColor(corpsId)), sideWidth),
                   make<Label>(grouped(score), look::titleText(26)),
                   make<Label>(getLang("topWar_rate", rate), look::quietText(14))});
  }

  void doRefresh() override {
    // Both boxes are emptied first, so a battle without answers shows nothing instead of the
    // scores of the one before.
    _scores->removeChildren();
    _own->removeChildren();
    const auto battle = topWar().getBattleId();
    const auto* score = topWar().getCampScoreInfo(battle);
    const auto* field = topWar().getWarStateInfo(battle);
    // The scores and the player's merit come in separate answers, and nothing is drawn until both
    // are held.
    if (!score || !field) return;
    const auto& stage = the<EventState>().of(KfzEvent::PeakWar);
    // The end of the muster is the beginning of the fight, so the same end time is announced with
    // another text.
    const char* until = stage.state == PeakMuster ? "topWar_begins" : "topWar_ends";
    auto clock = countdownTo(double(stage.endTime), [](double left) { return formatTime(left); });
    auto middle =
        column({.gap = 2, .width = 78}, {make<Label>(getLang(until), look::quietText(14)), clock});
    _scores->add(look::panel(
        {.padding = {8, 8}},
        {row({side(score->corpsId1, score->corpsName1, score->score1, score->rate1), middle,
              side(score->corpsId2, score->corpsName2, score->score2, score->rate2)})}));
    // Those who watch another battle see the scores but neither energy nor merit, which belong to
    // the player's own.
    if (topWar().getMyBtlId() != battle) return;
    auto energy =
        look::pill({brassIcon("power-lightning", 20),
                    make<Label>(getLang("city_war_energy", topWar().getEnergyInfo().count),
                                look::bodyText(16))});
    onTap(*energy, offerPeakEnergy);
    energy->setName("warEnergy");
    _own->add(energy);
    _own->add(look::pill({make<Label>(getLang("topWar_merit", field->merit), look::bodyText(16))}));
  }

  const BoxRef _scores = stack({}), _own = row({.gap = 8}, {});
};
const ModuleRow<TopWarHudModule, TopWarHudMod> hud{{.onLayer = MAIN_LAYER, .exitClose = false}};

}  // namespace
}  // namespace kite
