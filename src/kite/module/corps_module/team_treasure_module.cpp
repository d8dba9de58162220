/*
 * Shows treasure chests in three lists: those to explore, the player's own and those of others who
 * want help. A chest's list and status together decide its button, its time line and its rewards.
 * Every action ends in reqCorpsTreasureOperaReq, most of the paid ones after a question about
 * gold. Responses refresh the rows, and the answer to an action may also switch the tab or show a
 * tip.
 */
#include "kite/kit/parts/rewards.h"
#include "kite/manager/corps/team_treasure_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/rule/bag/item.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

TeamTreasureManager& treasure() { return the<TeamTreasureManager>(); }

// The price is a function, not a number: it is called now for the button and handed on to
// spendGold, since the cost follows counts that can change before the press. The chest is copied
// into the press, which also lets refreshBar pass a temporary one.
NodeRef goldAction(const char* label, const char* question, std::int64_t (*price)(),
                   TreasureAction action, const TreasureChest& chest, bool atLimit = false) {
  auto button = pricedButton(label, {GameDef::ITEM_GOLD, price()}, [=] {
    spendGold(question, price, [=] { treasure().reqCorpsTreasureOperaReq(action, chest); });
  });
  // The limit changes only the look of the button here; the press still leads to the question.
  button->setGray(atLimit);
  button->setName(label);
  return button;
}

// A helper may come, or the chest open, while the question is open.
void hurryChest(const TreasureChest& chest) {
  // Finds the chest again by uid at every call, so the price falls with the time left. A chest
  // that is no longer in the player's list costs 0, and 0 ends the question through the still
  // condition below.
  const auto price = [uid = chest.uid] {
    for (const auto& own : treasure().getLilst(MyChests))
      if (own.uid == uid) return chestHurryPrice(own.finishRemainingTime.left());
    return std::int64_t(0);
  };
  ask({.name = "TeamTreasureModule:hurry",
       .text = [=] { return getLang("team_open_now_ask", price()); },
       .still = [=] { return price() > 0; },
       .yes = [=] { treasure().reqCorpsTreasureOperaReq(HurryChest, chest); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, price()}});
}

NodeRef actionsFor(const TreasureChest& chest, TreasureList list) {
  const auto& state = treasure();
  const auto send = [chest](TreasureAction action) {
    return [=] { treasure().reqCorpsTreasureOperaReq(action, chest); };
  };
  // A finished chest can be claimed whichever list it is in, so this comes before the tests of the
  // list.
  if (chest.status == TreasureChest::Ready)
    return rowButton("common_10001", send(ClaimChest), ButtonKind::Green);
  if (list == CorpsChests)
    return goldAction(
        "team_explore", "team_explore_ask",
        [] { return treasure().getSeekCost(treasure().getExploringCount()); }, ExploreChest, chest,
        state.isSeekingLimit() || state.getSurplusSeekCount() <= 0);
  if (list == HelpChests && chest.status == TreasureChest::Waiting)
    return goldAction(
        "team_help", "team_chest_help_ask",
        [] { return treasure().getHelpCost(treasure().getHelpingCount()); }, HelpWithChest, chest,
        state.isHelpingLimit() || state.getSurplusHelpCount() <= 0);
  // Chests of others that no longer wait offer nothing. This must come before the lines below,
  // which are meant for the player's own chests.
  if (list == HelpChests) return nullptr;
  // Help is offered first, and paying to open the chest at once appears only after it has been
  // asked for.
  if (!chest.asked) return rowButton("common_help", send(AskHelpWithChest), ButtonKind::Green);
  return pricedButton("team_open_now",
                      {GameDef::ITEM_GOLD, chestHurryPrice(chest.finishRemainingTime.left())},
                      [chest] { hurryChest(chest); });
}

NodeRef timeOf(const TreasureChest& chest, const JTBZbaoxiangCfg& kind, TreasureList list) {
  if (chest.status == TreasureChest::Ready)
    return richText(colored(getLang("team_chest_open"), COLOR_2));
  // A chest of the corps isn't being opened yet, so its line gives the full opening time of its
  // kind, not a countdown.
  if (list == CorpsChests)
    return richText(getLang("team_chest_takes", formatTime(double(kind.time_open))));
  // A waiting chest counts down to its vanishing, any other to its opening. The flag is captured
  // by value because the label calls the function long after this one has returned.
  const bool waits = chest.status == TreasureChest::Waiting;
  auto label = countdownLabel(
      waits ? chest.vanishRemainingTime : chest.finishRemainingTime, [waits](double left) {
        return getLang(waits ? "team_chest_vanishes" : "team_chest_opens", formatTime(left));
      });
  label->setStyle(look::quietText(17, look::palette::amber));
  return label;
}

NodeRef chestRow(const TreasureChest& chest, TreasureList list) {
  const auto* kind = TeamTreasureManager::getByIdBoxCfg(chest.treasureId);
  // A chest whose id isn't in the table gets an empty node, so the other rows still show.
  if (!kind) return make<Node>();
  auto title = colored(getLang(kind->name), getQualityColor3b(kind->color), COLOR_7);
  // Each list names the other person: the owner on a chest to help with, the helper on the
  // player's own once there is one.
  if (list == HelpChests) title += " · " + chest.ownerName;
  if (list == MyChests && !chest.helperName.empty()) title += " · " + chest.helperName;
  // The rewards shown are those the viewer would get, so the help list takes help_reward instead
  // of the owner's reward.
  return infoRow(
      {.left = look::item(
           kind->color,
           chest.status == TreasureChest::Ready ? "open-treasure-chest" : "locked-chest", "", 96),
       .title = title,
       .under = column({.gap = 6, .across = Align::Start},
                       {timeOf(chest, *kind, list),
                        rewards(list == HelpChests ? kind->help_reward : kind->reward,
                                {.side = 60, .gap = 8})}),
       .right = actionsFor(chest, list)});
}

NodeRef allowance() {
  return figureHeader(
      {{"team_explorations_left", std::to_string(treasure().getSurplusSeekCount())},
       {"team_helps_left", std::to_string(treasure().getSurplusHelpCount())}},
      row({.gap = 12}, {balance({GameDef::ITEM_GOLD}),
                        helpButton("TeamTreasureModule:help", "team_treasure_help")}));
}

NodeRef refreshBar() {
  const auto next = countdownLabel(treasure().getNextFlushTime(), [](double left) {
    return getLang("team_chests_refresh", formatTime(left));
  });
  // A refresh concerns no single chest, so an empty one fills the argument.
  auto refresh = goldAction(
      "team_refresh", "team_refresh_ask",
      [] { return treasure().getFlushCost(treasure().getFlushCount()); }, RefreshChests, {},
      treasure().isFlushLimit());
  return row({.padding = {20, 12, 26, 0}}, {grow(next), refresh});
}

// The one list value chooses the rows, the request and the badge, so the three can't drift apart.
// Choosing the tab also renews the general treasure info, not just its list.
Tab tab(const char* label, TreasureList list, const char* none, Header header = {}) {
  return {.label = label,
          .page = listPage([list] { return treasure().getLilst(list); },
                           [list](auto& chest) { return chestRow(chest, list); }, none,
                           {.gap = 8, .padding = 14}, std::move(header)),
          .chosen =
              [list] {
                treasure().reqCorpsTreasureInfoReq();
                treasure().reqCorpsTreasureListReq(list);
              },
          .badge = [list] { return treasure().getBubbleNum(list); }};
}

// The tabs must stand in the order of the TreasureList values, because the window uses MyChests as
// a tab index after an exploration.
const DataWindow window{.title = "team_1401",
                        .header = allowance,
                        .tabs = {tab("team_chests", CorpsChests, "team_no_chests", refreshBar),
                                 tab("team_my_chests", MyChests, "team_no_own_chests"),
                                 tab("team_help", HelpChests, "team_no_help")}};

class TeamTreasureModule final : public DataModule {
 public:
  TeamTreasureModule() : DataModule(window) {}

 private:
  int firstTab() const override { return loadData<TeamTreasureMod>().index; }
  void registerAll() override {
    refreshOn<CorpsTreasureInfoRsp, CorpsTreasureListRsp>();
    on<CorpsTreasureOperaRsp>([this](auto& done) {
      // An explored chest moves on to the player's own list, so the window follows it there.
      if (done.type == ExploreChest) tabs().setSelectedIndex(MyChests);
      if (done.type == AskHelpWithChest) showTip("team_1179");
      if (done.type == HelpWithChest) showTip("team_1176");
    });
  }
};

const ModuleRow<TeamTreasureModule, TeamTreasureMod> table{{.number = 72}};
const MembersOnly<TeamTreasureMod> membersOnly;
// The entry asks for the count without naming a list, unlike the tabs, which each ask for their
// own.
const CorpsEntry<TeamTreasureMod> entry{
    {"team_treasure", "ember peaks treasure-map", 80, [] { return treasure().getBubbleNum(); }}};

}  // namespace
}  // namespace kite
