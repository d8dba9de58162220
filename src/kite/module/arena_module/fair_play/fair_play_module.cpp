/*
 * Shows the fair play season in four tabs: the next battle, two rankings and the medal shop, and
 * adds the season's entry to the war center. The pages keep no state of their own; they read
 * FairPlayManager and EventState when drawn, and the server's answers refresh the window. On the
 * battle page the player first finds an opponent, may pay for another one, and then goes to the
 * troop window to attack. When no battles are left, the same button offers to buy one.
 */
#include "kite/event/arena/arena.h"
#include "kite/event/arena/fair_play.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/honors.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/badges.h"
#include "kite/manager/arena/fair_play_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/war/event_state.h"
#include "kite/message/campaign/fight.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "kite/module/troop_module/army_cells.h"
#include "kite/module/war_module/war_center.h"
#include "kite/rule/arena/fair_play.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/looks.h"
#include "look/festive/banner.h"
#include "look/scenery/units.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

constexpr auto medalIcon = "ribbon-medal";

FairPlayManager& fairPlay() { return the<FairPlayManager>(); }
// Before the first answer a default-made info is returned, so the pages can be drawn at once and
// need no check.
FairPlayInfoRsp infoNow() { return fairPlay().getFairInfo().value_or(FairPlayInfoRsp()); }
// Matching, challenging and changing troops are offered just in this state; the rankings and the
// shop do not depend on it.
bool isFighting() { return the<EventState>().isIn(KfzEvent::FairPlay, {SeasonFighting}); }

void offerBattle() {
  const auto price = fairBattlePrice(infoNow().buyNum);
  // No price means that no further battle can be bought.
  if (!price) return showTip("fair_sold_out");
  ask({.name = "FairPlayModule:buy",
       .text = getLang("fair_buy", *price),
       .still = [price] { return fairBattlePrice(infoNow().buyNum) == price; },
       .yes = [] { fairPlay().reqFairPlayBuy(); }});
}

void rematch() {
  const auto price = rematchPrice(infoNow().rematchNum);
  // A free rematch needs no consent and is sent at once. It is the same request as the first
  // match.
  if (price == 0) return fairPlay().reqFairPlayMatch();
  ask({.name = "FairPlayModule:rematch",
       .text = getLang("fair_rematch_question", price),
       .still = [price] { return rematchPrice(infoNow().rematchNum) == price; },
       .yes = [] { fairPlay().reqFairPlayMatch(); }});
}

bool hasBattles() {
  const auto info = infoNow();
  return fairBattlesLeft(info.fightNum, info.buyNum) > 0;
}

// The cooldown is a reason just while battles are left. With 2 left and 30 seconds to wait the
// text is returned; with 0 left it is empty, so the press goes through and matchButtons() can
// offer a purchase.
std::string whyNoAttack() {
  const auto pause = infoNow().cdTime.left();
  return hasBattles() && pause > 0 ? getLang("arena_cooldown", formatTime(pause)) : "";
}

NodeRef seasonBanner(const FairPlayInfoRsp& info) {
  const auto& state = the<EventState>().of(KfzEvent::FairPlay);
  // The lambda takes copies of the state and the season, since the clock goes on calling it after
  // this function has returned.
  auto clock =
      countdownTo(double(state.endTime), [state = state.state, season = info.season](double left) {
        // The same end time means three things: when closed, the time until the season opens;
        // while fighting, the time until it ends; in the other states, the countdown of the
        // settled season. The last two name the season.
        if (state == SeasonClosed) return getLang("fair_opens_in", formatTime(left));
        return getLang(state == SeasonFighting ? "fair_ends_in" : "fair_settled", season,
                       formatTime(left));
      });
  const auto left = fairBattlesLeft(info.fightNum, info.buyNum);
  // Passing 0 as the battles fought gives the full number, bought ones included, against which the
  // battles left are shown.
  auto tries = triesLine("fair_battles", left, fairBattlesLeft(0, info.buyNum), offerBattle);
  // Outside the fighting state the tries line is left out, and with it the way to buy battles from
  // the banner.
  return contestBanner("royal radar scales", getLang("fair_banner"),
                       {isFighting() ? tries : nullptr, look::festive::timeTag(clock)},
                       helpButton("FairPlayModule:onClickTips", "fair_help"));
}

// One side of the match: head, framed name and a line below. The name is fitted to 170 of the 200
// width, which leaves 30 for its frame.
NodeRef sideCard(NodeRef head, const std::string& name, const std::string& below,
                 std::int32_t nameFrame = 0) {
  constexpr float width = 200;
  return column(
      {.gap = 6, .width = width},
      {std::move(head),
       framedName(name, nameFrame, look::fitted(name, look::outlinedText(23), width - 30)),
       make<Label>(below, look::outlinedText(18, COLOR_5))});
}

NodeRef matchButtons(const FairPlayInfoRsp& info) {
  // The order of the checks matters: a finished season hides the buttons even if an opponent is
  // still stored, and without an opponent there is nothing to rematch or challenge.
  if (!isFighting()) return note(getLang("fair_over"));
  if (info.enemyName.empty())
    return dialogButton("fair_match", [] { fairPlay().reqFairPlayMatch(); });
  auto another = wideButton("fair_rematch", rematch, ButtonKind::Blue);
  // A price of 0 leaves the button without one, in step with rematch(), which then asks no
  // question.
  if (const auto price = rematchPrice(info.rematchNum))
    setPrice(*another, {GameDef::ITEM_GOLD, price});
  return row(
      {.gap = 16},
      {another, pressUnless(whyNoAttack, wideButton("fair_challenge", {}, ButtonKind::Red), [] {
         // Battles are counted again at the press, not when the button was drawn. The btnType of 1
         // makes the troop window end in an attack instead of a save.
         hasBattles() ? open(FairPlayArmyMod{.btnType = 1}) : offerBattle();
       })});
}

NodeRef versus(const FairPlayInfoRsp& info) {
  constexpr float headSide = 112;
  auto own = sideCard(playerHead(looksOf(role()), headSide), role().jueSeMing,
                      getLang("fair_score", info.score), std::int32_t(role().mingZiKuang));
  // An empty enemy name is the sign that no opponent was found yet. The card then keeps its shape,
  // with a stack as high as a head and a blank in place of the score.
  auto other = info.enemyName.empty()
                   ? sideCard(stack({.height = headSide}, {brassIcon("uncertainty", 96)}),
                              getLang("fair_no_opponent"), " ")
                   : sideCard(playerHead(info.headInfo, headSide), info.enemyName,
                              getLang("fair_score", info.enemyScore), info.headInfo.nameFrame);
  // Once the time is up the label turns to empty text, so the middle shows nothing but the VS.
  auto cooldown = countdownLabel(
      info.cdTime, [](double left) { return left > 0 ? formatTime(left) : std::string(); });
  auto middle = column({.gap = 2}, {make<Label>("VS", look::titleText(64)), cooldown});
  return look::panel({.gap = 12, .padding = {12, 16}, .across = Align::Fill},
                     {row({own, grow(middle), other}), matchButtons(info)},
                     look::picture::PanelKind::Brackets);
}

NodeRef rosterStrip(std::int32_t season) {
  constexpr std::size_t inRow = 4;
  auto name = look::bodyText(look::type::smallest);
  name.width = 144;
  name.align = TextAlign::Centre;
  // A long name takes two lines, for which only its own row makes room.
  auto officers = column({.gap = 8, .across = Align::Fill}, {});
  BoxRef line;
  std::size_t placed = 0;
  for (const auto& officer : seasonOfficers(season)) {
    // The count before the increase is tested, so a row starts at officers 0, 4 and 8: ten
    // officers make rows of 4, 4 and 2. As the first one opens a row, line is set before it is
    // used below.
    if (placed++ % inRow == 0) officers->add(line = row({.across = Align::Start}, {}));
    line->add(grow(
        column({.gap = 2}, {officerIcon(officer), make<Label>(getLang(officer.cfg->name), name)})));
  }
  Nodes carriers;
  for (const auto& carrier : seasonCarriers(season)) {
    const int quality = carrier.row->color;
    carriers.push_back(column(
        {make<Sprite>(look::shipPicture(look::UnitKind::Carrier, quality, 120)),
         make<Label>(getLang(carrier.row->name), look::bodyText(16, getQualityColor3b(quality)))}));
  }
  return column(
      {.gap = 8, .across = Align::Fill},
      {look::sectionHead(getLang("fair_roster")), officers, inColumns(std::move(carriers), inRow)});
}

NodeRef battlePage() {
  // The info is read once and handed to the parts, so that banner, match and figures agree with
  // each other.
  const auto info = infoNow();
  auto figures =
      row({.gap = 8}, {grow(figurePill("flame", getLang("arena_1014", info.combo))),
                       grow(figurePill(medalIcon, getLang("fair_medal_count", info.itemNum)))});
  return column(
      {.across = Align::Fill},
      {seasonBanner(info), section({versus(info), figures, rosterStrip(info.season)}, 12)});
}

NodeRef battleBar() {
  // The season's state is checked at the tap, since it may have ended while the page was open.
  const auto troops = [] { isFighting() ? open(FairPlayArmyMod{}) : showTip("fair_over"); };
  return look::bottomBar(
      {grow(footButton("rally-the-troops", "fair_troops", troops)),
       grow(footButton(
           "envelope", "arena_1013", [] { open(ArenaEMailMod{FairPlayReport}); },
           fairPlay().reports.unread())),
       grow(footButton("present", "fair_rewards", [] { fairPlay().reqFairPlayRewardInfo(); }))});
}

// Builds a ranking tab for one type. Choosing it sends the request; the view reads the manager's
// list when drawn, so the FairPlayRankRsp that arrives later fills it.
Tab rankTab(const char* label, FairRankType type) {
  const auto view = [type] {
    const auto toLine = [](const RankData& row) {
      return RankLine{.rank = row.rank,
                      .name = row.name,
                      .playerId = row.id,
                      .cells = {getLang("fair_server_number", row.value1), grouped(row.value)}};
    };
    RankView shown{.columns = {{"fair_server", 100}, {"rank_score"}}, .podium = true};
    // Until the ranking is here, the page has its columns but no lines. Afterwards the player's
    // own line goes through the same toLine as the others, which keeps their cells alike.
    if (const auto* ranking = fairPlay().getRanking(type)) {
      shown.lines = rankLines(ranking->rankList, toLine);
      shown.own = toLine(ranking->selfRank);
    }
    return shown;
  };
  return {.label = label, .page = rankPage(view), .chosen = [type] {
            fairPlay().reqFairPlayRank(type);
          }};
}

Tab shopTab() {
  const auto offers = [] {
    // Sorts the offers by their order value while keeping those that share one, which a plain map
    // would drop. Orders 20, 10 and 10 come out as the two tens in table order, then the 20.
    std::multimap<std::int32_t, ShopOffer> byOrder;
    for (const auto& row : config<GPshopCfg>()) {
      byOrder.emplace(row.order,
                      ShopOffer{row.item, row.price, fairPlay().getShopBuyInfo(row.id), row.limit,
                                [id = row.id] { fairPlay().reqFairPlayExchange(id); }});
    }
    std::vector<ShopOffer> listed;
    for (const auto& [order, offer] : byOrder) listed.push_back(offer);
    return listed;
  };
  // A function rather than a value, since the lambdas below copy it and must get the present
  // number of medals each time they draw.
  const auto medals = [] { return ShopPoints{medalIcon, infoNow().itemNum}; };
  return {.label = "fair_shop",
          .page = listPage(
              offers, [=](const ShopOffer& offer) { return shopOfferRow(offer, medals()); }, "",
              {.gap = 8, .padding = 14},
              [=] { return shopHeader(medals(), "fair_medals", "fair_shop_note"); }),
          .chosen = [] { fairPlay().reqFairPlayShopInfo(); }};
}

// The season of fair play: the next battle, the rankings and the shop.
class FairPlayModule final : public TabUIModule {
 public:
  FairPlayModule() { setTitle(getLang("fair_title")); }

 private:
  std::vector<Tab> getTabs() override {
    // FairPlayMod's index counts in this order: 0 is the battle, 1 the ranking of all servers, 2
    // that of the own server and 3 the shop. Moving a tab changes what openers get.
    return {{.label = "fair_battle",
             .page = scrollPage(battlePage, battleBar),
             .badge = [] { return fairPlay().getSurplusChallengeNum(); }},
            rankTab("fair_all_servers", FairRankOfAll),
            rankTab("fair_own_server", FairRankOfServer),
            shopTab()};
  }
  int firstTab() const override { return loadData<FairPlayMod>().index; }
  void doLoad() override {
    TabUIModule::doLoad();
    // Rankings, shop and rewards are not requested here; they wait until their tab is chosen or
    // their button tapped.
    fairPlay().reqFairPlayInfo();
    fairPlay().reqFairPlayReport();
  }
  void registerAll() override {
    on<KfzStateNotify>([this](auto& notice) {
      // A new state of fair play can make the data already loaded outdated, so the tabs ask again.
      // Notices about other events lead to a redraw alone.
      if (notice.id == KfzEvent::FairPlay) tabs().askAgain();
      refresh();
    });
    refreshOn<FairPlayInfoRsp, FairPlayMatchRsp, FairPlayBuyRsp, FairPlayFightRsp, FairPlayRankRsp,
              FairPlayReportRsp, FairPlayShopInfoRsp, FairPlayExchangeRsp, ArenaReadReportRsp,
              ArenaDelReportRsp>();
    on<FightResV2>(showContestBattle);
  }
};
const ModuleRow<FairPlayModule, FairPlayMod> table{{.number = 199}};

// The season's entry in the war center. Its badge is the same count as on the battle tab, and it
// is shown just where hasFairPlay() accepts the language.
const WarCenterRow<FairPlayMod> centerRow{
    {.name = "fairPlay",
     .title = "fair_title",
     .text = "fair_about",
     .picture = "royal radar scales",
     .order = 72,
     .event = fairPlayEvent,
     .go =
         [] {
           // While fair play is not open the tap does nothing, not even show a tip.
           if (fairPlay().isOpen()) open(FairPlayMod{});
         },
     .stageName =
         [](std::int32_t stage) {
           // Stages other than the fighting one share the name for the results.
           return stage == SeasonFighting ? "fair_season" : "fair_results";
         },
     .badge = [] { return fairPlay().getSurplusChallengeNum(); },
     .shown = [] { return hasFairPlay(languageCode()); }}};

}  // namespace
}  // namespace kite
