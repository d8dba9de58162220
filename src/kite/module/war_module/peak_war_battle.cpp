// A battle of the peak war: its corps, its strongholds and its heroes.
#include "kite/event/war/peak_war.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/dialog_module.h"
#include "kite/module/war_module/bracket.h"
#include "kite/module/war_module/peak_war_parts.h"
#include "kite/module/war_module/war_parts.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// A battle of any round, and where it stands if it is fought now.
class TopWarDuiZhanInfoModule final : public DialogModule {
  const TopWarDuiZhanInfoMod& asked() const { return loadData<TopWarDuiZhanInfoMod>(); }
  // Needs an answer, no winner yet and an open war. This one test decides on the repeated
  // requests, the strongholds, the fighters and the button to enter, so they come and go together.
  bool isOn() const {
    return _battle && _battle->pair.winner == 0 && TopWarManager::isTopWarOpen();
  }

  NodeRef initUI() override {
    setTitle(peakRoundName(asked().round));
    return _room;
  }
  void outsideClick() override { close(); }

  void registerAll() override {
    on<PeakWarBattleInfoRsp>(ifAskedHere([this](auto& answer) {
      // The answer is stored before the test, because isOn() reads it. Strongholds and camps are
      // asked for only while the battle runs; their answers redraw the window later.
      _battle = answer;
      if (isOn()) {
        topWar().reqPeakWarCityStateInfoReq(asked().battleId);
        topWar().reqPeakWarCampInfoReq(asked().battleId);
      }
      refresh();
    }));
    refreshOn<PeakWarCityStateInfoRsp, PeakWarCampInfoRsp>();
    // A new stage of the war can begin or end this battle, so it is asked for afresh.
    on<KfzStateNotify>([this] { askServer(); });
  }

  void doLoad() override {
    // The battle of an earlier opening must go before the base class loads, or it could be drawn
    // under the title of the new one.
    _battle.reset();
    DialogModule::doLoad();
    askServer();
    constexpr double askEvery = 10;
    addCaller(
        "scores",
        [this] {
          // The scores of a decided battle no longer change, so the timer passes it over.
          if (isOn()) askServer();
        },
        0, askEvery, askEvery);
  }
  void askServer() const { topWar().reqPeakWarBattleInfoReq(asked().round, asked().battleId); }

  void doRefresh() override {
    // Cleared before the test for an answer, so an empty battle leaves an empty room.
    _room->removeChildren();
    if (!_battle) return;
    Nodes parts{peakPairCard(_battle->pair, {}, 576)};
    if (isOn()) {
      parts.push_back(peakStrongholds(asked().battleId));
      parts.push_back(camps());
    }
    parts.push_back(look::sectionHead(getLang("topWar_heroes")));
    for (const auto& hero : _battle->heroes) parts.push_back(heroRow(hero));
    if (_battle->heroes.empty()) parts.push_back(note(getLang("topWar_no_heroes")));
    // Watching and entering send the same request; only the label tells the player's own battle
    // from another.
    if (isOn())
      parts.push_back(
          dialogButton(asked().battleId == topWar().getMyBtlId() ? "topWar_enter" : "topWar_watch",
                       [id = asked().battleId] { topWar().reqPeakWarSceneEnterReq(id); }));
    _room->add(sheet(std::move(parts)));
  }

  // value1 holds the corps of the hero. An id that is not the first corps is shown under the
  // second without a further test.
  NodeRef heroRow(const RankData& hero) const {
    const auto& side =
        hero.value1 == _battle->pair.first.corpsId ? _battle->pair.first : _battle->pair.second;
    return look::listRow({honoredName(hero.id, hero.name, look::bodyText(19), 190), space(),
                          plainLabel(side.name, look::quietText(17), 180),
                          make<Label>(grouped(hero.value), look::bodyText(19, COLOR_5))},
                         look::picture::RowKind::Normal, 46);
  }

  // Null until the camps have been answered; doRefresh adds the result to its parts all the same.
  NodeRef camps() const {
    const auto fighters = [](const std::vector<RankData>& side) { return side.size(); };
    const auto& camps = topWar().getWarCampInfo();
    return camps ? note(getLang("topWar_fighters", fighters(camps->first), fighters(camps->second)))
                 : nullptr;
  }

  std::optional<PeakWarBattleInfoRsp> _battle;
  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<TopWarDuiZhanInfoModule, TopWarDuiZhanInfoMod> battleWindow;

}  // namespace
}  // namespace kite
