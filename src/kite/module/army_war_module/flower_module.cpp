// Bets on the finals.
#include "kite/core/clock.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/army_war_module/army_war_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/war_module/bets.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// The matches of a segment.

NodeRef matchRow(const ArmyWarFlowerRow& match, std::int32_t segment) {
  // In this row result carries the number of the match and not a result: it is handed to the
  // betting window as its id. Status 0 is closed, 1 is open, and any other value means that all
  // bets are placed.
  return betMatchRow({.when = getLang("topWar_37", match.groupId),
                      .sides = {{{match.name1, match.jtName1}, {match.name2, match.jtName2}}},
                      .status = match.status == 0   ? BetMatch::Closed
                                : match.status == 1 ? BetMatch::Open
                                                    : BetMatch::AllPlaced,
                      .bet = [=, id = match.result] { open(ArmyWarFlowerBetMod{segment, id}); }});
}

Tab matchesTab(std::int32_t segment) {
  // Reads the manager at each call and gives an empty list until the segment's matches are loaded.
  const auto matches = [segment] {
    const auto* list = armyWar().getBetList(segment);
    return list ? *list : std::vector<ArmyWarFlowerRow>();
  };
  // The reward is one for all segments, so just the first tab carries the badge and it is not
  // counted three times.
  return {.label = segmentName(segment),
          .page = listPage(matches,
                           [=](const ArmyWarFlowerRow& match) { return matchRow(match, segment); },
                           "armyWar_no_matches", {.gap = 10, .padding = 14}),
          .chosen = [=] { armyWar().reqArmyWarFlowerListReq(segment); },
          .badge = segment == 1 ? [] { return armyWar().getBetReward(); } : std::function<int()>(),
          .again = Again::Run};
}

// Lists the matches to bet on, one tab per segment, above a bar that leads to the player's record.
class ArmyWarFlowerModule final : public TabUIModule {
 public:
  ArmyWarFlowerModule() { setTitle(getLang("armyWar_11")); }

 private:
  // The tabs must stay in the order of the segments, because the selected index is later sent as
  // the segment.
  std::vector<Tab> getTabs() override { return {matchesTab(1), matchesTab(2), matchesTab(3)}; }
  int firstTab() const override { return loadData<ArmyWarFlowerMod>().index; }
  NodeRef initUI() override {
    // Places the tabs of the base class above the bar, letting them take the remaining height.
    return column(
        {.across = Align::Fill},
        {grow(TabUIModule::initUI()),
         look::bottomBar({_record, helpButton("ArmyWarFlowerModule:onClickTips", "qjzctips17")})});
  }
  void doRefresh() override {
    // The dot appears at exactly 1, while takesBets on the home page accepts higher values as
    // well.
    _record->badge().setDot(armyWar().getBetReward() == 1);
    TabUIModule::doRefresh();
  }
  void registerAll() override {
    refreshOn<ArmyWarFlowerListRsp, ArmyWarBetStatusNotify>();
    // Renews the list of the open tab alone; another tab asks for its own when it is chosen.
    const auto renew = [this] { armyWar().reqArmyWarFlowerListReq(tabs().getSelectedIndex()); };
    on<ArmyWarBetRsp>(renew);
    on<KfzStateNotify>(renew);
  }

  const Ref<look::Button> _record =
      wideButton("armyWar_55", [] { open(ArmyWarFlowerRecordMod{}); }, look::ButtonKind::Blue);
};
const ModuleRow<ArmyWarFlowerModule, ArmyWarFlowerMod> matches;

// The bets on one match.

class ArmyWarFlowerBetModule final : public DialogModule {
 public:
  ArmyWarFlowerBetModule() { setTitle(getLang("armyWar_11")); }

 private:
  void doLoad() override {
    _info.reset();
    // The side chosen for the match before must not carry over, or a bet could go to the wrong
    // squad.
    _chosen = 0;
    ask();
    DialogModule::doLoad();
  }
  void ask() const {
    const auto& match = loadData<ArmyWarFlowerBetMod>();
    // Without a segment there is nothing to ask for, and the sheet stays empty.
    if (match.index != 0) armyWar().reqArmyWarFlowerInfoReq(match.index, match.batId);
  }
  void registerAll() override {
    on<ArmyWarFlowerInfoRsp>([this](auto& info) {
      // Late answers for a match shown earlier are dropped.
      if (info.batId != loadData<ArmyWarFlowerBetMod>().batId) return;
      _info = info;
      refresh();
    });
    on<ArmyWarBetRsp>(&ArmyWarFlowerBetModule::onBet);
    // With a new session the match may have been decided.
    on<KfzStateNotify>([this](auto& notice) {
      if (notice.id == KfzEvent::ArmyWar)
        armyWar().reqArmyWarFlowerListReq(loadData<ArmyWarFlowerBetMod>().index);
    });
    on<ArmyWarFlowerListRsp>([this](auto& list) {
      for (const auto& match : list.infoList)
        if (match.result == loadData<ArmyWarFlowerBetMod>().batId && match.status == 0) close();
    });
  }

  void onBet(ArmyWarBetRsp& answer) {
    showTip("armyWar_96");
    // The tip appears for any answer, but the numbers change just when the team plays in the match
    // shown.
    if (!_info || (answer.teamId != _info->atkId && answer.teamId != _info->defId)) return;
    (answer.costType == FreeBet ? _info->freeNum : _info->goldNum) = answer.betNum;
    (answer.teamId == _info->atkId ? _info->atkBetNum : _info->defBetNum) = answer.totalNum;
    refresh();
  }

  void bet(std::int32_t costType) {
    if (!_info) return;
    // The checks run from the choice to the level, so the player gets one tip at a time and no
    // request leaves before both hold.
    if (_chosen == 0) return showTip("armyWar_choose");
    const auto level = armyWarSettings().xianhualv;
    if (the<RoleManager>().getLevel() < level) return showTip("armyWar_95", level);
    // A choice of 1 means the attacker; anything else that gets here means the defender.
    const ArmyWarBetReq request{_info->index, _info->batId,
                                _chosen == 1 ? _info->atkId : _info->defId, costType};
    // A free bet is sent at once. A bet for gold first goes through the question below.
    if (costType == FreeBet) return armyWar().reqArmyWarBetReq(request);
    // The price depends on how many gold bets are already placed on this match, so it is worked
    // out anew for each one.
    const auto price = paidBet(_info->goldNum).cost;
    // The namespace is needed, because the plain name would find this class's own ask. The request
    // is a copy, so the answer does not depend on what _info holds by then.
    kite::ask({.name = "ArmyWarFlowerBetModule:onClickBtn",
               .text = getLang("armyWar_94", price),
               .yes = [request] { armyWar().reqArmyWarBetReq(request); },
               .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
               .price = {GameDef::ITEM_GOLD, price}});
  }

  NodeRef initUI() override { return _room; }
  void doRefresh() override {
    _room->removeChildren();
    if (!_info) return;
    const auto& info = *_info;
    const auto settings = armyWarSettings();
    const auto left = [](std::int64_t most, std::int64_t placed) {
      // Stops at zero: with 3 allowed and 5 placed, 0 are left and not -2.
      return std::max<std::int64_t>(most - placed, 0);
    };
    // The price list has one entry per gold bet, so its length is the limit: with five entries and
    // two bets placed, three are left.
    const auto mostPaid = std::ssize(settings.xianhuaJinbi);
    // In this setting cost is the number of free bets allowed, and count is the number of flowers
    // in one of them.
    const auto freeLeft = left(settings.freexianhua.cost, info.freeNum),
               paidLeft = left(mostPaid, info.goldNum);
    // The same call as in bet, with the same number, so the price on the sheet agrees with the one
    // in the question.
    const auto price = paidBet(info.goldNum);
    _room->add(sheet(
        {balance({GameDef::ITEM_GOLD}),
         betSheet(
             {.when = getLang("armyWar_72", info.day, timeFormat("%H:%M:%S", double(info.time))),
              .sides = {{{info.atkName, info.atkSrvName}, {info.defName, info.defSrvName}}},
              .power = {info.atkPower, info.defPower},
              .flowers = {info.atkBetNum, info.defBetNum},
              .chosen = _chosen,
              .choose =
                  [this](int side) {
                    // Choosing sends nothing; it just redraws the sheet with the new side marked.
                    _chosen = side;
                    refresh();
                  },
              .free = {.flowers = settings.freexianhua.count,
                       .left = getLang("armyWar_73", freeLeft, settings.freexianhua.cost),
                       .isLeft = freeLeft > 0,
                       .bet = [this] { bet(FreeBet); }},
              .paid = {.flowers = price.count,
                       .left = getLang("armyWar_73", paidLeft, mostPaid),
                       .isLeft = paidLeft > 0,
                       .gold = price.cost,
                       .bet = [this] { bet(GoldBet); }}})}));
  }

  std::optional<ArmyWarFlowerInfoRsp> _info;
  int _chosen = 0;
  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<ArmyWarFlowerBetModule, ArmyWarFlowerBetMod> betting;

// What the player has bet.

NodeRef recordSheet(const ArmyWarFlowerRecordMod&) {
  const auto& record = armyWar().getBetRecordingInfo();
  // Shown until the answer to the request made on opening arrives.
  if (!record) return sheet({note("...")});
  Nodes lines;
  // The row has general fields: level is used as the day, id as the segment, value as the flowers
  // and value1 as what was won. Rank 1 is a win, 0 a loss, and other values are still open.
  for (const auto& bet : record->betList)
    lines.push_back(
        betLine({.when = getLang("armyWar_83", bet.level, segmentName(std::int32_t(bet.id))),
                 .name = bet.name,
                 .text = bet.value2,
                 .flowers = bet.value,
                 .won = bet.value1,
                 .outcome = bet.rank == 1   ? Outcome::First
                            : bet.rank == 0 ? Outcome::Second
                                            : Outcome::Open,
                 .isClaimed = bet.value3 == 2}));
  // One button claims for the whole record; its look follows the state of the record and not that
  // of single bets.
  auto claim = claimButton(Claim(record->state), [] { armyWar().reqArmyWarBetRewardReq(); });
  claim->setName("claimBets");
  return betRecord(std::move(lines), row({}, {claim}));
}
// Opening asks for the record, and both its arrival and a claimed reward draw the sheet again.
const auto record = sheetWindow<ArmyWarFlowerRecordMod>(
    {.title = "armyWar_55",
     .content = recordSheet,
     .refreshOn = messages<ArmyWarBetInfoRsp, ArmyWarBetRewardRsp>(),
     .opened = [](auto&) { armyWar().reqArmyWarBetInfoReq(); }});

}  // namespace
}  // namespace kite
