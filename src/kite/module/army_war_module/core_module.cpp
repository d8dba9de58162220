// The home of the army war: its stages, the rankings and the shop.
#include "kite/core/clock.h"
#include "kite/event/arena/arena.h"
#include "kite/event/war/conquest.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/war/conquest_manager.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/army_war_module/army_war_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/pager.h"
#include "kite/module/war_module/war_center.h"
#include "look/festive/banner.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// Read at the stage minus 1, so the order must follow the stages, and a further stage needs a
// further picture.
constexpr const char* stagePictures[] = {"crimson rays crossed-swords", "jade comb allied-star",
                                         "ocean speed battle-tank",     "royal peaks podium",
                                         "gold fireworks trophy-cup",   "ember rays chest"};

// Joins the digit to the key and does not add: stage 3 gives armyWar_23.
std::string stageName(std::int32_t stage) { return "armyWar_2" + std::to_string(stage); }

// Outside the finals the bets stay reachable as long as getBetReward gives 1 or more.
bool takesBets() {
  return armyWar().getActInfo().stage == ArmyWarFinals || armyWar().getBetReward() >= 1;
}

// Either the player's own troops or the order of the whole squad.
void showLineUpMenu() {
  // The popup is opened and closed by this one name. Being static, it can be used in the lambdas
  // without a capture.
  static constexpr auto name = "ArmyWarButtonAlert";
  const auto choice = [](const char* key, std::function<void()> chosen) {
    return row({}, {wideButton(
                       key,
                       [chosen = std::move(chosen)] {
                         // Closes the menu before the choice opens its window, so that the menu
                         // does not remain over it.
                         closePopup(name);
                         chosen();
                       },
                       ButtonKind::Yellow, 320)});
  };
  popup(armyWar(), name,
        look::dialog(
            {.title = getLang("armyWar_12"), .width = 420, .closed = [] { closePopup(name); }},
            sheet({choice("armyWar_85", [] { open(ConquestArmyMod{GameDef::ACT_ARMYWAR_ID}); }),
                   choice("armyWar_79", [] { open(ArmyWarFormationSettingMod{}); })})));
}

// Draws the page of one stage, which need not be the running one. _shown is the stage on display
// and _followed the running stage at the last refresh; comparing the two moments tells a change of
// stage from the player's own turning. Each refresh rebuilds the content and the foot from the
// manager's state.
class ArmyWarCoreStagePanel final : public BasePage {
  void load() override {
    // With the war off, the stage lies below the first page, so the panel starts at the arena.
    _shown = std::max<std::int32_t>(armyWar().getActInfo().stage, ArmyWarArena);
    // Both start equal, so the first refresh does not take the present stage for a new one.
    _followed = _shown;
    BasePage::load();
  }

  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {grow(make<Scroll>(_room)), _foot}));
  }

  void doRefresh() override {
    // A new stage turns the page to itself; otherwise it stays where the player has turned it.
    const auto stage = std::max<std::int32_t>(armyWar().getActInfo().stage, ArmyWarArena);
    // The exchange stores the running stage and compares the one before. If _followed is 2, the
    // player looks at 5 and stage 3 begins, the page turns to 3. At the next refresh both are 3,
    // and the player's page stays.
    if (std::exchange(_followed, stage) != stage) _shown = stage;
    _room->removeChildren();
    // segmentTiles and link give null on stages where they have nothing to show, and their place
    // then stays empty.
    _room->add(
        section({stageTrack(), stageBanner(), note(getLang("qjzctips" + std::to_string(_shown))),
                 segmentTiles(), link(), ownSquad(), schedule()},
                14));
    _foot->removeChildren();
    _foot->add(buttons());
  }

  void show(std::int32_t stage) {
    // The clamp lets the arrows simply pass one less or one more: on the first or last page they
    // lead back to the same page.
    _shown = std::clamp<std::int32_t>(stage, ArmyWarArena, lastArmyWarStage);
    refresh();
  }

  NodeRef stageTrack() {
    const auto stage = armyWar().getActInfo().stage;
    Nodes steps;
    for (std::int32_t each = ArmyWarArena; each <= lastArmyWarStage; ++each) {
      // Two independent marks: the color tells the state of the stage, the size tells which page
      // is shown. With stage 3 running and page 5 open, 1 and 2 are green, 3 is yellow and 5 is
      // blue but larger.
      const bool isNow = each == stage, isShown = each == _shown;
      auto step = look::button(std::to_string(each), [this, each] { show(each); },
                               {.kind = isNow          ? ButtonKind::Yellow
                                        : each < stage ? ButtonKind::Green
                                                       : ButtonKind::Blue,
                                .height = isShown ? 52.f : 40.f,
                                .width = isShown ? 66.f : 52.f});
      step->setName("stage" + std::to_string(each));
      steps.push_back(step);
    }
    // The arrows are added after the loop, one at each end of the finished row of steps.
    steps.insert(steps.begin(), turnArrow(-1, [this] { show(_shown - 1); }));
    steps.push_back(turnArrow(1, [this] { show(_shown + 1); }));
    return row({.gap = 10, .height = 60}, std::move(steps));
  }

  NodeRef stageBanner() const {
    using namespace look::festive;
    const auto now = armyWar().getActInfo();
    // The order of the cases matters. Off comes first, because no page matches a running stage
    // then and each would otherwise be called upcoming.
    const char* status = now.stage == ArmyWarOff ? "activity_1422"
                         : _shown == now.stage   ? "armyWar_13"
                         : _shown < now.stage    ? "common_10086"
                                                 : "conquest_43";
    const auto color = _shown == now.stage ? COLOR_2 : COLOR_5;
    Nodes below{timeTag(make<Label>(getLang(status), look::bodyText(17, color)))};
    const bool isOff = now.stage == ArmyWarOff;
    // The notice belongs to the running stage, so its clock appears on that page alone, or on
    // whichever page is open while the war is off. An end time of 0 gives no clock.
    if ((_shown == now.stage || isOff) && now.notice && now.notice->endTime > 0)
      below.push_back(stageClock(*now.notice));
    auto picture = banner(recipeOf(stagePictures[_shown - 1], _shown), {612, 250},
                          {getLang(stageName(_shown)), "", std::move(below)});
    // The picture of the last stage is a second way to the results, next to the button that link
    // adds there.
    if (_shown == ArmyWarOver)
      onTap(*picture, [] { open(ArmyWarSettlementMod{}); }, {.look = TapStyle::Look::Bright});
    picture->setName("stagePicture");
    return row(
        {},
        {stack({picture, grow(row({.padding = 12, .along = Align::End, .across = Align::Start},
                                  {helpButton("ArmyWarCoreModule:onClickTips", "qjzctips8")}))})});
  }

  // All stages with their state. A tap turns to one.
  NodeRef schedule() {
    const auto stage = armyWar().getActInfo().stage;
    Nodes lines;
    for (std::int32_t each = ArmyWarArena; each <= lastArmyWarStage; ++each) {
      // The state of a line depends on the running stage and not on the page shown, so turning the
      // page leaves the schedule unchanged.
      auto line = programLine(getLang(stageName(each)), each, stage);
      onTap(*line, [this, each] { show(each); }, {.through = true});
      lines.push_back(line);
    }
    return look::panel({.padding = {18, 10}, .across = Align::Fill}, std::move(lines));
  }

  // A tile for each segment, where battles are fought by segments.
  NodeRef segmentTiles() const {
    // In the other stages battles are not split by segments, so there are no tiles.
    if (_shown != ArmyWarScore && _shown != ArmyWarFinals) return nullptr;
    constexpr const char* pictures[] = {"gold rays trophy-cup", "frost rays laurels",
                                        "ember rays medal"};
    constexpr Size size{196, 150};
    const auto stage = armyWar().getActInfo().stage;
    const auto& squad = armyWar().getBaseInfo();
    Nodes tiles;
    for (std::int32_t segment = 1; segment <= armyWarSegments; ++segment) {
      auto tile = stack({look::festive::wayEntry(
          look::festive::recipeOf(pictures[segment - 1], segment), size, segmentName(segment))});
      // Lights the player's own segment, and just on the page of the running stage. Before the
      // squad's data is there no tile is lit.
      if (squad && squad->index == segment && _shown == stage)
        tile->add(look::festive::lit(size, 10));
      // Picks the tab of the opened window: 2 for the finals, 1 for the score stage.
      const std::int32_t tab = _shown == ArmyWarFinals ? 2 : 1;
      onTap(*tile, [=] { open(ArmyWarGroupMod{tab, segment}); },
            {.limit = 20, .look = TapStyle::Look::Bright, .through = true});
      tile->setName("segment" + std::to_string(segment));
      tiles.push_back(tile);
    }
    return row({.gap = 12}, std::move(tiles));
  }

  NodeRef link() const {
    const auto stage = armyWar().getActInfo().stage;
    // The arena has a window of its own, so this one closes after opening it.
    if (_shown == ArmyWarArena)
      return dialogButton("armyWar_to_arena", [] {
        open(ArenaMod{});
        closeModule<ArmyWarCoreMod>();
      });
    // Builds a button that stays tappable while closed: it looks gray, and a tap then explains
    // why. Whether it is open is fixed when the row is built, so a change of stage takes effect
    // with the refresh that follows.
    const auto onceOpen = [](const char* key, bool isOpen, auto go, const char* closed) {
      auto button = wideButton(key, [=] { isOpen ? go() : showTip(closed); });
      button->setGrayLook(!isOpen);
      return row({button});
    };
    // Forming is open during its own stage alone, while the battles of the selection remain open
    // in later stages too.
    if (_shown == ArmyWarForming)
      return onceOpen(
          "armyWar_104", stage == ArmyWarForming, [] { open(ArmyWarFreeTeamMod{}); },
          "armyWar_103");
    // Without a squad the selection page falls through to the next test, which gives no link.
    if (_shown == ArmyWarSelection && armyWar().isInSquad())
      return onceOpen(
          "armyWar_to_battle", stage >= ArmyWarSelection, [] { open(ArmyWarBattleViewMod{}); },
          "armyWar_99");
    if (_shown != ArmyWarOver) return nullptr;
    auto results = wideButton("armyWar_results", [] { open(ArmyWarSettlementMod{}); });
    // The dot marks a settlement that still waits for the player.
    results->badge().setDot(armyWar().isSettlementWaiting());
    return row({results});
  }

  static NodeRef ownSquad() {
    const auto& squad = armyWar().getBaseInfo();
    // This test has to come before the lines below, which read the squad's data without checking
    // for it again. The note differs once forming has ended, since joining is then no longer
    // possible.
    if (!armyWar().isInSquad())
      return note(getLang(armyWar().getActInfo().stage > ArmyWarForming ? "armyWar_squads_formed"
                                                                        : "armyWar_without_squad"));
    auto text = getLang("armyWar_37", formatNumber(double(squad->power)));
    // An index of 0 means that the squad has no segment yet.
    if (squad->index > 0) text += "   " + segmentName(squad->index);
    const auto* finals = armyWar().getRankInfo(RankingOfFinals, squad->index);
    // A ranking that is not loaded says nothing, so the squad counts as missing just when the
    // ranking is there and holds rank 0 for it. That text goes before the one for being knocked
    // out, and either replaces power and segment.
    const bool isMissing = finals && finals->myRank.rank == 0;
    if (isMissing || armyWar().isKnockedOut())
      text = colored(getLang(isMissing ? "armyWar_111" : "armyWar_knocked_out"), COLOR_6);
    return infoRow({.left = look::item(5, "allied-star", std::to_string(squad->memberList.size())),
                    .title = squad->teamName,
                    .text = text,
                    .right = look::button(getLang("common_10003"),
                                          [id = squad->id] { armyWar().reqArmyWarTeamInfoReq(id); },
                                          {.kind = ButtonKind::Blue, .width = 110})});
  }

  static NodeRef buttons() {
    // Whether bets are open is asked at the tap. The state of the line-up below is fixed when the
    // foot is built, and that matches its gray look.
    const auto bet = [] { takesBets() ? open(ArmyWarFlowerMod{}) : showTip("armyWar_97"); };
    const bool isOpen = armyWar().isLineUpOpen() && armyWar().isInSquad();
    auto lineUp = footButton("battle-tank", "armyWar_12", [isOpen] {
      isOpen ? showLineUpMenu() : showTip("armyWar_line_up_closed");
    });
    setGray(*lineUp, !isOpen);
    lineUp->setName("lineUp");
    return look::bottomBar(
        {grow(footButton("earth-asia-oceania", "armyWar_10", [] { open(ArmyWarSrvListMod{}); })),
         grow(footButton("rose", "armyWar_11", bet, armyWar().getBetReward() == 1)),
         grow(footButton("present", "warCenter_1031", [] { open(ArmyWarRewardsMod{}); })),
         grow(lineUp)});
  }

  std::int32_t _shown = ArmyWarArena, _followed = ArmyWarArena;
  const BoxRef _room = column({.across = Align::Fill}, {}),
               _foot = column({.across = Align::Fill}, {});
};

// The view is built anew from the manager at each call, and choosing the tab sends the request
// that fills it. The label is left out because segmentPages sets it.
Tab rankTab(std::int32_t segment) {
  return {.page = rankPage(
              [=] { return squadRanking(armyWar().getRankInfo(RankingOfSegment, segment), false); },
              [] { return helpLine(getLang("armyWar_places"), "qjzctips15"); }),
          .chosen = [=] { armyWar().reqArmyWarRankInfoReq(RankingOfSegment, segment); },
          .again = Again::Run};
}

Tab shopTab(const char* label, std::int32_t type) {
  const auto goods = [type] {
    std::vector<WarGoods> listed;
    // Both shop tabs read the same table; biaoqian decides which of them a row belongs to, 1 or 2.
    for (const auto& row : config<QJZCshopCfg>())
      if (row.biaoqian == type) listed.push_back({row.id, row.item, row.price, row.limit});
    return listed;
  };
  return {label,
          warShopPage(goods, [] { return helpLine(getLang("armyWar_shop_note"), "qjzctips16"); })};
}

// Holds the three main tabs and turns messages into requests and refreshes. The squad's data comes
// first, because its segment decides which ranking and matches of the finals are asked for.
class ArmyWarCoreModule final : public TabUIModule {
 public:
  ArmyWarCoreModule() { setTitle(getLang("armyWar_1")); }

 private:
  std::vector<Tab> getTabs() override {
    return {{.label = "armyWar_9",
             .page = [] { return std::make_unique<ArmyWarCoreStagePanel>(); },
             .badge = [] { return armyWar().countRewards(); },
             .dotOnly = true},
            {.label = "rank_title", .page = segmentPages(rankTab)},
            {.label = "armyWar_shop",
             .page =
                 [] {
                   return std::make_unique<TabHost>(
                       std::vector<Tab>{shopTab("armyWar_57", 1), shopTab("armyWar_58", 2)},
                       look::TabsStyle{.height = 46});
                 },
             .chosen = [] { the<ConquestManager>().reqConquestStoreInfo(); },
             .again = Again::Run}};
  }
  int firstTab() const override { return loadData<ArmyWarCoreMod>().index; }

  void doLoad() override {
    // The answer to this request starts the further ones for the finals, in the handler registered
    // below.
    armyWar().reqArmyWarZuDuiInfoReq();
    TabUIModule::doLoad();
  }
  void registerAll() override {
    // These answers need no work here beyond a redraw.
    refreshOn<ArmyWarRankInfoRsp, ArmyWarMatchListRsp, ArmyWarBetStatusNotify,
              ArmyWarJieSuanInfoRsp, ArmyWarJieSuanCollectRsp, ConquestStoreInfoRsp,
              ConquestStoreBuyRsp>();
    on<ArmyWarZuDuiInfoRsp>([this](auto& squad) {
      // The window of a league asks for its matches itself.
      if (armyWar().getActInfo().stage == ArmyWarFinals && squad.index > 0 &&
          !isOpen<ArmyWarGroupMod>()) {
        // This ranking lets ownSquad tell whether the squad is missing from the finals.
        armyWar().reqArmyWarRankInfoReq(RankingOfFinals, squad.index);
        armyWar().reqArmyWarMatchListReq(squad.index);
      }
      refresh();
    });
    on<KfzStateNotify>([this](auto& notice) {
      // The notice is shared with other events, and theirs must not cause requests here.
      if (notice.id != KfzEvent::ArmyWar) return;
      // A change of stage can alter the squad's segment, so its data is loaded again, which also
      // renews the finals through the handler above.
      armyWar().reqArmyWarZuDuiInfoReq();
      the<ConquestManager>().reqConquestStoreInfo();  // a stage can end with points
      refresh();
    });
  }
};
const ModuleRow<ArmyWarCoreModule, ArmyWarCoreMod> window;

const WarCenterRow<ArmyWarCoreMod> centerRow{
    {.name = "armyWar",
     .title = "armyWar_1",
     .text = "armyWar_about",
     .picture = "jade fireworks allied-star",
     .order = 60,
     .event = armyWarEvent,
     .stageName = [](std::int32_t stage) { return stageName(stage); },
     .badge = [] { return armyWar().countRewards(); }}};

// The condition goes by the hour of the server's clock. In the score stage it holds from 18:00 to
// 21:59, as hour 21 is included in full, and in the finals from 20:00 to 20:59.
const KuaFuChatRow chatRow{2, [] {
                             const auto stage = armyWar().getActInfo().stage;
                             const int hour = getHour(getServerTime());
                             return (stage == ArmyWarScore && hour >= 18 && hour <= 21) ||
                                    (stage == ArmyWarFinals && hour == 20);
                           }};

}  // namespace
}  // namespace kite
