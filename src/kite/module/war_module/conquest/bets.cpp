// Bets on the matches of the conquest tournament.
#include "kite/module/war_module/bets.h"
#include "kite/event/war/event_state.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/war_module/conquest/conquest_parts.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

std::string nameOfMatch(std::int32_t groupId) {
  return ConquestManager::getBattleName(groupId, ConquestManager::NameOfGroup::Yes);
}

// The matches of a group.

NodeRef matchRow(const ConquestMatch& match) {
  return betMatchRow({.when = nameOfMatch(match.groupId),
                      .sides = sidesOf(match),
                      .status = match.status == 0   ? BetMatch::Closed
                                : match.status == 1 ? BetMatch::Open
                                                    : BetMatch::AllPlaced,
                      .bet = [id = match.groupId] { open(ConquestBetMod{id}); },
                      .outcome = outcomeOfMatch(match.result)});
}

Tab matchesTab(std::int32_t group) {
  // Runs at each drawing of the list, so it shows what the manager holds at that moment. A missing
  // list becomes an empty one, which brings up the note conquest_no_matches.
  const auto matches = [group] {
    const auto* list = conquest().getBetListByType(group);
    return list ? *list : std::vector<ConquestMatch>();
  };
  return {.label = conquestGroupName(group),
          .page = listPage(matches, matchRow, "conquest_no_matches", {.gap = 10, .padding = 14})};
}

class ConquestBetsModule final : public TabUIModule {
 public:
  ConquestBetsModule() { setTitle(getLang("armyWar_11")); }

 private:
  std::vector<Tab> getTabs() override {
    std::vector<Tab> groups;
    for (std::int32_t group = 1; group <= conquestFinalGroup; ++group)
      groups.push_back(matchesTab(group));
    return groups;
  }
  // Once the finals have begun they take precedence over the tab the caller asked for; before that
  // the index passed with the window decides.
  int firstTab() const override {
    return ConquestManager::getActState().state >= ConquestFinals
               ? conquestFinalGroup
               : loadData<ConquestBetsMod>().index;
  }
  // Asks for the matches of all groups with a single request, so changing tabs sends nothing.
  void doLoad() override {
    conquest().reqConquestBetList();
    TabUIModule::doLoad();
  }
  NodeRef initUI() override {
    // The bar stays outside the tabs and is the same for each group. The rules take their factor
    // from the settings at the moment the window is built.
    return column({.across = Align::Fill},
                  {grow(TabUIModule::initUI()),
                   look::bottomBar({_record, helpButton("ConquestBetsModule:onClickTips",
                                                        getLang("conquest_bet_rules",
                                                                conquestSettings().beilv))})});
  }
  void doRefresh() override {
    // The dot stands for rewards not yet collected. It goes away with the refresh that follows
    // ConquestBetRewardRsp, provided the count has dropped to 0.
    _record->badge().setDot(conquest().getRewardNum() > 0);
    TabUIModule::doRefresh();
  }
  void registerAll() override {
    refreshOn<ConquestBetListRsp, ConquestBetRsp, ConquestRaceResultNotify, ConquestInfoRsp,
              ConquestBetRewardRsp>();
  }

  // Kept as a member because doRefresh has to reach its badge long after initUI has placed it in
  // the bar.
  const Ref<look::Button> _record =
      wideButton("armyWar_55", [] { open(ConquestBetRecordMod{}); }, look::ButtonKind::Blue);
};
const ModuleRow<ConquestBetsModule, ConquestBetsMod> matches;

// The bet on one match. A match takes one.

class ConquestBetModule final : public DialogModule {
 public:
  ConquestBetModule() { setTitle(getLang("armyWar_11")); }

 private:
  std::int32_t groupId() const { return loadData<ConquestBetMod>().groupId; }
  void doLoad() override {
    // Forgets the match and the choice of an earlier load first. Otherwise the old sides would
    // stay on show until the answer, and a bet could carry a side chosen for another match.
    _info.reset();
    _chosen = 0;
    conquest().reqConquestBetInfo(groupId());
    DialogModule::doLoad();
  }
  void registerAll() override {
    on<ConquestBetInfoRsp>([this](auto& info) {
      // A late answer for a match opened before is dropped. The accepted one is copied, as the
      // window redraws from it after the message is gone.
      if (info.match.groupId != groupId()) return;
      _info = info;
      refresh();
    });
    // An accepted answer to a bet sent from this window ends its task; answers to requests made
    // elsewhere leave it open.
    on<ConquestBetRsp>(ifAskedHere([this] { close(); }));
    // With the next stage the match has been decided.
    on<EventName::EVENT_STATE_CHANGED>([this](auto& change) {
      if (change.id == KfzEvent::Conquest) close();
    });
    // The push lists decided matches by their id as the key. The window closes only if its own
    // match is among them.
    on<ConquestRaceResultNotify>([this](auto& push) {
      if (std::ranges::count(push.infoList, groupId(), &KeyInt32::key) > 0) close();
    });
  }

  // The checks run from the cheapest to the last: a chosen side, the level, then the question
  // about the price. Nothing is sent before all that apply have passed.
  void bet(std::int32_t costType) const {
    if (_chosen == 0) return showTip("conquest_choose");
    const auto settings = conquestSettings();
    if (the<RoleManager>().getLevel() < settings.baomingLv)
      return showTip("armyWar_95", settings.baomingLv);
    // Copies the match, the side and the kind of bet. While the question is open, a refresh or
    // another choice in the window can't alter what the player confirms.
    const auto send = [id = groupId(), side = _chosen, costType] {
      conquest().reqConquestBetReq(id, side, costType);
    };
    // The free bet costs nothing and goes out at once; the one for gold first asks with its price.
    if (costType == FreeConquestBet) return send();
    ask({.name = "ConquestBetModule:onClickBtn",
         .text = getLang("armyWar_94", settings.jinbi),
         .yes = send});
  }

  NodeRef initUI() override { return _room; }
  void doRefresh() override {
    _room->removeChildren();
    // The room stays empty until the answer for this match has come, as sides, powers and flowers
    // are all taken from it.
    if (!_info) return;
    const auto settings = conquestSettings();
    const auto& info = *_info;
    constexpr std::int32_t placed = 2;
    // One flag governs the free and the paid bet alike, since placing either uses up the single
    // bet of the match. The note below the sheet changes with it.
    const bool mayBet = info.match.status != placed;
    _room->add(
        sheet({balance({GameDef::ITEM_GOLD}),
               betSheet({.when = getLang("conquest_bet_time", nameOfMatch(groupId()),
                                         timeFormat(getLang("conquest_104"), double(info.time))),
                         .sides = sidesOf(info.match),
                         .power = {info.atkPower, info.defPower},
                         .flowers = {info.atkBetNum, info.defBetNum},
                         .chosen = _chosen,
                         .choose =
                             [this](int side) {
                               // Choosing sends nothing. It stores the side and redraws the sheet,
                               // which marks it; the side leaves the window through bet().
                               _chosen = side;
                               refresh();
                             },
                         .free = {.flowers = settings.freexianhua,
                                  .isLeft = mayBet,
                                  .bet = [this] { bet(FreeConquestBet); }},
                         .paid = {.flowers = settings.xianhua,
                                  .isLeft = mayBet,
                                  .gold = settings.jinbi,
                                  .bet = [this] { bet(GoldConquestBet); }}}),
               note(getLang(mayBet ? "conquest_one_bet" : "conquest_bet_placed"))}));
  }

  std::optional<ConquestBetInfoRsp> _info;
  // 0 means that no side is chosen yet, which bet() turns away with a tip.
  int _chosen = 0;
  const BoxRef _room = column({.across = Align::Fill}, {});
};
const ModuleRow<ConquestBetModule, ConquestBetMod> betting;

NodeRef betRecordRow(const ConquestBetRecord& bet) {
  auto line = betLine({.when = nameOfMatch(bet.groupId),
                       .name = bet.name,
                       .text = bet.srvName,
                       .flowers = bet.flowers,
                       .won = bet.state == ConquestBetRecord::Lost ? 0 : bet.points,
                       .outcome = bet.state == ConquestBetRecord::Open   ? Outcome::Open
                                  : bet.state == ConquestBetRecord::Lost ? Outcome::Second
                                                                         : Outcome::First,
                       .isClaimed = bet.state == ConquestBetRecord::Claimed});
  // Only a bet won and not yet claimed gets the button below its line. Open, lost and claimed ones
  // end here.
  if (bet.state != ConquestBetRecord::Won) return line;
  auto claim =
      claimButton(Claim::Ready, [id = bet.groupId] { conquest().reqConquestBetReward(id); });
  claim->setName("claimBet");
  return column({.gap = 4, .across = Align::Fill}, {line, row({.along = Align::End}, {claim})});
}

NodeRef recordSheet(const ConquestBetRecordMod&) {
  const auto& record = conquest().getBetRecordInfo();
  // No record yet is different from an empty one: the first shows dots while the answer is
  // awaited, the second goes to betRecord with no lines.
  if (!record) return sheet({note("...")});
  Nodes lines;
  for (const auto& bet : record->infoList) lines.push_back(betRecordRow(bet));
  return betRecord(std::move(lines));
}
// Each opening asks for the record anew. The answer to a claim redraws the sheet too, so a claimed
// bet can lose its button without the window being opened again.
const auto record = sheetWindow<ConquestBetRecordMod>(
    {.title = "armyWar_55",
     .content = recordSheet,
     .refreshOn = messages<ConquestBetRecordRsp, ConquestBetRewardRsp>(),
     .opened = [](auto&) { conquest().reqConquestBetRecord(); }});

}  // namespace
}  // namespace kite
