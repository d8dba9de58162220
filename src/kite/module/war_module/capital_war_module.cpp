// The window of the siege of the capital: both sides, the rankings, and the score targets.
#include "kite/event/war/capital_war.h"
#include "kite/event/war/rules.h"
#include "kite/kit/parts/rows.h"
#include "kite/manager/war/capital_war_manager.h"
#include "kite/message/war/war_times.h"
#include "kite/module/city_module/corps/city_pages.h"
#include "kite/module/node_page.h"
#include "kite/module/war_module/capital_war_parts.h"
#include "kite/module/war_module/war_center.h"
#include "kite/module/war_module/war_goals.h"
#include "look/festive/banner.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Between two sieges, that is whoever holds the capital now.
std::string defendingCorps() {
  const auto& info = capitalWar().getWarInfo();
  const auto& defender = capitalWar().getCapitalDefendInfo();
  // In state 0 no siege is on, and the war info names the holder. Otherwise, and while that info
  // is absent, the separate defender record counts; a corpsId of 0 there gives an empty name.
  if (info && info->state == 0) return info->corpsName;
  return defender.corpsId != 0 ? defender.name : "";
}

// Builds the card of one side; a tap opens the list for that side. The corps name is listed only
// for the defenders, and the bonuses only once the war info is there, so the middle of the card
// may be empty.
NodeRef sideCard(SiegeSide side) {
  const bool defends = side == DefenceSide;
  const auto& info = capitalWar().getWarInfo();
  const look::festive::Recipe recipe{defends ? "ocean" : "crimson", "rays",
                                     defends ? "checked-shield" : "crossed-swords"};
  Nodes bonuses;
  if (const auto corps = defendingCorps(); defends && !corps.empty())
    bonuses.push_back(plainLabel(corps, look::bodyText(18, COLOR_5), 250));
  if (info)
    for (const auto& [property, value] : defends ? info->defProperty : info->atkProperty)
      bonuses.push_back(plainLabel(propertyText({{property, value}}), look::bodyText(17), 250));
  auto fighters = row({.gap = 6}, {brassIcon("allied-star", 24),
                                   make<Label>(getLang("capital_entered"), look::quietText(16))});
  auto card =
      look::panel({.gap = 8, .padding = {10, 10, 10, 14}},
                  {make<Sprite>(look::festive::heroPlate(recipe, {276, 150})),
                   make<Label>(getLang(sideName(side)), look::titleText(24)),
                   grow(column({.gap = 2, .along = Align::Start}, std::move(bonuses))), fighters});
  card->setName(defends ? "defenders" : "attackers");
  constexpr float dragLimit = 20;
  onTap(*card, [=] { open(EnterAWarListMod{side}); },
        {.limit = dragLimit, .look = TapStyle::Look::Bright});
  return grow(card);
}

std::string stateText() {
  const auto& info = capitalWar().getWarInfo();
  // Absent info is treated like the time between two sieges. During a siege the date comes from
  // the server's clock, not from the device.
  if (!info || info->state == 0) return getLang("capital_10");
  return getLang("capital_9", timeFormat("%m-%d", getServerTime()));
}

// The score is read as the progress of target 1, and is 0 until that target is known.
std::int64_t ownScore() {
  const auto* target = capitalWar().getWarTaskInfo(1);
  return target ? target->curVal : 0;
}

std::string lastResult() {
  const auto& info = capitalWar().getWarInfo();
  // Without info the result counts as 0 and gets the same text. Anything but 0 and 1 falls to the
  // last text.
  const auto result = info ? info->result : 0;
  return getLang(result == 0 ? "capital_8" : result == 1 ? "capital_5" : "capital_6");
}

std::string holderName() {
  const auto& info = capitalWar().getWarInfo();
  const CityView capital(GameDef::CITY_CAPITAL_ID);
  // The name is empty both while the info is absent and when heldBy yields none; the same fallback
  // text covers both.
  const auto name = info ? capital.heldBy(info->holderId, info->corpsName).name : "";
  return name.empty() ? getLang("cityBattle_1156") : name;
}

NodeRef fact(const char* caption, const std::string& value, NodeRef right = {}) {
  return look::inset({.padding = {14, 8}, .across = Align::Fill},
                     {row({.gap = 10}, {make<Label>(getLang(caption), look::quietText(18)),
                                        grow(plainLabel(value, look::bodyText(19), 300)), right})});
}

NodeRef scene(const WarTime& time) {
  const CityView capital(GameDef::CITY_CAPITAL_ID);
  const look::festive::Recipe recipe{"crimson", "city", "capitol"};
  const bool isOn = time.state != 0;
  NodeRef clock;
  // An `until` of 0 means there is no time to count to, so the clock and its tag are left out.
  // isOn is copied into the callback, so the wording changes only when the scene is built anew.
  if (time.until != 0)
    clock = countdownTo(double(time.until), [isOn](double left) {
      return getLang(isOn ? "city_war_ends" : "capital_next", formatTime(left));
    });
  auto words = column({.gap = 6}, {make<Label>(capital.name(), look::titleText(30)),
                                   look::pill({make<Label>(stateText())}, 36),
                                   clock ? look::festive::timeTag(clock) : nullptr});
  return stack({make<Sprite>(look::festive::stageGround(recipe, {612, 300})),
                column({.gap = 4}, {capital.picture({330, 176}), words})});
}

// During the next siege the results of the last one are of interest only for the gift.
NodeRef resultsButton() {
  // Without settlement info there is no button. With it, the button shows between sieges, and
  // during one only while the gift waits; the badge marks that gift.
  const bool isOld = capitalWar().getWarIsOpen() && !capitalWar().isGiftWaiting();
  if (!capitalWar().getSettlementInfo() || isOld) return nullptr;
  auto button = smallButton("capital_results", [] { open(CapitalWarSettlementMod{}); });
  button->setBadge(capitalWar().isGiftWaiting());
  return button;
}

NodeRef information(const WarTime& time) {
  auto details =
      smallButton("world_detail", [] { open(CityWarProPertyMod{GameDef::CITY_CAPITAL_ID}); });
  return section(
      {scene(time),
       row({.gap = 12, .across = Align::Fill}, {sideCard(DefenceSide), sideCard(AttackSide)}),
       fact("capital_7", holderName(), details), fact("capital_4", lastResult(), resultsButton()),
       fact("capital_own", grouped(ownScore()))},
      12);
}

void goToCapital() { CityView(GameDef::CITY_CAPITAL_ID).goTo(); }

NodeRef informationBar() {
  const auto& info = capitalWar().getWarInfo();
  auto go = look::button(getLang("capital_11"), goToCapital);
  // Gray unless a siege is on, by the same test that stateText uses.
  go->setGray(!info || info->state == 0);
  return cityBar({look::button(getLang("common_10015"), [] { open(CapitalWarRewardsMod{}); },
                               {.kind = look::ButtonKind::Blue}),
                  look::button(getLang("topWar_3"), [] { open(TopWarRuleMod{1}); },
                               {.kind = look::ButtonKind::Blue}),
                  go});
}

NodeRef targetRow(const SDBWtaskCfg& row) {
  // The configuration gives the goal, the manager the progress. A target without progress data is
  // drawn with 0 and unclaimed. The handler copies the id because it runs after this function has
  // returned.
  const auto* task = capitalWar().getWarTaskInfo(row.id);
  return warGoalRow({.title = getLang(row.desc, row.point),
                     .value = task ? task->curVal : 0,
                     .need = row.point,
                     .isClaimed = task && task->state == 2,
                     .rewards = row.reward},
                    [id = row.id] { capitalWar().reqCityCapitalTaskCollectReq(id); });
}

NodeRef targets() {
  Nodes rows;
  for (const auto& row : config<SDBWtaskCfg>()) rows.push_back(targetRow(row));
  return pageOf(std::move(rows));
}

// Joins the requests, events and tabs of the window. The pages read the managers when they are
// built, so for most answers a refresh is enough; only the time of the siege is kept in the window
// itself.
class CapitalWarModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("capital_1"));
    // The first page goes through `this`, so each time it is built it takes the current _time.
    return {
        {"capital_2", scrollPage([this] { return information(_time); }, informationBar)},
        {"rank_title", subTabs({siegeRankTab(CapitalWarManager::CorpsRanks, SiegeRanks::InWar),
                                siegeRankTab(CapitalWarManager::PlayerRanks, SiegeRanks::InWar)})},
        {.label = "kf_warlord_3", .page = scrollPage(targets), .badge = [] {
           return capitalWar().getRewardsNum();
         }}};
  }

  void doLoad() override {
    askServer();
    TabUIModule::doLoad();
  }

  void registerAll() override {
    refreshOn<CityStateListRsp, CityCapitalInfoRsp, CityCapitalTaskInfoRsp,
              CityCapitalTaskCollectRsp, CityCapitalRankInfoRsp, CityCapitalSettlementRsp,
              CityCapitalGiftCollectRsp>();
    // The score has changed, or the siege has begun or ended.
    on<CityCapitalRewardsNotify>([this] {
      // Nothing is read from the notice itself, so the targets are asked for again; their answer
      // refreshes the window once more.
      capitalWar().reqCityCapitalTaskInfoReq();
      refresh();
    });
    on<CityCapitalActOpenRsp>([this] {
      // An opening changes more than the score: all four requests are sent again, and the tabs are
      // told separately.
      askServer();
      tabs().askAgain();
    });
    on<WarTimesRsp>([this](auto& answer) {
      // Other events in the answer are skipped. If the siege isn't among them, the time known
      // before stays.
      for (const auto& time : answer.list)
        if (time.event == capitalWarEvent) _time = time;
      refresh();
    });
  }

  void askServer() const {
    capitalWar().reqCityCapitalInfoReq();
    cityWar().reqCityStateListReq();
    capitalWar().reqCityCapitalTaskInfoReq();
    request(WarTimesReq{{capitalWarEvent}});
  }

  WarTime _time;
};
const ModuleRow<CapitalWarModule, CapitalWarMod> window{{.number = 1222}};

// Entry of the siege in the war center. Its handler does nothing unless checkWarOpenDay agrees. In
// the badge a waiting gift adds one to the rewards, so two rewards and a gift make 3.
const WarCenterRow<CapitalWarMod> centerRow{
    {.name = "capital",
     .title = "capital_1",
     .text = "capital_text",
     .picture = "crimson city capitol",
     .order = 15,
     .event = capitalWarEvent,
     .go =
         [] {
           if (CapitalWarManager::checkWarOpenDay()) open(CapitalWarMod{});
         },
     .badge = [] { return capitalWar().getRewardsNum() + capitalWar().isGiftWaiting(); }}};

}  // namespace
}  // namespace kite
