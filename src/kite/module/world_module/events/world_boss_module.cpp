/*
 * Runs the world boss event: the battle window, the ranking window with its prizes and formation
 * editor, and the boss on the world map. Everything reads WorldBossManager, and every press goes
 * to it as a request whose answer redraws the windows. The battle needs a stored formation, which
 * is edited in the ranking window and kept by the server. While the event isn't running, the
 * battle bar is gone and the tactics can't be raised.
 */
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/unit_figure.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/manager/world/world_boss_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/phone_height.h"
#include "kite/module/showcase.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/banner_view.h"
#include "kite/module/war_module/war_center.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/rule/common.h"
#include "look/scenery/world_sights.h"

namespace kite {
namespace {

using namespace engine;
using namespace GameDef;
using look::ButtonKind;

WorldBossManager& boss() { return the<WorldBossManager>(); }
bool isBossHere() { return isEventRunning(ACTIVITY_WORLDBOSS_ID); }
// Follows the kind of the current boss. The rankings go by getRankedKind instead, and the two must
// not be mixed up.
const char* bossNameKey() {
  return boss().getBossKind() == SuperBoss ? "boss_name_super" : "boss_name";
}

// The part of the army editor that belongs to the boss formation. It shows the stored formation
// and saves the edited one, without starting a fight.
class BossFormationView final : public BannerView {
 public:
  explicit BossFormationView(ArmySettingPage& editor) : BannerView(editor) {}

 private:
  void registerAll() override {
    // The stored formation can arrive after the page is open, and the editor then follows it.
    on<WorldBossFormationRsp>([this] { _editor.follow(); });
  }
  NodeRef initTop() override { return banner("crimson rays military-fort", "boss_formation_hint"); }
  std::vector<NodeRef> initButtons() override {
    // Holds saving back only when nothing is stored yet and the edited troop can't attack. With a
    // stored formation the press goes through, and save looks at the edited troop itself.
    const auto whyNot = [this] {
      const bool isStored = !boss().getFormationInfo().unitList.empty();
      return isStored || _editor.troop().canAttack() ? "" : "army_54";
    };
    return storeButton("troop_1007", "save", [this] { save(); }, whyNot);
  }
  void doRefresh() override {
    show(getLang(_editor.loadData().isSuperBoss ? "army_60" : "army_28"),
         boss().getFormationInfo());
  }
  // Sends a copy of the edited troop under the id 1. An empty troop is refused with a tip and the
  // editor is reloaded, so a stored formation can't be replaced by nothing.
  void save() {
    auto troop = _editor.getTroopInfo();
    troop.id = 1;
    if (!troop.unitList.empty()) return boss().reqWorldBossFormationSetReq(std::move(troop));
    showTip("army_54");
    _editor.reload();
  }
};

// Ties the editor's parts to the WorldBoss enemy type. The formation page finds this row through
// formationMode and uses the result without a check, so the row has to exist.
const FormationModeRow bossMode{{.enemyType = WorldBoss,
                                 .page = PageType::Stored,
                                 .view = makeView<BossFormationView>,
                                 .stored = [](const ArmyMod&) { return boss().getFormationInfo(); },
                                 .placing = Placing::Whole}};

// Before a ranking has arrived there is none to point to, and an empty one is returned, so callers
// need no check for null.
EventRanking rankingOf(std::int32_t type) {
  const auto* ranking = boss().getBossRanking(type, boss().getRankedKind());
  return ranking ? EventRanking{ranking->rankList, ranking->selfInfo} : EventRanking();
}

// Makes a ranking tab for players or corps. The type is fixed when the tab is made, but the ranked
// kind is read at each request and each drawing, as it can change while the window is open.
Tab damageTab(RankedAs who, std::int32_t type) {
  return rankingTab(
      who, "boss_damage", [type] { return rankingOf(type); },
      [type] {
        boss().reqWorldBossInfoReq();  // the window below shows the leaders, too
        boss().reqWorldBossRankReq(type, boss().getRankedKind());
      });
}

// The kind of boss is settled when the page is made, and the view's title goes by this value from
// then on.
std::unique_ptr<BasePage> formationPage() {
  return std::make_unique<ArmySettingPage>(
      *formationMode(WorldBoss),
      ArmyMod{.enemyType = WorldBoss, .isSuperBoss = boss().getBossKind() == SuperBoss});
}

NodeRef prizesPage() {
  // The prizes and the level are taken for the same ranked kind, so they fit the rankings beside
  // them. The player's own place and the corps' place come from different sources.
  const auto kind = boss().getRankedKind();
  return prizeRows(bossPrizes(kind, boss().getBossLv(kind)), boss().getMyRankHurt().first,
                   rankingOf(BossCorps).selfRank.rank);
}

// The place of the formation in getTabs, counted from 1. It must change along with the order
// there, or the edit button on the battle page opens another tab.
constexpr std::int32_t formationTab = 4;
class WorldBossRankModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("act1210_name"));
    return {damageTab(RankedAs::Players, BossPlayers),
            damageTab(RankedAs::Corps, BossCorps),
            {"map_event_rewards", scrollPage(prizesPage)},
            {"boss_formation", formationPage}};
  }
  int firstTab() const override { return loadData<WorldBossRankMod>().index; }
  void registerAll() override {
    refreshOn<WorldBossRankRsp>();
    // The end of the battle settles the damage, so the tabs ask for their data again instead of
    // only redrawing.
    on<EventName::WORLD_BOSS_OVER>([this] { tabs().askAgain(); });
  }
};
const ModuleRow<WorldBossRankModule, WorldBossRankMod> ranks;

NodeRef troopRow() {
  const auto& troop = boss().getFormationInfo().unitList;
  std::vector<ItemCount> units;
  for (const auto& each : troop) units.push_back({each.id, each.amount});
  // Only whether there is an entry for these open days matters here. A missing troop comes first
  // in the choice of text, so reinforcement is mentioned only beside a troop of one's own.
  const auto* lent = getZengYuanCfg(the<VipManager>().getOpenDays());
  return infoRow({.title = getLang("boss_your_troop"),
                  .text = getLang(troop.empty() ? "boss_no_troop"
                                  : lent        ? "boss_reinforced"
                                                : "boss_formation_hint"),
                  .under = troop.empty() ? nullptr : smallRewards(units),
                  .right = rowButton(
                      "boss_edit", [] { open(WorldBossRankMod{formationTab}); },
                      troop.empty() ? ButtonKind::Yellow : ButtonKind::Blue)});
}

NodeRef bossStage() {
  auto fortress = make<Sprite>(look::worldBoss(isBossHere()).picture);
  // One factor for both sides keeps the picture's shape. At a wanted height of 250, a picture of
  // 500 by 400 is scaled by 0.625 to 312.5 by 250.
  const float scale = roomy(250, 360) / fortress->size().height;
  fortress->setSize({fortress->size().width * scale, fortress->size().height * scale});
  return row({showcase(6, {612, roomy(290, 430)}, fortress,
                       {column({.padding = {0, 0, 0, 8}, .along = Align::End},
                               {look::honour(getLang(bossNameKey()))})})});
}

NodeRef battlePage() {
  Nodes parts{bossStage(), troopRow()};
  // A war id of 0 means that there is no battle to replay, and the row is left out.
  if (const auto id = boss().getWarId()) {
    parts.push_back(
        infoRow({.title = getLang("map_event_last_battle"),
                 .right = rowButton(
                     "map_event_replay", [id] { the<MailManager>().reports.reqFightReportReq(id); },
                     ButtonKind::Blue)}));
  }
  // The heading appears when there is a leader or the boss is here. The note about missing leaders
  // needs the boss to be here, so outside the event an empty ranking shows neither.
  if (boss().getTopThreeInfo(1) || isBossHere())
    parts.push_back(look::sectionHead(getLang("boss_leaders")));
  if (!boss().getTopThreeInfo(1) && isBossHere()) parts.push_back(note(getLang("boss_no_leaders")));
  // Stops at the first missing rank: without a second there is no look for a third.
  for (std::int32_t rank = 1; rank <= 3; ++rank) {
    const auto* entry = boss().getTopThreeInfo(rank);
    if (!entry) break;
    parts.push_back(
        look::listRow({row({.gap = 14, .padding = {14, 6}},
                           {medal(rank, 52), grow(make<Label>(entry->name, look::bodyText())),
                            make<Label>(grouped(entry->value1), look::bodyText(21, COLOR_5))})}));
  }
  return pageOfRows(std::move(parts));
}

// Offers either the attack or the wait for it, always beside the switch for automatic fights.
// Without the event there is no bar.
NodeRef battleBar() {
  if (!isBossHere()) return nullptr;
  const bool isAuto = boss().getAutoStatus() != 0;
  // Both ways of fighting use the stored formation, so an empty one stops them with this message.
  const auto whyNot = [] {
    return boss().getFormationInfo().unitList.empty() ? "error_22221" : "";
  };
  // Starting automatic fights takes a formation, but stopping them must work without one. That is
  // why the check is passed over while they are on.
  auto automatic =
      pressUnless([=] { return isAuto ? "" : whyNot(); },
                  wideButton(isAuto ? "boss_auto_stop" : "boss_auto", {}, ButtonKind::Blue, 200),
                  [isAuto] { boss().reqWorldBossAutoFightReq(!isAuto); });
  // No time left means that the boss can be attacked now. Otherwise the countdown and the button
  // to shorten it stand in place of the attack.
  if (boss().getLeftTime().sent <= 0)
    return barOfButtons(
        {automatic, pressUnless(whyNot, wideButton("property_gongji", {}, ButtonKind::Red),
                                [] { boss().reqWorldBossFightReq(); })});
  // A function and not a number, as the cost can change while the bar is shown. The button
  // displays the value at drawing, while spendGold gets the function and can read it anew.
  const auto gold = [] { return boss().getSpeedCostValue(); };
  auto time = countdownLabel(boss().getLeftTime(),
                             [](double left) { return getLang("boss_arrives", formatTime(left)); });
  auto hurry = pricedButton("armory_speed_up", {ITEM_GOLD, gold()}, [gold] {
    spendGold("boss_speed_ask", gold, [] { boss().reqWorldBossAccReq(); });
  });
  hurry->setKind(ButtonKind::Blue);
  return barOfButtons({automatic, time, hurry});
}

NodeRef tacticRow(const BossZhanShuCfg& tactic) {
  // Held in 64 bits, so the cost below is multiplied in 64 bits as well. A tactic at level 2 with
  // a base cost of 100 needs 300 for the next level.
  const std::int64_t level = boss().getTechLevel(tactic.id);
  auto raise =
      pricedButton("common_upgrade_text", {tactic.cost.id, tactic.cost.count * (level + 1)},
                   [id = tactic.id] { boss().reqWorldBossTechLvReq(id); });
  // Raising needs the event to run and a level below the highest.
  raise->setGray(!isBossHere() || level >= tactic.maxLv);
  return infoRow(
      {.left = make<Sprite>(look::unitFigure(unitModel(tactic.style, 3), look::Side::Hostile, 88)),
       .title = getLang("boss_tactic_" + std::to_string(tactic.style)),
       .text = getLang("boss_tactic_text", level * tactic.rate / 100),
       .under = look::bar({.width = 280}, double(level), tactic.maxLv, outOf(level, tactic.maxLv)),
       .right = raise});
}

class WorldBossModule final : public EventWindow {
 public:
  WorldBossModule()
      : EventWindow("act1210_name",
                    {{"map_event_battle", scrollPage(battlePage, battleBar)},
                     {"boss_tactics",
                      listPage([] { return bossTactics(boss().getBossKind()); }, tacticRow)}}) {}

 private:
  void registerAll() override {
    refreshOn<WorldBossInfoRsp, WorldBossTroopNotify, WorldBossAutoFightRsp, WorldBossAccRsp,
              WorldBossRankNotity, WorldBossTechInfoRsp, WorldBossTechLvRsp, WorldBossFormationRsp,
              WorldBossFormationSetRsp>();
    // The battle bar and the picture depend on whether the event runs, which none of the messages
    // above report as such.
    followActivity(ACTIVITY_WORLDBOSS_ID);
  }
  void askServer() override {
    boss().reqWorldBossInfoReq();
    boss().reqWorldBossTechInfoReq();
    boss().reqWorldBossFormationReq();
  }
  void doUnLoad(Reopen reopen) override {
    // The server is told that the window closes before the base class unloads it.
    boss().reqWorldBossCloseModReq();
    EventWindow::doUnLoad(reopen);
  }
  NodeRef header() override {
    // The first value is the rank and the second the damage. The prizes page takes its rank from
    // the same pair.
    const auto [rank, damage] = boss().getMyRankHurt();
    return withFigures(
        activityHeader(ACTIVITY_WORLDBOSS_ID, opensAt(),
                       getLang("act1210_rules", commonCfg("superBossEvery"))),
        {{bossNameKey(), getLang("common_role_level", boss().getBossLv(boss().getBossKind()))},
         {"boss_your_damage", formatNumber(double(damage))},
         {"rank_rank", rankText(rank)}},
        rowButton("rank_title", [] { open(WorldBossRankMod{}); }, ButtonKind::Blue));
  }
};

const ModuleRow<WorldBossModule, WorldBossMod> table{{.number = 1215}};

// Leads to the boss by the same call as a tap on the map, so both ways in behave alike.
const WarCenterRow<WorldBossMod> centerRow{{.name = "boss",
                                            .title = "act1210_name",
                                            .text = "act1210_desc",
                                            .picture = "crimson rays military-fort",
                                            .order = 74,
                                            .event = ACTIVITY_WORLDBOSS_ID,
                                            .go = [] { WorldBossManager::gotoWorldBoss(); }}};

// The object itself isn't needed, as the look hangs on the boss's state alone. That state comes
// from the WorldManager's bossLines and not from isBossHere. The variant changes with it, so that
// awake and asleep count as different looks.
MapLook bossLook(const MapObject&) {
  const bool isAwake = the<WorldManager>().bossLines.getBossActState() != 0;
  return {.art = [isAwake] { return look::worldBoss(isAwake); },
          .variant = isAwake,
          .name = getLang(bossNameKey()),
          .color = look::palette::red,
          .tiles = 3,
          .status = getLang(isAwake ? "boss_awake" : "boss_asleep")};
}

// A tap goes straight to gotoWorldBoss, so this row names no buttons, unlike the one for monsters.
const MapKindRow onMap{{.type = TROOP_WORLD_BOSS, .look = bossLook, .tapped = [](auto&) {
                          WorldBossManager::gotoWorldBoss();
                        }}};

}  // namespace
}  // namespace kite
