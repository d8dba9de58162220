/*
 * Draws the pirate camps, provides the two sheets from which a camp is attacked, and fills the
 * hunt window with camps, tasks and prizes. CampSheet does the common work: it asks about its
 * tile, keeps the answers, checks whether an attack is allowed and opens the army window, while
 * the derived sheets supply the tile and the details. Attack counts, tasks and camp lists stay in
 * PirateManager, which the sheets and the window both read. The hunt window shows one level band
 * at a time and clears the camp lists when it unloads.
 */
#include "kite/event/service/rank.h"
#include "kite/event/troop/army.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/badges.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/manager/world/pirate_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/module/world_module/map_rows.h"
#include "kite/module/world_module/tile_sheet.h"
#include "kite/rule/common.h"
#include "kite/rule/world/map_events.h"
#include "look/scenery/world.h"

// Pirates on the map, the battle for a camp, and the window of the pirate hunt.
namespace kite {
namespace {

using namespace engine;
using namespace GameDef;
using look::ButtonKind;

PirateManager& pirates() { return the<PirateManager>(); }

// Used by the buy button of the hunt window and by an attack with no attempts left. When nothing
// more can be bought, the tip depends on whether a higher VIP level would allow more. The purchase
// is sent only after a yes.
void offerAttack() {
  if (pirates().getCanBuyCount() <= 0)
    return showTip(VipManager::getNextVipOpen(pirateAttacksVip) ? "pirate_buy_limit"
                                                                : "pirate_buy_none");
  ask({.name = "Pirates:buy",
       .text =
           getLang("pirate_buy_ask", commonCfg("pirateAttackPrice"), pirates().getCanBuyCount()),
       .yes = [] { pirates().reqBuyPirateCount(); }});
}

MapLook campLook(const MapObject& camp) {
  const auto* row = config<HaiDaoCfg>().find(std::int32_t(camp.id));
  const auto left = camp.view.fanRong, whole = camp.view.fanRongMax;
  // A camp with 0 of 0 strength is not taken as defeated, so `whole` must be above 0. An id
  // without a table row counts as not rare.
  const bool isRare = row && row->hdType == 1, isDefeated = whole > 0 && left == 0;
  // The percentage is worked out only if `left` is below `whole`, which keeps a `whole` of 0 out
  // of the division. 300 of 1200 gives 25; without the casts to double the whole-number division
  // would give 0. isRare also serves as the number of tiles, 1 or 0.
  return {.art = look::pirateCamp,
          .name = camp.name,
          .color = isDefeated ? look::palette::steel4 : look::qualityColors(isRare ? 5 : 6).light,
          .tiles = isRare,
          .sign = isRare ? "pirate-skull" : "",
          .status = isDefeated ? getLang("pirate_defeated")
                    : left < whole
                        ? getLang("pirate_strength_left",
                                  fitted<std::int64_t>(double(left) / double(whole) * 100))
                        : ""};
}

// Reads nothing but the id, so PirateGoModule can pass an object in which only the id is set.
Nodes campFacts(const MapObject& camp) {
  return {look::sectionHead(getLang("pirate_best_reward")),
          rewards(getHaidaojiangli(std::int32_t(camp.id), 1), {.names = true})};
}

const MapKindRow onMap{{.type = TROOP_PIRATE,
                        .look = campLook,
                        .buttons =
                            [](auto&) {
                              return std::vector<MapButton>{{OperateAttack, 270},
                                                            {OperateScout, 0},
                                                            {OperatePirate, 90},
                                                            {OperateTileInfo, 180}};
                            },
                        .facts = campFacts}};

// A camp with its strength, and the way to attack it.
class CampSheet : public TileSheet {
 protected:
  virtual std::int32_t pos() const = 0;
  virtual Nodes details() = 0;
  // Empty until the first answer for this tile. It is open to derived sheets because PirateModule
  // lists the attackers from it.
  std::optional<MapPirateWarSituationRsp> _situation;

 private:
  MapObject object() const override {
    return the<WorldManager>().view.objectAt(pos()).value_or(MapObject{pos(), WORLD_SCENE});
  }
  void registerAll() override {
    onOwnTile(&MapPirateWarSituationRsp::pos, _situation);
    onOwnTile(&PirateProfitStateRsp::pos, _profit);
    refreshOn<PirateTimesBuyRsp>();
  }
  void askServer() override {
    // The camp may be gone from the tile, and then neither request is sent.
    if (object().type != TROOP_PIRATE) return;
    pirates().reqPirateWarInfo(pos());
    pirates().reqPirateProfitState(pos());
  }
  void doUnLoad(Reopen reopen) override {
    // Sent at each unload, even if askServer had nothing to ask, and before the base class
    // unloads.
    pirates().reqClosePiratePanel();
    TileSheet::doUnLoad(reopen);
  }
  static std::string returnText(double left) { return getLang("pirate_returns", formatTime(left)); }
  // True only when an answer is there, so strength and whyNot may read _situation without a
  // further check once this holds. Before the answer a camp counts as not defeated.
  bool isDefeated() const { return _situation && _situation->hp == 0; }
  NodeRef strength() const {
    if (isDefeated()) return row({countdownTo(double(_situation->returnTime), returnText)});
    const auto camp = _situation.value_or(MapPirateWarSituationRsp());
    return look::bar({.kind = look::BarKind::Red, .height = 26}, double(camp.hp),
                     double(camp.hpMax), outOf(camp.hp, camp.hpMax));
  }
  // The rate is in hundredths of a percent and the division drops the rest: 2550 shows as 25%. The
  // share stays blank until its answer comes. The rows of the derived sheet go last.
  Nodes facts() override {
    Nodes parts{
        strength(),
        attributeLine(getLang("pirate_attacks_left"), grouped(pirates().getRemainCount()), "", "",
                      "crossed-swords"),
        attributeLine(getLang("pirate_your_share"),
                      _profit ? std::to_string(_profit->rate / 100) + "%" : "", "", "", "present")};
    std::ranges::copy(details(), std::back_inserter(parts));
    return parts;
  }
  Nodes buttons() override {
    auto go = pressUnless([this] { return whyNot(); },
                          wideButton("property_gongji", {}, ButtonKind::Red), [this] { attack(); });
    go->setName("attackPirates");
    return {go};
  }
  // An empty text allows the attack. The player's level is tested first, then the highest camp
  // level that is open, then whether the camp is beaten. Having no attempts left is not a reason
  // here, because attack() answers that with an offer to buy.
  std::string whyNot() const {
    if (const auto level = commonCfg("haidao_level"); levelOf(role()) < level)
      return getLang("world_pirate_level_limit", level);
    if (object().lv > the<WorldManager>().view.getHaiDaoLvlOpen()) return "error_22225";
    return isDefeated() ? returnText(double(_situation->returnTime) - getServerTime()) : "";
  }
  void attack() {
    // Tested before close(), so the sheet stays open behind the question about buying.
    if (pirates().getRemainCount() <= 0) return offerAttack();
    // Read while the sheet is still open, since object() finds the tile through its load data.
    const auto camp = object();
    close();
    open(ArmyMod{.enemyType = Pirate,
                 .type = TROOP_PIRATE,
                 .targetXY = camp.pos,
                 .name = camp.name,
                 .lv = camp.lv,
                 .id = std::int32_t(camp.id)});
  }

  std::optional<PirateProfitStateRsp> _profit;
};

class PirateGoModule final : public CampSheet {
  std::int32_t pos() const override { return loadData<PirateGoMod>().pos; }
  Nodes details() override { return campFacts({.id = tileMap().objectAt(pos())}); }
};

const ModuleRow<PirateGoModule, PirateGoMod> attackSheet{{.onLayer = ALERT_LAYER}};

class PirateModule final : public CampSheet {
  std::int32_t pos() const override { return loadData<PirateMod>().pos; }
  Nodes details() override {
    constexpr std::int32_t listed = 5;
    Nodes parts{look::sectionHead(getLang("pirate_attackers"))};
    // No answer yet and an answer without attackers look the same: the heading with a note.
    if (!_situation || _situation->attackers.empty())
      return {parts[0], note(getLang("pirate_no_attackers"))};
    // The limit goes by rank and not by place in the list, so an attacker of rank 6 is left out
    // wherever it stands. The rows keep the order of the answer.
    for (const auto& attacker : _situation->attackers)
      if (attacker.rank <= listed)
        parts.push_back(row(
            {.gap = 12},
            {medal(attacker.rank, 40), honoredName(attacker.id, attacker.name, look::bodyText()),
             space(), make<Label>(grouped(attacker.value), look::bodyText(21, COLOR_5))}));
    return parts;
  }
};

const ModuleRow<PirateModule, PirateMod> battleSheet{{.onLayer = ALERT_LAYER}};

// A camp without a table row gets an empty title but keeps its place and its go button. For a
// defeated one the text says so instead of naming the place.
NodeRef entryRow(const PirateEntry& entry) {
  const auto* pirate = config<HaiDaoCfg>().find(entry.id);
  const auto name =
      pirate ? getLang(pirate->name) + "  " + getLang("codeWord_132", pirate->lvl) : "";
  return infoRow({.left = emblemIcon(entry.hdType == 1 ? "pirate-captain" : "pirate-flag"),
                  .title = entry.hdType == 1 ? colored(name, getQualityColor3b(5)) : name,
                  .text = entry.status == 1 ? getLang("pirate_defeated") : whereText(entry.pos),
                  .right = goButton(entry.pos)});
}

NodeRef taskRow(const PirateTask& task) {
  const auto* cfg = config<HaiDaoShouJiCfg>().find(task.id);
  const auto bands = pirateBands();
  // Bands are counted from 1, so with four bands a value of 0 or 5 gives no row. This check also
  // guards the index band - 1 below.
  if (!cfg || cfg->band < 1 || cfg->band > std::ssize(bands)) return nullptr;
  std::int32_t kills = 0;
  // Kills in higher bands count as well. For a task of band 2, kills of 4, 3 and 5 in bands 1 to 3
  // make 8, and with a goal of 6 the progress shows 6 of 6.
  for (const auto& [band, count] : pirates().getKillNumList())
    kills += band >= cfg->band ? count : 0;
  // The status is cast straight to Claim, so the numbers of the two must agree.
  return infoRow(
      {.title = getLang("pirate_task", cfg->count, bands[std::size_t(cfg->band - 1)].first) + " " +
                progressText(std::min(kills, cfg->count), cfg->count),
       .under = smallRewards(cfg->reward),
       .right = claimButton(Claim(task.status), [id = task.id] {
         pirates().reqPirateCommit(id, PirateCommitReq::ClaimTask);
       })});
}

NodeRef weeklyPrizes() {
  auto ranking =
      rowButton("rank_title", [] { open(RankMod{RANK_PIRATE_PERSONAL}); }, ButtonKind::Blue);
  return column({.across = Align::Fill},
                {row({.gap = 12, .padding = {14, 12, 14, 0}},
                     {grow(make<Label>(getLang("pirate_ranking"), look::quietText())), ranking}),
                 prizeRows(piratePrizes())});
}

class PirateHuntModule final : public EventWindow {
 public:
  // Choosing the camps tab asks again for the band that was shown last. The page lambdas hold
  // `this` and read the members only when a page is built.
  PirateHuntModule()
      : EventWindow("pirate_hunt", {{.label = "pirate_camps",
                                     .page = scrollPage([this] { return camps(); }),
                                     .chosen = [] { showBand(pirates().getShownBand()); }},
                                    {.label = "pirate_tasks",
                                     .page = scrollPage([this] { return tasks(); }),
                                     .badge = [] { return pirates().getWaitingTasks(); }},
                                    {"map_event_rewards", scrollPage(weeklyPrizes)}}) {}

 private:
  int firstTab() const override { return loadData<PirateHuntMod>().index; }
  void registerAll() override {
    refreshOn<PirateTimesBuyRsp, PirateListRsp, PirateListNotify, PirateInfoRsp, PirateCommitRsp,
              BagChangeNotify>();
    // The notice leads to new requests instead of a refresh, and the window redraws when
    // PirateInfoRsp arrives.
    on<PirateTaskNotify>([this] { askServer(); });
    // Empties _loot at registration, so the loot section stays hidden until a new answer brings
    // items.
    keepAnswer(_loot);
  }
  void askServer() override {
    pirates().reqPirateInfo();
    pirates().reqRobberRewardInfo();
  }
  // The lists of rare camps are cleared here, so old entries can't show at the next opening before
  // a new answer.
  void doUnLoad(Reopen reopen) override {
    pirates().reqCloseRarePanel();
    pirates().clearRareInfos();
    EventWindow::doUnLoad(reopen);
  }
  NodeRef header() override {
    return withFigures(featureBanner("ember sea pirate-flag", "pirate_hunt", "pirate_hunt_text",
                                     getLang("pirate_hunt_rules", commonCfg("pirateAttacks"))),
                       {{"pirate_attacks_left", grouped(pirates().getRemainCount())},
                        {"pirate_merit", grouped(pirates().getTeamGongXun())}},
                       rowButton("map_event_buy", offerAttack));
  }
  static void showBand(std::int32_t band) {
    pirates().reqRarePirateInfo(band);
    the<Answers>().forgetAskedNow();
  }
  NodeRef camps() {
    const auto shown = pirates().getShownBand();
    Nodes choices;
    for (const auto band : pirateBands()) {
      // Taken before the button is added, so the first band gets 1, the same way of counting as in
      // the task table.
      const auto index = std::int32_t(choices.size()) + 1;
      choices.push_back(look::button(
          getLang("pirate_band", band.first, band.last), [index] { showBand(index); },
          {.kind = index == shown ? ButtonKind::Yellow : ButtonKind::Blue, .height = 48}));
    }
    // As many columns as buttons, which puts all bands in one line.
    Nodes parts{inColumns(choices, choices.size())};
    // Entries of type 1 come first, the ones that entryRow marks with a captain and a colour.
    for (const std::int32_t type : {1, 0})
      for (const auto& entry : pirates().getRareInfosByIndex(shown, type))
        parts.push_back(entryRow(entry));
    return pageOfRows(std::move(parts));
  }
  NodeRef tasks() const {
    auto flags = itemRow({ITEM_PIRATE_FLAG, itemThing(ITEM_PIRATE_FLAG).owned});
    auto handIn = rowButton("pirate_hand_in", [] {
      pirates().reqPirateCommit(ITEM_PIRATE_FLAG, PirateCommitReq::HandInFlags);
    });
    // With no flags in the bag there is nothing to hand in. BagChangeNotify refreshes the window,
    // so the button follows the number owned.
    handIn->setGray(itemThing(ITEM_PIRATE_FLAG).owned == 0);
    flags.right = handIn;
    Nodes parts{infoRow(flags)};
    for (const auto& task : pirates().getKillTaskList()) parts.push_back(taskRow(task));
    if (!_loot.itemList.empty())
      parts.insert(parts.end(),
                   {look::sectionHead(getLang("pirate_loot")), rewards(_loot.itemList)});
    return pageOfRows(std::move(parts));
  }

  RobberRewardInfoRsp _loot;
};

const ModuleRow<PirateHuntModule, PirateHuntMod> hunt{{.number = 1212}};
// The same count as the badge on the tasks tab, so both tell of the same waiting tasks.
const Waits<PirateHuntMod> waits{[] { return pirates().getWaitingTasks(); }};

}  // namespace
}  // namespace kite
