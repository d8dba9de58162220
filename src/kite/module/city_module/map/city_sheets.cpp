/*
 * Shows three windows about a city: its worth, its defenders and its garrisons. The first two are
 * tile sheets that ask for a scouting report, keep the answer in _report and build their facts
 * from it. The garrison window reads a list in WorldManager that serves whichever city was asked
 * about last, so it waits for its own answer before using it. Orders to garrisons change nothing
 * here directly; the rows are rebuilt from that list when an answer or a state notice arrives.
 */
#include "kite/config/world/trade.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/city/city_expand.h"
#include "kite/module/city_module/map/city_actions.h"
#include "kite/module/world_module/bookmarks.h"
#include "kite/module/world_module/tile_sheet.h"
#include "look/widgets/bar.h"
#include "look/widgets/panel.h"

// The windows behind a city's pop-up: what it is worth, who defends it, and its garrisons.
namespace kite {
namespace {

using namespace engine;

class CityWarProPertyModule final : public TileSheet {
  CityView city() const { return CityView(loadData<CityWarProPertyMod>().cityId); }
  MapObject object() const override { return city().object(); }
  std::string title() const override {
    return getLang(city().isFactory() ? "cityBattle_1094" : "cityBattle_1025");
  }

  void registerAll() override {
    onOwnTile(&CityScoutRsp::pos, _report);
    refreshOn<CityEpBuildInfoRsp, MapCityInfoNotify>();
    refreshOnBookmarks(*this);
  }

  void askServer() override {
    if (!city().exists()) return;
    city().askTaxOffice();
    cityWar().reqCityScoutReq(city().cfg);
  }

  // The holder's line is put in front of what worth returns, so it leads whichever case applies
  // there.
  Nodes facts() override {
    Nodes parts = worth(city());
    parts.insert(parts.begin(), attributeLine(getLang("cityBattle_1020"), city().holderName(), "",
                                              "", "allied-star"));
    return parts;
  }

  // The case without a row must come first, because the later ones read shown.row. The trade port
  // is tested before the factory, so a city that is both would be described as a trade port.
  Nodes worth(const CityView& shown) const {
    const auto head = [](const char* key) { return look::sectionHead(getLang(key)); };
    if (!shown.row) return {head("cityBattle_1067"), note(shown.benefit())};
    if (shown.row->style == shown.row->TradePort) {
      // The stock comes from the config alone: every MYCityCfg row gives one item with kucun as
      // its amount, whichever trade port is shown.
      std::vector<ItemCount> stock;
      for (const auto& goods : config<MYCityCfg>()) stock.push_back({goods.itemId, goods.kucun});
      return {head("cityBattle_1111"), amountGrid(stock), note(getLang("cityBattle_1087")),
              amountGrid(shown.output())};
    }
    if (shown.isFactory()) {
      // Capacity and the level text both need the report, so until it comes only the benefit is
      // told.
      if (!_report) return {note(shown.benefit())};
      return {note(shown.benefit()), capacityView(shown, *_report), head("cityBattle_1086"),
              note(getLang(entryFor(shown.row->desc_n, _report->channengLv)))};
    }
    std::vector<ItemCount> extras;
    // Only the id is filled in, because the extras are listed by name, while the output above them
    // is an amount per hour.
    for (const auto id : shown.row->fuzu) extras.push_back({id});
    return {head("cityBattle_1039"), amountGrid(shown.output(), {"/h"}), head("cityBattle_1038"),
            rewards(extras, {.names = true})};
  }

  // The links appear only when the opener set war to 1.
  Nodes buttons() override { return loadData<CityWarProPertyMod>().war == 1 ? links() : Nodes{}; }

  std::optional<CityScoutRsp> _report;
};
const ModuleRow<CityWarProPertyModule, CityWarProPertyMod> propertySheet;

class CityDefendModule final : public TileSheet {
  CityView city() const { return CityView(loadData<CityDefendMod>().cityId); }
  MapObject object() const override { return city().object(); }
  std::string title() const override { return getLang("cityBattle_1002", city().name()); }
  // Only the report is registered here, so this class itself does not follow pushes about the
  // fight.
  void registerAll() override { onOwnTile(&CityScoutRsp::pos, _report); }
  void askServer() override {
    if (city().exists()) cityWar().reqCityScoutReq(city().cfg);
  }

  Nodes facts() override {
    // The bar, the time and the cards all come from the report, so there is nothing to draw before
    // it.
    if (!_report) return {};
    // The text is made once per drawing from the time in the report, so it does not count down by
    // itself. A time of 0 or less gives the other text.
    const auto time = _report->remainTime > 0
                          ? getLang("cityBattle_1003", formatTime(double(_report->remainTime)))
                          : getLang("cityBattle_1062");
    Nodes cards;
    for (const auto& defender : _report->troopList) cards.push_back(defenderCard(defender));
    if (cards.empty()) cards.push_back(note(getLang("cityBattle_1175")));
    return {look::bar({.kind = _report->status == 0 ? look::BarKind::Green : look::BarKind::Red},
                      double(_report->hpCur), double(_report->hpMax), time),
            look::sectionHead(getLang("cityBattle_1086")), note(city().benefit()),
            look::sectionHead(getLang("cityBattle_1004")),
            scrollBeyond(340, column({.gap = 8, .across = Align::Fill}, cards))};
  }

  // The rule and the order run as if from the operations pop-up, so this button obeys the same
  // conditions as the one there. The id is captured rather than a view, so that both look the city
  // up when they run.
  Nodes buttons() override {
    return {pressUnless(
        [id = city().cfg.id] { return whyNoCityFight(CityPopup::Operations, CityView(id)); },
        wideButton("world_attack", {}, look::ButtonKind::Red),
        [id = city().cfg.id] { fightForCity(CityPopup::Operations, CityView(id)); })};
  }

  std::optional<CityScoutRsp> _report;
};
const ModuleRow<CityDefendModule, CityDefendMod> defenderList;

class CityWarGarrisonModule final : public DialogModule {
  static Garrisons& garrisons() { return the<WorldManager>().garrisons; }
  std::int32_t pos() const { return loadData<CityWarGarrisonMod>().pos; }

  void registerAll() override {
    _isAnswered = false;  // until then the list is that of another city
    on<GarrisonListRsp>(ifAskedHere([this](auto& answer) {
      // Once set, the flag stays until the next registration: an answer of another type can't
      // clear it.
      _isAnswered |= answer.type == InCity;
      refresh();
    }));
    refreshOn<GarrisonStateNotify>();
  }

  void doLoad() override {
    setTitle(getLang("main_1012"));
    garrisons().reqGarrisonInfo(InCity, pos());
    the<Answers>().forgetAskedNow();
    DialogModule::doLoad();
  }

  NodeRef initUI() override { return _room; }

  void doRefresh() override {
    // Before the answer an empty list is used, which draws the same note as a city without
    // garrisons.
    auto list = _isAnswered ? garrisons().getGarrisonList(InCity) : std::vector<GarrisonInfo>{};
    // Arrived garrisons share the key 0, so they come first and the stable sort keeps their order
    // in the list. At time 1000, arrivals at 900, 1300, 950 and 1200 end up as 900, 950, 1200,
    // 1300; had 950 stood before 900 in the list, it would stay before it.
    std::ranges::stable_sort(
        list, {}, [](const GarrisonInfo& each) { return hasArrived(each) ? 0 : each.arrivalTime; });
    Nodes rows;
    // rows.empty() is read before the push, so it is true for the first row only.
    for (const auto& garrison : list) rows.push_back(rowOf(garrison, rows.empty()));
    if (rows.empty()) rows.push_back(note(getLang("cityBattle_1074")));
    // initUI has handed out _room itself, so a redraw must replace what is in it and not the box.
    _room->removeChildren();
    _room->add(sheet({scrollBeyond(600, column({.gap = 8, .across = Align::Fill}, rows)),
                      note(getLang("cityBattle_1073"))}));
  }

  static bool hasArrived(const GarrisonInfo& garrison) {
    // The comparison is strict: a garrison due at this very moment still counts as under way.
    return double(garrison.arrivalTime) < getServerTime();
  }

  NodeRef rowOf(const GarrisonInfo& garrison, bool isFirst) {
    PersonInfo owner{garrison.id, garrison.roleName, {garrison.headId}, garrison.lv};
    // A garrison under way has a countdown and no buttons. The refresh at its end sorts the list
    // anew, so that the garrison can join the arrived ones and get its buttons.
    if (!hasArrived(garrison)) {
      const auto text = [](double left) { return getLang("main_1018", formatTime(left)); };
      return personRow(owner,
                       {countdownTo(double(garrison.arrivalTime), text, [this] { refresh(); })});
    }
    const bool defends = garrison.state == GarrisonDefends;
    owner.text = getLang(defends ? "main_1016" : "city_garrison_waits");
    // The garrison is captured by value, since the list it comes from is a local of doRefresh and
    // is gone at the press. defends is the state at the drawing, so the press asks for the
    // opposite of what the row showed.
    const auto toggle = [garrison, pos = pos(), defends] {
      if (!TeamManager::isTeamOfficial()) return showTip("team_1125");
      garrisons().reqSetGarrisonState(garrison, defends ? GarrisonWaits : GarrisonDefends, InCity,
                                      pos);
    };
    const auto sendBack = [garrison, pos = pos()] {
      if (!TeamManager::isTeamOfficial()) return showTip("team_1125");
      ask({.name = "CityWarGarrisonCell:onSendBackClick",
           .text = getLang("main_1019"),
           .yes = [=] { garrisons().reqRepatriateGarrison(garrison, InCity, pos); },
           .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
    };
    // The first troop can't be taken out of the defense, but it can be put back into it.
    const auto place = defends ? smallButton("main_1013", toggle, look::ButtonKind::Red)
                               : smallButton("main_1015", toggle);
    const auto home = smallButton("main_1014", sendBack);
    // Gray is only a look here: the handlers check the rank themselves and answer a press by
    // anyone else with a tip.
    for (const auto& button : {place, home}) button->setGrayLook(!TeamManager::isTeamOfficial());
    return personRow(owner, {isFirst && defends ? nullptr : NodeRef(place), home});
  }

  const BoxRef _room = column({.across = Align::Fill}, {});
  bool _isAnswered = false;
};
const ModuleRow<CityWarGarrisonModule, CityWarGarrisonMod> garrisonList;

}  // namespace
}  // namespace kite
