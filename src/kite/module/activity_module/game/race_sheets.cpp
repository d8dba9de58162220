/*
 * Fills two sheets from what the managers hold at that moment and keeps no data of its own. Each
 * sheet joins a module type to a function that builds its content, and names the message that has
 * it built again. The chosen carrier leaves as an event with the ship's index, after which the
 * sheet closes. The rounds come from the activity's rows, which are asked for anew when that sheet
 * opens.
 */
#include "kite/rule/activity/game/boat_race.h"

#include "kite/event/activity/game.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/text/list_text.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/activity/activity_services.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/activity_module/game/race_map.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/rule/activity/game/ids.h"

// The pop-ups of the boat race: choosing a carrier, and the rounds of the day.
namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_ACT_12156_ID;

// The carriers at home, the fastest first.
NodeRef carriers(const FairPlayShipChooseMod& mod) {
  Nodes rows;
  for (const auto& ship : ActivityServices::getAct12156ShipDatas()) {
    const auto carrier = the<ShipManager>().carrier(ship.index);
    // The skills and the title below are read from the carrier, so a ship without one gets no row.
    if (!carrier) continue;
    // The index is copied, because the tap comes when the loop and its ship are long gone.
    const auto choose = [index = ship.index] {
      dispatchEvent(EventName::ACT_12156_SHIP_SELECT{index});
      closeModule<FairPlayShipChooseMod>();
    };
    auto button = look::button(getLang("act12156_choose_this"), choose, {.width = 116});
    button->setName("carrier" + std::to_string(ship.index));
    button->setGray(ship.index == mod.shipId);
    auto gifts =
        getLang("act12156_carrier_speed", speedText(the<ShipManager>().getShipSudu(ship.index)));
    // A carrier has two places for skills, and 0 marks an empty one. It has to be skipped here, or
    // it would be listed as speed, the case for whatever is neither Frost nor Stun.
    for (auto skill : {carrier->row->qtdlSkill1, carrier->row->qtdlSkill2})
      if (skill != 0)
        addToList(gifts, getLang("act12156_" + std::string(skill == Frost  ? "frost"
                                                           : skill == Stun ? "stun"
                                                                           : "speed")));
    rows.push_back(infoRow(
        {.left = shipCard(ship, 86), .title = shipName(*carrier), .text = gifts, .right = button}));
  }
  if (rows.empty()) rows.push_back(note(getLang("act12156_none")));
  return scrollBeyond(720, section(std::move(rows)));
}

const auto choosing = sheetWindow<FairPlayShipChooseMod>(
    {.title = "act12156_choose", .content = carriers, .refreshOn = messages<ShipInfoNotify>()});

// The rounds of the day. Those that are over stand below the others.
NodeRef schedule(const ActivityScheduleMod&) {
  const auto state = the<ActivityManager>().stateOf(YYHD_ACT_12156_ID);
  // The heading and the rounds share this, so their three columns line up.
  const auto cells = [](const std::string& race, const std::string& entry, const std::string& now,
                        Color color) {
    const auto cell = [color](const std::string& text) {
      return grow(row({.width = 160}, {make<Label>(text, look::bodyText(18, color))}));
    };
    return row({.height = 44}, {cell(race), cell(entry), cell(now)});
  };
  // A round's status is the index into this table, so the order must follow the numbers of the
  // Race constants.
  const std::pair<const char*, Color> states[] = {{"common_10086", COLOR_7},  // RaceOver
                                                  {"activity_1849", COLOR_2},
                                                  {"activity_1848", COLOR_2},
                                                  {"conquest_43", COLOR_1}};
  Nodes rows, past;
  // The rows are read by rising key until one is missing, so a gap in the keys would end the list.
  for (std::int32_t key = firstRaceRow; const auto* round = state.find(key); ++key) {
    // A status outside the range counts as over. This also keeps it from being used as an index
    // into the table.
    const bool isOver = round->status < RaceOpen || round->status > RaceToCome;
    const auto& [now, color] = states[isOver ? RaceOver : round->status];
    (isOver ? past : rows)
        .push_back(cells(timeFormat("%H:%M", double(round->value)),
                         timeFormat("%H:%M", std::atof(round->value1.c_str())), getLang(now),
                         color));
  }
  // Checked before the past rounds are added, so the note also appears, above them, when the whole
  // day is over.
  if (rows.empty()) rows.push_back(note(getLang("activity_1789")));
  std::ranges::move(past, std::back_inserter(rows));
  // The headings stay outside the scrolled part and remain in sight.
  return column({.across = Align::Fill}, {cells(getLang("activity_1845"), getLang("activity_1847"),
                                                getLang("cityBattle_1026"), COLOR_5),
                                          scrollBeyond(560, section(std::move(rows), 0))});
}

const auto scheduling = sheetWindow<ActivityScheduleMod>(
    {.title = "activity_1846",
     .content = schedule,
     .refreshOn = messages<ActInfoRsp>(),
     .opened = [](auto&) { the<ActivityManager>().reqActInfoReq(YYHD_ACT_12156_ID); }});

}  // namespace
}  // namespace kite::activity
