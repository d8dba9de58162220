// The window of the peak war: where it stands, the bracket, the rankings and the shop.
#include "kite/event/war/peak_war.h"
#include "kite/event/war/rules.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/player_honors.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/war/event_state.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/arena_module/arena_parts.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/dialog_module.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "kite/module/war_module/bracket.h"
#include "kite/module/war_module/peak_war_parts.h"
#include "kite/module/war_module/war_center.h"
#include "kite/module/war_module/war_parts.h"
#include "kite/rule/bag/item.h"
#include "look/festive/banner.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

constexpr auto meritIcon = "ribbon-medal";

std::string stateName(std::int32_t state) { return "topWar_state_" + std::to_string(state); }

std::int32_t roundNow() {
  for (std::int32_t round = peakWarRounds; round > 1; --round)
    if (!topWar().getMatchListInfo(round).empty()) return round;
  return 1;
}

std::string roundName(std::int32_t round) {
  return getLang("topWar_round_" + std::to_string(std::clamp(round, 1, peakWarRounds)));
}

NodeRef stageBanner() {
  const auto& notice = the<EventState>().of(KfzEvent::PeakWar);
  return contestBanner("gold peaks trophy-cup", getLang(stateName(notice.state)),
                       {stageClock(notice)},
                       helpButton("TopWarCoreModule:onClickTips", "topWar_rules"));
}

// Who would be in the draw if it were held now.
NodeRef qualifiers() {
  constexpr std::size_t places = 8;
  Nodes rows{note(getLang("topWar_qualifiers"))};
  for (const auto& corps : topWar().ranks.getYuXuanRankList(PeakCorpsRanks).held())
    if (rows.size() <= places)
      rows.push_back(look::listRow(
          {rankMark(corps.rank, corps.id == role().junTuanId),
           grow(plainLabel(getCrsName(corps.value2, corps.name), look::bodyText(20), 340)),
           make<Label>(grouped(corps.value), look::bodyText(20, COLOR_5))},
          corps.id == role().junTuanId ? look::picture::RowKind::New
                                       : look::picture::RowKind::Normal,
          54));
  if (const auto& servers = topWar().getWarServerStateInfo()) {
    std::string names;
    for (const auto& name : servers->serverName) names += (names.empty() ? "" : ", ") + name;
    rows.push_back(note(getLang("topWar_servers", names)));
  }
  return section(std::move(rows));
}

NodeRef pairsOf(std::int32_t round) {
  auto pairs = topWar().getMatchListInfo(round);
  std::ranges::stable_partition(pairs, [](auto& pair) {
    const auto own = role().junTuanId;
    return own != 0 && (pair.first.corpsId == own || pair.second.corpsId == own);
  });
  Nodes cards{look::sectionHead(roundName(round))};
  for (const auto& pair : pairs)
    cards.push_back(peakPairCard(pair, [round, id = pair.btlId] {
      open(TopWarDuiZhanInfoMod{round, id});
    }));
  if (pairs.empty()) cards.push_back(note(getLang("topWar_no_pairs")));
  return column({.gap = 8, .across = Lie::Fill}, std::move(cards));
}

// In the colors of those who hold them in this battle; plain in none.
NodeRef strongholds(std::int32_t battleId) {
  Nodes cells;
  for (const auto& row : config<DFDJjudianCfg>()) {
    const auto* state = topWar().getCityStateList(battleId, row.id);
    const auto holder = state ? state->corpsId : 0;
    cells.push_back(
        look::inset({.padding = {10, 6}, .across = Lie::Fill},
                    {plainLabel(getLang(row.name), look::bodyText(17, holderColor(holder)), 250),
                     make<Label>(getLang("topWar_rate", row.score), look::quietText(15))}));
  }
  if (cells.size() % 2 == 1) cells.push_back(make<Node>());
  return column({.gap = 8, .across = Lie::Fill},
                {look::sectionHead(getLang("topWar_strongholds")), inColumns(std::move(cells), 2)});
}

NodeRef stagePage() {
  const auto state = TopWarManager::getState();
  if (state == PeakQualifiers) return column({.across = Lie::Fill}, {stageBanner(), qualifiers()});
  const bool isOver = state == PeakResults || state == 0;
  Nodes rounds;
  for (auto round = roundNow(); round >= (isOver ? 1 : roundNow()); --round)
    rounds.push_back(pairsOf(round));
  if (!isOver) rounds.push_back(strongholds(0));
  return column({.across = Lie::Fill}, {stageBanner(), section(std::move(rounds), 14)});
}

void enterBattle() {
  if (!TopWarManager::isTopWarOpen()) return the<TipsWordManager>().showKey("topWar_no_battle");
  const auto own = topWar().getMyBtlId();
  topWar().reqPeakWarSceneEnterReq(own != 0 ? own : firstPeakBattle);
}

NodeRef stageBar() {
  auto enter = look::button(getLang(topWar().getMyBtlId() != 0 ? "topWar_enter" : "topWar_watch"),
                            enterBattle);
  enter->setGrayLook(!TopWarManager::isTopWarOpen());
  auto prizes = look::button(getLang("activity_1098"), [] { open(TopWarRewardsMod{}); },
                             {.kind = look::ButtonKind::Blue});
  prizes->setBadge(topWar().countRewards());
  return cityBar({look::button(getLang("topWar_3"), [] { open(TopWarRuleMod{}); },
                               {.kind = look::ButtonKind::Blue}),
                  prizes, enter});
}

VersusSide sideOf(const PeakWarSide& side) {
  if (side.corpsId == 0) return {.name = getLang("topWar_bye")};
  return {.name = side.name,
          .text = side.srvName + "   " + formatNumber(double(side.power)),
          .isOwn = side.corpsId == role().junTuanId};
}

Outcome outcomeOf(const PeakWarPair& pair) {
  return pair.winner == 0                    ? Outcome::Open
         : pair.winner == pair.first.corpsId ? Outcome::First
                                             : Outcome::Second;
}

Bracket bracketNow() {
  constexpr float firstColumn = 106, column = 213, top = 150, below = 110;
  constexpr int matches[] = {4, 2, 1};
  constexpr float aboveIt = 140;  // the title and the tabs
  const float height = bracketHeight(900, aboveIt),
              step = (height - top - below) / float(matches[0] - 1);
  Bracket bracket{.size = {640, height}, .split = height, .cup = {532, 210}};
  int first = 0;
  for (std::int32_t round = 1; round <= peakWarRounds; ++round) {
    const auto pairs = topWar().getMatchListInfo(round);
    const int count = matches[round - 1], spread = 4 / count;
    const float x = firstColumn + column * float(round - 1);
    bracket.days.push_back({x, roundName(round)});
    for (int at = 0; at < count; ++at) {
      BracketMatch match{.centre = {x, top + step * (float(spread * at) + float(spread - 1) / 2)},
                         .sides = {{}, {}}};
      if (at < std::ssize(pairs)) {
        const auto& pair = pairs[std::size_t(at)];
        match.sides = {sideOf(pair.first), sideOf(pair.second)};
        match.outcome = outcomeOf(pair);
        match.tapped = [round, id = pair.btlId] { open(TopWarDuiZhanInfoMod{round, id}); };
        if (round == peakWarRounds && pair.winner != 0)
          bracket.champion = match.sides[match.outcome == Outcome::First ? 0 : 1];
      }
      if (round < peakWarRounds) bracket.ways.push_back({first + at, first + count + at / 2});
      bracket.matches.push_back(std::move(match));
    }
    first += count;
  }
  if (TopWarManager::getState() >= PeakMuster && TopWarManager::getState() <= PeakPause)
    bracket.today = roundNow() - 1;
  return bracket;
}

class BracketPage final : public BasePage {
  NodeRef initUI() override { return grow(_view); }
  void doRefresh() override { _view->show(bracketNow()); }

  const Ref<BracketView> _view = make<BracketView>();
};

RankLine rankLine(const RankData& row, bool isOfCorps) {
  return {.rank = row.rank,
          .name = getCrsName(row.value2, row.name),
          .playerId = isOfCorps ? 0 : row.id,
          .cells = {formatNumber(double(row.value1)), grouped(row.value)},
          .isOwn = isOfCorps && row.id != 0 && row.id == role().junTuanId};
}

struct Ranking {
  const char *label, *score;
  std::int32_t type;
  const TopWarRanks::List& (TopWarRanks::*list)(std::int32_t) const;
  void (TopWarRanks::*ask)(std::int32_t);
  void (TopWarRanks::*reset)();
};
constexpr Ranking rankings[] = {
    {"topWar_qualified_corps", "common_score", PeakCorpsRanks, &TopWarRanks::getYuXuanRankList,
     &TopWarRanks::reqPeakWarPreselectRankReq, &TopWarRanks::resetYxRankList},
    {"topWar_qualified_players", "common_score", PeakPlayerRanks, &TopWarRanks::getYuXuanRankList,
     &TopWarRanks::reqPeakWarPreselectRankReq, &TopWarRanks::resetYxRankList},
    {"topWar_final_corps", "common_score", PeakCorpsRanks, &TopWarRanks::getFinalsRankList,
     &TopWarRanks::reqPeakWarFinalsRankInfoReq, &TopWarRanks::resetFinalsRankList},
    {"topWar_final_players", "cityBattle_1140", PeakPlayerRanks, &TopWarRanks::getFinalsRankList,
     &TopWarRanks::reqPeakWarFinalsRankInfoReq, &TopWarRanks::resetFinalsRankList}};

Tab rankingTab(const Ranking& ranking) {
  const bool isOfCorps = ranking.type == PeakCorpsRanks;
  const auto view = [=, &ranking] {
    const auto& ranks = topWar().ranks;
    const auto& list = (ranks.*ranking.list)(ranking.type);
    RankView shown{.nameTitle = isOfCorps ? "rank_team_name" : "rank_role_name",
                   .columns = {{"team_1006", 110}, {ranking.score, 110}},
                   .lines = rankLines(
                       list.held(), [=](const RankData& row) { return rankLine(row, isOfCorps); }),
                   .none = "cityBattle_1070"};
    if (list.hasMore()) shown.more = [&ranking] { (topWar().ranks.*ranking.ask)(ranking.type); };
    const auto* own = ranks.getMyRankInfo(ranking.type);
    if (own && ranking.ask == &TopWarRanks::reqPeakWarFinalsRankInfoReq)
      shown.own = rankLine(*own, isOfCorps);
    return shown;
  };
  return {.label = ranking.label, .page = rankPage(view), .chosen = [&ranking] {
            (topWar().ranks.*ranking.reset)();
            (topWar().ranks.*ranking.ask)(ranking.type);
          }};
}

Tab shopTab() {
  const auto points = [] { return ShopPoints{meritIcon, topWar().getShop().score}; };
  const auto offers = [] {
    std::vector<ShopOffer> all;
    for (const auto& row : config<DFDJshangdianCfg>())
      all.push_back({{row.id, row.count},
                     row.price,
                     topWar().getShopItemBuyTimes(row.id),
                     row.limit,
                     [id = row.id] { topWar().reqPeakWarItemExchangeReq(id, 1); }});
    return all;
  };
  const auto header = [=] {
    const auto closes = double(topWar().getShop().timeStamp);
    auto clock =
        closes > 0
            ? NodeRef(row({countdownTo(
                  closes,
                  [](double left) { return getLang("topWar_shop_closes", formatTime(left)); })}))
            : note(getLang("topWar_shop_closed"));
    return column({.gap = 6, .across = Lie::Fill},
                  {shopHeader(points(), "topWar_points", "topWar_points_note"), clock});
  };
  return {.label = "topWar_shop",
          .page = listPage(
              offers, [=](const ShopOffer& offer) { return shopOfferRow(offer, points()); }, "",
              {.gap = 8, .padding = 14}, header),
          .chosen = [] { topWar().reqPeakWarShopInfoReq(); }};
}

class TopWarCoreModule final : public TabUIModule {
  int firstTab() const override { return loadData<TopWarCoreMod>().index; }

  std::vector<Tab> getTabs() override {
    setTitle(getLang("topWar_1"));
    std::vector<Tab> ranks;
    for (const auto& ranking : rankings) ranks.push_back(rankingTab(ranking));
    return {{"topWar_war", scrollPage(stagePage, stageBar)},
            {"topWar_bracket", [] { return std::make_unique<BracketPage>(); }},
            {"rank_title", subTabs(std::move(ranks))},
            shopTab()};
  }

  void doLoad() override {
    askServer();
    TabUIModule::doLoad();
  }

  void registerAll() override {
    refreshOn<PeakWarServerTableRsp, PeakWarMatchTableRsp, PeakWarPreselectRankRsp,
              PeakWarFinalsRankInfoRsp, PeakWarShopInfoRsp, PeakWarItemExchangeRsp,
              PeakWarRewardsInfoRsp>();
    on<KfzStateNotify>([this](auto& notice) {
      if (notice.id != KfzEvent::PeakWar) return;
      askServer();
      topWar().ranks.renew();
      topWar().reqPeakWarShopInfoReq();
      refresh();
    });
  }

  static void askServer() {
    topWar().reqPeakWarMatchTableReq();
    if (TopWarManager::getState() != PeakQualifiers) return;
    topWar().reqPeakWarServerTableReq();
    topWar().ranks.resetYxRankList();
    topWar().ranks.reqPeakWarPreselectRankReq(PeakCorpsRanks);
  }
};
const ModuleRow<TopWarCoreModule, TopWarCoreMod> window;

// A battle of any round, and where it stands if it is fought now.
class TopWarDuiZhanInfoModule final : public DialogModule {
  const TopWarDuiZhanInfoMod& asked() const { return loadData<TopWarDuiZhanInfoMod>(); }
  bool isOn() const {
    return _battle && _battle->pair.winner == 0 && TopWarManager::isTopWarOpen();
  }

  NodeRef initUI() override {
    setTitle(roundName(asked().round));
    return _room;
  }
  void outsideClick() override { close(); }

  void registerAll() override {
    on<PeakWarBattleInfoRsp>([this](auto& answer) {
      _battle = answer;
      if (isOn()) {
        topWar().reqPeakWarCityStateInfoReq(asked().battleId);
        topWar().reqPeakWarCampInfoReq(asked().battleId);
      }
      refresh();
    });
    refreshOn<PeakWarCityStateInfoRsp, PeakWarCampInfoRsp>();
    on<KfzStateNotify>([this] { askServer(); });
  }

  void doLoad() override {
    _battle.reset();
    DialogModule::doLoad();
    askServer();
  }
  void askServer() const { topWar().reqPeakWarBattleInfoReq(asked().round, asked().battleId); }

  void doRefresh() override {
    _room->removeChildren();
    if (!_battle) return;
    Nodes parts{peakPairCard(_battle->pair, {}, 576)};
    if (isOn()) {
      parts.push_back(strongholds(asked().battleId));
      parts.push_back(camps());
    }
    parts.push_back(look::sectionHead(getLang("topWar_heroes")));
    for (const auto& hero : _battle->heroes) parts.push_back(heroRow(hero));
    if (_battle->heroes.empty()) parts.push_back(note(getLang("topWar_no_heroes")));
    if (isOn())
      parts.push_back(
          dialogButton(asked().battleId == topWar().getMyBtlId() ? "topWar_enter" : "topWar_watch",
                       [id = asked().battleId] { topWar().reqPeakWarSceneEnterReq(id); }));
    _room->add(sheet(std::move(parts)));
  }

  NodeRef heroRow(const RankData& hero) const {
    const auto& side =
        hero.value1 == _battle->pair.first.corpsId ? _battle->pair.first : _battle->pair.second;
    return look::listRow({honoredName(hero.id, hero.name, look::bodyText(19), 190), space(),
                          plainLabel(side.name, look::quietText(17), 180),
                          make<Label>(grouped(hero.value), look::bodyText(19, COLOR_5))},
                         look::picture::RowKind::Normal, 46);
  }

  NodeRef camps() const {
    const auto fighters = [](const std::vector<RankData>& side) { return side.size(); };
    const auto& camps = topWar().getWarCampInfo();
    return camps ? note(getLang("topWar_fighters", fighters(camps->first), fighters(camps->second)))
                 : nullptr;
  }

  std::optional<PeakWarBattleInfoRsp> _battle;
  const BoxRef _room = column({.across = Lie::Fill}, {});
};
const ModuleRow<TopWarDuiZhanInfoModule, TopWarDuiZhanInfoMod> battleWindow;

const WarCenterRow centerRow{{.name = "peak",
                              .title = "topWar_1",
                              .text = "topWar_text",
                              .picture = "gold peaks trophy-cup",
                              .order = 70,
                              .event = peakWarEvent,
                              .go = [] { open(TopWarCoreMod{}); },
                              .stageName = stateName,
                              .badge = [] { return topWar().countRewards(); }}};

}  // namespace

NodeRef peakPairCard(const PeakWarPair& pair, std::function<void()> tapped, float width) {
  const auto score = grouped(pair.first.score) + " : " + grouped(pair.second.score);
  auto card = versus({.sides = {sideOf(pair.first), sideOf(pair.second)},
                      .outcome = outcomeOf(pair),
                      .height = 100,
                      .width = width,
                      .middle = make<Label>(score, look::outlinedText(17))});
  if (tapped && pair.second.corpsId != 0)
    onTap(*card, std::move(tapped), {.look = TapStyle::Look::Bright});
  return card;
}

void offerPeakEnergy() {
  const auto bought = topWar().getEnergyInfo().buyTimes;
  const auto* offer = config<DFDJnengliangCfg>().find(bought + 1);
  if (!offer) return the<TipsWordManager>().showKey("topWar_no_energy", getMaxBuyEnergy());
  ask({.name = "TopWarModule:buyEnergy",
       .text = getLang("topWar_buy_energy", offer->cost, offer->count),
       .still = [bought] { return topWar().getEnergyInfo().buyTimes == bought; },
       .yes = [] { topWar().reqPeakWarSpecialEnergyBuyReq(); }});
}

}  // namespace kite
