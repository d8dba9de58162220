/*
 * Shows what the corps's cities yield and lets players collect it, and lets officials repair
 * damaged prosperity. The tax page lists one panel for each city, with a bar that collects from
 * all at once or opens a summary. The property window leads to the repair window, and both draw
 * from the state record of a city the corps still holds. Amounts are requested on opening and
 * drawn when the answers arrive. Collecting and repairing only send requests; the next messages
 * bring the changed state.
 */
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/things.h"
#include "kite/manager/corps/corps_windows.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/message/city/city_expand.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/node_page.h"
#include "kite/module/sheet_window.h"
#include "kite/module/step_window.h"
#include "kite/rule/item_sum.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

// The tax of the corps's cities, their output, and the repair of their prosperity.
namespace kite {
namespace {

using namespace engine;

// Null when nothing was robbed, so the line is simply absent in the tax rows and in the summary.
NodeRef robbedLine(std::int64_t robbed) {
  if (robbed <= 0) return nullptr;
  return richText(colored(getLang("cityBattle_1104", formatNumber(double(robbed))), COLOR_6));
}

// One city's tax: its rates, what was robbed, why it cannot be collected now, and the waiting
// amounts.
NodeRef taxRow(const CityBonusRow& tax) {
  const CityView city(tax.cityId);
  auto rates = getLang("cityBattle_1114", tax.officeRate) + "   " +
               getLang("cityBattle_1115", tax.fangRongRate);
  // The leader's rate is shown for trade ports alone.
  if (hasStyle(tax.cityId, ZhuChengShuXingCfg::TradePort))
    rates += "   " + getLang("cityBattle_1116", tax.leaderRate);
  const auto nextHour = nextTaxHour(tax.cityId, getHour(getServerTime()));
  // Only the id is captured, because tax refers to an entry of a list that the next answer may
  // replace.
  auto collect = smallButton(
      "cityBattle_1010", [id = tax.cityId] { cityWar().reqCityTaxReq(id); },
      look::ButtonKind::Green);
  collect->setGrayLook(tax.state != CityBonusRow::Ready);
  // A coming tax hour takes precedence over the closed state, since it tells the player when to
  // come back. If neither applies, the line stays null.
  NodeRef whyClosed;
  if (nextHour) {
    whyClosed = richText(getLang("cityBattle_1072", *nextHour));
  } else if (tax.state == CityBonusRow::Closed) {
    whyClosed = richText(getLang("city_tax_newcomer"));
  }
  auto words = column({.gap = 4, .across = Align::Fill},
                      {make<Label>(city.nameAndLevel(), look::bodyText(21)), richText(rates),
                       robbedLine(tax.ttlRob), whyClosed});
  return look::panel({.gap = 10, .padding = 14, .across = Align::Fill},
                     {row({.gap = 12}, {city.badge(), grow(words), collect}),
                      amountGrid(fromRewardList(tax.itemList))});
}

NodeRef taxList() {
  Nodes rows;
  for (const auto& tax : cityWar().getCityBonusList()) rows.push_back(taxRow(tax));
  return pageOf(std::move(rows), "cityBattle_1113");
}

// True when at least one city is ready. Both buttons that collect everything take their look from
// it.
bool isTaxReady() {
  return std::ranges::count(cityWar().getCityBonusList(), CityBonusRow::Ready,
                            &CityBonusRow::state) > 0;
}

NodeRef taxBar() {
  // Without a city id the request covers all cities, unlike the button in a tax row.
  auto all = wideButton("friend_1012", [] { cityWar().reqCityTaxReq(); }, look::ButtonKind::Green);
  all->setGrayLook(!isTaxReady());
  auto summary = wideButton(
      "city_tax_summary", [] { open(CityCollectBonusAlert{}); }, look::ButtonKind::Blue, 220);
  return look::bottomBar({helpButton("CityBonusPanel:onClickTips", cityHelp(8)), summary, all});
}

// Amounts carry no item ids; their position decides. They must follow the order of cityOutputIds
// and not outnumber it.
NodeRef outputGrid(std::initializer_list<std::int64_t> amounts) {
  std::vector<ItemCount> items;
  // The size before the push serves as the index: the first amount sees 0 and takes
  // cityOutputIds[0], the second sees 1 and takes cityOutputIds[1].
  for (const auto count : amounts) items.push_back({cityOutputIds[items.size()], count});
  return amountGrid(items);
}

// The same order of outputs is used in summarySheet for the waiting amounts, so a new output has
// to be added in both places.
NodeRef revenueGrid() {
  const auto& own = cityWar().getOwnBonusInfo();
  return outputGrid({own.tjJing, own.tjTie, own.tjYou, own.tjDian, own.tjGui, own.tjJsmz});
}

NodeRef summarySheet(const CityCollectBonusAlert&) {
  const auto& own = cityWar().getOwnBonusInfo();
  // The window closes as soon as the request is sent, without waiting for the answer.
  const auto collect = [] {
    cityWar().reqCityTaxReq();
    closeModule<CityCollectBonusAlert>();
  };
  auto claim = wideButton("cityBattle_1010", collect, look::ButtonKind::Green);
  claim->setGray(!isTaxReady());
  return sheet({look::sectionHead(getLang("city_tax_waiting")),
                outputGrid({own.jing, own.tie, own.you, own.dian, own.gui, own.jsmz}),
                attributeLine(getLang("cityBattle_1014"), std::to_string(own.rate1) + "%"),
                attributeLine(getLang("cityBattle_1027"), std::to_string(own.rate2) + "%"),
                robbedLine(own.ttlRob), look::sectionHead(getLang("cityBattle_1048")),
                revenueGrid(), row({claim})});
}
// The first drawing uses the amounts at hand; the answer to the request made on opening then
// redraws the sheet.
const auto summary =
    sheetWindow<CityCollectBonusAlert>({.title = "city_tax_summary",
                                        .content = summarySheet,
                                        .refreshOn = messages<CityOwnBonusRsp>(),
                                        .opened = [](auto&) { cityWar().reqCityOwnBonusRep(); }});

// These two windows close when the corps loses the city.
const CityStateRecord* ownState(std::int32_t cityId) {
  // Ownership is checked at every drawing, so a city lost while the window is open yields null at
  // the next refresh.
  const CityView city(cityId);
  return city.isOurs() ? city.state() : nullptr;
}

NodeRef propertySheet(const CityPropertyAlert& mod) {
  const auto* state = ownState(mod.cityId);
  if (!state) return nullptr;
  // The rate is in hundredths of a percent: 8000 means the city yields 80%, and the note below
  // reports a loss of 20. The undivided rate goes to scaledItems.
  const auto rate = getCityShuaiJian(state->frCur, state->frMax);
  const bool isDamaged = state->frCur < state->frMax;
  const auto color = isDamaged ? COLOR_6 : COLOR_1;
  // The office is tested at the tap, so a member without one gets a tip in place of the repair
  // window.
  auto repair = wideButton("commander_10053", [id = mod.cityId] {
    if (!TeamManager::isTeamOfficial()) return showTip("team_1125");
    open(CityFanRongRepairAlert{id});
    closeModule<CityPropertyAlert>();
  });
  // A full city disables the button outright. For a damaged one, a member who is no official sees
  // it gray, but it must still take the tap, as the handler explains why with a tip.
  isDamaged ? repair->setGrayLook(!TeamManager::isTeamOfficial()) : repair->setGray(true);
  return sheet(
      {row({.gap = 10}, {grow(prosperityBar(state->frCur, state->frMax)),
                         helpButton("CityPropertyAlert:onClickTips", "city_help_prosperity")}),
       note(colored(getLang("cityBattle_1099", 100 - rate / 100), color)),
       look::sectionHead(getLang("cityBattle_1101")),
       amountGrid(scaledItems(CityView(mod.cityId).output(), rate), {"/h", color}),
       look::sectionHead(getLang("cityBattle_1100")), revenueGrid(), row({repair})});
}
// Three answers feed this sheet: the city's state, the corps's revenue and the buildings of the
// tax office asked for on opening.
const auto property = sheetWindow<CityPropertyAlert>(
    {.title = "cityBattle_1025",
     .content = propertySheet,
     .refreshOn = messages<CityStateListRsp, CityOwnBonusRsp, CityEpBuildInfoRsp>(),
     .opened = [](auto& mod) { CityView(mod.cityId).askTaxOffice(); }});

NodeRef repairRow(const CsFanRongduCfg& option, const CityStateRecord& state) {
  // The cost follows from the maximum prosperity, not from how much is missing, so an option costs
  // the same for light and heavy damage.
  const auto cost = cityRepairCost(option, state.frMax);
  const auto costText = grouped(cost.count) + " " + nameInText(cost.id);
  // The needed fields are copied because option and state are references. The prosperity seen when
  // the row was drawn is sent along with the request; a refresh builds a new row with the new
  // value.
  const auto confirm = [=, type = option.id, id = state.cityId, seen = state.frCur] {
    ask({.name = "CityRepairCell:onClickTen",
         .text = getLang("cityBattle_1098", costText),
         .yes =
             [=] {
               // The request is sent only from the callback of payFor, which is given the cost
               // first.
               payFor(needsOf({cost}), [=] { cityWar().reqCityRecoveryReq(type, id, seen); });
             },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         .price = cost});
  };
  auto button = smallButton("commander_10053", confirm, look::ButtonKind::Yellow);
  // Full prosperity blocks all options. With no repairs left, say 900 of 1000 prosperity and 0
  // repairs, only the unlimited option can still be used.
  button->setGray(state.frCur >= state.frMax ||
                  (option.id != unlimitedCityRepair && cityWar().getRepairCityNum() <= 0));
  // huifu is in hundredths of a percent, so 2500 is shown as 25.
  return infoRow({.left = look::item(option.id + 1, option.huifuicon),
                  .title = getLang("cityBattle_1096", option.huifu / 100),
                  .text = getLang("cityBattle_1157", costText),
                  .right = button});
}

NodeRef repairSheet(const CityFanRongRepairAlert& mod) {
  const auto* state = ownState(mod.cityId);
  if (!state) return nullptr;
  Nodes parts{prosperityBar(state->frCur, state->frMax),
              look::sectionHead(getLang("city_repairs"))};
  // The options and their order come from the config table; a new row there appears here without a
  // change of code.
  for (const auto& option : config<CsFanRongduCfg>()) parts.push_back(repairRow(option, *state));
  parts.push_back(
      note(getLang("cityBattle_1097", cityWar().getRepairCityNum(), cityRepairsPerDay)));
  return sheet(std::move(parts));
}
// The answer to a repair redraws the sheet, which renews the bar, the repairs left and which
// buttons are gray.
const auto repair = sheetWindow<CityFanRongRepairAlert>(
    {.title = "cityBattle_1095",
     .content = repairSheet,
     .refreshOn = messages<CityStateListRsp, CityRecoveryRsp>()});
const MembersOnly<CityCollectBonusAlert, CityPropertyAlert, CityFanRongRepairAlert> membersOnly;

}  // namespace

PageMaker taxPage() { return scrollPage(taxList, taxBar); }

}  // namespace kite
