/*
 * Draws cities on the map and opens, at a tap, the pop-up that fits the city's state. openPopup
 * picks the kind once; after that CitySheet works it out again from the city's record, so an open
 * sheet changes its facts and buttons when a war begins or ends. askServer requests a scouting
 * report that lands in _report, and pushes about the city ask again and redraw. Until the answer
 * comes only the record can be shown, so code that reads _report tests it first. The constants at
 * the end tie window data and map objects to this code.
 */
#include "kite/event/role/role.h"
#include "kite/event/world/map_events.h"
#include "kite/game/answers.h"
#include "kite/kit/names.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/parts/rows.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/city_module/map/city_actions.h"
#include "kite/module/world_module/bookmarks.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/tile_sheet.h"
#include "kite/rule/city/facility.h"
#include "kite/rule/item_sum.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

// A city on a map, and the five pop-ups that a tap on it leads to.
namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// Callers that wrap the button in pressUnless pass an empty handler, because pressUnless is given
// the action instead.
Ref<look::Button> actionButton(const char* key, std::function<void()> pressed,
                               ButtonKind kind = ButtonKind::Blue) {
  auto button = look::button(getLang(key), std::move(pressed), {.kind = kind, .height = 54});
  grow(button);
  return button;
}

// The bar moves on by itself, and stops short of the end until the server says that the occupation
// is over.
NodeRef occupationBar(const MapCityInfo& tile) {
  // Id 0 stands for no corps. Without the first test, 0 on both sides would turn the bar green.
  const bool isOurs = tile.corpsId != 0 && tile.corpsId == role().junTuanId;
  auto bar =
      make<look::Bar>(look::BarStyle{.kind = isOurs ? look::BarKind::Green : look::BarKind::Red});
  // The lambda holds a plain pointer because the bar itself runs it; an owning reference would
  // make the bar keep itself alive. The tile is copied, so the count starts from the values as
  // received.
  const auto show = [bar = bar.get(), tile] {
    const auto speed = double(tile.status == TileRising ? tile.hpSpeed : -tile.hpSpeed);
    // Projected from the last record: with 400 of 1000, a speed of 5 and a time difference of 20,
    // a rising tile has 500 and shows 50, a falling one 300 and shows 30. The clamp keeps the
    // result within 0 to 99, and a maximum of 0 gives 0 instead of a division by it.
    const auto count = double(tile.hpCur) + speed * std::floor(getServerTime() - tile.receiveTime);
    const auto percent =
        tile.hpMax > 0 ? std::clamp(std::floor(100 * count / double(tile.hpMax)), 0.0, 99.0) : 0;
    bar->setProgress(percent, 100);
    bar->setText(getLang("team_1336", percent));
  };
  // The sequence waits before its first call, so without this one the bar would start out unset.
  show();
  bar->run(forever(sequence({wait(1), call(show)})));
  return bar;
}

// The order decides: a factory keeps its own pop-up even during a war, and a city with kuafu 1
// gets the war pop-up even in peace. Of the rest, those with a row get the peace pop-up and those
// without it the branch one. Operations is never returned, as that pop-up has its own button.
CityPopup popupOf(const CityView& city) {
  if (city.isFactory()) return CityPopup::Factory;
  if (city.cfg.kuafu == 1 || city.isWarOn()) return CityPopup::War;
  return city.row ? CityPopup::Peace : CityPopup::Branch;
}

// The pop-ups differ in what they tell about the city and in their buttons. All of them follow the
// city's record while they are open, also when a war begins or ends.
class CitySheet : public TileSheet {
 protected:
  explicit CitySheet(CityPopup popup) : _opened(popup) {}
  virtual std::int32_t cityId() const = 0;

 private:
  CityView city() const { return CityView(cityId()); }
  // Operations stays fixed while the sheet is open. Otherwise the opening kind is ignored and
  // derived anew, so a sheet opened as Peace answers War here once the war is on.
  CityPopup kind() const { return _opened == CityPopup::Operations ? _opened : popupOf(city()); }
  MapObject object() const override { return city().object(); }
  std::string title() const override { return city().nameAndLevel(); }

  void registerAll() override {
    onOwnTile(&CityScoutRsp::pos, _report);
    on<MapCityInfoNotify>([this](auto& push) {
      if (city().isIn(push)) follow();
    });
    // Colors and buttons depend on the player's corps id, so a change of corps matters as much as
    // a push about the city.
    on<EventName::TEAM_CHANGE>([this] { follow(); });
    on<CityAbandonRsp>(ifAskedHere([this] { close(); }));
    refreshOnBookmarks(*this);
  }

  // The redraw does not wait for the answer: the new record is shown with the old report until the
  // next one arrives.
  void follow() {
    askServer();
    refresh();
  }

  void askServer() override {
    // The operations pop-up uses nothing of the report, so it sends no request.
    if (!city().exists() || kind() == CityPopup::Operations) return;
    cityWar().reqCityScoutReq(city().cfg);
    if (kind() == CityPopup::Factory) cityWar().reqZlCityAtkInfoReq(cityId());
  }

  NodeRef head() override {
    const auto shown = city();
    // The gears lead to the operations pop-up of the same city, and are left out when this sheet
    // is that pop-up.
    auto more = look::roundButton(
        "gears", [id = cityId()] { open(CityOperationMod{id}); }, ButtonKind::Blue, 42);
    more->setName("cityActions");
    auto place = row({.gap = 8}, {grow(make<Label>(tileText(shown.pos()), look::quietText())),
                                  kind() == CityPopup::Operations ? nullptr : more,
                                  helpButton("CityInfoModule:onClickTips", helpKey())});
    auto words =
        column({.gap = 6, .across = Align::Fill}, {place, holderLine(), protection(), bar()});
    return row({.gap = 14}, {shown.view({192, 136}), grow(words)});
  }

  // A factory gets 11 in whatever pop-up. Kuafu 1 gives 12 only in the peace and war pop-ups, so
  // the same city has 12 in its war pop-up and 10 in the operations one.
  std::string helpKey() const {
    const bool tellsOfMap = kind() == CityPopup::Peace || kind() == CityPopup::War;
    return cityHelp(city().isFactory() ? 11 : city().cfg.kuafu == 1 && tellsOfMap ? 12 : 10);
  }

  NodeRef holderLine() const {
    const auto shown = city();
    const auto color = isOccupier(shown) ? COLOR_2 : holderColor(shown.side());
    return plainLabel(shown.heldBy(), look::bodyText(20, color), 350);
  }

  // The player's corps is taking this factory city.
  static bool isOccupier(const CityView& shown) {
    // A zlCorpsId of 0 must not match a player whose own id is 0.
    return shown.tile() && shown.tile()->zlCorpsId != 0 &&
           shown.tile()->zlCorpsId == role().junTuanId;
  }

  NodeRef protection() const {
    const auto* tile = city().tile();
    if (!tile || tile->status != TileProtected) return nullptr;
    return countdownTo(double(tile->pTime),
                       [](double left) { return getLang("cityBattle_1088", formatTime(left)); });
  }

  NodeRef bar() const {
    const auto shown = city();
    const auto* tile = shown.tile();
    const auto color = shown.isOurs() ? look::BarKind::Green : look::BarKind::Red;
    // The war pop-up also serves a city with kuafu 1 in peace, hence the separate test for the
    // war. During a war without a report this branch is skipped and the next test returns null, so
    // there is no bar until the answer comes.
    if (kind() == CityPopup::War && _report && shown.isWarOn()) {
      const auto left = _report->remainTime > 0 ? formatTime(double(_report->remainTime))
                                                : getLang("cityBattle_1062");
      return captionedBar("cityBattle_1152", look::bar({.kind = color}, double(_report->hpCur),
                                                       double(_report->hpMax), left));
    }
    // The row has to be tested before its style is read.
    if (!tile || !shown.row || shown.isFactory() || shown.row->style == shown.row->TradePort ||
        shown.isWarOn())
      return nullptr;
    return prosperityBar(tile->frCur, tile->frMax, color);
  }

  Nodes facts() override {
    Nodes parts = kind() == CityPopup::Peace ? spoils() : Nodes{note(city().benefit())};
    // The operations pop-up ends here with the links, before anything that needs the report.
    if (kind() == CityPopup::Operations) {
      parts.push_back(row({.gap = 16}, links()));
      return parts;
    }
    if (kind() == CityPopup::Factory) parts.push_back(factoryView());
    Nodes cards;
    if (_report)
      for (const auto& defender : _report->troopList) cards.push_back(defenderCard(defender));
    // Only a report with an empty troop list shows that nobody defends; while the report is
    // awaited the grid is simply empty.
    const bool isUndefended = _report && cards.empty();
    // An odd number is filled up with an empty node: 3 cards become 4 cells, so both rows of the
    // two columns are full.
    if (cards.size() % 2 == 1) cards.push_back(make<Node>());
    parts.push_back(look::sectionHead(getLang("cityBattle_1004")));
    parts.push_back(isUndefended ? note(getLang("cityBattle_1175"))
                                 : scrollBeyond(270, inColumns(std::move(cards), 2)));
    if (kind() == CityPopup::Peace) parts.push_back(row({.gap = 10}, peaceButtons()));
    return parts;
  }

  Nodes spoils() const {
    // The amounts need both a report and a holder; otherwise the general benefit note takes their
    // place.
    if (!_report || city().holder().corpsId == 0) return {note(city().benefit())};
    std::vector<ItemCount> items;
    // The pointer walks cityOutputIds in step with the five counts, so their order must match the
    // array's: baoshi takes the first id, gui the fifth. With fewer than five ids the loop would
    // read past the end.
    const auto* id = cityOutputIds;
    for (const auto count :
         {_report->baoshi, _report->tie, _report->you, _report->tong, _report->gui})
      addItems(items, {{*id++, count}});
    addItems(items, fromRewardList(_report->itemList));
    return {
        look::sectionHead(getLang(_report->status == 0 ? "cityBattle_1160" : "cityBattle_1161")),
        amountGrid(items)};
  }

  // Gives the capacity in quiet times, and the two sides with the moving bar while the city is
  // fought over. The result is null until the report comes.
  NodeRef factoryView() const {
    const auto* tile = city().tile();
    if (!_report) return nullptr;
    if (!tile || !isFoughtOver(*tile)) return capacityView(city(), *_report);
    // The garrison of a city without a holder comes as the number of its name.
    const auto& name = _report->defCorpsName;
    const auto defender =
        city().holder().corpsId == 0 ? nameOf(std::atoi(name.c_str()), name) : name;
    auto sides =
        row({.along = Align::Fill}, {make<Label>(getLang("city_attacker", _report->atkCorpsName),
                                                 look::bodyText(18, Color::hex(0xF08686))),
                                     make<Label>(getLang("city_defender", defender),
                                                 look::bodyText(18, Color::hex(0xB0EDFF)))});
    return column({.gap = 6, .across = Align::Fill}, {sides, occupationBar(*tile)});
  }

  Nodes peaceButtons() const {
    const auto id = cityId();
    // The key in otherwise is the answer for a city without a holder. Capturing the id rather than
    // a CityView lets why look the holder up again, as it can change while the sheet is open.
    const auto ifHeld = [id](const char* key, const char* otherwise, std::function<void()> then) {
      const auto why = [=] { return CityView(id).holder().corpsId != 0 ? "" : otherwise; };
      return pressUnless(why, actionButton(key, {}), std::move(then));
    };
    // The hall is tested first, so a trade port that also has a hall gets only the facilities
    // button.
    if (hasFacility(city().cfg, FacilityHall))
      return {ifHeld("city_facilities", "cityExpand_21", [id] { open(CityExpandBuildMod{id}); })};
    if (!hasStyle(id, ZhuChengShuXingCfg::TradePort)) return {};
    return {ifHeld("city_trade", "trade_60", [id] { open(TradeCityMod{CityView(id).pos(), id}); })};
  }

  Nodes buttons() override {
    const auto shown = city();
    // The rule and the action share one signature, so one helper serves scouting and fighting. The
    // kind is fixed when the button is built, while the city is looked up anew at both calls.
    const auto order = [id = cityId(), popup = kind()](const char* key, ButtonKind color, auto why,
                                                       auto act) {
      return pressUnless([=] { return why(popup, CityView(id)); }, actionButton(key, {}, color),
                         [=] { act(popup, CityView(id)); });
    };
    // Inside means that the player's corps is taking this factory or holds the city undisputed. A
    // city of their own that is being fought over counts as outside, so the attack button can
    // appear for it.
    const bool isInside =
        isOccupier(shown) || (shown.isOurs() && !(shown.tile() && isFoughtOver(*shown.tile())));
    const bool takesGarrisons = isInside && shown.row;
    // During a war a branch city is fought for from its own pop-up only.
    const bool isElsewhere = kind() == CityPopup::Operations && shown.isWarOn() &&
                             verdictOn(kind(), shown) == CityVerdict::Barred;
    // Scouting is offered in the operations pop-up, or in the war pop-up while isAct is 0. A war
    // city without a record gets no such button.
    const bool hasScouts = !isInside && !isElsewhere &&
                           (kind() == CityPopup::Operations ||
                            (kind() == CityPopup::War && shown.tile() && shown.tile()->isAct == 0));
    // The second value is false only for the operations pop-up, which already shows the links
    // among its facts.
    const CityWarProPertyMod details{cityId(), kind() != CityPopup::Operations};
    Nodes all{actionButton("world_detail", [=] { open(details); })};
    if (hasScouts)
      all.push_back(order("world_detect_label", ButtonKind::Blue, whyNoCityScouts, scoutCity));
    if (isInside && kind() == CityPopup::Factory)
      all.push_back(pressUnless([] { return TeamManager::isTeamOfficial() ? "" : "team_1125"; },
                                actionButton("city_give_up", {}),
                                [id = cityId()] { askToGiveUp(CityView(id)); }));
    if (takesGarrisons && kind() != CityPopup::Factory && shown.cfg.kuafu == 0)
      all.push_back(
          actionButton("main_1012", [pos = shown.pos()] { open(CityWarGarrisonMod{pos}); }));
    // At most one of the two fight buttons appears. Both use the same rule and action, so only the
    // text and the color tell the sides apart. A player inside a city without a row gets neither,
    // unless allies hold it.
    if (takesGarrisons || shown.isHeldByAllies()) {
      all.push_back(order("main_1015", ButtonKind::Yellow, whyNoCityFight, fightForCity));
    } else if (!isInside && !isElsewhere) {
      all.push_back(order("world_attack", ButtonKind::Red, whyNoCityFight, fightForCity));
    }
    return all;
  }

  const CityPopup _opened;
  // Empty until the server answers; registerAll binds it to the answers for this sheet's own tile.
  std::optional<CityScoutRsp> _report;
};

template <class Mod, CityPopup popup>
struct CityPopupModule final : CitySheet {
  CityPopupModule() : CitySheet(popup) {}
  std::int32_t cityId() const override { return loadData<Mod>().cityId; }
};
template <class Mod, CityPopup popup>
using CityPopupRow = ModuleRow<CityPopupModule<Mod, popup>, Mod>;

const CityPopupRow<CityInfoMod, CityPopup::Peace> peacePopup;
const CityPopupRow<BranchCityInfoMod, CityPopup::Branch> branchPopup;
const CityPopupRow<CityWarOperInfoMod, CityPopup::War> warPopup;
const CityPopupRow<FactoryInfoMod, CityPopup::Factory> factoryPopup;
// The strings repeat the names of the four other data types. The compiler does not compare them,
// so a renamed type must be changed here too.
const CityPopupRow<CityOperationMod, CityPopup::Operations> operationsPopup{
    {.closeWhenOpen = {"CityInfoMod", "BranchCityInfoMod", "CityWarOperInfoMod",
                       "FactoryInfoMod"}}};

void openPopup(const MapObject& object) {
  const auto id = std::int32_t(object.id);
  switch (popupOf(CityView(id))) {
    case CityPopup::Factory:
      return open(FactoryInfoMod{id});
    case CityPopup::War:
      return open(CityWarOperInfoMod{id});
    case CityPopup::Branch:
      return open(BranchCityInfoMod{id});
    // This case serves Peace, as popupOf gives no Operations.
    default:
      return open(CityInfoMod{id});
  }
}

// Protection outranks war in the sign: a protected tile shows the shield even when isAct is not 0.
// The art is a function that keeps only the id and looks the city up when it is called.
MapLook cityLook(const MapObject& object) {
  const CityView city(std::int32_t(object.id));
  const auto* tile = city.tile();
  return {.art = [id = city.cfg.id] { return CityView(id).art(); },
          .name = object.name,
          .color = holderColor(city.side()),
          .tiles = 3,
          .sign = !tile                           ? ""
                  : tile->status == TileProtected ? "checked-shield"
                  : tile->isAct != 0              ? "crossed-swords"
                                                  : "",
          .status = city.holder().name};
}

const MapKindRow cities{{.type = GameDef::TROOP_CITY, .look = cityLook, .tapped = openPopup}};

}  // namespace
}  // namespace kite
