/*
 * Builds the arena window: a ladder with challenge buttons in one tab, the stored formation in the
 * other. Loading requests the arena info, the reports and the formation; the pages draw from
 * ArenaManager, and the answers registered here refresh them. A challenge button leads through a
 * chain of checks and questions that ends in a request to the server, a tip, or a switch to the
 * formation tab. That switch goes through an event, because the free functions hold no reference
 * to the window.
 */
#include "kite/event/arena/arena.h"
#include "kite/event/campaign/fight.h"
#include "kite/event/service/rank.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/badges.h"
#include "kite/manager/arena/arena_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/arena_module/arena_troop.h"
#include "kite/module/rank_board.h"
#include "kite/module/tab_ui_module.h"
#include "kite/module/war_module/war_center.h"
#include "kite/rule/arena/arena.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

ArenaManager& arena() { return the<ArenaManager>(); }

void turnToFormation(const char* tipKey) {
  showTip(tipKey);
  dispatchEvent(EventName::AREAN_CHANGESELECTED_TAB{});
}

// No price means that no further challenge can be bought now; the tip then depends on what
// getNextVipOpen finds for such purchases. `still` compares the current price with the quoted one,
// so a question whose price has changed no longer holds.
void offerChallenge(const char* questionKey) {
  const auto price = arena().challengePrice();
  if (!price)
    return showTip(VipManager::getNextVipOpen(challengePurchases) ? "arena_1023"
                                                                  : "arena_noMoreChallenges");
  ask({.name = "ChallengeCell:doBuyTimes",
       .text = getLang(questionKey, *price),
       .still = [price] { return arena().challengePrice() == price; },
       .yes = [] { arena().reqArenaBuyTimesReq(); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, *price}});
}

// The list may change while a question is open; then the rank would name somebody else.
bool isStillListed(const ArenaRankEntry& opponent) {
  return arena().roleAt(opponent.rank) == opponent.roleId;
}

// Takes the obstacles in a fixed order: a changed ladder, an empty formation, no tries left, a
// running cooldown. With 0 tries and 30 seconds of cooldown the player is therefore offered a
// purchase, and the cooldown comes up only at a later press. The arena info must have arrived; the
// ladder rows that lead here are built from it.
void challenge(const ArenaRankEntry& opponent) {
  if (!isStillListed(opponent)) return showTip("error_22901");
  if (arena().getFormationInfo().unitList.empty()) return turnToFormation("arena_1022");
  if (arena().getArenaInfo()->times <= 0) return offerChallenge("arena_1024");
  if (arena().getCdTime() <= 0) return arena().reqArenaChallengeReq(opponent.rank);
  // The question lapses when the opponent has moved in the ladder, or when the cooldown has run
  // out and there is nothing left to pay for.
  ask({.name = "ChallengeCell:removeCdTime",
       .text = [] { return getLang("arena_1025", arena().cooldownPrice()); },
       .still = [opponent] { return isStillListed(opponent) && arena().getCdTime() > 0; },
       .yes = [opponent] { arena().reqArenaCleanCdTimeReq(opponent.rank); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, arena().cooldownPrice()}});
}

// Before the player has stored a formation, getFormationInfo may still offer one. Yes goes on with
// it, no leads to the editor. challenge() makes its own checks afterwards, because the state can
// change while the question is open.
void onChallengeButton(const ArenaRankEntry& opponent) {
  if (arena().hasOwnFormation()) return challenge(opponent);
  if (arena().getFormationInfo().unitList.empty()) return showTip("army_nothing_to_place");
  ask({.name = "ChallengeCell:isInitial",
       .text = getLang("arena_1031"),
       .yes = [opponent] { challenge(opponent); },
       .no = [] { turnToFormation("arena_1032"); },
       .noLabel = getLang("arena_1034"),
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

// The player's own line gets an empty tap and no button, so that nobody can challenge themselves.
RankLine ladderLine(const ArenaRankEntry& entry) {
  RankLine line{.rank = entry.rank,
                .name = entry.name,
                .playerId = entry.roleId,
                .cells = {std::to_string(entry.lv), formatNumber(double(entry.power))}};
  if (entry.roleId == the<RoleManager>().getRoleId()) {
    line.tapped = [] {};
    return line;
  }
  line.last = [entry] {
    auto button = look::button(getLang("arena_1010"), [entry] { onChallengeButton(entry); },
                               {.kind = look::ButtonKind::Red, .width = 132});
    button->setName("challenge" + std::to_string(entry.rank));
    return button;
  };
  return line;
}

// The three parts are made once with the page. A refresh empties and refills the top and the foot,
// while the RankBoard stays and is given new lines.
class ChallengePanel final : public BasePage {
  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {_top, grow(_ladder), _foot}));
  }

  // Before the arena info has arrived the page stays empty; the refresh that follows ArenaInfoRsp
  // fills it.
  void doRefresh() override {
    const auto& info = arena().getArenaInfo();
    if (!info) return;
    _top->removeChildren();
    _top->add(header(*info));
    // The nameless third column is as wide as the challenge button, 132; level and power fill the
    // two before it.
    _ladder->show({.nameTitle = "arena_1012",
                   .columns = {{"common_lv", 52}, {"rank_self_6", 108}, {"", 132}},
                   .lines = rankLines(info->arenaRank, ladderLine),
                   .rowHeight = 82});
    _foot->removeChildren();
    _foot->add(figures(*info));
    _foot->add(buttons(*info));
  }

  static NodeRef header(const ArenaInfoRsp& info) {
    auto tries =
        triesLine("arena_1021", info.times, info.ttlTimes, [] { offerChallenge("arena_1027"); });
    auto cooldown = countdownLabel(info.cdTime, [](double left) {
      return left > 0 ? getLang("arena_cooldown", formatTime(left)) : std::string();
    });
    return contestBanner("crimson rays crossed-swords", getLang("arena_banner"), {tries, cooldown},
                         helpButton("ChallengePanel:onClickTips", "zzjjc"));
  }

  static NodeRef figures(const ArenaInfoRsp& info) {
    const auto lastRank = info.lastRank > 0 ? std::to_string(info.lastRank) : "-";
    return row({.gap = 8, .padding = {14, 8}},
               {grow(figurePill("flame", getLang("arena_1014", info.streak))),
                grow(figurePill("laurels", getLang("arena_1015", info.score))),
                grow(figurePill("podium", getLang("arena_1016", lastRank)), 1.15f)});
  }

  // The envelope's badge counts the unread reports. The comparison for the reward converts to 1 or
  // 0, so a ready reward shows as a badge of 1.
  static NodeRef buttons(const ArenaInfoRsp& info) {
    return look::bottomBar(
        {grow(footButton(
             "envelope", "arena_1013", [] { open(ArenaEMailMod{}); }, arena().reports.unread())),
         grow(footButton("trophy", "rank_title", [] { open(RankMod{GameDef::RANK_ARENA}); })),
         grow(footButton("shopping-cart", "arena_1003", [] { open(ArenaExchangeMod{}); })),
         grow(footButton(
             "present", "common_10014", [] { open(ArenaRewardMod{}); },
             info.rankReward == RankRewardReady))});
  }

  const BoxRef _top = column({.across = Align::Fill}, {}),
               _foot = column({.across = Align::Fill}, {});
  const Ref<RankBoard> _ladder = make<RankBoard>();
};

// The ladder with its challenges, and the editor of the arena formation.
class ArenaModule final : public TabUIModule {
 public:
  ArenaModule() { setTitle(getLang("arena_1001")); }

 private:
  std::vector<Tab> getTabs() override {
    return {{"arena_1010", [] { return std::make_unique<ChallengePanel>(); }},
            {"arena_1011", arenaTroopPage([this] { return _hasFormation; })}};
  }

  void doLoad() override {
    TabUIModule::doLoad();
    arena().reqArenaInfoReq();
    arena().reqArenaReportReq();
    arena().reqArenaFormationReq();
  }

  void registerAll() override {
    refreshOn<ArenaInfoRsp, ArenaReportRsp, ArenaReadReportRsp, ArenaDelReportRsp, ArenaExchangeRsp,
              ArenaBuyTimesRsp, ArenaRankRewardRsp, ArenaCleanCdTimeRsp,
              ArenaFormationSettingRsp>();
    // The flag must be set before the refresh: the formation tab asks for it then, and builds its
    // editor only if it is true.
    on<ArenaFormationRsp>([this] {
      _hasFormation = true;
      refresh();
    });
    on<FightResV2>(showContestBattle);
    on<EventName::AREAN_CHANGESELECTED_TAB>([this] { tabs().setSelectedIndex(2); });
    on<EventName::CLOSE_FIGHT_RESULT>(&ArenaModule::checkMyNewRank);
  }

  // A smaller rank is the better one: moving from 120 to 95 with a won fight brings the tip,
  // staying at 95 does not. A rank of 0 counts as unranked, and a former rank of 0 brings no tip
  // either.
  void checkMyNewRank(EventName::CLOSE_FIGHT_RESULT& fight) {
    if (the<FightManager>().getAnswered()) return;  // it was a battle of the campaign
    const auto rank = arena().getOwnRank(), former = arena().getLastRank();
    if (fight.result == 1 && rank != 0 && rank < former) showTip("arena_1033", rank);
  }

  // Not cleared once set. A new ArenaModule starts with false and waits for its own answer, even
  // if the manager already holds a formation.
  bool _hasFormation = false;
};
const ModuleRow<ArenaModule, ArenaMod> table{{.number = 190}};

const WarCenterRow<ArenaMod> centerRow{{.name = "arena",
                                        .title = "arena_1001",
                                        .text = "arena_about",
                                        .picture = "gold rays laurels",
                                        .order = 70,
                                        .status = [] { return getLang("arena_always"); },
                                        .badge = [] { return arena().getRewardStatus(); }}};

}  // namespace
}  // namespace kite
