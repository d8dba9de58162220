// The rewards of the siege of the capital, what the last one has brought, and who takes part.
#include "kite/event/war/capital_war.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/corps_module/war/war_pages.h"
#include "kite/module/dialog_module.h"
#include "kite/module/node_page.h"
#include "kite/module/rank_board.h"
#include "kite/module/war_module/capital_war_parts.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/city/merit.h"
#include "kite/rule/item_sum.h"
#include "look/festive/banner.h"
#include "look/scenery/verdict.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// The reward tables.

NodeRef prizeRow(const std::string& title, const std::vector<ItemCount>& items) {
  return infoRow({.title = getLang(title), .under = rewards(items, {.side = 68, .gap = 8})});
}

NodeRef heading(const char* recipe, const char* title, const char* text) {
  return look::festive::banner(look::festive::recipeOf(recipe, 1), {612, 190},
                               {getLang(title), getLang(text)});
}

// Both outcomes of the defence come from row 1 of SDBWdefeatCfg, the win first and the defeat
// below it. If the table has no such row, the page shows the banner alone.
NodeRef defencePrizes() {
  Nodes rows{heading("ocean city checked-shield", "cityBattle_1004", "capital_defence_text")};
  if (const auto* row = config<SDBWdefeatCfg>().find(1))
    rows.insert(rows.end(), {prizeRow(row->titlewin, row->fangshouwin),
                             prizeRow(row->titledefeat, row->fangshoudefeat)});
  return pageOf(std::move(rows));
}

// Each row of SDBWwinCfg becomes one band marked with its id. The flag only switches between the
// winning and the losing fields of the same row, so both sub-tabs list the same bands in the same
// order.
NodeRef attackPrizes(bool won) {
  Nodes rows;
  for (const auto& row : config<SDBWwinCfg>())
    rows.push_back(bandRow({.band = {row.id},
                            .rewards = won ? row.jingongwin : row.jingongdefeat,
                            .title = getLang(won ? row.titlewin : row.titledefeat)}));
  return pageOf(std::move(rows));
}

// Both lines use the text capital_per_points, filled first with the merit one unit takes and then
// with the cap. The count of 1 in the ItemCount is there for the icon and says nothing about what
// a player earns.
NodeRef corpsPrize() {
  const auto line = [](const std::string& title, const std::string& text, ItemCount item) {
    return infoRow({.left = itemIcon(item), .title = title, .text = text});
  };
  return pageOf(
      {heading("gold rays allied-star", "cityBattle_1148", "capital_17"),
       line(getLang("warCenter_1016"),
            getLang("capital_per_points", meritPerContribution, mostMeritContribution),
            {GameDef::ITEM_JUNTUAN_GONGXIAN, 1}),
       line(itemThing(meritCrate).name,
            getLang("capital_per_points", meritPerCrate, mostMeritCrates), {meritCrate, 1})});
}

// The attack has a sub-tab for each outcome. The lambdas fix the flag of attackPrizes because the
// pages here are built by functions without arguments.
const auto rewardTables = dataWindow<CapitalWarRewardsMod>(
    {.title = "topWar_4",
     .tabs = {{"cityBattle_1004", scrollPage(defencePrizes)},
              {"city_attackers",
               subTabs({{"topWar_46", scrollPage([] { return attackPrizes(true); })},
                        {"topWar_47", scrollPage([] { return attackPrizes(false); })}})},
              {"cityBattle_1148", scrollPage(corpsPrize)}}});

// The settlement.

NodeRef verdict(const CityCapitalSettlementRsp& settlement) {
  // The result is seen from the player's own camp: a non-zero value is a win for whichever side
  // the settlement names. A defender with result 1 reads capital_held, an attacker with result 1
  // reads capital_taken.
  const bool won = settlement.result != 0;
  const auto kind = won ? look::Verdict::Victory : look::Verdict::Defeat;
  auto emblem = make<Sprite>(look::verdictEmblem(kind));
  auto style = look::titleText(52);
  // A victory keeps the shades that titleText gives; the defeat replaces them with white and
  // steel.
  if (!won) style.shades = {look::palette::white, look::palette::steel3};
  auto word = make<Label>(getLang(won ? "fight_victory" : "fight_defeat"), style);
  // The word is a child of the emblem and placed in its coordinates, so it is centred on the
  // emblem's width and moves along with it.
  word->setPosition(emblem->size().width / 2, look::verdictRibbon);
  emblem->add(word);
  const char* text = settlement.camp == DefenceSide ? (won ? "capital_held" : "capital_lost")
                                                    : (won ? "capital_taken" : "capital_repelled");
  return stack({make<Sprite>(look::verdictSky(kind, {612, 380}, 190)),
                column({.gap = 4}, {emblem, make<Label>(getLang(text), look::outlinedText(21))})});
}

// The list decides which of the two texts appears: `from` above the rewards if there are some,
// `none` if it is empty. In the empty case the place of the reward row is taken by a null child.
NodeRef gains(const std::string& title, const std::vector<KeyInt32>& items, const char* from,
              const char* none) {
  return column({.gap = 6, .across = Align::Fill},
                {look::sectionHead(title), note(getLang(items.empty() ? none : from)),
                 items.empty() ? nullptr : row({rewards(fromRewardList(items), {.side = 60})})});
}

// The share is the weight of the box in its row. With the weights 1 and 3 of giftOf, the
// contribution asks for one part of the width and the prize for three.
NodeRef giftBox(const std::string& title, NodeRef content, float share) {
  return grow(look::inset({.gap = 6, .padding = {8, 8}, .height = 116},
                          {plainLabel(title, look::bodyText(17, COLOR_5), 380), content}),
              share);
}

NodeRef giftOf(const CityCapitalSettlementRsp& settlement) {
  const bool won = settlement.result != 0;
  // An empty gift is a normal case and gives a sentence instead of icons; which sentence depends
  // on the outcome.
  const auto items = siegeGift(settlement);
  auto prize = items.empty()
                   ? centred(getLang(won ? "capital_23" : "capital_24"), look::quietText(16))
                   : rewards(items, {.side = 60, .gap = 6});
  const ItemCount earned{GameDef::ITEM_JUNTUAN_GONGXIAN, settlement.gx};
  // The contribution follows the same pattern: an amount of 0 or less shows a text, since an icon
  // with no count would look like a reward. The same gx also fills the title of the first gains
  // section in finalState.
  auto contribution = settlement.gx > 0 ? itemIcon(earned, 60)
                                        : centred(getLang("cityBattle_1149"), look::quietText(16));
  return row({.gap = 8}, {giftBox(getLang("cityBattle_1148"), contribution, 1),
                          giftBox(getLang(won ? "topWar_46" : "topWar_47"), prize, 3)});
}

NodeRef finalState() {
  const auto& settlement = capitalWar().getSettlementInfo();
  // Until the settlement has arrived the page is null. The answer makes the window refresh, which
  // is when the sections appear.
  if (!settlement) return nullptr;
  return section({verdict(*settlement),
                  gains(getLang("cityBattle_1142", settlement->gx), settlement->gxWpList,
                        "cityBattle_1144", "cityBattle_1143"),
                  gains(getLang("capital_figures", formatNumber(double(settlement->gj)),
                                formatNumber(double(settlement->jg))),
                        settlement->gjWpList, "capital_for_score", "capital_score_short"),
                  giftOf(*settlement), note(getLang("capital_20"))});
}

// Loading asks for the settlement, and its answer refreshes the window: the tabs draw from the
// manager, and doRefresh puts the claim button below them. The module holds no copy of the
// settlement, so page and button read the same record.
class CapitalWarSettlementModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("capital_21"));
    return {{"cityBattle_1136", scrollPage(finalState)},
            {"capital_16",
             subTabs({siegeRankTab(CapitalWarManager::CorpsRanks, SiegeRanks::AfterIt),
                      siegeRankTab(CapitalWarManager::PlayerRanks, SiegeRanks::AfterIt)})}};
  }

  // Besides the settlement itself, the ranks of the second tab and the collected gift redraw the
  // window; the last one matters for the label and colour of the claim button.
  void registerAll() override {
    refreshOn<CityCapitalSettlementRsp, CityCapitalRankInfoRsp, CityCapitalGiftCollectRsp>();
  }

  void doLoad() override {
    capitalWar().reqCityCapitalSettlementReq();
    TabUIModule::doLoad();
  }

  // The claim bar lies beside the growing tabs and not inside a page, so it stays in place
  // whichever tab is chosen.
  NodeRef initUI() override {
    return column({.across = Align::Fill}, {grow(TabUIModule::initUI()), _claim});
  }

  void doRefresh() override {
    TabUIModule::doRefresh();
    // The old bar goes before the check for a settlement. Otherwise a refresh without one would
    // leave the previous button, and a refresh with one would add a second.
    _claim->removeChildren();
    const auto& settlement = capitalWar().getSettlementInfo();
    if (!settlement) return;
    // The state picks the label and the colour separately. State 0 has common_10014 in grey, 1 has
    // the same label in green, and 2 has common_10002 in grey.
    auto claim = wideButton(
        settlement->state <= 1 ? "common_10014" : "common_10002",
        [] { capitalWar().reqCityCapitalGiftCollectReq(); }, look::ButtonKind::Green);
    claim->setGray(settlement->state != 1);
    _claim->add(look::bottomBar({claim}));
  }

  const BoxRef _claim = column({.across = Align::Fill}, {});
};
const ModuleRow<CapitalWarSettlementModule, CapitalWarSettlementMod> settlementWindow;

// The corps of one side.
class EnterAWarListModule final : public DialogModule {
  // The head and the rows of the table take the same widths, which keeps the columns aligned;
  // change them here and not in one of the two.
  static constexpr float powerWidth = 130, fightersWidth = 100, nameWidth = 280;

  NodeRef initUI() override {
    setTitle(getLang(sideName(loadData<EnterAWarListMod>().side)));
    return sheet({_rows});
  }

  void registerAll() override {
    // The filter lets through the answer to a request made by this window, so a list fetched
    // elsewhere does not replace the side shown here.
    on<CityCapitalCampListRsp>(ifAskedHere([this](auto& answer) {
      // Sorts in place, the largest value1 first and the larger value first among equals: (5, 900)
      // comes before (3, 2000), and that before (3, 1500). Corps equal in both keep the order of
      // the answer.
      std::ranges::stable_sort(answer.list, std::greater(),
                               [](auto& corps) { return std::pair(corps.value1, corps.value); });
      show(answer.list);
    }));
  }

  void doLoad() override {
    // Clears the rows of an earlier load before the new request, so that the corps of one side
    // don't stand under the title of the other while the answer is on its way.
    show({});
    capitalWar().reqCityCapitalCampListReq(loadData<EnterAWarListMod>().side);
    the<Answers>().forgetAskedNow();
    DialogModule::doLoad();
  }

  void show(const std::vector<CityCapitalCampRow>& corps) {
    Nodes rows;
    for (const auto& [name, power, fighters] : corps)
      rows.push_back(warTableRow({{name, nameWidth},
                                  {formatNumber(double(power)), powerWidth},
                                  {std::to_string(fighters), fightersWidth}}));
    if (rows.empty()) rows.push_back(note(getLang("capital_13")));
    _rows->removeChildren();
    // Counts the corps and not the rows: with an empty list the rows already hold the note, and
    // their number would be 1 instead of 0.
    _rows->add(centred(getLang("capital_12", corps.size()), look::bodyText(20)));
    _rows->add(warTableHead(
        {{"team_1151", nameWidth}, {"topWar_16", powerWidth}, {"teamBattle_1033", fightersWidth}}));
    // The title and the head are added outside the scrolled column, so they stay visible while a
    // long list moves below them.
    _rows->add(scrollBeyond(600, column({.gap = 6, .across = Align::Fill}, std::move(rows))));
  }

  const BoxRef _rows = column({.gap = 8, .across = Align::Fill}, {});
};
const ModuleRow<EnterAWarListModule, EnterAWarListMod> enteredList;

// One function serves both rankings. The type chooses titles, first column and the meaning of the
// row's id; `where` decides whether the player's own line is added.
RankView siegeRanks(std::int32_t type, SiegeRanks where) {
  const bool isOfCorps = type == CapitalWarManager::CorpsRanks;
  const auto toLine = [isOfCorps](const RankData& row) {
    return RankLine{.rank = row.rank,
                    .name = row.name,
                    .playerId = isOfCorps ? 0 : row.id,
                    .cells = {formatNumber(double(row.value)), grouped(row.value1)},
                    .isOwn = isOfCorps && row.id != 0 && row.id == role().junTuanId};
  };
  RankView view{.nameTitle = isOfCorps ? "rank_team_name" : "rank_role_name",
                .columns = {{isOfCorps ? "topWar_16" : "team_1006"}, {"common_score"}},
                .lines = rankLines(capitalWar().getRankList(type), toLine),
                .none = "cityBattle_1070"};
  if (isOfCorps) view.ownRank = "rank_my_team";
  const auto* own = capitalWar().getMyRankInfo(type);
  // The own line needs both the running war and a rank known to the manager. The cap of 100 is set
  // together with it; otherwise both keep their defaults.
  if (where == SiegeRanks::InWar && own) {
    view.own = toLine(*own);
    view.cap = 100;
  }
  return view;
}

}  // namespace

// The lambdas copy type and side of the war because they run long after this function has
// returned. Choosing the tab requests the ranks, and siegeRanks reads them from the manager at
// each drawing.
Tab siegeRankTab(std::int32_t type, SiegeRanks where) {
  const auto header = [=]() -> NodeRef {
    if (where == SiegeRanks::AfterIt) return nullptr;
    return row({.gap = 8, .padding = {16, 6}},
               {grow(richText(getLang(
                    type == CapitalWarManager::CorpsRanks ? "capital_14" : "capital_own_score"))),
                helpButton("CapitalWarPointsRankPanel.onClickBtnTips", "sdbwxiangxitips")});
  };
  return {.label = type == CapitalWarManager::CorpsRanks ? "capital_18" : "world_pirate_rank_11",
          .page = rankPage([=] { return siegeRanks(type, where); }, header),
          .chosen = [=] { capitalWar().reqCityCapitalRankInfoReq(type); }};
}

}  // namespace kite
